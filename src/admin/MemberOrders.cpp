#include "MemberOrders.h"

#include "admin/RoleTexts.h"
#include "base/Json.h"

static const RoomMember *find(const QList<RoomMember> &members, const RoomMember &wanted)
{
    const auto found = std::find_if(members.begin(), members.end(), [&](const RoomMember &each) {
        return wanted.googleId.isEmpty() ? each.displayName == wanted.displayName : each.googleId == wanted.googleId;
    });
    return found == members.end() ? nullptr : &*found;
}

Task<std::optional<bool>> MemberOrders::look(RoomMember member, Check isSo) const
{
    const auto members = co_await m_records.members();
    co_return members ? std::optional(isSo(find(*members, member))) : std::nullopt;
}

Task<Outcome> MemberOrders::change(QString action, RoomMember member, QJsonObject more, Check isSo, QString done) const
{
    Change change;
    change.tries = 2;
    change.looksWhenRefused = action == "remove";
    change.send = [this, action, member, more] { return m_calls.postMemberChange(action, member.displayName, more); };
    change.holds = [this, member, isSo] { return look(member, isSo); };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    co_return Outcome::of(m_ui, result, done, m_ui.text("error.update_failed"));
}

Task<Outcome> MemberOrders::update(RoomMember member, int role, Permissions permissions, QString actor) const
{
    QJsonObject more{{"target_google_id", member.googleId}, {"tp", role}, {"permissions", permissions.toInt()}};
    if (!actor.isEmpty())
        more.insert("actor_display_name", encodeB64Text(actor));
    const Check isSo = [role, permissions](const RoomMember *now) {
        return now && now->role == role &&
               effectiveMemberPermissions(*now) == normalizePermissionMask(role, permissions);
    };
    const QVariantMap values{{"name", member.displayName}, {"role", roleLabel(m_ui.texts, role)}};
    const QString done = role == member.role ? "admin.permissions_updated" : "participants.member.added";
    return change("update", member, more, isSo, m_ui.text(done, values));
}

// Others of the staff may have changed the member's rights meanwhile, or his role. So the present state is fetched
// first, and only those rights are changed in it that the user has changed.
Task<Outcome> MemberOrders::savePermissions(RoomMember member, Permissions before, Permissions wanted,
                                            QString actor) const
{
    const QVariantMap who{{"name", member.displayName}};
    const auto members = co_await m_records.members();
    if (!members)
        co_return Outcome::failed(m_ui.text("error.connection_error"));
    const RoomMember *now = find(*members, member);
    if (!now)
        co_return Outcome::failed(m_ui.text("admin.member_gone", who));
    if (now->role != member.role)
        co_return Outcome::failed(m_ui.text("admin.member_role_differs", who));
    const Permissions changed = before ^ wanted;
    const Permissions merged = (effectiveMemberPermissions(*now) & ~changed) | (wanted & changed);
    co_return co_await update(*now, now->role, merged, actor);
}

Task<Outcome> MemberOrders::enable(RoomMember member, bool isEnabled, qint64 userId) const
{
    const QJsonObject more = userId > 0 ? QJsonObject{{"target_user_id", QString::number(userId)}} : QJsonObject();
    const Check isSo = [isEnabled](const RoomMember *now) { return now && now->isActive == isEnabled; };
    const QString done = isEnabled ? "admin.member_enabled_success" : "admin.member_disabled_success";
    return change(isEnabled ? "enable" : "disable", member, more, isSo,
                  m_ui.text(done, {{"name", member.displayName}}));
}

static Task<std::optional<QStringList>> accountsNamed(RoomRecords records, QString name)
{
    const auto members = co_await records.members();
    if (!members)
        co_return std::nullopt;
    QStringList accounts;
    for (const RoomMember &member : *members) {
        if (member.displayName == name)
            accounts << member.googleId;
    }
    co_return accounts;
}

// The request is sent only once: the service would refuse a repeated one, and the user would believe that nobody was
// added. After a lost answer the list of members shows whether somebody was. As it may already have had another member
// of that name, the accounts are compared.
Task<Outcome> MemberOrders::add(QString name, QJsonObject more) const
{
    const auto before = co_await accountsNamed(m_records, name);
    Change change;
    change.send = [this, name, more] { return m_calls.postMemberChange("add_by_name", name, more); };
    change.holds = [this, name, before]() -> Task<std::optional<bool>> {
        const auto now = co_await accountsNamed(m_records, name);
        if (!before || !now)
            co_return std::nullopt;
        co_return std::any_of(now->begin(), now->end(), [&](const QString &each) { return !before->contains(each); });
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    co_return Outcome::of(m_ui, result, m_ui.text("admin.member_added_success", {{"name", name}}),
                          m_ui.text("error.update_failed"));
}

Task<Outcome> MemberOrders::remove(RoomMember member) const
{
    if (member.displayName.isEmpty())
        co_return Outcome::failed(m_ui.text("admin.member_name_empty"));
    const Check isGone = [](const RoomMember *now) { return !now; };
    const QJsonObject nothing;
    const QString done = m_ui.text("admin.member_removed_success", {{"name", member.displayName}});
    co_return co_await change("remove", member, nothing, isGone, done);
}

// After a lost answer the list shows to which account the member's login belongs now. For the staff's own login there
// is no such list, so the user is told that the result is unknown.
Task<Outcome> MemberOrders::moveLogin(std::optional<RoomMember> member, qint64 userId) const
{
    Change change;
    change.send = [this, member, userId] {
        return m_calls.postSwitchLogin(userId, member ? std::optional(member->displayName) : std::nullopt);
    };
    if (member) {
        // He is looked up by his name alone, as the account is what changes.
        change.holds = [this, name = RoomMember{.displayName = member->displayName}, before = member->googleId] {
            return look(name, [before](const RoomMember *now) { return now && now->googleId != before; });
        };
    }
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    if (!member && result.kind == ChangeResult::Unknown)
        co_return Outcome::failed(m_ui.text("admin.switch_login_unknown", {{"id", userId}}));
    const QString done = member ? m_ui.text("admin.switch_login_member_success", {{"name", member->displayName}})
                                : m_ui.text("admin.switch_login_success");
    co_return Outcome::of(m_ui, result, done, m_ui.text("error.update_failed"));
}
