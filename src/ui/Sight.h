// Whether somebody can see an item: what can't be seen shall not move.
#pragma once

#include "base/Task.h"

#include <QQuickItem>

// Waits until the item can be seen: it isn't hidden, scrolled away, behind a Cover or in a minimised window. No system
// with a compositor tells whether other windows cover ours. So a window whose user works in another program counts as
// hidden after a minute without news; until then he may have it beside the other. After three minutes without mouse and
// keyboard nobody is there. With `isWatched` neither counts: cameras, for example, are watched for long.
Task<> seen(QQuickItem *item, bool isWatched = false);

// To be called when something begins to move that the user hasn't seen yet.
void reportNewMovement();

// The same for animations that the views' engine runs, a second late at most:
//
//     Eye { id: eye; anchors.fill: parent }
//     NumberAnimation on x { paused: running && !eye.seen }
class Eye : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool seen READ isSeen NOTIFY changed)
    Q_PROPERTY(bool watched MEMBER m_isWatched WRITE setWatched NOTIFY changed) // `isWatched` above

public:
    explicit Eye(QQuickItem *parent = nullptr);

    bool isSeen() const { return m_isSeen; }
    void setWatched(bool watched);

Q_SIGNALS:
    void changed();

private:
    Task<> look();

    bool m_isSeen = false;
    bool m_isWatched = false;
    Scope m_flow;
};

// Tells that its parent hides everything below: `Cover { anchors.fill: parent }`.
class Cover : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT

public:
    explicit Cover(QQuickItem *parent = nullptr);
    ~Cover() override;

    // Whether this part of the item's window is hidden by the Cover.
    bool hides(const QQuickItem *item, const QRectF &place) const;
};
