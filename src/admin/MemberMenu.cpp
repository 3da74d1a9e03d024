/*
 * Works out what the user may do with one person in the room and builds the menu's entries from
 * that. loadMenuPermissions() fetches the rights into m_permissions; a change of the person's role
 * or of the user's own rights starts it again. Changes on the stage or among the mutes are only
 * passed on as changed(). sections() keeps no list: each call computes the entries anew from
 * m_permissions and the present state of the session. The entries capture `this` and hand m_target
 * to MemberActions or StageActions, so they must not be run after the menu is gone.
 */
#include "MemberMenu.h"

#include "admin/MuteTexts.h"
#include "admin/RoleChanges.h"
#include "ui/Theme.h"

// The Theme colours are read once, when the program sets up its static objects. QColor makes a
// bare number opaque, so these need no alpha byte.
static const QColor blue = 0x2196F3, green = Theme::successColor(), orange = Theme::warningColor(),
                    red = Theme::dangerColor(), teal = 0x009688;

MemberMenu::MemberMenu(RoomSession &session, const ModerationCalls &calls, MemberActions &members, StageActions &stage,
                       const QString &identity)
    : m_session(session), m_calls(calls), m_members(members), m_stage(stage), m_target(session, identity)
{
    // These four signals alter only what is read from the session, not the rights, so nothing is
    // fetched again for them.
    connect(&session.floor(), &Floor::changed, this, &MemberMenu::changed);
    connect(&session.speakingTime(), &SpeakingTime::changed, this, &MemberMenu::changed);
    connect(&session.mutes(), &Mutes::changed, this, &MemberMenu::changed);
    connect(&session.mutes(), &Mutes::ownChanged, this, &MemberMenu::changed);
    connect(&session.roles(), &RoomRoles::roleChanged, this, [this](const QString &identity) {
        if (identity != m_target.identity)
            return;
        // Stored before the restart, because loadMenuPermissions() puts this role into its
        // request. roleActions() goes by it too, so changed() is emitted without waiting for the
        // new rights.
        m_target.role = m_session.roles().participantRole(identity);
        m_flows.restart(loadMenuPermissions()); // the rights depend on both roles
        Q_EMIT changed();
    });
    // The user may be given another role while the menu is open.
    connect(&session.localUser(), &LocalUser::changed, this, [this] {
        // The signal also comes for changes that don't touch the rights. Comparing with m_rights
        // keeps those from causing a request.
        if (ownRights() != m_rights)
            m_flows.restart(loadMenuPermissions());
    });
    m_flows.run(loadMenuPermissions());
}

std::pair<int, Permissions> MemberMenu::ownRights() const
{
    const LocalUser &user = m_session.localUser();
    return {user.localRole(), user.memberPermissions()};
}

Task<> MemberMenu::loadMenuPermissions()
{
    const LocalUser &user = m_session.localUser();
    // Noted before the wait below, so that rights which change while the request is under way
    // differ from m_rights and start another load.
    m_rights = ownRights();
    if (!canManageParticipants(user)) {
        // May still be true from a load that was waiting when this one took its place.
        m_isLoading = false;
        m_permissions = {};
        Q_EMIT changed();
        co_return;
    }
    // m_permissions keeps its former value during the wait, so after a restart the old entries
    // stay until the answer is there.
    m_isLoading = true;
    const auto granted = co_await m_calls.fetchRolePermissions(user.localRole(), m_target.role);
    m_isLoading = false;
    // Without a readable answer the menu goes on with a default AdminPermissions. The mask uses
    // the user's rights as they are now, after the wait.
    m_permissions = applyRolePermissionMask(user, granted.value_or(AdminPermissions()));
    if (!mayOrder(m_session, m_target.identity))
        m_permissions = withoutOrders(m_permissions);
    Q_EMIT changed();
}

