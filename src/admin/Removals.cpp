/*
 * Orders people out of the room and has bans recorded by the service. kick() and ban() both go
 * through begin(), which puts one Removal on the heap and starts watch() for it. watch() sends the
 * orders, looks until nobody of the target is present, and settles the event gone, on which the
 * others wait. In a ban, record() runs beside it and settles isRecorded, which decides whether the
 * orders speak of the ban. The room is told by announce() only at the end.
 */
#include "Removals.h"

#include "base/Signal.h"

#include <QLoggingCategory>

using namespace std::chrono_literals;

Q_LOGGING_CATEGORY(logStaff, "tavu.staff")

static constexpr Clock::Duration longest = 2min;
static constexpr Clock::Duration patience = 8s; // then the user is told that it takes longer
static constexpr Clock::Duration recordingPatience = 5s; // then he is removed without a word of the ban

QJsonObject timeSpan(const Clock &clock, int minutes)
{
    if (minutes < 1)
        return {};
    // For 90 minutes this adds 5400 seconds, so a ban given at 10:00 UTC expires at 11:30 UTC.
    const QDateTime end = clock.now().toUTC().addSecs(minutes * 60);
    return {{"duration_minutes", minutes}, {"expires_at", end.toString(Qt::ISODateWithMs)}};
}

// Makes a task of an event, so that within() can put a time limit on it. The event is a parameter
// by value, so the task holds its own copy while it waits, and copies share one state.
static Task<bool> whether(Eventual<bool> event)
{
    co_return co_await event;
}

// The identities under which somebody is here
static QStringList present(RoomSession &session, const ModerationTarget &target)
{
    QStringList identities = identitiesOf(session, target.userId.value_or(0), target.googleId);
    if (session.connection().find(target.identity) && !identities.contains(target.identity))
        identities << target.identity;
    // The user's own program is taken out, so a target that matches his own account neither orders
    // him out nor keeps watch() waiting for him.
    identities.removeAll(session.localUser().localIdentity());
    return identities;
}

// The room's outbox repeats the order until he has gone.
void Removals::tellToGo(const Removal &removal, bool isBanned)
{
    QStringList identities = present(m_session, removal.target);
    // Without a connection an empty list proves nothing, so the identity from the target is used,
    // and the outbox has an order to repeat.
    if (identities.isEmpty() && !m_session.connection().isConnected() && !removal.target.identity.isEmpty())
        identities << removal.target.identity; // nobody can be seen now
    for (const QString &identity : identities) {
        qCInfo(logStaff, "A member is told to leave%s", isBanned ? ", and that he is banned" : "");
        if (isBanned)
            m_session.commands().sendFloorControl(removal.command, identity, removal.span);
        // This goes out in both cases. A recorded ban only puts its own command, with the time
        // span, before it.
        m_session.commands().sendFloorControl("KICK", identity);
    }
}

// While the user's own connection is broken, nobody can be seen to go.
Task<> Removals::watch(Order order)
{
    bool isBanned = false;
    // A kick has no command and goes on at once. For a ban, a refusal and five seconds without an
    // answer both give false, and then he is told only to leave.
    if (!order->command.isEmpty())
        isBanned = co_await within(m_ui.clock, recordingPatience, whether(order->isRecorded), false);
    tellToGo(*order, isBanned);
    const auto begun = m_ui.clock.elapsed();
    const auto isSeen = [&] {
        return m_session.connection().isConnected() && present(m_session, order->target).isEmpty();
    };
    // The signal ends a wait early. The limit of one second makes the loop look again when there
    // is no signal, for example after the connection has come back.
    while (!isSeen() && m_ui.clock.elapsed() - begun < longest)
        co_await within(m_ui.clock, 1s, emitted(&m_session.connection(), &RoomConnection::participantLeft));
    const bool isGone = isSeen();
    if (order->isHere)
        qCInfo(logStaff,
               isGone ? "The member has left" : "The member is still here after two minutes, and is given up");
    // Settled for failure too, because seeHimOut() waits for it without a limit of its own.
    order->gone.set(isGone);
}

Removals::Order Removals::begin(Removal removal)
{
    removal.gone = {}; // copies of it would share the old one
    // The copy still shares isRecorded with the removal it was made from. When ban() begins a
    // second time, the ban is therefore on record already, and watch() sends its command without
    // waiting.
    const auto order = std::make_shared<Removal>(removal);
    m_watching.run(watch(order));
    return order;
}

// Tells the user when somebody is slow to leave, and how that ended.
Task<bool> Removals::seeHimOut(Order order)
{
    const QVariantMap values{{"name", order->target.name}};
    const bool isGone = co_await order->gone;
    const Outcome outcome = isGone ? Outcome::done(m_ui.text("participants.kick.success", values))
                                   : Outcome::failed(m_ui.text("participants.kick.still_here", values));
    outcome.tell(m_ui);
    co_return isGone;
}

void Removals::announce(const QString &key, const ModerationTarget &target)
{
    const QVariantMap values{{"admin", m_session.localUser().displayName()}, {"target", target.name}};
    m_session.staffNotices().broadcastSystemNotification({.key = key, .target = target.identity, .values = values});
}

