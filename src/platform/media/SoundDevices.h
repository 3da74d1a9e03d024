// The microphones and loudspeakers of this machine, of which one each can run. Opening them can take a while,
// so that happens on a thread of its own.
#pragma once

#include "SoundDevice.h"

#include <QStringList>
#include <QThread>

union SDL_Event;

class SoundDevices : public QObject
{
    Q_OBJECT

public:
    SoundDevices();
    ~SoundDevices() override;

    QStringList microphones() const { return list(true); }
    QStringList loudspeakers() const { return list(false); }

    // Each takes the place of what ran before, or goes on with it. An empty name is the system's own choice;
    // without sound nothing runs.
    void speakWith(const QString &microphone, std::shared_ptr<MediaSound> sound);
    void listenWith(const QString &loudspeaker, std::shared_ptr<MediaSound> sound);

Q_SIGNALS:
    void changed(); // one has come or gone, maybe one that ran
    void microphoneFailed();
    void loudspeakerFailed();

private:
    static int notice(void *devices, SDL_Event *event);
    static QStringList list(bool isInput);
    bool run(std::unique_ptr<SoundDevice> &running, bool isInput, const QString &name,
             const std::shared_ptr<MediaSound> &sound);

    QThread m_thread;
    QObject *const m_there; // lives on the thread, and so do these:
    std::unique_ptr<SoundDevice> m_microphone;
    std::unique_ptr<SoundDevice> m_loudspeaker;
};
