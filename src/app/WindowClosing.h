// What the window's close button does: outside a room it ends the program, in a room it asks whether the user wants to
// leave that. Agreed: the window then stays open, and only the next click ends the program. When the computer's session
// ends he isn't asked, and leaves, so that he doesn't keep the stage from others.
#pragma once

#include "base/Clock.h"

class Dialogs;
class Messenger;
class RoomController;

class WindowClosing
{
public:
    struct Window {
        std::function<void()> bringToFront;
        std::function<void()> endProcess;
    };
    WindowClosing(Messenger &messenger, Clock &clock, RoomController &room, Dialogs &dialogs, Window window);

private:
    void onWindowCloseRequested();
    Task<> askToLeaveRoom();
    Task<> leaveAndEnd();

    Clock &m_clock;
    RoomController &m_room;
    Dialogs &m_dialogs;
    const Window m_window;
    Scope m_flows;
};
