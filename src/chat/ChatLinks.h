// Links that members write into the chat.
#pragma once

#include <QString>

// Adds a missing scheme, and turns http into https. Agreed: only a link to the service's own site keeps its http, and so
// isn't opened.
QString normalizeChatLink(const QString &link, const QString &serviceDomain);

// Whether the program may open this link. All others are never opened.
bool isOpenableLink(const QString &link);

// Pictures of other members are loaded without a click, so their addresses must be ordinary web addresses.
bool isPictureAddress(const QString &address);
