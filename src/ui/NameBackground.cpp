/*
 * Paints a numbered pattern: the number picks one of ten drawings and a pair of hues. The drawing
 * functions share a Canvas with the painter, the measures, two inks and the random numbers. The
 * result goes into an image first, which then fills a box with rounded corners, so no drawing has
 * to care about its edges.
 */
#include "NameBackground.h"

#include "ui/Theme.h"

#include <QPainter>
#include <QPainterPath>
#include <QQuickWindow>
#include <QRandomGenerator>

#include <cmath>

namespace {

// All measures are parts of the height, so a pattern looks the same behind a short name and a long one.
struct Canvas {
    QPainter &painter;
    QRandomGenerator random; // with the pattern's seed: it is the same each time
    double w;
    double h;
    QColor ink;
    QColor otherInk;

    // Each call moves the generator on, so another order or number of calls changes the rest of
    // that pattern.
    double any(double from, double to) { return from + random.generateDouble() * (to - from); }

    // Colours are faint where the name begins, and stronger towards the end.
    QColor at(double x, double opacity, bool other = false) const
    {
        QColor color = other ? otherInk : ink;
        // An opacity of 0.6 becomes 0.21 at the left edge, 0.405 in the middle and 0.6 at the
        // right. The place is clamped because some shapes begin left of 0 or lie beyond the width.
        color.setAlphaF(float(opacity * (0.35 + 0.65 * std::clamp(x / w, 0.0, 1.0))));
        return color;
    }

