// All that goes over a room's data channel, in both directions.
//
// One table (in RoomMessages.cpp) says of each kind of message on which topics it travels, who may send it, how, and how
// many of it he may send in a span of time; staff have limits, too. What arrives is tested against it here, once; what
// doesn't pass or can't be read is dropped without a word, and only then a reader sees it:
//
//     messages.on("poll_create", [this](const RoomMessage &message) { open(readPoll(message.content)); });
//     messages.send({{"type", "poll_close"}, {"pollId", id}});
//
// A message without a sender is nobody's word. The service's own ones come like that, but so does whatever a newcomer
// sends before the media server has told the others of him. So no reader sees it. By the table it does nothing, or makes
// the program ask the service (Inquiries.h), or is shown as what it is. And what the user's own program sends waits until
// the others surely know him.
//
// A new kind of message starts with its row in the table.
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

    // `type` as in the table, or its part before the slash for all that begins with it. Several may read the same.
    void on(const QString &type, Reader reader);

    // How the service is asked about something when it may have changed.
    void setQuestion(Matter matter, Inquiries::Question question) { m_inquiries.setQuestion(matter, std::move(question)); }

    // To all, or only to some. The message's `type` decides on the rest. Await it only to learn of a failure. When it is more
    // than the others take from one, the user is told.
    Eventual<> send(const QJsonObject &message, const QStringList &to = {});
    // For who wants to know before.
    bool isTooMuch(const QString &type, const QStringList &to = {}) const;

    // Every kind with the topics that it is taken from, for tests that try them all.
    static QHash<QString, QStringList> kindsAndTopics();

Q_SIGNALS:
    void unsignedNotice(const QString &text); // anybody may have written it

private:
    struct Packet {
        QByteArray payload;
        QStringList topics;
        QStringList to;
        MediaMessage::Delivery delivery;

        bool operator==(const Packet &) const = default;
    };

    void receive(const MediaMessage &packet);
    void read(const RoomMessage &message);
    bool isSecondCopy(const RoomMessage &message, const QString &topic);
    bool mayConcernUser(const RoomMessage &message) const;
    Eventual<> deliver(const Packet &packet);
    Task<> becomeKnown();

    struct Copy {
        QString message;
        QString topic;
    };

    const Ui &m_ui;
    RoomConnection &m_connection;
    const RoomRoles &m_roles;
    QHash<QString, QList<Reader>> m_readers;
    Allowances m_taken; // of each member, by kind
    Allowances m_sent;  // to each of them, and to all
    QList<Copy> m_firstCopies; // of messages that travel on two topics, until the second has come
    QList<Packet> m_waiting;
    Inquiries m_inquiries;
    Scope m_introduction; // while the others may not know the user yet
};
