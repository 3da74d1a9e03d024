// A web server of the test's own, for what only a real connection shows.
#pragma once

#include <QTcpServer>
#include <QTcpSocket>

class HttpServer : public QTcpServer
{
public:
    // Gives the whole reply, headers included; an empty one leaves the request unanswered. With "Connection: close"
    // in it the server hangs up afterwards.
    using Answer = std::function<QByteArray(const QByteArray &request)>;

    // In place of a reply: the connection ends.
    static constexpr char hangUp[] = "hang up";

    explicit HttpServer(Answer answer)
    {
        connect(this, &QTcpServer::newConnection, this, [this, answer] {
            QTcpSocket *socket = nextPendingConnection();
            connect(socket, &QTcpSocket::disconnected, this, [this] { ++disconnections; });
            connect(socket, &QTcpSocket::readyRead, this, [this, socket, answer] {
                m_received[socket] += socket->readAll();
                const QByteArray request = m_received[socket];
                const qsizetype end = request.indexOf("\r\n\r\n");
                const qsizetype length = lengthOf(request.left(end));
                const bool isTls = request.startsWith('\x16'); // has no HTTP headers, so it is answered at once
                if (!isTls && (end < 0 || request.size() < end + 4 + length))
                    return;
                m_received.remove(socket);
                requests << request;
                const QByteArray reply = answer(request);
                if (reply != hangUp)
                    socket->write(reply);
                if (reply == hangUp || reply.contains("Connection: close"))
                    socket->disconnectFromHost();
            });
        });
        listen(QHostAddress::LocalHost);
    }

    QString address(const QString &path = "/") const
    {
        return QStringLiteral("http://127.0.0.1:%1%2").arg(serverPort()).arg(path);
    }

    static QByteArray reply(const QByteArray &status, const QByteArray &body, const QByteArray &headers = {})
    {
        return "HTTP/1.1 " + status + "\r\nContent-Length: " + QByteArray::number(body.size()) + "\r\n" + headers +
               "\r\n" + body;
    }

    QList<QByteArray> requests;
    int disconnections = 0;

private:
    static qsizetype lengthOf(const QByteArray &head)
    {
        const qsizetype at = head.toLower().indexOf("content-length:");
        return at < 0 ? 0 : head.mid(at + 15, head.indexOf('\r', at) - at - 15).trimmed().toInt();
    }

    QHash<QTcpSocket *, QByteArray> m_received;
};
