/*
 * Picks the four colours of a notice by its type: in the dark theme from a fixed table, otherwise
 * from the room's own look, with a text colour that has to stand out from the background.
 */
#include "NoticeColors.h"

#include "base/Colors.h"
#include "ui/Theme.h"

static NoticeColors darkColors(const QString &type)
{
    static const QColor fill(0x2D2D2D);
    static const QHash<QString, NoticeColors> colors{
        {"join", {0x4CAF50, 0x81C784, 0x81C784, fill}},           {"leave", {0xFF7043, 0xFFAB91, 0xFFAB91, fill}},
        {"admin_alert", {0xE53935, 0xEF9A9A, 0xEF9A9A, fill}},    {"welcome", {0x42A5F5, 0x90CAF9, 0x90CAF9, fill}},
        {"public_message", {0x42A5F5, 0xBBDEFB, 0x90CAF9, fill}}, {"unsigned", {0x9E9E9E, 0xBDBDBD, 0xBDBDBD, fill}},
    };
    return colors.value(type, {0xFFA726, 0xFFCC80, 0xFFCC80, fill});
}

NoticeColors NoticeLook::colors(const QString &type, const RoomTheme &look, bool isDarkTheme)
{
    if (isDarkTheme)
        return darkColors(type);
    // Types without a branch below, such as "leave" and "admin_alert", keep the alert colour.
    QColor accent = look.alertMessageColor;
    if (type == "join")
        accent = look.joinMessageColor;
    else if (type == "welcome" || type == "public_message")
        accent = look.welcomeMessageColor;
    else if (type == "unsigned") // grey, as nobody stands behind it
        accent = look.isDark ? 0xBDBDBD : 0x616161;
    // 0xB3 is 179 of 255, so the fill is about 70% opaque; the contrast is measured against plain
    // black or white.
    const QColor fill = QColor::fromRgba(look.isDark ? 0xB3000000 : 0xB3FFFFFF);
    constexpr double leastContrast = 3;
    const QColor text = distinctOn(look.isDark ? Qt::black : Qt::white, accent, leastContrast);
    return {accent, text, Theme::tint(text, 0.9), fill};
}
