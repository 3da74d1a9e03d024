#include "RoomRoles.h"

#include "LocalUser.h"
#include "RoomConnection.h"
#include "base/Json.h"

RoomRoles::RoomRoles(RoomConnection &connection, LocalUser &user) : m_connection(connection), m_user(user)
{
    connect(&connection, &RoomConnection::participantJoined, this, &RoomRoles::readStamp);
    connect(&connection, &RoomConnection::participantChanged, this, &RoomRoles::readStamp);
    connect(&connection, &RoomConnection::participantLeft, this,
            [this](const MediaParticipant &participant) { m_roles.remove(participant.identity); });
}

void RoomRoles::readStamp(const MediaParticipant &participant)
{
    if (const auto role = jsonInteger(decodeJson(participant.metadata.toUtf8())["tp"]))
        stamp(participant.identity, int(*role));
}

void RoomRoles::stamp(const QString &identity, int role)
{
    if (identity == m_user.localIdentity() || m_roles.value(identity) == role)
        return;
    m_roles.insert(identity, role);
    Q_EMIT roleChanged(identity);
}

int RoomRoles::participantRole(const QString &identity) const
{
    if (identity.isEmpty())
        return 0;
    if (identity == m_user.localIdentity())
        return m_user.isMaster() ? 10 : m_user.localRole();
    return m_roles.value(identity);
}

bool RoomRoles::isAdminIdentity(const QString &identity) const
{
    if (participantRole(identity) > 1)
        return true;
    // Silent viewers of the service's own; and a name that the service lets nobody else take.
    const MediaParticipant *participant = m_connection.find(identity);
    return participant
        && (identity.startsWith("admin_viewer_")
            || participant->name.compare("master", Qt::CaseInsensitive) == 0);
}

bool RoomRoles::canRoleActOn(int actor, int target)
{
    switch (actor) {
    case 1:
        return target == 0 || target == 1;
    case 2:
    case 3:
    case 4:
        return target == 0 || target == 1 || target == 4 || target == 5;
    case 5:
        return target == 0 || target == 1 || target == 5;
    default:
        return actor == 9 || actor == 10;
    }
}
