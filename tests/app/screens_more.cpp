/*
 * Builds the scenes that picture the control panel, the staff's menus, gifts, and what a whole
 * room does together: quizzes, polls, the wheel, the assistant, songs and games. A scene pairs a
 * name with a function that gets a Stage. That function sets the service's replies with
 * service.control(), plays room events in through media(), and clicks, types and takes pictures.
 * Order matters: a reply has to be in place before the step that makes the app ask for it, and the
 * walk's clock moves on before anything timed is looked for. moreScenes() joins the four lists.
 */
#include "activities/EntryHints.h"
#include "activities/Games.h"
#include "activities/LuckyWheel.h"
#include "screens.h"
#include "support/Tone.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// people() puts this name first, with id 5001 and role 5, so a scene that clicks it reaches that
// person. It also serves as the target in the reports and as a quiz host, where a long name has to
// fit into a line with other text.
const QString longest = "عبدالرحمن بن محمد بن عبدالله الشمري القحطاني";
// Arabic followed by English in one string, so whatever shows it must wrap over several lines and
// mix right-to-left with left-to-right text.
const QString longText =
    "سنبدأ مسابقة الليلة بعد ساعة من الآن، فمن أراد أن يشارك فليكن هنا في الموعد، ولا تنسوا أن تدعوا "
    "أصدقاءكم. Everybody is welcome, also those who have never played before!";
// An identity is "user", the person's id and 77, joined by underscores; 77 is also the room_number
// that the scenes send to the service. The id 1202 is typed again in the master's scene, to switch
// the login.
const QString omar = "user_1202_77"; // of the staff, in the scenes of a plain member

// Enters the room as a plain member and then adds omar, in whose name warnings, announcements and
// polls are sent later. The wheel's settings go to the service before anything else, so that they
// hold by the time Layla enters. Scenes about the wheel pass their own settings, such as 5 minutes
// and a prize of 25.
void enterAsLayla(Stage &stage, const QJsonObject &wheel = {{"minutes", 0}, {"has_challenge", false}})
{
    stage.service.control("POST", "wheel", wheel);
    stage.goHome("layla");
    stage.walk.enterRoom();
    stage.media().addParticipant({.identity = omar, .name = "عمر الشامي", .metadata = R"({"tp":9})"});
}

// Things that move by the clock are drawn meanwhile.
void pass(const Stage &stage, Clock::Duration time)
{
    // Moves the clock in small steps and lets the event loop run for 10 ms after each, whereas one
    // big clock.advance() would skip all the frames between. The time is rounded up to whole
    // steps: 1s takes 31 steps, which is 1023 ms on the clock and roughly a third of a second of
    // real time. Zero or less does nothing.
    for (; time > 0ms; time -= 33ms) {
        stage.walk.clock.advance(33ms);
        QTest::qWait(10);
    }
}

// The control panel

QJsonArray people(const QJsonObject &more = {})
{
    // Makes eight people with the ids 5001 to 5008. One object carries the keys of several kinds
    // of record (online, banned, muted, logged), so the same list can fill different tabs. Names
    // are fixed by position, and scenes rely on that: ریماس is the sixth and so has the id 5006.
    QJsonArray all;
    const QStringList names{longest, longName, "أبو فيصل", "🌙 Noor ✨", "Ali", "ريماس", "قمر", "Night Owl"};
    for (int i = 0; i < names.size(); ++i) {
        // The roles repeat after six people: the first six get 5, 2, 3, 4, 1, 1, and the last two
        // get 5 and 2 again. So just the fifth and sixth have role 1, which records() counts on
        // when it splits staff from members.
        const int role = QList{5, 2, 3, 4, 1, 1}[i % 6];
        QJsonObject person{{"id", 5001 + i},
                           {"user_id", 5001 + i},
                           {"display_name", names[i]},
                           {"banned_name", names[i]},
                           {"ip_code", QString("0A00%1").arg(1775 + i)},
                           {"google_id", QString("20996%1155137").arg(5001 + i)},
                           {"country", i % 2 ? "فرنسا" : "الإمارات العربية المتحدة"},
                           {"tp", role},
                           {"stored_tp", role},
                           {"is_active", i != 4},
                           {"is_online", true},
                           {"entered_at", "2027-01-01 09:05:00"},
                           {"created_at", "2027-01-01 09:05:00"},
                           {"duration_text", "3 س 9 د"}};
        // Inserted last, so that a key given by the caller replaces the one above. With
        // {"is_active", 1} from the mutes, even the fifth person, who is otherwise inactive,
        // becomes active.
        for (const QString &key : more.keys())
            person.insert(key, more[key]);
        all << person;
    }
    return all;
}

