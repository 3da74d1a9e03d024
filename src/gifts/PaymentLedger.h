// What became of a payment whose answer was lost? The service's ledger decides.
//
// The ledger doesn't show keys, and needn't name people as the room does. A payment is there when the ledger has a new
// entry of its kind and amount that isn't another one's which the program has just sent. For that, the newest entry is
// noted before the payment is sent:
//
//     payment = co_await m_ledger.noteNewest(payment);
//     ... // it is sent, and no answer comes
//     const Finding finding = co_await m_ledger.find(payment);
//
// An entry may come seconds after its payment, so those that were made just before count, too. Somebody who makes the same
// payment on two computers at once, and loses one answer, is told that both went through: better a gift too few than one
// that is paid twice.
#pragma once

#include "gifts/GiftNeeds.h"
#include "gifts/OpenPayments.h"
#include "services/Showcase.h"

class PaymentLedger
{
public:
    PaymentLedger(const GiftNeeds &needs, const OpenPayments &open) : m_needs(needs), m_open(open) {}

    Task<Payment> noteNewest(Payment payment);

    struct Finding {
        enum Answer { Shown, Missing, Unreadable, SessionOver };
        Answer answer = Unreadable;
        LedgerEntry entry = {}; // the payment's, when it is shown
    };
    Task<Finding> find(Payment payment);

private:
    struct Reading {
        Finding::Answer failure = Finding::Missing; // or why it couldn't be read
        QList<LedgerEntry> entries = {}; // those that are new since the payment, whatever they are for
        qint64 newest = 0;
    };
    Task<Reading> readSince(Payment payment);

    const GiftNeeds &m_needs;
    const OpenPayments &m_open;
};
