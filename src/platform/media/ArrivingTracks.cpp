#include "ArrivingTracks.h"

#include "EnginePictures.h"

#include <QPointer>

using namespace fields;

ArrivingTracks::ArrivingTracks(MediaEngine &engine, std::shared_ptr<EngineSound> sound, bool isSoundOn)
    : m_engine(engine), m_sound(std::move(sound)), m_isSoundOn(isSoundOn)
{
    m_sound->setOn(isSoundOn);
}

void ArrivingTracks::add(const MediaTrack &track, EngineHandle publication)
{
    m_tracks[track.sid] = {std::move(publication), track.isSound};
}

void ArrivingTracks::remove(const QString &sid)
{
    if (auto track = m_tracks.extract(sid))
        end(track.mapped(), sid);
}

void ArrivingTracks::start(const QString &identity, const QString &sid, EngineHandle media)
{
    const auto found = m_tracks.find(sid);
    if (found == m_tracks.end())
        return;
    Track &track = found->second;
    end(track, sid); // it may have arrived once before
    track.media = std::move(media);
    if (track.isSound) {
        m_sound->add(sid, identity, track.media.id());
    } else {
        constexpr int mostWaiting = 1; // of the pictures that aren't taken yet, the engine keeps only the newest
        const auto wanted = ProtoWriter()
                                .add(NewVideoStreamRequest::Track, track.media.id())
                                .add(NewVideoStreamRequest::Type, int(engine::NativeStream))
                                .add(NewVideoStreamRequest::Format, int(engine::I420))
                                .add(NewVideoStreamRequest::QueueSizeFrames, mostWaiting);
        track.stream = m_engine.make(engine::newVideoStream, wanted);
        const auto show = [this, alive = QPointer(this), identity](const QVideoFrame &picture) {
            if (alive)
                Q_EMIT pictureArrived(identity, picture);
        };
        const auto refuse = [this, alive = QPointer(this), identity] {
            if (alive)
                Q_EMIT picturesRefused(identity);
        };
        m_engine.attach(track.stream.id(), std::make_shared<EnginePictures>(m_engine, show, refuse));
    }
    if (!isOn(track)) // every track is on when it arrives
        switchOnOrOff(track);
    Q_EMIT changed(identity, sid, track.isWanted);
}

void ArrivingTracks::stop(const QString &identity, const QString &sid)
{
    if (const auto track = m_tracks.find(sid); track != m_tracks.end())
        end(track->second, sid);
    Q_EMIT changed(identity, sid, false);
}

// The engine reports only the first time that a track arrives. So a track that has arrived isn't unsubscribed: it is
// switched off, and the server stops sending it.
void ArrivingTracks::subscribe(const QString &identity, const QString &sid, bool wanted)
{
    const auto found = m_tracks.find(sid);
    if (found == m_tracks.end())
        return;
    Track &track = found->second;
    track.isWanted = wanted;
    // Repeated even if it was asked before: after a refusal the server would try again only some seconds later.
    if (wanted)
        m_engine.request(engine::setSubscribed, ProtoWriter()
                                                    .add(SetSubscribedRequest::Subscribe, true)
                                                    .add(SetSubscribedRequest::Publication, track.publication.id()));
    if (!track.media)
        return;
    switchOnOrOff(track);
    const auto tell = [this, identity, sid] {
        if (const auto asked = m_tracks.find(sid); asked != m_tracks.end() && asked->second.media)
            Q_EMIT changed(identity, sid, asked->second.isWanted);
    };
    // Queued, as the caller may be in the middle of a loop over the tracks.
    QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
}

void ArrivingTracks::setSoundOn(bool on)
{
    m_isSoundOn = on;
    m_sound->setOn(on);
    for (const auto &[sid, track] : m_tracks) {
        if (track.isSound && track.media)
            switchOnOrOff(track);
    }
}

std::vector<EngineHandle> ArrivingTracks::release()
{
    std::vector<EngineHandle> publications;
    for (auto &[sid, track] : m_tracks) {
        end(track, sid);
        publications.push_back(std::move(track.publication));
    }
    m_tracks.clear();
    return publications;
}

void ArrivingTracks::end(Track &track, const QString &sid)
{
    if (track.isSound)
        m_sound->remove(sid);
    else if (track.stream)
        m_engine.detach(track.stream.id());
    track.stream = {};
    track.media = {};
}

bool ArrivingTracks::isOn(const Track &track) const
{
    return track.isWanted && (m_isSoundOn || !track.isSound);
}

void ArrivingTracks::switchOnOrOff(const Track &track)
{
    m_engine.request(engine::enablePublication, ProtoWriter()
                                                    .add(EnablePublicationRequest::Publication, track.publication.id())
                                                    .add(EnablePublicationRequest::Enabled, isOn(track)));
}
