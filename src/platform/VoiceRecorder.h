// Records what the user says, for a short note.
//
//     const std::shared_ptr<VoiceRecorder::Recording> recording = co_await m_recorder.record();
//     ...
//     const QByteArray sound = co_await recording->finish(51'200);
#pragma once

#include "base/Task.h"

#include <QByteArray>

class VoiceRecorder
{
public:
    // Whoever lets it go ends it, and what was said is forgotten.
    class Recording
    {
    public:
        Recording() = default;
        Q_DISABLE_COPY_MOVE(Recording)
        virtual ~Recording() = default;

        // No longer when the microphone was pulled out.
        virtual bool isRunning() const = 0;

        // Ends it. An MPEG-4 file of that many bytes at most. Throws a FailureError when there is no sound in it.
        virtual Task<QByteArray> finish(qsizetype most) = 0;
    };

    VoiceRecorder() = default;
    Q_DISABLE_COPY_MOVE(VoiceRecorder)
    virtual ~VoiceRecorder() = default;

    // With the microphone that the user has chosen, also while the room has it. Throws FailureError: Sound when there is
    // none, Recording when it can't be opened, as another program has it, NotPermitted when the system doesn't allow it.
    virtual Task<std::shared_ptr<Recording>> record() = 0;
};
