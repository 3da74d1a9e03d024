#include "Celebrations.h"

#include "ui/MovingPictures.h"

using namespace std::chrono_literals;

namespace {

constexpr int mostOfOne = 3; // gifts of one sender wait for their celebration; further ones go straight to the chat
constexpr auto longestCelebration = 24s; // with the countdown; some animations never end
constexpr Clock::Duration shortestAnimation = 8s;
constexpr Clock::Duration longestWait = 1min; // later nobody knows any more what is celebrated

// The length as a task, which within() needs.
Task<Clock::Duration> known(Eventual<Clock::Duration> length)
{
    co_return co_await length;
}

} // namespace

Celebrations::Celebrations(const Ui &ui, MovingPictures &pictures, const GiftCatalog &catalog, GiftEvents &events,
                           RoomSession &session)
    : m_ui(ui), m_pictures(pictures), m_catalog(catalog), m_events(events), m_session(session)
{
    connect(&events, &GiftEvents::arrived, this, &Celebrations::enqueue);
    connect(&ui.dialogs, &Dialogs::asked, this, &Celebrations::giveWay);
}

void Celebrations::setSuspended(bool suspended)
{
    m_isSuspended = suspended;
    if (!suspended)
        return;
    m_turns.end();
    m_late.clear(); // their rows are in the chat already
    giveWay();
}

// Ends the present celebration, and those that were to follow it at once.
void Celebrations::giveWay()
{
    if (m_phase == Nothing)
        return;
    m_flow.end();
    writeRow(m_coming);
    for (const Coming &gift : std::exchange(m_waiting, {}))
        writeRow(gift);
    show(Nothing);
}

void Celebrations::skip()
{
    writeRow(m_coming);
    m_flow.restart([this] { return celebrateAll(); });
}

void Celebrations::enqueue(const GiftEvent &event)
{
    const auto isOfSame = [&event](const Coming &other) { return other.event.senderIdentity == event.senderIdentity; };
    const bool isOn = m_catalog.isEnabled() && !m_catalog.isExcluded(m_session.localUser().join().roomNumber);
    const auto waiting = std::ranges::count_if(m_waiting, isOfSame) + std::ranges::count_if(m_late, isOfSame);
    if (m_isSuspended || !isOn || waiting >= mostOfOne)
        m_events.writeRow(event);
    else
        begin({.event = event,
               .since = m_ui.clock.elapsed(),
               .isExpected = event.senderIdentity == m_session.localUser().localIdentity()});
}

void Celebrations::begin(const Coming &gift)
{
    m_waiting << gift;
    if (m_phase == Nothing)
        m_flow.restart([this] { return celebrateAll(); });
}

Task<> Celebrations::celebrateAll()
{
    while (!m_waiting.isEmpty()) {
        const Coming next = m_waiting.takeFirst();
        if (!next.isExpected && freshFor(next) <= 0ms) {
            writeRow(next);
            continue;
        }
        const bool isAsked = m_ui.dialogs.isAsked();
        if (next.event.isLarge && (isAsked || (!next.isExpected && m_ui.dialogs.isBusy()))) {
            putOff(next);
            continue;
        }
        if (isAsked || (!next.isExpected && m_ui.dialogs.hasToAnswer())) {
            writeRow(next);
            continue;
        }
        m_coming = next;
        m_gift = m_catalog.findGiftById(next.event.giftId).value_or(GiftCatalogItem());
        m_sender = party(next.event.senderIdentity, next.event.senderName);
        m_receiver = party(next.event.receiverIdentity, next.event.receiverName);
        co_await within(m_ui.clock, longestCelebration, celebrate());
        writeRow(next);
    }
    show(Nothing);
}

void Celebrations::writeRow(const Coming &gift)
{
    if (!gift.isWritten)
        m_events.writeRow(gift.event);
}

Clock::Duration Celebrations::freshFor(const Coming &gift) const
{
    return gift.since + longestWait - m_ui.clock.elapsed();
}

void Celebrations::putOff(Coming gift)
{
    writeRow(gift);
    gift.isWritten = true;
    m_late << gift;
    if (!m_turns.isRunning())
        m_turns.run(waitForTurns());
}

Task<> Celebrations::waitForTurns()
{
    while (!m_late.isEmpty()) {
        const Clock::Duration left = freshFor(m_late.last());
        const QString text = m_ui.text("gifts.is_here");
        const auto isExpected = co_await within(m_ui.clock, left, m_ui.waitUntilFree("card-giftcard", text));
        m_late.removeIf([this](const Coming &gift) { return freshFor(gift) <= 0ms; }); // their rows are in the chat
        if (!isExpected || m_late.isEmpty())
            continue;
        Coming gift = m_late.takeFirst();
        gift.isExpected = *isExpected;
        begin(gift);
    }
}

Task<> Celebrations::celebrate()
{
    Eventual<Clock::Duration> length;
    Scope fetching; // loads the animation during the countdown
    if (m_coming.event.isLarge)
        fetching.run([this, length]() -> Task<> { length.set(co_await m_pictures.length(animation())); });

    show(Intro);
    co_await m_ui.clock.sleep(1400ms);
    for (int number = 3; number > 0; --number) {
        show(Countdown, number);
        co_await m_ui.clock.sleep(550ms);
    }
    if (m_coming.event.isLarge)
        co_await playAnimation(length);
}

// Lasts as long as the animation, but at least `shortestAnimation`, which also holds when its
// length can't be found out.
Task<> Celebrations::playAnimation(Eventual<Clock::Duration> length)
{
    show(Animation);
    const Clock::Duration end = m_ui.clock.elapsed() + shortestAnimation;
    const Clock::Duration whole = co_await within(m_ui.clock, shortestAnimation, known(length), 0ms);
    co_await m_ui.clock.sleep(whole > 0ms ? std::max(whole, shortestAnimation) : end - m_ui.clock.elapsed());
}

void Celebrations::show(GiftCelebrationPhase phase, int countdown)
{
    m_phase = phase;
    m_countdown = countdown;
    Q_EMIT changed();
}

// Some programs tell only the receiver's name. Then he is whoever has it in the room.
GiftParty Celebrations::party(QString identity, const QString &name) const
{
    const Participants &people = m_session.participants();
    for (int row = 0; identity.isEmpty() && row < people.rowCount(); ++row) {
        const auto person = people.data(people.index(row), Participants::Participant).value<ParticipantView>();
        if (person.name == name)
            identity = person.identity;
    }
    const ParticipantView *person = people.find(identity);
    return {name, person ? person->avatarUrl : QString(), person ? person->accountType : QString()};
}
