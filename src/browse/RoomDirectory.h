// What is known of the service's rooms, and how it is kept up to date: the first page with every refresh, then
// page after page. A load that fails is repeated, each time after a longer pause, while somebody looks. Nothing else
// here depends on what a view shows of it.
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
        IfOld, // and not on its way
        Force, // what is known stays until it is replaced
        Reset, // views show nothing until the first page is there
    };

    RoomDirectory(Clock &clock, RoomFeed &feed, Preferences &preferences, QObject *parent = nullptr);
    ~RoomDirectory() override; // keeps the list for the next start

    LoadedRooms &rooms() { return m_rooms; }
    const RoomListFigures &figures() const { return m_figures; } // the latest page's
    const QString &loadErrorKind() const { return m_loadErrorKind; } // of the last refresh; empty without one
    void dismissLoadError();

    bool isLoading() const; // there is nothing to show until the first page comes
    bool isSlow() const { return m_isSlow && !m_firstPage.isSet(); } // the service is silent so far
    bool isLoadingMore() const { return m_isLoadingMore; } // rooms may still arrive
    bool isIncomplete() const; // a page failed: there are rooms that nobody knows yet
    bool isPausing() const { return m_isPausing; }         // the service wants a while without requests

    // At the program's start: what was kept, then the first page. Waits for that, but not for long.
    Task<> prefetchRoomList();

    // A newer refresh ends the older with its paging.
    void refreshRoomsList(Refresh how = IfOld);
    void retryRoomsAfterRateLimit();

    // Whether somebody may see the list. It is looked up anew when he comes back.
    void setShown(bool shown);

    // Goes on where the paging stopped; does nothing while something is loaded, or the service wants a pause.
    void loadMoreRooms();
    bool hasToWait() const { return m_hasToWait; }

    // Returns when there are rooms to look at. Throws FailureError when they can't be loaded.
    Task<> ensureRooms();

    // Where the user is in the list, kept with it.
    double scrollOffset() const { return m_scrollOffset; }
    void setScrollOffset(double offset) { m_scrollOffset = offset; }
    void setSelectedCountry(const QString &code) { m_selectedCountry = code; }
    void saveRoomListSnapshot();
    void saveBeforeEnd(); // the same, done when it returns

    // A room of which little is known, such as one from a link, with what the list knows of it.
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
    Task<PagedList::Page> takePage(int number);

    Clock &m_clock;
    RoomFeed &m_feed;
    Preferences &m_preferences;

    LoadedRooms m_rooms;
    RoomListFigures m_figures;
    PagedList m_pages{[this](int number) { return takePage(number); }};
    std::optional<qint64> m_lastLoadedAt;
    QString m_loadErrorKind;
    double m_scrollOffset = 0;
    QString m_selectedCountry;

    QThreadPool m_writer; // one thread: the newest is written last

    bool m_startsOver = false;
    bool m_isLoadingMore = false;
    bool m_isPausing = false;
    bool m_isSlow = false;
    bool m_hasToWait = false;
    Eventual<std::optional<Failure>> m_firstPage; // of the present refresh: set when it has come, or failed
    Eventual<> m_shown; // set while somebody may see the list
    Clock::Timer m_patience; // with it
    Scope m_loading;
};
