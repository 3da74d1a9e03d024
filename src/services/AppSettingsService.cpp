/*
 * Brings the home screen's look and announcement from the stored copy or from the service into one
 * state. Both ways end in apply(), and after a successful fetch a reduced copy is stored in the
 * shape that the next load reads.
 */
#include "AppSettingsService.h"

#include "base/Colors.h"
#include "base/Json.h"

static const QString cacheKey = "app_background_settings";

static void readBackground(BackgroundSetting &background, const QJsonValue &value, const QString &color1,
                           const QString &color2)
{
    // Without a background object the present colours stay. Inside an object, a missing member
    // takes its default, not the former value.
    if (!value.isObject())
        return;
    const QColor unreadable(color1); // a slip of the pen must not make the dark theme light
    background = {
        .type = jsonText(value["type"], "gradient"),
        .color1 = parseColor(jsonText(value["color1"], color1), unreadable),
        .color2 = parseColor(jsonText(value["color2"], color2), unreadable),
    };
}

AppSettingsService::AppSettingsService(Clock &clock, Preferences &preferences, ServiceApi &api, QObject *parent)
    : QObject(parent), m_clock(clock), m_preferences(preferences), m_api(api)
{}

void AppSettingsService::apply(const QJsonObject &settings, const QJsonObject &backgrounds)
{
    readBackground(m_light, backgrounds["light"], "#E8EAF6", "#FFFFFF");
    readBackground(m_dark, backgrounds["dark"], "#1E1E1E", "#121212");
    m_settings = settings;
    // Emitted once, after all fields are set, so that no receiver sees new colours with the old
    // announcement.
    Q_EMIT changed();
}

Task<> AppSettingsService::loadCachedAppSettings()
{
    // A null pointer is treated like a key that was never written: the text is empty.
    Preferences *preferences = co_await awaitPreferences(m_clock, m_preferences);
    const QString cached = preferences ? preferences->text(cacheKey).value_or(QString()) : QString();
    const QJsonValue settings = decodeJson(cached.toUtf8());
    if (!settings.isObject())
        co_return;
    apply(settings.toObject(), settings["background"].toObject());
}

Task<> AppSettingsService::fetchAppSettings()
{
    const AddressPairs parameters{{"platform", ServiceApi::platform}};
    const QString address = withQuery(m_api.addresses().fixedApiUrl("get_app_settings"), parameters);
    const ApiReply reply = co_await m_api.getJson(address);
    if (!reply.isSuccess())
        co_return;
    apply(reply.json, reply.json["background"].toObject());

    QJsonObject cached;
    if (reply.json["background"].isObject())
        cached["background"] = reply.json["background"];
    // text() and announcementEnabled() read m_settings, so apply() must have run before. A member
    // that the service left out is stored as an empty text or false.
    for (const char *key : {"logo_url", "announcement", "announcement_url"})
        cached[QLatin1String(key)] = text(key);
    cached["announcement_enabled"] = announcementEnabled();
    m_preferences.write(cacheKey, QString::fromUtf8(encodeJson(cached)));
}

Task<> AppSettingsService::refreshAppSettings()
{
    // The stored copy must be finished first, or it could overwrite the fresh answer.
    co_await loadCachedAppSettings();
    co_await fetchAppSettings();
}
