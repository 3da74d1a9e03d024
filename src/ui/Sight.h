// Whether somebody can see an item: what can't be seen shall not move.
#pragma once

#include "base/Task.h"

#include <QQuickItem>

// Waits until it can be seen: it isn't hidden, scrolled away, behind a Cover, in a minimised window or in one behind
// others. Not all systems tell of the last, so a window that its user has left for another program's comes to rest after
// a minute without news. He may have it beside the other.
Task<> seen(QQuickItem *item);

// Something begins to move that he hasn't seen yet.
void tellNews();

// The same for animations that the views' engine runs, a second late at most:
//
//     Eye { id: eye; anchors.fill: parent }
//     NumberAnimation on x { paused: running && !eye.seen }
class Eye : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool seen READ isSeen NOTIFY changed)

public:
    explicit Eye(QQuickItem *parent = nullptr);

    bool isSeen() const { return m_isSeen; }

Q_SIGNALS:
    void changed();

private:
    Task<> look();

    bool m_isSeen = false;
    Scope m_flow;
};

// Lies over others so that nothing is seen of them: `Cover { anchors.fill: parent }` in whatever does that.
class Cover : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT

public:
    explicit Cover(QQuickItem *parent = nullptr);
    ~Cover() override;

    // Whether that part of the item's window is behind this.
    bool hides(const QQuickItem *item, const QRectF &place) const;
};
