// What the service offers as a gift, and one that somebody has sent.
#pragma once

#include "base/JsonRecord.h"

#include <QQmlEngine>

class GiftCatalogItem
{
    Q_GADGET
    QML_VALUE_TYPE(giftCatalogItem)
    Q_PROPERTY(double id MEMBER id) // views know no whole numbers of 64 bits
    Q_PROPERTY(double price MEMBER price)
    Q_PROPERTY(QString priceText READ priceText)
    Q_PROPERTY(bool isLarge READ isLarge)
    Q_PROPERTY(QString thumbnail MEMBER thumbnail)
    Q_PROPERTY(QString preview READ preview)
    Q_PROPERTY(QString animationType MEMBER animationType)

public:
    qint64 id = 0;
    QString nameAr = {};
    QString nameEn = {};
    qint64 price = 0;       // in coins
    QString thumbnail = {}; // addresses; any of them may be empty
    QString smallAnimation = {};
    QString largeAnimation = {};
    QString animationType = "lottie"; // "lottie", "webp", "mp4" or others
    QString animationSize = "small";

    bool isLarge() const;
    QString priceText() const;

    // What a celebration over the whole room plays. Empty: there is only the thumbnail.
    const QString &celebration() const { return largeAnimation.isEmpty() ? smallAnimation : largeAnimation; }
    // The same in the picker, where there is always something to see.
    QString preview() const;

    bool operator==(const GiftCatalogItem &) const = default;
};

// Large gifts are celebrated over the whole room. The service writes "large" or "both".
bool isLargeGiftSize(const QString &animationSize);

// As the service writes it. Throws FailureError when a value has an unexpected type.
GiftCatalogItem readGift(const JsonRecord &json);

// A gift on its way through the room. Whose names these are was looked up, so they can be shown as they are.
struct GiftEvent {
    qint64 transactionId = 0; // the service's, or 0
    qint64 giftId = 0;        // perhaps of one that the catalog doesn't know
    bool isLarge = false;

    QString senderIdentity = {}; // empty: the service didn't say
    QString senderName = {};
    QString receiverIdentity = {}; // the same
    QString receiverName = {};
    bool isForUser = false;

    bool operator==(const GiftEvent &) const = default;
};
