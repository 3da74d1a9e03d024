/*
 * Decides which actions a staff member is offered for an entry in the member list, and carries out
 * the chosen one. entries builds the menu from the user's rank, his rights and the member's state,
 * and choose takes the id of such an entry back and starts the matching flow. Most flows ask a
 * question or open a dialog, then wrap a call to MemberOrders in an action that m_actions carries
 * out. Adding a member and moving a login have entry points of their own.
 */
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

// Used in two places: alone it decides about editing permissions, and together with CanAddMember
// about giving roles.
constexpr Permissions giveStaffRoles = CanAddAdmin | CanAddFemaleAdmin | CanAddBlueAdmin | CanAddSuperAdmin |
                                       CanDemoteToMember | CanChangeToAdmin | CanChangeToFemaleAdmin |
                                       CanChangeToBlueAdmin | CanChangeToSuperAdmin;
constexpr Permissions addAnybody = CanAddMember | CanAddAdmin | CanAddFemaleAdmin | CanAddBlueAdmin | CanAddSuperAdmin;

} // namespace

bool MemberChanges::mayAdd() const
{
    // From the master's rank upwards the rank alone is enough; below it the permission bits
    // decide.
    return m_session.localUser().localRole() >= roles::master || m_session.localUser().hasPermissionBit(addAnybody);
}

bool MemberChanges::mayGiveRoles(const AdminPermissions &permissions) const
{
    // `needs` points to a field of AdminPermissions, so each role change names the right it
    // requires. Holding one of these rights is enough.
    const bool hasAny = std::any_of(roleChanges().begin(), roleChanges().end(),
                                    [&](const RoleChange &change) { return permissions.*change.needs; });
    return hasAny || m_session.localUser().hasPermissionBit(giveStaffRoles | CanAddMember);
}

QVariantList MemberChanges::entries(const RoomMember &member, const AdminPermissions &permissions,
                                    bool canSwitchLogin) const
{
    const LocalUser &user = m_session.localUser();
    const bool isMaster = user.localRole() >= roles::master;
    // Rights equal to a default-constructed AdminPermissions count as having none over this
    // member, which hides the entries for removing, disabling and enabling.
    const bool hasRights = permissions != AdminPermissions();
    QVariantList entries;
    // The id serves twice: choose receives it back, and "admin." plus the id is the key of the
    // text, such as "admin.disable_member". A new entry needs a text under that key.
    const auto add = [&](bool isAllowed, const char *id, const char *icon, const QColor &color) {
        if (isAllowed)
            entries << QVariantMap{
                {"id", id}, {"icon", icon}, {"iconColor", color}, {"text", m_ui.text(QLatin1String("admin.") + id)}};
    };
    // Both ranges include their ends. They overlap without being equal, as plain members have a
    // login to move but aren't staff.
    const bool isStaff = member.role >= roles::admin && member.role <= roles::root;
    const bool hasLogin = member.role >= roles::member && member.role <= roles::greenSupervisor;
    add(canSwitchLogin && hasLogin, "switch_login_button", "swap-horiz", 0xD4A017);
    for (const RoleChange &change : roleChanges()) {
        // `inPanel` is both a condition and the entry's id: a role change without one is left out
        // of the menu. The member's present role must also fit the change.
        add(change.inPanel && permissions.*change.needs && change.fits(member.role), change.inPanel,
            change.role == roles::member ? "remove-moderator" : "shield",
            change.role == roles::member ? Theme::warningColor() : Theme::roleColor(change.role));
    }
    const bool mayRemove = hasRights && (isMaster || user.hasPermissionBit(CanKick));
    // The right to switch logins can stand in for rights over this member here, but the user's own
    // rank or permission bits are still needed.
    const bool mayGiveRights = (hasRights || canSwitchLogin) && (isMaster || user.hasPermissionBit(giveStaffRoles));
    add(mayGiveRights && isStaff, "edit_permissions", "tune", 0x667EEA);
    // Depending on isActive, a member can be disabled or enabled, never both. Removal below
    // doesn't depend on it.
    add(mayRemove && member.isActive, "disable_member", "person-off", Theme::warningColor());
    add(hasRights && mayGiveRoles(permissions) && !member.isActive, "enable_member", "how-to-reg",
        Theme::successColor());
    add(mayRemove, "remove_from_list", "person-remove", Theme::dangerColor());
    return entries;
}

