/*
 * Holds the choices of the first screens until they can be stored. Both ways out end in
 * storeAndGoHome(), which writes the flags that LaunchGate reads at the next start; unless both
 * are set, the language screen comes again.
 */
#include "FirstRun.h"

#include "base/Translations.h"
#include "platform/Preferences.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"

FirstRun::FirstRun(const Ui &ui, Preferences &preferences, QObject *parent)
    : QObject(parent), m_ui(ui), m_preferences(preferences)
{}

void FirstRun::selectLanguage(const QString &code)
{
    m_selectedLanguage = code;
    Q_EMIT changed();
    m_ui.texts.setLocale(Translations::chooseStartLocale(code));
}

void FirstRun::setTermsAccepted(bool accepted)
{
    m_termsAccepted = accepted;
    Q_EMIT changed();
}

void FirstRun::continueFromLanguageScreen()
{
    // A missing language is passed over in silence, while missing consent gets a notice.
    if (m_selectedLanguage.isEmpty())
        return;
    if (m_termsAccepted)
        m_flows.restart(storeAndGoHome({"app_language_selected", "terms_accepted"}));
    else
        m_ui.notices.showSnackBar(m_ui.text("terms.agree_required"), Notices::Warning);
}

void FirstRun::acceptTerms()
{
    m_flows.restart(storeAndGoHome({"terms_accepted"}));
}

Task<> FirstRun::storeAndGoHome(QStringList flags)
{
    // Remembered before the wait, so that a user who has meanwhile gone to another page isn't
    // pulled away from it. His choice is stored all the same.
    const QString page = m_ui.navigator.route();
    Preferences *preferences = co_await awaitPreferences(m_ui.clock, m_preferences);
    // Without the settings nothing is stored and the page stays.
    if (!preferences) {
        m_ui.notices.showSnackBar(m_ui.text("common.error"));
        co_return;
    }
    for (const QString &flag : flags)
        preferences->write(flag, true);
    // A change of language is stored elsewhere, but the user may have chosen the present one.
    preferences->write("locale", m_ui.texts.locale());
    if (m_ui.navigator.route() == page)
        m_ui.navigator.restart(Navigator::home);
}
