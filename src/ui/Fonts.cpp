#include "Fonts.h"

#include "base/Assets.h"

#include <QDir>
#include <QFontDatabase>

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
}
