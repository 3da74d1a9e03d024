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
    : m_ui(ui), m_session(session), m_calls(api, session.localUser().join()), m_removals(ui, session, m_calls),
      m_members(std::make_unique<MemberChanges>(ui, session, *this))
{}

PanelActions::~PanelActions() = default;

void PanelActions::run(const Question &question, Outcome::Action action)
{
    m_flows.run([this, question, action]() -> Task<> {
        const bool isSure = co_await m_ui.ask(question);
        if (isSure)
            co_await carryOut(action);
    });
}

Task<Outcome> PanelActions::carryOut(Outcome::Action action, QString matter)
{
    if (!m_calls.hasSession()) {
        const Outcome outcome = Outcome::failed(m_ui.text("error.no_session"));
        outcome.tell(m_ui);
        co_return outcome;
    }
    co_return co_await ::carryOut(m_ui, m_calls.matter(matter), m_ui.text("admin.in_progress"), action);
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
    run(question, [ui = Ui(m_ui), changes = changes(), ban]() -> Task<Outcome> {
        const ChangeResult result = co_await changes.liftBan(ban);
        co_return Outcome::of(ui, result, ui.text("admin.unban_success"), ui.text("admin.unban_failed"));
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
    m_flows.run(ban(user, kind, question));
}

void PanelActions::banFromLog(const ActivityLogEntry &entry, BanKind kind)
{
    const bool isIp = kind == BanKind::Ip;
    const char *leaves = isIp ? "admin.confirm_ban_ip" : "admin.confirm_ban_device";
    const char *staysAway = isIp ? "admin.confirm_ip_ban_msg" : "admin.confirm_device_ban_msg";
    const Question question{.title = isIp ? "admin.confirm_ip_ban" : "admin.confirm_device_ban",
                            .text = entry.isOnline ? leaves : staysAway,
                            .cancel = "admin.cancel",
                            .confirm = isIp ? "admin.ban_ip" : "admin.ban_device",
                            .values = {{"ipCode", entry.ipCode}, {"name", entry.displayName}},
                            .icon = "block",
                            .confirmColor = isIp ? red : orange};
    m_flows.run(ban(entry, kind, question));
}

Task<> PanelActions::ban(OnlineUser user, BanKind kind, Question question)
{
    const bool isSure = co_await m_ui.ask(question);
    if (!isSure)
        co_return;
    if (!m_calls.hasSession()) {
        Outcome::failed(m_ui.text("error.no_session")).tell(m_ui);
        co_return;
    }
    const bool isIp = kind == BanKind::Ip;
    ModerationTarget target;
    target.name = user.displayName;
    target.userId = user.userId;
    target.googleId = isRealCode(user.googleId) ? user.googleId : QString();
    target.ipCode = user.ipCode;
    const Removals::Ban ban{.kind = kind,
                            .minutes = withoutEnd,
                            .progress = m_ui.text("admin.in_progress"),
                            .done = m_ui.text(isIp ? "admin.ip_banned_success" : "admin.device_banned_success"),
                            .refused = m_ui.text(isIp ? "admin.ip_ban_failed" : "admin.device_ban_failed")};
    const Outcome outcome = co_await m_removals.ban(target, ban);
    if (outcome.isDone())
        Q_EMIT userBanned(user);
    else if (outcome.kind != Outcome::HalfDone)
        co_return;
    co_await m_ui.clock.sleep(2s); // until then the service may still list him among the people in the room
    Q_EMIT changed();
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
    m_flows.run(liftMute(mute, question));
}

Task<> PanelActions::liftMute(MuteRecord mute, Question question)
{
    const bool isSure = co_await m_ui.ask(question);
    if (!isSure)
        co_return;
    const Outcome::Action lift = [ui = Ui(m_ui), changes = changes(), mute]() -> Task<Outcome> {
        const ChangeResult result = co_await changes.liftMute(mute);
        co_return Outcome::of(ui, result, ui.text("admin.mute_removed"), ui.text("admin.mute_remove_failed"));
    };
    const Outcome outcome = co_await carryOut(lift);
    co_await orderMutes(mute, outcome.isDone() ? std::optional(MuteStatus()) : std::nullopt);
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
    const Outcome::Action update = [ui = Ui(m_ui), changes = changes(), mute, type]() -> Task<Outcome> {
        const ChangeResult result = co_await changes.changeMute(mute, *type);
        co_return Outcome::of(ui, result, ui.text("admin.mute_updated"), ui.text("admin.mute_update_failed"));
    };
    const Outcome outcome = co_await carryOut(update);
    MuteRecord changed = mute;
    changed.type = *type;
    const MuteStatus now = muteStatusOf({changed}, mute.userId, mute.googleId, m_ui.clock.now());
    co_await orderMutes(mute, outcome.isDone() ? std::optional(now) : std::nullopt);
}

// Tells the room which mutes of this person are in force now, as his own program only obeys the room. The service is
// asked for them: the panel may have shown old records, and an answer may have been lost. When the service doesn't answer,
// `instead` is known to stand in place of the mute `before`, and his other mutes stay as they are.
Task<> PanelActions::orderMutes(MuteRecord before, std::optional<MuteStatus> instead)
{
    const auto identities = [&] { return identitiesOf(m_session, before.userId, before.googleId); };
    const auto known = [&] {
        QList<MuteStatus> all;
        for (const QString &identity : identities())
            all << m_session.mutes().of(identity);
        return all;
    };
    const RoomRecords records(m_ui.texts, m_calls);
    std::optional<QList<MuteRecord>> mutes;
    QList<MuteStatus> knownBefore;
    do { // others of the staff may mute him meanwhile, which this answer doesn't show yet
        knownBefore = known();
        mutes = co_await records.mutes();
    } while (known() != knownBefore);
    if (!mutes && !instead)
        co_return;
    for (const QString &identity : identities()) {
        MuteStatus now = m_session.mutes().of(identity);
        for (const auto &kind : MuteStatus::kindsNamed(memberName(before.type)))
            now.*kind.mute = {};
        now = mutes ? muteStatusOf(*mutes, before.userId, before.googleId, m_ui.clock.now())
                    : mergeMuteStatus(now, *instead);
        orderMutesInForce(m_session, identity, now, before.type);
    }
}

// Records

// A cleared log still holds the people who are in the room, and new visits may have been added since. So only an empty
// list proves that it was cleared; any other proves nothing.
static std::optional<bool> isCleared(const QJsonObject &reply)
{
    const QJsonArray visits = reply["logs"].toArray();
    const bool isEmpty = isListOrAbsent(reply["logs"]) &&
                         std::all_of(visits.begin(), visits.end(),
                                     [](const auto &visit) { return jsonBool(visit.toObject()["is_online"]); });
    return isEmpty ? std::optional(true) : std::nullopt;
}

static std::optional<bool> hasNoReports(const QJsonObject &reply)
{
    const QJsonValue reports = reply["reports"];
    const bool isEmpty =
        reports.isObject() && isListOrAbsent(reports["reports"]) && reports["reports"].toArray().isEmpty();
    return isEmpty ? std::optional(true) : std::nullopt;
}

void PanelActions::clearActivityLog()
{
    const Question question{.title = "admin.confirm_clear_log",
                            .text = "admin.clear_log_warning",
                            .cancel = "admin.cancel",
                            .confirm = "admin.clear_log",
                            .icon = "warning",
                            .isDangerous = true};
    const Outcome::Action clear = [ui = Ui(m_ui), calls = m_calls.lasting()]() -> Task<Outcome> {
        Change change;
        change.tries = 2;
        change.send = [calls] { return calls.postClearActivityLog(); };
        change.holds = [calls] {
            const QJsonObject firstPage{{"offset", 0}, {"limit", ActivityLog::activityLogPageSize}};
            return calls.look("get_room_activity_log", isCleared, firstPage);
        };
        const ChangeResult result = co_await makeChange(ui.clock, change);
        co_return Outcome::of(ui, result, ui.text("admin.log_cleared_success"), ui.text("admin.log_clear_failed"));
    };
    m_flows.run([this, question, clear]() -> Task<> {
        const bool isSure = co_await m_ui.ask(question);
        if (!isSure)
            co_return;
        co_await carryOut(clear);
        Q_EMIT logCleared(); // the tab loads the log anew and shows what is left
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
    run(question, [ui = Ui(m_ui), calls = m_calls.lasting()]() -> Task<Outcome> {
        Change change;
        change.tries = 2;
        change.send = [calls] { return calls.postDeleteAllReports(); };
        change.holds = [calls] { return calls.look("get_admin_dashboard", hasNoReports); };
        const ChangeResult result = co_await makeChange(ui.clock, change);
        co_return Outcome::of(ui, result, ui.text("admin.reports_deleted_success"),
                              ui.text("admin.reports_delete_failed"));
    });
}
