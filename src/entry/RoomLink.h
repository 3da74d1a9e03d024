// Leads the user to the room of a link that he has opened. Who is in another room is asked first whether he leaves it. At
// home the room is looked for in the list, where a tap enters it; on any other page the link waits until he comes home.
#pragma once

#include "browse/RoomSearch.h"
#include "entry/RoomReturn.h"
#include "services/DeepLinkService.h"

class RoomLink : public QObject
{
    Q_OBJECT

public:
    RoomLink(const Ui &ui, AuthService &auth, DeepLinkService &links, RoomController &room, RoomReturn &ownRoom,
             RoomSearch &search);

    // Takes the link that the program was started with, if nobody has yet.
    void takeFirst() { m_links.start(); }
    bool isWaiting() const { return m_links.pendingRoomNumber().has_value(); }
    void tryOpenPendingRoom();

Q_SIGNALS:
    void otherRoomWanted(); // the user is in a room
    void arrived(); // he is in none

private:
    const Ui &m_ui;
    AuthService &m_auth;
    DeepLinkService &m_links;
    RoomController &m_room;
    RoomReturn &m_ownRoom;
    RoomSearch &m_search;
};
