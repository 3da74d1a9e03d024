/*
 * Describes a person's panel by a function that makes its sections, and calls that function again
 * whenever something changes while the panel is open. open() picks the version for the user
 * himself or for another member; both end in choose(), which stores the function in m_list and
 * waits for the dialog. refresh() runs the function, files the actions by id in m_actions and
 * passes the sections through holdStill() before the screen sees them. The dialog returns only an
 * id, under which choose() finds the action to run.
 */
#include "PeopleMenus.h"

#include "ui/MenuEntries.h"
#include "ui/Theme.h"

struct PeopleMenus::Section {
    enum Form { Rows, Tiles }; // each entry has a row of its own, or they stand side by side

    Form form;
    QString key; // of its title, if it has one
    QList<MenuAction> actions;
    QString icon = {}; // a section with an icon is folded until the user clicks on it
    QColor color = {};
};

static const QColor green = Theme::successColor(), orange = Theme::warningColor();

PeopleMenus::PeopleMenus(const Ui &ui, RoomController &room, Chat &chat, MessageActions &messages, const Admin &admin)
    : m_ui(ui), m_room(room), m_chat(chat), m_messages(messages), m_admin(admin)
{
    connect(&room, &RoomController::sessionChanged, this, [this] { m_open.end(); });
    connect(&ui.openers, &Openers::changed, this, &PeopleMenus::refresh);
    offerStaffPanel();
}

void PeopleMenus::onParticipantTileTap(QQuickItem *tile, const ParticipantView &participant)
{
    open({tile}, participant);
}

void PeopleMenus::openMenuAt(QQuickItem *tile, const ParticipantView &participant, const QPointF &at)
{
    open({tile, at}, participant);
}

void PeopleMenus::open(const Anchor &anchor, const ParticipantView &participant)
{
    m_open.restart(participant.isLocal ? showLocalQuickPanel(anchor, participant)
                                       : showMemberPanel(anchor, participant, Everything));
}

// This panel is opened from a message's menu in the chat. That menu has the usual entries, so the panel only has those
// for staff, and the one for members who sell points, which that menu lacks.
void PeopleMenus::offerStaffPanel()
{
    // Looks the person up anew at each call, so the result is null once he has left the room.
    const auto find = [this](const QVariantMap &who) {
        return m_room.participants()->find(who["identity"].toString());
    };
    const auto isOpen = [this, find](const QVariantMap &who) {
        const ParticipantView *member = find(who);
        return member && !member->isLocal &&
               m_room.localUser()->hasPermissionBit(Permission::CanViewUserInfo | Permission::CanKick |
                                                    Permission::CanMute);
    };
    m_ui.openers.offer(
        "participant_admin",
        {.icon = "admin-panel-settings", .color = 0xFF9800, .text = "msg.menu.admin_options", .isOpen = isOpen},
        [this, find](const QVariantMap &who) {
            m_open.restart(showMemberPanel({who["anchor"].value<QQuickItem *>()}, *find(who), StaffTools));
        });
}

// The parameters are taken by value because this coroutine goes on after its caller has returned,
// and the panel needs them until it closes.
Task<> PeopleMenus::showMemberPanel(Anchor anchor, ParticipantView member, Contents contents)
{
    const auto staff = m_admin.openMenu(member.identity);
    connect(staff.get(), &MemberMenu::changed, this, &PeopleMenus::refresh);
    // Captures the coroutine's own variables by reference. That works because they live until the
    // co_await on choose() is over, and choose() empties m_list before it ends.
    const std::function<QList<Section>()> list = [&]() -> QList<Section> {
        // Takes over the newest data, such as a changed role. If the person has left, the last
        // known copy stays in use, so the entries still have an identity and a name to work with.
        if (const ParticipantView *now = m_room.participants()->find(member.identity))
            member = *now;
        const QVariantMap who{{"identity", member.identity}, {"name", member.name}};
        QList<Section> sections{{Section::Rows, "", {door("points_agent", who)}}};
        if (contents == Everything)
            sections.append({Section::Tiles, "", memberQuickActions(member, *staff)});
        return sections + staffSections(*staff);
    };
    // Has to be set before the dialog opens: the property is declared CONSTANT, so the screen
    // isn't told of a later change.
    m_isStaffToCome = staff->areEntriesToCome();
    co_await choose(anchor, member.name, list);
}

