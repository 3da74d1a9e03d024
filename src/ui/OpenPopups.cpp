/*
 * Keeps a record of the visible popups of one window: where each stands, since when, and whether
 * the user asked for it. look() renews the record after the animations of each frame, and
 * isAsked() and isUnready() renew it before they answer, while isNewSince() reads what the last
 * look left. expect() notes the time of a press, with which look() compares a popup's arrival.
 */
#include "OpenPopups.h"

#include <algorithm>

using namespace std::chrono_literals;

static constexpr Clock::Duration timeToSee = 400ms;
static constexpr Clock::Duration timeToAnswer = 300ms; // what comes later, nobody takes for the answer to his press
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

QList<QQuickItem *> OpenPopups::visibleIn(const QQuickWindow &window)
{
    QList<QQuickItem *> popups;
    const QList<QQuickItem *> pages = window.contentItem()->childItems();
    for (const QQuickItem *page : pages) {
        if (page->inherits("QQuickOverlay"))
            popups << page->childItems();
    }
    popups.removeIf([](const QQuickItem *layer) { return !layer->isVisible() || !isPopup(layer); });
    return popups;
}

void OpenPopups::expect()
{
    const auto note = [this] { m_pressedAt = m_clock.elapsed(); };
    note();
    // The second note runs once the present handler is done, so the time spent on making the popup
    // doesn't use up timeToAnswer.
    QMetaObject::invokeMethod(&m_listener, note, Qt::QueuedConnection); // a large dialog takes its time to be made
}

bool OpenPopups::isAsked(const QQuickItem *layer)
{
    look();
    return m_places.value(layer).isAsked;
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
        const Place place = m_places.value(popup);
        // A popup that isn't opened is either closing, which hasOpened tells, or still coming in,
        // when only one that was asked for counts as ready.
        if (!popup->parent()->property("opened").toBool())
            return place.hasOpened || !place.isAsked;
        const bool isKnown = place.isAsked || popup->parent()->inherits("QQuickMenu");
        // An unasked dialog first seen at 1000 ms is unready until 1400 ms; a move at 1300 ms
        // makes that 1700 ms.
        return !isKnown && m_clock.elapsed() - place.since < timeToSee;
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
    // Built anew, so a popup that has gone loses its record and counts as new when it comes back.
    QHash<const QQuickItem *, Place> places;
    const QList<QQuickItem *> popups = visibleIn(m_window);
    for (const QQuickItem *layer : popups) {
        const bool isThere = m_places.contains(layer);
        Place place = m_places.value(layer);
        const QPointF at = layer->mapToScene({});
        // Measured from the recorded place, not from the last look, so small steps add up: of
        // steps of 3 pixels, the third restarts the time.
        if (!isThere || (at - place.at).manhattanLength() >= reach) {
            place.at = at;
            place.since = m_clock.elapsed();
            // What opens by itself has no `focus`.
            if (!isThere || place.hasOpened)
                place.isAsked = m_pressedAt && place.since - *m_pressedAt < timeToAnswer &&
                                layer->parent()->property("focus").toBool();
        }
        // Stays set from then on. Until then, moves of the entry keep the first verdict on
        // isAsked.
        place.hasOpened |= layer->parent()->property("opened").toBool();
        places.insert(layer, place);
    }
    m_places = std::move(places);
}
