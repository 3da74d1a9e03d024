/*
 * Builds a page from the service's JSON. The rooms are read first, because their number and the
 * people in them stand in for totals that the answer leaves out. A value of the wrong type
 * anywhere refuses the whole page, so a caller gets either all of it or nothing.
 */
#include "RoomListPage.h"

#include "base/Json.h"
#include "base/JsonRecord.h"

#include <QJsonArray>

RoomListPage readRoomListPage(const QJsonObject &json)
{
    const JsonRecord record(json);
    RoomListPage page{.rooms = readRooms(json.value("rooms")), .hasMore = record.truth("has_more")};
    qint64 online = 0;
    for (const RoomSummary &room : std::as_const(page.rooms))
        online += room.onlineCount;
    // Without totals in the answer, three rooms with 4, 0 and 6 people give a totalCount of 3 and
    // a totalOnline of 10. The premium figures have no such substitute here.
    page.figures = {
        .totalCount = record.integer("total_count", page.rooms.size()),
        .totalOnline = record.integer("total_online", online),
        .countryRoomCounts = readCountryFigures(json, "country_counts"),
        .countryOnlineCounts = readCountryFigures(json, "country_online_counts"),
        .premiumCount = record.integer("premium_count"),
        .premiumOnline = record.integer("premium_online"),
    };
    // These two are read only because a wrong type in them means a damaged answer.
    record.integer("page");
    record.integer("limit");
    return page;
}

QList<RoomSummary> readRooms(const QJsonValue &json)
{
    if (!isListOrAbsent(json))
        JsonRecord::refuse("rooms");
    const QJsonArray entries = json.toArray();
    QList<RoomSummary> rooms;
    rooms.reserve(entries.size());
    for (const auto &entry : entries) {
        if (!entry.isObject())
            JsonRecord::refuse("rooms");
        rooms.append(readRoomSummary(entry.toObject()));
    }
    return rooms;
}

CountryFigures readCountryFigures(const QJsonObject &json, const QString &key)
{
    const QJsonValue value = json.value(key);
    if (!value.isObject() && !value.isNull() && !value.isUndefined())
        JsonRecord::refuse(key);
    CountryFigures figures;
    const QJsonObject countries = value.toObject();
    for (auto country = countries.begin(); country != countries.end(); ++country) {
        if (!country->isDouble() && !country->isNull())
            JsonRecord::refuse(key);
        figures.insert(country.key(), int(country->toDouble()));
    }
    return figures;
}
