/*
 * Draws the arc anew whenever one of its properties changes.
 */
#include "Arc.h"

#include <QPainter>

Arc::Arc(QQuickItem *parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &Arc::changed, this, [this] { update(); });
}

void Arc::paint(QPainter *painter)
{
    painter->setPen(QPen(m_color, m_stroke, Qt::SolidLine, Qt::RoundCap));
    const double margin = m_stroke / 2 + 1;
    const QRectF circle = QRectF(0, 0, width(), height()).adjusted(margin, margin, -margin, -margin);
    // Qt counts in sixteenths of a degree, counterclockwise from three o'clock: a share of 0.25
    // gives -1440, a quarter clockwise.
    painter->drawArc(circle, 90 * 16, -qRound(m_share * 360 * 16));
}
