// The chat's way out. It takes up to 20 seconds until a broken connection is noticed, so what went into it is sent again
// when it is back; and when somebody else comes back after a break, he is sent what he has missed. Who has a message
// already drops the second one.
//
// What the user writes now goes first, and he isn't told off for what is sent again. That leaves him room: older programs
// take five messages in five seconds. What was deleted meanwhile isn't sent again.
#pragma once

#include "chat/ChatNeeds.h"
#include "chat/WritingPace.h"
#include "room/RoomSession.h"

class Outbox : public QObject
{
    Q_OBJECT

public:
    Outbox(const ChatNeeds &needs, RoomSession &session);

    // Whether the others will take one more so soon; then it counts. `text` tells two messages apart.
    bool mayWrite(const QString &text) { return m_pace.take(text); }

    Eventual<> send(const QJsonObject &message, const QStringList &to);

    // To somebody who may have missed it, by its row in the chat. Whether it is still known.
    bool sendAgain(const QString &member, qint64 message);

private:
    struct Sent {
        QJsonObject message;
        QStringList to; // nobody in particular: all
        Clock::Duration at;
        bool isLost = false;      // perhaps, for all of them
        QStringList lostFor = {}; // perhaps, for these

        bool isWaiting() const { return isLost || !lostFor.isEmpty(); }
    };

    void findLost();
    void sendAgain(const QString &member, const std::function<bool(const Sent &)> &isLost);
    Task<> repeatLost(Clock::Duration pause);
    QList<Sent>::iterator nextLost();
    bool isDeleted(const QJsonObject &message) const;

    Clock &m_clock;
    RoomSession &m_session;
    WritingPace m_pace; // of the user's own words
    QList<Sent> m_latest;
    Scope m_repeating;
};
