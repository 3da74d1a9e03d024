// Where a panel goes that opens beside the thing that was tapped.
#pragma once

#include <QQmlEngine>
#include <QQuickItem>

class FloatingPlace : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(double panelWidth READ panelWidth CONSTANT)

public:
    static double panelWidth() { return 300; }

    // The place of what was tapped, in `window`'s coordinates, or of the nearest thing around it that has a
    // place. Nothing when all of it fills the window.
    Q_INVOKABLE static QRectF findAnchorBox(const QQuickItem *anchor, const QQuickItem *window);

    Q_INVOKABLE static double maxFloatingPanelHeight(const QSizeF &window);

    // The panel's upper left corner. Without an anchor it stands in the middle.
    Q_INVOKABLE static QPointF anchoredPanelOffset(const QRectF &anchorBox, double panelHeight,
                                                   const QSizeF &window);
};
