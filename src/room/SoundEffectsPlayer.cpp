/*
 * Checks each sound against the settings and the room's state, then starts it without waiting for
 * its end. Room sounds run in a scope of their own, so that silencing the room ends them and
 * leaves the others playing.
 */
#include "SoundEffectsPlayer.h"

#include "base/Assets.h"
#include "base/Failure.h"

bool SoundEffectsPlayer::mayBeHeard(Reason reason) const
{
    if (m_settings.muteAllSoundNotifications())
        return false;
    // Passes even while he talks; only the general mute stops it.
    if (reason == OwnMicrophone)
        return true;
    return !(m_isTalking && m_settings.muteSoundsWhileTalking()) && !(m_isRoomSilent && reason == FromTheRoom);
}

Task<> SoundEffectsPlayer::play(SoundPlayer &player, QString name)
{
    try {
        co_await player.play(assets::path("sounds/" + name));
    } catch (const FailureError &) {
        // Without its file the sound is just not played.
    }
}

void SoundEffectsPlayer::playSoundEffect(const QString &name, Reason reason)
{
    if (mayBeHeard(reason))
        (reason == FromTheRoom ? m_playingInRoom : m_playing).run(play(m_player, name));
}

void SoundEffectsPlayer::setRoomSilent(bool silent)
{
    m_isRoomSilent = silent;
    if (silent)
        m_playingInRoom.end();
}
