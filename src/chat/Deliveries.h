// Finds out which of the user's private messages have arrived.
//
// The receiver's program confirms each of them that it shows. Older programs don't; for those a message counts as arrived
// when the receiver is still there after a minute. When the receiver leaves before a message has arrived, it is marked as
// lost, and sent again when he returns.
//
// What has been deleted isn't sent again. And who was muted during a break can't be heard any more, so he is told that his
// latest words may be lost.
#pragma once

#include "chat/ChatNeeds.h"
#include "room/RoomSession.h"

class Deliveries : public QObject
{
    Q_OBJECT

public:
    Deliveries(const ChatNeeds &needs, RoomSession &session);

    // Tells the sender that his message has arrived, even if the user will never see it, for instance
    // because he ignores the sender.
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
    void tellDropped();
    Task<> assumeArrival();

    Clock &m_clock;
    const Translations &m_texts;
    RoomSession &m_session;
    QHash<qint64, Open> m_open; // by the message's id
    QSet<QString> m_confirming; // members whose programs confirm the arrival
    std::optional<Clock::Duration> m_backAt; // when the user's connection was repaired, until tellDropped() has spoken
    Scope m_assuming;
};
