#include "RoomLink.h"

RoomLink::RoomLink(const Ui &ui, AuthService &auth, DeepLinkService &links, RoomController &room, RoomReturn &ownRoom,
                   RoomSearch &search)
    : m_ui(ui), m_auth(auth), m_links(links), m_room(room), m_ownRoom(ownRoom), m_search(search)
{
    connect(&links, &DeepLinkService::roomNumberArrived, this, [this](qint64 number) {
        if (number == m_room.roomNumber())
            m_links.clearPendingRoom(); // he is there
        else if (m_ui.navigator.holds("/room"))
            Q_EMIT otherRoomWanted();
        else
            Q_EMIT arrived();
    });
}

void RoomLink::tryOpenPendingRoom()
{
    const auto number = m_links.pendingRoomNumber();
    if (!number || m_ui.navigator.route() != "/login")
        return;
    m_links.clearPendingRoom();
    m_ownRoom.dropBackgroundRejoin(); // he has just chosen another
    // Dialogs may be about another room. Somebody who is in his browser to sign in comes back to his own, though.
    if (m_room.connectionState() == RoomConnectionState::Disconnected && !m_auth.isBusy())
        m_ui.dialogs.dismissAll();
    m_search.applyRoomSearchQuery(QString::number(*number));
}
