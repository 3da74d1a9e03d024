// Brings the user back into his room when the program broke off there: it crashed, was killed, or went down with the
// computer. Only when its window was minimised: who saw the room vanish can decide himself whether he goes back.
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

    // Enters that room as a listener, if the signed-in user was in it. Answers whether the room's screen is open.
    Task<bool> resumePendingRejoinOnHome();

    // The user wants to go elsewhere.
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
    std::optional<bool> m_isKept; // without a value the stored record, if any, is still that of the last run
};
