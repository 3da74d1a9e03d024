// A participant's identity in a room: "user_<account id>_<room number>" for people.
#pragma once

#include <QString>

#include <optional>

std::optional<qint64> userIdFromIdentity(const QString &identity);
QString userIdentity(qint64 userId, qint64 roomNumber);
