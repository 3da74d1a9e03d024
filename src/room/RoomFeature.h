// The hooks for features (chat, gifts, polls ..) that need more than the room's session.
//
// A feature's parts for one stay are a Stay<Parts> (Stay.h), which is made with the session. In addition a feature can
// derive from this class. `app` then passes it to RoomController::addFeature, once, at the start.
#pragma once

#include "base/Task.h"

#include <QString>

#include <optional>

// The rank of a top supporter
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

    // The user is about to leave, but still connected, so a last message can be sent. Nothing waits for
    // work that is started here.
    virtual void leaving() {}

    // The window was hidden, and is visible again.
    virtual void wentToBackground() {}
    virtual void returned() {}

    // A feature that knows this person as a top supporter returns his rank. He is then announced with a banner.
    virtual Task<std::optional<SupporterPresence>> findSupporterPresence(qint64 /*userId*/, QString /*name*/)
    {
        co_return std::nullopt;
    }
};
