// Who may do what in the room.
//
// Rights only come from the service: from the room token for the user himself, and from the participant's
// record for everybody else (ServiceRecord::role). What members say about themselves gives them no
// rights, and neither does a name.
#pragma once

#include "base/Permissions.h"
#include "platform/MediaRoom.h"

class LocalUser;
class RoomConnection;
class ServiceRecords;

class RoomRoles : public QObject
{
    Q_OBJECT

public:
    RoomRoles(RoomConnection &connection, LocalUser &user, const ServiceRecords &records);

    int participantRole(const QString &identity) const; // 0 for an unknown identity
    bool isStaff(const QString &identity) const { return participantRole(identity) >= roles::admin; }
    // Whether the first role may do something to somebody with the other. Members may warn visitors and each other.
    // Agreed: supervisors may also act on supervisors of their own colour, but admins not on admins.
    static bool canRoleActOn(int actor, int target);

    // Sets a role that the service has just given to another member, before his record tells it.
    void setRole(const QString &identity, int role);

Q_SIGNALS:
    void roleChanged(const QString &identity); // of another member

private:
    struct Known { // what the service has told of somebody's role
        std::optional<int> role;
        std::optional<int> inRecord; // as last read
    };

    void readRecord(const MediaParticipant &participant);

    LocalUser &m_user;
    const ServiceRecords &m_records;
    QHash<QString, Known> m_known;
};
