#include "OpenPopups.h"

#include <algorithm>

using namespace std::chrono_literals;

static constexpr Clock::Duration timeToSee = 400ms;
static constexpr double reach = 8; // who aims at something still hits it when it has moved less

OpenPopups::OpenPopups(QQuickWindow &window, const Clock &clock) : m_window(window), m_clock(clock)
{
    QObject::connect(&window, &QQuickWindow::afterAnimating, &m_listener, [this] { look(); });
}

const QQuickItem *OpenPopups::layerOf(const QQuickItem *item)
{
    while (item && item->parentItem() && !item->parentItem()->inherits("QQuickOverlay"))
        item = item->parentItem();
    return item && item->parentItem() ? item : nullptr;
}

bool OpenPopups::isPopup(const QQuickItem *layer)
{
    return layer->parent() && layer->parent()->inherits("QQuickPopup");
}

bool OpenPopups::isUnready(const QQuickItem *item)
{
    const QQuickItem *layer = layerOf(item);
    if (!layer)
        return false;
    look();
    const auto isNew = [this](const QQuickItem *popup) {
        if (!isPopup(popup) || !popup->isVisible())
            return false;
        if (!popup->parent()->property("opened").toBool())
            return true;
        return !popup->parent()->inherits("QQuickMenu") && m_clock.elapsed() - m_places.value(popup).since < timeToSee;
    };
    if (isPopup(layer))
        return isNew(layer);
    const QList<QQuickItem *> layers = layer->parentItem()->childItems();
    return std::ranges::any_of(
        layers, [&](const QQuickItem *each) { return isNew(each) && each->parent()->property("modal").toBool(); });
}

bool OpenPopups::isNewSince(Clock::Duration time, const QQuickItem *item) const
{
    const QQuickItem *layer = layerOf(item);
    return layer && isPopup(layer) && m_places.value(layer).since >= time;
}

void OpenPopups::look()
{
    QHash<const QQuickItem *, Place> places;
    const QList<QQuickItem *> pages = m_window.contentItem()->childItems();
    for (const QQuickItem *page : pages) {
        if (!page->inherits("QQuickOverlay"))
            continue;
        const QList<QQuickItem *> layers = page->childItems();
        for (const QQuickItem *layer : layers) {
            if (!layer->isVisible() || !isPopup(layer))
                continue;
            const Place now{layer->mapToScene({}), m_clock.elapsed()};
            const auto before = m_places.constFind(layer);
            const bool hasStood = before != m_places.constEnd() && (now.at - before->at).manhattanLength() < reach;
            places.insert(layer, hasStood ? *before : now);
        }
    }
    m_places = std::move(places);
}