    // Draws the shape several times at random places.
    void scatter(const QPainterPath &shape, double smallest, double largest, double turn)
    {
        const double step = h * 0.62;
        // One step more than the width is covered, so that the right edge isn't left bare. With h
        // = 20 and w = 100 a step is 12.4, which gives ten columns of two shapes.
        for (int column = 0; column * step < w + step; ++column) {
            for (int row = 0; row < 2; ++row) {
                const double x = (column + any(0.1, 0.7)) * step;
                // Each row keeps to its own half: the middles lie between 0.075 and 0.425 of the
                // height, or between 0.575 and 0.925.
                const double y = (row + any(0.15, 0.85)) * h / 2;
                const double size = any(smallest, largest) * h;
                painter.save();
                painter.translate(x, y);
                // Turning and scaling come after the move, so they work around the shape's own
                // middle.
                painter.rotate(any(-turn, turn));
                painter.scale(size, size);
                painter.fillPath(shape, at(x, 0.6, (column + row) % 2));
                painter.restore();
            }
        }
    }
};

// A star of the size 1 around the place {0, 0}. `inner` is how far out the corners between its points lie.
QPainterPath star(int points, double inner)
{
    QPolygonF corners;
    for (int i = 0; i < points * 2; ++i) {
        // Five points make ten corners, 36 degrees apart. The first points straight up, as y grows
        // downwards; the odd ones are the inner corners.
        const double angle = M_PI * i / points - M_PI / 2;
        const double reach = i % 2 ? inner / 2 : 0.5;
        corners << QPointF(reach * std::cos(angle), reach * std::sin(angle));
    }
    QPainterPath path;
    path.addPolygon(corners);
    path.closeSubpath();
    return path;
}

QPainterPath heart()
{
    // Begins at the lower tip and rises on the left to the notch at -0.22. The second curve is its
    // mirror image.
    QPainterPath path({0, 0.45});
    path.cubicTo({-0.75, -0.05}, {-0.4, -0.6}, {0, -0.22});
    path.cubicTo({0.4, -0.6}, {0.75, -0.05}, {0, 0.45});
    return path;
}

QPainterPath flower()
{
    QPainterPath path;
    for (int i = 0; i < 5; ++i) {
        const double angle = 2 * M_PI * i / 5;
        path.addEllipse(QPointF(0.27 * std::cos(angle), 0.27 * std::sin(angle)), 0.2, 0.2);
    }
    // Neighbouring petals overlap, as their middles are about 0.32 apart and their radii add up to
    // 0.4. The default odd-even rule would leave holes there.
    path.setFillRule(Qt::WindingFill);
    return path;
}

void bubbles(Canvas &on)
{
    for (double x = 0; x < on.w + on.h; x += on.h * 0.55) {
        const double size = on.any(0.2, 1.1) * on.h;
        on.painter.setPen(Qt::NoPen);
        on.painter.setBrush(on.at(x, 0.35, on.random.bounded(2)));
        on.painter.drawEllipse(QPointF(x, on.any(0, on.h)), size / 2, size / 2);
    }
}

void stripes(Canvas &on)
{
    // A stripe leans to the right by a full height, so the first must start that far to the left
    // to fill the upper left corner.
    for (double x = -on.h; x < on.w; x += on.h * 0.5) {
        QPainterPath stripe;
        stripe.addPolygon(QPolygonF{{{x, on.h}, {x + on.h, 0}, {x + on.h * 1.22, 0}, {x + on.h * 0.22, on.h}}});
        on.painter.fillPath(stripe, on.at(x, 0.4));
    }
}

void waves(Canvas &on)
{
    for (int line = 0; line < 3; ++line) {
        const double middle = on.h * (0.42 + 0.22 * line);
        // The path runs from the lower left corner along the wave to the lower right one. Each
        // wave is thus filled down to the edge, and the colour grows denser where they overlap.
        QPainterPath wave({0, on.h});
        for (double x = 0; x <= on.w + 2; x += 2)
            wave.lineTo(x, middle + on.h * 0.14 * std::sin(x / on.h * 1.9 + line * 2.1));
        wave.lineTo(on.w + 2, on.h);
        // One shape spans the whole width here, so a gradient does what at() does for small
        // shapes.
        QLinearGradient fading(0, 0, on.w, 0);
        fading.setColorAt(0, on.at(0, 0.4, line % 2));
        fading.setColorAt(1, on.at(on.w, 0.4, line % 2));
        on.painter.fillPath(wave, fading);
    }
}

void dots(Canvas &on)
{
    const double step = on.h / 5;
    on.painter.setPen(Qt::NoPen);
    for (int column = 0; column * step < on.w + step; ++column) {
        // Six rows for five steps: an even column has dots on both the upper and the lower edge,
        // while an odd one is moved down by half a step.
        for (int row = 0; row < 6; ++row) {
            const double x = column * step;
            // The radius grows from 0.12 of a step at the left to 0.42 at the right edge, where
            // dots a step apart still don't touch.
            const double size = step * (0.12 + 0.3 * x / on.w);
            on.painter.setBrush(on.at(x, 0.75));
            on.painter.drawEllipse(QPointF(x, (row + (column % 2) * 0.5) * step), size, size);
        }
    }
}

void diamonds(Canvas &on)
{
    const double step = on.h / 2;
    for (int column = 0; column * step < on.w + step; ++column) {
        for (int row = 0; row < 3; ++row) {
            const QPointF middle(column * step, (row + (column % 2) * 0.5) * step);
            QPainterPath diamond;
            // The corners lie about 0.43 of a step from the middle, which leaves a gap of 0.13 of
            // a step between two in a column.
            diamond.addPolygon(QPolygonF{{middle + QPointF(0, -step / 2.3), middle + QPointF(step / 2.3, 0),
                                          middle + QPointF(0, step / 2.3), middle + QPointF(-step / 2.3, 0)}});
            on.painter.fillPath(diamond, on.at(middle.x(), 0.42, (column + row) % 3 == 0));
        }
    }
}

void rays(Canvas &on)
{
    // The middle lies below the lower edge, and the angles from 180 to 360 degrees point upwards
    // from there.
    const QPointF sun(on.w - on.h * 0.4, on.h * 1.15);
    // Every other wedge of 7.5 degrees is filled, which makes twelve rays with gaps of the same
    // width.
    for (int i = 0; i < 24; i += 2) {
        const auto edge = [&](int ray) {
            const double angle = M_PI * ray / 24 + M_PI;
            return sun + 2 * on.w * QPointF(std::cos(angle), std::sin(angle));
        };
        QPainterPath ray(sun);
        ray.lineTo(edge(i));
        ray.lineTo(edge(i + 1));
        QRadialGradient fading(sun, on.w);
        fading.setColorAt(0, on.at(on.w, 0.6));
        fading.setColorAt(1, on.at(0, 0.15));
        on.painter.fillPath(ray, fading);
    }
}

void rings(Canvas &on)
{
    const QPointF middle(on.w - on.h * 0.7, on.h * 0.3);
    for (int i = 1; i * on.h * 0.3 < on.w; ++i) {
        const double radius = i * on.h * 0.3;
        // The wider a ring, the further left it reaches, and the fainter it is drawn.
        on.painter.setPen(QPen(on.at(on.w - radius, 0.55, i % 2), on.h * 0.09));
        on.painter.setBrush(Qt::NoBrush);
        on.painter.drawEllipse(middle, radius, radius);
    }
}

void stars(Canvas &on)
{
    on.scatter(star(5, 0.42), 0.18, 0.42, 30);
}

void hearts(Canvas &on)
{
    on.scatter(heart(), 0.2, 0.45, 25);
}

void flowers(Canvas &on)
{
    on.scatter(flower(), 0.25, 0.55, 40);
}

void draw(Canvas &on, int number)
{
    // The order gives the numbers their meaning: 1 is bubbles, 10 is rings, and 11 is bubbles
    // again in the next hue.
    static constexpr void (*drawings[])(Canvas &) = {bubbles, stripes,  waves, stars,   dots,
                                                     hearts,  diamonds, rays,  flowers, rings};
    drawings[(number - 1) % 10](on);
}

} // namespace

