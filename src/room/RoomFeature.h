// The hooks for features (chat, gifts, polls ..) that need more than the room's session.
//
// A feature's parts for one stay are a Stay<Parts> (Stay.h), which is made with the session. In addition a feature can
// derive from this class. `app` then passes it to RoomController::addFeature, once, at the start.
#pragma once

#include "base/Task.h"

#include <QtQml/qqmlregistration.h>

#include <optional>

// A top supporter who comes or leaves, as the chat's row about him shows him
struct SupporterPresence {
    Q_GADGET
    QML_VALUE_TYPE(supporterPresence)
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(int tier MEMBER tier)
    Q_PROPERTY(int rank MEMBER rank)
    Q_PROPERTY(QString period MEMBER period)

public:
    QString name = {};
    int tier = 5; // from 1, the highest, to 5
    int rank = 0; // his place among those who give most; 0 when the service doesn't tell it
    QString period = {}; // the time for which that is counted: "week", "month" or "all"

    bool operator==(const SupporterPresence &) const = default;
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

    // A feature that knows this person as a top supporter says so. He is then announced with a banner.
    virtual Task<std::optional<SupporterPresence>> findSupporterPresence(qint64 /*userId*/, QString /*name*/)
    {
        co_return std::nullopt;
    }
};
