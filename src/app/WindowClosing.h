// The answer to the window's close button: outside a room the program ends, in a room the user is asked whether to
// leave it.
#pragma once

#include "base/Task.h"

class Dialogs;
class Messenger;
class RoomController;

class WindowClosing
{
public:
    WindowClosing(Messenger &messenger, RoomController &room, Dialogs &dialogs, std::function<void()> endProcess);

private:
    void onWindowCloseRequested();
    Task<> askToLeaveRoom();

    RoomController &m_room;
    Dialogs &m_dialogs;
    const std::function<void()> m_endProcess;
    Scope m_flows;
};
