// The person on whom the staff act. His data is noted when his menu opens, so that a decision still
// reaches him after he has left.
#pragma once

#include "room/RoomSession.h"

struct ModerationTarget {
    ModerationTarget() = default;
    ModerationTarget(RoomSession &session, const QString &identity);

    QString identity;
    QString name;
    QString googleId;             // empty when the service doesn't tell it
    std::optional<qint64> userId; // of his account
    QString ipCode;               // of his network, if a record tells it
    int role = 0;
};

// Whether a code is a real one. The service writes zeros when it knows none.
bool isRealCode(const QString &code);

// The identities under which an account is in the room, the user's own included. The service's data decides that, never
// the name: any number of people can have the same.
QStringList identitiesOf(RoomSession &session, qint64 userId, const QString &googleId = {});
bool isOwnAccount(RoomSession &session, qint64 userId, const QString &googleId);

// Whether the user's role lets him warn this person, or change how long he may speak.
bool mayActOn(RoomSession &session, const QString &identity);
// Whether this person's program obeys the user. That takes a rank above his; a right alone, without a rank, moves nothing.
bool mayOrder(RoomSession &session, const QString &identity);
bool mayOrderRole(RoomSession &session, int role); // for anybody with this role, also when he isn't here
