#include "RoomDirectory.h"

#include "base/FailureTexts.h"
#include "base/Json.h"

using namespace std::chrono_literals;

static const QString cacheKey = "room_list_cache_v2";
static const QString olderCacheKey = "room_list_cache_v1"; // only read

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
    m_firstPage.set(std::nullopt);
    m_writer.setMaxThreadCount(1);
}

RoomDirectory::~RoomDirectory()
{
    saveBeforeEnd();
}

void RoomDirectory::saveBeforeEnd()
{
    m_loading.end();
    m_writer.waitForDone();
    if (!m_rooms.isEmpty())
        m_preferences.write(cacheKey, cacheText(m_rooms.all(), cache()));
}

bool RoomDirectory::isLoading() const
{
    return !m_firstPage.isSet() && (m_startsOver || m_rooms.isEmpty());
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
    const bool isRecent = loadCachedRoomList() && m_lastLoadedAt && m_clock.msSinceEpoch() - *m_lastLoadedAt <= 30'000;
    if (isRecent)
        co_return;
    if (m_firstPage.isSet())
        startRefresh(Force);
    co_await within(m_clock, 8s, [](auto firstPage) -> Task<> { co_await firstPage; }(m_firstPage));
}

void RoomDirectory::refreshRoomsList(Refresh how)
{
    if (how != IfOld || !m_lastLoadedAt || m_clock.msSinceEpoch() - *m_lastLoadedAt >= 5000)
        startRefresh(how);
}

void RoomDirectory::retryRoomsAfterRateLimit()
{
    startRefresh(Force, 30s);
}

void RoomDirectory::startRefresh(Refresh how, Clock::Duration pause)
{
    loadCachedRoomList();
    m_startsOver = how == Reset;
    m_isLoadingMore = true;
    m_isPausing = pause > 0s;
    m_loadErrorKind.clear();
    if (m_firstPage.isSet())
        m_firstPage = {};
    m_loading.restart(refresh(how, pause));
    Q_EMIT changed();
}

Task<> RoomDirectory::refresh(Refresh how, Clock::Duration pause)
{
    if (m_isPausing) {
        co_await m_clock.sleep(pause);
        m_isPausing = false;
        Q_EMIT changed();
    }
    RoomListPage page;
    try {
        page = co_await m_feed.fetchRoomsListPage(1);
    } catch (const FailureError &error) {
        m_loadErrorKind = errorReasonKey(error.failure);
        m_isLoadingMore = false;
        m_firstPage.set(error.failure);
        Q_EMIT changed();
        co_return;
    }
    if (how == Reset)
        m_rooms.clear();
    m_rooms.beginRun();
    take(page, 1);
    m_lastLoadedAt = m_clock.msSinceEpoch();
    m_firstPage.set(std::nullopt);
    Q_EMIT changed();
    if (!page.rooms.isEmpty())
        Q_EMIT refreshed(page.rooms.first());
    co_await loadPages(false);
}

void RoomDirectory::loadMoreRooms(bool onePage)
{
    if (m_isLoadingMore || !m_hasMore || m_loadedPage == 0)
        return;
    m_isLoadingMore = true;
    m_loading.restart(loadPages(onePage));
    Q_EMIT changed();
}

Task<> RoomDirectory::loadPages(bool onePage)
{
    while (m_hasMore) {
        RoomListPage page;
        try {
            page = co_await m_feed.fetchRoomsListPage(m_loadedPage + 1);
        } catch (const FailureError &) {
            break; // the next one to ask for more goes on from here
        }
        take(page, m_loadedPage + 1);
        Q_EMIT changed();
        if (onePage)
            break;
    }
    m_isLoadingMore = false;
    saveRoomListSnapshot();
    Q_EMIT changed();
}

void RoomDirectory::take(const RoomListPage &page, int number)
{
    m_rooms.take(page.rooms);
    m_loadedPage = number;
    m_hasMore = page.hasMore && !page.rooms.isEmpty();
    m_figures = page.figures;
    if (!m_hasMore)
        m_rooms.endRun();
}

Task<> RoomDirectory::ensureRooms()
{
    if (!m_rooms.isEmpty())
        co_return;
    if (m_firstPage.isSet())
        startRefresh(Force);
    if (const std::optional<Failure> failure = co_await m_firstPage)
        throw FailureError(*failure);
}

bool RoomDirectory::loadCachedRoomList()
{
    if (!m_rooms.isEmpty())
        return true;
    QString text = m_preferences.text(cacheKey).value_or(QString());
    if (text.isEmpty())
        text = m_preferences.text(olderCacheKey).value_or(QString());
    if (text.isEmpty())
        return false;
    RoomListCache cache;
    try {
        cache = readRoomListCache(decodeJson(text.toUtf8()).toObject());
    } catch (const FailureError &) {
        return false; // damaged: the service has the list
    }
    m_rooms.beginRun();
    m_rooms.take(cache.rooms);
    m_figures = cache.figures;
    m_loadedPage = cache.currentPage;
    m_hasMore = cache.hasMore;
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
        .currentPage = m_loadedPage,
        .hasMore = m_hasMore,
        .figures = m_figures,
        .selectedCountry = m_selectedCountry,
        .lastLoadedAt = m_lastLoadedAt,
    };
}

// Thousands of rooms take long enough to be felt by somebody who scrolls, so another thread writes them down.
void RoomDirectory::saveRoomListSnapshot()
{
    if (m_rooms.isEmpty())
        return;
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
