// For what only people with an account can do. Guests are asked to sign in.
#pragma once

#include "base/Enumerations.h"
#include "services/SecureSessionStore.h"
#include "ui/Ui.h"

// The session's token, for what the user has just asked for. Empty without one: he is asked to sign in then.
Task<QString> sessionToAct(const Ui &ui, SecureSessionStore &sessionStore);

// Whether the user is signed in with an account.
Task<bool> ensureMember(const Ui &ui, SecureSessionStore &sessionStore, GuestSignInFeature feature);
