// The parts of the wheel. Each is painted once and then only rotated, which costs little.
#pragma once

#include "activities/LuckyWheelStatus.h"

#include <QQuickPaintedItem>

// The wheel's face. The first segment begins at the top, the others follow clockwise.
class LuckyWheelPainter : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(LuckyWheelStatus status MEMBER m_status NOTIFY changed)
    Q_PROPERTY(QString fontFamily MEMBER m_fontFamily NOTIFY changed)

public:
    explicit LuckyWheelPainter(QQuickItem *parent = nullptr);
    void paint(QPainter *painter) override;

Q_SIGNALS:
    void changed();

private:
    LuckyWheelStatus m_status;
    QString m_fontFamily;
};

// The triangle above the wheel that points at the result.
class WheelPointerPainter : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed)

public:
    explicit WheelPointerPainter(QQuickItem *parent = nullptr);
    void paint(QPainter *painter) override;

Q_SIGNALS:
    void changed();

private:
    QColor m_color;
};
