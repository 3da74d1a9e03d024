// The control panel as the owner of a room uses it, with simulated people.
#include "WalkFixture.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QImage>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

// Walks through the control panel of room 77 while a second member of the staff, omar, can act on
// the same room through the service. enterAsOwner() sets up the staff and the records, then
// enters; openPanel() and open() lead to a tab. Tests that need omar's actions send them through
// ModerationCalls with his session, past the user interface. That way the panel meets mutes and
// settings that it didn't make itself. Notices are cleared by advancing the walk's clock rather
// than by waiting.
class PanelTest : public WalkFixture
{
    Q_OBJECT

public:
    PanelTest() : WalkFixture({"--company"}) {}

private Q_SLOTS:
    // Qt Test calls this once before the first test, so the folder is set for all of them.
    void initTestCase() { assets::setFolder(places::assets()); }

    void goesThroughAllTabs_data() { addLargeAndSmall(); }
    void goesThroughAllTabs()
    {
        QFETCH(Look, look);
        LivePerson omar(m_service, m_engine.rooms(), "omar"); // made first: views use the objects made last
        Walk walk(m_service);
        enterAsOwner(walk, look);
        // The three mutes differ in type and length, and are made before the panel opens so that
        // it finds them when it loads. 1440 minutes are one day.
        mute(omar, "user_5005_77", "قمر", "mic", 5);
        mute(omar, "user_5011_77", "عبدالرحمن بن محمد بن عبدالله الشمري", "chat", 0);
        mute(omar, "user_5008_77", "ريماس ✨", "all", 1440);
        openPanel(walk);
        // Confirms a question and waits for its result. The view is saved under the last part of
        // the button's key: "admin.ban_button" gives "ban_button". The clock then moves on by 4
        // seconds, so that the notice doesn't cover or confuse the next step.
        const auto answer = [&](const char *button, const char *outcome) {
            walk.save(QString(button).section(u'.', -1));
            walk.click(walk.text(button));
            walk.see(walk.text(outcome));
            walk.save("done");
            walk.clock.advance(4s); // until the notice is gone
        };
        walk.save("list");

        open(walk, "online");
        walk.click("سارة");
        walk.save("sheet");
        walk.click(walk.text("admin.ban_device"));
        answer("admin.ban_button", "admin.device_banned_success");
        walk.seeNoMore("سارة");

        open(walk, "bans");
        walk.click(walk.text("admin.unban_tooltip"));
        answer("admin.unban_button", "admin.unban_success");

        open(walk, "mutes");
        walk.click("قمر");
        walk.click(walk.text("admin.edit_mute_type"));
        // Changes the mute from the microphone to the camera. The label is put together with its
        // symbol because the option shows both as one text.
        walk.click("📷 " + walk.text("error.mute_label_camera"));
        answer("admin.save", "admin.mute_updated");
        // Narrows the list to chat mutes. The (1) is part of the button's text and proves that
        // just one of the three is counted here.
        walk.click("💬 " + walk.text("admin.chat_mute") + " (1)");
        walk.click(walk.text("common.more"));
        walk.click(walk.text("admin.remove_mute"));
        answer("admin.yes_remove", "admin.mute_removed");
        // With the pointer over the list, the row of the removed mute would stay, and the empty
        // list would never show.
        QTest::mouseMove(QGuiApplication::focusWindow(), {1, 1}); // while it is over the list, its rows hold still
        // Only the chat mutes are gone. The other two still exist, but the filter chosen above
        // leaves them out.
        walk.see(walk.text("admin.no_mutes"));

        open(walk, "reports");
        walk.see(walk.text("admin.report_actions.ban"));

        open(walk, "activity_log");
        walk.click(walk.text("admin.next_page"));
        walk.see("2 / 4");
        walk.save("page");
        // The button in the tab and the one in the question have the same text. This click opens
        // the question, and answer() clicks the text again to confirm.
        walk.click(walk.text("admin.clear_log"));
        answer("admin.clear_log", "admin.log_cleared_success");
    }

    void changesMembers_data()
    {
        // The column has to bear the name that QFETCH uses in the test, and its type must be the
        // same.
        QTest::addColumn<Look>("look");
        QTest::newRow("arabic-dark-small") << Look{"ar", true, {800, 600}};
        QTest::newRow("english") << Look{"en"};
    }
    void changesMembers()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        enterAsOwner(walk, look, {}, roles::master);
        openPanel(walk);
        open(walk, "members");
        walk.see("MASTER");
        walk.click("قمر");
        walk.save("member");
        walk.click(walk.text("admin.promote_to_admin"));
        walk.see(walk.text("participants.member.added", {{"name", "قمر"}, {"role", walk.text("error.role_admin")}}));
        walk.clock.advance(4s);

