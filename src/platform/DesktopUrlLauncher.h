/*
 * Opens web and mail addresses with the desktop's own programs and refuses other schemes.
 */
#pragma once

#include "platform/UrlLauncher.h"

class DesktopUrlLauncher : public UrlLauncher
{
public:
    bool canOpen(const QUrl &address) const override;
    bool open(const QUrl &address, std::function<void()> failed = {}) override;
};
