/*
 * Supplies the update screen with its texts, versions and link. Nothing is kept here: each value
 * is read from the gate or the translations when asked for, and a change in either is passed on as
 * the one signal, changed().
 */
#include "ForcedUpdate.h"

#include "LaunchGate.h"
#include "base/Languages.h"
#include "base/Translations.h"
#include "services/ExternalLinks.h"
#include "services/ServiceAddresses.h"
#include "ui/Notices.h"

ForcedUpdate::ForcedUpdate(const LaunchGate &gate, const Translations &translations, const ServiceAddresses &addresses,
                           ExternalLinks &links, Notices &notices, QObject *parent)
    : QObject(parent), m_gate(gate), m_translations(translations), m_addresses(addresses), m_links(links),
      m_notices(notices)
{
    connect(&gate, &LaunchGate::changed, this, &ForcedUpdate::changed);
    // The description and labels depend on the language, so the screen must read them again.
    connect(&translations, &Translations::localeChanged, this, &ForcedUpdate::changed);
}

QString ForcedUpdate::description() const
{
    // A message of nothing but spaces counts as none, and the default is shown.
    const QString message = m_gate.updateRequirement().updateMessage.trimmed();
    return message.isEmpty() ? ownText("update.default_description") : message;
}

QString ForcedUpdate::currentVersion() const
{
    return m_gate.updateRequirement().currentVersion;
}

QString ForcedUpdate::minVersion() const
{
    return m_gate.updateRequirement().minVersion;
}

// The loaded translation goes first. If it is empty or merely repeats the key, the built-in text
// for the current language is used: for "update.button" in French, "Mettre à jour".
QString ForcedUpdate::ownText(const QString &key) const
{
    struct Texts {
        QString ar, en, fr;
    };
    static const QHash<QString, Texts> builtIn = {
        {"update.title", {"تحديث مطلوب", "Update Required", "Mise à jour requise"}},
        {"update.default_description",
         {"يتوفر إصدار جديد من التطبيق.\nيجب التحديث للمتابعة.",
          "A new version of the app is available.\nYou must update to continue.",
          "Une nouvelle version de l'application est disponible.\nVous devez mettre à jour pour continuer."}},
        {"update.current_version_label", {"إصدارك", "Your version", "Votre version"}},
        {"update.required_version_label", {"المطلوب", "Required", "Requise"}},
        {"update.button", {"تحديث الآن", "Update Now", "Mettre à jour"}},
        {"update.open_failed",
         {"تعذر فتح رابط التحديث", "Could not open the update link", "Impossible d'ouvrir le lien de mise à jour"}},
    };
    const QString text = m_translations.text(key);
    if (!text.isEmpty() && text != key)
        return text;
    // A key that isn't in the table gives three empty texts, so the result is empty, not the key.
    const Texts texts = builtIn.value(key);
    switch (languageOf(m_translations.locale().toStdString())) {
    case Language::Arabic:
        return texts.ar;
    case Language::English:
        return texts.en;
    case Language::French:
        return texts.fr;
    }
    return {};
}

// The second address is tried only when the first fails, and the notice appears only when both
// have failed.
void ForcedUpdate::openUpdateLink()
{
    // If the address that the service names can't be opened, the download page is tried, as the user can do nothing
    // else here.
    if (!m_links.openIfLaunchable(m_gate.updateRequirement().updateUrl) &&
        !m_links.openIfLaunchable(m_addresses.downloadPage()))
        m_notices.showSnackBar(ownText("update.open_failed"));
}
