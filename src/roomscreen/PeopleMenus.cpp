#include "PeopleMenus.h"

#include "base/Identity.h"

struct PeopleMenus::Action {
    QString icon;
    QColor color;
    QString key; // of its text
    std::function<void()> run = {};
    bool isOffered = true;
};

struct PeopleMenus::Section {
    QString key; // of its title, if it has one
    bool isList; // with an entry in each row; else they stand side by side
    QList<Action> actions;
};

static const QColor green = 0x4CAF50, orange = 0xFF9800;

PeopleMenus::PeopleMenus(const Ui &ui, RoomController &room, Chat &chat, MessageActions &messages)
    : m_ui(ui), m_room(room), m_chat(chat), m_messages(messages)
{
    connect(&room, &RoomController::sessionChanged, this, [this] { m_open.end(); });
}

void PeopleMenus::onParticipantTileTap(QQuickItem *tile, const ParticipantView &participant)
{
    m_open.restart(participant.isLocal ? showLocalQuickPanel(tile, participant) : showMemberPanel(tile, participant));
}

Task<> PeopleMenus::showMemberPanel(QPointer<QQuickItem> tile, ParticipantView member)
{
    const QVariantMap who{{"identity", member.identity}, {"name", member.name}};
    const Action agent{"storefront", 0x8A6A2F, "participants.quick.points_agent", {}, member.isReseller};
    const QList<Section> sections = {
        {"", true, {door(agent, "points_agent", who)}},
        {"", false, memberQuickActions(member)},
    };
    co_await choose(tile, member.name, sections);
}

QList<PeopleMenus::Action> PeopleMenus::memberQuickActions(const ParticipantView &member)
{
    const QVariantMap who{{"identity", member.identity}, {"name", member.name}};
    const bool isIgnored = m_chat.privacy()->isUserIgnored(member.identity);
    const bool hasAccount = userIdFromIdentity(member.identity).has_value();
    return {
        {"forum", 0x42A5F5, "participants.quick.private_chat",
         [this, member] { m_chat.conversations()->openPrivateChat(member.identity); },
         !m_room.mutes()->localPrivateMuted()},
        {"alternate-email", 0x009688, "participants.quick.mention",
         [this, member] { Q_EMIT m_messages.mentioned(member.name); }},
        {isIgnored ? "person" : "person-off", 0x607D8B,
         isIgnored ? "participants.quick.unignore" : "participants.quick.ignore",
         [this, member] { toggleIgnored(member); }},
        door({"card-giftcard", 0xE91E63, "gifts.send", {}, hasAccount}, "send_gift", who),
        door({"photo-library", 0xE91E63, "participants.quick.gift_showcase", {}, hasAccount}, "member_showcase", who),
        door({"account-circle", member.isPremium() ? 0xFFA000 : 0x1565C0, "participants.quick.profile", {},
              member.isRegistered()}, "profile", who),
        door({"videocam", 0x2196F3, "participants.quick.camera", {}, member.cameraOn}, "member_camera", who),
    };
}

void PeopleMenus::toggleIgnored(const ParticipantView &member)
{
    const bool wasIgnored = m_chat.privacy()->isUserIgnored(member.identity);
    m_chat.privacy()->setUserIgnored(member.identity, !wasIgnored);
    const QString key = wasIgnored ? "participants.quick.unignore_done" : "participants.quick.ignore_done";
    m_ui.notices.showSnackBar(m_ui.text(key, {{"name", member.name}}), {}, std::chrono::seconds(2));
}

Task<> PeopleMenus::showLocalQuickPanel(QPointer<QQuickItem> tile, ParticipantView self)
{
    const QList<Section> sections = {
        {"", true, profileQuickActions(self)},
        {"participants.quick.mic_section", false, micQuickActions(self)},
        {"", false, selfUnmuteQuickActions(self)},
    };
    co_await choose(tile, self.name, sections);
}

