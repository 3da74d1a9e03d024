// Whom the staff act on. What is known of him is noted when his menu opens, so that a decision also reaches who has
// left meanwhile.
#pragma once

#include "room/RoomSession.h"

struct ModerationTarget {
    ModerationTarget() = default;
    ModerationTarget(RoomSession &session, const QString &identity);

    QString identity;
    QString name;
    QString googleId;             // empty when the service tells none
    std::optional<qint64> userId; // of his account
    int role = 0;
};
