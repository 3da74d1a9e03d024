// Requests over the network, with certificates checked and connections kept open between requests.
//
// Nobody tells a program that its connections have died with the network that they began in, or while the computer slept.
// What is sent over them gets no answer for minutes. So new ones are opened as soon as the old ones may be dead.
//
// Windows may search the whole network for a proxy, again and again, which takes seconds each time. So it is asked on
// another thread, and nobody waits for it longer than a moment: until it is known, requests go without one.
#pragma once

#include "base/Clock.h"
#include "platform/HttpClient.h"
#include "platform/OwnAddresses.h"

#include <QNetworkAccessManager>
#include <QNetworkProxy>

#include <map>

class NetworkHttpClient : public HttpClient
{
public:
    explicit NetworkHttpClient(std::unique_ptr<Clock> clock = std::make_unique<SystemClock>());

    Task<HttpReply> send(HttpRequest request) override;
    Task<std::unique_ptr<HttpStream>> open(HttpRequest request) override;

private:
    // The way to a server
    struct Way {
        QList<QNetworkProxy> proxies = {QNetworkProxy::NoProxy};
        Eventual<> isKnown; // or somebody has waited long enough
        Scope asking;
    };
    using Ways = std::map<QUrl, Way>;
    class KnownProxies;

    Task<HttpReply> exchange(HttpRequest request);
    Task<> findWay(QUrl server);
    static Task<> askForWay(QUrl server, Way &way);

    QNetworkAccessManager *openNetwork();
    QNetworkAccessManager &network();
    bool mayBeDead();
    bool hasMoved();

    const std::unique_ptr<Clock> m_clock;
    Ways m_ways;
    QObject m_networks; // each has its own connections; the former ones stay until their replies are done
    QNetworkAccessManager *m_network;
    std::optional<Clock::Duration> m_silentSince; // the first request after the latest answer
    bool m_hasBroken = false;
    // When the connections were new, or the latest answer came: by the time of day, which goes on while the computer sleeps
    qint64 m_goodAt;
    OwnAddresses m_ownAddresses;
    QList<QHostAddress> m_addresses; // as they were at the latest request
};
