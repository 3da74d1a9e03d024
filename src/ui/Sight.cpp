#include "Sight.h"

#include "base/Signal.h"

#include <QQuickWindow>

namespace {

QList<const Cover *> covers;

QList<const QQuickItem *> pathTo(const QQuickItem *item)
{
    QList<const QQuickItem *> path;
    for (; item; item = item->parentItem())
        path.prepend(item);
    return path;
}

bool isSeen(const QQuickItem *item)
{
    const QQuickWindow *window = item->window();
    if (!window || !window->isExposed() || !item->isVisible())
        return false;
    QRectF place = item->mapRectToScene(item->boundingRect()) & QRectF(QPointF(), window->size());
    for (const QQuickItem *above = item->parentItem(); above; above = above->parentItem()) {
        if (above->clip())
            place &= above->mapRectToScene(above->boundingRect());
    }
    return !place.isEmpty() && std::ranges::none_of(covers, [&](const Cover *cover) { return cover->hides(item, place); });
}

} // namespace

// Whatever brings it back draws the window.
Task<> seen(QQuickItem *item)
{
    while (!isSeen(item)) {
        if (item->window())
            co_await emitted(item->window(), &QQuickWindow::afterAnimating);
        else
            co_await emitted(item, &QQuickItem::windowChanged);
    }
}

Cover::Cover(QQuickItem *parent) : QQuickItem(parent)
{
    covers << this;
}

Cover::~Cover()
{
    covers.removeOne(this);
}

bool Cover::hides(const QQuickItem *item, const QRectF &place) const
{
    if (!isVisible() || window() != item->window() || !mapRectToScene(boundingRect()).contains(place))
        return false;
    const auto own = pathTo(this);
    const auto others = pathTo(item);
    const auto [mine, other] = std::ranges::mismatch(own, others);
    if (mine == own.end() || other == others.end())
        return false;
    if ((*mine)->z() != (*other)->z())
        return (*mine)->z() > (*other)->z();
    const QList<QQuickItem *> siblings = (*mine)->parentItem()->childItems();
    return siblings.indexOf(*mine) > siblings.indexOf(*other);
}
