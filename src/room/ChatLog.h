// The latest rows of the room's chat, the oldest first. Whatever the user is to be told in the room is written here.
// The chat's views decide which rows are shown, and how.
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
    const ChatMessage *find(qint64 id) const; // the pointer is valid until the next change

    // Adds a line of the program itself. `text` must be in the user's language. `type` is a
    // ChatMessage::systemMessageType.
    void addSystemChatMessage(const QString &text, const QString &type);

    ChatMessage newSystemMessage(const QString &text, const QString &type);
    qint64 newId(); // for a message that the user writes

    // Also true for deleted rows: a deleted message must not return when somebody's program sends it again.
    bool isIdTaken(qint64 id) const { return m_places.contains(id) || m_removed.contains(id); }

    // Adds a message. It is refused when its id is already taken, because quotes, reactions and deletions would then
    // hit the wrong message. A message that was held up on its way is put before later ones of the same sender, and one
    // that the user has missed before all that were said after it. Or it is put below the line with the id `after`.
    bool append(const ChatMessage &message, qint64 after = 0);

    void change(qint64 id, const std::function<void(ChatMessage &)> &edit);
    void remove(qint64 id); // also keeps the message out if it arrives only later
    void removeAll(const std::function<bool(const ChatMessage &)> &isUnwanted);
    void clearPublicChatMessages(Clock::Duration ago = {}); // those that were written before that

Q_SIGNALS:
    void appended(const ChatMessage &message);
    void changed(const ChatMessage &message);
    void removed(const ChatMessage &message);
    void thinnedOut(); // any number of rows was removed, from any place

private:
    void dropOldest(bool isPrivate);
    void emptyQuotes();
    void findPlaces(qsizetype from);
    qsizetype placeFor(const ChatMessage &message) const;
    std::optional<qsizetype> placeForMissed(const ChatMessage &message, qsizetype from) const;

    const Clock &m_clock;
    const Translations &m_texts;
    QList<ChatMessage> m_messages;
    QHash<qint64, qsizetype> m_places; // by the message's id
    QSet<qint64> m_removed;
    qint64 m_latestId = 0;
};
