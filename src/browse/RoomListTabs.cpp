/*
 * Decides what each of the three pages on the home screen shows. The user's choices go through
 * show(), which sets the segment, the scroll offset and the country filter, has the directory
 * load, and then calls update(). Changes of the directory and of the favorites end in update()
 * too, which works out the body of every page again and emits changed(). The rows follow the
 * loaded rooms by themselves; here they only get their filters. An open search doesn't alter the
 * pages, so it merely passes its signal on.
 */
#include "RoomListTabs.h"

#include "base/Translations.h"

using namespace std::chrono_literals;

RoomListTabs::RoomListTabs(const Ui &ui, RoomDirectory &directory, RoomSearch &search, FavoriteRooms &favorites,
                           QObject *parent)
    : QObject(parent), m_ui(ui), m_directory(directory), m_search(search), m_favorites(favorites),
      m_premium(directory.rooms(), favorites), m_countriesPage(directory.rooms(), favorites),
      m_favoritesPage(directory.rooms(), favorites)
{
    // This filter and the one for the favorites are set once. Only the countries page gets other
    // filters later, in filterRoomsByCountry().
    m_premium.rows()->show([](const ListedRoom &room) { return room.summary.isPremium(); });
    m_favoritesPage.rows()->show(
        [this](const ListedRoom &room) { return m_favorites.contains(room.summary.roomNumber); }, RoomOrder::AsListed);
    connect(&directory, &RoomDirectory::changed, this, &RoomListTabs::update);
    connect(&search, &RoomSearch::changed, this, &RoomListTabs::changed);
    // Qt calls slots in the order in which they were connected. The rows of the favorites page
    // connected to this signal when they were built, so their count is already right when update()
    // asks for it.
    connect(&favorites, &FavoriteRooms::toggled, this, [this] {
        update();
        if (m_segment == RoomListSegment::Favorites)
            Q_EMIT movedToTop(); // Agreed: this list goes back to its top when a star is set or taken away
    });
    update();
}

// Unlike show(), this neither sets the scroll offset to 0 nor emits movedToTop(), so that the
// first list can open at its stored place.
void RoomListTabs::startRoomsListPage()
{
    if (!m_directory.isLoadingMore())
        m_directory.refreshRoomsList(RoomDirectory::Force);
    m_search.closeRoomSearch();
    m_segment = RoomListSegment::Premium;
    filterRoomsByCountry({});
    update();
}

void RoomListTabs::selectRoomListSegment(RoomListSegment segment)
{
    m_search.closeRoomSearch();
    // Choosing the current tab again while no country is selected only closes the search: the list
    // keeps its place and nothing is loaded.
    if (segment != m_segment || !m_selectedCountry.isEmpty())
        show(segment, {});
}

void RoomListTabs::chooseCountry(const QString &code)
{
    show(RoomListSegment::Countries, code);
}

void RoomListTabs::clearSelectedCountry()
{
    show(m_segment, {});
}

void RoomListTabs::show(RoomListSegment segment, const QString &country)
{
    m_segment = segment;
    // isFirst() looks at m_segment, so the segment has to be set before this. Going from the first
    // list to another one thus resets m_scrollOffset and keeps the offset that the directory
    // stores.
    setScrollOffset(0);
    filterRoomsByCountry(country);
    // With known rooms the list stays and only further ones are asked for. Without any it is
    // fetched from the start, unless loading is already under way.
    if (!m_directory.rooms().isEmpty()) {
        m_directory.dismissLoadError();
        m_directory.loadMoreRooms();
    } else if (!m_directory.isLoadingMore()) {
        m_directory.refreshRoomsList(RoomDirectory::Reset);
    }
    update();
    Q_EMIT movedToTop();
}

// An empty country leaves the page without rows and without a filter, as the picker is shown then.
// For a single country the code is searched for in upper case between commas: "eg" becomes ",EG,",
// so it can't match a part of a longer entry.
void RoomListTabs::filterRoomsByCountry(const QString &country)
{
    m_selectedCountry = country;
    // allCountries is a marker that only the tabs and their view use, so the directory gets an
    // empty text for it.
    m_directory.setSelectedCountry(country == allCountries ? QString() : country);
    RoomRows *rows = m_countriesPage.rows();
    if (country.isEmpty())
        rows->showOnly({});
    else if (country == allCountries) // Agreed: without the premium rooms, which a single country's list does show
        rows->show([](const ListedRoom &room) { return !room.summary.isPremium(); });
    else
        rows->show(
            [code = u',' + country.toUpper() + u','](const ListedRoom &room) { return room.countries.contains(code); });
}

void RoomListTabs::setScrollOffset(double offset)
{
    if (isFirst())
        m_directory.setScrollOffset(offset);
    else
        m_scrollOffset = offset;
}

