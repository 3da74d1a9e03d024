/*
 * Keeps the ignored members as keys in a set that answers questions at once, and writes each
 * choice through to the preferences when they are available. Loading adds the stored keys to the
 * set, so members ignored before it finished stay ignored.
 */
#include "IgnoredUsers.h"

#include "base/Identity.h"

static const QString storedKey = "ignored_users_v1";

QString ignoredUserKey(const QString &identity)
{
    // Account 17 gives "u:17" under all its identities. The prefixes keep the two kinds of key
    // apart.
    if (const auto account = userIdFromIdentity(identity))
        return "u:" + QString::number(*account);
    return identity.isEmpty() ? identity : "id:" + identity;
}

IgnoredUsers::IgnoredUsers(Clock &clock, Preferences &preferences, QObject *parent)
    : QObject(parent), m_clock(clock), m_preferences(preferences)
{}

Task<> IgnoredUsers::loadIgnoredUsers()
{
    Preferences *preferences = co_await awaitPreferences(m_clock, m_preferences);
    const QStringList stored = preferences ? preferences->texts(storedKey).value_or(QStringList()) : QStringList();
    m_keys.unite(QSet(stored.begin(), stored.end()));
    Q_EMIT changed();
}

bool IgnoredUsers::isUserIgnored(const QString &identity) const
{
    return m_keys.contains(ignoredUserKey(identity));
}

void IgnoredUsers::changeIgnoredUser(const QString &identity, bool ignored)
{
    const QString key = ignoredUserKey(identity);
    if (key.isEmpty() || m_keys.contains(key) == ignored)
        return;
    if (ignored)
        m_keys.insert(key);
    else
        m_keys.remove(key);
    // While the stored list can't be read, writing would lose it. The choice then holds until the program ends.
    if (m_preferences.isAvailable()) {
        // The change is made to the stored list, not copied from the set, which may not have been
        // loaded yet.
        QStringList stored = m_preferences.texts(storedKey).value_or(QStringList());
        stored.removeAll(key);
        if (ignored)
            stored.append(key);
        m_preferences.write(storedKey, stored);
    }
    Q_EMIT changed();
}
