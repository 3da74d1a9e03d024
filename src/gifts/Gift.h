// What the service offers as a gift, and one that somebody has sent.
#pragma once

#include "base/JsonRecord.h"

#include <QQmlEngine>

class GiftCatalogItem
{
    Q_GADGET
    QML_VALUE_TYPE(giftCatalogItem)
    Q_PROPERTY(double id MEMBER id) // a double, as JavaScript has no integers of 64 bits
    Q_PROPERTY(double price MEMBER price)
    Q_PROPERTY(QString priceText READ priceText)
    Q_PROPERTY(bool isLarge READ isLarge)
    Q_PROPERTY(QString thumbnail MEMBER thumbnail)
    Q_PROPERTY(QString preview READ preview)

public:
    qint64 id = 0;
    QString nameAr = {};
    QString nameEn = {};
    qint64 price = 0;       // in coins
    QString thumbnail = {}; // addresses; any of them may be empty
    QString smallAnimation = {};
    QString largeAnimation = {};
    QString animationSize = "small";

    bool isLarge() const;
    QString priceText() const;

    // The animation that is played over the whole room. Empty when the gift has only its thumbnail.
    const QString &celebration() const { return largeAnimation.isEmpty() ? smallAnimation : largeAnimation; }
    // What the picker shows of the gift: an animation, else the thumbnail.
    QString preview() const;

    bool operator==(const GiftCatalogItem &) const = default;
};

// Large gifts are celebrated over the whole room. The service writes "large" or "both".
bool isLargeGiftSize(const QString &animationSize);

// Reads a gift from the service's reply. Throws FailureError when a value has an unexpected type.
GiftCatalogItem readGift(const JsonRecord &json);

// A gift that somebody has sent. The names were looked up among the room's people, so views can show them as they are.
struct GiftEvent {
    qint64 transactionId = 0; // the service's number of the payment, or 0
    qint64 giftId = 0;        // the catalog may not know it
    bool isLarge = false;

    QString senderIdentity = {};
    QString senderName = {};
    QString receiverIdentity = {}; // empty when the sender's program told only his name
    QString receiverName = {};

    bool operator==(const GiftEvent &) const = default;
};
