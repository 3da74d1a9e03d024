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
    // What a font lacks comes from these; else other fonts' emoji without colours would do.
    for (const char *family : {"Tajawal", "Segoe UI"})
        QFont::insertSubstitutions(family, {"Segoe UI", "Noto Sans", "Noto Sans Arabic", "Segoe UI Emoji",
                                            "Noto Color Emoji"});
}

void fonts::reload()
{
    // The toolkit looks at all fonts anew when one that was added goes.
    QFontDatabase::removeApplicationFont(QFontDatabase::addApplicationFont(assets::path("fonts/MaterialIcons.ttf")));
}