// What the service knows of the room, with long names and full lists
QJsonObject records()
{
    // The reason is left empty on purpose in the data, so the row has to do without one, while the
    // name of who muted is a long one.
    QJsonArray mutes = people({{"muted_by_name", longName}, {"is_active", 1}, {"reason", ""}});
    // Goes through all five types of mute, then starts over: eight people give all, chat, mic,
    // camera, private, all, chat, mic. That makes two chat mutes, two mic mutes and one camera
    // mute, the numbers that the stats below state. Change the list of people and those numbers
    // must change too.
    for (int i = 0; i < mutes.size(); ++i) {
        QJsonObject mute = mutes[i].toObject();
        mute.insert("mute_type", QList{"all", "chat", "mic", "camera", "private"}[i % 5]);
        // Every second mute gets a null here, which stays in the object as a key without a time,
        // next to mutes that have an end.
        mute.insert("expires_at", i % 2 ? QJsonValue() : QJsonValue("2031-11-01T09:05:00Z"));
        // toObject() gives a copy, so the changed mute has to be written back into the array.
        mutes[i] = mute;
    }
    QJsonArray reports;
    for (const char *action : {"mute", "ban", "setting", "promote", "clear_log", "tavu_ai_start"}) {
        // The id is taken from the size before the new report is added, so the six reports are
        // numbered 1 to 6, in step with the total of 6 given below.
        reports << QJsonObject{{"id", reports.size() + 1},
                               {"actor_name", longName},
                               {"actor_google_id_code", "0A001775"},
                               {"action", action},
                               {"target_name", longest},
                               {"old_value_text", "عضو"},
                               {"new_value_text", "مشرفة"},
                               {"details", "أزعج الجميع طوال المساء، ولم يتوقف رغم التنبيه ثلاث مرات"},
                               {"formatted_date", "2027-01-01 09:05:00"}};
    }
    const QJsonArray bans = people({{"banned_by_name", longName}, {"reason", ""}});
    QJsonArray staff = people();
    // Takes the two people with role 1 out of the staff. The braces are evaluated from left to
    // right, so index 5 goes first and index 4 still points at the right person; the other way
    // round, the second take would hit the seventh person. Six are left as staff.
    const QJsonArray members{staff.takeAt(5), staff.takeAt(4)};
    // The total of 99 is far above the eight mutes sent along, so the tab has more to announce
    // than it has rows.
    const QJsonObject counts{{"total", 99}, {"active", 8}, {"chat_mutes", 2}, {"mic_mutes", 2}, {"camera_mutes", 1}};
    return {{"online_users", people()},
            {"bans", QJsonObject{{"device_bans", bans}, {"ip_bans", bans}}},
            {"mutes", QJsonObject{{"mutes", mutes}, {"stats", counts}}},
            {"reports", QJsonObject{{"reports", reports}, {"total", 6}}},
            {"members", QJsonObject{{"admins", staff}, {"members", members}}}};
}

// Makes a scene that opens one tab with full records and then, if given, plays further steps in
// it. The scene's name and the tab's button both come from the same word: "mutes" gives
// panel-mutes and admin.tab_mutes.
Scene panel(const QString &tab, const std::function<void(Stage &)> &play = {})
{
    // Captures by value, because the scene is played long after this function has returned and its
    // reference parameters may be gone.
    return {"panel-" + tab, [=](Stage &stage) {
                stage.enterRoom();
                // Both replies are set before the panel is opened, since that is when its records
                // can first be asked for. The activity log has an endpoint of its own and is
                // therefore filled separately, again with a total beyond the rows it holds.
                stage.service.control("POST", "faults", {{"endpoint", "get_admin_dashboard"}, {"merge", records()}});
                stage.service.control(
                    "POST", "faults",
                    {{"endpoint", "get_room_activity_log"}, {"merge", QJsonObject{{"logs", people()}, {"total", 99}}}});
                stage.open("admin_panel");
                stage.press("admin.tab_" + tab);
                if (play)
                    play(stage);
            }};
}

// The tab's records don't come, or the room has none.
Scene emptyPanel(const QString &tab, const QJsonObject &fault)
{
    // The name takes the fault's own key, read before the endpoint is added: {"status", 502} for
    // the songs gives panel-songs-status. The fault must hold at least one key, as first() needs
    // one.
    return {QString("panel-%1-%2").arg(tab, fault.keys().first()), [=](Stage &stage) {
                stage.enterRoom();
                // The same fault is laid on all four calls, so the caller need not know which of
                // them fills the tab.
                for (const char *call :
                     {"get_admin_dashboard", "get_room_activity_log", "get_room_songs", "get_room_settings"}) {
                    // A fresh copy for each call, as the captured fault is constant inside the
                    // lambda and must stay without an endpoint.
                    QJsonObject each = fault;
                    each.insert("endpoint", call);
                    stage.service.control("POST", "faults", each);
                }
                stage.open("admin_panel");
                stage.press("admin.tab_" + tab);
            }};
}

// Takes the picture of what the button opens, and closes that.
void passBy(Stage &stage, const QString &key, const QString &picture)
{
    // Escape closes what the button opened, so the next step of the scene starts from where this
    // one did. That holds only if the button opens something that a single Escape closes; for
    // anything deeper the scene presses Escape again itself.
    stage.press(key);
    stage.picture(picture);
    stage.walk.press(Qt::Key_Escape);
}

void chooseOne(Stage &stage, const QString &key, const QString &picture)
{
    // The person is clicked anew on each call, since passBy() leaves the choice closed again. The
    // list must be showing, and longName must be in it: people() has it as the second person, with
    // role 2, who stays among the staff.
    stage.walk.click(longName);
    passBy(stage, key, picture);
}

} // namespace

