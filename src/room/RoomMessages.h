// All messages on a room's data channel, in both directions.
//
// One table, in MessageKinds.cpp, says for each kind of message on which topics it is sent, who may send it, and how
// many within a period; staff have limits, too. Arriving messages are tested here, once. Those that fail the test or
// can't be read are dropped silently; all others go to their readers:
//
//     messages.on("poll_create", [this](const RoomMessage &message) { open(readPoll(message.content)); });
//     messages.send({{"type", "poll_close"}, {"pollId", id}});
//
// A message without a sender can't be trusted. The service's own messages arrive like that, but so do those of a
// newcomer whom the media server hasn't introduced yet. So readers never get them. Depending on the table such a
// message is ignored, makes the program ask the service (Inquiries.h), or is shown as a notice of unknown origin. For
// the same reason the user's own messages wait until the others know him.
//
// The connections of people break, also without anybody noticing it for a while. The table says how long a kind matters
// to those who have missed it, and the outbox sees to it that they get it (Outbox.h). Whoever sends a message doesn't
// repeat it himself.
//
// A new kind of message needs a row in the table first.
#pragma once

#include "platform/MediaRoom.h"
#include "room/Inquiries.h"
#include "room/Outbox.h"

class IgnoredUsers;
class RoomConnection;
class RoomRoles;
class ServiceRecords;
struct RoomNeeds;
struct Ui;

class RoomMessages : public QObject
{
    Q_OBJECT

public:
    using Reader = std::function<void(const RoomMessage &)>;

    RoomMessages(const RoomNeeds &needs, RoomConnection &connection, const ServiceRecords &records,
                 const RoomRoles &roles);

    // `type` is a key of the table, or the part before its slash, which stands for all keys that begin with it. A type
    // can have several readers.
    void on(const QString &type, Reader reader);

    // Sets how to ask the service about something that may have changed.
    void setInquiry(Matter matter, Inquiries::Question question, Inquiries::Known known = {})
    {
        m_inquiries.setInquiry(matter, std::move(question), std::move(known));
    }

    // Sends a message to everybody, or only to the members in `to`. Everything else follows from the message's `type`.
    //
    // The result is set once the message is on its way, which most kinds wait for while the connection is broken. It
    // fails when the message won't be sent: the user has no right to it, the stay ends, it is out of date by now, or, for
    // the few kinds that don't wait, the connection is broken or the user exceeds the limit, which he is then told.
    Eventual<> send(const QJsonObject &message, const QStringList &to = {});
    // Whether the next message of this type would exceed the limit.
    bool isTooMuch(const QString &type, const QStringList &to = {}) const;

    Outbox &outbox() { return m_outbox; }

    // To be called after a break. The others can't always tell that the user's connection was broken.
    void askForMissed();

Q_SIGNALS:
    void unsignedNotice(const QString &text); // its sender is unknown, so anybody may have written it

private:
    RoomMessage signedBy(const QString &sender, const QString &type, const QJsonObject &content) const;
    void receive(const MediaMessage &packet);
    void read(const RoomMessage &message);
    bool isCopy(const RoomMessage &message, const QString &topic);
    bool isOverruled(const RoomMessage &message) const;
    void remember(const RoomMessage &message);
    bool mayConcernUser(const RoomMessage &message) const;

    struct Copy {
        QString message;
        QString topic;
    };

    const Ui &m_ui;
    const IgnoredUsers &m_ignored;
    RoomConnection &m_connection;
    const ServiceRecords &m_records;
    const RoomRoles &m_roles;
    QHash<QString, QList<Reader>> m_readers;
    Allowances m_taken; // received messages, by kind and sender
    QHash<std::pair<QString, qint64>, Clock::Duration> m_known; // when a sender's message with this number was read
    QHash<QString, Clock::Duration> m_decidedAt; // when the latest decision about something was made
    Clock::Duration m_forgotAt = {}; // what is old in these two
    QList<Copy> m_firstCopies; // messages that travel on two topics, until their second copy has arrived
    Outbox m_outbox;
    // For askForMissed(): since when messages may be missing, and when that was last said
    Clock::Duration m_missedSince = {};
    std::optional<Clock::Duration> m_askedForMissedAt;
    Inquiries m_inquiries;
};
