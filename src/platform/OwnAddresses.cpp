/*
 * Keeps the list of the computer's addresses for a second, and finds the one that leads to a
 * server by letting the system choose it for a UDP socket.
 */
#include "OwnAddresses.h"

#include <QNetworkInterface>
#include <QNetworkProxy>
#include <QUdpSocket>

using namespace std::chrono_literals;

const QList<QHostAddress> &OwnAddresses::present()
{
    const auto now = m_clock.elapsed();
    if (!m_lookedAt || now - *m_lookedAt >= 1s) {
        m_lookedAt = now;
        m_present = QNetworkInterface::allAddresses();
    }
    return m_present;
}

Task<QHostAddress> OwnAddresses::towards(QUrl server)
{
    // This sends nothing. The system only chooses the way.
    QUdpSocket socket;
    socket.setProxy(QNetworkProxy::NoProxy);
    const Eventual<> chosen;
    const auto choose = [chosen] { chosen.set(); };
    // Queued, as the socket is deleted then.
    QObject::connect(&socket, &QUdpSocket::connected, &socket, choose, Qt::QueuedConnection);
    // Without this, the flow would wait forever when the connecting fails, as `connected` doesn't
    // come then.
    QObject::connect(&socket, &QUdpSocket::errorOccurred, &socket, choose, Qt::QueuedConnection);
    socket.connectToHost(server.host(), quint16(server.port(443)));
    co_await chosen;
    co_return socket.localAddress();
}
