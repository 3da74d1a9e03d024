// Which servers lie on the internet, and which on this computer or in the user's own network.
#pragma once

#include "base/Task.h"

#include <QHostAddress>

bool isPublicAddress(const QHostAddress &address);

// By name or address. A name counts only when all that it stands for is public; nobody's does not.
Task<bool> isPublicHost(QString host);
