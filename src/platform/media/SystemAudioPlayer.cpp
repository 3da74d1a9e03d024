/*
 * Lets one sound play, pause and seek by adding it to the shared mixer and removing it again. The
 * mixer moves the sound's place on; a timer only watches it, to report progress and notice the
 * end.
 */
#include "SystemAudioPlayer.h"

using namespace std::chrono_literals;

// Two channels: a rate of 48,000 would give 96.
static constexpr size_t samplesInMs = 2 * MediaSound::sampleRate / 1000;

SystemAudioPlayer::SystemAudioPlayer(Clock &clock, SoundMixer &mixer, std::shared_ptr<SoundMixer::Sound> sound)
    : m_clock(clock), m_mixer(mixer), m_sound(std::move(sound))
{
    // The signal reaches each player of this mixer, so those that aren't playing ignore it.
    connect(&mixer, &SoundMixer::failed, this, [this] {
        if (!isPlaying())
            return;
        m_ticking.reset();
        m_mixer.remove(m_sound);
        Q_EMIT failed(Failure::Sound);
    });
}

SystemAudioPlayer::~SystemAudioPlayer()
{
    if (isPlaying())
        m_mixer.remove(m_sound);
}

void SystemAudioPlayer::play()
{
    if (isPlaying())
        return;
    m_ticking = m_clock.every(100ms, [this] { tick(); });
    m_mixer.add(m_sound);
    Q_EMIT changed();
}

void SystemAudioPlayer::pause()
{
    if (!isPlaying())
        return;
    m_ticking.reset();
    m_mixer.remove(m_sound);
    Q_EMIT changed();
}

void SystemAudioPlayer::seek(qint64 ms)
{
    // Kept between the start and the end, as the mixer relies on a place within the samples.
    m_sound->place = std::min(size_t(std::max<qint64>(ms, 0)) * samplesInMs, m_sound->samples.size());
    Q_EMIT changed();
}

qint64 SystemAudioPlayer::position() const
{
    return qint64(m_sound->place / samplesInMs);
}

qint64 SystemAudioPlayer::duration() const
{
    return qint64(m_sound->samples.size() / samplesInMs);
}

void SystemAudioPlayer::tick()
{
    if (m_sound->place < m_sound->samples.size()) {
        Q_EMIT changed();
        return;
    }
    // Back to the start, so that the next play() repeats the sound instead of ending at once.
    m_sound->place = 0;
    pause();
}
