// A small web server to which the browser returns from a sign-in page. Only this computer can reach it, and it closes
// after one visit.
#pragma once

#include "base/Task.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <QUrlQuery>

class LoopbackServer
{
public:
    // One request of the browser, with the values in its address.
    class Visit
    {
    public:
        Visit(QUrlQuery query, QTcpSocket *browser);

        // Returns an empty text for a missing value.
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

    // Takes the first port that is free. Returns false when none is.
    bool listen(const QList<quint16> &ports);
    QString address() const { return QString("http://localhost:%1/").arg(m_port); }

    // Waits for the visit that is expected, then closes. Any other visit gets no answer and changes nothing.
    Task<Visit> visit(Expectation isExpected);

private:
    QTcpServer *listenAt(const QHostAddress &host, quint16 port);
    void read(QTcpSocket *browser);
    void close(); // closes all connections immediately

    QList<QTcpServer *> m_servers; // one for IPv4, one for IPv6: a browser may take either for "localhost"
    quint16 m_port = 0;
    Expectation m_isExpected;
    Eventual<Visit> m_visit;
};
