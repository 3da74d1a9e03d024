#include "AnswerMarkdown.h"

#include <QHash>
#include <QRegularExpression>

namespace {

QString mendWords(QString text)
{
    // When a model ends bold text within a number, it does so after its first three digits at most.
    static const QRegularExpression brokenNumber(R"(\*\*([0-9]{1,3})\*\*([0-9]+)\b)");
    // This range also holds Arabic digits and punctuation, which is why a letter (\p{L}) is asked for, too. Before the
    // gap there may be a vowel's mark.
    static const QRegularExpression gluedWord(R"((?<=[.:،؛])(?=[\x{0600}-\x{06FF}])(?=\p{L}))");
    static const QRegularExpression gluedNumber(R"((?<=[0-9])(?=[\x{0600}-\x{06FF}])(?=\p{L}))");
    static const QRegularExpression wordBeforeNumber(R"(([\x{0600}-\x{06FF}])(?<=[\p{L}\p{M}])(?=[0-9]))");
    return text.replace(brokenNumber, R"(**\1\2**)")
        .replace(gluedWord, " ")
        .replace(wordBeforeNumber, R"(\1 )")
        .replace(gluedNumber, " ");
}

QString mendAllButCodeAndLinks(const QString &text)
{
    static const QRegularExpression kept(R"(^ {0,3}(```+|~~~+)[\s\S]*?(?:^ {0,3}\1|\z))"
                                         R"(|(?<!`)(`+)(?!`)[\s\S]*?(?<!`)\2(?!`))"
                                         R"(|\]\([^)\n]*\))"
                                         R"(|(?:https?://|www\.)[^\s<>]+)",
                                         QRegularExpression::MultilineOption);
    QString mended;
    qsizetype done = 0;
    for (auto each = kept.globalMatch(text); each.hasNext();) {
        const QRegularExpressionMatch match = each.next();
        mended += mendWords(text.sliced(done, match.capturedStart() - done)) + match.captured();
        done = match.capturedEnd();
    }
    return mended + mendWords(text.sliced(done));
}

// An answer that was cut off can end with a marker whose partner never came.
QString dropLoneMarkers(QString text)
{
    // Finds the markers that need a partner. Escaped characters, code, and markers that stand alone (those of lists)
    // need none. Both partners stand in the same paragraph.
    static const QRegularExpression marker(
        R"(\\.|(?<!`)(`+)(?!`).*?(?<!`)\1(?!`)|(\n\s*\n)|(?<!\S)(?:\*\*|__|[*_])(?=\s)|(\*\*|__|`+|\*|_))",
        QRegularExpression::DotMatchesEverythingOption);
    for (;;) {
        text = text.trimmed();
        QHash<QString, int> count;
        QRegularExpressionMatch last;
        for (auto each = marker.globalMatch(text); each.hasNext();) {
            last = each.next();
            if (last.capturedLength(2) > 0)
                count.clear();
            ++count[last.captured(3)];
        }
        const QString token = last.captured(3);
        if (token.isEmpty() || last.capturedEnd() < text.size() || count[token] % 2 == 0)
            return text;
        text.chop(token.size());
    }
}

} // namespace

QString repairAnswer(const QString &markdown)
{
    QString text = markdown;
    text.replace("\r\n", "\n").replace('\r', '\n');
    return dropLoneMarkers(mendAllButCodeAndLinks(text));
}
