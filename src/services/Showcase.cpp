#include "Showcase.h"

#include "base/Json.h"

#include <QRegularExpression>

namespace {

constexpr qint64 largest = 1'000'000'000'000'000; // nobody really has more, and a sum of several still fits

qint64 integer(const JsonRecord &json, const QString &key)
{
    return std::clamp(json.integer(key), -largest, largest);
}

std::optional<qint64> integerIfAny(const JsonRecord &json, const QString &key)
{
    return json.has(key) ? std::optional(integer(json, key)) : std::nullopt;
}

// Counts and balances. A negative one is taken for 0.
qint64 count(const JsonRecord &json, const QString &key, qint64 absent = 0)
{
    return std::clamp<qint64>(json.integer(key, absent), 0, largest);
}

std::optional<QString> textIfAny(const JsonRecord &json, const QString &key)
{
    return json.has(key) ? std::optional(json.text(key)) : std::nullopt;
}

// The service sends these numbers as texts, too.
qint64 looseCount(const JsonRecord &json, const QString &key)
{
    return std::clamp<qint64>(jsonInteger(json.value(key)).value_or(0), 0, largest);
}

template <typename Read>
auto listOf(const JsonRecord &json, const QString &key, Read read)
{
    QList<std::invoke_result_t<Read, JsonRecord>> list;
    const QJsonArray entries = json.list(key);
    for (const auto &entry : entries) {
        if (!entry.isObject())
            JsonRecord::refuse(key);
        list << read(JsonRecord(entry.toObject()));
    }
    return list;
}

ShowcasePrivacy readPrivacy(const JsonRecord &json)
{
    ShowcasePrivacy privacy;
    for (const auto &[key, flag] : ShowcasePrivacy::flags)
        privacy.*flag = json.truth(key, privacy.*flag);
    return privacy;
}

ShowcaseLevel readLevel(const JsonRecord &json)
{
    return {.level = int(std::min<qint64>(count(json, "level", 1), 9999)),
            .badge = json.text("badge", json.text("badge_slug", "bronze")),
            .badgeNameAr = json.text("badge_name_ar"),
            .badgeNameEn = json.text("badge_name_en"),
            .progress = std::clamp(json.number("progress"), 0.0, 1.0)};
}

RedemptionOption readOption(const JsonRecord &json)
{
    // Agreed: the number under the second name is for 100 credits, too.
    const QString rate = json.has("points_per_100_credits") ? "points_per_100_credits" : "points_per_credit";
    return {.type = json.text("type"),
            .enabled = jsonBool(json.value("enabled")),
            .feePercent = std::clamp<qint64>(json.integer("fee_percent"), 0, 100),
            .minNet = count(json, "min_net"),
            .pointsRate = std::clamp<qint64>(json.integer(rate, 1), 0, 1'000'000)};
}

ShowcaseUser readUser(const ServiceAddresses &addresses, const JsonRecord &json)
{
    return {.userId = looseCount(json, "user_id"),
            .displayName = json.text("display_name"),
            .picture = resolvePictureUrl(addresses, json.text("registration_type"), json.text("picture_url"))};
}

WallItem readWallItem(const JsonRecord &json)
{
    return {.thumbUrl = json.text("thumb_url").trimmed(),
            .animationSize = json.text("animation_size", "small"),
            .count = count(json, "count"),
            .totalNet = integerIfAny(json, "total_net")};
}

TopSupporter readSupporter(const JsonRecord &json)
{
    return {.displayName = json.text("display_name"),
            .giftCount = count(json, "gift_count"),
            .totalCredits = integerIfAny(json, "total_credits")};
}

LedgerEntry readLedgerEntry(const JsonRecord &json)
{
    return {.id = json.integer("id"),
            .type = json.text("type"),
            .giftId = integerIfAny(json, "gift_id"),
            .amount = integer(json, "amount"),
            .netAmount = integer(json, "net_amount"),
            .createdAt = json.text("created_at"),
            .notes = json.text("notes"),
            .thumbUrl = json.text("thumb_url").trimmed(),
            .animationSize = json.text("animation_size"),
            .creditsConverted = integerIfAny(json, "credits_converted"),
            .creditsReceived = integerIfAny(json, "credits_received"),
            .pointsReceived = count(json, "points_received"),
            .freezeUntil = json.text("freeze_until"),
            .senderDisplayName = textIfAny(json, "sender_display_name"),
            .receiverDisplayName = textIfAny(json, "receiver_display_name")};
}

template <typename Read>
auto pageOf(const JsonRecord &json, const QString &key, Read read)
{
    const QList entries = listOf(json, key, read);
    const qint64 total = count(json, "total");
    const double size = double(json.integer("limit", 20));
    const double seen = double(json.integer("page", 1)) * size;
    // Without a total, a full page may have another one behind it.
    return ShowcasePage<typename decltype(entries)::value_type>{
        .entries = entries,
        .total = total,
        .hasMore = json.has("total") ? seen < double(total) : double(entries.size()) >= size};
}

} // namespace