NameBackground::NameBackground(QQuickItem *parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &NameBackground::changed, this, [this] { update(); });
    connect(&Theme::present(), &Theme::changed, this, [this] { update(); });
}

// The colours stay close to the theme's ground, so that the name can be read.
void NameBackground::paint(QPainter *painter)
{
    // The drawings divide by the width and height and step by parts of the height, so with a
    // height of 0 their loops would not end.
    if (width() < 1 || height() < 1)
        return;
    static constexpr int hues[] = {210, 255, 285, 325, 355, 22, 45, 95, 155, 185};
    // Number 37 takes entry 3, the hue 325, with 353 as the other one, and entry 6 of the
    // drawings, diamonds.
    const int hue = hues[std::clamp((m_number - 1) / 10, 0, 9)];
    const int otherHue = (hue + 28) % 360;
    const bool isDark = Theme::present().isDarkTheme();
    // `light` and `dark` are the lightness in either theme, out of 255. The inks below differ from
    // their ground by only 38 to 52.
    const auto shade = [isDark](int hue, int light, int dark) {
        return QColor::fromHsl(hue, isDark ? 115 : 205, isDark ? dark : light);
    };

    const double ratio = window() ? window()->effectiveDevicePixelRatio() : 1;
    // Drawn in the screen's own pixels to stay sharp: 100 by 20 at a ratio of 1.5 gives 150 by 30.
    QImage pattern((QSizeF(width(), height()) * ratio).toSize().expandedTo({1, 1}), QImage::Format_RGB32);
    {
        // The inner block ends this painter before the image is used as a brush.
        QPainter inside(&pattern);
        inside.setRenderHint(QPainter::Antialiasing);
        inside.scale(ratio, ratio);
        QLinearGradient ground(0, 0, width(), height());
        ground.setColorAt(0, shade(hue, 236, 40));
        ground.setColorAt(1, shade(otherHue, 222, 56));
        inside.fillRect(QRectF(0, 0, width(), height()), ground);
        Canvas canvas{inside,
                      QRandomGenerator(quint32(m_number)),
                      width(),
                      height(),
                      shade(hue, 190, 92),
                      shade(otherHue, 184, 100)};
        draw(canvas, m_number);
    }
    QBrush brush(pattern);
    // Brings the image back to the item's units; otherwise it would appear larger by the ratio.
    brush.setTransform(QTransform::fromScale(1 / ratio, 1 / ratio));
    QPainterPath box;
    box.addRoundedRect(QRectF(0, 0, width(), height()), m_radius, m_radius);
    painter->fillPath(box, brush);
}
