// Stores the room that a guest was in when he signed in with an account, as he has to enter it again under that
// account. The record is valid for two hours, also in the next run of the program.
#pragma once

#include "browse/RoomSummary.h"
#include "platform/Preferences.h"

struct PendingGuestRoomEntry {
    RoomSummary room;
    QString displayName;
    QString avatarUrl;
    qint64 savedAtMs = 0;
    // The account that he signed in with, as nobody else may enter under his name; 0 when it isn't known
    qint64 accountId = 0;
};

class PendingGuestRoom
{
public:
    PendingGuestRoom(Clock &clock, Preferences &preferences) : m_clock(clock), m_preferences(preferences) {}

    void writePendingGuestRoomEntry(const PendingGuestRoomEntry &entry);
    std::optional<PendingGuestRoomEntry> readPendingGuestRoomEntry(); // deletes a record that is too old or unreadable
    void clearPendingGuestRoomEntry();

private:
    bool isUsable(const PendingGuestRoomEntry &entry) const;

    Clock &m_clock;
    Preferences &m_preferences;
    std::optional<PendingGuestRoomEntry> m_entry;
};

QJsonObject pendingGuestRoomEntryToJson(const PendingGuestRoomEntry &entry);

// Throws FailureError when a value has an unexpected type.
PendingGuestRoomEntry readPendingGuestRoomEntryJson(const QJsonObject &json);
