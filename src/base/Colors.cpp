/*
 * Reads colours from hex text, mixes them and measures their contrast. Contrast compares two
 * luminances, and distinctOn repeats blend and contrast until the colour stands out enough or its
 * steps run out.
 */
#include "Colors.h"

#include <algorithm>
#include <cmath>

QColor parseColor(const QString &text, const QColor &fallback)
{
    QString digits = text.trimmed().remove(u'#');
    // Six digits get full opacity: "#336699" becomes FF336699. After that, any length but eight
    // gives the fallback.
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
    // The cast keeps the low 32 bits and fromRgb ignores the top eight of these, so "80FF0000"
    // gives opaque red.
    return isNumber ? QColor::fromRgb(QRgb(value)) : QColor();
}

QColor blend(const QColor &color, const QColor &other, double share)
{
    const auto mix = [share](float from, float to) { return float(from + (to - from) * share); };
    return QColor::fromRgbF(mix(color.redF(), other.redF()), mix(color.greenF(), other.greenF()),
                            mix(color.blueF(), other.blueF()), mix(color.alphaF(), other.alphaF()));
}

static double luminance(const QColor &color)
{
    const auto linear = [](double channel) {
        return channel <= 0.03928 ? channel / 12.92 : std::pow((channel + 0.055) / 1.055, 2.4);
    };
    const QColor rgb = color.toRgb();
    return 0.2126 * linear(rgb.redF()) + 0.7152 * linear(rgb.greenF()) + 0.0722 * linear(rgb.blueF());
}

double contrast(const QColor &one, const QColor &other)
{
    // The braces make minmax return values; called with two arguments it would return references
    // to temporaries that are already gone.
    const auto [darker, lighter] = std::minmax({luminance(one), luminance(other)});
    return (lighter + 0.05) / (darker + 0.05);
}

bool isLightColor(const QColor &color)
{
    return luminance(color) > 0.5;
}

QColor distinctOn(const QColor &ground, const QColor &color, double least)
{
    const QColor end = isLightColor(ground) ? Qt::black : Qt::white;
    QColor seen = color;
    // Each step mixes the colour that is already mixed, so the shares compound: after 0.1 and 0.2
    // it is 28 % of the way to black or white.
    for (double share = 0.1; share < 1 && contrast(seen, ground) < least; share += 0.1)
        seen = blend(color, end, share);
    return seen;
}

QColor legibleTextColor(const QColor &color)
{
    return isLightColor(color) ? QColor(Qt::black) : QColor::fromRgb(color.rgb());
}
