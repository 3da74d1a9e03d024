/*
 * Tests the room search: how names are compared, how known rooms are searched by name, and how
 * numbers are asked of the service. A scripted clock drives the delays, so a test states exactly
 * when a request may go out and when its answer is due. Each test with a fixture gives a query to
 * `search`, advances the clock, and then checks the body, the results and the requests that the
 * scripted service has recorded.
 */
#include "RoomsFixture.h"

#include "browse/SearchText.h"

using namespace std::chrono_literals;

class RoomSearchTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void matchesArabicSpellings_data()
    {
        QTest::addColumn<QString>("name");
        QTest::addColumn<QString>("query");
        QTest::addColumn<bool>("matches");
        QTest::newRow("hamza") << "قاعة الأصدقاء" << "الاصدقاء" << true;
        QTest::newRow("ta marbuta") << "قاعة الأصدقاء" << "قاعه" << true;
        QTest::newRow("across words") << "قاعة الأصدقاء" << "قاعةالأص" << true;
        QTest::newRow("marks") << "مُلْتَقى ٱلشُّعَراء" << "ملتقي الشعرا" << true;
        QTest::newRow("Persian letters") << "کافه ی شب" << "كافة ي" << true;
        QTest::newRow("hamza on letters") << "لؤلؤ وشاطئ" << "لولو وشاطي" << true;
        QTest::newRow("Latin") << "Room-Ālpha" << "roomālpha" << true;
        // Characters beyond 16 bits take two QChars each. The capital in the name and the small
        // letter in the query match only if case is folded for whole characters.
        QTest::newRow("beyond 16 bits") << "𝓐𐐀 قهوة" << "𐐨قهوه" << true;
        QTest::newRow("other") << "قاعة الأصدقاء" << "مجلس" << false;
        // The query has neither letters nor digits, so nothing is left to compare. An empty text
        // is part of any other, yet this must not match each room.
        QTest::newRow("no letters") << "قاعة - الأصدقاء" << " -! " << false;
    }
    void matchesArabicSpellings()
    {
        QFETCH(QString, name);
        QFETCH(QString, query);
        QTEST(roomNameMatches(normalizeSearchText(name), normalizeSearchText(query)), "matches");
    }

    void findsNamesAmongTheKnownRooms()
    {
        RoomsFixture list(31);
        // Index n holds room n + 1, so index 2 is room 3.
        list.service.rooms[2] = {.roomNumber = 3, .roomName = "قهوة الأحباب", .onlineCount = 300};
        list.service.rooms[3] = {.roomNumber = 4, .roomName = "قهوه", .premium = 1, .onlineCount = 5};
        list.service.rooms[4] = {.roomNumber = 5, .roomName = "القهوة", .premium = 1, .onlineCount = 40};
        list.service.rooms[30].roomName = "آخر قهوة";
        list.tabs.startRoomsListPage();
        list.search.applyRoomSearchQuery("قهوة");
        list.clock.advance(150ms);
        // Room 3 has 300 people online but comes after the premium rooms 5 and 4, and of those the
        // one with 40 online precedes the one with 5.
        QCOMPARE(numbers(*list.search.results()), QList<qint64>({5, 4, 3}));
        list.clock.advance(1s); // the second page
        QCOMPARE(numbers(*list.search.results()), QList<qint64>({5, 4, 31, 3}));
        // These are the two pages of the room list. Rooms found on the second page joined the
        // results without a new query.
        QCOMPARE(list.service.takeAskedPages(), QList<int>({1, 2}));
    }

    void asksTheServiceForNumbers()
    {
        RoomsFixture list(20);
        std::swap(list.service.rooms[6], list.service.rooms[16]); // room 17 now comes before room 7
        list.search.applyRoomSearchQuery();
        QCOMPARE(list.search.body(), RoomSearch::Prompt);
        list.search.onSearchTextChanged(" 7 ");
        QCOMPARE(list.search.body(), RoomSearch::Searching);
        // Typed text waits before it is sent: nothing has gone out after 449 ms. The spaces around
        // the 7 are gone from the request.
        list.clock.advance(449ms);
        QVERIFY(list.service.requests.isEmpty());
        list.clock.advance(1s);
        QCOMPARE(list.service.requests.last().value("search").toString(), "7");
        // The service lists 17 first because of the swap. The exact number must still lead the
        // rooms that merely contain it.
        QCOMPARE(numbers(*list.search.results()), QList<qint64>({7, 17}));
        QCOMPARE(list.search.body(), RoomSearch::Results);

        list.search.onSearchTextChanged("a"); // too short
        QCOMPARE(list.search.body(), RoomSearch::NoResults);
        list.clock.advance(1s);
        // Still the one request for "7": a text that is too short is answered without the service.
        QCOMPARE(list.service.requests.size(), 1);
        list.search.onSearchTextChanged(QString(50, '7')); // no room has such a number, nor any part of it is meant
        list.clock.advance(1s);
        QCOMPARE(list.search.body(), RoomSearch::NoResults);
        list.search.onSearchTextChanged("  ");
        QCOMPARE(list.search.body(), RoomSearch::Prompt);
    }

    // The second of two searches within half a second has to wait. Its result is the one that is shown.
    void delaysASearchThatComesTooSoon()
    {
        RoomsFixture list(20);
        list.service.latency = 2s;
        list.search.applyRoomSearchQuery("1");
        list.clock.advance(100ms);
        list.search.searchRooms("7");
        // The clock is now 450 ms past the first search, so the second is still held back. At 550
        // ms it has been sent.
        list.clock.advance(350ms);
        QCOMPARE(list.service.requests.size(), 1);
        list.clock.advance(100ms);
        QCOMPARE(list.service.requests.size(), 2);
        // This makes 2350 ms. The first answer was due at 2000 ms and must be ignored, while the
        // second, sent between 450 and 550 ms, takes its own 2 s.
        list.clock.advance(1800ms); // by now the first search would have been answered
        QCOMPARE(list.search.body(), RoomSearch::Searching);
        list.clock.advance(1s);
        QCOMPARE(numbers(*list.search.results()), QList<qint64>({7, 17}));
    }

    void tellsWhyItFailed()
    {
        RoomsFixture list(20);
        list.search.applyRoomSearchQuery("7");
        list.clock.advance(1s);
        list.service.fault = [] { return ScriptedHttp::json({{"error", "rate_limited"}}, 429); };
        list.search.searchRooms("8");
        list.clock.advance(1s);
        QCOMPARE(list.search.errorKey(), "rooms.search_rate_limited");
        // A failed search leaves the earlier results in place beside the error. Closing the search
        // clears both.
        QCOMPARE(numbers(*list.search.results()), QList<qint64>({7, 17}));
        list.search.closeRoomSearch();
        QVERIFY(list.search.errorKey().isEmpty());
        QCOMPARE(list.search.results()->count(), 0);

        list.search.applyRoomSearchQuery("8");
        list.clock.advance(1s);
        QCOMPARE(list.search.body(), RoomSearch::Failed); // must not look as if there were no such room
    }
};

QTEST_GUILESS_MAIN(RoomSearchTest)
#include "test_room_search.moc"
