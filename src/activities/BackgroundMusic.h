// Whether the room's own music plays, during one stay. The service plays it, as a participant of its own, while nobody is
// on the stage.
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

    std::optional<bool> m_roomMusicEnabled; // nothing: not known yet
    bool m_isPlaying = false;
    bool m_isMusicHeldOff = false; // by the stage, and for ten seconds after it
    Clock::Timer m_holdOffEnd;
    Scope m_polling;
};
