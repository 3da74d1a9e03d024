/*
 * Checks ServiceApi from raw reply to typed failure, and the sending around it. Two tables feed
 * decodeApiResponse() directly and compare error texts and kinds of failure. The other cases send
 * through a scripted HTTP layer on a manual clock: they check tries and time limits, the form for
 * a file, the correction of the clock from the Date header and the notice that a session has
 * ended. These members are shared by all cases, so some empty the list of requests at their end,
 * as later ones count them.
 */
#include "services/ServiceApi.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

class ServiceApiTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void readsReplies_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<QString>("error");
        QTest::addColumn<QString>("message");
        const auto row = [](const char *name, int status, const char *body, const char *error, const char *message) {
            QTest::newRow(name) << status << QByteArray(body) << error << message;
        };
        row("fine", 200, "{\"success\": true}", "", "");
        row("no error", 200, "{\"success\": true, \"error\": null}", "", "");
        // The three bytes are the UTF-8 byte order mark, which is no part of JSON and has to be
        // skipped.
        row("a mark before it", 200, "\xEF\xBB\xBF{\"success\": true}", "", "");
        // In UTF-8 this byte begins a letter of two bytes. Without the second one the text is
        // broken, but the rest of the reply must still be read.
        row("half a letter", 200, "{\"success\": true, \"name\": \"\xD8\"}", "", "");
        row("refused with status 200", 200, "{\"error\": \"room_full\", \"message\": \"m\"}", "room_full", "m");
        // Agreed: only the status 200 is a success.
        row("created is no success", 201, "{\"success\": true}", "http_error", "Server error");
        row("an empty error is none", 200, "{\"success\": true, \"error\": \"\"}", "", "");
        row("refused", 403, "{\"error\": \"banned\"}", "banned", "Not authorized");
        row("rate limited", 429, "{}", "http_error", "Too many requests");
        // An error that isn't a text makes the whole reply unreadable, whatever the status.
        row("wrong type", 400, "{\"error\": 7}", "parse_error", "Response parse error");
        row("nothing", 200, "", "parse_error", "Empty response");
        // With no body, status 404 tells that the call doesn't exist, while the same empty body
        // with 200 is a parse error.
        row("no such call", 404, "", "endpoint_not_found", "Empty response");
        row("a page", 200, "<html>Not Found", "parse_error", "A page: <html>Not Found");
        row("a proxy's page", 502, "<html>", "server_unavailable", "A page: <html>");
        row("half", 200, "{\"success\": ", "parse_error", "Response parse error");
    }

    void readsReplies()
    {
        QFETCH(int, status);
        QFETCH(QByteArray, body);
        const ApiReply reply = ServiceApi::decodeApiResponse({.status = status, .body = body});
        QTEST(reply.json["error"].toString(), "error");
        QTEST(reply.json["message"].toString(), "message");
        // A failure is set exactly when there is an error text, so callers may test either.
        QCOMPARE(reply.failure.has_value(), !reply.json["error"].toString().isEmpty());
        QCOMPARE(reply.isSuccess(), !reply.failure);
    }

    void knowsWhatARefusalIsAbout_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<Failure::Kind>("kind");
        const auto row = [](int status, const char *body, Failure::Kind kind) {
            QTest::addRow("%d %s", status, body) << status << QByteArray(body) << kind;
        };
        for (const int status : {200, 400, 401, 403}) {
            row(status, R"({"error": "invalid_session"})", Failure::SessionEnded);
            // Without an error code the message decides, in English and in Arabic.
            row(status, R"({"success": false, "message": "Your session has expired"})", Failure::SessionEnded);
            row(status, R"({"success": false, "message": "انتهت الجلسة"})", Failure::SessionEnded);
            // A known code comes before the message, so the advice to sign in again doesn't end
            // the session here.
            row(status, R"({"error": "rate_limited", "message": "Please sign in again"})", Failure::RateLimited);
        }
        // With neither code nor message, the status is all there is to go by.
        row(401, "{}", Failure::SessionEnded);
        row(429, "{}", Failure::RateLimited);
        row(403, "{}", Failure::Forbidden);
        for (const int status : {200, 403, 404}) {
            // The service gives a reason of its own, so 403 means Refused here, although it means
            // Forbidden with an empty object.
            row(status, R"({"success": false, "message": "The room opens at ten"})", Failure::Refused);
            row(status, R"({"success": false, "error": "room_full"})", Failure::Refused);
            row(status, R"({"success": false, "error": "forbidden"})", Failure::Forbidden);
        }
        // A quiz has sessions, too.
        row(200, R"({"success": false, "message": "No songs during the quiz session"})", Failure::Refused);
        // The word "session" must not be enough, even next to "ended" and in the error itself, or
        // a quiz would sign its players out.
        row(200, R"({"success": false, "error": "The quiz session has ended"})", Failure::Refused);
        row(200, R"({"success": false, "message": "انتهت جلسة المسابقة"})", Failure::Refused);
        // The message alone might pass for an ended session, but the code names another reason and
        // goes first.
        row(200, R"({"error": "not_playing", "message": "Invalid session"})", Failure::Refused);
    }
    void knowsWhatARefusalIsAbout()
    {
        QFETCH(int, status);
        QFETCH(QByteArray, body);
        const ApiReply reply = ServiceApi::decodeApiResponse({.status = status, .body = body});
        QVERIFY(reply.failure);
        QTEST(reply.failure->kind, "kind");
    }

    // The computer's clock is a day fast.
    void knowsTheTimeFromTheService()
    {
        const auto right = [this] { return m_clock.now().addDays(-1); };
        const auto answerAt = [this](const QDateTime &time, const QByteArray &body) {
            // Captured by value, because the answer stays in the member after this call has
            // returned.
            m_http.answer = [=](const HttpRequest &) {
                HttpReply reply{.status = 200, .body = body};
                // HTTP dates have English names for days and months, hence the C locale, and they
                // are always in GMT.
                reply.headers.set("Date",
                                  QLocale::c().toString(time.toUTC(), "ddd, dd MMM yyyy hh:mm:ss").toLatin1() + " GMT");
                return reply;
            };
            wait(m_api.postJson("https://tavu.example/api/x", {}));
        };
        // The Date header has whole seconds only, so the corrected time may be off by up to 1,000
        // ms.
        const auto isRight = [&](const Clock &clock) { return std::abs(clock.now().msecsTo(right())) <= 1000; };
        Clock::Duration ahead{0};
        // Catches the correction so that the check at the end can hand it to a new ServiceTime, as
        // if it had been stored.
        m_time.onCorrected = [&](Clock::Duration by) { ahead = by; };
        QCOMPARE(m_time.now(), m_clock.now());
        answerAt(right(), "{}");
        QVERIFY(isRight(m_time));
        // A page doesn't come from the service, so its date of 20 years ago must leave the
        // correction as it is.
        answerAt(right().addYears(-20), "<html>Sign in to this network"); // whatever that clock says
        QVERIFY(isRight(m_time));
        // This ServiceTime has seen no reply and must be right by the stored correction alone.
        QVERIFY(isRight(ServiceTime(m_clock, ahead))); // at the next start, before anybody has answered
        m_http.requests.clear();
    }

    // A web page in place of an answer must not sign anybody out, or tell him that he is banned or that something
    // doesn't exist.
    void believesNoPage()
    {
        for (const int status : {400, 401, 403, 404, 502}) {
            const ApiReply reply = ServiceApi::decodeApiResponse({.status = status, .body = "<html>Not found"});
            // With 401 or 404 the status would suggest an ended session or a missing thing. The
            // page outweighs it, and each case is only Unavailable.
            QCOMPARE(reply.failure->kind, Failure::Unavailable);
            QVERIFY(!reply.isFromService);
        }
    }

    void tellsWhoseSessionIsOver()
    {
        QStringList ended;
        m_api.onSessionEnded = [&](const HttpRequest &refused) { ended << refused.address.path(); };
        const auto answer = [&](const HttpReply &reply) {
            m_http.answer = [=](const HttpRequest &) { return reply; };
            wait(m_api.postJson("https://tavu.example/api/x", {}));
        };
        answer(ScriptedHttp::json({{"error", "invalid_session"}}));
        QCOMPARE(ended, QStringList("/api/x"));
        answer({.status = 401, .body = "<html>Sign in to this network"});
        answer(ScriptedHttp::json({{"error", "forbidden"}}, 403));
        // Neither the page with status 401 nor the service's own "forbidden" may add a second
        // entry.
        QCOMPARE(ended.size(), 1);
        m_http.requests.clear();
    }

    void triesAgainOnlyWithoutAReply()
    {
        m_http.answer = [](const HttpRequest &) { return ScriptedHttp::json({}, 503); };
        QCOMPARE(wait(m_api.postJson("https://tavu.example/api/x", {})).failure->kind, Failure::Unavailable);
        // Status 503 is a failure, but it is a reply, so the request isn't sent again.
        QCOMPARE(m_http.requests.size(), 1);
        QCOMPARE(m_http.requests.last().headers.value("X-App-Key"), "key");

        m_http.answer = nullptr; // the service is silent
        std::optional<ApiReply> reply;
        Scope flow;
        flow.run([&]() -> Task<> { reply = co_await m_api.postJson("https://tavu.example/api/x", {}, 8s); });
        // Three tries of 8 s and pauses of 1 s and 2 s make 27 s. One millisecond before that the
        // last try is still running.
        m_clock.advance(3 * 8s + 1s + 2s - 1ms); // three tries, and the pauses between them
        QVERIFY(!reply);
        m_clock.advance(1ms);
        // One request from the first half of this case and three tries from the second.
        QCOMPARE(m_http.requests.size(), 4);
        QCOMPARE(reply->json["error"], "network_error");
        QCOMPARE(reply->failure->kind, Failure::TimedOut);
    }

    // A photo takes minutes over a slow connection.
    void givesUpNoUploadThatGoesOn()
    {
        m_http.answer = nullptr;
        std::optional<ApiReply> reply;
        Scope flow;
        flow.run([&]() -> Task<> {
            // With once there is no second try, so the reply comes as soon as the one request has
            // timed out.
            reply = co_await m_api.postJson("https://tavu.example/api/x", {}, 8s, ServiceApi::once);
        });
        for (int part = 0; part < 3; ++part) {
            m_clock.advance(7s);
            // Progress starts the 8 s anew. The three parts take 21 s, far beyond the limit, but
            // no silence lasts longer than 7 s.
            m_http.requests.last().onProgress();
        }
        m_clock.advance(7s);
        QVERIFY(!reply);
        // The silence since the last progress is now 7 s + 1 s = 8 s, which ends the upload.
        m_clock.advance(1s);
        QVERIFY(reply);
        QCOMPARE(reply->failure->kind, Failure::TimedOut);
    }

    void sendsAFileInAForm()
    {
        m_http.answer = [](const HttpRequest &) { return ScriptedHttp::json({{"success", true}}); };
        QTemporaryDir folder;
        const QString path = folder.filePath("a \"b\".png");
        QFile file(path);
        // The length is given because the zero byte would end a C string early. Line breaks and
        // hyphens are what a form's own separators are made of, so they must come through
        // unchanged.
        QVERIFY(file.open(QFile::WriteOnly) && file.write("\r\n\0--", 5) == 5);
        file.close();
        const FileUpload upload{
            .address = "https://tavu.example/x", .fields = {{"title", "قهوة"}}, .name = "photo", .path = path};
        QVERIFY(wait(m_api.postMultipartFile(upload)).isSuccess());

        const HttpRequest &sent = m_http.requests.last();
        const QByteArray type = sent.headers.value("Content-Type");
        // The sender picks the boundary, so it is read from the header. "boundary=" has 9
        // characters, and in the body two hyphens go before the boundary.
        const QByteArray line = "--" + type.mid(type.indexOf("boundary=") + 9);
        const QByteArray field = "\r\nContent-Disposition: form-data; name=\"title\"\r\n\r\nقهوة\r\n";
        // Quotes would end the file name early in this header, so they are sent as %22.
        const QByteArray sentFile = "\r\nContent-Disposition: form-data; name=\"photo\"; filename=\"a %22b%22.png\"\r\n"
                                    "Content-Type: application/octet-stream\r\n\r\n" +
                                    QByteArray("\r\n\0--", 5) + "\r\n";
        // The whole body is compared byte for byte: the field, the file and the closing line,
        // which has two more hyphens at its end.
        QCOMPARE(sent.body, line + field + line + sentFile + line + "--\r\n");
        QCOMPARE(sent.headers.value("X-App-Key"), "key");

        const auto requests = m_http.requests.size();
        file.remove();
        // A file that can't be opened is reported as an error of its own, and no request may go
        // out for it.
        QCOMPARE(wait(m_api.postMultipartFile(upload)).json["error"], "file_error");
        QCOMPARE(m_http.requests.size(), requests);
    }

private:
    ManualClock m_clock;
    ScriptedHttp m_http;
    ServiceAddresses m_addresses{"https://tavu.example"};
    // The time and the API hold on to the members above them, so this order of declaration must
    // stay.
    ServiceTime m_time{m_clock};
    ServiceApi m_api{m_time, m_http, m_addresses, "key"};
};

QTEST_GUILESS_MAIN(ServiceApiTest)
#include "test_service_api.moc"
