// What the user and the room's assistant have written in one stay, the oldest first.
//
// An answer arrives in many small pieces. To keep the view fast, its row is updated at most ten times a second, and
// the other rows not at all.
#pragma once

#include "base/Clock.h"

#include <QAbstractListModel>
#include <QJsonArray>
#include <QQmlEngine>

class AssistantMessages : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")

public:
    enum Role { IsOwn = Qt::UserRole, Content, Timestamp };
    enum Author { User, Assistant };

    explicit AssistantMessages(Clock &clock) : m_clock(clock) {}

    void appendAssistantMessage(Author author, const QString &content);
    void setLastAssistantMessageContent(const QString &content);
    bool isLastAnswerEmpty() const; // nothing of its text has arrived
    void removeLast();

    // The earlier conversation that is sent with the next question. Agreed: of a long one it is the first ten entries,
    // not the latest.
    QJsonArray history() const;

    int rowCount(const QModelIndex &parent = {}) const override
    {
        return parent.isValid() ? 0 : int(m_messages.size());
    }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override
    {
        return {{IsOwn, "isOwn"}, {Content, "content"}, {Timestamp, "timestamp"}};
    }

private:
    struct Message {
        Author author;
        QString content;
        qint64 timestamp;
    };

    Task<> showGrowth();
    void tellGrowth();

    Clock &m_clock;
    QList<Message> m_messages;
    bool m_hasGrown = false;
    Scope m_showing;
};
