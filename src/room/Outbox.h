// Sends the user's messages to the others' programs, and sends them again to whoever may have missed them.
//
// It takes up to 20 seconds until a broken connection is noticed. So after a reconnection the latest messages are sent
// again, and members who return after a break are sent what they have missed. Each message has a number, by which
// programs drop a copy of what they already have, and a copy tells how old it is. Older programs know neither, and don't
// number their own messages. What is out of date isn't repeated.
//
// No message is sent before its receivers can take it: their programs accept only a limited number of each kind.
#pragma once

#include "platform/MediaRoom.h"
#include "room/Allowances.h"

#include <QJsonObject>

class RoomConnection;

class Outbox : public QObject
{
    Q_OBJECT

public:
    // A member whose connection breaks is reported as gone after this time at the latest. Until then messages to him get
    // lost.
    static constexpr Clock::Duration longestBreak = std::chrono::seconds(45);

    // How long messages of one kind matter to somebody who hasn't got them. Without a time they are sent once.
    struct Lasting {
        Clock::Duration time = {};
        // Whether they wait until the connection is back, and until the receivers can take one more. Otherwise the user
        // still has his text in the field, and is told at once that it wasn't sent.
        bool waits = true;
        bool isPaced = false; // copies keep a distance, as older programs drop texts that come faster
        bool isUntilGone = false; // an order to leave is repeated until its target has left
        bool isReadAgain = false; // the receivers' readers get copies, too, and know what to do with them
    };

    struct Letter {
        QString kind;
        QJsonObject message;
        QStringList to; // empty for everybody
        QStringList topics;
        MediaMessage::Delivery delivery;
        Limit limit; // of what the receivers take
        Lasting lasting;
        QStringList decides; // a later letter that decides all of this replaces it
    };

    Outbox(Clock &clock, RoomConnection &connection);

    // The result is set when the letter has been sent. It fails when that isn't possible, also after a long wait.
    Eventual<> send(const Letter &letter);
    // Whether the receivers can take another one now.
    bool isTooMuch(const QString &kind, const QStringList &to, Limit limit) const;

    // Sends to a member again what he may have missed. Returns whether any of it is still kept.
    bool sendAgain(const QString &member, const std::function<bool(const QJsonObject &message)> &isMissed);
    void sendAgain(const QString &member, Clock::Duration missedSince); // by Clock::elapsed()

    // This member's program numbers its messages, so it also knows copies.
    void noteNumbers(const QString &member) { m_numbering.insert(member); }
    bool numbers(const QString &member) const { return m_numbering.contains(member); }

    // Is asked before a copy of this kind is sent, and returns whether anybody still needs it. It may change the copy.
    using Check = std::function<bool(QJsonObject &message)>;
    void setCheck(const QString &kind, Check isNeeded) { m_checks.insert(kind, std::move(isNeeded)); }

private:
    struct Kept {
        Letter letter;
        qint64 number;
        Clock::Duration madeAt;
        Clock::Duration sentAt = {}; // the latest copy
        Clock::Duration dueAt = {};
        Eventual<> sent = {};
        bool isOut = false; // it has been sent before
        bool isForAll = true; // it has to be sent to all of its receivers
        QStringList isFor = {}; // it has to be sent to these members as soon as they are here

        const QStringList &receivers() const { return isForAll ? letter.to : isFor; }
    };

    void onStateChanged();
    void onLeft(const MediaParticipant &member);
    bool sendAgain(const QString &member, const std::function<bool(const Kept &)> &isMissed);
    void dropOutdated();
    void drop(const char *reason, const std::function<bool(const Kept &)> &isUnwanted);
    void tell(const QByteArray &fate, const Kept &kept) const; // into the log
    bool isForOlder(const Kept &kept) const;
    Clock::Duration dueAt(const Kept &kept) const;
    void sendDue();
    void sendOut(Kept &kept);
    Task<> settle(qint64 number, Eventual<> result, Eventual<> sent);

    Clock &m_clock;
    RoomConnection &m_connection;
    QList<Kept> m_letters; // the oldest first
    Allowances m_taken; // by the receivers, of each kind
    QHash<QString, Check> m_checks;
    QHash<QString, Clock::Duration> m_gone; // members who may come back, and since when they have missed messages
    QSet<QString> m_numbering;
    Clock::Duration m_nextPacedAt = {};
    Clock::Timer m_next;
    Scope m_sending;
};
