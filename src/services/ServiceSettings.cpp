#include "ServiceSettings.h"

#include "base/Addresses.h"

static QString setting(const char *name, const char *built)
{
    return qEnvironmentVariable(name, QString::fromUtf8(built)).trimmed();
}

ServiceSettings ServiceSettings::read()
{
    ServiceSettings settings{
        .serviceOrigin = setting("TAVU_SERVICE_ORIGIN", TAVU_SERVICE_ORIGIN),
        .appKey = setting("TAVU_APP_KEY", TAVU_APP_KEY),
        .googleOrigin = setting("TAVU_GOOGLE_ORIGIN", "https://accounts.google.com"),
        .googleClientId = setting("TAVU_GOOGLE_CLIENT_ID", TAVU_GOOGLE_CLIENT_ID),
        .appleOrigin = setting("TAVU_APPLE_ORIGIN", "https://appleid.apple.com"),
        .appleClientId = setting("TAVU_APPLE_CLIENT_ID", TAVU_APPLE_CLIENT_ID),
    };
    if (!isSecureAddress(QUrl(settings.serviceOrigin))) {
        qWarning("TAVU_SERVICE_ORIGIN is no https address; the built-in one is used");
        settings.serviceOrigin = TAVU_SERVICE_ORIGIN;
    }
    return settings;
}
