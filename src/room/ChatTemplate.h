// The room's look, which its staff choose: a numbered template and the theme that belongs to it.
#pragma once

#include "room/LocalUser.h"
#include "room/RoomMessages.h"
#include "room/RoomServices.h"

class ChatTemplate : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(int chatTemplateId READ chatTemplateId NOTIFY changed)

public:
    ChatTemplate(ServiceApi &api, const LocalUser &user, RoomMessages &messages);

    int chatTemplateId() const { return m_chatTemplateId; }
    const QJsonObject &chatTemplateData() const { return m_chatTemplateData; } // empty: the template's own theme

    void applyRoomTemplate(int id, const QJsonObject &theme); // ids below 1 change nothing

Q_SIGNALS:
    void changed();

private:
    Task<> fetchChatTemplate(qint64 roomNumber);

    ServiceApi &m_api;
    int m_chatTemplateId = 1;
    QJsonObject m_chatTemplateData;
    Scope m_fetching;
};
