// What only people with an account can do: others are led to where they get one.
#pragma once

#include "base/Enumerations.h"
#include "services/SecureSessionStore.h"
#include "ui/Ui.h"

// Whether the user is signed in with an account.
Task<bool> ensureMember(const Ui &ui, SecureSessionStore &session, GuestSignInFeature feature);
