// What a feature (chat, gifts, polls ..) can't learn from the room's session.
//
// Its parts of one stay are a Stay<Parts> (Stay.h), made with the session. Beside them a feature may be one of these:
// `app` gives it to RoomController::addFeature, once, at start.
#pragma once

#include "base/Task.h"

#include <QString>

#include <optional>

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
