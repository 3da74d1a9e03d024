// Sends what costs something, and keeps at it until the service has said what became of it.
//
// Each payment has a key by which the service recognises it, so the user pays once however often it is sent.
// That is why it can be sent again after a lost answer. Unanswered payments are stored, and the next run of
// the program takes them up.
#pragma once

#include "gifts/GiftNeeds.h"
#include "services/Change.h"

#include <map>

struct Payment {
    QString address;
    QJsonObject order;  // the request's body without the session token
    qint64 account = 0; // the service's number of the account that pays
    qint64 madeAt = 0;  // in ms since the epoch
    Clock::Duration askedAt = {}; // when the user asked for it, as Clock::elapsed() tells it; 0 in a later run
    bool mayBeDone = false; // an answer was lost, so the payment may have gone through

    QString key() const { return order["idempotency_key"].toString(); }
};

class Payments : public QObject
{
    Q_OBJECT

public:
    Payments(const GiftNeeds &needs, const QString &storedAs) : m_needs(needs), m_storedAs(storedAs) {}

    Payment make(const QString &address, QJsonObject order, qint64 account) const;

    // Sends the payment again and again until the service has answered. `onSilence` is called once, after the first
    // three tries without an answer, so that the user can be told. After half a day without an answer the payment is
    // given up, and the result is ChangeResult::Unknown. There is no result when the user's session ended while nobody
    // knew whether he had paid: unfinished() returns the payment once he has signed in again.
    Task<std::optional<ChangeResult>> pay(Payment payment, std::function<void()> onSilence);
    // Tells the user how a payment stands. He may have gone on to something else, and then this waits until he is free.
    // What still waits when the payment gets its answer isn't told any more.
    void tell(const Payment &payment, const QString &title, const QString &text);
    void hurry() { Q_EMIT hurried(); } // repeats unanswered payments now instead of waiting for the next try

    // The signed-in user's payments from an earlier run or an earlier session that are still unanswered and not
    // being sent at the moment.
    Task<QList<Payment>> unfinished();

Q_SIGNALS:
    void hurried();

private:
    Task<> tellWhenFree(Clock::Duration askedAt, QString title, QString text);
    void read();
    void write();
    void keep(const Payment &payment);
    void forget(const Payment &payment);
    void end(const Payment &payment); // it has its answer
    bool isTooOld(const Payment &payment) const;

    const GiftNeeds &m_needs;
    const QString m_storedAs;
    QList<Payment> m_open;
    QStringList m_asked; // keys of the payments that are being sent
    bool m_isRead = false;
    Scope m_telling;
    std::map<QString, Scope> m_waiting; // by the payment's key: what is to be told of it
};
