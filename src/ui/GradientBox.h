// A box with round corners, filled with a gradient and, where wanted, with circles that its edges cut.
#pragma once

#include <QQuickItem>

class QPainter;
class QPainterPath;

class GradientBox : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QList<QColor> colors MEMBER m_colors NOTIFY changed)
    Q_PROPERTY(Direction direction MEMBER m_direction NOTIFY changed)
    Q_PROPERTY(double radius MEMBER m_radius NOTIFY changed)
    Q_PROPERTY(bool flatBottom MEMBER m_flatBottom NOTIFY changed) // round at the top only
    Q_PROPERTY(QColor borderColor MEMBER m_borderColor NOTIFY changed)
    Q_PROPERTY(double borderWidth MEMBER m_borderWidth NOTIFY changed)
    Q_PROPERTY(QVariantList circles MEMBER m_circles NOTIFY changed) // of {x, y, size, color, soft}, by their centres

public:
    enum Direction {
        Diagonal, // from the upper left corner to the lower right one
        CounterDiagonal,
        Vertical,
        Horizontal,
        Around,   // in a circle around the middle
        Outwards, // from the middle to the corners
    };
    Q_ENUM(Direction)

    explicit GradientBox(QQuickItem *parent = nullptr);

Q_SIGNALS:
    void changed();

protected:
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

private:
    void paint(QPainter &painter) const;
    QPainterPath outline(double margin) const;
    QBrush fill() const;

    QList<QColor> m_colors;
    Direction m_direction = Diagonal;
    double m_radius = 0;
    bool m_flatBottom = false;
    QColor m_borderColor;
    double m_borderWidth = 0;
    QVariantList m_circles;
};
