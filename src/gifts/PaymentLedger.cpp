/*
 * Finds out from the service's ledger whether a payment without an answer went through.
 * noteNewest() runs before the payment and notes where the ledger stands; find() later looks for
 * an entry beyond that mark. Both read through readSince(), which collects new entries page by
 * page, and compare them with the payments that OpenPayments knows. Since entries needn't tell
 * which payment they belong to, equal payments are told apart by counting.
 */
#include "PaymentLedger.h"

#include "LedgerLine.h"
#include "base/Json.h"
#include "services/RefusalText.h"

using namespace std::chrono_literals;

namespace {

constexpr auto patience = 10s; // how long each page may take
constexpr auto patienceBefore = 4s; // the same before a payment, which waits for it
constexpr int mostPages = 25, pageSize = 20;

// Whether both are the same gift, or the same redemption.
bool isAlike(const Payment &one, const Payment &other)
{
    // A key that both orders lack counts as equal, so gifts are compared by their id and
    // redemptions by type and amount.
    const auto has = [&](const char *key) { return one.order[QLatin1String(key)] == other.order[QLatin1String(key)]; };
    return one.account == other.account && has("gift_id") && has("type") && has("amount");
}

// What the entry leaves out tells it from none. Its names decide nothing, as they needn't be those in the room.
bool isOf(const LedgerEntry &entry, const Payment &payment)
{
    const QJsonObject &order = payment.order;
    if (!payment.isGift()) {
        const bool isPoints = order["type"] == QJsonValue("points");
        const qint64 amount = order["amount"].toInteger();
        // An entry that gives no converted amount and an amount of 0 still matches, as nothing in
        // it speaks against the payment.
        return entry.type == (isPoints ? "redeem_app" : "redeem_gift") &&
               (entry.creditsConverted == amount || std::abs(entry.amount) == amount ||
                (!entry.creditsConverted && entry.amount == 0));
    }
    if (entry.type != "gift_send")
        return false;
    // The gift's id decides if the entry has one. Otherwise a price of 50 matches an amount of 50
    // or -50, and an unknown price or amount matches, too.
    return entry.giftId ? entry.giftId == order["gift_id"].toInteger()
                        : payment.price == 0 || entry.amount == 0 || std::abs(entry.amount) == payment.price;
}

// An empty list may be left out.
bool hasEntries(const QJsonObject &reply)
{
    const QJsonValue entries = reply["entries"];
    return entries.isArray() ||
           ((entries.isUndefined() || entries.isNull()) && jsonInteger(reply["total"]).value_or(0) == 0);
}

// Without a noted entry, the time decides. The service's clocks may differ a little from each other.
bool isNewSince(const LedgerEntry &entry, const Payment &payment)
{
    if (payment.newestEntry && entry.id > 0)
        return entry.id > *payment.newestEntry;
    const QDateTime time = parseLedgerTime(entry.createdAt);
    // A payment made at 12:00 accepts entries from just after 11:59. An entry with an unreadable
    // time counts as new.
    return !time.isValid() || time.toMSecsSinceEpoch() > payment.madeAt - std::chrono::milliseconds(1min).count();
}

QList<LedgerEntry> entriesOf(const Payment &payment, QList<LedgerEntry> entries)
{
    entries.removeIf([&](const LedgerEntry &entry) { return !isOf(entry, payment); });
    return entries;
}

} // namespace

Task<Payment> PaymentLedger::noteNewest(Payment payment)
{
    const QList<Payment> known = m_open.known();
    const auto isLikeIt = [&](const Payment &each) { return each.isMade && isAlike(each, payment); };
    const auto last = std::find_if(known.crbegin(), known.crend(), isLikeIt);
    const bool isFirst = last == known.crend();
    if (!isFirst) {
        // The last payment like this one may not be in the ledger yet. Its mark is taken over and
        // it is counted as unseen, so that its late entry isn't mistaken for this payment's.
        payment.newestEntry = last->newestEntry;
        payment.unseen = last->unseen + 1;
    }
    const Reading late{.failure = Finding::Unreadable};
    const Reading now = co_await within(m_needs.clock, patienceBefore, readSince(payment), late);
    // `Missing` stands for a reading that came to its end. After any other result the values taken
    // over above remain.
    if (now.failure != Finding::Missing)
        co_return payment;
    // Entries that have appeared since the old mark settle earlier payments: with two unseen and
    // one found, one remains. The mark may then move on to the newest entry.
    payment.unseen = std::max(0, payment.unseen - int(entriesOf(payment, now.entries).size()));
    payment.newestEntry = now.newest;
    co_return payment;
}

Task<PaymentLedger::Finding> PaymentLedger::find(Payment payment)
{
    const Reading now = co_await readSince(payment);
    QList<LedgerEntry> found = entriesOf(payment, now.entries);
    // Fetched after the wait, so it includes payments that were made or settled during the
    // reading.
    const QList<Payment> &known = m_open.known();
    // What was made later has new entries, too.
    for (auto later = std::ranges::find(known, payment.id, &Payment::id); later != known.end(); ++later) {
        const auto its = std::ranges::find_if(found, [&](const LedgerEntry &entry) { return isOf(entry, *later); });
        if (later->isMade && later->account == payment.account && its != found.end())
            found.erase(its);
    }
    // Up to `unseen` entries may belong to earlier payments. With one unseen, a single entry
    // proves nothing, but two show that this payment went through.
    if (now.failure == Finding::Missing && found.size() > payment.unseen)
        co_return Finding{Finding::Shown, found.first()};
    co_return Finding{now.failure};
}

Task<PaymentLedger::Reading> PaymentLedger::readSince(Payment payment)
{
    Reading reading;
    QSet<qint64> known; // a new entry moves the last one of a page to the next page
    for (int page = 1; page <= mostPages; ++page) {
        const AddressPairs parameters{{"session_token", payment.token},
                                      {"page", QString::number(page)},
                                      {"limit", QString::number(pageSize)},
                                      {"category", payment.isGift() ? "gift_send" : "redemption"}};
        const QString address = withQuery(m_needs.api.addresses().fixedApiUrl("gifts/ledger"), parameters);
        const HttpHeaders none;
        const ApiReply reply = co_await m_needs.api.getJson(address, none, patience, ServiceApi::once);
        if (isSessionOver(reply))
            co_return Reading{Finding::SessionOver};
        if (!reply.isSuccess() || !hasEntries(reply.json))
            co_return Reading{Finding::Unreadable};
        ShowcasePage<LedgerEntry> shown;
        try {
            shown = readLedgerPage(reply.json);
        } catch (const FailureError &) {
            co_return Reading{Finding::Unreadable};
        }
        bool hasNew = false;
        for (const LedgerEntry &entry : std::as_const(shown.entries)) {
            // Old entries count here, too, so the mark is right even when the ledger holds nothing
            // new.
            reading.newest = std::max(reading.newest, entry.id);
            // An entry without an id can't be recognised when it appears again, so it is never
            // taken for a repetition.
            if (!isNewSince(entry, payment) || (entry.id > 0 && known.contains(entry.id)))
                continue;
            hasNew = true;
            known << entry.id;
            reading.entries << entry;
        }
        // A full page of 20 leads to another request even if the reply doesn't announce more.
        const bool isLast = !shown.hasMore && shown.entries.size() < pageSize; // the total may be left out
        // A page without new entries ends the search, as the pages run from newer to older
        // entries.
        if (!hasNew || isLast)
            co_return reading;
    }
    // After 25 pages the result is `Unreadable`, because an incomplete reading mustn't pass for
    // proof that the payment is missing.
    co_return Reading{Finding::Unreadable};
}
