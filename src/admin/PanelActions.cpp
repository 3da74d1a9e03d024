#include "PanelActions.h"

#include "admin/MemberChanges.h"
#include "admin/MuteOrders.h"
#include "admin/MuteTexts.h"

using namespace std::chrono_literals;

static const QColor orange = 0xFF9800, &red = Outcome::red;

PanelActions::PanelActions(const Ui &ui, ServiceApi &api, RoomSession &session)
    : m_ui(ui), m_session(session), m_calls(api, session.localUser().join()),
      m_members(std::make_unique<MemberChanges>(ui, session, *this))
{
}

PanelActions::~PanelActions() = default;

void PanelActions::run(const Question &question, Action action, Clock::Duration settling)
{
    m_flows.run([this, question, action, settling]() -> Task<> {
        const bool isSure = co_await m_ui.ask(question);
        if (isSure)
            co_await carryOutAndTell(action, settling);
    });
}

Task<> PanelActions::carryOutAndTell(Action action, Clock::Duration settling)
{
    if (!m_calls.hasSession()) {
        m_ui.notices.showSnackBar(m_ui.text("error.no_session"), Outcome::red);
        co_return;
    }
    co_await carryOut(m_ui, m_ui.text("admin.in_progress"), action());
    if (settling > 0s)
        co_await m_ui.clock.sleep(settling);
    Q_EMIT changed();
}

// Bans

void PanelActions::unban(const BanRecord &ban)
{
    const bool isIp = ban.kind == BanKind::Ip;
    const Question question{.title = "admin.unban_title",
                            .text = isIp ? "admin.unban_ip_confirm" : "admin.unban_device_confirm",
                            .cancel = "admin.cancel",
                            .confirm = "admin.unban_button",
                            .values = {{"ipCode", ban.code}, {"name", ban.name}},
                            .icon = "lock-open",
                            .iconColor = Outcome::green};
    run(question, [this, ban]() -> Task<Outcome> {
        const ApiReply reply = co_await m_calls.postUnban(ban.kind, ban.id);
        co_return reply.isSuccess() ? Outcome::done(m_ui.text("admin.unban_success"))
                                    : Outcome::failed(refusalText(reply, m_ui.text("admin.unban_failed")));
    });
}

void PanelActions::banOnlineUser(const OnlineUser &user, BanKind kind)
{
    const bool isIp = kind == BanKind::Ip;
    const Question question{.title = "admin.confirm_ban",
                            .text = isIp ? "admin.confirm_ban_ip" : "admin.confirm_ban_device",
                            .cancel = "admin.cancel",
                            .confirm = "admin.ban_button",
                            .values = {{"ipCode", user.ipCode}, {"name", user.displayName}},
                            .icon = "block",
                            .confirmColor = isIp ? red : orange};
    ban(user, kind, question, true);
}

void PanelActions::banFromLog(const ActivityLogEntry &entry, BanKind kind)
{
    const bool isIp = kind == BanKind::Ip;
    const Question question{.title = isIp ? "admin.confirm_ip_ban" : "admin.confirm_device_ban",
                            .text = isIp ? "admin.confirm_ip_ban_msg" : "admin.confirm_device_ban_msg",
                            .cancel = "admin.cancel",
                            .confirm = isIp ? "admin.ban_ip" : "admin.ban_device",
                            .values = {{"ipCode", entry.ipCode}, {"name", entry.displayName}},
                            .icon = "block",
                            .confirmColor = isIp ? red : orange};
    ban(entry, kind, question, false);
}

void PanelActions::ban(const OnlineUser &user, BanKind kind, const Question &question, bool isHere)
{
    const Action ban = [this, user, kind, isHere]() -> Task<Outcome> {
        const bool isIp = kind == BanKind::Ip;
        ModerationTarget target;
        target.name = user.displayName;
        target.userId = user.userId;
        target.ipCode = user.ipCode;
        const ApiReply reply = co_await m_calls.postBanUser(target, kind, 0);
        if (!reply.isSuccess())
            co_return Outcome::failed(m_ui.text(isIp ? "admin.ip_ban_failed" : "admin.device_ban_failed"));
        if (isHere) {
            sendOut(user.userId, user.displayName, kind);
            Q_EMIT userBanned(user.userId);
        }
        co_return Outcome::done(m_ui.text(isIp ? "admin.ip_banned_success" : "admin.device_banned_success"));
    };
    run(question, ban, isHere ? 2s : 0s); // he takes a moment to leave
}

void PanelActions::sendOut(qint64 userId, const QString &name, BanKind kind)
{
    const QStringList identities = identitiesOf(m_session, userId);
    for (const QString &identity : identities) {
        m_session.commands().sendFloorControl(kind == BanKind::Ip ? "BAN_IP" : "BAN_DEVICE", identity);
        m_session.commands().sendFloorControl("KICK", identity);
        const QVariantMap values{{"admin", m_session.localUser().displayName()}, {"target", name}};
        m_session.staffNotices().broadcastSystemNotification(
            {.key = "error.admin_kicked_user", .target = identity, .values = values});
    }
}