Task<> PeopleMenus::choose(QPointer<QQuickItem> tile, QString name, QList<Section> sections)
{
    QList<Action> actions;
    QVariantList shown;
    for (const Section &section : std::as_const(sections)) {
        QVariantList entries;
        for (const Action &action : section.actions) {
            if (!action.isOffered)
                continue;
            entries << QVariantMap{{"id", QString::number(actions.size())},
                                   {"icon", action.icon},
                                   {"color", action.color},
                                   {"label", m_ui.text(action.key)}};
            actions << action;
        }
        const QString title = section.key.isEmpty() ? QString() : m_ui.text(section.key);
        if (!entries.isEmpty())
            shown << QVariantMap{{"title", title}, {"isList", section.isList}, {"actions", entries}};
    }
    const QVariantMap values{{"title", name}, {"sections", shown}};
    const auto chosen = co_await m_ui.dialogs.showFloatingPanelDialog("PersonPanel", tile, values);
    if (chosen)
        actions[chosen->toInt()].run();
}

// Leads to another feature, if that is there.
PeopleMenus::Action PeopleMenus::door(const Action &action, const QString &name, const QVariantMap &values) const
{
    Action leading = action;
    leading.run = [this, name, values] { m_ui.openers.open(name, values); };
    leading.isOffered = action.isOffered && m_ui.openers.offers(name);
    return leading;
}

QList<PeopleMenus::Action> PeopleMenus::profileQuickActions(const ParticipantView &self) const
{
    const QVariantMap who{{"identity", self.identity}, {"name", self.name}};
    const QColor color = self.isPremium() ? 0xFFA000 : 0x1565C0;
    return {
        door({"storefront", 0x8A6A2F, "participants.quick.points_agent", {}, self.isReseller}, "points_agent", who),
        door({"manage-accounts", color, "participants.local.manage_profile", {}, self.isRegistered()},
             "profile_editor", {}),
        door({"account-circle", color, "participants.local.view_profile", {}, self.isRegistered()}, "profile", who),
        door({"photo-library", 0xE91E63, "participants.local.gift_showcase"}, "gift_showcase", {}),
    };
}

QList<PeopleMenus::Action> PeopleMenus::micQuickActions(const ParticipantView &self) const
{
    Floor &floor = *m_room.floor();
    if (floor.isSelfSpeaker()) {
        const Action leave{"mic-off", orange, "participants.local.leave_mic", [&] { floor.releaseFloor(); }};
        const auto toggle = [&] { floor.togglePauseMic(); };
        return {leave,
                {"mic", green, "participants.local.resume_broadcast", toggle, floor.broadcastMuted()},
                {"pause", 0xFF5722, "participants.local.pause_mic", toggle, floor.micEnabled() && !floor.broadcastMuted()}};
    }
    if (!m_room.localUser()->hasStaffAccess() || !floor.isSelfInMicQueue())
        return {};
    const qsizetype speakers = floor.speakers().size();
    const QVariantMap who{{"identity", self.identity}};
    return {
        door({"mic", green, "participants.local.shared_talk", {}, speakers >= 1 && speakers <= 4}, "grant_mic", who),
        door({"record-voice-over", orange, "participants.local.give_mic_to_me"}, "transfer_mic", who),
    };
}

// A root user needs nobody to be heard again.
QList<PeopleMenus::Action> PeopleMenus::selfUnmuteQuickActions(const ParticipantView &self) const
{
    if (m_room.localUser()->localRole() != 9)
        return {};
    const auto unmute = [&](const QString &type, const QString &icon, const QColor &color, bool isMuted) {
        const QVariantMap values{{"identity", self.identity}, {"type", type}};
        return door({icon, color, "participants.local.unmute_" + type, {}, isMuted}, "remove_mute", values);
    };
    const bool isAny = self.chatMuted || self.privateMuted || self.micMuted || self.cameraMuted;
    return {
        unmute("chat", "chat", green, self.chatMuted),     unmute("private", "forum", green, self.privateMuted),
        unmute("mic", "mic", green, self.micMuted),        unmute("camera", "videocam", green, self.cameraMuted),
        unmute("all", "lock-open", QColor(0x009688), isAny),
    };
}
