// What a failed way into a room is called: by a code for the service and in a sentence for the user.
#pragma once

#include "base/Failure.h"
#include "base/Translations.h"

// Of a connection to the media server: "W1011" to "W1015".
QString classifyConnectError(const Failure &failure);

// Also for a request that got no answer of the service's own.
QString describeConnectError(const Translations &texts, const Failure &failure);
