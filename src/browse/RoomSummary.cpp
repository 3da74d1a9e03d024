/*
 * Reads a room from JSON, writes it back, and derives what a card shows of it. The writer uses the
 * spelling of the keys that the reader looks for first. A null text stands for an absent value and
 * is written as a JSON null, while an empty text stays a text.
 */
#include "RoomSummary.h"

#include "base/JsonRecord.h"
#include "ui/Theme.h"

#include <QVariant>

// Returns a null text for an empty one, as that means "no colour" in a RoomSummary.
static QString colorText(const QJsonValue &value)
{
    // Going through QVariant also accepts a colour that was sent as a number;
    // QJsonValue::toString() would give an empty text for it.
    const QString text = value.toVariant().toString().trimmed();
    return text.isEmpty() ? QString() : text;
}

QColor RoomSummary::roomPremiumTextColor() const
{
    if (!isPremiumStyled())
        return {};
    const QColor color = parseHexColor(premiumTextColor);
    // A missing or unreadable text colour is replaced by one that the theme picks for the room's
    // own colour.
    return color.isValid() ? color : Theme::textOn(roomPremiumColor());
}

// The comparison is exact and relies on readRoomSummary(), which has trimmed the description.
QString RoomSummary::cardDescription() const
{
    // "Public room", in either language, tells nothing about this one.
    const bool isWorthShowing = isPremium() && description != "غرفة عامة" && description != "Public room";
    return isWorthShowing ? description : QString();
}

RoomSummary readRoomSummary(const QJsonObject &json)
{
    const JsonRecord room(json);
    // These keys come in two spellings.
    const auto either = [&](const char *key, const char *otherwise) {
        // When both spellings are present, the one with underscores wins. When neither is, the
        // second is looked up and the value counts as absent, which makes maxParticipants 50.
        return QString::fromLatin1(room.has(key) ? key : otherwise);
    };
    return {
        .roomNumber = room.integer(either("room_number", "roomNumber")),
        .roomName = room.text(either("room_name", "roomName")),
        .description = room.text("description").trimmed(),
        .roomImageUrl = room.text(either("room_image_url", "roomImageUrl")),
        .isLocked = room.truth(either("is_locked", "isLocked")),
        .maxParticipants = room.integer(either("max_participants", "maxParticipants"), 50),
        .ownerName = room.text("owner_name"),
        .premium = room.integer("is_premium"),
        .premiumColor = colorText(room.value("premium_color")),
        .premiumTextColor = colorText(room.value("premium_text_color")),
        .countryCode = room.text("country_code"),
        .onlineCount = room.integer(either("online_count", "onlineCount")),
    };
}

QJsonObject roomSummaryToJson(const RoomSummary &room)
{
    const auto optional = [](const QString &text) { return text.isNull() ? QJsonValue() : QJsonValue(text); };
    return {
        {"room_number", room.roomNumber},
        {"room_name", room.roomName},
        {"description", room.description},
        {"room_image_url", optional(room.roomImageUrl)},
        {"is_locked", room.isLocked},
        {"max_participants", room.maxParticipants},
        {"owner_name", room.ownerName},
        {"is_premium", room.premium},
        {"premium_color", optional(room.premiumColor)},
        {"premium_text_color", optional(room.premiumTextColor)},
        {"country_code", optional(room.countryCode)},
        {"online_count", room.onlineCount},
    };
}
