// What the gifts need of the rest of the program.
#pragma once

#include "platform/Preferences.h"
#include "services/ExternalLinks.h"
#include "services/SecureSessionStore.h"
#include "services/ServiceApi.h"
#include "ui/Ui.h"

struct GiftNeeds : Ui {
    ServiceApi &api;
    SecureSessionStore &sessionStore;
    Preferences &preferences;
    ExternalLinks &links;
};
