// The room that the user is put back into when the program starts again, because it broke off while he was there or
// restarted to change how it treats sound.
//
// The record lies in a file of the program's own. Its copy among the settings is read when the file can't be. Neither
// holds a secret. A record is deleted when it is used, and when it turns out to be too old or unreadable.
#pragma once

#include "base/Enumerations.h"
#include "browse/RoomSummary.h"
#include "entry/SavedProfiles.h"

struct PendingRoomRejoin {
    qint64 accountId = 0; // whose it is: nobody else is put into a room under his name
    RoomSummary room = {};
    SavedProfile as = {};
    qint64 savedAtMs = 0;
    PendingRoomRejoinReason reason = PendingRoomRejoinReason::Settings;
    bool restoreMic = false;       // he was on the stage, and his microphone opens again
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

    // Whether the program ended at that time to start again. The marks that tell it are deleted with the record.
    bool isAudioRestartFor(qint64 savedAtMs) const;

private:
    std::optional<PendingRoomRejoin> parsePendingRoomRejoin(const QByteArray &text) const;
    bool isExpired(const PendingRoomRejoin &record) const;

    Clock &m_clock;
    Preferences &m_preferences;
    const QString m_path;
    const QString m_markerPath;
};
