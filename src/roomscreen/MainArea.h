// What the room's main area shows: the people, the public chat, one private chat, or the conversation with the
// assistant. Opening one closes the others, because new messages in an open chat count as read.
#pragma once

#include "activities/Assistant.h"
#include "chat/Chat.h"

class MainArea : public QObject, public AppWide<MainArea>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Content content READ content NOTIFY contentChanged)

public:
    enum Content { People, RoomChat, PrivateChat, WithAssistant };
    Q_ENUM(Content)

    MainArea(Chat &chat, Assistant &assistant);

    Content content() const { return m_content; }

    // There are no functions for a private chat and the assistant: they are opened elsewhere, and this class notices
    // it.
    Q_INVOKABLE void showPeople() { show(People); }
    Q_INVOKABLE void showChat(); // shows an open private chat, else the public one
    Q_INVOKABLE void toggleChat(); // back from the people it leads to where the user was

    // Goes one step back. Returns false when that would leave the room.
    Q_INVOKABLE bool goBack();

Q_SIGNALS:
    void contentChanged();

private:
    void followChat();
    void followAssistant();
    void readPeer();
    void readAssistant();
    void show(Content content);

    Chat &m_chat;
    Assistant &m_assistant;
    Content m_content = RoomChat;
    Content m_before = RoomChat; // what the people have hidden
    QString m_peerBefore;
};
