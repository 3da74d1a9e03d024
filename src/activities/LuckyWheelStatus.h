// The lucky wheel as the service offers it: its prizes, its looks, and whether the user may spin.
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

    // The wheel only opens by itself for guests, who can sign in there, and for users who may spin.
    bool showsItself() const { return autoShowEnabled && (isGuest || canSpin); }

    bool operator==(const LuckyWheelStatus &) const = default;
};

// Reads a number of points, minutes or hours. Fractions are cut off, and a number beyond a limit becomes that limit.
int wheelNumber(const QJsonValue &value, int absent, int least = 0, int most = 1'000'000'000);
