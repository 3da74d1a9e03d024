// The games' panel without its web page: its sizes, and which addresses its pages may open.
#include "activities/Games.h"
#include "base/Assets.h"
#include "support/Browser.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>

// A world enters a room as soon as it is made, and a test then opens the panel by the name "games"
// or calls the panel itself. The outcome shows in two places: the panel's flags for open,
// maximized and minimized, and the list of addresses the test's browser was given. The members
// depend on one another in the order of their declaration, since the links take the browser and
// the panel takes the links.
struct GamesWorld : RoomWorld {
    explicit GamesWorld(bool hasWebView = true) : games(ui, preferences, room, addresses, links, hasWebView)
    {
        enter();
    }

    Browser browser;
    ExternalLinks links{browser};
    Games games;
};

class GamesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // back() returns whether it had a step to undo. A maximized panel first takes its normal size,
    // then is minimized, then closed; after that the call returns false, as it did before the
    // opening.
    void goesBackStepByStep()
    {
        GamesWorld world;
        QVERIFY(!world.games.back());
        world.openers.open("games");
        world.games.toggleMaximized();
        QVERIFY(world.games.back());
        QVERIFY(world.games.isOpen() && !world.games.isMaximized() && !world.games.isMinimized());
        QVERIFY(world.games.back());
        QVERIFY(world.games.isOpen() && world.games.isMinimized());
        QVERIFY(world.games.back());
        QVERIFY(!world.games.isOpen());
        QVERIFY(!world.games.back());
    }

    void comesBackAsItWas()
    {
        GamesWorld world;
        world.openers.open("games");
        world.games.toggleMaximized();
        world.games.minimizeGamesPanel();
        world.openers.open("games");
        QVERIFY(world.games.isMaximized() && !world.games.isMinimized());
        world.room.leaveRoom();
        QVERIFY(!world.games.isOpen());
    }

    void opensInTheBrowserWithoutAWebView()
    {
        GamesWorld world(false);
        world.openers.open("games");
        QVERIFY(!world.games.isOpen());
        // The address holds the clock's milliseconds, so asking for it again gives an equal one
        // only while the world's clock stands still.
        QCOMPARE(world.browser.opened, QList{world.games.gameUrlWithCacheBuster()});
        QCOMPARE(world.browser.opened[0],
                 QUrl("https://tavu.example/games/?_t=" + QString::number(world.clock.msSinceEpoch())));
    }

    void knowsWhoseWindowAPageWants_data()
    {
        QTest::addColumn<QString>("address");
        QTest::addColumn<bool>("isShownHere");
        QTest::addColumn<bool>("isShownInBrowser");
        QTest::newRow("the service's") << "https://tavu.example/games/chess?level=2" << true << false;
        QTest::newRow("another's") << "https://games.example/" << false << true;
        // What stands before the @ is user information, so the host here is games.example.
        QTest::newRow("one that looks like the service's") << "https://tavu.example@games.example/" << false << true;
        QTest::newRow("a program") << "tavu://tavu.example/1000" << false << false;
        QTest::newRow("a file") << "file:///etc/passwd" << false << false;
        QTest::newRow("none yet") << "about:blank" << false << false;
    }
    void knowsWhoseWindowAPageWants()
    {
        QFETCH(QString, address);
        GamesWorld world;
        // A false return covers two cases, a page handed to the browser and one that is dropped,
        // so the browser's list is checked as well.
        QTEST(world.games.openWindow(QUrl(address)), "isShownHere");
        QTEST(!world.browser.opened.isEmpty(), "isShownInBrowser");
    }
};

QTEST_GUILESS_MAIN(GamesTest)
#include "test_games.moc"
