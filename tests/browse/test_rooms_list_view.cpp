#include "RoomsWindow.h"

using namespace std::chrono_literals;

class RoomsListViewTest : public QObject
{
    Q_OBJECT

private:
    static QQuickItem *listOf(const RoomsWindow &window)
    {
        return window.views("RoomListView").value(0);
    }

    static qint64 firstRoom(const RoomsWindow &window)
    {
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
        QVERIFY(window.view.activeFocusItem());
        QTest::keyClick(&window.view, Qt::Key_1);
        QTest::keyClick(&window.view, Qt::Key_7);
        window.clock.advance(1s);
        QTRY_COMPARE(firstRoom(window), 17);
        QCOMPARE(window.views("RoomSegmentSwitcher").size(), 0);
        QVERIFY(window.tabs.handleRoomsListBack());
        QTRY_COMPARE(window.views("RoomSearchBar").size(), 0);
        QCOMPARE(listOf(window)->property("contentY").toInt(), 500); // where he was
    }

    void keepsFewRowsAlive()
    {
        RoomsWindow window(5000);
        window.service.latency = 1ms;
        window.clock.advance(10s);
        QCOMPARE(window.directory.rooms().size(), 5000);
        window.tabs.chooseAllCountries();
        QTRY_VERIFY(listOf(window));
        QQuickItem *list = listOf(window);
        const double screen = list->height();
        for (int place = 0; place < 5000 * 96; place += 40'000) {
            list->setProperty("contentY", place);
            QTest::qWait(10);
            const double rows = double(window.views("RoomCard").size()) * 96;
            QVERIFY(rows >= screen - 96);
            QVERIFY(rows <= 3 * screen);
        }
    }
};

QTEST_MAIN(RoomsListViewTest)
#include "test_rooms_list_view.moc"
