/*
 * Turns the service's JSON into the records that the control panel shows. The readers of whole
 * lists go through readList, which tells a section that can't be read (nothing) from an empty one
 * (an empty list), and they build each row with a reader for one entry. Nothing is kept between
 * calls. Two functions work on finished records instead: muteStatusOf sums up one person's mutes,
 * and effectiveMemberPermissions works out a member's rights.
 */
#include "PanelRecords.h"

#include "base/Json.h"
#include "base/Times.h"

// The service writes this text for a name or a country that it doesn't know.
static const QString serviceUnknown = QStringLiteral("غير معروف");

// Treats an empty text and the service's placeholder alike, so the caller decides what stands for
// both: an empty text to leave the thing out, or a translated word to show.
static QString known(const QJsonValue &value, const QString &absent)
{
    const QString text = jsonText(value).trimmed();
    return text.isEmpty() || text == serviceUnknown ? absent : text;
}

// A missing list counts as empty; anything else than a list gives nothing.
template <typename Read>
static auto readList(const QJsonValue &section, const char *name, Read read)
{
    // Indexing a value that isn't an object gives an undefined one, just like a missing list. So
    // the section is checked as well; otherwise a broken section would read as a room without bans
    // or mutes.
    const QJsonValue list = section[QLatin1String(name)];
    return section.isObject() && isListOrAbsent(list) ? std::optional(jsonList(list, read)) : std::nullopt;
}

static BanRecord readBanRecord(const Translations &texts, const QJsonObject &json, BanKind kind)
{
    BanRecord ban{.kind = kind,
                  .id = jsonInteger(json["id"]).value_or(0),
                  .country = known(json["country"], {}),
                  .bannedBy = jsonText(json["banned_by_name"]).trimmed(),
                  .createdAt = jsonText(json["created_at"]),
                  .expiresAt = parseFlexibleDateTime(json["expires_at"])};
    // A network ban gets no account: `userId` stays 0, so isOf() can match it by its code alone.
    if (kind == BanKind::Ip) {
        ban.code = jsonText(json["ip_code"]);
        ban.name = jsonText(json["banned_name"]).trimmed();
    } else {
        ban.userId = jsonInteger(json["user_id"]).value_or(0);
        ban.code = jsonText(json["google_id"]);
        ban.name = known(json["display_name"], texts.text("common.unknown"));
    }
    return ban;
}

std::optional<QList<BanRecord>> readBanRecords(const Translations &texts, const QJsonValue &section, BanKind kind)
{
    // Both lists are in the same section, so whoever needs both kinds reads it once for each.
    return readList(section, kind == BanKind::Ip ? "ip_bans" : "device_bans",
                    [&](const QJsonObject &ban) { return readBanRecord(texts, ban, kind); });
}

static MuteRecord readMuteRecord(const Translations &texts, const QJsonObject &json)
{
    // A missing or unknown "mute_type" becomes MuteType::All, and a missing id becomes 0, which
    // isSamePerson never takes for an account.
    return {.id = jsonInteger(json["id"]).value_or(0),
            .userId = jsonInteger(json["user_id"]).value_or(0),
            .googleId = jsonText(json["google_id"]),
            .displayName = known(json["display_name"], texts.text("common.unknown")),
            .type = memberNamed<MuteType>(jsonText(json["mute_type"])).value_or(MuteType::All),
            .reason = jsonText(json["reason"]).trimmed(),
            .mutedBy = jsonText(json["muted_by_name"]),
            .createdAt = jsonText(json["created_at"]),
            .expiresAt = parseFlexibleDateTime(json["expires_at"])};
}

std::optional<QList<MuteRecord>> readMuteRecords(const Translations &texts, const QJsonValue &section)
{
    return readList(section, "mutes", [&](const QJsonObject &mute) { return readMuteRecord(texts, mute); });
}

// People are compared by their account or its code, never by name: any number of people can have the same.
static bool isSamePerson(qint64 userId, qint64 otherId, const QString &code, const QString &otherCode)
{
    // An id of 0 means that the account is missing, so two zeros must not match: 0 and 0 are
    // decided by the codes, while 7 and 7 are the same person whatever the codes are.
    return (userId > 0 && userId == otherId) || (isRealCode(code) && code == otherCode);
}

bool BanRecord::isOf(qint64 user, const QString &itsCode) const
{
    return isSamePerson(userId, user, code, itsCode);
}

