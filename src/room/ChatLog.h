// The rows of the room's chat, oldest first. Whoever has something to tell the user in the room writes it
// here; what is shown of it is a matter of the chat's views.
#pragma once

#include "base/Clock.h"
#include "base/Translations.h"
#include "room/ChatMessage.h"

class ChatLog : public QObject
{
    Q_OBJECT

public:
    ChatLog(const Clock &clock, const Translations &texts) : m_clock(clock), m_texts(texts) {}

    const QList<ChatMessage> &chatMessages() const { return m_messages; }
    const ChatMessage *find(qint64 id) const; // valid until the next change

    // Adds a line of the system's own, already in the user's language. `type` decides how it looks: "system",
    // "admin_alert", "join", "leave", "welcome" ..
    void addSystemChatMessage(const QString &text, const QString &type, const QString &imageUrl = {});

    ChatMessage newSystemMessage(const QString &text, const QString &type);
    qint64 newId(); // for a message of the user's own

    // Also of a row that is gone: what was deleted stays so when somebody's program sends it again.
    bool isIdTaken(qint64 id) const { return m_places.contains(id) || m_removed.contains(id); }

    // Refuses a message whose id is taken: quotes, reactions and deletes would hit another member's. One that was held up
    // on its way, and comes after later ones of its sender, is put before those.
    bool append(const ChatMessage &message);

    void change(qint64 id, const std::function<void(ChatMessage &)> &edit);
    void remove(qint64 id); // it may still be on its way
    void removeAll(const std::function<bool(const ChatMessage &)> &isUnwanted);
    void clearPublicChatMessages();

Q_SIGNALS:
    void appended(const ChatMessage &message);
    void changed(const ChatMessage &message);
    void removed(qint64 id);
    void thinnedOut(); // any number, from anywhere

private:
    void findPlaces(qsizetype from);
    qsizetype placeFor(const ChatMessage &message) const;

    const Clock &m_clock;
    const Translations &m_texts;
    QList<ChatMessage> m_messages;
    QHash<qint64, qsizetype> m_places; // by id
    QSet<qint64> m_removed;
    qint64 m_latestId = 0;
};
