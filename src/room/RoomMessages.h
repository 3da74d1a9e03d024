// All messages on a room's data channel, in both directions.
//
// One table, in RoomMessages.cpp, says for each kind of message on which topics it is sent, who may send it, and how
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
// A new kind of message needs a row in the table first.
#pragma once

#include "platform/MediaRoom.h"
#include "room/Allowances.h"
#include "room/Inquiries.h"

class RoomConnection;
class RoomRoles;
struct Ui;

class RoomMessages : public QObject
{
    Q_OBJECT

public:
    using Reader = std::function<void(const RoomMessage &)>;

    RoomMessages(const Ui &ui, RoomConnection &connection, const RoomRoles &roles);

    // `type` is a key of the table, or the part before its slash, which stands for all keys that begin with it. A type
    // can have several readers.
    void on(const QString &type, Reader reader);

    // Sets how to ask the service about something that may have changed.
    void setInquiry(Matter matter, Inquiries::Question question)
    {
        m_inquiries.setInquiry(matter, std::move(question));
    }

    // Sends a message to everybody, or only to the members in `to`. Everything else follows from the message's `type`.
    // The result only needs to be awaited to learn of a failure. When the user exceeds the limit, he is told. What he
    // has no right to send isn't sent, and fails.
    Eventual<> send(const QJsonObject &message, const QStringList &to = {});
    // Whether the next message of this type would exceed the limit.
    bool isTooMuch(const QString &type, const QStringList &to = {}) const;

    // All kinds with the topics on which they are accepted, for tests that try each of them.
    static QHash<QString, QStringList> kindsAndTopics();

Q_SIGNALS:
    void unsignedNotice(const QString &text); // its sender is unknown, so anybody may have written it

private:
    struct Packet {
        QByteArray payload;
        QStringList topics;
        QStringList to;
        MediaMessage::Delivery delivery;

        bool operator==(const Packet &) const = default;
    };

    RoomMessage signedBy(const QString &sender, const QString &type, const QJsonObject &content) const;
    void receive(const MediaMessage &packet);
    void read(const RoomMessage &message);
    bool isSecondCopy(const RoomMessage &message, const QString &topic);
    bool mayConcernUser(const RoomMessage &message) const;
    Eventual<> deliver(const Packet &packet);
    void deliverWaiting();

    struct Copy {
        QString message;
        QString topic;
    };

    const Ui &m_ui;
    RoomConnection &m_connection;
    const RoomRoles &m_roles;
    QHash<QString, QList<Reader>> m_readers;
    Allowances m_taken; // received messages, by kind and sender
    Allowances m_sent; // sent messages, by kind and receivers
    QList<Copy> m_firstCopies; // messages that travel on two topics, until their second copy has arrived
    QList<Packet> m_waiting; // until the others know the user
    Inquiries m_inquiries;
};
