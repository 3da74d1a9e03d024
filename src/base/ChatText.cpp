#include "ChatText.h"

#include <QTextBoundaryFinder>

#include <algorithm>
#include <array>

namespace {

struct Range {
    char32_t first;
    char32_t last;
};

// Pictures, symbols and flags; and the three signs that join or vary them.
constexpr std::array emojiRanges = std::to_array<Range>({
    {0x200D, 0x200D},
    {0x20E3, 0x20E3},
    {0x2600, 0x27BF},
    {0xFE0F, 0xFE0F},
    {0x1F1E0, 0x1F1FF},
    {0x1F300, 0x1F77F},
    {0x1F780, 0x1F9FF},
    {0x1FA00, 0x1FAFF},
});

// Emoji that stand alone among letters and signs of other kinds.
constexpr std::array singleEmoji = std::to_array<Range>({
    {0x24C2, 0x24C2},   {0x25AA, 0x25AB},   {0x25B6, 0x25B6},   {0x25C0, 0x25C0},   {0x25FB, 0x25FE},
    {0x2934, 0x2935},   {0x2B05, 0x2B07},   {0x2B1B, 0x2B1C},   {0x2B50, 0x2B50},   {0x2B55, 0x2B55},
    {0x3030, 0x3030},   {0x303D, 0x303D},   {0x3297, 0x3297},   {0x3299, 0x3299},   {0x1F004, 0x1F004},
    {0x1F0CF, 0x1F0CF}, {0x1F170, 0x1F171}, {0x1F17E, 0x1F17F}, {0x1F18E, 0x1F18E}, {0x1F191, 0x1F19A},
    {0x1F201, 0x1F202}, {0x1F21A, 0x1F21A}, {0x1F22F, 0x1F22F}, {0x1F232, 0x1F23A}, {0x1F250, 0x1F251},
});

template <std::size_t count>
bool within(char32_t codePoint, const std::array<Range, count> &ranges)
{
    return std::ranges::any_of(ranges,
                               [=](Range range) { return codePoint >= range.first && codePoint <= range.last; });
}

bool isInvisible(char32_t c)
{
    return c == 127 || c == 0x61C || c == 0x200B || c == 0x200C || c == 0x200E || c == 0x200F ||
           (c >= 0x202A && c <= 0x202E) || c == 0x2060 || (c >= 0x2066 && c <= 0x2069) || c == 0xFEFF || c == 0xFFFC ||
           (c >= 0xE0000 && c <= 0xE007F);
}

// Signs that can't be seen, but shape or place the letters beside them: Persian words are written with the non-joiner,
// and the marks of direction keep a full stop or "C++" at its side of an Arabic sentence.
bool isGuide(char32_t c)
{
    return c == 0x61C || c == 0x200C || c == 0x200E || c == 0x200F;
}

// The letters within a flag of a part of a country, such as Scotland's: a black flag and small signs that can't be seen.
bool isInFlag(char32_t c, char32_t before)
{
    const auto isTag = [](char32_t sign) { return sign >= 0xE0020 && sign <= 0xE007F; };
    return isTag(c) && (before == 0x1F3F4 || (isTag(before) && before != 0xE007F));
}

// Hyphens that don't show, fillers, empty letters, an empty note, and signs that only direct shorthand or music.
constexpr std::array hollow = std::to_array<Range>({
    {0xAD, 0xAD},
    {0x34F, 0x34F},
    {0x115F, 0x1160},
    {0x17B4, 0x17B5},
    {0x180B, 0x180F},
    {0x2061, 0x2064},
    {0x206A, 0x206F},
    {0x2800, 0x2800},
    {0x3164, 0x3164},
    {0xFFA0, 0xFFA0},
    {0xFFF9, 0xFFFB},
    {0x1BCA0, 0x1BCA3},
    {0x1D159, 0x1D159},
    {0x1D173, 0x1D17A},
    {0xE0100, 0xE01EF},
});

bool looksBlank(char32_t c)
{
    return c <= 0x20 || isInvisible(c) || within(c, hollow) || c == 0xA0 || (c >= 0x2000 && c <= 0x200B) ||
           c == 0x200D || c == 0x202F || c == 0x205F || c == 0x3000 || (c >= 0xFE00 && c <= 0xFE0F);
}

bool isStackedMark(char32_t c)
{
    const QChar::Category category = QChar::category(c);
    return category == QChar::Mark_NonSpacing || category == QChar::Mark_Enclosing;
}

// Signs that join or vary emoji can't be seen between letters. They are removed: a name with one would look like
// another's.
const QRegularExpression &idleJoiners()
{
    static const QString emoji = "\\x{20E3}\\x{2194}-\\x{2BFF}\\x{1F000}-\\x{1FAFF}";
    static const QRegularExpression pattern("(?<![" + emoji + "\\x{FE0F}])\\x{200D}|\\x{200D}(?![" + emoji + "])|" +
                                            "(?<![" + emoji + "])[\\x{FE00}-\\x{FE0F}](?!\\x{20E3})");
    return pattern;
}

// Calls `see` with each code point and where it lies; a lone surrogate is one as well.
template <typename See>
void forEachCodePoint(QStringView text, See see)
{
    for (qsizetype i = 0; i < text.size(); ++i) {
        const bool pair = text[i].isHighSurrogate() && i + 1 < text.size() && text[i + 1].isLowSurrogate();
        see(pair ? QChar::surrogateToUcs4(text[i], text[i + 1]) : text[i].unicode(), text.mid(i, pair ? 2 : 1));
        i += pair;
    }
}

struct Emoticon {
    QStringView text;
    QStringView emoji;
};

constexpr auto emoticons = std::to_array<Emoticon>({
    {u":)", u"😊"},
    {u":(", u"😢"},
    {u":D", u"😃"},
    {u";)", u"😉"},
    {u":P", u"😛"},
    {u":O", u"😮"},
    {u"<3", u"❤️"},
    {u":*", u"😘"},
    {u"XD", u"😆"},
    {u":/", u"😕"},
    {u":@", u"😡"},
    {u"B)", u"😎"},
    {u":s", u"😳"},
    {u"^_^", u"😄"},
    {u"-_-", u"😑"},
    {u"T_T", u"😭"},
    {u"o_O", u"😳"},
    {u":3", u"😺"},
});

bool isInWord(QChar c)
{
    return c.isLetterOrNumber() || c.isMark();
}

// Between letters or digits these signs are part of what is written: room:303, note:see, C:/Users, 10:30, tavu://room.
bool isFace(const Emoticon &emoticon, QStringView before, QStringView behind)
{
    if ((!before.isEmpty() && isInWord(before.back())) || (!behind.isEmpty() && isInWord(behind.front())))
        return false;
    // "(plan B)" and "A) tea B) coffee"
    return emoticon.text != u"B)" || (before.count(u'(') <= before.count(u')') && !before.contains(u"A)"));
}

QString withEmoji(QString text)
{
    for (const Emoticon &emoticon : emoticons) {
        for (qsizetype at = 0; (at = text.indexOf(emoticon.text, at)) >= 0;) {
            const bool is =
                isFace(emoticon, QStringView(text).left(at), QStringView(text).mid(at + emoticon.text.size()));
            if (is)
                text.replace(at, emoticon.text.size(), emoticon.emoji.toString());
            at += is ? emoticon.emoji.size() : emoticon.text.size();
        }
    }
    return text;
}

} // namespace

