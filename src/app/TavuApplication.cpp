#include "TavuApplication.h"

#include "base/Assets.h"
#include "base/Signal.h"
#include "platform/FreeMemory.h"
#include "ui/Fonts.h"
#include "ui/Sight.h"

#include <QGuiApplication>
#include <QLocale>
#include <QQmlEngine>
#include <QThreadPool>

using namespace std::chrono_literals;

static const QString serviceAheadKey = QStringLiteral("service_time_ahead_ms");

TavuApplication::TavuApplication(const Application::Start &start, Platform platform)
    : m_view(start.view), m_platform(std::move(platform)),
      m_clock(m_platform.clock, Clock::Duration(m_preferences.integer(serviceAheadKey).value_or(0))),
      m_titleBar(start.messenger, m_userSettings), m_taskbarBadge(start.messenger, m_userSettings),
      m_deepLinks(start.messenger, start.arguments, m_platform.settings.serviceOrigin),
      m_windowClosing(
          start.messenger, m_room, m_dialogs,
          {.bringToFront = [this] { m_platform.bringToFront(m_view); }, .endProcess = [this] { endProcess(); }})
{
    assets::setFolder(start.dataFolder + "/assets");
    fonts::loadAppFont();
    chooseLocale();
    addRoutes();
    openDoors();
    watchWindow();
    watchSignIn();
    // The room tells these when the user leaves it or hides the window, or asks them who is a top supporter. All others
    // begin and end with the room's session.
    m_room.addFeature(m_games);
    m_room.addFeature(m_gifts);
    m_room.addFeature(m_presenceVips);
    m_room.addFeature(m_soundLibrary);
    m_room.addFeature(m_roomReturn);
    QObject::connect(&m_signInDialogs, &SignInDialogs::signedInAnew, &m_listener, [this] { comeBackAsMember(); });
    QObject::connect(&m_roomListTabs, &RoomListTabs::roomChosen, &m_roomEntry, &RoomEntry::joinRoomFromList);
    QObject::connect(&m_roomEntry, &RoomEntry::aboutToConnect, &m_roomDirectory, &RoomDirectory::saveRoomListSnapshot);
    QObject::connect(&m_roomLink, &RoomLink::arrivedInRoom, &m_roomExit, &RoomExit::confirmLeaveRoom);
    QObject::connect(&m_roomExit, &RoomExit::stays, &m_deepLinks, &DeepLinkService::clearPendingRoom);
    m_clock.onCorrected = [this](Clock::Duration ahead) {
        m_preferences.write(serviceAheadKey, qint64(ahead.count()));
        m_auth.lookAgainAtExpiry();
    };
    m_preferences.onSavingFailed = [this] { tellOfSettings("error.settings_not_saved"); };
    m_flows.run(goWithoutLostSettings());
    m_dialogs.watchInput(m_clock);
    m_dialogs.hasToAnswer = [this] {
        return m_quiz.player()->isPlaying() || (m_games.isOpen() && !m_games.isMinimized()) ||
               m_dialogs.shows("PollVotingView"); // for a minute at most
    };
    m_dialogs.isAsked = [this] { return m_quiz.player()->isAsked(); };
    QObject::connect(&m_chat, &Chat::pictureDeleted, &m_pictures, &Pictures::drop);
    m_flows.run(m_auth.initializeAuth());
    m_homeStart.holdBack();
    QObject::connect(&m_launchGate, &LaunchGate::changed, &m_listener, [this] {
        if (m_launchGate.content() == LaunchGate::Content::ForcedUpdate) {
            // Behind that page he would still be heard and seen in a room.
            m_homeStart.holdBack();
            m_room.leaveRoom();
        } else if (m_launchGate.isOpen()) {
            m_homeStart.letGo();
        }
    });
    m_launchGate.beginLaunch();

    m_view.engine()->addImportPath("qrc:/qt/qml");
    m_view.setSource(QUrl("qrc:/qt/qml/Tavu/App/LaunchView.qml"));
}

TavuApplication::~TavuApplication()
{
    // The views use the members that are deleted now, so they are deleted first.
    m_view.setSource({});
}

void TavuApplication::chooseLocale()
{
    const QString system = QLocale::system().uiLanguages().value(0);
    m_translations.setLocale(Translations::chooseStartLocale(m_preferences.text("locale").value_or(system)));
    QObject::connect(&m_translations, &Translations::localeChanged, &m_listener,
                     [this] { m_preferences.write("locale", m_translations.locale()); });
}

