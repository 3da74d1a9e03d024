/*
 * Carries out what staff do to one person in the room. The public methods start coroutines in one
 * shared scope, m_flows, and return at once. Role changes and mutes send their request through
 * carryOut and, once it is done, pass the result on to the room and the other staff. Bans and
 * kicks ask their question here and leave the rest to m_removals, while the connection lookup is a
 * flow of its own.
 */
#include "MemberActions.h"

#include "admin/ConnectionInfo.h"
#include "admin/MuteOrders.h"
#include "admin/MuteTexts.h"
#include "admin/RoleTexts.h"
#include "ui/Theme.h"

void MemberActions::changeParticipantRole(const ModerationTarget &target, int role)
{
    // The coroutine takes the target by value, so the caller's reference needn't outlive this
    // call. The same goes for the other flows started here.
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
    // `question` is a copy of the caller's map, so the durations can be added to it without
    // changing the original.
    question.insert("durations", muteDurationOptions(m_ui.texts));
    const auto minutes = co_await m_ui.dialogs.showAppDialog("RestrictionDialog", question);
    // A closed dialog gives an empty result, which callers must tell apart from 0 minutes: 0 is an
    // answer and the action goes on.
    co_return minutes ? std::optional(minutes->toInt()) : std::nullopt;
}

QString MemberActions::withDuration(const QString &sentence, int minutes) const
{
    // Below one minute there is no duration to name, so the sentence stays as it is. With 60, a
    // space and the "lasting" text with the label for 60 minutes are appended.
    if (minutes < 1)
        return sentence;
    const QVariantMap values{{"duration", durationLabel(m_ui.texts, minutes)}};
    return sentence + u' ' + m_ui.text("participants.duration.lasting", values);
}

bool MemberActions::hasSession() const
{
    if (!m_calls.hasSession())
        Outcome::failed(m_ui.text("error.no_session")).tell(m_ui);
    return m_calls.hasSession();
}

// Roles

Task<> MemberActions::changeRole(ModerationTarget target, int role)
{
    const QVariantMap values{{"name", target.name}, {"role", roleLabel(m_ui.texts, role)}};
    const auto failed = [this](const QString &key) {
        Outcome::failed(m_ui.text("participants.member.failed", {{"error", m_ui.text(key)}})).tell(m_ui);
    };
    // Role changes are tied to the account, so a target without a googleId is refused before
    // anything is sent. If the session is missing as well, the message names the missing id.
    if (target.googleId.isEmpty() || !m_calls.hasSession()) {
        failed(target.googleId.isEmpty() ? "error.cannot_determine_user_id" : "error.no_session");
        co_return;
    }
    // The action captures copies of the Ui, the changes and the target instead of `this`, because
    // the request belongs to the account and may go on when the room's session, and this object
    // with it, is over.
    const Outcome::Action give = [ui = Ui(m_ui), changes = changes(), target, role, values]() -> Task<Outcome> {
        const ChangeResult result = co_await changes.giveRole(target, role);
        // A refusal is handled here to put the service's reason into the sentence about the failed
        // change. Other results go through Outcome::of.
        if (result.kind == ChangeResult::Refused) {
            const QString reason = refusalText(ui.texts, result.reply, ui.text("error.add_failed"));
            co_return Outcome::failed(ui.text("participants.member.failed", {{"error", reason}}));
        }
        co_return Outcome::of(ui, result, ui.text("participants.member.added", values), {});
    };
    const QString progress = m_ui.text("participants.member.adding", values);
    const Outcome outcome = co_await carryOut(m_ui, m_calls.matter("records/role"), progress, give);
    if (!outcome.isDone())
        co_return;
    // The room learns of the new role after the service has accepted it. Doing this before the
    // check above would show a role that a refused request never gave.
    m_session.roles().setRole(target.identity, role);
    // The alert is sent as finished text in the sender's language, unlike announce, which passes
    // on a key and its values.
    const QVariantMap told{{"admin", m_session.localUser().displayName()},
                           {"action", m_ui.text("error.action_add")},
                           {"target", target.name},
                           {"role", roleLabel(m_ui.texts, role)}};
    m_session.staffNotices().broadcastAdminAlert(m_ui.text("error.member_role_changed", told));
}

// Mutes

