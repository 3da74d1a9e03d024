// What a room needs of the rest of the program; the same for all rooms.
#pragma once

#include "platform/MediaDevices.h"
#include "platform/MediaRoom.h"
#include "platform/Preferences.h"
#include "room/RoomTokens.h"
#include "services/IgnoredUsers.h"
#include "services/JoinTraces.h"
#include "services/SecureSessionStore.h"
#include "services/ThisDevice.h"
#include "services/UserSettings.h"
#include "ui/Ui.h"

class RoomFeature;
class SoundEffectsPlayer;

// Most members are references, and RoomSession keeps a reference to the whole. So this struct and
// the objects behind it must outlive each session.
struct RoomNeeds : Ui {
    ServiceApi &api;
    SecureSessionStore &sessionStore;
    Preferences &preferences;
    UserSettings &settings;
    const IgnoredUsers &ignored;
    ThisDevice &device;
    RoomTokens &tokens;
    JoinTraces &traces;
    SoundEffectsPlayer &sounds;
    MediaDevices &devices;
    MediaRooms makeMediaRoom;
    // Does nothing by default, so it can be called without a test.
    std::function<void(bool)> setKeepScreenAwake = [](bool) {};
    // Not owned. RoomSession::end() still calls leaving() on them.
    QList<RoomFeature *> features = {};
};