void TavuApplication::addRoutes()
{
    m_navigator.addRoute(Navigator::home, QUrl("qrc:/qt/qml/Tavu/HomeScreen/HomeScreen.qml"));
    m_navigator.addRoute("/room", QUrl("qrc:/qt/qml/Tavu/RoomScreen/RoomScreen.qml"));
    m_navigator.addRoute("/audio-transition", QUrl("qrc:/qt/qml/Tavu/Entry/AudioTransitionResumeScreen.qml"));
    const QString own = "qrc:/qt/qml/Tavu/App/";
    m_navigator.addRoute("/language", QUrl(own + "LanguageScreen.qml"));
    m_navigator.addRoute("/terms-page", QUrl(own + "TermsPage.qml"));
    // Agreed, although nothing opens these two: the start checks the version behind the splash picture, and a
    // first run accepts the terms on the language screen.
    m_navigator.addRoute("/splash", QUrl(own + "SplashRouteScreen.qml"));
    m_navigator.addRoute("/terms", QUrl(own + "TermsAcceptanceScreen.qml"));
}

void TavuApplication::openDoors()
{
    m_openers.offer("about", {.icon = "info-outline", .text = "login.menu.about"}, [this](const QVariantMap &) {
        m_flows.run([this]() -> Task<> {
            const QVariantMap values{{"version", ServiceApi::appVersion()}};
            co_await m_dialogs.showAppDialog("AboutDialog", values);
        });
    });
    m_openers.offer("support_room", {.icon = "support-agent", .text = "login.menu.support_room"},
                    [this](const QVariantMap &) { m_roomEntry.joinSupportRoom(); });
    m_openers.offer("reload", {.icon = "refresh", .text = "login.menu.reload"},
                    [this](const QVariantMap &) { m_roomListTabs.forceRefreshRoomList(); });
    m_openers.offer("root_panel", {.icon = "admin-panel-settings", .text = "login.menu.root_panel"},
                    [this](const QVariantMap &) { m_links.launchExternalUrl(m_addresses.rootPanel()); });
    m_openers.offer("room_status", {.icon = "mood", .text = "room.drawer.status_short"},
                    [this](const QVariantMap &) { m_ownStatus.showStatusDialog(); });
    m_openers.offer("forced_update", [this](const QVariantMap &values) {
        const QString unknown; // the refusal names no version, so none is shown
        m_launchGate.requireUpdate(
            {.minVersion = unknown, .currentVersion = unknown, .updateMessage = values.value("message").toString()});
    });
}

void TavuApplication::watchWindow()
{
    QObject::connect(qGuiApp, &QGuiApplication::applicationStateChanged, &m_listener,
                     [this](Qt::ApplicationState state) {
                         m_chat.setWindowActive(state == Qt::ApplicationActive);
                         m_taskbarBadge.setWindowActive(state == Qt::ApplicationActive);
                         m_notices.setWindowActive(state == Qt::ApplicationActive);
                         if (state != Qt::ApplicationActive)
                             return;
                         watchRoomsInSight();
                         m_homeStart.onWindowActivated();
                     });
    QObject::connect(&m_navigator, &Navigator::routeChanged, &m_listener, [this] { watchRoomsInSight(); });
    // Showcases show sent gifts, so they are out of date when the wallet has changed. Agreed: they are also loaded anew
    // after each stay in a room.
    QObject::connect(&m_giftWallet, &GiftWallet::changed, &m_listener, [this] { m_giftShowcases.clearCache(); });
    QObject::connect(&m_room, &RoomController::sessionChanged, &m_listener, [this] { m_giftShowcases.clearCache(); });
    // The home screen has entries that are shown only when the service has gifts, so the catalog is needed there, too.
    QObject::connect(&m_navigator, &Navigator::routeChanged, &m_listener, [this] {
        if (m_navigator.route() == Navigator::home)
            m_flows.run(m_giftCatalog.fetchGiftCatalog());
    });
    QObject::connect(&m_view, &QWindow::visibilityChanged, &m_listener,
                     [this](QWindow::Visibility visibility) { setWindowMinimized(visibility == QWindow::Minimized); });
    const auto tidyUpSoon = [this] { m_tidying.restart([this] { return tidyUp(); }); };
    QObject::connect(&m_view, &QQuickWindow::activeFocusItemChanged, &m_listener, tidyUpSoon);
    QObject::connect(&m_carets, &Carets::rested, &m_listener, tidyUpSoon); // closing the emoji doesn't move the focus
    tidyUpSoon(); // the start has freed memory, too
    QObject::connect(&m_chat, &Chat::unseenCountChanged, &m_listener,
                     [this] { m_taskbarBadge.updateTaskbarBadge(m_chat.unseenCount()); });
}

