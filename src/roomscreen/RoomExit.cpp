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
    if (!wasInRoom && m_wasInRoom && m_ui.notices.text() == m_lastWords)
        m_ui.notices.hide(); // the notice that he was out is wrong now
    if (m_room.connectionState() != RoomConnectionState::Disconnected || !m_ui.navigator.holds("/room") ||
        m_telling.isRunning())
        return;
    m_asking.end();
    exitRoomScreen();
    if (!m_room.removalNotice().isEmpty()) {
        m_telling.run(tellRemoval());
        return;
    }
    // When a join failed, whoever began it tells the user.
    if (wasInRoom && !m_room.errorText().isEmpty()) {
        m_lastWords = m_room.errorText();
        m_ui.notices.showSnackBar(m_lastWords, Notices::Warning,
                                  std::chrono::seconds(10)); // long, as he may be looking away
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
    m_ui.dialogs.dismissAll();
    m_ui.navigator.close("/room");
}
