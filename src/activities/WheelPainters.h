// What the wheel is drawn from. Each is painted once; then it is only turned.
#pragma once

#include "activities/LuckyWheelStatus.h"

#include <QQuickPaintedItem>

// Its face: the first segment begins at the top, the others follow clockwise.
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

// The triangle that points down at it.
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
