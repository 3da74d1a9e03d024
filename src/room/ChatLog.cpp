#include "ChatLog.h"

void ChatLog::addSystemChatMessage(const QString &text, const QString &type, const QString &imageUrl)
{
    ChatMessage message = newSystemMessage(text, type);
    message.imageUrl = imageUrl;
    append(message);
}

ChatMessage ChatLog::newSystemMessage(const QString &text, const QString &type)
{
    const qint64 now = m_clock.msSinceEpoch();
    m_latestId = std::max(m_latestId + 1, now * 1000);
    return {.id = m_latestId,
            .senderLabel = m_texts.text("error.system_sender"),
            .text = text,
            .timestampMs = now,
            .systemMessageType = type};
}

void ChatLog::append(const ChatMessage &message)
{
    const int row = int(m_messages.size());
    beginInsertRows({}, row, row);
    m_messages.append(message);
    endInsertRows();
}

int ChatLog::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(m_messages.size());
}

QVariant ChatLog::data(const QModelIndex &index, int role) const
{
    return role == Message && checkIndex(index, CheckIndexOption::IndexIsValid)
        ? QVariant::fromValue(m_messages[index.row()])
        : QVariant();
}

QHash<int, QByteArray> ChatLog::roleNames() const
{
    return {{Message, "message"}};
}
