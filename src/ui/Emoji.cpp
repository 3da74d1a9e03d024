/*
 * Draws an emoji centred on a transparent picture, and tells whether the font can show it as one
 * sign; both take their font from emojiFont().
 */
#include "Emoji.h"

#include <QFontMetricsF>
#include <QPainter>
#include <QRawFont>

static QFont emojiFont(int pixels)
{
    QFont font;
    font.setFamilies({"Segoe UI Emoji", "Noto Color Emoji"});
    // A side of one pixel gives 1 * 4 / 5 = 0 here, but a pixel size must be above zero.
    font.setPixelSize(std::max(1, pixels));
    return font;
}

QImage drawEmoji(const QString &emoji, const QSize &size)
{
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setFont(emojiFont(std::min(size.width(), size.height()) * 4 / 5)); // emoji are wider than high
    painter.drawText(image.rect(), Qt::AlignCenter, emoji);
    return image;
}

bool canDrawEmoji(const QString &emoji)
{
    constexpr char32_t joiner = 0x200D;
    constexpr char32_t asPicture = 0xFE0F;
    constexpr int pixels = 100;
    const QFont font = emojiFont(pixels);
    const QRawFont raw = QRawFont::fromFont(font);
    int parts = 0;
    for (const char32_t part : emoji.toUcs4()) {
        // These two have no picture of their own, so a heart with 0xFE0F counts as one part and
        // needs no measuring.
        if (part == joiner || part == asPicture)
            continue;
        if (!raw.supportsCharacter(part))
            return false;
        ++parts;
    }
    // A font that doesn't know the combination draws them side by side.
    return parts == 1 || QFontMetricsF(font).horizontalAdvance(emoji) < 1.7 * pixels;
}
