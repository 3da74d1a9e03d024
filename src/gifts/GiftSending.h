// Pays for gifts. One for the whole run: what was begun is finished and told, wherever the user is by then.
//
// Each gift goes out under a key, which stays the same for the same gift and person until the service has answered.
#pragma once

#include "gifts/GiftNeeds.h"
#include "gifts/GiftWallet.h"
#include "gifts/Payments.h"
#include "room/RoomController.h"

class GiftSending : public QObject
{
    Q_OBJECT

public:
    GiftSending(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room);

    // Does nothing while the same gift is on its way to the same person.
    void sendGift(qint64 giftId, const QString &receiverIdentity, const QString &receiverName);
    bool isOnItsWay(qint64 giftId, const QString &receiverIdentity) const;

    // What was given lately, the latest first: up to eight gifts.
    QList<qint64> recentGiftIds() const;

Q_SIGNALS:
    void changed();
    void paid(const GiftEvent &event); // by somebody who is still in the same room

private:
    struct Order {
        qint64 giftId;
        QString receiverIdentity;
        QString receiverName = {};

        bool operator==(const Order &other) const; // the same gift for the same account
    };

    // As the user is told; without a text all went well.
    struct Problem {
        QString text = {};
        QString title = "gifts.error_title"; // its key
    };

    Task<> send(Order order);
    Task<Problem> pay(Order order);
    Problem problem(const QString &key) const { return {.text = m_needs.text(key)}; }
    Problem refusal(const ApiReply &reply, const QString &receiverName) const;
    void recordRecentGiftSend(qint64 giftId);

    const GiftNeeds m_needs;
    GiftWallet &m_wallet;
    RoomController &m_room;
    QList<Order> m_onTheirWay;
    PaymentKeys m_keys;
    Scope m_flows;
};
