// The games beside the chat in the real web view, and what a hostile page can do there.
#include "WalkFixture.h"
#include "activities/Games.h"

#include <QTest>

using namespace std::chrono_literals;

// A test names tricks to the service, which the page then plays. The page reports each result by a
// request to /games/found, and found() reads these from the service's list, so a test sees what
// really happened inside the page. Reports arrive late: a test that expects nothing must first
// wait for something that comes after.
class GamePageTest : public WalkFixture
{
    Q_OBJECT

public:
    // Qt Test calls this before it makes the application, early enough for the web engine to see
    // the variables. It hides the fixture's own function and so must call it.
    static void initMain()
    {
        // Static, so that the folder lasts until the program ends. As a plain local it would be
        // deleted on return, and keepsItsScores needs it through several walks.
        static const QTemporaryDir scores;
        qputenv("XDG_DATA_HOME", scores.path().toUtf8());
        // With pretended devices, a microphone or camera that stays closed was refused, and not
        // just absent from the machine.
        qputenv("QTWEBENGINE_CHROMIUM_FLAGS", "--use-fake-device-for-media-stream");
        WalkFixture::initMain();
    }

private:
    // What the hostile page's tricks have reported.
    QStringList found(const QString &what)
    {
        QStringList all;
        const QJsonArray requests = m_service.control("GET", "requests?endpoint=/games/found")["requests"].toArray();
        for (const QJsonValue &request : requests) {
            if (request["query"]["what"] == what)
                all << request["query"]["got"].toString();
        }
        return all;
    }

    void openGames(Walk &walk, const QString &tricks, const Look &look = {})
    {
        // Before the games open, so that the page has its tricks when it loads.
        m_service.control("POST", "games", {{"tricks", tricks}});
        walk.startSignedIn(look);
        walk.enterRoom();
        Openers::present().open("games");
        walk.click(walk.text("room.drawer.games_title")); // once nothing moves any more
    }

    // Returns the games' window, which lies in the room beside the list of people.
    static QQuickItem *frame(const Walk &walk)
    {
        QQuickItem *item = walk.find(walk.text("room.drawer.games_title"));
        // The first item above the title that has this property is the window. The title must be
        // on show and the property must keep its name, or the search runs past the topmost item.
        while (!item->property("isDragged").isValid())
            item = item->parentItem();
        return item;
    }
    static QRect place(const Walk &walk) { return {frame(walk)->position().toPoint(), frame(walk)->size().toSize()}; }

