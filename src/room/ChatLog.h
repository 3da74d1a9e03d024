// The rows of the room's chat, oldest first. Whoever has something to tell the user in the room writes it here.
#pragma once

#include "base/Clock.h"
#include "base/Translations.h"
#include "room/ChatMessage.h"

#include <QAbstractListModel>

class ChatLog : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")

public:
    enum Role { Message = Qt::UserRole }; // `required property chatMessage message`

    ChatLog(const Clock &clock, const Translations &texts) : m_clock(clock), m_texts(texts) {}

    const QList<ChatMessage> &chatMessages() const { return m_messages; }

    // Adds a line of the system's own, already in the user's language. `type` decides how it looks: "system",
    // "admin_alert", "join", "leave", "welcome" ..
    void addSystemChatMessage(const QString &text, const QString &type, const QString &imageUrl = {});

    ChatMessage newSystemMessage(const QString &text, const QString &type);
    void append(const ChatMessage &message);

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    const Clock &m_clock;
    const Translations &m_texts;
    QList<ChatMessage> m_messages;
    qint64 m_latestId = 0;
};
