/*
 * Checks how the room directory loads its pages, keeps the finished list in the preferences, and
 * recovers from failures. Each test builds its own RoomsFixture, triggers a load and moves the
 * clock; an answer takes 100 ms unless a test changes that, so the advances decide which page is
 * under way when something happens. The tests then compare the rooms, the loading and error states
 * and the page numbers the service was asked for. Reading those numbers also clears them, so each
 * check covers only the time since the last one.
 */
#include "RoomsFixture.h"

using namespace std::chrono_literals;

class RoomDirectoryTest : public QObject
{
    Q_OBJECT

private:
    // Takes every room in the order of the service, so a comparison with the service's own list
    // finds missing, extra and misplaced rooms.
    static QList<RoomSummary> roomsOf(RoomsFixture &list)
    {
        QList<RoomSummary> rooms;
        for (const auto &room : list.directory.rooms().some([](const auto &) { return true; }, RoomOrder::AsListed))
            rooms << room->summary;
        return rooms;
    }

private Q_SLOTS:
    void loadsPageAfterPageAndKeepsTheListOnce()
    {
        RoomsFixture list(95);
        list.directory.refreshRoomsList();
        QVERIFY(list.directory.isLoading());
        // Pages 1 and 2 arrived at 100 and 200 ms, and page 3 is under way. Only the wait for the
        // first page counts as loading.
        list.clock.advance(250ms);
        QVERIFY(!list.directory.isLoading());
        QCOMPARE(list.directory.rooms().size(), 60);
        // An unfinished list isn't kept; that waits for the last of the four pages.
        QVERIFY(list.preferences.values.isEmpty());
        list.clock.advance(1s);
        QCOMPARE(list.directory.rooms().size(), 95);
        QCOMPARE(list.service.takeAskedPages(), QList<int>({1, 2, 3, 4}));
        // The manual clock doesn't drive the writing, so this waits in real time with the event
        // loop running.
        QTRY_VERIFY(list.preferences.values.contains("room_list_cache_v2"));

        list.clock.advance(3s);
        list.directory.refreshRoomsList(); // does nothing, as the list was just loaded
        QVERIFY(list.service.takeAskedPages().isEmpty());
    }

    void losesNoPageWhenRefreshedWhilePaging()
    {
        RoomsFixture list(95);
        list.directory.refreshRoomsList();
        list.clock.advance(250ms);
        // All later rooms move up by one. Going on with page 3 would start at room 62 and lose
        // room 61, so the refresh has to begin again at page 1.
        list.service.rooms.removeFirst();
        list.directory.refreshRoomsList(RoomDirectory::Force);
        QCOMPARE(list.directory.rooms().size(), 60); // the known rooms stay
        list.clock.advance(250ms);
        // The new pages 1 and 2 bring rooms 2 to 61. Room 1 is still there, as rooms are dropped
        // only when the new list is complete.
        QCOMPARE(list.directory.rooms().size(), 61);
        list.clock.advance(1s);
        // The first page 3 was asked for at 200 ms and given up at 250 ms; the new round asks for
        // all four pages.
        QCOMPARE(list.service.takeAskedPages(), QList<int>({1, 2, 3, 1, 2, 3, 4}));
        QCOMPARE(roomsOf(list), list.service.rooms);
    }

    void showsTheKeptListAtTheNextStart()
    {
        RoomsFixture before(40);
        before.directory.refreshRoomsList();
        before.clock.advance(1s);
        QTRY_VERIFY(!before.preferences.values.isEmpty());

        RoomsFixture now;
        now.preferences.values = before.preferences.values;
        // The service can't help, so the rooms compared below can only come from the preferences.
        // They are there before the clock moves.
        now.service.fault = [] { return ScriptedHttp::fail(Failure::Offline); };
        now.tabs.startRoomsListPage();
        QCOMPARE(roomsOf(now), before.service.rooms);
        QCOMPARE(now.directory.figures(), before.directory.figures());
        now.clock.advance(10s);
        QCOMPARE(now.directory.loadErrorKind(), "network_error");
        QCOMPARE(now.directory.rooms().size(), 40);
    }

    void loadsAnewWhenTheKeptListIsDamaged()
    {
        RoomsFixture list(5);
        // The room number is text instead of a number. Such a list counts as none at all, and the
        // service is asked.
        list.preferences.values["room_list_cache_v2"] = R"({"rooms": [{"room_number": "7"}]})";
        list.directory.refreshRoomsList();
        QVERIFY(list.directory.isLoading());
        list.clock.advance(1s);
        QCOMPARE(list.directory.rooms().size(), 5);
    }

