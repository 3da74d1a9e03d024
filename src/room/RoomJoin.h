// Who wants to enter which room, and how.
#pragma once

#include "services/StoredAccount.h"

struct RoomJoin {
    QString displayName;
    QString roomName;
    qint64 roomNumber = 0;

    QString avatarUrl = {};

    // The program returns by itself after a restart: the user isn't greeted, and nobody is told.
    bool rejoinAfterRestart = false;
    bool keepFloor = false;          // he was heard on the stage before, so his microphone opens again

    QString sessionToken = {}; // filled in while entering
    StoredAccount account = {};

    bool isSilent() const { return rejoinAfterRestart; }
    bool keepsFloor() const { return keepFloor || rejoinAfterRestart; }
};
