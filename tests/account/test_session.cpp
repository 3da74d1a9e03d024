// The stored session from one run of the program to the next, with key rings that are slow, locked or missing.
#include "account/AuthService.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QSignalSpy>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// Plays several runs of the program by making one Program after another over the same clock,
// storage and preferences. init empties what is stored and clears the switches of m_storage, with
// which a test makes the key ring fail, refuse, hang or keep an entry. A test then saves a
// session, lets a Program restore it, and compares what auth and store say. wait runs a task to
// its end, while a Scope lets it go on so that the test can move the clock or unlock the key ring
// meanwhile.
const StoredAccount layla{
    .id = 7, .email = "layla@tavu.example", .name = "ليلى", .googleId = "g7", .authProvider = "guest"};

} // namespace

class SessionTest : public QObject
{
    Q_OBJECT

    // One run of the program. Several of them share what is stored.
    struct Program {
        explicit Program(SessionTest &test)
            : store(test.m_clock, test.m_storage, test.m_preferences), auth(test.m_clock, store)
        {}
        // Stands before auth, which is built with it.
        SecureSessionStore store;
        AuthService auth;
    };

private Q_SLOTS:
    // The clock isn't set back, so tests reckon from now() and not from a fixed time. The count of
    // reads isn't cleared either; the test that needs it sets it to 0 itself.
    void init()
    {
        m_storage.values.clear();
        m_storage.failing = false;
        m_storage.refused = false;
        m_storage.undeletable.clear();
        m_storage.unlocked.reset();
        m_preferences.values = {};
    }

    void comesBackUntilItExpires()
    {
        // This Program is gone at the end of the statement, so the second run has nothing but what
        // was stored.
        Program(*this).store.saveSession("token", now() + 60, layla);

        Program second(*this);
        wait(second.auth.initializeAuth());
        QVERIFY(second.auth.isSignedIn());
        QVERIFY(second.auth.isGuestUser());
        QCOMPARE(second.auth.currentAccount(), layla);
        QCOMPARE(wait(second.store.readSessionToken()), "token");

        // The session is over as soon as its last second is reached: begun at 1000 it ends at
        // 1060, and at 1060 the token is no longer given out.
        m_clock.advance(60s);
        QCOMPARE(wait(second.store.readSessionToken()), QString());
        QVERIFY(!second.auth.isSignedIn()); // else nothing would ask him to sign in again
        Program third(*this);
        wait(third.auth.initializeAuth());
        QVERIFY(!third.auth.isSignedIn());
    }

    void endsWhenTheServiceSaysSo_data()
    {
        QTest::addColumn<HttpRequest>("refused");
        QTest::addColumn<bool>("isOver");
        const auto row = [](const char *name, const QString &address, const QByteArray &body, bool isOver) {
            QTest::newRow(name) << HttpRequest{.address = QUrl(address), .body = body} << isOver;
        };
        // The stored token is a/b=, which is written a%2Fb%3D in an address or a form but stays as
        // it is in JSON. A comparison of the raw text would miss two of these three rows.
        row("in the address", "https://tavu.example/api/x?session_token=a%2Fb%3D", "", true);
        row("in the body", "https://tavu.example/api/x", R"({"session_token":"a/b="})", true);
        row("in a form", "https://tavu.example/api/x", "session_token=a%2Fb%3D&id=1", true);
        // An answer to a request sent with an older token can arrive after a new sign-in. It must
        // not end the new session.
        row("an earlier session", "https://tavu.example/api/x", R"({"session_token":"older"})", false);
        row("none", "https://tavu.example/api/x", "{}", false);
    }
    void endsWhenTheServiceSaysSo()
    {
        QFETCH(HttpRequest, refused);
        QFETCH(bool, isOver);
        Program program(*this);
        program.store.saveSession("a/b=", now() + 600, layla);
        wait(program.auth.restoreSession());
        program.store.endSessionOf(refused);
        QCOMPARE(program.auth.isSignedIn(), !isOver);
        QCOMPARE(program.auth.currentAccount(), layla); // his results still find him
        // Neither restoring again nor the next run of the program may bring back a session that
        // the service has ended.
        wait(program.auth.restoreSession());
        QCOMPARE(program.auth.isSignedIn(), !isOver);
        Program next(*this);
        wait(next.auth.initializeAuth());
        QCOMPARE(next.auth.isSignedIn(), !isOver);
    }

