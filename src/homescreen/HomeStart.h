// Does what has to happen when the home screen opens. It brings the user to a room that he wants to return to: the one
// that he was in as a guest, or the one in which the program ended unexpectedly; or to the room of a link. It also asks
// the service for its announcement.
#pragma once

#include "entry/GuestRoomReturn.h"
#include "entry/RoomLink.h"
#include "homescreen/AppRatingPrompter.h"
#include "services/AppSettingsService.h"
#include "ui/Ui.h"

class HomeStart : public QObject
{
    Q_OBJECT

public:
    HomeStart(const Ui &ui, AuthService &auth, RoomController &room, RoomLink &link, GuestRoomReturn &guestRoom,
              RoomReturn &roomReturn, AvatarCatalog &catalog, AppSettingsService &settings, AppRatingPrompter &rating);

    // While the splash picture or the request to update covers the home screen, nothing may happen there.
    void holdBack();
    void letGo();

    void onWindowActivated();

private:
    bool isHome() const { return !m_isHeldBack && m_ui.navigator.route() == Navigator::home; }
    void followLink();
    void onHomeOpened();
    Task<> bringIntoRoom();

    const Ui &m_ui;
    RoomController &m_room;
    RoomLink &m_link;
    GuestRoomReturn &m_guestRoom;
    RoomReturn &m_roomReturn;
    AvatarCatalog &m_catalog;
    AppSettingsService &m_settings;
    AppRatingPrompter &m_rating;
    bool m_isHeldBack = false;
    Scope m_bringing; // the user into the room to which he wants to return
    Scope m_loading;
};
