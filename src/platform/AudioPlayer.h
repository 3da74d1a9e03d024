// Plays one sound file, which can be stopped and gone through.
#pragma once

#include "base/Failure.h"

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
    virtual qint64 duration() const = 0; // 0 until it is known

Q_SIGNALS:
    void changed();
    void failed(Failure::Kind kind); // Sound: there is no loudspeaker. Unreadable: no sound that we know
};

using AudioPlayers = std::function<std::unique_ptr<AudioPlayer>(const QString &file)>;
