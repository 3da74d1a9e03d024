#include "PersonalPreferences.h"

#include <QJsonArray>

// Who used the program last: his settings are needed before the key ring has told who is signed in.
static const QString accountKey = "settings_account";

static const QString nameKey = "display_name", avatarKey = "selected_avatar";

static const QStringList personal{
    nameKey,
    avatarKey,
    "saved_profiles",
    "saved_messages",
    "ignored_users_v1",
    "reject_private_messages",
    "show_read_receipts",
    "favorite_rooms",
    "recent_emoji",
    "gift_recent_send_ids_v1",

    // All that he chooses in the settings' dialog, but for its devices
    "chat_font_size",
    "chat_text_color",
    "chat_bubble_alignment",
    "chat_bold_text",
    "chat_dark_mode",
    "chat_use_app_font",
    "chat_mute_sounds_while_talking",
    "chat_show_join_leave_messages",
    "chat_show_join_leave_notifications",
    "chat_mute_all_sound_notifications",
    "chat_silent_background_private_alerts",
    "chat_show_ai_friend_in_drawer",
    "chat_show_games_in_drawer",
    "chat_show_supporters_in_drawer",
    "chat_clickable_links",
};

PersonalPreferences::PersonalPreferences(Preferences &stored) : m_stored(stored)
{
    m_stored.onSavingFailed = [this] {
        if (onSavingFailed)
            onSavingFailed();
    };
}

qint64 PersonalPreferences::account()
{
    if (!m_account && m_stored.isAvailable())
        m_account = m_stored.integer(accountKey).value_or(0);
    return m_account.value_or(0);
}

void PersonalPreferences::setAccount(qint64 account)
{
    m_account = account;
    m_stored.write(accountKey, account);
}

void PersonalPreferences::signedIn(qint64 account)
{
    setAccount(account);
    if (account == 0)
        return;
    for (const QString &key : personal)
        takeOver(key);
}

void PersonalPreferences::signedOut()
{
    setAccount(0);
    for (const QString &key : personal)
        m_stored.remove(key); // a guest's
}

QString PersonalPreferences::nameOf(const QString &key)
{
    return account() != 0 && personal.contains(key) ? key + u'/' + QString::number(account()) : key;
}

// Lists are joined, so that a guest who signs in still ignores whom he has ignored. He also keeps his name. Of anything
// else the account's own counts.
void PersonalPreferences::takeOver(const QString &key)
{
    const QJsonValue left = m_stored.value(key);
    if (left.isUndefined())
        return;
    const QJsonValue own = value(key);
    if (own.isArray() && left.isArray()) {
        QJsonArray both = own.toArray();
        for (const auto &entry : left.toArray()) {
            if (!both.contains(entry))
                both << entry;
        }
        write(key, both);
    } else if (own.isUndefined() || key == nameKey || key == avatarKey) {
        write(key, left);
    }
    m_stored.remove(key);
}
