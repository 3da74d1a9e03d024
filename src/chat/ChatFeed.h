// The rows of the open chat: the public one, or one private conversation. The newest message is the first row, for a
// list that grows from the bottom (ListView.BottomToTop).
#pragma once

#include "room/ChatLog.h"
#include "room/ParticipantNames.h"
#include "room/Participants.h"
#include "services/IgnoredUsers.h"

#include <QAbstractListModel>

class ChatFeed : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(int count READ count NOTIFY countChanged)

    // The view sets whether its newest row is in sight. While it isn't, new messages are counted.
    Q_PROPERTY(bool isAtEnd READ isAtEnd WRITE setAtEnd NOTIFY isAtEndChanged)
    Q_PROPERTY(int newMessageCount READ newMessageCount NOTIFY newMessageCountChanged)

public:
    enum Role {
        Message = Qt::UserRole, // `required property chatMessage message`
        Sender, // `required property participantView sender`: his present data, or the latest after he has left
    };

    ChatFeed(ChatLog &log, const Participants &participants, const ParticipantNames &names,
             const IgnoredUsers &ignored);

    // Shows the conversation with this member, or the public chat when `peer` is empty.
    void show(const QString &peer);
    void sift(); // when it isn't told of single messages that belong to it or no longer do

    int count() const { return int(m_ids.size()); }
    bool isAtEnd() const { return m_isAtEnd; }
    void setAtEnd(bool is);
    int newMessageCount() const { return m_newMessageCount; }

    // The names of those who gave this emoji.
    Q_INVOKABLE QStringList reactorNames(const ChatMessage &message, const QString &emoji) const;

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Message, "message"}, {Sender, "sender"}}; }

Q_SIGNALS:
    void countChanged();
    void isAtEndChanged();
    void newMessageCountChanged();

private:
    bool shows(const ChatMessage &message) const;
    QList<qint64> shownIds() const;
    void take(const ChatMessage &message);
    void refresh(const ChatMessage &message);
    void drop(const ChatMessage &message);
    void remember(const QString &identity);
    void refreshSenders(int first, int last); // rows of the people
    void setNewMessageCount(int count);

    ChatLog &m_log;
    const Participants &m_participants;
    const ParticipantNames &m_names;
    const IgnoredUsers &m_ignored;
    QString m_peer;
    QList<qint64> m_ids; // the shown messages, the oldest first
    QHash<QString, ParticipantView> m_senders;
    bool m_isAtEnd = true;
    int m_newMessageCount = 0;
};
