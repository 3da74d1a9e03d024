// The rooms list as it is kept on this computer, so that the next start can show it at once.
#pragma once

#include "browse/RoomListPage.h"

#include <optional>

struct RoomListCache {
    QList<RoomSummary> rooms;
    double scrollOffset = 0;
    int currentPage = 1; // the last one that the rooms cover
    bool hasMore = true;
    RoomListFigures figures;
    QString selectedCountry; // empty without one
    std::optional<qint64> lastLoadedAt = {}; // ms since 1970
};

QJsonObject roomListStateToJson(const RoomListCache &cache);

// Throws FailureError when a value has an unexpected type.
RoomListCache readRoomListCache(const QJsonObject &json);
