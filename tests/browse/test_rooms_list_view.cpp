/*
 * Tests the rooms list in a real window: which rooms it shows, and how it answers to keys, mouse
 * and scrolling. Two kinds of time are at work. The window's scripted clock drives requests and
 * delays, while the views need real time to build and animate, so checks that depend on them use
 * the QTRY macros or wait. Tests first advance the clock to have rooms, then choose a segment, and
 * then look for cards by the name of their type.
 */
#include "RoomsWindow.h"

using namespace std::chrono_literals;

class RoomsListViewTest : public QObject
{
    Q_OBJECT

private:
    // Gives null while no list is there, so that callers can wait for it with QTRY_VERIFY.
    static QQuickItem *listOf(const RoomsWindow &window) { return window.views("RoomListView").value(0); }

    static qint64 firstRoom(const RoomsWindow &window)
    {
        // Takes the card nearest the top of the scene instead of relying on the order in which
        // views() gives them. Without a card the result is 0, which is no room's number, so
        // QTRY_COMPARE goes on waiting.
        QQuickItem *first = nullptr;
        for (QQuickItem *card : window.views("RoomCard")) {
            if (!first || card->mapToScene({}).y() < first->mapToScene({}).y())
                first = card;
        }
        return first ? first->property("room").value<RoomSummary>().roomNumber : 0;
    }

private Q_SLOTS:
    void followsTheChosenSegment()
    {
        RoomsWindow window(40);
        window.service.rooms[20].premium = 1;
        window.favorites.toggleFavoriteRoom(30);
        window.clock.advance(1s);
        QTRY_COMPARE(firstRoom(window), 21);
        window.tabs.selectRoomListSegment(RoomListSegment::Favorites);
        QTRY_COMPARE(firstRoom(window), 30);
        QTRY_COMPARE(window.views("RoomListView").size(), 1); // the other page is out of sight
        window.tabs.selectRoomListSegment(RoomListSegment::Countries);
        QTRY_COMPARE(window.views("CountryCard").size(), 2);
        window.tabs.chooseAllCountries();
        QTRY_COMPARE(firstRoom(window), 1);
    }

    void opensAndLeavesTheSearch()
    {
        RoomsWindow window(40);
        window.clock.advance(1s);
        window.tabs.chooseAllCountries();
        QTRY_VERIFY(listOf(window));
        listOf(window)->setProperty("contentY", 500);
        window.search.applyRoomSearchQuery();
        QTRY_COMPARE(window.views("RoomSearchBar").size(), 1);
        // Key events go to the item with the focus. The search must have taken it by itself, as
        // nothing is clicked here before typing.
        QVERIFY(window.view.activeFocusItem());
        QTest::keyClick(&window.view, Qt::Key_1);
        QTest::keyClick(&window.view, Qt::Key_7);
        window.clock.advance(1s);
        QTRY_COMPARE(firstRoom(window), 17);
        QCOMPARE(window.views("RoomSegmentSwitcher").size(), 0);
        QVERIFY(window.tabs.handleRoomsListBack());
        QTRY_COMPARE(window.views("RoomSearchBar").size(), 0);
        QCOMPARE(listOf(window)->property("contentY").toInt(), 500); // the list is where he had scrolled to
    }

    void goesThroughTheRoomsByArrowKeys()
    {
        RoomsWindow window(40); // two beside each other
        window.clock.advance(1s);
        window.tabs.chooseAllCountries();
        QTRY_VERIFY(listOf(window));
        const auto roomWithKeyboard = [&]() -> qint64 {
            const QQuickItem *item = window.view.activeFocusItem();
            // An item can have the focus without showing it. `visualFocus` holds only when the
            // keyboard brought it there, and otherwise the result is 0.
            const bool isSeen = item && item->property("visualFocus").toBool();
            return isSeen ? item->property("room").value<RoomSummary>().roomNumber : 0;
        };
        while (roomWithKeyboard() != 1)
            QTest::keyClick(&window.view, Qt::Key_Tab);
        const auto after = [&](Qt::Key key) {
            QTest::keyClick(&window.view, key);
            return roomWithKeyboard();
        };
        // The rows are 1 2, 3 4, 5 6 and so on, with the lower number on the right. From 1 this
        // path goes to 3, 4, 6, 5, 3 and back to 1, where another step up has no effect.
        QCOMPARE(after(Qt::Key_Down), 3);
        QCOMPARE(after(Qt::Key_Left), 4); // in Arabic the left arrow leads to the next card
        QCOMPARE(after(Qt::Key_Down), 6);
        QCOMPARE(after(Qt::Key_Right), 5);
        QCOMPARE(after(Qt::Key_Up), 3);
        QCOMPARE(after(Qt::Key_Up), 1);
        QCOMPARE(after(Qt::Key_Up), 1);
        // 40 rooms make 20 rows. The focus stays in the column of room 1, so row 1 gives room 3
        // and the last step, row 19, gives room 39.
        for (int row = 1; row < 20; ++row)
            QCOMPARE(after(Qt::Key_Down), 2 * row + 1); // the list scrolls along
    }

