/*
 * Builds the addresses of the conditions' pages and decides where they open. The terms get a page
 * inside the program if it was built with a web view, and otherwise go to the external links, as
 * the pages named in open() do in either case.
 */
#include "Conditions.h"

#include "base/Translations.h"
#include "services/ExternalLinks.h"
#include "services/ServiceAddresses.h"
#include "ui/Navigator.h"

Conditions::Conditions(const ServiceAddresses &addresses, const Translations &translations, ExternalLinks &links,
                       Navigator &navigator, QObject *parent)
    : QObject(parent), m_addresses(addresses), m_translations(translations), m_links(links), m_navigator(navigator)
{}

bool Conditions::hasWebView()
{
    return TAVU_WEBVIEW;
}

QUrl Conditions::address(const QString &language) const
{
    return QUrl(m_addresses.conditionsPage(language.isEmpty() ? m_translations.locale() : language));
}

void Conditions::openTermsPage(const QString &language)
{
    if (hasWebView())
        m_navigator.push("/terms-page", {{"language", language}});
    else
        m_links.launchExternalUrl(address(language));
}

void Conditions::open(const QString &page) const
{
    // "privacy.html" is appended after a slash; an empty name leaves the address ending in that
    // slash.
    m_links.launchExternalUrl(QUrl(m_addresses.conditionsPage(m_translations.locale()) + u'/' + page));
}
