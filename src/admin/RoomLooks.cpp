#include "RoomLooks.h"

#include "base/Failure.h"
#include "base/Json.h"

static int templateIdOf(const QJsonObject &entry, qsizetype place)
{
    const QJsonValue id = entry["id"];
    const qint64 number = jsonInteger(id.isNull() || id.isUndefined() ? entry["template_id"] : id).value_or(0);
    return int(number >= 1 && number <= INT_MAX ? number : place + 1);
}

static RoomLook readLook(QJsonObject json, int id)
{
    json["id"] = id;
    RoomLook look;
    try {
        look = {readRoomTheme(json), json};
    } catch (const FailureError &) {
        // Staff can choose it all the same: other programs get this theme from the service by its number.
    }
    look.theme.id = id;
    look.theme.name = jsonText(json["name"]);
    return look;
}

QList<RoomLook> readRoomLooks(const QList<QJsonObject> &templates)
{
    QList<int> ids;
    for (const QJsonObject &entry : templates)
        ids << templateIdOf(entry, ids.size());
    const bool areAllTheSame = ids.size() > 1 && ids.count(ids.first()) == ids.size();
    QList<RoomLook> looks;
    for (qsizetype i = 0; i < ids.size(); ++i) {
        if (areAllTheSame)
            ids[i] = int(i + 1);
        if (ids.indexOf(ids[i]) == i)
            looks << readLook(templates[i], ids[i]);
    }
    return looks;
}

QList<RoomLook> ownRoomLooks()
{
    QList<RoomLook> looks;
    for (const RoomTheme &preset : roomThemePresets())
        looks << RoomLook{preset, roomThemeToJson(preset)};
    return looks;
}
