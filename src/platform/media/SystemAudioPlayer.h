// Plays a sound through the mixer.
#pragma once

#include "SoundMixer.h"

#include "platform/AudioPlayer.h"

// The running timer is also the playing state, so it must be set exactly while the sound is in the
// mixer. Clock and mixer must outlive the player, whose destructor may still remove the sound.
class SystemAudioPlayer : public AudioPlayer
{
    Q_OBJECT

public:
    SystemAudioPlayer(Clock &clock, SoundMixer &mixer, std::shared_ptr<SoundMixer::Sound> sound);
    ~SystemAudioPlayer() override;

    void play() override;
    void pause() override;
    void seek(qint64 ms) override;
    bool isPlaying() const override { return m_ticking != nullptr; }
    qint64 position() const override;
    qint64 duration() const override;

private:
    void tick();

    Clock &m_clock;
    SoundMixer &m_mixer;
    const std::shared_ptr<SoundMixer::Sound> m_sound;
    Clock::Timer m_ticking; // while it plays
};
