/*
 * Reduces a name or a query to its bare letters and digits, so that "Room 7!" and "room7" compare
 * as equal. Each code point is first replaced by its plain form and then kept only if it is a
 * letter or a number; lower case comes last.
 */
#include "SearchText.h"

#include <QList>

// Returns one letter for all variants of it, such as the forms of alef, and 0 for a sign that doesn't count.
static char32_t plainLetter(char32_t letter)
{
    switch (letter) {
    case U'أ':
    case U'إ':
    case U'آ':
    case U'ٱ':
        return U'ا';
    case U'ى':
    case U'ی':
    case U'ئ':
        return U'ي';
    case U'ک':
    case U'ڪ':
        return U'ك';
    case U'ة':
        return U'ه';
    case U'ؤ':
        return U'و';
    // The 0 belongs to no category that isCompared() accepts, so the sign drops out of the result.
    case U'ء':
        return 0;
    default:
        return letter;
    }
}

// Spaces, punctuation, emoji and combining marks such as vowel signs end in the default case. A
// text of nothing else becomes empty, and as a query it then matches no room.
static bool isCompared(char32_t letter)
{
    switch (QChar::category(letter)) {
    case QChar::Letter_Uppercase:
    case QChar::Letter_Lowercase:
    case QChar::Letter_Titlecase:
    case QChar::Letter_Other:
    case QChar::Number_DecimalDigit:
    case QChar::Number_Letter:
    case QChar::Number_Other:
        return true;
    default:
        return false;
    }
}

QString normalizeSearchText(const QString &text)
{
    QList<char32_t> letters;
    letters.reserve(text.size());
    // Works on whole code points: a letter outside the basic plane takes two QChars, and neither
    // half has a letter's category.
    const QList<uint> codes = text.toUcs4();
    for (const uint code : codes) {
        if (const char32_t letter = plainLetter(code); isCompared(letter))
            letters.append(letter);
    }
    return QString::fromUcs4(letters.constData(), letters.size()).toLower();
}
