/*
 * Keeps the conversation as rows of a list model and spaces out the news about its last row while
 * that grows. New content is stored at once, but the view hears of it through m_hasGrown:
 * showGrowth tells it, sleeps, and goes on as long as more has arrived meanwhile.
 */
#include "AssistantMessages.h"

#include <QJsonObject>

using namespace std::chrono_literals;

void AssistantMessages::appendAssistantMessage(Author author, const QString &content)
{
    tellGrowth(); // the previous row won't be the last any more, so its latest growth must be told now
    beginInsertRows({}, rowCount(), rowCount());
    m_messages << Message{author, content, m_clock.msSinceEpoch()};
    endInsertRows();
}

void AssistantMessages::setLastAssistantMessageContent(const QString &content)
{
    if (m_messages.isEmpty())
        return;
    m_messages.last().content = content;
    m_hasGrown = true;
    if (!m_showing.isRunning())
        m_showing.run(showGrowth());
}

Task<> AssistantMessages::showGrowth()
{
    // The pause grows with the text: 5,000 characters give 100 + 100 ms, 50,000 give 1,100 ms.
    while (m_hasGrown) {
        tellGrowth();
        // The whole answer is laid out each time, so a long one is shown less often.
        co_await m_clock.sleep(100ms + std::chrono::milliseconds(m_messages.last().content.size() / 50));
    }
}

void AssistantMessages::tellGrowth()
{
    // Clearing the mark here keeps growth that append has already told from being told again after
    // the sleep.
    if (!std::exchange(m_hasGrown, false))
        return;
    const QModelIndex last = index(rowCount() - 1);
    Q_EMIT dataChanged(last, last, {Content});
}

bool AssistantMessages::isLastAnswerEmpty() const
{
    return !m_messages.isEmpty() && m_messages.last().author == Assistant && m_messages.last().content.isEmpty();
}

// There must be a row to remove. AssistantChat::close makes sure through isLastAnswerEmpty, which
// is false for an empty list.
void AssistantMessages::removeLast()
{
    beginRemoveRows({}, rowCount() - 1, rowCount() - 1);
    m_messages.removeLast();
    endRemoveRows();
}

QJsonArray AssistantMessages::history() const
{
    QList<Message> turns = m_messages;
    // Blank entries go first, so that they don't count among the ten and the check below sees the
    // last entry with text.
    turns.removeIf([](const Message &message) { return message.content.trimmed().isEmpty(); });
    if (!turns.isEmpty() && turns.last().author == User)
        turns.removeLast(); // the new question is sent on its own
    QJsonArray history;
    for (const Message &turn : turns.first(std::min<qsizetype>(turns.size(), 10)))
        history << QJsonObject{{"role", turn.author == User ? "user" : "assistant"}, {"content", turn.content}};
    return history;
}

// The row isn't checked, so the index must be valid. Every role besides the two named gets the
// timestamp.
QVariant AssistantMessages::data(const QModelIndex &index, int role) const
{
    const Message &message = m_messages[index.row()];
    switch (role) {
    case IsOwn:
        return message.author == User;
    case Content:
        return message.content;
    default:
        return message.timestamp;
    }
}
