// Shows only the way into a room, against the stand-in service, to look at it or to save a picture (see --help).
#include "base/Assets.h"
#include "browse/RoomFeed.h"
#include "browse/RoomPictures.h"
#include "entry/RoomEntry.h"
#include "platform/NetworkHttpClient.h"
#include "platform/media/MediaEngine.h"
#include "services/UserSettings.h"
#include "support/DevService.h"
#include "support/Places.h"
#include "support/RoomWorld.h"
#include "ui/Fonts.h"
#include "ui/Notices.h"
#include "ui/Theme.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQuickView>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

// Answers each request to sign in with no, and at once, so that an entry which asks for it ends
// instead of waiting.
class NoSignIn : public SignInPrompts
{
public:
    Task<bool> ensureSignedIn(std::optional<RoomSummary>) override { co_return false; }
    Task<bool> showSignInPrompt(std::optional<RoomSummary>) override { co_return false; }
};

// Builds the program's parts by hand, each after those it refers to, so that they are also
// destroyed in the right order. It then signs in at the service, shows the scene, starts the entry
// and leaves the rest to the event loop.
int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    QCoreApplication::setApplicationVersion(TAVU_VERSION);
    QCommandLineParser options;
    options.addHelpOption();
    options.addOptions({
        {"room", "which one; those from 9001 refuse", "number", "77"},
        {"as", "the name to enter with; without one it is asked for", "name"},
        {"saved", "with names saved before"},
        {"locale", "ar, en or fr", "locale", "ar"},
        {"dark", "in the dark theme"},
        {"size", "of the window", "WxH", "1280x720"},
        {"tap", "where to tap, one after the other", "x,y ..."},
        {"after", "milliseconds until the picture is taken", "ms", "1500"},
        {"save", "saves a picture and ends", "file"},
    });
    // Ends the program by itself for --help and for unknown options, so the code below sees only
    // options from this list.
    options.process(program);

    SystemClock clock;
    assets::setFolder(places::assets());
    fonts::loadAppFont();
    Translations texts;
    texts.setLocale(options.value("locale"));
    UserSettings chatSettings(nullptr);
    Theme theme(chatSettings);
    chatSettings.setDarkMode(options.isSet("dark"));
    Navigator navigator(nullptr);
    Dialogs dialogs(nullptr);
    Notices notices(clock);
    Openers openers(nullptr);
    AccountChanges changes;
    const Ui ui{clock, texts, dialogs, notices, openers, navigator, changes};

    DevService service;
    NetworkHttpClient http;
    MemoryPreferences preferences;
    MemoryStorage storage;
    ServiceAddresses addresses(service.origin());
    ServiceTime time(clock);
    ServiceApi api(time, http, addresses, QString(32, u'k')); // the stand-in wants 32 letters, whichever
    SecureSessionStore session(clock, storage, preferences);
    const QJsonObject account = service.control("POST", "sessions", {{"account", "layla"}});
    // The end of the session is told in seconds: the clock's milliseconds / 1000, plus 3600 for
    // one hour.
    session.saveSession(account["session_token"].toString(), clock.msSinceEpoch() / 1000 + 3600, {.id = 1});

    ThisDevice device(clock, storage, preferences);
    RoomTokens tokens(clock, api, texts, device);
    // Removed with its contents when main returns, so each run starts without stored pictures.
    const QTemporaryDir folder;
    Pictures pictures(http, clock, folder.path(), service.origin());
    RoomPictures roomPictures(addresses);
    MediaEngine engine(places::data(), clock);
    ListedTraces traces;
    ListedSounds player;
    SoundEffectsPlayer sounds(player, chatSettings);
    ScriptedMediaDevices devices;
    const IgnoredUsers ignored(clock, preferences);
    RoomController room(RoomNeeds{ui, api, session, preferences, chatSettings, ignored, device, tokens, traces, sounds,
                                  devices, engine.rooms()});
    SavedProfiles profiles(preferences, addresses);
    if (options.isSet("saved")) {
        profiles.storeLastIdentity({"أبو عبدالله الراوي", "a7"});
        // Arabic and Latin, short and long names, to see how each is laid out. The last identity
        // is one of these four.
        const QList<SavedProfile> saved{
            {"ليلى", "a8"}, {"أبو عبدالله الراوي", "a7"}, {"Camille de Saint-Rémy-lès-Chevr", "a10"}, {"سارة", "a3"}};
        for (const SavedProfile &profile : saved)
            profiles.upsertSavedProfile(profile);
    }
    AvatarCatalog catalog(clock, api, pictures);
    ProfileChoice choice(ui, profiles, catalog);
    NoSignIn signIn;
    RoomEntry entry(ui, session, room, choice, signIn);

    QQuickView view;
    view.engine()->addImportPath("qrc:/qt/qml");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.setSource(QUrl("qrc:/qt/qml/Tavu/Entrance/Entrance.qml"));
    // Without a root object the scene failed to load, and an empty window would only wait for
    // taps.
    if (!view.rootObject())
        return 1;
    // "1280x720" gives 1280 and 720. A missing part becomes an empty text and then 0.
    const QStringList size = options.value("size").split('x');
    view.resize(size.value(0).toInt(), size.value(1).toInt());
    view.show();
    // The entry needs a screen to start from: with an empty navigator it would leave the room
    // again, as leavesARoomThatNoScreenCanShow checks.
    navigator.push(Navigator::home);

    RoomFeed feed(clock, api);
    // Waits for the answer before going on, since the entry needs the whole summary and not just
    // the number. If nothing is found, value(0) gives a summary with default values.
    const QList<RoomSummary> found = wait(feed.fetchRoomsListPage(1, 50, options.value("room"))).rooms;
    const RoomSummary target = found.value(0);
    Scope flows;
    if (options.isSet("as")) {
        const SavedProfile as{options.value("as"), "a12"};
        const QString progress = texts.text("rooms.joining_room", {{"roomName", target.roomName}});
        // `as` and `progress` are copied because they end with this branch, while the coroutine
        // goes on in the event loop.
        flows.run([&, as, progress]() -> Task<> { co_await entry.joinRoomWithName(as, target, progress); });
    } else {
        entry.joinRoomFromList(target);
    }

    std::vector<Clock::Timer> taps;
    for (const QString &tap : options.value("tap").split(' ', Qt::SkipEmptyParts)) {
        const QPoint point(tap.section(',', 0, 0).toInt(), tap.section(',', 1).toInt());
        // The first tap comes after 600 ms, the second after 1200, the third after 1800, which
        // leaves the screen time to react in between. With the default of 1500 ms for --after, the
        // picture shows the result of two taps; for more of them --after has to grow.
        taps.push_back(clock.after(600ms * int(taps.size() + 1),
                                   [&view, point] { QTest::mouseClick(&view, Qt::LeftButton, {}, point); }));
    }
    Clock::Timer timer;
    if (options.isSet("save")) {
        timer = clock.after(std::chrono::milliseconds(options.value("after").toInt()), [&] {
            const bool saved = view.grabWindow().save(options.value("save"));
            // The exit code tells a calling script whether the picture was written.
            QCoreApplication::exit(saved ? 0 : 1);
        });
    }
    return program.exec();
}
