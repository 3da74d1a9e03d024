// One row of a room's chat.
#pragma once

#include "base/Roles.h"

#include <QColor>
#include <QQmlEngine>
#include <QVariantList>

// The message that another one answers, as it was when it was quoted.
class QuotedMessage
{
    Q_GADGET
    QML_VALUE_TYPE(quotedMessage)
    Q_PROPERTY(QString senderLabel MEMBER senderLabel)
    Q_PROPERTY(QString text MEMBER text)
    Q_PROPERTY(bool isNone READ isNone)

public:
    qint64 messageId = 0;
    QString senderLabel = {};
    QString text = {};

    bool isNone() const { return messageId == 0; }
    bool operator==(const QuotedMessage &) const = default;
};

// An emoji below a message, and the members who gave it.
class MessageReaction
{
    Q_GADGET
    QML_VALUE_TYPE(messageReaction)
    Q_PROPERTY(QString emoji MEMBER emoji)
    Q_PROPERTY(int count READ count)

public:
    QString emoji = {};
    QStringList members = {}; // their identities

    int count() const { return int(members.size()); }
    bool operator==(const MessageReaction &) const = default;
};

class ChatMessage
{
    Q_GADGET
    QML_VALUE_TYPE(chatMessage)
    Q_PROPERTY(QString senderLabel MEMBER senderLabel)
    Q_PROPERTY(QString text MEMBER text)
    Q_PROPERTY(QString systemMessageType MEMBER systemMessageType)
    Q_PROPERTY(QString imageUrl MEMBER imageUrl)
    Q_PROPERTY(bool isSticker MEMBER isSticker)
    Q_PROPERTY(bool isLocal MEMBER isLocal)
    Q_PROPERTY(bool isPrivate MEMBER isPrivate)
    Q_PROPERTY(bool hasArrived MEMBER hasArrived)
    Q_PROPERTY(bool isLost MEMBER isLost)
    Q_PROPERTY(bool isRead MEMBER isRead)
    Q_PROPERTY(QStringList mentions MEMBER mentions)
    Q_PROPERTY(bool mentionsMe MEMBER mentionsMe)
    Q_PROPERTY(qint64 timestampMs MEMBER timestampMs)
    Q_PROPERTY(int senderRole MEMBER senderRole)
    Q_PROPERTY(bool isFromVisitor READ isFromVisitor)
    Q_PROPERTY(bool senderHearsNothing MEMBER senderHearsNothing)
    Q_PROPERTY(QColor textColor MEMBER textColor)
    Q_PROPERTY(QuotedMessage quotedMessage MEMBER quotedMessage)
    Q_PROPERTY(QVariantList reactions READ reactionsForViews)
    Q_PROPERTY(QVariant data MEMBER data)

public:
    qint64 id = 0; // the time of writing by the sender's clock, in microseconds since the epoch
    QString senderLabel = {};
    QString text = {};
    qint64 timestampMs = 0;
    bool isLate = false; // it had to be sent again, as the user or its sender was cut off
    // "join", "welcome", "admin_alert" ..; empty when a member wrote the message. It only decides how the row looks
    // (chat/ChatRow.qml), and a feature can have types of its own (Openers::offerRow).
    QString systemMessageType = {};
    QString imageUrl = {};

    // For messages of members
    QString senderIdentity = {};
    int senderRole = 0; // his role, see base/Roles.h
    bool senderHearsNothing = false; // the sender had switched off the room's sound
    bool isLocal = false; // the user has written it
    bool isSticker = false;
    QStringList mentions = {}; // the mentioned members who were in the room then
    bool mentionsMe = false;
    QColor textColor = {}; // invalid when the sender has chosen none
    QuotedMessage quotedMessage = {};
    QList<MessageReaction> reactions = {};

    // For private messages
    bool isPrivate = false;
    QString recipientIdentity = {}; // the receiver of a message that the user has written
    QString recipientLabel = {};
    bool hasArrived = false; // of the user's message: the receiver's program has it
    bool isLost = false; // of the user's message: the receiver left before it arrived; it may still be sent again
    bool isRead = false; // the receiver has read it, and the sender knows that

    // The data of a row that a feature adds: a value type or a map of that feature (see Openers::offerRow).
    QVariant data = {};
    qsizetype dataBytes = 0; // its size, when it is large

    // The other member of a private conversation.
    const QString &peer() const { return isLocal ? recipientIdentity : senderIdentity; }

    bool isFromVisitor() const { return senderRole == roles::visitor; }
    QuotedMessage quote() const { return {id, senderLabel, text}; }

    bool operator==(const ChatMessage &) const = default;

private:
    QVariantList reactionsForViews() const
    {
        QVariantList list;
        for (const MessageReaction &reaction : reactions)
            list << QVariant::fromValue(reaction);
        return list;
    }
};
