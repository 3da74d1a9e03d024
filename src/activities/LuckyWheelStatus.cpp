/*
 * Turns the service's JSON reply into the values that the wheel shows and the flow in LuckyWheel
 * decides by. Missing fields get defaults and numbers are brought into range here, so the users of
 * a status needn't check them again.
 */
#include "LuckyWheelStatus.h"

#include "base/Colors.h"
#include "base/Json.h"

static bool isTrue(const QJsonValue &value)
{
    // Strict: the text "true" or the number 1 doesn't count, so a malformed reply grants nothing.
    return value == QJsonValue(true);
}

static QColor wheelHexColour(const QJsonValue &value, QRgb absent)
{
    // fromRgb() ignores the alpha bits, so a default such as 0xFFFFFF is opaque.
    return parseColor(value.toString(), QColor::fromRgb(absent));
}

int wheelNumber(const QJsonValue &value, int absent, int least, int most)
{
    // Clamped as 64 bits before the cast, so 5000000000 becomes the upper limit instead of
    // overflowing.
    return int(std::clamp<qint64>(jsonInteger(value).value_or(absent), least, most));
}

LuckyWheelStatus::LuckyWheelStatus(const QJsonObject &reply)
{
    const bool isOffered = isTrue(reply["success"]) && isTrue(reply["enabled"]);
    isGuest = isOffered && isTrue(reply["is_guest"]);
    canSpin = isOffered && isTrue(reply["can_spin"]);
    // Unlike the flags above, this one is on unless the service sends false.
    autoShowEnabled = reply["room_auto_show_enabled"] != QJsonValue(false);
    autoShowAfter = std::chrono::minutes(wheelNumber(reply["room_auto_show_minutes"], 15, 1, 1440));

    const QJsonObject campaign = reply["campaign"].toObject();
    description = jsonText(campaign["description"]).trimmed();
    wheelBackgroundColor = wheelHexColour(campaign["wheel_bg_color"], 0xFFFFFF);
    wheelBorderColor = wheelHexColour(campaign["wheel_border_color"], 0x378FC3);
    pointerColor = wheelHexColour(campaign["pointer_color"], 0xFF5722);
    buttonColor = wheelHexColour(campaign["button_color"], 0x378FC3);
    spinCooldownHours = wheelNumber(campaign["spin_cooldown_hours"], 24, 1, 168);
    segments = jsonList(reply["segments"], [](const QJsonObject &segment) {
        return LuckyWheelSegment{.prizePoints = wheelNumber(segment["prize_points"], 0),
                                 .color = wheelHexColour(segment["color"], 0x378FC3)};
    });
}
