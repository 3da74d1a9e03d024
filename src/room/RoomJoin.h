// Who enters which room, and how.
#pragma once

#include "services/StoredAccount.h"

struct RoomJoin {
    QString displayName;
    QString roomName;
    qint64 roomNumber = 0;

    QString avatarUrl = {};

    bool rejoinAfterRestart = false; // comes back by itself: nothing greets him, nothing is announced
    bool keepFloor = false;          // and keeps the place on the stage that he had

    QString sessionToken = {}; // these are read by the join itself
    StoredAccount account = {};

    bool isSilent() const { return rejoinAfterRestart; }
    bool keepsFloor() const { return keepFloor || rejoinAfterRestart; }
};
