/*
 * Runs the way into a room, from the choice in the list to the connected room, with scripted parts
 * in place of the network, the dialogs and the media server. World joins the parts; a test sets
 * the service's answer in `reply`, the user's in `dialogs.answers` and the media server's in
 * `mediaRooms`. Home adds what happens when the home screen opens. The tests then look at the
 * route, the open dialogs and the requests that joins() lists. Time moves only with clock.advance,
 * and waiting flows go on inside the call that wakes them, so results can be checked right after
 * it.
 */
#include "base/Assets.h"
#include "browse/FavoriteRooms.h"
#include "entry/JoinTokenPrefetch.h"
#include "homescreen/HomeStart.h"
#include "services/ExternalLinks.h"
#include "services/PersonalPreferences.h"
#include "support/Places.h"
#include "support/RoomWorld.h"
#include "support/ScriptedDialogs.h"

#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

// Both prompts answer alike, with signsIn, and are counted together in `asked`. signingIn runs
// before the answer, so that a test can change the session while the user is at the prompt.
class ScriptedSignIn : public SignInPrompts
{
public:
    Task<bool> ensureSignedIn(std::optional<RoomSummary>) override { return answer(); }
    Task<bool> showSignInPrompt(std::optional<RoomSummary>) override { return answer(); }

    bool signsIn = true;
    int asked = 0;
    // Does nothing by default but must not be empty, as answer() calls it without a check and an
    // empty std::function throws.
    std::function<void()> signingIn = [] {};

private:
    Task<bool> answer()
    {
        ++asked;
        signingIn();
        co_return signsIn;
    }
};

// All parts of the program that entering a room needs. The test plays the service.
struct World {
    // A signed-in World has a stored session of account 7 that lasts one hour. `auth` learns of it
    // only through restoreSession, which the tests run where they need it.
    explicit World(bool signedIn = true)
    {
        texts.setLocale("en");
        navigator.push(Navigator::home);
        // `reply` is read at each request, so a test can change it at any time before the entry.
        // Requests for anything but a token get a bare success. The lambda keeps a pointer to this
        // World, which therefore must stay where it is.
        http.answer = [this](const HttpRequest &request) {
            return request.address.path().endsWith("generate_token") ? ScriptedHttp::json(reply)
                                                                     : ScriptedHttp::json({{"success", true}});
        };
        if (signedIn)
            session.saveSession("session", clock.msSinceEpoch() / 1000 + 3600, {.id = 7, .authProvider = "google"});
        // A dialog takes its answers in order, one each time it opens, and std::nullopt closes it
        // without a choice. When no answer is left, it stays open until the test calls
        // dialogs.answer. This single entry thus serves the first entry into a room only.
        dialogs.answers["PreJoinProfileDialog"] = {QVariant::fromValue(SavedProfile{"ليلى", "a12"})};
    }

    // The name and the room's number in each request for a token. Names are sent as "B64:" and Base64.
    QStringList joins() const
    {
        // mid(4) cuts off "B64:", and the rest is decoded from Base64 to UTF-8. A request with the
        // name ليلى for room 77 becomes "ليلى 77". Repeated requests are listed each time, so the
        // list also shows how often the service was asked.
        QStringList joins;
        for (const HttpRequest &request : http.requests) {
            const QJsonObject body = decodeJson(request.body).toObject();
            if (request.address.path().endsWith("generate_token"))
                joins << QString::fromUtf8(QByteArray::fromBase64(body["display_name"].toString().mid(4).toLatin1())) +
                             u' ' + QString::number(body["room_number"].toInteger());
        }
        return joins;
    }

    static RoomSummary room(qint64 number = 77)
    {
        RoomSummary room;
        room.roomNumber = number;
        room.roomName = "Majlis";
        room.premium = 1;
        return room;
    }

    // Members are built from top to bottom and many take references to those above them, so a new
    // one has to stand below all that it uses.
    ManualClock clock;
    ScriptedHttp http;
    MemoryPreferences stored;
    PersonalPreferences preferences{stored};
    MemoryStorage storage;
    QJsonObject reply{{"token", "a.b.c"}, {"identity", "user_7_1"}};

