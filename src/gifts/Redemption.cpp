/*
 * Redeems earnings through Payments and keeps the wallet that says how much is left.
 * redeemEarnings() checks an order against that wallet, and pay() holds it in m_open under its
 * account until a result comes, which settle() reports and turns into a new wallet. Wallets arrive
 * both with results and from readWallet(), so each carries the number of its request, and take()
 * drops those older than m_latest.
 */
#include "Redemption.h"

#include "GiftNumbers.h"
#include "base/Json.h"
#include "services/RefusalText.h"

#include <limits>

// `percent` hundredths of the amount. It divides first, as the product of a very long amount would overflow.
static qint64 percentOf(qint64 amount, qint64 percent)
{
    // 12345 at 30 percent: 123 * 30 + 45 * 30 / 100 = 3690 + 13 = 3703.
    const qint64 hundreds = amount / 100;
    // The `- 1` leaves room for the remainder's part, which is less than `percent`. What would
    // still be too large is capped at the maximum.
    if (percent > 0 && hundreds > std::numeric_limits<qint64>::max() / percent - 1)
        return std::numeric_limits<qint64>::max();
    return hundreds * percent + amount % 100 * percent / 100;
}

// Members are initialised in the order of their declaration, and each needs the one before it, so
// fee, net and points must stay in that order. 1000 with a fee of 10 percent and a rate of 50
// gives 100, 900 and 450.
RedemptionSum::RedemptionSum(const RedemptionOption &option, qint64 amount)
    : fee(percentOf(amount, option.feePercent)), net(amount - fee), points(percentOf(net, option.pointsRate))
{}

bool canRedeemAmount(const RedemptionOption &option, qint64 amount)
{
    const qint64 net = RedemptionSum(option, amount).net;
    return option.enabled && amount >= 1 && net >= 1 && net >= option.minNet;
}

// Payments keeps a reference to the needs, so it gets the member m_needs and not the parameter,
// and m_needs must stay declared before m_payments.
Redemption::Redemption(const GiftNeeds &needs, GiftShowcases &showcases, GiftWallet &wallet)
    : m_needs(needs), m_showcases(showcases), m_giftWallet(wallet), m_payments(m_needs, "redemptions_unanswered_v2")
{
    connect(&wallet, &GiftWallet::changed, this, &Redemption::changed);
}

void Redemption::redeemEarnings(const QString &type, qint64 amount)
{
    // Without a known wallet there is nothing to check the amount against, so nothing is sent.
    if (isRunning() || isUnclear() || !m_wallet || amount > m_wallet->availableEarnings)
        return;
    const auto isIt = [&](const RedemptionOption &option) {
        return option.type == type && canRedeemAmount(option, amount);
    };
    if (!std::ranges::any_of(m_wallet->redemptionOptions, isIt))
        return;
    const QJsonObject order{{"type", type}, {"amount", amount}};
    const QString address = m_needs.api.addresses().fixedApiUrl("gifts/redeem");
    m_flows.run(pay(m_payments.make(address, order, m_needs.changes.account())));
}

Task<> Redemption::resume()
{
    // unfinished() leaves out payments that are under way, so tryAgain() can come here while one
    // is still running.
    const QList<Payment> payments = co_await m_payments.unfinished();
    for (const Payment &payment : payments)
        m_flows.run(pay(payment));
}

Task<> Redemption::pay(Payment payment)
{
    // The number is drawn before the payment is sent, so a wallet that is requested during the
    // wait counts as newer than the one in the payment's reply.
    const int asked = nextRequest();
    // True once the user no longer waits for the result, which then has to say that it is about an earlier redemption.
    bool isEarlier = payment.mayBeDone;
    const qint64 amount = payment.order["amount"].toInteger();
    m_open[payment.account] = {.amount = amount, .isUnanswered = isEarlier};
    Q_EMIT changed();
    const auto onSilence = [&] {
        // A resumed payment starts as an earlier one, so its silence isn't announced again.
        if (std::exchange(isEarlier, true))
            return;
        // This has to come before notice(), which only names the amount of a redemption that is
        // marked as unanswered.
        m_open[payment.account].isUnanswered = true;
        readWallet();
        tellUnknown(payment, notice());
    };
    const std::optional<ChangeResult> result = co_await m_payments.pay(payment, onSilence);
    // Without a result the entry stays and blocks further redemptions of this account until
    // resume() has finished the payment.
    if (result)
        m_open.remove(payment.account);
    else
        m_open[payment.account].isUnanswered = true;
    if (result)
        settle(payment, *result, isEarlier, asked);
    else if (!isEarlier)
        tellUnknown(payment, m_needs.text("rooms.session_expired"));
    Q_EMIT changed();
}

bool Redemption::isRunning() const
{
    const auto open = m_open.constFind(m_needs.changes.account());
    return open != m_open.cend() && !open->isUnanswered;
}

bool Redemption::isUnanswered() const
{
    return m_open.value(m_needs.changes.account()).isUnanswered;
}

