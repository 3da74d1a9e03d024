/*
 * Reads, ages and merges mutes by looping over one table, whose rows pair a member of MuteStatus
 * with the service's name for it. Both readers build their JSON keys from that name and share
 * readMute(), but differ in how they take the flags. A mute that is off never keeps an end here,
 * so equal states also compare as equal.
 */
#include "MuteStatus.h"

#include "base/Json.h"
#include "base/JsonRecord.h"
#include "base/Times.h"

// The last number is the row's own index, so a row that moves needs a new one.
const std::array<MuteStatus::Kind, 4> MuteStatus::kinds{{
    {&MuteStatus::chat, "chat", 0},
    {&MuteStatus::mic, "mic", 1},
    {&MuteStatus::camera, "camera", 2},
    {&MuteStatus::privateChat, "private", 3},
}};

QList<MuteStatus::Kind> MuteStatus::kindsNamed(const QString &name)
{
    QList<Kind> named;
    for (const Kind &kind : kinds) {
        if (name == QLatin1String(kind.name) || name == "all")
            named.append(kind);
    }
    return named;
}

QString MuteStatus::Kind::flag() const
{
    return QStringLiteral("is_%1_muted").arg(QLatin1String(name));
}

MuteStatus MuteStatus::at(const QDateTime &now) const
{
    MuteStatus status = *this;
    for (const Kind &kind : kinds) {
        // An invalid end means no end, so such a mute stays on. An end equal to `now` is already
        // over.
        if (Mute &mute = status.*kind.mute; mute.expiresAt.isValid() && mute.expiresAt <= now)
            mute = {};
    }
    return status;
}

static Mute readMute(const QJsonObject &json, const MuteStatus::Kind &kind, bool isOn)
{
    const QString end = QStringLiteral("%1_expires_at").arg(QLatin1String(kind.name));
    return isOn ? Mute{.isOn = true, .expiresAt = parseFlexibleDateTime(json[end])} : Mute();
}

std::optional<MuteStatus> readMuteStatusReply(const QJsonObject &reply)
{
    // Only the boolean true counts as success, not 1 or "true", and an error text outweighs it.
    if (!reply["error"].toString().isEmpty() || reply["success"] != QJsonValue(true))
        return std::nullopt;
    try {
        const JsonRecord record(reply);
        MuteStatus status;
        status.mutedBy = record.text("muted_by");
        for (const auto &kind : MuteStatus::kinds) {
            // The service sends this one as a number or a text, too.
            const bool isPrivate = kind.mute == &MuteStatus::privateChat;
            const bool isOn = isPrivate ? jsonBool(reply[kind.flag()]) : record.truth(kind.flag());
            status.*kind.mute = readMute(reply, kind, isOn);
        }
        return status;
    } catch (const FailureError &) {
        // One failed read discards the kinds already read, too.
        return std::nullopt;
    }
}

MuteStatus readMuteFlags(const QJsonObject &json)
{
    MuteStatus status;
    for (const auto &kind : MuteStatus::kinds)
        status.*kind.mute = readMute(json, kind, jsonBool(json[kind.flag()]));
    return status;
}

static Mute longer(const Mute &first, const Mute &second)
{
    if (!first.isOn || !second.isOn)
        return first.isOn ? first : second.isOn ? second : Mute();
    // A mute without an end outlasts one until 15:30.
    if (!first.expiresAt.isValid() || !second.expiresAt.isValid())
        return {.isOn = true};
    return first.expiresAt > second.expiresAt ? first : second;
}

MuteStatus mergeMuteStatus(const MuteStatus &first, const MuteStatus &second)
{
    MuteStatus merged;
    // One name serves all kinds: the first's, even where the second's mute wins.
    merged.mutedBy = first.mutedBy.isEmpty() ? second.mutedBy : first.mutedBy;
    for (const auto &kind : MuteStatus::kinds)
        merged.*kind.mute = longer(first.*kind.mute, second.*kind.mute);
    return merged;
}
