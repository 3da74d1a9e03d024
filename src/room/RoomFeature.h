// What a feature (chat, gifts, polls ..) wants to know of the room. `app` makes each once, at start, and gives it to
// RoomController::addFeature: messages may arrive before there is a room's screen.
//
// What belongs to one stay ends with it: run flows in `session.flows()`, take time from `session.clock()`, and drop
// the rest in leaving().
#pragma once

#include "room/RoomMessages.h"

class RoomSession;

// Somebody among the service's top supporters
struct SupporterPresence {
    int tier = 5; // 1 is the highest
    int rank = 0;
    QString period;
};

class RoomFeature
{
public:
    RoomFeature() = default;
    Q_DISABLE_COPY_MOVE(RoomFeature)
    virtual ~RoomFeature() = default;

    // The user is in. Subscribe to messages here: session.messages().on(...)
    virtual void joined(RoomSession &) {}

    // The connection was broken and is back; who came and went meanwhile has been told.
    virtual void reconnected() {}

    // Still connected, so a last message gets out. Nothing waits for what is started here.
    virtual void leaving() {}

    // The window was hidden, and is back.
    virtual void wentToBackground() {}
    virtual void returned() {}

    // Whoever comes or goes is announced with honours if a feature knows him as one.
    virtual Task<std::optional<SupporterPresence>> findSupporterPresence(qint64 /*userId*/, QString /*name*/)
    {
        co_return std::nullopt;
    }
};
