#include "MuteStatus.h"

#include "base/Json.h"
#include "base/JsonRecord.h"
#include "base/Times.h"

const std::array<MuteStatus::Kind, 4> MuteStatus::kinds{{
    {&MuteStatus::chat, "chat"},
    {&MuteStatus::mic, "mic"},
    {&MuteStatus::camera, "camera"},
    {&MuteStatus::privateChat, "private"},
}};

static QString flagKey(const MuteStatus::Kind &kind)
{
    return QStringLiteral("is_%1_muted").arg(QLatin1String(kind.name));
}

static QString expiryKey(const MuteStatus::Kind &kind)
{
    return QStringLiteral("%1_expires_at").arg(QLatin1String(kind.name));
}

std::optional<MuteStatus> readMuteStatusReply(const QJsonObject &reply)
{
    if (reply.contains("error") || reply["success"] != QJsonValue(true))
        return std::nullopt;
    try {
        const JsonRecord record(reply);
        MuteStatus status;
        status.mutedBy = record.text("muted_by");
        for (const auto &kind : MuteStatus::kinds) {
            const bool isLoose = kind.mute == &MuteStatus::privateChat;
            const QString flag = flagKey(kind);
            status.*kind.mute = {.isOn = isLoose ? jsonBool(reply[flag]) : record.truth(flag),
                                 .expiresAt = parseFlexibleDateTime(reply[expiryKey(kind)])};
        }
        return status;
    } catch (const FailureError &) {
        return std::nullopt;
    }
}

std::optional<MuteStatus> readMuteMetadata(const QString &metadata)
{
    const QJsonObject json = decodeJson(metadata.toUtf8()).toObject();
    bool tells = false;
    MuteStatus status;
    for (const auto &kind : MuteStatus::kinds) {
        const QJsonValue flag = json[flagKey(kind)];
        tells |= !flag.isUndefined();
        status.*kind.mute = {.isOn = jsonBool(flag),
                             .expiresAt = parseFlexibleDateTime(json[expiryKey(kind)])};
    }
    return tells ? std::optional(status) : std::nullopt;
}

static Mute longer(const Mute &first, const Mute &second)
{
    if (!first.isOn || !second.isOn)
        return first.isOn ? first : second.isOn ? second : Mute();
    if (!first.expiresAt.isValid() || !second.expiresAt.isValid())
        return {.isOn = true};
    return first.expiresAt > second.expiresAt ? first : second;
}

MuteStatus mergeMuteStatus(const MuteStatus &first, const MuteStatus &second)
{
    MuteStatus merged;
    merged.mutedBy = first.mutedBy.isEmpty() ? second.mutedBy : first.mutedBy;
    for (const auto &kind : MuteStatus::kinds)
        merged.*kind.mute = longer(first.*kind.mute, second.*kind.mute);
    return merged;
}
