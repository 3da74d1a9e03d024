// Plays sound files.
#pragma once

#include "base/Task.h"

#include <QString>

class SoundPlayer
{
public:
    SoundPlayer() = default;
    Q_DISABLE_COPY_MOVE(SoundPlayer)
    virtual ~SoundPlayer() = default;

    // Ends when the file was played to its end. Several can play at once. Ending the flow stops the sound. Throws a
    // FailureError when the file can't be played.
    virtual Task<> play(QString file) = 0;
};
