/*
 * Shows hints some time after they are scheduled and takes them away once they have been seen long
 * enough. An EntryHint runs its whole life in one coroutine, comeAndGo, which scheduling restarts
 * and dismissing ends. EntryHints holds two of them for each stay: one is filled from the
 * service's reply after the room connects, the other when scheduleLuckyWheelHint is called.
 */
#include "EntryHints.h"

#include "base/Signal.h"

using namespace std::chrono_literals;

void EntryHint::schedule(const QString &title, std::function<QString()> text, Clock::Duration stay)
{
    m_title = title;
    m_text = std::move(text);
    m_flow.restart(comeAndGo(stay));
}

Task<> EntryHint::comeAndGo(Clock::Duration stay)
{
    co_await m_clock.sleep(10s);
    // If the room isn't connected at this moment, the hint is dropped and not tried again.
    if (!m_connection.isConnected())
        co_return;
    m_isShown = true;
    Q_EMIT changed();
    // Just the time in sight is taken off `stay`. With 2 minutes to go, a hint that is hidden
    // after 45 s keeps 75 s for when it is seen again.
    while (stay > 0ms) {
        while (!m_isSeen)
            co_await emitted(this, &EntryHint::seenChanged);
        Q_EMIT changed(); // its text may tell the time
        const Clock::Duration begin = m_clock.elapsed();
        co_await within(m_clock, stay, emitted(this, &EntryHint::seenChanged));
        stay -= m_clock.elapsed() - begin;
    }
    // This must stay the last step, as it ends the scope this coroutine runs in.
    dismissEntryHint();
}

void EntryHint::setSeen(bool isSeen)
{
    if (std::exchange(m_isSeen, isSeen) != isSeen)
        Q_EMIT seenChanged();
}

void EntryHint::dismissEntryHint()
{
    m_flow.end();
    if (std::exchange(m_isShown, false))
        Q_EMIT changed();
}

EntryHints::EntryHints(const Ui &ui, ServiceApi &api, RoomController &room)
    : m_ui(ui), m_api(api),
      m_parts(room, [this](RoomSession &session) { return makeParts(session); }, [this] { Q_EMIT roomChanged(); })
{
    constexpr int order = 12; // among the layers above the chat, which RoomScreen.qml lists
    ui.openers.offerLayer(order, QUrl("qrc:/qt/qml/Tavu/Activities/EntryHintStack.qml"));
}

std::unique_ptr<EntryHints::Parts> EntryHints::makeParts(RoomSession &session)
{
    // The lambda looks up m_parts when the signal comes, because the parts are still being made
    // here.
    connect(&session.connection(), &RoomConnection::connected, this,
            [this, &session] { m_parts->loading.run(loadTalkChallengeHint(session)); });
    return std::make_unique<Parts>(m_ui.clock, session.connection());
}

Task<> EntryHints::loadTalkChallengeHint(RoomSession &session)
{
    const RoomJoin &join = session.localUser().join();
    if (join.sessionToken.isEmpty())
        co_return;
    const QString address = m_api.addresses().buildApiUrl("talk_challenge/room_hint");
    const QJsonObject body{{"session_token", join.sessionToken}, {"room_number", join.roomNumber}};
    const ApiReply reply = co_await m_api.postJson(address, body);
    const auto textOf = [&](const char *key) {
        return reply.json[QLatin1String(key)].toVariant().toString().trimmed();
    };
    // A failed reply, a contest that isn't active or a blank description means no hint. A blank
    // title is replaced by the app's own below.
    if (!reply.isSuccess() || reply.json["active"] != QJsonValue(true) || textOf("description").isEmpty())
        co_return;
    const QString title = textOf("title");
    const QString description = textOf("description");
    m_parts->talkChallenge.schedule(
        title.isEmpty() ? m_ui.text("talk_challenge.entry_title") : title, [description] { return description; }, 2min);
}

void EntryHints::scheduleLuckyWheelHint(std::chrono::minutes wait, bool isGuest)
{
    // The end is fixed now, but the minutes are counted whenever the text is read. For a wait of 5
    // minutes, the text says 5 after 10 s and 4 after 70 s. It never goes below 1, even when the
    // time has passed.
    const auto text = [this, isGuest, end = m_ui.clock.elapsed() + wait] {
        const auto left = std::chrono::ceil<std::chrono::minutes>(end - m_ui.clock.elapsed());
        return m_ui.text(isGuest ? "lucky_wheel.entry_hint_guest" : "lucky_wheel.entry_hint",
                         {{"count", std::max(1, int(left.count()))}});
    };
    m_parts->luckyWheel.schedule(m_ui.text("lucky_wheel.room_win_badge"), text, 15s);
}
