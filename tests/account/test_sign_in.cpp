// Signing in as the user does it: he is sent to the browser, which the test plays, and comes back.
#include "base/Assets.h"
#include "support/Browser.h"
#include "support/DevService.h"
#include "support/Places.h"
#include "support/SignInWorld.h"

#include <QTest>

#ifdef Q_OS_LINUX
#include <unistd.h>
#endif

using namespace std::chrono_literals;

// Runs sign-in attempts against the service over real local ports. Program::start begins an
// attempt, which listens on a port and hands an address to the launcher; browse then takes
// launcher.opened.last() and plays the user, whose decision is appended to the address as account
// or outcome. The way back leads to the port, the attempt ends, and its result lands in its own
// place in answers. So start must come before the address is read. Program and browser share one
// thread, which is why results that need the network are polled.
enum Provider { Google, Apple };

namespace {

struct Program : SignInWorld<ScriptedLauncher> {
    // The texts are compared word for word below, so the language is fixed to Arabic.
    explicit Program(const QString &origin) : SignInWorld(origin) { texts.setLocale("ar"); }

    void start(Provider provider)
    {
        // The place for the result is made before the attempt runs, since an attempt can end at
        // once, for example when no port is free. The index is kept because later attempts append
        // more places.
        answers << std::nullopt;
        flows.run([this, provider, index = answers.size() - 1]() -> Task<> {
            auto attempt = provider == Google ? signIn.startGoogleSignIn() : signIn.startAppleSignIn();
            // The right side is evaluated first, so the place is looked up only after the attempt
            // has ended. The list may have grown and moved in the meantime.
            answers[index] = co_await std::move(attempt);
        });
    }

    QList<std::optional<bool>> answers; // the results of all attempts; empty while one is running
    // Declared after answers and so destroyed before it, as running attempts write there.
    Scope flows;
};

// Opens the address as a browser does. Returns the text of the last page, which is empty when there was no answer.
QString browse(QUrl address, const QString &choice = {})
{
    // The query is taken fully encoded. Decoded, an address inside redirect_uri could break apart
    // when it is put together again.
    if (!choice.isEmpty())
        address.setQuery(address.query(QUrl::FullyEncoded) + u'&' + choice);
    NetworkHttpClient browser;
    try {
        // wait lets events run, so the program under test can answer this request from the same
        // thread.
        return QString::fromUtf8(wait(pageAt(browser, address)).body);
    } catch (const FailureError &) {
        return {};
    }
}

// The server closes when the function returns, so a port found free stays free.
bool isFree(quint16 port)
{
    QTcpServer server;
    return server.listen(QHostAddress::LocalHost, port);
}

} // namespace

class TestSignIn : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }
    void init() { m_service.control("POST", "reset"); }
    // Each test keeps its Program as a local variable, so it is gone when the service is asked for
    // problems.
    void cleanup() { QCOMPARE(m_service.problems(), QJsonArray()); }

    void signsIn_data();
    void signsIn();
    void staysSignedInWhateverTheComputersClockSays();
    void appleTellsTheNameOnce();
    void saysWhatFailed_data();
    void saysWhatFailed();
    void goesOnAfterAnUnprovenRefusal_data();
    void goesOnAfterAnUnprovenRefusal();
    void thePageSaysWhatTheServiceSaid();
    void strangersAreIgnored_data();
    void strangersAreIgnored();
    void othersOnTheComputerAreIgnored();
    void requestsMayComeInPieces();
    void onlyOneAttemptWaits();
    void portsAndBrowserMayBeMissing();

private:
    SignInPorts m_ports;
    DevService m_service;
};

void TestSignIn::signsIn_data()
{
    QTest::addColumn<Provider>("provider");
    QTest::addColumn<QString>("account");
    QTest::addColumn<QString>("authProvider");
    QTest::newRow("Google") << Google << "omar" << "google";
    QTest::newRow("Apple") << Apple << "omar" << "apple";
    // The button is Google's but the account is a guest's: the provider that counts is the one the
    // service names, not the one that was pressed.
    QTest::newRow("a guest's account") << Google << "guest" << "guest";
}

