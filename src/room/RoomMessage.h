// What somebody's program has sent to the others in the room, as readers get it.
#pragma once

#include "base/JsonRecord.h"

struct RoomMessage {
    QString type;
    JsonRecord content; // reading a value of an unexpected type drops the message

    QString sender; // the identity as the media server stamped it
    QString senderName;
    bool isFromStaff = false;
    bool mayOrder = false; // staff who stand above whom it names as its target
};

// What the service knows, and can be asked.
enum class Matter {
    Stage,
    OwnMutes,
    Standing, // whether the user may be here, and what he may do
    Wallet,
    Theme,
    Quiz,
};
