/*
 * Keeps the list of payments in memory and mirrors it as JSON in the preferences. keep() adds a
 * payment before it is sent, settle() records its outcome, and all() returns those still open.
 * Stored payments are read once, as soon as the preferences are available, and nothing is written
 * before that.
 */
#include "OpenPayments.h"

#include "base/Json.h"

// No entry comes into the ledger later than that.
static constexpr std::chrono::milliseconds slowestEntry = std::chrono::minutes(10);

Task<> OpenPayments::keep(Payment payment)
{
    // The stored payments must be in the list before it is written again.
    read();
    forgetMade();
    m_payments << payment;
    m_payments.last().mayBeDone = true; // a later run that finds it doesn't know whether it went through
    write();
    // Whether storing succeeded is dropped on purpose: keep() ends either way, after three seconds
    // at the latest.
    const auto isStored = [](Eventual<bool> stored) -> Task<> { co_await stored; };
    co_await within(m_clock, std::chrono::seconds(3), isStored(m_preferences.stored()));
}

void OpenPayments::settle(const Payment &payment, bool isMade)
{
    const auto found = std::ranges::find(m_payments, payment.id, &Payment::id);
    // An unknown payment is ignored, so settling a failed one twice does no harm.
    if (found == m_payments.end())
        return;
    if (isMade)
        found->isMade = true;
    else
        m_payments.erase(found);
    write();
}

void OpenPayments::forgetMade()
{
    const qint64 old = m_clock.msSinceEpoch() - slowestEntry.count();
    // The condition looks through the whole list, so it needs a copy that doesn't change while
    // removeIf() works.
    const QList<Payment> known = m_payments;
    m_payments.removeIf([&](const Payment &made) {
        // A made payment stays while an older open one of the same account exists, as
        // PaymentLedger::find() must give it its own entry. If A from 12:00 is still open, B, made
        // at 12:01, is kept at 12:30, too.
        const auto needsIt = [&](const Payment &each) {
            return !each.isMade && each.account == made.account && each.madeAt <= made.madeAt;
        };
        return made.isMade && made.madeAt < old && std::ranges::none_of(known, needsIt);
    });
}

Task<QList<Payment>> OpenPayments::all()
{
    co_await awaitPreferences(m_clock, m_preferences);
    read();
    QList<Payment> open = m_payments;
    open.removeIf([](const Payment &each) { return each.isMade; });
    co_return open;
}

void OpenPayments::read()
{
    if (m_isRead || !m_preferences.isAvailable())
        return;
    m_isRead = true;
    QList<Payment> earlier;
    const QJsonArray stored = decodeJson(m_preferences.text(m_storedAs).value_or(QString()).toUtf8()).toArray();
    for (const auto &entry : stored) {
        const QJsonObject each = entry.toObject();
        Payment payment{.id = each["id"].toString(),
                        .address = each["address"].toString(),
                        .order = each["order"].toObject(),
                        .price = each["price"].toInteger(),
                        .account = each["account"].toInteger(),
                        .madeAt = each["made_at"].toInteger(),
                        .unseen = each["unseen"].toInt(),
                        .mayBeDone = true,
                        .isMade = each["made"].toBool()};
        if (each.contains("newest_entry"))
            payment.newestEntry = each["newest_entry"].toInteger();
        earlier << payment;
    }
    // Payments kept before the preferences were available go behind the stored ones, which
    // preserves the order of sending.
    m_payments = earlier + m_payments;
}

void OpenPayments::write()
{
    // Writing before read() has succeeded would replace the payments of an earlier run.
    if (!m_isRead)
        return;
    QJsonArray known;
    for (const Payment &each : std::as_const(m_payments)) {
        QJsonObject stored{{"id", each.id},         {"address", each.address}, {"order", each.order},
                           {"price", each.price},   {"account", each.account}, {"made_at", each.madeAt},
                           {"unseen", each.unseen}, {"made", each.isMade}};
        // A missing value must stay missing: 0 would say that the ledger was read and had no
        // entries.
        if (each.newestEntry)
            stored.insert("newest_entry", *each.newestEntry);
        known << stored;
    }
    // This also holds for an empty list. Made payments are stored only for the sake of open ones.
    if (std::ranges::all_of(m_payments, &Payment::isMade))
        m_preferences.remove(m_storedAs);
    else
        m_preferences.write(m_storedAs, QString::fromUtf8(encodeJson(known)));
}
