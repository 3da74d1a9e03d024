// The pattern that a premium member has chosen to lie behind his name: one of a hundred, ten drawings in ten colours
// each.
#pragma once

#include <QQuickPaintedItem>

class NameBackground : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(int number MEMBER m_number NOTIFY changed) // from 1 to 100
    Q_PROPERTY(double radius MEMBER m_radius NOTIFY changed)

public:
    static constexpr int count = 100;

    explicit NameBackground(QQuickItem *parent = nullptr);
    void paint(QPainter *painter) override;

Q_SIGNALS:
    void changed();

private:
    int m_number = 1;
    double m_radius = 0;
};
