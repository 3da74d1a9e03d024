/*
 * Builds the state of the stage from the service's JSON, with the defaults of FloorState as
 * fallbacks for the numbers.
 */
#include "FloorState.h"

#include "base/JsonRecord.h"

#include <QJsonArray>

static QStringList identities(const QJsonArray &entries)
{
    QStringList result;
    for (const auto &entry : entries) {
        // The way through QVariant also accepts a number: 42 becomes "42". Null and blank entries
        // are dropped.
        if (const QString identity = entry.toVariant().toString().trimmed(); !identity.isEmpty())
            result.append(identity);
    }
    return result;
}

FloorState readFloorState(const QJsonObject &reply)
{
    const JsonRecord record(reply);
    FloorState state;
    state.speakers = identities(record.list("speakers"));
    // The single name counts only when the list has given nobody, so a filled list wins.
    if (const QString speaker = record.text("speaker").trimmed(); state.speakers.isEmpty() && !speaker.isEmpty())
        state.speakers = QStringList(speaker);
    state.queue = identities(record.list("queue"));
    state.shared = record.truth("shared");
    state.maxTalkers = int(record.integer("maxTalkers", state.maxTalkers));
    state.isAdmin = record.truth("isAdmin");
    // Without the key the value stays empty, which differs from false. The number 1 counts as
    // true, the text "1" doesn't.
    if (const QJsonValue music = record.value("bgMusicEnabled"); record.has("bgMusicEnabled"))
        state.bgMusicEnabled = music == QJsonValue(true) || music == QJsonValue(1);
    state.talkTimeVisitor = int(record.integer("talkTimeVisitor", state.talkTimeVisitor));
    state.talkTimeMember = int(record.integer("talkTimeMember", state.talkTimeMember));
    state.talkTimeAdmin = int(record.integer("talkTimeAdmin", state.talkTimeAdmin));
    return state;
}
