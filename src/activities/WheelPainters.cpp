/*
 * Draws the wheel's face and its pointer with QPainter, in pixels worked out from the item's
 * current size. Both items connect their own changed signal to update(), so setting a property is
 * enough to get a new paint(). The face is built from back to front: the segments with their
 * prizes, then the rim, then the hub, and the later shapes cover the edges of the earlier ones.
 */
#include "WheelPainters.h"

#include <QPainter>

LuckyWheelPainter::LuckyWheelPainter(QQuickItem *parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &LuckyWheelPainter::changed, this, [this] { update(); });
}

void LuckyWheelPainter::paint(QPainter *painter)
{
    // At a width of 300 the segments reach 144 pixels from the centre. The rim's line, 8 wide and
    // centred at 145, covers 141 to 149 and so hides their outer edge.
    const double radius = width() / 2 - 6;
    const auto circle = [](double size) { return QRectF(-size, -size, 2 * size, 2 * size); };
    painter->translate(width() / 2, height() / 2);

    QFont font(m_fontFamily);
    font.setPixelSize(14);
    font.setWeight(QFont::ExtraBold);
    painter->setFont(font);
    // Without segments, max() avoids a division by zero; 8 segments get 45 degrees each.
    const double sweep = 360.0 / double(std::max<qsizetype>(1, m_status.segments.size()));
    for (qsizetype i = 0; i < m_status.segments.size(); ++i) {
        const LuckyWheelSegment &segment = m_status.segments[i];
        painter->setPen(QPen(segment.color, 1)); // without the outline the background would show between the segments
        painter->setBrush(segment.color);
        // Qt measures angles from the right, counterclockwise, and in sixteenths of a degree.
        painter->drawPie(circle(radius), qRound((90 - double(i) * sweep) * 16), -qRound(sweep * 16));

        painter->save();
        // Turns the axes to the segment's middle, so the prize can be placed as if the segment
        // stood at the top. Of 8 segments, the first is turned by 22.5 degrees. restore() undoes
        // this before the next turn.
        painter->rotate((double(i) + 0.5) * sweep);
        painter->setPen(Qt::white);
        const QRectF place(-radius / 2, -0.62 * radius - 15, radius, 30);
        painter->drawText(place, Qt::AlignCenter,
                          segment.prizePoints < 1 ? QStringLiteral("—") : QString::number(segment.prizePoints));
        painter->restore();
    }

    painter->setBrush(Qt::NoBrush);
    painter->setPen(QPen(m_status.wheelBorderColor, 8));
    painter->drawEllipse(circle(width() / 2 - 5)); // leaves room for the line's soft edge
    painter->setBrush(Qt::white);
    painter->setPen(QPen(m_status.wheelBorderColor, 3));
    painter->drawEllipse(circle(22));
}

WheelPointerPainter::WheelPointerPainter(QQuickItem *parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &WheelPointerPainter::changed, this, [this] { update(); });
}

void WheelPointerPainter::paint(QPainter *painter)
{
    constexpr double shadow = 4; // drawn below the pointer
    // The tip points down and ends 4 pixels above the lower edge, which leaves room for the
    // shadow.
    const QPolygonF triangle({QPointF(width() / 2, height() - shadow), QPointF(0, 0), QPointF(width(), 0)});
    painter->setPen(Qt::NoPen);
    for (const double drop : {shadow, shadow / 2}) {
        painter->setBrush(QColor(0, 0, 0, 33));
        painter->drawPolygon(triangle.translated(0, drop));
    }
    painter->setBrush(m_color);
    painter->drawPolygon(triangle);
}
