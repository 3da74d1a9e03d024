#include "LuckyWheel.h"

#include "base/Json.h"
#include "services/Change.h"
#include "services/RefusalText.h"

#include <QScopeGuard>

using namespace std::chrono_literals;

namespace {

const QString win = QStringLiteral("lucky_wheel_win");
// The user must not wait longer than this for a spin, as a spinning wheel can't be closed.
constexpr Clock::Duration patience = 10s;

QJsonObject requestFrom(RoomSession &session)
{
    const RoomJoin &join = session.localUser().join();
    return {{"session_token", join.sessionToken}, {"room_number", join.roomNumber}};
}

} // namespace

LuckyWheel::LuckyWheel(const Ui &ui, ServiceApi &api, SoundEffectsPlayer &sounds, RoomController &room,
                       EntryHints &hints)
    : m_ui(ui), m_api(api), m_sounds(sounds), m_room(room), m_hints(hints),
      m_flows(room, [this](RoomSession &session) { return begin(session); })
{
    ui.openers.offerRow(win, QUrl("qrc:/qt/qml/Tavu/Activities/LuckyWheelWinRow.qml"));
}

std::unique_ptr<Scope> LuckyWheel::begin(RoomSession &session)
{
    connect(&session.connection(), &RoomConnection::connected, this,
            [this, &session] { m_flows->run(autoShowLuckyWheel(session)); });
    session.messages().on(win, [this, &session](const RoomMessage &message) { onLuckyWheelWin(session, message); });
    return std::make_unique<Scope>();
}

// Asks the service again when the time has come, as the user may have lost the right to spin meanwhile. Then the wheel
// waits until he has time for it.
Task<> LuckyWheel::autoShowLuckyWheel(RoomSession &session)
{
    auto status = co_await fetchLuckyWheelStatus(session);
    if (!status || !status->showsItself())
        co_return;
    m_hints.scheduleLuckyWheelHint(status->autoShowAfter, status->isGuest);
    co_await m_ui.clock.sleep(status->autoShowAfter);
    m_hints.luckyWheel()->dismissEntryHint(); // the time that it tells has come
    status.reset();
    while (!status) {
        if (session.connection().isConnected())
            status = co_await fetchLuckyWheelStatus(session);
        if (!status)
            co_await m_ui.clock.sleep(10s);
    }
    if (!status->showsItself())
        co_return;
    m_status = *status;
    co_await openLuckyWheelDialog();
}

// Returns nothing when the service doesn't answer.
Task<std::optional<LuckyWheelStatus>> LuckyWheel::fetchLuckyWheelStatus(RoomSession &session, Clock::Duration limit,
                                                                        int tries)
{
    if (session.localUser().join().sessionToken.isEmpty())
        co_return std::nullopt;
    const QString address = m_api.addresses().buildApiUrl("lucky_wheel/status");
    const ApiReply reply = co_await m_api.postJson(address, requestFrom(session), limit, tries);
    if (reply.failure && resultOf(reply) != ChangeResult::Refused)
        co_return std::nullopt;
    co_return LuckyWheelStatus(reply.json);
}

Task<> LuckyWheel::openLuckyWheelDialog()
{
    const Arrival arrival{
        .icon = "casino", .text = m_ui.text("lucky_wheel.is_here"), .mayGiveWay = [this] { return m_phase == Idle; }};
    m_mayHaveSpun = false;
    show(Idle);
    const auto wantsToSignIn = co_await m_ui.showWhenFree(arrival, "LuckyWheelPanel", {});
    if (wantsToSignIn && wantsToSignIn->toBool())
        m_ui.openers.open("guest_sign_in", {{"feature", memberName(GuestSignInFeature::LuckyWheel)}});
}

void LuckyWheel::spin()
{
    if (m_phase == Idle && m_status.canSpin)
        m_flows->run(spinLuckyWheel(m_room.session()));
}

static bool isRefused(const ApiReply &reply)
{
    const bool isLoss = reply.isFromService && reply.json["error"].toString().isEmpty() && !isTurnedAway(reply);
    return reply.failure && !isLoss;
}

// For a spin whose result the wheel doesn't show.
static void tellUnseenSpin(const Ui &ui, const ApiReply &reply)
{
    const int points = wheelNumber(reply.json["prize_points"], 0);
    const ChangeResult result{resultOf(reply), reply};
    if (result.kind == ChangeResult::Unknown || isRefused(reply)) {
        const QString reason = refusalText(ui.texts, result, ui.text("lucky_wheel.no_spin_now"));
        ui.notices.showForSure(reason, Notices::Warning);
        return;
    }
    if (!reply.isSuccess() || points < 1)
        return ui.tell("lucky_wheel.lose_subtitle", {}, 4s);
    const QStringList lines{ui.text("lucky_wheel.win_title"),
                            ui.text("lucky_wheel.win_points_line", {{"count", points}}),
                            ui.text("lucky_wheel.win_points_added")};
    ui.notices.showForSure(lines.join(u'\n'), Notices::Success);
}