    void lastsForTheRunWithoutAKeyRing()
    {
        // Nothing can be written to the key ring now, so both answers below must come from what
        // this run remembers.
        m_storage.failing = true;
        Program program(*this);
        program.store.saveSession("token", now() + 60, layla);
        QCOMPARE(wait(program.store.readSessionToken()), "token");
        QCOMPARE(wait(program.store.loadSavedAccount()), layla);
    }

    void signsOutWhollyOrNotAtAll()
    {
        Program program(*this);
        program.store.saveSession("token", now() + 60, layla);
        wait(program.auth.restoreSession());

        // Only the token resists deletion. That is enough for the sign-out to fail as a whole and
        // to leave an error text.
        m_storage.undeletable = QStringList("secure_session_token");
        wait(program.auth.signOutUser());
        // Otherwise he would believe that he is out, while his token is still stored.
        QVERIFY(program.auth.isSignedIn());
        QVERIFY(!program.auth.lastError().isEmpty());
        QCOMPARE(wait(program.store.readSessionToken()), "token");

        m_storage.undeletable.clear();
        wait(program.auth.signOutUser());
        QVERIFY(!program.auth.isSignedIn());
        QCOMPARE(wait(program.store.readSessionToken()), QString());
        // The second try must remove every entry and setting, not just the token.
        QVERIFY(m_storage.values.empty());
        QCOMPARE(m_preferences.values, QJsonObject());
    }

    // A locked key ring can't be written to, so it keeps the session of whoever was signed in before.
    void neverPutsOnePersonsTokenUnderAnothersName()
    {
        const StoredAccount omar{.id = 8, .name = "عمر", .authProvider = "google"};
        Program first(*this);
        first.store.saveSession("token", now() + 60, layla);
        // From here the key ring takes nothing new and still holds Layla's token.
        m_storage.refused = true;
        // The spy must exist before keepSession, since it records only what is emitted after it
        // was made.
        const QSignalSpy notKept(&first.auth, &AuthService::sessionNotKept);
        first.auth.keepSession("another", now() + 90, omar);
        QCOMPARE(notKept.size(), 1);
        // Omar's token comes from the memory of this run and goes before the stored "token" of
        // Layla.
        QCOMPARE(wait(first.store.readSessionToken()), "another");
        wait(first.auth.restoreSession());
        m_storage.undeletable = QStringList("secure_session_expires_at");
        wait(first.auth.signOutUser()); // Omar can't unlock Layla's key ring, and nothing of his is in it
        QVERIFY(!first.auth.isSignedIn());
        m_storage.undeletable.clear();
        m_storage.refused = false;

        // The key ring can be read again and Layla's 60 seconds aren't over. Still nobody may be
        // signed in: her token could otherwise come back after Omar had used the program.
        Program second(*this);
        wait(second.auth.initializeAuth());
        QVERIFY(!second.auth.isSignedIn());
        QCOMPARE(wait(second.store.readSessionToken()), QString());
    }

    void comesBackWithoutSavedSettings()
    {
        Program first(*this);
        first.store.saveSession("token", now() + 60, layla);
        // The token lies in the key ring and the name in the preferences. Putting this copy back
        // leaves the two out of step: the newer token of account 8 beside the settings of account
        // 7.
        const QJsonObject saved = m_preferences.values;
        first.store.saveSession("newer", now() + 90, {.id = 8, .name = "عمر", .googleId = "g8"});
        m_preferences.values = saved; // as if the disk had been full, so that the newer settings weren't saved
        Program second(*this);
        QCOMPARE(wait(second.store.readSessionToken()), "newer");
        // The id and the Google id survive the lost settings, the name doesn't.
        const StoredAccount nameless{.id = 8, .googleId = "g8", .authProvider = "google"};
        QCOMPARE(wait(second.store.loadSavedAccount()), nameless); // and not under Layla's name
    }

    void saysWhatWentWrongAlsoToWhoHasASession()
    {
        Program program(*this);
        program.store.saveSession("token", now() + 60, layla);
        wait(program.auth.restoreSession());
        // An attempt that ends at once with a message and no account.
        const auto refused = []() -> Task<SignInResult> { co_return SignInResult{.message = "refused"}; };
        QVERIFY(!wait(program.auth.signIn(refused())));
        // Restoring finds the valid session again, but mustn't wipe the error that the user hasn't
        // read yet.
        wait(program.auth.restoreSession());
        QCOMPARE(program.auth.lastError(), "refused");
        QVERIFY(program.auth.isSignedIn());
    }