static QList<Scene> panelScenes()
{
    return {
        door("admin_panel"),
        panel("info"),
        panel("members",
              [](Stage &stage) {
                  stage.picture("list");
                  // The first visit to this person only pictures the choices. It is closed with
                  // Escape because chooseOne() begins with a click on the list.
                  stage.walk.click(longName);
                  stage.walk.see(stage.walk.text("admin.edit_permissions"));
                  stage.picture("one");
                  stage.walk.press(Qt::Key_Escape);
                  chooseOne(stage, "admin.edit_permissions", "permissions");
                  chooseOne(stage, "admin.disable_member", "disable");
                  chooseOne(stage, "admin.remove_from_list", "remove");
                  passBy(stage, "admin.add_button", "add");
                  stage.press("admin.search_member");
                  stage.walk.type("zzz");
              }),
        panel("online",
              [](Stage &stage) {
                  stage.picture("list");
                  stage.walk.click("ريماس");
                  stage.picture("one");
                  stage.press("admin.ban_ip");
              }),
        panel("bans",
              [](Stage &stage) {
                  stage.picture("list");
                  stage.press("admin.unban_tooltip");
              }),
        panel("mutes",
              [](Stage &stage) {
                  stage.picture("list");
                  stage.walk.click(longest);
                  stage.picture("one");
                  passBy(stage, "admin.edit_mute_type", "change");
                  // Escape has closed the choices along with the change of type, so the person has
                  // to be clicked again before the mute can be removed.
                  stage.walk.click(longest);
                  stage.press("admin.remove_mute");
              }),
        panel("reports"),
        panel("activity_log",
              [](Stage &stage) {
                  stage.picture("list");
                  stage.walk.click("ريماس");
                  stage.picture("one");
                  stage.walk.press(Qt::Key_Escape);
                  stage.press("admin.clear_log");
              }),
        panel("settings",
              [](Stage &stage) {
                  stage.picture("top");
                  stage.press("admin.settings_lock_room");
                  stage.picture("lock");
                  // Turns the wheel by 4 before each picture, giving page1 to page4 below the
                  // "top" and "lock" pictures. The image button is pressed only after that, from
                  // where the last turn has left the page.
                  for (int page = 1; page < 5; ++page) {
                      stage.walk.turnWheel(4);
                      stage.picture(QString("page%1").arg(page));
                  }
                  stage.press("admin.settings_upload_image");
                  stage.picture("image");
              }),
        panel("songs",
              [](Stage &stage) {
                  stage.picture("list");
                  passBy(stage, "admin.songs.delete", "delete");
                  stage.press("admin.songs.enable_music");
              }),
        panel("tavu_ai",
              [](Stage &stage) {
                  stage.picture("off");
                  stage.press("admin.tavu_ai.style_warm_label");
                  stage.press("admin.tavu_ai.save_changes");
                  stage.press("admin.tavu_ai.start");
                  // Waits for the button that stops the assistant, which shows that the start has
                  // gone through; without this, the picture "on" might still show it off.
                  stage.walk.see(stage.walk.text("admin.tavu_ai.stop"));
                  stage.picture("on");
                  stage.walk.turnWheel(20);
                  stage.picture("voices");
                  // Takes the room's points away behind the open tab. The tab learns of it only
                  // with the next press, here "stop", and then shows that there is no balance.
                  stage.service.control("POST", "assistant/room", {{"room_number", 77}, {"points", 0}});
                  stage.press("admin.tavu_ai.stop");
                  stage.see("admin.tavu_ai.no_balance");
                  stage.picture("no-points");
                  // Switches the assistant off at the service, then leaves the tab and enters it
                  // again, so that the tab is shown anew with the changed state.
                  stage.service.control("POST", "assistant/room", {{"room_number", 77}, {"enabled", false}});
                  stage.press("admin.control_panel");
                  stage.press("admin.tab_tavu_ai");
              }),
        {"panel-master",
         [](Stage &stage) {
             // Doesn't use panel(), which enters through stage.enterRoom(); here the master goes
             // in under a name of his own. The records are set before the panel opens, just as
             // panel() does it.
             stage.goHome("master");
             stage.walk.enterRoom("ريم");
             stage.service.control("POST", "faults", {{"endpoint", "get_admin_dashboard"}, {"merge", records()}});
             stage.open("admin_panel");
             stage.press("admin.tab_members");
             stage.picture("members");
             stage.press("admin.switch_login_button");
             stage.picture("login");
             stage.walk.type("1202");
             stage.press("admin.switch_login_confirm");
             stage.see("admin.switch_login_master_confirm_title");
             stage.picture("sure");
             // Turns down the question whether to switch, so the scene is still the master's when
             // it goes on to the reports.
             stage.walk.press(Qt::Key_Escape);
             stage.press("admin.control_panel");
             stage.press("admin.tab_reports");
             stage.press("admin.delete_all_reports");
         }},
        {"panel-contested",
         [](Stage &stage) {
             stage.enterRoom();
             stage.open("admin_panel");
             stage.press("admin.tab_settings");
             stage.press("admin.settings_welcome_hint");
             stage.walk.type("أهلاً");
             // Changes the welcome message at the service after the panel has been opened and
             // another message typed, but before it is saved. The save then meets a value that the
             // panel never loaded, which brings up the title about a contested setting. Done any
             // earlier, the panel would simply open with the new message.
             const QJsonObject rules{{"welcome_message", "أهلاً وسهلاً بكم"}};
             const QJsonObject room{{"room_number", 77}, {"rules", rules}};
             stage.service.control("POST", "rooms", {{"rooms", QJsonArray{room}}});
             stage.press("admin.settings_save");
             stage.walk.see(stage.walk.text("admin.contested_title"));
         }},
        emptyPanel("bans", {{"delay_ms", 20'000}}),
        emptyPanel("members", {{"status", 502}}),
        emptyPanel("activity_log", {{"status", 502}}),
        emptyPanel("settings", {{"status", 502}}),
        emptyPanel("songs", {{"status", 502}}),
        {"panel-empty",
         [](Stage &stage) {
             stage.enterRoom();
             const QJsonObject room{{"room_number", 77}, {"records", "none"}};
             stage.service.control("POST", "rooms", {{"rooms", QJsonArray{room}}});
             stage.open("admin_panel");
             // Goes back to the control panel after each tab, where the button for the next one
             // is.
             for (const QString tab : {"bans", "mutes", "reports", "online", "activity_log"}) {
                 stage.press("admin.tab_" + tab);
                 stage.picture(tab);
                 stage.press("admin.control_panel");
             }
         }},
    };
}

// What the staff do to one person
static QList<Scene> staffScenes()
{
    // Opens the menu of one person, and one section of it if a key is given; with nullptr the
    // sections stay folded. In a narrow window the people are behind a button, which is found
    // there and clicked first. The menu must be closed when this is called, so the scenes press
    // Escape before they come back here.
    const auto menuOf = [](Stage &stage, const char *section) {
        const QString people = stage.walk.text("room.menu.show_people");
        if (stage.walk.find(people)) // in a narrow window
            stage.walk.click(people);
        stage.walk.click("ريماس");
        if (section)
            stage.press(section);
    };
    return {
        {"staff-menu",
         [=](Stage &stage) {
             stage.enterRoom();
             menuOf(stage, nullptr);
             stage.picture("folded");
             for (const QString section : {"section_mute", "section_kick_ban", "section_member_manage"}) {
                 stage.press("participants.admin." + section);
                 stage.picture(section);
             }
         }},
        {"staff-acts",
         [=](Stage &stage) {
             stage.enterRoom();
             menuOf(stage, "participants.admin.section_mute");
             stage.press("participants.admin.mute_chat");
             stage.picture("mute");
             passBy(stage, "participants.mute.duration_permanent", "durations");
             // A second Escape, since passBy() has closed only the list of durations and the mute
             // itself is still open.
             stage.walk.press(Qt::Key_Escape);
             menuOf(stage, "participants.admin.section_kick_ban");
             passBy(stage, "participants.admin.kick", "kick");
             menuOf(stage, "participants.admin.section_kick_ban");
             passBy(stage, "participants.admin.ban_device", "ban");
             menuOf(stage, nullptr);
             passBy(stage, "participants.admin.user_info", "info");
             stage.open("warn_member", somebody);
             stage.picture("warn");
         }},
        {"staff-stage",
         [=](Stage &stage) {
             stage.enterRoom();
             // Gives the microphone to the person with the id 5006, the one people() calls ریماس
             // and menuOf() clicks. The service is told first, then the room gets the new floor
             // state and the track, so that service, state and sound agree before the menu is
             // opened at its microphone section.
             const QJsonObject order{{"room_number", 77}, {"action", "transfer_mic"}, {"identity", "user_5006_77"}};
             stage.service.control("POST", "floor", order);
             const QJsonObject state{{"type", "floor_state"}, {"speakers", QJsonArray{"user_5006_77"}}};
             stage.media().receive(state, "floor_state");
             stage.media().addTrack("user_5006_77", {.sid = "mic", .source = MediaTrack::Microphone});
             menuOf(stage, "participants.quick.mic_section");
         }},
        {"warned",
         [](Stage &stage) {
             enterAsLayla(stage);
             stage.media().receive({{"type", "user_warning"}, {"text", longText}}, "floor_control", omar);
             stage.walk.see(stage.walk.text("warning.ok"));
         }},
        door("public_message"),
        {"announced",
         [](Stage &stage) {
             enterAsLayla(stage);
             stage.media().receive({{"type", "public_message"}, {"text", longText}, {"sendAsChat", true}},
                                   "floor_control", omar);
             stage.walk.see(stage.walk.text("public_msg.copy"));
             // Escape follows the picture, so the scene ends with what an announcement leaves
             // behind once it is closed.
             stage.picture("open");
             stage.walk.press(Qt::Key_Escape);
         }},
    };
}

static QList<Scene> giftScenes()
{
    return {
        {"gift-picker",
         [](Stage &stage) {
             enterAsLayla(stage);
             stage.open("send_gift", {{"identity", omar}, {"name", longName}});
             stage.walk.see("2,500");
             stage.picture("all");
             stage.press("gifts.picker.filter_large");
             // The service's gift names aren't looked up by a key as the buttons' texts are, so
             // they are spelled out here. Every language but English gets the Arabic name.
             stage.walk.click(stage.look.locale == "en" ? "Palace" : "قصر");
             stage.picture("too-dear");
             stage.press("gifts.picker.filter_small");
             stage.walk.click(stage.look.locale == "en" ? "Rose" : "وردة");
             stage.picture("chosen");
             passBy(stage, "gifts.picker.sort_label", "sort");
         }},
        {"gift-price",
         [](Stage &stage) {
             enterAsLayla(stage);
             stage.open("send_gift", {{"identity", omar}, {"name", longName}});
             stage.walk.click(stage.look.locale == "en" ? "Rose" : "وردة");
             stage.walk.clock.advance(1s);
             // The price changes only after Rose has been chosen, so the picker still has the old
             // one when "send" is pressed, and the difference is reported. Sending anyway then
             // runs into the three 502 replies, after which the app can't tell whether the gift
             // went out.
             stage.service.control("POST", "gifts", {{"gift_id", 1}, {"price", 700}});
             stage.service.control("POST", "faults", {{"endpoint", "gifts/send"}, {"front", 502}, {"times", 3}});
             stage.press("gifts.picker.send_once");
             stage.walk.see(stage.walk.text("gifts.price_changed_title"));
             stage.picture("changed");
             stage.press("gifts.send_anyway");
             stage.walk.seeInTime(stage.walk.text("gifts.send_unknown_title"));
         }},
        {"gift-received",
         [](Stage &stage) {
             stage.enterRoom();
             stage.walk.clock.advance(31s); // the catalog is there
             // Plays in a gift from one member to another. The gift's number doubles as the
             // transaction's, so gifts 1 and 8 count as two separate transactions; the same number
             // given twice would repeat one.
             const auto give = [&](int gift) {
                 stage.media().receive({{"type", "gift_sent"},
                                        {"gift_id", gift},
                                        {"transaction_id", gift},
                                        {"receiver_identity", "user_5005_77"}},
                                       "gift", "user_5002_77");
             };
             give(1);
             stage.walk.see(stage.walk.text("gifts.incoming_teaser"));
             pass(stage, 1s);
             stage.picture("teaser");
             stage.walk.clock.advance(4s);
             give(8);
             stage.walk.see(stage.walk.text("gifts.incoming_teaser"));
             // Played in small steps, as the big gift is drawn while time runs. The badge is
             // looked for after 3.5 seconds and the picture taken after 5. The plain
             // clock.advance() calls around it skip stretches in which no picture is needed.
             pass(stage, 3500ms);
             stage.walk.see(stage.walk.text("gifts.room_sent_badge_luxury"));
             pass(stage, 1500ms);
             stage.picture("luxury");
             stage.walk.clock.advance(10s);
             pass(stage, 300ms);
         }},
        {"showcase",
         [](Stage &stage) {
             stage.enterRoom();
             stage.open("gift_showcase");
             stage.walk.see(stage.walk.text("gifts.showcase.received_wall"));
             stage.picture("gifts");
             // The wallet comes last because the steps after the loop go on in it: the wheel, the
             // log of redemptions and the pending one. A tab added to this list belongs before it.
             for (const QString tab : {"supporters", "gift_log", "following", "liked_out", "settings", "wallet"}) {
                 stage.press("gifts.showcase.tab_" + tab);
                 stage.picture(tab);
             }
             stage.walk.turnWheel(10);
             stage.picture("wallet-end");
             // Turns back by as much as was turned down, so that the button for the log is in
             // reach again.
             stage.walk.turnWheel(-10);
             passBy(stage, "gifts.showcase.redeem_log_btn", "redemptions");
             stage.walk.click(stage.walk.text("gifts.showcase.redeem_pending_details_btn", {{"credits", "1,133"}}));
             stage.picture("pending");
             stage.walk.press(Qt::Key_Escape);
             stage.press("common.more");
         }},
        {"redemption",
         [](Stage &stage) {
             stage.enterRoom();
             stage.open("gift_showcase");
             stage.press("gifts.showcase.tab_wallet");
             // Three dropped replies are lined up before the redemption is confirmed, so the app
             // never hears how it ended and has to say that the outcome is unknown.
             stage.service.control("POST", "faults", {{"endpoint", "gifts/redeem"}, {"swallow", "drop"}, {"times", 3}});
             stage.press("gifts.showcase.redemption_action");
             stage.walk.type("5");
             stage.picture("too-little");
             // Removes the 5 typed before; otherwise the field would hold 512000 and not 12000.
             stage.walk.press(Qt::Key_Backspace);
             stage.walk.type("12000");
             stage.picture("amount");
             stage.press("gifts.showcase.redemption_confirm");
             stage.walk.seeInTime(stage.walk.text("gifts.showcase.redemption_unknown_title"));
             stage.picture("unknown");
             stage.press("gifts.ok");
             stage.picture("unclear");
             // Takes 607 steps, about six seconds of real time, so that the window can change from
             // "unclear" to "earlier" while it is being drawn.
             pass(stage, 20s);
             stage.picture("earlier");
             stage.press("gifts.showcase.redeem_log_btn");
         }},
        {"showcase-new",
         [](Stage &stage) {
             stage.goHome("james");
             stage.walk.enterRoom("James");
             stage.open("gift_showcase");
             stage.walk.see(stage.walk.text("gifts.showcase.zero_earnings_title"));
         }},
        {"showcase-other",
         [](Stage &stage) {
             enterAsLayla(stage);
             stage.open("member_showcase", {{"identity", omar}, {"name", "عمر الشامي"}});
             stage.walk.see(stage.walk.text("gifts.showcase.received_wall"));
             stage.picture("gifts");
             stage.press("gifts.showcase.stat_senders");
         }},
        {"showcase-failed",
         [](Stage &stage) {
             stage.enterRoom();
             stage.service.control("POST", "faults", {{"endpoint", "gifts/showcase"}, {"status", 502}});
             stage.open("gift_showcase");
         }},
        {"supporters",
         [](Stage &stage) {
             stage.enterRoom();
             stage.open("gift_leaderboard");
             pass(stage, 2s);
             stage.picture("first");
             stage.walk.turnWheel(20);
             pass(stage, 1s);
         }},
        {"supporters-failed",
         [](Stage &stage) {
             stage.enterRoom();
             stage.service.control("POST", "faults", {{"endpoint", "gifts/leaderboard"}, {"status", 502}});
             stage.open("gift_leaderboard");
         }},
        {"supporter-comes",
         [](Stage &stage) {
             QJsonArray honoured;
             for (int rank = 1; rank < 4; ++rank) {
                 // Ranks 1 to 3 become the users 21, 22 and 23, each with another period and tier.
                 // The lists count from 0, hence rank - 1.
                 honoured << QJsonObject{{"user_id", 20 + rank},
                                         {"display_name", QStringList{longName, "قمر", longest}[rank - 1]},
                                         {"rank", rank},
                                         {"tier", rank},
                                         {"period", QStringList{"all", "month", "week"}[rank - 1]}};
             }
             const QJsonObject reply{{"success", true}, {"enabled", true}, {"entries", honoured}};
             // Set before the room is entered, so the honoured are known when they come in
             // afterwards. Each identity is built from the same user_id as in the reply, for
             // example user_21_77, which is how a participant is matched to an entry.
             stage.service.control("POST", "faults", {{"endpoint", "gifts/presence-vip"}, {"reply", reply}});
             stage.enterRoom();
             for (const auto &each : std::as_const(honoured)) {
                 stage.media().addParticipant(
                     {.identity = QString("user_%1_77").arg(each.toObject()["user_id"].toInt()),
                      .name = each.toObject()["display_name"].toString()});
             }
             pass(stage, 1s);
         }},
    };
}

// What the whole room does together

static void answer(const Stage &stage, const QString &call, QJsonObject reply)
{
    // The reply is taken by value, so "success" can be added without touching the caller's object.
    // An empty reply thus becomes a bare success: for "current" it means that there is no quiz,
    // for "get_question" that there is no question yet. Scenes call this again for the same
    // endpoint and count on the later reply.
    reply.insert("success", true);
    stage.service.control("POST", "faults", {{"endpoint", "competition/" + call}, {"reply", reply}});
}

static void tell(const Stage &stage, const QString &type)
{
    // Sends nothing but the type of the event, so whatever it is about has to be fetched from the
    // service. That is why answer() comes before tell(). Each call also moves the clock on by a
    // second.
    stage.walk.clock.advance(1s);
    stage.media().receive({{"type", type}}, "competition");
}

static void playQuiz(Stage &stage)
{
    const bool isArabic = stage.look.locale == "ar";
    const Walk &walk = stage.walk;
    enterAsLayla(stage);
    answer(stage, "join", {});
    // Without a question in the reply, the countdown runs out into the "loading" picture. The real
    // question is put in place further down, before it is broadcast.
    answer(stage, "get_question", {});
    answer(stage, "submit_answer", {{"total_score", 1240}});
    const QJsonObject quiz{{"id", 900},
                           {"status", "active"},
                           {"auto_status", "running"},
                           {"question_language", stage.look.locale},
                           {"admin_name", longest}};
    answer(stage, "current", {{"competition", quiz}});
    tell(stage, "question_countdown");
    stage.walk.see(walk.text("competition.get_ready"));
    stage.picture("ready");
    stage.walk.clock.advance(3s);
    stage.walk.see(walk.text("competition.loading_question"));
    stage.picture("loading");
    // The question ends 20 seconds from now although its limit is 30, so it is met when part of
    // its time has gone. tell() moves the clock by one more second, which leaves 19. Build this
    // right before the broadcast, as any time advanced in between is lost to the answer.
    const QJsonObject question{
        {"question_id", 1},
        {"question_text",
         isArabic
             ? "إذا انتهت مباراة في كرة القدم بالتعادل ولُعب بعدها وقت إضافي كامل بشوطيه، فكم دقيقة يستمر؟"
             : "When a football match ends in a draw and both halves of extra time are played, how long do they last?"},
        {"option_a", isArabic ? "30 دقيقة" : "30 minutes"},
        {"option_b", isArabic ? "15 دقيقة" : "15 minutes"},
        {"option_c", isArabic ? "20 دقيقة" : "20 minutes"},
        {"option_d", isArabic ? "45 دقيقة، كشوط كامل من المباراة نفسها، وهذا ما لم يحدث قط في تاريخ اللعبة"
                              : "45 minutes, as long as one half of the match itself, which has never happened"},
        {"time_limit", 30},
        {"end_time", walk.clock.msSinceEpoch() + 20'000},
        {"question_number", 2},
        {"total_questions", 5}};
    answer(stage, "get_question", {{"question", question}});
    tell(stage, "question_broadcast");
    const QString first = "A: " + question["option_a"].toString();
    stage.walk.see(first);
    stage.picture("question");
    stage.walk.click(first);
    stage.picture("answered");
    stage.press("competition.withdraw");
    stage.picture("leave");
    // Stays in the quiz: Escape turns down the question about leaving, and the window is then
    // merely closed, so the results can still be opened from the room.
    stage.walk.press(Qt::Key_Escape);
    stage.press("competition.close");
    stage.picture("closed");
    QJsonArray results, board;
    for (const QString &name : {longest, QString("Omar"), longName, QString("James")}) {
        // Read before the new entry is added, so it runs from 0 to 3. The board gets 50, 40, 30
        // and 20 points, with 5 to 2 right answers and the ranks 1 to 4. In the results only Omar,
        // at place 1, is wrong.
        const int place = int(results.size());
        results << QJsonObject{{"display_name", name}, {"is_correct", place != 1}};
        board << QJsonObject{{"display_name", name},
                             {"total_score", 50 - 10 * place},
                             {"correct_answers", 5 - place},
                             {"rank", place + 1}};
    }
    answer(stage, "get_results", {{"question_id", 1}, {"correct_answer", "A"}, {"results", results}});
    tell(stage, "question_results");
    stage.press("competition.fab_question_results");
    stage.picture("results");
    answer(stage, "last_results", {{"competition_id", 900}, {"leaderboard", board}});
    // From here on no quiz is running, so after the final results the app finds only the board of
    // quiz 900 and its winner.
    answer(stage, "current", {});
    tell(stage, "final_results");
    stage.walk.see(walk.text("competition.winner"));
    stage.walk.clock.advance(800ms);
    stage.picture("winner");
    stage.press("competition.close");
}

static void hostQuiz(Stage &stage)
{
    // Here the service runs the quiz itself, without replies from answer(). The pause before a
    // question is cut to 200 ms, so the scene needn't wait long, and the 600 seconds for an answer
    // keep the first question open while it is pictured, closed and managed.
    stage.service.control("POST", "quiz", {{"pause_ms", 200}, {"answer_seconds", 600}});
    stage.enterRoom();
    stage.open("competitions");
    stage.picture("new");
    stage.press("competition.create_button");
    stage.walk.see(stage.walk.text("competition.question_type_section"));
    stage.picture("created");
    // The button shows label and value in one text, so the same text is put together here. It is
    // found only while the topic is still the general one.
    stage.walk.click(stage.walk.text("common.labelled", {{"label", stage.walk.text("competition.topic_label")},
                                                         {"value", stage.walk.text("competition.topics.general")}}));
    stage.picture("topics");
    stage.press("competition.topics.history");
    stage.press("competition.start_auto");
    stage.picture("sure");
    stage.walk.press(Qt::Key_Return);
    // Repeats the broadcast on every try, since the service opens the question in its own time and
    // one sent too early would find none. The button for withdrawing serves as the sign that the
    // question is there. Each try moves the clock by a second.
    const auto isOpen = [&] {
        tell(stage, "question_broadcast");
        return stage.walk.find(stage.walk.text("competition.withdraw")) != nullptr;
    };
    stage.walk.waitUntil(isOpen, "the first question");
    stage.picture("question");
    stage.press("competition.close");
    stage.picture("closed");
    stage.press("competition.fab_admin_manage");
    stage.walk.see(stage.walk.text("competition.end_question_now"));
    stage.picture("running");
    stage.press("competition.finish_competition");
}

static void askPoll(Stage &stage)
{
    stage.enterRoom();
    stage.open("new_poll");
    stage.picture("new");
    // Typed without a click, as the cursor is in the question from the start; the options have to
    // be clicked first.
    stage.walk.type("شاي أم قهوة؟");
    for (int option = 1; option < 4; ++option) {
        // A new poll has two fields for options, so the third must be added before its hint can be
        // clicked.
        if (option == 3)
            stage.press("poll.add_option");
        stage.walk.click(stage.walk.text("poll.option_hint", {{"n", option}}));
        stage.walk.type(option == 2 ? longText : "شاي");
    }
    stage.press("poll.duration_60s");
    stage.picture("written");
    stage.press("poll.start");
    stage.picture("announced");
    stage.walk.click("شاي");
    stage.picture("voted");
    stage.press("poll.end_early");
    stage.picture("ended");
    stage.press("poll.send_results");
    stage.walk.clock.advance(200ms);
    stage.walk.see(stage.walk.text("poll.results_title"));
}

static void vote(Stage &stage)
{
    enterAsLayla(stage);
    // With a text begun in the chat, the poll doesn't open over it but announces itself with a
    // button, which is pressed further down. spinWheel() does the same, while loseSpin() types
    // nothing and gets the wheel at once.
    stage.walk.type("I write");
    const QJsonObject poll{{"id", "a"},
                           {"question", longText},
                           {"options", QJsonArray{"Travelling", longText, "أطباق العيد", "Films"}},
                           {"allowMultiple", true}};
    stage.media().receive({{"type", "poll_create"}, {"poll", poll}}, "floor_control", omar);
    stage.walk.see(stage.walk.text("poll.is_here"));
    stage.picture("comes");
    stage.press("poll.is_here");
    stage.walk.see("Travelling");
    stage.picture("open");
    stage.walk.click("Travelling");
    // Seven guests, each with an identity of their own, vote in turn for the first three options:
    // voters 0, 3 and 6 for the first, 1 and 4 for the second, 2 and 5 for the third. "Films" gets
    // none, so an option without votes is in the picture too.
    for (int voter = 0; voter < 7; ++voter) {
        stage.media().receive({{"type", "poll_vote"}, {"pollId", "a"}, {"optionIndex", voter % 3}}, "floor_control",
                              "guest_" + QString::number(voter));
    }
    stage.picture("chosen");
    stage.walk.clock.advance(71s);
    stage.walk.see(stage.walk.text("poll.results_title"));
}

static void spinWheel(Stage &stage)
{
    enterAsLayla(stage, {{"minutes", 5}, {"prize", 25}, {"has_challenge", true}});
    const EntryHints &hints = EntryHints::present();
    // The hints come from the service in real time, while the clock moves only when told. Both
    // must have arrived before the clock jumps by 10 seconds, or the picture could miss one.
    const auto areKnown = [&] {
        return !hints.luckyWheel()->title().isEmpty() && !hints.talkChallenge()->title().isEmpty();
    };
    stage.walk.waitUntil(areKnown, "both hints");
    stage.walk.clock.advance(10s);
    stage.picture("hints");
    stage.walk.type("I write");
    stage.walk.clock.advance(5min);
    stage.walk.see(stage.walk.text("lucky_wheel.is_here"));
    stage.picture("comes");
    stage.press("lucky_wheel.is_here");
    stage.walk.see(stage.walk.text("lucky_wheel.spin"));
    stage.picture("open");
    stage.press("lucky_wheel.spin");
    // The service decides the spin first. Were the clock moved before the wheel turns, the 6
    // seconds would pass without counting towards the turn.
    stage.walk.waitUntil([] { return LuckyWheel::present().phase() == LuckyWheel::Turning; }, "the wheel to turn");
    stage.walk.clock.advance(6s);
    stage.walk.see(stage.walk.text("lucky_wheel.win_points_line", {{"count", 25}}));
    pass(stage, 1s);
    stage.picture("won");
    stage.press("lucky_wheel.close");
    // Someone else's win, told to the room after Layla's own wheel is closed. Its 5 points differ
    // from her 25, so the two texts can't be mixed up.
    stage.media().receive({{"type", "lucky_wheel_win"}, {"prizePoints", 5}}, "floor_control", omar);
    stage.walk.see(stage.walk.text("lucky_wheel.room_win_body", {{"count", 5}}));
}

static void askAssistant(Stage &stage)
{
    stage.service.control("POST", "assistant", {{"ms", 1}});
    stage.enterRoom();
    stage.open("assistant");
    stage.picture("new");
    const auto ask = [&](const QString &question) {
        stage.walk.type(question);
        stage.walk.press(Qt::Key_Return);
        // The answer comes in real time, so it is waited for; only then does the clock move on for
        // what is shown of it.
        stage.walk.waitUntil([] { return !Assistant::present().chat()->isSending(); }, "the answer");
        stage.walk.clock.advance(250ms);
    };
    ask(stage.look.locale == "ar" ? "كيف أصنع القهوة؟" : "How do I make tea?");
    for (int page = 0; page < 4; ++page) {
        stage.picture(QString("answer%1").arg(page));
        // A negative turn goes up: the end of the answer is in view first, and answer0 to answer3
        // lead back to its beginning.
        stage.walk.turnWheel(-3);
    }
    stage.service.control("POST", "assistant", {{"ms", 1}, {"way", "error"}});
    ask("?");
    stage.picture("error");
    stage.walk.click("?");
}

static void playSongs(Stage &stage)
{
    enterAsLayla(stage);
    stage.media().addParticipant({.identity = "music_bot_77", .metadata = R"({"bg_playing":true})"});
    stage.open("sound_library");
    stage.picture("empty");
    // The folder and its files are removed when this function ends, so all that plays a song has
    // to happen in here.
    const QTemporaryDir folder;
    for (const QString &name : {longName, QString("يا مسهرني")}) {
        // The choice is set before the button for adding is pressed, as it stands in for picking a
        // file. The two files last 5 and 65 seconds; waiting for "00:05" and "01:05" makes sure
        // that each song is in the list before the next step.
        stage.walk.files.choice = folder.filePath(name + ".wav");
        writeTones(*stage.walk.files.choice, name == longName ? 5 : 65, {440});
        stage.press("user_songs.add_file");
        stage.walk.see(stage.walk.text("user_songs.song_title"));
        stage.picture("title");
        stage.press("user_songs.add");
        stage.walk.see(name == longName ? "00:05" : "01:05");
    }
    stage.walk.clock.advance(4s);
    stage.picture("songs");
    passBy(stage, "user_songs.delete", "delete");
    // passBy() has closed the question about deleting; this closes the library, so that the room's
    // microphone button can be pressed. The song is played only once Layla is on the microphone.
    stage.walk.press(Qt::Key_Escape);
    stage.press("chat.mic.ask");
    stage.walk.see(stage.walk.text("chat.mic.leave"));
    stage.open("sound_library");
    stage.press("user_songs.play");
    stage.walk.see(stage.walk.text("user_songs.playing"));
    stage.picture("playing");
    stage.walk.press(Qt::Key_Escape);
    stage.walk.clock.advance(5s);
}

static void playGames(Stage &stage)
{
    stage.enterRoom();
    stage.open("games");
    stage.press("room.drawer.games_title"); // once nothing moves any more
    QTest::qWait(1500);                     // for the page
    stage.picture("window");
    stage.press("games.minimize");
}

static void leaveQuiz(Stage &stage)
{
    enterAsLayla(stage);
    const QJsonObject question{{"question_id", 1},
                               {"question_text", "1 + 1?"},
                               {"option_b", "2"},
                               {"end_time", stage.walk.clock.msSinceEpoch() + 30'000}};
    // The replies for joining and withdrawing are bare successes, enough to leave the quiz and
    // come back to it while the same question is still running.
    answer(stage, "join", {});
    answer(stage, "withdraw", {});
    answer(stage, "get_question", {{"question", question}});
    const QJsonObject quiz{{"id", 900}, {"status", "active"}, {"auto_status", "running"}, {"question_language", "ar"}};
    answer(stage, "current", {{"competition", quiz}});
    tell(stage, "competition_started");
    stage.press("competition.withdraw");
    stage.see("competition.withdraw_title");
    // The same text is on the button in the question and on the one that confirms, so it is
    // pressed twice, with the title looked for in between.
    stage.press("competition.withdraw");
    stage.press("competition.fab_active_question");
    stage.see("competition.rejoin_title");
    stage.picture("rejoin");
    stage.press("competition.rejoin_button");
    stage.walk.see("B: 2");
    // Question 1 is over without an answer having been clicked, and the reply names B as right but
    // lists no results, so the app says that no answer was given.
    answer(stage, "get_results", {{"question_id", 1}, {"correct_answer", "B"}});
    tell(stage, "question_results");
    stage.press("competition.fab_question_results");
    stage.see("competition.no_answer");
}

static void meetAnothersQuiz(Stage &stage)
{
    stage.enterRoom();
    // The host's id is "x", which isn't the player's, so the window has to show a quiz that
    // belongs to someone else. The reply is set before the window asks for it.
    const QJsonObject quiz{{"id", 901}, {"status", "active"}, {"admin_google_id", "x"}, {"admin_name", longest}};
    answer(stage, "current", {{"competition", quiz}});
    stage.open("competitions");
}

static void beGuest(Stage &stage)
{
    // Does by hand what enterAsLayla() does, because a guest enters under a typed name. The 5
    // minutes return in the hint's text after 10 seconds, and once they have passed the wheel is
    // there; pressing its button asks the guest to sign in and doesn't spin.
    stage.service.control("POST", "wheel", {{"minutes", 5}, {"has_challenge", false}});
    stage.goHome("guest");
    stage.walk.enterRoom("ضيف");
    stage.media().addParticipant({.identity = omar, .name = "عمر الشامي", .metadata = R"({"tp":9})"});
    stage.open("send_gift", {{"identity", omar}, {"name", longName}});
    stage.see("gifts.picker.guest_sign_in_message");
    stage.picture("gift");
    stage.walk.press(Qt::Key_Escape);
    stage.walk.clock.advance(10s);
    stage.walk.see(stage.walk.text("lucky_wheel.entry_hint_guest", {{"count", 5}}));
    stage.picture("hint");
    stage.walk.clock.advance(5min);
    stage.see("lucky_wheel.guest_hint");
    stage.picture("wheel");
    stage.press("lucky_wheel.guest_spin");
    stage.see("guest_prompt.subtitle_lucky_wheel");
}

static void loseSpin(Stage &stage)
{
    enterAsLayla(stage, {{"minutes", 5}, {"prize", 0}, {"has_challenge", false}});
    stage.walk.clock.advance(10s);
    stage.walk.clock.advance(5min);
    stage.see("lucky_wheel.spin");
    // Loses one reply to the spin and one to the question about its state, so the app can't learn
    // what became of the spin and reports that there is no connection. With both faults used up,
    // the second press gets through and finds no spin left: the first one had counted although its
    // reply was lost.
    for (const char *call : {"lucky_wheel/spin", "lucky_wheel/status"})
        stage.service.control("POST", "faults", {{"endpoint", call}, {"swallow", "drop"}, {"times", 1}});
    stage.press("lucky_wheel.spin");
    stage.see("lucky_wheel.no_connection");
    stage.picture("unheard");
    stage.press("lucky_wheel.spin");
    stage.see("lucky_wheel.no_spin_left");
}

static void playBadGames(Stage &stage)
{
    stage.service.control("POST", "games", {{"tricks", "alerts"}});
    stage.enterRoom();
    stage.open("games");
    stage.walk.see("You have won! ");
    stage.picture("alert");
    // Closed by a direct call and not by a button, so that the games can be opened afresh after
    // the service's trick has changed.
    Games::present().closeGamesPanel();
    stage.service.control("POST", "games", {{"tricks", "end"}});
    stage.open("games");
    stage.see("games.load_failed");
}

static QList<Scene> activityScenes()
{
    // Each name goes with a function above, which is played when the scene is. A new activity
    // needs an entry here, or its function is never called.
    return {
        {"quiz-left", leaveQuiz},    {"quiz-anothers", meetAnothersQuiz},
        {"guest", beGuest},          {"wheel-lost", loseSpin},
        {"games-bad", playBadGames}, {"quiz", playQuiz},
        {"quiz-host", hostQuiz},     {"poll", askPoll},
        {"poll-vote", vote},         {"wheel", spinWheel},
        {"assistant", askAssistant}, {"my-songs", playSongs},
        {"games", playGames},
    };
}

QList<Scene> moreScenes()
{
    return panelScenes() + staffScenes() + giftScenes() + activityScenes();
}
