// What happens when the home screen opens. It brings the user to the room that waits for him: the one that he was in as a
// guest, that in which the program broke off, or one from a link. And it asks the service what is new.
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
              RoomReturn &ownRoom, AvatarCatalog &catalog, AppSettingsService &settings, AppRatingPrompter &rating);

    // While the splash picture covers the home screen, nothing may happen there yet.
    void hold() { m_isHeld = true; }
    void release();

    void welcomeBack(); // the user has come back to the window

private:
    bool isHome() const { return !m_isHeld && m_ui.navigator.route() == "/login"; }
    void followLink();
    void onHomeOpened();
    Task<> openWaitingRoom();

    const Ui &m_ui;
    RoomController &m_room;
    RoomLink &m_link;
    GuestRoomReturn &m_guestRoom;
    RoomReturn &m_ownRoom;
    AvatarCatalog &m_catalog;
    AppSettingsService &m_settings;
    AppRatingPrompter &m_rating;
    bool m_isHeld = false;
    Scope m_opening;
    Scope m_warming;
};
