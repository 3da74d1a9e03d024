/*
 * Keeps a single record, as JSON text under one settings key and as a copy in memory. Writing
 * replaces both and clearing drops both, while reading fills the memory copy from the settings
 * when it is empty. Age and content are checked at each read and not when writing, so a record can
 * be stored and still be refused later.
 */
#include "PendingGuestRoom.h"

#include "base/Json.h"
#include "base/JsonRecord.h"

static const QString key = QStringLiteral("pending_guest_room_entry_v1");

QJsonObject pendingGuestRoomEntryToJson(const PendingGuestRoomEntry &entry)
{
    return {{"room", roomSummaryToJson(entry.room)},
            {"displayName", entry.displayName},
            {"avatarUrl", entry.avatarUrl},
            {"savedAtMs", entry.savedAtMs},
            {"accountId", entry.accountId}};
}

PendingGuestRoomEntry readPendingGuestRoomEntryJson(const QJsonObject &json)
{
    const JsonRecord entry(json);
    // A record without "room" holds the room's values itself, beside the others.
    return {.room = readRoomSummary(entry.has("room") ? json.value("room").toObject() : json),
            .displayName = entry.text("displayName"),
            .avatarUrl = entry.text("avatarUrl"),
            .savedAtMs = entry.integer("savedAtMs"),
            .accountId = entry.integer("accountId")};
}

void PendingGuestRoom::writePendingGuestRoomEntry(const PendingGuestRoomEntry &entry)
{
    m_entry = entry;
    m_preferences.write(key, QString::fromUtf8(encodeJson(pendingGuestRoomEntryToJson(entry))));
}

std::optional<PendingGuestRoomEntry> PendingGuestRoom::readPendingGuestRoomEntry()
{
    if (!m_entry) {
        const auto stored = m_preferences.text(key);
        if (!stored)
            return {};
        try {
            m_entry = readPendingGuestRoomEntryJson(decodeJson(stored->toUtf8()).toObject());
        } catch (const FailureError &) {
            clearPendingGuestRoomEntry();
        }
    }
    // Checks the copy in memory too, as it may have grown too old since it was written. Clearing
    // also empties m_entry, so the caller then gets nothing.
    if (m_entry && !isUsable(*m_entry))
        clearPendingGuestRoomEntry();
    return m_entry;
}

void PendingGuestRoom::clearPendingGuestRoomEntry()
{
    m_entry.reset();
    m_preferences.remove(key);
}

bool PendingGuestRoom::isUsable(const PendingGuestRoomEntry &entry) const
{
    constexpr qint64 twoHours = 2 * 60 * 60 * 1000;
    // The distance counts in both directions: a record saved at 10:00 is usable until 12:00, and
    // also when the clock now says 8:00, but not at 7:59.
    return entry.room.roomNumber > 0 && !entry.displayName.isEmpty() &&
           std::abs(m_clock.msSinceEpoch() - entry.savedAtMs) <= twoHours; // the clock may have been set back
}
