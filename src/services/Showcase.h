// Somebody's showcase, with the gifts that he was given, as the service tells it, and the pages of its lists. A reply
// with a value of an unexpected type is refused as a whole.
//
// Credits are what the user knows as coins. `Net` is what the receiver earns of a gift's price, or what is left of a
// redemption after its fee.
#pragma once

#include "base/JsonRecord.h"
#include "services/ServiceAddresses.h"

#include <QDateTime>
#include <QObject>

#include <array>

// What of his showcase somebody shows to others.
struct ShowcasePrivacy {
    bool showReceivedWall = true;
    bool showSentWall = false;
    bool showTopSupporters = true;
    bool showValues = false;
    bool showLevel = true;
    bool showSocialNames = false;
    bool showOnLeaderboard = true;

    struct Flag {
        const char *key; // as the service writes it
        bool ShowcasePrivacy::*flag;
    };
    static const std::array<Flag, 7> flags;

    bool operator==(const ShowcasePrivacy &) const = default;
};

struct ShowcaseLevel {
    Q_GADGET
    Q_PROPERTY(int level MEMBER level)
    Q_PROPERTY(QString badge MEMBER badge)
    Q_PROPERTY(double progress MEMBER progress)

public:
    int level = 1;
    QString badge = "bronze";
    QString badgeNameAr = {};
    QString badgeNameEn = {};
    double progress = 0; // to the next one, from 0 to 1
};

// One way to turn earnings into something.
struct RedemptionOption {
    QString type = {}; // "gift" or "points"
    bool enabled = false;
    qint64 feePercent = 0;
    qint64 minNet = 0;
    qint64 pointsRate = 1; // for 100 credits

    bool operator==(const RedemptionOption &) const = default;
};

struct ShowcaseWallet {
    qint64 sendBalance = 0;
    qint64 earningsBalance = 0;
    qint64 frozenEarnings = 0; // held back for some days
    qint64 availableEarnings = 0;
    QList<RedemptionOption> redemptionOptions = usualOptions();

    static QList<RedemptionOption> usualOptions();
    bool operator==(const ShowcaseWallet &) const = default;
};

struct ShowcaseUser {
    Q_GADGET
    Q_PROPERTY(double userId MEMBER userId)
    Q_PROPERTY(QString displayName MEMBER displayName)
    Q_PROPERTY(QString picture MEMBER picture)

public:
    qint64 userId = 0;
    QString displayName = {};
    QString picture = {}; // as Avatars knows them; empty for who can have none
};

struct ShowcaseSocial {
    qint64 followerCount = 0;
    qint64 likeCount = 0;
    bool isFollowing = false;
    bool isLiked = false;
    bool canInteract = false;
    bool namesVisible = false;
    QList<ShowcaseUser> followers = {}; // the latest ones
    QList<ShowcaseUser> likers = {};
};

// A gift on a wall, with how often it came.
struct WallItem {
    QString thumbUrl = {};
    QString animationSize = "small";
    qint64 count = 0;
    std::optional<qint64> totalNet = {};
};

struct TopSupporter {
    QString displayName = {};
    qint64 giftCount = 0;
    std::optional<qint64> totalCredits = {};
};

struct ShowcaseProfile {
    qint64 userId = 0;
    QString displayName = {};
    bool isOwner = false;
    QString registrationType = {}; // "P", "R" or empty
    QString picture = {};
    std::optional<ShowcaseLevel> level = {};
    qint64 receivedCount = 0;
    qint64 receivedNet = 0;
    qint64 uniqueSenders = 0;
    ShowcasePrivacy privacyApplied = {}; // what this viewer may see
    std::optional<ShowcasePrivacy> privacySettings = {}; // what the owner has set; only he gets it
    std::optional<ShowcaseWallet> wallet = {}; // the owner's
    QList<WallItem> receivedWall = {};
    QList<WallItem> sentWall = {};
    QList<TopSupporter> topSupporters = {};
    bool receivedHidden = false;
    ShowcaseSocial social = {};
};

// One movement of somebody's credits.
struct LedgerEntry {
    qint64 id = 0;
    QString type = {};
    std::optional<qint64> giftId = {};
    qint64 amount = 0;
    qint64 netAmount = 0;
    QString createdAt = {};
    QString notes = {};
    QString thumbUrl = {};
    QString animationSize = {};
    std::optional<qint64> creditsConverted = {};
    std::optional<qint64> creditsReceived = {};
    qint64 pointsReceived = 0;
    QString freezeUntil = {};
    std::optional<QString> senderDisplayName = {};
    std::optional<QString> receiverDisplayName = {};
};

template <typename Entry>
struct ShowcasePage {
    QList<Entry> entries = {};
    qint64 total = 0; // of all pages
    bool hasMore = false;
};

// All throw FailureError.
ShowcaseProfile readShowcaseProfile(const ServiceAddresses &addresses, const QJsonObject &reply);
ShowcaseWallet readShowcaseWallet(const QJsonObject &wallet);
ShowcaseSocial readShowcaseSocial(const ServiceAddresses &addresses, const QJsonObject &social);
ShowcasePage<ShowcaseUser> readUserListPage(const ServiceAddresses &addresses, const QJsonObject &reply);
ShowcasePage<LedgerEntry> readLedgerPage(const QJsonObject &reply);

// The picture of an account of this type ("P" or "R"; others have none): an address, or the name of a built-in avatar.
QString resolvePictureUrl(const ServiceAddresses &addresses, const QString &registrationType, const QString &picture);