void TestSignIn::signsIn()
{
    QFETCH(Provider, provider);
    QFETCH(QString, account);
    QFETCH(QString, authProvider);

    Program program(m_service.origin());
    program.start(provider);
    QVERIFY(program.auth.isBusy());
    QVERIFY(browse(program.launcher.opened.last(), "account=" + account).contains("class=\"success\""));
    // The browser can have its page a moment before the attempt has stored its result, so the
    // result is polled.
    QTRY_COMPARE(program.answers.last(), true);

    QVERIFY(program.auth.isSignedIn());
    QVERIFY(!program.auth.isBusy());
    QCOMPARE(program.auth.currentAccount()->authProvider, authProvider);
    QVERIFY(!wait(program.store.readSessionToken()).isEmpty());
}

void TestSignIn::staysSignedInWhateverTheComputersClockSays()
{
    Program program(m_service.origin());
    const std::chrono::milliseconds behind(QDateTime::currentMSecsSinceEpoch() - program.clock.msSinceEpoch());
    // First catches up with real time, then goes 24,000 hours or 1000 days further. By this clock
    // the new session ended long ago, yet its token must be usable.
    program.clock.advance(behind + std::chrono::hours(24 * 1000)); // no session lasts so long
    program.start(Google);
    browse(program.launcher.opened.last(), "account=omar");
    QTRY_COMPARE(program.answers.last(), true);
    QVERIFY(!wait(program.store.readSessionToken()).isEmpty());
}

void TestSignIn::appleTellsTheNameOnce()
{
    Program program(m_service.origin());
    // The same account signs in twice without a reset between. The first login carries the name
    // and the email, the second must come with both empty.
    for (const QString name : {"Camille Laurent", ""}) {
        // Empties the list of requests, so that entry 0 below is the login of this round.
        m_service.control("DELETE", "requests");
        program.start(Apple);
        browse(program.launcher.opened.last(), "account=camille");
        QTRY_COMPARE(program.answers.last(), true);
        const QJsonObject login = m_service.control("GET", "requests?endpoint=login")["requests"][0]["body"].toObject();
        QCOMPARE(login["name"].toString(), name);
        QCOMPARE(login["email"].toString().isEmpty(), name.isEmpty());
    }
}

// A row gives the button, what the browser adds to the address, a fault for the service to play
// and the error text expected. An empty fault means that the service works as usual.
void TestSignIn::saysWhatFailed_data()
{
    QTest::addColumn<Provider>("provider");
    QTest::addColumn<QString>("choice");
    QTest::addColumn<QJsonObject>("fault");
    QTest::addColumn<QString>("text");

    const auto fault = [](const QString &endpoint, QJsonObject what) {
        what.insert("endpoint", endpoint);
        return what;
    };
    const QJsonObject none;
    // Saying no is the user's own choice, so the attempt ends with false but without an error
    // text.
    QTest::newRow("the user said no to Google") << Google << "outcome=refuse" << none << QString();
    QTest::newRow("no code") << Google << "outcome=no_code" << none << "لم يتم استلام رمز التفويض";
    QTest::newRow("refused code") << Google << "outcome=bad_code" << none << "رمز التفويض غير صالح أو سبق استخدامه";
    // The text has two lines: the general one for a service that is down, and the step that failed
    // with its status 502.
    QTest::newRow("exchange down") << Google << "outcome=accept" << fault("desktop_auth", {{"status", 502}})
                                   << "السيرفر غير متاح مؤقتاً — حاول بعد قليل\nفشل في تبادل الرمز: 502";
    QTest::newRow("exchange without tokens")
        << Google << "outcome=accept" << fault("desktop_auth", {{"merge", QJsonObject{{"access_token", ""}}}})
        << "لم يتم استلام رموز الوصول";
    QTest::newRow("suspended account") << Google << "account=fahad" << none << "هذا الحساب موقوف، تواصل مع الدعم";
    QTest::newRow("login down") << Google << "outcome=accept" << fault("login", {{"status", 503}, {"body", "html"}})
                                << "السيرفر غير متاح مؤقتاً — حاول بعد قليل";
    QTest::newRow("login unreadable") << Apple << "outcome=accept" << fault("login", {{"body", "cut"}})
                                      << "حدث خطأ، يرجى المحاولة مرة أخرى";
    QTest::newRow("login without a word")
        << Google << "outcome=accept" << fault("login", {{"status", 500}, {"reply", QJsonObject()}})
        << "خطأ في السيرفر";
    // This and the next row differ in one value. With success false the reply says itself that it
    // failed; with success true it lacks a session, so the program must not take it for a sign-in.
    QTest::newRow("login without success")
        << Apple << "outcome=accept" << fault("login", {{"reply", QJsonObject{{"success", false}}}})
        << "تسجيل الدخول غير ناجح";
    QTest::newRow("login without a session")
        << Apple << "outcome=accept" << fault("login", {{"reply", QJsonObject{{"success", true}}}})
        << "فشل تسجيل الدخول";
}

