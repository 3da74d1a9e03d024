#include "EngineRoom.h"

#include "EngineRecords.h"

#include "base/Json.h"

#include <QPointer>
#include <QScopeGuard>

#include <algorithm>

using namespace std::chrono_literals;
using namespace fields;

namespace {

std::exception_ptr error(Failure::Kind kind, const QString &message)
{
    return std::make_exception_ptr(FailureError({kind, 0, {}, message}));
}

Eventual<> alreadyDone()
{
    Eventual<> done;
    done.set();
    return done;
}

Eventual<> notInRoom()
{
    Eventual<> refused;
    refused.fail(error(Failure::RoomDisconnected, "not in a room"));
    return refused;
}

// Leaves a room that was entered after its caller had given up.
void discard(MediaEngine &engine, const ProtoReader &joined, const Eventual<> &discarded)
{
    std::vector<EngineHandle> others;
    others.push_back(engine.handleOf(joined.message(ConnectResult::LocalParticipant)));
    for (const ProtoReader &other : joined.messages(ConnectResult::Participants)) {
        others.push_back(engine.handleOf(other.message(ParticipantWithTracks::Participant)));
        for (const ProtoReader &publication : other.messages(ParticipantWithTracks::Publications))
            others.push_back(engine.handleOf(publication));
    }
    EngineHandle room = engine.handleOf(joined.message(ConnectResult::Room));
    // Without this the engine doesn't leave.
    engine.request(engine::readyForEvents, ProtoWriter().add(RoomRequest::RoomHandle, room.id()));
    engine.close(std::move(room), std::move(others), discarded);
}

// By then the engine has given up a server that doesn't answer.
constexpr Clock::Duration longestSilence = 8s;

// The server announces members who publish nothing only every three seconds.
constexpr Clock::Duration longestIntroduction = 4s;

} // namespace

struct EngineRoom::Attempt {
    EngineRoom *room; // null when the attempt has succeeded or was given up
    QUrl server;
    ProtoWriter request;
    int tries = 4; // one lost packet must not keep the user out
    Clock::Duration triedAt = {};
    Eventual<> joined = {};
    Eventual<> ended = alreadyDone(); // until it begins
};

EngineRoom::~EngineRoom()
{
    if (m_attempt && m_attempt->room) {
        m_attempt->room = nullptr;
        m_attempt->joined.fail(error(Failure::RoomDisconnected, "the room is gone"));
    }
    release();
}

Task<> EngineRoom::join(QUrl address, QString token)
{
    const auto options = ProtoWriter()
                             .add(RoomOptions::AutoSubscribe, false)
                             .add(RoomOptions::AdaptiveStream, false)
                             .add(RoomOptions::Dynacast, false)
                             .add(RoomOptions::JoinRetries, 0) // it would go on with them after the user has given up
                             .add(RoomOptions::SinglePeerConnection, false); // the stand-in service can't do it
    const auto request = ProtoWriter()
                             .add(ConnectRequest::Url, address.toString())
                             .add(ConnectRequest::Token, token)
                             .add(ConnectRequest::Options, options);
    const auto attempt = m_attempt = std::make_shared<Attempt>(Attempt{this, address, request});
    const auto giveUp = qScopeGuard([attempt] {
        if (attempt->room)
            attempt->room->leave();
    });
    becomeConnecting();
    const QJsonObject claims = decodeJwtPayload(token);
    m_flows.run(beginToJoin({claims["sub"].toString(), claims.value("video")["room"].toString()}));
    co_await attempt->joined;
}

// Of two connections of the same user, the server keeps the one that it has admitted last. After a silence of the network
// that could be one that was given up before this one began.
Task<> EngineRoom::beginToJoin(std::pair<QString, QString> who)
{
    auto &attempts = m_engine.attempts();
    if (const auto previous = attempts.constFind(who); previous != attempts.constEnd())
        co_await within(m_engine.clock(), longestSilence, *previous);
    attempts[who] = m_attempt->ended = {};
    tryToJoin();
}

