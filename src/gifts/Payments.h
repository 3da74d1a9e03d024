// What costs something, until the service has said what became of it.
//
// Each payment goes out under a key by which the service knows it again, so it is paid once however often it is sent. That
// is why a lost answer can be asked for again: by itself, until it comes, also when the program was closed in between.
#pragma once

#include "gifts/GiftNeeds.h"

struct Payment {
    QString address;
    QJsonObject order;  // as it is sent, but for the session's token
    qint64 account = 0; // whose coins these are; the service's number of him
    qint64 madeAt = 0;  // in ms since the epoch
    bool mayBeDone = false; // an answer was lost

    QString key() const { return order["idempotency_key"].toString(); }
};

class Payments : public QObject
{
    Q_OBJECT

public:
    Payments(const GiftNeeds &needs, const QString &storedAs) : m_needs(needs), m_storedAs(storedAs) {}

    Payment make(const QString &address, QJsonObject order, qint64 account) const;

    // Sends it until the service has answered. `onSilence` is called once when the first tries brought nothing, so that the
    // user hears of it. Nothing is answered when he isn't signed in any more: then it is left to `unfinished()`.
    Task<std::optional<ApiReply>> pay(Payment payment, std::function<void()> onSilence);
    void hurry() { Q_EMIT hurried(); } // asks now for what is still unanswered

    // What the user has left unanswered, in an earlier run of the program or an earlier session, and nobody asks for now.
    Task<QList<Payment>> unfinished();

Q_SIGNALS:
    void hurried();

private:
    void read();
    void write();
    void keep(const Payment &payment);
    void forget(const Payment &payment);
    bool isTooOld(const Payment &payment) const;

    const GiftNeeds &m_needs;
    const QString m_storedAs;
    QList<Payment> m_open;
    QStringList m_asked; // the keys of those that are being sent
    bool m_isRead = false;
};
