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

    // Done when the file was played to its end; several may play at once. Ending the flow silences it. Throws a
    // FailureError when the file can't be played.
    virtual Task<> play(QString file) = 0;
};
