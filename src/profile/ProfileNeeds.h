// What profiles need of the rest of the program.
#pragma once

#include "services/ExternalLinks.h"
#include "services/GiftShowcases.h"
#include "services/ProfileService.h"
#include "services/RegisteredNames.h"
#include "ui/Ui.h"

struct ProfileNeeds : Ui {
    ServiceApi &api;
    SecureSessionStore &sessionStore;
    ProfileService &profiles;
    RegisteredNames &names;
    GiftShowcases &showcases; // for the people who follow and like somebody
    ExternalLinks &links;
};
