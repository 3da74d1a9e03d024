/*
 * Loads the service's list page by page, repeats what failed and stores the result. startRefresh()
 * and loadMoreRooms() both lead to startLoading(), which ends the running load and starts load().
 * That one drives m_pages, which calls fetchPage(), where the rooms and figures are taken over.
 * m_firstPage connects a refresh with those who wait for it, and m_shown holds back repeated tries
 * while the list is out of sight.
 */
#include "RoomDirectory.h"

#include "base/FailureTexts.h"
#include "base/Json.h"

using namespace std::chrono_literals;

static const QString cacheKey = "room_list_cache_v2";

static constexpr Clock::Duration waitWhenRateLimited = 30s; // the user is told the same time

// Sorts its own copy. Stored in the service's order, the rooms get the same order again when
// take() numbers them at the next start.
static QString cacheText(ListedRooms rooms, RoomListCache cache)
{
    sort(rooms, RoomOrder::AsListed);
    for (const auto &room : std::as_const(rooms))
        cache.rooms.append(room->summary);
    return QString::fromUtf8(encodeJson(roomListStateToJson(cache)));
}

RoomDirectory::RoomDirectory(Clock &clock, RoomFeed &feed, Preferences &preferences, QObject *parent)
    : QObject(parent), m_clock(clock), m_feed(feed), m_preferences(preferences)
{
    // Set means that no first page is awaited. Otherwise isLoading() would be true before anything
    // was started, and prefetchRoomList() would start nothing.
    m_firstPage.set(std::nullopt);
    // The list counts as shown until setShown() tells otherwise.
    m_shown.set();
    m_writer.setMaxThreadCount(1);
}

RoomDirectory::~RoomDirectory()
{
    saveBeforeEnd();
}

void RoomDirectory::saveBeforeEnd()
{
    m_loading.end();
    m_pages.stop();
    // The jobs use this object, so they have to end before it does. Their queued writes may never
    // be delivered to an object that is being destroyed, so the list is written directly below.
    m_writer.waitForDone();
    if (!m_rooms.isEmpty())
        m_preferences.write(cacheKey, cacheText(m_rooms.all(), cache()));
}

bool RoomDirectory::isLoading() const
{
    return !m_firstPage.isSet() && (m_startsOver || m_rooms.isEmpty());
}

bool RoomDirectory::isIncomplete() const
{
    // Also true while load() pauses after a failed page, as it clears m_isLoadingMore for that
    // time.
    return !m_isLoadingMore && m_pages.page() > 0 && m_pages.hasMore();
}

void RoomDirectory::dismissLoadError()
{
    if (m_loadErrorKind.isEmpty())
        return;
    m_loadErrorKind.clear();
    Q_EMIT changed();
}

Task<> RoomDirectory::prefetchRoomList()
{
    // The stored list has to be read first, since that sets m_lastLoadedAt.
    const bool isRecent = loadCachedRoomList() && m_lastLoadedAt && m_clock.msSinceEpoch() - *m_lastLoadedAt <= 30'000;
    if (isRecent)
        co_return;
    if (m_firstPage.isSet())
        startRefresh(Force);
    // The lambda takes m_firstPage as a parameter, not a capture, because the coroutine outlives
    // the temporary lambda. A failed first page ends the wait too, and the refresh itself goes on
    // after the eight seconds.
    co_await within(m_clock, 8s, [](auto firstPage) -> Task<> { co_await firstPage; }(m_firstPage));
}

void RoomDirectory::refreshRoomsList(Refresh how)
{
    // A first page that came 4 seconds ago is fresh, one that came 5 seconds ago isn't.
    const bool isFresh = m_lastLoadedAt && m_clock.msSinceEpoch() - *m_lastLoadedAt < 5000;
    if (how != IfOld)
        startRefresh(how);
    else if (!isFresh && !m_isLoadingMore && !m_hasToWait)
        startRefresh(Force);
}

void RoomDirectory::retryRoomsAfterRateLimit()
{
    startRefresh(Force, waitWhenRateLimited);
}

