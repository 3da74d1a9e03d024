/*
 * Publishes the user's microphone and camera and keeps a record of each in m_own. publish() enters
 * a record without a sid and sends the request; finishPublishing() fills in the sid, or withdraws
 * the track if its record has left the map meanwhile. The other methods go by that empty sid:
 * muting is only remembered, unpublishing just drops the record, and renames that match no track
 * are kept. Mute changes reach the engine through mute(), and the sound and changed() through
 * applyMute().
 */
#include "OwnTracks.h"

#include "EnginePictures.h"

#include <QPointer>

#include <algorithm>

using namespace fields;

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

// A second call for the same source makes no second track: it gets the first call's `done`,
// pending or set, and its size is ignored. Any source but the microphone is set up as a camera.
Eventual<> OwnTracks::publish(MediaTrack::Source source, QSize size)
{
    if (const auto present = m_own.find(source); present != m_own.end())
        return present->second->done;

    const bool isSound = source == MediaTrack::Microphone;
    ProtoWriter wanted, options;
    if (isSound) {
        const auto unprocessed = ProtoWriter() // EngineSound does that
                                     .add(AudioSourceOptions::EchoCancellation, false)
                                     .add(AudioSourceOptions::NoiseSuppression, false)
                                     .add(AudioSourceOptions::AutoGainControl, false);
        wanted.add(NewAudioSourceRequest::Type, int(engine::NativeSource))
            .add(NewAudioSourceRequest::Options, unprocessed)
            .add(NewAudioSourceRequest::SampleRate, MediaSound::sampleRate)
            .add(NewAudioSourceRequest::Channels, 1)
            .add(NewAudioSourceRequest::QueueSizeMs, 0);
    } else {
        const auto resolution = ProtoWriter()
                                    .add(VideoSourceResolution::Width, size.width())
                                    .add(VideoSourceResolution::Height, size.height());
        wanted.add(NewVideoSourceRequest::Type, int(engine::NativeSource))
            .add(NewVideoSourceRequest::Resolution, resolution);
        const auto encoding =
            ProtoWriter().add(VideoEncoding::MaxBitrate, 1'700'000).add(VideoEncoding::MaxFramerate, 30.0);
        options.add(TrackPublishOptions::VideoEncoding, encoding);
    }
    options.add(TrackPublishOptions::VideoCodec, int(engine::Vp8))
        .add(TrackPublishOptions::Dtx, true)        // silence isn't sent
        .add(TrackPublishOptions::Red, true)        // sound is sent twice, as packets get lost
        .add(TrackPublishOptions::Simulcast, false) // no smaller second picture
        .add(TrackPublishOptions::Source, int(source));

    const auto own = std::make_shared<Own>();
    own->source = m_engine.make(isSound ? engine::newAudioSource : engine::newVideoSource, wanted);
    const auto track = ProtoWriter()
                           .add(CreateTrackRequest::Name, QString(isSound ? "microphone" : "camera"))
                           .add(CreateTrackRequest::Source, own->source.id());
    own->track = m_engine.make(isSound ? engine::createAudioTrack : engine::createVideoTrack, track);
    // Entered before the request goes out, so that a repeated publish() finds it and setMuted()
    // can note a choice in it.
    m_own[source] = own;
    const auto request = ProtoWriter()
                             .add(PublishTrackRequest::LocalParticipant, m_participant.id())
                             .add(PublishTrackRequest::Track, own->track.id())
                             .add(PublishTrackRequest::Options, options);
    // The answer may come after this object was deleted. The function therefore holds `own` and
    // the engine, which outlives its rooms, and checks `alive` before it calls back. After a
    // refusal there is no result, and the publication becomes a handle with id 0.
    m_engine.request(engine::publishTrack, request,
                     [&engine = m_engine, alive = QPointer(this), source, own](const ProtoReader &event) {
                         own->publication = engine.handleOf(event.message(Callback::Result));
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
    // After publish(), unpublish() and publish() again, the first answer finds the second record
    // under the same source. Only comparing the pointers tells them apart.
    const bool isWanted = present != m_own.end() && present->second == own;
    if (!event.has(Callback::Result)) {
        if (isWanted)
            m_own.erase(present);
        withdrawUnowned();
        own->done.fail(error(Failure::RoomFailed, event.text(Callback::Error)));
        return;
    }
    const QString sid = event.message(Callback::Result).message(Owned::Info).text(TrackPublicationInfo::Sid);
    // If rename() noted A to B before this answer says A, the track now goes by B. The entry is
    // taken out and the sid set before withdrawUnowned() runs, which would otherwise withdraw B or
    // be held up by this very record.
    own->sid = m_renamed.contains(sid) ? m_renamed.take(sid) : sid;
    withdrawUnowned();
    if (!isWanted) {
        withdraw(own->sid);
        own->done.fail(error(Failure::RoomFailed, "unpublished meanwhile"));
        return;
    }
    // setMuted() sent nothing while the sid was empty, so a choice made in that time is sent now.
    if (own->isMuted)
        mute(*own);
    applyMute(source, *own);
    own->done.set();
}

Eventual<> OwnTracks::unpublish(MediaTrack::Source source)
{
    // Once the record is out of the map, a publish still under way is unwanted: its `done` will
    // fail, while the one returned here is set at once.
    const auto found = m_own.extract(source);
    if (!found || found.mapped()->sid.isEmpty()) {
        Eventual<> done; // finishPublishing() withdraws a track that is still being published
        done.set();
        return done;
    }
    if (source == MediaTrack::Microphone)
        m_sound->stopSending();
    const Eventual<> withdrawn = withdraw(found.mapped()->sid);
    Q_EMIT changed();
    return withdrawn;
}

// Any answer sets the result, a refusal too: it tells that the request is over, not that it
// succeeded.
Eventual<> OwnTracks::withdraw(const QString &sid)
{
    Eventual<> done;
    const auto request = ProtoWriter()
                             .add(UnpublishTrackRequest::LocalParticipant, m_participant.id())
                             .add(UnpublishTrackRequest::TrackSid, sid)
                             .add(UnpublishTrackRequest::StopOnUnpublish, true);
    m_engine.request(engine::unpublishTrack, request, [done](const ProtoReader &) { done.set(); });
    return done;
}

// A renewed connection has published this track again, with another id. One that was withdrawn by its previous id
// meanwhile would stay for good: the others would see an open microphone.
void OwnTracks::rename(const QString &previous, const ProtoReader &info)
{
    const QString sid = info.text(TrackPublicationInfo::Sid);
    for (const auto &[source, own] : m_own) {
        if (own->sid == previous) {
            own->sid = sid;
            Q_EMIT changed();
            return;
        }
    }
    // No record has the previous id. Either the answer that brings it is still to come, or the
    // track was withdrawn; if nothing is being published, the new id is withdrawn right away.
    m_renamed[previous] = sid;
    withdrawUnowned();
}

// While a track is being published, its first id isn't known yet.
void OwnTracks::withdrawUnowned()
{
    if (std::ranges::any_of(m_own, [](const auto &own) { return own.second->sid.isEmpty(); }))
        return;
    for (const QString &sid : std::exchange(m_renamed, {}))
        withdraw(sid);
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

// Sends the present isMuted, which the caller has to set first, and counts the request so that
// takeMute() can tell its confirmation from a change by the server.
void OwnTracks::mute(Own &own)
{
    ++own.mutesUnderWay;
    m_engine.request(engine::muteOwnTrack,
                     ProtoWriter().add(MuteRequest::Track, own.track.id()).add(MuteRequest::Mute, own.isMuted));
}

// The camera needs no call here, as sendPicture() reads isMuted for each picture.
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
    // Muting and unmuting quickly raises the count to 2, and two confirmations bring it back to 0
    // without touching isMuted. Without the count, the first one, which says muted, would mute the
    // track again after the user had opened it.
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
    // The map is emptied first, so a track still being published is withdrawn by
    // finishPublishing() when its answer comes.
    for (const auto &[source, own] : std::exchange(m_own, {})) {
        if (!own->sid.isEmpty())
            withdraw(own->sid);
    }
    m_sound->stopSending();
}

void OwnTracks::sendPicture(const QVideoFrame &picture)
{
    // The source exists as soon as the record does, so pictures go in even before the track has
    // its sid.
    const auto camera = m_own.find(MediaTrack::Camera);
    if (camera != m_own.end() && !camera->second->isMuted)
        capture(m_engine, camera->second->source.id(), picture);
}

// The handles of everything that the engine holds for these tracks. What is published must not be deleted before the room
// is closed.
std::vector<EngineHandle> OwnTracks::release()
{
    std::vector<EngineHandle> held;
    held.push_back(std::move(m_participant));
    // Moving leaves the records with empty handles, so clearing the map can't release what the
    // caller now holds.
    for (auto &[source, own] : m_own) {
        held.push_back(std::move(own->publication));
        held.push_back(std::move(own->track));
        held.push_back(std::move(own->source));
    }
    m_own.clear();
    return held;
}
