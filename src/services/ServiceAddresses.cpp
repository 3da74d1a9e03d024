#include "ServiceAddresses.h"

static QString join(QString base, QString name)
{
    while (base.endsWith(u'/'))
        base.chop(1);
    if (name.startsWith(u'/'))
        name.remove(0, 1);
    return base + u'/' + name;
}

static QString page(const QString &name)
{
    return name.endsWith(".php") ? name : name + ".php";
}

// Session tokens are sent to this address, so one that isn't secure is not taken.
static QString usableBase(const QString &base)
{
    const QString trimmed = base.trimmed();
    return isSecureAddress(QUrl(trimmed)) ? trimmed : QString();
}

// Empty for a text that is no web address.
static QString serverOf(const QString &address)
{
    const QUrl url(address);
    const bool isUsual = url.port(-1) == -1 || url.port() == (url.scheme() == "https" ? 443 : 80);
    return isUsual ? url.host() : url.host() + u':' + QString::number(url.port());
}

ServiceAddresses::ServiceAddresses(QString serviceOrigin) : m_serviceOrigin(std::move(serviceOrigin))
{
    while (m_serviceOrigin.endsWith(u'/'))
        m_serviceOrigin.chop(1);
}

QString ServiceAddresses::buildApiUrl(const QString &name) const
{
    return m_apiBaseOverride.isEmpty() ? fixedApiUrl(name) : join(m_apiBaseOverride, name);
}

QString ServiceAddresses::buildKitUrl(const QString &name) const
{
    return m_kitBaseOverride.isEmpty() ? fixedKitUrl(name) : join(m_kitBaseOverride, page(name));
}

QString ServiceAddresses::floorActionUrl(const QString &action, const AddressPairs &parameters) const
{
    return withQuery(buildApiUrl("floor"), AddressPairs{{"action", action}} + parameters);
}

QString ServiceAddresses::fixedApiUrl(const QString &name) const
{
    return join(m_serviceOrigin + "/api", name);
}

QString ServiceAddresses::fixedKitUrl(const QString &name) const
{
    return join(m_serviceOrigin + "/kit", page(name));
}

void ServiceAddresses::setApiBaseOverride(const QString &base)
{
    m_apiBaseOverride = usableBase(base);
}

void ServiceAddresses::setKitBaseOverride(const QString &base)
{
    m_kitBaseOverride = usableBase(base);
}

bool ServiceAddresses::isOwnPage(const QUrl &address) const
{
    return (address.scheme() == "https" || address.scheme() == "http") &&
           serverOf(address.toString()) == serverOf(m_serviceOrigin);
}

bool ServiceAddresses::isAvatar(const QString &reference) const
{
    const QString server = serverOf(reference);
    return server.isEmpty() || m_avatarServers.contains(server) || server == serverOf(m_serviceOrigin) ||
           server == serverOf(m_apiBaseOverride) || server == serverOf(m_kitBaseOverride);
}

void ServiceAddresses::addAvatarServers(const QStringList &references)
{
    for (const QString &reference : references)
        m_avatarServers << serverOf(reference);
}
