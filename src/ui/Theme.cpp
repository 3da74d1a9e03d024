/*
 * Works out the colours and the font that depend on the user's settings or on another colour.
 * Nothing is cached: each getter asks the settings again, and their one signal is passed on as the
 * theme's own, so that bindings read anew. The settings are held by reference and have to outlive
 * the theme.
 */
#include "Theme.h"

#include "base/Colors.h"
#include "base/Roles.h"
#include "services/UserSettings.h"

Theme::Theme(const UserSettings &settings, QObject *parent) : QObject(parent), m_settings(settings)
{
    connect(&settings, &UserSettings::changed, this, &Theme::changed);
}

bool Theme::isDarkTheme() const
{
    return m_settings.darkMode();
}

QString Theme::fontFamily() const
{
    return m_settings.useAppFont() ? "Tajawal" : "Segoe UI";
}

QColor Theme::roleColor(int role)
{
    if (role <= roles::visitor)
        return QColor::fromRgb(0x9E9E9E);
    if (role >= roles::master)
        return QColor::fromRgb(0xFFA000);
    // A role between the two limits that isn't listed gets the same blue as the default below.
    static const QHash<int, QRgb> staff = {{roles::admin, 0xF44336},
                                           {roles::femaleAdmin, 0xFF00FB},
                                           {roles::blueSupervisor, 0x2196F3},
                                           {roles::greenSupervisor, 0x4CAF50},
                                           {roles::root, 0xFF9800}};
    return QColor::fromRgb(staff.value(role, 0x2196F3));
}

QColor Theme::textOn(const QColor &ground)
{
    // Green weighs most, as the eye is most sensitive to it. 0xF44336 comes to about 0.41 and gets
    // white, 0xFFA000 to about 0.66 and gets the dark blue.
    const double brightness = 0.21 * ground.redF() + 0.72 * ground.greenF() + 0.07 * ground.blueF();
    return QColor::fromRgb(brightness > 0.5 ? 0x0B2138 : 0xFFFFFF);
}

QColor Theme::distinct(const QColor &color) const
{
    const double leastContrast = isDarkTheme() ? 4.5 : 3;
    return distinctOn(themeSchemeColor(), color, leastContrast);
}

QColor Theme::tint(const QColor &color, double opacity)
{
    return QColor::fromRgbF(color.redF(), color.greenF(), color.blueF(), float(opacity));
}

QColor Theme::blend(const QColor &color, const QColor &other, double share)
{
    // The colons matter: without them the method would call itself.
    return ::blend(color, other, share);
}
