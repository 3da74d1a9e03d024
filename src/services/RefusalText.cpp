#include "RefusalText.h"

#include <QRegularExpression>

bool isRefusal(const ApiReply &reply)
{
    if (!reply.failure)
        return reply.json["success"] == QJsonValue(false);
    const Failure::Kind kind = reply.failure->kind;
    return kind == Failure::Refused || kind == Failure::Forbidden || kind == Failure::NotFound;
}

QString refusalText(const ApiReply &reply, const QString &otherwise)
{
    static const QRegularExpression code("^[a-z0-9_]*$");
    if (!isRefusal(reply))
        return otherwise;
    const QString message = reply.hasStockMessage ? QString() : reply.json["message"].toString();
    for (const QString &text : {message, reply.json["detail"].toString(), reply.json["error"].toString()}) {
        if (!code.match(text).hasMatch())
            return text;
    }
    return otherwise;
}
