#include "HomeStart.h"

HomeStart::HomeStart(const Ui &ui, AuthService &auth, RoomController &room, RoomLink &link, GuestRoomReturn &guestRoom,
                     RoomReturn &roomReturn, AvatarCatalog &catalog, AppSettingsService &settings,
                     AppRatingPrompter &rating)
    : m_ui(ui), m_room(room), m_link(link), m_guestRoom(guestRoom), m_roomReturn(roomReturn), m_catalog(catalog),
      m_settings(settings), m_rating(rating)
{
    connect(&ui.navigator, &Navigator::routeChanged, this, &HomeStart::onHomeOpened);
    connect(&auth, &AuthService::signedIn, this, [this] {
        if (isHome() && !m_bringing.isRunning())
            m_bringing.run(bringIntoRoom());
    });
    connect(&link, &RoomLink::arrivedOutside, this, &HomeStart::followLink);
}

// The program may just be bringing the user back into his old room. A new link means that he doesn't want that any
// more.
void HomeStart::followLink()
{
    if (m_bringing.isRunning() && m_room.connectionState() != RoomConnectionState::Disconnected) {
        m_bringing.end();
        m_room.leaveRoom();
    }
    if (isHome())
        m_link.tryOpenPendingRoom();
}

void HomeStart::onHomeOpened()
{
    if (!isHome())
        return;
    m_link.takeFirst(); // the link with which the program was started, in case that the start led into a room first
    m_loading.restart(m_settings.fetchAppSettings()); // the service may have something new to announce
    // Loaded now so that the dialog with the avatars opens without delay later.
    m_loading.run([this]() -> Task<> { co_await m_catalog.fetchAvatarCatalog(); });
    if (!m_bringing.isRunning())
        m_bringing.run(bringIntoRoom());
}

void HomeStart::holdBack()
{
    m_isHeldBack = true;
    m_bringing.end();
}

void HomeStart::letGo()
{
    if (std::exchange(m_isHeldBack, false))
        onHomeOpened();
}

void HomeStart::onWindowActivated()
{
    if (isHome() && !m_bringing.isRunning())
        m_rating.maybeShowAppRatingPrompt();
}

Task<> HomeStart::bringIntoRoom()
{
    if (m_guestRoom.isUnderWay() || m_room.isInRoom())
        co_return;
    bool isInside = co_await m_guestRoom.enterPendingGuestRoom();
    if (!isInside && !m_isHeldBack && !m_link.isWaiting())
        isInside = co_await m_roomReturn.resumePendingRejoinOnHome();
    if (isInside || m_isHeldBack) // held back: the room has refused this version of the program
        co_return;
    m_link.tryOpenPendingRoom();
    m_rating.maybeShowAppRatingPrompt();
}
