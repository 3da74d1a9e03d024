// The short sounds of a room, from assets/sounds. Each plays for itself, none waits for another, and a sound that
// can't be played is nobody's trouble.
#pragma once

#include "platform/SoundPlayer.h"

#include <functional>

class SoundEffectsPlayer
{
public:
    explicit SoundEffectsPlayer(SoundPlayer &player) : m_player(player) {}

    void playSoundEffect(const QString &name); // "talk.mp3"

    // The same for what happens in the room: silent while the user has switched the room's sound off.
    void playOneShotSound(const QString &name);
    void setRoomSilent(bool silent);

private:
    static Task<> play(SoundPlayer &player, QString name);

    SoundPlayer &m_player;
    bool m_isRoomSilent = false;
    Scope m_playing;
    Scope m_playingInRoom;
};
