#include "DashedBorder.h"

#include <QPainter>

DashedBorder::DashedBorder(QQuickItem *parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &DashedBorder::changed, this, [this] { update(); });
}

void DashedBorder::paint(QPainter *painter)
{
    constexpr double stroke = 1.4;
    constexpr double radius = 14;
    QPen pen(m_color, stroke, Qt::CustomDashLine, Qt::FlatCap);
    pen.setDashPattern({5 / stroke, 4 / stroke}); // QPen counts dashes in multiples of its width
    painter->setPen(pen);
    const double margin = stroke / 2;
    painter->drawRoundedRect(QRectF(0, 0, width(), height()).adjusted(margin, margin, -margin, -margin), radius,
                             radius);
}
