#include "RoomMusic.h"

RoomMusic::RoomMusic(Clock &clock, ServiceApi &api, RoomController &room)
    : m_music(
        room,
        [this, &clock, &api](RoomSession &session) {
            auto music = std::make_unique<BackgroundMusic>(clock, api, session);
            connect(music.get(), &BackgroundMusic::changed, this, &RoomMusic::changed);
            return music;
        },
        [this] { Q_EMIT changed(); })
{
}
