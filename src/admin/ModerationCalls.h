// The requests that staff send to the service, about single people and about the room's records. The service alone
// decides; the room is told afterwards.
//
// Requests that change something are sent once. makeChange() deals with lost answers, and look() finds
// out how things stand then.
#pragma once

#include "admin/AdminPermissions.h"
#include "admin/ModerationTarget.h"
#include "base/Enumerations.h"
#include "services/Change.h"
#include "services/RefusalText.h"

enum class BanKind { Ip, Device }; // the service lists a banned device under its owner's `googleId`

constexpr int withoutEnd = 0; // in place of a mute's or a ban's minutes

class ModerationCalls
{
public:
    ModerationCalls(ServiceApi &api, const RoomJoin &join) : m_api(api), m_join(join) {}

    // For what goes on after the user has left the room: a room can have servers of its own, and these calls still go
    // there when the program has turned to another one's.
    ModerationCalls lasting() const;

    bool hasSession() const { return !m_join.sessionToken.isEmpty(); }

    // For AccountChanges: what is changed in this room. The panel's records are "records" and all that begins with it.
    QString matter(const QString &what) const;

    // Nothing when the service doesn't answer, or its answer can't be read.
    Task<std::optional<AdminPermissions>> fetchRolePermissions(int actorRole, int targetRole) const;

    // Gives the person a role, also when he has none yet, or a higher one.
    Task<ApiReply> postManageMember(const ModerationTarget &target, int role) const;

    Task<ApiReply> postAddMute(const ModerationTarget &target, MuteType type, int minutes) const;
    Task<ApiReply> removeMuteOnService(const ModerationTarget &target, MuteType type) const;
    Task<ApiReply> postBanUser(const ModerationTarget &target, BanKind kind, int minutes) const;

    Task<ApiReply> fetchParticipantUserInfo(const QString &identity) const;

    Task<ApiReply> postSendWarning(const QString &identity, int role, const QString &text) const;

    // For the control panel. Bans and mutes are identified by the service's own numbers.
    Task<ApiReply> postGetAdminDashboard() const;
    Task<ApiReply> postUnban(BanKind kind, qint64 ban) const;
    Task<ApiReply> removeMuteOnService(qint64 mute) const;
    Task<ApiReply> postUpdateMute(qint64 mute, MuteType type) const;
    Task<ApiReply> postGetActivityLog(int offset, int limit) const;
    Task<ApiReply> postClearActivityLog() const;
    Task<ApiReply> postDeleteAllReports() const;

    // Changes the room's list of members, on which people are identified by their names. `more` holds what the
    // action needs beside that.
    Task<ApiReply> postMemberChange(const QString &action, const QString &name, QJsonObject more = {}) const;
    // Moves a login to another account: that of the named member, or without a name that of the service's own staff.
    Task<ApiReply> postSwitchLogin(qint64 userId, const std::optional<QString> &member) const;

    // Other requests about this room: one that only reads, one that changes something, and one with a file.
    Task<ApiReply> post(const QString &call, const QJsonObject &question = {}) const;
    Task<ApiReply> postOnce(const QString &call, const QJsonObject &question) const;
    Task<ApiReply> postFile(FileUpload upload) const;

    // Reads from the service's answer to `call` whether something is so. Nothing when the service doesn't
    // answer, or refuses this user.
    using Reading = std::function<std::optional<bool>(const QJsonObject &reply)>;
    Task<std::optional<bool>> look(QString call, Reading read, QJsonObject question = {}) const;
    const ServiceAddresses &addresses() const { return m_addresses ? *m_addresses : m_api.addresses(); }

private:
    QJsonObject inRoom(QJsonObject question) const;
    // "Kit" is the older of the service's two sets of calls (services/ServiceAddresses.h).
    Task<ApiReply> postToKitOnce(const QString &call, const QJsonObject &question) const;
    Task<ApiReply> postMute(const ModerationTarget &target, MuteType type, QJsonObject question) const;

    ServiceApi &m_api;
    RoomJoin m_join; // a copy: a dialog that fades out outlives the stay
    std::optional<ServiceAddresses> m_addresses;
};