    void givesAStarBackWithTheNextClick()
    {
        RoomsWindow window(5, {800, 600});
        window.favorites.toggleFavoriteRoom(1);
        window.favorites.toggleFavoriteRoom(2);
        window.clock.advance(1s);
        window.tabs.selectRoomListSegment(RoomListSegment::Favorites);
        QTRY_COMPARE(firstRoom(window), 1);
        const auto placeOf = [&](qint64 room) {
            for (const QQuickItem *card : window.views("RoomCard")) {
                if (card->property("room").value<RoomSummary>().roomNumber == room)
                    return card->mapToScene({});
            }
            // A card that is not there gives (0, 0), which differs from `first`, so the
            // comparisons fail or go on waiting.
            return QPointF();
        };
        const QPointF first(20, 80);
        QTRY_COMPARE(placeOf(1), first); // the page has finished sliding in
        const QPointF star = first + QPointF(760 - 12 - 25, 25); // near the end of the card, which is 760 pixels wide
        const auto click = [&](int time) {
            const auto mouse = [&](QEvent::Type type, Qt::MouseButtons held) {
                // Sends the event with a time of its own, because the gap between two clicks
                // matters here and must not depend on how fast the test runs.
                qt_handleMouseEvent(&window.view, star, star, held, Qt::LeftButton, type, {}, time);
            };
            mouse(QEvent::MouseButtonPress, Qt::LeftButton);
            mouse(QEvent::MouseButtonRelease, {});
        };
        for (const int away : {3, 2, 1, 0}) // rows hold still only for a pointer that has moved
            QTest::mouseMove(&window.view, star.toPoint() + QPoint(away, 0));
        click(1'000'000);
        QCOMPARE(window.favorites.roomNumbers().size(), 1);
        QCOMPARE(placeOf(1), first); // it stays while the pointer is there
        // Only 100 ms after the first click, close enough to pass for a double click. It must
        // still count as a click of its own and give the star back.
        click(1'000'100);
        QCOMPARE(window.favorites.roomNumbers().size(), 2);
        click(1'001'000);
        QCOMPARE(window.favorites.roomNumbers().size(), 1);
        QTest::mouseMove(&window.view, {400, 590});
        // The pointer ends at y = 10, above the first card at y = 80. Only now may room 1 leave
        // the list and room 2 move up to its place.
        QTest::mouseMove(&window.view, {400, 10});
        QTRY_COMPARE(placeOf(2), first);
    }

    void keepsFewRowsAlive()
    {
        RoomsWindow window(5000);
        // The pages come one after another, so a short latency lets 5000 rooms arrive within the
        // 10 s of the scripted clock.
        window.service.latency = 1ms;
        window.clock.advance(10s);
        QCOMPARE(window.directory.rooms().size(), 5000);
        window.tabs.chooseAllCountries();
        QTRY_VERIFY(listOf(window));
        QQuickItem *list = listOf(window);
        const double screen = list->height();
        // 2500 rows are 240,000 pixels high, so this looks at six places, from 0 to 200,000.
        for (int place = 0; place < 2500 * 96; place += 40'000) { // a row is 96 pixels high
            list->setProperty("contentY", place);
            // Real time, in which the view makes the cards for the new place and drops the old
            // ones.
            QTest::qWait(10);
            const double rows = double(window.views("RoomCard").size()) / 2 * 96; // two beside each other
            // With a list 768 pixels high, which is 8 rows, between 7 and 24 rows may exist, that
            // is 14 to 48 cards. Fewer would leave a gap on the screen, and more would mean that
            // cards pile up while scrolling.
            QVERIFY(rows >= screen - 96);
            QVERIFY(rows <= 3 * screen);
        }
    }
};

QTEST_MAIN(RoomsListViewTest)
#include "test_rooms_list_view.moc"
