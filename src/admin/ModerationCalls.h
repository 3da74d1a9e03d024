// What the staff ask of the service: about single people, and about what it keeps of the room. It alone decides; what the
// room is told comes after.
//
// What changes something is sent once. See makeChange() for what to do when its answer is lost, and look() for how things
// stand then.
#pragma once

#include "admin/AdminPermissions.h"
#include "admin/ModerationTarget.h"
#include "base/Enumerations.h"
#include "services/Change.h"
#include "services/RefusalText.h"

enum class BanKind { Ip, Device };

class ModerationCalls
{
public:
    ModerationCalls(ServiceApi &api, const RoomJoin &join) : m_api(api), m_join(join) {}

    bool hasSession() const { return !m_join.sessionToken.isEmpty(); }

    // None when the service doesn't tell, or tells what can't be read.
    Task<AdminPermissions> fetchRolePermissions(int actorRole, int targetRole) const;

    // Also for another role than he has, or a lower one.
    Task<ApiReply> postManageMember(const ModerationTarget &target, int role) const;

    // Zero minutes are for ever.
    Task<ApiReply> postAddMute(const ModerationTarget &target, MuteType type, int minutes) const;
    Task<ApiReply> removeMuteOnService(const ModerationTarget &target, MuteType type) const;
    Task<ApiReply> postBanUser(const ModerationTarget &target, BanKind kind, int minutes) const;

    Task<ApiReply> fetchParticipantUserInfo(const QString &identity) const;

    Task<ApiReply> postSendWarning(const QString &identity, int role, const QString &text) const;

    // For the control panel. Bans and mutes are named by the service's own numbers.
    Task<ApiReply> postGetAdminDashboard() const;
    Task<ApiReply> postUnban(BanKind kind, qint64 ban) const;
    Task<ApiReply> removeMuteOnService(qint64 mute) const;
    Task<ApiReply> postUpdateMute(qint64 mute, MuteType type) const;
    Task<ApiReply> postGetActivityLog(int offset, int limit) const;
    Task<ApiReply> postClearActivityLog() const;
    Task<ApiReply> postDeleteAllReports() const;

    // Changes the room's list of members, where each is known by his name. `more` belongs to the action.
    Task<ApiReply> postMemberChange(const QString &action, const QString &name, QJsonObject more = {}) const;
    // Gives a login to another account: that of the member of that name, or else the service staff's own.
    Task<ApiReply> postSwitchLogin(qint64 userId, const std::optional<QString> &member) const;

    // Any other question about this room, any other change, and one with a file at an address of its own.
    Task<ApiReply> post(const QString &call, const QJsonObject &question = {}) const;
    Task<ApiReply> postOnce(const QString &call, const QJsonObject &question) const;
    Task<ApiReply> postFile(FileUpload upload) const;

    // What the service's answer to `call` says of how things stand. Nothing when it doesn't answer, or not this user.
    using Reading = std::function<std::optional<bool>(const QJsonObject &reply)>;
    Task<std::optional<bool>> look(QString call, Reading read, QJsonObject question = {}) const;
    const ServiceAddresses &addresses() const { return m_api.addresses(); }

private:
    QJsonObject inRoom(QJsonObject question) const;
    Task<ApiReply> postToKitOnce(const QString &call, const QJsonObject &question) const;
    Task<ApiReply> postMute(const ModerationTarget &target, MuteType type, QJsonObject question) const;

    ServiceApi &m_api;
    const RoomJoin &m_join;
};
