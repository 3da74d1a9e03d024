// All that signing in takes, against the stand-in service. `Launcher` plays the browser.
#pragma once

#include "account/SignInService.h"
#include "services/KeyRing.h"
#include "support/DevService.h"
#include "support/ManualClock.h"
#include "support/Platform.h"

// What the program is told of a service that runs there.
inline ServiceSettings standInSettings(const QString &origin)
{
    return {
        .serviceOrigin = origin,
        .appKey = DevService::appKey,
        .googleOrigin = origin,
        .googleClientId = "tavu-desktop",
        .appleOrigin = origin,
        .appleClientId = "tavu.services",
    };
}

// Members are built from top to bottom, and later ones are handed earlier ones, as `signIn` is
// handed nearly all the others. Moving a member above what it is built from would hand over
// something that doesn't exist yet.
template <typename Launcher>
struct SignInWorld {
    explicit SignInWorld(const QString &origin) : settings(standInSettings(origin)) {}

    const ServiceSettings settings;
    ManualClock clock;
    NetworkHttpClient http;
    ServiceAddresses addresses{settings.serviceOrigin};
    ServiceTime time{clock};
    ServiceApi api{time, http, addresses, settings.appKey};
    MemoryStorage storage;
    MemoryPreferences preferences;
    KeyRing keyRing{clock, storage};
    // The facts about the machine are fixed and come at once, so they are the same wherever the
    // test runs.
    ThisDevice device{clock, keyRing, preferences, []() -> Task<MachineFacts> { co_return MachineFacts{"machine"}; }};
    SecureSessionStore store{time, keyRing, preferences};
    AuthService auth{time, store};
    Launcher launcher;
    Translations texts;
    SignInService signIn{clock, api, launcher, device, auth, texts, settings};
};
