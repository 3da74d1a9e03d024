#include "Colors.h"

QColor parseColor(const QString &text, const QColor &fallback)
{
    QString digits = text.trimmed().remove(u'#');
    if (digits.size() == 6)
        digits.prepend("FF");
    bool isNumber = false;
    const uint value = digits.toUInt(&isNumber, 16);
    return isNumber && digits.size() == 8 ? QColor::fromRgba(value) : fallback;
}

QColor parseHexColor(const QString &text)
{
    QString digits = text.trimmed();
    if (digits.startsWith(u'#'))
        digits.remove(0, 1);
    bool isNumber = false;
    const quint64 value = digits.toULongLong(&isNumber, 16);
    return isNumber ? QColor::fromRgb(QRgb(value)) : QColor();
}

QColor blend(const QColor &color, const QColor &other, double share)
{
    const auto mix = [share](float from, float to) { return float(from + (to - from) * share); };
    return QColor::fromRgbF(mix(color.redF(), other.redF()), mix(color.greenF(), other.greenF()),
                            mix(color.blueF(), other.blueF()), mix(color.alphaF(), other.alphaF()));
}