        walk.click("قمر");
        walk.click(walk.text("admin.edit_permissions"));
        walk.click(walk.text("permissions.can_clear_chat"));
        walk.save("rights");
        walk.press(Qt::Key_Escape);

        walk.click(walk.text("admin.add_button"));
        // The form is filled in from the keyboard: the first Return leads from the name to the
        // next field, the second one sends the form.
        walk.type("Camille");
        walk.press(Qt::Key_Return);
        walk.type("1203");
        walk.click(walk.text("error.role_supervisor_green"));
        walk.save("add");
        walk.press(Qt::Key_Return);
        walk.see(walk.text("admin.member_added_success", {{"name", "Camille"}}));
        walk.clock.advance(4s);
        walk.click(walk.text("admin.switch_login_button"));
        walk.save("switch");
        walk.press(Qt::Key_Escape);

        // These tabs are only opened, to show that a master reaches them. The reports follow
        // separately because they are deleted as well.
        for (const char *tab : {"online", "bans", "mutes", "activity_log"}) {
            open(walk, tab);
            walk.see(walk.text(QLatin1String("admin.tab_") + tab));
        }
        open(walk, "reports");
        walk.click(walk.text("admin.delete_all_reports"));
        walk.click(walk.text("admin.delete_all"));
        walk.see(walk.text("admin.no_reports"));
    }

    void ownersChangeMembers_data() { addLooks(); }
    // Takes the same steps as the beginning of changesMembers(), but with roles::root, the default
    // of enterAsOwner(), instead of roles::master.
    void ownersChangeMembers()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        enterAsOwner(walk, look);
        openPanel(walk);
        open(walk, "members");
        walk.save("owner-members");
        walk.click("قمر");
        walk.save("owner-member");
        walk.click(walk.text("admin.promote_to_admin"));
        walk.see(walk.text("participants.member.added", {{"name", "قمر"}, {"role", walk.text("error.role_admin")}}));
        walk.clock.advance(4s);
        walk.click("قمر");
        walk.click(walk.text("admin.edit_permissions"));
        walk.see(walk.text("permissions.can_clear_chat"));
        walk.save("owner-rights");
    }

    void changesTheRoom_data()
    {
        addLooks();
        QTest::newRow("arabic-dark-small") << Look{"ar", true, {800, 600}};
        QTest::newRow("english-small") << Look{"en", false, {800, 600}};
        QTest::newRow("french") << Look{"fr"};
    }
    void changesTheRoom()
    {
        QFETCH(Look, look);
        // Removes its files when it is destroyed. It is declared before the walk and so outlives
        // it, which keeps the files there as long as the program may read them.
        const QTemporaryDir folder;
        QImage picture(640, 640, QImage::Format_RGB32);
        picture.fill(QColor(0xF59E0B));
        QVERIFY(picture.save(folder.filePath("room.png")));
        QFile song(folder.filePath("يا مسهرني.mp3"));
        // The file has a size of 3,000,000 bytes but no music in it. Its name matters, since the
        // song is looked for by it at the end.
        QVERIFY(song.open(QFile::WriteOnly) && song.resize(3'000'000));
        Walk walk(m_service);
        enterAsOwner(walk, look, {}, roles::master);
        openPanel(walk);
        open(walk, "info");
        walk.see("#77");

        open(walk, "settings");
        walk.click("زيتونة");
        walk.click(walk.text("admin.settings_camera_members"));
        walk.click(walk.text("admin.settings_lock_room"));
        walk.save("rules");
        walk.files.choice = folder.filePath("room.png");
        walk.click(walk.text("admin.settings_upload_image"));
        walk.see(walk.text("admin.settings_image_uploaded"));
        walk.save("image");
        walk.clock.advance(4s);
        walk.click(walk.text("admin.settings_save"));
        walk.see(walk.text("admin.settings_saved_success"));
        walk.clock.advance(4s);
        // Opens the tab anew after saving, so that the hint for the lock message comes from the
        // saved lock and not from the click above.
        open(walk, "settings");
        walk.see(walk.text("admin.settings_lock_message_hint"));

        open(walk, "songs");
        walk.files.choice = song.fileName();
        walk.click(walk.text("admin.songs.add_song"));
        walk.see(walk.text("admin.songs.song_title"));
        walk.save("title");
        // Accepts the title that is offered, without typing one. It comes from the file name
        // without its ending: "يا مسهرني".
        walk.press(Qt::Key_Return);
        walk.see(walk.text("admin.songs.uploaded"));
        walk.clock.advance(4s);
        walk.click(walk.text("admin.songs.delete"));
        walk.save("delete");
        // Leaves the question without deleting anything, because the new song is still needed for
        // the drag below.
        walk.press(Qt::Key_Escape);
        walk.click(walk.text("admin.songs.enable_music"));
        walk.save("silent");

        // Looks the title up again on each call, as rows may move or be made anew while the order
        // changes. A smaller y is higher up in the list.
        const auto place = [&](const char *title) { return walk.find(title)->mapToScene({0, 0}).y(); };
        QQuickItem *handle = walk.find(walk.text("admin.songs.move")); // of the new one
        // Mouse events need a position in the window, so the point inside the handle is mapped to
        // the scene first.
        const QPoint from = handle->mapToScene({20, 20}).toPoint();
        QTest::mousePress(handle->window(), Qt::LeftButton, {}, from);
        // Eleven moves, from 0 to 80 pixels upwards. The button stays down and the steps are
        // small, so that this is recognised as a drag and the row can follow. The release comes at
        // the point of the last move.
        for (int way = 0; way <= 80; way += 8)
            QTest::mouseMove(handle->window(), from - QPoint(0, way));
        walk.save("drag");
        QTest::mouseRelease(handle->window(), Qt::LeftButton, {}, from - QPoint(0, 80));
        const char *neighbour = "سماعي بياتي العريان — عزف منفرد على العود في أمسية الخميس";
        walk.waitUntil([&] { return place("يا مسهرني") < place(neighbour); }, "the song's new place");
        walk.save("order");
    }

    void asksWhereTwoDiffer_data() { addLargeAndSmall(); }
    // Both change the room from the same starting point. Here he picks another template and locks
    // the room; omar then saves template 2 and a welcome message. Only the template was changed by
    // both, so only that has to be asked about.
    void asksWhereTwoDiffer()
    {
        QFETCH(Look, look);
        LivePerson omar(m_service, m_engine.rooms(), "omar"); // made first: views use the objects made last
        Walk walk(m_service);
        enterAsOwner(walk, look);
        openPanel(walk);
        open(walk, "settings");
        walk.click("زيتونة");
        walk.click(walk.text("admin.settings_lock_room"));
        walk.click("300", 2); // a talk time
        walk.type("900"); // out of range, but "90" isn't
        walk.click(walk.text("admin.settings_save"));
        walk.see("10–600");
        walk.save("out-of-range");
        // Puts back the value from before, so that the form can be saved and the talk time doesn't
        // count as a change.
        walk.click("900", 2);
        walk.type("300");

        const RoomJoin join = joinOf(omar);
        const ModerationCalls others(omar.api, join);
        // Speaks to the service with omar's session, so that his save comes from somebody else
        // while the panel still holds the older settings.
        const auto settingsNow = [&others] {
            return readRoomSettings(wait(others.post("get_room_settings")).json["settings"]);
        };
        // Starts from what is stored now and changes two values, so that omar's save leaves all
        // the others as they are.
        RoomSettings settings = settingsNow();
        settings.chatTemplate = 2;
        settings.welcomeMessage = "أهلاً وسهلاً";
        QJsonObject saved = savedValues(settings);
        // A save may leave these two out. Only a master may send the second.
        saved.remove("description");
        saved.remove("switch_login_enabled");
        // This save must have succeeded before the panel saves, or there would be no difference to
        // ask about.
        QVERIFY(wait(others.postOnce("update_room_settings", saved)).isSuccess());

        walk.click(walk.text("admin.settings_save"));
        walk.see(walk.text("admin.contested_title"));
        walk.save("contested");
        walk.press(Qt::Key_Escape); // saves nothing
        walk.seeNoMore(walk.text("admin.contested_title"));
        // Escape has not decided anything, so the same save has to meet the same question again.
        walk.click(walk.text("admin.settings_save"));
        walk.see(walk.text("admin.contested_title"));
        walk.click(walk.text("admin.contested_mine"));
        walk.see(walk.text("admin.settings_saved_success"));
        settings = settingsNow();
        // He insisted on his own choice, so 19 replaces omar's 2. The welcome message, which he
        // never touched, has to stay as omar wrote it: saving must not write back the old text.
        QCOMPARE(settings.chatTemplate, 19);
        QVERIFY(settings.roomLocked);
        QCOMPARE(settings.talkTimeAdmin, 300);
        QCOMPARE(settings.welcomeMessage, "أهلاً وسهلاً");
        walk.clock.advance(4s);

        open(walk, "members");
        walk.click(walk.text("admin.search_member"));
        walk.type("ليلى");
        walk.click("ليلى الحربي");
        walk.click(walk.text("admin.demote_to_member"));
        walk.see(walk.text("admin.own_rank_title"));
        walk.save("own-rank");
        // Keeps his rank as it is. He needs it for the promotion further down.
        walk.press(Qt::Key_Escape);
        open(walk, "members");

        m_service.control("POST", "faults",
                          {{"endpoint", "/kit/manage_member.php"}, {"swallow", "drop"}, {"times", 2}});
        // The change gets no answer, and the reading that could show whether it arrived fails too.
        // Only both together make the outcome unknown. This fault has no number of times, so it is
        // taken away at the end of the test.
        m_service.control("POST", "faults", {{"endpoint", "get_admin_dashboard"}, {"status", 502}, {"body", "html"}});
        walk.click("قمر");
        walk.click(walk.text("admin.promote_to_admin"));
        walk.seeInTime(walk.text("error.outcome_unknown")); // after the service was asked again
        walk.save("unknown");
        m_service.control("DELETE", "faults");
    }

    // What becomes of the question then still changes the form behind it.
    void endsWhileItAsks()
    {
        Walk walk(m_service);
        enterAsOwner(walk, {});
        openPanel(walk);
        open(walk, "settings");
        walk.click(walk.text("admin.settings_welcome_hint"));
        walk.type("أهلاً");
        // The message changes at the service after the form was loaded and while his own text is
        // unsaved. Both texts now differ from the loaded one, which brings up the question.
        m_service.changeRoom(77, {{"rules", QJsonObject{{"welcome_message", "أهلاً وسهلاً بكم"}}}});
        walk.click(walk.text("admin.settings_save"));
        // The test ends with the question open, so the walk is destroyed while the question and
        // the form behind it still exist.
        walk.see(walk.text("admin.contested_title"));
    }

    // A room without records, and one that doesn't show them
    void saysWhatIsMissing_data()
    {
        QTest::addColumn<Look>("look");
        QTest::addColumn<QString>("records");
        QTest::newRow("none-arabic") << Look{"ar"} << "none";
        QTest::newRow("refused-english-dark") << Look{"en", true, {800, 600}} << "refused";
    }
    void saysWhatIsMissing()
    {
        QFETCH(Look, look);
        QFETCH(QString, records);
        Walk walk(m_service);
        enterAsOwner(walk, look, records);
        openPanel(walk);
        const bool isRefused = records == "refused";
        // Delays the next load by 1.5 seconds. The panel is closed and opened again to start that
        // load, so the tab is reached before the answer is there.
        m_service.control("POST", "faults", {{"endpoint", "get_admin_dashboard"}, {"delay_ms", 1500}, {"times", 1}});
        walk.press(Qt::Key_Escape);
        openPanel(walk);
        open(walk, "bans"); // while the tab is loading
        walk.see(walk.text(isRefused ? "admin.load_failed" : "admin.no_banned_devices"));
        open(walk, "activity_log");
        walk.see(isRefused ? walk.text("admin.load_failed") : "ليلى");
    }