QList<PeopleMenus::Section> PeopleMenus::staffSections(const MemberMenu &staff) const
{
    QList<Section> sections;
    const auto offered = staff.sections();
    for (const MemberMenu::Section &section : offered) {
        QList<MenuAction> actions;
        for (const MemberMenu::Entry &entry : section.entries) {
            actions << MenuAction{.icon = entry.icon,
                                  .color = entry.color,
                                  .text = entry.text,
                                  .run = entry.run,
                                  .isActive = entry.isActive,
                                  .id = entry.id};
        }
        // Only the title decides the form: staff entries without a title get rows of their own,
        // those under a title become tiles.
        const auto form = section.text.isEmpty() ? Section::Rows : Section::Tiles;
        sections << Section{form, section.text, actions, section.icon, section.color};
    }
    return sections;
}

QList<MenuAction> PeopleMenus::memberQuickActions(const ParticipantView &member, const MemberMenu &staff)
{
    const QVariantMap who{{"identity", member.identity}, {"name", member.name}};
    // The icon and the text of the entry below follow this value, so they name what a click would
    // change, not the present state.
    const bool isIgnored = m_chat.privacy()->isUserIgnored(member.identity);
    const bool mayWrite = staff.canOfferPrivateChat();
    // The actions capture copies of the member, because they are stored in m_actions and run
    // later. The two conditions after the first action say whether it is offered and whether it is
    // ready: while rights are loading and the user isn't muted in private, it is offered but not
    // ready; if he is muted and mayWrite is false, it is left out.
    return {
        // While his rights are being loaded, the user sees this entry, but can't choose it yet.
        {"forum", 0x42A5F5, "participants.quick.private_chat",
         [this, member] { m_chat.conversations()->openPrivateChat(member.identity); },
         mayWrite || (staff.isLoading() && !m_room.mutes()->localPrivateMuted()), mayWrite},
        {"alternate-email", 0x009688, "participants.quick.mention",
         [this, member] { Q_EMIT m_messages.mentioned(member.name); }},
        {isIgnored ? "person" : "person-off", 0x607D8B,
         isIgnored ? "participants.quick.unignore" : "participants.quick.ignore",
         [this, member] { toggleIgnored(member); }},
        door("warn_member", who),
        door("send_gift", who),
        door("member_showcase", who, "participants.quick.gift_showcase"),
        door("profile", who, "participants.quick.profile"),
        door("member_camera", who),
    };
}

void PeopleMenus::toggleIgnored(const ParticipantView &member)
{
    // Asks for the state again at the click, since the entry's label dates from the last refresh.
    // The old value also selects the notice, so it has to be read before the change.
    const bool wasIgnored = m_chat.privacy()->isUserIgnored(member.identity);
    m_chat.privacy()->setUserIgnored(member.identity, !wasIgnored);
    const QString key = wasIgnored ? "participants.quick.unignore_done" : "participants.quick.ignore_done";
    m_ui.notices.showSnackBar(m_ui.text(key, {{"name", member.name}}), {}, std::chrono::seconds(2));
}

Task<> PeopleMenus::showLocalQuickPanel(Anchor anchor, ParticipantView self)
{
    const std::function<QList<Section>()> list = [&]() -> QList<Section> {
        return {
            {Section::Rows, "", profileQuickActions(self)},
            {Section::Tiles, "participants.quick.mic_section", micQuickActions(self)},
            {Section::Tiles, "", selfUnmuteQuickActions(self)},
        };
    };
    // Nothing has to be loaded for the user's own panel. Without this line the value of an earlier
    // member's panel would remain.
    m_isStaffToCome = false;
    co_await choose(anchor, self.name, list);
}

