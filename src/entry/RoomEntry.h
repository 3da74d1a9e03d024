// The way into a room, the same from everywhere: who enters is asked, the room is joined, and its screen opens or
// the user is told why not.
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

    // A room's card was tapped. While one room is being entered, another tap does nothing.
    Q_INVOKABLE void joinRoomFromList(const RoomSummary &room);
    void joinSupportRoom();

    // For ways in that know the profile already. Answers whether the room's screen is open. `progressText` is shown
    // meanwhile; there the user can cancel if he hasn't asked to enter.
    Task<bool> joinRoomWithName(SavedProfile as, RoomSummary room, QString progressText, bool canCancel = false);

    bool isEntering() const { return m_entering.isRunning(); } // somebody has chosen a room

    Task<> showJoinFailure();

Q_SIGNALS:
    void aboutToConnect(); // the list of rooms can still store where it stands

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
JoinFailure currentJoinFailure(const RoomController &room, const Translations &texts);
