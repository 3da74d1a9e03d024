// The sign-in as it is needed by the way into a room. `target` is the room that the user wants to enter; the prompt
// shows it.
#pragma once

#include "base/Task.h"
#include "browse/RoomSummary.h"

#include <optional>

class SignInPrompts
{
public:
    virtual ~SignInPrompts() = default;

    // Asks the user to sign in unless he is signed in already. Returns whether he is signed in then.
    virtual Task<bool> ensureSignedIn(std::optional<RoomSummary> target = {}) = 0;

    // Always asks, for a user who has to sign in with another account.
    virtual Task<bool> showSignInPrompt(std::optional<RoomSummary> target = {}) = 0;
};
