// The user's choices about whose messages he gets, and what others learn of him. They are valid in all rooms.
#pragma once

#include "platform/Preferences.h"
#include "services/IgnoredUsers.h"

#include <QQmlEngine>

class ChatPrivacy : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(bool readReceipts READ readReceipts NOTIFY changed)

public:
    ChatPrivacy(Preferences &preferences, IgnoredUsers &ignored);

    // Whether senders of private messages are told that the user has read them.
    bool readReceipts() const;
    void setReadReceipts(bool on);

    // Rejects private messages of everybody with whom the user has no conversation yet.
    bool rejectPrivateMessages() const;
    void setRejectPrivateMessages(bool on);

    // Members whose private messages the user has blocked, in any room, until the program ends.
    bool isPrivateChatBlocked(const QString &peer) const { return m_blocked[m_account].contains(ignoredUserKey(peer)); }
    void togglePrivateChatBlock(const QString &peer);

    // Members of whom the user sees nothing any more, in any room, until he changes that.
    const IgnoredUsers &ignoredUsers() const { return m_ignored; }
    Q_INVOKABLE bool isUserIgnored(const QString &identity) const { return m_ignored.isUserIgnored(identity); }
    void setUserIgnored(const QString &identity, bool ignored);

    // From now on another account's choices count. What a guest (0) has blocked stays blocked when he signs in.
    void setAccount(qint64 account);

Q_SIGNALS:
    void changed();
    void rejectPrivateMessagesChanged();

private:
    Preferences &m_preferences;
    IgnoredUsers &m_ignored;
    qint64 m_account = 0;
    // By account; the members by ignoredUserKey(), as identities differ from room to room
    QHash<qint64, QSet<QString>> m_blocked;
};
