/*
 * Builds the menu from the doors that Openers has entries for, and the account's name from
 * AuthService. Nothing is cached, so the changes of account, doors and language are joined in one
 * signal that tells QML to ask again.
 */
#include "HomeMenu.h"

#include "account/AuthService.h"

HomeMenu::HomeMenu(const Ui &ui, const AuthService &auth, QObject *parent) : QObject(parent), m_ui(ui), m_auth(auth)
{
    connect(&auth, &AuthService::changed, this, &HomeMenu::changed);
    connect(&ui.openers, &Openers::changed, this, &HomeMenu::changed);
    connect(&ui.texts, &Translations::localeChanged, this, &HomeMenu::changed);
}

bool HomeMenu::offersSignIn() const
{
    return m_ui.openers.offers("sign_in");
}

QString HomeMenu::accountName() const
{
    if (!m_auth.isSignedIn())
        return {};
    const StoredAccount account = m_auth.currentAccount().value_or(StoredAccount());
    if (!account.name.isEmpty())
        return account.name;
    // Comes after the name, so a guest who has one is shown by it and not by the badge.
    if (account.isGuest())
        return m_ui.text("guest_prompt.badge_guest");
    return account.email.isEmpty() ? m_ui.text("login.menu.my_account") : account.email;
}

QVariantList HomeMenu::entries() const
{
    // These lists set the order in the menu, whatever the order in which the doors were offered.
    const QStringList above{"chat_settings", "root_panel", "my_account", "support_room", "reload", "about", "rate_app"};
    const QStringList below{"sign_out", "sign_in"};
    QVariantList shown;
    const auto add = [&](const QStringList &doors) {
        for (const QString &door : doors) {
            if (const auto entry = m_ui.openers.entry(door)) {
                shown << QVariantMap{{"id", door},
                                     {"text", textOf(door, *entry)},
                                     {"icon", entry->icon},
                                     {"danger", door == "sign_out"}};
            }
        }
    };
    add(above);
    // The index at which the second group begins. With five entries above, the blank one that
    // parts the groups goes in at 5 and "sign_out" moves to 6; with nothing below it is left out.
    const qsizetype line = shown.size();
    add(below);
    if (shown.size() > line)
        shown.insert(line, QVariantMap{{"id", ""}, {"text", ""}, {"icon", ""}});
    return shown;
}

QString HomeMenu::textOf(const QString &door, const DoorEntry &entry) const
{
    const QString text = m_ui.text(entry.text);
    if (door != "my_account")
        return text;
    // Without an account the id is 0, and the second line shows a dash in its place.
    const qint64 id = m_auth.currentAccount() ? m_auth.currentAccount()->id : 0;
    const QString number = id < 1 ? "—" : QString::number(id);
    return text + u'\n' + m_ui.text("login.menu.my_account_id", {{"id", number}});
}