Task<> PeopleMenus::choose(Anchor anchor, QString name, std::function<QList<Section>()> list)
{
    m_list = list;
    // The sections of the last panel must be gone before the first refresh(), or holdStill() would
    // take them for entries whose places have to be kept.
    m_sections.clear();
    m_unfolded.clear();
    // Runs on every way out, also when the coroutine is destroyed while it waits for the dialog.
    // From then on refresh() does nothing, and the functions that refer to the coroutine's
    // variables are gone.
    const auto closed = qScopeGuard([this] {
        m_list = {};
        m_actions.clear();
    });
    // Serves as the context of the connections below. Qt cuts them when it is destroyed, which
    // happens before the guard above runs, as it was declared later.
    QObject open;
    connect(m_room.participants(), &QAbstractItemModel::dataChanged, &open, [this] { refresh(); });
    connect(m_room.participants(), &QAbstractItemModel::rowsRemoved, &open, [this] { refresh(); });
    connect(m_room.participants(), &QAbstractItemModel::rowsInserted, &open, [this] { refresh(); });
    connect(m_room.floor(), &Floor::changed, &open, [this] { refresh(); });
    // Fills the sections before the dialog is shown.
    refresh();
    QVariantMap values{{"title", name}};
    if (anchor.at)
        values.insert("anchorPoint", *anchor.at);
    const auto chosen = co_await m_ui.dialogs.showFloatingPanelDialog("PersonPanel", anchor.tile, values);
    if (chosen)
        m_actions.value(chosen->toString())();
}

void PeopleMenus::refresh()
{
    // The openers can change at any time, also while no panel is open.
    if (!m_list)
        return;
    QVariantList sections;
    QHash<QString, int> sameTitles;
    const auto list = m_list();
    for (const Section &section : list) {
        QVariantList entries;
        for (const MenuAction &action : section.actions) {
            // An entry that isn't offered gets no action here, but one filed by an earlier refresh
            // stays in m_actions.
            if (!action.isOffered)
                continue;
            entries << QVariantMap{{"id", action.id},           {"icon", action.icon},
                                   {"color", action.color},     {"label", m_ui.text(action.text)},
                                   {"isReady", action.isReady}, {"isActive", action.isActive}};
            // Replaces the function that an earlier refresh stored under the same id, so a click
            // runs the newest one.
            m_actions.insert(action.id, action.run);
        }
        // Titles can repeat or be empty, so a counter makes the ids differ. The three sections of
        // the user's own panel get "0", "participants.quick.mic_section0" and "1". Sections with
        // the same title must come in the same order at each refresh, or they would swap their
        // ids.
        const QString id = section.key + QString::number(sameTitles[section.key]++);
        sections << QVariantMap{{"id", id},
                                {"title", section.key.isEmpty() ? QString() : m_ui.text(section.key)},
                                {"icon", section.icon},
                                {"color", section.color},
                                {"isList", section.form == Section::Rows},
                                {"actions", entries}};
    }
    sections = holdStill(sections);
    // m_sections has its new value before the signal is sent, and the old one is only used for the
    // comparison. Without a difference there is no signal.
    if (std::exchange(m_sections, sections) != sections)
        Q_EMIT sectionsChanged();
}

