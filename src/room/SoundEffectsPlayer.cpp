#include "SoundEffectsPlayer.h"

#include "base/Assets.h"
#include "base/Failure.h"

Task<> SoundEffectsPlayer::play(SoundPlayer &player, QString name)
{
    try {
        co_await player.play(assets::path("sounds/" + name));
    } catch (const FailureError &) {
        // The user hears nothing.
    }
}

void SoundEffectsPlayer::playSoundEffect(const QString &name)
{
    m_playing.run(play(m_player, name));
}

void SoundEffectsPlayer::playOneShotSound(const QString &name)
{
    if (!m_isRoomSilent)
        m_playingInRoom.run(play(m_player, name));
}

void SoundEffectsPlayer::setRoomSilent(bool silent)
{
    m_isRoomSilent = silent;
    if (silent)
        m_playingInRoom.end();
}