QString sanitizeText(const QString &text, Lines lines, int longest)
{
    constexpr int mostMarks = 4; // on one letter; a higher pile would cover the lines of other people
    QString cleaned;
    cleaned.reserve(text.size());
    int lineFeeds = 0;
    int marks = 0;
    char32_t before = 0;
    forEachCodePoint(text, [&](char32_t c, QStringView units) {
        if (lines == Lines::One && (c == '\t' || c == '\n' || c == '\r')) {
            // Several in a row become one space.
            if (!lineFeeds++)
                cleaned += u' ';
            return;
        }
        if ((lines == Lines::Many && isGuide(c)) || isInFlag(c, before)) {
            before = c;
            cleaned += units;
            return;
        }
        const bool isHidden = isInvisible(c) || (lines == Lines::One && within(c, hollow));
        if ((c < 32 && c != '\t' && c != '\n' && c != '\r') || isHidden)
            return;
        before = c;
        lineFeeds = lines == Lines::Many && c == '\n' ? lineFeeds + 1 : 0;
        marks = isStackedMark(c) ? marks + 1 : 0;
        // More line feeds in a row would push the messages of other people out of sight.
        if (lineFeeds <= 5 && marks <= mostMarks)
            cleaned += units;
    });
    if (lines == Lines::One)
        cleaned.remove(idleJoiners());
    cleaned = cleaned.replace(QChar(0xA0), u' ').trimmed();
    if (isVisuallyBlank(cleaned))
        return {};
    int length = 0;
    qsizetype end = 0;
    forEachCodePoint(cleaned, [&](char32_t, QStringView units) {
        if (length++ < longest)
            end += units.size();
    });
    return cleaned.left(end);
}