// Spreads each of his mutes over the kinds that it covers, takes it as it stands at `now`, and
// merges it into the sum. Somebody without a matching mute gets a default MuteStatus.
MuteStatus muteStatusOf(const QList<MuteRecord> &mutes, qint64 userId, const QString &googleId, const QDateTime &now)
{
    MuteStatus all;
    for (const MuteRecord &mute : mutes) {
        if (!isSamePerson(mute.userId, userId, mute.googleId, googleId))
            continue;
        // Each mute gets a status of its own, because writing straight into `all` would let the
        // last one in the list win: after a mute until 12:00, one until 10:00 would shorten it.
        MuteStatus one;
        for (const auto &kind : MuteStatus::kindsNamed(memberName(mute.type)))
            one.*kind.mute = {.isOn = true, .expiresAt = mute.expiresAt};
        all = mergeMuteStatus(all, one.at(now));
    }
    return all;
}

MuteStats readMuteStats(const QJsonObject &json)
{
    // A missing count reads as 0, so the caller can't tell it from a real zero.
    const auto count = [&](const char *key) { return jsonInteger(json[QLatin1String(key)]).value_or(0); };
    return {.active = count("active"),
            .chat = count("chat_mutes"),
            .mic = count("mic_mutes"),
            .camera = count("camera_mutes"),
            .privateChat = count("private_mutes")};
}

OnlineUser readOnlineUser(const Translations &texts, const QJsonObject &json)
{
    // The country gets this word too, unlike in a ban, where an unknown country stays empty.
    const QString unknown = texts.text("common.unknown");
    return {.userId = jsonInteger(json["user_id"]).value_or(0),
            .displayName = known(json["display_name"], unknown),
            .ipCode = jsonText(json["ip_code"]),
            .googleId = jsonText(json["google_id"]),
            .country = known(json["country"], unknown),
            .durationText = jsonText(json["duration_text"]),
            .role = int(jsonInteger(json["tp"]).value_or(0))};
}

ActivityLogEntry readActivityLogEntry(const Translations &texts, const QJsonObject &json)
{
    // The person and the visit are in one flat object. The values go by position, with the
    // OnlineUser base first, so keep them in the order of the fields.
    return {readOnlineUser(texts, json), jsonText(json["entered_at"]), jsonBool(json["is_online"])};
}

AdminActionReport readAdminActionReport(const Translations &texts, const QJsonObject &json)
{
    // An unknown actor is named as unknown, since somebody must have acted. An unknown target
    // stays empty, which means that the action concerned nobody.
    return {.actorCode = jsonText(json["actor_google_id_code"]),
            .actorName = known(json["actor_name"], texts.text("common.unknown")),
            .action = jsonText(json["action"]),
            .actionText = jsonText(json["action_text"]),
            .targetName = known(json["target_name"], {}),
            .oldValue = jsonText(json["old_value_text"]),
            .newValue = jsonText(json["new_value_text"]),
            .details = jsonText(json["details"]),
            .createdAt = jsonText(json["created_at"]),
            .formattedDate = jsonText(json["formatted_date"])};
}

static std::optional<RoomMember> readRoomMember(const QJsonObject &json)
{
    // The list keeps the role of a disabled member as "stored_tp", while his "tp" is 0.
    RoomMember member{.googleId = jsonText(json["google_id"]).trimmed(),
                      .displayName = jsonText(json["display_name"]).trimmed(),
                      .role = int(jsonInteger(json["stored_tp"]).value_or(jsonInteger(json["tp"]).value_or(0)))};
    // Without a mask `permissions` stays unset, which is not the same as a mask of 0: unset means
    // the defaults of his role.
    if (const auto mask = jsonInteger(json["permissions"]))
        member.permissions = readPermissions(member.role, *mask);
    // A member counts as active if the value is missing, null, true or 1. Anything else, such as
    // 0, false or the text "1", makes him inactive.
    const QJsonValue active = json["is_active"];
    member.isActive = active.isNull() || active.isUndefined() || active == QJsonValue(true) || active == QJsonValue(1);
    // key() consists of these two texts, so entries without both would all share one key.
    return member.googleId.isEmpty() && member.displayName.isEmpty() ? std::nullopt : std::optional(member);
}

std::optional<QList<RoomMember>> readRoomMembers(const QJsonValue &section)
{
    // Both lists must be readable, because half of them would pass for the whole room. The staff
    // come first.
    const auto staff = readList(section, "admins", readRoomMember),
               members = readList(section, "members", readRoomMember);
    return staff && members ? std::optional(*staff + *members) : std::nullopt;
}

Permissions effectiveMemberPermissions(const RoomMember &member)
{
    return normalizePermissionMask(member.role, member.permissions.value_or(defaultPermissionMask(member.role)));
}
