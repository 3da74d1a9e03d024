// Who may do what in the room.
//
// A right comes only from what the service has stamped: the room token for the user himself, the participant's
// metadata (`tp`), and a role_change message in between; the newest stamp holds, also a lower one. What a member
// says of himself (the `tp` of his profile) gives no right, it may at most fill the role that is shown.
//
// Codes: 0 visitor, 1 member, 2 admin, 3 female admin, 4 blue supervisor, 5 green supervisor, 9 root, 10 master.
#pragma once

#include "platform/MediaRoom.h"

class LocalUser;
class RoomConnection;

class RoomRoles : public QObject
{
    Q_OBJECT

public:
    RoomRoles(RoomConnection &connection, LocalUser &user);

    int participantRole(const QString &identity) const; // 0 for nobody
    bool isAdminIdentity(const QString &identity) const; // whether it is room staff
    static bool canRoleActOn(int actor, int target);

    // From a role_change message.
    void stamp(const QString &identity, int role);

Q_SIGNALS:
    void roleChanged(const QString &identity);

private:
    void readStamp(const MediaParticipant &participant);

    RoomConnection &m_connection;
    LocalUser &m_user;
    QHash<QString, int> m_roles; // of the others
};
