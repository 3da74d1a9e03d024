// Shows the user the room of a link that he has opened. On the home screen it searches for the room, which he can then
// enter with a tap. On any other page the link waits until the home screen opens. A user who is in another room, or is
// just entering one, is first asked whether he wants to leave it.
#pragma once

#include "browse/RoomSearch.h"
#include "entry/RoomReturn.h"
#include "services/DeepLinkService.h"

class RoomLink : public QObject
{
    Q_OBJECT

public:
    RoomLink(const Ui &ui, AuthService &auth, DeepLinkService &links, RoomController &room, RoomReturn &roomReturn,
             RoomSearch &search);

    // Handles the link with which the program was started, unless that has already happened.
    void takeFirst() { m_links.start(); }
    bool isWaiting() const { return m_links.pendingRoomNumber().has_value(); }
    void tryOpenPendingRoom();

Q_SIGNALS:
    void arrivedInRoom(); // a link has come while the user is in another room, or on his way into it
    void arrivedOutside(); // a link has come while he is in none

private:
    void followEntry();

    const Ui &m_ui;
    AuthService &m_auth;
    DeepLinkService &m_links;
    RoomController &m_room;
    RoomReturn &m_roomReturn;
    RoomSearch &m_search;
    bool m_waitsForEntry = false; // until the user is in the room that he has chosen before the link came
};
