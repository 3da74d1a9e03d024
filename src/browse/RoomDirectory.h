// Knows the service's rooms and keeps them up to date. Each refresh loads the first page and then all
// others. A load that fails is repeated after longer and longer pauses while the list is shown. Nothing
// else here depends on views.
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
        IfOld, // unless it is being loaded already
        Force, // the known rooms are shown until they are replaced
        Reset, // views show nothing until the first page is there
    };

    RoomDirectory(Clock &clock, RoomFeed &feed, Preferences &preferences, QObject *parent = nullptr);
    ~RoomDirectory() override; // keeps the list for the next start

    LoadedRooms &rooms() { return m_rooms; }
    const RoomListFigures &figures() const { return m_figures; } // the latest page's
    const QString &loadErrorKind() const { return m_loadErrorKind; } // of the last refresh; empty when it succeeded
    void dismissLoadError();

    bool isLoading() const; // nothing can be shown until the first page comes
    bool isSlow() const { return m_isSlow && !m_firstPage.isSet(); } // the service hasn't answered for a while
    bool isLoadingMore() const { return m_isLoadingMore; } // rooms may still arrive
    bool isIncomplete() const; // a page failed, so some rooms aren't known
    bool isPausing() const { return m_isPausing; }         // the service has asked for a while without requests

    // At the program's start: reads the stored list, then the first page. Waits for that page, but not for long.
    Task<> prefetchRoomList();

    // Ends a refresh that still runs, and its further pages.
    void refreshRoomsList(Refresh how = IfOld);
    void retryRoomsAfterRateLimit();

    // Whether the list is in sight. When it comes back into sight, it is refreshed.
    void setShown(bool shown);

    // Loads the pages that are missing. Does nothing while something is loaded, or while the service wants a pause.
    void loadMoreRooms();
    bool hasToWait() const { return m_hasToWait; }

    // Returns when there are rooms to look at. Throws FailureError when they can't be loaded.
    Task<> ensureRooms();

    // How far the user has scrolled, stored with the list.
    double scrollOffset() const { return m_scrollOffset; }
    void setScrollOffset(double offset) { m_scrollOffset = offset; }
    void setSelectedCountry(const QString &code) { m_selectedCountry = code; }
    void saveRoomListSnapshot();
    void saveBeforeEnd(); // the same, but returns only when the list is stored

    // Adds what the list knows to a room of which only little is known, such as one from a link.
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

    QThreadPool m_writer; // one thread, so that the newest state is written last

    bool m_startsOver = false;
    bool m_isLoadingMore = false;
    bool m_isPausing = false;
    bool m_isSlow = false;
    bool m_hasToWait = false;
    Eventual<std::optional<Failure>> m_firstPage; // of the present refresh: set when the first page has come, or failed
    Eventual<> m_shown; // set while the list is in sight
    Clock::Timer m_patience; // ends when the service is to be called slow
    Scope m_loading;
};
