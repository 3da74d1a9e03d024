// The way into a room, the same from everywhere: who enters is asked, the room is joined, and its screen opens or
// the user is told why not.
#pragma once

#include "base/AppWide.h"
#include "base/Task.h"
#include "rooms/RoomSummary.h"

class RoomEntry : public QObject, public AppWide<RoomEntry>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    explicit RoomEntry(QObject *parent) : QObject(parent) {}

    // A room's card was tapped. While one room is being entered, another tap does nothing.
    Q_INVOKABLE void joinRoomFromList(const RoomSummary &room);

Q_SIGNALS:
    void aboutToConnect(); // the rooms list keeps its place now

private:
    Task<> enter(RoomSummary room);

    Scope m_flows;
};
