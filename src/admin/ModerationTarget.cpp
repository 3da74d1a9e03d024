#include "ModerationTarget.h"

#include "base/Identity.h"

ModerationTarget::ModerationTarget(RoomSession &session, const QString &identity)
    : identity(identity), name(session.names().displayNameForIdentity(identity)),
      googleId(session.records().of(identity).googleId), userId(userIdFromIdentity(identity)),
      role(session.roles().participantRole(identity))
{
    if (const qint64 known = session.records().of(identity).userId; known > 0)
        userId = known;
}

bool isRealCode(const QString &code)
{
    return !code.isEmpty() && code != "00000000";
}

QStringList identitiesOf(RoomSession &session, qint64 userId, const QString &googleId)
{
    QStringList all{session.localUser().localIdentity()};
    const auto others = session.connection().others();
    for (const MediaParticipant *participant : others)
        all << participant->identity;
    all.removeIf([&](const QString &identity) {
        const ServiceRecord &record = session.records().of(identity);
        const bool isHisAccount = isRealCode(googleId) && record.googleId == googleId;
        return !isHisAccount && (userId < 1 || (record.userId != userId && userIdFromIdentity(identity) != userId));
    });
    return all;
}

bool isOwnAccount(RoomSession &session, qint64 userId, const QString &googleId)
{
    const LocalUser &user = session.localUser();
    const bool hasHisCode = isRealCode(googleId) && googleId == user.localGoogleId();
    return hasHisCode || identitiesOf(session, userId, googleId).contains(user.localIdentity());
}

bool mayOrder(RoomSession &session, const QString &identity)
{
    return identity != session.localUser().localIdentity() &&
           mayOrderRole(session, session.roles().participantRole(identity));
}

bool mayOrderRole(RoomSession &session, int role)
{
    const int own = session.localUser().localRole();
    return own >= roles::admin && RoomRoles::canRoleActOn(own, role);
}

bool mayActOn(RoomSession &session, const QString &identity)
{
    const QString &self = session.localUser().localIdentity();
    return !self.isEmpty() && identity != self &&
           RoomRoles::canRoleActOn(session.localUser().localRole(), session.roles().participantRole(identity));
}
