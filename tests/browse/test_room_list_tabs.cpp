/*
 * Checks what the tabs of the rooms list show: the rooms of each segment and their order, the body
 * that stands in for missing rooms, scroll offsets, going back, and the order of countries. Apart
 * from the last test, each builds a RoomsFixture, sets up rooms or faults at the service and acts
 * through the tabs. The clock then has to move before an answer can be seen. Since a body depends
 * on what was loaded before, the steps within a test build on one another.
 */
#include "RoomsFixture.h"

using namespace std::chrono_literals;

class RoomListTabsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void showsEachSegmentInItsOrder()
    {
        RoomsFixture list;
        // Room 1 names two countries, with a small code and stray spaces, and room 4 names none.
        list.service.rooms = {
            {.roomNumber = 1, .countryCode = "sa , AE", .onlineCount = 5},
            {.roomNumber = 2, .premium = 1, .countryCode = "EG", .onlineCount = 7},
            {.roomNumber = 3, .premium = 1, .countryCode = "SA", .onlineCount = 2},
            {.roomNumber = 4, .countryCode = {}, .onlineCount = 9},
            {.roomNumber = 5, .countryCode = "SA", .onlineCount = 8},
        };
        list.favorites.toggleFavoriteRoom(4);
        list.favorites.toggleFavoriteRoom(1);
        // Room 99 isn't in the list: it gets no row among the favorites but still counts as one
        // below.
        list.favorites.toggleFavoriteRoom(99);
        list.tabs.startRoomsListPage();
        list.clock.advance(1s);

        const auto rows = [&](RoomListSegment segment) { return numbers(*list.tabs.pages()[int(segment)]->rows()); };
        QCOMPARE(rows(RoomListSegment::Premium), QList<qint64>({2, 3}));
        // Room 1 comes first although room 4 has more people online, so this segment isn't sorted
        // by them.
        QCOMPARE(rows(RoomListSegment::Favorites), QList<qint64>({1, 4}));
        list.tabs.chooseCountry("SA");
        // The premium room 3 leads with only 2 people online; the others follow by people online,
        // 8 before 5. Room 1 is found through its "sa".
        QCOMPARE(rows(RoomListSegment::Countries), QList<qint64>({3, 5, 1}));
        list.tabs.chooseCountry("AE");
        QCOMPARE(rows(RoomListSegment::Countries), QList<qint64>({1}));
        // Room 4, which has no country, belongs to this choice as well.
        list.tabs.chooseAllCountries();
        // The premium rooms are left out here, as the first list shows them.
        QCOMPARE(rows(RoomListSegment::Countries), QList<qint64>({4, 5, 1}));

        const RoomListStats stats = list.tabs.roomsDirectoryStats();
        QCOMPARE(stats.totalRooms, 5);
        QCOMPARE(stats.premiumRooms, 2); // the service did not count them
        QCOMPARE(stats.premiumOnline, 9);
        QCOMPARE(stats.favoriteRooms, 3);
        // 9 from room 4 and 5 from room 1; nothing is known of room 99.
        QCOMPARE(stats.favoriteOnline, 14);
    }

    void keepsThePlaceOfTheFirstPageForTheNextStart()
    {
        RoomsFixture list;
        list.tabs.setScrollOffset(300);
        list.tabs.selectRoomListSegment(RoomListSegment::Favorites);
        list.tabs.setScrollOffset(50);
        QCOMPARE(list.tabs.scrollOffset(), 50);
        // Only the offset of the first page goes to the directory; scrolling the favorites to 50
        // leaves its 300 alone.
        QCOMPARE(list.directory.scrollOffset(), 300);
        list.tabs.selectRoomListSegment(RoomListSegment::Premium);
        // Choosing a segment starts it at the top, even the one that was left at 300.
        QCOMPARE(list.tabs.scrollOffset(), 0);
    }

    void tellsWhatStandsInPlaceOfRooms()
    {
        RoomsFixture list;
        const auto body = [&](RoomListSegment segment) { return list.tabs.pages()[int(segment)]->body(); };
        using enum RoomListSegment;
        list.tabs.startRoomsListPage();
        QCOMPARE(body(Premium), SegmentPage::Loading);
        QCOMPARE(body(Countries), SegmentPage::Loading);
        list.clock.advance(1s);
        QCOMPARE(body(Premium), SegmentPage::NoRooms);
        // The picker is shown even without rooms, as no country has been chosen yet.
        QCOMPARE(body(Countries), SegmentPage::CountryPicker);

        list.service.fault = [] { return ScriptedHttp::json({}, 500); };
        list.tabs.forceRefreshRoomList();
        list.clock.advance(1s);
        // With no rooms to show, the error takes the whole page. The picker stays usable and has
        // the error in a banner instead.
        QCOMPARE(body(Premium), SegmentPage::LoadError);
        QCOMPARE(body(Countries), SegmentPage::CountryPicker);
        QVERIFY(list.tabs.pages()[int(Countries)]->hasErrorBanner());

        list.service.fault = {};
        list.service.rooms = {RoomsFixture::room(1)};
        list.tabs.selectRoomListSegment(Countries); // as no list could be loaded, opening a tab tries again
        list.clock.advance(1s);
        list.tabs.chooseCountry("EG");
        QCOMPARE(body(Countries), SegmentPage::NoRoomsForCountry);
        QCOMPARE(body(Favorites), SegmentPage::NoFavorites);
        // The only room isn't premium, so the first list stays empty although loading succeeded.
        QCOMPARE(body(Premium), SegmentPage::NoRooms);

        list.service.fault = [] { return ScriptedHttp::fail(Failure::Offline); };
        list.tabs.chooseAllCountries();
        list.tabs.forceRefreshRoomList();
        list.clock.advance(10s);
        QCOMPARE(body(Countries), SegmentPage::Rooms); // the rooms stay, below the reason
        QVERIFY(list.tabs.pages()[int(Countries)]->hasErrorBanner());

        // The answer claims success, but its rooms are no array. Unlike being offline, which left
        // the rooms in place, this replaces them with the error.
        list.service.fault = [] { return ScriptedHttp::json({{"success", true}, {"rooms", 7}}); };
        list.tabs.forceRefreshRoomList();
        list.clock.advance(10s);
        QCOMPARE(body(Countries), SegmentPage::LoadError);
    }

    void saysWhenRoomsAreStillMissing()
    {
        RoomsFixture list(95);
        // Index 90 is room 91, on the fourth page. Only page 1 gets loaded below, so neither the
        // favorite nor the only room of "EG" is known yet.
        list.service.rooms[90].countryCode = "EG";
        list.favorites.toggleFavoriteRoom(91);
        list.tabs.startRoomsListPage();
        list.clock.advance(150ms);
        list.service.fault = [] { return ScriptedHttp::json({}, 500); };
        list.clock.advance(1s);
        // The bodies belong to different enums, so they are compared as plain numbers.
        const auto bodies = [&] {
            return QList<int>{list.tabs.favoritesPage()->body(), list.tabs.countriesPage()->body(), list.search.body()};
        };
        list.tabs.chooseCountry("EG");
        list.search.applyRoomSearchQuery("غرفة 91");
        list.clock.advance(1s);
        // While pages are missing, none of the three may claim that there is no such room.
        QCOMPARE(bodies(), QList<int>({SegmentPage::Incomplete, SegmentPage::Incomplete, RoomSearch::Incomplete}));

        list.service.fault = {};
        list.tabs.loadOtherRooms();
        // Pages 2 to 4 take 300 ms, so room 91 has arrived by the end of this second.
        list.clock.advance(1s);
        QCOMPARE(bodies(), QList<int>({SegmentPage::Rooms, SegmentPage::Rooms, RoomSearch::Results}));
        QVERIFY(!list.tabs.isIncomplete());
    }

    void leavesSearchThenCountry()
    {
        RoomsFixture list(3);
        list.tabs.startRoomsListPage();
        list.clock.advance(1s);
        list.tabs.chooseAllCountries();
        QVERIFY(!list.tabs.canSwipeSegments());
        list.search.applyRoomSearchQuery();
        // Each step back undoes one thing: first the search, then the country. The third has
        // nothing left to undo and returns false.
        QVERIFY(list.tabs.handleRoomsListBack());
        QVERIFY(!list.search.isOpen());
        QCOMPARE(list.tabs.selectedCountry(), RoomListTabs::allCountries);
        QVERIFY(list.tabs.handleRoomsListBack());
        QCOMPARE(list.tabs.segment(), RoomListSegment::Countries);
        QVERIFY(list.tabs.canSwipeSegments());
        QVERIFY(!list.tabs.handleRoomsListBack());

        list.tabs.chooseCountry("SA");
        // Choosing the tab that is already open leaves the country; a null code means that none is
        // chosen.
        list.tabs.selectRoomListSegment(RoomListSegment::Countries);
        QVERIFY(list.tabs.selectedCountry().isNull());
    }

    void putsLivelyCountriesFirst()
    {
        CountryRows rows;
        const auto codes = [&] {
            QStringList codes;
            for (int row = 0; row < rows.rowCount(); ++row)
                codes << rows.data(rows.index(row), CountryRows::Code).toString();
            return codes;
        };
        // SA leads with 4 people online although IQ has more rooms. Countries with nobody online
        // follow by their number of rooms, 9 before 2. The row with the empty code stays on top.
        rows.update({.countryRoomCounts = {{"EG", 2}, {"IQ", 9}, {"SA", 3}}, .countryOnlineCounts = {{"SA", 4}}});
        QCOMPARE(codes(), QStringList({"", "SA", "IQ", "EG"}));
        // A second update of the same rows has to drop IQ, add FR and move EG ahead of SA.
        rows.update({.countryRoomCounts = {{"EG", 2}, {"FR", 1}, {"SA", 3}}, .countryOnlineCounts = {{"EG", 4}}});
        QCOMPARE(codes(), QStringList({"", "EG", "SA", "FR"}));
    }
};

QTEST_GUILESS_MAIN(RoomListTabsTest)
#include "test_room_list_tabs.moc"
