/*
 * Turns the wallet held by Redemption into texts for QML, checks typed amounts against it and
 * hands redemptions back to it. No sums are stored here: each getter reads the wallet anew, and
 * Redemption::changed is passed on so that the bindings ask again. The two paged lists share
 * fetchPage, whose category decides which entries stay and how they are worded.
 */
#include "ShowcaseEarnings.h"

#include "GiftNumbers.h"
#include "LedgerLine.h"
#include "base/Numbers.h"

ShowcaseEarnings::ShowcaseEarnings(const GiftNeeds &needs, GiftShowcases &showcases, Redemption &redemption)
    : m_needs(needs), m_showcases(showcases), m_redemption(redemption)
{
    connect(&redemption, &Redemption::changed, this, &ShowcaseEarnings::changed);
}

QString ShowcaseEarnings::sendBalance() const
{
    // An unknown balance shows as a dash, so that it isn't taken for 0.
    const auto &balance = m_redemption.sendBalance();
    return balance ? formatGroupedNumber(*balance) : QString("–");
}

QString ShowcaseEarnings::balance() const
{
    return formatGroupedNumber(wallet().earningsBalance);
}

QString ShowcaseEarnings::available() const
{
    return formatGroupedNumber(wallet().availableEarnings);
}

QString ShowcaseEarnings::frozen() const
{
    return wallet().frozenEarnings > 0 ? formatGroupedNumber(wallet().frozenEarnings) : QString();
}

QVariantList ShowcaseEarnings::options() const
{
    QVariantList shown;
    // wallet() returns a copy, so it is kept in a variable: a loop directly over
    // wallet().redemptionOptions could run over a list that is already destroyed.
    const ShowcaseWallet known = wallet();
    for (const RedemptionOption &option : known.redemptionOptions)
        shown << optionMap(option, known.availableEarnings);
    return shown;
}

QVariantMap ShowcaseEarnings::optionMap(const RedemptionOption &option, qint64 available) const
{
    const bool isPoints = option.type == "points";
    const bool canRedeem = canRedeemAmount(option, available);
    // Only a positive sum that can't be redeemed is called too little. With nothing available the
    // entry can't be used either, but gets no notice.
    const bool isTooLittle = option.enabled && available > 0 && !canRedeem;
    return {{"type", option.type},
            {"title", text(isPoints ? "redemption_points_title" : "redemption_gift_title")},
            {"text",
             isPoints ? text("redemption_points_desc", {{"rate", option.pointsRate}}) : text("redemption_gift_desc")},
            {"icon", isPoints ? "stars" : "card-giftcard"},
            {"color", QColor(isPoints ? 0x7C3AED : 0xEC4899)},
            {"isOffered", option.enabled},
            {"canRedeem", canRedeem && !m_redemption.isRunning() && !m_redemption.isUnclear()},
            {"facts", facts(option, available)},
            {"notice", !option.enabled ? text("redemption_unavailable")
                       : isTooLittle   ? text("redemption_insufficient_for_min", amountValues("min", option.minNet))
                                       : QString()}};
}

QStringList ShowcaseEarnings::facts(const RedemptionOption &option, qint64 available) const
{
    // The fee is named even at 0 percent; the other facts appear only when their number is above
    // 0.
    QStringList facts{text("redemption_fee", {{"percent", option.feePercent}})};
    if (option.minNet > 0)
        facts << text("redemption_min_net", amountValues("min", option.minNet));
    if (option.type == "points" && option.pointsRate > 0)
        facts << text("redemption_points_rate", {{"rate", option.pointsRate}});
    if (available > 0)
        facts << text("redemption_available", amountValues("amount", available));
    return facts;
}

// Works in two stages: without a known option and an amount of at least 1 it returns early with an
// empty fee. After that the sums are returned even for a refused amount, next to all the notices
// that apply.
QVariantMap ShowcaseEarnings::sumOf(const QString &type, const QString &amount) const
{
    const ShowcaseWallet known = wallet();
    const auto &options = known.redemptionOptions;
    const auto option =
        std::find_if(options.begin(), options.end(), [&](const RedemptionOption &each) { return each.type == type; });
    const qint64 wanted = readWholeNumber(amount).value_or(0);
    if (option == options.end() || wanted < 1) {
        // An empty field is no reason for a notice, but twenty nines are: they don't fit into a
        // qint64, and their 20 characters tell them from text that is merely unfinished.
        const bool isBeyondNumbers = amount.trimmed().size() > 18; // nobody has earned that much
        // The bool serves as the list's length: one notice when true, none when false.
        const QStringList notices(isBeyondNumbers, text("redemption_exceeds"));
        return {{"isValid", false}, {"fee", ""}, {"notices", notices}};
    }
    const RedemptionSum sum(*option, wanted);
    QStringList notices;
    if (m_redemption.isUnclear())
        notices << m_redemption.notice();
    if (wanted > known.availableEarnings)
        notices << text("redemption_exceeds");
    // The minimum applies to sum.net, not to the typed amount: with minNet 100, a sum.net of 95 is
    // refused even if 100 was typed.
    if (sum.net < option->minNet)
        notices << text("redemption_below_min", amountValues("min", option->minNet));
    // canRedeemAmount has a say too, so an amount can be invalid without any notice.
    return {{"isValid", notices.isEmpty() && canRedeemAmount(*option, wanted)},
            {"fee", formatGroupedNumber(sum.fee)},
            {"net", formatGroupedNumber(sum.net)},
            {"points", type == "points" ? formatGroupedNumber(sum.points) : QString()},
            {"notices", notices}};
}

void ShowcaseEarnings::redeem(const QString &type, const QString &amount) const
{
    // Unreadable text is passed on as 0, and the checks of sumOf aren't repeated here.
    m_redemption.redeemEarnings(type, readWholeNumber(amount).value_or(0));
}

void ShowcaseEarnings::openAccountPortal() const
{
    m_needs.links.launchExternalUrl(m_needs.api.addresses().accountPage());
}

// The category comes by value because a coroutine may go on after its caller's temporary string is
// gone; a reference could then dangle.
Task<PagedRows::Page> ShowcaseEarnings::fetchPage(QString category, int number)
{
    const bool isLog = category == "redemption";
    const ShowcasePage<LedgerEntry> page = co_await m_showcases.fetchLedgerPage(category, number);
    PagedRows::Page rows{.rows = {}, .total = page.total, .hasMore = page.hasMore};
    for (const LedgerEntry &entry : page.entries) {
        if (isLog && !isRedemption(entry)) {
            // The total and hasMore still describe the page before this selection, so skipped
            // entries are counted: 20 entries with 3 of another kind give 17 rows and leftOut 3.
            ++rows.leftOut;
            continue;
        }
        const LedgerLine line = isLog ? redemptionLine(m_needs.texts, entry) : pendingLine(m_needs.texts, entry);
        rows.rows << PagedRows::Row{entry.id, QVariant::fromValue(line)};
    }
    co_return rows;
}
