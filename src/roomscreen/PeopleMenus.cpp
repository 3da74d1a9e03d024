#include "PeopleMenus.h"

struct PeopleMenus::Action {
    QString icon = {};
    QColor color = {};
    QString key = {}; // of its text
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
    const QList<Section> sections = {
        {"", true, {door("points_agent", who)}},
        {"", false, memberQuickActions(member)},
    };
    co_await choose(tile, member.name, sections);
}

QList<PeopleMenus::Action> PeopleMenus::memberQuickActions(const ParticipantView &member)
{
    const QVariantMap who{{"identity", member.identity}, {"name", member.name}};
    const bool isIgnored = m_chat.privacy()->isUserIgnored(member.identity);
    return {
        {"forum", 0x42A5F5, "participants.quick.private_chat",
         [this, member] { m_chat.conversations()->openPrivateChat(member.identity); },
         !m_room.mutes()->localPrivateMuted()},
        {"alternate-email", 0x009688, "participants.quick.mention",
         [this, member] { Q_EMIT m_messages.mentioned(member.name); }},
        {isIgnored ? "person" : "person-off", 0x607D8B,
         isIgnored ? "participants.quick.unignore" : "participants.quick.ignore",
         [this, member] { toggleIgnored(member); }},
        door("send_gift", who),
        door("member_showcase", who, "participants.quick.gift_showcase"),
        door("profile", who, "participants.quick.profile"),
        door("member_camera", who),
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

// Leads to another feature, if that lets in for these values now. `key` is of a text of the menu's own.
PeopleMenus::Action PeopleMenus::door(const QString &name, const QVariantMap &values, const QString &key) const
{
    const std::optional<DoorEntry> entry = m_ui.openers.entry(name, values);
    if (!entry)
        return {.isOffered = false};
    return {entry->icon, entry->color, key.isEmpty() ? entry->text : key,
            [this, name, values] { m_ui.openers.open(name, values); }};
}

QList<PeopleMenus::Action> PeopleMenus::profileQuickActions(const ParticipantView &self) const
{
    const QVariantMap who{{"identity", self.identity}, {"name", self.name}};
    return {
        door("points_agent", who),
        door("profile_editor"),
        door("profile", who, "participants.local.view_profile"),
        door("gift_showcase", {}, "participants.local.gift_showcase"),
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
    const QVariantMap who{{"identity", self.identity}};
    return {
        door("grant_mic", who, "participants.local.shared_talk"),
        door("transfer_mic", who, "participants.local.give_mic_to_me"),
    };
}

QList<PeopleMenus::Action> PeopleMenus::selfUnmuteQuickActions(const ParticipantView &self) const
{
    const auto unmute = [&](const QString &type, const QString &icon, const QString &key) {
        Action action = door("remove_mute", {{"identity", self.identity}, {"type", type}}, key);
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
