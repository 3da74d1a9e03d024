#include "Celebrations.h"

#include "ui/MovingPictures.h"

using namespace std::chrono_literals;

namespace {

constexpr int mostOfOne = 3; // gifts of one sender wait for their celebration; further ones go straight to the chat
constexpr auto longest = 24s;
constexpr Clock::Duration shortestAnimation = 8s;

// Tells the gifts of different senders apart. The service doesn't always name the sender's identity.
QString senderOf(const GiftEvent &event)
{
    return event.senderIdentity.isEmpty() ? event.senderName : event.senderIdentity;
}

Task<Clock::Duration> known(Eventual<Clock::Duration> length)
{
    co_return co_await length;
}

} // namespace

Celebrations::Celebrations(Clock &clock, MovingPictures &pictures, const GiftCatalog &catalog, GiftEvents &events,
                           RoomSession &session)
    : m_clock(clock), m_pictures(pictures), m_catalog(catalog), m_events(events), m_session(session)
{
    connect(&events, &GiftEvents::arrived, this, &Celebrations::enqueue);
}

void Celebrations::setSuspended(bool suspended)
{
    m_isSuspended = suspended;
    if (!suspended || m_phase == Nothing)
        return;
    m_flow.end();
    m_events.writeRow(m_event);
    for (const GiftEvent &event : std::exchange(m_waiting, {}))
        m_events.writeRow(event);
    show(Nothing);
}

void Celebrations::enqueue(const GiftEvent &event)
{
    if (event.isLarge && event.isForUser)
        Q_EMIT luxuryGiftReceived();
    const auto isOfSame = [&event](const GiftEvent &other) { return senderOf(other) == senderOf(event); };
    const bool isOn = m_catalog.isEnabled() && !m_catalog.isExcluded(m_session.localUser().join().roomNumber);
    if (m_isSuspended || !isOn || std::ranges::count_if(m_waiting, isOfSame) >= mostOfOne) {
        m_events.writeRow(event);
        return;
    }
    m_waiting << event;
    if (m_phase == Nothing)
        m_flow.restart([this] { return celebrateAll(); });
}

Task<> Celebrations::celebrateAll()
{
    while (!m_waiting.isEmpty()) {
        m_event = m_waiting.takeFirst();
        m_gift = m_catalog.findGiftById(m_event.giftId).value_or(GiftCatalogItem());
        m_sender = party(m_event.senderIdentity, m_event.senderName);
        m_receiver = party(m_event.receiverIdentity, m_event.receiverName);
        co_await within(m_clock, longest, celebrate());
        m_events.writeRow(m_event);
    }
    show(Nothing);
}

Task<> Celebrations::celebrate()
{
    Eventual<Clock::Duration> length;
    Scope fetching; // loads the animation during the countdown
    if (m_event.isLarge)
        fetching.run([this, length]() -> Task<> { length.set(co_await m_pictures.length(animation())); });

    show(Intro);
    co_await m_clock.sleep(1400ms);
    for (int number = 3; number > 0; --number) {
        show(Countdown, number);
        co_await m_clock.sleep(550ms);
    }
    if (m_event.isLarge)
        co_await playAnimation(length);
}

// Lasts as long as the animation, but at least `shortestAnimation`, which also holds when its
// length can't be found out.
Task<> Celebrations::playAnimation(Eventual<Clock::Duration> length)
{
    show(Animation);
    const Clock::Duration end = m_clock.elapsed() + shortestAnimation;
    const Clock::Duration whole = co_await within(m_clock, shortestAnimation, known(length), 0ms);
    co_await m_clock.sleep(whole > 0ms ? std::max(whole, shortestAnimation) : end - m_clock.elapsed());
}

void Celebrations::show(GiftCelebrationPhase phase, int countdown)
{
    m_phase = phase;
    m_countdown = countdown;
    Q_EMIT changed();
}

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
