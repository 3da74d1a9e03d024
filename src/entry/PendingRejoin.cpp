/*
 * Writes the record to a file and to the settings, and reads the file first. The settings are used
 * when the file is missing, damaged or holds a record that has expired, and both texts pass
 * through the same parsing and checks. When neither gives a usable record, both are deleted
 * together with the marks of a restart. A successful read deletes nothing, so the record stays
 * until it is cleared. As clearing removes the marks too, isAudioRestartFor has to be called
 * before that.
 */
#include "PendingRejoin.h"

#include "base/Json.h"
#include "base/JsonRecord.h"
#include "base/Numbers.h"
#include "base/WholeFile.h"

using namespace std::chrono_literals;

// Also serves as the name of the file, so another value would leave records in both places unread.
static const QString key = QStringLiteral("pending_room_rejoin_v1");
static const QString restartKey = QStringLiteral("audio_transition_restart_v1");
// The names of PendingRoomRejoinReason's members, in their order
static const QStringList reasons{"musicMode", "voiceMode", "settings", "background", "guestSignIn"};

// The reason is stored by its name. Each member of the enumeration needs an entry in `reasons`, as
// at() accepts no index outside the list.
QJsonObject pendingRoomRejoinToJson(const PendingRoomRejoin &record)
{
    return {{"accountId", record.accountId},
            {"roomNumber", record.room.roomNumber},
            {"roomName", record.room.roomName},
            {"displayName", record.as.name},
            {"avatarUrl", record.as.avatar},
            {"isPremium", record.room.isPremium()},
            {"roomDescription", record.room.description},
            {"savedAtMs", record.savedAtMs},
            {"reason", reasons.at(int(record.reason))},
            {"restoreMic", record.restoreMic},
            {"silentTransition", record.silentTransition}};
}

PendingRoomRejoin readPendingRoomRejoinJson(const QJsonObject &json)
{
    const JsonRecord record(json);
    // The position in the list is the member's value: "voiceMode" gives 1. An unknown name gives
    // -1, which becomes Settings below.
    const auto reason = reasons.indexOf(record.text("reason"));
    return {.accountId = record.integer("accountId"),
            .room = {.roomNumber = record.integer("roomNumber"),
                     .roomName = record.text("roomName"),
                     .description = record.text("roomDescription"),
                     .premium = record.truth("isPremium")},
            .as = {record.text("displayName"), record.text("avatarUrl")},
            .savedAtMs = record.integer("savedAtMs"),
            .reason = reason < 0 ? PendingRoomRejoinReason::Settings : PendingRoomRejoinReason(reason),
            .restoreMic = record.truth("restoreMic"),
            .silentTransition = record.truth("silentTransition")};
}

PendingRejoin::PendingRejoin(Clock &clock, Preferences &preferences, const QString &folder)
    : m_clock(clock), m_preferences(preferences), m_path(folder + u'/' + key + ".json"),
      m_markerPath(folder + "/audio_transition_restart.marker")
{}

void PendingRejoin::writePendingRoomRejoin(const PendingRoomRejoin &record)
{
    const QByteArray text = encodeJson(pendingRoomRejoinToJson(record));
    m_preferences.write(key, QString::fromUtf8(text));
    writeWholeFile(m_path, text, forItsUserAlone); // this may fail, as there is a copy among the settings
}

std::optional<PendingRoomRejoin> PendingRejoin::readPendingRoomRejoin()
{
    QFile file(m_path);
    std::optional<PendingRoomRejoin> record;
    if (file.open(QFile::ReadOnly))
        record = parsePendingRoomRejoin(file.readAll());
    file.close(); // an open file couldn't be deleted below
    if (!record)
        record = parsePendingRoomRejoin(m_preferences.text(key).value_or(QString()).toUtf8());
    if (!record)
        clearPendingRoomRejoin();
    return record;
}

void PendingRejoin::clearPendingRoomRejoin()
{
    QFile::remove(m_path);
    QFile::remove(m_markerPath);
    for (const QString &entry : {key, restartKey, restartKey + "_ms"})
        m_preferences.remove(entry);
}

bool PendingRejoin::isAudioRestartFor(qint64 savedAtMs) const
{
    // Five seconds are allowed either way: for a record saved at 100000, a mark between 95000 and
    // 105000 counts.
    const auto isThen = [savedAtMs](qint64 time) { return std::abs(time - savedAtMs) <= 5000; };
    QFile marker(m_markerPath);
    if (marker.open(QFile::ReadOnly) && isThen(readWholeNumber(QString::fromUtf8(marker.readAll())).value_or(0)))
        return true;
    const qint64 stored = m_preferences.integer(restartKey + "_ms").value_or(0);
    // Without a stored time the flag alone decides. With one, the time has to match too, so that
    // the mark of an earlier restart isn't taken for this one.
    return m_preferences.boolean(restartKey).value_or(false) && (stored == 0 || isThen(stored));
}

std::optional<PendingRoomRejoin> PendingRejoin::parsePendingRoomRejoin(const QByteArray &text) const
{
    try {
        const PendingRoomRejoin record = readPendingRoomRejoinJson(decodeJson(text).toObject());
        if (record.room.roomNumber > 0 && !isExpired(record))
            return record;
    } catch (const FailureError &) {
        // The file is damaged.
    }
    return {};
}

bool PendingRejoin::isExpired(const PendingRoomRejoin &record) const
{
    // The age is negative when the record seems to come from the future. A record that is 3
    // minutes old has expired if it is silent, but is otherwise valid for a day.
    const Clock::Duration age(m_clock.msSinceEpoch() - record.savedAtMs);
    const Clock::Duration longest = record.silentTransition ? 2min : 24h;
    return age > longest || age < -5min; // the clock may have been corrected meanwhile
}
