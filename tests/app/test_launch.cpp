/*
 * Runs a LaunchGate with steps whose lengths the tests choose, and checks when the splash goes,
 * which route comes first and when the demand for an update takes over. Start owns the clock, the
 * preferences and the navigator, and hands the gate steps that sleep on that clock, so minutes
 * pass in an instant and limits can be met to the millisecond. A test fills in the fields, calls
 * begin(), turns the clock and reads the gate. Start must outlive its gates, because their steps
 * point back to it.
 */
#include "app/LaunchGate.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "ui/Navigator.h"

#include <QTest>

using namespace std::chrono_literals;

// The steps of the start, which take as long as the test says.
struct Start {
    ManualClock clock;
    MemoryPreferences preferences;
    Navigator navigator{nullptr};
    // The steps read these lengths when they run and not in begin(), so a test can change them for
    // a later check by the same gate.
    Clock::Duration versionCheck = 0ms;
    Clock::Duration rooms = 0ms;
    Clock::Duration cachedSettings = 0ms;
    VersionCheckResult version;
    // Copied into the steps by begin(), so it has to be set before. Left empty, there is no room
    // to return to.
    std::function<Task<bool>()> rejoin;
    int deepLinkStarts = 0;

    Task<VersionCheckResult> checkAppVersion()
    {
        // The version is read after the sleep, as an answer that arrives at the end of the wait.
        co_await clock.sleep(versionCheck);
        co_return version;
    }

    std::unique_ptr<LaunchGate> begin()
    {
        // The designated initializers have to keep the order in which LaunchSteps declares its
        // members. Refreshing the settings takes 60 s here, far longer than the splash may stay,
        // so a gate that waited for it would fail the tests.
        auto gate =
            std::make_unique<LaunchGate>(clock, preferences, navigator,
                                         LaunchSteps{
                                             .checkAppVersion = [this] { return checkAppVersion(); },
                                             .initChatSettings = [this] { return clock.sleep(0ms); },
                                             .startDeepLinks = [this] { ++deepLinkStarts; },
                                             .loadCachedAppSettings = [this] { return clock.sleep(cachedSettings); },
                                             .refreshAppSettings = [this] { return clock.sleep(60s); },
                                             .prefetchRoomList = [this] { return clock.sleep(rooms); },
                                             .nextFrame = [this] { return clock.sleep(16ms); },
                                             .tryRejoinPendingRoom = rejoin,
                                         });
        gate->beginLaunch();
        return gate;
    }
};

class LaunchTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // With steps that take no time, the splash rests for 1000 ms and then stays for two frames of
    // 16 ms, so it is gone at 1032 ms. The page is already there at 999 ms, hidden below it.
    void makesTheFirstPageBelowTheSplash()
    {
        Start start;
        const auto gate = start.begin();
        QCOMPARE(gate->content(), LaunchGate::Content::Nothing); // the window isn't there yet
        start.clock.advance(999ms);
        QCOMPARE(gate->content(), LaunchGate::Content::Application);
        QVERIFY(!gate->isOpen());
        start.clock.advance(1ms);
        QVERIFY(gate->isOpen());
        QVERIFY(gate->isSplashVisible());
        start.clock.advance(32ms);
        QVERIFY(!gate->isSplashVisible());
        QCOMPARE(start.deepLinkStarts, 1);
    }

    void opensWithTheLanguageUntilAllIsSettled_data()
    {
        QTest::addColumn<QStringList>("stored");
        QTest::addColumn<bool>("available");
        QTest::addColumn<QString>("route");
        const QStringList both = {"terms_accepted", "app_language_selected"};
        QTest::newRow("first run") << QStringList() << true << "/language";
        QTest::newRow("no terms") << QStringList("app_language_selected") << true << "/language";
        QTest::newRow("no language") << QStringList("terms_accepted") << true << "/language";
        QTest::newRow("settled") << both << true << Navigator::home;
        QTest::newRow("settings out of reach") << both << false << "/language";
    }

    void opensWithTheLanguageUntilAllIsSettled()
    {
        QFETCH(QStringList, stored);
        QFETCH(bool, available);
        Start start;
        for (const QString &flag : stored)
            start.preferences.write(flag, true);
        // Comes after the writing, so that the last row has both flags stored and yet out of
        // reach. It must open like a first run.
        start.preferences.available = available;
        const auto gate = start.begin();
        start.clock.advance(5s);
        QCOMPARE(gate->content(), LaunchGate::Content::Application);
        QTEST(gate->initialRoute(), "route");
    }

    void waitsForNobodyForLong()
    {
        Start start;
        // Ten minutes exceed each limit, so the start goes on by the limits alone: 700 + 800 +
        // 1000 + 2000 = 4500 ms. The version check has no share in that sum, since the splash
        // doesn't wait for it.
        start.versionCheck = start.rooms = start.cachedSettings = 10min;
        start.preferences.available = false;
        const auto gate = start.begin();
        // At most 0.7 s for the user's settings, 0.8 s for the service's, a second of rest and 2 s for the rooms. Then
        // two frames are drawn.
        start.clock.advance(4500ms + 32ms);
        QVERIFY(!gate->isSplashVisible());
    }

    void takesTheFirstDecisionOnly()
    {
        Start start;
        Eventual<bool> answer;
        // The captures of a coroutine lambda live in the function object and not in the
        // coroutine's frame, so that object has to exist until the answer has come.
        start.rejoin = [&]() -> Task<bool> { co_return co_await answer; };
        const auto gate = start.begin();
        start.clock.advance(9999ms);
        // The gate still waits for the room at 9999 ms. Two seconds later it has given up, rested
        // and drawn its frames, and the late answer must not change the route any more.
        QCOMPARE(gate->content(), LaunchGate::Content::Nothing);
        start.clock.advance(2s);
        QVERIFY(!gate->isSplashVisible());
        answer.set(true);
        QCOMPARE(gate->initialRoute(), "/language");

        Start resumed;
        resumed.rejoin = []() -> Task<bool> { co_return true; };
        const auto other = resumed.begin();
        // Here the answer is there at once: the transition page comes without a splash and without
        // any turn of the clock.
        QCOMPARE(other->initialRoute(), "/audio-transition");
        QVERIFY(!other->isSplashVisible());
    }

    void asksForAnUpdateAtAnyTime()
    {
        Start start;
        start.version = {.updateRequired = true,
                         .minVersion = "2.0.0",
                         .currentVersion = "1.5.0",
                         .updateUrl = {},
                         .updateMessage = {}};
        // Just within the time allowed. The application is on the screen at 5 s, and the demand
        // still replaces it at 6 s.
        start.versionCheck = 5999ms;
        auto gate = start.begin();
        start.clock.advance(5s);
        QCOMPARE(gate->content(), LaunchGate::Content::Application);
        start.clock.advance(1s);
        QCOMPARE(gate->content(), LaunchGate::Content::ForcedUpdate);
        QCOMPARE(gate->updateRequirement().minVersion, "2.0.0");

        start.versionCheck = 7s; // an answer that takes so long is ignored
        // The new gate is made and begun before the assignment destroys the old one, so for a
        // moment both share the clock and the navigator.
        gate = start.begin();
        start.clock.advance(10s);
        QCOMPARE(gate->content(), LaunchGate::Content::Application);
    }

    void checksAgainFromTheSplashRoute()
    {
        Start start;
        start.versionCheck = 3s;
        const auto gate = start.begin();
        for (const Clock::Duration check : {200ms, 3000ms, 60000ms}) {
            start.versionCheck = check;
            start.navigator.restart("/splash");
            gate->checkFromSplashRoute();
            // The checks of 0.2 s, 3 s and 60 s give 1 s, 3 s and 8 s. The type is spelled out
            // because clamp can't deduce one from arguments of different duration types.
            const Clock::Duration expected = std::clamp<Clock::Duration>(check, 1s, 8s); // the splash stays so long
            start.clock.advance(expected - 1ms);
            QCOMPARE(start.navigator.route(), "/splash");
            start.clock.advance(1ms);
            // This way leads home although neither flag is stored, unlike the first route of a
            // launch.
            QCOMPARE(start.navigator.route(), Navigator::home);
        }
    }
};

QTEST_GUILESS_MAIN(LaunchTest)
#include "test_launch.moc"
