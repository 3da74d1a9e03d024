// One row of a room's chat.
#pragma once

#include <QColor>
#include <QQmlEngine>
#include <QVariantList>

// What a message answers, as it was said.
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

// An emoji under a message, and who gave it.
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
    Q_PROPERTY(double timestampMs MEMBER timestampMs) // views know no whole numbers of 64 bits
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
    Q_PROPERTY(int senderTp MEMBER senderTp)
    Q_PROPERTY(bool senderMuted MEMBER senderMuted)
    Q_PROPERTY(QColor textColor MEMBER textColor)
    Q_PROPERTY(QuotedMessage quotedMessage MEMBER quotedMessage)
    Q_PROPERTY(QVariantList reactions READ reactionsForViews)
    Q_PROPERTY(QVariant data MEMBER data)

public:
    qint64 id = 0; // the sender's clock in microseconds since the epoch
    QString senderLabel = {};
    QString text = {};
    qint64 timestampMs = 0;
    QString systemMessageType = {}; // "join", "welcome", "admin_alert" ..; empty: a member wrote it
    QString imageUrl = {};

    // Of a member's message
    QString senderIdentity = {};
    int senderTp = 0;         // his role, see RoomRoles
    bool senderMuted = false; // he had switched the room's sound off
    bool isLocal = false;     // the user's own
    bool isSticker = false;
    QStringList mentions = {}; // the names that it calls with "@", of those who were there
    bool mentionsMe = false;
    QColor textColor = {}; // invalid: he chose none
    QuotedMessage quotedMessage = {};
    QList<MessageReaction> reactions = {};

    // Between two
    bool isPrivate = false;
    QString recipientIdentity = {}; // of the user's own
    QString recipientLabel = {};
    bool hasArrived = false; // of the user's own: the other's program has it
    bool isLost = false;     // and this hasn't, as he has gone; for now
    bool isRead = false;     // and the sender knows

    // What a feature's own kind of row shows: a value type or map of that feature (see Openers::offerRow)
    QVariant data = {};

    // With whom it is said, if it is private.
    const QString &peer() const { return isLocal ? recipientIdentity : senderIdentity; }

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
