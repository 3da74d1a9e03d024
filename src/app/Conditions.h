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
    Q_PROPERTY(bool hasWebView READ hasWebView CONSTANT) // else they open in the browser

public:
    Conditions(const ServiceAddresses &addresses, const Translations &translations, ExternalLinks &links,
               Navigator &navigator, QObject *parent = nullptr);

    static bool hasWebView();

    // Of the terms, in a language or in the one in use.
    Q_INVOKABLE QUrl address(const QString &language = {}) const;

    // Over the page that is open.
    Q_INVOKABLE void openTermsPage(const QString &language);

    // In the browser: one of the pages of the language in use, such as "privacy.html"; the terms without a name.
    Q_INVOKABLE void open(const QString &page = {}) const;

private:
    const ServiceAddresses &m_addresses;
    const Translations &m_translations;
    ExternalLinks &m_links;
    Navigator &m_navigator;
};
