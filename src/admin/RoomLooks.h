// The looks that the service offers to staff. Each is saved by its id.
#pragma once

#include "room/RoomTheme.h"

// When an id occurs twice, only its first look is kept, as the second couldn't be chosen. When all ids are the same,
// the looks are numbered by their order.
QList<RoomTheme> readRoomLooks(const QList<QJsonObject> &templates);
