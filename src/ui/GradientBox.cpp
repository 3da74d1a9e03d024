/*
 * Paints a rounded box with a gradient, circles and a border into an image, and gives that to the
 * scene graph as a texture. A change calls update(), after which updatePaintNode() paints
 * everything anew through paint(), which takes its shapes from outline() and its colours from
 * fill().
 */
#include "GradientBox.h"

#include <QPainter>
#include <QPainterPath>
#include <QQuickWindow>
#include <QSGImageNode>

#include <cmath>

GradientBox::GradientBox(QQuickItem *parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    connect(this, &GradientBox::changed, this, &QQuickItem::update);
}

QPainterPath GradientBox::outline(double margin) const
{
    const QRectF box = QRectF(0, 0, width(), height()).adjusted(margin, margin, -margin, -margin);
    // The radius shrinks with the box, so that the border's curve stays parallel to the outer one.
    const double radius = std::max(0.0, m_radius - margin);
    QPainterPath path;
    path.addRoundedRect(box, radius, radius);
    if (m_flatBottom) {
        QPainterPath lower;
        // A rectangle over the lower half fills the two lower corners; the upper ones stay round.
        lower.addRect(box.adjusted(0, box.height() / 2, 0, 0));
        path = path.united(lower);
    }
    return path;
}

QBrush GradientBox::fill() const
{
    // Fewer than two colours need no gradient, and would make the division by size - 1 below one
    // by zero.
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
        // Half the diagonal, so the last colour is reached just at the corners: 25 for a box of 30
        // x 40.
        gradient = QRadialGradient((right + bottom) / 2, std::hypot(right.x(), bottom.y()) / 2);
        break;
    }
    // Spreads the colours evenly: three of them stand at 0, 0.5 and 1.
    for (int i = 0; i < m_colors.size(); ++i)
        gradient.setColorAt(double(i) / double(m_colors.size() - 1), m_colors[i]);
    return gradient;
}

void GradientBox::paint(QPainter &painter) const
{
    const QPainterPath box = outline(0);
    painter.fillPath(box, fill());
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
        // Cut to the box, as a circle may reach beyond its edges or round corners.
        painter.fillPath(path.intersected(box), circle["soft"].toBool() ? QBrush(fading) : QBrush(color));
    }
    // A pen draws half its width to each side of the path. With a border of 2 the path lies 1
    // inside, and the line covers 0 to 2.
    if (m_borderWidth > 0)
        painter.strokePath(outline(m_borderWidth / 2), QPen(m_borderColor, m_borderWidth));
}

// The image is gone as soon as the window has it: a list has many such boxes, and Qt's painted items keep theirs.
QSGNode *GradientBox::updatePaintNode(QSGNode *old, UpdatePaintNodeData *)
{
    const QSize pixels = (size() * window()->effectiveDevicePixelRatio()).toSize();
    if (pixels.isEmpty()) {
        // Who returns another node than the old one has to delete the old one here.
        delete old;
        return nullptr;
    }
    QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // paint() works in the item's units. The factors come from the rounded pixel size, so the
    // drawing fills the image exactly.
    painter.scale(pixels.width() / width(), pixels.height() / height());
    paint(painter);
    // The painter must let go of the image before it becomes a texture.
    painter.end();

    auto *node = old ? static_cast<QSGImageNode *>(old) : window()->createImageNode();
    // The node then deletes its former texture when it gets a new one, and the last one with
    // itself.
    node->setOwnsTexture(true);
    node->setFiltering(QSGTexture::Linear);
    node->setTexture(window()->createTextureFromImage(image));
    node->setRect(boundingRect());
    return node;
}
