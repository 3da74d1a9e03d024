// Stores the room to which the next start has to bring the user back: because the program crashed there, or because it
// has restarted to change how it treats sound (see SoundRestart.h).
//
// The record is stored in a file, and a copy among the settings in case that the file can't be read. Neither contains a
// secret. A record is deleted when it is used, too old or unreadable.
#pragma once

#include "base/Enumerations.h"
#include "browse/RoomSummary.h"
#include "entry/SavedProfiles.h"

struct PendingRoomRejoin {
    qint64 accountId = 0; // the user's account, as nobody else may enter a room under his name
    RoomSummary room = {};
    SavedProfile as = {};
    qint64 savedAtMs = 0;
    PendingRoomRejoinReason reason = PendingRoomRejoinReason::Settings;
    bool restoreMic = false; // he was on the stage, so his microphone has to be opened again
    bool silentTransition = false; // the others aren't told that he was away; see SoundRestart.h
};

QJsonObject pendingRoomRejoinToJson(const PendingRoomRejoin &record);

// Throws FailureError when a value has an unexpected type.
PendingRoomRejoin readPendingRoomRejoinJson(const QJsonObject &json);

class PendingRejoin
{
public:
    PendingRejoin(Clock &clock, Preferences &preferences, const QString &folder);

    void writePendingRoomRejoin(const PendingRoomRejoin &record);
    std::optional<PendingRoomRejoin> readPendingRoomRejoin();
    void clearPendingRoomRejoin();

    // Whether the program ended at that time in order to restart. A file and a setting tell it; both are deleted with the
    // record.
    bool isAudioRestartFor(qint64 savedAtMs) const;

private:
    std::optional<PendingRoomRejoin> parsePendingRoomRejoin(const QByteArray &text) const;
    bool isExpired(const PendingRoomRejoin &record) const;

    Clock &m_clock;
    Preferences &m_preferences;
    const QString m_path;
    const QString m_markerPath;
};
