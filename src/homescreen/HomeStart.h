// Brings the user, when the home screen opens, to the room that waits for him: the one that he was in as a guest, that
// in which the program broke off, or one from a link. The last is looked for in the list, where a tap enters it.
#pragma once

#include "browse/RoomSearch.h"
#include "entry/GuestRoomReturn.h"
#include "entry/RoomReturn.h"
#include "homescreen/AppRatingPrompter.h"
#include "services/AppSettingsService.h"
#include "services/DeepLinkService.h"
#include "ui/Ui.h"

class HomeStart : public QObject
{
    Q_OBJECT

public:
    HomeStart(const Ui &ui, AuthService &auth, DeepLinkService &links, RoomController &room,
              GuestRoomReturn &guestRoom, RoomReturn &ownRoom, RoomSearch &search, AvatarCatalog &catalog,
              AppSettingsService &settings, AppRatingPrompter &rating, QObject *parent = nullptr);

    // Below the splash picture the home screen waits for its user.
    void hold() { m_isHeld = true; }
    void release();

    void welcomeBack(); // the user has come back to the window

Q_SIGNALS:
    void otherRoomWanted(); // by a link, while the user is in a room

private:
    bool isHome() const { return !m_isHeld && m_ui.navigator.route() == "/login"; }
    void goElsewhere();
    void onHomeOpened();
    Task<> openWaitingRoom();
    void tryOpenPendingRoom();

    const Ui &m_ui;
    AuthService &m_auth;
    DeepLinkService &m_links;
    RoomController &m_room;
    GuestRoomReturn &m_guestRoom;
    RoomReturn &m_ownRoom;
    RoomSearch &m_search;
    AvatarCatalog &m_catalog;
    AppSettingsService &m_settings;
    AppRatingPrompter &m_rating;
    bool m_isHeld = false;
    Scope m_opening;
    Scope m_warming;
};
