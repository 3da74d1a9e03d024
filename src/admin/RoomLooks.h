// The looks among which a room's staff choose: those that the service offers, or the program's own.
#pragma once

#include "room/RoomTheme.h"

struct RoomLook {
    RoomTheme theme;  // its id is the one by which it is shown, named and saved
    QJsonObject json; // the same for the others in the room; empty when they couldn't read it
};

// An id that comes twice stands for the first: nobody could choose the other. Where all are the same, they don't count.
QList<RoomLook> readRoomLooks(const QList<QJsonObject> &templates);
QList<RoomLook> ownRoomLooks();
