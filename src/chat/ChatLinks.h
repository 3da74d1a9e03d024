// Links that members write into the chat.
#pragma once

#include <QString>

// With a scheme, and over https unless it leads to the service's own site.
QString normalizeChatLink(const QString &link, const QString &serviceDomain);

bool isServiceHost(const QString &host, const QString &serviceDomain);

// Only these are ever opened.
bool isOpenableLink(const QString &link);

// Pictures that members send are loaded as they come, so nothing but the web is asked for them.
bool isPictureAddress(const QString &address);