    // Drags from a point in the games' window.
    static void drag(const Walk &walk, const QPoint &start, const QPoint &by)
    {
        // Worked out once, because the window moves under the pointer during the drag.
        const QPoint from = frame(walk)->mapToScene(start).toPoint();
        QQuickWindow *window = frame(walk)->window();
        QTest::mousePress(window, Qt::LeftButton, {}, from);
        // Goes there in ten small steps, as a hand would: 12 to the right gives 1, 2, 4 and so on
        // up to 12. With no distance at all, the whole becomes a click.
        for (int step = 1; step <= 10; ++step)
            QTest::mouseMove(window, from + by * step / 10);
        QTest::mouseRelease(window, Qt::LeftButton, {}, from + by);
    }
    void clickIntoPage(Walk &walk)
    {
        // A click before the page has drawn anything could be lost.
        walk.waitUntil([&] { return found("picture").contains("first-contentful-paint"); }, "the page's picture");
        drag(walk, {100, 250}, {});
    }

private Q_SLOTS:
    void showsGames_data() { addLooks(); }
    void showsGames()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        // Gives the room a hint that would like to show itself. It has to wait while the games are
        // large and may come once they are a bubble.
        m_service.control("POST", "wheel", {{"has_challenge", true}});
        openGames(walk, "", look);
        walk.waitUntil(
            [&] { return !m_service.control("GET", "requests?endpoint=/games/")["requests"].toArray().isEmpty(); },
            "the page");
        walk.waitUntil([] { return !EntryHints::present().talkChallenge()->text().isEmpty(); }, "the hint");
        // Time enough for the hint to appear, if it were going to.
        walk.clock.advance(10s);
        QVERIFY(!walk.find(walk.text("lucky_wheel.entry_hint_close"))); // it would lie on the games' bar
        walk.save("games");
        walk.click(walk.text("room.camera.fill_tooltip"));
        walk.see(walk.text("room.camera.window_tooltip"));
        walk.save("games-full");
        walk.click(walk.text("games.minimize"));
        walk.see(walk.text("games.restore"));
        walk.see(walk.text("lucky_wheel.entry_hint_close"));
        walk.save("games-bubble");
        walk.click(walk.text("games.restore"));
        walk.see(walk.text("room.camera.window_tooltip"));
        walk.click(walk.text("common.close"));
        walk.seeNoMore(walk.text("room.drawer.games_title"));
    }

    void canBeMovedAndResizedButNotLost()
    {
        Walk walk(m_service);
        openGames(walk, "");
        // The room's size is reckoned back from this: a window of 950 by 680 means a room of 1000
        // by 800. The first drag must therefore come after it.
        const QRect first = place(walk);
        // The games open with these shares of the room's width and height.
        const QRect room(0, 0, qRound(first.width() / 0.95), qRound(first.height() / 0.85));
        QVERIFY((first.center() - room.center()).manhattanLength() <= 2);
        const QPoint bar(first.width() / 4, 20);
        const QPoint leftCorner(10, first.height() - 5);
        const QPoint rightCorner(first.width() - 10, first.height() - 5);

        drag(walk, bar, {12, 20});
        QCOMPARE(place(walk), first.translated(12, 20));
        drag(walk, rightCorner, {-100, -150});
        // The right corner moves only the right and lower edges.
        QCOMPARE(place(walk), first.translated(12, 20).adjusted(0, 0, -100, -150));
        // The window is 150 lower in height by now, so its corner lies that much higher. The left
        // edge goes 50 inwards while the right one stays, and the lower edge regains 10 of the
        // 150, which leaves 140.
        drag(walk, leftCorner - QPoint(0, 150), {50, 10});
        QCOMPARE(place(walk), first.translated(12, 20).adjusted(50, 0, -100, -140));
        // Far more than the room has, so the window must stop by itself, two pixels from the
        // edges.
        drag(walk, bar, {2000, 2000});
        QCOMPARE(place(walk).bottomRight(), room.bottomRight() - QPoint(2, 2));
        drag(walk, bar, {-2000, -2000});
        QCOMPARE(place(walk).topLeft(), QPoint(2, 2));
    }

    void restsWhileNobodySeesIt()
    {
        Walk walk(m_service);
        openGames(walk, "work");
        walk.waitUntil([&] { return !found("loaded").isEmpty(); }, "the page");
        QQuickWindow *window = frame(walk)->window();
        const QList<QQuickItem *> items = frame(walk)->findChildren<QQuickItem *>();
        const auto page = std::find_if(items.begin(), items.end(),
                                       [](QQuickItem *item) { return item->inherits("QQuickWebEngineView"); });
        QVERIFY(page != items.end());
        constexpr int frozen = 1; // WebEngineView.LifecycleState.Frozen
        const auto isFrozen = [&] { return (*page)->property("lifecycleState").toInt() == frozen; };

        walk.click(walk.text("games.minimize"));
        // The page is put to rest some time after the click, so the state is awaited and not read
        // at once.
        walk.waitUntil(isFrozen, "the game to rest");
        walk.click(walk.text("games.restore"));
        walk.waitUntil([&] { return !isFrozen(); }, "the game to go on");
        window->showMinimized();
        walk.waitUntil(isFrozen, "the game to rest with the window");
        window->showNormal();
        walk.waitUntil([&] { return !isFrozen(); }, "the game to go on");
    }

    void keepsItsScores()
    {
        // Each round is a new walk over the same folder. The page counts its visits in its own
        // storage, so "2" and "3" come only if the count has outlived the walk before.
        for (const QString visits : {"1", "2", "3"}) {
            Walk walk(m_service);
            openGames(walk, "remember");
            walk.waitUntil([&] { return found("visits").contains(visits); }, "visit " + visits);
        }
    }

    void forgetsWhoSignsOut()
    {
        Walk walk(m_service);
        openGames(walk, "remember");
        // Only the number of reports matters here, as the first player may have visits left from
        // an earlier test. The second must begin at 1.
        walk.waitUntil([&] { return found("visits").size() == 1; }, "the first player");
        walk.changeAccount("omar");
        walk.enterRoom("عمر");
        Openers::present().open("games");
        walk.waitUntil([&] { return found("visits").size() == 2; }, "the second player");
        QCOMPARE(found("visits").last(), "1");
    }

    void hearsOnlyWhatIsTypedIntoIt()
    {
        Walk walk(m_service);
        openGames(walk, "keys,reload");
        walk.waitUntil([&] { return !found("loaded").isEmpty(); }, "the page");
        const qsizetype before = found("loaded").size();
        walk.type("Between you and me");
        // One reload may have been under way when he began to type; the second has surely begun
        // later. With one load before, this waits for the third.
        walk.waitUntil([&] { return found("loaded").size() > before + 1; }, "the page to reload");
        walk.type(", and nobody else");
        walk.click(walk.text("chat.mic.ask"));
        walk.seeNoMore(walk.text("chat.mic.ask"));
        walk.press(Qt::Key_Return);
        walk.see("Between you and me, and nobody else");
        QCOMPARE(found("key"), QStringList());
    }

    // Keys that the page doesn't use must not reach other parts of the program.
    void getsTheKeyboardByAClick()
    {
        Walk walk(m_service);
        openGames(walk, "keys");
        clickIntoPage(walk);
        walk.press(Qt::Key_A);
        walk.waitUntil([&] { return found("key").contains("a"); }, "the key");
        walk.click(walk.text("games.minimize"));
        walk.see(walk.text("games.restore"));
        walk.press(Qt::Key_B);
        walk.see("b");
        // The page must have had the first key and not the second, which went to the chat.
        QCOMPARE(found("key"), QStringList("a"));
    }

    // What he had begun to write to a member who takes no private messages reaches nobody, until he clicks somewhere.
    void getsTheKeyboardAfterARefusal()
    {
        Walk walk(m_service);
        openGames(walk, "keys");
        clickIntoPage(walk);
        // Holds the dialog's task while the test goes on. It is declared after the walk and so
        // ends before it.
        Scope flow;
        flow.run([]() -> Task<> { co_await Dialogs::present().showAppDialog("NoPrivateChatDialog"); });
        walk.see(walk.text("common.ok"));
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text("common.ok"));
        walk.press(Qt::Key_A);
        clickIntoPage(walk);
        walk.press(Qt::Key_B);
        // The keys come in order, so once b is reported, an a that had reached the page would be
        // in the list too.
        walk.waitUntil([&] { return found("key").contains("b"); }, "the key");
        QCOMPARE(found("key"), QStringList("b"));
    }

    void getsNothingWithoutAClick()
    {
        Walk walk(m_service);
        openGames(walk, "devices,windows,programs");
        for (const QString what : {"microphone", "camera", "screen", "place", "notifications", "clipboard"}) {
            // An answer is awaited first, since silence would not prove a refusal.
            walk.waitUntil([&] { return !found(what).isEmpty(); }, what);
            QVERIFY2(found(what) != QStringList("yes") && found(what) != QStringList("granted"), qPrintable(what));
        }
        // All three attempts must be over before the browser's list may be called empty.
        walk.waitUntil([&] { return found("window").size() == 3; }, "the windows");
        QCOMPARE(walk.browser.opened, QList<QUrl>());
    }

    void getsOneWindowForAClick()
    {
        Walk walk(m_service);
        openGames(walk, "clicks");
        clickIntoPage(walk);
        // The page reports when it is through with its attempts, so that the count below isn't
        // taken too early.
        walk.waitUntil([&] { return !found("programs").isEmpty(); }, "the click");
        walk.waitUntil([&] { return !walk.browser.opened.isEmpty(); }, "the browser");
        QCOMPARE(walk.browser.opened.size(), 1);
        QCOMPARE(walk.browser.opened[0].path(), "/games/");
    }

    void asksWhoPlays()
    {
        Walk walk(m_service);
        openGames(walk, "questions");
        walk.see("What is your name?");
        walk.click("Player 1");
        // The question comes with "Player 1" filled in. The 7 goes behind it and gives "Player
        // 17".
        walk.press(Qt::Key_End);
        walk.type("7");
        walk.press(Qt::Key_Return);
        walk.see("Shall we play again?");
        // Escape answers the page's question with no, which it reports as "false".
        walk.press(Qt::Key_Escape);
        walk.waitUntil([&] { return found("again") == QStringList("false"); }, "the answers");
        QCOMPARE(found("name"), QStringList("Player 17"));
    }

    void asksInItsOwnPlace()
    {
        Walk walk(m_service);
        openGames(walk, "alerts");
        walk.see("You have won! ");
        // The alert must leave the keyboard to the chat. The page puts up another as soon as the
        // first is confirmed, and the games can be closed all the same.
        walk.type("Not my phone");
        walk.click(walk.text("common.ok"));
        walk.see("You have won! ");
        walk.save("games-alert");
        walk.press(Qt::Key_Return);
        walk.see("Not my phone");
        walk.click(walk.text("common.close"));
        walk.seeNoMore(walk.text("room.drawer.games_title"));
    }

    void endsAlone()
    {
        Walk walk(m_service);
        openGames(walk, "end");
        walk.see(walk.text("games.load_failed"));
        walk.save("games-failed");
        // Changed before the retry, so that the page which loads then is one that stays.
        m_service.control("POST", "games", {{"tricks", "keys"}});
        walk.click(walk.text("common.retry"));
        walk.seeNoMore(walk.text("games.load_failed"));
        walk.waitUntil([&] { return !found("loaded").isEmpty(); }, "the page");
    }
};

QTEST_MAIN(GamePageTest)
#include "test_game_page.moc"