bool RoomListTabs::canSwipeSegments() const
{
    return !m_search.isOpen() && m_selectedCountry.isEmpty();
}

void RoomListTabs::retryLoad()
{
    if (loadError().isRateLimited) {
        if (!m_directory.rooms().isEmpty()) // else the page tells it in their place
            m_ui.notices.showSnackBar(m_ui.text("rooms.rate_limited_hint"), {}, 3s);
        m_directory.retryRoomsAfterRateLimit();
    } else {
        forceRefreshRoomList();
    }
}

void RoomListTabs::loadOtherRooms()
{
    if (m_directory.hasToWait())
        m_ui.notices.showSnackBar(m_ui.text("rooms.rate_limited_hint"), {}, 3s);
    else
        m_directory.loadMoreRooms();
}

// Each call leaves one layer: when a search is open over a country's list, the first call closes
// the search and the second returns to the picker.
bool RoomListTabs::handleRoomsListBack()
{
    if (m_search.isOpen())
        m_search.closeRoomSearch();
    else if (!m_selectedCountry.isEmpty())
        clearSelectedCountry();
    else
        return false;
    return true;
}

RoomListStats RoomListTabs::roomsDirectoryStats() const
{
    const RoomListFigures &figures = m_directory.figures();
    RoomListStats stats{
        .totalRooms = figures.totalCount,
        .totalOnline = figures.totalOnline,
        .premiumRooms = figures.premiumCount,
        .premiumOnline = figures.premiumOnline,
        .favoriteRooms = m_favorites.roomNumbers().size(),
        .countries = figures.countryRoomCounts.size(),
    };
    // With five favorites of which three are loaded, favoriteRooms is 5 but favoriteOnline is the
    // sum of those three.
    for (const qint64 roomNumber : m_favorites.roomNumbers()) {
        if (const auto room = m_directory.rooms().find(roomNumber))
            stats.favoriteOnline += room->summary.onlineCount;
    }
    if (stats.premiumRooms < 1) { // not every answer of the service tells their number
        // Both figures are replaced together, so that they describe the same rooms, namely the
        // loaded premium ones.
        stats.premiumRooms = m_premium.rows()->count();
        stats.premiumOnline = m_premium.rows()->onlineCount();
    }
    return stats;
}

// Rounds to one decimal, so 1260 becomes 1.3k. There is no larger unit: 1200000 becomes 1200.0k.
QString RoomListTabs::formatCompactCount(int count)
{
    return count < 1000 ? QString::number(count) : QString::number(double(count) / 1000, 'f', 1) + 'k';
}

void RoomListTabs::update()
{
    m_countries.update(m_directory.figures());
    for (SegmentPage *page : pages()) {
        const SegmentPage::Body body = bodyOf(*page);
        // The second value is true when there is an error that the body itself doesn't tell, for
        // example when the known rooms stay visible after a failed refresh.
        page->show(body, hasLoadError() && body != SegmentPage::Loading && body != SegmentPage::LoadError);
    }
    Q_EMIT changed();
}

// The first test that applies decides, so their order matters. The page is recognized by its
// address and has to be one of this object's three; any other would be treated like the premium
// page.
SegmentPage::Body RoomListTabs::bodyOf(const SegmentPage &page) const
{
    const bool isCountries = &page == &m_countriesPage;
    const bool isFavorites = &page == &m_favoritesPage;
    const bool hasRooms = !m_directory.rooms().isEmpty();
    // The picker needs only the figures, so neither an error nor a reload takes it away once there
    // are countries to choose from.
    if (isCountries && m_selectedCountry.isEmpty()) {
        const bool isEmpty = m_directory.figures().countryRoomCounts.isEmpty();
        return m_directory.isLoading() && isEmpty ? SegmentPage::Loading : SegmentPage::CountryPicker;
    }
    if (m_directory.isLoading())
        return SegmentPage::Loading;
    if (hasLoadError() && !(loadError().isKnown && hasRooms))
        return SegmentPage::LoadError;
    if (page.rows()->count() > 0)
        return SegmentPage::Rooms;
    // Without a single star, further rooms can't change the result, so this comes before the tests
    // for loading. When there are stars but none of their rooms is loaded, the same answer has to
    // wait until loading is over and complete.
    if (isFavorites && hasRooms && m_favorites.roomNumbers().isEmpty())
        return SegmentPage::NoFavorites;
    if (m_directory.isLoadingMore())
        return SegmentPage::Loading;
    if (m_directory.isIncomplete())
        return SegmentPage::Incomplete;
    if (isFavorites && hasRooms)
        return SegmentPage::NoFavorites;
    if (isCountries && hasRooms && m_selectedCountry != allCountries)
        return SegmentPage::NoRoomsForCountry;
    return SegmentPage::NoRooms;
}
