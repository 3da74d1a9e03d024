// The numbers above the rooms list.
#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

// A plain value of counts that QML reads by property name. The properties have no change signals,
// so whoever holds the value has to announce a new one.
struct RoomListStats {
    Q_GADGET
    QML_VALUE_TYPE(roomListStats)
    Q_PROPERTY(qint64 totalRooms MEMBER totalRooms)
    Q_PROPERTY(qint64 totalOnline MEMBER totalOnline)
    Q_PROPERTY(qint64 premiumRooms MEMBER premiumRooms)
    Q_PROPERTY(qint64 premiumOnline MEMBER premiumOnline)
    Q_PROPERTY(qint64 favoriteRooms MEMBER favoriteRooms)
    Q_PROPERTY(qint64 favoriteOnline MEMBER favoriteOnline)
    Q_PROPERTY(qint64 countries MEMBER countries)

public:
    qint64 totalRooms = 0;
    qint64 totalOnline = 0;
    qint64 premiumRooms = 0;
    qint64 premiumOnline = 0;
    qint64 favoriteRooms = 0;
    qint64 favoriteOnline = 0;
    qint64 countries = 0;

    // Compares all seven counts, so a single differing number makes two values unequal.
    bool operator==(const RoomListStats &) const = default;
};
