// The program's long-lived objects, made once and in the order in which they need each other.
#pragma once

#include "Conditions.h"
#include "FirstRun.h"
#include "ForcedUpdate.h"
#include "LaunchGate.h"
#include "Platform.h"
#include "WindowClosing.h"
#include "account/AccountDialogs.h"
#include "account/AuthService.h"
#include "account/SignInDialogs.h"
#include "activities/Assistant.h"
#include "activities/Games.h"
#include "activities/LuckyWheel.h"
#include "activities/Polls.h"
#include "activities/Quiz.h"
#include "activities/RoomMusic.h"
#include "activities/SoundLibrary.h"
#include "admin/Admin.h"
#include "admin/AdminPanelDoor.h"
#include "base/Translations.h"
#include "browse/FavoriteRooms.h"
#include "browse/RoomDirectory.h"
#include "browse/RoomFeed.h"
#include "browse/RoomListTabs.h"
#include "browse/RoomPictures.h"
#include "browse/RoomSearch.h"
#include "cameras/CameraDialogs.h"
#include "chat/AnnouncementComposer.h"
#include "chat/ChatPhotos.h"
#include "chat/EmojiList.h"
#include "chat/MessageActions.h"
#include "chat/MoreOptions.h"
#include "chat/SavedMessages.h"
#include "chat/SavedRoomChat.h"
#include "chat/VoicePlayers.h"
#include "chat/VoiceRecording.h"
#include "engine/Application.h"
#include "entry/JoinTokenPrefetch.h"
#include "entry/SoundRestart.h"
#include "gifts/GiftPicker.h"
#include "gifts/Gifts.h"
#include "gifts/Leaderboard.h"
#include "gifts/PresenceVipCache.h"
#include "gifts/ShowcaseDoors.h"
#include "homescreen/ExitQuestion.h"
#include "homescreen/HomeMenu.h"
#include "homescreen/HomeStart.h"
#include "profile/ProfileDoor.h"
#include "profile/ProfileEditor.h"
#include "room/RoomController.h"
#include "room/SoundEffectsPlayer.h"
#include "roomscreen/MainArea.h"
#include "roomscreen/OwnStatus.h"
#include "roomscreen/PeopleMenus.h"
#include "roomscreen/RoomExit.h"
#include "roomscreen/RoomMenu.h"
#include "roomscreen/StageBar.h"
#include "services/AppSettingsService.h"
#include "services/DeepLinkService.h"
#include "services/DesktopTaskbarBadgeService.h"
#include "services/ExternalLinks.h"
#include "services/JoinTraceReports.h"
#include "services/KeyRing.h"
#include "services/PersonalPreferences.h"
#include "services/ServiceApi.h"
#include "services/ThisDevice.h"
#include "services/TitlebarColorService.h"
#include "services/UserSettings.h"
#include "settings/SettingsDialogs.h"
#include "ui/AppFilePicker.h"
#include "ui/Carets.h"
#include "ui/Clipboard.h"
#include "ui/Dialogs.h"
#include "ui/Letters.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"
#include "ui/Openers.h"
#include "ui/Pictures.h"
#include "ui/Pointer.h"
#include "ui/Theme.h"

#include <QQuickView>

// Wires the program together: later members receive earlier ones as constructor arguments, so
// moving a declaration can hand out an object that isn't made yet. The constructor's body then
// connects them, starts the launch gate and loads the first view last. From there on, control
// comes in through signals, messenger calls and named openers, and longer work runs as coroutines
// in the Scope members. Who is signed in is kept in both m_changes and m_preferences, and
// followAccount() brings them into line. At the end the view is emptied first, then the members go
// in reverse order.
class TavuApplication
{
public:
    // The view in start is kept by reference and used until the destructor, so it must outlive
    // this object. Home start is held back before the launch begins, and let go when the gate
    // opens.
    TavuApplication(const Application::Start &start, Platform platform);
    ~TavuApplication();

