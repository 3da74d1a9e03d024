// What all that costs something has in common: the key by which the service knows a payment, and what its answer means.
#pragma once

#include "platform/Preferences.h"
#include "services/ServiceApi.h"

// Where no answer comes, nobody here can say whether the service has done it. Then the next try for the same payment has
// the same key, and is done once at most.
class PaymentKeys
{
public:
    PaymentKeys(Preferences &preferences, const QString &storedAs) : m_preferences(preferences), m_storedAs(storedAs) {}

    // It is stored, as the program may end before the answer comes.
    QString keyOf(const QString &payment);
    bool isUnanswered(const QString &payment) const;
    void take(const QString &payment, const ApiReply &reply); // forgets the key when that is an answer

private:
    QString storedKey(const QString &payment) const { return m_storedAs + u' ' + payment; }

    Preferences &m_preferences;
    const QString m_storedAs;
    QHash<QString, QString> m_keys; // of payments without an answer
};

// Whether the service has looked at the payment, and said yes or no. All else may also come from what stands before it.
bool isAnswer(const ApiReply &reply);

// The user has to sign in again before he can pay anything.
bool mentionsInvalidSession(const ApiReply &reply);

// Why it said no, in its own words, but never by a code such as "not_found".
QString ownReason(const ApiReply &reply);
