#include "RoomConnection.h"

#include "room/ConnectError.h"

#include <QLoggingCategory>
#include <QPointer>

using namespace std::chrono_literals;

namespace {
Q_LOGGING_CATEGORY(logRoom, "tavu.room")
}

static constexpr Clock::Duration connectLimit = 25s;
static constexpr Clock::Duration patienceWithServer = 5min;
// A member who comes back later than this is announced as a newcomer.
static constexpr Clock::Duration returnLimit = 5min;

static Eventual<> notConnected()
{
    Eventual<> never;
    never.fail(std::make_exception_ptr(FailureError({Failure::RoomDisconnected, 0, {}, "there is no room"})));
    return never;
}

// The reason for the user when the media server has ended the stay on purpose.
static QString endText(const Translations &texts, MediaRoom::End reason)
{
    switch (reason) {
    case MediaRoom::JoinedElsewhere:
        return texts.text("error.joined_elsewhere");
    case MediaRoom::Removed:
        return texts.text("room.kick.title");
    case MediaRoom::RoomClosed:
        return texts.text("error.room_closed");
    default:
        return texts.text("error.reconnect_room_failed");
    }
}

Task<> disconnectMediaRoom(Clock &clock, std::unique_ptr<MediaRoom> room, Clock::Duration limit)
{
    if (!room)
        co_return;
    try {
        co_await within(clock, limit, room->leave());
    } catch (const FailureError &) {
        // The media room is already closed.
    }
}

RoomConnection::RoomConnection(RoomNeeds &needs, const RoomJoin &join, LocalUser &user, Standing &standing)
    : m_needs(needs), m_clock(needs.clock), m_join(join), m_user(user), m_standing(standing), m_patience(needs.clock),
      m_stay(needs.clock)
{}

RoomConnection::~RoomConnection() = default;

void RoomConnection::setState(RoomConnectionState state, int attempt)
{
    if (state == m_state && attempt == m_reconnectAttempt)
        return;
    m_state = state;
    m_reconnectAttempt = attempt;
    Q_EMIT stateChanged();
}

void RoomConnection::prepareMediaRoom()
{
    // When the program returns by itself after a restart, the user sees that as a reconnection.
    setState(m_join.isSilent ? RoomConnectionState::Reconnecting : RoomConnectionState::Connecting);
    m_media = m_needs.makeMediaRoom();
    listenTo(*m_media);
}

Task<> RoomConnection::connectMediaRoom()
{
    m_entryToken = m_standing.roomToken();
    if (!co_await within(m_clock, connectLimit, m_media->join(m_standing.mediaServer(), m_entryToken)))
        throw FailureError({.kind = Failure::TimedOut, .message = "LiveKit connect timeout"});
    for (const MediaParticipant *participant : m_media->others())
        Q_EMIT participantJoined(*participant);
    m_stay.start();
    m_beats.fill(m_clock.elapsed(), 5);
    m_awakeAt = m_clock.msSinceEpoch();
    m_beating = m_clock.every(5s, [this] {
        noticeSleep();
        m_beats.removeFirst();
        m_beats << m_clock.elapsed();
    });
    m_standing.follow(others().size(), false);
    setState(RoomConnectionState::Connected);
    Q_EMIT connected();
}

// The time of day jumps when the service has told it after the sleep, which can be before the break is noticed or later.
// Without a break near it, somebody has only corrected a clock.
void RoomConnection::noticeSleep()
{
    const qint64 before = std::exchange(m_awakeAt, m_clock.msSinceEpoch());
    if (Clock::Duration(m_awakeAt - before) > returnLimit)
        m_wokeAt = m_clock.elapsed();
    if (!m_wasBroken || !m_wokeAt || std::chrono::abs(*m_wokeAt - m_brokenSince) > 1min)
        return;
    m_wokeAt.reset();
    Q_EMIT slept();
}

std::unique_ptr<MediaRoom> RoomConnection::takeMediaRoom()
{
    m_recovery.end();
    m_standing.rest();
    m_beating.reset();
    m_stay.stop();
    if (m_media)
        m_media->disconnect(this);
    setState(RoomConnectionState::Disconnected);
    return std::move(m_media);
}

void RoomConnection::listenTo(MediaRoom &room)
{
    room.setSoundOn(!m_roomAudioOff);
    m_needs.devices.connectTo(&room);
    connect(&room, &MediaRoom::stateChanged, this, &RoomConnection::onMediaStateChanged);
    connect(&room, &MediaRoom::ended, this, &RoomConnection::onRoomDisconnected);
    connect(&room, &MediaRoom::becameKnown, this, &RoomConnection::becameKnown);
    connect(&room, &MediaRoom::participantJoined, this, &RoomConnection::onParticipantJoined);
    connect(&room, &MediaRoom::participantLeft, this, &RoomConnection::onParticipantLeft);
    connect(&room, &MediaRoom::participantRenewed, this, &RoomConnection::participantRenewed);
    connect(&room, &MediaRoom::participantChanged, this, &RoomConnection::participantChanged);
    connect(&room, &MediaRoom::tracksChanged, this, &RoomConnection::tracksChanged);
    connect(&room, &MediaRoom::speakersChanged, this, &RoomConnection::activeSpeakersChanged);
    connect(&room, &MediaRoom::messageReceived, this, &RoomConnection::messageReceived);
    connect(&room, &MediaRoom::pictureArrived, this, &RoomConnection::pictureArrived);
    connect(&room, &MediaRoom::picturesRefused, this, &RoomConnection::picturesRefused);
}

