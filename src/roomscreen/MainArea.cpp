#include "MainArea.h"

MainArea::MainArea(Chat &chat, Assistant &assistant) : m_chat(chat), m_assistant(assistant)
{
    connect(&chat, &Chat::roomChanged, this, &MainArea::followChat);
    connect(&assistant, &Assistant::roomChanged, this, &MainArea::followAssistant);
    followChat();
    followAssistant();
}

// Each stay in a room has a new chat, which is shown first.
void MainArea::followChat()
{
    connect(m_chat.conversations(), &Conversations::openChanged, this, &MainArea::readPeer);
    m_content = RoomChat;
    Q_EMIT contentChanged();
}

void MainArea::followAssistant()
{
    connect(m_assistant.chat(), &AssistantChat::changed, this, &MainArea::readAssistant);
}

void MainArea::readPeer()
{
    if (!m_chat.conversations()->openPeer().isEmpty())
        show(PrivateChat);
    else if (m_content == PrivateChat)
        show(RoomChat);
}

void MainArea::readAssistant()
{
    if (m_assistant.chat()->isOpen())
        show(WithAssistant);
    else if (m_content == WithAssistant)
        show(RoomChat);
}

void MainArea::show(Content content)
{
    if (content == m_content)
        return;
    m_content = content; // set first, because closing the others calls this function again
    if (content != PrivateChat)
        m_chat.conversations()->closePrivateChat();
    if (content != WithAssistant)
        m_assistant.setAssistantChatOpen(false);
    Q_EMIT contentChanged();
}

void MainArea::showChat()
{
    if (m_content != PrivateChat)
        show(RoomChat);
}

bool MainArea::goBack()
{
    if (m_content != PrivateChat && m_content != WithAssistant)
        return false;
    show(RoomChat);
    return true;
}
