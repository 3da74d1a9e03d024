/*
 * Sends HTTP requests through a QNetworkAccessManager and replaces it as soon as its connections
 * may be dead. send() follows redirects and calls exchange() for each hop, which gathers the body
 * from the stream that open() returns. open() lets findWay() fill the proxies in m_ways, from
 * which KnownProxies answers Qt, then starts the request and waits for its status. The outcome is
 * kept in m_silentSince, m_goodAt and m_hasBroken, which mayBeDead() judges at the next request.
 */
#include "NetworkHttpClient.h"

#include "base/Addresses.h"
#include "base/Background.h"
#include "base/Failure.h"
#include "base/Signal.h"
#include "platform/PublicHosts.h"

#include <QMetaEnum>
#include <QNetworkReply>
#include <QNetworkRequest>

using namespace std::chrono_literals;

namespace {

struct GiveUp {
    void operator()(QNetworkReply *reply) const
    {
        // onProgress may refer to locals of a caller that is ending, as in sendPatiently(), so it
        // is cut off before abort() can make the reply emit anything more.
        QObject::disconnect(reply, &QNetworkReply::uploadProgress, nullptr, nullptr); // it is told of late
        reply->abort();
        reply->deleteLater();
    }
};

// A body that can be read only once. Qt repeats a request when the server closes the connection without an answer, but
// the server may have done already what it was asked for. With such a body Qt can't repeat it.
class SingleUseBody : public QIODevice
{
public:
    explicit SingleUseBody(QByteArray bytes) : m_bytes(std::move(bytes)) { open(ReadOnly | Unbuffered); }

    qint64 size() const override { return m_bytes.size(); }
    bool reset() override { return false; }

protected:
    qint64 readData(char *data, qint64 size) override
    {
        const QByteArray part = m_bytes.mid(pos(), size);
        std::copy(part.begin(), part.end(), data);
        return part.size();
    }
    qint64 writeData(const char *, qint64) override { return -1; }

private:
    const QByteArray m_bytes;
};

bool isRedirect(int status)
{
    return status == 301 || status == 302 || status == 303 || status == 307 || status == 308;
}

// The address's part that a server is reached by.
QUrl serverOf(const QUrl &address)
{
    QUrl server;
    server.setScheme(address.scheme());
    server.setHost(address.host());
    // The port is written out, so that an https address without a port and the same one with port
    // 443 are one key in m_ways and one server for redirects.
    server.setPort(address.port(address.scheme() == "https" ? 443 : 80));
    return server;
}

Failure failureOf(const QNetworkReply &reply)
{
    switch (reply.error()) {
    case QNetworkReply::SslHandshakeFailedError:
        return {.kind = Failure::InsecureConnection,
                .message = "handshake failed: " + withoutQueries(reply.errorString())};
    case QNetworkReply::TimeoutError:
    case QNetworkReply::ProxyTimeoutError:
        return {.kind = Failure::TimedOut, .message = "the connection timed out"};
    case QNetworkReply::ConnectionRefusedError: // the server's computer answers, so the network is there
        return {.kind = Failure::Unavailable, .message = "the server refuses connections"};
    case QNetworkReply::ProtocolUnknownError:
    case QNetworkReply::ProtocolInvalidOperationError:
        return {.kind = Failure::Other, .message = "not an address to send to"};
    default:
        return {.kind = Failure::Offline, .message = "network: " + withoutQueries(reply.errorString())};
    }
}

class NetworkStream : public HttpStream
{
public:
    NetworkStream(QNetworkReply *reply, qint64 longest) : m_reply(reply), m_left(longest) {}

    // To be awaited before status and headers are read. Only a status of 0, when no HTTP answer
    // came, throws: a 404 is an answer, though Qt reports it as an error.
    Task<> begin()
    {
        const auto received = [this] { return m_reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt(); };
        while (received() == 0 && !m_reply->isFinished())
            co_await news();
        status = received();
        if (status == 0)
            throw FailureError(failureOf(*m_reply));
        for (const auto &[name, value] : m_reply->rawHeaderPairs())
            headers.set(name, value);
    }

