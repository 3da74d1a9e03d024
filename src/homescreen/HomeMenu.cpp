#include "HomeMenu.h"

#include "account/AuthService.h"
#include "base/Translations.h"
#include "ui/Openers.h"

namespace {

enum Shown { Always, SignedIn, SignedOut };

struct Entry {
    QString door;
    QString key;
    QString icon;
    Shown shown = Always;
};

const QList<Entry> &allEntries()
{
    static const QList<Entry> entries = {
        {"chat_settings", "login.menu.chat_settings", "settings"},
        {"root_panel", "login.menu.root_panel", "admin-panel-settings"},
        {"my_account", "login.menu.my_account", "account-circle", SignedIn},
        {"support_room", "login.menu.support_room", "support-agent"},
        {"reload", "login.menu.reload", "refresh"},
        {"about", "login.menu.about", "info-outline"},
        {"rate_app", "login.menu.rate_app", "star-rate"},
        {},
        {"sign_out", "login.auth.logout_button", "logout", SignedIn},
        {"sign_in", "login.auth.login_button", "login", SignedOut},
    };
    return entries;
}

} // namespace

HomeMenu::HomeMenu(const Ui &ui, const AuthService &auth, QObject *parent)
    : QObject(parent), m_ui(ui), m_auth(auth)
{
    connect(&auth, &AuthService::changed, this, &HomeMenu::changed);
    connect(&ui.texts, &Translations::localeChanged, this, &HomeMenu::changed);
}

bool HomeMenu::offersSignIn() const
{
    return !m_auth.isSignedIn() && m_ui.openers.offers("sign_in");
}

QString HomeMenu::accountName() const
{
    if (!m_auth.isSignedIn())
        return {};
    const StoredAccount account = m_auth.currentAccount().value_or(StoredAccount());
    if (!account.name.isEmpty())
        return account.name;
    if (account.isGuest())
        return m_ui.text("guest_prompt.badge_guest");
    return account.email.isEmpty() ? m_ui.text("login.menu.my_account") : account.email;
}

QVariantList HomeMenu::entries() const
{
    QVariantList shown;
    for (const Entry &entry : allEntries()) {
        if (entry.shown == (m_auth.isSignedIn() ? SignedOut : SignedIn))
            continue;
        if (!entry.door.isEmpty() && !m_ui.openers.offers(entry.door))
            continue;
        QString text = m_ui.text(entry.key);
        if (entry.door == "my_account") {
            const qint64 id = m_auth.currentAccount() ? m_auth.currentAccount()->id : 0;
            const QString number = id < 1 ? "—" : QString::number(id);
            text += u'\n' + m_ui.text("login.menu.my_account_id", {{"id", number}});
        }
        shown << QVariantMap{{"id", entry.door}, {"text", text}, {"icon", entry.icon},
                             {"danger", entry.door == "sign_out"}};
    }
    if (shown.last().toMap().value("id").toString().isEmpty())
        shown.removeLast();
    return shown;
}
