// What the window's close button does: outside a room it ends the program, in a room it asks whether the user wants to
// leave that. Agreed: the window then stays open, and only the next click ends the program. When the computer's session
// ends he isn't asked.
#pragma once

#include "base/Task.h"

class Dialogs;
class Messenger;
class RoomController;

class WindowClosing
{
public:
    struct Window {
        std::function<void()> bringToFront;
        std::function<void()> endProcess; // leaves the room first
    };
    WindowClosing(Messenger &messenger, RoomController &room, Dialogs &dialogs, Window window);

private:
    void onWindowCloseRequested();
    Task<> askToLeaveRoom();

    RoomController &m_room;
    Dialogs &m_dialogs;
    const Window m_window;
    Scope m_flows;
};
