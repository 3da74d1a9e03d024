#include "RoomExit.h"

#include "room/RoomController.h"

RoomExit::RoomExit(const Ui &ui, RoomController &room, QObject *parent) : QObject(parent), m_ui(ui), m_room(room)
{
    connect(&room, &RoomController::changed, this, &RoomExit::onRoomChanged);
}

void RoomExit::confirmLeaveRoom()
{
    if (m_asking.isRunning())
        return;
    m_asking.run([this]() -> Task<> {
        const bool leaves = co_await m_ui.dialogs.confirm("LeaveRoomDialog");
        if (leaves)
            m_room.exitRoom();
        else
            Q_EMIT stays();
    });
}

void RoomExit::onRoomChanged()
{
    const bool wasInRoom = std::exchange(m_wasInRoom, m_room.isInRoom());
    if (!wasInRoom && m_wasInRoom && m_ui.notices.text() == m_exitNotice)
        m_ui.notices.hide(); // the user is back in the room, so the notice is no longer true
    if (m_room.connectionState() != RoomConnectionState::Disconnected || !m_ui.navigator.holds("/room") ||
        m_telling.isRunning())
        return;
    m_asking.end();
    exitRoomScreen();
    if (!m_room.removalNotice().isEmpty()) {
        m_telling.run(tellRemoval());
        return;
    }
    // A failed join is told elsewhere: by the part of the program that began it.
    if (wasInRoom && !m_room.errorText().isEmpty()) {
        m_exitNotice = m_room.errorText();
        // It stays long, as the user may not be looking at the window.
        m_ui.notices.showSnackBar(m_exitNotice, Notices::Warning, std::chrono::seconds(10));
        m_room.setErrorText({});
    }
}

Task<> RoomExit::tellRemoval()
{
    const QVariantMap values{{"reason", m_room.removalNotice()}};
    co_await m_ui.dialogs.showAppDialog("RoomRemovedDialog", values);
    m_room.setRemovalNotice({});
}

void RoomExit::exitRoomScreen()
{
    m_ui.dialogs.dismissWithPage();
    m_ui.navigator.close("/room");
}
