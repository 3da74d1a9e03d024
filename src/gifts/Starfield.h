// The still night sky behind the leaderboard.
#pragma once

#include <QQuickPaintedItem>

class Starfield : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT

public:
    explicit Starfield(QQuickItem *parent = nullptr) : QQuickPaintedItem(parent) { setAntialiasing(true); }
    void paint(QPainter *painter) override;
};
