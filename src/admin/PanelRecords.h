// What the service keeps of a room, as its staff read it in the control panel: bans, mutes, visits, and what other staff did.
//
// Each reader takes what it can: a value of an unexpected type is absent, and what isn't used is not looked at.
#pragma once

#include "admin/ModerationCalls.h"
#include "base/Translations.h"
#include "room/MuteStatus.h"

#include <QDateTime>

struct BanRecord {
    BanKind kind;
    qint64 id = 0;
    qint64 userId = 0; // of who was banned by his device, where the service tells it
    QString code = {}; // of the account, or of the network
    QString name = {}; // of the one who was banned; empty when his account is gone
    QString country = {};
    QString bannedBy = {};
    QString createdAt = {};
    QDateTime expiresAt = {}; // invalid: for ever

    qint64 key() const { return id; }
    bool isOf(qint64 user, const QString &itsCode) const;
    bool operator==(const BanRecord &) const = default;
};
// Of the dashboard's part "bans". This and the next two tell nothing when they can't be read.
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
    QDateTime expiresAt = {}; // invalid: for ever

    qint64 key() const { return id; }
    bool operator==(const MuteRecord &) const = default;
};
std::optional<QList<MuteRecord>> readMuteRecords(const Translations &texts, const QJsonValue &section);

// From what somebody is muted by all of them together, each for the longest time
MuteStatus muteStatusOf(const QList<MuteRecord> &mutes, qint64 userId, const QString &googleId, const QDateTime &now);

// As the service counts them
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

// What one of the staff did
struct AdminActionReport {
    QString actorCode = {};
    QString actorName = {};
    QString action = {};
    QString actionText = {};
    QString targetName = {}; // empty without one
    QString oldValue = {};
    QString newValue = {};
    QString details = {};
    QString createdAt = {};
    QString formattedDate = {};

    QString key() const { return createdAt + action + actorCode + targetName + newValue; }
    bool operator==(const AdminActionReport &) const = default;
};
AdminActionReport readAdminActionReport(const Translations &texts, const QJsonObject &json);

// Somebody on the room's list of members and staff
struct RoomMember {
    QString googleId = {}; // empty for who has no such account
    QString displayName = {};
    int role = 0;
    std::optional<Permissions> permissions = {}; // his own; else those of his role
    bool isActive = true;

    QString key() const { return googleId + u'\n' + displayName; }
    bool operator==(const RoomMember &) const = default;
};
std::optional<QList<RoomMember>> readRoomMembers(const QJsonValue &section); // and the staff; none without name and account
Permissions effectiveMemberPermissions(const RoomMember &member);
