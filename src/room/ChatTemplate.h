// The look that the staff have chosen for the room: one of the numbered templates, or a theme of their own.
#pragma once

#include "room/RoomMessages.h"
#include "room/RoomTheme.h"
#include "room/Standing.h"

class ChatTemplate : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(RoomTheme effectiveRoomTheme READ effectiveRoomTheme NOTIFY changed)

public:
    ChatTemplate(RoomNeeds &needs, const LocalUser &user, const Standing &standing, RoomMessages &messages);

    int chatTemplateId() const { return m_chatTemplateId; }
    const RoomTheme &currentRoomTheme() const;   // the one that the staff have chosen
    const RoomTheme &effectiveRoomTheme() const; // the one to draw with: the user can prefer a dark chat in all rooms

    // Ids below 1 are ignored. Without `theme`, the program's own theme of that number is used.
    void applyRoomTemplate(int id, const std::optional<RoomTheme> &theme);

    Task<> fetchChatTemplate();

    // The templates that the service offers to staff, or nothing when it doesn't answer.
    Task<std::optional<QList<QJsonObject>>> fetchChatTemplates();

Q_SIGNALS:
    void changed();

private:
    ServiceApi &m_api;
    const LocalUser &m_user;
    const UserSettings &m_settings;
    int m_chatTemplateId = 1;
    std::optional<RoomTheme> m_theme;
    int m_choices = 0; // number of changes by the staff
    Scope m_fetching;
};