void EngineRoom::tryToJoin()
{
    const auto answered = [attempt = m_attempt, &engine = m_engine](const ProtoReader &event) {
        const bool hasJoined = event.has(Callback::Result);
        const ProtoReader joined = event.message(Callback::Result);
        if (attempt->room)
            hasJoined ? attempt->room->enter(joined) : attempt->room->fail(connectFailure(event.text(Callback::Error)));
        else if (hasJoined)
            discard(engine, joined, attempt->ended);
        else
            attempt->ended.set();
    };
    m_attempt->triedAt = m_engine.clock().elapsed();
    m_engine.request(engine::connectRoom, m_attempt->request, answered);
}

void EngineRoom::fail(const Failure &failure)
{
    const auto attempt = m_attempt;
    const bool isRefused = failure.status >= 400 && failure.status < 500;
    // The server answers, but in many seconds no connection for sound was found: this network doesn't let any through.
    const bool isClosed =
        failure.kind == Failure::RoomUnreachable && m_engine.clock().elapsed() - attempt->triedAt > 10s;
    if (!isRefused && !isClosed && --attempt->tries > 0)
        return tryToJoin();
    attempt->room = nullptr;
    attempt->ended.set();
    becomeDisconnected();
    attempt->joined.fail(std::make_exception_ptr(FailureError(failure)));
}

void EngineRoom::enter(const ProtoReader &joined)
{
    const auto attempt = m_attempt;
    attempt->room = nullptr;
    attempt->ended.set();
    m_room = m_engine.handleOf(joined.message(ConnectResult::Room));
    // Called on the engine's threads, and perhaps once more when this room is gone already.
    const auto spoke = [this, alive = QPointer(this), &engine = m_engine](const QString &identity) {
        const auto count = [this, alive, identity] {
            if (alive)
                countAsSpeaking(identity.isEmpty() ? self().identity : identity, 600ms);
        };
        QMetaObject::invokeMethod(&engine, count, Qt::QueuedConnection);
    };
    m_sound = std::make_shared<EngineSound>(m_engine, spoke);
    m_arriving = std::make_unique<ArrivingTracks>(m_engine, m_sound, m_isSoundOn);
    connect(m_arriving.get(), &ArrivingTracks::changed, this,
            [this](const QString &identity, const QString &sid, bool arrives) {
                changeTrack(identity, sid, [=](MediaTrack &track) { track.arrives = arrives; });
            });
    connect(m_arriving.get(), &ArrivingTracks::pictureArrived, this, &EngineRoom::pictureArrived);
    connect(m_arriving.get(), &ArrivingTracks::picturesRefused, this, &EngineRoom::refusePictures);
    QList<MediaParticipant> others;
    for (const ProtoReader &other : joined.messages(ConnectResult::Participants)) {
        const ProtoReader participant = other.message(ParticipantWithTracks::Participant);
        m_engine.handleOf(participant); // releases the engine's object, of which only the description is used
        others.append(participantOf(participant.message(Owned::Info)));
        for (const ProtoReader &publication : other.messages(ParticipantWithTracks::Publications)) {
            const MediaTrack track = trackOf(publication.message(Owned::Info));
            m_arriving->add(track, m_engine.handleOf(publication));
            others.last().tracks.append(track);
        }
    }
    const ProtoReader user = joined.message(ConnectResult::LocalParticipant);
    m_own = std::make_unique<OwnTracks>(m_engine, m_engine.handleOf(user), m_sound);
    connect(m_own.get(), &OwnTracks::changed, this, [this] {
        setPermissions(m_own->has(MediaTrack::Camera));
        change(self().identity, [this](MediaParticipant &self) { self.tracks = m_own->published(); });
    });
    m_engine.listen(m_room.id(), [this](int kind, const ProtoReader &details, EngineHandle owned) {
        handle(kind, details, std::move(owned));
    });
    becomeKnownAfter(longestIntroduction);
    m_flows.run(findOwnAddress(attempt->server));
    becomeConnected(participantOf(user.message(Owned::Info)), others);
    attempt->joined.set();
}

Task<> EngineRoom::findOwnAddress(QUrl server)
{
    m_ownAddress = co_await OwnAddresses::towards(server);
}

bool EngineRoom::hasMoved() const
{
    const QList<QHostAddress> &present = m_engine.ownAddresses().present(); // empty when the system doesn't tell them
    return !m_ownAddress.isNull() && !present.isEmpty() && !present.contains(m_ownAddress);
}

