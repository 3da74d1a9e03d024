#include "LoopbackServer.h"

#include "platform/ConnectionOwner.h"

#include <QRegularExpression>

namespace {

constexpr int longestRequest = 32 * 1024; // the address contains an ID token, which is long
constexpr int mostConnections = 16;

// Returns the query of a request for "/", and nothing for a request for another page.
std::optional<QUrlQuery> readRequest(const QByteArray &request)
{
    static const QRegularExpression firstLine("^GET /(?:\\?(\\S*))? HTTP/1\\.[01]\r\n");
    const auto found = firstLine.match(QString::fromLatin1(request));
    if (!found.hasMatch())
        return {};
    return QUrlQuery(found.captured(1).replace(u'+', "%20"));
}

// Closes the connection once everything that was written has been sent.
void letGo(QTcpSocket *browser)
{
    QObject::connect(browser, &QTcpSocket::disconnected, browser, &QObject::deleteLater);
    browser->disconnectFromHost();
    if (browser->state() == QTcpSocket::UnconnectedState)
        browser->deleteLater();
}

} // namespace

LoopbackServer::Visit::Visit(QUrlQuery query, QTcpSocket *browser)
    : m_query(std::move(query)), m_browser(browser, letGo)
{}

void LoopbackServer::Visit::answer(const QByteArray &html) const
{
    m_browser->write("HTTP/1.1 200 OK\r\n"
                     "Content-Type: text/html; charset=utf-8\r\n"
                     "Content-Length: " +
                     QByteArray::number(html.size()) +
                     "\r\n"
                     "Cache-Control: no-store\r\n"
                     "Connection: close\r\n\r\n" +
                     html);
    m_browser->disconnectFromHost();
}

bool LoopbackServer::listen(const QList<quint16> &ports)
{
    for (const quint16 port : ports) {
        // A computer may have no IPv6. But if another program has the port there, the browser could go to that program.
        if (listenAt(QHostAddress::LocalHost, port)->isListening() &&
            listenAt(QHostAddress::LocalHostIPv6, port)->serverError() != QTcpSocket::AddressInUseError) {
            m_port = port;
            return true;
        }
        close();
    }
    return false;
}

QTcpServer *LoopbackServer::listenAt(const QHostAddress &host, quint16 port)
{
    auto *server = new QTcpServer;
    m_servers << server;
    QObject::connect(server, &QTcpServer::newConnection, server, [this, server] {
        while (QTcpSocket *browser = server->nextPendingConnection()) {
            // Browsers open connections that they never use. When there are too many, the oldest is closed.
            const auto open = server->findChildren<QTcpSocket *>();
            if (open.size() > mostConnections)
                open.first()->abort();
            browser->setReadBufferSize(longestRequest);
            QObject::connect(browser, &QTcpSocket::disconnected, browser, &QObject::deleteLater);
            QObject::connect(browser, &QTcpSocket::readyRead, server, [this, browser] { read(browser); });
        }
    });
    server->listen(host, port);
    return server;
}

void LoopbackServer::read(QTcpSocket *browser)
{
    const QByteArray request = browser->peek(longestRequest);
    if (!request.contains("\r\n\r\n")) {
        if (request.size() == longestRequest)
            browser->abort();
        return;
    }
    browser->readAll();
    const auto query = readRequest(request);
    // What is expected stands in the browser's command line, where every user of the computer can read it. So somebody
    // else could come first, with a sign-in of his own.
    if (!query || !isFromThisUser(*browser))
        return browser->abort();

    // From here on the visit owns the connection, so close() doesn't end it before it is answered.
    browser->disconnect();
    browser->setParent(nullptr);
    const Visit visit(*query, browser);
    if (!m_isExpected || !m_isExpected(visit))
        return;
    close();
    m_visit.set(visit);
}

Task<LoopbackServer::Visit> LoopbackServer::visit(Expectation isExpected)
{
    m_isExpected = std::move(isExpected);
    co_return co_await m_visit;
}

void LoopbackServer::close()
{
    for (QTcpServer *server : std::exchange(m_servers, {})) {
        server->disconnect();
        server->close();
        for (auto *browser : server->findChildren<QTcpSocket *>()) {
            browser->disconnect();
            browser->abort();
        }
        server->deleteLater(); // deleted later, as this may have been called by one of its signals
    }
}
