// One row of a room's chat.
#pragma once

#include <QQmlEngine>

class ChatMessage
{
    Q_GADGET
    QML_VALUE_TYPE(chatMessage)
    Q_PROPERTY(QString senderLabel MEMBER senderLabel)
    Q_PROPERTY(QString text MEMBER text)
    Q_PROPERTY(qint64 timestampMs MEMBER timestampMs)
    Q_PROPERTY(QString systemMessageType MEMBER systemMessageType)
    Q_PROPERTY(QString imageUrl MEMBER imageUrl)

public:
    qint64 id = 0; // the sender's clock in microseconds since the epoch
    QString senderLabel = {};
    QString text = {};
    qint64 timestampMs = 0;
    QString systemMessageType = {}; // "join", "welcome", "admin_alert" ..; empty: a member wrote it
    QString imageUrl = {};

    // Of a top supporter who comes or goes
    int supporterPresenceTier = 0; // 1 to 5
    int supporterPresenceRank = 0;
    QString supporterPresencePeriod = {};
    QString supporterPresenceName = {};

    bool operator==(const ChatMessage &) const = default;
};
