// What staff see in the control panel whatever the service answers, and what follows when they act there.
#include "PanelWorld.h"
#include "admin/ActionReports.h"
#include "admin/ActivityLog.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QSignalSpy>
#include <QTest>

using namespace std::chrono_literals;
using enum Permission;

// Drives the staff panel through a PanelWorld and compares what the panel lists, says and sends
// with what is expected. A typical test builds the world with a role, rights and a dashboard
// answer, opens a tab, chooses an entry in a row, and then reads the lists, the notices, the
// requests to the service or the commands told to the room. Replies and dialog answers are
// scripted before the choice that needs them. Tests about timing hold answers back or move the
// world's clock by hand. Functions ending in _data fill the table from which Qt Test runs the
// function of the same name, once per row.
class AdminPanelTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // Qt Test calls this once, before the first test function, so the folder is set by the time
    // any world is built.
    void initTestCase() { assets::setFolder(places::assets()); }

    // The expected tabs are their ids joined by blanks, so a changed order fails as well as a tab
    // too many or too few.
    void listsTheTabsThatOneMayOpen_data()
    {
        QTest::addColumn<int>("role");
        QTest::addColumn<Permissions>("rights");
        QTest::addColumn<QString>("tabs");
        const Permissions panel = CanAccessDashboard;
        // "closed" is no tab: the test puts it in when there is no panel at all. A right to act in
        // the room, such as CanKick, doesn't open the panel.
        QTest::newRow("no right") << roles::admin << Permissions(CanKick) << "closed";
        // The empty string differs from "closed": here the panel exists, but its list of tabs is
        // empty.
        QTest::newRow("the panel, and nothing in it") << roles::admin << panel << "";
        QTest::newRow("who is here") << roles::admin << (panel | CanDashboardOnline) << "online";
        QTest::newRow("green supervisor")
            << roles::greenSupervisor << (panel | CanDashboardActivityLog) << "activity_log";
        QTest::newRow("owner") << roles::root << allRights
                               << "info members settings online songs tavu_ai bans mutes reports activity_log";
    }
    void listsTheTabsThatOneMayOpen()
    {
        QFETCH(int, role);
        QFETCH(Permissions, rights);
        PanelWorld world(grantOf(role, rights));
        QStringList ids;
        // Without a panel the loop runs over a single made-up tab with the id "closed", which
        // keeps the null pointer from being used and tells this case from a panel without tabs.
        for (const QVariant &tab : world.panel ? world.panel->tabs() : QVariantList{QVariantMap{{"id", "closed"}}})
            ids << tab.toMap()["id"].toString();
        QTEST(ids.join(u' '), "tabs");
    }

    void followsRightsWhileItIsOpen()
    {
        PanelWorld world(grantOf(roles::admin, CanAccessDashboard | CanDashboardOnline | CanDashboardBans));
        world.panel->open("bans");
        // The rights change on the local user in the room, and nothing is called on the panel, so
        // it has to notice the change by itself.
        const auto change = [&](Permissions rights) { world.room.localUser()->setRole(roles::admin, rights); };
        change(CanAccessDashboard | CanDashboardOnline);
        // The open tab, bans, has just been forbidden, so the panel moves to the one that is left.
        QCOMPARE(world.panel->openTab(), "online");
        change(CanAccessDashboard);
        // The panel may still be entered, but no tab is left: the id becomes empty and the content
        // must be gone too.
        QCOMPARE(world.panel->openTab(), "");
        QVERIFY(!world.panel->content());
    }

    // One broken value never hides the others.
    void showsWhatCanBeRead_data()
    {
        QTest::addColumn<QString>("tab");
        QTest::addColumn<QByteArray>("dashboard");
        // One string for each list of the tab, with the names in it joined by commas; an empty
        // string is a list without rows.
        QTest::addColumn<QStringList>("lists");
        // The key of the expected message, not its text. Empty means that no error is shown.
        QTest::addColumn<QString>("error");
        const auto row = [](const char *name, const char *tab, const QByteArray &dashboard, const QStringList &lists,
                            const char *error = "") {
            // The tab is part of the row's name, so "odd values" can be used for several tabs and
            // the names stay distinct.
            QTest::addRow("%s: %s", tab, name) << tab << dashboard << lists << error;
        };
        // An id given as text or a reason given as a number doesn't cost Ali his row. The bare 7
        // is no record and gives no row, while {"id": 2} is one and appears as "Unknown". In the
        // second list an empty banned_name becomes "Deleted account".
        row("odd values", "bans",
            R"({"bans": {"device_bans": [{"id": "1", "display_name": "Ali", "reason": 5, "user_id": "x"}, 7, {"id": 2}],
                         "ip_bans": [{"id": 3, "banned_name": "", "expires_at": 1}]}})",
            {"Ali,Unknown", "Deleted account"});
        // One readable list is enough: the absent ip_bans counts as empty and not as an error.
        row("one list is missing", "bans", R"({"bans": {"device_bans": [{"id": 1, "display_name": "Ali"}]}})",
            {"Ali", ""});
        row("no section", "bans", "{}", {"", ""}, "admin.bans_error");
        // Here neither list can be read, since ip_bans is text and device_bans is absent, so the
        // whole section is in error.
        row("no list", "bans", R"({"bans": {"ip_bans": "none"}})", {"", ""}, "admin.bans_error");
        // There are five lists. The first has both people, and the third has the mic mute again,
        // whose blank name becomes "Unknown". "Chat" with a capital letter puts Ali in the first
        // list alone, and null gives no row.
        row("odd values", "mutes",
            R"({"mutes": {"mutes": [{"id": 1, "display_name": "Ali", "mute_type": "Chat", "country": 5},
                                    {"id": 2, "display_name": " ", "mute_type": "mic"}, null]}})",
            {"Ali,Unknown", "", "Unknown", "", ""});
        // An array where an object belongs is an error, not a section without mutes.
        row("no section", "mutes", R"({"mutes": []})", {"", "", "", "", ""}, "admin.mutes_error");
        row("odd values", "online",
            R"({"online_users": [{"user_id": "12", "display_name": "Ali", "id": "x"}, [], {"display_name": 5}]})",
            {"Ali,Unknown"});
        row("nobody", "online", R"({"online_users": []})", {""});
        // Unlike bans, mutes and reports, an absent online_users means that nobody is here. A
        // value of the wrong type, as in the next row, is still an error.
        row("nobody, left out", "online", "{}", {""});
        row("no list", "online", R"({"online_users": {}})", {""}, "admin.online_error");
        // An action the panel has no wording for is shown by its own name with the underscore
        // turned into a blank: "new_thing" becomes "new thing".
        row("odd values", "reports",
            R"({"reports": {"reports": [{"action": "ban", "actor_ip_code": 5}, {"action": "new_thing", "id": "x"}, 3]}})",
            {"Banned,new thing"});
        row("no section", "reports", "{}", {""}, "admin.load_failed");
    }
    void showsWhatCanBeRead()
    {
        QFETCH(QString, tab);
        QFETCH(QByteArray, dashboard);
        QFETCH(QString, error);
        PanelWorld world(grantOf(roles::root), json(dashboard));
        world.panel->open(tab);
        QTEST(world.lists(), "lists");
        // The cast gives null for content of another class, so the table may name only tabs whose
        // content is a DashboardSection.
        const auto *section = qobject_cast<DashboardSection *>(world.panel->content());
        QCOMPARE(section->errorText(), error.isEmpty() ? QString() : world.texts.text(error));
        // A section counts as known exactly in the rows without an error. An empty list is
        // therefore known, and an unreadable one isn't.
        QCOMPARE(section->isKnown(), error.isEmpty());
    }

    void keepsWhatIsKnownWhenTheServiceDoesNotAnswer()
    {
        PanelWorld world(grantOf(roles::root), json(R"({"online_users": [{"user_id": 2, "display_name": "Ali"}]})"));
        world.panel->open("online");
        auto *section = qobject_cast<DashboardSection *>(world.panel->content());
        // Both rounds script a refusal, but in the "silent" one the service is away as well.
        // Either way the old row has to stay beside the message, so the second round also shows
        // that a failure after a failure loses nothing.
        for (const char *fault : {"refused", "silent"}) {
            world.replies["get_admin_dashboard"] = {{"success", false}, {"error", "forbidden"}};
            world.isServiceAway = fault == QString("silent");
            section->reload();
            world.clock.advance(5s);
            QCOMPARE(world.lists(), QStringList("Ali"));
            QCOMPARE(section->errorText(), world.texts.text("admin.load_failed"));
        }

        // The answer to the later request counts, even if the answer to the earlier one comes last.
        world.isServiceAway = false;
        // The first reload starts while arrival is late, so its answer waits for late.set(). The
        // reset comes before the second reload, which is therefore not held back and finishes
        // first.
        const Eventual<> late;
        world.http.arrival = late;
        section->reload();
        world.http.arrival.reset();
        world.show(json(R"({"online_users": [{"user_id": 3, "display_name": "Omar"}]})"));
        section->reload();
        late.set();
        // The overtaken answer may neither replace Omar, nor bring back an error, nor leave the
        // section looking as if it were still loading.
        QCOMPARE(world.lists(), QStringList("Omar"));
        QVERIFY(section->errorText().isEmpty() && !section->isLoading());
    }

    void changesOnlyTheRowsThatDiffer()
    {
        // The id serves as the name too, so the names in the lists show which ids are there and in
        // which order.
        const auto users = [](const QList<int> &ids) {
            QJsonArray all;
            for (const int id : ids)
                all << QJsonObject{{"user_id", id}, {"display_name", QString::number(id)}};
            return QJsonObject{{"online_users", all}};
        };
        PanelWorld world(grantOf(roles::root), users({1, 2, 3, 4, 5}));
        world.panel->open("online");
        CardRows &rows = world.rows();
        // The spies start after the tab has been opened and filled, so they count only what the
        // later reloads do.
        QSignalSpy reset(&rows, &CardRows::modelReset), removed(&rows, &CardRows::rowsRemoved),
            inserted(&rows, &CardRows::rowsInserted);
        // The steps cover removing and inserting, a new order, a duplicate and its removal, an
        // empty list, and a list with nothing in common with the one before.
        for (const QList<int> &next :
             QList<QList<int>>{{1, 3, 4, 6, 7, 5}, {7, 3, 1, 4}, {4, 4, 1}, {4, 1}, {}, {9, 8}}) {
            world.show(users(next));
            world.panel->reload();
            QStringList names;
            for (const int id : next)
                names << QString::number(id);
            QCOMPARE(world.lists(), QStringList(names.join(u',')));
            // Only the first step has six users. From 1 2 3 4 5 to 1 3 4 6 7 5 the 2 goes in one
            // removal, and 6 and 7 come as one range, so each signal is sent once. In later steps
            // the counts may grow.
            if (next.size() == 6)
                QVERIFY(removed.size() == 1 && inserted.size() == 1);
        }
        // A reset makes attached views drop their state, such as the selection, so none may happen
        // in any of the steps, not even when the list becomes empty.
        QCOMPARE(reset.size(), 0);
    }

    void liftsABan()
    {
        PanelWorld world(grantOf(roles::root), json(R"({"bans": {"ip_bans": [{"id": 5, "ip_code": "0A00"}]}})"));
        world.panel->open("bans");
        // The service's own message is shown word for word when it sends one along with the error.
        // The row has to survive the failure, because the second attempt chooses row 0 again.
        world.replies["unban"] = {{"success", false}, {"error", "gone"}, {"message", "It is lifted already"}};
        world.dialogs.answers["ConfirmDialog"] = {true, true, false};
        // rows(1) is the second list of the tab, the one filled from ip_bans.
        world.rows(1).choose(0, "unban");
        QCOMPARE(world.notices.text(), "It is lifted already");
        QCOMPARE(world.asked("unban")["ban_id"], 5);

        world.show(json(R"({"bans": {}})"));
        // With the scripted refusal gone the request succeeds, which the text of the notice below
        // confirms.
        world.replies.remove("unban");
        world.rows(1).choose(0, "unban");
        QCOMPARE(world.notices.text(), world.texts.text("admin.unban_success"));
        QCOMPARE(world.lists(), QStringList({"", ""}));
    }

    // Muting and unmuting take effect only when the muted person's program is told through the room.
    void tellsTheRoomWhichMutesHold_data()
    {
        QTest::addColumn<QString>("entry");
        QTest::addColumn<QString>("type"); // the new kind of mute, which the user chooses
        // Raw JSON of the mutes besides the chosen one. It must not be empty: the chosen mute is
        // written with a comma after it, and JSON allows no comma at the end of an array.
        QTest::addColumn<QString>("others");
        // The actions sent to the room, in their order.
        QTest::addColumn<QString>("told");
        const QString chat = R"({"id": 2, "user_id": 2, "mute_type": "chat"})";
        const QString shorter = R"({"id": 5, "user_id": 2, "mute_type": "chat", "expires_at": "2090-01-01T00:00:00Z"})";
        // This mute ended in 2001, so it must count as none even though the service still lists
        // it.
        const QString over = R"({"id": 3, "user_id": 2, "mute_type": "mic", "expires_at": "2001-01-01T00:00:00Z"})";
        const QString stranger = R"({"id": 4, "user_id": 3, "display_name": "Ali", "mute_type": "mic"})";
        const QString others = " UNMUTE_MIC UNMUTE_CAMERA UNMUTE_PRIVATE";
        // The mute that is left belongs to somebody else with the same name, Ali. People are told
        // apart by number, so nothing holds for this one and a single UNMUTE_ALL is enough.
        QTest::newRow("lifted") << "remove" << "" << stranger << "UNMUTE_ALL";
        QTest::newRow("one stays") << "remove" << "" << chat + "," + over << "MUTE_CHAT" + others;
        // The chat mute without an end outlasts the one until 2090, so MUTE_CHAT must go out
        // without expires_at, which the loop at the end of the test checks.
        QTest::newRow("of two the longer one stays") << "remove" << "" << chat + "," + shorter << "MUTE_CHAT" + others;
        // The mute was for "all" and is now for the camera alone, so the other three kinds are
        // lifted by name.
        QTest::newRow("changed") << "edit" << "camera" << over << "UNMUTE_CHAT UNMUTE_MIC MUTE_CAMERA UNMUTE_PRIVATE";
        // An empty type means that the dialog is cancelled. Nothing is changed, and the room must
        // be told nothing.
        QTest::newRow("not changed after all") << "edit" << "" << over << "";
    }
    void tellsTheRoomWhichMutesHold()
    {
        QFETCH(QString, entry);
        QFETCH(QString, type);
        QFETCH(QString, others);
        // Builds the dashboard with the chosen mute, of the given type, in front of the others. An
        // empty type leaves it out, which is how the dashboard looks after it has been lifted.
        const auto mutes = [&](const QString &type) {
            const QString mute =
                R"({"id": 1, "google_id": "g2", "user_id": 2, "mute_type": "%1", "expires_at": "2100-01-01T00:00:00Z"},)";
            const QString all = (type.isEmpty() ? QString() : mute.arg(type)) + others;
            return json(QString(R"({"mutes": {"mutes": [%1]}})").arg(all).toUtf8());
        };
        PanelWorld world(grantOf(roles::root), mutes("all"));
        world.panel->open("mutes");
        // The dashboard changes at the moment the service is asked to change the mute, so what the
        // panel loads afterwards is the new state. The old function is copied into the capture,
        // because the assignment replaces it and the new one still needs it.
        world.http.answer = [&, answer = world.http.answer](const HttpRequest &request) {
            if (request.address.path().endsWith("manage_mute.php"))
                world.show(mutes(type));
            return answer(request);
        };
        world.dialogs.answers["ConfirmDialog"] = {true};
        // nullopt stands for a dialog closed without a choice.
        world.dialogs.answers["EditMuteTypeDialog"] = {type.isEmpty() ? std::nullopt : std::optional<QVariant>(type)};
        world.rows().choose(0, entry);
        QTEST(world.told().join(u' '), "told");
        for (const QJsonObject &command : world.sent("floor_control")) {
            QCOMPARE(command["target"], ali);
            // Of all commands only MUTE_CAMERA carries an end, that of the changed mute. What
            // lifts a mute has no end, nor has the MUTE_CHAT that stays for good.
            if (command["action"] == "MUTE_CAMERA")
                QCOMPARE(command["expires_at"], "2100-01-01T00:00:00.000Z");
            else
                QVERIFY(!command.contains("expires_at"));
        }
    }

    void liftsNoMuteButTheOneThatWasChosen_data()
    {
        // Tells whether the dashboard can still be loaded after the mute has been lifted.
        QTest::addColumn<bool>("isAnswered");
        QTest::newRow("the service doesn't tell the others") << false;
        QTest::newRow("somebody else mutes him meanwhile") << true;
    }
    void liftsNoMuteButTheOneThatWasChosen()
    {
        QFETCH(bool, isAnswered);
        PanelWorld world(grantOf(roles::root),
                         json(R"({"mutes": {"mutes": [{"id": 1, "user_id": 2, "mute_type": "mic"}]}})"));
        world.panel->open("mutes");
        // Lets a command from Omar arrive through the room, so the mute is known there whatever
        // the dashboard lists.
        const auto beMuted = [&](const char *kind) {
            world.media().receive({{"type", "floor_control"}, {"action", kind}, {"target", ali}}, "", omar);
        };
        beMuted("MUTE_MIC");
        // In this row the chat mute is known from the room alone, and the service can't confirm
        // it.
        if (!isAnswered)
            beMuted("MUTE_CHAT");
        bool isLifted = false;
        // Answers as usual until the mute has been lifted, and from then on treats only the
        // loading of the dashboard differently. isLifted stays true once it is set.
        world.http.answer = [&, answer = world.http.answer](const HttpRequest &request) {
            const QString call = request.address.path().section(u'/', -1);
            isLifted |= call == "manage_mute.php";
            if (!isLifted || call != "get_admin_dashboard")
                return answer(request);
            if (!isAnswered)
                return ScriptedHttp::fail(Failure::Offline);
            // The answer is taken before the chat mute is added, so the panel gets a list that is
            // already out of date when it arrives. The condition below makes the new mute come
            // only once, since chat is on from then on.
            const auto early = answer(request);
            if (!world.room.mutes()->of(ali).chat.isOn) {
                world.show(json(R"({"mutes": {"mutes": [{"id": 2, "user_id": 2, "mute_type": "chat"}]}})"));
                beMuted("MUTE_CHAT");
            }
            return early;
        };
        world.show({});
        world.dialogs.answers["ConfirmDialog"] = {true};
        world.rows().choose(0, "remove");
        world.clock.advance(10s);
        // UNMUTE_ALL would also end the chat mute, so only the kind that was lifted may be told.
        QCOMPARE(world.told(), QStringList("UNMUTE_MIC"));
        QVERIFY(world.room.mutes()->of(ali).chat.isOn);
    }

    void letsTheTimeOfMutesRun()
    {
        PanelWorld world;
        // With 150 seconds to go the card says "2 minutes". After one minute 90 seconds are left,
        // "1 minute". Two minutes later the mute has been over for 30 seconds.
        const QString end = world.clock.now().addSecs(150).toUTC().toString(Qt::ISODate);
        const QJsonObject first{{"id", 1}, {"display_name", "Ali"}, {"mute_type", "mic"}, {"expires_at", end}};
        // Without an end this mute never runs out, so Omar is still listed when Ali has gone.
        const QJsonObject second{{"id", 2}, {"display_name", "Omar"}};
        world.show({{"mutes", QJsonObject{{"mutes", QJsonArray{first, second}}}}});
        world.panel->reload();
        world.panel->open("mutes");
        // Reads the card anew at each call, so it shows the time left at that moment.
        const auto left = [&] { return world.facts(world.card(world.rows(), 0)).join(u' '); };
        QVERIFY(left().contains("2 minutes"));
        // The text alone isn't enough: without dataChanged a view would go on showing the old
        // time.
        QSignalSpy changed(&world.rows(), &CardRows::dataChanged);
        world.clock.advance(1min);
        QVERIFY(changed.size() > 0 && left().contains("1 minute"));
        world.clock.advance(2min); // the service may still list it for a moment
        // The dashboard hasn't changed and still has Ali's mute, so it is the panel that drops the
        // row when the time is up.
        QCOMPARE(world.lists().first(), "Omar");
    }

    // Otherwise the programs of all staff would go on muting him.
    void forgetsAMuteThatIsOverOnTheService()
    {
        PanelWorld world(grantOf(roles::root),
                         json(R"({"mutes": {"mutes": [{"id": 1, "user_id": 2, "mute_type": "mic"}]}})"));
        // The room holds the mute as well. That is what has to be undone even though the service
        // refuses.
        world.room.mutes()->decide(ali, MuteStatus::kindsNamed("mic"), {.isOn = true});
        world.panel->open("mutes");
        // The panel isn't reloaded here, so the row of the ended mute is still there to be chosen.
        world.show(json(R"({"mutes": {"mutes": []}})"));
        world.replies["manage_mute.php"] = {{"success", false}, {"error", "This mute is over"}};
        world.dialogs.answers["ConfirmDialog"] = {true};
        world.rows().choose(0, "remove");
        // The service reports a failure, but the mute is gone as wanted, so the user reads the
        // message for success.
        QCOMPARE(world.notices.text(), world.texts.text("admin.mute_removed"));
        QCOMPARE(world.told(), QStringList("UNMUTE_MIC"));
        QVERIFY(!world.room.mutes()->of(ali).isAny());
    }

    void bansWhoIsInTheRoom()
    {
        // A user_id of 0 and a network code of zeros both mean "not known", so the second person
        // offers nothing to ban by.
        const QByteArray users = R"({"online_users": [{"user_id": 2, "display_name": "Somebody", "ip_code": "0A00"},
                                                      {"user_id": 0, "display_name": "Ali", "ip_code": "00000000"}]})";
        PanelWorld world(grantOf(roles::root), json(users));
        world.panel->open("online");
        QVERIFY(world.card(world.rows(), 0).opens);
        // Neither his account nor his network is known, so he can't be banned.
        QVERIFY(!world.card(world.rows(), 1).opens);
        // Two answers for each dialog: one for the ban that is refused and one for the ban that
        // succeeds.
        world.dialogs.answers["RecordSheet"] = {"ip", "ip"};
        world.dialogs.answers["ConfirmDialog"] = {true, true};
        world.replies["ban_user.php"] = {{"success", false}, {"error", "forbidden"}};
        world.rows().choose(0, "");
        world.letThemGo();
        // Removing him and banning him are separate results. He has to leave even if the service
        // refuses the ban, and the notice has a line for each.
        QCOMPARE(world.notices.text(), "Somebody was removed from the room\nThe network couldn’t be banned");
        // He left after the first ban, so he is put back, and the commands sent so far are cleared
        // to leave only those of the second ban.
        world.media().addParticipant(world.personAli());
        world.media().sent.clear();

        // The banned person must leave the room even if the panel is closed right after the click.
        world.replies.remove("ban_user.php");
        // The request is held back until the panel has been deleted. What follows the answer must
        // therefore not depend on the panel being alive.
        const Eventual<> late;
        world.http.arrival = late;
        world.rows().choose(0, "");
        delete world.panel;
        late.set();
        // The room is told of the ban before the removal. The message about him follows only after
        // he has gone, as the check after letThemGo shows.
        QCOMPARE(world.told().join(u' '), "BAN_IP KICK");
        world.letThemGo();
        QCOMPARE(world.told().join(u' '), "BAN_IP KICK error.admin_banned_user");
        QCOMPARE(world.sent("system_notification").first()["targetIdentity"], ali); // for his name
        const QJsonObject request = world.asked("ban_user.php");
        QCOMPARE(request["ip_code"], "0A00");
        QCOMPARE(request["target_user_id"], 2);
        QVERIFY(!request.contains("target_identity"));
    }

    // Whoever is still here has to leave, and the question says so.
    void asksInTheLogWhetherHeIsToLeave()
    {
        for (const bool isHere : {true, false}) {
            PanelWorld world;
            const QJsonObject visit{{"user_id", 2}, {"display_name", "Ali"}, {"is_online", isHere}};
            world.replies["get_room_activity_log"] = {{"success", true}, {"logs", QJsonArray{visit}}};
            world.panel->open("activity_log");
            // The confirmation has no answer here, as only the wording of its question matters.
            world.dialogs.answers["RecordSheet"] = {"device"};
            world.rows().choose(0, "");
            const char *question = isHere ? "admin.confirm_ban_device" : "admin.confirm_device_ban_msg";
            QCOMPARE(world.dialogs.latest["text"], world.texts.text(question, {{"name", "Ali"}}));
        }
    }

    // A guest has two numbers, and the service may know only one of them.
    void bansWhoeverIsKnownByEitherNumber()
    {
        // Both texts describe Ali, first by his user_id and then by his google_id. A user_id of 0
        // must not be taken for a number that simply matches nobody.
        for (const QByteArray who : {R"("user_id": 2)", R"("user_id": 0, "google_id": "g2")"}) {
            const QByteArray visit = "{\"display_name\": \"Ali\", " + who + "}";
            PanelWorld world(grantOf(roles::root), json("{\"online_users\": [" + visit + "]}"));
            // The log gets the same record as the dashboard, so both tabs have to find him by the
            // same number.
            world.replies["get_room_activity_log"] = json("{\"success\": true, \"logs\": [" + visit + "]}");
            for (const char *tab : {"online", "activity_log"}) {
                world.panel->open(tab);
                world.media().sent.clear();
                world.dialogs.answers["RecordSheet"] = {"device"};
                world.dialogs.answers["ConfirmDialog"] = {true};
                world.rows().choose(0, "");
                world.letThemGo();
                QCOMPARE(world.told().join(u' '), "BAN_DEVICE KICK error.admin_banned_user");
                // The ban made him leave, so he has to be back before the next tab can ban him.
                world.media().addParticipant(world.personAli());
            }
        }
    }

    // The user clicks twice. With two records, lifting one would leave him banned.
    void bansOnceHoweverSlowTheServiceIs()
    {
        PanelWorld world(grantOf(roles::root), json(R"({"online_users": [{"user_id": 2, "display_name": "Ali"}]})"));
        world.panel->open("online");
        world.dialogs.answers["RecordSheet"] = {"device", "device"};
        // Both clicks could be confirmed, so it isn't the dialogs that prevent a second ban.
        world.dialogs.answers["ConfirmDialog"] = {true, true};
        const Eventual<> late;
        // The first request is still waiting when the second click comes. That is the moment at
        // which a second record could arise.
        world.http.arrival = late;
        world.calls.clear();
        world.rows().choose(0, "");
        world.rows().choose(0, "");
        late.set();
        world.letThemGo();
        QCOMPARE(world.calls.count("ban_user.php"), 1);
        QCOMPARE(world.notices.text(), world.texts.text("admin.device_banned_success"));
    }

    // Two staff members may have banned him at the same time. Lifting the ban must remove both records.
    void liftsAllBansOfOnePerson()
    {
        // Records 5 and 7 have the same google_id, while 6 belongs to another person and must
        // stay.
        const QByteArray bans = R"({"bans": {"device_bans": [{"id": 5, "google_id": "g2"}, {"id": 6, "google_id": "g3"},
                                                             {"id": 7, "google_id": "g2"}]}})";
        PanelWorld world(grantOf(roles::root), json(bans));
        QStringList lifted;
        // Notes the ban_id of each request to lift a ban, in the order of the requests, and then
        // answers as before.
        world.http.answer = [&, answer = world.http.answer](const HttpRequest &request) {
            if (request.address.path().endsWith("/unban"))
                lifted << QString::number(decodeJson(request.body)["ban_id"].toInt());
            return answer(request);
        };
        world.panel->open("bans");
        // One answer is enough: the user is asked once, however many records are lifted.
        world.dialogs.answers["ConfirmDialog"] = {true};
        world.rows(0).choose(0, "unban");
        QCOMPARE(lifted.join(u' '), "5 7");
    }

    void opensTheMenuOnlyForWhoMayBan_data()
    {
        QTest::addColumn<int>("own");
        // The other person's role, which the entry carries as "tp".
        QTest::addColumn<int>("other");
        QTest::addColumn<bool>("opens");
        QTest::newRow("owner on a member") << roles::root << roles::member << true;
        QTest::newRow("owner on an owner") << roles::root << roles::root << false;
        QTest::newRow("owner on a master") << roles::root << roles::master << false;
        QTest::newRow("admin on a member") << roles::admin << roles::member << false;
        QTest::newRow("master on a member") << roles::master << roles::member << false;
    }
    void opensTheMenuOnlyForWhoMayBan()
    {
        QFETCH(int, own);
        QFETCH(int, other);
        // The user_id is known, so a ban would be possible as far as the data goes, and the
        // outcome depends on the roles.
        const QJsonObject user{{"user_id", 2}, {"tp", other}};
        PanelWorld world(grantOf(own), {{"online_users", QJsonArray{user}}});
        world.panel->open("online");
        QTEST(world.card(world.rows(), 0).opens, "opens");
    }

    void turnsThePagesOfTheLog()
    {
        PanelWorld world;
        // Each page has one entry and a 5, which is no record and must give no row. The total
        // counts the whole log, not the page.
        const auto page = [](const char *name) {
            return QJsonObject{
                {"success", true}, {"total", 60}, {"logs", QJsonArray{QJsonObject{{"display_name", name}}, 5}}};
        };
        world.replies["get_room_activity_log"] = page("Ali");
        world.panel->open("activity_log");
        auto &log = *qobject_cast<ActivityLog *>(world.panel->content());
        // A page holds 25 entries: 60 of them make three pages, and the third one starts at offset
        // 50.
        QCOMPARE(log.pageCount(), 3);
        world.replies["get_room_activity_log"] = page("Omar");
        log.loadActivityLogPage(3);
        QCOMPARE(world.asked("get_room_activity_log")["offset"], 50);
        QCOMPARE(world.lists(), QStringList("Omar"));

        world.replies["get_room_activity_log"] = {{"success", false}, {"error", "server_error"}};
        // Page 2 can't be loaded, so the number has to stay at 3 together with the rows of page 3.
        // Otherwise the number and the list would disagree.
        log.loadActivityLogPage(2);
        QCOMPARE(world.lists(), QStringList("Omar"));
        QCOMPARE(log.page(), 3);
        QCOMPARE(log.errorText(), world.texts.text("admin.load_failed"));

        // Somebody else has cleared the log, which has a single page since then.
        const auto answer = world.http.answer;
        // Now the log has 12 entries, and beyond the first page the answer has no "logs". Asking
        // for page 3 sends offset 50 and learns that there is a single page, so the log must go on
        // to load page 1, at offset 0, where Ali is.
        world.http.answer = [&](const HttpRequest &request) {
            const int offset = decodeJson(request.body)["offset"].toInt();
            world.replies["get_room_activity_log"] = page("Ali");
            world.replies["get_room_activity_log"].insert("total", 12);
            if (offset > 0)
                world.replies["get_room_activity_log"].remove("logs");
            return answer(request);
        };
        log.loadActivityLogPage(3);
        QCOMPARE(world.lists(), QStringList("Ali"));
        QCOMPARE(log.page(), 1);
        // This function rewrites the reply at every request, so it has to go before other replies
        // are scripted below.
        world.http.answer = answer;

        // A page that was being loaded when the log was cleared must not bring its entries back.
        world.replies["get_room_activity_log"] = page("Ali");
        const Eventual<> late;
        world.http.arrival = late;
        log.loadActivityLogPage(1);
        // Only the loading of page 1 waits for late. What clearing the log sends is answered at
        // once and so overtakes it.
        world.http.arrival.reset();
        world.replies["get_room_activity_log"] = {{"success", true}, {"total", 0}};
        world.dialogs.answers["ConfirmDialog"] = {true};
        log.clearActivityLog();
        late.set();
        QCOMPARE(world.lists(), QStringList(""));
        // Both the rows and the total must stay as clearing left them when the old page arrives at
        // last.
        QCOMPARE(log.total(), 0);
    }

    void offersOnlyBansThatArePossible_data()
    {
        QTest::addColumn<QByteArray>("entry");
        // The ids of the offered bans joined by blanks; empty if he can't be banned at all.
        QTest::addColumn<QString>("offered");
        QTest::newRow("both") << QByteArray(R"({"user_id": 2, "ip_code": "0A00"})") << "device ip";
        QTest::newRow("no network") << QByteArray(R"({"user_id": 2, "ip_code": "00000000"})") << "device";
        QTest::newRow("no account") << QByteArray(R"({"ip_code": "0A00"})") << "ip";
        QTest::newRow("the service's staff") << QByteArray(R"({"user_id": 2, "ip_code": "0A00", "tp": 10})") << "";
        QTest::newRow("the user himself") << QByteArray(R"({"user_id": 7, "ip_code": "0A00", "tp": 9})") << "";
        // Rank is read from "tp" and not from the name, so calling oneself "Master" protects
        // nobody.
        QTest::newRow("who only calls himself so")
            << QByteArray(R"({"user_id": 2, "ip_code": "0A00", "display_name": "Master"})") << "device ip";
        QTest::newRow("an admin's equal") << QByteArray(R"({"user_id": 2, "ip_code": "0A00", "tp": 2})") << "";
    }
    void offersOnlyBansThatArePossible()
    {
        QFETCH(QByteArray, entry);
        // The name of the row decides who is using the panel: one that begins with "an admin" gets
        // an admin's world. Keep this in mind when renaming or adding rows.
        const bool isAdmin = QByteArray(QTest::currentDataTag()).startsWith("an admin");
        // The admin has all rights, so what rules out the ban in that row is the equal rank and
        // not a lack of rights.
        PanelWorld world(isAdmin ? grantOf(roles::admin, allRights) : grantOf(roles::root));
        world.replies["get_room_activity_log"] = {{"success", true}, {"total", 1}, {"logs", QJsonArray{json(entry)}}};
        world.panel->open("activity_log");
        world.rows().choose(0, "");
        QStringList offered;
        // A dialog without "entries" gives an empty list here, which fits the rows that expect no
        // offer.
        for (const QVariant &each : world.dialogs.latest["entries"].toList())
            offered << each.toMap()["id"].toString();
        QTEST(offered.join(u' '), "offered");
    }

    void copiesWhatStaffDid_data()
    {
        QTest::addColumn<QByteArray>("report");
        QTest::addColumn<QString>("text");
        // Without action_text the title comes from the action, whatever its capitals. The target's
        // name is Arabic for "unknown", so the line about him is left out, and so is the detail
        // "by_api". The date keeps its line even when it is empty.
        QTest::newRow("little is known")
            << QByteArray(R"({"action": "Ban", "actor_name": "Omar", "target_name": "غير معروف", "details": "by_api"})")
            << "Banned\nBy: Omar\nDate:";
        // Everything is known here, which fixes the order of the lines. The service's action_text
        // is used as the title.
        QTest::newRow("all")
            << QByteArray(R"({"action": "mute_chat", "action_text": "Muted in chat", "actor_name": "Omar",
            "target_name": "Ali", "old_value_text": "no", "new_value_text": "yes", "details": "Spam", "formatted_date": "Monday",
            "actor_google_id_code": "g3"})")
            << "Muted in chat\nBy: Omar\nID: g3\nAbout: Ali\nFrom: no  To: yes\nDetails: Spam\nDate: Monday";
    }
    void copiesWhatStaffDid()
    {
        QFETCH(QByteArray, report);
        PanelWorld world(grantOf(roles::root), {{"reports", QJsonObject{{"reports", QJsonArray{json(report)}}}}});
        world.panel->open("reports");
        const auto &tab = *qobject_cast<ActionReports *>(world.panel->content());
        // The report is read from the JSON directly and not taken from the row, so this checks the
        // copied text apart from what the card shows.
        QTEST(tab.reportAsText(readAdminActionReport(world.texts, json(report))), "text");
        // A mute's values say no more than its title.
        QVERIFY(!world.facts(world.card(world.rows(), 0)).contains("yes"));
    }
};

// Runs the tests with a QCoreApplication, so no display is needed. The moc file is included below
// because the class with Q_OBJECT is defined in a source file and not in a header.
QTEST_GUILESS_MAIN(AdminPanelTest)
#include "test_admin_panel.moc"
