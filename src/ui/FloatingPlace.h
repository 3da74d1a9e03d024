// Where a panel opens that belongs to something the user has clicked.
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

    // The place of the clicked item in `window`'s coordinates, or that of the nearest item around it that has a size.
    // Nothing when that item fills the window.
    Q_INVOKABLE static QRectF findAnchorBox(const QQuickItem *anchor, const QQuickItem *window);

    Q_INVOKABLE static double maxFloatingPanelHeight(const QSizeF &window);
    // How high a panel can become that keeps its upper edge.
    Q_INVOKABLE static double roomBelow(double top, const QSizeF &window);

    // The panel's upper left corner. Without an anchor it stands in the middle.
    Q_INVOKABLE static QPointF anchoredPanelOffset(const QRectF &anchorBox, double panelHeight, const QSizeF &window);
};
