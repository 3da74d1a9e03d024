// What the other members of a media room send: their sound, and the cameras that the user watches.
#pragma once

#include "EngineSound.h"

#include "platform/MediaRoom.h"

#include <QVideoFrame>

class ArrivingTracks : public QObject
{
    Q_OBJECT

public:
    ArrivingTracks(MediaEngine &engine, std::shared_ptr<EngineSound> sound, bool isSoundOn);

    void add(const MediaTrack &track, EngineHandle publication);
    void remove(const QString &sid);

    // The track begins or ceases to arrive.
    void start(const QString &identity, const QString &sid, EngineHandle media);
    void stop(const QString &identity, const QString &sid);

    void subscribe(const QString &identity, const QString &sid, bool wanted);
    void setSoundOn(bool on);

    // Ends everything. Returns the handles of all publications, which may be deleted only after the room is closed.
    std::vector<EngineHandle> release();

Q_SIGNALS:
    void changed(const QString &identity, const QString &sid, bool arrives);
    void pictureArrived(const QString &identity, const QVideoFrame &picture);
    void picturesRefused(const QString &identity); // they are too large

private:
    struct Track {
        EngineHandle publication;
        bool isSound = true;
        bool isWanted = false;
        EngineHandle media = {}; // empty until the track arrives
        EngineHandle stream = {}; // the stream of its pictures
    };

    void end(Track &track, const QString &sid);
    bool isOn(const Track &track) const;
    void switchOnOrOff(const Track &track);

    MediaEngine &m_engine;
    const std::shared_ptr<EngineSound> m_sound;
    bool m_isSoundOn;
    std::unordered_map<QString, Track> m_tracks; // by sid
};
