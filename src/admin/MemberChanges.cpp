#include "MemberChanges.h"

#include "admin/NewMember.h"
#include "admin/PermissionEditor.h"
#include "admin/RoleChanges.h"
#include "admin/RoleTexts.h"
#include "base/Json.h"
#include "base/Numbers.h"
#include "ui/Theme.h"

using enum Permission;

namespace {

constexpr Permissions giveStaffRoles = CanAddAdmin | CanAddFemaleAdmin | CanAddBlueAdmin | CanAddSuperAdmin |
                                       CanDemoteToMember | CanChangeToAdmin | CanChangeToFemaleAdmin |
                                       CanChangeToBlueAdmin | CanChangeToSuperAdmin;
constexpr Permissions addAnybody = CanAddMember | CanAddAdmin | CanAddFemaleAdmin | CanAddBlueAdmin | CanAddSuperAdmin;

} // namespace

bool MemberChanges::mayAdd() const
{
    return m_session.localUser().localRole() >= roles::master || m_session.localUser().hasPermissionBit(addAnybody);
}

bool MemberChanges::mayGiveRoles(const AdminPermissions &permissions) const
{
    const bool hasAny = std::any_of(roleChanges().begin(), roleChanges().end(),
                                    [&](const RoleChange &change) { return permissions.*change.needs; });
    return hasAny || m_session.localUser().hasPermissionBit(giveStaffRoles | CanAddMember);
}

QVariantList MemberChanges::entries(const RoomMember &member, const AdminPermissions &permissions,
                                    bool canSwitchLogin) const
{
    const LocalUser &user = m_session.localUser();
    const bool isMaster = user.localRole() >= roles::master;
    const bool hasRights = permissions != AdminPermissions();
    QVariantList entries;
    const auto add = [&](bool isAllowed, const char *id, const char *icon, const QColor &color) {
        if (isAllowed)
            entries << QVariantMap{
                {"id", id}, {"icon", icon}, {"iconColor", color}, {"text", m_ui.text(QLatin1String("admin.") + id)}};
    };
    const bool isStaff = member.role >= roles::admin && member.role <= roles::root;
    const bool hasLogin = member.role >= roles::member && member.role <= roles::greenSupervisor;
    add(canSwitchLogin && hasLogin, "switch_login_button", "swap-horiz", 0xD4A017);
    for (const RoleChange &change : roleChanges()) {
        add(change.inPanel && permissions.*change.needs && change.fits(member.role), change.inPanel,
            change.role == roles::member ? "remove-moderator" : "shield",
            change.role == roles::member ? Theme::warningColor() : Theme::roleColor(change.role));
    }
    const bool mayRemove = hasRights && (isMaster || user.hasPermissionBit(CanKick));
    const bool mayGiveRights = (hasRights || canSwitchLogin) && (isMaster || user.hasPermissionBit(giveStaffRoles));
    add(mayGiveRights && isStaff, "edit_permissions", "tune", 0x667EEA);
    add(mayRemove && member.isActive, "disable_member", "person-off", Theme::warningColor());
    add(hasRights && mayGiveRoles(permissions) && !member.isActive, "enable_member", "how-to-reg",
        Theme::successColor());
    add(mayRemove, "remove_from_list", "person-remove", Theme::dangerColor());
    return entries;
}

void MemberChanges::choose(const RoomMember &member, const QString &entry)
{
    const auto change = std::find_if(roleChanges().begin(), roleChanges().end(),
                                     [&](const RoleChange &each) { return entry == QLatin1String(each.inPanel); });
    if (change != roleChanges().end())
        changeMemberRole(member, change->role);
    else if (entry == "edit_permissions")
        m_flows.run(editMemberPermissions(member));
    else if (entry == "switch_login_button")
        switchLogin(member);
    else if (entry == "remove_from_list")
        removeMember(member);
    else
        setMemberEnabled(member, entry == "enable_member");
}

static const RoomMember *find(const QList<RoomMember> &members, const RoomMember &wanted)
{
    const auto found = std::find_if(members.begin(), members.end(), [&](const RoomMember &each) {
        return wanted.googleId.isEmpty() ? each.displayName == wanted.displayName : each.googleId == wanted.googleId;
    });
    return found == members.end() ? nullptr : &*found;
}

