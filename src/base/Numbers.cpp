/*
 * Reads whole numbers typed in any script's digits, and writes file sizes.
 */
#include "Numbers.h"

#include <QRegularExpression>

std::optional<qint64> readWholeNumber(QStringView text)
{
    static const QRegularExpression form("^[+-]?[0-9]+$");
    QString digits = text.trimmed().toString();
    // Both the conversion and the pattern below know only ASCII digits, so ٩٠ becomes 90 first.
    for (QChar &letter : digits) {
        if (letter.isDigit())
            letter = QChar(u'0' + letter.digitValue());
    }
    bool isInRange = false;
    const qint64 number = digits.toLongLong(&isInRange);
    // 9223372036854775808 fits the pattern but is one too large, so it gives nothing.
    return isInRange && form.match(digits).hasMatch() ? std::optional(number) : std::nullopt;
}

QString formatByteSize(qint64 bytes)
{
    constexpr qint64 kilobyte = 1024, megabyte = 1024 * kilobyte;
    if (bytes < kilobyte)
        return QString("%1 B").arg(bytes);
    const bool isLarge = bytes >= megabyte;
    return QString(isLarge ? "%1 MB" : "%1 KB").arg(double(bytes) / double(isLarge ? megabyte : kilobyte), 0, 'f', 1);
}
