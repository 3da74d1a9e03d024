#include "DesktopUrlLauncher.h"

#include <QDesktopServices>

// Pages and letters. Other schemes could start programs on an address that came from outside.
bool DesktopUrlLauncher::canOpen(const QUrl &address) const
{
    return address.isValid()
        && (address.scheme() == "mailto"
            || ((address.scheme() == "https" || address.scheme() == "http") && !address.host().isEmpty()));
}

bool DesktopUrlLauncher::open(const QUrl &address)
{
    return canOpen(address) && QDesktopServices::openUrl(address);
}
