#include "FloorState.h"

#include "base/JsonRecord.h"

#include <QJsonArray>

static QStringList identities(const QJsonValue &list)
{
    QStringList result;
    const QJsonArray entries = list.toArray();
    for (const auto &entry : entries) {
        if (const QString identity = entry.toVariant().toString().trimmed(); !identity.isEmpty())
            result.append(identity);
    }
    return result;
}

FloorState readFloorState(const QJsonObject &reply)
{
    const JsonRecord record(reply);
    FloorState state;
    state.speakers = identities(record.value("speakers"));
    if (const QString speaker = record.text("speaker").trimmed(); state.speakers.isEmpty() && !speaker.isEmpty())
        state.speakers = QStringList(speaker);
    state.queue = identities(record.value("queue"));
    state.shared = record.truth("shared");
    state.maxTalkers = int(record.integer("maxTalkers", state.maxTalkers));
    state.isAdmin = record.truth("isAdmin");
    if (const QJsonValue music = record.value("bgMusicEnabled"); !music.isUndefined())
        state.bgMusicEnabled = music == QJsonValue(true) || music == QJsonValue(1);
    state.talkTimeVisitor = int(record.integer("talkTimeVisitor", state.talkTimeVisitor));
    state.talkTimeMember = int(record.integer("talkTimeMember", state.talkTimeMember));
    state.talkTimeAdmin = int(record.integer("talkTimeAdmin", state.talkTimeAdmin));
    return state;
}
