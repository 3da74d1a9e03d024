#include "RoomSearch.h"

#include "base/FailureTexts.h"
#include "browse/RoomListError.h"
#include "browse/SearchText.h"

using namespace std::chrono_literals;

// Agreed: a number in the digits of another script, such as ٩٠, is searched for among the names. So is one that is
// longer than any that the service takes.
static bool isRoomNumber(const QString &query)
{
    return query.size() <= RoomFeed::longestSearch &&
           std::all_of(query.begin(), query.end(), [](QChar sign) { return sign >= u'0' && sign <= u'9'; });
}

RoomSearch::RoomSearch(Clock &clock, RoomFeed &feed, RoomDirectory &directory, FavoriteRooms &favorites,
                       QObject *parent)
    : QObject(parent), m_clock(clock), m_feed(feed), m_directory(directory), m_results(directory.rooms(), favorites)
{
    connect(&m_results, &RoomRows::countChanged, this, &RoomSearch::changed);
    connect(&directory, &RoomDirectory::changed, this, &RoomSearch::changed);
}

RoomSearch::Body RoomSearch::body() const
{
    if (m_query.isEmpty())
        return Prompt;
    if (m_isSearching)
        return Searching;
    if (m_results.count() > 0)
        return Results;
    if (m_hasFailed)
        return Failed;
    // A name is searched among the known rooms. While more rooms are being loaded, it may still be found.
    if (m_isOverKnownRooms && m_directory.isLoadingMore())
        return Searching;
    return isIncomplete() ? Incomplete : NoResults;
}

bool RoomSearch::isIncomplete() const
{
    return m_isOverKnownRooms && m_directory.isIncomplete();
}

void RoomSearch::applyRoomSearchQuery(const QString &query)
{
    if (!m_isOpen || !query.isEmpty())
        startRoomSearch(query.trimmed());
    else
        Q_EMIT focusWanted();
}

void RoomSearch::startRoomSearch(const QString &query)
{
    m_isOpen = true;
    showNothing(query);
    Q_EMIT textGiven(query);
    Q_EMIT focusWanted();
    searchRooms(query);
}

void RoomSearch::closeRoomSearch()
{
    m_isOpen = false;
    showNothing({});
}

void RoomSearch::onSearchTextChanged(const QString &text)
{
    const QString query = text.trimmed();
    if (query.size() < (isRoomNumber(query) ? 1 : 2))
        showNothing(query); // Agreed: for a single letter the view then says that nothing was found
    else
        search(query, 450ms);
}

void RoomSearch::searchRooms(const QString &text)
{
    if (const QString query = text.trimmed(); !query.isEmpty())
        search(query, 0ms);
}

void RoomSearch::showNothing(const QString &query)
{
    m_search.end();
    m_isSearching = false;
    m_hasFailed = false;
    m_query = query;
    m_errorKey.clear();
    m_results.showOnly({});
    Q_EMIT changed();
}

void RoomSearch::search(const QString &query, Clock::Duration pause)
{
    m_isSearching = true;
    m_hasFailed = false;
    m_query = query;
    m_errorKey.clear();
    m_search.restart(run(query, pause));
    Q_EMIT changed();
}

Task<> RoomSearch::run(QString query, Clock::Duration pause)
{
    // The service takes no more than two searches a second.
    if (m_lastStart)
        pause = std::max(pause, *m_lastStart + 500ms - m_clock.elapsed());
    if (pause > 0ms)
        co_await m_clock.sleep(pause);
    m_lastStart = m_clock.elapsed();
    try {
        co_await findRooms(query);
    } catch (const FailureError &error) {
        m_hasFailed = true;
        const RoomListError reason = describeLoadErrorKind(errorReasonKey(error.failure));
        if (reason.isKnown)
            m_errorKey = reason.isRateLimited ? "rooms.search_rate_limited" : reason.hintKey;
    }
    m_isSearching = false;
    Q_EMIT changed();
}

Task<> RoomSearch::findRooms(QString query)
{
    m_isOverKnownRooms = !isRoomNumber(query);
    if (m_isOverKnownRooms) {
        co_await m_directory.ensureRooms();
        m_directory.loadMoreRooms();
        const auto matches = [wanted = normalizeSearchText(query)](const ListedRoom &room) {
            return roomNameMatches(room.searchName, wanted);
        };
        m_results.show(matches);
    } else {
        RoomListPage page = co_await m_feed.fetchRoomsListPage(1, RoomFeed::searchSize, query);
        // The service also finds longer numbers that contain this one. The room with exactly this number comes first,
        // as that is the one that a link means.
        std::stable_partition(page.rooms.begin(), page.rooms.end(),
                              [&](const RoomSummary &room) { return QString::number(room.roomNumber) == query; });
        m_results.showOnly(page.rooms);
    }
}
