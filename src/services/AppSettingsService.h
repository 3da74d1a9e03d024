// How the service wants the home screen to look, and what it announces. The last answer is kept for the next start.
#pragma once

#include "base/AppWide.h"
#include "platform/Preferences.h"
#include "services/ServiceApi.h"

#include <QColor>

class BackgroundSetting
{
    Q_GADGET
    QML_VALUE_TYPE(backgroundSetting)
    Q_PROPERTY(QString type MEMBER type)
    Q_PROPERTY(QColor color1 MEMBER color1)
    Q_PROPERTY(QColor color2 MEMBER color2)

public:
    QString type = "gradient"; // from color1 at the top to color2; any other: color1 alone
    QColor color1 = {};
    QColor color2 = {};

    bool operator==(const BackgroundSetting &) const = default;
};

class AppSettingsService : public QObject, public AppWide<AppSettingsService>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(BackgroundSetting lightBackground READ lightBackground NOTIFY changed)
    Q_PROPERTY(BackgroundSetting darkBackground READ darkBackground NOTIFY changed)
    Q_PROPERTY(QString logoUrl READ logoUrl NOTIFY changed)
    Q_PROPERTY(QString announcement READ announcement NOTIFY changed)
    Q_PROPERTY(bool announcementEnabled READ announcementEnabled NOTIFY changed)
    Q_PROPERTY(QString announcementUrl READ announcementUrl NOTIFY changed)

public:
    AppSettingsService(Clock &clock, Preferences &preferences, ServiceApi &api, QObject *parent = nullptr);

    const BackgroundSetting &lightBackground() const { return m_light; }
    const BackgroundSetting &darkBackground() const { return m_dark; }
    QString logoUrl() const { return text("logo_url"); }
    QString announcement() const { return text("announcement"); }
    bool announcementEnabled() const { return isOn("announcement_enabled"); }
    QString announcementUrl() const { return text("announcement_url").trimmed(); }

    // None of these fails: what can't be had leaves everything as it is.
    Task<> loadCachedAppSettings();
    Task<> fetchAppSettings();
    Task<> refreshAppSettings(); // first the stored settings, then those that the service has now

Q_SIGNALS:
    void changed();

private:
    void apply(const QJsonObject &settings, const QJsonObject &backgrounds);
    QString text(const char *key) const { return m_settings.value(QLatin1String(key)).toString(); }
    bool isOn(const char *key) const { return m_settings.value(QLatin1String(key)).toBool(); }

    Clock &m_clock;
    Preferences &m_preferences;
    ServiceApi &m_api;
    BackgroundSetting m_light{"gradient", 0xE8EAF6, 0xFFFFFF};
    BackgroundSetting m_dark{"gradient", 0x1E1E1E, 0x121212};
    QJsonObject m_settings; // the service's whole answer; the backgrounds in it are read into the two above
};
