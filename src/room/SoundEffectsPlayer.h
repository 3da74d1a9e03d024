// The short sounds of a room, from assets/sounds. Each plays for itself, none waits for another, and a sound that
// can't be played is nobody's trouble.
//
// Here it is decided whether a sound may be heard now. Whoever plays one says why it sounds.
#pragma once

#include "platform/SoundPlayer.h"
#include "services/UserSettings.h"

class SoundEffectsPlayer
{
public:
    enum Reason {
        OwnMicrophone, // opened or closed
        CallsTheUser,  // somebody mentions him, warns him, or writes to him alone
        FromTheRoom,   // somebody comes, wins, gives: silent while the room's sound is off
    };

    SoundEffectsPlayer(SoundPlayer &player, const UserSettings &settings) : m_player(player), m_settings(settings) {}

    void playSoundEffect(const QString &name, Reason reason); // "talk.mp3"

    void setTalking(bool talks) { m_isTalking = talks; }
    void setRoomSilent(bool silent);

private:
    bool mayBeHeard(Reason reason) const;
    static Task<> play(SoundPlayer &player, QString name);

    SoundPlayer &m_player;
    const UserSettings &m_settings;
    bool m_isTalking = false;
    bool m_isRoomSilent = false;
    Scope m_playing;
    Scope m_playingInRoom;
};
