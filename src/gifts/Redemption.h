// Turns earnings into credits or points. One for the whole run: one redemption at a time, and its end is told, wherever
// the user is by then. While one is unanswered nothing more is redeemed, as nobody knows what is left.
#pragma once

#include "gifts/GiftNeeds.h"
#include "gifts/GiftWallet.h"
#include "gifts/Payments.h"
#include "services/GiftShowcases.h"

// What comes out when so much is redeemed. Whatever doesn't make a whole credit or point is dropped.
struct RedemptionSum {
    RedemptionSum(const RedemptionOption &option, qint64 amount);

    qint64 fee;
    qint64 net;
    qint64 points;
};
bool canRedeemAmount(const RedemptionOption &option, qint64 amount);

class Redemption : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("one for the whole run")
    Q_PROPERTY(bool isRunning READ isRunning NOTIFY changed)
    Q_PROPERTY(bool isUnclear READ isUnclear NOTIFY changed)
    Q_PROPERTY(bool isReading READ isReading NOTIFY changed)

public:
    Redemption(const GiftNeeds &needs, GiftShowcases &showcases, GiftWallet &wallet);

    void redeemEarnings(const QString &type, qint64 amount);
    bool isRunning() const { return m_isRunning; }
    // What the user has left: nothing can be redeemed until it is known.
    bool isUnclear() const { return m_isUnclear || m_isUnanswered; }
    // Asks on for what an earlier run, or the session before this one, has left without an answer.
    void resumePayments() { m_flows.run(resume()); }

    // Of the user, as it is known now. Whoever asks the service for it says when, so nothing older replaces it. How many
    // coins he has only the GiftWallet knows: it hears of all that changes them.
    const std::optional<ShowcaseWallet> &wallet() const { return m_wallet; }
    const std::optional<qint64> &sendBalance() const { return m_giftWallet.sendBalance(); }
    int ask() { return m_giftWallet.ask(); }
    void take(const ShowcaseWallet &wallet, int asked);
    void readWallet();
    Q_INVOKABLE void tryAgain(); // to know what is left
    bool isReading() const { return m_isReading; }

    void clear(); // somebody else is signed in, or nobody

Q_SIGNALS:
    void changed();

private:
    Task<> redeem(QString type, qint64 amount);
    Task<> pay(Payment payment);
    Task<> resume();
    void settle(const Payment &payment, const ApiReply &reply, bool isEarlier, int asked);
    void tellUnknown(const Payment &payment);
    void tell(const QString &text, bool isEarlier);
    Task<> readWalletAnew();
    void shutUntilRead();
    QString successText(const Payment &payment, const QJsonObject &reply) const;

    const GiftNeeds m_needs;
    GiftShowcases &m_showcases;
    GiftWallet &m_giftWallet;
    Payments m_payments;
    std::optional<ShowcaseWallet> m_wallet;
    bool m_isRunning = false;
    bool m_isUnanswered = false;
    bool m_isUnclear = false;
    bool m_isReading = false;
    int m_latest = 0; // what is known answers this question
    int m_person = 0; // changes with who is signed in
    Scope m_reading;
    Scope m_flows;
};
