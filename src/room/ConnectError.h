// Describes a failed attempt to enter a room: by a code for the service, and in a sentence for the user.
#pragma once

#include "base/Failure.h"
#include "base/Translations.h"

// For the connection to the media server: "W1011" to "W1015".
QString classifyConnectError(const Failure &failure);

// Also for requests that the service hasn't answered itself.
QString describeConnectError(const Translations &texts, const Failure &failure);