    // Also called by the view's own visibility signal, so the same state can arrive twice. The
    // flag is stored first because watchRoomsInSight() reads it.
    void setWindowMinimized(bool minimized);

private:
    // A saved locale goes before the system's first language. The saving handler is connected only
    // after the start locale is set, so that choice isn't written down as if the user had made it.
    void chooseLocale();
    void addRoutes();
    void openDoors();
    // Losing the focus is passed on to the chat, the badge and the notices. Only gaining it goes
    // further, to the room list and the home start.
    void watchWindow();
    void watchSignIn();
    // The mark is written before the notice is shown, and a missing mark counts as not yet told.
    void tellThatTheSessionEnds();
    Task<> goWithoutLostSettings();
    // Makes two comparisons. If m_changes goes from account 7 to 9, the wallet, gift news and
    // showcases are cleared; from 0 to 9 they are kept. Then the owner of the preferences is
    // compared, with a guest passed as 0: a former owner other than 0 has his traces removed, and
    // the personal things are loaded again. Without an account it returns before that, as the
    // signedOut handler does this work.
    void followAccount();
    // Relies on followAccount() having put the new account into m_changes already. If member 7 was
    // in the room and 9 signs in, the room is left; if 7 signs in again, or a guest was there, the
    // chat is taken along and the room joined again.
    void comeBackAsMember();
    // The state is checked after the wait, not before, because the user may have signed in or left
    // the room meanwhile.
    Task<> askToSignInAgain();
    // The ignored users are forgotten before the new list is loaded, so the former user's list
    // doesn't apply while the load is running.
    void showPersonalThings();
    void forgetTraces();
    void tellOfSettings(const QString &text);
    // Works out the answer from the route and the flag each time, so its callers may come in any
    // order.
    void watchRoomsInSight();
    // Called while m_launchGate is being made, when the members below it don't exist yet. So it
    // only builds lambdas and runs none of them.
    LaunchSteps launchSteps();
    // Garbage is collected first, so that what it frees can be given back, too. The giving back
    // runs on a pool thread and doesn't hold up the window.
    Task<> tidyUp();
    // Asks for a redraw first, since a window in which nothing changes may draw no frame to wait
    // for.
    Task<> nextFrame();
    // Closing the window, the end of the system's session and the exit question all lead here.
    // While the ending runs, further calls do nothing, so the room isn't left twice.
    void endProcess();
    // Both waits have limits, so at most about 4 + 1 = 5 seconds pass before the room list is
    // saved and the process ends.
    Task<> leaveAndEnd();

    QQuickView &m_view;
    const Platform m_platform;
    // Must stand before m_clock, whose start value is read from it.
    PersonalPreferences m_preferences{m_platform.preferences};
    // Starts with the lead over the system's clock that was saved last: a stored 1500 means 1500
    // ms ahead, a missing value 0. Each correction is written back for the next start.
    ServiceTime m_clock;
    Translations m_translations;
    OpenPopups m_openPopups{m_view, m_clock};
    Letters m_letters{m_clock, m_view, m_openPopups};
    Pointer m_pointer{m_view, m_clock, m_openPopups};
    Carets m_carets{m_clock, m_view};

    ServiceAddresses m_addresses{m_platform.settings.serviceOrigin};
    ServiceApi m_api{m_clock, m_platform.http, m_addresses, m_platform.settings.appKey};
    KeyRing m_keyRing{m_clock, m_platform.secureStorage};
    ThisDevice m_device{m_clock, m_keyRing, m_preferences};
    SecureSessionStore m_sessionStore{m_clock, m_keyRing, m_preferences};
    AuthService m_auth{m_clock, m_sessionStore};
    UserSettings m_userSettings{nullptr}; // no parent, but AppWide wants an argument
    ExternalLinks m_links{m_platform.launcher};
    AppSettingsService m_appSettings{m_clock, m_preferences, m_api};
    TitlebarColorService m_titleBar;
    DesktopTaskbarBadgeService m_taskbarBadge;
    DeepLinkService m_deepLinks;

    Theme m_theme{m_userSettings};
    Navigator m_navigator{nullptr};
    Dialogs m_dialogs{nullptr};
    Notices m_notices{m_clock};
    Openers m_openers{nullptr};
    // Holds the account that followAccount() saw last, 0 for none. leaveAndEnd() also waits for
    // its open changes to settle.
    AccountChanges m_changes;
    const Ui m_ui{m_clock, m_translations, m_dialogs, m_notices, m_openers, m_navigator, m_changes};
    Clipboard m_clipboard{m_ui};
    AppFilePicker m_files{m_platform.filePicker, m_dialogs};
    Pictures m_pictures{m_platform.http, m_clock, m_platform.cacheFolder + "/pictures", m_addresses.serviceOrigin()};

