// The kinds of messages on a room's data channel, in one table: on which topics each is sent, who may send it, how many
// within a period, how long it matters to those who have missed it, and what happens with a message whose sender may not
// send it. RoomMessages tests all messages by it.
#pragma once

#include "room/Outbox.h"
#include "room/RoomMessage.h"

struct MessageKind {
    using Right = bool (*)(const RoomMessage &);
    using Decides = QStringList (*)(const JsonRecord &);
    static QStringList nothing(const JsonRecord &) { return {}; }

    // What happens with a message whose sender is unknown or lacks the right to send it.
    struct Otherwise {
        std::optional<Matter> asksAbout = {};
        bool isShown = false; // only when the sender is unknown
    };

    QStringList topics; // the message is sent on each of these
    Right right; // who may send it
    Limit limit = {}; // how many each member may send
    Outbox::Lasting lasting = {};
    Otherwise otherwise = {};
    // What a message decides. It is out of date after a later one that decides the same, whoever has sent that.
    Decides decides = nothing;
    QStringList alsoTakenFrom = {};
    MediaMessage::Delivery delivery = MediaMessage::Reliable;

    bool travelsOn(const QString &topic) const { return topics.contains(topic) || alsoTakenFrom.contains(topic); }
    // The limit for the user's own messages. It is two seconds longer, as messages may catch up with each other on the
    // way.
    Limit ownLimit() const { return {limit.count, limit.span + std::chrono::seconds(2)}; }

    // By `type`, or by `type` and `action` where the rights depend on the action.
    static const QHash<QString, MessageKind> &all();
    static const MessageKind *find(const QString &name);
    static QString nameOf(const QJsonObject &message);

    // Agreed: an unknown topic counts as no topic.
    static QString knownTopic(const QString &topic);
};
