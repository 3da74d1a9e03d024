// What the way into a room asks of sign-in. Each tells which room the user is about to enter.
#pragma once

#include "base/Task.h"
#include "browse/RoomSummary.h"

#include <optional>

class SignInPrompts
{
public:
    virtual ~SignInPrompts() = default;

    // Whether somebody is signed in, at the latest after the prompt.
    virtual Task<bool> ensureSignedIn(std::optional<RoomSummary> target = {}) = 0;

    // The same for somebody who is to sign in as somebody else: always asks.
    virtual Task<bool> showSignInPrompt(std::optional<RoomSummary> target = {}) = 0;
};
