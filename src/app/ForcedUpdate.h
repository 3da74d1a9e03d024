// The texts of the screen that tells that this version is too old to be used.
#pragma once

#include "base/AppWide.h"

class ExternalLinks;
class LaunchGate;
class Notices;
class ServiceAddresses;
class Translations;

class ForcedUpdate : public QObject, public AppWide<ForcedUpdate>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString description READ description NOTIFY changed)
    // Both are empty when the service doesn't tell them.
    Q_PROPERTY(QString currentVersion READ currentVersion NOTIFY changed)
    Q_PROPERTY(QString minVersion READ minVersion NOTIFY changed)

public:
    ForcedUpdate(const LaunchGate &gate, const Translations &translations, const ServiceAddresses &addresses,
                 ExternalLinks &links, Notices &notices, QObject *parent = nullptr);

    QString description() const;
    QString currentVersion() const;
    QString minVersion() const;

    // One of this screen's texts. It is built in for an installation that has lost its text files, as only the update
    // can bring them back.
    Q_INVOKABLE QString ownText(const QString &key) const;

    Q_INVOKABLE void openUpdateLink();

Q_SIGNALS:
    void changed();

private:
    const LaunchGate &m_gate;
    const Translations &m_translations;
    const ServiceAddresses &m_addresses;
    ExternalLinks &m_links;
    Notices &m_notices;
};
