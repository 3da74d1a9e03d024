// Brings a guest who signed in with an account back into his room, as himself.
#pragma once

#include "account/AuthService.h"
#include "browse/RoomDirectory.h"
#include "entry/PendingGuestRoom.h"
#include "entry/RoomEntry.h"
#include "ui/Ui.h"

class GuestRoomReturn : public QObject
{
    Q_OBJECT

public:
    GuestRoomReturn(const Ui &ui, AuthService &auth, RoomController &room, RoomEntry &entry, PendingGuestRoom &pending,
                    const RoomDirectory &directory, QObject *parent = nullptr);

    bool isUnderWay() const { return m_isUnderWay; }

    // The guest has just signed in: he leaves his room and comes back.
    void rejoinRoomAfterGuestSignIn();

    // Enters the stored room, if there is one and the user is signed in with an account. Returns whether the room's
    // screen is open.
    Task<bool> enterPendingGuestRoom();

private:
    bool savePendingGuestRoomEntry();
    qint64 accountId() const;
    Task<> leaveAndComeBack();
    Task<bool> enter();
    QString progressText(const RoomSummary &room) const;

    const Ui &m_ui;
    AuthService &m_auth;
    RoomController &m_room;
    RoomEntry &m_entry;
    PendingGuestRoom &m_pending;
    const RoomDirectory &m_directory;
    bool m_isUnderWay = false;
    Scope m_returning;
};
