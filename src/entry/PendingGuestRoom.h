// The room that a guest was in when he signed in with an account: he is to enter it again as himself. It is kept for
// two hours, also when the program ends meanwhile.
#pragma once

#include "browse/RoomSummary.h"
#include "platform/Preferences.h"

struct PendingGuestRoomEntry {
    RoomSummary room;
    QString displayName;
    QString avatarUrl;
    qint64 savedAtMs = 0;
    qint64 accountId = 0; // the one that he signed in with; nobody else enters under his name. 0: not known
};

class PendingGuestRoom
{
public:
    PendingGuestRoom(Clock &clock, Preferences &preferences) : m_clock(clock), m_preferences(preferences) {}

    void writePendingGuestRoomEntry(const PendingGuestRoomEntry &entry);
    std::optional<PendingGuestRoomEntry> readPendingGuestRoomEntry(); // what can't be used is removed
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
