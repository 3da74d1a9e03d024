#include "HomeStart.h"

HomeStart::HomeStart(const Ui &ui, AuthService &auth, DeepLinkService &links, RoomController &room,
                     GuestRoomReturn &guestRoom, RoomReturn &ownRoom, RoomSearch &search, AvatarCatalog &catalog,
                     AppSettingsService &settings, AppRatingPrompter &rating, QObject *parent)
    : QObject(parent), m_ui(ui), m_auth(auth), m_links(links), m_room(room), m_guestRoom(guestRoom),
      m_ownRoom(ownRoom), m_search(search), m_catalog(catalog), m_settings(settings), m_rating(rating)
{
    connect(&ui.navigator, &Navigator::routeChanged, this, &HomeStart::onHomeOpened);
    connect(&auth, &AuthService::signedIn, this, [this] {
        if (isHome() && !m_opening.isRunning())
            m_opening.run(openWaitingRoom());
    });
    connect(&links, &DeepLinkService::roomNumberArrived, this, [this](qint64 number) {
        if (number == m_room.roomNumber())
            m_links.clearPendingRoom(); // he is there
        else if (m_ui.navigator.holds("/room"))
            Q_EMIT otherRoomWanted();
        else
            goElsewhere();
    });
}

// The program may be bringing him back to his old room, which he doesn't want any more.
void HomeStart::goElsewhere()
{
    if (m_opening.isRunning() && m_room.connectionState() != RoomConnectionState::Disconnected) {
        m_opening.end();
        m_room.leaveRoom();
    }
    tryOpenPendingRoom();
}

void HomeStart::onHomeOpened()
{
    if (!isHome())
        return;
    m_links.start(); // a start that led back into a room hasn't yet
    m_warming.restart(m_settings.fetchAppSettings()); // the service may have something new to announce
    // So that the choice of an avatar opens at once later.
    m_warming.run([this]() -> Task<> { co_await m_catalog.fetchAvatarCatalog(); });
    if (!m_opening.isRunning())
        m_opening.run(openWaitingRoom());
}

void HomeStart::release()
{
    if (std::exchange(m_isHeld, false))
        onHomeOpened();
}

void HomeStart::welcomeBack()
{
    if (isHome() && !m_opening.isRunning())
        m_rating.maybeShowAppRatingPrompt();
}

Task<> HomeStart::openWaitingRoom()
{
    if (m_guestRoom.isUnderWay() || m_room.isInRoom())
        co_return;
    bool isInside = co_await m_guestRoom.enterPendingGuestRoom();
    if (!isInside && !m_links.pendingRoomNumber())
        isInside = co_await m_ownRoom.resumePendingRejoinOnHome();
    if (isInside)
        co_return;
    tryOpenPendingRoom();
    m_rating.maybeShowAppRatingPrompt();
}

// Elsewhere the link waits until the user comes home.
void HomeStart::tryOpenPendingRoom()
{
    const auto number = m_links.pendingRoomNumber();
    if (!number || !isHome())
        return;
    m_links.clearPendingRoom();
    m_ownRoom.dropBackgroundRejoin(); // he has just chosen another
    // Dialogs may be about another room. Somebody who is in his browser to sign in comes back to his own, though.
    if (m_room.connectionState() == RoomConnectionState::Disconnected && !m_auth.isBusy())
        m_ui.dialogs.dismissAll();
    m_search.applyRoomSearchQuery(QString::number(*number));
}