Eventual<> EngineRoom::leave()
{
    const auto attempt = m_attempt;
    if (attempt && attempt->room) {
        m_flows.end();
        attempt->room = nullptr;
        becomeDisconnected();
        attempt->joined.fail(error(Failure::RoomDisconnected, "left while joining"));
    }
    if (attempt && !attempt->ended.isSet())
        return attempt->ended;
    const Eventual<> left = release();
    becomeDisconnected();
    return left;
}

// Leaves the room, and then releases everything that the engine holds for it.
Eventual<> EngineRoom::release()
{
    if (!m_room)
        return alreadyDone();
    m_removing.reset();
    m_permitting.reset();
    m_introducing.reset();
    m_speaking.clear();
    m_sound->close();
    std::vector<EngineHandle> others = m_own->release();
    std::ranges::move(m_arriving->release(), std::back_inserter(others));
    m_own.reset();
    return m_engine.close(std::move(m_room), std::move(others));
}

void EngineRoom::end(quint64 reason)
{
    release();
    switch (reason) {
    case engine::JoinedElsewhere:
        return becomeDisconnected(JoinedElsewhere);
    case engine::ServerShutdown:
        return becomeDisconnected(ServerStopped);
    case engine::Removed:
        return becomeDisconnected(Removed);
    case engine::RoomDeleted:
    case engine::RoomClosed:
        return becomeDisconnected(RoomClosed);
    default:
        return becomeDisconnected(ConnectionLost);
    }
}

void EngineRoom::handle(int kind, const ProtoReader &event, EngineHandle owned)
{
    const QString identity = event.text(ParticipantEvent::Identity);
    switch (kind) {
    case engine::ParticipantConnected: {
        const auto newcomer = participantOf(event.message(ParticipantConnected::Info).message(Owned::Info));
        m_unclear.removeAll(newcomer.identity); // he wasn't gone: his connection was only renewed
        setPermissionsSoon();
        return addParticipant(newcomer);
    }
    case engine::ParticipantDisconnected: {
        const quint64 reason = event.number(ParticipantEvent::Detail);
        const bool isClear = reason != engine::UnknownReason && reason != engine::JoinedElsewhere;
        const bool hasHungUp = reason == engine::Left || reason == engine::Removed;
        return isClear || state() != Connected ? removeParticipant(identity, hasHungUp) : removeUnlessRenewed(identity);
    }
    case engine::ActiveSpeakers:
        // The server names only those whose loudness has changed. That is used only while their sound isn't there to
        // tell it.
        for (const QString &speaker : m_isSoundOn ? QStringList() : event.texts(ActiveSpeakersChanged::Identities))
            countAsSpeaking(speaker, 2s);
        return;
    case engine::MetadataChanged:
        return change(identity,
                      [&](MediaParticipant &person) { person.metadata = event.text(ParticipantEvent::Detail); });
    case engine::NameChanged:
        return change(identity, [&](MediaParticipant &person) { person.name = event.text(ParticipantEvent::Detail); });
    case engine::AttributesChanged:
        return change(identity, [&](MediaParticipant &person) {
            person.attributes = attributesOf(event.messages(ParticipantEvent::Detail));
        });
    case engine::QualityChanged:
        return change(identity, [&](MediaParticipant &person) {
            person.quality = qualityOf(event.number(ParticipantEvent::Detail));
        });
    case engine::PermissionChanged: {
        const bool isAllowed = mayPublish(event.message(ParticipantEvent::Detail));
        const bool isSilenced = identity == self().identity && !isAllowed;
        if (isSilenced)
            m_own->withdrawAll();
        return change(identity, [&](MediaParticipant &person) {
            person.mayPublish = isAllowed;
            if (isSilenced)
                person.tracks.clear();
        });
    }
    case engine::DataReceived:
        return receive(event);
    case engine::ParticipantsUpdated:
        for (const ProtoReader &participant : event.messages(ParticipantsUpdated::Participants)) {
            if (participant.text(ParticipantInfo::Identity) == self().identity &&
                participant.number(ParticipantInfo::State) == engine::Active)
                onSelfAnnounced(participant.text(ParticipantInfo::Sid));
        }
        return;
    case engine::Reconnecting:
        m_removing.reset();
        m_introducing.reset();
        m_goesOn = false;
        becomeReconnecting();
        // Our own connection is being renewed. From now on MediaRoom only notes who is reported as gone, and tells it
        // after the break if he hasn't come back.
        for (const QString &gone : std::exchange(m_unclear, {}))
            removeParticipant(gone);
        return;
    case engine::Reconnected:
        m_permitted.clear(); // requests that were made during the break may be lost
        setPermissions(m_own->has(MediaTrack::Camera));
        setPermissionsSoon(); // also for members who came during the break
        if (m_goesOn && !hasBegunAnew())
            setKnown(true);
        else
            becomeKnownAfter(longestIntroduction);
        return becomeReconnected();
    case engine::Disconnected:
        return end(event.number(fields::Disconnected::Reason));
    case engine::EndOfEvents:
        return end(engine::UnknownReason);
    case engine::OwnTrackRepublished:
        return m_own->rename(event.text(LocalTrackRepublished::PreviousSid),
                             event.message(LocalTrackRepublished::Info));
    default:
        return handleTrack(kind, event, std::move(owned));
    }
}