Task<std::optional<bool>> MemberChanges::look(RoomMember member, Check isSo) const
{
    const auto members = co_await m_records.members();
    co_return members ? std::optional(isSo(find(*members, member))) : std::nullopt;
}

Task<Outcome> MemberChanges::change(QString action, RoomMember member, QJsonObject more, Check isSo, QString done)
{
    Change change;
    change.tries = 2;
    change.looksWhenRefused = action == "remove";
    change.send = [this, action, member, more] {
        return m_actions.calls().postMemberChange(action, member.displayName, more);
    };
    change.holds = [this, member, isSo] { return look(member, isSo); };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    co_return Outcome::of(m_ui, result, m_ui.text(done, {{"name", member.displayName}}),
                          m_ui.text("error.update_failed"));
}

// Roles and rights

Task<Outcome> MemberChanges::update(RoomMember member, int role, Permissions permissions, QString actor)
{
    QJsonObject more{{"target_google_id", member.googleId}, {"tp", role}, {"permissions", permissions.toInt()}};
    if (!actor.isEmpty())
        more.insert("actor_display_name", encodeB64Text(actor));
    const Check isSo = [role, permissions](const RoomMember *now) {
        return now && now->role == role &&
               effectiveMemberPermissions(*now) == normalizePermissionMask(role, permissions);
    };
    return change("update", member, more, isSo, "admin.permissions_updated");
}

// Somebody who lowers his own rank can't undo that, so he is asked first.
void MemberChanges::changeMemberRole(const RoomMember &member, int role)
{
    const PanelActions::Action action = [this, member, role] {
        return update(member, role, defaultPermissionMask(role));
    };
    const Question question{.title = "admin.own_rank_title",
                            .text = "admin.own_rank_text",
                            .cancel = "admin.cancel",
                            .confirm = "admin.own_rank_button",
                            .values = {{"role", roleLabel(m_ui.texts, role)}},
                            .icon = "remove-moderator",
                            .isDangerous = true};
    if (isOwnAccount(m_session, 0, member.googleId))
        m_actions.run(question, action);
    else
        m_flows.run(m_actions.carryOutAndTell(action));
}

Task<> MemberChanges::editMemberPermissions(RoomMember member)
{
    const Permissions before = effectiveMemberPermissions(member);
    const auto mask = co_await PermissionEditor::openPermissionEditor(m_ui, member.displayName, member.role, before);
    if (!mask)
        co_return;
    const PanelActions::Action save = [this, member, before, mask] { return savePermissions(member, before, *mask); };
    co_await m_actions.carryOutAndTell(save);
}

// Others of the staff may have changed the member's rights meanwhile, or his role. So the present state is fetched
// first, and only those rights are changed in it that the user has changed.
Task<Outcome> MemberChanges::savePermissions(RoomMember member, Permissions before, Permissions wanted)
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
    co_return co_await update(*now, now->role, merged, m_session.localUser().displayName());
}

// Adding and removing

void MemberChanges::removeMember(const RoomMember &member)
{
    const Question question{.title = "admin.confirm_remove",
                            .text = "admin.confirm_remove_msg",
                            .cancel = "admin.cancel",
                            .confirm = "admin.remove_button",
                            .values = {{"name", member.displayName}},
                            .icon = "person-remove",
                            .isDangerous = true};
    m_actions.run(question, [this, member]() -> Task<Outcome> {
        if (member.displayName.isEmpty())
            co_return Outcome::failed(m_ui.text("admin.member_name_empty"));
        const Check isGone = [](const RoomMember *now) { return !now; };
        const QJsonObject nothing;
        co_return co_await change("remove", member, nothing, isGone, "admin.member_removed_success");
    });
}

void MemberChanges::setMemberEnabled(const RoomMember &member, bool isEnabled)
{
    if (isEnabled && member.googleId.isEmpty()) {
        m_flows.run(enableWithoutAccount(member));
        return;
    }
    const Question question{.title = isEnabled ? "admin.confirm_enable" : "admin.confirm_disable",
                            .text = isEnabled ? "admin.confirm_enable_msg" : "admin.confirm_disable_msg",
                            .cancel = "admin.cancel",
                            .confirm = isEnabled ? "admin.enable_button" : "admin.disable_button",
                            .values = {{"name", member.displayName}},
                            .icon = isEnabled ? "how-to-reg" : "person-off",
                            .iconColor = isEnabled ? Theme::successColor() : Theme::warningColor()};
    m_actions.run(question, [this, member, isEnabled] { return enable(member, isEnabled, 0); });
}

