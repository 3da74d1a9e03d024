#include "RoomMembers.h"

#include "admin/RoleTexts.h"
#include "base/Json.h"
#include "base/Signal.h"
#include "ui/Theme.h"

RoomMembers::RoomMembers(const PanelNeeds &needs)
    : DashboardSection(needs.dashboard, "members", needs.ui.text("admin.members_error")), m_needs(needs),
      m_shown([this](const RoomMember &member) { return card(member); },
              [this](const RoomMember &member, const QString &) { m_opening.restart(openMemberActions(member)); })
{
    // The panel still fades out when the user has left the room, and then nothing may open any more.
    connect(&needs.room, &RoomController::sessionChanged, this, [this] {
        m_opening.end();
        m_adding.end();
    });
    follow();
}

bool RoomMembers::read(const QJsonValue &section)
{
    const auto members = readRoomMembers(section);
    if (!members)
        return false;
    const QJsonValue settings = m_needs.dashboard.reply()->value("settings");
    m_isSwitchOpen = jsonBool(settings["switch_login_enabled"]);
    m_members.clear();
    for (const RoomMember &member : *members)
        m_members << Listed{member, member.displayName.toLower()};
    std::stable_sort(m_members.begin(), m_members.end(), [](const Listed &one, const Listed &other) {
        return one.member.role != other.member.role ? one.member.role < other.member.role
                                                    : one.searched < other.searched;
    });
    m_shown.show(found());
    return true;
}

bool RoomMembers::isIn(const RoomMember &member, int filter)
{
    return filter == All || (filter == Inactive ? !member.isActive : member.role == filter);
}

QList<RoomMember> RoomMembers::found() const
{
    const QString wanted = m_query.toLower();
    QList<RoomMember> found;
    for (const Listed &each : m_members) {
        if (isIn(each.member, m_filter) && each.searched.contains(wanted))
            found << each.member;
    }
    return found;
}

void RoomMembers::setQuery(const QString &query)
{
    if (m_query == query)
        return;
    m_query = query;
    m_shown.showOthers(found());
    Q_EMIT changed();
}

void RoomMembers::setFilter(int filter)
{
    m_filter = filter;
    m_shown.showOthers(found());
    Q_EMIT changed();
}

QVariantList RoomMembers::filters() const
{
    const Ui &ui = m_needs.ui;
    QVariantList filters;
    const auto add = [&](int filter, const QString &text, const QColor &color) {
        const auto count = std::count_if(m_members.begin(), m_members.end(),
                                         [&](const Listed &each) { return isIn(each.member, filter); });
        filters << QVariantMap{{"filter", filter}, {"text", text}, {"color", color}, {"count", int(count)}};
    };
    add(All, ui.text("admin.filter_all"), 0x667EEA);
    for (const int role :
         {roles::member, roles::admin, roles::femaleAdmin, roles::greenSupervisor, roles::blueSupervisor})
        add(role, roleLabel(ui.texts, role), Theme::roleColor(role));
    add(Inactive, ui.text("admin.filter_inactive"), 0x64748B);
    return filters;
}

QString RoomMembers::emptyText() const
{
    if (m_members.isEmpty())
        return m_needs.ui.text("admin.no_members");
    return m_query.isEmpty() ? m_needs.ui.text("admin.no_filter_results")
                             : m_needs.ui.text("admin.no_search_results", {{"query", m_query}});
}

CardContent RoomMembers::card(const RoomMember &member) const
{
    const Ui &ui = m_needs.ui;
    const bool isStaff = member.role > roles::member;
    const QColor color = member.isActive ? Theme::roleColor(member.role) : 0x9E9E9E;
    CardContent card{.accent = color, .name = member.displayName, .opens = true};
    if (isStaff || !member.isActive)
        card.nameColor = color;
    card.addFact("badge", roleLabel(ui.texts, member.role));
    const Permissions usual = normalizePermissionMask(member.role, defaultPermissionMask(member.role));
    if (isStaff && effectiveMemberPermissions(member) != usual)
        card.addBadge(ui.text("admin.custom_permissions"), Theme::warningColor());
    if (!member.isActive)
        card.addBadge(ui.text("admin.member_disabled"), 0x9E9E9E);
    return card;
}

// Asks the service for the user's rights over this member, and opens the sheet. A click on another member
// meanwhile replaces this one.
Task<> RoomMembers::openMemberActions(RoomMember member)
{
    const Ui &ui = m_needs.ui;
    const auto user = [this]() -> const LocalUser & { return *m_needs.room.localUser(); };
    AdminPermissions permissions;
    {
        const Notices::Progress shown(ui.notices, ui.text("admin.in_progress"));
        const auto granted = co_await m_needs.actions->calls().fetchRolePermissions(user().localRole(), member.role);
        if (!granted)
            co_return ui.refuse("admin.load_failed");
        permissions = applyRolePermissionMask(user(), *granted);
        // After a change the list still shows the member's old state until it has been loaded again.
        while (isLoading())
            co_await emitted(this, &RoomMembers::changed);
    }
    const auto now = std::find_if(m_members.cbegin(), m_members.cend(),
                                  [&](const Listed &each) { return each.member.key() == member.key(); });
    if (now == m_members.cend())
        co_return; // he is no longer on the list
    member = now->member;
    const bool canSwitchLogin = m_isSwitchOpen && user().localRole() >= roles::root;
    const QVariantList entries = m_needs.actions->members().entries(member, permissions, canSwitchLogin);
    if (entries.isEmpty()) {
        ui.refuse("admin.no_db_permissions");
        co_return;
    }
    CardContent who = card(member);
    who.opens = false;
    const QVariantMap values{{"card", QVariant::fromValue(who)}, {"entries", entries}};
    const auto chosen = co_await ui.dialogs.showAppDialog("RecordSheet", values);
    if (chosen)
        m_needs.actions->members().choose(member, chosen->toString());
}