// Mutes

void PanelActions::removeMute(const MuteRecord &mute, const QList<MuteRecord> &others)
{
    const Question question{.title = "admin.remove_mute",
                            .text = "admin.confirm_unmute",
                            .cancel = "admin.cancel",
                            .confirm = "admin.yes_remove",
                            .values = {{"name", mute.displayName}},
                            .icon = "volume-up",
                            .iconColor = Outcome::green,
                            .confirmColor = red};
    run(question, [this, mute, others]() -> Task<Outcome> {
        const ApiReply reply = co_await m_calls.removeMuteOnService(mute.id);
        if (!reply.isSuccess())
            co_return Outcome::failed(m_ui.text("admin.mute_remove_failed"));
        order(mute, others);
        co_return Outcome::done(m_ui.text("admin.mute_removed"));
    });
}

void PanelActions::updateMute(const MuteRecord &mute, const QList<MuteRecord> &others)
{
    m_flows.run(chooseMute(mute, others));
}

Task<> PanelActions::chooseMute(MuteRecord mute, QList<MuteRecord> others)
{
    QVariantList types;
    for (const MuteType type : {MuteType::Chat, MuteType::Mic, MuteType::Camera, MuteType::Private, MuteType::All})
        types << QVariantMap{{"id", memberName(type)},
                             {"text", muteTypeText(m_ui.texts, type)},
                             {"color", muteTypeColor(type)}};
    const QVariantMap values{{"name", mute.displayName}, {"types", types}, {"chosen", memberName(mute.type)}};
    const auto answer = co_await m_ui.dialogs.showAppDialog("EditMuteTypeDialog", values);
    const auto type = answer ? memberNamed<MuteType>(answer->toString()) : std::nullopt;
    if (!type)
        co_return;
    const Action update = [this, mute, others, type]() -> Task<Outcome> {
        const ApiReply reply = co_await m_calls.postUpdateMute(mute.id, *type);
        if (!reply.isSuccess())
            co_return Outcome::failed(m_ui.text("admin.mute_update_failed"));
        MuteRecord changed = mute;
        changed.type = *type;
        order(mute, others + QList{changed});
        co_return Outcome::done(m_ui.text("admin.mute_updated"));
    };
    co_await carryOutAndTell(update);
}

// His own program obeys the room, not the service: the old mute is lifted, and what holds now is told with its end.
void PanelActions::order(const MuteRecord &before, QList<MuteRecord> now)
{
    const QDateTime time = m_ui.clock.now();
    now.removeIf([&](const MuteRecord &mute) {
        return !mute.isOfSamePerson(before) || (mute.expiresAt.isValid() && mute.expiresAt <= time);
    });
    // Of two for the same, the longer one comes last.
    std::stable_sort(now.begin(), now.end(), [](const MuteRecord &one, const MuteRecord &other) {
        return one.expiresAt.isValid() && (!other.expiresAt.isValid() || one.expiresAt < other.expiresAt);
    });
    const QString googleId = noPlaceholderId(before.googleId) ? before.googleId : QString();
    const QStringList identities = identitiesOf(m_session, before.userId, googleId);
    for (const QString &identity : identities) {
        orderUnmute(m_session, identity, before.type);
        for (const MuteRecord &mute : std::as_const(now)) {
            const QString end = mute.expiresAt.toUTC().toString(Qt::ISODateWithMs);
            orderMute(m_session, identity, mute.type, end.isEmpty() ? QJsonObject() : QJsonObject{{"expires_at", end}});
        }
    }
}

// Records

void PanelActions::clearActivityLog()
{
    const Question question{.title = "admin.confirm_clear_log",
                            .text = "admin.clear_log_warning",
                            .cancel = "admin.cancel",
                            .confirm = "admin.clear_log",
                            .icon = "warning",
                            .isDangerous = true};
    run(question, [this]() -> Task<Outcome> {
        const ApiReply reply = co_await m_calls.postClearActivityLog();
        if (!reply.isSuccess())
            co_return Outcome::failed(m_ui.text("admin.log_clear_failed"));
        Q_EMIT logCleared();
        co_return Outcome::done(m_ui.text("admin.log_cleared_success"));
    });
}

void PanelActions::deleteAllReports()
{
    const Question question{.title = "admin.delete_reports_title",
                            .text = "admin.confirm_delete_reports",
                            .cancel = "admin.cancel",
                            .confirm = "admin.delete_all",
                            .icon = "warning",
                            .isDangerous = true};
    run(question, [this]() -> Task<Outcome> {
        const ApiReply reply = co_await m_calls.postDeleteAllReports();
        co_return reply.isSuccess() ? Outcome::done(m_ui.text("admin.reports_deleted_success"))
                                    : Outcome::failed(m_ui.text("admin.reports_delete_failed"));
    });
}