// Somebody is reported as gone without a clear reason. Either he has left, or his or our own connection is being
// renewed. The next event tells which, so this waits for it.
void EngineRoom::removeUnlessRenewed(const QString &identity)
{
    m_unclear.append(identity);
    m_removing = m_engine.clock().after(200ms, [this] {
        const QPointer<EngineRoom> alive(this);
        for (const QString &gone : std::exchange(m_unclear, {})) {
            if (alive)
                removeParticipant(gone);
        }
    });
}

void EngineRoom::becomeKnownAfter(Clock::Duration delay)
{
    setKnown(false);
    m_introducing = m_engine.clock().after(delay, [this] { setKnown(true); });
}

// The server announces the user to the others and to himself at the same time, but the others may get it a moment
// later. After a break in which his connection was kept, the server lists all members, also the user.
void EngineRoom::onSelfAnnounced(const QString &connection)
{
    if (state() == Reconnecting) {
        m_goesOn = connection == m_knownConnection;
        return;
    }
    const bool isNews = std::exchange(m_knownConnection, connection) != connection;
    if (isNews && !isKnown())
        becomeKnownAfter(500ms);
}

void EngineRoom::setPermissionsSoon()
{
    m_permitting = m_engine.clock().after(0ms, [this] { setPermissions(m_own->has(MediaTrack::Camera)); });
}

// Somebody speaks, and counts as speaking until `span` has passed.
void EngineRoom::countAsSpeaking(const QString &identity, Clock::Duration span)
{
    if (!find(identity))
        return;
    m_speaking[identity] = m_engine.clock().after(span, [this, identity] {
        m_speaking.erase(identity);
        tellSpeakers();
    });
    tellSpeakers();
}

void EngineRoom::tellSpeakers()
{
    QStringList speakers;
    for (const auto &[identity, end] : m_speaking) {
        if (find(identity))
            speakers << identity;
    }
    setSpeakers(speakers);
}

void EngineRoom::receive(const ProtoReader &event)
{
    if (!event.has(DataPacketReceived::User))
        return;
    const ProtoReader packet = event.message(DataPacketReceived::User);
    const ProtoReader data = packet.message(UserPacket::Data).message(Owned::Info);
    const auto *bytes = reinterpret_cast<const char *>(data.number(BufferInfo::DataPtr));
    Q_EMIT messageReceived({.payload = QByteArray(bytes, qsizetype(data.number(BufferInfo::DataLen))),
                            .topic = packet.text(UserPacket::Topic),
                            .sender = event.text(DataPacketReceived::Identity)});
}

