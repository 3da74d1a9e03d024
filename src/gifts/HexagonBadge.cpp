/*
 * Paints a hexagon that fills the item, with a vertical gradient and a translucent outline, and
 * repaints it when the colours change.
 */
#include "HexagonBadge.h"

#include <QPainter>

HexagonBadge::HexagonBadge(QQuickItem *parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &HexagonBadge::changed, this, [this] { update(); });
}

void HexagonBadge::paint(QPainter *painter)
{
    constexpr double stroke = 1.2;
    // Half of the outline lies outside the polygon, so the inset keeps it within the item.
    const QRectF box = QRectF(0, 0, width(), height()).adjusted(stroke, stroke, -stroke, -stroke);
    const auto corner = [&box](double x, double y) {
        return box.topLeft() + QPointF(x * box.width(), y * box.height());
    };
    const QPolygonF hexagon{corner(0.5, 0), corner(1, 0.25), corner(1, 0.75),
                            corner(0.5, 1), corner(0, 0.75), corner(0, 0.25)};
    QLinearGradient fill(box.topLeft(), box.bottomLeft());
    // Three colours land at 0, 0.5 and 1. A single one lands at 0, as max() prevents dividing by
    // zero.
    for (int i = 0; i < m_colors.size(); ++i)
        fill.setColorAt(double(i) / double(std::max<qsizetype>(1, m_colors.size() - 1)), m_colors[i]);
    painter->setPen(QPen(QColor(255, 255, 255, 102), stroke));
    painter->setBrush(fill);
    painter->drawPolygon(hexagon);
}
