// Lets the user enter a room, from wherever he chose it: asks for his name and avatar, connects to the room, and opens
// its screen or tells why he can't enter.
#pragma once

#include "account/SignInPrompts.h"
#include "base/AppWide.h"
#include "entry/JoinFailure.h"
#include "entry/ProfileChoice.h"
#include "room/RoomController.h"
#include "ui/Ui.h"

class RoomEntry : public QObject, public AppWide<RoomEntry>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    RoomEntry(const Ui &ui, SecureSessionStore &sessionStore, RoomController &room, ProfileChoice &profileChoice,
              SignInPrompts &signIn, QObject *parent = nullptr);

    // Called when a room's card was tapped. Does nothing while another room is being entered.
    Q_INVOKABLE void joinRoomFromList(const RoomSummary &room);
    void joinSupportRoom();

    // Enters without asking for name and avatar. Returns whether the room's screen is open. `progressText` is shown
    // meanwhile, with a button to cancel if `canCancel` is true.
    Task<bool> joinRoomWithName(SavedProfile as, RoomSummary room, QString progressText, bool canCancel = false);

    // The user is in a room or has chosen one, so he isn't brought back into another. That includes the time in which he
    // is still choosing his name.
    bool isElsewhere() const;

    Task<> showJoinFailure();

Q_SIGNALS:
    void aboutToConnect(); // the list of rooms stores its state at this moment

private:
    Task<> askAndJoin(RoomSummary room, QString progressText);
    Task<std::optional<SavedProfile>> askAgain(SavedProfile refused, RoomSummary room);
    Task<bool> openRoomScreen();

    const Ui &m_ui;
    SecureSessionStore &m_sessionStore;
    RoomController &m_room;
    ProfileChoice &m_profileChoice;
    SignInPrompts &m_signIn;
    Scope m_entering;
};

// Why the last join failed.
JoinFailure currentJoinFailure(const RoomController &room);