void RoomConnection::markLiveness()
{
    const bool isNews = m_patience.noteAnswer();
    noticeSleep();
    const bool hasMoved = m_media->state() != MediaRoom::Disconnected && m_media->hasMoved();
    if (hasMoved) {
        qCInfo(logRoom, "This computer has moved into another network");
        m_media->leave(); // it would try for long to go on from where the computer no longer is
        if (isConnected())
            onBroken();
    }
    if (!m_recovery.isRunning() || isConnected() || !(isNews || hasMoved))
        return;
    // What was begun while there was no network may hang for another half minute, so it is begun anew.
    m_patience.noteNetworkIsBack();
    m_recovery.restart(recover(m_attempt));
}

void RoomConnection::onMediaStateChanged()
{
    const MediaRoom::State state = m_media->state();
    if (state == MediaRoom::Reconnecting && m_state == RoomConnectionState::Connected) {
        onBroken();
    } else if (state == MediaRoom::Connected && m_state == RoomConnectionState::Reconnecting && m_stay.isRunning()) {
        onRoomConnected(false);
    }
}

void RoomConnection::onBroken()
{
    m_wasBroken = true;
    m_brokenSince = m_clock.elapsed();
    m_unsureSince = m_beats.first();
    noticeSleep();
    m_standing.rest();
    setState(RoomConnectionState::Reconnecting, 1);
    m_recovery.restart(recover(1));
}

void RoomConnection::onParticipantJoined(const MediaParticipant &participant)
{
    m_awaited.removeIf([this](const auto &away) { return m_clock.elapsed() - *away > returnLimit; });
    const QString identity = participant.identity;
    // So far nobody leaves the room within this signal. If somebody did, it would delete this object.
    const QPointer<RoomConnection> alive(this);
    Q_EMIT participantJoined(participant);
    if (alive)
        m_awaited.remove(identity);
}

void RoomConnection::onParticipantLeft(const MediaParticipant &participant)
{
    if (!isConnected())
        m_awaited.insert(participant.identity, m_clock.elapsed());
    Q_EMIT participantLeft(participant);
}

void RoomConnection::onRoomDisconnected(MediaRoom::End reason)
{
    if (!m_stay.isRunning())
        return; // connectMediaRoom() reports the failure
    if (m_recovery.isRunning() && isConnected() && reason == MediaRoom::JoinedElsewhere)
        return; // by changeMediaRoom()
    const bool isIntended =
        reason == MediaRoom::JoinedElsewhere || reason == MediaRoom::Removed || reason == MediaRoom::RoomClosed;
    if (m_recovery.isRunning() && !isIntended) {
        m_patience.noteMediaGaveUp();
        return; // recover() deals with it
    }
    m_recovery.end();
    qCInfo(logRoom) << "The room is given up: the media server has ended the connection," << reason;
    Q_EMIT lost(endText(m_needs.texts, reason));
}

void RoomConnection::onRoomConnected(bool isNewRoom)
{
    if (m_wasBroken)
        qCInfo(logRoom, "The connection to the room is back after %d s", int((m_clock.elapsed() - m_brokenSince) / 1s));
    noticeSleep();
    m_recovery.end();
    m_patience.noteConnected();
    m_standing.follow(others().size(), true);
    setState(RoomConnectionState::Connected);
    Q_EMIT reconnected(isNewRoom);
}

void RoomConnection::enterOnceMore()
{
    if (isConnected() && !m_recovery.isRunning())
        m_recovery.run(changeMediaRoom());
}

// The server ends the old connection when the new one begins.
Task<> RoomConnection::changeMediaRoom()
{
    m_wasBroken = false;
    m_brokenSince = m_unsureSince = m_clock.elapsed();
    try {
        co_await joinWithLatestToken();
        co_return;
    } catch (const FailureError &) {
        // The old connection may still be there.
    }
    if (m_media->state() != MediaRoom::Connected)
        onBroken();
}

Task<> RoomConnection::recover(int attempt)
{
    for (;; ++attempt) {
        m_attempt = attempt;
        co_await m_patience.untilNextAttempt();
        setState(RoomConnectionState::Reconnecting, attempt);
        qCInfo(logRoom, "The room is entered anew: no connection for %d s, the service %s",
               int((m_clock.elapsed() - m_brokenSince) / 1s), m_patience.serviceAnswers() ? "answers" : "is silent");
        const std::optional<Setback> setback = co_await enterAnew();
        if (!setback)
            co_return;
        if (setback->isFinal || attempt == mostReconnectAttempts) {
            qCInfo(logRoom, "The room is given up: %s",
                   setback->isFinal ? "the service doesn't let the user in any more" : "no attempt has succeeded");
            Q_EMIT lost(m_needs.text("error.reconnect_failed", {{"reason", setback->reason}}));
            co_return;
        }
    }
}

