/*
 * Converts the stored state of the room list to JSON and back. Both directions have to use the
 * same keys, because a key that only one of them knows is lost or read as its default. The rooms
 * keep their order in the array.
 */
#include "RoomListCache.h"

#include "base/JsonRecord.h"

#include <QJsonArray>

// Becomes an object with one number for each country code, such as {"SA": 12}.
static QJsonObject countryFigures(const CountryFigures &figures)
{
    QJsonObject json;
    for (const auto &[code, figure] : figures.asKeyValueRange())
        json.insert(code, figure);
    return json;
}

// An unset time and an empty country are written as null, so that they differ from a real value.
QJsonObject roomListStateToJson(const RoomListCache &cache)
{
    QJsonArray rooms;
    for (const RoomSummary &room : cache.rooms)
        rooms.append(roomSummaryToJson(room));
    return {
        {"rooms", rooms},
        {"scrollOffset", cache.scrollOffset},
        {"currentPage", cache.currentPage},
        {"hasMore", cache.hasMore},
        {"totalCount", cache.figures.totalCount},
        {"totalOnline", cache.figures.totalOnline},
        {"countryCounts", countryFigures(cache.figures.countryRoomCounts)},
        {"countryOnlineCounts", countryFigures(cache.figures.countryOnlineCounts)},
        {"premiumCount", cache.figures.premiumCount},
        {"premiumOnline", cache.figures.premiumOnline},
        {"selectedCountry", cache.selectedCountry.isEmpty() ? QJsonValue() : QJsonValue(cache.selectedCountry)},
        // The next four belong to the stored format, but the user has no such choices.
        {"filterOnlineOnly", false},
        {"filterPremiumOnly", false},
        {"isCountryGridExpanded", false},
        {"searchQuery", QString("")},
        {"lastLoadedAt", cache.lastLoadedAt ? QJsonValue(*cache.lastLoadedAt) : QJsonValue()},
    };
}

RoomListCache readRoomListCache(const QJsonObject &json)
{
    const JsonRecord record(json);
    // Without "currentPage" and "hasMore", the record counts as page 1 with more to follow, so the
    // remaining pages can still be loaded.
    RoomListCache cache{
        .rooms = readRooms(json.value("rooms")),
        .scrollOffset = json.value("scrollOffset").toDouble(),
        .currentPage = int(record.integer("currentPage", 1)),
        .hasMore = record.truth("hasMore", true),
        .figures =
            {
                .totalCount = record.integer("totalCount"),
                .totalOnline = record.integer("totalOnline"),
                .countryRoomCounts = readCountryFigures(json, "countryCounts"),
                .countryOnlineCounts = readCountryFigures(json, "countryOnlineCounts"),
                .premiumCount = record.integer("premiumCount"),
                .premiumOnline = record.integer("premiumOnline"),
            },
        .selectedCountry = record.text("selectedCountry"),
    };
    // A missing time stays unset instead of becoming 0. RoomDirectory then takes the list for
    // neither recent nor fresh, and loads it anew.
    if (record.has("lastLoadedAt"))
        cache.lastLoadedAt = record.integer("lastLoadedAt");
    return cache;
}
