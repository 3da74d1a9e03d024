// Tells a user in a dialog how his payment stands. He may have gone on to something else, and then it waits until he is
// free. A newer one about the same payment replaces it, also when it is open already.
#pragma once

#include "gifts/GiftNeeds.h"
#include "gifts/Payment.h"

#include <map>

class PaymentNews
{
public:
    explicit PaymentNews(const GiftNeeds &needs) : m_needs(needs) {}

    void tell(const Payment &payment, const QString &title, const QString &text);
    void takeBack(const Payment &payment) { m_flows.erase(payment.id); }
    void takeAllBack() { m_flows.clear(); }

private:
    Task<> tellWhenFree(Clock::Duration askedAt, QString title, QString text);

    const GiftNeeds &m_needs;
    std::map<QString, Scope> m_flows; // by the payment
};
