#include "WindowClosing.h"

#include "engine/Messenger.h"
#include "room/RoomController.h"
#include "ui/Dialogs.h"

WindowClosing::WindowClosing(Messenger &messenger, RoomController &room, Dialogs &dialogs, Window window)
    : m_room(room), m_dialogs(dialogs), m_window(std::move(window))
{
    messenger.setHandler("tavuapp/lifecycle", [this](const codec::MethodCall &call) {
        if (call.method == "onWindowCloseRequested")
            onWindowCloseRequested();
        else if (call.method == "onSessionEnding")
            m_window.endProcess();
        return codec::Reply::success();
    });
}

void WindowClosing::onWindowCloseRequested()
{
    if (!m_room.isInRoom() || !m_dialogs.host())
        return m_window.endProcess();
    if (!m_flows.isRunning()) // a second click while the question is open changes nothing
        m_flows.run(askToLeaveRoom());
    m_window.bringToFront(); // the question must be seen, even when the window was minimised
}

Task<> WindowClosing::askToLeaveRoom()
{
    const bool leave = co_await m_dialogs.confirm("LeaveRoomDialog");
    if (leave)
        m_room.exitRoom();
}