void TestSignIn::saysWhatFailed()
{
    QFETCH(Provider, provider);
    QFETCH(QString, choice);
    QFETCH(QJsonObject, fault);
    QFETCH(QString, text);

    // The fault must be in place before the attempt starts. init runs before each row, so a fault
    // left by one row doesn't reach the next.
    if (!fault.isEmpty())
        m_service.control("POST", "faults", fault);
    Program program(m_service.origin());
    program.start(provider);
    // The browser gets a page even when the sign-in fails, so the user isn't left with a
    // connection error.
    QVERIFY(!browse(program.launcher.opened.last(), choice).isEmpty());
    QTRY_COMPARE(program.answers.last(), false);
    QCOMPARE(program.auth.lastError(), text);
    QVERIFY(!program.auth.isSignedIn());
    QVERIFY(!program.auth.isBusy());
}

void TestSignIn::goesOnAfterAnUnprovenRefusal_data()
{
    QTest::addColumn<QString>("outcome");
    QTest::addColumn<QString>("text");
    QTest::newRow("the user said no") << "outcome=refuse" << QString();
    QTest::newRow("it failed") << "outcome=fail" << "فشل تسجيل الدخول مع Apple";
    QTest::newRow("no token") << "outcome=no_token" << "فشل الحصول على Apple ID Token";
}

// Any web page can call this port with a refusal. So the user is told of it, but the sign-in goes on.
void TestSignIn::goesOnAfterAnUnprovenRefusal()
{
    QFETCH(QString, outcome);
    QFETCH(QString, text);

    Program program(m_service.origin());
    program.start(Apple);
    // Kept because the same address is used twice: first for the refusal, then for the real return
    // to the same attempt.
    const QUrl page = program.launcher.opened.last();
    QVERIFY(browse(page, outcome).contains("</html>")); // the browser is shown a page in any case
    QVERIFY(!program.auth.isBusy()); // the buttons to sign in are there again
    QCOMPARE(program.auth.lastError(), text);

    // The attempt has no result yet although auth isn't busy. Only because it still listens can
    // the second visit succeed.
    QCOMPARE(program.answers.last(), std::nullopt);
    browse(page, "account=omar");
    QTRY_COMPARE(program.answers.last(), true);
    // The success clears the text that the refusal left behind.
    QCOMPARE(program.auth.lastError(), QString());
}

void TestSignIn::thePageSaysWhatTheServiceSaid()
{
    Program program(m_service.origin());
    for (const QString account : {"fahad", "omar"}) {
        program.start(Apple);
        // The page quotes the outcome of the login, so it can't be sent before the service has
        // answered the program.
        const QString page = browse(program.launcher.opened.last(), "account=" + account);
        QTRY_COMPARE(program.answers.last(), account == "omar");
        QVERIFY(page.contains(account == "omar" ? "تم تسجيل الدخول بنجاح" : "هذا الحساب موقوف، تواصل مع الدعم"));
    }
}

// PORT and STATE are filled in from the running attempt. Each row is wrong in one point: the
// third, for instance, has the right path but an x before the state.
void TestSignIn::strangersAreIgnored_data()
{
    QTest::addColumn<Provider>("provider");
    QTest::addColumn<QString>("address");
    QTest::newRow("Google, another path") << Google << "http://localhost:PORT/favicon.ico?state=STATE&code=1";
    QTest::newRow("Google, no state") << Google << "http://localhost:PORT/?code=1";
    QTest::newRow("Google, another state") << Google << "http://localhost:PORT/?state=xSTATE&code=1";
    QTest::newRow("Apple, unreadable token") << Apple << "http://localhost:PORT/?id_token=a.b.c";
    QTest::newRow("Apple, another attempt's token")
        << Apple << "http://localhost:PORT/?id_token=a.eyJub25jZSI6IngifQ.c"; // {"nonce":"x"}
}