const std::array<ShowcasePrivacy::Flag, 7> ShowcasePrivacy::flags{{
    {"show_received_wall", &ShowcasePrivacy::showReceivedWall},
    {"show_sent_wall", &ShowcasePrivacy::showSentWall},
    {"show_top_supporters", &ShowcasePrivacy::showTopSupporters},
    {"show_values", &ShowcasePrivacy::showValues},
    {"show_level", &ShowcasePrivacy::showLevel},
    {"show_social_names", &ShowcasePrivacy::showSocialNames},
    {"show_on_leaderboard", &ShowcasePrivacy::showOnLeaderboard},
}};

QList<RedemptionOption> ShowcaseWallet::usualOptions()
{
    return {{.type = "gift", .enabled = true, .feePercent = 5, .minNet = 5000},
            {.type = "points", .enabled = true, .feePercent = 10, .minNet = 10'000}};
}

ShowcaseWallet readShowcaseWallet(const QJsonObject &wallet)
{
    const JsonRecord json(wallet);
    const qint64 earnings = count(json, "earnings_balance");
    const qint64 frozen = count(json, "frozen_earnings");
    const QJsonValue available = json.value("available_earnings");
    QList<RedemptionOption> options = listOf(json, "redemption", readOption);
    options.removeIf([](const RedemptionOption &option) { return option.type != "gift" && option.type != "points"; });
    return {.sendBalance = count(json, "send_balance"),
            .earningsBalance = earnings,
            .frozenEarnings = frozen,
            .availableEarnings =
                available.isDouble() ? count(json, "available_earnings") : std::max<qint64>(0, earnings - frozen),
            .redemptionOptions = options.isEmpty() ? ShowcaseWallet::usualOptions() : options};
}

ShowcaseSocial readShowcaseSocial(const ServiceAddresses &addresses, const QJsonObject &social)
{
    const JsonRecord json(social);
    const auto user = [&](const JsonRecord &entry) { return readUser(addresses, entry); };
    return {.followerCount = looseCount(json, "follower_count"),
            .likeCount = looseCount(json, "like_count"),
            .isFollowing = json.truth("is_following"),
            .isLiked = json.truth("is_liked"),
            .canInteract = json.truth("can_interact"),
            .namesVisible = json.truth("names_visible"),
            .followers = listOf(json, "followers", user),
            .likers = listOf(json, "likers", user)};
}

ShowcaseProfile readShowcaseProfile(const ServiceAddresses &addresses, const QJsonObject &reply)
{
    const JsonRecord json(reply);
    const JsonRecord stats(json.object("stats"));
    ShowcaseProfile profile{.userId = looseCount(json, "user_id"),
                            .displayName = json.text("display_name"),
                            .isOwner = json.truth("is_owner"),
                            .registrationType = json.text("registration_type"),
                            .receivedCount = count(stats, "received_count"),
                            .receivedNet = count(stats, "received_net"),
                            .uniqueSenders = count(stats, "unique_senders"),
                            .privacyApplied = readPrivacy(JsonRecord(json.object("privacy_applied"))),
                            .receivedWall = listOf(json, "received_wall", readWallItem),
                            .sentWall = listOf(json, "sent_wall", readWallItem),
                            .topSupporters = listOf(json, "top_supporters", readSupporter),
                            .receivedHidden = json.truth("received_hidden"),
                            .social = readShowcaseSocial(addresses, json.object("social"))};
    profile.picture = resolvePictureUrl(addresses, profile.registrationType, json.text("picture_url"));
    if (json.has("level"))
        profile.level = readLevel(JsonRecord(json.object("level")));
    if (json.has("privacy_settings"))
        profile.privacySettings = readPrivacy(JsonRecord(json.object("privacy_settings")));
    if (json.has("wallet"))
        profile.wallet = readShowcaseWallet(json.object("wallet"));
    return profile;
}

ShowcasePage<ShowcaseUser> readUserListPage(const ServiceAddresses &addresses, const QJsonObject &reply)
{
    return pageOf(JsonRecord(reply), "users", [&](const JsonRecord &entry) { return readUser(addresses, entry); });
}

ShowcasePage<LedgerEntry> readLedgerPage(const QJsonObject &reply)
{
    return pageOf(JsonRecord(reply), "entries", readLedgerEntry);
}

QString resolvePictureUrl(const ServiceAddresses &addresses, const QString &registrationType, const QString &picture)
{
    const QString type = registrationType.trimmed().toUpper();
    if (type != "P" && type != "R")
        return {};
    const QString name = picture.trimmed();
    static const QRegularExpression builtIn("^a\\d{1,2}$", QRegularExpression::CaseInsensitiveOption);
    if (name.startsWith("http://") || name.startsWith("https://"))
        return name;
    if (builtIn.match(name).hasMatch())
        return name.toLower();
    return name.isEmpty() ? addresses.serviceOrigin() + "/profile/images/default-avatar.png"
                          : addresses.profilePhoto(QUrl::toPercentEncoding(name));
}
