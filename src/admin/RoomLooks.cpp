#include "RoomLooks.h"

#include "base/Failure.h"
#include "base/Json.h"

static int templateIdOf(const QJsonObject &entry, qsizetype place)
{
    const QJsonValue id = entry["id"];
    const qint64 number = jsonInteger(id.isNull() || id.isUndefined() ? entry["template_id"] : id).value_or(0);
    return int(number >= 1 && number <= INT_MAX ? number : place + 1);
}

static RoomTheme readLook(const QJsonObject &json, int id)
{
    RoomTheme look;
    try {
        look = readRoomTheme(json);
    } catch (const FailureError &) {
        // Staff can choose it all the same, by its number.
    }
    look.id = id;
    look.name = jsonText(json["name"]);
    return look;
}

QList<RoomTheme> readRoomLooks(const QList<QJsonObject> &templates)
{
    QList<int> ids;
    for (const QJsonObject &entry : templates)
        ids << templateIdOf(entry, ids.size());
    const bool areAllTheSame = ids.size() > 1 && ids.count(ids.first()) == ids.size();
    QList<RoomTheme> looks;
    for (qsizetype i = 0; i < ids.size(); ++i) {
        if (areAllTheSame)
            ids[i] = int(i + 1);
        if (ids.indexOf(ids[i]) == i)
            looks << readLook(templates[i], ids[i]);
    }
    return looks;
}
