// What staff may do with the room's members in the control panel, which rights they can give, and what is sent.
#include "PanelWorld.h"
#include "admin/NewMember.h"
#include "admin/PermissionEditor.h"
#include "admin/RoomMembers.h"
#include "base/Assets.h"
#include "support/Places.h"
#include "ui/Theme.h"

#include <QTest>

using namespace std::chrono_literals;
using enum Permission;

// Tests the members tab with a scripted service: which members it lists, which entries and rights
// it offers for them, and which requests and notices follow from a choice. A test gives PanelWorld
// the user's own grant and the room's data, opens the tab and taps a card; the rights over that
// member are asked for first, then the menu opens. Dialogs are answered from prepared values or
// later by hand. Setting http.arrival to an Eventual holds answers back until set(), which lets
// the tests put a second tap, a reload or a leave between a request and its answer.
class MembersTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void findsMembers_data()
    {
        QTest::addColumn<QString>("query");
        // An int, because the column holds both the tab's own filters and roles.
        QTest::addColumn<int>("filter");
        QTest::addColumn<QString>("found");
        QTest::newRow("all, by role and name") << "" << int(RoomMembers::All) << "Ali,omar,ALINA,Blue";
        // Upper and lower case don't matter, and part of the name is enough: ALINA is found by
        // "ali", too.
        QTest::newRow("by name") << "ali" << int(RoomMembers::All) << "Ali,ALINA";
        QTest::newRow("admins") << "" << roles::admin << "ALINA";
        QTest::newRow("blue supervisors") << "" << roles::blueSupervisor << "Blue";
        QTest::newRow("disabled") << "" << int(RoomMembers::Inactive) << "omar,ALINA";
        QTest::newRow("nobody") << "x" << roles::member << "";
    }
    void findsMembers()
    {
        QFETCH(QString, query);
        QFETCH(int, filter);
        // Roles come as texts, too; a broken member hides no other. Agreed: who is active as the text "1" is disabled.
        PanelWorld world(grantOf(roles::root),
                         json(R"({"members": {"admins": [{"display_name": "Blue", "stored_tp": "4", "tp": 1}, 5,
            {"display_name": "ALINA", "tp": 2, "is_active": "1", "email": 7}], "members": [{}, {"display_name": "omar", "tp": 1,
            "is_active": 0}, {"display_name": "Ali", "tp": 1}]}})"));
        // Blue has the tp of a member, but his stored_tp decides, so he is listed and found as a
        // blue supervisor.
        world.panel->open("members");
        auto &tab = *qobject_cast<RoomMembers *>(world.panel->content());
        tab.setQuery(query);
        tab.setFilter(filter);
        QTEST(world.lists().join(u'|'), "found");
        // The first filter counts the whole list, whatever is searched for: four of the six
        // entries, without the 5 and the empty object.
        QCOMPARE(tab.filters()[0].toMap()["count"], 4);
    }

    void offersRights_data()
    {
        QTest::addColumn<int>("role");
        QTest::addColumn<Permissions>("given");
        QTest::addColumn<Permissions>("start");
        QTest::addColumn<Permissions>("all");
        const Permissions ofMember = defaultPermissionMask(roles::member),
                          ofAdmin = defaultPermissionMask(roles::admin),
                          ofBlue = defaultPermissionMask(roles::blueSupervisor),
                          mostOfGreen = defaultPermissionMask(roles::greenSupervisor) | CanDemoteToMember |
                                        CanAddBlueAdmin | CanChangeToBlueAdmin;
        QTest::newRow("member") << roles::member << ofMember << ofMember << allRights;
        QTest::newRow("admin") << roles::admin << ofAdmin << ofAdmin << allRights;
        // A supervisor can't have more than his role allows. What was given beyond it is gone from
        // the start, and toggleAll() doesn't bring it back.
        QTest::newRow("blue supervisor") << roles::blueSupervisor << allRights << ofBlue << ofBlue;
        QTest::newRow("green supervisor") << roles::greenSupervisor << allRights << mostOfGreen << mostOfGreen;
        // Here the start is less than what can be had: toggleAll() adds what is missing up to the
        // limit of the role.
        QTest::newRow("green supervisor without the log") << roles::greenSupervisor << ofBlue << ofBlue << mostOfGreen;
        QTest::newRow("owner") << roles::root << allRights << allRights << allRights;
    }
    void offersRights()
    {
        QFETCH(int, role);
        QFETCH(Permissions, given);
        QFETCH(Permissions, all);
        PanelWorld world;
        PermissionEditor editor(world.ui, "Ali", role, given);
        QTEST(Permissions::fromInt(editor.mask()), "start");
        // toggleAll() clears the rights when all are set, as the end of the test shows, so it is
        // called just when some are missing.
        if (!editor.hasAll())
            editor.toggleAll();
        QCOMPARE(Permissions::fromInt(editor.mask()), all);
        // Collected from the entries, to prove that the list shows the same rights that
        // toggleAll() can set.
        Permissions offered;
        for (const QVariant &group : editor.groups()) {
            for (const QVariant &entry : group.toMap()["entries"].toList())
                offered |= Permission(entry.toMap()["bit"].toInt());
        }
        // The right to read the log contains the right to open the panel, which is therefore not offered on its own.
        if (role == roles::greenSupervisor)
            offered |= CanAccessDashboard;
        QCOMPARE(offered, all);
        editor.toggleAll();
        QCOMPARE(editor.mask(), 0);
    }

    void offersWhatTheRightsAllow_data()
    {
        QTest::addColumn<QJsonObject>("grant");
        QTest::addColumn<QByteArray>("member");
        QTest::addColumn<QString>("offered");
        // The space at the end separates the last entry from what is appended.
        const QString change =
            "change_to_admin change_to_female_admin change_to_supervisor_blue change_to_supervisor_green ";
        const QString promote =
            "promote_to_admin promote_to_female_admin promote_to_supervisor_blue promote_to_supervisor_green ";
        const Permissions panel = CanAccessDashboard | CanDashboardMembers;
        QTest::newRow("owner, member") << grantOf(roles::root) << QByteArray(R"({"tp": 1})")
                                       << "switch_login_button " + promote + "disable_member remove_from_list";
        // His present role isn't offered. remove() works on a copy and leaves
        // change_to_female_admin, which doesn't contain the text.
        QTest::newRow("owner, disabled admin")
            << grantOf(roles::root) << QByteArray(R"({"tp": 2, "is_active": false})")
            << "switch_login_button demote_to_member " + QString(change).remove("change_to_admin ") +
                   "edit_permissions enable_member remove_from_list";
        QTest::newRow("admin who may only add members")
            << grantOf(roles::admin, panel | CanAddMember) << QByteArray(R"({"tp": 1})") << "";
        QTest::newRow("admin who may kick") << grantOf(roles::admin, panel | CanKick) << QByteArray(R"({"tp": 1})")
                                            << "disable_member remove_from_list";
    }
    void offersWhatTheRightsAllow()
    {
        QFETCH(QJsonObject, grant);
        QFETCH(QByteArray, member);
        QJsonObject listed = json(member);
        listed.insert("display_name", "Ali");
        PanelWorld world(grant, {{"members", QJsonObject{{"members", QJsonArray{listed}}}},
                                 {"settings", QJsonObject{{"switch_login_enabled", 1}}}});
        world.panel->open("members");
        world.rows().choose(0, "");
        QStringList offered;
        // The entries are joined in the order of the menu, so the order is checked along with the
        // choice.
        for (const QVariant &entry : world.dialogs.latest["entries"].toList())
            offered << entry.toMap()["id"].toString();
        QTEST(offered.join(u' '), "offered");
    }

    // The user's rights in the room aren't rights over every member. The service tells what he may do to each one.
    void offersNothingWithoutRightsOverHim()
    {
        PanelWorld world(grantOf(roles::admin, CanAccessDashboard | CanDashboardMembers | CanKick),
                         json(R"({"members": {"members": [{"display_name": "Ali", "tp": 1}]}})"));
        // CanKick in the room would offer disable_member and remove_from_list, as the data above
        // shows. The empty answer about this member overrules it.
        world.replies["get_admin_permissions"] = {{"success", true}, {"permissions", QJsonObject()}};
        world.panel->open("members");
        world.rows().choose(0, "");
        QVERIFY(!world.dialogs.open.contains("RecordSheet"));
        QCOMPARE(world.notices.text(), world.texts.text("admin.no_db_permissions"));
    }

    void saysThatHisRightsAreUnknown()
    {
        PanelWorld world(grantOf(roles::root), json(R"({"members": {"members": [{"display_name": "Ali", "tp": 1}]}})"));
        world.replies["get_admin_permissions"] = {{"success", false}, {"error", "server_error"}};
        world.panel->open("members");
        auto &tab = *qobject_cast<RoomMembers *>(world.panel->content());
        // The first element names its type because two lambdas have different ones, and the list
        // needs a common type.
        for (const auto &ask : {std::function([&] { world.rows().choose(0, ""); }), {[&] { tab.addMember(); }}}) {
            // Puts another text there, so that the second round can't pass on the notice that the
            // first one left.
            world.notices.showSnackBar("before", Notices::Success);
            ask();
            QCOMPARE(world.notices.text(), world.texts.text("admin.load_failed"));
        }
        QVERIFY(!world.dialogs.open.contains("RecordSheet") && !world.dialogs.open.contains("AddMemberSheet"));
    }

    // The service may write the usual rights of a role down, too.
    void marksOnlyUnusualRights()
    {
        const auto badges = [](Permissions rights) {
            // The rights are written down in both cases, so a badge must come from comparing them
            // with the role's usual ones, not from their being there.
            const QJsonObject admin{{"display_name", "Ali"}, {"tp", roles::admin}, {"permissions", rights.toInt()}};
            PanelWorld world(grantOf(roles::root), {{"members", QJsonObject{{"admins", QJsonArray{admin}}}}});
            world.panel->open("members");
            return world.card(world.rows(), 0).badges.size();
        };
        const Permissions usual = defaultPermissionMask(roles::admin);
        QCOMPARE(badges(usual), 0);
        QCOMPARE(badges(usual & ~Permissions(CanKick)), 1);
    }

    // When the user clicks another member meanwhile, only that one's menu opens.
    void asksForTheRightsOverTheLatest()
    {
        PanelWorld world(grantOf(roles::root), json(R"({"members": {"members": [{"display_name": "Ali", "tp": 1},
                                                                        {"display_name": "Omar", "tp": 1}]}})"));
        world.panel->open("members");
        const Eventual<> late;
        // From here on answers wait until late is set, so both taps are under way at the same
        // time.
        world.http.arrival = late;
        world.rows().choose(0, "");
        QVERIFY(world.notices.isBusy());
        world.rows().choose(1, "");
        late.set();
        QCOMPARE(world.dialogs.open.count("RecordSheet"), 1);
        QCOMPARE(world.dialogs.latest["card"].value<CardContent>().name, "Omar");
        // The notice that was busy since the first tap goes away, too, when the menu is there.
        QVERIFY(!world.notices.isVisible());
    }

    // A card may show an old role until the list is loaded. What is offered must follow from the present one.
    void waitsForTheList()
    {
        PanelWorld world(grantOf(roles::root), json(R"({"members": {"members": [{"display_name": "Ali", "tp": 1}]}})"));
        world.panel->open("members");
        // Changes what the service will send next. The tab still has the old list.
        world.show(json(R"({"members": {"admins": [{"display_name": "Ali", "tp": 2}]}})"));
        const Eventual<> late;
        world.http.arrival = late;
        qobject_cast<RoomMembers *>(world.panel->content())->reload();
        // Just the reload is held back. The question about the rights is answered at once, so what
        // the menu waits for is the list.
        world.http.arrival.reset();
        world.rows().choose(0, "");
        QVERIFY(!world.dialogs.open.contains("RecordSheet"));
        late.set();
        // The colour is that of an admin, the role in the new list; the card that was tapped
        // belonged to a member.
        QCOMPARE(world.dialogs.latest["card"].value<CardContent>().accent, Theme::roleColor(roles::admin));
    }

    void sendsChanges_data()
    {
        QTest::addColumn<QString>("entry");
        QTest::addColumn<QByteArray>("sent");
        QTest::addColumn<QString>("notice");
        QTest::newRow("promote") << "promote_to_supervisor_blue"
                                 << QByteArray(R"({"action": "update", "tp": 4, "permissions": 1023})")
                                 << "participants.member.added";
        QTest::newRow("remove") << "remove_from_list" << QByteArray(R"({"action": "remove"})")
                                << "admin.member_removed_success";
        // Enabling needs the member's id, which UserIdDialog is asked for; it is sent as text.
        QTest::newRow("enable") << "enable_member" << QByteArray(R"({"action": "enable", "target_user_id": "42"})")
                                << "admin.member_enabled_success";
        // The role goes along unchanged when just the rights are edited.
        QTest::newRow("rights") << "edit_permissions"
                                << QByteArray(R"({"action": "update", "tp": 1, "permissions": 5})")
                                << "admin.permissions_updated";
    }
    void sendsChanges()
    {
        QFETCH(QString, entry);
        QFETCH(QByteArray, sent);
        QFETCH(QString, notice);
        PanelWorld world(grantOf(roles::root), json(R"({"members": {"members": [{"display_name": "Ali", "tp": 1}]}})"));
        world.panel->open("members");
        // There are two answers for each dialog because the same entry is chosen again below, when
        // the service refuses it.
        world.dialogs.answers["RecordSheet"] = {entry, entry};
        world.dialogs.answers["ConfirmDialog"] = {true, true};
        world.dialogs.answers["UserIdDialog"] = {"42", "42"};
        world.dialogs.answers["PermissionEditorDialog"] = {5, 5};
        world.rows().choose(0, "");
        const QJsonObject request = world.asked("manage_member.php"), expected = json(sent);
        // A row names just the fields that matter for it; others in the request are not compared.
        for (const QString &key : expected.keys())
            QCOMPARE(request[key], expected[key]);
        QCOMPARE(request["target_name"], encodeB64Text("Ali"));
        const QVariantMap values{{"name", "Ali"}, {"role", world.texts.text("error.role_supervisor_blue")}};
        QCOMPARE(world.notices.text(), world.texts.text(notice, values));

        world.replies["manage_member.php"] = {{"success", false}, {"error", "not_allowed"}};
        world.rows().choose(0, "");
        QCOMPARE(world.notices.text(), world.texts.text("error.update_failed"));
    }

    void tellsHowAChangeWentWhileAMemberIsAdded()
    {
        PanelWorld world(grantOf(roles::root), json(R"({"members": {"members": [{"display_name": "Ali", "tp": 1}]}})"));
        world.panel->open("members");
        world.rows().choose(0, "");
        const Eventual<> late;
        // The menu is open and unanswered until here, so its question about the rights is past and
        // what waits is the change itself.
        world.http.arrival = late;
        world.dialogs.answer("RecordSheet", "promote_to_admin");
        // addMember() asks for the rights, too. It must get its answer while the change still
        // waits.
        world.http.arrival.reset();
        qobject_cast<RoomMembers *>(world.panel->content())->addMember();
        QVERIFY(world.dialogs.open.contains("AddMemberSheet"));
        late.set();
        const QVariantMap values{{"name", "Ali"}, {"role", world.texts.text("error.role_admin")}};
        QCOMPARE(world.notices.text(), world.texts.text("participants.member.added", values));
    }

    // The panel and the sheet still fade out for a moment when the room is gone.
    void outlivesTheStay()
    {
        PanelWorld world(grantOf(roles::root), json(R"({"members": {"members": [{"display_name": "Ali", "tp": 1}]}})"));
        world.panel->open("members");
        auto &tab = *qobject_cast<RoomMembers *>(world.panel->content());
        tab.addMember();
        auto *member = qobject_cast<NewMember *>(world.dialogs.latest["member"].value<QObject *>());
        QObject fading;
        // The new owner stands for what is still on the screen. It is declared after world and so
        // destroyed before it.
        for (DialogState *state : std::initializer_list<DialogState *>{world.panel, member})
            state->setOwner(&fading);
        const Eventual<> late;
        world.http.arrival = late;
        // Two things are under way when the room is left: the menu for Ali, which must not open
        // any more, and the new member, who must still be added.
        world.rows().choose(0, "");
        member->submitAddMember("Omar", "5");
        world.room.leaveRoom();
        world.http.arrival.reset();
        late.set();
        QVERIFY(world.dialogs.open.isEmpty());
        QCOMPARE(world.notices.text(), world.texts.text("admin.member_added_success", {{"name", "Omar"}}));
        // The request has the token of the stay, although the room was left before its answer
        // came.
        QCOMPARE(world.asked("manage_member.php")["session_token"], "session");
    }

    void addsAMemberAlsoWhenTheSheetIsClosed()
    {
        PanelWorld world;
        world.panel->open("members");
        qobject_cast<RoomMembers *>(world.panel->content())->addMember();
        auto *member = qobject_cast<NewMember *>(world.dialogs.latest["member"].value<QObject *>());
        auto sheet = std::make_unique<QObject>();
        member->setOwner(sheet.get());
        // arrival is optional: emplace() makes the Eventual in it, and late is a copy that
        // releases the same answers.
        const Eventual<> late = world.http.arrival.emplace();
        member->submitAddMember("Omar", "5");
        world.dialogs.answer("AddMemberSheet", std::nullopt);
        // The sheet is gone before the answer comes. The sending must not depend on it.
        sheet.reset();
        world.http.arrival.reset();
        late.set();
        QCOMPARE(world.asked("manage_member.php")["target_user_id"], "5");
        QCOMPARE(world.notices.text(), world.texts.text("admin.member_added_success", {{"name", "Omar"}}));
    }

    // When the reply is lost, the list tells whether he was added. It may already have another member of that name.
    void addsAMemberOnce_data()
    {
        QTest::addColumn<bool>("isAdded");
        QTest::newRow("he was added") << true;
        QTest::newRow("he wasn't") << false;
    }
    void addsAMemberOnce()
    {
        QFETCH(bool, isAdded);
        PanelWorld world(grantOf(roles::root),
                         json(R"({"members": {"members": [{"display_name": "Ali", "google_id": "g2"}]}})"));
        world.panel->open("members");
        qobject_cast<RoomMembers *>(world.panel->content())->addMember();
        auto *member = qobject_cast<NewMember *>(world.dialogs.latest["member"].value<QObject *>());
        member->submitAddMember(" ", "5");
        QCOMPARE(member->sending()->errorText(), world.texts.text("admin.enter_member_name"));
        member->submitAddMember("Ali", "12a");
        QCOMPARE(member->sending()->errorText(), world.texts.text("admin.member_user_id_required"));

        QString added;
        connect(member->sending(), &Sending::done, this, [&](const QVariant &name) { added = name.toString(); });
        int requests = 0;
        // The handler in place is copied into the capture before it is replaced, so the other
        // calls go on as usual.
        world.http.answer = [&, answer = world.http.answer](const HttpRequest &request) {
            if (!request.address.path().endsWith("manage_member.php"))
                return answer(request);
            ++requests;
            // Here the service has done it although the answer is lost. Both cases end in the same
            // failure, and the list alone tells them apart.
            if (isAdded)
                world.show(json(R"({"members": {"members": [{"display_name": "Ali", "google_id": "g2"},
                                                            {"display_name": "Ali", "google_id": "g5"}]}})"));
            return ScriptedHttp::fail(Failure::Offline);
        };
        member->submitAddMember("Ali", "5");
        // It isn't sent a second time. In both cases an Ali is in the list already, so the name is
        // no proof; the ids g2 and g5 differ.
        QCOMPARE(requests, 1);
        QCOMPARE(added, isAdded ? "Ali" : "");
        QCOMPARE(member->sending()->errorText(), isAdded ? QString() : world.texts.text("error.connection_error"));
    }

    // Two staff members edit his rights at the same time. What one takes away must not come back when the other saves.
    void savesOnlyOnesOwnChangesOfRights_data()
    {
        QTest::addColumn<int>("role"); // the role that somebody else has given him meanwhile
        QTest::addColumn<int>("sent");
        QTest::newRow("other rights were changed") << roles::admin << (CanViewUserInfo | CanBan).toInt();
        QTest::newRow("his rank was taken away") << roles::member << -1; // nothing is sent
    }
    void savesOnlyOnesOwnChangesOfRights()
    {
        QFETCH(int, role);
        const auto list = [](int role, Permissions rights) {
            const QJsonObject ali{
                {"display_name", "Ali"}, {"google_id", "g2"}, {"tp", role}, {"permissions", rights.toInt()}};
            return QJsonObject{{"members", QJsonObject{{"admins", QJsonArray{ali}}}}};
        };
        const Permissions look = CanViewUserInfo;
        PanelWorld world(grantOf(roles::root), list(roles::admin, look | CanKick | CanMute));
        world.panel->open("members");
        world.show(list(role, look | CanKick)); // somebody else has just taken a right away
        world.dialogs.answers["RecordSheet"] = {"edit_permissions"};
        // The user saw CanViewUserInfo, CanKick and CanMute. His answer takes CanKick away, adds
        // CanBan and leaves CanMute as he saw it. Applied to what the service has now,
        // CanViewUserInfo and CanKick, this gives CanViewUserInfo and CanBan: CanMute doesn't come
        // back, since he didn't add it himself.
        world.dialogs.answers["PermissionEditorDialog"] = {(look | CanBan | CanMute).toInt()};
        world.rows().choose(0, "");
        // Without a request there is no such field, and toInt() gives -1, as the second row
        // expects.
        QTEST(world.asked("manage_member.php")["permissions"].toInt(-1), "sent");
        QCOMPARE(world.notices.text(),
                 world.texts.text(role == roles::admin ? "admin.permissions_updated" : "admin.member_role_differs",
                                  {{"name", "Ali"}}));
    }

    void asksBeforeOneGivesUpOnesOwnRank()
    {
        PanelWorld world(grantOf(roles::root),
                         json(R"({"members": {"admins": [{"display_name": "Layla", "google_id": "g7", "tp": 9}]}})"));
        world.panel->open("members");
        world.dialogs.answers["RecordSheet"] = {"demote_to_member", "demote_to_member"};
        // The first tap is answered with no and must send nothing; the second one, answered with
        // yes, goes through.
        world.dialogs.answers["ConfirmDialog"] = {false, true};
        world.rows().choose(0, "");
        QVERIFY(!world.calls.contains("manage_member.php"));
        world.rows().choose(0, "");
        QCOMPARE(world.asked("manage_member.php")["tp"], roles::member);
    }
};

QTEST_GUILESS_MAIN(MembersTest)
#include "test_members.moc"