// Tells the user that his own network is down only when the service doesn't answer either.
QString RoomConnection::reasonOf(Failure failure) const
{
    if (failure.kind == Failure::Offline && m_patience.serviceAnswers())
        failure.kind = Failure::Unavailable;
    return describeConnectError(m_needs.texts, failure);
}

// Tries to enter until that is hopeless. A media server that is down will accept the same token when it is back, and a
// service that is overloaded will give a fresh one later.
Task<std::optional<RoomConnection::Setback>> RoomConnection::enterAnew()
{
    const auto begin = m_clock.elapsed();
    m_patience.noteAttempt();
    bool isTokenFresh = false;
    QString noToken; // why there is no fresh one
    for (Clock::Duration pause = 3s;; pause = std::min<Clock::Duration>(pause * 3 / 2, 15s)) {
        Failure failure{.kind = Failure::TimedOut};
        try {
            if (!isTokenFresh) {
                const auto answer = co_await within(m_clock, 8s, m_standing.ask());
                isTokenFresh = answer && answer->success;
                if (answer && !isTokenFresh && Standing::keepsOut(*answer))
                    co_return Setback{answer->refusal, true};
                const std::optional<Failure> lost = answer ? answer->lost : Failure{Failure::Offline};
                noToken = isTokenFresh ? QString() : lost ? reasonOf(*lost) : answer->refusal;
            }
            co_await closeMediaRoom();
            co_await joinWithLatestToken();
            co_return std::nullopt;
        } catch (const FailureError &error) {
            failure = error.failure;
        }
        const bool isRefused = failure.kind == Failure::SessionEnded || failure.kind == Failure::Forbidden;
        const auto now = m_clock.elapsed();
        const bool isTooLate =
            m_patience.serviceAnswers() ? now - m_brokenSince > patienceWithServer : now - begin > 75s;
        if (isTooLate || (isRefused && isTokenFresh))
            co_return Setback{noToken.isEmpty() ? reasonOf(failure) : noToken};
        setState(RoomConnectionState::Reconnecting); // no count, as this can take minutes
        co_await m_clock.sleep(roughly(pause));
    }
}

// The old connection must be closed first: the media server keeps only the latest of two with the same identity.
Task<> RoomConnection::closeMediaRoom()
{
    m_media->disconnect(this);
    // From here on nobody would notice if it repaired itself. So a further attempt doesn't wait half a minute for that.
    m_patience.noteMediaGaveUp();
    if (m_media->state() != MediaRoom::Disconnected)
        co_await within(m_clock, 2s, m_media->leave());
}

Task<> RoomConnection::joinWithLatestToken()
{
    m_entryToken = m_standing.roomToken();
    auto next = m_needs.makeMediaRoom();
    next->setSoundOn(!m_roomAudioOff);
    if (!co_await within(m_clock, connectLimit, next->join(m_standing.mediaServer(), m_entryToken)))
        throw FailureError({.kind = Failure::TimedOut});
    replaceMediaRoom(std::move(next));
}

void RoomConnection::replaceMediaRoom(std::unique_ptr<MediaRoom> next)
{
    const auto previous = std::exchange(m_media, std::move(next));
    listenTo(*m_media);
    if (const MediaParticipant &self = m_media->self(); self.identity != m_user.localIdentity()) {
        onParticipantLeft(previous->self());
        m_user.setIdentity(self.identity);
        onParticipantJoined(self);
    }
    QHash<QString, const MediaParticipant *> known;
    for (const MediaParticipant *participant : previous->others()) {
        known.insert(participant->identity, participant);
        if (!m_media->find(participant->identity))
            onParticipantLeft(*participant);
    }
    for (const MediaParticipant *participant : m_media->others()) {
        if (!known.contains(participant->identity)) {
            onParticipantJoined(*participant);
            continue;
        }
        if (known[participant->identity]->sid != participant->sid)
            Q_EMIT participantRenewed(*participant);
        Q_EMIT tracksChanged(*participant);
        Q_EMIT participantChanged(*participant);
    }
    Q_EMIT activeSpeakersChanged();
    onRoomConnected(true);
}

const MediaParticipant *RoomConnection::find(const QString &identity) const
{
    return m_media && !identity.isEmpty() ? m_media->find(identity) : nullptr;
}

QList<const MediaParticipant *> RoomConnection::others() const
{
    return m_media ? m_media->others() : QList<const MediaParticipant *>();
}

QStringList RoomConnection::activeSpeakers() const
{
    return m_media ? m_media->speakers() : QStringList();
}

Eventual<> RoomConnection::send(const QByteArray &payload, const QString &topic, const QStringList &to,
                                MediaMessage::Delivery delivery)
{
    return isConnected() ? m_media->send(payload, topic, to, delivery) : notConnected();
}

void RoomConnection::setRoomAudioOff(bool off)
{
    if (std::exchange(m_roomAudioOff, off) == off)
        return;
    if (m_media)
        m_media->setSoundOn(!off);
    Q_EMIT roomAudioOffChanged();
}
