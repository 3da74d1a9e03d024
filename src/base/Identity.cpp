/*
 * Builds participants' identities and tells from their form who is a person, a music bot or a
 * silent viewer.
 */
#include "Identity.h"

#include "Numbers.h"

#include <QRegularExpression>

bool isMusicBot(const QString &identity)
{
    return identity.startsWith("music_bot_");
}

bool isSilentViewer(const QString &identity)
{
    return identity.startsWith("admin_viewer_");
}

bool isPersonName(const QString &name, const QString &identity)
{
    static const QRegularExpression identityForm("^user_\\d+_\\d+$");
    const QString trimmed = name.trimmed();
    // The pattern also refuses an identity that differs from the participant's own, such as one
    // for another room.
    return !trimmed.isEmpty() && trimmed != identity.trimmed() && !identityForm.match(trimmed).hasMatch();
}

std::optional<qint64> userIdFromIdentity(const QString &identity)
{
    static const QRegularExpression form("^user_(\\d+)_");
    // Without a match the captured text is empty, which reads as no number.
    return readWholeNumber(form.match(identity).captured(1));
}

QString userIdentity(qint64 userId, qint64 roomNumber)
{
    return QStringLiteral("user_%1_%2").arg(userId).arg(roomNumber);
}
