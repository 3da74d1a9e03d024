/*
 * Counts the changes under way by account and matter, and lets coroutines wait until none is left.
 * Each begin() needs one end(). Both update the count before they emit changed, as the waiting
 * coroutines then look at it again.
 */
#include "AccountChanges.h"

#include "base/Signal.h"

void AccountChanges::begin(const Key &key)
{
    ++m_underWay[key];
    Q_EMIT changed(key.second);
}

void AccountChanges::end(const Key &key)
{
    if (--m_underWay[key] == 0)
        m_underWay.remove(key);
    Q_EMIT changed(key.second);
}

bool AccountChanges::isUnderWay(const QString &matter) const
{
    const QList<Key> all = m_underWay.keys();
    return std::any_of(all.begin(), all.end(), [&](const Key &key) {
        const auto &[account, each] = key;
        // The slash makes "room 7" cover "room 7/songs" but not "room 70".
        return account == m_account && (each == matter || each.startsWith(matter + u'/'));
    });
}

Task<> AccountChanges::settled(QString matter)
{
    while (isUnderWay(matter))
        co_await emitted(this, &AccountChanges::changed);
}

Task<> AccountChanges::allSettled()
{
    // Unlike settled(), this waits for the changes of other accounts, too.
    while (!m_underWay.isEmpty())
        co_await emitted(this, &AccountChanges::changed);
}
