// One microphone or loudspeaker that runs, for as long as this lives. Making and ending it can take a while.
#pragma once

#include "platform/MediaSound.h"

#include <QString>

#include <memory>

class SoundDevice
{
public:
    // An empty name is the system's own choice.
    SoundDevice(bool isInput, const QString &name, std::shared_ptr<MediaSound> sound);
    ~SoundDevice();
    Q_DISABLE_COPY_MOVE(SoundDevice)

    // Not when it can't be opened, nor after it was pulled out.
    bool isRunning() const;
    bool is(const QString &name, const std::shared_ptr<MediaSound> &sound) const { return m_name == name && m_sound == sound; }

private:
    const QString m_name;
    const std::shared_ptr<MediaSound> m_sound;
    quint32 m_device;
};
