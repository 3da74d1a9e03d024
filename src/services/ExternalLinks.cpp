/*
 * Text and ready-made addresses pass the same check for a host and a web scheme before the
 * system's launcher gets them.
 */
#include "ExternalLinks.h"

#include "base/Addresses.h"
#include "platform/UrlLauncher.h"

#include <QDebug>
#include <QPointer>

void ExternalLinks::openExternalUrl(const QString &text)
{
    const QUrl parsed(withWebScheme(text.trimmed()));
    if (parsed.isValid())
        launchExternalUrl(parsed);
    else
        qWarning("❌ Error opening URL: not a valid address");
}

bool ExternalLinks::launchExternalUrl(const QUrl &address)
{
    const QString scheme = address.scheme();
    return address.isValid() && !address.host().isEmpty() && (scheme == "https" || scheme == "http") &&
           m_launcher.open(address, [self = QPointer(this)] {
               // The launcher may report back after this object is gone.
               if (self)
                   Q_EMIT self->failed();
           });
}

bool ExternalLinks::openIfLaunchable(const QString &text)
{
    const QUrl address(text.trimmed());
    return m_launcher.canOpen(address) && launchExternalUrl(address);
}
