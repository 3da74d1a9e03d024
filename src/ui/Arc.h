// A part of a circle's line with round ends, from the top clockwise.
#pragma once

#include <QQuickPaintedItem>

class Arc : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed)
    Q_PROPERTY(double stroke MEMBER m_stroke NOTIFY changed)
    Q_PROPERTY(double share MEMBER m_share NOTIFY changed) // of the whole circle

public:
    explicit Arc(QQuickItem *parent = nullptr);
    void paint(QPainter *painter) override;

Q_SIGNALS:
    void changed();

private:
    QColor m_color;
    double m_stroke = 2;
    double m_share = 1;
};
