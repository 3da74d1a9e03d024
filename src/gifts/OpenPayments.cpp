#include "OpenPayments.h"

#include "base/Json.h"

Task<> OpenPayments::keep(Payment payment)
{
    read();
    m_payments.removeIf([&](const Payment &each) { return each.id == payment.id; });
    m_payments << payment;
    m_payments.last().mayBeDone = true; // a later run that finds it doesn't know whether it went through
    write();
    const auto isStored = [](Eventual<bool> stored) -> Task<> { co_await stored; };
    co_await within(m_clock, std::chrono::seconds(3), isStored(m_preferences.stored()));
}

void OpenPayments::remove(const Payment &payment)
{
    m_payments.removeIf([&](const Payment &each) { return each.id == payment.id; });
    write();
}

Task<QList<Payment>> OpenPayments::all()
{
    co_await awaitPreferences(m_clock, m_preferences);
    read();
    co_return m_payments;
}

void OpenPayments::read()
{
    if (m_isRead || !m_preferences.isAvailable())
        return;
    m_isRead = true;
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
                        .mayBeDone = true};
        if (each.contains("newest_entry"))
            payment.newestEntry = each["newest_entry"].toInteger();
        m_payments << payment;
    }
}

void OpenPayments::write()
{
    if (!m_isRead)
        return;
    QJsonArray open;
    for (const Payment &each : std::as_const(m_payments)) {
        QJsonObject stored{{"id", each.id},        {"address", each.address}, {"order", each.order},
                           {"price", each.price},  {"account", each.account}, {"made_at", each.madeAt},
                           {"unseen", each.unseen}};
        if (each.newestEntry)
            stored.insert("newest_entry", *each.newestEntry);
        open << stored;
    }
    if (open.isEmpty())
        m_preferences.remove(m_storedAs);
    else
        m_preferences.write(m_storedAs, QString::fromUtf8(encodeJson(open)));
}
