// Turns earnings into coins or points. There is one for the whole run. It makes one redemption at a time and tells its
// result wherever the user is by then. While one is unanswered, nobody knows how much is left, so no other can begin.
#pragma once

#include "gifts/GiftNeeds.h"
#include "gifts/GiftWallet.h"
#include "gifts/Payments.h"
#include "services/GiftShowcases.h"

// What the user gets for an amount. Fractions of a coin or point are dropped.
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
    Q_PROPERTY(QString notice READ notice NOTIFY changed)

public:
    Redemption(const GiftNeeds &needs, GiftShowcases &showcases, GiftWallet &wallet);

    void redeemEarnings(const QString &type, qint64 amount);
    bool isRunning() const; // one that the user waits for
    // Nobody knows at the moment how much is left, so nothing can be redeemed. `notice` tells why.
    bool isUnclear() const { return m_isUnclear || isUnanswered(); }
    QString notice() const;
    // Finishes redemptions that an earlier run of the program or an earlier session left without an answer.
    void resumePayments() { m_flows.run(resume()); }

    // The user's earnings as they are known. Call nextRequest() before each request that brings them, and pass its
    // number to take(), so that no older answer replaces a newer one. The number of his coins is kept in GiftWallet.
    const std::optional<ShowcaseWallet> &wallet() const { return m_wallet; }
    const std::optional<qint64> &sendBalance() const { return m_giftWallet.sendBalance(); }
    int nextRequest() { return m_giftWallet.nextRequest(); }
    void take(const ShowcaseWallet &wallet, int asked);
    Q_INVOKABLE void readWallet();
    Q_INVOKABLE void tryAgain(); // asks again how much is left, and what became of an unanswered redemption
    bool isReading() const { return m_isReading; }

    // When somebody else signs in, or the user signs out. A redemption goes on, and waits for him with its result.
    void clear();

Q_SIGNALS:
    void changed();

private:
    struct Open {
        qint64 amount = 0;
        bool isUnanswered = false; // it takes so long that the user doesn't wait for it any more
    };

    Task<> pay(Payment payment);
    Task<> resume();
    void settle(const Payment &payment, const ChangeResult &result, bool isEarlier, int asked);
    bool isUnanswered() const;
    void tellUnknown(const Payment &payment, const QString &text);
    void tell(const QString &text, bool isEarlier);
    Task<> readWalletAnew();
    void shutUntilRead();
    QString successText(const Payment &payment, const QJsonObject &reply) const;

    const GiftNeeds m_needs;
    GiftShowcases &m_showcases;
    GiftWallet &m_giftWallet;
    Payments m_payments;
    std::optional<ShowcaseWallet> m_wallet;
    QHash<qint64, Open> m_open; // by the account; of these it isn't known yet what became
    bool m_isUnclear = false; // a redemption was made, and what is left after it isn't known yet
    bool m_isReading = false;
    int m_latest = 0; // number of the request that `m_wallet` comes from
    Scope m_reading;
    Scope m_flows;
};
