// Keeps a room's chat while the program restarts to change its handling of sound, so that the user finds it as it was.
// It holds private messages, so the first start that finds the file deletes it, whether it is used or not.
#pragma once

#include "base/Clock.h"
#include "chat/PrivateConversation.h"
#include "platform/Preferences.h"
#include "room/ChatMessage.h"

struct SavedRoomChatState {
    qint64 roomNumber = 0;
    qint64 savedAtMs = 0;
    QString currentPrivateChatIdentity = {}; // the open conversation; empty for the public chat
    QList<ChatMessage> messages = {};        // the oldest first
    QList<PrivateConversation> conversations = {};
};

// Rows with data of other features are left out.
QJsonObject savedChatStateToJson(const SavedRoomChatState &state);

// Throws FailureError when a value has an unexpected type. A message without a time gets the present one.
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
