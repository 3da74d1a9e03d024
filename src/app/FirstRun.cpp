#include "FirstRun.h"

#include "base/Translations.h"
#include "platform/Preferences.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"

FirstRun::FirstRun(Clock &clock, Preferences &preferences, Translations &translations, Navigator &navigator,
                   Notices &notices, QObject *parent)
    : QObject(parent), m_clock(clock), m_preferences(preferences), m_translations(translations),
      m_navigator(navigator), m_notices(notices)
{
}

void FirstRun::selectLanguage(const QString &code)
{
    m_selectedLanguage = code;
    Q_EMIT changed();
    m_translations.setLocale(Translations::chooseStartLocale(code));
}

void FirstRun::setTermsAccepted(bool accepted)
{
    m_termsAccepted = accepted;
    Q_EMIT changed();
}

void FirstRun::continueFromLanguageScreen()
{
    if (m_selectedLanguage.isEmpty())
        return;
    if (m_termsAccepted)
        m_flows.restart(storeAndGoToLogin({"app_language_selected", "terms_accepted"}));
    else
        m_notices.showSnackBar(m_translations.text("terms.agree_required"), "#F59E0B");
}

void FirstRun::acceptTerms()
{
    m_flows.restart(storeAndGoToLogin({"terms_accepted"}));
}

Task<> FirstRun::storeAndGoToLogin(QStringList flags)
{
    const QString page = m_navigator.route();
    Preferences *preferences = co_await readPreference(m_clock, m_preferences);
    if (!preferences) {
        m_notices.showSnackBar(m_translations.text("common.error"));
        co_return;
    }
    for (const QString &flag : flags)
        preferences->write(flag, true);
    preferences->write("locale", m_translations.locale()); // he may have chosen the one that was already in use
    if (m_navigator.route() == page)
        m_navigator.restart("/login");
}