void EngineRoom::handleTrack(int kind, const ProtoReader &event, EngineHandle owned)
{
    const QString identity = event.text(ParticipantEvent::Identity);
    const QString sid = event.text(ParticipantEvent::Detail); // where the event doesn't hold the whole track
    switch (kind) {
    case engine::TrackPublished: {
        const MediaTrack track = trackOf(event.message(ParticipantEvent::Detail).message(Owned::Info));
        m_arriving->add(track, std::move(owned));
        return addTrack(identity, track);
    }
    case engine::TrackUnpublished:
        m_arriving->remove(sid);
        return removeTrack(identity, sid);
    case engine::TrackSubscribed: {
        const ProtoReader track = event.message(ParticipantEvent::Detail).message(Owned::Info);
        return m_arriving->start(identity, track.text(TrackInfo::Sid), std::move(owned));
    }
    case engine::TrackUnsubscribed:
        return m_arriving->stop(identity, sid);
    case engine::TrackMuted:
    case engine::TrackUnmuted:
        if (identity == self().identity)
            return m_own->takeMute(sid, kind == engine::TrackMuted);
        return changeTrack(identity, sid, [kind](MediaTrack &track) { track.muted = kind == engine::TrackMuted; });
    default:
        return;
    }
}

void EngineRoom::subscribe(const QString &identity, const QString &sid, bool wanted)
{
    if (m_arriving)
        m_arriving->subscribe(identity, sid, wanted);
}

void EngineRoom::setSoundOn(bool on)
{
    m_isSoundOn = on;
    if (m_arriving)
        m_arriving->setSoundOn(on);
}

Eventual<> EngineRoom::send(const QByteArray &payload, const QString &topic, const QStringList &to,
                            MediaMessage::Delivery delivery)
{
    if (!m_own)
        return notInRoom();
    auto message = ProtoWriter()
                       .add(PublishDataRequest::LocalParticipant, m_own->participant())
                       .add(PublishDataRequest::DataPtr, quintptr(payload.constData()))
                       .add(PublishDataRequest::DataLen, payload.size())
                       .add(PublishDataRequest::Reliable, delivery == MediaMessage::Reliable);
    if (!topic.isEmpty())
        message.add(PublishDataRequest::Topic, topic);
    for (const QString &identity : to)
        message.add(PublishDataRequest::DestinationIdentities, identity);
    return m_engine.perform(engine::publishData, message);
}

Eventual<> EngineRoom::publish(MediaTrack::Source source, QSize size)
{
    if (!m_own)
        return notInRoom();
    if (source == MediaTrack::Camera)
        setPermissions(true); // already now, else the first pictures would reach everybody
    return m_own->publish(source, size);
}

Eventual<> EngineRoom::unpublish(MediaTrack::Source source)
{
    return m_own ? m_own->unpublish(source) : alreadyDone();
}

void EngineRoom::setMuted(MediaTrack::Source source, bool muted)
{
    if (m_own)
        m_own->setMuted(source, muted);
}

void EngineRoom::showCameraTo(const QStringList &identities)
{
    m_cameraViewers = identities;
    if (m_own)
        setPermissions(m_own->has(MediaTrack::Camera));
}

// The server knows two ways: everybody may have all tracks, or each member is listed with the tracks that he may have.
// Only the second keeps a camera from some, and then everybody must be listed for the sound, too.
void EngineRoom::setPermissions(bool hasCamera)
{
    ProtoWriter permission;
    permission.add(SubscriptionPermissionsRequest::LocalParticipant, m_own->participant())
        .add(SubscriptionPermissionsRequest::AllParticipantsAllowed, !hasCamera);
    const QList<MediaTrack> tracks = hasCamera ? m_own->published() : QList<MediaTrack>();
    for (const MediaParticipant *other : others()) {
        ProtoWriter permitted;
        permitted.add(ParticipantTrackPermission::Identity, other->identity)
            .add(ParticipantTrackPermission::AllowAll, false);
        for (const MediaTrack &track : tracks) {
            if (track.isSound || m_cameraViewers.contains(other->identity))
                permitted.add(ParticipantTrackPermission::AllowedTrackSids, track.sid);
        }
        if (!tracks.isEmpty())
            permission.add(SubscriptionPermissionsRequest::Permissions, permitted);
    }
    if (std::exchange(m_permitted, permission.bytes()) != permission.bytes())
        m_engine.request(engine::permitSubscriptions, permission);
}

void EngineRoom::sendPicture(const QVideoFrame &picture)
{
    if (m_own)
        m_own->sendPicture(picture);
}
