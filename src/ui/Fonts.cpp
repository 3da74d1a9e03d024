#include "Fonts.h"

#include "base/Assets.h"

#include <QDir>
#include <QFontDatabase>
#include <QGuiApplication>

QString fonts::load(const QString &file)
{
    const int font = QFontDatabase::addApplicationFont(assets::path("fonts/" + file));
    if (font < 0) {
        qWarning("TAVU: the font %s can't be loaded", qUtf8Printable(file));
        return {};
    }
    return QFontDatabase::applicationFontFamilies(font).value(0);
}

void fonts::loadAppFont()
{
    for (const QString &file : QDir(assets::path("fonts")).entryList({"Tajawal-*.ttf"}))
        load(file);
    // Fonts for signs that ours lack. Without this list the system may choose a font whose emoji have no colours.
    for (const char *family : {"Tajawal", "Segoe UI"})
        QFont::insertSubstitutions(family,
                                   {"Segoe UI", "Noto Sans", "Noto Sans Arabic", "Segoe UI Emoji", "Noto Color Emoji"});
    // Small bold letters lose their shape when they are moved onto whole pixels: an "i" becomes an "l".
    QFont font = QGuiApplication::font();
    font.setHintingPreference(QFont::PreferNoHinting);
    QGuiApplication::setFont(font);
}

void fonts::reload()
{
    // Qt looks for new fonts of the system only when a font of the program's own is removed.
    QFontDatabase::removeApplicationFont(QFontDatabase::addApplicationFont(assets::path("fonts/MaterialIcons.ttf")));
}
