#include "SoundDevice.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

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

SoundDevice::SoundDevice(bool isInput, const QString &name, std::shared_ptr<MediaSound> sound)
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

SoundDevice::~SoundDevice()
{
    SDL_CloseAudioDevice(m_device);
}

bool SoundDevice::isRunning() const
{
    return SDL_GetAudioDeviceStatus(m_device) == SDL_AUDIO_PLAYING;
}