Task<> MemberActions::mute(ModerationTarget target, MuteType type)
{
    // `about` names the type for the question and the progress notice; `values` further down words
    // it as a restriction for the result.
    const QVariantMap about{{"name", target.name}, {"type", m_ui.text("participants.mute.type_" + memberName(type))}};
    const QVariantMap question{{"title", muteTypeLabel(m_ui.texts, type)},
                               {"icon", muteTypeIcon(type)},
                               {"accent", muteTypeColor(type)},
                               {"text", m_ui.text("participants.mute.confirm_text", about)},
                               {"effect", muteTypeDescription(m_ui.texts, type)},
                               {"cancelText", m_ui.text("participants.mute.cancel")},
                               {"confirmText", m_ui.text("participants.mute.confirm")}};
    const auto minutes = co_await askHowLong(question);
    // The session is checked after the question because it can end while the dialog is open. The
    // order also spares a user who closed the dialog a message about it.
    if (!minutes || !hasSession())
        co_return;
    const QVariantMap values{{"name", target.name}, {"type", muteRestrictionText(m_ui.texts, type)}};
    const QString done = withDuration(m_ui.text("participants.mute.applied", values), *minutes);
    // `minutes` is known to hold a value from here on, so the action may dereference its copy
    // without a check.
    const Outcome::Action add = [ui = Ui(m_ui), changes = changes(), target, type, minutes, done,
                                 values]() -> Task<Outcome> {
        const ChangeResult result = co_await changes.mute(target, type, *minutes);
        co_return Outcome::of(ui, result, done, ui.text("participants.mute.apply_failed", values));
    };
    const QString progress = m_ui.text("participants.mute.applying", about);
    const Outcome outcome = co_await carryOut(m_ui, m_calls.matter("records/mute"), progress, add);
    if (!outcome.isDone())
        co_return;
    // The order to the room carries the same duration as the record at the service, converted with
    // the Ui's clock.
    orderMute(m_session, target.identity, type, timeSpan(m_ui.clock, *minutes));
    announce("error.admin_muted_user", target, type);
}

Task<> MemberActions::unmute(ModerationTarget target, MuteType type)
{
    // Lifting a mute asks no question, so the session is checked at the very start.
    if (!hasSession())
        co_return;
    const Outcome::Action remove = [ui = Ui(m_ui), changes = changes(), target, type]() -> Task<Outcome> {
        const QVariantMap lifted{{"type", muteTypeLabel(ui.texts, type)}, {"name", target.name}};
        const ChangeResult result = co_await changes.unmute(target, type);
        co_return Outcome::of(ui, result, ui.text("participants.unmute.removed", lifted),
                              ui.text("participants.unmute.remove_failed", lifted));
    };
    const QString progress = m_ui.text("participants.unmute.removing", {{"name", target.name}});
    // Uses the same matter, "records/mute", as mute does, so carryOut is given one name for both
    // directions.
    const Outcome outcome = co_await carryOut(m_ui, m_calls.matter("records/mute"), progress, remove);
    if (!outcome.isDone())
        co_return;
    orderUnmute(m_session, target.identity, type);
    announce("error.admin_unmuted_user", target, type);
}

void MemberActions::announce(const QString &key, const ModerationTarget &target, MuteType type)
{
    // `muteType` is the type's plain member name and not a translated label, as the notification
    // carries a key with values instead of a finished sentence.
    const QVariantMap values{
        {"admin", m_session.localUser().displayName()}, {"target", target.name}, {"muteType", memberName(type)}};
    m_session.staffNotices().broadcastSystemNotification({.key = key, .target = target.identity, .values = values});
}

// Removals and bans

Task<> MemberActions::ban(ModerationTarget target, BanKind kind)
{
    const bool isIp = kind == BanKind::Ip;
    // Both kinds of ban share the endings of their text keys: for an IP ban, "title" becomes
    // "participants.ban_ip.title". A text added for one kind is therefore needed under the other
    // prefix as well.
    const QString texts = isIp ? "participants.ban_ip." : "participants.ban_device.";
    const QVariantMap values{{"name", target.name}};
    const QVariantMap question{{"title", m_ui.text(texts + "title")},
                               {"icon", isIp ? "wifi-off" : "phonelink-erase"},
                               {"accent", isIp ? Theme::dangerColor() : Theme::warningColor()},
                               {"text", m_ui.text(texts + "confirm", values)},
                               {"cancelText", m_ui.text(texts + "cancel")},
                               {"confirmText", m_ui.text(texts + "button")}};
    const auto minutes = co_await askHowLong(question);
    if (!minutes || !hasSession())
        co_return;
    // The texts are completed here, including the duration in the success message, so m_removals
    // can report the outcome without knowing how the kinds differ in wording.
    const Removals::Ban ban{.kind = kind,
                            .minutes = *minutes,
                            .progress = m_ui.text(texts + "banning", values),
                            .done = withDuration(m_ui.text(texts + "success", values), *minutes),
                            .refused = m_ui.text(isIp ? "admin.ip_ban_failed" : "admin.device_ban_failed")};
    co_await m_removals.ban(target, ban);
}

Task<> MemberActions::kick(ModerationTarget target)
{
    const Question question{.title = "participants.kick.title",
                            .text = "participants.kick.confirm",
                            .cancel = "participants.kick.cancel",
                            .confirm = "participants.kick.button",
                            .values = {{"name", target.name}},
                            .icon = "person-remove",
                            .iconColor = 0xFF5722,
                            .confirmColor = 0xFF5722};
    // The flow holds its own copy of the target, so the kick still has it however long the
    // question stays open.
    const bool isSure = co_await m_ui.ask(question);
    if (isSure)
        co_await m_removals.kick(target);
}
