// The members whom the user doesn't want to hear of, in any room. Kept on this computer.
#pragma once

#include "platform/Preferences.h"

#include <QObject>
#include <QSet>

class IgnoredUsers : public QObject
{
    Q_OBJECT

public:
    IgnoredUsers(Clock &clock, Preferences &preferences, QObject *parent = nullptr);

    Task<> loadIgnoredUsers();
    void forget() { m_keys.clear(); } // another account's are loaded next

    // A member is known by his account, or else by his whole identity in the room.
    bool isUserIgnored(const QString &identity) const;
    void changeIgnoredUser(const QString &identity, bool ignored);

Q_SIGNALS:
    void changed();

private:
    Clock &m_clock;
    Preferences &m_preferences;
    QSet<QString> m_keys;
};

// The key under which a member is remembered: the same for all identities of one account, and empty for an empty
// identity.
QString ignoredUserKey(const QString &identity);
