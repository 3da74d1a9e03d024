#include "Payments.h"

#include <QRegularExpression>
#include <QUuid>

QString PaymentKeys::keyOf(const QString &payment)
{
    QString &key = m_keys[payment];
    if (key.isEmpty())
        key = m_preferences.text(storedKey(payment)).value_or(QUuid::createUuid().toString(QUuid::WithoutBraces));
    m_preferences.write(storedKey(payment), key);
    return key;
}

bool PaymentKeys::isUnanswered(const QString &payment) const
{
    return m_keys.contains(payment) || m_preferences.text(storedKey(payment)).has_value();
}

void PaymentKeys::take(const QString &payment, const ApiReply &reply)
{
    if (!isAnswer(reply))
        return;
    m_keys.remove(payment);
    m_preferences.remove(storedKey(payment));
}

bool isAnswer(const ApiReply &reply)
{
    if (!reply.failure)
        return reply.json["success"].isBool();
    switch (reply.failure->kind) {
    case Failure::Refused:
        return reply.failure->status != 409; // the same payment may be under way there
    case Failure::Forbidden:
    case Failure::NotFound:
        return true;
    default:
        return false;
    }
}

static QStringList reasons(const ApiReply &reply)
{
    const QString message = reply.hasStockMessage ? QString() : reply.json["message"].toString().trimmed();
    return {reply.json["error"].toString(), message};
}

bool mentionsInvalidSession(const ApiReply &reply)
{
    static const QRegularExpression words("session|sign in|جلسة", QRegularExpression::CaseInsensitiveOption);
    const bool isSessionOver = reply.failure && reply.failure->kind == Failure::SessionEnded;
    return isSessionOver || reasons(reply).join(u' ').contains(words);
}

QString ownReason(const ApiReply &reply)
{
    static const QRegularExpression code("^[\\w.-]*$");
    const QStringList given = reasons(reply);
    for (const QString &reason : given) {
        if (!code.match(reason).hasMatch())
            return reason;
    }
    return {};
}
