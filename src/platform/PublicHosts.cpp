#include "PublicHosts.h"

#include <QHostInfo>

#include <algorithm>

static bool isIn(const QHostAddress &address, std::initializer_list<const char *> networks)
{
    return std::any_of(networks.begin(), networks.end(), [&](const char *network) {
        return address.isInSubnet(QHostAddress::parseSubnet(QString::fromLatin1(network)));
    });
}

bool isPublicAddress(const QHostAddress &address)
{
    bool isIpv4 = false;
    const QHostAddress ipv4(address.toIPv4Address(&isIpv4)); // also an IPv4 address that is written as an IPv6 one
    if (isIpv4)
        return !isIn(ipv4, {"0.0.0.0/8", "10.0.0.0/8", "100.64.0.0/10", "127.0.0.0/8", "169.254.0.0/16",
                            "172.16.0.0/12", "192.0.0.0/24", "192.168.0.0/16", "198.18.0.0/15", "224.0.0.0/3"});
    // Networks without IPv4 reach its servers through these addresses.
    if (isIn(address, {"64:ff9b::/96"})) {
        const Q_IPV6ADDR bytes = address.toIPv6Address();
        return isPublicAddress(QHostAddress(quint32(bytes[12]) << 24 | bytes[13] << 16 | bytes[14] << 8 | bytes[15]));
    }
    return isIn(address, {"2000::/3"}) && !isIn(address, {"2001::/32", "2002::/16"}); // tunnels to any IPv4 address
}

Task<bool> isPublicHost(QString host)
{
    if (const QHostAddress address(host); !address.isNull())
        co_return isPublicAddress(address);
    // The request that follows uses the same answer, as Qt keeps it for a minute. So nobody can answer it differently
    // in between.
    Eventual<QList<QHostAddress>> found;
    QObject context;
    QHostInfo::lookupHost(host, &context, [found](const QHostInfo &info) { found.set(info.addresses()); });
    const QList<QHostAddress> addresses = co_await found;
    co_return !addresses.isEmpty() && std::all_of(addresses.begin(), addresses.end(), isPublicAddress);
}