    // Shared by `pictures` and `left`: the file with the room to return to lies in here, too.
    QTemporaryDir folder;
    Translations texts;
    ScriptedDialogs dialogs;
    Navigator navigator{nullptr};
    Notices notices{clock};
    Openers openers{nullptr};
    AccountChanges changes;
    const Ui ui{clock, texts, dialogs, notices, openers, navigator, changes};
    ServiceAddresses addresses{"https://tavu.example"};
    ServiceTime time{clock};
    ServiceApi api{time, http, addresses, "key"};
    SecureSessionStore session{clock, storage, preferences};
    AuthService auth{clock, session};
    // The facts about the machine are given here rather than read from the computer, so that the
    // tests run alike on each one.
    ThisDevice device{clock, storage, preferences, []() -> Task<MachineFacts> { co_return MachineFacts{"machine"}; }};
    RoomTokens tokens{clock, api, texts, device};
    Pictures pictures{http, clock, folder.path()};
    UserSettings settings{nullptr};
    IgnoredUsers ignored{clock, preferences};
    ListedTraces traces;
    ListedSounds player;
    SoundEffectsPlayer sounds{player, settings};
    ScriptedMediaDevices devices;
    // While admitsAs is set, a media room lets the user in at once. After admitsAs.reset() it
    // stays connecting until the test calls admit() or refuse() on mediaRooms.last(). The identity
    // is the same one that `reply` carries.
    ScriptedMediaRooms mediaRooms{.admitsAs = MediaParticipant{.identity = "user_7_1"}};
    RoomController controller{RoomNeeds{ui, api, session, preferences, settings, ignored, device, tokens, traces,
                                        sounds, devices, mediaRooms.factory()}};
    SavedProfiles profiles{preferences, addresses};
    AvatarCatalog catalog{clock, api, pictures};
    AppSettingsService appSettings{clock, preferences, api};
    ProfileChoice choice{ui, profiles, catalog};
    ScriptedSignIn signIn;
    RoomEntry entry{ui, session, controller, choice, signIn};
    PendingGuestRoom pending{clock, preferences};
    RoomFeed feed{clock, api};
    RoomDirectory directory{clock, feed, preferences};
    GuestRoomReturn guest{ui, auth, controller, entry, pending, directory};
    PendingRejoin left{clock, preferences, folder.path()};
    RoomReturn roomReturn{ui, auth, controller, entry, left};
    ScriptedLauncher launcher;
    ExternalLinks browser{launcher};
    AppRatingPrompter rating{ui, preferences, browser, addresses};
    FavoriteRooms favorites{preferences};
    RoomSearch search{clock, feed, directory, favorites};
    // No test calls this. It acts when the directory emits refreshed, and what it fetches reaches
    // the entry through `tokens`, which the controller uses as well.
    JoinTokenPrefetch prefetch{directory, profiles, auth, tokens};
};

// What the program does when the home screen opens, without its views.
struct Home {
    // Has to be built before navigator.restart(Navigator::home), because that is what sets its
    // parts to work. It refers to the World and to the links, which therefore have to outlive it.
    Home(World &world, DeepLinkService &links)
        : link(world.ui, world.auth, links, world.controller, world.roomReturn, world.search),
          start(world.ui, world.auth, world.controller, link, world.guest, world.roomReturn, world.catalog,
                world.appSettings, world.rating)
    {}

    // `start` is built with `link`, so `link` has to be declared first.
    RoomLink link;
    HomeStart start;
};

class RoomEntryTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void opensTheRoom()
    {
        World world;
        world.entry.joinRoomFromList(World::room());
        QCOMPARE(world.navigator.route(), "/room");
        QCOMPARE(world.joins(), QStringList("ليلى 77"));
        QVERIFY(world.controller.roomIsPremium());
        QCOMPARE(world.controller.defaultAvatarUrl(), "a12");
        QCOMPARE(world.signIn.asked, 0);
        // Neither the dialog for the name nor RoomConnectingDialog is left over.
        QVERIFY(world.dialogs.open.isEmpty());
    }

    // Each World stops one step later. Without a sign-in not even the name is asked for; without a
    // name no token is requested; and whoever leaves while the room connects sees the dialog
    // close, with no failure told.
    void stopsWhenTheUserDoes()
    {
        World declined(false);
        declined.signIn.signsIn = false;
        declined.entry.joinRoomFromList(World::room());
        QVERIFY(declined.dialogs.shown.isEmpty());

        World dismissed;
        dismissed.dialogs.answers["PreJoinProfileDialog"] = {std::nullopt};
        dismissed.entry.joinRoomFromList(World::room());
        QVERIFY(dismissed.joins().isEmpty());
        QCOMPARE(dismissed.navigator.route(), Navigator::home);

        World closed;
        closed.mediaRooms.admitsAs.reset(); // the room is still connecting
        closed.entry.joinRoomFromList(World::room());
        QCOMPARE(closed.dialogs.open.size(), 1);
        closed.controller.leaveRoom();
        QVERIFY2(closed.dialogs.open.isEmpty(), "nothing has failed");
    }

    void troublesNobodyWithALockedKeyRing()
    {
        World world(false);
        // After each refresh of the list the program may fetch its first room's token ahead, and needs the session.
        Q_EMIT world.directory.refreshed(World::room());
        // The first refresh may still read the store. From then on a refresh has to manage without
        // it, also 20 seconds later.
        world.clock.advance(20s);
        world.storage.reads = 0;
        Q_EMIT world.directory.refreshed(World::room());
        QCOMPARE(world.storage.reads, 0); // each read would ask the user for his password

        world.storage.unlocked.emplace(); // it stays locked, as nobody sets this
        world.entry.joinRoomFromList(World::room());
        // Reading the session now doesn't end. Within this second the entry has to give up waiting
        // and ask for a sign-in, or the user's tap would seem to do nothing.
        world.clock.advance(1s);
        QCOMPARE(world.signIn.asked, 1);
    }

    void tellsWhyTheRoomDoesNotOpen()
    {
        World world;
        // The code picks the title in the language of the program, whatever the language of the
        // message.
        world.reply = {{"error", "room_full"}, {"message", "بلغت الغرفة الحد الأقصى"}};
        world.entry.joinRoomFromList(World::room());
        QCOMPARE(world.dialogs.open, QStringList("JoinFailureDialog"));
        QCOMPARE(world.dialogs.latest["notice"].value<JoinErrorNotice>().title, "The room is full");
        // The failed entry is undone: the controller is free for another room, and the home screen
        // is still the current one.
        QCOMPARE(world.controller.connectionState(), RoomConnectionState::Disconnected);
        QCOMPARE(world.navigator.route(), Navigator::home);

        World banned;
        banned.reply = {{"error", "banned"}, {"message", "Too loud"}};
        banned.entry.joinRoomFromList(World::room());
        QCOMPARE(banned.dialogs.latest["notice"].value<JoinErrorNotice>().subtitle, "Too loud");
    }

    // This refusal goes another way than the others: to whatever has been offered under
    // "forced_update", with no JoinFailureDialog. The detail is preferred to the message, so "Old"
    // isn't shown.
    void asksForAnUpdate()
    {
        World world;
        QStringList messages;
        world.openers.offer("forced_update",
                            [&](const QVariantMap &values) { messages << values["message"].toString(); });
        world.reply = {{"error", "update_required"}, {"message", "Old"}, {"detail", "Please update"}};
        world.entry.joinRoomFromList(World::room());
        QCOMPARE(messages, QStringList("Please update"));
        QVERIFY(world.dialogs.open.isEmpty());
    }

    // No technical words and no token reach the user, whatever breaks.
    void tellsABrokenConnectionInWords()
    {
        World world;
        world.http.answer = [](const HttpRequest &) { return ScriptedHttp::fail(Failure::Offline); };
        world.entry.joinRoomFromList(World::room());
        // Until the clock moves, the entry is still trying. Once the last attempt has failed, the
        // dialog for the failure takes this one's place.
        QVERIFY(world.dialogs.open.contains("RoomConnectingDialog"));
        world.clock.advance(5s); // the request is sent again twice
        QCOMPARE(world.dialogs.open, QStringList("JoinFailureDialog"));
        QCOMPARE(world.dialogs.latest["notice"].value<JoinErrorNotice>().subtitle,
                 world.texts.text("error.internet_issue"));
    }

    void offersWaysOnWhenTheNameIsSomebodyElses_data()
    {
        // true signs in, false takes another name, and an invalid QVariant closes the dialog.
        QTest::addColumn<QVariant>("answer");
        QTest::addColumn<QStringList>("joins");
        QTest::newRow("signs in") << QVariant(true) << QStringList{"ليلى 77", "ليلى 77"};
        QTest::newRow("takes another") << QVariant(false) << QStringList{"ليلى 77", "سارة 77"};
        QTest::newRow("gives up") << QVariant() << QStringList{"ليلى 77"};
    }
    void offersWaysOnWhenTheNameIsSomebodyElses()
    {
        QFETCH(QVariant, answer);
        World world;
        // Added behind the answer from World's constructor, so it is given when the name is asked
        // for a second time. Only the row "takes another" gets that far.
        world.dialogs.answers["PreJoinProfileDialog"] << QVariant::fromValue(SavedProfile{"سارة", "1"});
        // The service refuses the second request as well, so the question comes again. The closing
        // std::nullopt ends the flow there; without it the dialog would stay open and the last
        // check would fail.
        world.dialogs.answers["NameRequiresSignInDialog"] = {answer.isValid() ? std::optional(answer) : std::nullopt,
                                                             std::nullopt};
        world.reply = {{"error", "name_requires_signin"}};
        world.entry.joinRoomFromList(World::room());
        QTEST(world.joins(), "joins");
        QVERIFY(world.dialogs.open.isEmpty());
    }

    // The service goes on refusing the session. The entry asks for one sign-in, sends the same
    // name again and then stops, so that a refusal which lasts doesn't lead round in a circle.
    void signsInAgainWhenTheServiceEndedTheSession()
    {
        World world;
        // Closes the first failure dialog. The one after the second attempt finds no answer left
        // and stays open, which the last line checks.
        world.dialogs.answers["JoinFailureDialog"] = {std::nullopt};
        world.reply = {{"error", "invalid_session"}};
        world.entry.joinRoomFromList(World::room());
        QCOMPARE(world.signIn.asked, 1);
        QCOMPARE(world.joins(), QStringList({"ليلى 77", "ليلى 77"}));
        QCOMPARE(world.dialogs.open, QStringList("JoinFailureDialog"));
    }

    // Unlike in the test above, account 8 comes back from the sign-in in place of 7. The name that
    // 7 chose must not go out under the new session, so the name is asked for again.
    void letsSomebodyElseChooseHisOwnName()
    {
        World world;
        world.dialogs.answers["JoinFailureDialog"] = {std::nullopt};
        world.dialogs.answers["PreJoinProfileDialog"] << QVariant::fromValue(SavedProfile{"عمر", "a3"});
        world.reply = {{"error", "invalid_session"}};
        // Runs inside the prompt, so the entry finds the other account's session as soon as the
        // prompt has answered.
        world.signIn.signingIn = [&] {
            world.session.saveSession("another", world.clock.msSinceEpoch() / 1000 + 3600,
                                      {.id = 8, .authProvider = "google"});
        };
        world.entry.joinRoomFromList(World::room());
        QCOMPARE(world.joins(), QStringList({"ليلى 77", "عمر 77"}));
    }

    // The next user of this computer isn't offered the last one's name.
    void offersNobodyAnothersName()
    {
        World world;
        // Signs the account in, lets the dialog open without an answer, reads the name in it and
        // closes it again. A guest is passed to the preferences as 0, since he has no lasting
        // account.
        const auto offeredTo = [&](const StoredAccount &account) {
            world.session.saveSession("session", world.clock.msSinceEpoch() / 1000 + 3600, account);
            world.preferences.signedIn(account.isGuest() ? 0 : account.id);
            world.dialogs.answers.clear();
            world.entry.joinRoomFromList(World::room());
            const QString name = world.dialogs.latest["profile"].value<PreJoinProfile *>()->name();
            world.dialogs.answer("PreJoinProfileDialog", std::nullopt);
            return name;
        };
        const StoredAccount layla{.id = 7, .authProvider = "google"}, omar{.id = 8, .authProvider = "apple"};
        const StoredAccount guest{.id = 9, .authProvider = "guest"};
        world.profiles.storeLastIdentity({"ليلى", "a1"}); // before anybody has signed in
        QCOMPARE(offeredTo(layla), "ليلى");
        QCOMPARE(offeredTo(omar), "");
        // The picture is forgotten together with the name, and the default one takes its place.
        QCOMPARE(world.profiles.lastIdentity().avatar, world.profiles.defaultAvatarAddress());
        world.profiles.storeLastIdentity({"عمر", "a2"});
        QCOMPARE(offeredTo(guest), "");
        world.profiles.storeLastIdentity({"سارة", "a3"});
        QCOMPARE(offeredTo(layla), "سارة"); // the guest's name stays when he signs in
    }

    void signsInAgainWhenTheSessionRanOutMeanwhile()
    {
        World world;
        // The session was stored for one hour, so after two it has run out.
        world.clock.advance(2h);
        world.dialogs.answers["JoinFailureDialog"] = {std::nullopt};
        const SavedProfile as{"ليلى", "a1"};
        Scope scope;
        // joinRoomWithName gives back a Task, which needs a Scope to run in, while
        // joinRoomFromList starts its flow by itself. The name is given here, so no dialog asks
        // for it.
        scope.run([&]() -> Task<> { co_await world.entry.joinRoomWithName(as, World::room(), {}); });
        QCOMPARE(world.signIn.asked, 1);
        QVERIFY(world.joins().isEmpty()); // nothing is sent without a session
    }

    void leavesARoomThatNoScreenCanShow()
    {
        World world;
        // Unlike World's navigator it has no home screen, and so no place from which the room
        // could be opened. The controller must not stay connected to a room that the user can
        // neither see nor leave.
        Navigator nowhere(nullptr);
        const Ui ui{world.clock, world.texts, world.dialogs, world.notices, world.openers, nowhere, world.changes};
        RoomEntry entry(ui, world.session, world.controller, world.choice, world.signIn);
        entry.joinRoomFromList(World::room());
        QCOMPARE(world.controller.connectionState(), RoomConnectionState::Disconnected);
        QVERIFY(world.dialogs.open.isEmpty());
    }

    void bringsAGuestBack()
    {
        World world;
        world.entry.joinRoomFromList(World::room());
        // Leaves the room and notes it with the name as pending. Entering it again is left to
        // enterPendingGuestRoom, after the sign-in.
        world.guest.rejoinRoomAfterGuestSignIn();
        QCOMPARE(world.navigator.route(), Navigator::home); // he is not signed in yet, so the room waits
        QVERIFY(!world.guest.isUnderWay());

        Scope scope;
        // Stands for the finished sign-in: `auth` takes over the session that World has stored.
        scope.run(world.auth.restoreSession());
        QVERIFY(world.auth.isSignedIn());
        world.mediaRooms.admitsAs.reset(); // the media server waits for admit()
        scope.run([&]() -> Task<> { co_await world.guest.enterPendingGuestRoom(); });
        // The dialog covers the window, so that he can do nothing else meanwhile.
        QCOMPARE(world.dialogs.open, QStringList("RoomConnectingDialog"));
        world.mediaRooms.last()->admit({.identity = "user_7_1"});
        QVERIFY(world.dialogs.open.isEmpty());
        QCOMPARE(world.navigator.route(), "/room");
        // The second request carries the noted name, without asking for it again.
        QCOMPARE(world.joins(), QStringList({"ليلى 77", "ليلى 77"}));
        // The record is used up, so the next sign-in doesn't lead into this room once more.
        QVERIFY(!world.pending.readPendingGuestRoomEntry());
    }

    // The record names account 8, but 7 is signed in. It is removed as well as ignored, so that it
    // can't come up again later.
    void bringsNobodyElseBackAsTheGuest()
    {
        World world; // somebody else has signed in
        Scope scope;
        scope.run(world.auth.restoreSession());
        world.pending.writePendingGuestRoomEntry({.room = World::room(),
                                                  .displayName = "سارة",
                                                  .avatarUrl = "a3",
                                                  .savedAtMs = world.clock.msSinceEpoch(),
                                                  .accountId = 8});
        scope.run([&]() -> Task<> { co_await world.guest.enterPendingGuestRoom(); });
        QCOMPARE(world.joins(), QStringList());
        QVERIFY(!world.pending.readPendingGuestRoomEntry());
    }

    void tellsWhenTheSessionRanOutBeforeTheWayBack()
    {
        World world;
        Scope scope;
        scope.run(world.auth.restoreSession());
        world.pending.writePendingGuestRoomEntry(
            {.room = World::room(), .displayName = "سارة", .avatarUrl = "a3", .savedAtMs = world.clock.msSinceEpoch()});
        // 61 minutes are past the session's one hour but within the two hours for which the record
        // is kept, so it is only the session that stops him.
        world.clock.advance(61min);
        scope.run([&]() -> Task<> { co_await world.guest.enterPendingGuestRoom(); });
        QCOMPARE(world.joins(), QStringList());
        QCOMPARE(world.notices.text(), world.texts.text("rooms.session_expired"));
    }

    void leavesAGuestWhoHasChosenAnotherRoom()
    {
        World world;
        Scope scope;
        scope.run(world.auth.restoreSession());
        world.pending.writePendingGuestRoomEntry(
            {.room = World::room(), .displayName = "سارة", .avatarUrl = "a3", .savedAtMs = world.clock.msSinceEpoch()});
        // With no answer prepared, the dialog for room 5 stays open, and an entry is under way
        // when the way back is tried. His newer choice wins: the only request is for room 5.
        world.dialogs.answers.clear();
        world.entry.joinRoomFromList(World::room(5)); // he is still choosing his name
        scope.run([&]() -> Task<> { co_await world.guest.enterPendingGuestRoom(); });
        QCOMPARE(world.joins(), QStringList());
        world.dialogs.answer("PreJoinProfileDialog", QVariant::fromValue(SavedProfile{"ليلى", "a12"}));
        QCOMPARE(world.joins(), QStringList("ليلى 5"));
    }

    void findsTheRoomOfALink()
    {
        World world;
        Messenger messenger;
        DeepLinkService links(messenger, {"tavu://room/42"}, "https://tavu.example");
        const Home home(world, links);
        const qint64 now = world.clock.msSinceEpoch();
        world.left.writePendingRoomRejoin({.accountId = 7, .room = World::room(), .savedAtMs = now});
        // Home acts on the home route only. Another screen is put first to show that the link from
        // the start of the program waits.
        world.navigator.restart("/terms");
        links.start();
        QVERIFY(!world.search.isOpen()); // the home screen isn't open yet
        world.navigator.restart(Navigator::home);
        QCOMPARE(world.search.query(), "42");
        QVERIFY(world.joins().isEmpty()); // the room in which he was before is forgotten
        // The service's settings are fetched whenever the home screen opens.
        QVERIFY(world.http.requests.first().address.path().endsWith("get_app_settings"));

        links.handleLink("https://tavu.example/room/43");
        QCOMPARE(world.search.query(), "43");

        // While he is in a room, a link is only kept, and the search still shows 43. It is
        // followed after he has left the room and the home screen is back, and then forgotten, so
        // that it works once.
        world.entry.joinRoomFromList(World::room());
        links.handleLink("tavu://44");
        QCOMPARE(world.search.query(), "43");
        world.controller.exitRoom();
        world.navigator.pop();
        QCOMPARE(world.search.query(), "44");
        QVERIFY(!links.pendingRoomNumber());
    }

    void comesBackWhereTheProgramBrokeOff_data()
    {
        QTest::addColumn<QJsonObject>("file"); // how the record differs from a valid one
        QTest::addColumn<QJsonObject>("copy"); // the copy among the settings; empty when there is none
        QTest::addColumn<QStringList>("joins");
        // A new ManualClock starts at the same moment as the World's, so the ages hold there, too.
        // hoursAgo(23) lies 23 * 3,600,000 = 82,800,000 ms back, and a negative number of hours
        // lies ahead.
        const auto hoursAgo = [](int hours) {
            return QJsonObject{{"savedAtMs", ManualClock().msSinceEpoch() - hours * 3'600'000}};
        };
        const QStringList back{"ليلى 77"}, nowhere;
        // `good` changes nothing that matters; it only makes a copy.
        const QJsonObject good{{"isPremium", false}}, unreadable{{"roomNumber", "77"}};
        // A record counts at 23 hours and no longer at 25.
        QTest::newRow("yesterday") << hoursAgo(23) << hoursAgo(23) << back;
        QTest::newRow("too long ago") << hoursAgo(25) << hoursAgo(25) << nowhere;
        QTest::newRow("never") << QJsonObject{{"savedAtMs", 0}} << QJsonObject() << nowhere;
        QTest::newRow("from the future") << hoursAgo(-1) << QJsonObject() << nowhere;
        QTest::newRow("unreadable") << unreadable << QJsonObject() << nowhere;
        // The room's number is a text where a number is needed, so the file gives no record and
        // the copy is tried.
        QTest::newRow("only the copy can be read") << unreadable << good << back;
        // This file can be read, and it belongs to somebody else. That settles it: the copy, which
        // would lead back, isn't asked.
        QTest::newRow("another's") << QJsonObject{{"accountId", 8}} << good << nowhere;
        QTest::newRow("nobody's") << QJsonObject{{"accountId", {}}} << QJsonObject() << nowhere;
        // This record and the next are recent and belong to account 7, yet the one changed field
        // keeps each from leading back.
        QTest::newRow("a guest's") << QJsonObject{{"reason", "guestSignIn"}} << QJsonObject() << nowhere;
        QTest::newRow("a restart for the sound") << QJsonObject{{"silentTransition", true}} << QJsonObject() << nowhere;
    }
    void comesBackWhereTheProgramBrokeOff()
    {
        QFETCH(QJsonObject, file);
        QFETCH(QJsonObject, copy);
        World world;
        // Lays the changes over a valid record. insert() replaces a key that exists, so
        // {"accountId", 8} alters the account and leaves the rest as it was.
        const auto record = [&](const QJsonObject &changes) {
            QJsonObject json{{"accountId", 7},        {"roomNumber", 77},   {"roomName", "Majlis"},
                             {"displayName", "ليلى"}, {"avatarUrl", "a12"}, {"savedAtMs", world.clock.msSinceEpoch()},
                             {"reason", "background"}};
            for (auto change = changes.begin(); change != changes.end(); ++change)
                json.insert(change.key(), change.value());
            return encodeJson(json);
        };
        // Written before Home exists, as an earlier run would have left it, and closed so that all
        // of it is on the disk when it is read.
        QFile stored(world.folder.filePath("pending_room_rejoin_v1.json"));
        QVERIFY(stored.open(QFile::WriteOnly));
        stored.write(record(file));
        stored.close();
        if (!copy.isEmpty())
            world.preferences.write("pending_room_rejoin_v1", QString::fromUtf8(record(copy)));

        Messenger messenger;
        DeepLinkService links(messenger, {}, "https://tavu.example");
        const Home home(world, links);
        world.navigator.restart(Navigator::home);
        QTEST(world.joins(), "joins");
        QCOMPARE(world.navigator.route(), world.joins().isEmpty() ? Navigator::home : "/room");
        // Used or refused, both the file and its copy are gone afterwards. One left behind could
        // lead him back at a later start.
        QVERIFY(!stored.exists());
        QVERIFY(!world.preferences.text("pending_room_rejoin_v1"));
    }

    // Like somebody who is in the room already, he is asked whether he wants to leave it.
    void keepsALinkThatComesOnTheWayIntoARoom_data()
    {
        QTest::addColumn<bool>("isLetIn");
        QTest::newRow("he is let in") << true;
        QTest::newRow("he is refused") << false;
    }
    void keepsALinkThatComesOnTheWayIntoARoom()
    {
        QFETCH(bool, isLetIn);
        World world;
        Messenger messenger;
        DeepLinkService links(messenger, {}, "https://tavu.example");
        const Home home(world, links);
        world.navigator.restart(Navigator::home);
        int asked = 0;
        connect(&home.link, &RoomLink::arrivedInRoom, this, [&] { ++asked; });
        // Keeps the room connecting, so that the link arrives before it is decided whether he gets
        // in.
        world.mediaRooms.admitsAs.reset();
        world.entry.joinRoomFromList(World::room());
        links.handleLink("tavu://44");
        QCOMPARE(world.search.query(), QString());
        if (isLetIn)
            world.mediaRooms.last()->admit({.identity = "user_7_1"});
        else
            world.mediaRooms.last()->refuse({.kind = Failure::Unavailable});
        // Once he is in, he is asked, and the link stays pending until he decides. When he is
        // refused there is no room to leave, so the search opens with 44 and the link is used up.
        QCOMPARE(asked, isLetIn ? 1 : 0);
        QCOMPARE(world.search.query(), isLetIn ? "" : "44");
        QCOMPARE(links.pendingRoomNumber().has_value(), isLetIn);
    }

    void goesWhereALinkLeadsAlsoWhileTheKeyRingIsSlow()
    {
        World world(false);
        const qint64 now = world.clock.msSinceEpoch();
        // Saved through another store object over the same storage. World's own `session` hasn't
        // seen it and has to read it from the key ring, which is the slow step here.
        SecureSessionStore(world.clock, world.storage, world.preferences)
            .saveSession("session", now / 1000 + 3600, {.id = 7});
        Messenger messenger;
        DeepLinkService links(messenger, {}, "https://tavu.example");
        const Home home(world, links);
        world.left.writePendingRoomRejoin(
            {.accountId = 7, .room = World::room(), .as = {"ليلى", "a1"}, .savedAtMs = now});
        // The storage's copy shares its state with this one, so set() below releases the waiting
        // read.
        const Eventual<> unlocked;
        world.storage.unlocked = unlocked;
        world.navigator.restart(Navigator::home);
        // The link comes while the sign-in still waits. When it goes on, both the link and the
        // record for room 77 are there, and the link has to win.
        links.handleLink("tavu://42");
        unlocked.set();
        QVERIFY(world.auth.isSignedIn());
        QCOMPARE(world.search.query(), "42");
        QVERIFY(world.joins().isEmpty());
    }

    // Otherwise he would be brought back into a room that he has just left himself.
    void isBroughtBackOnlyWhileHeWantsIt_data()
    {
        QTest::addColumn<bool>("byLink"); // otherwise he cancels
        QTest::newRow("a link") << true;
        QTest::newRow("cancelled") << false;
    }
    void isBroughtBackOnlyWhileHeWantsIt()
    {
        QFETCH(bool, byLink);
        World world;
        world.mediaRooms.admitsAs.reset(); // the media server is slow
        world.left.writePendingRoomRejoin({.accountId = 7,
                                           .room = World::room(),
                                           .as = {"ليلى", "a12"},
                                           .savedAtMs = world.clock.msSinceEpoch(),
                                           .reason = PendingRoomRejoinReason::Background});
        Messenger messenger;
        DeepLinkService links(messenger, {}, "https://tavu.example");
        const Home home(world, links);
        // Opening the home screen starts the way back by itself. It then hangs at the media
        // server, with RoomConnectingDialog open.
        world.navigator.restart(Navigator::home);
        if (byLink) {
            // Arrives as the host would send it, encoded and through the messenger, rather than by
            // a call of handleLink.
            const codec::Bytes call = codec::encodeCall({"onDeepLink", "tavu://room/42"});
            messenger.callFromHost("tavuapp/deeplink", call.data(), call.size(), nullptr, nullptr);
        } else {
            // Here true means that he cancels.
            world.dialogs.answer("RoomConnectingDialog", true);
        }
        QCOMPARE(world.controller.connectionState(), RoomConnectionState::Disconnected);
        QVERIFY(world.dialogs.open.isEmpty());
        QCOMPARE(world.search.query(), byLink ? "42" : "");
    }

    // A record exists only while he is in a room and the window is in the background. Going there
    // without a room writes none, and coming back removes it.
    void isOnlyExpectedBackFromAMinimisedWindow()
    {
        World world;
        const auto isKept = [&] { return world.left.readPendingRoomRejoin().has_value(); };
        // The controller passes the change to the background and back on to its features, so
        // roomReturn has to be one before the first of them.
        world.controller.addFeature(world.roomReturn);
        world.controller.enterBackground();
        QVERIFY(!isKept());
        world.controller.resumeForeground();
        world.entry.joinRoomFromList(World::room());
        QVERIFY(!isKept());
        world.controller.enterBackground();
        const auto record = world.left.readPendingRoomRejoin();
        QVERIFY(record);
        QCOMPARE(record->accountId, 7);
        QCOMPARE(record->room, World::room());
        QCOMPARE(record->as, (SavedProfile{"ليلى", "a12"}));
        world.controller.resumeForeground();
        QVERIFY(!isKept());
        world.controller.enterBackground();
        QVERIFY(isKept());
        // He leaves by himself while the window is still in the background, so the record has to
        // go without a return to the foreground.
        world.controller.exitRoom();
        QVERIFY(!isKept());
    }

    void usesATokenThatWasFetchedAhead()
    {
        World world;
        Scope scope;
        // Both steps are needed: the entry works with `session`, while the fetching ahead asks
        // `auth` who is signed in.
        const auto signIn = [&](const QString &token, qint64 id) {
            const StoredAccount account{.id = id, .authProvider = "google"};
            world.session.saveSession(token, world.clock.msSinceEpoch() / 1000 + 3600, account);
            scope.run(world.auth.restoreSession());
        };
        signIn("session", 7);
        // The request that is sent ahead needs a name and takes the last one. The dialog later
        // answers with the same name but the picture a12, and the token still fits.
        world.profiles.storeLastIdentity({"ليلى", "a1"});
        Q_EMIT world.directory.refreshed(World::room(77));
        QCOMPARE(world.joins(), QStringList("ليلى 77"));
        world.entry.joinRoomFromList(World::room(77));
        QCOMPARE(world.controller.connectionState(), RoomConnectionState::Connected);
        QCOMPARE(world.joins().size(), 1);

        // A token that was fetched ahead is used for a minute and a half, and only by the same account.
        const auto asBefore = QVariant::fromValue(SavedProfile{"ليلى", "a1"});
        world.dialogs.answers["PreJoinProfileDialog"] = {asBefore, asBefore};
        Q_EMIT world.directory.refreshed(World::room(77));
        // After 90 seconds the token is already too old. The refresh made the second request, and
        // the entry has to make the third.
        world.clock.advance(90s);
        world.entry.joinRoomFromList(World::room(77));
        QCOMPARE(world.joins().size(), 3);
        Q_EMIT world.directory.refreshed(World::room(77));
        // The refresh has sent the fourth request for account 7. Account 8 must not enter with
        // that token, so its entry sends the fifth.
        signIn("another", 8);
        world.entry.joinRoomFromList(World::room(77));
        QCOMPARE(world.joins().size(), 5);
    }

    void forgetsTheGuestsRoomAfterTwoHours()
    {
        World world;
        const PendingGuestRoomEntry entry{World::room(), "ليلى", "a1", world.clock.msSinceEpoch()};
        world.pending.writePendingGuestRoomEntry(entry);
        world.clock.advance(119min);
        // A second object over the same preferences stands for the next start of the program, so
        // the record must come from the storage and not from memory.
        PendingGuestRoom nextStart(world.clock, world.preferences);
        QCOMPARE(nextStart.readPendingGuestRoomEntry()->room, World::room());
        // Now 121 minutes have passed, one more than the two hours. Reading the old record also
        // removes it.
        world.clock.advance(2min);
        QVERIFY(!nextStart.readPendingGuestRoomEntry());
        QVERIFY(!world.preferences.text("pending_guest_room_entry_v1"));

        // Three hours ahead. If only the age were compared with two hours, this record would count
        // as fresh for the next five.
        const qint64 ahead = world.clock.msSinceEpoch() + 3 * 60 * 60 * 1000; // the clock was wrong
        const PendingGuestRoomEntry fromTomorrow{World::room(), "ليلى", "a1", ahead};
        world.pending.writePendingGuestRoomEntry(fromTomorrow);
        QVERIFY(!world.pending.readPendingGuestRoomEntry());

        // The number is a text here, so no record can be made of it, and reading removes what is
        // stored.
        world.preferences.write("pending_guest_room_entry_v1", QJsonValue("{\"room_number\": \"7\"}"));
        QVERIFY(!nextStart.readPendingGuestRoomEntry());
        QVERIFY(!world.preferences.text("pending_guest_room_entry_v1"));
    }
};

QTEST_GUILESS_MAIN(RoomEntryTest)
#include "test_room_entry.moc"
