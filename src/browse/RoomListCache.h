// The list of rooms as it is stored on this computer, so that the next start can show it immediately.
#pragma once

#include "browse/RoomListPage.h"

#include <optional>

struct RoomListCache {
    QList<RoomSummary> rooms;
    double scrollOffset = 0;
    int currentPage = 1; // the last page whose rooms are stored
    bool hasMore = true;
    RoomListFigures figures;
    QString selectedCountry; // empty when none is selected. Agreed: it is stored although nobody reads it
    std::optional<qint64> lastLoadedAt = {}; // ms since 1970
};

QJsonObject roomListStateToJson(const RoomListCache &cache);

// Throws FailureError when a value has an unexpected type.
RoomListCache readRoomListCache(const QJsonObject &json);
