#include "MemberActions.h"

#include "admin/ConnectionInfo.h"
#include "admin/MuteOrders.h"
#include "admin/MuteTexts.h"
#include "admin/RoleTexts.h"
#include "ui/Theme.h"

// Nothing when a command has been sent to the room.
static Task<std::optional<Failure>> failureOf(Eventual<> sent)
{
    try {
        co_await sent;
        co_return std::nullopt;
    } catch (const FailureError &error) {
        co_return error.failure;
    }
}

void MemberActions::changeParticipantRole(const ModerationTarget &target, int role)
{
    m_flows.run(changeRole(target, role));
}

void MemberActions::muteParticipant(const ModerationTarget &target, MuteType type)
{
    m_flows.run(mute(target, type));
}

void MemberActions::unmuteParticipant(const ModerationTarget &target, MuteType type)
{
    m_flows.run(unmute(target, type));
}

void MemberActions::banParticipant(const ModerationTarget &target, BanKind kind)
{
    m_flows.run(ban(target, kind));
}

void MemberActions::kickParticipant(const ModerationTarget &target)
{
    m_flows.run(kick(target));
}

void MemberActions::showParticipantUserInfo(const ModerationTarget &target)
{
    m_flows.run(fetchAndShowUserInfo(m_ui, m_calls, target));
}

Task<std::optional<int>> MemberActions::askHowLong(QVariantMap question) const
{
    question.insert("durations", muteDurationOptions(m_ui.texts));
    const auto minutes = co_await m_ui.dialogs.showAppDialog("RestrictionDialog", question);
    co_return minutes ? std::optional(minutes->toInt()) : std::nullopt;
}

QJsonObject MemberActions::timeSpan(int minutes) const
{
    if (minutes < 1)
        return {};
    const QDateTime end = m_ui.clock.now().toUTC().addSecs(minutes * 60);
    return {{"duration_minutes", minutes}, {"expires_at", end.toString(Qt::ISODateWithMs)}};
}

QString MemberActions::withDuration(const QString &sentence, int minutes) const
{
    if (minutes < 1)
        return sentence;
    const QVariantMap values{{"duration", durationLabel(m_ui.texts, minutes)}};
    return sentence + u' ' + m_ui.text("participants.duration.lasting", values);
}

void MemberActions::announce(const QString &key, const ModerationTarget &target, QVariantMap values)
{
    values.insert("admin", m_session.localUser().displayName());
    values.insert("target", target.name);
    m_session.staffNotices().broadcastSystemNotification({.key = key, .target = target.identity, .values = values});
}

// Roles

Task<> MemberActions::changeRole(ModerationTarget target, int role)
{
    const QVariantMap values{{"name", target.name}, {"role", roleLabel(m_ui.texts, role)}};
    co_await carryOut(m_ui, m_ui.text("participants.member.adding", values), giveRole(target, role, values));
}

Task<Outcome> MemberActions::giveRole(ModerationTarget target, int role, QVariantMap values)
{
    const auto failed = [this](const QString &reason) {
        return Outcome::failed(m_ui.text("participants.member.failed", {{"error", reason}}));
    };
    if (target.googleId.isEmpty())
        co_return failed(m_ui.text("error.cannot_determine_user_id"));
    if (!m_calls.hasSession())
        co_return failed(m_ui.text("error.no_session"));
    const ChangeResult result = co_await m_changes.giveRole(target, role);
    if (result.kind == ChangeResult::Refused)
        co_return failed(refusalText(m_ui.texts, result.reply, m_ui.text("error.add_failed")));
    if (!result.isDone())
        co_return Outcome::of(m_ui, result, {}, {});

    m_session.roles().setRole(target.identity, role);
    const QVariantMap told{{"admin", m_session.localUser().displayName()},
                           {"action", m_ui.text("error.action_add")},
                           {"target", target.name},
                           {"role", roleLabel(m_ui.texts, role)}};
    m_session.staffNotices().broadcastAdminAlert(m_ui.text("error.member_role_changed", told));
    co_return Outcome::done(m_ui.text("participants.member.added", values));
}

// Mutes

Task<> MemberActions::mute(ModerationTarget target, MuteType type)
{
    const QVariantMap about{{"name", target.name}, {"type", m_ui.text("participants.mute.type_" + memberName(type))}};
    const QVariantMap question{{"title", muteTypeLabel(m_ui.texts, type)},
                               {"icon", muteTypeIcon(type)},
                               {"accent", muteTypeColor(type)},
                               {"text", m_ui.text("participants.mute.confirm_text", about)},
                               {"effect", muteTypeDescription(m_ui.texts, type)},
                               {"cancelText", m_ui.text("participants.mute.cancel")},
                               {"confirmText", m_ui.text("participants.mute.confirm")}};
    const auto minutes = co_await askHowLong(question);
    if (minutes)
        co_await carryOut(m_ui, m_ui.text("participants.mute.applying", about), addMute(target, type, *minutes));
}

