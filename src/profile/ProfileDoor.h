// The way to people's profiles. It opens the door
//     "profile"    identity, name: a member's or the user's own; hasProfile: of somebody who needn't be in the room
#pragma once

#include "profile/OpenProfile.h"

class ProfileDoor
{
public:
    ProfileDoor(const ProfileNeeds &needs, RoomController &room);

private:
    Task<> openUserProfile(QString identity, QString name);
    Task<> recordProfileView(QString name);
    void sendProfileViewNotice(const QString &identity, const QString &name);

    const ProfileNeeds m_needs;
    RoomController &m_room;
    Scope m_telling; // of the visit: the panel doesn't wait for that
    Scope m_panel;
};
