// Pays for gifts. One for the whole run: what was begun is finished and told, wherever the user is by then.
//
// A gift is on its way until the service has answered. So the same one to the same person is a second gift, with a price of
// its own, and never a try to repeat the first.
#pragma once

#include "gifts/GiftNeeds.h"
#include "gifts/GiftWallet.h"
#include "gifts/Payments.h"
#include "room/RoomController.h"

#include <QPointer>

class GiftSending : public QObject
{
    Q_OBJECT

public:
    GiftSending(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room);

    // Does nothing while the same gift is on its way to the same person.
    void sendGift(qint64 giftId, const QString &receiverIdentity, const QString &receiverName);
    bool isOnItsWay(qint64 giftId, const QString &receiverIdentity) const;

    // Asks on for what an earlier run, or the session before this one, has left without an answer.
    void resumePayments() { m_flows.run(resume()); }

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

    Task<> send(Order order);
    Task<> pay(Order order, Payment payment, QPointer<RoomSession> stay);
    Task<> resume();
    void settle(const Order &order, const Payment &payment, const ApiReply &reply, bool isEarlier, int asked);
    void refuse(const QString &text);
    void tellUnknown(const Order &order);
    void showDialog(const QString &title, const QString &text);
    void recordRecentGiftSend(qint64 giftId);

    const GiftNeeds m_needs;
    GiftWallet &m_wallet;
    RoomController &m_room;
    QList<Order> m_onTheirWay;
    Payments m_payments;
    Scope m_flows;
};