// The service is asked for these rights only when the user has some himself. For all others they say nothing.
bool MemberMenu::canOfferPrivateChat() const
{
    // The user's own mute for private messages rules the chat out, whatever his rights are.
    return !m_session.mutes().localPrivateMuted() &&
           (!canManageParticipants(m_session.localUser()) || m_permissions.canPrivateChat);
}

QList<MemberMenu::Section> MemberMenu::sections() const
{
    QList<Section> sections{
        {.entries = infoActions()},
        {"mic", "mic", green, "participants.quick.mic_section", micSectionActions()},
        {"kickBan", "gavel", red, "participants.admin.section_kick_ban", kickBanActions()},
        {"mute", "volume-off", orange, "participants.admin.section_mute", muteActions()},
        {"membership", "manage-accounts", blue, "participants.admin.section_member_manage", roleActions()},
    };
    sections.removeIf([](const Section &section) { return section.entries.isEmpty(); });
    return sections;
}

QList<MemberMenu::Entry> MemberMenu::infoActions() const
{
    if (!m_permissions.canViewUserInfo)
        return {};
    // m_target is read when the entry is chosen, not when the list is built, so a role that has
    // changed meanwhile is handed over as it is then.
    const auto show = [this] { m_members.showParticipantUserInfo(m_target); };
    return {{"user_info", "info", teal, "participants.admin.user_info", show}};
}

// A speaker gets entries that stop him or change his time, and somebody waiting in the queue gets
// those that give him the mic or remove him. Anybody else gets none, and the section disappears.
QList<MemberMenu::Entry> MemberMenu::micSectionActions() const
{
    const Floor &floor = m_session.floor();
    const bool isSpeaker = floor.speakers().contains(m_target.identity);
    QList<Entry> actions;
    const auto add = [&](const QString &id, const QString &icon, const QColor &color, auto run) {
        actions << Entry{id, icon, color, "participants.shared." + id, run};
    };
    if (!m_session.localUser().hasStaffAccess())
        return {};
    if (isSpeaker && m_permissions.canRevokeMic)
        add("stop_mic", "mic-off", red, [this] { m_stage.revokeSpeaker(m_target); });
    // Only who speaks alone has a limited time. All programs in the room obey a change of it only from somebody who
    // stands above the speaker.
    const bool mayGiveTime = m_permissions.canGrantMic && mayOrder(m_session, m_target.identity);
    // He is among the speakers himself, so fewer than two means that he is alone.
    if (isSpeaker && mayGiveTime && floor.speakers().size() < 2) {
        // Negative: unlimited. Then 60 seconds more are 60 from now on, and so give him a limit again.
        const int left = m_session.speakingTime().speakingSecondsLeft(m_target.identity);
        // With 45 seconds left all three entries are offered, with -1 only this one, and with 0
        // none.
        if (left != 0)
            add("extend_60s", "more-time", blue, [this] { m_stage.extendSpeakerTime(m_target, 60); });
        if (left > 0) {
            add("renew_talk_time", "replay", teal, [this] { m_stage.renewSpeakerTime(m_target); });
            add("open_time", "all-inclusive", green,
                [this] { m_stage.extendSpeakerTime(m_target, SpeakingTime::unlimited); });
        }
    }
    // The right to give the mic also covers removal from the queue.
    if (!isSpeaker && m_permissions.canGrantMic && floor.micQueue().contains(m_target.identity)) {
        // Sharing the stage needs a free shared place; transferMic() is offered with or without
        // one.
        if (StageActions::hasSharedPlace(floor))
            add("shared_talk_user", "group-add", teal, [this] { m_stage.grantMic(m_target); });
        add("give_mic_user", "record-voice-over", green, [this] { m_stage.transferMic(m_target); });
        add("remove_from_queue", "playlist-remove", red, [this] { m_stage.removeFromMicQueue(m_target); });
    }
    return actions;
}

