#include "SoundDevices.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include <QCoreApplication>

#include <cstring>

namespace {

// Called on the sound's own threads, with whole frames.
void speak(void *sound, Uint8 *bytes, int size)
{
    MediaSound::Spoken frame;
    for (const Uint8 *end = bytes + size; bytes != end; bytes += sizeof frame) {
        std::memcpy(frame.data(), bytes, sizeof frame);
        static_cast<MediaSound *>(sound)->speak(frame);
    }
}

void hear(void *sound, Uint8 *bytes, int size)
{
    MediaSound::Heard frame;
    for (const Uint8 *end = bytes + size; bytes != end; bytes += sizeof frame) {
        frame = static_cast<MediaSound *>(sound)->hear();
        std::memcpy(bytes, frame.data(), sizeof frame);
    }
}

} // namespace

class SoundDevices::Running
{
public:
    Running(bool isInput, const QString &name, std::shared_ptr<MediaSound> sound)
        : m_name(name), m_sound(std::move(sound))
    {
        SDL_AudioSpec wanted{};
        wanted.freq = MediaSound::sampleRate;
        wanted.format = AUDIO_S16SYS;
        wanted.channels = isInput ? 1 : 2;
        wanted.samples =
            isInput ? MediaSound::samples : 2 * MediaSound::samples; // a busy machine is late at times
        wanted.callback = isInput ? speak : hear;
        wanted.userdata = m_sound.get();
        m_device = SDL_OpenAudioDevice(name.isEmpty() ? nullptr : name.toUtf8().constData(), isInput, &wanted,
                                       nullptr, 0);
        SDL_PauseAudioDevice(m_device, false);
    }
    ~Running() { SDL_CloseAudioDevice(m_device); }
    Q_DISABLE_COPY_MOVE(Running)

    bool isAlive() const { return SDL_GetAudioDeviceStatus(m_device) == SDL_AUDIO_PLAYING; }
    bool is(const QString &name, const std::shared_ptr<MediaSound> &sound) const
    {
        return m_name == name && m_sound == sound;
    }

private:
    const QString m_name;
    const std::shared_ptr<MediaSound> m_sound;
    SDL_AudioDeviceID m_device;
};

SoundDevices::SoundDevices() : m_there(new QObject)
{
    SDL_SetMainReady();
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_APP_NAME, QCoreApplication::applicationName().toUtf8().constData());
    SDL_InitSubSystem(SDL_INIT_AUDIO);
    SDL_AddEventWatch(notice, this);
    m_there->moveToThread(&m_thread);
    m_thread.start();
}

SoundDevices::~SoundDevices()
{
    SDL_DelEventWatch(notice, this);
    speakWith({}, nullptr);
    listenWith({}, nullptr);
    m_there->deleteLater();
    m_thread.quit();
    m_thread.wait();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

int SoundDevices::notice(void *devices, SDL_Event *event)
{
    if (event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED)
        Q_EMIT static_cast<SoundDevices *>(devices)->changed();
    return 0;
}

QStringList SoundDevices::list(bool isInput)
{
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT); // nobody takes them
    QStringList names;
    for (int place = 0; place < SDL_GetNumAudioDevices(isInput); ++place)
        names << QString::fromUtf8(SDL_GetAudioDeviceName(place, isInput));
    return names;
}

void SoundDevices::speakWith(const QString &microphone, std::shared_ptr<MediaSound> sound)
{
    QMetaObject::invokeMethod(m_there, [this, microphone, sound] {
        if (!run(m_microphone, true, microphone, sound))
            Q_EMIT microphoneFailed();
    });
}

void SoundDevices::listenWith(const QString &loudspeaker, std::shared_ptr<MediaSound> sound)
{
    QMetaObject::invokeMethod(m_there, [this, loudspeaker, sound] {
        if (!run(m_loudspeaker, false, loudspeaker, sound))
            Q_EMIT loudspeakerFailed();
    });
}

bool SoundDevices::run(std::unique_ptr<Running> &running, bool isInput, const QString &name,
                       const std::shared_ptr<MediaSound> &sound)
{
    if (running && running->isAlive() && running->is(name, sound))
        return true;
    running.reset();
    if (!sound)
        return true;
    running = std::make_unique<Running>(isInput, name, sound);
    return running->isAlive();
}
