// Web addresses, opened in the system's browser. Nothing else is: an address from outside can't start a program.
#pragma once

#include "base/AppWide.h"

#include <QUrl>

class UrlLauncher;

class ExternalLinks : public QObject, public AppWide<ExternalLinks>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    explicit ExternalLinks(UrlLauncher &launcher, QObject *parent = nullptr) : QObject(parent), m_launcher(launcher) {}

    // For what a person typed or the service's settings hold: "https://" may be missing.
    Q_INVOKABLE void openExternalUrl(const QString &text);

    // Both return whether the address was opened.
    Q_INVOKABLE bool launchExternalUrl(const QUrl &address);
    bool openIfLaunchable(const QString &text);

Q_SIGNALS:
    void failed(); // the system has opened nothing

private:
    UrlLauncher &m_launcher;
};
