// Whether the room's own music is playing, during one stay. The service plays it while nobody is on the stage, and
// takes part in the room as a participant ("bot") for that.
#pragma once

#include "activities/SoundLibrary.h"

class BackgroundMusic : public QObject
{
    Q_OBJECT

public:
    BackgroundMusic(Clock &clock, ServiceApi &api, RoomSession &session, const SoundLibrary &songs);

    bool backgroundMusicPlaying() const { return m_isPlaying; }

Q_SIGNALS:
    void changed();

private:
    void refreshBackgroundMusicState();
    void updateMusicHoldOff();
    void updatePolling();
    Task<> pollRoomMusicStatus();
    bool isMusicBotPlaying(const MediaParticipant &bot) const;

    Clock &m_clock;
    ServiceApi &m_api;
    RoomSession &m_session;
    const SoundLibrary &m_songs;

    std::optional<bool> m_roomMusicEnabled; // empty while it isn't known
    bool m_isPlaying = false;
    bool m_isMusicHeldOff = false; // while somebody is on the stage, and for ten seconds afterwards
    Clock::Timer m_holdOffEnd;
    Scope m_polling;
};
