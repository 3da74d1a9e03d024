/*
 * Carries a guest's room across the change to an account. The room is first written to m_pending,
 * then left, and enter() reads it back and joins under the stored name and avatar.
 * enterPendingGuestRoom takes the same last step for a record that is already there. Both ways
 * share m_isUnderWay, so that only one return runs at a time.
 */
#include "GuestRoomReturn.h"

#include "base/DisplayName.h"
#include "entry/ProgressDialog.h"

#include <QScopeGuard>

GuestRoomReturn::GuestRoomReturn(const Ui &ui, AuthService &auth, RoomController &room, RoomEntry &entry,
                                 PendingGuestRoom &pending, const RoomDirectory &directory, QObject *parent)
    : QObject(parent), m_ui(ui), m_auth(auth), m_room(room), m_entry(entry), m_pending(pending), m_directory(directory)
{}

void GuestRoomReturn::rejoinRoomAfterGuestSignIn()
{
    // The room is left only once its record is stored, as enter() knows the way back from nothing
    // else.
    if (!m_isUnderWay && savePendingGuestRoomEntry())
        m_returning.run(leaveAndComeBack());
}

bool GuestRoomReturn::savePendingGuestRoomEntry()
{
    const QString name = m_room.displayName().trimmed();
    // Without a room number of at least 1 and a name that isn't blank there is nothing to come
    // back to.
    if (m_room.roomNumber() < 1 || name.isEmpty())
        return false;
    RoomSummary room;
    room.roomNumber = m_room.roomNumber();
    room.roomName = m_room.roomName();
    room.description = m_room.roomDescription();
    room.premium = m_room.roomIsPremium();
    m_pending.writePendingGuestRoomEntry(
        {room, name, m_room.defaultAvatarUrl(), m_ui.clock.msSinceEpoch(), accountId()});
    return true;
}

qint64 GuestRoomReturn::accountId() const
{
    // 0 stands for no account; enter() accepts a record with 0 for whoever is signed in.
    return m_auth.currentAccount() ? m_auth.currentAccount()->id : 0;
}

Task<> GuestRoomReturn::leaveAndComeBack()
{
    m_isUnderWay = true;
    // Resets the flag on every way out, including an exception.
    const auto done = qScopeGuard([this] { m_isUnderWay = false; });
    {
        // Copied before leaving, for the progress text.
        const RoomSummary room{.roomNumber = m_room.roomNumber(), .roomName = m_room.roomName()};
        const Eventual<> isClosed = m_room.leaveRoom();
        const ProgressDialog progress(m_ui.dialogs, progressText(room)); // last, as leaving closes all dialogs
        co_await isClosed;
        m_ui.navigator.restart(Navigator::home);
    }
    // Calls enter() directly, since enterPendingGuestRoom would return false while the flag is
    // set. The block above has ended, so its progress dialog is gone by now.
    co_await enter();
}

Task<bool> GuestRoomReturn::enterPendingGuestRoom()
{
    if (m_isUnderWay)
        co_return false;
    m_isUnderWay = true;
    const auto done = qScopeGuard([this] { m_isUnderWay = false; });
    co_return co_await enter();
}

Task<bool> GuestRoomReturn::enter()
{
    const auto entry = m_pending.readPendingGuestRoomEntry();
    if (!entry || !m_auth.isSignedIn() || m_auth.isGuestUser())
        co_return false; // the record is kept: he may want to go back later
    // Cleared before the first wait, so a record is used for one attempt at most. It isn't written
    // back when a later step fails or when it belongs to another account.
    m_pending.clearPendingGuestRoomEntry();
    if (entry->accountId != 0 && entry->accountId != accountId())
        co_return false;

    co_await m_auth.restoreSession(); // tells whether his session is still valid
    if (m_entry.isElsewhere())
        co_return false;
    const QString name = normalizeDisplayName(entry->displayName);
    // Asked again, because restoreSession may have ended the session that was checked above.
    const bool isMember = m_auth.isSignedIn() && !m_auth.isGuestUser();
    // A member gets here only with a stored name that is no longer valid, hence the two different
    // messages.
    if (!isMember || !validateDisplayName(name).isEmpty()) {
        m_ui.notices.showSnackBar(m_ui.text(isMember ? "rooms.unable_to_enter" : "rooms.session_expired"),
                                  Notices::Failure);
        co_return false;
    }
    const SavedProfile as{name, entry->avatarUrl};
    const RoomSummary room = m_directory.enrichRoomFromCache(entry->room);
    co_return co_await m_entry.joinRoomWithName(as, room, progressText(room));
}

QString GuestRoomReturn::progressText(const RoomSummary &room) const
{
    return m_ui.text("guest_prompt.rejoining_room", {{"roomName", room.roomDisplayName()}});
}
