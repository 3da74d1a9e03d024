// All that goes over a room's data channel, in both directions.
//
// One table (in RoomMessages.cpp) says of each kind of message on which topics it travels, who may send it, how, and
// how many of it a member may send in a span of time. What arrives is tested against it here, once; what doesn't pass or can't be read is dropped without a word,
// and only then a reader sees it:
//
//     messages.on("poll_create", [this](const RoomMessage &message) { open(readPoll(message.content)); });
//     messages.send({{"type", "poll_close"}, {"pollId", id}});
//
// A new kind of message starts with its row in the table.
#pragma once

#include "base/Clock.h"
#include "base/JsonRecord.h"
#include "platform/MediaRoom.h"

class RoomConnection;
class RoomRoles;

struct RoomMessage {
    QString type;
    JsonRecord content; // reading a value of an unexpected type drops the message

    QString sender; // the identity as the media server stamped it; empty: the service itself
    QString senderName;
    bool isFromStaff = false;

    bool isFromService() const { return sender.isEmpty(); }
    bool isFromAuthority() const { return isFromService() || isFromStaff; }
};

class RoomMessages : public QObject
{
    Q_OBJECT

public:
    using Reader = std::function<void(const RoomMessage &)>;

    RoomMessages(const Clock &clock, RoomConnection &connection, const RoomRoles &roles);

    // `type` as in the table, or its part before the slash for all that begins with it. Several may read the same.
    void on(const QString &type, Reader reader);

    // To all, or only to some. The message's `type` decides on the rest. Await it only to learn of a failure.
    Eventual<> send(const QJsonObject &message, const QStringList &to = {});

    // Every kind with the topics that it is taken from, for tests that try them all.
    static QHash<QString, QStringList> kindsAndTopics();

private:
    void receive(const MediaMessage &packet);
    bool isSecondCopy(const RoomMessage &message, const QString &topic);
    bool isTooMuch(const RoomMessage &message);

    struct Copy {
        QString message;
        QString topic;
    };

    const Clock &m_clock;
    RoomConnection &m_connection;
    const RoomRoles &m_roles;
    QHash<QString, QList<Reader>> m_readers;
    QHash<QString, QList<qint64>> m_lately; // when a member's messages of a limited kind came, by both
    QList<Copy> m_firstCopies; // of messages that travel on two topics, until the second has come
};
