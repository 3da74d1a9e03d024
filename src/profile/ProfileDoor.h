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
    QObject m_watching;   // the connections to the room end with it
    QSet<QString> m_left; // identities of people with a profile who have left; their messages still open it
    Scope m_recording;    // tells the service of the visit, for which the panel doesn't wait
    Scope m_panel;
};
