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