    void bringsTheRoomsBackWhenStartingOverFails()
    {
        RoomsFixture list(40);
        list.directory.refreshRoomsList();
        list.clock.advance(1s);
        list.service.fault = [] { return ScriptedHttp::json({{"error", "rate_limited"}}, 429); };
        list.directory.refreshRoomsList(RoomDirectory::Reset);
        // Starting over shows the loading state although 40 rooms were known; the failure below
        // brings those back.
        QVERIFY(list.directory.isLoading());
        list.clock.advance(1s);
        QVERIFY(!list.directory.isLoading());
        QCOMPARE(list.directory.loadErrorKind(), "rate_limited");
        QCOMPARE(list.directory.rooms().size(), 40);

        list.service.fault = {};
        list.service.takeAskedPages();
        list.directory.retryRoomsAfterRateLimit();
        QVERIFY(list.directory.loadErrorKind().isEmpty());
        // The retry clears the error at once, but the request itself waits: none in these 29 s,
        // both pages in the 2 s after them.
        list.clock.advance(29s);
        QVERIFY(list.service.takeAskedPages().isEmpty());
        list.clock.advance(2s);
        QCOMPARE(list.service.takeAskedPages(), QList<int>({1, 2}));
    }

    void goesOnWhereThePagingFailed()
    {
        RoomsFixture list(95);
        list.directory.refreshRoomsList();
        list.clock.advance(150ms);
        // Page 1 has arrived and page 2 is under way, so the fault hits page 2.
        list.service.fault = [] { return ScriptedHttp::json({}, 500); };
        list.clock.advance(1s);
        QCOMPARE(list.directory.rooms().size(), 30);
        // A later page that fails is no load error, as there are rooms to show.
        QVERIFY(list.directory.loadErrorKind().isEmpty());
        list.service.fault = {};
        list.service.takeAskedPages();
        list.directory.loadMoreRooms();
        list.directory.loadMoreRooms(); // does nothing, as the next page is already being loaded
        list.clock.advance(1s);
        // The loading goes on with page 2, the one that failed, and doesn't ask for page 1 again.
        QCOMPARE(list.service.takeAskedPages(), QList<int>({2, 3, 4}));
        QCOMPARE(roomsOf(list), list.service.rooms);
    }

    void stopsWhenTheServiceRepeatsAPage()
    {
        RoomsFixture list(40);
        list.service.repeatsTheLastPage = true;
        list.directory.refreshRoomsList();
        // Page 3 brings rooms 31 to 40 a second time and still promises more. A page without a new
        // room ends the paging, and the long wait shows that no retry follows.
        list.clock.advance(30s);
        QCOMPARE(list.service.takeAskedPages(), QList<int>({1, 2, 3}));
        QCOMPARE(list.directory.rooms().size(), 40);
        QVERIFY(!list.directory.isLoadingMore() && !list.directory.isIncomplete());
    }

    void triesAgainUntilTheServiceAnswers()
    {
        RoomsFixture list(95);
        const auto breakDown = [&](bool isDown) {
            list.service.fault = {};
            if (isDown)
                list.service.fault = [] { return ScriptedHttp::json({}, 500); };
        };
        // Forgets the earlier requests first, so only those made while the clock moves are
        // counted.
        const auto triesWithin = [&](Clock::Duration time) {
            list.service.takeAskedPages();
            list.clock.advance(time);
            return list.service.takeAskedPages().size();
        };
        breakDown(true);
        list.directory.refreshRoomsList();
        list.clock.advance(1s);
        QCOMPARE(list.directory.loadErrorKind(), "http_error");
        // The tries come about 5, 15, 25, 35, 45 and 55 s after the first failure; the next one
        // would be later than this minute.
        QCOMPARE(triesWithin(60s), 6); // after 5 s, then each 10 s
        QCOMPARE(list.directory.loadErrorKind(), "http_error");
        QVERIFY(!list.directory.isLoading()); // the reason is shown in place of "loading"
        breakDown(false);
        list.clock.advance(10s);
        QVERIFY(list.directory.loadErrorKind().isEmpty());
        QCOMPARE(list.directory.rooms().size(), 95);

        // When a later page fails, the rooms stay, and the rest is loaded without a click.
        list.directory.refreshRoomsList(RoomDirectory::Reset);
        list.clock.advance(150ms);
        breakDown(true);
        list.clock.advance(1s);
        QVERIFY(list.directory.isIncomplete());
        breakDown(false);
        // The retry asks for pages 2, 3 and 4 only, as page 1 was already loaded.
        QCOMPARE(triesWithin(10s), 3);
        QVERIFY(!list.directory.isIncomplete());
        QCOMPARE(list.directory.rooms().size(), 95);

        // A service that has too many requests isn't asked for half a minute, as the user is told.
        list.service.fault = [] { return ScriptedHttp::json({{"error", "rate_limited"}}, 429); };
        list.directory.refreshRoomsList(RoomDirectory::Force);
        list.clock.advance(150ms);
        QCOMPARE(triesWithin(29s), 0);
        list.directory.setShown(true);
        // The refusal came at 100 ms, so its half minute ends at about 30.1 s, within the window
        // from 29.15 to 31.15 s.
        QCOMPARE(triesWithin(2s), 1);
        breakDown(false);
        // That try was refused as well, so another half minute has to pass before the service is
        // free to be asked.
        list.clock.advance(40s);
        list.service.takeAskedPages();
        list.directory.refreshRoomsList(RoomDirectory::IfOld); // it is asked again as before
        // Four pages are loaded, but page 1 is asked for at once by the refresh, and triesWithin()
        // forgets it before counting.
        QCOMPARE(triesWithin(1s), 3);
    }

