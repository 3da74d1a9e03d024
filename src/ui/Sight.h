// Whether somebody can see an item: what can't be seen shall not move.
#pragma once

#include "base/Task.h"

#include <QQuickItem>

// Waits until it can be seen: it isn't hidden, scrolled away, behind a Cover or in a minimised window.
Task<> seen(QQuickItem *item);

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