QList<MemberMenu::Entry> MemberMenu::kickBanActions() const
{
    QList<Entry> actions;
    const auto add = [&](bool isAllowed, const QString &id, const QString &icon, const QColor &color, auto run) {
        if (isAllowed)
            actions << Entry{id, icon, color, "participants.admin." + id, run};
    };
    add(m_permissions.canKick, "kick", "person-remove", 0xFF5722, [this] { m_members.kickParticipant(m_target); });
    add(m_permissions.canBanDevice, "ban_device", "phonelink-erase", orange,
        [this] { m_members.banParticipant(m_target, BanKind::Device); });
    add(m_permissions.canBanIp, "ban_ip", "wifi-off", red, [this] { m_members.banParticipant(m_target, BanKind::Ip); });
    return actions;
}

QList<MemberMenu::Entry> MemberMenu::muteActions() const
{
    const MuteStatus mutes = m_session.mutes().of(m_target.identity);
    QList<Entry> actions;
    // Agreed: for some kinds the entry has the same text whether the mute is on or off; then only its highlight tells
    // the difference.
    const auto add = [&](bool isAllowed, MuteType type, bool isMuted, bool isRenamed) {
        // The id follows the state, so after a mute the same kind appears under another id when
        // sections() is read again.
        const QString name = memberName(type);
        const QString id = (isMuted ? "unmute_" : "mute_") + name;
        // isMuted is copied when the list is built. An entry that offers to unmute therefore still
        // unmutes if somebody else was quicker.
        const auto run = [this, type, isMuted] {
            if (isMuted)
                m_members.unmuteParticipant(m_target, type);
            else
                m_members.muteParticipant(m_target, type);
        };
        if (isAllowed) {
            actions << Entry{id,
                             muteTypeIcon(type),
                             isMuted ? green : muteTypeColor(type),
                             "participants.admin." + (isRenamed ? id : "mute_" + name),
                             run,
                             isMuted};
        }
    };
    const AdminPermissions &can = m_permissions;
    // This touches chat, mic and camera, so it takes all three rights. One mute in force is enough
    // to turn it round: with only the mic muted, it offers to unmute, not to mute the rest.
    add(can.canMuteChat && can.canMuteMic && can.canMuteCamera, MuteType::All, mutes.isAny(), true);
    add(can.canMuteMic, MuteType::Mic, mutes.mic.isOn, false);
    add(can.canMuteChat, MuteType::Chat, mutes.chat.isOn, false);
    // Private messages have no right of their own here; the one for chat decides.
    add(can.canMuteChat, MuteType::Private, mutes.privateChat.isOn, true);
    add(can.canMuteCamera, MuteType::Camera, mutes.camera.isOn, false);
    return actions;
}

QList<MemberMenu::Entry> MemberMenu::roleActions() const
{
    // Roles are compared as numbers. Becoming a member is a step down for staff and a step up for
    // others, so the same change is shown in orange with "remove-moderator" or in green with
    // "person-add".
    const bool isStaff = m_target.role >= roles::admin;
    const auto iconOf = [isStaff](int role) {
        if (role == roles::member)
            return isStaff ? "remove-moderator" : "person-add";
        return role == roles::admin || role == roles::femaleAdmin ? "shield" : "local-police";
    };
    QList<Entry> actions;
    for (const RoleChange &change : roleChanges()) {
        const QColor color = change.role > roles::member ? Theme::roleColor(change.role) : isStaff ? orange : green;
        // change.needs points to the member of AdminPermissions that has to be set. The dot binds
        // more tightly than .*, so this reads m_permissions.*(change.needs).
        if (m_permissions.*change.needs && change.fits(m_target.role)) {
            // The role is copied into the entry, as `change` ends with the loop.
            actions << Entry{change.inRoom, iconOf(change.role), color, QString("participants.admin.") + change.inRoom,
                             [this, role = change.role] { m_members.changeParticipantRole(m_target, role); }};
        }
    }
    return actions;
}
