// Knows the popups of a window, and since when each of them has stood in its place: what opens or moves under the
// pointer is hit by presses that were meant for something else. Menus are ready at once, as people know them by heart,
// and so is what somebody has just opened himself.
#pragma once

#include "base/Clock.h"

#include <QHash>
#include <QQuickItem>
#include <QQuickWindow>

#include <optional>

class OpenPopups
{
public:
    OpenPopups(QQuickWindow &window, const Clock &clock);

    // The child of the popups' layer to which the item belongs: a popup, or the shade below one. Null for what lies on
    // a page.
    static const QQuickItem *layerOf(const QQuickItem *item);
    static bool isPopup(const QQuickItem *layer);
    // All that can be seen, also while they come in or fade out, the uppermost last.
    static QList<QQuickItem *> visibleIn(const QQuickWindow &window);

    // The user has pressed something: what appears now, he has asked for.
    void expect();
    bool isAsked(const QQuickItem *layer);

    // Whether the item belongs to a popup, or to the shade below one, that nobody can have seen there yet, or that
    // is closing.
    bool isUnready(const QQuickItem *item);

    // Whether the item belongs to a popup that has come or moved since that time of the clock.
    bool isNewSince(Clock::Duration time, const QQuickItem *item) const;

private:
    struct Place {
        QPointF at;
        Clock::Duration since{};
        bool isAsked = false;
        bool hasOpened = false; // until then it still comes in
    };

    void look();

    QQuickWindow &m_window;
    const Clock &m_clock;
    QHash<const QQuickItem *, Place> m_places; // of those that can be seen
    std::optional<Clock::Duration> m_pressedAt;
    QObject m_listener;
};
