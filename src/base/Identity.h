// A participant's identity in a room: "user_<account id>_<room number>" for people.
#pragma once

#include <QString>

#include <optional>

// The service has participants of its own, whom no list shows: its music, and staff who look in silently.
bool isMusicBot(const QString &identity);
bool isSilentViewer(const QString &identity);
inline bool isHiddenParticipant(const QString &identity)
{
    return isMusicBot(identity) || isSilentViewer(identity);
}

// Whether this is really a name: some participants carry their identity in place of one.
bool isPersonName(const QString &name, const QString &identity);

std::optional<qint64> userIdFromIdentity(const QString &identity);
QString userIdentity(qint64 userId, qint64 roomNumber);