void MemberChanges::choose(const RoomMember &member, const QString &entry)
{
    // Role changes are recognised by the same `inPanel` ids that entries hands out, so a change
    // added to roleChanges needs no branch here.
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

// Roles and rights

// Somebody who lowers his own rank can't undo that, so he is asked first.
void MemberChanges::changeMemberRole(const RoomMember &member, int role)
{
    // The new role comes with its default permissions, so rights that were set for this member
    // individually are not carried over. The action holds copies of what it needs and doesn't
    // refer to this object.
    const Outcome::Action action = [orders = orders(), member, role] {
        return orders.update(member, role, defaultPermissionMask(role));
    };
    const Question question{.title = "admin.own_rank_title",
                            .text = "admin.own_rank_text",
                            .cancel = "admin.cancel",
                            .confirm = "admin.own_rank_button",
                            .values = {{"role", roleLabel(m_ui.texts, role)}},
                            .icon = "remove-moderator",
                            .isDangerous = true};
    // For the user's own account m_actions.run puts the question first; for anybody else the
    // action is carried out directly.
    if (isOwnAccount(m_session, 0, member.googleId))
        m_actions.run(question, action);
    else
        m_flows.run([this, action]() -> Task<> { co_await m_actions.carryOut(action); });
}

Task<> MemberChanges::editMemberPermissions(RoomMember member)
{
    // The starting rights are kept because savePermissions is given both the old and the new set.
    const Permissions before = effectiveMemberPermissions(member);
    const auto mask = co_await PermissionEditor::openPermissionEditor(m_ui, member.displayName, member.role, before);
    // This tests whether the editor returned an answer at all. A set with no rights in it is still
    // an answer and is saved.
    if (!mask)
        co_return;
    const Outcome::Action save = [orders = orders(), member, before, mask,
                                  actor = m_session.localUser().displayName()] {
        return orders.savePermissions(member, before, *mask, actor);
    };
    co_await m_actions.carryOut(save);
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
    m_actions.run(question, [orders = orders(), member] { return orders.remove(member); });
}

void MemberChanges::setMemberEnabled(const RoomMember &member, bool isEnabled)
{
    // Enabling needs an account, so a member without one takes the way through the dialog for the
    // user id. Disabling works without.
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
    // The 0 stands for no user id entered, as the member already has an account on record or is
    // being disabled. enableWithoutAccount passes the entered id instead.
    m_actions.run(question, [orders = orders(), member, isEnabled] { return orders.enable(member, isEnabled, 0); });
}

// Without an account on record, the service has to be told to whom the name belongs.
Task<> MemberChanges::enableWithoutAccount(RoomMember member)
{
    const QString title = m_ui.text("admin.enable_member_title", {{"name", member.displayName}});
    // No further question follows, because the dialog's own button already says that the member
    // will be enabled.
    const qint64 userId = co_await askForUserId(title, "admin.member_user_id_label", "admin.enable_button",
                                                "admin.member_user_id_required");
    // askForUserId has already told the user about a wrong entry, so the flow ends here without
    // another notice.
    if (userId < 1)
        co_return;
    const Outcome::Action action = [orders = orders(), member, userId] { return orders.enable(member, true, userId); };
    co_await m_actions.carryOut(action);
}

// `title` is finished text, since callers put a name into it, while the other three parameters are
// keys that are looked up here.
Task<qint64> MemberChanges::askForUserId(QString title, QString label, QString button, QString missing)
{
    const QVariantMap values{{"title", title}, {"label", m_ui.text(label)}, {"confirmText", m_ui.text(button)}};
    const auto answer = co_await m_ui.dialogs.showAppDialog("UserIdDialog", values);
    // " 42 " is trimmed and gives 42, while an entry that isn't a whole number becomes 0. A closed
    // dialog also gives 0 but no message, so callers just test for less than 1.
    const qint64 userId = answer ? readWholeNumber(answer->toString().trimmed()).value_or(0) : 0;
    if (answer && userId < 1)
        m_ui.refuse(missing);
    co_return userId;
}

Task<> MemberChanges::addMember()
{
    const LocalUser &user = m_session.localUser();
    // The rights are fetched anew each time, and without them nothing is opened, as the choice of
    // roles depends on them.
    const auto granted = co_await m_actions.calls().fetchRolePermissions(user.localRole(), roles::visitor);
    if (!granted)
        co_return m_ui.refuse("admin.load_failed");
    auto member = std::make_unique<NewMember>(m_ui, m_actions.calls(), user.displayName(),
                                              applyRolePermissionMask(user, *granted));
    // A role below member means that these rights leave no role to give, so the user is refused
    // before a sheet opens.
    if (member->role() < roles::member)
        co_return m_ui.refuse("admin.no_add_permission", {}, Notices::Failure);
    co_await DialogState::show(m_ui, "AddMemberSheet", "member", std::move(member));
}

// Logins

void MemberChanges::switchLogin(const std::optional<RoomMember> &member)
{
    m_flows.run(askAndSwitchLogin(member));
}

// Takes the member by value, as the flow outlives the call from the menu. Without a member, the
// name is empty and another title is used.
Task<> MemberChanges::askAndSwitchLogin(std::optional<RoomMember> member)
{
    const QVariantMap who{{"name", member ? member->displayName : QString()}};
    const QString title = m_ui.text(member ? "admin.switch_login_member_title" : "admin.switch_login_title", who);
    const qint64 userId = co_await askForUserId(title, "admin.switch_login_target_id", "admin.switch_login_confirm",
                                                "admin.switch_login_invalid_id");
    if (userId < 1)
        co_return;
    // One action serves both cases: moveLogin receives the optional as it is, and its emptiness
    // says that no member's login is meant.
    const Outcome::Action action = [orders = orders(), member, userId] { return orders.moveLogin(member, userId); };
    // For a member the id dialog is confirmation enough. Without one, a second question repeats
    // the entered id before the login is moved.
    if (member) {
        co_await m_actions.carryOut(action);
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
    const bool isSure = co_await m_ui.ask(question);
    if (isSure) // afterwards he may no longer read the panel's records, so they aren't loaded anew
        co_await m_actions.carryOut(action, "login");
}
