// Sends what costs something, once, and finds out what became of it.
//
// When the answer is lost, nobody knows whether the service was paid. It may not recognise a payment that is sent once
// more, or refuse it although the first one went through. So nothing is sent again until the service's ledger
// (PaymentLedger) has shown that the payment isn't there.
//
// A payment belongs to the account that asked for it: it goes on when its user leaves the room or signs out, and its
// result waits until he is signed in again. Unanswered ones are stored, and the next run of the program takes them up.
#pragma once

#include "gifts/OpenPayments.h"
#include "gifts/PaymentLedger.h"
#include "gifts/PaymentNews.h"
#include "services/Change.h"

class Payments : public QObject
{
    Q_OBJECT

public:
    Payments(const GiftNeeds &needs, const QString &storedAs)
        : m_needs(needs), m_open(needs.clock, needs.preferences, storedAs), m_ledger(needs, m_open), m_news(needs)
    {}

    Payment make(const QString &address, const QJsonObject &order, qint64 account) const;

    // Ends when it is known what became of the payment. `onSilence` is called when that takes long, so that the user can
    // be told. After half a day without any answer the result is ChangeResult::Unknown. There is none when the session
    // ended before, or somebody else has signed in: unfinished() returns the payment once its user has signed in again.
    Task<std::optional<ChangeResult>> pay(Payment payment, std::function<void()> onSilence);
    void hurry() { Q_EMIT hurried(); } // looks into the ledger now instead of later

    // The signed-in user's payments from an earlier run or session, of which nobody knows yet what became.
    Task<QList<Payment>> unfinished();

    // Tells the user how a payment stands. What is told before its end is taken back then.
    void tell(const Payment &payment, const QString &title, const QString &text);
    void forgetNews() { m_news.takeAllBack(); } // when somebody else signs in, or the user signs out

Q_SIGNALS:
    void hurried();

private:
    bool isOfUser(const Payment &payment) const { return payment.account == m_needs.changes.account(); }
    bool mayBeSentAgain(const Payment &payment) const;
    Task<QString> tokenFor(Payment payment);
    Task<ChangeResult> send(Payment payment);
    Task<PaymentLedger::Finding> askLedger(Payment payment);
    std::optional<ChangeResult> end(const Payment &payment, const ChangeResult &result);

    const GiftNeeds &m_needs;
    OpenPayments m_open;
    PaymentLedger m_ledger;
    PaymentNews m_news;
    QStringList m_underWay; // the ids of those that pay() is about
};
