// Payments without an answer, as the settings keep them. The next run of the program takes them up.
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
    void remove(const Payment &payment);
    Task<QList<Payment>> all();
    const QList<Payment> &known() const { return m_payments; } // before the settings were read, only this run's

private:
    void read();
    void write();

    Clock &m_clock;
    Preferences &m_preferences;
    const QString m_storedAs;
    QList<Payment> m_payments;
    bool m_isRead = false;
};
