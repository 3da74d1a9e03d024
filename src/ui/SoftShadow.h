// A soft shadow under the box that it fills: `SoftShadow { anchors.fill: parent }` in a Rectangle. It is drawn from
// coloured points, without a picture, so each row of a list can have one.
#pragma once

#include <QQuickItem>

class SoftShadow : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed)   // at its darkest
    Q_PROPERTY(double radius MEMBER m_radius NOTIFY changed) // of the box's corners
    Q_PROPERTY(double blur MEMBER m_blur NOTIFY changed)     // how far it reaches
    Q_PROPERTY(double drop MEMBER m_drop NOTIFY changed)     // how far below the box it lies

public:
    explicit SoftShadow(QQuickItem *parent = nullptr);

Q_SIGNALS:
    void changed();

protected:
    void geometryChange(const QRectF &now, const QRectF &before) override;
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

private:
    QColor m_color = QColor(0, 0, 0, 30);
    double m_radius = 12;
    double m_blur = 12;
    double m_drop = 3;
};
