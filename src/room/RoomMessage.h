// A message from somebody in the room, as its readers get it.
#pragma once

#include "base/JsonRecord.h"

struct RoomMessage {
    QString type; // its key in MessageKind::all(), such as "chat" or "floor_control/KICK"
    JsonRecord content; // reading a value with an unexpected type throws, and the message is dropped

    QString sender; // stamped by the media server, so it can be trusted
    QString senderName;
    bool isFromStaff = false;
    bool mayGive = true;  // of gifts and prizes: he has an account, and the user doesn't ignore him
    bool mayOrder = false; // the sender is staff and stands above the member whom the message names as its target

    // How long ago it was written. It is older than its way took when somebody's connection was broken (Outbox.h).
    std::chrono::milliseconds age{0};
    bool isCopy = false; // it has been read before; only a few kinds are read again
};

// Things that only the service knows, and that it can be asked for.
enum class Matter {
    Stage,
    OwnMutes,
    Standing, // whether the user may stay, and what he may do
    Wallet,
    Theme,
    Quiz,
};
