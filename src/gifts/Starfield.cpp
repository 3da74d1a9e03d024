/*
 * Paints in three layers: a violet glow at the top, 72 faint white stars over the whole item, and
 * 30 coloured dots and strips near the upper edge. Each place follows from the index i alone.
 */
#include "Starfield.h"

#include <QPainter>

#include <cmath>

// The stars' places are computed, not random, so the sky looks the same each time.
void Starfield::paint(QPainter *painter)
{
    const double w = width();
    const double h = height();
    // Takes the last three digits as a fraction: i = 14 gives 73 * 14 + 17 = 1039, thus 0.039 of
    // the width.
    const auto share = [](int value) { return double(value % 1000) / 1000; };
    const auto white = [](double opacity) { return QColor::fromRgbF(1, 1, 1, float(opacity)); };
    painter->setPen(Qt::NoPen);

    const QRectF upper(0, 0, w, 0.62 * h);
    QRadialGradient glow(w / 2, upper.height() / 2 * 0.45, 1.05 * std::min(w, upper.height()));
    glow.setColorAt(0, QColor(0x7C, 0x3A, 0xED, 71));
    glow.setColorAt(0.45, QColor(0x4C, 0x1D, 0x95, 31));
    glow.setColorAt(1, QColor(0x4C, 0x1D, 0x95, 0));
    painter->fillRect(upper, glow);

    for (int i = 0; i < 72; ++i) {
        const double radius = i % 4 == 0 ? 1.3 : 0.75;
        painter->setBrush(white(0.12 + 0.05 * (i % 6)));
        painter->drawEllipse(QPointF(share(73 * i + 17) * w, share(41 * i + 31) * h), radius, radius);
    }

    static const QList<QColor> colors{0xF472B6, 0x818CF8, 0xFBBF24, 0x34D399, 0xFB7185, 0x60A5FA};
    painter->setOpacity(0.8);
    for (int i = 0; i < 30; ++i) {
        painter->save();
        // Across, the place grows with the width, but down it is in pixels, from 10 to 104,
        // whatever the height.
        painter->translate(share(67 * i + 13) * w, (29 * i + 7) % 95 + 10);
        painter->setBrush(colors[i % 6]);
        if (i % 3 == 0) {
            painter->drawEllipse(QPointF(), 2, 2);
        } else {
            // The angle is made in steps of 0.35 radians, but rotate() wants degrees: step 7 is
            // 2.45 radians, about 140 degrees.
            painter->rotate(i % 8 * 0.35 * 180 / M_PI);
            painter->drawRoundedRect(QRectF(-3.5, -1.5, 7, 3), 1, 1);
        }
        painter->restore();
    }
}
