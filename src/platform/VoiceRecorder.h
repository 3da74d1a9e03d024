// Records what the user says, for a short note.
//
//     const std::shared_ptr<VoiceRecorder::Recording> recording = co_await m_recorder.record();
//     ...
//     const QByteArray sound = co_await recording->finish(51'200);
#pragma once

#include "base/Task.h"

#include <QByteArray>

#include <chrono>

inline constexpr std::chrono::seconds longestVoiceNote{10};

class VoiceRecorder
{
public:
    // A recording that runs. Deleting it stops it, and its sound is lost.
    class Recording
    {
    public:
        Recording() = default;
        Q_DISABLE_COPY_MOVE(Recording)
        virtual ~Recording() = default;

        // False when the microphone was pulled out.
        virtual bool isRunning() const = 0;

        // Returns what was recorded until now, as an MPEG-4 file of at most `most` bytes. The microphone stays open
        // until this object is deleted. Throws a FailureError when there is no sound.
        virtual Task<QByteArray> finish(qsizetype most) = 0;
    };

    VoiceRecorder() = default;
    Q_DISABLE_COPY_MOVE(VoiceRecorder)
    virtual ~VoiceRecorder() = default;

    // Starts with the chosen microphone, even if the room uses it. Throws a FailureError: Sound when there is no
    // microphone, Recording when another program holds it, NotPermitted when the system doesn't allow it.
    virtual Task<std::shared_ptr<Recording>> record() = 0;
};