private:
    // Has to stand before the engine, which is given this clock: members are made in this order
    // and destroyed in the reverse one.
    SystemClock m_clock;
    MediaEngine m_engine{places::data(), m_clock};

    // The room is changed before he enters, so the panel sees the given role and records from the
    // start. omar is root in each case, whatever role layla gets, so that he can act on the room
    // too.
    void enterAsOwner(Walk &walk, const Look &look, const QString &records = {}, int role = roles::root)
    {
        const QJsonObject staff{{"layla", role}, {"omar", roles::root}};
        m_service.changeRoom(77, {{"staff", staff}, {"records", records}});
        walk.makeMediaRoom = m_engine.rooms();
        walk.startSignedIn(look);
        walk.enterRoom();
    }

    static void openPanel(Walk &walk)
    {
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.admin_tools"));
        walk.click(walk.text("room.admin_tools.admin_panel"));
        walk.see(walk.text("admin.control_panel"));
    }

    // Fills in just the room number and the session token, which is enough for the calls made
    // here. Waits until the token has been read.
    static RoomJoin joinOf(LivePerson &staff)
    {
        RoomJoin join;
        join.roomNumber = 77;
        join.sessionToken = wait(staff.session.readSessionToken());
        return join;
    }

    // Somebody else of the staff, who isn't in the room, mutes a member
    static void mute(LivePerson &staff, const QString &identity, const QString &name, const QString &type, int minutes)
    {
        const RoomJoin join = joinOf(staff);
        ModerationTarget target;
        target.identity = identity;
        target.name = name;
        QVERIFY(wait(ModerationCalls(staff.api, join).postAddMute(target, *memberNamed<MuteType>(type), minutes))
                    .isSuccess());
    }

    // Works from the list of tabs and from within a tab. After "online", for example, the room
    // number isn't found, so a click on the panel's title leads back before "bans" is chosen. Each
    // tab is saved under its own name.
    static void open(Walk &walk, const QString &tab)
    {
        if (!walk.find(walk.text("admin.room_number", {{"number", 77}}))) // another one is open
            walk.click(walk.text("admin.control_panel"));
        walk.click(walk.text("admin.tab_" + tab));
        walk.save(tab);
    }
};

QTEST_MAIN(PanelTest)
#include "test_panel.moc"
