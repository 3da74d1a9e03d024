// Brings the user back into his room when the program broke off there: it crashed, was killed, or went down with the
// computer. Only a minimised window counts: who sees the room go knows himself whether he wants it back.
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

    // Enters the room that waits, as a listener, if it is the signed-in user's. Answers whether its screen is open.
    Task<bool> resumePendingRejoinOnHome();

    // He wants to go elsewhere.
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
    std::optional<bool> m_isKept; // nothing: the record is still that of the last run, if there is one
};
