// A session from one run to the next, with key rings that are slow, closed or missing.
#include "services/AuthService.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// Asks the user for his password first.
class LockedStorage : public MemoryStorage
{
public:
    // Only reading is held back, since nothing else of MemoryStorage is overridden. The value is
    // looked up after the wait, so it is the one stored by then.
    Task<std::optional<QString>> read(QString key) override
    {
        co_await unlocked;
        co_return co_await MemoryStorage::read(key);
    }

    Eventual<> unlocked;
};

const StoredAccount layla{.id = 7, .email = "layla@tavu.example", .name = "ليلى", .googleId = "g7", .authProvider = "guest"};

} // namespace

class SessionTest : public QObject
{
    Q_OBJECT

    // One run of the program.
    struct Program {
        // Programs of the same test share its clock, preferences and, unless another is given, its
        // storage, so a second one finds what the first saved. `auth` works on `store`, which is
        // therefore declared before it.
        explicit Program(SessionTest &test, SecureStorage *storage = nullptr)
            : store(test.m_clock, storage ? *storage : test.m_storage, test.m_preferences), auth(test.m_clock, store)
        {
        }
        SecureSessionStore store;
        AuthService auth;
    };

private Q_SLOTS:
    // Qt Test calls this before each test function. The clock isn't set back, so expiry times are
    // reckoned from now() and not from a fixed number.
    void init()
    {
        m_storage.values.clear();
        m_storage.failing = false;
        m_storage.undeletable.clear();
        m_preferences.values = {};
    }

    void comesBackUntilItExpires()
    {
        // This program is gone at the end of the statement, so the next one can get the session
        // only from what was stored.
        Program(*this).store.saveSession("token", now() + 60, layla);

        Program second(*this);
        wait(second.auth.initializeAuth());
        QVERIFY(second.auth.isSignedIn());
        QVERIFY(second.auth.isGuestUser());
        QCOMPARE(second.auth.currentAccount(), layla);
        QCOMPARE(wait(second.store.readSessionToken()), "token");

        // Saved with an expiry of now() + 60, the token is already void once 60 seconds have
        // passed.
        m_clock.advance(60s);
        QCOMPARE(wait(second.store.readSessionToken()), QString());
        Program third(*this);
        wait(third.auth.initializeAuth());
        QVERIFY(!third.auth.isSignedIn());
    }

    void lastsForTheRunWithoutAKeyRing()
    {
        m_storage.failing = true;
        Program program(*this);
        program.store.saveSession("token", now() + 60, layla);
        QCOMPARE(wait(program.store.readSessionToken()), "token");
        QCOMPARE(wait(program.store.loadSavedGoogleAccount()), layla);
    }

    void endsWhole()
    {
        Program program(*this);
        program.store.saveSession("token", now() + 60, layla);
        wait(program.auth.restoreSession());

        // Only the token resists deletion, and the sign-out must then leave the session whole.
        m_storage.undeletable = QStringList("secure_session_token");
        wait(program.auth.signOutUser());
        QVERIFY(program.auth.isSignedIn()); // else he would be back at the next start
        QVERIFY(!program.auth.lastError().isEmpty());
        QCOMPARE(wait(program.store.readSessionToken()), "token");

        m_storage.undeletable.clear();
        wait(program.auth.signOutUser());
        QVERIFY(!program.auth.isSignedIn());
        QCOMPARE(wait(program.store.readSessionToken()), QString());
        QVERIFY(m_storage.values.empty());
        QCOMPARE(m_preferences.values, QJsonObject());
    }

    void waitsForAKeyRingThatWakesUp()
    {
        Program(*this).store.saveSession("token", now() + 60, layla);
        m_storage.failing = true;
        Program program(*this);
        Scope flow;
        // Runs in the scope rather than with wait(), because the test itself must move the clock
        // meanwhile. The key ring fails for the first second, and a try within the next three must
        // succeed.
        flow.run(program.auth.initializeAuth());
        m_clock.advance(1s);
        m_storage.failing = false;
        m_clock.advance(3s);
        QVERIFY(program.auth.isSignedIn());
    }

    void comesLateFromALockedKeyRing()
    {
        Program(*this).store.saveSession("token", now() + 600, layla);
        LockedStorage locked;
        locked.values = m_storage.values;
        Program program(*this, &locked);
        bool isInitialized = false;
        Scope flow;
        flow.run([&]() -> Task<> {
            co_await program.auth.initializeAuth();
            isInitialized = true;
        });
        // initializeAuth() waits 15 seconds for the key ring: at 14.999 it is still pending, at 15
        // it ends without a sign-in.
        m_clock.advance(15s - 1ms);
        QVERIFY(!isInitialized);
        m_clock.advance(1ms);
        QVERIFY(isInitialized);
        QVERIFY(!program.auth.isSignedIn());

        // Now 45 seconds after the start, well within the session's 600, the pending read gets its
        // value and still signs the user in.
        m_clock.advance(30s);
        locked.unlocked.set();
        QVERIFY(program.auth.isSignedIn());
        QCOMPARE(program.auth.lastError(), QString());
    }

private:
    qint64 now() const { return m_clock.msSinceEpoch() / 1000; }

    ManualClock m_clock;
    MemoryStorage m_storage;
    MemoryPreferences m_preferences;
};

QTEST_GUILESS_MAIN(SessionTest)
#include "test_session.moc"