    void saysThatTheServiceIsSilent()
    {
        RoomsFixture list(5);
        list.service.latency = 10s;
        list.directory.refreshRoomsList();
        // The answer comes after 10 s. The list counts as slow from 8 s on, and the answer ends
        // that.
        list.clock.advance(7s);
        QVERIFY(!list.directory.isSlow());
        list.clock.advance(1s);
        QVERIFY(list.directory.isSlow());
        list.clock.advance(2s);
        QVERIFY(!list.directory.isSlow());
    }

    void looksAgainWhenSomebodyComesBack()
    {
        RoomsFixture list(5);
        list.directory.setShown(true);
        list.clock.advance(1s);
        list.directory.setShown(false);
        list.service.rooms[0].onlineCount = 7;
        list.directory.setShown(true); // at once
        list.clock.advance(1s);
        // Hiding and showing the list within a moment asks for nothing new; the one request is the
        // first load.
        QCOMPARE(list.service.takeAskedPages(), QList<int>({1}));
        list.directory.setShown(false);
        list.clock.advance(60min);
        QVERIFY(list.service.takeAskedPages().isEmpty());
        list.directory.setShown(true);
        list.clock.advance(1s);
        QCOMPARE(list.directory.rooms().find(1)->summary.onlineCount, 7);

        // While the list isn't in sight, it isn't loaded again either.
        list.service.fault = [] { return ScriptedHttp::json({}, 500); };
        list.directory.refreshRoomsList(RoomDirectory::Force);
        list.directory.setShown(false);
        list.clock.advance(60min);
        // One request came from showing the list again and one from the forced refresh. The
        // failure of the latter leads to no retry during the hour out of sight.
        QCOMPARE(list.service.takeAskedPages().size(), 2);
        list.service.fault = {};
        list.directory.setShown(true);
        list.clock.advance(1s);
        QVERIFY(list.directory.loadErrorKind().isEmpty());
        QCOMPARE(list.service.takeAskedPages(), QList<int>({1}));
    }

    void prefetchesTheFirstPageForTheHomeScreen()
    {
        RoomsFixture list(40);
        bool isReady = false;
        // Declared after what its task refers to, so it ends first.
        Scope start;
        start.run([&]() -> Task<> {
            co_await list.directory.prefetchRoomList();
            isReady = true;
        });
        list.clock.advance(50ms);
        list.tabs.startRoomsListPage(); // waits for the same answer
        list.clock.advance(60ms);
        QVERIFY(isReady);
        list.clock.advance(1s);
        // Page 1 is asked for once, although the prefetch and the opened list both waited for it.
        // The prefetch is over with that page, before page 2 arrives.
        QCOMPARE(list.service.takeAskedPages(), QList<int>({1, 2}));
    }

    void completesARoomOfWhichLittleIsKnown()
    {
        RoomsFixture list;
        list.service.rooms = {{.roomNumber = 7, .roomName = "مجلس", .roomImageUrl = "https://a/b", .onlineCount = 17}};
        list.directory.refreshRoomsList();
        list.clock.advance(1s);
        const RoomSummary room =
            list.directory.enrichRoomFromCache({.roomNumber = 7, .roomName = "From a link", .premium = 1});
        // What the given room already says wins over the directory: the name and premium stay,
        // while the missing picture and online count are filled in.
        QCOMPARE(room.roomName, "From a link");
        QCOMPARE(room.roomImageUrl, "https://a/b");
        QCOMPARE(room.onlineCount, 17);
        QVERIFY(room.isPremium());
        // A room that the directory doesn't know comes back unchanged.
        QCOMPARE(list.directory.enrichRoomFromCache({.roomNumber = 8}), RoomSummary{.roomNumber = 8});
    }
};

QTEST_GUILESS_MAIN(RoomDirectoryTest)
#include "test_room_directory.moc"
