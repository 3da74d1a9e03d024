// The service's records of a room, which its staff read in the control panel: bans, mutes, visits,
// members, and what the staff did.
//
// Readers are lenient: a value with an unexpected type counts as missing, and unused values aren't checked.
#pragma once

#include "admin/ModerationCalls.h"
#include "base/Translations.h"
#include "room/MuteStatus.h"

#include <QDateTime>

struct BanRecord {
    BanKind kind;
    qint64 id = 0;
    qint64 userId = 0; // the account of somebody whose device is banned, if the service tells it
    QString code = {}; // the account's `googleId`, or what the service calls the network
    QString name = {}; // the banned person; empty when his account no longer exists
    QString country = {};
    QString bannedBy = {};
    QString createdAt = {};
    QDateTime expiresAt = {}; // invalid: without an end

    qint64 key() const { return id; }
    bool isOf(qint64 user, const QString &itsCode) const;
    bool operator==(const BanRecord &) const = default;
};
// Reads the dashboard's part "bans". Like the next two readers, it returns nothing when the part can't be read.
std::optional<QList<BanRecord>> readBanRecords(const Translations &texts, const QJsonValue &section, BanKind kind);

struct MuteRecord {
    qint64 id = 0;
    qint64 userId = 0;
    QString googleId = {};
    QString displayName = {};
    MuteType type = MuteType::All;
    QString reason = {};
    QString mutedBy = {};
    QString createdAt = {};
    QDateTime expiresAt = {}; // invalid: without an end

    qint64 key() const { return id; }
    bool operator==(const MuteRecord &) const = default;
};
std::optional<QList<MuteRecord>> readMuteRecords(const Translations &texts, const QJsonValue &section);

// What somebody is muted from when all his mutes are taken together, with the latest end for each kind
MuteStatus muteStatusOf(const QList<MuteRecord> &mutes, qint64 userId, const QString &googleId, const QDateTime &now);

// How many mutes are in force, as the service counts them
struct MuteStats {
    qint64 active = 0, chat = 0, mic = 0, camera = 0, privateChat = 0;
};
MuteStats readMuteStats(const QJsonObject &json);

struct OnlineUser {
    qint64 userId = 0;
    QString displayName = {};
    QString ipCode = {};
    QString googleId = {};
    QString country = {};
    QString durationText = {};
    int role = 0;

    qint64 key() const { return userId; }
    bool operator==(const OnlineUser &) const = default;
};
OnlineUser readOnlineUser(const Translations &texts, const QJsonObject &json);

// One visit
struct ActivityLogEntry : OnlineUser {
    QString enteredAt = {};
    bool isOnline = false;

    QString key() const { return QString::number(userId) + u' ' + enteredAt; }
    bool operator==(const ActivityLogEntry &) const = default;
};
ActivityLogEntry readActivityLogEntry(const Translations &texts, const QJsonObject &json);

// Something that a member of the staff did
struct AdminActionReport {
    QString actorCode = {};
    QString actorName = {};
    QString action = {};
    QString actionText = {};
    QString targetName = {}; // empty when it concerned nobody
    QString oldValue = {};
    QString newValue = {};
    QString details = {};
    QString createdAt = {};
    QString formattedDate = {};

    QString key() const { return createdAt + action + actorCode + targetName + newValue; }
    bool operator==(const AdminActionReport &) const = default;
};
AdminActionReport readAdminActionReport(const Translations &texts, const QJsonObject &json);

// An entry of the room's list of members and staff
struct RoomMember {
    QString googleId = {}; // empty when he has no such account
    QString displayName = {};
    int role = 0;
    std::optional<Permissions> permissions = {}; // his own rights; without any he has those of his role
    bool isActive = true;

    QString key() const { return googleId + u'\n' + displayName; }
    bool operator==(const RoomMember &) const = default;
};
// Includes the staff, and leaves out entries with neither name nor account.
std::optional<QList<RoomMember>> readRoomMembers(const QJsonValue &section);
Permissions effectiveMemberPermissions(const RoomMember &member);
