// Plays one sound, which can be stopped and gone through.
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
    virtual qint64 position() const = 0; // in milliseconds; at the start again when it has come to the end
    virtual qint64 duration() const = 0;

Q_SIGNALS:
    void changed();
    void failed(Failure::Kind kind); // it has stopped, as there is no loudspeaker
};

// Makes one for an MPEG-4 file, from whomever it came. Throws a FailureError when there is no sound in it.
using AudioPlayers = std::function<Task<std::unique_ptr<AudioPlayer>>(const QByteArray &file)>;
