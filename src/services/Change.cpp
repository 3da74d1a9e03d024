/*
 * Sends a change, repeats it while the answers are unclear, and settles what is still in doubt by
 * asking how things stand. resultOf() judges each single reply; makeChange() combines these
 * verdicts with what look() finds.
 */
#include "Change.h"

#include <QRegularExpression>

using namespace std::chrono_literals;

ChangeResult::Kind resultOf(const ApiReply &reply)
{
    // Checked before the refusal below, as a failure with status 503 would else count as one. A
    // 403 from the service does.
    if (!reply.isFromService || (reply.failure && reply.failure->status >= 500))
        return ChangeResult::Unknown;
    if (reply.isSuccess())
        return ChangeResult::Done;
    const bool hasRefused = reply.failure || reply.json["success"] == QJsonValue(false);
    return hasRefused ? ChangeResult::Refused : ChangeResult::Unknown;
}

bool isLate(const ApiReply &reply)
{
    const int gatewayTimeout = 504;
    return reply.failure && (reply.failure->kind == Failure::TimedOut || reply.failure->status == gatewayTimeout);
}

static Task<std::optional<bool>> look(Clock &clock, std::function<Task<std::optional<bool>>()> holds, bool isLate)
{
    std::optional<bool> answer = co_await holds();
    // A late change may still be on its way, so it is looked for up to three times: at once, after
    // 10 and after 30 seconds. If no answer was late, one look is enough.
    for (const Clock::Duration pause : {10s, 20s}) {
        if (!isLate || answer == true)
            break;
        co_await clock.sleep(pause);
        answer = co_await holds();
    }
    co_return answer;
}

Task<ChangeResult> makeChange(Clock &clock, Change change)
{
    ChangeResult result;
    bool wasLost = false; // an earlier answer was: the service may have done it then, and refuse to do it again
    bool wasLate = false;
    for (int attempt = 1; attempt <= change.tries; ++attempt) {
        // The pause grows: none before the first attempt, one second before the second, two before
        // the third.
        if (attempt > 1)
            co_await clock.sleep(std::chrono::seconds(attempt - 1));
        result.reply = co_await change.send();
        result.kind = resultOf(result.reply);
        if (result.kind == ChangeResult::Done)
            co_return result;
        if (result.kind == ChangeResult::Refused) {
            if (!wasLost && !change.looksWhenRefused)
                co_return result;
            // Repeating is no use after a refusal, but the change may hold already. If the first
            // answer was lost and the second is a refusal, the first attempt may have done it.
            break;
        }
        wasLost = true;
        wasLate |= isLate(result.reply);
    }
    const bool isRefused = result.kind == ChangeResult::Refused;
    std::optional<bool> holds;
    if (change.holds)
        holds = co_await look(clock, change.holds, wasLate);
    // Nobody could tell how things stand. A refusal is believed only if no earlier answer was
    // lost.
    if (!holds)
        result.kind = isRefused && !wasLost ? ChangeResult::Refused : ChangeResult::Unknown;
    else if (*holds)
        result.kind = ChangeResult::Done;
    else if (isRefused)
        result.kind = ChangeResult::Refused;
    else
        result.kind = wasLate ? ChangeResult::Unknown : ChangeResult::NotDone;
    co_return result;
}

QString describe(const ChangeResult &result)
{
    // Lets a code of a single word into the log and keeps out a sentence, which has spaces.
    static const QRegularExpression word("^\\w+$");
    const Failure failure = result.reply.failure.value_or(Failure());
    QStringList details;
    if (failure.status != 0)
        details << QString("status %1").arg(failure.status);
    if (word.match(failure.code).hasMatch())
        details << failure.code;
    const QString why = details.isEmpty() ? QString() : " (" + details.join(", ") + ')';
    switch (result.kind) {
    case ChangeResult::Done:
        return "done";
    case ChangeResult::Refused:
        return "refused by the service" + why;
    case ChangeResult::NotDone:
        return "not done, as no answer came" + why;
    case ChangeResult::Unknown:
        return "no clear answer" + why;
    }
    return {};
}
