// Opens the room's assistant. Its chat stands in place of the room's chat while it is open.
#pragma once

#include "activities/AssistantChat.h"
#include "room/Stay.h"

class Assistant : public QObject, public AppWide<Assistant>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(AssistantChat *chat READ chat NOTIFY roomChanged)

public:
    Assistant(const AssistantNeeds &needs, RoomController &room);

    AssistantChat *chat() const { return m_chat.get(); }

    // Guests are asked to sign in instead.
    Q_INVOKABLE void setAssistantChatOpen(bool open);

    Q_INVOKABLE void showAssistantCopySheet(const QString &text);
    Q_INVOKABLE void copySelection(QString text) const;

Q_SIGNALS:
    void roomChanged();

private:
    Task<> offerToCopy(QString text);

    const AssistantNeeds m_needs;
    RoomController &m_room;
    const Stay<AssistantChat> m_chat;
    Scope m_copying;
};
