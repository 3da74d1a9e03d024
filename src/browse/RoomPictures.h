// The service's pictures for rooms that have none.
#pragma once

#include "base/AppWide.h"
#include "services/ServiceAddresses.h"

// Takes the three picture addresses from ServiceAddresses once, in the constructor, and offers
// them to QML. The properties are CONSTANT and have no change signal, so a view wouldn't notice if
// the members were changed after construction.
class RoomPictures : public QObject, public AppWide<RoomPictures>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString room MEMBER m_room CONSTANT)
    Q_PROPERTY(QString lockedRoom MEMBER m_lockedRoom CONSTANT)
    Q_PROPERTY(QString lockedPremiumRoom MEMBER m_lockedPremiumRoom CONSTANT)

public:
    explicit RoomPictures(const ServiceAddresses &addresses, QObject *parent = nullptr)
        : QObject(parent), m_room(addresses.roomPicture()), m_lockedRoom(addresses.lockedRoomPicture()),
          m_lockedPremiumRoom(addresses.lockedPremiumRoomPicture())
    {}

private:
    QString m_room;
    QString m_lockedRoom;
    QString m_lockedPremiumRoom;
};
