// Prints how long it takes to load, filter and search a list of 100 and of 10,000 rooms, and to show the saved list
// after a restart.
#include "base/Translations.h"
#include "browse/RoomListTabs.h"
#include "support/ManualClock.h"
#include "support/Platform.h"

#include <QElapsedTimer>

#include <cstdio>

using namespace std::chrono_literals;

namespace {

// Taken from the feed, so that the pages made here are cut just as it asks for them.
constexpr int pageSize = RoomFeed::pageSize;

// The service's answers, ready to be sent.
QList<HttpReply> pagesOf(int roomCount)
{
    // "SA" is in two of the six entries, so choosing that country keeps about a third of the
    // rooms, which is also what `country_counts` says below.
    static const char *const countries[] = {"SA", "EG", "IQ", "SA,AE", "MA", "FR"};
    static const char *const names[] = {"مجلس الأصدقاء", "قهوة المساء", "Late Night Talk", "ديوانية الشعراء", "Café"};
    QList<HttpReply> pages;
    for (int start = 0; start < roomCount; start += pageSize) {
        QJsonArray rooms;
        // The last page may be shorter than the others.
        for (int i = start; i < std::min(start + pageSize, roomCount); ++i) {
            // The online count falls from room to room, but not evenly: of 100 rooms, the one with
            // i = 0 has 33 + 0 and the one with i = 6 has 31 + 6 = 37.
            rooms << roomSummaryToJson({
                .roomNumber = i + 1,
                .roomName = QString::fromUtf8(names[i % 5]) + ' ' + QString::number(i),
                .description = "الباب مفتوح للجميع",
                .roomImageUrl = "https://pictures.example/rooms/" + QString::number(i) + ".jpg",
                .ownerName = "أبو فيصل",
                .premium = i % 20 == 0,
                .countryCode = QString::fromLatin1(countries[i % 6]),
                .onlineCount = (roomCount - i) / 3 + i % 7, // nearly in order, as the service sends them
            });
        }
        // The totals are the same on each page. Only `has_more` differs: it is false on the last
        // one, which ends the loading.
        pages << ScriptedHttp::json({{"success", true},
                                     {"rooms", rooms},
                                     {"has_more", start + pageSize < roomCount},
                                     {"total_count", roomCount},
                                     {"premium_count", roomCount / 20},
                                     {"country_counts", QJsonObject{{"SA", roomCount / 3}, {"EG", roomCount / 6}}}});
    }
    return pages;
}

// What a view reads of new rows at once.
void showScreen(const RoomRows &rows)
{
    // Reads every role of the first 20 rows, or of all if there are fewer. The values are dropped,
    // as only the work of making them counts.
    for (int row = 0; row < std::min(20, rows.count()); ++row) {
        for (const auto &[role, name] : rows.roleNames().asKeyValueRange())
            rows.data(rows.index(row), role);
    }
}

struct Times {
    double load, refresh, filter, search, restart; // microseconds for each room
};

Times measure(int roomCount)
{
    // Made once and before any timing, so that building the answers isn't measured.
    const QList<HttpReply> pages = pagesOf(roomCount);
    ManualClock clock;
    ScriptedHttp http;
    const auto answer = [&](const HttpRequest &request) {
        // The record of requests would otherwise grow through all rounds.
        http.requests.clear();
        // Pages are counted from 1 in the request and from 0 in the list, so page 1 gets pages[0].
        return pages[decodeJson(request.body).toObject().value("page").toInt() - 1];
    };
    http.answer = answer;
    ServiceAddresses addresses("https://service.test");
    ServiceTime time(clock);
    ServiceApi api(time, http, addresses, "key");
    RoomFeed feed(clock, api);
    MemoryPreferences preferences;
    FavoriteRooms favorites(preferences);
    Notices notices(clock);
    Translations translations;
    Dialogs dialogs(nullptr);
    Openers openers(nullptr);
    Navigator navigator(nullptr);
    AccountChanges changes;
    const Ui ui{clock, translations, dialogs, notices, openers, navigator, changes};

    Times best{1e9, 1e9, 1e9, 1e9, 1e9};
    // Keeps the shortest time of all rounds, in microseconds and divided by the number of rooms.
    const auto measured = [roomCount](double &best, auto work) {
        QElapsedTimer timer;
        timer.start();
        work();
        best = std::min(best, timer.nsecsElapsed() / 1000.0 / roomCount);
    };
    // Small lists are quick and need more rounds for a steady result: 100 rooms get 200 rounds,
    // while 10,000 would get 2 and so are given 5.
    for (int round = 0; round < std::max(5, 20'000 / roomCount); ++round) {
        // Each round starts without a saved list or anything else that the round before has
        // stored.
        preferences.values = {};
        {
            // These three live only until the end of this block. `next` below is then made with
            // the preferences that they leave behind, as after a restart.
            RoomDirectory directory(clock, feed, preferences);
            RoomSearch search(clock, feed, directory, favorites);
            RoomListTabs tabs(ui, directory, search, favorites);
            tabs.chooseAllCountries(); // loads
            // The list has been loaded once by now, so the very first load is not in the result.
            measured(best.load, [&] { directory.refreshRoomsList(RoomDirectory::Reset); });
            measured(best.refresh, [&] { directory.refreshRoomsList(RoomDirectory::Force); });
            for (int again = 0; again < 4; ++again) {
                // Without this, "SA" would still be chosen from the last time, and choosing it
                // again would be no change.
                tabs.clearSelectedCountry();
                measured(best.filter, [&] {
                    tabs.chooseCountry("SA");
                    showScreen(*tabs.pages()[int(RoomListSegment::Countries)]->rows());
                });
                // Closing the last search and whatever the passing second sets off stay outside
                // the timed part.
                search.closeRoomSearch();
                clock.advance(1s);
                measured(best.search, [&] {
                    // The clock stands still from here on, so the results have to be there at once
                    // for showScreen() to read them. The query is written with a plain alef and
                    // the room's name with a hamza, so the search has to treat both as the same
                    // letter.
                    search.applyRoomSearchQuery("الاصدقاء");
                    showScreen(*search.results());
                });
            }
            // The search finds one of the five names.
            if (directory.rooms().size() != roomCount || search.results()->count() != roomCount / 5)
                qFatal("the list is not as it should be");
        }
        RoomDirectory next(clock, feed, preferences);
        http.answer = {}; // no answer comes, so that the saved list is shown
        measured(best.restart, [&] { next.refreshRoomsList(); });
        // The next round needs answers again, or its directory would stay empty and the check
        // above would end the program.
        http.answer = answer;
    }
    return best;
}

void print(const char *what, double few, double many)
{
    // Microseconds a room times 10,000 rooms, divided by 1000, are milliseconds for the whole
    // list: 0.5 us a room make 5 ms.
    std::printf("%-10s %10.3f %10.3f %10.1f %8.2f\n", what, few, many, many * 10'000 / 1000, many / few);
}

} // namespace

int main()
{
    const Times few = measure(100);
    const Times many = measure(10'000);
    std::printf("           us a room, of            ms for\n"
                "                  100     10,000     10,000    ratio\n");
    print("load", few.load, many.load);
    print("refresh", few.refresh, many.refresh);
    print("filter", few.filter, many.filter);
    print("search", few.search, many.search);
    print("restart", few.restart, many.restart);
}