// Requests that don't belong to this attempt are ignored. The user can still come back until the time is over.
void TestSignIn::strangersAreIgnored()
{
    QFETCH(Provider, provider);
    QFETCH(QString, address);

    Program program(m_service.origin());
    // After the stranger's request the user comes back in the first round and stays away in the
    // second.
    for (const bool comesBack : {true, false}) {
        program.start(provider);
        const QUrl page = program.launcher.opened.last();
        const QUrlQuery query(page);
        // Apple always sends the browser back to this port.
        const int port = provider == Google ? QUrl(query.queryItemValue("redirect_uri")).port() : 8082;
        QString stranger = address;
        stranger.replace("PORT", QString::number(port)).replace("STATE", query.queryItemValue("state"));
        // The stranger gets no page at all, not even an error page.
        QCOMPARE(browse(stranger), QString());
        // An attempt lasts 300 seconds. After 299 it still waits, and in the second round one more
        // ends it with the text for a timeout.
        program.clock.advance(299s);
        QVERIFY(program.auth.isBusy());

        if (comesBack) {
            browse(page, "outcome=accept");
            QTRY_COMPARE(program.answers.last(), true);
        } else {
            program.clock.advance(1s);
            QCOMPARE(program.answers.last(), false);
            QCOMPARE(program.auth.lastError(), "انتهت مهلة تسجيل الدخول");
        }
        // The port must be released after a success as well as after a timeout.
        QVERIFY(isFree(port));
    }
}

// Another user of the computer has read the address in the list of processes, and signs in with an account of his own.
void TestSignIn::othersOnTheComputerAreIgnored()
{
#ifdef Q_OS_LINUX
    if (getuid() != 0)
        QSKIP("Only root can become somebody else");
    Program program(m_service.origin());
    for (const Provider provider : {Google, Apple}) {
        program.start(provider);
        const QUrl page = program.launcher.opened.last();
        QProcess stranger;
        // Runs in the child before node starts. The group is changed first, since a process that
        // has given up root can't change it any more. _exit leaves without running the exit
        // handlers copied from this program.
        stranger.setChildProcessModifier([] {
            if (setgid(65534) != 0 || setuid(65534) != 0)
                _exit(1);
        });
        // Prints only when the request fails. If node couldn't run, the output would be empty and
        // the comparison below would fail too.
        stranger.start("node", {"-e", "fetch(process.argv[1]).catch(() => console.log('no answer'))",
                                page.toString(QUrl::FullyEncoded) + "&account=omar"});
        // Waits 10 ms at a time and handles events in between. One long wait would block the
        // server, and the request could never end.
        while (!stranger.waitForFinished(10)) // the server is in this program
            QCoreApplication::processEvents();
        QCOMPARE(stranger.readAllStandardOutput(), "no answer\n");
        QVERIFY(program.auth.isBusy());
        // The stranger's visit mustn't have used up the address: the user goes on with it, and the
        // name shows that the account is his and not omar's.
        browse(page, "account=camille");
        QTRY_COMPARE(program.answers.last(), true);
        QVERIFY(program.auth.currentAccount()->name.contains("Camille"));
    }
#endif
}

