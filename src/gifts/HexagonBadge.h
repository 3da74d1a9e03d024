// A medal: a hexagon on its tip, filled from the top to the foot.
#pragma once

#include <QQuickPaintedItem>

class HexagonBadge : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QList<QColor> colors MEMBER m_colors NOTIFY changed)

public:
    explicit HexagonBadge(QQuickItem *parent = nullptr);
    void paint(QPainter *painter) override;

Q_SIGNALS:
    void changed();

private:
    QList<QColor> m_colors;
};
