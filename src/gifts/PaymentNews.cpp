#include "PaymentNews.h"

void PaymentNews::tell(const Payment &payment, const QString &title, const QString &text)
{
    std::erase_if(m_flows, [](const auto &each) { return !each.second.isRunning(); });
    m_flows[payment.id].restart(tellWhenFree(payment.askedAt, title, text));
}

Task<> PaymentNews::tellWhenFree(Clock::Duration askedAt, QString title, QString text)
{
    // Whoever has done nothing since then waits for it: at once, or in the panel where he has asked for the payment.
    const bool isAwaited = !m_needs.dialogs.hasInputSince(askedAt) && !m_needs.dialogs.hasToAnswer();
    const bool hasJustAsked = m_needs.dialogs.isOpen() || m_needs.clock.elapsed() - askedAt < std::chrono::seconds(1);
    const Arrival arrival{.icon = "card-giftcard", .text = title, .isAwaited = isAwaited};
    if (isAwaited && hasJustAsked)
        co_await m_needs.explain(title, text);
    else
        co_await m_needs.showWhenFree(arrival, "ConfirmDialog", m_needs.explanation(title, text));
}
