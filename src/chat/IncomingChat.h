// What the others write, and do to messages. What doesn't pass the rules changes nothing and is not answered.
#pragma once

#include "chat/Conversations.h"
#include "chat/Deliveries.h"
#include "chat/FloodGuard.h"

class IncomingChat : public QObject
{
    Q_OBJECT

public:
    IncomingChat(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, Deliveries &deliveries);

    // For what isn't a text: whether the user wants to have it, its row with all but its content, and its way into the
    // chat. `mark` tells it from others.
    bool isUnwanted(const QString &sender, bool isPrivate) const;
    void confirm(const QString &sender, qint64 id) { m_deliveries.confirm(sender, id); } // of a private one
    ChatMessage newRow(const RoomMessage &message, qint64 id, bool isPrivate) const;
    void append(const ChatMessage &row, const QString &mark);

private:
    void receiveChatMessage(const RoomMessage &message);
    void receiveProfileView(const RoomMessage &message);
    void clearAll(const RoomMessage &message);
    void deleteMessage(const RoomMessage &message);
    void markRead(const RoomMessage &message);
    void react(const RoomMessage &message);

    void tellGap(bool isNewRoom);
    void alert(const ChatMessage &message);
    QString pictureOf(const RoomMessage &message) const;
    QuotedMessage findQuoted(const RoomMessage &message) const;
    QString labelOf(const RoomMessage &message) const;

    const ChatNeeds m_needs;
    RoomSession &m_session;
    ChatLog &m_log;
    Conversations &m_conversations;
    Deliveries &m_deliveries;
    FloodGuard m_guard;
};

// One emoji of each member at most: the last one.
void applyMessageReaction(ChatMessage &message, const QString &emoji, const QString &member);
