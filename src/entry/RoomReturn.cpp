#include "RoomReturn.h"

RoomReturn::RoomReturn(const Ui &ui, AuthService &auth, RoomController &room, RoomEntry &entry, PendingRejoin &pending,
                       QObject *parent)
    : QObject(parent), m_ui(ui), m_auth(auth), m_room(room), m_entry(entry), m_pending(pending)
{
    connect(&room, &RoomController::changed, this, &RoomReturn::keepRecord);
}

void RoomReturn::wentToBackground()
{
    m_isInBackground = true;
    keepRecord();
}

void RoomReturn::returned()
{
    m_isInBackground = false;
    keepRecord();
}

// The record exists only while the user is in a room and the window is minimised. So a start that finds one knows that
// the program broke off there.
void RoomReturn::keepRecord()
{
    const bool isInRoom = m_room.isInRoom();
    const bool isWanted = isInRoom && m_isInBackground;
    if ((!isInRoom && !m_isKept.has_value()) || m_isKept == isWanted)
        return;
    m_isKept = isWanted;
    if (isWanted)
        m_pending.writePendingRoomRejoin(present());
    else
        m_pending.clearPendingRoomRejoin();
}

PendingRoomRejoin RoomReturn::present() const
{
    return {.accountId = m_room.localUser()->join().account.id,
            .room = {.roomNumber = m_room.roomNumber(),
                     .roomName = m_room.roomName(),
                     .description = m_room.roomDescription(),
                     .premium = m_room.roomIsPremium()},
            .as = {m_room.displayName(), m_room.defaultAvatarUrl()},
            .savedAtMs = m_ui.clock.msSinceEpoch(),
            .reason = PendingRoomRejoinReason::Background};
}

Task<bool> RoomReturn::resumePendingRejoinOnHome()
{
    static const QHash<PendingRoomRejoinReason, QString> progress{
        {PendingRoomRejoinReason::MusicMode, "rooms.enabling_music_mode"},
        {PendingRoomRejoinReason::VoiceMode, "rooms.enabling_voice_mode"},
        {PendingRoomRejoinReason::Settings, "rooms.rejoining_after_restart"},
        {PendingRoomRejoinReason::Background, "rooms.rejoining_after_background"}};

    if (!m_pending.readPendingRoomRejoin())
        co_return false;
    co_await m_auth.initializeAuth();
    const auto record = m_pending.readPendingRoomRejoin(); // read again: the user may have opened a link meanwhile
    if (!record || !m_auth.isSignedIn())
        co_return false; // the record is kept, as he may still sign in
    m_pending.clearPendingRoomRejoin();
    const bool isHis = m_auth.currentAccount() && m_auth.currentAccount()->id == record->accountId;
    // SoundRestart uses the silent records, and GuestRoomReturn has one of its own.
    const bool isOurs = progress.contains(record->reason) && !record->silentTransition;
    if (!isHis || m_entry.isElsewhere() || !isOurs)
        co_return false;
    const QString text = m_ui.text(progress[record->reason], {{"roomName", record->room.roomDisplayName()}});
    constexpr bool canCancel = true; // he hasn't asked for it
    co_return co_await m_entry.joinRoomWithName(record->as, record->room, text, canCancel);
}
