// Which of the user's private messages have arrived. The other's program says so. Older ones don't: what was sent to
// somebody whose connection stands half a minute later has arrived, too. When he goes before, it isn't delivered, and he is
// sent it again when he is back.
#pragma once

#include "chat/Outbox.h"

class Deliveries : public QObject
{
    Q_OBJECT

public:
    Deliveries(const ChatNeeds &needs, RoomSession &session, Outbox &outbox);

    // Tells the sender that his message is here, whatever the user makes of it.
    void confirm(const QString &sender, qint64 message);

private:
    struct Open {
        QString peer;
        Clock::Duration since;
    };

    void begin(const ChatMessage &row);
    void end(const RoomMessage &receipt);
    void sendAgain(const QString &peer);
    void tellLost(const QString &peer);
    Task<> assumeArrival();

    Clock &m_clock;
    RoomSession &m_session;
    Outbox &m_outbox;
    QHash<qint64, Open> m_open; // by the message
    QSet<QString> m_confirming; // whose programs say when something has arrived
    Scope m_assuming;
};
