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
    if (content == People) {
        m_before = m_content;
        m_peerBefore = m_chat.conversations()->openPeer();
    }
    m_content = content; // set first, because closing the others calls this function again
    if (content != PrivateChat)
        m_chat.conversations()->closePrivateChat();
    if (content != WithAssistant)
        m_assistant.setAssistantChatOpen(false);
    Q_EMIT contentChanged();
}

// What he was writing there was for one person. In the public chat he would write on to all.
void MainArea::toggleChat()
{
    if (m_content != People)
        return show(People);
    if (m_before == PrivateChat)
        m_chat.conversations()->openPrivateChat(m_peerBefore);
    else if (m_before == WithAssistant)
        m_assistant.setAssistantChatOpen(true);
    if (m_content == People) // it isn't possible any more
        show(RoomChat);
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