void TavuApplication::watchSignIn()
{
    showPersonalThings(); // of whoever used the program last, until it is known who is signed in
    // The device's identity is read as soon as somebody signs in. Entering a room needs it, and the key ring that holds
    // it may be slow.
    QObject::connect(&m_auth, &AuthService::accountChanged, &m_listener, [this] { followAccount(); });
    m_api.onSessionEnded = [this](const HttpRequest &refused) { m_sessionStore.endSessionOf(refused); };
    QObject::connect(&m_auth, &AuthService::sessionEnded, &m_listener, [this] {
        if (m_room.isInRoom())
            m_askingToSignIn.restart(askToSignInAgain());
    });
    QObject::connect(&m_auth, &AuthService::signedIn, &m_listener, [this] {
        m_askingToSignIn.end();
        m_flows.run([this]() -> Task<> { co_await m_device.waitForDeviceIdentity(); });
        m_giftSending.resumePayments();
        m_redemption.resumePayments();
    });
    QObject::connect(&m_auth, &AuthService::changed, &m_listener, [this] { m_profiles.clear(); });
    QObject::connect(&m_auth, &AuthService::signedOut, &m_listener, [this] {
        m_preferences.signedOut();
        forgetTraces();
        showPersonalThings();
    });
    QObject::connect(&m_auth, &AuthService::attemptEnded, &m_listener, [this] { m_platform.bringToFront(m_view); });
    QObject::connect(&m_auth, &AuthService::sessionNotKept, &m_listener, [this] { tellThatTheSessionEnds(); });
    QObject::connect(&m_auth, &AuthService::sessionLockedAway, &m_listener, [this] {
        m_notices.showSnackBar(m_translations.text("login.signin.locked_away"), {}, std::chrono::seconds(12));
    });
    QObject::connect(&m_links, &ExternalLinks::failed, &m_listener,
                     [this] { m_notices.showSnackBar(m_translations.text("error.no_browser")); });
}

// Somebody else can also sign in without a sign-out before, when the first one's session has run out.
void TavuApplication::followAccount()
{
    const auto account = m_auth.currentAccount().value_or(StoredAccount());
    const qint64 before = m_changes.account();
    m_changes.setAccount(account.id);
    if (before != 0 && before != account.id) {
        m_notices.forgetFormerUser();
        m_giftWallet.clear();
        m_giftSending.forgetNews();
        m_redemption.clear();
        m_giftShowcases.clearCache();
    }
    if (account.id == 0)
        return;
    const qint64 owner = m_preferences.account();
    m_preferences.signedIn(account.isGuest() ? 0 : account.id);
    if (owner == m_preferences.account())
        return;
    if (owner != 0)
        forgetTraces();
    showPersonalThings();
}

// Somebody has signed in. Within a room he stays, but if another account was there, whose session had run out, he must not
// appear under its name.
void TavuApplication::comeBackAsMember()
{
    if (!m_room.isInRoom())
        return;
    const StoredAccount &former = m_room.localUser()->join().account;
    if (!former.isGuest() && former.id != m_changes.account()) {
        m_room.leaveRoom();
        return;
    }
    m_chat.takeAlong(m_changes.account());
    if (m_chat.conversations()->count() == 0) {
        m_guestRoomReturn.rejoinRoomAfterGuestSignIn();
        return;
    }
    m_flows.run([this]() -> Task<> {
        co_await m_clock.sleep(500ms); // else what the others are told now would be lost with the connection
        m_guestRoomReturn.rejoinRoomAfterGuestSignIn();
    });
}

// In a room, hardly anything that needs the session asks for it. Without one he couldn't come back after a break.
Task<> TavuApplication::askToSignInAgain()
{
    const bool isCalled = co_await m_ui.waitUntilFree("login", m_ui.text("rooms.session_expired"));
    const bool isStillOver = !m_auth.isSignedIn() && m_room.isInRoom();
    if (isStillOver)
        m_openers.open("sign_in", {{"focus", isCalled}});
}