// Without an account on record, the service has to be told to whom the name belongs.
Task<> MemberChanges::enableWithoutAccount(RoomMember member)
{
    const QString title = m_ui.text("admin.enable_member_title", {{"name", member.displayName}});
    const qint64 userId = co_await askForUserId(title, "admin.member_user_id_label", "admin.enable_button",
                                                "admin.member_user_id_required");
    if (userId < 1)
        co_return;
    const PanelActions::Action action = [this, member, userId] { return enable(member, true, userId); };
    co_await m_actions.carryOutAndTell(action);
}

Task<Outcome> MemberChanges::enable(RoomMember member, bool isEnabled, qint64 userId)
{
    const QJsonObject more = userId > 0 ? QJsonObject{{"target_user_id", QString::number(userId)}} : QJsonObject();
    const Check isSo = [isEnabled](const RoomMember *now) { return now && now->isActive == isEnabled; };
    return change(isEnabled ? "enable" : "disable", member, more, isSo,
                  isEnabled ? "admin.member_enabled_success" : "admin.member_disabled_success");
}

Task<qint64> MemberChanges::askForUserId(QString title, QString label, QString button, QString missing)
{
    const QVariantMap values{{"title", title}, {"label", m_ui.text(label)}, {"confirmText", m_ui.text(button)}};
    const auto answer = co_await m_ui.dialogs.showAppDialog("UserIdDialog", values);
    const qint64 userId = answer ? readWholeNumber(answer->toString().trimmed()).value_or(0) : 0;
    if (answer && userId < 1)
        m_ui.refuse(missing);
    co_return userId;
}

void MemberChanges::addMember()
{
    m_adding.restart(openAddMemberSheet());
}

Task<> MemberChanges::openAddMemberSheet()
{
    const LocalUser &user = m_session.localUser();
    const AdminPermissions granted = co_await m_actions.calls().fetchRolePermissions(user.localRole(), roles::visitor);
    auto member =
        std::make_unique<NewMember>(m_ui, m_actions, user.displayName(), applyRolePermissionMask(user, granted));
    if (member->role() < roles::member) {
        m_ui.notices.showSnackBar(m_ui.text("admin.no_add_permission"), Notices::Failure);
        co_return;
    }
    const auto name = co_await DialogState::show(m_ui, "AddMemberSheet", "member", std::move(member));
    if (name)
        Outcome::done(m_ui.text("admin.member_added_success", {{"name", *name}})).tell(m_ui);
    m_actions.markChanged(); // also when the dialog was closed: an attempt that has failed may have reached the service
}

// Logins

void MemberChanges::switchLogin(const std::optional<RoomMember> &member)
{
    m_flows.run(askAndSwitchLogin(member));
}

Task<> MemberChanges::askAndSwitchLogin(std::optional<RoomMember> member)
{
    const QVariantMap who{{"name", member ? member->displayName : QString()}};
    const QString title = m_ui.text(member ? "admin.switch_login_member_title" : "admin.switch_login_title", who);
    const qint64 userId = co_await askForUserId(title, "admin.switch_login_target_id", "admin.switch_login_confirm",
                                                "admin.switch_login_invalid_id");
    if (userId < 1)
        co_return;
    const PanelActions::Action action = [this, member, userId] { return moveLogin(member, userId); };
    if (member) {
        co_await m_actions.carryOutAndTell(action);
        co_return;
    }
    const Question question{.title = "admin.switch_login_master_confirm_title",
                            .text = "admin.switch_login_master_confirm_msg",
                            .cancel = "admin.cancel",
                            .confirm = "admin.switch_login_confirm",
                            .values = {{"id", userId}},
                            .icon = "swap-horiz",
                            .iconColor = 0xD4A017,
                            .confirmColor = 0xD4A017};
    m_actions.run(question, action);
}

// After a lost answer the list shows to which account the member's login belongs now. For the staff's own login there
// is no such list, so the user is told that the result is unknown.
Task<Outcome> MemberChanges::moveLogin(std::optional<RoomMember> member, qint64 userId)
{
    Change change;
    change.send = [this, member, userId] {
        return m_actions.calls().postSwitchLogin(userId, member ? std::optional(member->displayName) : std::nullopt);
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
