#include "AnswerMarkdown.h"

#include <QHash>
#include <QRegularExpression>

namespace {

QString mendWords(QString text)
{
    static const QRegularExpression brokenNumber(R"(\*\*([0-9]{1,3})\*\*([0-9]+)\b)");
    // Digits and punctuation also stand among the Arabic letters. A word may end in a vowel's mark.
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

// An answer that was cut off can end where something bold had just begun.
QString dropLoneMarkers(QString text)
{
    // What is escaped, code, and marks that stand alone, such as those of a list, are none. Partners stand in one paragraph.
    static const QRegularExpression marker(R"(\\.|(?<!`)(`+)(?!`).*?(?<!`)\1(?!`)|(\n\s*\n)|(?<!\S)(?:\*\*|__|[*_])(?=\s)|(\*\*|__|`+|\*|_))",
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
