/*
 * Turns avatar texts, file names and user names, whatever is in them, into something that can be
 * shown.
 */
#include "Avatars.h"

#include <QTextBoundaryFinder>

bool Avatars::isAddress(const QString &source)
{
    return source.startsWith("http://") || source.startsWith("https://");
}

bool Avatars::isPicture(const QString &source)
{
    return isAddress(source) || (source.startsWith('a') && source.size() <= 3);
}

int Avatars::nameBackground(const QString &file)
{
    static const QRegularExpression known("^r(100|[1-9][0-9]?)\\.png$");
    // Without a match the captured text is empty, and toInt() makes 0 of it: "r100.png" gives 100,
    // "r07.png" gives 0.
    return known.match(file).captured(1).toInt();
}

int Avatars::number(const QString &source)
{
    bool read = false;
    const int number = QString(source).remove('a').toInt(&read);
    return read ? number : 1;
}

QString Avatars::picture(int number)
{
    return QString("avatars/avatar_%1.png").arg(number);
}

QColor Avatars::color(int number)
{
    static constexpr QRgb colors[] = {
        0xFF2196F3, 0xFF4CAF50, 0xFFFF9800, 0xFF9C27B0, 0xFFE91E63, 0xFF009688, 0xFFFFC107, 0xFF3F51B5, 0xFFF44336,
    };
    // The second remainder keeps the index from being negative: 0 gives -1, then 8, the last
    // colour. 10 gives 0, the first one again.
    return colors[((number - 1) % 9 + 9) % 9];
}

QString Avatars::nameInitial(const QString &name)
{
    const QString trimmed = name.trimmed();
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, trimmed); // one letter can consist of several characters
    for (qsizetype from = 0, to = letters.toNextBoundary(); to > from; from = to, to = letters.toNextBoundary()) {
        const QString letter = trimmed.mid(from, to - from);
        // Half of a surrogate pair is no valid text, so the search goes on to the next letter.
        if (letter.isValidUtf16())
            return letter.toUpper();
    }
    return "?";
}
