// Which servers lie on the internet, and which on this computer or in the user's own network. Addresses that
// somebody else has named may lead only to the former (HttpRequest::onlyPublic).
#pragma once

#include "base/Task.h"

#include <QHostAddress>

bool isPublicAddress(const QHostAddress &address);

// For a name or an address. A name is public when all its addresses are; one without addresses isn't.
Task<bool> isPublicHost(QString host);
