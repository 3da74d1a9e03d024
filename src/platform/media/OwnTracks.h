// What the user sends into a media room: his microphone and his camera.
#pragma once

#include "EngineSound.h"

#include "platform/MediaRoom.h"

#include <QVideoFrame>

class OwnTracks : public QObject
{
    Q_OBJECT

public:
    OwnTracks(MediaEngine &engine, EngineHandle participant, std::shared_ptr<EngineSound> sound)
        : m_engine(engine), m_participant(std::move(participant)), m_sound(std::move(sound))
    {}

    quint64 participant() const { return m_participant.id(); }
    QList<MediaTrack> published() const;
    bool has(MediaTrack::Source source) const { return m_own.contains(source); } // published, or about to be

    Eventual<> publish(MediaTrack::Source source, QSize size);
    Eventual<> unpublish(MediaTrack::Source source);
    void setMuted(MediaTrack::Source source, bool muted);
    void sendPicture(const QVideoFrame &picture);

    // What the server does with them
    void rename(const QString &previous, const ProtoReader &info);
    void takeMute(const QString &sid, bool muted);
    void withdrawAll(); // the user may not publish any more; sends no signal

    std::vector<EngineHandle> release();

Q_SIGNALS:
    void changed();

private:
    struct Own {
        EngineHandle source;
        EngineHandle track;
        EngineHandle publication;
        QString sid; // empty until the track is published
        bool isMuted = false;
        int mutesUnderWay = 0;
        Eventual<> done;
    };

    void finishPublishing(MediaTrack::Source source, const std::shared_ptr<Own> &own, const ProtoReader &event);
    Eventual<> withdraw(const QString &sid);
    void withdrawUnowned();
    void mute(Own &own);
    void applyMute(MediaTrack::Source source, const Own &own);

    MediaEngine &m_engine;
    EngineHandle m_participant;
    const std::shared_ptr<EngineSound> m_sound;
    std::map<MediaTrack::Source, std::shared_ptr<Own>> m_own;
    QHash<QString, QString> m_renamed; // present ids by their previous ones, of tracks that nobody has claimed yet
};
