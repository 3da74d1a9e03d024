/*
 * Builds a list of named scenes, each pairing a name with a function that drives a Stage until the
 * wanted screen is up. Helpers such as signedOut, atHome, inRoom and spoken supply the shared
 * opening steps, and the lists add what is particular to one screen. Nothing runs while the lists
 * are built; the work happens when a scene's function is called with a Stage. Within a scene the
 * order counts: faults, preferences and devices come before the step that meets them, then come
 * clicks, typing and moves of the clock.
 */
#include "screens.h"

#include "base/Assets.h"
#include "support/Cameras.h"

#include <QTest>
#include <QTimer>

using namespace std::chrono_literals;

namespace {

// The same identity writes the private messages, takes the stage and is the partner in the private
// chats, so a chat opened for it is the one its messages went to.
const QString peer = "user_5002_77"; // the one with the long name
// Left-to-right text long enough to wrap, set among Arabic messages so that both directions meet
// on one screen.
const QString longQuestion =
    "Je voulais te demander à quelle heure commence la soirée, et si je peux venir avec un ami";

// Starts with begin() where atHome uses goHome(). The keys are pressed first and `then` runs
// afterwards, on the screen they led to.
Scene signedOut(const QString &name, const QStringList &keys, const std::function<void(Stage &)> &then = {})
{
    // The captures are copies because the scene is played long after the arguments, often
    // temporaries, are gone.
    return {name, [=](Stage &stage) {
                stage.begin();
                stage.press(keys);
                // `then` may be left out, and calling an empty std::function throws
                // std::bad_function_call, hence the test.
                if (then)
                    then(stage);
            }};
}

// Same order as signedOut: keys first, then `then`. A scene that has to prepare something before a
// key is pressed does it inside `then` and presses there.
Scene atHome(const QString &name, const QStringList &keys, const std::function<void(Stage &)> &then = {})
{
    return {name, [=](Stage &stage) {
                stage.goHome();
                stage.press(keys);
                if (then)
                    then(stage);
            }};
}

// The order is the reverse of atHome: `then` fills the room first and the keys open something in
// it afterwards. "drawer-full" relies on this, sending its messages before the button is pressed.
// `then` is called without a test, so scenes with nothing to prepare pass an empty lambda.
Scene inRoom(const QString &name, const std::function<void(Stage &)> &then, const QStringList &keys = {})
{
    return {name, [=](Stage &stage) {
                stage.enterRoom();
                then(stage);
                stage.press(keys);
            }};
}

// The rooms don't come, or not all of them.
Scene faulty(const QString &name, const QJsonObject &fault, const std::function<void(Stage &)> &then = {})
{
    return {name, [=](Stage &stage) {
                // A captured copy is const inside the lambda, so the endpoint is added to a second
                // copy. Callers give only the kind of failure, such as {"status", 500}.
                QJsonObject whole = fault;
                whole["endpoint"] = "get_rooms_list";
                // Posted before start(), so that the very first request for the rooms already
                // meets it.
                stage.service.control("POST", "faults", whole);
                stage.walk.beHereBefore(stage.look);
                stage.walk.start();
                // Waits for the menu button and not for a room, since the rooms may never come.
                stage.walk.seeInTime(stage.walk.text("login.menu.options_tooltip"));
                // Moves the program's clock 20 s in steps of one second, with 20 ms of real time
                // after each, about 0.4 s in all. The short waits run the event loop, so replies
                // can arrive between the steps; a single jump of 20 s would leave them no room.
                for (int i = 0; i < 20; ++i) {
                    stage.walk.clock.advance(1s);
                    QTest::qWait(20);
                }
                if (then)
                    then(stage);
            }};
}

// Signing in

Scene signingIn(const QString &name, const QString &choice, const std::function<void(Stage &)> &then = {})
{
    // Goes through the sign-in up to the browser. The choice stands for what is done there, for
    // example "account=fahad", and `then` runs after the outcome has had time to arrive.
    return {name, [=](Stage &stage) {
                stage.ports.emplace();
                stage.begin();
                stage.press("login.auth.login_button");
                // Must be set before the click on the next line, which is what sends the program
                // to the browser.
                stage.walk.browser.choice = choice;
                stage.walk.click("Google");
                // Real time, not the program's clock: the event loop has to run for the browser's
                // answer to get through.
                QTest::qWait(800);
                if (then)
                    then(stage);
            }};
}

// Prepares a signed-in user but does not start the program. `play` has to set up the secure
// storage first and then call walk.start() itself, as the storage is read for the kept sign-in.
Scene keyRing(const QString &name, const std::function<void(Stage &)> &play)
{
    return {name, [=](Stage &stage) {
                stage.walk.beSignedIn(stage.look);
                play(stage);
            }};
}

QList<Scene> beginnings()
{
    // Takes the state of somebody who was here before and withdraws two of its answers. The writes
    // therefore come after beHereBefore() and before start().
    const auto first = [](Stage &stage) {
        stage.walk.beHereBefore(stage.look);
        stage.walk.preferences.write("terms_accepted", false);
        stage.walk.preferences.write("app_language_selected", false);
        stage.walk.start();
        stage.walk.clock.advance(1s);
        stage.see("lang.continue");
    };
    // Continues from `first`, and the scenes for the terms continue from here, so a change to
    // either shows in all the later ones.
    const auto choose = [=](Stage &stage) {
        first(stage);
        // Each language is clicked by its own name for itself. A further locale needs an entry
        // here, as the map's operator[] gives an empty string for a key it lacks.
        stage.walk.click(
            QMap<QString, QString>{{"ar", "العربية"}, {"en", "English"}, {"fr", "Français"}}[stage.look.locale]);
    };
    return {
        {"first-start", first},
        {"first-start-chosen", choose},
        {"first-start-terms",
         [=](Stage &stage) {
             choose(stage);
             stage.press("terms.read_link");
         }},
        {"first-start-terms-failed",
         [=](Stage &stage) {
             choose(stage);
             // Set only after the language has been chosen, so that the start runs as usual and
             // the fault first meets the opening of the terms.
             stage.service.control("POST", "faults", {{"endpoint", "*"}, {"swallow", "drop"}});
             stage.press("terms.read_link");
         }},
        {"update",
         [](Stage &stage) {
             // The required version is far above the program's own and is in place before start(),
             // so the check at the start already asks for an update.
             stage.service.control("POST", "version", {{"min_version", "99.0.0"}});
             stage.walk.beHereBefore(stage.look);
             stage.walk.start();
             stage.see("update.button");
         }},
        {"splash",
         [](Stage &stage) {
             // The service stays silent from the outset, and no see() follows start(): the scene
             // ends on the first thing the program shows while it waits.
             stage.service.control("POST", "faults", {{"endpoint", "*"}, {"swallow", "silent"}});
             stage.walk.beHereBefore(stage.look);
             stage.walk.start();
         }},
        signedOut("sign-in", {"login.auth.login_button"}),
        signedOut("sign-in-for-room", {}, [](Stage &stage) { stage.walk.click("ديوان القصيد"); }),
        signingIn("sign-in-waits", ""),
        signingIn("sign-in-expired", "", [](Stage &stage) { stage.walk.clock.advance(6min); }),
        signingIn("sign-in-refused", "outcome=refuse"),
        signingIn("sign-in-failed", "account=layla&outcome=bad_code"),
        signingIn("sign-in-suspended", "account=fahad"),
        signingIn(
            "sign-in-longest-error", "",
            [](Stage &stage) { AuthService::present().offerAnotherTry(stage.walk.text("signin_error.port_busy")); }),
        keyRing("key-ring",
                [](Stage &stage) {
                    // Has to be there before start(), since the program turns to the storage at
                    // once. The scene then waits for the text about the key ring.
                    stage.walk.secureStorage.unlocked.emplace();
                    stage.walk.start();
                    stage.walk.clock.advance(2s);
                    stage.see("login.signin.key_ring");
                }),
        keyRing("key-ring-prompt",
                [](Stage &stage) {
                    // Begins like "key-ring" but goes on to press the sign-in button and lets
                    // another 20 s pass, which brings up a later stage of the same wait.
                    stage.walk.secureStorage.unlocked.emplace();
                    stage.walk.start();
                    stage.walk.clock.advance(2s);
                    stage.press("login.auth.login_button");
                    stage.walk.clock.advance(20s);
                }),
        keyRing("key-ring-refused",
                [](Stage &stage) {
                    // Unlike the two scenes before, the storage gives its answer, and it is a
                    // refusal. One second is enough here, and the text to wait for is a different
                    // one.
                    stage.walk.secureStorage.refused = true;
                    stage.walk.start();
                    stage.walk.clock.advance(1s);
                    stage.see("login.signin.locked_away");
                }),
        {"key-ring-missing",
         [](Stage &stage) {
             stage.ports.emplace();
             // The storage must fail before begin(), while signingIn runs its `then` only after
             // that, so the steps are written out here. The sign-in itself goes through, and what
             // is waited for is the notice that it could not be kept.
             stage.walk.secureStorage.failing = true;
             stage.begin();
             stage.press("login.auth.login_button");
             stage.walk.browser.choice = "account=layla";
             stage.walk.click("Google");
             stage.see("login.signin.not_kept");
         }},
    };
}

QList<Scene> homes()
{
    return {
        atHome("home", {}),
        signedOut("home-out", {}),
        atHome("home-menu", {"login.menu.options_tooltip"}),
        signedOut("home-menu-out", {"login.menu.options_tooltip"}),
        signedOut("about", {"login.menu.options_tooltip", "login.menu.about"}),
        atHome("exit", {}, [](Stage &stage) { stage.walk.press(Qt::Key_Back); }),
        {"rating",
         [](Stage &stage) {
             // Pretends that the program was first seen 72 hours ago: 72 * 3,600,000 = 259,200,000
             // ms, which still fits an int. The time is taken from the stage's clock, as the
             // program measures by that one, and is written before begin().
             stage.walk.preferences.write("app_rating_first_seen_ms", stage.walk.clock.msSinceEpoch() - 72 * 3'600'000);
             stage.begin();
             stage.walk.seeInTime(stage.walk.text("rating.title"));
         }},
        atHome("my_account", {}, [](Stage &stage) { stage.open("my_account"); }),
        atHome("sign-out", {}, [](Stage &stage) { stage.open("sign_out"); }),
        atHome("delete-account", {},
               [](Stage &stage) {
                   // The button for deleting is on the account page, so that page is opened first.
                   stage.open("my_account");
                   stage.press("login.auth.delete_account");
               }),
        atHome("rooms-all", {"rooms.segment.all"}),
        atHome("rooms-country", {"rooms.segment.all", "rooms.country.SA"}),
        atHome("rooms-no-favorites", {"rooms.segment.favorites"}),
        atHome("rooms-favorites", {"rooms.favorite_add", "rooms.favorite_add", "rooms.segment.favorites"}),
        atHome("search", {"rooms.bottom.search"}),
        atHome("search-found", {"rooms.bottom.search"},
               [](Stage &stage) {
                   stage.walk.type("200");
                   // Waits for the name of the room that the number leads to. The text has to
                   // match the service's data to the letter.
                   stage.walk.seeInTime("Le plus long nom de salon que vous ayez jamais lu de votre vie, promis juré");
               }),
        atHome("search-none", {"rooms.bottom.search"},
               [](Stage &stage) {
                   // Kept in a variable because the notice repeats the query: the same string is
                   // typed and then put into the expected text.
                   const QString query = "un nom qui n’existe pas";
                   stage.walk.type(query);
                   stage.walk.seeInTime(stage.walk.text("rooms.no_results_for", {{"query", query}}));
               }),
        atHome("search-refused", {"rooms.bottom.search"},
               [](Stage &stage) {
                   const QJsonObject fault{{"endpoint", "get_rooms_list"}, {"error", "rate_limited"}};
                   // Posted when the home page is already up and before anything is typed, so the
                   // first list is loaded and only the search is refused.
                   stage.service.control("POST", "faults", fault);
                   stage.walk.type("200");
                   stage.walk.clock.advance(1s);
               }),
        faulty("rooms-offline", {{"swallow", "drop"}, {"unhandled", true}}),
        faulty("rooms-rate-limited", {{"error", "rate_limited"}}),
        faulty("rooms-rate-limited-waits", {{"error", "rate_limited"}},
               [](Stage &stage) { stage.press("rooms.retry_after_wait"); }),
        faulty("rooms-broken", {{"body", "wrong_types"}}),
        faulty("rooms-out-of-order", {{"status", 500}}),
        faulty("rooms-slow", {{"swallow", "silent"}}),
        {"rooms-incomplete",
         [](Stage &stage) {
             const QString rooms = "get_rooms_list";
             // The first page comes as usual, since its fault does nothing. All later ones fail.
             stage.service.control("POST", "faults", {{"endpoint", rooms}, {"delay_ms", 0}, {"times", 1}});
             // Posted second, so that it takes over once the one-time fault above is used up.
             stage.service.control("POST", "faults", {{"endpoint", rooms}, {"status", 500}});
             stage.begin();
             stage.press({"rooms.segment.all", "rooms.country_picker.clear"});
             // Moving down the list is what asks for the later pages, and these run into the
             // error.
             stage.scrollDown();
         }},
        {"rooms-kept",
         [](Stage &stage) {
             stage.goHome();
             // The rooms must have been shown once before the program ends, or there would be
             // nothing kept for the second start to fall back on.
             stage.walk.see("ديوان القصيد");
             stage.walk.end();
             const QJsonObject fault{{"endpoint", "get_rooms_list"}, {"status", 500}};
             // Posted between end() and start(): the first run gets its rooms, the second gets
             // only status 500.
             stage.service.control("POST", "faults", fault);
             stage.walk.start();
             stage.walk.seeInTime(stage.walk.text("rooms.server_error"));
         }},
        {"rooms-none",
         [](Stage &stage) {
             // Replaces the service's rooms by an empty list before the program asks for them.
             // This is a good answer with nothing in it, unlike the faults above.
             stage.service.control("POST", "rooms", {{"rooms", QJsonArray()}, {"only", true}});
             stage.goHome();
             stage.see("rooms.no_rooms_available");
         }},
    };
}

// Into a room

Scene entering(const QString &name, const std::function<void(Stage &)> &then)
{
    // Stops at the dialog that asks for a name; waiting for its hint makes sure that `then` can
    // type or press there at once.
    return {name, [=](Stage &stage) {
                stage.goHome();
                stage.walk.click("ديوان القصيد");
                stage.see("login.profile.name_hint");
                then(stage);
            }};
}

// The number and the room's name have to belong to the same room in the service's data, as one is
// used for the link and the other for the click. The scene's name gets a prefix, so "locked"
// becomes "refused-locked".
Scene refused(const QString &name, int number, const QString &room)
{
    return {"refused-" + name, [=](Stage &stage) {
                stage.goHome();
                stage.walk.openLink("tavu://room/" + QString::number(number));
                stage.walk.clock.advance(1s);
                stage.walk.click(room);
                stage.see("login.profile.name_hint");
                stage.walk.type("عمر");
                stage.press("login.profile.join_room_button");
            }};
}

QList<Scene> entries()
{
    // Types a name and saves it without joining, so the dialog stays open and the scenes below can
    // go on to the list of saved names.
    const auto save = [](Stage &stage) {
        stage.walk.type(ownName);
        stage.press("login.profile.save_tooltip");
    };
    return {
        entering("enter", {[](Stage &) {}}),
        entering("enter-without-name", [](Stage &stage) { stage.press("login.profile.join_room_button"); }),
        entering("enter-no-saved-names", [](Stage &stage) { stage.press("login.profile.saved_names_tooltip"); }),
        entering("enter-saved", save),
        entering("enter-saved-names",
                 [=](Stage &stage) {
                     save(stage);
                     stage.walk.clock.advance(3s);
                     stage.press("login.profile.saved_names_tooltip");
                 }),
        entering("enter-delete-name",
                 [=](Stage &stage) {
                     save(stage);
                     stage.press({"login.profile.saved_names_tooltip", "login.profile.delete"});
                 }),
        entering("enter-avatars", [](Stage &stage) { stage.press("login.avatar.picker_title"); }),
        entering("enter-connecting",
                 [](Stage &stage) {
                     // Emptied before the name is sent off, so that the media room does not let
                     // him in and the program stays at connecting.
                     stage.walk.mediaRooms.admitsAs.reset();
                     stage.walk.type(ownName);
                     stage.walk.press(Qt::Key_Return);
                 }),
        refused("locked", 9001, "غرفة مقفلة"),
        refused("full", 9002, "غرفة ممتلئة"),
        refused("banned", 9005, "محظور من الغرفة 3 ساعات"),
        refused("reserved", 9010, "اسم محجوز للإدارة"),
        refused("name-wants-account", 9013, "اسم يتطلب تسجيل الدخول"),
        refused("session-over", 9015, "جلسة منتهية"),
        refused("too-often", 9017, "محاولات كثيرة"),
        {"coming-back",
         [](Stage &stage) {
             stage.goHome();
             // The first entry needs admitsAs as it was, so this comes before the reset below. The
             // program is then minimized and ended while he is still in the room, which is what
             // makes the next start try to go back.
             stage.walk.enterRoom("عمر الشامي");
             stage.walk.minimize();
             stage.walk.end();
             // Between end() and start(), so that only the second entry is left hanging and the
             // message about rejoining stays in view.
             stage.walk.mediaRooms.admitsAs.reset();
             stage.walk.start();
             stage.walk.clock.advance(1s);
             stage.see("rooms.rejoining_after_background", {{"roomName", "ديوان القصيد"}});
         }},
        {"changing-sound-mode",
         [](Stage &stage) {
             // The id goes into the record below, so the record belongs to the account that is
             // signed in when the program starts.
             const qint64 id = stage.walk.beSignedIn(stage.look);
             // Stands in for what an earlier run would have left before restarting for the other
             // sound mode. The time is the stage's present, so the record counts as just written.
             const QJsonObject record{{"accountId", id},         {"roomNumber", 77},
                                      {"displayName", "ليلى"},   {"savedAtMs", stage.walk.clock.msSinceEpoch()},
                                      {"reason", "voiceMode"},   {"restoreMic", true},
                                      {"silentTransition", true}};
             // The preference holds JSON as text. Both preferences have to be written before
             // start(), as they are what the program finds when it comes up again.
             stage.walk.preferences.write("pending_room_rejoin_v1", QString::fromUtf8(encodeJson(record)));
             stage.walk.preferences.write("audio_transition_restart_v1", true);
             stage.walk.mediaRooms.admitsAs.reset();
             stage.walk.start();
             stage.see("rooms.audio_transition");
         }},
    };
}

// In the room

void showPeople(Stage &stage)
{
    const QString people = stage.walk.text("room.menu.show_people");
    // Where the window is wide enough the button is missing; find() then comes back empty and no
    // click is tried.
    if (stage.walk.find(people)) // the window is too narrow for them and the chat
        stage.walk.click(people);
}

// `who` is the name as shown, not the identity, since the click looks for text. The people are
// brought into view first, and the keys then open sections of that person's sheet.
Scene person(const QString &name, const QString &who, const QStringList &keys = {})
{
    return {name, [=](Stage &stage) {
                stage.enterRoom();
                showPeople(stage);
                stage.walk.click(who);
                stage.press(keys);
            }};
}

// Somebody of the staff tells the program.
void command(Stage &stage, QJsonObject message)
{
    const QString staff = "user_90_77";
    // The message is taken by value because the target is filled in here. It is always the
    // program's own user, so callers give only the type and the action.
    message["target"] = stage.media().self().identity;
    // The sender joins with the role of master before the message arrives, since the program has
    // to find that role to obey him.
    stage.media().addParticipant({.identity = staff, .name = "Omar", .metadata = metadataOf(roles::master)});
    stage.media().receive(message, {}, staff);
    stage.walk.clock.advance(1s);
}

QList<Scene> rooms()
{
    // Puts somebody on the stage from both sides: the media room gets his microphone track, and
    // the service gives him the floor of room 77. With only one of the two, the program would hear
    // of a speaker without the floor, or the reverse.
    const auto onStage = [](Stage &stage, const QString &identity) {
        stage.media().addTrack(identity, {.sid = "TR_1", .source = MediaTrack::Microphone, .arrives = true});
        stage.service.control("POST", "floor",
                              {{"room_number", 77}, {"action", "grant_speaker"}, {"identity", identity}});
        stage.walk.clock.advance(2s);
    };
    // Waits until the button for asking has turned into the one for leaving, which shows that the
    // floor was really given. "stage-shared" depends on that before it goes on.
    const auto speak = [=](Stage &stage) {
        stage.press("chat.mic.ask");
        stage.see("chat.mic.leave");
    };
    return {
        inRoom("room", [](Stage &) {}),
        {"room-alone",
         [](Stage &stage) {
             // Enters by the plain steps of the walk and not by Stage::enterRoom(), which the
             // other room scenes use, so nothing that one sets up is there.
             stage.goHome();
             stage.walk.enterRoom(ownName);
         }},
        {"room-as-guest", [](Stage &stage) { stage.enterRoom("أبو عبدالله الراوي من المجلس", "camille"); }},
        inRoom("room-people", [](Stage &) {}, {"room.menu.tooltip", "room.menu.hide_chat"}),
        button("room-menu", {"room.menu.tooltip"}),
        button("staff-tools", {"room.menu.tooltip", "room.menu.admin_tools"}),
        button("drawer", {"room.tooltip.private_chats"}),
        inRoom("drawer-full",
               [](Stage &stage) {
                   // Five senders make five conversations. Only the one from `peer` gets the long
                   // text, so a long preview stands beside short ones.
                   for (const QString id :
                        {"user_5001_77", "user_5002_77", "user_5003_77", "user_5004_77", "user_5005_77"})
                       stage.say(id, id == peer ? longQuestion : "السلام عليكم", {{"private", true}});
               },
               {"room.tooltip.private_chats"}),
        inRoom("stage-others", [=](Stage &stage) { onStage(stage, peer); }),
        inRoom("stage-waits",
               [=](Stage &stage) {
                   // The stage is taken before he asks, so he has to wait his turn and the button
                   // offers to withdraw.
                   onStage(stage, peer);
                   stage.press("chat.mic.ask");
                   stage.see("chat.mic.withdraw");
               }),
        inRoom("stage-speaks", speak),
        inRoom("stage-shared",
               [=](Stage &stage) {
                   // He asks while the stage is still free. With `peer` there first he would only
                   // be waiting, as in "stage-waits".
                   speak(stage);
                   onStage(stage, peer);
                   command(stage, {{"type", "talk_mode_change"}});
               }),
        inRoom("stage-stuck",
               [=](Stage &stage) {
                   // Has to be set before the button is pressed, as the microphone is opened in
                   // answer to that.
                   stage.media().failure = Failure{.kind = Failure::RoomFailed};
                   stage.press("chat.mic.ask");
                   stage.see("chat.mic.opening");
                   // Longer than the program waits for the microphone, so the message about it
                   // being stuck must be up afterwards.
                   stage.walk.clock.advance(25s);
                   stage.see("room.mic_stuck.message");
               }),
        inRoom("muted",
               [](Stage &stage) {
                   // The service must not answer that he isn't muted.
                   for (const char *endpoint : {"check_mute_status", "/kit/check_mute_status.php"})
                       stage.service.control("POST", "faults", {{"endpoint", endpoint}, {"status", 503}});
                   // Sent once both endpoints fail, since an answer that he isn't muted would take
                   // the muting back.
                   command(stage, {{"type", "floor_control"}, {"action", "MUTE_ALL"}});
               }),
        person("person", "أبو فيصل"),
        person("person-long-name", longName),
        person("person-mutes", "Ali", {"participants.admin.section_mute"}),
        person("person-roles", "Ali", {"participants.admin.section_member_manage"}),
        person("person-bans", "Ali", {"participants.admin.section_kick_ban"}),
        person("person-self", "عمر الشامي"),
        inRoom("points_agent",
               [](Stage &stage) {
                   stage.open("points_agent", {{"identity", stage.media().self().identity}, {"name", longName}});
               }),
        door("room_status"),
        inRoom("leave", [](Stage &stage) { stage.walk.press(Qt::Key_Back); }),
        inRoom("room-reconnecting",
               [](Stage &stage) {
                   // No new admission is possible from here on, so the reconnecting goes on for as
                   // long as the scene does.
                   stage.walk.mediaRooms.admitsAs.reset();
                   stage.media().becomeReconnecting();
               }),
        inRoom("room-server-away",
               [](Stage &stage) {
                   stage.walk.mediaRooms.admitsAs.reset();
                   stage.media().becomeReconnecting();
                   stage.media().becomeDisconnected(MediaRoom::ConnectionLost);
                   // The refusal below is for the new attempt, so the loop waits until a second
                   // media room has been made. It gives up after 60 rounds, which is 60 s on the
                   // program's clock and a little over one second of real time.
                   for (int second = 0; second < 60 && stage.walk.mediaRooms.made.size() < 2; ++second) {
                       stage.walk.clock.advance(1s);
                       QTest::qWait(20);
                   }
                   stage.media().refuse({.kind = Failure::Unavailable});
               }),
        inRoom("put-out", [](Stage &stage) { command(stage, {{"type", "floor_control"}, {"action", "KICK"}}); }),
        inRoom("connection-lost",
               [](Stage &stage) {
                   stage.media().becomeDisconnected(MediaRoom::ConnectionLost);
                   stage.see("error.reconnect_room_failed");
               }),
        inRoom("settings",
               [](Stage &stage) {
                   stage.press({"room.menu.tooltip", "room.menu.chat_settings"});
                   stage.see("settings.font_type");
                   // An extra picture, taken before turnPages() moves the top of the dialog out of
                   // view.
                   stage.picture("top");
                   stage.turnPages("settings.font_type");
               }),
        inRoom("color", [](Stage &) { SettingsDialogs::present().pickTextColor(); }),
    };
}

// What is said

void talk(Stage &stage)
{
    // Gives the address of one of the service's own pictures: 101 becomes the origin followed by
    // /room-images/101.png.
    const auto picture = [&](int number) {
        return QString("%1/room-images/%2.png").arg(stage.service.origin()).arg(number);
    };
    const QString noor = "user_5003_77", ali = "user_5004_77";
    // The text is empty, so the picture makes up the whole message. The next one differs by being
    // a sticker.
    stage.say(noor, "", {{"imageUrl", picture(101)}});
    stage.say(ali, "", {{"imageUrl", picture(202)}, {"isSticker", true}});
    // One message with a wrapped text, a mention of the user himself and a long link, so that all
    // three have to share the lines.
    stage.say(peer, longQuestion + ". @عمر الشامي https://news.example/a/long/address/that/goes/on?page=1");
    stage.say(noor, "هذا نص طويل جدًا لا يريد أن ينتهي، يمضي سطرًا بعد سطر ويحكي عن البحر والجبل. ", {});
    stage.walk.clock.advance(4s);
    // Handed to the media room directly, with the sound as Base64 text. The length is what the
    // sender states: 7300 ms, shown as about 7 s.
    stage.media().receive({{"type", "voice"},
                           {"audioData", QString(someSound.toBase64())},
                           {"messageId", 900},
                           {"private", false},
                           {"durationMs", 7300}},
                          "chat", peer);
    // Must come before the submit below, which sends the answer. The latest message at this point
    // is the voice message, so that is the one quoted.
    Chat::present().outgoing()->reply(stage.latest());
    Chat::present().outgoing()->submitChatMessage("إجابة قصيرة");
    // By now the latest message is his own answer, so both hearts go to it and add up to a count
    // of two.
    for (const QString &who : {peer, noor}) {
        stage.media().receive(
            {{"type", "reaction"}, {"messageId", stage.latest().id}, {"emoji", "❤️"}, {"senderIdentity", who}}, "chat",
            who);
    }
}

Scene spoken(const QString &name, const std::function<void(Stage &)> &then = {})
{
    // Built on inRoom, so talk() runs inside the room and `then` finds the whole conversation in
    // place.
    return inRoom(name, [=](Stage &stage) {
        talk(stage);
        // Real time in which the event loop runs, so that the pictures can come from the service
        // before anything is done with them.
        QTest::qWait(300);
        if (then)
            then(stage);
    });
}

// The message from `peer` comes first, so the conversation has something in it when it is opened.
// The answer is sent while that chat is open and therefore goes there and not to the room.
void talkPrivately(Stage &stage)
{
    stage.say(peer, longQuestion, {{"private", true}});
    Chat::present().conversations()->openPrivateChat(peer);
    Chat::present().outgoing()->submitChatMessage("أهلًا بك");
}

QList<Scene> chats()
{
    // After talk() the latest message is his own answer. This is why "message-delete" finds the
    // button for deleting one's own message.
    const auto menu = [](Stage &stage) { MessageActions::present().openMessageMenu(stage.latest(), nullptr); };
    return {
        spoken("chat"),
        spoken("chat-earlier", [](Stage &stage) { stage.walk.turnWheel(-4); }),
        spoken("chat-new-messages",
               [](Stage &stage) {
                   // Scrolls away from the end before the messages come, so they arrive out of
                   // view and have to be announced.
                   stage.walk.turnWheel(-10);
                   // Lets the scrolling come to rest in real time; otherwise the messages could
                   // arrive while the end is still in view.
                   QTest::qWait(500);
                   for (const char *text : {"one", "two", "three"})
                       stage.say(peer, text);
               }),
        inRoom("chat-copy-menu",
               [](Stage &stage) {
                   stage.walk.type("hi");
                   // The field is found by the text just typed into it, so the text must be one
                   // that appears nowhere else.
                   const QQuickItem *field = stage.walk.find("hi");
                   // The point (9, 9) is counted from the item's own corner, close to the start of
                   // the text, while mouseClick wants a place in the window; mapToScene converts
                   // it.
                   QTest::mouseClick(field->window(), Qt::RightButton, {}, field->mapToScene({9, 9}).toPoint());
               }),
        inRoom("reactors",
               [](Stage &stage) {
                   QStringList people;
                   // Makes user_7001_77 to user_7020_77, the even steps with one very long name
                   // and the odd ones with another. They join before they react, so the list can
                   // show names and not bare identities.
                   for (int i = 0; i < 20; ++i) {
                       people << QString("user_%1_77").arg(7001 + i);
                       stage.media().addParticipant({.identity = people[i], .name = i % 2 ? longName : longest});
                   }
                   stage.say(peer, longQuestion);
                   // Twenty people react to one message with the same emoji, so there is a single
                   // mark to click and a list long enough to scroll.
                   for (const QString &who : people) {
                       const QJsonObject laugh{{"type", "reaction"},
                                               {"messageId", stage.latest().id},
                                               {"emoji", "😂"},
                                               {"senderIdentity", who}};
                       stage.media().receive(laugh, "chat", who);
                   }
                   stage.walk.click("😂");
               }),
        spoken("message-menu", menu),
        spoken("message-pointer-menu",
               [](Stage &stage) { MessageActions::present().openMessageMenuAt(stage.latest(), nullptr, {300, 200}); }),
        inRoom("sticker-save",
               [](Stage &stage) { Chat::present().stickers()->offerToSave(stage.service.origin() + "/sticker.png"); }),
        spoken("message-reaction",
               [=](Stage &stage) {
                   // The tooltip pressed next belongs to the message menu, so the menu has to be
                   // open.
                   menu(stage);
                   stage.press("msg.menu.emoji_tooltip");
               }),
        spoken("message-delete",
               [=](Stage &stage) {
                   menu(stage);
                   stage.press("msg.menu.delete_own_tooltip");
               }),
        spoken("reply", [](Stage &stage) { Chat::present().outgoing()->reply(stage.latest()); }),
        spoken("picture",
               [](Stage &stage) {
                   MessageActions::present().showPicture(stage.service.origin() + "/room-images/101.png");
               }),
        spoken("clear-chat", [](Stage &) { MessageActions::present().showClearLocalChatDialog(); }),
        inRoom("private-chat", talkPrivately),
        inRoom("private-chat-empty", [](Stage &) { Chat::present().conversations()->openPrivateChat(peer); }),
        inRoom("private-chat-refused",
               [](Stage &stage) {
                   // The refusal comes as a message from `peer` himself, before the chat is
                   // opened, so the chat is already closed to writing when it appears.
                   stage.media().receive({{"type", "floor"}, {"action", "profile"}, {"from", peer}, {"rejectPM", true}},
                                         "floor", peer);
                   Chat::present().conversations()->openPrivateChat(peer);
               }),
        inRoom("private-chat-blocked", talkPrivately, {"chat.private.block_tooltip"}),
        inRoom("private-chat-ignored",
               [](Stage &) {
                   Chat::present().privacy()->setUserIgnored(peer, true);
                   Chat::present().conversations()->openPrivateChat(peer);
               }),
        inRoom("private-chat-leave",
               [](Stage &stage) {
                   talkPrivately(stage);
                   // The private chat is closed first, so that the back key meets the room and not
                   // the chat.
                   Chat::present().conversations()->closePrivateChat();
                   stage.walk.press(Qt::Key_Back);
               }),
        inRoom("private-chat-delete", talkPrivately, {"chat.private.delete_tooltip"}),
        inRoom("private-chat-offline",
               [](Stage &stage) {
                   talkPrivately(stage);
                   // He leaves after the messages have been exchanged, so the chat stays filled
                   // while its partner is gone.
                   stage.media().removeParticipant(peer);
               }),
        button("more", {"chat.input.more"}),
        button("emoji", {"chat.input.emoji"}),
        inRoom("emoji-search",
               [](Stage &stage) {
                   stage.press("chat.input.emoji");
                   stage.walk.click("Search");
                   stage.walk.type("heart");
               }),
        button("stickers-none", {"chat.input.emoji", "chat.emoji_tab.stickers"}),
        door("saved_messages"),
        inRoom("saved_messages-full",
               [](Stage &stage) {
                   // Covers a short phrase, a text that wraps, an empty one and one of emoji
                   // alone.
                   const QJsonArray texts{"السلام عليكم ورحمة الله وبركاته", longQuestion, "", "👏👏👏"};
                   // The list is kept for each account, so the key ends in the account found in
                   // the preferences: 42 would give "saved_messages/42". Going through toVariant()
                   // turns a number into text as well as a string, which QJsonValue::toString()
                   // would not.
                   const QString key =
                       "saved_messages/" + stage.walk.preferences.value("settings_account").toVariant().toString();
                   stage.walk.preferences.write(key, QString::fromUtf8(encodeJson(texts)));
                   stage.open("saved_messages");
               }),
        inRoom("saved_messages-edit", [](Stage &stage) { stage.open("saved_messages"); },
               {"chat.saved_messages.edit_tooltip"}),
        door("voice_note"),
        inRoom("voice_note-speaks",
               [](Stage &stage) {
                   stage.open("voice_note");
                   stage.see("voice.long_press_to_record");
                   // Started by a call, as the button wants a long press. The clock then moves on
                   // so that the recording shows 7 s.
                   VoiceRecording::present().startVoiceRecording();
                   stage.walk.clock.advance(7s);
               }),
        door("chat_photo"),
        inRoom("files",
               [](Stage &stage) {
                   // Without the system's file chooser the program has to show files itself, and
                   // the following lines prepare a home directory for it.
                   stage.walk.files.isMissing = true;
                   // Static, so that the directory lasts until the process ends. HOME goes on
                   // pointing to it after the scene, and a plain local would delete it when the
                   // lambda returns.
                   static const QTemporaryDir home;
                   const QDir photos(home.filePath("Pictures"));
                   photos.mkpath("عيد ميلاد ليلى");
                   // Copies eight avatars under new names: 1 becomes IMG_2041.png, 8 becomes
                   // IMG_2048.png, and 2 gets the long name to see how it fits. QFile::copy does
                   // not overwrite, so playing the scene again leaves the files as they are.
                   for (int i = 1; i < 9; ++i)
                       QFile::copy(assets::path(QString("avatars/avatar_%1.png").arg(i)),
                                   photos.filePath((i == 2 ? longName : QString("IMG_%1").arg(2040 + i)) + ".png"));
                   // Holds for the whole process, so scenes played later see this home directory
                   // too.
                   qputenv("HOME", home.path().toUtf8());
                   stage.open("chat_photo");
               },
               {"chat.photo.from_gallery"}),
        inRoom("chat_photo-preview",
               [](Stage &stage) {
                   // The answer of the file chooser has to be ready beforehand, since the key
                   // pressed after this lambda opens it.
                   stage.walk.files.choice = assets::path("avatars/avatar_5.png");
                   stage.open("chat_photo");
               },
               {"chat.photo.from_gallery"}),
        inRoom("warning",
               [](Stage &stage) {
                   command(stage, {{"type", "user_warning"}, {"text", "من فضلك لا تكرر الرسالة نفسها."}});
               }),
        {"guest_sign_in",
         [](Stage &stage) {
             stage.enterRoom(ownName, "guest");
             stage.open("guest_sign_in", {{"feature", "giftShowcaseSocial"}});
         }},
        {"private-chat-as-guest",
         [](Stage &stage) {
             stage.enterRoom(ownName, "guest");
             talkPrivately(stage);
         }},
    };
}

// Who they are

Scene profile(const QString &name, const QString &who, const QStringList &keys = {}, const QString &text = {})
{
    // The identity is the same in every such scene; it is the name that tells the profiles apart,
    // so it has to be one the service knows for the case in question.
    return inRoom(name, [=](Stage &stage) {
        const QString identity = "user_7000_77";
        stage.media().addParticipant(
            {.identity = identity, .name = who, .metadata = R"({"is_registered": true, "RT": "P"})"});
        // Needs the participant added above, whose metadata marks him as registered.
        stage.open("profile", {{"identity", identity}, {"name", who}});
        stage.press(keys);
        // The text is clicked after the keys, as it may be on the tab they open. The two-second
        // wait is left to scenes with neither keys nor text, which show the first page.
        if (!text.isEmpty())
            stage.walk.click(text);
        else if (keys.isEmpty())
            QTest::qWait(2000); // for the counts to come in
    });
}

QList<Scene> profiles()
{
    const QString omar = "عمر الشامي", photos = "profile.view.tab_photos";
    return {
        profile("profile", "أبو فيصل"),
        profile("profile-info", "أبو فيصل", {"profile.view.tab_info"}),
        profile("profile-photos", omar, {photos}),
        profile("profile-photo", omar, {photos}, "سهرة الخميس 1"),
        inRoom("profile-followers",
               [=](Stage &stage) {
                   stage.open("profile", {{"identity", stage.media().self().identity}, {"name", omar}});
                   // This is the number of followers in the service's data. If it changes there,
                   // it has to change here.
                   stage.walk.click("45");
               }),
        profile("profile-bare", "سلمان القحطاني"),
        profile("profile-missing", "سارة"),
        door("profile_editor"),
        inRoom("profile_editor-end",
               [](Stage &stage) {
                   stage.open("profile_editor");
                   // The button shows that the editor has loaded. Before that there would be
                   // little to scroll.
                   stage.see("profile.save.save_all");
                   stage.scrollDown();
               }),
        inRoom("profile_editor-photos", [](Stage &stage) { stage.open("profile_editor"); }, {"profile.tabs.photos"}),
        inRoom("profile_editor-background", [](Stage &stage) { stage.open("profile_editor"); },
               {"profile.name_bg.picker_title"}),
        inRoom("profile_editor-picture", [](Stage &stage) { stage.open("profile_editor"); },
               {"profile.image.change_title"}),
        inRoom("profile_editor-saved", [](Stage &stage) { stage.open("profile_editor"); }, {"profile.save.save_all"}),
        inRoom("profile_editor-failed",
               [](Stage &stage) {
                   // Set after he has entered the room, so that the entry isn't disturbed and the
                   // fault meets the loading of the editor.
                   stage.service.control("POST", "faults", {{"endpoint", "get_registered_name"}, {"status", 500}});
                   stage.open("profile_editor");
                   stage.see("profile.error.load_failed");
               }),
    };
}

// Cameras

// It goes on until the scene ends, as a picture that stands still counts as none.
void show(Stage &stage, const std::function<void()> &picture)
{
    // The media room is both the timer's parent and the context of the connection, so the pictures
    // stop when it is destroyed and none is sent into a room that is gone.
    auto *timer = new QTimer(&stage.media());
    QObject::connect(timer, &QTimer::timeout, &stage.media(), picture);
    // Twenty pictures a second in real time, whatever the stage's clock does. The first comes
    // after 50 ms, not at once.
    timer->start(50ms);
}

void showOwnCamera(Stage &stage)
{
    // The cameras have to be plugged in before the page opens. There are two, facing opposite
    // ways, so that there is something to switch between.
    stage.walk.mediaDevices.plug(MediaDevice::VideoInput,
                                 {{"front", "", MediaDevice::Front}, {"back", "", MediaDevice::Back}});
    stage.open("camera");
    // The pictures start only when the page is waiting for them; any sent earlier would find
    // nobody to show them.
    stage.see("room.camera.loading");
    show(stage, [&devices = stage.walk.mediaDevices] { Q_EMIT devices.cameraPictured(personBefore(0x80CBC4)); });
    // Three members ask to watch, which gives the count of 3 that "camera-requests" clicks on.
    for (const char *who : {"user_5001_77", "user_5002_77", "user_5003_77"})
        stage.media().receive({{"type", "camera_view_request"}}, "chat", who);
}

void watch(Stage &stage)
{
    const QList<QColor> walls{0xFFCC80, 0x9FA8DA, 0xF48FB1};
    for (int i = 0; i < walls.size(); ++i) {
        // Gives user_6000_77, user_6001_77 and user_6002_77. "camera-dialog" names the second of
        // them, so the pattern can't be changed here alone.
        const QString who = QString("user_600%1_77").arg(i);
        const QString name = QStringList{"Omar", "سارة", longName}[i];
        stage.media().addParticipant(withCamera(who, name));
        // The order matters: the member with his camera must be there to be asked, the approval
        // answers the request made by opening, and the pictures follow the approval.
        stage.open("member_camera", {{"identity", who}, {"name", name}});
        stage.media().receive({{"type", "camera_view_response"}, {"approved", true}}, "chat", who);
        show(stage,
             [&media = stage.media(), who, wall = walls[i]] { Q_EMIT media.pictureArrived(who, personBefore(wall)); });
    }
}

QList<Scene> cameras()
{
    return {
        inRoom("camera-starts",
               [](Stage &stage) {
                   // One camera and no pictures from it, so the page stays at loading.
                   stage.walk.mediaDevices.plug(MediaDevice::VideoInput, {{"front", "", MediaDevice::Front}});
                   stage.open("camera");
                   stage.see("room.camera.loading");
               }),
        inRoom("camera", showOwnCamera),
        inRoom("camera-requests",
               [](Stage &stage) {
                   showOwnCamera(stage);
                   // The label shows the number of requests before the text, and the click has to
                   // name both.
                   stage.walk.click("3 " + stage.walk.text("room.camera.request_label"));
               }),
        inRoom("camera-viewers", showOwnCamera, {"room.camera.viewers_tooltip"}),
        inRoom("cameras", watch),
        inRoom("camera-dialog",
               [](Stage &stage) {
                   watch(stage);
                   // One camera is stopped before another view is asked for. No approval is sent
                   // this time, so the dialog stays open.
                   stage.press("room.camera.stop_tooltip");
                   stage.open("member_camera", {{"identity", "user_6001_77"}, {"name", "سارة"}});
               }),
        inRoom("cameras-larger", watch, {"room.camera.larger_tooltip"}),
        inRoom("cameras-full", watch, {"room.camera.larger_tooltip", "room.camera.fill_tooltip"}),
    };
}

} // namespace

// The one function here that other code can call. The scenes come in the order of the lists, from
// the first start to the cameras, and are built anew at each call.
QList<Scene> peopleScenes()
{
    return beginnings() + homes() + entries() + rooms() + chats() + profiles() + cameras();
}
