// Whom the user wants to hear of, and what he lets the others know. Outlives the rooms.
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

    // Whether those who write privately see that it was read.
    bool readReceipts() const;
    void setReadReceipts(bool on);

    // From those with whom there is no conversation yet.
    bool rejectPrivateMessages() const;
    void setRejectPrivateMessages(bool on);

    // Private messages of single members, until the program ends.
    bool isPrivateChatBlocked(const QString &peer) const { return m_blocked.contains(peer); }
    void togglePrivateChatBlock(const QString &peer);

    // Everything of a member, in all rooms and for good.
    const IgnoredUsers &ignoredUsers() const { return m_ignored; }
    Q_INVOKABLE bool isUserIgnored(const QString &identity) const
    {
        return m_ignored.isUserIgnored(identity);
    }
    void setUserIgnored(const QString &identity, bool ignored);

Q_SIGNALS:
    void changed();
    void rejectPrivateMessagesChanged();

private:
    Preferences &m_preferences;
    IgnoredUsers &m_ignored;
    QSet<QString> m_blocked;
};