// A spin counts also when the user leaves the room. Nothing is returned when its answer takes too long for somebody who
// looks at the wheel; he reads it in a notice then.
Task<std::optional<ApiReply>> LuckyWheel::askToSpin(RoomSession &session)
{
    const auto isAwaited = std::make_shared<bool>(true);
    const auto end = qScopeGuard([isAwaited] { *isAwaited = false; });
    const auto send = [api = &m_api, address = m_api.addresses().buildApiUrl("lucky_wheel/spin"),
                       request = requestFrom(session)] {
        return api->postJson(address, request, ServiceApi::defaultLimit, ServiceApi::once);
    };
    const auto tell = [ui = m_ui, isAwaited](const ApiReply &reply) {
        if (!*isAwaited)
            tellUnseenSpin(ui, reply);
    };
    const Eventual<ApiReply> answer = m_ui.changes.run<ApiReply>("lucky wheel", send, tell);
    const auto wait = [](Eventual<ApiReply> reply) -> Task<ApiReply> { co_return co_await reply; };
    co_return co_await within(m_ui.clock, patience, wait(answer));
}

Task<> LuckyWheel::spinLuckyWheel(RoomSession &session)
{
    show(Asking);
    if (m_mayHaveSpun) {
        const bool may = co_await maySpinAgain(session, patience);
        if (!may)
            co_return;
    }
    const Clock::Duration begin = m_ui.clock.elapsed();
    const auto answer = co_await askToSpin(session);
    const ApiReply reply = answer.value_or(ApiReply{.json = {}, .failure = Failure{.kind = Failure::TimedOut}});
    m_mayHaveSpun = reply.failure && resultOf(reply) != ChangeResult::Refused;
    if (m_mayHaveSpun) {
        // The time that is left of the user's wait. If it isn't enough to learn more, his next attempt
        // begins with this question.
        const Clock::Duration rest = patience - (m_ui.clock.elapsed() - begin);
        bool may = true;
        if (rest.count() > 0)
            may = co_await maySpinAgain(session, rest);
        if (may)
            show(Idle, m_ui.text("lucky_wheel.no_connection"));
        co_return;
    }
    if (isRefused(reply)) {
        show(Idle, refusalText(m_ui.texts, reply, m_ui.text("lucky_wheel.no_spin_now")));
        co_return;
    }
    if (!reply.isSuccess()) { // Agreed: without a success he has won nothing, whatever else the service says
        show(Lost);
        co_return;
    }
    m_prizePoints = wheelNumber(reply.json["prize_points"], 0);
    m_rotationDegrees = reply.json["rotation_degrees"].toDouble();
    show(Turning);
    auto unseen = qScopeGuard([ui = m_ui, reply] { tellUnseenSpin(ui, reply); }); // he may lose the room meanwhile
    co_await m_ui.clock.sleep(std::chrono::milliseconds(turnDuration()));
    unseen.dismiss();
    show(m_prizePoints > 0 ? Won : Lost);
    if (m_phase == Won)
        sendLuckyWheelWin(session);
}

// When the answer to a spin was lost, the spin may have counted. The service then says that the user has none left.
Task<bool> LuckyWheel::maySpinAgain(RoomSession &session, Clock::Duration limit)
{
    const auto status = co_await fetchLuckyWheelStatus(session, limit, ServiceApi::once);
    if (!status) {
        show(Idle, m_ui.text("lucky_wheel.no_connection"));
        co_return false;
    }
    m_status.canSpin = status->canSpin;
    if (!status->canSpin)
        show(Idle, m_ui.text("lucky_wheel.no_spin_left"));
    co_return status->canSpin;
}

void LuckyWheel::sendLuckyWheelWin(RoomSession &session)
{
    const LocalUser &user = session.localUser();
    const QJsonObject message{{"type", win},
                              {"winnerName", user.displayName().trimmed()},
                              {"prizePoints", m_prizePoints},
                              {"ts", m_ui.clock.msSinceEpoch()}};
    onLuckyWheelWin(session, {.type = win,
                              .content = JsonRecord(message),
                              .sender = user.localIdentity(),
                              .senderName = user.displayName()});
    session.messages().send(message);
}

// The message's sender is the winner; the name in the message could be anybody's.
void LuckyWheel::onLuckyWheelWin(RoomSession &session, const RoomMessage &message)
{
    const int points = wheelNumber(message.content.value("prizePoints"), 0);
    if (points < 1)
        return;
    ChatMessage row = session.chatLog().newSystemMessage(QString::number(points), win);
    row.senderLabel = session.names().participantDisplayLabel(message.sender, message.senderName);
    session.chatLog().append(row);
    m_sounds.playSoundEffect("mention.wav", SoundEffectsPlayer::FromTheRoom);
}

QStringList LuckyWheel::nextTryLines() const
{
    const int hours = m_status.spinCooldownHours;
    if (hours == 24)
        return {m_ui.text("lucky_wheel.next_try_24h_line1"), m_ui.text("lucky_wheel.next_try_24h_line2")};
    return {m_ui.text("lucky_wheel.next_try_hours_line1"),
            m_ui.text("lucky_wheel.next_try_hours_line2", {{"count", hours}})};
}

void LuckyWheel::show(Phase phase, const QString &notice)
{
    m_phase = phase;
    m_notice = notice;
    Q_EMIT changed();
}
