// What the chat needs of the rest of the program.
#pragma once

#include "chat/ChatPrivacy.h"
#include "room/SoundEffectsPlayer.h"
#include "services/SecureSessionStore.h"
#include "services/ServiceApi.h"
#include "services/UserSettings.h"
#include "ui/Ui.h"

struct ChatNeeds : Ui {
    UserSettings &settings;
    SoundEffectsPlayer &sounds;
    ChatPrivacy &privacy;
    ServiceApi &api;
    SecureSessionStore &sessionStore;
};
