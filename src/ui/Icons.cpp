/*
 * Reads a table of code points by icon name once, in the constructor; look-ups then only read it,
 * while the names that turn are a fixed list apart from it.
 */
#include "Icons.h"

#include "Fonts.h"
#include "base/Assets.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>

Icons::Icons(QObject *parent) : QObject(parent), m_family(fonts::load("MaterialIcons.ttf"))
{
    QFile file(assets::path("fonts/MaterialIcons.json"));
    // The table then stays empty, so each look-up of a name warns and returns nothing.
    if (!file.open(QFile::ReadOnly)) {
        qWarning("TAVU: the icons' names are missing");
        return;
    }
    // Malformed JSON gives an empty object, without a warning.
    const QJsonObject glyphs = QJsonDocument::fromJson(file.readAll()).object();
    m_glyphs.reserve(glyphs.size());
    // The values must be JSON numbers: toInt() makes 0 of a string.
    for (auto glyph = glyphs.begin(); glyph != glyphs.end(); ++glyph)
        m_glyphs.insert(glyph.key(), char32_t(glyph.value().toInt()));
}

QString Icons::glyph(const QString &name) const
{
    if (name.isEmpty())
        return {};
    const auto found = m_glyphs.constFind(name);
    if (found == m_glyphs.constEnd()) {
        qWarning("TAVU: there is no icon \"%s\"", qUtf8Printable(name));
        return {};
    }
    // The length is needed, as no zero follows the single code point. One above U+FFFF becomes two
    // QChars.
    return QString::fromUcs4(&*found, 1);
}

bool Icons::isDirectional(const QString &name) const
{
    static const QSet<QString> turning = {
        "arrow-back",
        "arrow-back-ios",
        "arrow-back-ios-new",
        "arrow-forward",
        "arrow-forward-ios",
        "arrow-left",
        "arrow-right",
        "arrow-right-alt",
        "backspace",
        "chevron-left",
        "chevron-right",
        "exit-to-app",
        "first-page",
        "format-list-bulleted",
        "keyboard-arrow-left",
        "keyboard-arrow-right",
        "last-page",
        "list",
        "login",
        "logout",
        "navigate-before",
        "navigate-next",
        "queue-music",
        "redo",
        "reply",
        "send",
        "undo",
        "volume-down",
        "volume-mute",
        "volume-off",
        "volume-up",
    };
    // Unknown names give false, without a warning.
    return turning.contains(name);
}
