// Sends the chat's messages, and repeats those that may have got lost.
//
// It takes up to 20 seconds until a broken connection is noticed. So after a reconnection the latest messages
// are sent again, and members who return after a break are sent what they have missed. Programs that already
// have a message drop its copy.
//
// What the user writes now is sent before the repetitions, and they don't count against his own limit. They keep
// a distance that leaves him room, since older programs accept only five messages in five seconds. Deleted
// messages aren't repeated, and neither is what is out of date.
#pragma once

#include "chat/ChatNeeds.h"
#include "chat/WritingPace.h"
#include "room/RoomSession.h"

class Outbox : public QObject
{
    Q_OBJECT

public:
    Outbox(const ChatNeeds &needs, RoomSession &session);

    // Whether the other programs will accept another message so soon; if so, it is counted. `text` tells whether
    // two messages are the same.
    bool mayWrite(const QString &text) { return m_pace.take(text); }

    Eventual<> send(const QJsonObject &message, const QStringList &to);

    // Sends a message again to a member who may have missed it. Returns false when the message is too old and no longer
    // kept. `message` is the number of its row in the chat.
    bool sendAgain(const QString &member, qint64 message);

private:
    struct Sent {
        QJsonObject message;
        QStringList to; // empty for everybody
        Clock::Duration at;
        bool isLost = false; // all of its receivers may have missed it
        QStringList lostFor = {}; // only these members may have missed it

        bool isWaiting() const { return isLost || !lostFor.isEmpty(); }
    };

    void findLost();
    void sendAgain(const QString &member, const std::function<bool(const Sent &)> &isLost);
    Task<> repeatLost(Clock::Duration pause);
    QList<Sent>::iterator nextLost();
    bool isDeleted(const QJsonObject &message) const;

    Clock &m_clock;
    RoomSession &m_session;
    WritingPace m_pace; // limits what the user writes, not the repetitions
    QList<Sent> m_latest;
    Scope m_repeating;
};
