// The totals above the list of rooms.
#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

// Carries the totals to QML as one value, which RoomListTabs::roomsDirectoryStats() puts together
// anew at each call. Every field starts at 0, so the sum for the favorites can be built up by
// adding.
struct RoomListStats {
    Q_GADGET
    QML_VALUE_TYPE(roomListStats)
    Q_PROPERTY(int totalRooms MEMBER totalRooms)
    Q_PROPERTY(int totalOnline MEMBER totalOnline)
    Q_PROPERTY(int premiumRooms MEMBER premiumRooms)
    Q_PROPERTY(int premiumOnline MEMBER premiumOnline)
    Q_PROPERTY(int favoriteRooms MEMBER favoriteRooms)
    Q_PROPERTY(int favoriteOnline MEMBER favoriteOnline)
    Q_PROPERTY(int countries MEMBER countries)

public:
    qint64 totalRooms = 0;
    qint64 totalOnline = 0;
    qint64 premiumRooms = 0;
    qint64 premiumOnline = 0;
    // Counts all starred rooms, while favoriteOnline covers only those that are loaded.
    qint64 favoriteRooms = 0;
    qint64 favoriteOnline = 0;
    qint64 countries = 0;

    bool operator==(const RoomListStats &) const = default;
};
