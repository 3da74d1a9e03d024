// Closes the room's screen: because the user wants to leave, or because he was removed or lost the connection.
#pragma once

#include "base/AppWide.h"
#include "base/Task.h"
#include "ui/Ui.h"

class RoomController;

class RoomExit : public QObject, public AppWide<RoomExit>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    RoomExit(const Ui &ui, RoomController &room, QObject *parent = nullptr);

    Q_INVOKABLE void confirmLeaveRoom();

Q_SIGNALS:
    void stays(); // the user was asked, and doesn't want to leave

private:
    void onRoomChanged();
    Task<> tellRemoval();
    void exitRoomScreen();

    const Ui &m_ui;
    RoomController &m_room;
    bool m_wasInRoom = false;
    QString m_exitNotice; // the last notice that told why the user was out of the room
    Scope m_asking;
    Scope m_telling;
};