QString sanitizeChatText(const QString &text)
{
    return isClearAllMarker(text) ? text : sanitizeText(text, Lines::Many, longestChatText);
}

QString sanitizeMultilineText(const QString &text)
{
    return sanitizeText(text, Lines::Many, 200);
}

QString sanitizeSingleLine(const QString &text)
{
    return sanitizeText(text, Lines::One, 64);
}

QString sanitizeShortName(const QString &text)
{
    return sanitizeText(text, Lines::One, 16);
}

bool isVisuallyBlank(const QString &text)
{
    bool isBlank = true;
    forEachCodePoint(text, [&](char32_t c, QStringView) { isBlank = isBlank && looksBlank(c); });
    return isBlank;
}

bool isClearAllMarker(const QString &text)
{
    return text == clearAllMarker;
}

QString removeLoneSurrogates(const QString &text)
{
    if (text.isValidUtf16())
        return text;
    QString kept;
    kept.reserve(text.size());
    forEachCodePoint(text, [&](char32_t c, QStringView units) {
        if (!QChar::isSurrogate(c))
            kept += units;
    });
    return kept;
}

QString replaceEmoticonsWithEmoji(const QString &text)
{
    QString replaced;
    qsizetype done = 0;
    for (auto links = chatLinkPattern().globalMatch(text); links.hasNext();) {
        const QRegularExpressionMatch link = links.next();
        replaced += withEmoji(text.mid(done, link.capturedStart() - done)) + link.captured();
        done = link.capturedEnd();
    }
    return replaced + withEmoji(text.mid(done));
}

// While somebody types ":3", nobody knows yet whether "room :303" is going to stand there. So what may go on is replaced
// only when the next sign has been typed.
std::optional<TypedEmoticon> emoticonBefore(const QString &text, qsizetype caret)
{
    const QStringView typed = QStringView(text).left(caret);
    for (const Emoticon &emoticon : emoticons) {
        const QChar last = emoticon.text.back();
        const bool mayGoOn = isInWord(last) || last == u'(' || last == u'/' || last == u'@';
        const qsizetype end = caret - mayGoOn;
        if (end < emoticon.text.size() || !typed.left(end).endsWith(emoticon.text))
            continue;
        const qsizetype start = end - emoticon.text.size();
        if (!isFace(emoticon, typed.left(start), QStringView(text).mid(end)))
            return {};
        for (auto links = chatLinkPattern().globalMatch(text); links.hasNext();) {
            const QRegularExpressionMatch link = links.next();
            if (link.capturedStart() < end && link.capturedEnd() >= end)
                return {};
        }
        return TypedEmoticon{int(caret - start), emoticon.emoji.toString() + text.sliced(end, caret - end)};
    }
    return {};
}

int countEmojiAsOlderClients(const QString &text)
{
    // They take everything between these two emoji for emoji as well, and most East Asian letters lie there.
    constexpr Range mistaken{0x24C2, 0x1F251};
    int count = 0;
    forEachCodePoint(text, [&](char32_t c, QStringView) {
        count += within(c, emojiRanges) || (c >= mistaken.first && c <= mistaken.last);
    });
    return count;
}

bool isEmoji(char32_t codePoint)
{
    return within(codePoint, emojiRanges) || within(codePoint, singleEmoji);
}

int countRealEmoji(const QString &text)
{
    int count = 0;
    forEachCodePoint(text, [&](char32_t c, QStringView) { count += isEmoji(c); });
    return count;
}

int countShownEmoji(const QString &text)
{
    int count = 0;
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    for (qsizetype start = 0, end; (end = letters.toNextBoundary()) > 0; start = end)
        count += std::ranges::any_of(text.sliced(start, end - start).toUcs4(), isEmoji);
    return count;
}

bool isSingleEmoji(const QString &text)
{
    const QString trimmed = text.trimmed();
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, trimmed);
    return letters.toNextBoundary() == trimmed.size() && countShownEmoji(trimmed) == 1;
}

const QRegularExpression &chatLinkPattern()
{
    static const QRegularExpression pattern(R"((?:https?://|www\.)[^\s<>"\[\]{}|\\^`]*)",
                                            QRegularExpression::UseUnicodePropertiesOption |
                                                QRegularExpression::CaseInsensitiveOption);
    return pattern;
}
