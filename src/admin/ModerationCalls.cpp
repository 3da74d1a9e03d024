/*
 * Turns what the staff order into requests to the service and returns its replies, mostly unread.
 * inRoom() puts the session and the room into the JSON questions, and one of three small senders
 * picks the set of calls and whether the request may go out only once. The address is looked up
 * for each request, unless the object came from lasting(), which holds on to the addresses of that
 * moment. Names go out encoded, with one exception in postSwitchLogin().
 */
#include "ModerationCalls.h"

#include "base/Json.h"

// postBanUser() and postUnban() both send this word, so a ban is lifted under the same type under
// which it was ordered.
static QString nameOf(BanKind kind)
{
    return kind == BanKind::Ip ? "ip" : "device";
}

ModerationCalls ModerationCalls::lasting() const
{
    // Only the addresses are pinned; the ServiceApi is still shared and must outlive the copy. A
    // copy of a lasting object keeps the addresses that were pinned first.
    ModerationCalls calls(*this);
    calls.m_addresses = addresses();
    return calls;
}

QString ModerationCalls::matter(const QString &what) const
{
    // Room 12 and "records" give "room 12/records". The number is filled in first, as it can't
    // contain a % mark that the second arg() would take for a place to fill.
    return QStringLiteral("room %1/%2").arg(m_join.roomNumber).arg(what);
}

QJsonObject ModerationCalls::inRoom(QJsonObject question) const
{
    // insert() replaces an existing key, so the session and the room given here win over any in
    // the question.
    question.insert("session_token", m_join.sessionToken);
    question.insert("room_number", m_join.roomNumber);
    return question;
}

Task<std::optional<AdminPermissions>> ModerationCalls::fetchRolePermissions(int actorRole, int targetRole) const
{
    const QJsonObject question = inRoom({{"actor_tp", actorRole}, {"target_tp", targetRole}});
    const ApiReply reply = co_await m_api.postJson(addresses().buildApiUrl("get_admin_permissions"), question);
    if (!reply.isSuccess())
        co_return std::nullopt;
    try {
        // If "permissions" is missing or isn't an object, toObject() yields an empty one, and
        // readAdminPermissions() has to judge that. Its FailureError becomes the same empty result
        // as a failed request.
        co_return readAdminPermissions(reply.json["permissions"].toObject());
    } catch (const FailureError &) {
        co_return std::nullopt;
    }
}

Task<ApiReply> ModerationCalls::postManageMember(const ModerationTarget &target, int role) const
{
    return postToKitOnce("manage_member", {{"action", "add"},
                                           {"target_google_id", target.googleId},
                                           {"target_name", encodeB64Text(target.name)},
                                           {"tp", role}});
}

Task<ApiReply> ModerationCalls::postAddMute(const ModerationTarget &target, MuteType type, int minutes) const
{
    // To add a mute, the service wants an account's id even when there is none.
    QJsonObject question{{"action", "add"}, {"target_google_id", ""}, {"target_name", encodeB64Text(target.name)}};
    // A mute without end is ordered by leaving the key out; withoutEnd, which is 0, is never sent
    // as a number.
    if (minutes > 0)
        question.insert("duration_minutes", minutes);
    return postMute(target, type, question);
}

Task<ApiReply> ModerationCalls::removeMuteOnService(const ModerationTarget &target, MuteType type) const
{
    return postMute(target, type, {{"action", "remove"}});
}

// Serves both adding and removing. With an id such as "user_17" the account's id isn't inserted:
// an added mute then keeps the empty one from postAddMute(), and a removal has no such key, so the
// identity has to do.
Task<ApiReply> ModerationCalls::postMute(const ModerationTarget &target, MuteType type, QJsonObject question) const
{
    // In the records of some people their identity stands in place of this id.
    if (!target.googleId.isEmpty() && !target.googleId.startsWith("user_"))
        question.insert("target_google_id", target.googleId);
    question.insert("target_identity", target.identity);
    question.insert("mute_type", memberName(type));
    return postToKitOnce("manage_mute", question);
}

Task<ApiReply> ModerationCalls::postBanUser(const ModerationTarget &target, BanKind kind, int minutes) const
{
    // Unlike for a mute, each detail about the person that isn't known is left out instead of
    // being sent empty, except the name.
    QJsonObject question{{"ban_type", nameOf(kind)}, {"banned_name", encodeB64Text(target.name)}};
    if (!target.identity.isEmpty())
        question.insert("target_identity", target.identity);
    // The code of his address goes along only with an IP ban, even if it is known for a device
    // ban.
    if (kind == BanKind::Ip && !target.ipCode.isEmpty())
        question.insert("ip_code", target.ipCode);
    // Sent as a JSON number here, whereas postSwitchLogin() sends the same key as a string.
    if (target.userId)
        question.insert("target_user_id", *target.userId);
    if (!target.googleId.isEmpty())
        question.insert("target_google_id", target.googleId);
    if (minutes > 0)
        question.insert("duration_minutes", minutes);
    return postToKitOnce("ban_user", question);
}