void RoomDirectory::setShown(bool shown)
{
    if (shown) {
        refreshRoomsList(IfOld);
        // Lets a load go on that waits to repeat a page.
        m_shown.set();
    } else if (m_shown.isSet()) {
        m_shown = {};
    }
}

void RoomDirectory::startRefresh(Refresh how, Clock::Duration pause)
{
    loadCachedRoomList();
    // fetchPage() reads this when the first page arrives, and only then drops the known rooms.
    m_startsOver = how == Reset;
    m_isPausing = pause > 0s;
    if (m_startsOver || m_isPausing)
        m_loadErrorKind.clear(); // else the old error would be shown until the service answers
    // An unset one is kept, because prefetchRoomList() or ensureRooms() may be waiting for it. The
    // new refresh then answers them.
    if (m_firstPage.isSet())
        m_firstPage = {};
    startLoading(true, pause);
}

void RoomDirectory::loadMoreRooms()
{
    // This may replace a load that is pausing after a failure, so the missing page is asked for at
    // once.
    if (isIncomplete() && !m_hasToWait)
        startLoading(false);
}

void RoomDirectory::startLoading(bool fromFirstPage, Clock::Duration pause)
{
    // The old load ends before the new one begins, as both would drive m_pages.
    m_loading.end();
    m_pages.stop();
    m_isLoadingMore = true;
    m_hasToWait = false;
    m_isSlow = false;
    // The wished pause doesn't count as slowness: after a pause of 30 seconds, the service is slow
    // after 38.
    m_patience = m_clock.after(pause + 8s, [this] {
        m_isSlow = true;
        Q_EMIT changed();
    });
    m_loading.run(load(fromFirstPage, pause));
    Q_EMIT changed();
}

Task<> RoomDirectory::load(bool fromFirstPage, Clock::Duration pause)
{
    if (pause > 0s) {
        co_await m_clock.sleep(pause);
        m_isPausing = false;
        Q_EMIT changed();
    }
    // Failures are followed by pauses of 5, 10, 10 seconds and so on. A page that loads in between
    // doesn't set this back.
    Clock::Duration untilNextTry = 5s;
    while (fromFirstPage || m_pages.hasMore()) {
        if (fromFirstPage)
            m_pages.reload();
        else
            m_pages.loadMore();
        co_await m_pages.settled();

        if (m_pages.hasFailed()) {
            const QString kind = errorReasonKey(*m_pages.failure());
            m_isLoadingMore = false;
            // Only a failed first page is shown as an error and ends the waiting for it. After a
            // later one, isIncomplete() tells that rooms are missing. As `fromFirstPage` stays as
            // it is, the next round asks for the same page again.
            if (fromFirstPage) {
                m_startsOver = false;
                m_loadErrorKind = kind;
                m_firstPage.set(m_pages.failure());
            }
            m_hasToWait = kind == "rate_limited";
            Q_EMIT changed();
            co_await m_clock.sleep(m_hasToWait ? waitWhenRateLimited : untilNextTry);
            m_hasToWait = false;
            // By then the user is told that the service can't be reached, so the pauses may get longer.
            untilNextTry = std::min<Clock::Duration>(2 * untilNextTry, 10s);
            co_await m_shown; // while the list isn't shown, nobody needs it
            continue;
        }
        m_isLoadingMore = true;
        if (fromFirstPage) {
            m_startsOver = false;
            m_loadErrorKind.clear();
            m_firstPage.set(std::nullopt);
        }
        Q_EMIT changed();
        fromFirstPage = false;
    }
    // Reached only when no page is left, so a half-loaded list isn't stored here.
    m_isLoadingMore = false;
    saveRoomListSnapshot();
    Q_EMIT changed();
}