    RoomTokens m_roomTokens{m_clock, m_api, m_translations, m_device};
    JoinTraceReports m_joinTraces{m_api, m_device};
    SoundEffectsPlayer m_sounds{m_platform.soundPlayer, m_userSettings};
    IgnoredUsers m_ignoredUsers{m_clock, m_preferences};
    // The features added to it in the constructor are declared further down, so they are deleted
    // before the room.
    RoomController m_room{{m_ui, m_api, m_sessionStore, m_preferences, m_userSettings, m_ignoredUsers, m_device,
                           m_roomTokens, m_joinTraces, m_sounds, m_platform.mediaDevices, m_platform.makeMediaRoom,
                           m_platform.setKeepScreenAwake}};

    ChatPrivacy m_chatPrivacy{m_preferences, m_ignoredUsers};
    const ChatNeeds m_chatNeeds{m_ui, m_userSettings, m_sounds, m_chatPrivacy, m_api, m_sessionStore};
    Chat m_chat{m_chatNeeds, m_room};
    MessageActions m_messageActions{m_chatNeeds, m_room, m_chat, m_links, m_addresses};
    SavedRoomChat m_savedRoomChat{m_clock, m_preferences, m_room, m_chat};
    EmojiList m_emoji{m_preferences};
    SavedMessages m_savedMessages{m_ui, m_preferences, m_room};
    MoreOptions m_moreOptions{m_ui, m_room};
    VoiceRecording m_voiceRecording{m_chatNeeds, m_room, m_chat, m_platform.voiceRecorder};
    VoicePlayers m_voicePlayers{m_ui, m_platform.makeAudioPlayer};
    ChatPhotos m_chatPhotos{m_chatNeeds, m_room, m_chat, m_files};
    AnnouncementComposer m_announcementComposer{m_ui, m_room, m_chat};

    GiftCatalog m_giftCatalog{m_clock, m_api};
    GiftWallet m_giftWallet{m_api, m_sessionStore, m_giftCatalog};
    const GiftNeeds m_giftNeeds{m_ui, m_api, m_sessionStore, m_preferences, m_links};
    GiftSending m_giftSending{m_giftNeeds, m_giftWallet, m_room};
    GiftPicker m_giftPicker{m_giftNeeds, m_giftCatalog, m_giftWallet, m_giftSending, m_room};
    Leaderboard m_leaderboard{m_giftNeeds, m_giftWallet, m_room};
    PresenceVipCache m_presenceVips{m_giftNeeds, m_giftWallet, m_room};
    Gifts m_gifts{m_ui, m_pictures, m_giftCatalog, m_giftWallet, m_giftSending, m_room};
    GiftShowcases m_giftShowcases{m_clock, m_api, m_sessionStore};
    Redemption m_redemption{m_giftNeeds, m_giftShowcases, m_giftWallet};
    ShowcaseDoors m_showcaseDoors{m_giftNeeds, m_giftCatalog, m_giftShowcases, m_redemption, m_room};

    ProfileService m_profiles{m_clock, m_api, m_sessionStore};
    RegisteredNames m_registeredNames{m_clock, m_api};
    const ProfileNeeds m_profileNeeds{m_ui,   m_api, m_sessionStore, m_profiles, m_registeredNames, m_giftShowcases,
                                      m_links};
    ProfileDoor m_profileDoor{m_profileNeeds, m_room};
    ProfileEditor m_profileEditor{m_profileNeeds, m_files, m_room};

    CameraDialogs m_cameraDialogs{m_ui, m_room};
    Polls m_polls{m_ui, m_sounds, m_room};
    EntryHints m_entryHints{m_ui, m_api, m_room};
    LuckyWheel m_luckyWheel{m_ui, m_api, m_sounds, m_room, m_entryHints};
    SoundLibrary m_soundLibrary{m_ui, m_api, m_sessionStore, m_files, m_room};
    RoomMusic m_roomMusic{m_clock, m_api, m_room, m_soundLibrary};
    // Whether there is a web view is asked once, here, and passed on as a fixed value.
    Games m_games{m_ui, m_preferences, m_room, m_addresses, m_links, Conditions::hasWebView()};
    Assistant m_assistant{{m_ui, m_platform.http, m_addresses, m_sessionStore}, m_room};
    Quiz m_quiz{m_ui, m_sounds, m_api, m_sessionStore, m_room};

    Warnings m_warnings{m_ui, m_api, m_room};
    Admin m_admin{m_ui, m_api, m_room, m_warnings};
    AdminPanelDoor m_adminPanelDoor{m_ui, m_api, m_room, m_files};