Task<ApiReply> ModerationCalls::fetchParticipantUserInfo(const QString &identity) const
{
    // The one request to the older set of calls that goes without ServiceApi::once, as it changes
    // nothing. So postToKitOnce() can't be used for it.
    return m_api.postJson(addresses().buildKitUrl("get_user_info"), inRoom({{"target_identity", identity}}));
}

Task<ApiReply> ModerationCalls::postSendWarning(const QString &identity, int role, const QString &text) const
{
    // A warning that is given up too early is recorded, and nobody reads it.
    return postToKitOnce("send_warning", {{"target_identity", identity}, {"target_tp", role}, {"text", text}});
}

Task<ApiReply> ModerationCalls::post(const QString &call, const QJsonObject &question) const
{
    // This is no coroutine: inRoom() has copied the question before the function returns.
    return m_api.postJson(addresses().buildApiUrl(call), inRoom(question));
}

Task<ApiReply> ModerationCalls::postOnce(const QString &call, const QJsonObject &question) const
{
    // The default limit is spelled out only because `once` is the argument after it.
    return m_api.postJson(addresses().buildApiUrl(call), inRoom(question), ServiceApi::defaultLimit, ServiceApi::once);
}

Task<ApiReply> ModerationCalls::postToKitOnce(const QString &call, const QJsonObject &question) const
{
    return m_api.postJson(addresses().buildKitUrl(call), inRoom(question), ServiceApi::defaultLimit, ServiceApi::once);
}

// All parameters are taken by value, as the coroutine still needs `read` after the wait, when a
// caller's temporary objects may be gone.
Task<std::optional<bool>> ModerationCalls::look(QString call, Reading read, QJsonObject question) const
{
    const ApiReply reply = co_await post(call, question);
    // A failed request gives nothing without asking `read`, so that it isn't mistaken for a "no".
    // `read` may give nothing, too.
    co_return reply.isSuccess() ? read(reply.json) : std::nullopt;
}

Task<ApiReply> ModerationCalls::postFile(FileUpload upload) const
{
    // Form fields are text, so inRoom() can't serve here and the room's number is converted.
    // `upload` is a copy, and the caller's own doesn't gain these fields.
    upload.fields.emplace_back("session_token", m_join.sessionToken);
    upload.fields.emplace_back("room_number", QString::number(m_join.roomNumber));
    return m_api.postMultipartFile(upload);
}

Task<ApiReply> ModerationCalls::postGetAdminDashboard() const
{
    return post("get_admin_dashboard");
}

Task<ApiReply> ModerationCalls::postUnban(BanKind kind, qint64 ban) const
{
    return postOnce("unban", {{"ban_id", ban}, {"ban_type", nameOf(kind)}});
}

// Lifts a single record by its number. The other overload names a person and a type instead.
Task<ApiReply> ModerationCalls::removeMuteOnService(qint64 mute) const
{
    return postToKitOnce("manage_mute", {{"action", "remove"}, {"mute_id", mute}});
}

Task<ApiReply> ModerationCalls::postUpdateMute(qint64 mute, MuteType type) const
{
    // Only the type is sent, no new duration.
    return postToKitOnce("manage_mute", {{"action", "update"}, {"mute_id", mute}, {"mute_type", memberName(type)}});
}

Task<ApiReply> ModerationCalls::postGetActivityLog(int offset, int limit) const
{
    return post("get_room_activity_log", {{"offset", offset}, {"limit", limit}});
}

Task<ApiReply> ModerationCalls::postClearActivityLog() const
{
    // The question is empty, so the room number from inRoom() alone says whose log is meant.
    return postOnce("clear_activity_log", {});
}

Task<ApiReply> ModerationCalls::postDeleteAllReports() const
{
    // Despite its name this call also deletes; the action decides. Hence it is sent with
    // postOnce().
    return postOnce("get_admin_reports", {{"action", "delete_all"}});
}

Task<ApiReply> ModerationCalls::postMemberChange(const QString &action, const QString &name, QJsonObject more) const
{
    // Inserted after the caller's keys, so an "action" or "target_name" in `more` is overwritten.
    more.insert("action", action);
    more.insert("target_name", encodeB64Text(name));
    return postToKitOnce("manage_member", more);
}

Task<ApiReply> ModerationCalls::postSwitchLogin(qint64 userId, const std::optional<QString> &member) const
{
    // Whether there is a member decides the target, not whether he has a name: an empty name still
    // gives "member", just without "target_name" below.
    QJsonObject question{{"target_user_id", QString::number(userId)}, {"switch_target", member ? "member" : "master"}};
    // This call wants the name as it is, while all others want it encoded. A member who is known only by his account
    // has no name, and the service takes no empty one.
    if (member && !member->isEmpty())
        question.insert("target_name", *member);
    return postToKitOnce("switch_master_login", question);
}
