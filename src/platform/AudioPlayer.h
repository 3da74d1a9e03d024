// Plays one sound, which can be stopped and started at any place.
#pragma once

#include "base/Failure.h"
#include "base/Task.h"

#include <QObject>

#include <functional>
#include <memory>

class AudioPlayer : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    virtual void play() = 0;
    virtual void pause() = 0;
    virtual void seek(qint64 ms) = 0;

    virtual bool isPlaying() const = 0;
    virtual qint64 position() const = 0; // in milliseconds; back at 0 when the sound has ended
    virtual qint64 duration() const = 0;

Q_SIGNALS:
    void changed();
    void failed(Failure::Kind kind); // playing has stopped, as there is no loudspeaker
};

// Makes a player for an MPEG-4 file, which may come from anybody. Throws a FailureError when there is no sound in it.
using AudioPlayers = std::function<Task<std::unique_ptr<AudioPlayer>>(const QByteArray &file)>;
