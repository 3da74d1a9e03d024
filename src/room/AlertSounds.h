// The sounds that call the user: somebody mentions him, warns him, or writes to him alone.
#pragma once

#include "room/Floor.h"
#include "room/SoundEffectsPlayer.h"

class AlertSounds
{
public:
    AlertSounds(SoundEffectsPlayer &sounds, const UserSettings &settings, const Floor &floor)
        : m_sounds(sounds), m_settings(settings), m_floor(floor)
    {
    }

    void playMentionSound() const { play("mention.wav"); }
    void playPrivateMessageSound() const { play("private.mp3"); }

private:
    void play(const QString &name) const
    {
        const bool isTalking = m_settings.muteSoundsWhileTalking() && m_floor.isSelfSpeaker();
        if (!m_settings.muteAllSoundNotifications() && !isTalking)
            m_sounds.playSoundEffect(name);
    }

    SoundEffectsPlayer &m_sounds;
    const UserSettings &m_settings;
    const Floor &m_floor;
};
