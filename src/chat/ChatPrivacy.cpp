/*
 * Keeps two choices in the preferences and the blocked private chats in memory, by account, and
 * passes changes of the ignored users on as its own signal.
 */
#include "ChatPrivacy.h"

static const QString receiptsKey = "show_read_receipts";
static const QString rejectKey = "reject_private_messages";

ChatPrivacy::ChatPrivacy(Preferences &preferences, IgnoredUsers &ignored)
    : m_preferences(preferences), m_ignored(ignored)
{
    connect(&ignored, &IgnoredUsers::changed, this, &ChatPrivacy::changed);
}

bool ChatPrivacy::readReceipts() const
{
    // Receipts are on until the user chooses otherwise, while rejecting is off.
    return m_preferences.boolean(receiptsKey).value_or(true);
}

void ChatPrivacy::setReadReceipts(bool on)
{
    m_preferences.write(receiptsKey, on);
    Q_EMIT changed();
}

bool ChatPrivacy::rejectPrivateMessages() const
{
    return m_preferences.boolean(rejectKey).value_or(false);
}

void ChatPrivacy::setRejectPrivateMessages(bool on)
{
    m_preferences.write(rejectKey, on);
    Q_EMIT rejectPrivateMessagesChanged();
}

void ChatPrivacy::togglePrivateChatBlock(const QString &peer)
{
    const QString key = ignoredUserKey(peer);
    QSet<QString> &blocked = m_blocked[m_account];
    // remove() is false when the key wasn't there, so one call both blocks and unblocks.
    if (!blocked.remove(key))
        blocked.insert(key);
    Q_EMIT changed();
}

void ChatPrivacy::setAccount(qint64 account)
{
    // take() empties the guest's set, so his blocks go to one account only. If he blocked a and
    // account 5 has b, then 5 gets both.
    const QSet<QString> ofGuest = m_blocked.take(0);
    if (account != 0)
        m_blocked[account].unite(ofGuest);
    m_account = account;
    Q_EMIT changed();
}

void ChatPrivacy::setUserIgnored(const QString &identity, bool ignored)
{
    m_ignored.changeIgnoredUser(identity, ignored);
}