void TestSignIn::requestsMayComeInPieces()
{
    Program program(m_service.origin());
    program.start(Apple);
    // Keeps the sockets open until the end of the test, the silent ones too.
    std::vector<std::unique_ptr<QTcpSocket>> browsers;
    const auto connect = [&] {
        browsers.push_back(std::make_unique<QTcpSocket>());
        browsers.back()->connectToHost("127.0.0.1", 8082);
        QTRY_COMPARE(browsers.back()->state(), QTcpSocket::ConnectedState);
    };
    // Forty silent connections mustn't keep the later ones from being served.
    for (int i = 0; i < 40; ++i) // these connections never send anything
        connect();
    connect();
    // 100,000 bytes without an end of line are no request. The server has to hang up and not go on
    // collecting.
    browsers.back()->write(QByteArray(100'000, 'x'));
    QTRY_COMPARE(browsers.back()->state(), QTcpSocket::UnconnectedState);

    connect();
    // The cuts fall inside the word error and before the empty line that ends the headers. The
    // attempt must still be busy before each piece, so nothing is acted on until the last has
    // come.
    for (const char *piece : {"GET /?er", "ror=server_error HTTP/1.1\r\nHost: localhost\r\n", "\r\n"}) {
        QVERIFY(program.auth.isBusy());
        browsers.back()->write(piece);
        // Waits until the piece has left, so that the next one isn't joined to it in the socket's
        // buffer.
        QTRY_COMPARE(browsers.back()->bytesToWrite(), 0);
    }
    QTRY_COMPARE(program.auth.lastError(), "فشل تسجيل الدخول مع Apple");
    QTRY_COMPARE(browsers.back()->state(), QTcpSocket::UnconnectedState);
    QVERIFY(browsers.back()->readAll().contains("</html>"));
}

void TestSignIn::onlyOneAttemptWaits()
{
    Program program(m_service.origin());
    // A new attempt ends the one before it, whether the provider changes or not. The last two both
    // need port 8082, so it must be free again at once.
    for (const Provider provider : {Apple, Google, Apple, Apple}) {
        program.start(provider);
        QVERIFY(program.auth.isBusy());
    }
    // Compared without polling: an older attempt has its false by the time start returns.
    QCOMPARE(program.answers, QList<std::optional<bool>>({false, false, false, std::nullopt}));

    program.auth.cancelPendingSignIn();
    QCOMPARE(program.answers.last(), false);
    QCOMPARE(program.auth.lastError(), QString());
    QVERIFY(!program.auth.isBusy());
    QVERIFY(isFree(8082));
    // The address of the cancelled attempt leads nowhere now, and following it signs nobody in.
    QCOMPARE(browse(program.launcher.opened.last(), "outcome=accept"), QString());
    QVERIFY(!program.auth.isSignedIn());
}

void TestSignIn::portsAndBrowserMayBeMissing()
{
    Program program(m_service.origin());
    std::vector<std::unique_ptr<QTcpServer>> others;
    // Google's attempt takes the first free port of these four. Each round checks the port in the
    // address and then occupies it, so the next round has to move on by one.
    for (const quint16 port : {8080, 8081, 8082, 8083}) {
        program.start(Google);
        const QUrl page = program.launcher.opened.last();
        QVERIFY(page.query(QUrl::FullyDecoded).contains(QString("redirect_uri=http://localhost:%1/").arg(port)));
        // Must come before the listening below, as the attempt itself still holds the port.
        program.auth.cancelPendingSignIn();
        others.push_back(std::make_unique<QTcpServer>());
        others.back()->listen(QHostAddress::LocalHost, port);
    }
    // With all four ports taken both providers fail at once, and the text tells the user what to
    // do.
    for (const Provider provider : {Google, Apple}) {
        program.start(provider);
        QCOMPARE(program.answers.last(), false);
        QCOMPARE(program.auth.lastError(), "منفذ تسجيل الدخول مشغول. أغلق Tavu أو أعد تشغيل التطبيق ثم حاول مرة أخرى.");
    }

    // Frees the four ports, so that the next failure can only come from the browser.
    others.clear();
    program.launcher.working = false;
    program.start(Apple);
    QCOMPARE(program.answers.last(), false);
    QCOMPARE(program.auth.lastError(), "تعذر فتح المتصفح. تأكد من وجود متصفح افتراضي على جهازك.");
    // The attempt that found no browser must not keep its port.
    QVERIFY(isFree(8082));

    // The system accepts the address, and reports only later that there is no browser.
    program.launcher.working = true;
    program.start(Google);
    QCOMPARE(program.answers.last(), std::nullopt);
    // The report comes after the attempt has begun to wait. It must end it right away, not after
    // the 300 seconds.
    program.launcher.failed();
    QCOMPARE(program.answers.last(), false);
    QCOMPARE(program.auth.lastError(), "تعذر فتح المتصفح. تأكد من وجود متصفح افتراضي على جهازك.");
}

QTEST_GUILESS_MAIN(TestSignIn)
#include "test_sign_in.moc"
