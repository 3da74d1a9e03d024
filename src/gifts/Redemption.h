// Turns earnings into credits or points. One for the whole run: one redemption at a time, and its end is told, wherever
// the user is by then.
//
// Where no answer comes, nobody here can say whether it was done. Then nothing more is redeemed until the wallet has been
// read anew, and the next try for the same amount has the same key: the service does it once at most.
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
    bool isUnclear() const { return m_isUnclear; } // what the user has left: nothing can be redeemed until it is read

    // Of the user, as it is known now. Whoever asks the service for it says when, so nothing older replaces it.
    const std::optional<ShowcaseWallet> &wallet() const { return m_wallet; }
    int ask() { return ++m_asked; }
    void take(const ShowcaseWallet &wallet, int asked);
    Q_INVOKABLE void readWallet();
    bool isReading() const { return m_isReading; }

    void clear(); // somebody else is signed in, or nobody

Q_SIGNALS:
    void changed();

private:
    Task<> redeem(RedemptionOption option, qint64 amount);
    Task<> settle(RedemptionOption option, qint64 amount, ApiReply reply, bool isRepeated);
    Task<> readWalletAnew();
    void shutUntilRead();
    void tellSuccess(const RedemptionOption &option, qint64 amount, const QJsonObject &reply);

    const GiftNeeds m_needs;
    GiftShowcases &m_showcases;
    GiftWallet &m_giftWallet;
    PaymentKeys m_keys;
    std::optional<ShowcaseWallet> m_wallet;
    bool m_isRunning = false;
    bool m_isUnclear = false;
    bool m_isReading = false;
    int m_asked = 0;
    int m_latest = 0; // what is known answers this question
    int m_person = 0; // changes with who is signed in
    Scope m_reading;
    Scope m_flows;
};
