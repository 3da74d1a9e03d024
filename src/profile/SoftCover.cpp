/*
 * Fetches a tiny version of the picture and stretches it over the item, so that smoothing blurs
 * it. A new address drops the old image at once, and the plain colour shows until the next one is
 * there. Every change reaches the screen through the signal `changed`.
 */
#include "SoftCover.h"

#include <QPainter>
#include <QPainterPath>

SoftCover::SoftCover(QQuickItem *parent) : QQuickPaintedItem(parent)
{
    connect(this, &SoftCover::changed, this, [this] { update(); });
}

void SoftCover::setAddress(const QString &address)
{
    if (address == m_address)
        return;
    m_address = address;
    m_image = {};
    Q_EMIT changed();
    // load() reads m_address, so this comes after the assignment.
    m_loading.restart(load());
}

// Reduces the picture to so few pixels that nothing but its colours can be recognised.
Task<> SoftCover::load()
{
    if (m_address.isEmpty())
        co_return;
    const PictureWish wish{.address = m_address, .size = {24, 15}};
    constexpr int retries = 1;
    const QImage small = co_await Pictures::present().load(wish, retries);
    if (small.isNull())
        co_return;
    // 24 by 15 pixels become 96 by 60, a first smooth step before paint() enlarges them further.
    m_image = small.scaled(small.size() * 4, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    Q_EMIT changed();
}

void SoftCover::paint(QPainter *painter)
{
    QPainterPath shape;
    // The shape is taller than the item by one radius, so its lower round corners lie outside and
    // the visible lower edge is straight.
    shape.addRoundedRect(QRectF(0, 0, width(), height() + m_radius), m_radius, m_radius);
    painter->setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    if (m_image.isNull()) {
        painter->fillPath(shape, m_color);
        return;
    }
    QBrush brush(m_image);
    brush.setTransform(QTransform::fromScale(width() / m_image.width(), height() / m_image.height()));
    painter->fillPath(shape, brush);
}
