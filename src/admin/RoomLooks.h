// The looks that staff can choose for a room: those that the service offers, else the program's own.
#pragma once

#include "room/RoomTheme.h"

struct RoomLook {
    RoomTheme theme;  // its id is the number under which the look is saved
    QJsonObject json; // the theme as it is sent to the others in the room; empty when they couldn't read it
};

// When an id occurs twice, only its first look is kept, as the second couldn't be chosen. When all ids are the same,
// the looks are numbered by their order.
QList<RoomLook> readRoomLooks(const QList<QJsonObject> &templates);
QList<RoomLook> ownRoomLooks();
