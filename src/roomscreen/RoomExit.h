// The ways out of the room's screen: by the user's wish, or because his stay has ended.
#pragma once

#include "base/AppWide.h"
#include "base/Task.h"

class Dialogs;
class Navigator;
class Notices;
class RoomController;

class RoomExit : public QObject, public AppWide<RoomExit>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    RoomExit(RoomController &room, Dialogs &dialogs, Navigator &navigator, Notices &notices, QObject *parent = nullptr);

    Q_INVOKABLE void confirmLeaveRoom();

private:
    void onRoomChanged();
    Task<> tellRemoval();
    void exitRoomScreen();

    RoomController &m_room;
    Dialogs &m_dialogs;
    Navigator &m_navigator;
    Notices &m_notices;
    bool m_wasInRoom = false;
    Scope m_asking;
    Scope m_telling;
};
