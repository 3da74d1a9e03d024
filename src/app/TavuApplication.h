// The program's long-lived objects, made once and in the order in which they need each other.
#pragma once

#include "Conditions.h"
#include "FirstRun.h"
#include "ForcedUpdate.h"
#include "LaunchGate.h"
#include "Platform.h"
#include "WindowClosing.h"
#include "base/Translations.h"
#include "engine/Application.h"
#include "room/RoomController.h"
#include "rooms/ExitQuestion.h"
#include "rooms/FavoriteRooms.h"
#include "rooms/HomeMenu.h"
#include "rooms/RoomDirectory.h"
#include "rooms/RoomFeed.h"
#include "rooms/RoomListTabs.h"
#include "rooms/RoomPictures.h"
#include "rooms/RoomSearch.h"
#include "services/AppSettingsService.h"
#include "services/AuthService.h"
#include "services/ChatSettings.h"
#include "services/DeepLinkService.h"
#include "services/ExternalLinks.h"
#include "services/ServiceApi.h"
#include "services/ThisDevice.h"
#include "services/TitlebarColorService.h"
#include "ui/Dialogs.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"
#include "ui/Openers.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

class TavuApplication : public Application
{
public:
    TavuApplication(const Start &start, Platform platform);
    ~TavuApplication() override;

private:
    void chooseLocale();
    void addRoutes();
    void openDoors();
    LaunchSteps launchSteps();
    Task<> nextFrame();
    void endProcess();

    QQuickView &m_view;
    const Platform m_platform;
    Clock &m_clock = m_platform.clock;
    Preferences &m_preferences = m_platform.preferences;
    Translations m_translations;

    ServiceAddresses m_addresses{m_platform.settings.serviceOrigin};
    ServiceApi m_api{m_clock, m_platform.http, m_addresses, m_platform.settings.appKey};
    ThisDevice m_device{m_clock, m_platform.secureStorage, m_preferences};
    SecureSessionStore m_sessionStore{m_clock, m_platform.secureStorage, m_preferences};
    AuthService m_auth{m_clock, m_sessionStore};
    ChatSettings m_chatSettings{nullptr};
    ExternalLinks m_links{m_platform.launcher};
    AppSettingsService m_appSettings{m_clock, m_preferences, m_api};
    TitlebarColorService m_titleBar;
    DeepLinkService m_deepLinks;

    Theme m_theme{m_chatSettings};
    Navigator m_navigator{nullptr};
    Dialogs m_dialogs{nullptr};
    Notices m_notices{m_clock};
    Openers m_openers{nullptr};
    Pictures m_pictures{m_platform.http, m_clock, m_platform.cacheFolder + "/pictures"};
