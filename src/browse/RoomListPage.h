// One page of the service's room list, with the totals that it sends beside the rooms.
#pragma once

#include "browse/RoomSummary.h"

#include <QMap>

using CountryFigures = QMap<QString, int>; // by country code

struct RoomListFigures {
    qint64 totalCount = 0;
    qint64 totalOnline = 0;
    CountryFigures countryRoomCounts;
    CountryFigures countryOnlineCounts;
    qint64 premiumCount = 0;
    qint64 premiumOnline = 0;

    bool operator==(const RoomListFigures &) const = default;
};

struct RoomListPage {
    QList<RoomSummary> rooms;
    bool hasMore = false;
    RoomListFigures figures = {};
};

// All throw FailureError when any value, also in a single room, has an unexpected type.
RoomListPage readRoomListPage(const QJsonObject &json);
QList<RoomSummary> readRooms(const QJsonValue &json);
CountryFigures readCountryFigures(const QJsonObject &json, const QString &key);
