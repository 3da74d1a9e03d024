// The rooms on the home screen: three lists side by side, one of which shows a single country, or the search in their
// place.
#pragma once

#include "base/AppWide.h"
#include "base/Enumerations.h"
#include "browse/CountryRows.h"
#include "browse/FavoriteRooms.h"
#include "browse/RoomListError.h"
#include "browse/RoomListStats.h"
#include "browse/RoomSearch.h"
#include "browse/SegmentPage.h"
#include "ui/Ui.h"

class RoomListTabs : public QObject, public AppWide<RoomListTabs>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(int segment READ segmentNumber NOTIFY changed)
    Q_PROPERTY(QString allCountries READ allCountriesCode CONSTANT)
    Q_PROPERTY(QString selectedCountry READ selectedCountry NOTIFY changed)
    Q_PROPERTY(bool canSwipeSegments READ canSwipeSegments NOTIFY changed)
    Q_PROPERTY(RoomListError loadError READ loadError NOTIFY changed)
    Q_PROPERTY(RoomListStats stats READ roomsDirectoryStats NOTIFY changed)
    Q_PROPERTY(bool isPausing READ isPausing NOTIFY changed)
    Q_PROPERTY(bool isSlow READ isSlow NOTIFY changed)
    Q_PROPERTY(bool isIncomplete READ isIncomplete NOTIFY changed)
    Q_PROPERTY(double scrollOffset READ scrollOffset WRITE setScrollOffset)
    Q_PROPERTY(SegmentPage *premiumPage READ premiumPage CONSTANT)
    Q_PROPERTY(SegmentPage *countriesPage READ countriesPage CONSTANT)
    Q_PROPERTY(SegmentPage *favoritesPage READ favoritesPage CONSTANT)
    Q_PROPERTY(CountryRows *countries READ countries CONSTANT)
    Q_PROPERTY(RoomSearch *search READ search CONSTANT)

public:
    static constexpr QLatin1StringView allCountries{"__ALL__"};

    RoomListTabs(const Ui &ui, RoomDirectory &directory, RoomSearch &search, FavoriteRooms &favorites,
                 QObject *parent = nullptr);

    // Called when the home screen opens: shows the known rooms at once and refreshes the list.
    Q_INVOKABLE void startRoomsListPage();

    RoomListSegment segment() const { return m_segment; }
    int segmentNumber() const { return int(m_segment); }
    // Choosing the tab of the countries a second time leads back to the picker.
    Q_INVOKABLE void selectRoomListSegment(Tavu::RoomListSegment segment);
    bool canSwipeSegments() const;

    // A country's code or `allCountries`; empty while the user is choosing.
    const QString &selectedCountry() const { return m_selectedCountry; }
    static QString allCountriesCode() { return allCountries; }
    Q_INVOKABLE void chooseCountry(const QString &code);
    Q_INVOKABLE void chooseAllCountries() { chooseCountry(allCountries); }
    Q_INVOKABLE void clearSelectedCountry();

    bool hasLoadError() const { return !m_directory.loadErrorKind().isEmpty(); }
    RoomListError loadError() const { return describeLoadErrorKind(m_directory.loadErrorKind()); }
    Q_INVOKABLE void forceRefreshRoomList() { m_directory.refreshRoomsList(RoomDirectory::Reset); }
    // Tries again after an error: at once, or after a while when the service has asked for a pause.
    Q_INVOKABLE void retryLoad();
    bool isIncomplete() const { return m_directory.isIncomplete(); }
    Q_INVOKABLE void loadOtherRooms();

    Q_INVOKABLE void toggleFavoriteRoom(const RoomSummary &room) { m_favorites.toggleFavoriteRoom(room.roomNumber); }

    // Leaves the search or the country. Returns false when neither is open.
    Q_INVOKABLE bool handleRoomsListBack();

    RoomListStats roomsDirectoryStats() const;
    Q_INVOKABLE static QString formatCompactCount(int count); // 999, 1.0k, 12.3k
    bool isPausing() const { return m_directory.isPausing(); }
    bool isSlow() const { return m_directory.isSlow(); }
    // How far the user has scrolled. For the first list this is stored, because the next start shows that list.
    double scrollOffset() const { return isFirst() ? m_directory.scrollOffset() : m_scrollOffset; }
    void setScrollOffset(double offset);
    QList<SegmentPage *> pages() { return {&m_premium, &m_countriesPage, &m_favoritesPage}; }
    SegmentPage *premiumPage() { return &m_premium; }
    SegmentPage *countriesPage() { return &m_countriesPage; }
    SegmentPage *favoritesPage() { return &m_favoritesPage; }
    CountryRows *countries() { return &m_countries; }
    RoomSearch *search() { return &m_search; }

Q_SIGNALS:
    void changed();
    void movedToTop(); // the shown list has other rooms now, so it has to begin at its top
    void roomChosen(const RoomSummary &room); // the user wants to enter this room

private:
    bool isFirst() const { return m_segment == RoomListSegment::Premium; }
    void show(RoomListSegment segment, const QString &country);
    void filterRoomsByCountry(const QString &country);
    void update();
    SegmentPage::Body bodyOf(const SegmentPage &page) const;

    const Ui &m_ui;
    RoomDirectory &m_directory;
    RoomSearch &m_search;
    FavoriteRooms &m_favorites;

    RoomListSegment m_segment = RoomListSegment::Premium;
    QString m_selectedCountry;
    double m_scrollOffset = 0;
    CountryRows m_countries;
    SegmentPage m_premium;
    SegmentPage m_countriesPage;
    SegmentPage m_favoritesPage;
};
