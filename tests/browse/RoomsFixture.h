// The rooms list over a service that has as many rooms as a test wants and takes its time. The program asks for pages
// of 30 rooms, and each takes a tenth of a second.
#pragma once

#include "base/Translations.h"
#include "browse/RoomListTabs.h"
#include "support/ManualClock.h"
#include "support/Platform.h"

#include <QTest>

// Answers GET with the picture and takes other requests for a page of rooms, whose JSON it
// records. The fields are public so that a test can change the service between two steps of the
// clock.
class RoomService : public WholeReplies
{
public:
    explicit RoomService(Clock &clock) : m_clock(clock) {}

    Task<HttpReply> send(HttpRequest request) override
    {
        if (request.method == "GET") {
            co_await m_clock.sleep(latency);
            co_return HttpReply{.status = picture.isEmpty() ? 404 : 200, .body = picture};
        }
        const QJsonObject asked = decodeJson(request.body).toObject();
        // Recorded before the wait, so a request counts as asked even if it fails or is given up
        // before its answer.
        requests << asked;
        co_await m_clock.sleep(latency);
        // Looked at only after the wait: a fault that is set or cleared while a request is under
        // way decides that request too. The same goes for changes to the rooms.
        if (fault)
            co_return fault();
        co_return ScriptedHttp::json(page(asked));
    }

    // Returns the numbers of the pages that were asked for since the last call.
    QList<int> takeAskedPages()
    {
        QList<int> numbers;
        // The exchange hands over the recorded requests and leaves an empty list for the next
        // call.
        for (const QJsonObject &request : std::exchange(requests, {}))
            numbers << request.value("page").toInt();
        return numbers;
    }

    QList<RoomSummary> rooms;
    bool repeatsTheLastPage = false; // a service that always says that there are more
    QByteArray picture; // the picture of all rooms; without one the answer is 404
    std::function<HttpReply()> fault;
    Clock::Duration latency = std::chrono::milliseconds(100);
    QList<QJsonObject> requests;

private:
    QJsonObject page(const QJsonObject &asked) const
    {
        const QString search = asked.value("search").toString();
        const int limit = asked.value("limit").toInt();
        // Pages are counted from 1: with a limit of 30, page 2 starts at index 30.
        int start = (asked.value("page").toInt() - 1) * limit;
        // Pages past the end fall back to the last one. With 40 rooms and a limit of 30 that is 39
        // / 30 * 30 = 30, so page 3 brings rooms 31 to 40 again.
        if (repeatsTheLastPage)
            start = std::min<int>(start, (rooms.size() - 1) / limit * limit);
        QJsonArray entries;
        QJsonObject countries;
        // A page past the end leaves the loop without a step and the entries empty.
        for (int i = start; i < std::min<int>(start + limit, rooms.size()); ++i) {
            // An empty search is contained in every number, so it lets all rooms through.
            if (QString::number(rooms[i].roomNumber).contains(search))
                entries << roomSummaryToJson(rooms[i]);
        }
        // Counts all rooms of the service, not only those on the page. A new country starts from a
        // missing value, which toInt() reads as 0.
        for (const RoomSummary &room : rooms)
            countries[room.countryCode] = countries[room.countryCode].toInt() + 1;
        return {{"success", true},
                {"rooms", entries},
                {"has_more", repeatsTheLastPage || start + limit < rooms.size()},
                {"total_count", rooms.size()},
                {"country_counts", countries}};
    }

    Clock &m_clock;
};

// Members are built in the order of their declaration and handed to later ones, so the order must
// be kept. Service and program share one clock, which lets a test step between request and answer.
// The rooms are added once all members exist.
struct RoomsFixture {
    explicit RoomsFixture(int roomCount = 0)
    {
        for (int number = 1; number <= roomCount; ++number)
            service.rooms << room(number);
    }

    // A higher number means fewer people online: room 1 has 999, room 95 has 905. The lists by
    // number and by people online are therefore the same.
    static RoomSummary room(int number)
    {
        return {.roomNumber = number,
                .roomName = "غرفة " + QString::number(number),
                .countryCode = "SA",
                .onlineCount = 1000 - number};
    }

    ManualClock clock;
    RoomService service{clock};
    ServiceAddresses addresses{"https://service.test"};
    ServiceTime time{clock};
    ServiceApi api{time, service, addresses, "key"};
    RoomFeed feed{clock, api};
    MemoryPreferences preferences;
    FavoriteRooms favorites{preferences};
    RoomDirectory directory{clock, feed, preferences};
    RoomSearch search{clock, feed, directory, favorites};
    Notices notices{clock};
    Translations translations;
    Dialogs dialogs{nullptr};
    Openers openers{nullptr};
    Navigator navigator{nullptr};
    AccountChanges changes;
    const Ui ui{clock, translations, dialogs, notices, openers, navigator, changes};
    RoomListTabs tabs{ui, directory, search, favorites};
};

// Keeps the order of the rows, so that one comparison checks both which rooms are shown and how
// they are sorted.
inline QList<qint64> numbers(const RoomRows &rows)
{
    QList<qint64> numbers;
    for (int row = 0; row < rows.count(); ++row)
        numbers << rows.at(row).roomNumber;
    return numbers;
}
