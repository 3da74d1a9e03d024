// A web server for one visit, reached from this computer only. The browser comes back to it from a sign-in page.
#pragma once

#include "base/Task.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <QUrlQuery>

class LoopbackServer
{
public:
    // The browser asking for the page, with what its address brought along.
    class Visit
    {
    public:
        Visit(QUrlQuery query, QTcpSocket *browser);

        // Empty when absent.
        QString value(const QString &name) const { return m_query.queryItemValue(name, QUrl::FullyDecoded); }
        bool has(const QString &name) const { return m_query.hasQueryItem(name); }

        void answer(const QByteArray &html) const;

    private:
        QUrlQuery m_query;
        std::shared_ptr<QTcpSocket> m_browser;
    };
    using Expectation = std::function<bool(const Visit &)>;

    LoopbackServer() = default;
    Q_DISABLE_COPY_MOVE(LoopbackServer)
    ~LoopbackServer() { close(); }

    // Takes the first port that is free; false when none is.
    bool listen(const QList<quint16> &ports);
    QString address() const { return QString("http://localhost:%1/").arg(m_port); }

    // Waits for the visit that is expected, then closes. Any other visit gets no answer and changes nothing.
    Task<Visit> visit(Expectation isExpected);

private:
    QTcpServer *listenAt(const QHostAddress &host, quint16 port);
    void read(QTcpSocket *browser);
    void close(); // at once, with all connections

    QList<QTcpServer *> m_servers; // one for IPv4, one for IPv6: a browser may take either for "localhost"
    quint16 m_port = 0;
    Expectation m_isExpected;
    Eventual<Visit> m_visit;
};
