#include "WindowClosing.h"

#include "engine/Messenger.h"
#include "room/RoomController.h"
#include "ui/Dialogs.h"

WindowClosing::WindowClosing(Messenger &messenger, RoomController &room, Dialogs &dialogs,
                             std::function<void()> endProcess)
    : m_room(room), m_dialogs(dialogs), m_endProcess(std::move(endProcess))
{
    messenger.setHandler("tavuapp/lifecycle", [this](const codec::MethodCall &call) {
        if (call.method == "onWindowCloseRequested")
            onWindowCloseRequested();
        return codec::Reply::success();
    });
}

void WindowClosing::onWindowCloseRequested()
{
    if (!m_room.isInRoom() || !m_dialogs.host())
        m_endProcess();
    else if (!m_flows.isRunning()) // the question is still open
        m_flows.run(askToLeaveRoom());
}

Task<> WindowClosing::askToLeaveRoom()
{
    const bool leave = co_await m_dialogs.confirm("LeaveRoomDialog");
    if (leave)
        co_await m_room.leaveRoom();
}
