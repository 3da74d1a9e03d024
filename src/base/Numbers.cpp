#include "Numbers.h"

#include <QRegularExpression>

std::optional<qint64> readWholeNumber(QStringView text)
{
    static const QRegularExpression form("^\\s*([+-]?)(?:0[xX]([0-9a-fA-F]+)|([0-9]+))\\s*$");
    const auto match = form.match(text.toString());
    if (!match.hasMatch())
        return std::nullopt;
    const bool isHex = match.hasCaptured(2);
    bool isInRange = false;
    const qint64 number = (match.captured(1) + match.captured(isHex ? 2 : 3)).toLongLong(&isInRange, isHex ? 16 : 10);
    return isInRange ? std::optional(number) : std::nullopt;
}

QString formatByteSize(qint64 bytes)
{
    constexpr qint64 kilobyte = 1024, megabyte = 1024 * kilobyte;
    if (bytes < kilobyte)
        return QString("%1 B").arg(bytes);
    const bool isLarge = bytes >= megabyte;
    return QString(isLarge ? "%1 MB" : "%1 KB").arg(double(bytes) / double(isLarge ? megabyte : kilobyte), 0, 'f', 1);
}
