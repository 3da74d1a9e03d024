/*
 * Takes the user from a chosen room to its screen in one coroutine: signing in, choosing name and
 * avatar, connecting, then opening the screen or telling why he was refused. After a refusal
 * askAgain supplies the profile for another round, or nothing to end the loop. Joins from the list
 * and of the support room share m_entering, so a second tap is ignored while one is under way.
 * joinRoomWithName can also be called directly; it then skips the first questions and isn't
 * covered by m_entering.
 */
#include "RoomEntry.h"

#include "base/JoinErrorCodes.h"
#include "entry/ProgressDialog.h"

static constexpr qint64 supportRoomNumber = 1000;

JoinFailure currentJoinFailure(const RoomController &room)
{
    return {.code = room.refusalCode(),
            .message = room.errorText(),
            .detail = room.refusalDetail(),
            .restrictionEndsAt = room.restrictionEndsAt()};
}

RoomEntry::RoomEntry(const Ui &ui, SecureSessionStore &sessionStore, RoomController &room, ProfileChoice &profileChoice,
                     SignInPrompts &signIn, QObject *parent)
    : QObject(parent), m_ui(ui), m_sessionStore(sessionStore), m_room(room), m_profileChoice(profileChoice),
      m_signIn(signIn)
{}

void RoomEntry::joinRoomFromList(const RoomSummary &room)
{
    if (!m_entering.isRunning())
        m_entering.run(askAndJoin(room, m_ui.text("rooms.joining_room", {{"roomName", room.roomDisplayName()}})));
}

void RoomEntry::joinSupportRoom()
{
    RoomSummary room;
    room.roomNumber = supportRoomNumber;
    room.roomName = m_ui.text("login.support.room_name");
    if (!m_entering.isRunning())
        m_entering.run(askAndJoin(room, m_ui.text("login.support.joining")));
}

// Both parts are needed: m_entering covers the time before connecting starts, and the connection
// state covers joins that didn't begin in this class's own scope, as well as the stay in the room.
bool RoomEntry::isElsewhere() const
{
    return m_entering.isRunning() || m_room.connectionState() != RoomConnectionState::Disconnected;
}

// Takes its arguments by value, as the caller's room may be gone by the time the user has
// answered.
Task<> RoomEntry::askAndJoin(RoomSummary room, QString progressText)
{
    constexpr int tries = 1;
    bool isSignedIn = co_await m_sessionStore.waitForValidSession(tries, std::chrono::seconds(1));
    if (!isSignedIn)
        isSignedIn = co_await m_signIn.ensureSignedIn(room);
    if (!isSignedIn)
        co_return;
    const auto as = co_await m_profileChoice.showPreJoinDialog(room);
    if (as)
        co_await joinRoomWithName(*as, room, progressText);
}

Task<bool> RoomEntry::joinRoomWithName(SavedProfile as, RoomSummary room, QString progressText, bool canCancel)
{
    const std::function<void()> cancel = [this] { m_room.leaveRoom(); };
    for (std::optional<SavedProfile> next = as; next; next = co_await askAgain(*next, room)) {
        Q_EMIT aboutToConnect();
        m_room.setOwnAvatar(next->avatar);
        m_room.setRoomDetails(room.isPremium(), room.description);
        // Declared outside the block, which exists to close the progress dialog before the room's
        // screen or the next dialog opens.
        bool isJoined = false;
        {
            const ProgressDialog progress(m_ui.dialogs, progressText, canCancel ? cancel : nullptr);
            isJoined = co_await m_room.connectToRoom(next->name, room.roomName, room.roomNumber);
            // The user has left by his own wish, so the result doesn't matter and no failure is
            // shown.
            if (progress.isCancelled())
                co_return false;
        }
        if (isJoined)
            co_return co_await openRoomScreen();
        if (m_room.connectionState() != RoomConnectionState::Disconnected || m_room.lastConnectErrorCode().isEmpty())
            break; // a newer join has taken over, or the window was closed
    }
    co_return false;
}

// Tells the user that he was refused. Returns the profile with which to try again, or nothing when he gives up.
Task<std::optional<SavedProfile>> RoomEntry::askAgain(SavedProfile refused, RoomSummary room)
{
    const QString code = m_room.refusalCode();
    if (code == "name_requires_signin") {
        // There are three outcomes: no answer gives up, false lets him choose another name, and
        // true leads on to signing in.
        const auto wantsToSignIn = co_await m_ui.dialogs.showAppDialog("NameRequiresSignInDialog");
        if (!wantsToSignIn)
            co_return std::nullopt;
        if (!wantsToSignIn->toBool())
            co_return co_await m_profileChoice.showPreJoinDialog(room);
    } else {
        // The session ran out while he chose his name, or the service no longer accepts it.
        const bool isSessionOver = m_room.lastConnectErrorCode() == "W1001" || joinErrorCode(code).reported == "W1107";
        co_await showJoinFailure();
        if (!isSessionOver)
            co_return std::nullopt;
    }
    // Has to be read before the prompt, as signing in may change the saved account.
    const auto before = co_await m_sessionStore.loadSavedAccount();
    const bool isSignedIn = co_await m_signIn.showSignInPrompt(room);
    if (!isSignedIn)
        co_return std::nullopt;
    // Another account must not enter under the name that the first one chose.
    const auto now = co_await m_sessionStore.loadSavedAccount();
    // Counts only when both accounts are known. With 7 before and 9 now he chooses a name again;
    // with none before and 9 now, a guest has signed in and keeps the name that he was refused.
    const bool isSomebodyElse = before && now && before->id != now->id;
    if (isSomebodyElse)
        co_return co_await m_profileChoice.showPreJoinDialog(room);
    co_return refused;
}

Task<> RoomEntry::showJoinFailure()
{
    const JoinFailure failure = currentJoinFailure(m_room);
    if (failure.code == "update_required") {
        // The service's detail is preferred, and the general message is used only when there is
        // none.
        m_ui.openers.open("forced_update", {{"message", failure.detail.isEmpty() ? failure.message : failure.detail}});
        co_return;
    }
    const JoinErrorNotice notice = joinErrorPresentation(failure, m_ui.clock, m_ui.texts);
    const QVariantMap values{{"notice", QVariant::fromValue(notice)}};
    co_await m_ui.dialogs.showAppDialog("JoinFailureDialog", values);
}

// When the room's screen can't be opened, the room is left again, as others could hear the user without his knowing.
Task<bool> RoomEntry::openRoomScreen()
{
    if (m_ui.navigator.depth() == 0) {
        co_await m_room.leaveRoom();
        co_return false;
    }
    // The page may be on top already, and pushing it again would put a second one above it.
    if (m_ui.navigator.route() != "/room")
        m_ui.navigator.push("/room");
    co_return true;
}
