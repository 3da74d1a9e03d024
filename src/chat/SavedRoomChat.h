// Restores a room's chat after a restart of the program that changed its handling of sound. Nothing restarts for that at
// present, and so nothing stores the chat either (see entry/SoundRestart.h). The record holds private messages, so the
// first start that finds it deletes it, whether it is used or not.
#pragma once

#include "base/Clock.h"
#include "chat/PrivateConversation.h"
#include "platform/Preferences.h"
#include "room/ChatMessage.h"

struct SavedRoomChatState {
    qint64 roomNumber = 0;
    qint64 savedAtMs = 0;
    QString currentPrivateChatIdentity = {}; // the open conversation; empty for the public chat
    QList<ChatMessage> messages = {}; // the oldest first
    QList<PrivateConversation> conversations = {};
};

class Chat;
class RoomController;

class SavedRoomChat
{
public:
    SavedRoomChat(const Clock &clock, Preferences &preferences, RoomController &room, Chat &chat);

private:
    void takeRecord(Preferences &preferences, qint64 now);
    void restore();

    RoomController &m_room;
    Chat &m_chat;
    std::optional<SavedRoomChatState> m_state;
    QObject m_context;
};
