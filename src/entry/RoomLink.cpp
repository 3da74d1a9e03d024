#include "RoomLink.h"

RoomLink::RoomLink(const Ui &ui, AuthService &auth, DeepLinkService &links, RoomController &room,
                   RoomReturn &roomReturn, RoomSearch &search)
    : m_ui(ui), m_auth(auth), m_links(links), m_room(room), m_roomReturn(roomReturn), m_search(search)
{
    connect(&links, &DeepLinkService::roomNumberArrived, this, [this](qint64 number) {
        if (number == m_room.roomNumber())
            m_links.clearPendingRoom(); // the user is there already
        else if (m_ui.navigator.holds("/room"))
            Q_EMIT arrivedInRoom();
        else
            Q_EMIT arrivedOutside();
    });
    connect(&ui.navigator, &Navigator::routeChanged, this, &RoomLink::followEntry);
    connect(&room, &RoomController::changed, this, &RoomLink::followEntry);
}

void RoomLink::followEntry()
{
    const bool isInside = m_ui.navigator.holds("/room");
    const bool hasFailed = m_room.connectionState() == RoomConnectionState::Disconnected;
    if (!m_waitsForEntry || (!isInside && !hasFailed))
        return;
    m_waitsForEntry = false;
    if (isInside && isWaiting())
        Q_EMIT arrivedInRoom();
    else
        tryOpenPendingRoom();
}

void RoomLink::tryOpenPendingRoom()
{
    const auto number = m_links.pendingRoomNumber();
    if (!number || m_ui.navigator.route() != Navigator::home)
        return;
    if (m_room.connectionState() != RoomConnectionState::Disconnected) {
        m_waitsForEntry = true;
        return;
    }
    m_links.clearPendingRoom();
    m_roomReturn.dropBackgroundRejoin(); // he has just chosen another room than the one where the program broke off
    // Open dialogs may be about another room. They stay while the user is in his browser to sign in, as he comes back
    // to them.
    if (!m_auth.isBusy())
        m_ui.dialogs.dismissAll();
    m_search.applyRoomSearchQuery(QString::number(*number));
}
