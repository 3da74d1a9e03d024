// The lucky wheel as the service offers it: what can be won, how it looks, and whether the user may spin.
#pragma once

#include <QColor>
#include <QJsonObject>
#include <QQmlEngine>

#include <chrono>

struct LuckyWheelSegment {
    int prizePoints = 0;
    QColor color;

    bool operator==(const LuckyWheelSegment &) const = default;
};

class LuckyWheelStatus
{
    Q_GADGET
    QML_VALUE_TYPE(luckyWheelStatus)
    Q_PROPERTY(bool isGuest MEMBER isGuest)
    Q_PROPERTY(bool canSpin MEMBER canSpin)
    Q_PROPERTY(QString description MEMBER description)
    Q_PROPERTY(QColor wheelBackgroundColor MEMBER wheelBackgroundColor)
    Q_PROPERTY(QColor wheelBorderColor MEMBER wheelBorderColor)
    Q_PROPERTY(QColor pointerColor MEMBER pointerColor)
    Q_PROPERTY(QColor buttonColor MEMBER buttonColor)

public:
    LuckyWheelStatus() = default;
    explicit LuckyWheelStatus(const QJsonObject &reply);

    bool isGuest = false;
    bool canSpin = false;
    bool autoShowEnabled = false;
    std::chrono::minutes autoShowAfter{15};

    QString description;
    QColor wheelBackgroundColor;
    QColor wheelBorderColor;
    QColor pointerColor;
    QColor buttonColor;
    int spinCooldownHours = 24;
    QList<LuckyWheelSegment> segments;

    // It comes by itself to those who have something to do there.
    bool showsItself() const { return autoShowEnabled && (isGuest || canSpin); }

    bool operator==(const LuckyWheelStatus &) const = default;
};

// Points, minutes and hours: a fraction is cut off, and what is out of bounds becomes the next number within.
int wheelNumber(const QJsonValue &value, int absent, int least = 0, int most = 1'000'000'000);
