// Receives what other members write, and what they do to messages. Whatever breaks the rules is
// dropped without an answer.
#pragma once

#include "chat/Conversations.h"
#include "chat/Deliveries.h"
#include "chat/FloodGuard.h"

class IncomingChat : public QObject
{
    Q_OBJECT

public:
    IncomingChat(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, Deliveries &deliveries);

    // For other kinds of messages, such as voice notes: takes() tells whether to read one, newRow() makes its row without
    // the content, and append() adds it to the chat. `mark` tells whether two messages are the same. Only what is shown is
    // confirmed to the sender of a private message.
    bool takes(const QString &sender, qint64 id, bool isPrivate);
    bool isUnwanted(const QString &sender, bool isPrivate) const;
    ChatMessage newRow(const RoomMessage &message, qint64 id, bool isPrivate) const;
    void append(const ChatMessage &row, const QString &mark);

private:
    bool isShutOut(const QString &sender, bool isPrivate) const;
    void receiveChatMessage(const RoomMessage &message);
    void receiveProfileView(const RoomMessage &message);
    void clearAll(const RoomMessage &message);
    void deleteMessage(const RoomMessage &message);
    void markRead(const RoomMessage &message);
    void react(const RoomMessage &message);

    void noteBreak();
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
    bool m_hadCompany = false; // when the connection broke
    qint64 m_lastBefore = 0; // the id of the last line then; 0 otherwise
};

// Each member can have one reaction to a message; a new one replaces it.
void applyMessageReaction(ChatMessage &message, const QString &emoji, const QString &member);
