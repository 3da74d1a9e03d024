// Every colour, text style and measure that the screens share.
#pragma once

#include "base/AppWide.h"

#include <QColor>
#include <QFont>

class UserSettings;

class TextStyle
{
    Q_GADGET
    QML_VALUE_TYPE(textStyle)
    Q_PROPERTY(int size MEMBER size)
    Q_PROPERTY(int weight MEMBER weight)
    Q_PROPERTY(double lineHeight MEMBER lineHeight)
    Q_PROPERTY(QColor color MEMBER color)

public:
    int size = 14;
    int weight = QFont::Normal;
    double lineHeight = 1.3;
    QColor color;

    bool operator==(const TextStyle &) const = default;
};

class Theme : public QObject, public AppWide<Theme>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

    Q_PROPERTY(bool isDarkTheme READ isDarkTheme NOTIFY changed)
    Q_PROPERTY(QString fontFamily READ fontFamily NOTIFY changed)
    Q_PROPERTY(int radius READ radius CONSTANT) // of buttons, cards and input fields

    // Accents
    Q_PROPERTY(QColor primaryColor READ primaryColor NOTIFY changed)
    Q_PROPERTY(QColor themeAccentColor READ themeAccentColor NOTIFY changed) // stands on the one above
    Q_PROPERTY(QColor successColor READ successColor CONSTANT)
    Q_PROPERTY(QColor warningColor READ warningColor CONSTANT)
    Q_PROPERTY(QColor dangerColor READ dangerColor CONSTANT)
    Q_PROPERTY(QColor dangerTextColor READ dangerTextColor NOTIFY changed) // red that can be read on every ground

    // Texts, from the loudest to the quietest
    Q_PROPERTY(QColor themeTextColor READ themeTextColor NOTIFY changed)
    Q_PROPERTY(QColor secondaryTextColor READ secondaryTextColor NOTIFY changed)
    Q_PROPERTY(QColor adaptiveGreyTextColor READ adaptiveGreyTextColor NOTIFY changed)
    Q_PROPERTY(QColor secondaryGrey READ secondaryGrey NOTIFY changed)
    Q_PROPERTY(QColor disabledTextColor READ disabledTextColor NOTIFY changed) // of buttons that can't be pressed

    // Grounds, from the back to the front
    Q_PROPERTY(QColor themePageBackgroundColor READ themePageBackgroundColor NOTIFY changed)
    Q_PROPERTY(QColor themeSchemeColor READ themeSchemeColor NOTIFY changed)         // app bars, sheets, dialogs
    Q_PROPERTY(QColor themedSurfaceColor READ themedSurfaceColor NOTIFY changed)     // boxes in them
    Q_PROPERTY(QColor themeForegroundColor READ themeForegroundColor NOTIFY changed) // cards
    Q_PROPERTY(QColor mutedSurfaceColor READ mutedSurfaceColor NOTIFY changed)       // input fields, behind tab bars
    Q_PROPERTY(QColor themedBorderColor READ themedBorderColor NOTIFY changed)
    Q_PROPERTY(QColor overlayShadeColor READ overlayShadeColor NOTIFY changed)
    Q_PROPERTY(QColor barrierColor READ barrierColor CONSTANT) // over all that a dialog covers

    Q_PROPERTY(TextStyle headlineSmall READ headlineSmall NOTIFY changed)
    Q_PROPERTY(TextStyle titleLarge READ titleLarge NOTIFY changed)
    Q_PROPERTY(TextStyle titleMedium READ titleMedium NOTIFY changed)
    Q_PROPERTY(TextStyle titleSmall READ titleSmall NOTIFY changed)
    Q_PROPERTY(TextStyle bodyLarge READ bodyLarge NOTIFY changed)
    Q_PROPERTY(TextStyle bodyMedium READ bodyMedium NOTIFY changed)
    Q_PROPERTY(TextStyle bodySmall READ bodySmall NOTIFY changed)
    Q_PROPERTY(TextStyle labelLarge READ labelLarge NOTIFY changed)
    Q_PROPERTY(TextStyle labelMedium READ labelMedium NOTIFY changed)
    Q_PROPERTY(TextStyle labelSmall READ labelSmall NOTIFY changed)

