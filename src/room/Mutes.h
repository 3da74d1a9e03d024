// Who is muted: the user himself, which closes his microphone, camera and chat, and all others, which is shown.
#pragma once

#include "room/ChatLog.h"
#include "room/MuteStatus.h"
#include "room/RoomConnection.h"

class Mutes : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(bool localChatMuted READ localChatMuted NOTIFY ownChanged)
    Q_PROPERTY(bool localMicMuted READ localMicMuted NOTIFY ownChanged)
    Q_PROPERTY(bool localCameraMuted READ localCameraMuted NOTIFY ownChanged)
    Q_PROPERTY(bool localPrivateMuted READ localPrivateMuted NOTIFY ownChanged)

public:
    Mutes(RoomServices &services, RoomConnection &connection, const LocalUser &user, ChatLog &chatLog);

    const MuteStatus &own() const { return m_own; }
    bool localChatMuted() const { return m_own.chat.isOn; }
    bool localMicMuted() const { return m_own.mic.isOn; }
    bool localCameraMuted() const { return m_own.camera.isOn; }
    bool localPrivateMuted() const { return m_own.privateChat.isOn; }

    MuteStatus of(const QString &identity) const; // of anybody

    // Makes it the user's own state; `announce` tells him in the chat.
    void applyMuteStatus(const MuteStatus &status, bool announce = false);

Q_SIGNALS:
    void ownChanged();

private:
    Task<> refreshOwn();
    Task<std::optional<MuteStatus>> fetchMuteStatusFromService();

    RoomServices &m_services;
    RoomConnection &m_connection;
    const LocalUser &m_user;
    ChatLog &m_chatLog;
    MuteStatus m_own;
    Scope m_refreshing;
};
