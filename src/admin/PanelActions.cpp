#include "PanelActions.h"

#include "admin/ActivityLog.h"
#include "admin/MemberChanges.h"
#include "admin/MuteOrders.h"
#include "admin/MuteTexts.h"
#include "base/Json.h"
#include "ui/Theme.h"

using namespace std::chrono_literals;

static const QColor orange = Theme::warningColor(), red = Theme::dangerColor();

PanelActions::PanelActions(const Ui &ui, ServiceApi &api, RoomSession &session)
    : m_ui(ui), m_session(session), m_calls(api, session.localUser().join()), m_changes(ui, session, m_calls),
      m_members(std::make_unique<MemberChanges>(ui, session, *this))
{}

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
        m_ui.notices.showSnackBar(m_ui.text("error.no_session"), Notices::Failure);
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
                            .iconColor = Theme::successColor()};
    run(question, [this, ban]() -> Task<Outcome> {
        const ChangeResult result = co_await m_changes.liftBan(ban);
        co_return Outcome::of(m_ui, result, m_ui.text("admin.unban_success"), m_ui.text("admin.unban_failed"));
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
    ban(user, kind, question);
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
    ban(entry, kind, question);
}

void PanelActions::ban(const OnlineUser &user, BanKind kind, const Question &question)
{
    const QString googleId = isRealCode(user.googleId) ? user.googleId : QString();
    const Action ban = [this, user, kind, googleId]() -> Task<Outcome> {
        const bool isIp = kind == BanKind::Ip;
        ModerationTarget target;
        target.name = user.displayName;
        target.userId = user.userId;
        target.googleId = googleId;
        target.ipCode = user.ipCode;
        const ChangeResult result = co_await m_changes.ban(target, kind, withoutEnd);
        if (result.isDone()) {
            sendOut(identitiesOf(m_session, user.userId, googleId), user.displayName, kind);
            Q_EMIT userBanned(user);
        }
        co_return Outcome::of(m_ui, result, m_ui.text(isIp ? "admin.ip_banned_success" : "admin.device_banned_success"),
                              m_ui.text(isIp ? "admin.ip_ban_failed" : "admin.device_ban_failed"));
    };
    const bool isHere = !identitiesOf(m_session, user.userId, googleId).isEmpty();
    run(question, ban, isHere ? 2s : 0s); // he needs a moment to leave the room
}

void PanelActions::sendOut(const QStringList &identities, const QString &name, BanKind kind)
{
    for (const QString &identity : identities) {
        m_session.commands().sendFloorControl(kind == BanKind::Ip ? "BAN_IP" : "BAN_DEVICE", identity);
        m_session.commands().sendFloorControl("KICK", identity);
        const QVariantMap values{{"admin", m_session.localUser().displayName()}, {"target", name}};
        m_session.staffNotices().broadcastSystemNotification(
            {.key = "error.admin_kicked_user", .target = identity, .values = values});
    }
}

// Mutes

void PanelActions::removeMute(const MuteRecord &mute)
{
    const Question question{.title = "admin.remove_mute",
                            .text = "admin.confirm_unmute",
                            .cancel = "admin.cancel",
                            .confirm = "admin.yes_remove",
                            .values = {{"name", mute.displayName}},
                            .icon = "volume-up",
                            .iconColor = Theme::successColor(),
                            .confirmColor = red};
    run(question, [this, mute]() -> Task<Outcome> {
        const ChangeResult result = co_await m_changes.liftMute(mute);
        const QList<MuteRecord> none;
        co_await orderMutes(mute, result, none);
        co_return Outcome::of(m_ui, result, m_ui.text("admin.mute_removed"), m_ui.text("admin.mute_remove_failed"));
    });
}

void PanelActions::updateMute(const MuteRecord &mute)
{
    m_flows.run(chooseMute(mute));
}

Task<> PanelActions::chooseMute(MuteRecord mute)
{
    QVariantList types;
    for (const MuteType type : {MuteType::Chat, MuteType::Mic, MuteType::Camera, MuteType::Private, MuteType::All})
        types << QVariantMap{
            {"id", memberName(type)}, {"text", muteTypeText(m_ui.texts, type)}, {"color", muteTypeColor(type)}};
    const QVariantMap values{{"name", mute.displayName}, {"types", types}, {"chosen", memberName(mute.type)}};
    const auto answer = co_await m_ui.dialogs.showAppDialog("EditMuteTypeDialog", values);
    const auto type = answer ? memberNamed<MuteType>(answer->toString()) : std::nullopt;
    if (!type)
        co_return;
    const Action update = [this, mute, type]() -> Task<Outcome> {
        const ChangeResult result = co_await m_changes.changeMute(mute, *type);
        QList<MuteRecord> changed{mute};
        changed.first().type = *type;
        co_await orderMutes(mute, result, changed);
        co_return Outcome::of(m_ui, result, m_ui.text("admin.mute_updated"), m_ui.text("admin.mute_update_failed"));
    };
    co_await carryOutAndTell(update);
}

// Tells the room which mutes of this person are in force now, as his own program only obeys the room. The service is
// asked for them: the panel may have shown old records, and an answer may have been lost. `otherwise` is used when
// the service doesn't answer.
Task<> PanelActions::orderMutes(MuteRecord before, ChangeResult result, QList<MuteRecord> otherwise)
{
    const RoomRecords records(m_ui.texts, m_calls);
    auto mutes = co_await records.mutes();
    if (!mutes && result.isDone())
        mutes = otherwise;
    if (!mutes)
        co_return;
    const MuteStatus now = muteStatusOf(*mutes, before.userId, before.googleId, m_ui.clock.now());
    const QStringList identities = identitiesOf(m_session, before.userId, before.googleId);
    for (const QString &identity : identities)
        orderMutesInForce(m_session, identity, now, before.type);
}

// Records

// A cleared log still holds the people who are in the room, and new visits may have been added since. So only an empty
// list proves that it was cleared; any other proves nothing.
static std::optional<bool> isCleared(const QJsonObject &reply)
{
    const QJsonArray visits = reply["logs"].toArray();
    const bool isEmpty = std::all_of(visits.begin(), visits.end(),
                                     [](const auto &visit) { return jsonBool(visit.toObject()["is_online"]); });
    return isEmpty ? std::optional(true) : std::nullopt;
}

static std::optional<bool> hasNoReports(const QJsonObject &reply)
{
    return reply["reports"]["reports"].toArray().isEmpty() ? std::optional(true) : std::nullopt;
}

void PanelActions::clearActivityLog()
{
    const Question question{.title = "admin.confirm_clear_log",
                            .text = "admin.clear_log_warning",
                            .cancel = "admin.cancel",
                            .confirm = "admin.clear_log",
                            .icon = "warning",
                            .isDangerous = true};
    run(question, [this]() -> Task<Outcome> {
        Change change;
        change.tries = 2;
        change.send = [this] { return m_calls.postClearActivityLog(); };
        change.holds = [this] {
            const QJsonObject firstPage{{"offset", 0}, {"limit", ActivityLog::activityLogPageSize}};
            return m_calls.look("get_room_activity_log", isCleared, firstPage);
        };
        const ChangeResult result = co_await makeChange(m_ui.clock, change);
        if (result.kind != ChangeResult::Refused)
            Q_EMIT logCleared(); // the tab loads the log anew and shows what is left
        co_return Outcome::of(m_ui, result, m_ui.text("admin.log_cleared_success"),
                              m_ui.text("admin.log_clear_failed"));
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
        Change change;
        change.tries = 2;
        change.send = [this] { return m_calls.postDeleteAllReports(); };
        change.holds = [this] { return m_calls.look("get_admin_dashboard", hasNoReports); };
        const ChangeResult result = co_await makeChange(m_ui.clock, change);
        co_return Outcome::of(m_ui, result, m_ui.text("admin.reports_deleted_success"),
                              m_ui.text("admin.reports_delete_failed"));
    });
}