public:
    explicit Theme(const UserSettings &settings, QObject *parent = nullptr);

    bool isDarkTheme() const;
    QString fontFamily() const;
    int radius() const { return 12; }

    QColor primaryColor() const { return pick(0xFF1976D2, 0xFF64B5F6); }
    QColor themeAccentColor() const { return pick(0xFFFFFFFF, 0xFF0B2138); }
    static QColor successColor() { return QColor::fromRgb(0x4CAF50); }
    static QColor warningColor() { return QColor::fromRgb(0xFF9800); }
    static QColor dangerColor() { return QColor::fromRgb(0xF44336); }
    QColor dangerTextColor() const { return pick(0xFFD32F2F, 0xFFFF8A80); }

    QColor themeTextColor() const { return pick(0xDE000000, 0xFFFFFFFF); }
    QColor secondaryTextColor() const { return pick(0xFF616161, 0xFFB0B0B0); }
    QColor adaptiveGreyTextColor() const { return pick(0xFF757575, 0xFFBDBDBD); }
    QColor secondaryGrey() const { return pick(0xFFBDBDBD, 0xFF9E9E9E); }
    QColor disabledTextColor() const { return pick(0xFFBDBDBD, 0xFF757575); }

    QColor themePageBackgroundColor() const { return pick(0xFFFAFAFA, 0xFF121212); }
    QColor themeSchemeColor() const { return pick(0xFFFFFFFF, 0xFF1E1E1E); }
    QColor themedSurfaceColor() const { return pick(0xFFFAFAFA, 0xFF252525); }
    QColor themeForegroundColor() const { return pick(0xFFFFFFFF, 0xFF2D2D2D); }
    QColor mutedSurfaceColor() const { return pick(0xFFF5F5F5, 0xFF2D2D2D); }
    QColor themedBorderColor() const { return pick(0xFFEEEEEE, 0xFF616161); }
    QColor overlayShadeColor() const { return pick(0x0F000000, 0x59000000); }
    QColor barrierColor() const { return QColor::fromRgba(0x8A000000); }

    TextStyle headlineSmall() const { return {20, QFont::Normal, 1.28, themeTextColor()}; }
    TextStyle titleLarge() const { return {18, QFont::Bold, 1.28, themeTextColor()}; }
    TextStyle titleMedium() const { return {16, QFont::Bold, 1.3, themeTextColor()}; }
    TextStyle titleSmall() const { return {14, QFont::Bold, 1.3, themeTextColor()}; }
    TextStyle bodyLarge() const { return {16, QFont::Normal, 1.35, themeTextColor()}; }
    TextStyle bodyMedium() const { return {14, QFont::Normal, 1.35, themeTextColor()}; }
    TextStyle bodySmall() const { return {12, QFont::Normal, 1.35, secondaryTextColor()}; }
    TextStyle labelLarge() const { return {14, QFont::DemiBold, 1.3, themeTextColor()}; }
    TextStyle labelMedium() const { return {12, QFont::Medium, 1.3, themeTextColor()}; }
    TextStyle labelSmall() const { return {11, QFont::Medium, 1.3, secondaryTextColor()}; }

    // Of a member, by his role in the room: 0 visitor to 10 master.
    Q_INVOKABLE static QColor roleColor(int role);

    // A dark blue or white, whichever can be read better on a button of that colour.
    Q_INVOKABLE static QColor textOn(const QColor &ground);
    // Makes a colour that somebody else has chosen light or dark enough to be read on a dialog.
    Q_INVOKABLE QColor distinct(const QColor &color) const;
    // The colour with another opacity.
    Q_INVOKABLE static QColor tint(const QColor &color, double opacity);
    // The colour moved towards another: 0 is itself, 1 the other.
    Q_INVOKABLE static QColor blend(const QColor &color, const QColor &other, double share);

Q_SIGNALS:
    void changed();

private:
    QColor pick(QRgb light, QRgb dark) const { return QColor::fromRgba(isDarkTheme() ? dark : light); }

    const UserSettings &m_settings;
};
