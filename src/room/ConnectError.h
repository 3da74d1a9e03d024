// What a failed connection to a room's media server is called: by a code for the service and in a sentence for the
// user. The media engine only gives words, so both look for known ones in them.
#pragma once

#include "base/Failure.h"
#include "base/Translations.h"

// "W1011" to "W1015".
QString classifyConnectError(const QString &error);

QString describeConnectError(const Translations &texts, const QString &error);

// The same for a request that got no answer of the service's own.
QString describeConnectError(const Translations &texts, const Failure &failure);
