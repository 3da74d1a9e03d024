// The service's conditions: the terms of use and two policies, as web pages in each language.
#pragma once

#include "base/AppWide.h"

#include <QUrl>

class ExternalLinks;
class Navigator;
class ServiceAddresses;
class Translations;

class Conditions : public QObject, public AppWide<Conditions>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool hasWebView READ hasWebView CONSTANT) // without one the pages open in the browser

public:
    Conditions(const ServiceAddresses &addresses, const Translations &translations, ExternalLinks &links,
               Navigator &navigator, QObject *parent = nullptr);

    static bool hasWebView();

    // The address of the terms in this language; without a language, in the interface's.
    Q_INVOKABLE QUrl address(const QString &language = {}) const;

    // Opens the terms as a page above the present one.
    Q_INVOKABLE void openTermsPage(const QString &language);

    // Opens a page, such as "privacy.html", in the browser and in the interface's language; without a name the terms.
    Q_INVOKABLE void open(const QString &page = {}) const;

private:
    const ServiceAddresses &m_addresses;
    const Translations &m_translations;
    ExternalLinks &m_links;
    Navigator &m_navigator;
};
