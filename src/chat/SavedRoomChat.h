// A room's chat as it is kept while the program restarts to change how it treats sound, so that the user reads on where
// he was. It holds private words: it goes with the first start that finds it, used or not.
#pragma once

#include "base/Clock.h"
#include "chat/PrivateConversation.h"
#include "platform/Preferences.h"
#include "room/ChatMessage.h"

struct SavedRoomChatState {
    qint64 roomNumber = 0;
    qint64 savedAtMs = 0;
    QString currentPrivateChatIdentity = {}; // with whom he was writing; empty: with all
    QList<ChatMessage> messages = {};        // the oldest first
    QList<PrivateConversation> conversations = {};
};

// Rows with data of other features are left out.
QJsonObject savedChatStateToJson(const SavedRoomChatState &state);

// Throws FailureError when a value has an unexpected type. What lacks a time is from now.
SavedRoomChatState readSavedChatState(const QJsonObject &json, qint64 now);

class Chat;
class RoomController;

class SavedRoomChat
{
public:
    SavedRoomChat(const Clock &clock, Preferences &preferences, RoomController &room, Chat &chat);

private:
    void takeTransitionChatCache(Preferences &preferences, qint64 now);
    void restoreChatFromTransitionCache();

    RoomController &m_room;
    Chat &m_chat;
    std::optional<SavedRoomChatState> m_state;
    QObject m_context;
};