    Task<QByteArray> next() override
    {
        QByteArray piece = m_reply->readAll();
        // A loop, as news() also returns when only the headers changed. An empty piece is returned
        // only once the reply has finished, so it marks the end.
        while (piece.isEmpty() && !m_reply->isFinished()) {
            co_await news();
            piece = m_reply->readAll();
        }
        // The limit holds for the whole body: with 1000 allowed, pieces of 600 and 400 bytes leave
        // 0 and pass, one byte more throws.
        m_left -= piece.size();
        if (m_left < 0) {
            m_reply->abort();
            throw FailureError({.kind = Failure::FileTooLarge, .message = "a reply longer than was asked for"});
        }
        // Errors from 200 on only repeat the HTTP status. Those below mean that the reply didn't arrive whole.
        const QNetworkReply::NetworkError error = m_reply->error();
        if (piece.isEmpty() && error != QNetworkReply::NoError && error < 200)
            throw FailureError(failureOf(*m_reply));
        co_return piece;
    }

private:
    // Notices only signals that come after the call, so the callers look at the reply first and
    // again after each wait. `listening` ends the connections together with this flow.
    Task<> news()
    {
        const Eventual<> came;
        const QObject listening;
        const auto tell = [came] { came.set(); };
        QObject::connect(m_reply.get(), &QNetworkReply::metaDataChanged, &listening, tell);
        QObject::connect(m_reply.get(), &QNetworkReply::readyRead, &listening, tell);
        QObject::connect(m_reply.get(), &QNetworkReply::finished, &listening, tell);
        co_await came;
    }

    const std::unique_ptr<QNetworkReply, GiveUp> m_reply;
    qint64 m_left;
};

} // namespace

// Answers from m_ways without a search, and with NoProxy for a server that isn't there yet. The
// managers own these objects and go with m_networks, which is declared after m_ways and so
// destroyed before it.
class NetworkHttpClient::KnownProxies : public QNetworkProxyFactory
{
public:
    explicit KnownProxies(Ways &ways) : m_ways(ways) {}

    QList<QNetworkProxy> queryProxy(const QNetworkProxyQuery &query) override
    {
        return m_ways[serverOf(query.url())].proxies;
    }

private:
    Ways &m_ways;
};

NetworkHttpClient::NetworkHttpClient(std::unique_ptr<Clock> clock)
    : m_clock(std::move(clock)), m_network(openNetwork()), m_goodAt(m_clock->msSinceEpoch()), m_ownAddresses(*m_clock)
{}

QNetworkAccessManager *NetworkHttpClient::openNetwork()
{
    auto *network = new QNetworkAccessManager(&m_networks);
    network->setProxyFactory(new KnownProxies(m_ways));
    return network;
}

// Starts a search unless one is still running. When a second passes first, isKnown is set all the
// same: requests that follow don't wait again, and the late answer still replaces the proxies.
Task<> NetworkHttpClient::findWay(QUrl server)
{
    Way &way = m_ways[server];
    if (!way.asking.isRunning())
        way.asking.run(askForWay(server, way));
    co_await within(*m_clock, 1s, way.isKnown);
    way.isKnown.set();
}

Task<> NetworkHttpClient::askForWay(QUrl server, Way &way)
{
    const auto ask = [server] { return QNetworkProxyFactory::proxyForQuery(QNetworkProxyQuery(server)); };
    // Stored before isKnown is set, as the waiting requests go on to read them.
    way.proxies = co_await onOwnThread(ask);
    way.isKnown.set();
}

// To be called once for each request, as it also starts the measuring of silence. A former manager
// is deleted only when it has no reply left; the others are looked at again at the next change.
QNetworkAccessManager &NetworkHttpClient::network()
{
    if (mayBeDead()) {
        for (auto *former : m_networks.findChildren<QNetworkAccessManager *>(Qt::FindDirectChildrenOnly)) {
            if (!former->findChild<QNetworkReply *>())
                former->deleteLater();
        }
        m_network = openNetwork();
        m_silentSince.reset();
        m_goodAt = m_clock->msSinceEpoch();
    }
    // Only the first unanswered request sets the time. With requests at 0 s and 3 s and no answer,
    // one at 6 s finds 6 s of silence and gets new connections.
    if (!m_silentSince)
        m_silentSince = m_clock->elapsed();
    return *m_network;
}

