// Payments without an answer, as the settings keep them. The next run of the program takes them up. Those that were made
// meanwhile stay with them, as the ledger shows them side by side.
#pragma once

#include "gifts/Payment.h"
#include "platform/Preferences.h"

class OpenPayments
{
public:
    OpenPayments(Clock &clock, Preferences &preferences, const QString &storedAs)
        : m_clock(clock), m_preferences(preferences), m_storedAs(storedAs)
    {}

    // Done when the payment is on the disk, or can't be stored. Only then may it be sent: the program may be closed in
    // the same moment, and nobody would know of it.
    Task<> keep(Payment payment);
    void settle(const Payment &payment, bool isMade);
    Task<QList<Payment>> all(); // that have no answer
    // With those that were made in the last minutes, in the order in which they were sent
    const QList<Payment> &known() const { return m_payments; }

private:
    void read();
    void write();
    void forgetMade();

    Clock &m_clock;
    Preferences &m_preferences;
    const QString m_storedAs;
    QList<Payment> m_payments;
    bool m_isRead = false;
};
