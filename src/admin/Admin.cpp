/*
 * Registers what staff can do to a person as named openers, so that other features can offer these
 * without knowing the classes behind them. Each opener has a condition, isOpen, and an action, and
 * both find the person through the map's "identity". The actions go to the members and stage
 * objects in m_parts, which belong to a session, or to a dialog. openMenu() builds the full menu
 * from the same parts.
 */
#include "Admin.h"

static QString identityOf(const QVariantMap &who)
{
    return who["identity"].toString();
}

// The factory keeps references to ui and api, so both must outlive this object.
Admin::Admin(const Ui &ui, ServiceApi &api, RoomController &room, Warnings &warnings)
    : m_ui(ui), m_room(room),
      m_parts(room, [&ui, &api](RoomSession &session) { return std::make_unique<Parts>(ui, api, session); })
{
    offerStage();
    offerUnmute();
    offerWarning(warnings);
    offerPointsAgent();
}

std::unique_ptr<MemberMenu> Admin::openMenu(const QString &identity) const
{
    return std::make_unique<MemberMenu>(m_room.session(), m_parts->calls, m_parts->members, m_parts->stage, identity);
}

// Staff in the microphone queue can take the microphone or join the speaker without waiting for their turn.
void Admin::offerStage()
{
    const auto mayTake = [this](const QVariantMap &who) {
        // Both must hold: staff access, and a place of that person in the queue. Somebody who has
        // left the queue is therefore no longer offered.
        return m_room.localUser()->hasStaffAccess() && m_room.floor()->micQueue().contains(identityOf(who));
    };
    // Captures a copy of mayTake, as the local one is gone by the time isOpen is called. Joining
    // also needs a place that can be shared.
    const auto mayJoin = [this, mayTake](const QVariantMap &who) {
        return mayTake(who) && StageActions::hasSharedPlace(*m_room.floor());
    };
    m_ui.openers.offer(
        "grant_mic", {.icon = "mic", .color = 0x4CAF50, .text = "participants.local.shared_talk", .isOpen = mayJoin},
        [this](const QVariantMap &who) { m_parts->stage.grantMic({m_room.session(), identityOf(who)}); });
    m_ui.openers.offer(
        "transfer_mic",
        {.icon = "record-voice-over",
         .color = 0xFF9800,
         .text = "participants.local.give_mic_to_me",
         .isOpen = mayTake},
        [this](const QVariantMap &who) { m_parts->stage.transferMic({m_room.session(), identityOf(who)}); });
}

// A root can lift his own mutes. Agreed: a master can't. Only the user's own menu has this entry.
void Admin::offerUnmute()
{
    const auto isMuted = [this](const QVariantMap &who) {
        // The map's "type" selects the kinds to look at, and each kind points to its own member of
        // MuteStatus. One of them being on is enough.
        const MuteStatus mutes = m_room.mutes()->of(identityOf(who));
        const auto kinds = MuteStatus::kindsNamed(who["type"].toString());
        return m_room.localUser()->localRole() == roles::root &&
               std::any_of(kinds.begin(), kinds.end(), [&](const auto &kind) { return (mutes.*kind.mute).isOn; });
    };
    m_ui.openers.offer(
        "remove_mute",
        {.icon = "lock-open", .color = 0x4CAF50, .text = "participants.local.unmute_all", .isOpen = isMuted},
        [this](const QVariantMap &who) {
            // A name that isn't a MuteType does nothing.
            if (const auto type = memberNamed<MuteType>(who["type"].toString()))
                m_parts->members.unmuteParticipant({m_room.session(), identityOf(who)}, *type);
        });
}

void Admin::offerWarning(Warnings &warnings)
{
    const auto mayWarn = [this](const QVariantMap &who) { return mayActOn(m_room.session(), identityOf(who)); };
    m_ui.openers.offer("warn_member",
                       {.icon = "warning", .color = 0xF57C00, .text = "participants.quick.warning", .isOpen = mayWarn},
                       [this, &warnings](const QVariantMap &who) {
                           // Held by reference, so the Warnings object must live as long as this
                           // opener can be used.
                           warnings.showWarnUserDialog({m_room.session(), identityOf(who)});
                       });
}

void Admin::offerPointsAgent()
{
    const auto isAgent = [this](const QVariantMap &who) {
        // The person may not be among the participants, in which case the pointer is null and the
        // entry isn't offered.
        const ParticipantView *participant = m_room.participants()->find(identityOf(who));
        return participant && participant->isReseller;
    };
    m_ui.openers.offer(
        "points_agent",
        {.icon = "storefront", .color = 0x8A6A2F, .text = "participants.quick.points_agent", .isOpen = isAgent},
        [this](const QVariantMap &who) {
            // The lambda itself is passed, not the task it returns: a coroutine reads its captures
            // from the lambda object, and one called right here would be destroyed at the end of
            // the statement. The name is copied because who is only a reference.
            m_room.session().flows().run([this, name = who["name"]]() -> Task<> {
                const QVariantMap values{{"name", name}};
                co_await m_ui.dialogs.showAppDialog("PointsAgentDialog", values);
            });
        });
}
