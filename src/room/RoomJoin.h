// Who wants to enter which room, and how.
#pragma once

#include "services/StoredAccount.h"

struct RoomJoin {
    QString displayName;
    QString roomName;
    qint64 roomNumber = 0;

    QString avatarUrl = {};

    // The program returns by itself after a restart: the user isn't greeted, nobody is told, and he keeps his place on
    // the stage or in its queue.
    bool isSilent = false;
    bool wasHeard = false; // on the stage before that restart, so his microphone opens again

    QString sessionToken = {}; // filled in while entering
    StoredAccount account = {};
};
