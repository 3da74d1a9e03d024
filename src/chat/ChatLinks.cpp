/*
 * Brings links into one form and decides which may be opened or loaded as pictures.
 */
#include "ChatLinks.h"

#include "base/Addresses.h"

static bool isServiceHost(const QString &host, const QString &serviceDomain)
{
    // The dot keeps out lookalikes: for the domain b.c, the host a.b.c matches, but ab.c doesn't.
    return !serviceDomain.isEmpty() && (host == serviceDomain || host.endsWith(u'.' + serviceDomain));
}

QString normalizeChatLink(const QString &link, const QString &serviceDomain)
{
    QString normal = link.trimmed().remove(u'<').remove(u'>');
    if (normal.isEmpty())
        return normal;
    normal = withWebScheme(normal);
    const QUrl address(normal);
    // Inserting at 4 puts the s right behind "http". An invalid address stays as it is.
    if (normal.startsWith("http://") && address.isValid() && !isServiceHost(address.host(), serviceDomain))
        normal.insert(4, u's');
    return normal;
}

bool isOpenableLink(const QString &link)
{
    const QUrl address(link);
    return address.isValid() && address.scheme() == "https" && !address.host().isEmpty();
}

bool isPictureAddress(const QString &address)
{
    const QUrl url(address, QUrl::StrictMode);
    return (url.scheme() == "https" || url.scheme() == "http") && !url.host().isEmpty();
}
