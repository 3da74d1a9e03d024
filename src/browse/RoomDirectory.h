// Knows the service's rooms and keeps them up to date. Each refresh loads the first page and then all others. A load
// that fails is repeated after longer and longer pauses while the list is shown. Apart from that, it doesn't depend on
// views.
#pragma once

#include "base/PagedList.h"
#include "browse/LoadedRooms.h"
#include "browse/RoomFeed.h"
#include "browse/RoomListCache.h"
#include "platform/Preferences.h"

#include <QThreadPool>

class RoomDirectory : public QObject
{
    Q_OBJECT

public:
    enum Refresh {
        IfOld, // does nothing while the list is being loaded
        Force, // the known rooms are shown until they are replaced
        Reset, // views show nothing until the first page is there
    };

    RoomDirectory(Clock &clock, RoomFeed &feed, Preferences &preferences, QObject *parent = nullptr);
    ~RoomDirectory() override; // keeps the list for the next start

    LoadedRooms &rooms() { return m_rooms; }
    const RoomListFigures &figures() const { return m_figures; } // as the latest page told them
    // Why the latest refresh failed; empty when it didn't
    const QString &loadErrorKind() const { return m_loadErrorKind; }
    void dismissLoadError();

    bool isLoading() const; // no room is known yet, and the first page is on its way
    bool isSlow() const { return m_isSlow && !m_firstPage.isSet(); } // the service hasn't answered for a while
    bool isLoadingMore() const { return m_isLoadingMore; } // rooms may still arrive
    bool isIncomplete() const; // a page failed, so some rooms aren't known
    // The user has tried again after too many requests. The refresh waits until the service takes requests again.
    bool isPausing() const { return m_isPausing; }

    // Called at the program's start: reads the stored list, and then loads the first page. It waits for that page only
    // for a short time.
    Task<> prefetchRoomList();

    // Loads the list anew. A refresh that is still running is cancelled.
    void refreshRoomsList(Refresh how = IfOld);
    void retryRoomsAfterRateLimit();

    // Tells whether the list is in sight. It is refreshed when it comes back into sight.
    void setShown(bool shown);

    // Loads the pages that are missing. Does nothing while something is loaded, or while the service wants a pause.
    void loadMoreRooms();
    bool hasToWait() const { return m_hasToWait; } // the service has refused the latest load for too many requests

    // Waits until some rooms are known. Throws FailureError when none can be loaded.
    Task<> ensureRooms();

    // How far the user has scrolled, stored with the list.
    double scrollOffset() const { return m_scrollOffset; }
    void setScrollOffset(double offset) { m_scrollOffset = offset; }
    void setSelectedCountry(const QString &code) { m_selectedCountry = code; }
    void saveRoomListSnapshot();
    void saveBeforeEnd(); // waits until the list is stored

    // Completes a room to which a guest returns with what the list tells of it. Its name and description stay, as they
    // were read in the room itself.
    RoomSummary enrichRoomFromCache(RoomSummary given) const;

Q_SIGNALS:
    void changed();
    void refreshed(const RoomSummary &firstRoom);

private:
    bool loadCachedRoomList();
    RoomListCache cache() const; // without its rooms
    void startRefresh(Refresh how, Clock::Duration pause = {});
    void startLoading(bool fromFirstPage, Clock::Duration pause = {});
    Task<> load(bool fromFirstPage, Clock::Duration pause);
    Task<PagedList::Page> fetchPage(int number);

    Clock &m_clock;
    RoomFeed &m_feed;
    Preferences &m_preferences;

    LoadedRooms m_rooms;
    RoomListFigures m_figures;
    PagedList m_pages{[this](int number) { return fetchPage(number); }};
    std::optional<qint64> m_lastLoadedAt;
    QString m_loadErrorKind;
    double m_scrollOffset = 0;
    QString m_selectedCountry;

    QThreadPool m_writer; // one thread, so that the newest state is written last

    bool m_startsOver = false;
    bool m_isLoadingMore = false;
    bool m_isPausing = false;
    bool m_isSlow = false;
    bool m_hasToWait = false;
    Eventual<std::optional<Failure>> m_firstPage; // of the present refresh: set when the first page has come, or failed
    Eventual<> m_shown; // set while the list is in sight
    Clock::Timer m_patience; // when it ends, the service counts as slow
    Scope m_loading;
};