    SettingsDialogs m_settingsDialogs{m_ui, m_userSettings, m_platform.mediaDevices};

    SignInService m_signIn{m_clock, m_api, m_platform.launcher, m_device, m_auth, m_translations, m_platform.settings};
    SignInDialogs m_signInDialogs{m_ui, m_auth, m_signIn};
    // The callback awaits leaveRoom(), so the dialogs can wait until the room has been left.
    AccountDialogs m_accountDialogs{m_ui, m_auth, m_api, m_links, [this]() -> Task<> { co_await m_room.leaveRoom(); }};

    RoomFeed m_roomFeed{m_clock, m_api};
    RoomDirectory m_roomDirectory{m_clock, m_roomFeed, m_preferences};
    FavoriteRooms m_favoriteRooms{m_preferences};
    RoomPictures m_roomPictures{m_addresses};
    RoomSearch m_roomSearch{m_clock, m_roomFeed, m_roomDirectory, m_favoriteRooms};
    RoomListTabs m_roomListTabs{m_ui, m_roomDirectory, m_roomSearch, m_favoriteRooms};

    SavedProfiles m_savedProfiles{m_preferences, m_addresses};
    AvatarCatalog m_avatarCatalog{m_clock, m_api, m_pictures};
    ProfileChoice m_profileChoice{m_ui, m_savedProfiles, m_avatarCatalog};
    RoomEntry m_roomEntry{m_ui, m_sessionStore, m_room, m_profileChoice, m_signInDialogs};
    JoinTokenPrefetch m_joinTokenPrefetch{m_roomDirectory, m_savedProfiles, m_auth, m_roomTokens};
    PendingGuestRoom m_pendingGuestRoom{m_clock, m_preferences};
    GuestRoomReturn m_guestRoomReturn{m_ui, m_auth, m_room, m_roomEntry, m_pendingGuestRoom, m_roomDirectory};
    PendingRejoin m_pendingRejoin{m_clock, m_preferences, m_platform.dataFolder};
    RoomReturn m_roomReturn{m_ui, m_auth, m_room, m_roomEntry, m_pendingRejoin};
    RoomLink m_roomLink{m_ui, m_auth, m_deepLinks, m_room, m_roomReturn, m_roomSearch};
    SoundRestart m_soundRestart{m_ui,   m_api,  m_keyRing,       m_device,
                                m_auth, m_room, m_pendingRejoin, m_platform.dataFolder};
    AppRatingPrompter m_rating{m_ui, m_preferences, m_links, m_addresses};
    HomeStart m_homeStart{m_ui,         m_auth,          m_room,        m_roomLink, m_guestRoomReturn,
                          m_roomReturn, m_avatarCatalog, m_appSettings, m_rating};

    RoomExit m_roomExit{m_ui, m_room};
    PeopleMenus m_peopleMenus{m_ui, m_room, m_chat, m_messageActions, m_admin};
    OwnStatus m_ownStatus{m_ui, m_room};
    MainArea m_mainArea{m_chat, m_assistant};
    StageBar m_stageBar{m_room, m_translations};
    RoomMenu m_roomMenu{m_chatNeeds, m_room, m_chat, m_messageActions, m_auth, m_addresses, m_links};

    HomeMenu m_homeMenu{m_ui, m_auth};
    ExitQuestion m_exitQuestion{m_dialogs, [this] { endProcess(); }};

    bool m_isMinimized = false;
    // Its callbacks capture this and reach m_ending, which is made later, so they must not be
    // called during construction.
    WindowClosing m_windowClosing;
    LaunchGate m_launchGate{m_clock, m_preferences, m_navigator, launchSteps()};
    Conditions m_conditions{m_addresses, m_translations, m_links, m_navigator};
    FirstRun m_firstRun{m_ui, m_preferences};
    ForcedUpdate m_forcedUpdate{m_launchGate, m_translations, m_addresses, m_links, m_notices};
    // Begun anew at each move of the focus, so the ten seconds count from the last one.
    Scope m_tidying;
    Scope m_ending;
    // Apart from m_flows, so that signing in can end this question without touching other work.
    Scope m_askingToSignIn;
    // Holds the tasks that nobody waits for. It stands below the members they use and is therefore
    // deleted before them.
    Scope m_flows;
    QObject m_listener; // all that this class connects ends with it, before any of the members that it uses
};
