#include "Mentions.h"

#include "base/ChatText.h"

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

static QString nameAt(const QString &text, qsizetype start, const QStringList &knownNames)
{
    QString longest = text.mid(start, endOfWord(text, start) - start);
    bool isKnown = false;
    for (const QString &name : knownNames) {
        if (name.isEmpty() || (isKnown && name.size() <= longest.size()))
            continue;
        if (QStringView(text).mid(start).startsWith(name) && !isWordPart(text, start + name.size())) {
            longest = name;
            isKnown = true;
        }
    }
    return longest;
}

QList<Mention> findMentions(const QString &text, const QStringList &knownNames)
{
    QList<Mention> mentions;
    auto links = chatLinkPattern().globalMatch(text);
    for (qsizetype at = text.indexOf(u'@'); at >= 0; at = text.indexOf(u'@', at + 1)) {
        while (links.hasNext() && links.peekNext().capturedEnd() <= at)
            links.next();
        const bool isInLink = links.hasNext() && links.peekNext().capturedStart() <= at;
        if (isInLink || isWordPart(text, at - 1))
            continue;
        const QString name = nameAt(text, at + 1, knownNames);
        if (name.isEmpty())
            continue;
        mentions << Mention{at, name.size() + 1, name};
        at += name.size();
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
