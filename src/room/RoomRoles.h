// Who may do what in the room.
//
// A right comes only from what the service has stamped: the room token for the user himself, and the participant's record
// (ServiceRecord::role). What a member says of himself, or is called, gives him none.
//
// Codes: 0 visitor, 1 member, 2 admin, 3 female admin, 4 blue, 5 green supervisor, 9 root, 10 master.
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

    int participantRole(const QString &identity) const; // 0 for nobody
    bool isAdminIdentity(const QString &identity) const { return participantRole(identity) > 1; } // room staff
    static bool canRoleActOn(int actor, int target);

    // The role that the service has given to another member, for who knows it before the record does.
    void stamp(const QString &identity, int role);

Q_SIGNALS:
    void roleChanged(const QString &identity); // of another than the user

private:
    struct Stamp {
        std::optional<int> role;
        std::optional<int> inRecord; // as last read
    };

    void readRecord(const MediaParticipant &participant);

    LocalUser &m_user;
    const ServiceRecords &m_records;
    QHash<QString, Stamp> m_stamps;
};
