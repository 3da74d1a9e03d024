// What the room's main area shows: the people, the chat with all, one private chat, or the talk with the assistant. One
// of them closes the others, because what comes into an open chat counts as read.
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

    // A private chat and the assistant are opened elsewhere; this class follows.
    Q_INVOKABLE void showPeople() { show(People); }
    Q_INVOKABLE void showChat(); // a private chat that is open stays open
    Q_INVOKABLE void toggleChat() { show(m_content == People ? RoomChat : People); }

    // Goes one step back. False when the next step would leave the room.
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
};
