/*
 * Runs the HTTP client against small servers on this computer and checks both what it returns and
 * what the servers received. Most tests share m_http, while those about time build a client of
 * their own with a ManualClock, so that no real seconds pass. A request is either awaited directly
 * or run in a Scope, whose end cancels it. Failures arrive as FailureError, and failureOf turns
 * them into values that can be compared. Other tests cover which hosts count as public and how
 * queries are cut from messages.
 */
#include "base/Addresses.h"
#include "platform/NetworkHttpClient.h"
#include "platform/PublicHosts.h"
#include "support/HttpServer.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QNetworkProxyFactory>
#include <QScopeGuard>
#include <QSemaphore>
#include <QTest>
#include <QThread>

#include <atomic>

using namespace std::chrono_literals;

class HttpTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void exchangesRequestAndReply()
    {
        HttpServer server([](const QByteArray &) {
            return HttpServer::reply("418 Teapot", "سلام", "Content-Type: text/plain\r\nSet-Cookie: a=b\r\n");
        });
        int parts = 0;
        // The body is large enough that sending it is more than one small write, and the same
        // request is used twice below.
        const HttpRequest post{.method = "POST",
                               .address = server.address("/x?q=1"),
                               .headers = {{"X-App-Key", "k"}},
                               .body = QByteArray(100'000, 'x'),
                               .onProgress = [&parts] { ++parts; }};
        const HttpReply reply = wait(m_http.send(post));
        QCOMPARE(reply.status, 418);
        QVERIFY(parts > 0);
        QCOMPARE(QString::fromUtf8(reply.body), "سلام");
        QCOMPARE(reply.headers.value("content-TYPE"), "text/plain");

        // The first reply set a cookie. Only a second request can show that the client doesn't
        // send it back.
        wait(m_http.send(post));
        const QByteArray request = server.requests.last();
        QVERIFY(request.startsWith("POST /x?q=1 HTTP/1.1\r\n"));
        // Header names don't depend on case, so the request is compared in lower case.
        QVERIFY(request.toLower().contains("\r\nx-app-key: k\r\n"));
        QVERIFY(request.endsWith("\r\n\r\n" + post.body));
        QVERIFY(!request.toLower().contains("cookie"));

        // A request without a body has to report progress too, here from the reply alone.
        parts = 0;
        wait(m_http.send({.address = server.address(), .onProgress = post.onProgress}));
        QVERIFY(parts > 0);
    }

    void endingTheFlowAbortsTheRequest()
    {
        // The server has nothing to answer, so the request is still open when the flow ends.
        HttpServer server([](const QByteArray &) { return QByteArray(); });
        Scope scope;
        const HttpRequest get{.address = server.address()};
        scope.run([&]() -> Task<> { co_await m_http.send(get); });
        // The request has to arrive first, or there would be no connection whose end the server
        // could count.
        QTRY_COMPARE(server.requests.size(), 1);
        scope.end();
        QTRY_COMPARE(server.disconnections, 1);
    }

    void handsOverPiecesAsTheyCome()
    {
        HttpServer server([](const QByteArray &) {
            // Nine bytes are announced but only three sent, so the stream stays open after "one".
            return "HTTP/1.1 503 Busy\r\nContent-Type: text/plain\r\nContent-Length: 9\r\n\r\none";
        });
        const HttpRequest get{.address = server.address()};
        const auto stream = wait(m_http.open(get));
        QCOMPARE(stream->status, 503);
        QCOMPARE(stream->headers.value("Content-Type"), "text/plain");
        QCOMPARE(wait(stream->next()), "one");
        QTcpSocket *socket = server.findChild<QTcpSocket *>();
        socket->write("two");
        QCOMPARE(wait(stream->next()), "two");
        // After "one" and "two", six of the nine bytes have come. Closing now leaves the reply
        // incomplete, and that has to be a failure and not a normal end.
        socket->disconnectFromHost();
        QVERIFY_THROWS_EXCEPTION(FailureError, wait(stream->next()));

        // Dropping a stream that nobody has read has to close its connection. The first
        // disconnection is the one above, so this makes two.
        auto unread = wait(m_http.open(get));
        unread.reset();
        QTRY_COMPARE(server.disconnections, 2);
    }

    void tellsFailuresByKind()
    {
        // Once closed, the server leaves an address behind at which nobody listens.
        HttpServer closed([](const QByteArray &) { return QByteArray(); });
        const QString nobody = closed.address("/a?token=secret");
        closed.close();
        // Announces 99 bytes, sends one and closes, as when the network breaks off in the middle
        // of a reply.
        HttpServer half(
            [](const QByteArray &) { return "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 99\r\n\r\n{"; });

        QCOMPARE(failureOf(nobody).kind, Failure::Unavailable);
        QVERIFY(!failureOf(nobody).message.contains("secret"));
        QCOMPARE(failureOf(half.address()).kind, Failure::Offline);
        // The server speaks plain HTTP, so the TLS handshake can't succeed.
        QCOMPARE(failureOf(half.address().replace("http:", "https:")).kind, Failure::InsecureConnection);
        QCOMPARE(failureOf("nonsense").kind, Failure::Other);
    }

    // Replies that never end are given up, however fast they come.
    void givesUpRepliesThatDontEnd()
    {
        constexpr qint64 megabyte = 1024 * 1024;
        std::atomic<quint16> port = 0;
        std::atomic<qint64> sent = 0;
        // The server blocks while it waits and writes, so it needs a thread of its own. This
        // thread has to keep its event loop running for the client.
        const std::unique_ptr<QThread> flood(QThread::create([&] {
            QTcpServer server;
            server.listen(QHostAddress::LocalHost);
            port = server.serverPort();
            server.waitForNewConnection(patience);
            const std::unique_ptr<QTcpSocket> socket(server.nextPendingConnection());
            socket->waitForReadyRead(patience);
            // Without a Content-Length the client can't know the size beforehand. It has to count
            // what comes.
            socket->write("HTTP/1.1 200 OK\r\n\r\n");
            // Normally ends when the client closes the connection and writing fails. The 1000
            // megabytes and the patience end it if the client never gives up.
            while (sent < 1000 * megabyte && socket->write(QByteArray(megabyte, 'x')) > 0 &&
                   socket->waitForBytesWritten(patience))
                sent += megabyte;
        }));
        flood->start();
        // The port stays 0 until the other thread listens.
        QTRY_VERIFY(port);
        QCOMPARE(failureOf(QString("http://127.0.0.1:%1/").arg(port)).kind, Failure::FileTooLarge);
        QVERIFY(flood->wait(patience));
        // The limit is 32 megabytes. Some more may be on their way by then.
        QVERIFY2(sent > 32 * megabyte && sent < 100 * megabyte, QByteArray::number(sent / megabyte).constData());
    }

    void tellsWhichServersArePublic_data()
    {
        QTest::addColumn<QString>("host");
        QTest::addColumn<bool>("isPublic");
        for (const char *host :
             {"127.0.0.1", "127.9.9.9", "0.0.0.0", "10.1.2.3", "100.64.0.1", "169.254.169.254", "172.31.0.1",
              "192.168.1.1", "224.0.0.251", "255.255.255.255", "::", "::1", "::ffff:192.168.1.1", "64:ff9b::7f00:1",
              "fc00::1", "fe80::1", "ff02::1", "2002:7f00:1::", "localhost"})
            QTest::newRow(host) << host << false;
        for (const char *host :
             {"8.8.8.8", "172.32.0.1", "192.0.2.1", "2a00:1450::1", "::ffff:8.8.8.8", "64:ff9b::808:808"})
            QTest::newRow(host) << host << true;
    }
    void tellsWhichServersArePublic()
    {
        QFETCH(QString, host);
        QTEST(wait(isPublicHost(host)), "isPublic");
    }

    // Addresses that others may have named must not lead to this computer, not even by a redirect of the service.
    void followsNoRedirectIntoTheOwnNetwork()
    {
        HttpServer router([](const QByteArray &) { return HttpServer::reply("200 OK", "here"); });
        // Both servers are on this computer. The service may still be reached because the request
        // names it as its own service, while the router may not.
        HttpServer service([&](const QByteArray &request) {
            // "/moved" leads to "/there" on the service itself, "/away" to the router.
            const QString target = request.startsWith("GET /away ") ? router.address() : service.address("/there");
            return request.startsWith("GET /there ")
                       ? HttpServer::reply("200 OK", "there")
                       : HttpServer::reply("302 Found", "", "Location: " + target.toLatin1() + "\r\n");
        });
        const auto ask = [&](const QString &address) {
            return wait(m_http.send({.address = address, .onlyPublic = true, .service = service.address()})).body;
        };
        QCOMPARE(ask(service.address("/moved")), "there");
        // The router is tried by a redirect, by its number and by a name that leads to the same
        // place.
        for (const QString &address :
             {service.address("/away"), router.address(), router.address().replace("127.0.0.1", "localhost")})
            QVERIFY_THROWS_EXCEPTION(FailureError, ask(address));
        // A failure alone would not be enough: the request must not have been sent at all.
        QVERIFY(router.requests.isEmpty());
    }

    void keepsQueriesOutOfMessages_data()
    {
        QTest::addColumn<QString>("message");
        QTest::addColumn<QString>("kept");
        // The query goes, but the closing quote and the words after it stay, so the message can
        // still be read.
        QTest::newRow("quoted") << "to launch 'http://a/b?c=code id_token&nonce=x' now" << "to launch 'http://a/b' now";
        QTest::newRow("in a sentence") << "Error with tavu://a?token=x - refused" << "Error with tavu://a - refused";
        QTest::newRow("behind a hash") << "https://a/#id_token=x" << "https://a/";
        // A question mark that doesn't belong to an address is left as it is.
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
        // A POST may have taken effect before the connection broke, so sending it again could do
        // the same thing twice.
        QCOMPARE(server.requests.size(), 1);
    }

    // The connections that are kept open may have died with the network, or while the computer slept, and nobody tells.
    void opensNewConnectionsWhenTheOldOnesMayBeDead()
    {
        auto owned = std::make_unique<ManualClock>();
        // The client owns the clock, so this reference is good only as long as http lives.
        ManualClock &clock = *owned;
        NetworkHttpClient http(std::move(owned));
        HttpServer server([](const QByteArray &) { return HttpServer::reply("200 OK", "here"); });
        const HttpRequest get{.address = server.address()};
        const auto connections = [&server] { return server.findChildren<QTcpSocket *>(); };
        // Cuts the signals between the sockets and the server, not the connections. They stay
        // open, but the server no longer hears what arrives on them, and the client isn't told.
        const auto killAll = [&] {
            for (QTcpSocket *connection : connections())
                connection->disconnect(&server);
        };

        wait(http.send(get));
        wait(http.send(get));
        // Both requests went over one connection. Without this reuse the rest would prove nothing.
        QCOMPARE(connections().size(), 1);

        killAll();
        // After a minute without use, the old connection must not be taken again, or this request
        // would wait for ever.
        clock.advance(1min);
        QCOMPARE(wait(http.send(get)).body, "here");

        killAll();
        Scope waitsInVain;
        // This request goes out on the connection that has just died, with no idle time to warn
        // the client. Once it has waited five seconds in vain, the next one has to open a new
        // connection.
        waitsInVain.run([&]() -> Task<> { co_await http.send(get); });
        clock.advance(5s);
        QCOMPARE(wait(http.send(get)).body, "here");
    }

    // Windows may search the network for one, which takes seconds.
    void waitsOnlyAMomentForAProxy()
    {
        // Holds up the search for a proxy until the test releases the semaphore. Whoever gets
        // through hands the permit back, so one release lets later searches pass too.
        struct Search : QNetworkProxyFactory {
            QList<QNetworkProxy> queryProxy(const QNetworkProxyQuery &) override
            {
                end.acquire();
                end.release();
                return {found};
            }
            QSemaphore end;
            QNetworkProxy found;
        };
        HttpServer proxy([](const QByteArray &) { return HttpServer::reply("200 OK", "by proxy"); });
        auto *search = new Search;
        search->found = QNetworkProxy(QNetworkProxy::HttpProxy, "127.0.0.1", proxy.serverPort());
        // Qt takes ownership of the factory and deletes it when another replaces it.
        QNetworkProxyFactory::setApplicationProxyFactory(search);
        // Declared before the client, so it runs after the client is gone. Without it the factory
        // would stay in place for the tests that follow.
        const auto restore = qScopeGuard([] { QNetworkProxyFactory::setUseSystemConfiguration(true); });

        auto owned = std::make_unique<ManualClock>();
        ManualClock &clock = *owned;
        NetworkHttpClient http(std::move(owned));
        QByteArray answer;
        const auto send = [&]() -> Task<> {
            const HttpRequest get{.address = QUrl("http://255.255.255.255/")}; // nobody can be reached there directly
            try {
                answer = (co_await http.send(get)).body;
            } catch (const FailureError &) {
                answer = "unreachable";
            }
        };
        Scope first;
        first.run(send);
        // The search still hangs, so the request has neither succeeded nor failed.
        QCOMPARE(answer, "");
        // After a second the client goes on without a proxy, and the direct way leads nowhere.
        clock.advance(1s);
        QTRY_COMPARE(answer, "unreachable");
        search->end.release();
        const auto sendAgain = [&] {
            wait(send());
            return answer;
        };
        // The released search needs a moment to finish, so requests are repeated until one goes
        // through the proxy it found.
        QTRY_COMPARE(sendAgain(), "by proxy");
    }

    // Some addresses hold the session's token. A server that redirects such a request must not pass it on to another
    // one.
    void takesNoKeysToAnotherServer()
    {
        HttpServer other([](const QByteArray &) { return HttpServer::reply("200 OK", "there"); });
        HttpServer server([&](const QByteArray &) {
            return HttpServer::reply("302 Found", "", "Location: " + other.address("/new").toLatin1() + "\r\n");
        });
        const HttpHeaders headers{{"X-App-Key", "k"}};
        // The redirect comes back as the reply, with status 302, instead of being followed. The
        // next line asks the same of a POST.
        QCOMPARE(wait(m_http.send({.address = server.address(), .headers = headers})).status, 302);
        QCOMPARE(wait(m_http.send({.method = "POST", .address = server.address(), .body = "{}"})).status, 302);
        QVERIFY(other.requests.isEmpty());
    }

private:
    // Gives a Failure with its default values when the request succeeds, so a test should compare
    // the kind it expects.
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
