#include "Redemption.h"

#include "GiftNumbers.h"
#include "base/Json.h"

#include <limits>

// A hundredth of the product. It has more digits than fit when somebody types very many.
static qint64 percentOf(qint64 amount, qint64 percent)
{
    const qint64 hundreds = amount / 100;
    if (percent > 0 && hundreds > std::numeric_limits<qint64>::max() / percent - 1)
        return std::numeric_limits<qint64>::max();
    return hundreds * percent + amount % 100 * percent / 100;
}

RedemptionSum::RedemptionSum(const RedemptionOption &option, qint64 amount)
    : fee(percentOf(amount, option.feePercent)), net(amount - fee), points(percentOf(net, option.pointsRate))
{
}

bool canRedeemAmount(const RedemptionOption &option, qint64 amount)
{
    const qint64 net = RedemptionSum(option, amount).net;
    return option.enabled && amount >= 1 && net >= 1 && net >= option.minNet;
}

Redemption::Redemption(const GiftNeeds &needs, GiftShowcases &showcases, GiftWallet &wallet)
    : m_needs(needs), m_showcases(showcases), m_giftWallet(wallet), m_keys(needs.preferences, "redemption_unanswered_v1")
{
}

void Redemption::redeemEarnings(const QString &type, qint64 amount)
{
    if (m_isRunning || m_isUnclear || !m_wallet || amount > m_wallet->availableEarnings)
        return;
    const auto isIt = [&](const RedemptionOption &option) { return option.type == type && canRedeemAmount(option, amount); };
    const auto &options = m_wallet->redemptionOptions;
    const auto option = std::find_if(options.begin(), options.end(), isIt);
    if (option == options.end())
        return;
    m_isRunning = true;
    Q_EMIT changed();
    m_flows.run(redeem(*option, amount));
}

Task<> Redemption::redeem(RedemptionOption option, qint64 amount)
{
    const int person = m_person;
    const auto account = co_await m_needs.session.loadSavedGoogleAccount();
    const QString token = co_await m_needs.session.readSessionToken();
    if (!account || token.isEmpty()) {
        m_isRunning = false;
        Q_EMIT changed();
        m_needs.refuse("rooms.session_expired");
        co_return;
    }
    const QString payment = QStringList{QString::number(account->id), option.type, QString::number(amount)}.join(u' ');
    const bool isRepeated = m_keys.isUnanswered(payment);
    const QJsonObject body{{"session_token", token},
                           {"type", option.type},
                           {"amount", amount},
                           {"idempotency_key", m_keys.keyOf(payment)}};
    const QString address = m_needs.api.addresses().fixedApiUrl("gifts/redeem");
    const ApiReply reply = co_await m_needs.api.postJson(address, body, ServiceApi::defaultLimit, 1);
    m_keys.take(payment, reply);
    m_isRunning = false;
    Q_EMIT changed();
    if (person == m_person)
        co_await settle(option, amount, reply, isRepeated);
}

Task<> Redemption::settle(RedemptionOption option, qint64 amount, ApiReply reply, bool isRepeated)
{
    const bool isSessionOver = mentionsInvalidSession(reply);
    const bool isBusy = reply.failure && reply.failure->kind == Failure::RateLimited;
    if (reply.isSuccess()) {
        std::optional<ShowcaseWallet> wallet;
        try {
            // The answer to an earlier try tells what was left then.
            if (reply.json["wallet"].isObject() && !isRepeated)
                wallet = readShowcaseWallet(reply.json["wallet"].toObject());
        } catch (const FailureError &) {
        }
        if (wallet)
            take(*wallet, ask());
        else
            shutUntilRead();
        tellSuccess(option, amount, reply.json);
        co_await m_giftWallet.refreshGiftWallet();
    } else if (isAnswer(reply) || isSessionOver || isBusy) {
        const QString reason = isSessionOver ? m_needs.text("rooms.session_expired") : ownReason(reply);
        m_needs.notices.showSnackBar(reason.isEmpty() ? m_needs.text("gifts.showcase.redemption_failed") : reason);
        readWallet(); // there may be less than was thought
    } else {
        shutUntilRead();
        const QVariantMap values{{"title", m_needs.text("gifts.showcase.redemption_unknown_title")},
                                 {"text", m_needs.text("gifts.showcase.redemption_unknown", {{"amount", formatGroupedNumber(amount)}})},
                                 {"cancelText", ""},
                                 {"confirmText", m_needs.text("gifts.ok")}};
        co_await m_needs.dialogs.confirm("ConfirmDialog", values);
    }
}

void Redemption::tellSuccess(const RedemptionOption &option, qint64 amount, const QJsonObject &reply)
{
    const RedemptionSum sum(option, amount);
    if (option.type == "points") {
        const qint64 points = jsonInteger(reply["points_added"]).value_or(sum.points);
        m_needs.tell("gifts.showcase.redemption_success_points", {{"points", formatGroupedNumber(points)}}, std::chrono::seconds(4));
    } else {
        const qint64 net = jsonInteger(reply["net"]).value_or(sum.net);
        m_needs.tell("gifts.showcase.redemption_success_gift", {{"net", formatCompactCount(net)}}, std::chrono::seconds(4));
    }
}

void Redemption::take(const ShowcaseWallet &wallet, int asked)
{
    if (asked < m_latest)
        return;
    m_latest = asked;
    m_isUnclear = false;
    m_wallet = wallet;
    Q_EMIT changed();
}

// What was asked before is no answer to what is left now.
void Redemption::shutUntilRead()
{
    m_isUnclear = true;
    m_latest = ask();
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
    const int asked = ask();
    const auto account = co_await m_needs.session.loadSavedGoogleAccount();
    const GiftShowcases::Person self{.userId = account ? account->id : 0};
    try {
        const ShowcaseProfile profile = co_await m_showcases.fetchGiftShowcase(self, GiftShowcases::Newest);
        if (profile.isOwner && profile.wallet)
            take(*profile.wallet, asked);
    } catch (const FailureError &) {
        // It stays as it was, and the user can try again.
    }
    m_isReading = false;
    Q_EMIT changed();
}

void Redemption::clear()
{
    ++m_person;
    m_reading.end();
    m_isReading = false;
    m_latest = ask();
    m_isUnclear = false;
    m_wallet.reset();
    Q_EMIT changed();
}
