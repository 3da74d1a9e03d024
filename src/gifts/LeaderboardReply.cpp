#include "LeaderboardReply.h"

#include "base/Json.h"

namespace {

// The service may write whole numbers with a fraction.
std::optional<qint64> whole(const JsonRecord &json, const QString &key)
{
    json.number(key); // throws when it is a text
    return jsonInteger(json.value(key));
}

LeaderboardEntry readLeaderboardEntry(const QJsonValue &value)
{
    if (!value.isObject())
        JsonRecord::refuse("entries");
    const JsonRecord json(value.toObject());
    // These three aren't shown. But where one of them has a wrong type, the reply is written in another way than this
    // program knows, and the other values may mean something else, too.
    json.number("gift_count");
    json.text("level_badge");
    json.text("registration_type");
    return {.rank = whole(json, "rank").value_or(0),
            .userId = whole(json, "user_id").value_or(0),
            .displayName = json.text("display_name"),
            .totalCredits = whole(json, "total_credits").value_or(0),
            .giftLevel = whole(json, "gift_level").value_or(1),
            .levelNameAr = json.text("level_name_ar").trimmed(),
            .levelNameEn = json.text("level_name_en").trimmed(),
            .hasProfile = json.truth("has_profile"),
            .avatarKey = json.text("avatar_key")};
}

LeaderboardViewer readLeaderboardViewer(const JsonRecord &json)
{
    json.truth("in_top_list"); // not shown either
    return {.userId = whole(json, "user_id").value_or(0),
            .rank = whole(json, "rank").value_or(0),
            .isRanked = json.truth("is_ranked"),
            .isInTopTen = json.truth("in_top_ten"),
            .previousRank = whole(json, "previous_rank")};
}

} // namespace

LeaderboardReply readLeaderboardReply(const QJsonObject &json)
{
    const JsonRecord record(json);
    record.truth("enabled"); // nor are these two
    record.text("period");
    LeaderboardReply reply;
    if (record.has("entries") && !json["entries"].isArray())
        JsonRecord::refuse("entries");
    const QJsonArray entries = json["entries"].toArray();
    for (const auto &entry : entries)
        reply.entries << readLeaderboardEntry(entry);
    if (json["viewer"].isObject())
        reply.viewer = readLeaderboardViewer(JsonRecord(json["viewer"].toObject()));
    return reply;
}
