/*
 * Walks through a text from one "@" to the next and turns each that lies outside links into a
 * Mention with its place, length and name. The known names are sorted once per text, longest
 * first, so that mentionAt() can take the first that fits. An empty name from mentionAt() means
 * that there is no mention.
 */
#include "Mentions.h"

#include "base/ChatText.h"

#include <algorithm>

// A place before the beginning or behind the end counts as no word part, so callers may ask about
// at - 1 and about the end without checking.
static bool isWordPart(const QString &text, qsizetype at)
{
    return at >= 0 && at < text.size() && (text[at].isLetterOrNumber() || text[at].isMark() || text[at] == u'_');
}

static qsizetype endOfWord(const QString &text, qsizetype from)
{
    while (isWordPart(text, from))
        ++from;
    return from;
}

namespace {

struct KnownName {
    QString name;
    QString written; // the name as it appears in texts: cleaned, and with emoji in place of emoticons
};

// Names that are empty after cleaning are left out: an empty one would fit behind an "@" with a
// space after it.
QList<KnownName> longestFirst(const QStringList &names)
{
    QList<KnownName> known;
    for (const QString &name : names) {
        if (const QString cleaned = sanitizeSingleLine(name); !cleaned.isEmpty())
            known << KnownName{name, replaceEmoticonsWithEmoji(cleaned)};
    }
    // The sort is stable, so of two names of equal length the one given first wins.
    std::ranges::stable_sort(known, std::greater(), [](const KnownName &one) { return one.written.size(); });
    return known;
}

Mention mentionAt(const QString &text, qsizetype at, const QList<KnownName> &knownNames)
{
    const qsizetype start = at + 1;
    for (const KnownName &known : knownNames) {
        const qsizetype end = start + known.written.size();
        // The name must end where the word ends: "Ann" doesn't fit "@Anna", as an "a" follows.
        if (QStringView(text).sliced(start).startsWith(known.written) && !isWordPart(text, end))
            return {at, end - at, known.name};
    }
    // Without a known name the next word counts, as it may name somebody who has left. After a letter the "@" belongs
    // to a mail address and mentions nobody.
    const qsizetype end = isWordPart(text, at - 1) ? start : endOfWord(text, start);
    // After a letter, end equals start, so the name is empty and findMentions() skips it.
    return {at, end - at, text.sliced(start, end - start)};
}

} // namespace

QList<Mention> findMentions(const QString &text, const QStringList &knownNames)
{
    qsizetype at = text.indexOf(u'@');
    if (at < 0)
        return {};
    QList<Mention> mentions;
    const QList<KnownName> known = longestFirst(knownNames);
    auto links = chatLinkPattern().globalMatch(text);
    for (; at >= 0; at = text.indexOf(u'@', at + 1)) {
        // Links and "@" signs both come in ascending order, so links that end before this "@" are
        // never needed again.
        while (links.hasNext() && links.peekNext().capturedEnd() <= at)
            links.next();
        if (links.hasNext() && links.peekNext().capturedStart() <= at)
            continue;
        const Mention mention = mentionAt(text, at, known);
        if (mention.name.isEmpty())
            continue;
        mentions << mention;
        // Moves to the mention's last character: "@Ann" at 0 has length 4, so `at` becomes 3 and
        // the search goes on at 4.
        at += mention.length - 1;
    }
    return mentions;
}

QStringList mentionedNames(const QString &text, const QStringList &knownNames)
{
    QStringList names;
    for (const Mention &mention : findMentions(text, knownNames))
        names << mention.name;
    return names;
}
