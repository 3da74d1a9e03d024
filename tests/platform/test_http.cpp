#include "base/Addresses.h"
#include "platform/NetworkHttpClient.h"
#include "support/HttpServer.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QTest>
#include <QTimer>

class HttpTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void exchangesRequestAndReply()
    {
        HttpServer server([](const QByteArray &) {
            return HttpServer::reply("418 Teapot", "سلام", "Content-Type: text/plain\r\nSet-Cookie: a=b\r\n");
        });
        const HttpRequest post{
            .method = "POST", .address = server.address("/x?q=1"), .headers = {{"X-App-Key", "k"}}, .body = QByteArray(100'000, 'x')};
        const HttpReply reply = wait(m_http.send(post));
        QCOMPARE(reply.status, 418);
        QCOMPARE(QString::fromUtf8(reply.body), "سلام");
        QCOMPARE(reply.headers.value("content-TYPE"), "text/plain");

        wait(m_http.send(post));
        const QByteArray request = server.requests.last();
        QVERIFY(request.startsWith("POST /x?q=1 HTTP/1.1\r\n"));
        QVERIFY(request.toLower().contains("\r\nx-app-key: k\r\n"));
        QVERIFY(request.endsWith("\r\n\r\n" + post.body));
        QVERIFY(!request.toLower().contains("cookie"));
    }

    void endingTheFlowAbortsTheRequest()
    {
        HttpServer server([](const QByteArray &) { return QByteArray(); });
        Scope scope;
        const HttpRequest get{.address = server.address()};
        scope.run([&]() -> Task<> { co_await m_http.send(get); });
        QTRY_COMPARE(server.requests.size(), 1);
        scope.end();
        QTRY_COMPARE(server.disconnections, 1);
    }

    void tellsFailuresByKind()
    {
        HttpServer closed([](const QByteArray &) { return QByteArray(); });
        const QString nobody = closed.address("/a?token=secret");
        closed.close();
        HttpServer half([](const QByteArray &) {
            return "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 99\r\n\r\n{";
        });

        QCOMPARE(failureOf(nobody).kind, Failure::Offline);
        QVERIFY(!failureOf(nobody).message.contains("secret"));
        QCOMPARE(failureOf(half.address()).kind, Failure::Offline);
        QCOMPARE(failureOf(half.address().replace("http:", "https:")).kind, Failure::InsecureConnection);
        QCOMPARE(failureOf("nonsense").kind, Failure::Other);
    }

    void givesUpRepliesThatDontEnd()
    {
        const QByteArray part(1024 * 1024, 'x');
        HttpServer server([](const QByteArray &) { return "HTTP/1.1 200 OK\r\n\r\n"; });
        QTimer flood;
        qint64 sent = 0;
        connect(&flood, &QTimer::timeout, &server, [&] {
            for (QTcpSocket *socket : server.findChildren<QTcpSocket *>())
                sent += !server.requests.isEmpty() && socket->bytesToWrite() < part.size() ? socket->write(part) : 0;
        });
        flood.start(0);
        QCOMPARE(failureOf(server.address()).kind, Failure::Offline);
        QVERIFY(sent > part.size() && sent < 200 * part.size());
    }

    void keepsQueriesOutOfMessages_data()
    {
        QTest::addColumn<QString>("message");
        QTest::addColumn<QString>("kept");
        QTest::newRow("quoted") << "to launch 'http://a/b?c=code id_token&nonce=x' now" << "to launch 'http://a/b' now";
        QTest::newRow("in a sentence") << "Error with tavu://a?token=x - refused" << "Error with tavu://a - refused";
        QTest::newRow("behind a hash") << "https://a/#id_token=x" << "https://a/";
        QTest::newRow("a question") << "What? a=b" << "What? a=b";
    }
    void keepsQueriesOutOfMessages()
    {
        QFETCH(QString, message);
        QTEST(withoutQueries(message), "kept");
    }

    void postsOnceWhenTheServerHangsUp()
    {
        HttpServer server([](const QByteArray &) { return HttpServer::hangUp; });
        const HttpRequest post{.method = "POST", .address = server.address(), .body = "{}"};
        QVERIFY_THROWS_EXCEPTION(FailureError, wait(m_http.send(post)));
        QCOMPARE(server.requests.size(), 1);
    }

    void takesNoKeysToAnotherServer()
    {
        HttpServer other([](const QByteArray &) { return HttpServer::reply("200 OK", "there"); });
        HttpServer server([&](const QByteArray &) {
            return HttpServer::reply("302 Found", "", "Location: " + other.address("/new").toLatin1() + "\r\n");
        });
        const HttpHeaders headers{{"X-App-Key", "k"}};
        QCOMPARE(wait(m_http.send({.address = server.address(), .headers = headers})).body, "there");
        QVERIFY(other.requests.last().startsWith("GET /new "));
        QVERIFY(!other.requests.last().toLower().contains("x-app-key"));

        // What was posted stays where it was sent.
        QCOMPARE(wait(m_http.send({.method = "POST", .address = server.address(), .body = "{}"})).status, 302);
        QCOMPARE(other.requests.size(), 1);
    }

private:
    Failure failureOf(const QString &address)
    {
        try {
            wait(m_http.send({.address = address}));
        } catch (const FailureError &error) {
            return error.failure;
        }
        return {};
    }

    NetworkHttpClient m_http;
};

QTEST_GUILESS_MAIN(HttpTest)
#include "test_http.moc"
