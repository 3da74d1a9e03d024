#include "Change.h"

ChangeResult::Kind resultOf(const ApiReply &reply)
{
    if (!reply.isFromService || (reply.failure && reply.failure->status >= 500))
        return ChangeResult::Unknown;
    if (reply.isSuccess())
        return ChangeResult::Done;
    const bool hasRefused = reply.failure || reply.json["success"] == QJsonValue(false);
    return hasRefused ? ChangeResult::Refused : ChangeResult::Unknown;
}

Task<ChangeResult> makeChange(Clock &clock, Change change)
{
    ChangeResult result;
    bool wasLost = false; // an earlier answer was: the service may have done it then, and refuse to do it again
    for (int attempt = 1; attempt <= change.tries; ++attempt) {
        if (attempt > 1)
            co_await clock.sleep(std::chrono::seconds(attempt - 1));
        result.reply = co_await change.send();
        result.kind = resultOf(result.reply);
        if (result.kind == ChangeResult::Done)
            co_return result;
        if (result.kind == ChangeResult::Refused) {
            if (!wasLost && !change.looksWhenRefused)
                co_return result;
            break;
        }
        wasLost = true;
    }
    const bool isRefused = result.kind == ChangeResult::Refused;
    std::optional<bool> holds;
    if (change.holds)
        holds = co_await change.holds();
    if (!holds)
        result.kind = isRefused && !wasLost ? ChangeResult::Refused : ChangeResult::Unknown;
    else if (*holds)
        result.kind = ChangeResult::Done;
    else
        result.kind = isRefused ? ChangeResult::Refused : ChangeResult::NotDone;
    co_return result;
}
