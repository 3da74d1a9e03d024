// Pays for gifts. There is one for the whole run: a payment that has begun is finished, and the user is told its
// result, wherever he is by then.
//
// Until the service has answered, the same gift can't be sent to the same person again. After that it is a new gift
// with a payment of its own, never a repetition of the first.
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

    // Does nothing while the same gift is already being sent to the same person.
    void sendGift(qint64 giftId, const QString &receiverIdentity, const QString &receiverName);
    bool isOnItsWay(qint64 giftId, const QString &receiverIdentity) const; // until it is known what became of it
    // The same, and he has been told that no answer comes.
    bool isUnclear(qint64 giftId, const QString &receiverIdentity) const;
    void tellUnclear(const QString &receiverName); // when he wants to give it again
    // Tells the user that a gift which he asked for a while ago wasn't sent.
    void tellUnsent(const QString &receiverName, const QString &reason = {}) const;

    // Finishes payments that an earlier run of the program or an earlier session left without an answer.
    void resumePayments() { m_flows.run(resume()); }
    // When somebody else signs in, or the user signs out. His payments go on, and wait for him with their result.
    void forgetNews() { m_payments.forgetNews(); }

    // The gifts that the user sent lately, the latest first, at most eight.
    QList<qint64> recentGiftIds() const;

Q_SIGNALS:
    void changed();
    void paid(const GiftEvent &event); // only while the user is in the room in which he sent it, or there again

private:
    struct Order {
        qint64 giftId;
        QString receiverIdentity;
        QString receiverName = {};
        qint64 payer = 0; // his account
        bool isUnclear = false; // he doesn't wait for the answer any more

        bool operator==(const Order &other) const; // whether it is the same gift, from and for the same account
    };

    Task<> send(Order order);
    void setOnItsWay(const Order &order, bool isOnItsWay);
    void setUnclear(const Order &order);
    Task<> pay(Order order, Payment payment);
    Task<> resume();
    void settle(const Order &order, const Payment &payment, const ApiReply &reply, bool isEarlier, int asked);
    void explain(const Order &order, const Payment &payment, const ChangeResult &result, bool isEarlier);
    void refuse(const QString &text);
    void tellUnknown(const Payment &payment, const QString &text);
    void recordRecentGiftSend(qint64 giftId);

    const GiftNeeds m_needs;
    GiftWallet &m_wallet;
    RoomController &m_room;
    QList<Order> m_onTheirWay;
    Payments m_payments;
    Scope m_flows;
};
