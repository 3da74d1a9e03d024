#include "RoomRoles.h"

#include "room/LocalUser.h"
#include "room/RoomConnection.h"
#include "room/ServiceRecords.h"

RoomRoles::RoomRoles(RoomConnection &connection, LocalUser &user, const ServiceRecords &records)
    : m_user(user), m_records(records)
{
    connect(&connection, &RoomConnection::participantJoined, this, &RoomRoles::readRecord);
    connect(&connection, &RoomConnection::participantChanged, this, &RoomRoles::readRecord);
    connect(&connection, &RoomConnection::participantLeft, this,
            [this](const MediaParticipant &participant) { m_known.remove(participant.identity); });
    // The user's own role comes from his token, which is newer than his record.
    connect(&connection, &RoomConnection::connected, this, [this] {
        const QString &identity = m_user.localIdentity();
        m_known[identity].inRecord = m_records.of(identity).role;
    });
}

// A record can be written anew for other reasons and still hold the old role. So only a role that has changed
// since the last reading counts. A record never lowers a root or a master, as it can name the lower role that he also
// has in the room's list.
void RoomRoles::readRecord(const MediaParticipant &participant)
{
    const QString &identity = participant.identity;
    const auto role = m_records.of(identity).role;
    if (m_known.value(identity).inRecord == role)
        return;
    m_known[identity].inRecord = role;
    if (role && identity != m_user.localIdentity())
        setRole(identity, *role);
    else if (role && *role != m_user.localRole() && (m_user.localRole() < roles::root || *role >= m_user.localRole()))
        m_user.setRole(*role, defaultPermissionMask(*role)); // the next token brings the real ones
}

void RoomRoles::setRole(const QString &identity, int role)
{
    if (std::exchange(m_known[identity].role, role) != role)
        Q_EMIT roleChanged(identity);
}

int RoomRoles::participantRole(const QString &identity) const
{
    if (identity.isEmpty())
        return 0;
    if (identity == m_user.localIdentity())
        return m_user.localRole();
    return m_known.value(identity).role.value_or(0);
}

bool RoomRoles::canRoleActOn(int actor, int target)
{
    switch (actor) {
    case roles::member:
        return target == roles::visitor || target == roles::member;
    case roles::admin:
    case roles::femaleAdmin:
    case roles::blueSupervisor:
        return target == roles::visitor || target == roles::member || target == roles::blueSupervisor ||
               target == roles::greenSupervisor;
    case roles::greenSupervisor:
        return target == roles::visitor || target == roles::member || target == roles::greenSupervisor;
    default:
        return actor == roles::root || actor == roles::master;
    }
}