void TavuApplication::showPersonalThings()
{
    m_userSettings.loadAgain();
    m_favoriteRooms.loadFavoriteRooms();
    m_ignoredUsers.forget();
    m_flows.run(m_ignoredUsers.loadIgnoredUsers());
    m_chatPrivacy.setAccount(m_preferences.account());
}

// What the former user has left behind, beside his settings, must not be found by the next.
void TavuApplication::forgetTraces()
{
    m_dialogs.dismissWithAccount();
    m_pictures.forgetAll();
    m_games.forgetPlayer();
    m_files.forgetFolder();
    m_roomSearch.closeRoomSearch();
    m_clipboard.forget();
}

// The user is told this only once, as he can't change it.
void TavuApplication::tellThatTheSessionEnds()
{
    const QString told = "session_end_told_v1";
    if (m_preferences.boolean(told).value_or(false))
        return;
    m_preferences.write(told, true);
    m_notices.showSnackBar(m_translations.text("login.signin.not_kept"), {}, std::chrono::seconds(12));
}

// The program must start even when the settings can't be read, for instance because the file belongs to another user.
Task<> TavuApplication::goWithoutLostSettings()
{
    Preferences *found = co_await awaitPreferences(m_clock, m_preferences);
    if (found)
        co_return;
    m_preferences.goWithout();
    tellOfSettings("error.settings_unreadable");
}

void TavuApplication::tellOfSettings(const QString &text)
{
    const QVariantMap values{{"file", m_preferences.place()}};
    m_notices.showSnackBar(m_translations.text(text, values), {}, std::chrono::seconds(12));
}

// The list of rooms is kept up to date while it is in sight, and refreshed when the user comes back to it.
void TavuApplication::watchRoomsInSight()
{
    m_roomDirectory.setShown(m_navigator.route() == Navigator::home && !m_isMinimized);
}

void TavuApplication::setWindowMinimized(bool minimized)
{
    m_isMinimized = minimized;
    watchRoomsInSight();
    if (minimized)
        m_room.enterBackground();
    else
        m_room.resumeForeground();
}

LaunchSteps TavuApplication::launchSteps()
{
    return {
        .checkAppVersion = [this] { return ::checkAppVersion(m_api); },
        .initChatSettings = [this] { return m_userSettings.initChatSettings(m_clock, m_preferences); },
        .startDeepLinks = [this] { m_deepLinks.start(); },
        .loadCachedAppSettings = [this] { return m_appSettings.loadCachedAppSettings(); },
        .refreshAppSettings = [this] { return m_appSettings.refreshAppSettings(); },
        .prefetchRoomList = [this] { return m_roomDirectory.prefetchRoomList(); },
        .nextFrame = [this] { return nextFrame(); },
        .tryRejoinPendingRoom = [this] { return m_soundRestart.tryRejoinPendingRoomOnLaunch(); },
    };
}

Task<> TavuApplication::nextFrame()
{
    m_view.update();
    // A minimised window draws no frame, so there is a limit.
    co_await within(m_clock, std::chrono::milliseconds(500), emitted(&m_view, &QQuickWindow::frameSwapped));
}

// Gives freed memory back to the system, which the C library does only when it is told to. That is worth it after a
// sheet, a page or the emoji have closed, so it is begun whenever the keyboard's focus moves or the user stops writing.
Task<> TavuApplication::tidyUp()
{
    co_await m_clock.sleep(10s);
    m_view.engine()->collectGarbage();
    QThreadPool::globalInstance()->start(giveBackFreeMemory);
}

void TavuApplication::endProcess()
{
    if (!m_ending.isRunning())
        m_ending.run(leaveAndEnd());
}

// The service must hear that the user has left his room, also when he did so a moment ago: he would else keep the stage
// from others, and his time there would be lost.
Task<> TavuApplication::leaveAndEnd()
{
    co_await within(m_clock, 4s, m_room.leaveAndReport()); // one that is still connecting takes three to be left
    co_await within(m_clock, 1s, m_changes.allSettled()); // what he has just asked for is on its way
    m_roomDirectory.saveBeforeEnd();
    m_platform.endProcess();
}
