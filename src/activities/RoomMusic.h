// Tells the views whether the room's own music is playing. BackgroundMusic finds it out, anew for each stay.
#pragma once

#include "activities/BackgroundMusic.h"

class RoomMusic : public QObject, public AppWide<RoomMusic>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool isPlaying READ isPlaying NOTIFY changed)

public:
    RoomMusic(Clock &clock, ServiceApi &api, RoomController &room, const SoundLibrary &songs);

    bool isPlaying() const { return m_music->backgroundMusicPlaying(); }

Q_SIGNALS:
    void changed();

private:
    const Stay<BackgroundMusic> m_music;
};
