// Opens people's profiles, through the door
//     "profile"    identity, name: a member of the room, or the user himself;
//                  hasProfile: set for somebody who may not be in the room
#pragma once

#include "profile/OpenProfile.h"

class ProfileDoor
{
public:
    ProfileDoor(const ProfileNeeds &needs, RoomController &room);

private:
    void rememberWhoLeaves();
    Task<> openUserProfile(QString identity, QString name);
    Task<> recordProfileView(QString name);
    void sendProfileViewNotice(const QString &identity, const QString &name);

    const ProfileNeeds m_needs;
    RoomController &m_room;
    QObject m_watching;
    QSet<QString> m_left; // those with a profile, by identity: their messages still lead to it
    Scope m_telling; // tells the member of the visit; the panel doesn't wait for it
    Scope m_panel;
};
