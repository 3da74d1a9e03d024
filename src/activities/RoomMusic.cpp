/*
 * Creates a BackgroundMusic for each session it is given and passes its changes on, so that views
 * need to watch only one signal.
 */
#include "RoomMusic.h"

RoomMusic::RoomMusic(Clock &clock, ServiceApi &api, RoomController &room, const SoundLibrary &songs)
    : m_music(
          room,
          [this, &clock, &api, &songs](RoomSession &session) {
              auto music = std::make_unique<BackgroundMusic>(clock, api, session, songs);
              connect(music.get(), &BackgroundMusic::changed, this, &RoomMusic::changed);
              return music;
          },
          [this] { Q_EMIT changed(); })
{}
