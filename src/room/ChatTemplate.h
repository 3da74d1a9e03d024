// The room's look, which its staff choose: a numbered template, or a theme of its own.
#pragma once

#include "room/LocalUser.h"
#include "room/RoomMessages.h"
#include "room/RoomNeeds.h"
#include "room/RoomTheme.h"

class ChatTemplate : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(RoomTheme effectiveRoomTheme READ effectiveRoomTheme NOTIFY changed)

public:
    ChatTemplate(RoomNeeds &needs, const LocalUser &user, RoomMessages &messages);

    int chatTemplateId() const { return m_chatTemplateId; }
    const RoomTheme &currentRoomTheme() const;   // the room's
    const RoomTheme &effectiveRoomTheme() const; // to draw with: a user's dark chat is dark in every room

    // Ids below 1 change nothing. Without a theme, the template's own.
    void applyRoomTemplate(int id, const std::optional<RoomTheme> &theme);

    // Those that the service offers to the room's staff; nothing when it doesn't tell.
    Task<std::optional<QList<QJsonObject>>> fetchChatTemplates();

Q_SIGNALS:
    void changed();

private:
    Task<> fetchChatTemplate();

    ServiceApi &m_api;
    const LocalUser &m_user;
    const UserSettings &m_settings;
    int m_chatTemplateId = 1;
    std::optional<RoomTheme> m_theme;
    int m_choices = 0; // of the staff
    Scope m_fetching;
};
