// Brings the user, when the home screen opens, to the room that waits for him: the one that he was in as a
// guest, or one from a link. The latter is looked for in the list, where a tap enters it.
#pragma once

#include "browse/RoomSearch.h"
#include "entry/GuestRoomReturn.h"
#include "services/AppSettingsService.h"
#include "services/DeepLinkService.h"
#include "ui/Ui.h"

class HomeStart : public QObject
{
    Q_OBJECT

public:
    HomeStart(const Ui &ui, AuthService &auth, DeepLinkService &links, RoomController &room,
              GuestRoomReturn &guestRoom, RoomSearch &search, AvatarCatalog &catalog, AppSettingsService &settings,
              QObject *parent = nullptr);

Q_SIGNALS:
    void otherRoomWanted(); // by a link, while the user is in a room

private:
    bool isHome() const { return m_ui.navigator.route() == "/login"; }
    void onHomeOpened();
    Task<> openWaitingRoom();
    void tryOpenPendingRoom();

    const Ui &m_ui;
    AuthService &m_auth;
    DeepLinkService &m_links;
    RoomController &m_room;
    GuestRoomReturn &m_guestRoom;
    RoomSearch &m_search;
    AvatarCatalog &m_catalog;
    AppSettingsService &m_settings;
    Scope m_opening;
    Scope m_warming;
};
