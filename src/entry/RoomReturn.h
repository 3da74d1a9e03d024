// Brings the user back into his room when the program ended there unexpectedly, for instance because it crashed or the
// power failed. (When the computer is shut down, he leaves the room before; see app/WindowClosing.h.) It does so only
// if the window was minimised. A user who saw the room disappear can decide himself whether he wants to go back.
#pragma once

#include "account/AuthService.h"
#include "entry/PendingRejoin.h"
#include "entry/RoomEntry.h"
#include "room/RoomFeature.h"

class RoomReturn : public QObject, public RoomFeature
{
    Q_OBJECT

public:
    RoomReturn(const Ui &ui, AuthService &auth, RoomController &room, RoomEntry &entry, PendingRejoin &pending,
               QObject *parent = nullptr);

    // Enters that room as a listener, if the signed-in user was in it. Returns whether the room's screen is open.
    Task<bool> resumePendingRejoinOnHome();

    // Called when the user has chosen another room.
    void dropBackgroundRejoin() { m_pending.clearPendingRoomRejoin(); }

    void wentToBackground() override;
    void returned() override;

private:
    void keepRecord();
    PendingRoomRejoin present() const;

    const Ui &m_ui;
    AuthService &m_auth;
    RoomController &m_room;
    RoomEntry &m_entry;
    PendingRejoin &m_pending;
    bool m_isInBackground = false;
    // Empty until this run has stored or deleted the record; before that it is the last run's
    std::optional<bool> m_isKept;
};
