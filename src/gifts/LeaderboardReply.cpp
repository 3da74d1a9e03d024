#include "LeaderboardReply.h"

namespace {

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
    return {.rank = json.integer("rank"),
            .userId = json.integer("user_id"),
            .displayName = json.text("display_name"),
            .totalCredits = json.integer("total_credits"),
            .giftLevel = json.integer("gift_level", 1),
            .levelNameAr = json.text("level_name_ar").trimmed(),
            .levelNameEn = json.text("level_name_en").trimmed(),
            .hasProfile = json.truth("has_profile"),
            .avatarKey = json.text("avatar_key")};
}

LeaderboardViewer readLeaderboardViewer(const JsonRecord &json)
{
    json.truth("in_top_list"); // not shown either
    return {.userId = json.integer("user_id"),
            .rank = json.integer("rank"),
            .isRanked = json.truth("is_ranked"),
            .isInTopTen = json.truth("in_top_ten"),
            .previousRank = json.has("previous_rank") ? std::optional(json.integer("previous_rank")) : std::nullopt};
}

} // namespace

LeaderboardReply readLeaderboardReply(const QJsonObject &json)
{
    const JsonRecord record(json);
    record.truth("enabled"); // nor are these two
    record.text("period");
    LeaderboardReply reply;
    const QJsonArray entries = record.list("entries");
    for (const auto &entry : entries)
        reply.entries << readLeaderboardEntry(entry);
    if (json["viewer"].isObject())
        reply.viewer = readLeaderboardViewer(JsonRecord(json["viewer"].toObject()));
    return reply;
}
