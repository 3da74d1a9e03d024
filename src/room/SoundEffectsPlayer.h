// Plays a room's short sounds from assets/sounds. They can overlap, and a sound that can't be played is
// skipped without an error.
//
// This class decides whether a sound may be heard now, depending on the reason that the caller gives.
#pragma once

#include "platform/SoundPlayer.h"
#include "services/UserSettings.h"

class SoundEffectsPlayer
{
public:
    enum Reason {
        OwnMicrophone, // the user's microphone was opened or closed
        CallsTheUser,  // somebody mentions or warns the user, or writes to him privately
        FromTheRoom,   // somebody comes, wins or gives something; silent while the room's sound is off
    };

    SoundEffectsPlayer(SoundPlayer &player, const UserSettings &settings) : m_player(player), m_settings(settings) {}

    void playSoundEffect(const QString &name, Reason reason); // `name` is a file such as "talk.mp3"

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