    void waitsForAKeyRingThatWakesUp()
    {
        Program(*this).store.saveSession("token", now() + 60, layla);
        m_storage.failing = true;
        Program program(*this);
        Scope flow;
        // Not waited for, because the task can't end before the test moves the clock.
        flow.run(program.auth.initializeAuth());
        m_clock.advance(1s);
        // The key ring still failed after one second. The program has to look again by itself
        // within the next three.
        m_storage.failing = false;
        m_clock.advance(3s);
        QVERIFY(program.auth.isSignedIn());
    }

    void asksOnceForAKeyRingThatTheUserRefuses()
    {
        m_storage.refused = true;
        m_storage.reads = 0;
        Program program(*this);
        wait(program.auth.initializeAuth());
        // Unlike a key ring that fails, one that the user has refused isn't tried again, as each
        // read could ask him once more.
        QCOMPARE(m_storage.reads, 1);
    }

    void comesLateFromALockedKeyRing()
    {
        Program(*this).store.saveSession("token", now() + 600, layla);
        // From here reads of the key ring hang until unlocked is set.
        m_storage.unlocked.emplace();
        Program program(*this);
        bool isInitialized = false;
        Scope flow;
        flow.run([&]() -> Task<> {
            co_await program.auth.initializeAuth();
            isInitialized = true;
        });
        // The program waits for the key ring for exactly 15 seconds: one millisecond earlier it
        // isn't initialized, and then it starts without a session.
        m_clock.advance(15s - 1ms);
        QVERIFY(!isInitialized);
        m_clock.advance(1ms);
        QVERIFY(isInitialized);
        QVERIFY(!program.auth.isSignedIn());

        // Meanwhile the user has begun to sign in with his browser. That attempt is no longer needed.
        flow.run([&]() -> Task<> { co_await program.auth.signIn(endlessAttempt()); });
        // 45 seconds have passed in all, well within the 600 of the session, so the late answer
        // still counts.
        m_clock.advance(30s);
        m_storage.unlocked->set();
        QVERIFY(program.auth.isSignedIn());
        // The attempt with the browser could never end by itself, so the restored session must
        // have ended it, and without an error.
        QVERIFY(!program.auth.isBusy());
        QCOMPARE(program.auth.lastError(), QString());
    }

    void keepsWhoSignsInWhileAnotherIsSignedOut()
    {
        Program program(*this);
        program.store.saveSession("token", now() + 60, layla);
        wait(program.auth.restoreSession());
        // Makes the sign-out stop halfway, so that the sign-in below overtakes it.
        m_storage.unlocked.emplace();
        Scope flows;
        flows.run(program.auth.signOutUser());

        const StoredAccount omar{.id = 8, .authProvider = "google"};
        const auto attempt = [&]() -> Task<SignInResult> {
            // Stores the new session while the deletion of the old one is still pending.
            program.store.saveSession("another", now() + 60, omar);
            co_return SignInResult{.account = omar};
        };
        flows.run([&]() -> Task<> { co_await program.auth.signIn(attempt()); });
        m_storage.unlocked->set();
        QVERIFY(program.auth.isSignedIn());
        QVERIFY(!program.auth.isBusy());
        QCOMPARE(program.auth.currentAccount(), omar);
        QCOMPARE(wait(program.store.readSessionToken()), "another");
        // Looks into the key ring itself: the late deletion must not have hit the entry that now
        // belongs to Omar.
        QCOMPARE(m_storage.values["secure_session_token"], "another");
    }

private:
    static Task<SignInResult> endlessAttempt()
    {
        // Nobody sets this event, so the attempt ends only when it is given up from outside. The
        // line below just completes the coroutine.
        co_await Eventual<>();
        co_return SignInResult();
    }

    // Sessions expire at whole seconds, so the milliseconds are cut off: 1500 ms gives 1.
    qint64 now() const { return m_clock.msSinceEpoch() / 1000; }

    ManualClock m_clock;
    MemoryStorage m_storage;
    MemoryPreferences m_preferences;
};

QTEST_GUILESS_MAIN(SessionTest)
#include "test_session.moc"
