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
    QString ipCode;               // of his network, where a record tells it
    int role = 0;
};

// The service writes a code of noughts where it knows none.
bool noPlaceholderId(const QString &code);

// Where an account is in the room, by what the service says of each; the user himself included. A name says nothing: any
// number of people can have the same.
QStringList identitiesOf(RoomSession &session, qint64 userId, const QString &googleId = {});
bool isOwnAccount(RoomSession &session, qint64 userId, const QString &googleId);
