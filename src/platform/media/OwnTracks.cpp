#include "OwnTracks.h"

#include "EnginePictures.h"

#include <QPointer>

#include <algorithm>

static std::exception_ptr error(Failure::Kind kind, const QString &message)
{
    return std::make_exception_ptr(FailureError({.kind = kind, .message = message}));
}

QList<MediaTrack> OwnTracks::published() const
{
    QList<MediaTrack> tracks;
    for (const auto &[source, own] : m_own) {
        if (!own->sid.isEmpty())
            tracks.append({.sid = own->sid,
                           .source = source,
                           .isSound = source == MediaTrack::Microphone,
                           .muted = own->isMuted,
                           .arrives = true});
    }
    return tracks;
}

Eventual<> OwnTracks::publish(MediaTrack::Source source, QSize size)
{
    if (const auto present = m_own.find(source); present != m_own.end())
        return present->second->done;

    const bool isSound = source == MediaTrack::Microphone;
    ProtoWriter wanted, options;
    wanted.add(1, 0);
    if (isSound) {
        // The engine's own processing is off: EngineSound does that.
        const auto unprocessed = ProtoWriter().add(1, false).add(2, false).add(3, false);
        wanted.add(2, unprocessed).add(3, MediaSound::sampleRate).add(4, 1).add(5, 0); // one channel, no queue
    } else {
        wanted.add(2, ProtoWriter().add(1, size.width()).add(2, size.height()));
        options.add(1, ProtoWriter().add(1, 1'700'000).add(2, 30.0)); // bits and pictures a second
    }
    // VP8; silence isn't sent; sound is sent twice, as packets get lost; no smaller second picture
    options.add(3, 0).add(4, true).add(5, true).add(6, false).add(7, int(source));

    const auto own = std::make_shared<Own>();
    own->source = m_engine.make(isSound ? engine::newAudioSource : engine::newVideoSource, wanted);
    const auto track = ProtoWriter().add(1, QString(isSound ? "microphone" : "camera")).add(2, own->source.id());
    own->track = m_engine.make(isSound ? engine::createAudioTrack : engine::createVideoTrack, track);
    m_own[source] = own;
    const auto request = ProtoWriter().add(1, m_participant.id()).add(2, own->track.id()).add(3, options);
    m_engine.request(engine::publishTrack, request,
                     [&engine = m_engine, alive = QPointer(this), source, own](const ProtoReader &event) {
                         own->publication = engine.handleOf(event.message(3));
                         if (alive)
                             alive->finishPublishing(source, own, event);
                         else
                             own->done.fail(error(Failure::RoomDisconnected, "left while publishing"));
                     });
    return own->done;
}

void OwnTracks::finishPublishing(MediaTrack::Source source, const std::shared_ptr<Own> &own, const ProtoReader &event)
{
    const auto present = m_own.find(source);
    const bool isWanted = present != m_own.end() && present->second == own;
    if (!event.has(3)) {
        if (isWanted)
            m_own.erase(present);
        own->done.fail(error(Failure::RoomFailed, event.text(2)));
        return;
    }
    own->sid = event.message(3).message(2).text(1);
    if (!isWanted) {
        withdraw(own);
        own->done.fail(error(Failure::RoomFailed, "unpublished meanwhile"));
        return;
    }
    if (own->isMuted)
        mute(*own);
    applyMute(source, *own);
    own->done.set();
}

Eventual<> OwnTracks::unpublish(MediaTrack::Source source)
{
    const auto found = m_own.extract(source);
    if (!found || found.mapped()->sid.isEmpty()) {
        Eventual<> done; // finishPublishing() withdraws a track that is still being published
        done.set();
        return done;
    }
    if (source == MediaTrack::Microphone)
        m_sound->sendTo(0, true);
    const Eventual<> withdrawn = withdraw(found.mapped());
    Q_EMIT changed();
    return withdrawn;
}

Eventual<> OwnTracks::withdraw(const std::shared_ptr<Own> &own)
{
    Eventual<> done;
    const auto request = ProtoWriter().add(1, m_participant.id()).add(2, own->sid).add(3, true); // true: stops it, too
    m_engine.request(engine::unpublishTrack, request, [own, done](const ProtoReader &) { done.set(); });
    return done;
}

// A renewed connection has given this track another id.
void OwnTracks::rename(const QString &previous, const ProtoReader &info)
{
    for (const auto &[source, own] : m_own) {
        if (own->sid == previous) {
            own->sid = info.text(1);
            Q_EMIT changed();
            return;
        }
    }
}

void OwnTracks::setMuted(MediaTrack::Source source, bool muted)
{
    const auto found = m_own.find(source);
    if (found == m_own.end() || found->second->isMuted == muted)
        return;
    const auto own = found->second;
    own->isMuted = muted;
    if (own->sid.isEmpty())
        return;
    mute(*own);
    applyMute(source, *own);
}

void OwnTracks::mute(Own &own)
{
    ++own.mutesUnderWay;
    m_engine.request(engine::muteOwnTrack, ProtoWriter().add(1, own.track.id()).add(2, own.isMuted));
}

void OwnTracks::applyMute(MediaTrack::Source source, const Own &own)
{
    if (source == MediaTrack::Microphone)
        m_sound->sendTo(own.source.id(), own.isMuted);
    Q_EMIT changed();
}

// The server can mute the user's track. When it opens one that the user has muted, that is undone.
void OwnTracks::takeMute(const QString &sid, bool muted)
{
    const auto found =
        std::find_if(m_own.begin(), m_own.end(), [&](const auto &own) { return own.second->sid == sid; });
    if (found == m_own.end())
        return;
    const auto own = found->second;
    if (own->mutesUnderWay > 0) { // the server confirms our own request
        --own->mutesUnderWay;
    } else if (muted) {
        own->isMuted = true;
        applyMute(found->first, *own);
    } else if (own->isMuted) {
        mute(*own);
    }
}

// Called when the user has lost the right to publish. The engine would go on as if the others still got his tracks.
void OwnTracks::withdrawAll()
{
    for (const auto &[source, own] : std::exchange(m_own, {})) {
        if (!own->sid.isEmpty())
            withdraw(own);
    }
    m_sound->sendTo(0, true);
}

void OwnTracks::sendPicture(const QVideoFrame &picture)
{
    const auto camera = m_own.find(MediaTrack::Camera);
    if (camera != m_own.end() && !camera->second->isMuted)
        capture(m_engine, camera->second->source.id(), picture);
}

// The handles of everything that the engine holds for these tracks. They may be deleted only after the room is closed.
std::vector<EngineHandle> OwnTracks::release()
{
    std::vector<EngineHandle> held;
    held.push_back(std::move(m_participant));
    for (auto &[source, own] : m_own) {
        held.push_back(std::move(own->publication));
        held.push_back(std::move(own->track));
        held.push_back(std::move(own->source));
    }
    m_own.clear();
    return held;
}
