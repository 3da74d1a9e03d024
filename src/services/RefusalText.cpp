#include "RefusalText.h"

#include "base/Translations.h"
#include "services/Change.h"

#include <QRegularExpression>

static QString ownWords(const ApiReply &reply)
{
    static const QRegularExpression code("^[\\w.-]*$");
    const QString message = reply.hasStockMessage ? QString() : reply.json["message"].toString().trimmed();
    for (const QString &text : {message, reply.json["detail"].toString(), reply.json["error"].toString()}) {
        if (!code.match(text).hasMatch())
            return text;
    }
    return {};
}

bool isSessionOver(const ApiReply &reply)
{
    static const QRegularExpression words("session|sign in|جلسة", QRegularExpression::CaseInsensitiveOption);
    if (resultOf(reply) != ChangeResult::Refused)
        return false;
    const bool hasItsStatus = reply.failure && reply.failure->kind == Failure::SessionEnded;
    return hasItsStatus || reply.json["error"].toString().contains(words) || ownWords(reply).contains(words);
}

static bool isBusy(const ApiReply &reply)
{
    return reply.failure && reply.failure->kind == Failure::RateLimited;
}

bool isTurnedAway(const ApiReply &reply)
{
    return isBusy(reply) || isSessionOver(reply);
}

QString refusalText(const Translations &texts, const ApiReply &reply, const QString &otherwise)
{
    if (resultOf(reply) != ChangeResult::Refused)
        return otherwise;
    if (isSessionOver(reply))
        return texts.text("rooms.session_expired");
    const QString words = ownWords(reply);
    return !words.isEmpty() ? words : isBusy(reply) ? texts.text("error.rate_limited") : otherwise;
}

QString refusalText(const Translations &texts, const ChangeResult &result, const QString &otherwise)
{
    return result.kind == ChangeResult::Unknown ? texts.text("error.outcome_unknown")
                                                : refusalText(texts, result.reply, otherwise);
}
