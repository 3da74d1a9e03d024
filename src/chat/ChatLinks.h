// Links that members write into the chat.
#pragma once

#include <QString>

// With a scheme, and over https unless it leads to the service's own site.
QString normalizeChatLink(const QString &link, const QString &serviceDomain);

bool isServiceHost(const QString &host, const QString &serviceDomain);

// Only these are ever opened.
bool isOpenableLink(const QString &link);
