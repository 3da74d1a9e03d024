#include "RefusalText.h"

#include "base/Translations.h"
#include "services/Change.h"
#include "services/RefusalKind.h"

QString wordsOf(const ApiReply &reply)
{
    const QString message = reply.hasStockMessage ? QString() : reply.json["message"].toString().trimmed();
    for (const QString &text : {message, reply.json["detail"].toString(), reply.json["error"].toString()}) {
        if (!text.isEmpty() && !isRefusalCode(text))
            return text;
    }
    return {};
}

static bool isRefusedFor(const ApiReply &reply, Failure::Kind reason)
{
    return resultOf(reply) == ChangeResult::Refused && reply.failure && reply.failure->kind == reason;
}

bool isSessionOver(const ApiReply &reply)
{
    return isRefusedFor(reply, Failure::SessionEnded);
}

ApiReply withoutSession()
{
    return {.json = {}, .failure = Failure{.kind = Failure::SessionEnded}, .isFromService = true};
}

static bool isBusy(const ApiReply &reply)
{
    return isRefusedFor(reply, Failure::RateLimited);
}

bool isTurnedAway(const ApiReply &reply)
{
    return isBusy(reply) || isSessionOver(reply);
}

static QString reasonOf(const Translations &texts, const ApiReply &reply, const QString &otherwise)
{
    if (isSessionOver(reply))
        return texts.text("rooms.session_expired");
    const QString words = wordsOf(reply);
    return !words.isEmpty() ? words : isBusy(reply) ? texts.text("error.rate_limited") : otherwise;
}

QString refusalText(const Translations &texts, const ApiReply &reply, const QString &otherwise)
{
    return resultOf(reply) == ChangeResult::Refused ? reasonOf(texts, reply, otherwise) : otherwise;
}

QString refusalText(const Translations &texts, const ChangeResult &result, const QString &otherwise)
{
    if (result.kind == ChangeResult::Unknown)
        return texts.text("error.outcome_unknown");
    return result.kind == ChangeResult::Refused ? reasonOf(texts, result.reply, otherwise) : otherwise;
}