Task<Outcome> MemberActions::addMute(ModerationTarget target, MuteType type, int minutes)
{
    const QVariantMap values{{"name", target.name}, {"type", muteRestrictionText(m_ui.texts, type)}};
    if (!m_calls.hasSession())
        co_return Outcome::failed(m_ui.text("participants.mute.session_error"));
    const ChangeResult result = co_await m_changes.mute(target, type, minutes);
    if (result.isDone()) {
        orderMute(m_session, target.identity, type, timeSpan(minutes));
        announce("error.admin_muted_user", target, {{"muteType", memberName(type)}});
    }
    const QString done = withDuration(m_ui.text("participants.mute.applied", values), minutes);
    co_return Outcome::of(m_ui, result, done, m_ui.text("participants.mute.apply_failed", values));
}

Task<> MemberActions::unmute(ModerationTarget target, MuteType type)
{
    const QVariantMap about{{"name", target.name}};
    co_await carryOut(m_ui, m_ui.text("participants.unmute.removing", about), removeMute(target, type));
}

Task<Outcome> MemberActions::removeMute(ModerationTarget target, MuteType type)
{
    if (!m_calls.hasSession())
        co_return Outcome::failed(m_ui.text("participants.mute.session_error"));
    const ChangeResult result = co_await m_changes.unmute(target, type);
    if (result.isDone()) {
        orderUnmute(m_session, target.identity, type);
        announce("error.admin_unmuted_user", target, {{"muteType", memberName(type)}});
    }
    const QVariantMap lifted{{"type", muteTypeLabel(m_ui.texts, type)}, {"name", target.name}};
    co_return Outcome::of(m_ui, result, m_ui.text("participants.unmute.removed", lifted),
                          m_ui.text("participants.unmute.remove_failed", lifted));
}

// Kick and bans

Task<> MemberActions::ban(ModerationTarget target, BanKind kind)
{
    const QString texts = kind == BanKind::Ip ? "participants.ban_ip." : "participants.ban_device.";
    const QVariantMap values{{"name", target.name}};
    const QVariantMap question{{"title", m_ui.text(texts + "title")},
                               {"icon", kind == BanKind::Ip ? "wifi-off" : "phonelink-erase"},
                               {"accent", kind == BanKind::Ip ? Theme::dangerColor() : Theme::warningColor()},
                               {"text", m_ui.text(texts + "confirm", values)},
                               {"cancelText", m_ui.text(texts + "cancel")},
                               {"confirmText", m_ui.text(texts + "button")}};
    const auto minutes = co_await askHowLong(question);
    if (minutes)
        co_await carryOut(m_ui, m_ui.text(texts + "banning", values), sendAway(target, kind, *minutes));
}

// The commands make his program leave the room at once; the service's record keeps him from coming back.
Task<Outcome> MemberActions::sendAway(ModerationTarget target, BanKind kind, int minutes)
{
    const QString texts = kind == BanKind::Ip ? "participants.ban_ip." : "participants.ban_device.";
    const QVariantMap values{{"name", target.name}};
    if (!m_calls.hasSession())
        co_return Outcome::failed(m_ui.text("error.no_session"));
    m_session.commands().sendFloorControl(kind == BanKind::Ip ? "BAN_IP" : "BAN_DEVICE", target.identity,
                                          timeSpan(minutes));
    const Eventual<> kicked = m_session.commands().sendFloorControl("KICK", target.identity);
    const ChangeResult result = co_await m_changes.ban(target, kind, minutes);
    if (result.isDone()) {
        announce("error.admin_banned_user", target);
        co_return Outcome::done(withDuration(m_ui.text(texts + "success", values), minutes));
    }
    const auto failure = co_await failureOf(kicked);
    if (failure)
        co_return Outcome::of(m_ui, result, {}, m_ui.text("error.connection_error"));
    // His program was told to leave, but without a record of the ban he can come back.
    co_return Outcome{withDuration(m_ui.text(texts + "sent", values), minutes), Outcome::HalfDone};
}

Task<> MemberActions::kick(ModerationTarget target)
{
    const QVariantMap values{{"name", target.name}};
    const Question question{.title = "participants.kick.title",
                            .text = "participants.kick.confirm",
                            .cancel = "participants.kick.cancel",
                            .confirm = "participants.kick.button",
                            .values = values,
                            .icon = "person-remove",
                            .iconColor = 0xFF5722,
                            .confirmColor = 0xFF5722};
    const bool isSure = co_await m_ui.ask(question);
    if (!isSure)
        co_return;
    const Eventual<> kicked = m_session.commands().sendFloorControl("KICK", target.identity);
    const auto failure = co_await failureOf(kicked);
    if (failure) {
        const bool isForbidden = failure->kind == Failure::NotPermitted;
        const QString why = isForbidden ? "participants.kick.forbidden" : "error.connection_error";
        Outcome::failed(m_ui.text(why, values)).tell(m_ui);
        co_return;
    }
    announce("error.admin_kicked_user", target);
    Outcome::done(m_ui.text("participants.kick.success", values)).tell(m_ui);
}
