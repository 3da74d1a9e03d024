// One gift or one redemption, from the click until it is known what became of it.
#pragma once

#include "base/Clock.h"

#include <QJsonObject>

struct Payment {
    QString id; // the gift's key at the service, too
    QString address;
    QJsonObject order; // the request's body without the session token
    qint64 price = 0;  // of a gift; 0 when it isn't known
    qint64 account = 0; // the service's number of the account that pays
    qint64 madeAt = 0;  // in ms since the epoch
    Clock::Duration askedAt = {}; // when the user asked for it, as Clock::elapsed() tells it; 0 in a later run

    // What PaymentLedger has noted before the payment: the newest entry of its kind, and how many earlier payments like
    // this one weren't shown yet.
    std::optional<qint64> newestEntry = {};
    int unseen = 0;

    bool mayBeDone = false; // an answer was lost, so the payment may have gone through
    bool isMade = false; // it has
    QString token = {}; // of the session in which he asked; never stored

    // Only gifts have a key by which the service can recognise a payment that is sent once more.
    bool isGift() const { return order.contains("gift_id"); }
};