Task<PagedList::Page> RoomDirectory::fetchPage(int number)
{
    const RoomListPage page = co_await m_feed.fetchRoomsListPage(number);
    if (number == 1) {
        // The answer is there by now. If the request had failed, the known rooms would still be in
        // place.
        if (m_startsOver)
            m_rooms.clear();
        m_rooms.beginRun(); // rooms that are on no page of this run are removed at its end
        m_lastLoadedAt = m_clock.msSinceEpoch();
    }
    const qsizetype newRooms = m_rooms.take(page.rooms);
    // An empty page ends the run as well, even when the service says that more follow.
    if (!page.hasMore || page.rooms.isEmpty())
        m_rooms.endRun();
    m_figures = page.figures;
    // Right after beginRun() every room counts as new, so this also means that the page has a
    // first room.
    if (number == 1 && newRooms > 0)
        Q_EMIT refreshed(page.rooms.first());
    co_return PagedList::Page{.newEntries = newRooms, .hasMore = page.hasMore, .total = page.figures.totalCount};
}

Task<> RoomDirectory::ensureRooms()
{
    if (!m_rooms.isEmpty())
        co_return;
    // Set without any rooms means that no first page is on its way, so one has to be requested.
    // Otherwise the running refresh is awaited.
    if (m_firstPage.isSet())
        startRefresh(Force);
    if (const std::optional<Failure> failure = co_await m_firstPage)
        throw FailureError(*failure);
}

bool RoomDirectory::loadCachedRoomList()
{
    if (!m_rooms.isEmpty())
        return true;
    const QString text = m_preferences.text(cacheKey).value_or(QString());
    if (text.isEmpty())
        return false;
    RoomListCache cache;
    try {
        cache = readRoomListCache(decodeJson(text.toUtf8()).toObject());
    } catch (const FailureError &) {
        return false; // a damaged record is ignored, and the list comes from the service
    }
    // The stored rooms form a run of their own, so the next complete refresh removes those that it
    // doesn't bring.
    m_rooms.beginRun();
    m_rooms.take(cache.rooms);
    m_figures = cache.figures;
    // Lets loadMoreRooms() continue behind the last stored page.
    m_pages.goOnAfter(cache.currentPage, cache.hasMore);
    m_lastLoadedAt = cache.lastLoadedAt;
    m_scrollOffset = cache.scrollOffset;
    Q_EMIT changed();
    return !m_rooms.isEmpty();
}

RoomListCache RoomDirectory::cache() const
{
    return {
        .rooms = {},
        .scrollOffset = m_scrollOffset,
        .currentPage = m_pages.page(),
        .hasMore = m_pages.hasMore(),
        .figures = m_figures,
        .selectedCountry = m_selectedCountry,
        .lastLoadedAt = m_lastLoadedAt,
    };
}

// Writing thousands of rooms would interrupt the user's scrolling, so another thread does it.
void RoomDirectory::saveRoomListSnapshot()
{
    // An empty list doesn't overwrite the stored one.
    if (m_rooms.isEmpty())
        return;
    // The job gets its own list and state, so the rooms may change here meanwhile. The finished
    // text returns to this object's thread, where the preferences are written.
    m_writer.start([this, rooms = m_rooms.all(), cache = cache()] {
        const QString text = cacheText(rooms, cache);
        QMetaObject::invokeMethod(this, [this, text] { m_preferences.write(cacheKey, text); }, Qt::QueuedConnection);
    });
}

RoomSummary RoomDirectory::enrichRoomFromCache(RoomSummary given) const
{
    const ListedRoomPointer listed = m_rooms.find(given.roomNumber);
    if (!listed)
        return given;
    const auto either = [](const QString &first, const QString &second) { return first.isEmpty() ? second : first; };
    // What isn't named below, such as the people online, comes from the list. An empty text or a
    // `premium` of 0 counts as unknown and is filled from the other side.
    RoomSummary room = listed->summary;
    room.roomName = either(given.roomName, room.roomName);
    room.description = either(given.description, room.description);
    room.roomImageUrl = either(room.roomImageUrl, given.roomImageUrl);
    room.premiumColor = either(room.premiumColor, given.premiumColor);
    room.premiumTextColor = either(room.premiumTextColor, given.premiumTextColor);
    room.countryCode = either(room.countryCode, given.countryCode);
    room.ownerName = either(room.ownerName, given.ownerName);
    room.premium = room.premium == 0 ? given.premium : room.premium;
    return room;
}
