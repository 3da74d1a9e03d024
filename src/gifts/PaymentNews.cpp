#include "PaymentNews.h"

void PaymentNews::tell(const Payment &payment, const QString &title, const QString &text)
{
    std::erase_if(m_flows, [](const auto &each) { return !each.second.isRunning(); });
    m_flows[payment.id].restart(tellWhenFree(payment.askedAt, title, text));
}

Task<> PaymentNews::tellWhenFree(Clock::Duration askedAt, QString title, QString text)
{
    // Whoever has done nothing since then waits for it: at once, or in the panel where he has asked for the payment.
    bool isExpected = m_needs.dialogs.isOpen() || m_needs.clock.elapsed() - askedAt < std::chrono::seconds(1);
    if (m_needs.dialogs.hasInputSince(askedAt) || m_needs.dialogs.hasToAnswer())
        isExpected = co_await m_needs.waitUntilFree("card-giftcard", title);
    co_await m_needs.explain(title, text, isExpected);
}
