/*
 * Checks and cleans names with shared patterns for emoji and control characters.
 * validateDisplayName judges a name and changes nothing, while normalizeDisplayName repairs one
 * without judging it, so its result can still be empty or too short.
 */
#include "DisplayName.h"

#include "base/ChatText.h"

const QRegularExpression &nameEmojiPattern()
{
    static const QRegularExpression pattern(
        "[\\x{1F300}-\\x{1F9FF}\\x{1F000}-\\x{1F02F}\\x{1F0A0}-\\x{1F0FF}\\x{1F100}-\\x{1F1FF}\\x{1F200}-\\x{1F2FF}"
        "\\x{1FA00}-\\x{1FAFF}\\x{1FB00}-\\x{1FBFF}\\x{200D}\\x{20E3}\\x{E0020}-\\x{E007F}\\x{2600}-\\x{26FF}"
        "\\x{2700}-\\x{27BF}\\x{FE00}-\\x{FE0F}\\x{2190}-\\x{21FF}\\x{2300}-\\x{23FF}\\x{2B05}-\\x{2B07}"
        "\\x{2B1B}-\\x{2B1C}\\x{2B50}\\x{2B55}\\x{3030}\\x{303D}\\x{3297}\\x{3299}\\x{A9}\\x{AE}\\x{2122}"
        "\\x{25AA}-\\x{25AB}\\x{25B6}\\x{25C0}\\x{25FB}-\\x{25FE}]");
    return pattern;
}

static const QRegularExpression &controlCharacters()
{
    static const QRegularExpression pattern("[\\x{0}-\\x{1F}\\x{7F}]");
    return pattern;
}

QString filterDisplayNameInput(const QString &text)
{
    return QString(text).remove(nameEmojiPattern()).remove(controlCharacters());
}

QString validateDisplayName(const QString &name)
{
    const QString trimmed = name.trimmed();
    const qsizetype length = trimmed.toUcs4().size();
    // The first broken rule decides: a lone "😊" is one code point and is reported as too short,
    // not as an emoji.
    if (length == 0)
        return "login.profile.name_missing";
    if (length < 2)
        return "login.profile.name_short";
    if (length > longestDisplayName)
        return "login.profile.name_long";
    if (trimmed.contains(nameEmojiPattern()))
        return "login.profile.name_emoji";
    return {};
}

QString normalizeDisplayName(const QString &name)
{
    static const QRegularExpression spaces("\\s{2,}", QRegularExpression::UseUnicodePropertiesOption);
    // Spaces are joined last, since removing an emoji can leave two in a row: "Ann 😊 Lee" becomes
    // "Ann Lee".
    const QString cleaned = sanitizeSingleLine(filterDisplayNameInput(name)).replace(spaces, " ");
    // Cutting by code points can't split a surrogate pair. The trim afterwards drops a space left
    // at the cut.
    const QList<uint> letters = cleaned.toUcs4().mid(0, longestDisplayName);
    return QString::fromUcs4(reinterpret_cast<const char32_t *>(letters.data()), letters.size()).trimmed();
}
