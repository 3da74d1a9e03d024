// A public room as the service lists it: what its card shows and what a join needs.
#pragma once

#include "base/Colors.h"

#include <QJsonObject>
#include <QtQml/qqmlregistration.h>

struct RoomSummary {
    Q_GADGET
    QML_VALUE_TYPE(roomSummary)
    Q_PROPERTY(double roomNumber MEMBER roomNumber) // views know no whole numbers of 64 bits
    Q_PROPERTY(QString roomName MEMBER roomName)
    Q_PROPERTY(QString roomDisplayName READ roomDisplayName)
    Q_PROPERTY(QString description MEMBER description)
    Q_PROPERTY(QString roomImageUrl MEMBER roomImageUrl)
    Q_PROPERTY(bool isLocked MEMBER isLocked)
    Q_PROPERTY(bool isPremium READ isPremium)
    Q_PROPERTY(QColor roomPremiumColor READ roomPremiumColor)
    Q_PROPERTY(QColor roomPremiumTextColor READ roomPremiumTextColor)
    Q_PROPERTY(bool isPremiumStyled READ isPremiumStyled)
    Q_PROPERTY(QString cardDescription READ cardDescription)
    Q_PROPERTY(int onlineCount MEMBER onlineCount)

public:
    qint64 roomNumber = 0;
    QString roomName = {};
    QString description = {};
    QString roomImageUrl = {}; // null when the room has no picture; the same holds for the colours and the country
    bool isLocked = false;
    qint64 maxParticipants = 50;
    QString ownerName = {};
    qint64 premium = 0; // as the service writes it
    QString premiumColor = {};
    QString premiumTextColor = {};
    QString countryCode = {}; // may be several, with commas between them
    qint64 onlineCount = 0;

    // The room's name, or its number when it has no name.
    QString roomDisplayName() const { return roomName.isEmpty() ? QString::number(roomNumber) : roomName; }
    bool isPremium() const { return premium == 1; }

    // The colours of a premium room's card and of the text on it. They are invalid when the room has no colours of its
    // own.
    QColor roomPremiumColor() const { return isPremium() ? parseHexColor(premiumColor) : QColor(); }
    QColor roomPremiumTextColor() const;
    bool isPremiumStyled() const { return roomPremiumColor().isValid(); }

    // The second line on the room's card; empty when there is none.
    QString cardDescription() const;

    bool operator==(const RoomSummary &) const = default;
};

// Throws FailureError when a value has an unexpected type.
RoomSummary readRoomSummary(const QJsonObject &json);

QJsonObject roomSummaryToJson(const RoomSummary &room);
