#include "Removals.h"

#include "base/Signal.h"

using namespace std::chrono_literals;

static constexpr Clock::Duration betweenOrders = 3s; // between two orders
static constexpr Clock::Duration longest = 2min;
static constexpr Clock::Duration patience = 8s; // then the user is told that it takes longer
static constexpr Clock::Duration refusedPatience = 2s; // he may have gone at the first order

QJsonObject timeSpan(const Clock &clock, int minutes)
{
    if (minutes < 1)
        return {};
    const QDateTime end = clock.now().toUTC().addSecs(minutes * 60);
    return {{"duration_minutes", minutes}, {"expires_at", end.toString(Qt::ISODateWithMs)}};
}

// The identities under which somebody is here
static QStringList present(RoomSession &session, const ModerationTarget &target)
{
    QStringList identities = identitiesOf(session, target.userId.value_or(0), target.googleId);
    if (session.connection().find(target.identity) && !identities.contains(target.identity))
        identities << target.identity;
    identities.removeAll(session.localUser().localIdentity());
    return identities;
}

void Removals::tellToGo(const Removal &removal, const QString &identity)
{
    if (!removal.command.isEmpty())
        m_session.commands().sendFloorControl(removal.command, identity, removal.span);
    m_session.commands().sendFloorControl("KICK", identity);
}

// Who goes right after an order has obeyed it. Who vanishes later may only have lost his connection, and is told again
// when he comes back. So is everybody whose ban isn't recorded yet; after that, who comes back was let in by the service.
Task<> Removals::pursue(Order order)
{
    const auto now = [this] { return m_ui.clock.elapsed(); };
    const Clock::Duration begun = now();
    std::optional<Clock::Duration> first, latest; // orders since he is here
    bool hasObeyed = true;
    while (now() - begun < longest) {
        const QStringList identities = present(m_session, order->target);
        if (!m_session.connection().isConnected()) {
            // Who is there can't be seen now.
        } else if (identities.isEmpty()) {
            order->gone.set(true);
            if (hasObeyed && !order->isAwaited)
                co_return;
            first.reset();
            latest.reset();
        } else {
            if (!order->isOff && (!latest || now() - *latest >= betweenOrders)) {
                latest = now();
                for (const QString &identity : identities)
                    tellToGo(*order, identity);
            }
            first = first.value_or(now());
            hasObeyed = now() - *first < betweenOrders;
        }
        co_await within(m_ui.clock, 500ms, emitted(&m_session.connection(), &RoomConnection::participantLeft));
    }
    order->gone.set(false);
}

static Task<bool> whether(Eventual<bool> gone)
{
    co_return co_await gone;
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
    const auto order = std::make_shared<Removal>(Removal{.target = target});
    m_pursuits.run(pursue(order));
    {
        const Notices::Progress shown(m_ui.notices, m_ui.text("participants.kick.removing", values));
        const auto isSoon = co_await within(m_ui.clock, patience, whether(order->gone));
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
    const QStringList what{kind == BanKind::Ip ? "ip" : "device",
                           target.identity,
                           QString::number(target.userId.value_or(0)),
                           target.googleId,
                           target.ipCode,
                           QString::number(minutes)};
    return calls.matter("records/ban ") + what.join(u' ');
}

Task<Outcome> Removals::record(Ui ui, ModerationChanges changes, Order order, QPointer<RoomSession> room, Ban ban)
{
    const ChangeResult result = co_await changes.ban(order->target, ban.kind, ban.minutes);
    const Outcome outcome = Outcome::of(ui, result, ban.done, ban.refused);
    if (!order->isHere || !room)
        co_return outcome;
    order->isAwaited = false;
    order->isOff = result.kind == ChangeResult::Refused;
    const auto isGone = co_await within(ui.clock, order->isOff ? refusedPatience : patience, whether(order->gone));
    if (result.isDone() && !isGone && room) {
        const QString waiting = ui.text("participants.kick.waiting", {{"name", order->target.name}});
        co_return Outcome{ban.done + u'\n' + waiting, Outcome::Waiting};
    }
    if (!result.isDone() && isGone)
        co_return Outcome{ban.unconfirmed, Outcome::HalfDone};
    co_return outcome;
}

Task<Outcome> Removals::ban(ModerationTarget target, Ban ban)
{
    const QString matter = matterOf(m_calls, target, ban.kind, ban.minutes);
    if (m_ui.changes.isUnderWay(matter))
        co_return Outcome::dropped();
    const auto order = std::make_shared<Removal>(Removal{.target = target,
                                                         .command = ban.kind == BanKind::Ip ? "BAN_IP" : "BAN_DEVICE",
                                                         .span = timeSpan(m_ui.clock, ban.minutes),
                                                         .isHere = !present(m_session, target).isEmpty(),
                                                         .isAwaited = true});
    m_pursuits.run(pursue(order)); // at once, as the service may take its time
    const Outcome::Action action = [ui = Ui(m_ui), changes = ModerationChanges(m_ui, m_session, m_calls), order,
                                    room = QPointer(&m_session), ban] { return record(ui, changes, order, room, ban); };
    const Outcome outcome = co_await carryOut(m_ui, matter, ban.progress, action);
    order->isOff = !outcome.isDone();
    if (!outcome.isDone() || !order->isHere)
        co_return outcome;
    bool isGone = outcome.kind == Outcome::Done;
    if (!isGone)
        isGone = co_await seeHimOut(order);
    if (isGone)
        announce("error.admin_banned_user", target);
    co_return outcome;
}