Task<> Removals::kick(ModerationTarget target)
{
    const QVariantMap values{{"name", target.name}};
    if (!mayOrder(m_session, target.identity)) {
        Outcome::failed(m_ui.text("participants.kick.forbidden", values)).tell(m_ui);
        co_return;
    }
    // An empty list counts as proof that he has gone only while the connection stands.
    if (m_session.connection().isConnected() && present(m_session, target).isEmpty()) {
        m_ui.refuse("warning.gone", values); // he went by himself, and may come back
        co_return;
    }
    const Order order = begin({.target = target});
    {
        // The block ends the progress notice before seeHimOut() tells the result.
        const Notices::Progress shown(m_ui.notices, m_ui.text("participants.kick.removing", values));
        const auto isSoon = co_await within(m_ui.clock, patience, whether(order->gone));
        // This asks whether an answer came within eight seconds, not what it was. An answer of
        // false is left for seeHimOut() to tell.
        if (!isSoon)
            Outcome{m_ui.text("participants.kick.waiting", values), Outcome::Waiting}.tell(m_ui);
    }
    const bool isGone = co_await seeHimOut(order);
    if (isGone)
        announce("error.admin_kicked_user", target);
}

// A second click while the service is slow changes nothing. A ban for another time is another one.
static QString matterOf(const ModerationCalls &calls, const ModerationTarget &target, BanKind kind, int minutes)
{
    // Kind and minutes are part of the key, so a device ban for 60 minutes doesn't hold up one for
    // 120, or a ban of the network.
    const QStringList what{kind == BanKind::Ip ? "ip" : "device",
                           target.identity,
                           QString::number(target.userId.value_or(0)),
                           target.googleId,
                           target.ipCode,
                           QString::number(minutes)};
    return calls.matter("records/ban ") + what.join(u' ');
}

// Why he isn't banned, or that nobody knows whether he is
static QString failureOf(const Ui &ui, const ChangeResult &result, const QString &refused)
{
    if (result.kind == ChangeResult::Unknown)
        return ui.text("participants.ban.unknown");
    const QString reason = refusalText(ui.texts, result, {});
    return reason.isEmpty() ? refused : ui.text("common.labelled", {{"label", refused}, {"value", reason}});
}

Task<Outcome> Removals::record(Ui ui, ModerationChanges changes, Order order, QPointer<RoomSession> room, Ban ban)
{
    const ChangeResult result = co_await changes.ban(order->target, ban.kind, ban.minutes);
    // Set whatever the result is, and before the wait for gone below, since watch() may still be
    // holding back its orders for it.
    order->isRecorded.set(result.isDone());
    // Here the record alone is the whole story: he wasn't present, or the ban stands but the room
    // is closed, or the ban failed and he isn't below the user, so the order alone won't make him
    // leave.
    if (!order->isHere || (result.isDone() ? !room : !order->isBelow))
        co_return Outcome::of(ui, result, ban.done, ban.refused);
    qCInfo(logStaff, "The record of the ban: %s", qUtf8Printable(describe(result)));
    const QVariantMap values{{"name", order->target.name}};
    const auto told = co_await within(ui.clock, patience, whether(order->gone));
    const bool isGone = told.value_or(false);
    const QString waiting = ui.text(room ? "participants.kick.waiting" : "participants.kick.told", values);
    if (result.isDone())
        co_return isGone ? Outcome::done(ban.done) : Outcome{ban.done + u'\n' + waiting, Outcome::Waiting};
    // He is told to go in any case, so it isn't true that nothing was done.
    const QString removal = isGone ? ui.text("participants.kick.success", values) : waiting;
    co_return Outcome{removal + u'\n' + failureOf(ui, result, ban.refused), Outcome::HalfDone};
}

Task<Outcome> Removals::ban(ModerationTarget target, Ban ban)
{
    const QString matter = matterOf(m_calls, target, ban.kind, ban.minutes);
    if (m_ui.changes.isUnderWay(matter))
        co_return Outcome::dropped();
    const QStringList here = present(m_session, target);
    const auto isBelow = [this](const QString &identity) { return mayOrder(m_session, identity); };
    const Removal removal{.target = target,
                          .command = ban.kind == BanKind::Ip ? "BAN_IP" : "BAN_DEVICE",
                          .span = timeSpan(m_ui.clock, ban.minutes),
                          .isHere = !here.isEmpty(),
                          .isBelow = std::ranges::any_of(here, isBelow)};
    Order order = begin(removal);
    // The action captures copies and a QPointer instead of this, so it can tell by the pointer
    // whether the room still exists.
    const Outcome::Action action = [ui = Ui(m_ui), changes = ModerationChanges(m_ui, m_session, m_calls), order,
                                    room = QPointer(&m_session), ban] { return record(ui, changes, order, room, ban); };
    const Outcome outcome = co_await carryOut(m_ui, matter, ban.progress, action);
    if (outcome.kind == Outcome::HalfDone && !order->gone.isSet())
        co_await seeHimOut(order);
    // Say his program left on a plain order after the five seconds, he entered again, and the
    // record came only then. gone is settled and he is present, so he is ordered out once more,
    // now with the ban.
    const bool isBack = order->gone.isSet() && !present(m_session, target).isEmpty();
    if (!outcome.isDone() || (!removal.isHere && !isBack))
        co_return outcome;
    if (isBack) {
        qCInfo(logStaff, "The member came back before his ban was recorded");
        order = begin(removal);
    }
    bool isGone = outcome.kind == Outcome::Done && !isBack;
    // After Outcome::Waiting, or a second order, nobody has yet seen him go, so the announcement
    // has to wait for that.
    if (!isGone)
        isGone = co_await seeHimOut(order);
    // The list was made before the orders went out, as he can no longer be looked up once he has
    // left.
    if (target.identity.isEmpty())
        target.identity = here.value(0); // the control panel knows only his account, and the others go by this
    if (isGone)
        announce("error.admin_banned_user", target);
    co_return outcome;
}
