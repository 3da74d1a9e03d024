#include "GradientBox.h"

#include <QPainter>
#include <QPainterPath>

#include <cmath>

GradientBox::GradientBox(QQuickItem *parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &GradientBox::changed, this, [this] { update(); });
}

QPainterPath GradientBox::outline(double margin) const
{
    const QRectF box = QRectF(0, 0, width(), height()).adjusted(margin, margin, -margin, -margin);
    const double radius = std::max(0.0, m_radius - margin);
    QPainterPath path;
    path.addRoundedRect(box, radius, radius);
    if (m_flatBottom) {
        QPainterPath lower;
        lower.addRect(box.adjusted(0, box.height() / 2, 0, 0));
        path = path.united(lower);
    }
    return path;
}

QBrush GradientBox::fill() const
{
    if (m_colors.size() < 2)
        return m_colors.value(0, Qt::transparent);
    const QPointF right(width(), 0);
    const QPointF bottom(0, height());
    QGradient gradient;
    switch (m_direction) {
    case Diagonal:
        gradient = QLinearGradient({0, 0}, right + bottom);
        break;
    case CounterDiagonal:
        gradient = QLinearGradient(right, bottom);
        break;
    case Vertical:
        gradient = QLinearGradient({0, 0}, bottom);
        break;
    case Horizontal:
        gradient = QLinearGradient({0, 0}, right);
        break;
    case Around:
        gradient = QConicalGradient((right + bottom) / 2, 0);
        break;
    case Outwards:
        gradient = QRadialGradient((right + bottom) / 2, std::hypot(right.x(), bottom.y()) / 2);
        break;
    }
    for (int i = 0; i < m_colors.size(); ++i)
        gradient.setColorAt(double(i) / double(m_colors.size() - 1), m_colors[i]);
    return gradient;
}

void GradientBox::paint(QPainter *painter)
{
    const QPainterPath box = outline(0);
    painter->fillPath(box, fill());
    for (const QVariant &entry : m_circles) {
        const QVariantMap circle = entry.toMap();
        const QPointF middle(circle["x"].toDouble(), circle["y"].toDouble());
        const double radius = circle["size"].toDouble() / 2;
        const auto color = circle["color"].value<QColor>();
        QPainterPath path;
        path.addEllipse(middle, radius, radius);
        QRadialGradient fading(middle, radius);
        fading.setColorAt(0, color);
        fading.setColorAt(1, QColor(color.red(), color.green(), color.blue(), 0));
        painter->fillPath(path.intersected(box), circle["soft"].toBool() ? QBrush(fading) : QBrush(color));
    }
    if (m_borderWidth > 0)
        painter->strokePath(outline(m_borderWidth / 2), QPen(m_borderColor, m_borderWidth));
}
