// What a room's staff see: the control panel, what they do to one person, and what they say to all.
#include "screens.h"

#include "base/Assets.h"

using namespace std::chrono_literals;

namespace {

// The control panel

QJsonArray people(const QJsonObject &more = {})
{
    QJsonArray all;
    // The order matters elsewhere: records() takes places 4 and 5, "Ali" and "ريماس", as the plain
    // members, and the ids follow the place, so "ريماس" is 5006. Add new names at the end.
    const QStringList names{longest, longName, "أبو فيصل", "🌙 Noor ✨", "Ali", "ريماس", "قمر", "Night Owl"};
    for (int i = 0; i < names.size(); ++i) {
        // Six roles for eight names, so they start over at place 6: "قمر" is a green supervisor
        // like the first, and "Night Owl" an admin like the second. Places 4 and 5 are the
        // members.
        const int role = QList{roles::greenSupervisor, roles::admin,  roles::femaleAdmin,
                               roles::blueSupervisor,  roles::member, roles::member}[i % 6];
        // One record serves the online, ban, mute, member and visit lists, which is why the name
        // and the role each appear under two keys. Only place 4 is not active, unless the caller
        // overrides it.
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
        // Added last, so a key given by the caller replaces the one above. The mutes use this to
        // set is_active to 1 for everyone, including the person at place 4.
        for (const QString &key : more.keys())
            person.insert(key, more[key]);
        all << person;
    }
    return all;
}

// What the service knows of the room, with long names and full lists
QJsonObject records()
{
    QJsonArray mutes = people({{"muted_by_name", longName}, {"is_active", 1}, {"reason", ""}});
    for (int i = 0; i < mutes.size(); ++i) {
        // This is a copy; changes to it reach the list only because it is written back at the end
        // of the loop.
        QJsonObject mute = mutes[i].toObject();
        // With eight people and five kinds, "all", "chat" and "mic" come twice, "camera" and
        // "private" once. The counts below repeat this: 2 chat, 2 mic, 1 camera and 1 private,
        // with the two "all" making 8 active.
        mute.insert("mute_type", QList{"all", "chat", "mic", "camera", "private"}[i % 5]);
        // Odd places get null, a mute without an end, and even ones a date, so both forms are in
        // the list.
        mute.insert("expires_at", i % 2 ? QJsonValue() : QJsonValue("2031-11-01T09:05:00Z"));
        mutes[i] = mute;
    }
    QJsonArray reports;
    for (const char *action : {"mute", "ban", "setting", "promote", "clear_log", "tavu_ai_start"}) {
        // The size is read before the report is added, so the ids run from 1 to 6. The total in
        // the reply is written out as 6 and has to change along with the list of actions.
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
    // Place 5 is taken before place 4, as taking one moves those after it down. The other way
    // round, the second call would get "قمر", a supervisor, instead of "ريماس". The six who are
    // left are the staff.
    const QJsonArray members{staff.takeAt(5), staff.takeAt(4)};
    const QJsonObject counts{{"total", 99},    {"active", 8},       {"chat_mutes", 2},
                             {"mic_mutes", 2}, {"camera_mutes", 1}, {"private_mutes", 1}};
    return {{"online_users", people()},
            {"bans", QJsonObject{{"device_bans", bans}, {"ip_bans", bans}}},
            {"mutes", QJsonObject{{"mutes", mutes}, {"stats", counts}}},
            {"reports", QJsonObject{{"reports", reports}, {"total", 6}}},
            {"members", QJsonObject{{"admins", staff}, {"members", members}}}};
}

// Makes the scene for one tab of the control panel: the records are handed to the service, the
// panel is opened and the tab pressed, and play goes on from there. Without play the scene ends on
// the freshly opened tab.
Scene panel(const QString &tab, const std::function<void(Stage &)> &play = {})
{
    // Tab and play are copied into the function, because it runs long after panel() has returned
    // and its arguments are gone.
    return {"panel-" + tab, [=](Stage &stage) {
                stage.enterRoom();
                // Set before the panel opens and asks for its dashboard. "merge" is used rather
                // than "reply", so the records are laid over the service's own answer and not put
                // in place of it.
                stage.service.control("POST", "faults", {{"endpoint", "get_admin_dashboard"}, {"merge", records()}});
                stage.service.control(
                    "POST", "faults",
                    {{"endpoint", "get_room_activity_log"}, {"merge", QJsonObject{{"logs", people()}, {"total", 99}}}});
                stage.open("admin_panel");
                stage.press("admin.tab_" + tab);
                // An empty std::function throws when called, so the default has to be tested for.
                if (play)
                    play(stage);
            }};
}

// The tab's records don't come, or the room has none.
Scene emptyPanel(const QString &tab, const QJsonObject &fault)
{
    // The name takes the fault's first key, so {"status": 502} on members gives
    // "panel-members-status". The fault must have at least one key, and two faults with the same
    // first key on one tab would share a name.
    return {QString("panel-%1-%2").arg(tab, fault.keys().first()), [=](Stage &stage) {
                stage.enterRoom();
                // All four calls get the fault, so a tab can be tested without knowing which of
                // them it gets its records from.
                for (const char *call :
                     {"get_admin_dashboard", "get_room_activity_log", "get_room_songs", "get_room_settings"}) {
                    // The captured fault is const inside this function, so each call gets its own
                    // copy to add the endpoint to.
                    QJsonObject each = fault;
                    each.insert("endpoint", call);
                    stage.service.control("POST", "faults", each);
                }
                stage.open("admin_panel");
                stage.press("admin.tab_" + tab);
            }};
}

// Clicks the person's entry anew each time, so it can be called several times in a row as long as
// the list is in view when it starts.
void chooseOne(Stage &stage, const QString &key, const QString &picture)
{
    stage.walk.click(longName);
    stage.passBy(key, picture);
}

} // namespace

// Scenes made with panel() show the full lists from records(). The contested scene and the
// emptyPanel() ones go without them, and the master's merges them itself because someone else
// enters the room.
static QList<Scene> panelScenes()
{
    return {
        door("admin_panel"),
        panel("info"),
        panel("members",
              [](Stage &stage) {
                  stage.picture("list");
                  stage.walk.click(longName);
                  stage.see("admin.edit_permissions");
                  stage.picture("one");
                  // Closes the menu that was opened for its picture; chooseOne() expects the bare
                  // list and opens the menu again itself.
                  stage.walk.press(Qt::Key_Escape);
                  chooseOne(stage, "admin.edit_permissions", "permissions");
                  chooseOne(stage, "admin.disable_member", "disable");
                  chooseOne(stage, "admin.remove_from_list", "remove");
                  stage.passBy("admin.add_button", "add");
                  stage.press("admin.search_member");
                  // None of the names in people() contains this, so the scene ends on a search
                  // that finds nobody.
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
                  // The first in the list, so this mute is of the kind "all" and has an end date.
                  stage.walk.click(longest);
                  stage.picture("one");
                  stage.passBy("admin.edit_mute_type", "change");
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
                  stage.turnPages("admin.settings_lock_room");
                  stage.picture("end");
                  // The file the app is given when it asks for a picture, so it has to be chosen
                  // before the upload button is pressed. The upload must be reported as done
                  // before the settings are saved.
                  stage.walk.files.choice = assets::path("avatars/avatar_5.png");
                  stage.press("admin.settings_upload_image");
                  stage.see("admin.settings_image_uploaded");
                  stage.picture("image");
                  stage.press("admin.settings_save");
              }),
        panel("songs",
              [](Stage &stage) {
                  stage.picture("list");
                  stage.passBy("admin.songs.delete", "delete");
                  stage.press("admin.songs.enable_music");
              }),
        panel("tavu_ai",
              [](Stage &stage) {
                  stage.picture("off");
                  stage.press("admin.tavu_ai.style_warm_label");
                  stage.press("admin.tavu_ai.save_changes");
                  stage.press("admin.tavu_ai.start");
                  // The stop button is the sign that the assistant has really started; the picture
                  // "on" would otherwise be taken too early.
                  stage.see("admin.tavu_ai.stop");
                  Notices::present().hide(); // it would lie over what the pictures are of
                  stage.picture("on");
                  stage.walk.turnWheel(20);
                  stage.picture("voices");
                  // The points are taken away while the assistant is on, so the lack of balance
                  // shows up only with the stop that follows.
                  stage.service.control("POST", "assistant/room", {{"room_number", 77}, {"points", 0}});
                  stage.press("admin.tavu_ai.stop");
                  stage.see("admin.tavu_ai.no_balance");
                  Notices::present().hide();
                  stage.picture("no-points");
                  // Switched off at the service and not through the panel, so the tab is left and
                  // opened again to bring up the new state.
                  stage.service.control("POST", "assistant/room", {{"room_number", 77}, {"enabled", false}});
                  stage.press("admin.control_panel");
                  stage.press("admin.tab_tavu_ai");
              }),
        {"panel-master",
         [](Stage &stage) {
             stage.goHome("master");
             stage.walk.enterRoom("ريم");
             // panel() enters with enterRoom(), which would not make this user the master, so its
             // steps are repeated here by hand.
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
             // Turns down the master's confirmation, so the login is not switched and the panel
             // can still be used for the reports.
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
             const QJsonObject rules{{"welcome_message", "أهلاً وسهلاً بكم"}};
             // The rules change at the service while this panel holds an edit of its own. It must
             // come after the settings tab is open and before saving: earlier, the tab would load
             // the new message and nothing would be contested.
             stage.service.changeRoom(77, {{"rules", rules}});
             stage.press("admin.settings_save");
             stage.see("admin.contested_title");
         }},
        emptyPanel("bans", {{"delay_ms", 20'000}}),
        emptyPanel("members", {{"status", 502}}),
        emptyPanel("activity_log", {{"status", 502}}),
        emptyPanel("settings", {{"status", 502}}),
        emptyPanel("songs", {{"status", 502}}),
        {"panel-empty",
         [](Stage &stage) {
             stage.enterRoom();
             stage.service.changeRoom(77, {{"records", "none"}});
             // The room's own records are emptied by changeRoom(), and the people online and the
             // visits through these two merged replies, so all five tabs below have nothing to
             // list.
             const QJsonObject nobody{{"online_users", QJsonArray()}};
             const QJsonObject noVisits{{"logs", QJsonArray()}, {"total", 0}};
             stage.service.control("POST", "faults", {{"endpoint", "get_admin_dashboard"}, {"merge", nobody}});
             stage.service.control("POST", "faults", {{"endpoint", "get_room_activity_log"}, {"merge", noVisits}});
             stage.open("admin_panel");
             for (const QString tab : {"bans", "mutes", "reports", "online", "activity_log"}) {
                 stage.press("admin.tab_" + tab);
                 stage.picture(tab);
                 // The tabs are reached from the panel's front page, so each round has to go back
                 // there before the next tab can be pressed.
                 stage.press("admin.control_panel");
             }
         }},
    };
}

// What the staff do to one person
static QList<Scene> personScenes()
{
    // Opens the menu of "ريماس" and, if a section is given, unfolds it; nullptr leaves everything
    // folded. In a narrow window the people are hidden behind a button, so that is pressed first
    // when it is there. The menu has to be opened again after every act that closes it.
    const auto menuOf = [](Stage &stage, const char *section) {
        const QString people = stage.walk.text("room.menu.show_people");
        if (stage.walk.find(people)) // in a narrow window
            stage.walk.click(people);
        stage.walk.click("ريماس");
        if (section)
            stage.press(section);
    };
    // The scenes that use menuOf capture it by copy, since they run after this function has
    // returned and a reference to it would dangle.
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
             stage.passBy("participants.mute.duration_permanent", "durations");
             stage.walk.press(Qt::Key_Escape);
             // The mute dialog took the place of the menu, so the next act starts from the person
             // again. The same goes for kicking, banning and the user's details below.
             menuOf(stage, "participants.admin.section_kick_ban");
             stage.passBy("participants.admin.kick", "kick");
             menuOf(stage, "participants.admin.section_kick_ban");
             stage.passBy("participants.admin.ban_device", "ban");
             menuOf(stage, nullptr);
             stage.passBy("participants.admin.user_info", "info");
             stage.open("warn_member", somebody);
             stage.see("warning.title");
             stage.picture("warn");
             stage.walk.type("من فضلك");
             stage.press("warning.send");
         }},
        {"staff-waits", // he doesn't leave
         [=](Stage &stage) {
             stage.enterRoom();
             menuOf(stage, "participants.admin.section_kick_ban");
             stage.press("participants.admin.ban_device");
             stage.press("participants.ban_device.button");
             const QVariantMap who{{"name", "ريماس"}};
             // Both sentences are expected in one text with a line break between them: the ban has
             // succeeded, and the person is still being waited for, as nothing in this scene takes
             // them out of the room.
             stage.walk.seeInTime(stage.walk.text("participants.ban_device.success", who) + u'\n' +
                                  stage.walk.text("participants.kick.waiting", who));
         }},
        {"staff-stage",
         [=](Stage &stage) {
             stage.enterRoom();
             // Three sources have to agree that user_5006_77, "ريماس", is speaking: the service's
             // floor, the floor_state message and a microphone track. All are set before the menu
             // is opened, or its microphone section would have nothing to act on.
             const QJsonObject order{{"room_number", 77}, {"action", "transfer_mic"}, {"identity", "user_5006_77"}};
             stage.service.control("POST", "floor", order);
             const QJsonObject state{{"type", "floor_state"}, {"speakers", QJsonArray{"user_5006_77"}}};
             stage.media().receive(state, "floor_state");
             stage.media().addTrack("user_5006_77", {.sid = "mic", .source = MediaTrack::Microphone});
             menuOf(stage, "participants.quick.mic_section");
         }},
        {"warned",
         [](Stage &stage) {
             stage.enterAsMember();
             stage.media().receive({{"type", "user_warning"}, {"text", longText}}, "floor_control", staffMember);
             stage.walk.seeInTime(stage.walk.text("warning.ok"));
         }},
        door("public_message"),
        {"announced",
         [](Stage &stage) {
             stage.enterAsMember();
             // Three copies of the long text joined by single spaces, to see the announcement with
             // about as much as it can hold.
             const QString text = QStringList(3, longText).join(u' '); // about as long as it may be
             stage.media().receive({{"type", "public_message"}, {"text", text}, {"sendAsChat", true}}, "floor_control",
                                   staffMember);
             stage.walk.seeInTime(stage.walk.text("public_msg.copy"));
             stage.picture("open");
             // Closes the announcement, so the scene ends on the room behind it, where the text
             // was also sent as a chat message.
             stage.walk.press(Qt::Key_Escape);
         }},
    };
}

QList<Scene> staffScenes()
{
    return panelScenes() + personScenes();
}
