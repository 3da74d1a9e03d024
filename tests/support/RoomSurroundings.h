// What a room needs of the rest of the program, for tests: over a clock and an HTTP client of their own.
#pragma once

#include "platform/SoundPlayer.h"
#include "room/RoomController.h"
#include "room/SoundEffectsPlayer.h"
#include "support/Platform.h"
#include "support/ScriptedDialogs.h"

// Plays nothing and finishes at once, so that nobody who awaits a sound is held up by its length.
class ListedSounds : public SoundPlayer
{
public:
    Task<> play(QString file) override
    {
        // Only the part after the last slash is kept: "a/b/join.wav" is listed as "join.wav".
        played << file.section(u'/', -1);
        co_return;
    }
    QStringList played;
};

// The clock and the client are held by value as the types given here, so a test reaches their own
// controls, such as advance() of a ManualClock, without a cast.
template <typename ItsClock, typename ItsHttpClient>
struct RoomSurroundings {
    RoomSurroundings(const QString &serviceOrigin, const QString &appKey)
        : addresses(serviceOrigin), api(time, http, addresses, appKey)
    {
        texts.setLocale("en");
    }

    // Members are built in the order they stand in here, whatever the constructor's list says.
    // Each must therefore stay below those it is given: api below time, http and addresses, and ui
    // below all its parts.
    ItsClock clock;
    ServiceTime time{clock}; // the program's own clock
    ItsHttpClient http;
    MemoryPreferences preferences;
    MemoryStorage storage;
    ListedSounds player;
    Translations texts;
    ServiceAddresses addresses;
    ServiceApi api;
    SecureSessionStore session{time, storage, preferences};
    UserSettings settings{nullptr};
    IgnoredUsers ignored{clock, preferences};
    // The lambda captures nothing, so its coroutine doesn't depend on how long the closure lives.
    ThisDevice device{clock, storage, preferences, []() -> Task<MachineFacts> { co_return MachineFacts{"machine"}; }};
    RoomTokens tokens{clock, api, texts, device};
    SoundEffectsPlayer sounds{player, settings};
    ScriptedDialogs dialogs;
    Notices notices{clock};
    Openers openers{nullptr};
    Navigator navigator{nullptr};
    AccountChanges changes;
    const Ui ui{time, texts, dialogs, notices, openers, navigator, changes};
};