QString Redemption::notice() const
{
    if (!isUnanswered())
        return m_isUnclear ? m_needs.text("gifts.showcase.redemption_unclear") : QString();
    const qint64 amount = m_open.value(m_needs.changes.account()).amount;
    return m_needs.text("gifts.showcase.redemption_unknown", amountValues("amount", amount));
}

void Redemption::settle(const Payment &payment, const ChangeResult &result, bool isEarlier, int asked)
{
    if (!result.isDone()) {
        tell(refusalText(m_needs.texts, result, m_needs.text("gifts.showcase.redemption_failed")), isEarlier);
        readWallet(); // the refusal may mean that less is left than was known here
        return;
    }
    std::optional<ShowcaseWallet> wallet;
    // An unreadable wallet is treated like a missing one: the redemption itself succeeded and is
    // still reported as such.
    try {
        // After a lost answer the service repeats its first one, whose balance may be outdated.
        if (result.reply.json["wallet"].isObject() && !isEarlier)
            wallet = readShowcaseWallet(result.reply.json["wallet"].toObject());
    } catch (const FailureError &) {
    }
    tell(successText(payment, result.reply.json), isEarlier);
    if (!wallet)
        return shutUntilRead();
    take(*wallet, asked);
    readWallet(); // a newer answer may already have replaced this one, and it doesn't know of this redemption
}

void Redemption::tellUnknown(const Payment &payment, const QString &text)
{
    m_payments.tell(payment, m_needs.text("gifts.showcase.redemption_unknown_title"), text);
}

void Redemption::tell(const QString &text, bool isEarlier)
{
    if (isEarlier)
        m_needs.notices.showForSure(m_needs.text("gifts.showcase.redemption_earlier", {{"text", text}}));
    else
        m_needs.notices.showSnackBar(text);
}

QString Redemption::successText(const Payment &payment, const QJsonObject &reply) const
{
    const bool isPoints = payment.order["type"] == QJsonValue("points");
    const char *key = isPoints ? "points" : "net";
    const QList<RedemptionOption> options = m_wallet ? m_wallet->redemptionOptions : ShowcaseWallet::usualOptions();
    const auto option = std::ranges::find(options, payment.order["type"].toString(), &RedemptionOption::type);
    const RedemptionSum sum(option == options.end() ? RedemptionOption() : *option,
                            payment.order["amount"].toInteger());
    // The service's own figure comes first. A result that was taken from the ledger may lack it,
    // and then the sum is worked out from the option's fee and rate.
    const qint64 added =
        jsonInteger(reply[QLatin1String(isPoints ? "points_added" : "net")]).value_or(isPoints ? sum.points : sum.net);
    return m_needs.text(isPoints ? "gifts.showcase.redemption_success_points"
                                 : "gifts.showcase.redemption_success_gift",
                        amountValues(key, added));
}

void Redemption::take(const ShowcaseWallet &wallet, int asked)
{
    // When request 8 has been answered before request 7, the answer to 7 is dropped here. An equal
    // number is accepted.
    if (asked < m_latest)
        return;
    m_latest = asked;
    m_isUnclear = false;
    m_wallet = wallet;
    m_giftWallet.take(wallet.sendBalance, asked);
    Q_EMIT changed();
}

// Answers to earlier requests may not include the latest redemption, so they are ignored from here on.
void Redemption::shutUntilRead()
{
    m_isUnclear = true;
    m_latest = nextRequest();
    readWallet();
}

void Redemption::tryAgain()
{
    // This wakes a payment that is pausing between two looks into the ledger.
    m_payments.hurry();
    resumePayments(); // one that stopped with the session isn't being sent any more
    readWallet();
}

void Redemption::readWallet()
{
    m_isReading = true;
    m_reading.restart(readWalletAnew());
    Q_EMIT changed();
}

Task<> Redemption::readWalletAnew()
{
    // Drawn before the first wait, so that a request which begins meanwhile gets a later number
    // and wins.
    const int asked = nextRequest();
    const auto account = co_await m_needs.sessionStore.loadSavedAccount();
    const GiftShowcases::Person self{.userId = account ? account->id : 0};
    try {
        const ShowcaseProfile profile = co_await m_showcases.fetchGiftShowcase(self, GiftShowcases::Newest);
        // Only the user's own profile may replace the wallet. Without a saved account the request
        // goes out with the id 0.
        if (profile.isOwner && profile.wallet)
            take(*profile.wallet, asked);
    } catch (const FailureError &) {
        // The known wallet stays, and the user can try again.
    }
    m_isReading = false;
    Q_EMIT changed();
}

void Redemption::clear()
{
    m_reading.end();
    m_isReading = false;
    // The new number shuts out answers that were requested before the change of user, which would
    // otherwise bring back the former user's wallet. m_open stays, as its entries belong to their
    // accounts.
    m_latest = nextRequest();
    m_isUnclear = false;
    m_wallet.reset();
    m_payments.forgetNews();
    Q_EMIT changed();
}