// Entries keep their places while the panel is open, whatever changes, so that a click hits what the user aimed at. One
// that would push others away gets a section of its own at the panel's end.
QVariantList PeopleMenus::holdStill(const QVariantList &offered) const
{
    // Returns an empty list both for a section that isn't there and for one without entries.
    const auto actionsOf = [](const QVariantList &all, const QVariant &id) {
        const auto found = std::ranges::find_if(all, [&](const QVariant &each) { return each.toMap()["id"] == id; });
        return found == all.end() ? QVariantList() : found->toMap()["actions"].toList();
    };
    // Compares only the ids, so an entry with a new label or a changed isReady still counts as the
    // same one.
    const auto isIn = [](const QVariantList &actions, const QVariant &action) {
        return std::ranges::any_of(actions,
                                   [&](const QVariant &each) { return each.toMap()["id"] == action.toMap()["id"]; });
    };
    QVariantList sections;
    QVariantList late;
    for (const QVariant &each : offered) {
        QVariantMap section = each.toMap();
        const QVariantList shown = actionsOf(m_sections, section["id"]);
        // A folded section may take new entries in their proper places, because its entries aren't
        // visible yet.
        const bool isFolded = section["icon"] != "" && section["id"] != m_unfolded;
        QVariantList actions = section["actions"].toList();
        for (const QVariant &action : std::as_const(actions)) {
            // If a section shows A and B and is now offered A, C and B, then C is late. On the
            // first refresh nothing is shown yet, so nothing is late.
            const bool isLate = !shown.isEmpty() && !isFolded && !isIn(shown, action);
            // The section of a late entry has the entry's own id. If m_sections already has such a
            // section, the entry stays there at later refreshes instead of moving back.
            if (isLate || !actionsOf(m_sections, action.toMap()["id"]).isEmpty())
                late << QVariantMap{{"id", action.toMap()["id"]}, {"title", ""},    {"icon", ""},
                                    {"color", QColor()},          {"isList", true}, {"actions", QVariantList{action}}};
        }
        // Takes the late entries out of their usual section, or they would appear twice.
        actions.removeIf([&](const QVariant &action) { return isIn(actionsOf(late, action.toMap()["id"]), action); });
        section["actions"] = keepEntries(shown, actions);
        sections << section;
    }
    // Sections are merged with those on the screen in the same way as the entries within each of
    // them.
    QVariantList kept = keepEntries(m_sections, sections + late);
    for (QVariant &section : kept) { // those that are no longer offered
        QVariantMap changed = section.toMap();
        if (actionsOf(sections + late, changed["id"]).isEmpty())
            changed["actions"] = keepEntries(changed["actions"].toList(), {});
        section = changed;
    }
    // Drops sections without entries, such as one whose actions are all not offered, so that no
    // empty group or lone title remains.
    kept.removeIf([](const QVariant &section) { return section.toMap()["actions"].toList().isEmpty(); });
    return kept;
}

MenuAction PeopleMenus::door(const QString &name, const QVariantMap &values, const QString &text) const
{
    return MenuAction::door(m_ui, name, values, text);
}

QList<MenuAction> PeopleMenus::profileQuickActions(const ParticipantView &self) const
{
    const QVariantMap who{{"identity", self.identity}, {"name", self.name}};
    return {
        door("points_agent", who),
        door("profile_editor"),
        door("profile", who, "participants.local.view_profile"),
        door("gift_showcase", {}, "participants.local.gift_showcase"),
    };
}

QList<MenuAction> PeopleMenus::micQuickActions(const ParticipantView &self) const
{
    Floor &floor = *m_room.floor();
    if (floor.isSelfSpeaker()) {
        const MenuAction leave{"mic-off", orange, "participants.local.leave_mic", [&] { floor.releaseFloor(); }};
        const auto toggle = [&] { floor.togglePauseMic(); };
        // Resuming and pausing share one toggle, and their conditions exclude each other, so at
        // most one of them is offered. If the microphone is neither enabled nor paused, only
        // leaving is left.
        return {
            leave,
            {"mic", green, "participants.local.resume_broadcast", toggle, floor.broadcastMuted()},
            {"pause", 0xFF5722, "participants.local.pause_mic", toggle, floor.micEnabled() && !floor.broadcastMuted()}};
    }
    const QVariantMap who{{"identity", self.identity}};
    return {
        door("grant_mic", who, "participants.local.shared_talk"),
        door("transfer_mic", who, "participants.local.give_mic_to_me"),
    };
}

QList<MenuAction> PeopleMenus::selfUnmuteQuickActions(const ParticipantView &self) const
{
    // All five entries use the door "remove_mute" and differ in the type that they pass to it. The
    // icon is set afterwards because door() takes none.
    const auto unmute = [&](const QString &type, const QString &icon, const QString &key) {
        MenuAction action = door("remove_mute", {{"identity", self.identity}, {"type", type}}, key);
        action.icon = icon;
        return action;
    };
    return {
        unmute("chat", "chat", "participants.local.unmute_chat"),
        unmute("private", "forum", "participants.local.unmute_private"),
        unmute("mic", "mic", "participants.local.unmute_mic"),
        unmute("camera", "videocam", "participants.local.unmute_camera"),
        unmute("all", "lock-open", "participants.local.unmute_all"),
    };
}
