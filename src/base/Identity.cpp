#include "Identity.h"

#include "Numbers.h"

#include <QRegularExpression>

std::optional<qint64> userIdFromIdentity(const QString &identity)
{
    static const QRegularExpression form("^user_(\\d+)_");
    return readWholeNumber(form.match(identity).captured(1));
}

QString userIdentity(qint64 userId, qint64 roomNumber)
{
    return QStringLiteral("user_%1_%2").arg(userId).arg(roomNumber);
}