bool NetworkHttpClient::mayBeDead()
{
    // This and the exchange below stand before the ||, which could skip them: each has to take in
    // its news now, or it would count at a later request.
    const bool hasMovedMeanwhile = hasMoved();
    const bool isSilent = m_silentSince && m_clock->elapsed() - *m_silentSince >= 5s;
    const Clock::Duration unused(m_clock->msSinceEpoch() - m_goodAt);
    // Over HTTP/2, Qt 6.4 never sends what it is given in the moment when a connection breaks.
    const bool hasBroken = std::exchange(m_hasBroken, false);
    // abs(), as the time of day may also be set back.
    return hasMovedMeanwhile || hasBroken || isSilent || std::chrono::abs(unused) >= 1min;
}

// Any change counts, as new connections cost little.
bool NetworkHttpClient::hasMoved()
{
    const QList<QHostAddress> before = std::exchange(m_addresses, m_ownAddresses.present());
    return !before.isEmpty() && before != m_addresses;
}

Task<HttpReply> NetworkHttpClient::send(HttpRequest request)
{
    HttpReply reply = co_await exchange(request);
    // A redirect isn't followed for a request with a body, which was meant for the first server only. The caller gets
    // it as the reply.
    for (int hops = 0; isRedirect(reply.status) && hops < 5; ++hops) {
        const QUrl target = request.address.resolved(QUrl::fromEncoded(reply.headers.value("location")));
        const bool staysThere = serverOf(target) == serverOf(request.address);
        // A change from http to https on the same host counts as another server, so it is followed
        // only with onlyPublic, where open() checks the host. From https to http nothing is
        // followed.
        const bool followed =
            (request.method == "GET" || request.method == "HEAD") && target != request.address &&
            (staysThere || request.onlyPublic) &&
            (target.scheme() == "https" || (target.scheme() == "http" && request.address.scheme() == "http"));
        if (!followed)
            break;
        if (!staysThere)
            request.headers = {}; // keys in them are meant for the first server only
        request.address = target;
        reply = co_await exchange(request);
    }
    co_return reply;
}

Task<HttpReply> NetworkHttpClient::exchange(HttpRequest request)
{
    const auto stream = co_await open(request);
    HttpReply reply{.status = stream->status, .headers = stream->headers};
    for (QByteArray piece = co_await stream->next(); !piece.isEmpty(); piece = co_await stream->next()) {
        reply.body += piece;
        if (request.onProgress)
            request.onProgress();
    }
    co_return reply;
}

Task<std::unique_ptr<HttpStream>> NetworkHttpClient::open(HttpRequest request)
{
    if (request.onlyPublic && serverOf(request.address) != serverOf(request.service)) {
        const bool isPublic = co_await isPublicHost(request.address.host());
        if (!isPublic)
            throw FailureError({.kind = Failure::Other, .message = "no server on the internet"});
    }

    co_await findWay(serverOf(request.address));

    QNetworkRequest outgoing(request.address);
    for (const auto &[name, value] : request.headers.asKeyValueRange())
        outgoing.setRawHeader(name, value);
    outgoing.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::ManualRedirectPolicy);
    outgoing.setAttribute(QNetworkRequest::CookieLoadControlAttribute, QNetworkRequest::Manual);
    outgoing.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);

    QIODevice *body = request.method == "GET" ? nullptr : new SingleUseBody(request.body);
    QNetworkReply *reply = network().sendCustomRequest(outgoing, request.method, body);
    auto stream = std::make_unique<NetworkStream>(reply, request.longestReply);
    if (body)
        body->setParent(reply);
    if (request.onProgress)
        QObject::connect(reply, &QNetworkReply::uploadProgress, reply, request.onProgress);
    // Without this limit, a fast server would fill the memory before Qt tells that something has arrived.
    reply->setReadBufferSize(1024 * 1024);
    try {
        co_await stream->begin();
    } catch (const FailureError &) {
        // Makes the next call of network() open a new manager. This request isn't repeated.
        m_hasBroken = true;
        throw;
    }
    // Any status proves that the connections work, also an error such as 500.
    m_silentSince.reset();
    m_goodAt = m_clock->msSinceEpoch();
    co_return stream;
}
