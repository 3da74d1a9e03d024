// What staff may do to somebody, what is sent when they do it, and what they are told.
#include "AdminWorld.h"
#include "admin/ConnectionInfo.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QSignalSpy>
#include <QTest>
#include <QUrlQuery>

using namespace std::chrono_literals;
using enum Permission;

// Nearly every test goes the same way. An AdminWorld sets up the user's grant and Ali in a room,
// dialogs get their answers beforehand, and an entry of Ali's menu is chosen. Then the test
// compares what the service was asked, what the room was sent and what the notice says. Time moves
// on through world.clock.advance(), and an Eventual put into http.arrival holds replies back until
// it is set.
class AdminTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // Each row names the grant of the user, the role of the target and the ids expected in the
    // menu. The ids are compared as one string, so their order counts as well.
    void offersWhatTheRolesAllow_data()
    {
        using namespace roles;
        QTest::addColumn<QJsonObject>("grant");
        QTest::addColumn<int>("target");
        QTest::addColumn<QString>("offered");
        const QString info = "user_info ", sendAway = "kick ban_device ban_ip ";
        const QString mutes = "mute_all mute_mic mute_chat mute_private mute_camera ";
        const QString common = info + sendAway + mutes;
        // The parts above end with a space so that they can be strung together. Trimming takes the
        // last one off, since the joined ids of the menu have none there.
        const auto row = [](const char *name, const QJsonObject &grant, int target, const QString &offered) {
            QTest::newRow(name) << grant << target << offered.trimmed();
        };
        row("visitor", grantOf(visitor), visitor, "");
        row("member", grantOf(member), visitor, "");
        // The right to mute brings nothing here: the role has to be one of staff before the mask
        // counts.
        row("member with a right of staff", grantOf(member, CanMute), visitor, "");
        row("admin on a visitor", grantOf(admin), visitor, common + "add_member");
        row("admin on an admin", grantOf(admin), admin, info);
        row("female admin", grantOf(femaleAdmin), visitor, common + "add_member");
        // An empty mask differs from none. Without a mask, the admin above is offered everything
        // common; with Permissions() he is offered nothing, not even user_info.
        row("admin who may do nothing", grantOf(admin, Permissions()), member, "");
        row("admin who may only look", grantOf(admin, CanViewUserInfo), member, info);
        row("admin who may only send out", grantOf(admin, CanKick), member, "kick");
        row("admin who may only ban", grantOf(admin, CanBan), member, "ban_device ban_ip");
        row("admin who may only mute", grantOf(admin, CanMute), member, mutes);
        row("admin who may only add members", grantOf(admin, CanAddMember), member, "add_member");
        row("blue supervisor", grantOf(blueSupervisor), visitor, common + "add_member");
        // The mask can't lift somebody above his role: with all rights, the list is the same as in
        // the row before.
        row("blue supervisor with too large a mask", grantOf(blueSupervisor, allRights), visitor,
            common + "add_member");
        row("green supervisor with all of his", grantOf(greenSupervisor, allRights), visitor,
            common + "add_member add_blue_admin");
        // On an admin he may look and change the role, but neither send him out nor mute him,
        // though his mask holds all rights.
        row("green supervisor on an admin", grantOf(greenSupervisor, allRights), admin,
            info + "demote_member change_blue_admin");
        row("root on a member", grantOf(root), member,
            common + "add_member add_admin add_female_admin add_blue_admin add_super_admin");
        // Somebody who already has a staff role gets change_ entries instead of add_ ones, and the
        // role he has is left out: here change_admin is missing, and two rows further on
        // change_blue_admin is.
        row("root on an admin", grantOf(root), admin,
            common + "demote_member change_female_admin change_blue_admin change_super_admin");
        row("root on a blue supervisor", grantOf(root), blueSupervisor,
            common + "demote_member change_admin change_female_admin change_super_admin");
        row("root on a master", grantOf(root), master, common);
        // is_master outweighs the mask. With nothing but CanMute in it, the list is still the one
        // that root gets on an admin.
        row("master whose mask is small", {{"is_master", true}, {"member_permissions", int(CanMute)}}, admin,
            common + "demote_member change_female_admin change_blue_admin change_super_admin");
    }
    void offersWhatTheRolesAllow()
    {
        QFETCH(QJsonObject, grant);
        QFETCH(int, target);
        AdminWorld world(grant, target);
        // QTEST compares with the column "offered" of the current row.
        QTEST(world.offered(*world.admin.openMenu(ali)).join(u' '), "offered");
    }

    void offersNothingThatTheServiceDoesNotGrant_data()
    {
        QTest::addColumn<QJsonObject>("reply");
        QTest::newRow("nothing") << QJsonObject{{"success", true}, {"permissions", QJsonObject()}};
        QTest::newRow("no success") << QJsonObject{{"permissions", QJsonObject{{"can_kick", true}}}};
        // can_kick is valid here, but can_ban_ip is a number. The whole reply is dropped for that,
        // so not even kick is offered.
        QTest::newRow("not a truth value")
            << QJsonObject{{"success", true}, {"permissions", QJsonObject{{"can_kick", true}, {"can_ban_ip", 1}}}};
    }
    void offersNothingThatTheServiceDoesNotGrant()
    {
        QFETCH(QJsonObject, reply);
        AdminWorld world;
        // Has to be set before the menu is opened, because opening it is what asks for the
        // permissions.
        world.replies["get_admin_permissions"] = reply;
        QCOMPARE(world.offered(*world.admin.openMenu(ali)), QStringList());
    }

    void followsWhatHappensWhileItIsOpen()
    {
        AdminWorld world;
        const Eventual<> late;
        // Requests made from now on wait for `late`, which keeps the menu in its loading state for
        // the checks below.
        world.http.arrival = late;
        const auto menu = world.admin.openMenu(ali);
        QSignalSpy changed(menu.get(), &MemberMenu::changed);
        QCOMPARE(world.offered(*menu), QStringList());
        QVERIFY(menu->isLoading() && !menu->canOfferPrivateChat());
        // Resetting the arrival first means that requests made later are answered at once; setting
        // `late` then releases the one that was waiting.
        world.http.arrival.reset();
        late.set();
        // One signal for the whole reply, so whoever shows the menu redraws it once.
        QCOMPARE(changed.size(), 1);
        QVERIFY(!menu->isLoading() && menu->canOfferPrivateChat());
        QVERIFY(world.offered(*menu).contains("mute_mic"));

        // Another staff member has muted him meanwhile.
        world.media().receive({{"type", "floor_control"}, {"action", "MUTE_MIC"}, {"target", ali}}, {}, omar);
        // The menu follows the mute without being opened again: the entry for the microphone turns
        // round, and one that lifts everything joins it.
        QVERIFY(world.offered(*menu).contains("unmute_mic") && world.offered(*menu).contains("unmute_all"));
        world.media().change(ali, [](MediaParticipant &one) { one.metadata.replace("1", "2"); }); // his role
        QVERIFY(world.offered(*menu).contains("demote_member"));
        // What may be done depends on the target's role, so the permissions are asked for with the
        // role that he has by now.
        QCOMPARE(world.asked("get_admin_permissions")["target_tp"].toInt(), roles::admin);
    }

    // Three rules show in these rows. Entries about the queue need the right to grant, and
    // stop_mic the right to revoke. Sharing also needs somebody on the stage and a free place: two
    // speakers out of three allow it, while two out of two or an empty stage don't.
    void offersWhatFitsTheStage_data()
    {
        QTest::addColumn<QStringList>("speakers");
        QTest::addColumn<bool>("waits");
        QTest::addColumn<int>("maxTalkers");
        QTest::addColumn<Permissions>("rights");
        QTest::addColumn<QString>("offered");
        const QStringList two{omar, "user_4_77"}, withOthers{ali, omar};
        const Permissions grant = CanGrantMic, revoke = CanRevokeMic, both = grant | revoke;
        QTest::newRow("neither speaks nor waits") << QStringList{omar} << false << 5 << both << "";
        QTest::newRow("waits for an empty stage")
            << QStringList() << true << 5 << both << "give_mic_user remove_from_queue";
        QTest::newRow("waits") << two << true << 3 << both << "shared_talk_user give_mic_user remove_from_queue";
        QTest::newRow("waits, and can only be silenced") << two << true << 3 << revoke << "";
        QTest::newRow("waits for a full stage") << two << true << 2 << both << "give_mic_user remove_from_queue";
        QTest::newRow("speaks with others") << withOthers << false << 5 << both << "stop_mic";
        QTest::newRow("speaks, and can't be silenced") << withOthers << false << 5 << grant << "";
        // He is alone on the stage but has no microphone track, so the entries about his speaking
        // time are absent. givesTimeToWhoSpeaksAlone() adds such a track and finds them.
        QTest::newRow("speaks, and isn't heard yet") << QStringList{ali} << false << 5 << both << "stop_mic";
    }
    void offersWhatFitsTheStage()
    {
        QFETCH(QStringList, speakers);
        QFETCH(bool, waits);
        QFETCH(int, maxTalkers);
        QFETCH(Permissions, rights);
        // The user also has the right to see how somebody is connected.
        AdminWorld world(grantOf(roles::admin, rights | CanViewUserInfo));
        FloorState state;
        state.speakers = speakers;
        state.queue = waits ? QStringList{ali} : QStringList();
        state.maxTalkers = maxTalkers;
        world.room.floor()->applyFloorState(state);
        const auto menu = world.admin.openMenu(ali);
        QStringList ids = world.offered(*menu);
        // takeFirst() must not meet an empty list. The right to see the connection, granted above,
        // makes sure of one entry even where the stage offers nothing.
        QCOMPARE(ids.takeFirst(), "user_info");
        QTEST(ids.join(u' '), "offered");
    }

    // The columns are the entry chosen, how the service and the room behave, what goes out to the
    // room in order, and the notice with its kind. Where nothing was done, "sent" is empty: the
    // room must not hear of something that isn't in force.
    void tellsHowItWent_data()
    {
        QTest::addColumn<QString>("action");
        QTest::addColumn<QString>("outcome");
        QTest::addColumn<QString>("sent");
        QTest::addColumn<QString>("notice");
        QTest::addColumn<Notices::Kind>("kind");
        const char *unknown = "No answer came. Check in a moment whether it was done.";
        const auto row = [](const char *action, const char *outcome, const char *sent, const char *notice,
                            Notices::Kind kind) {
            QTest::addRow("%s %s", action, outcome) << action << outcome << sent << notice << kind;
        };
        // "disconnected" means that the service refuses, and that the others in the room can't be reached either.
        row("mute_chat", "accepted", "MUTE_CHAT error.admin_muted_user", "Ali is muted: all chats (for 5 minutes)",
            Notices::Success);
        row("mute_chat", "refused", "", "too many admins", Notices::Failure);
        // After a lost answer nobody knows whether he is muted. So the room is told nothing, and
        // the user is asked to check instead of being told that it failed.
        row("mute_chat", "unanswered", "", unknown, Notices::Failure);
        row("unmute_mic", "accepted", "UNMUTE_MIC error.admin_unmuted_user", "Lifted for Ali: Microphone mute",
            Notices::Success);
        row("unmute_mic", "refused", "", "too many admins", Notices::Failure);
        row("unmute_mic", "unanswered", "", unknown, Notices::Failure);
        row("kick", "accepted", "KICK error.admin_kicked_user", "Ali was removed from the room", Notices::Success);
        row("kick", "disconnected", "", "Ali hasn’t left the room yet. The app keeps trying.", Notices::Warning);
        // The ban is announced, he is told to go, and the message for the chat comes last, once he
        // has gone.
        row("ban_ip", "accepted", "BAN_IP KICK error.admin_banned_user", "The network of Ali is banned (for 5 minutes)",
            Notices::Success);
        // Sending him out doesn't depend on the ban, so KICK goes out although the service
        // refuses. Half of the order was carried out, which makes it a warning with a line for
        // each half.
        row("ban_device", "refused", "KICK",
            "Ali was removed from the room\nThe device couldn’t be banned: too many admins", Notices::Warning);
        // The same removal, but the second line leaves open whether the ban holds. BAN_DEVICE
        // isn't sent, because the ban isn't known to be in force.
        row("ban_device", "unanswered", "KICK",
            "Ali was removed from the room\n"
            "No answer came. Check in a moment whether the ban is in force.",
            Notices::Warning);
        row("ban_device", "disconnected", "",
            "Ali hasn’t left the room yet. The app keeps trying.\nThe device couldn’t be banned: too many admins",
            Notices::Warning);
        row("add_admin", "accepted", "admin_notification", "Ali has a new role: Admin", Notices::Success);
        row("add_admin", "refused", "", "The role wasn’t changed: too many admins", Notices::Failure);
        row("add_admin", "unanswered", "", unknown, Notices::Failure);
    }
    void tellsHowItWent()
    {
        QFETCH(QString, action);
        QFETCH(QString, outcome);
        AdminWorld world;
        // The menu offers unmute_mic just for somebody whose microphone is muted, so the mute has
        // to be there before the entry is chosen.
        if (action.startsWith("unmute"))
            world.room.mutes()->decide(ali, MuteStatus::kindsNamed("mic"), {.isOn = true});
        const auto menu = world.admin.openMenu(ali);
        world.dialogs.answers["RestrictionDialog"] = {"5"};
        world.dialogs.answers["ConfirmDialog"] = {true};
        const QJsonObject refusal{{"success", false}, {"error", "too many admins"}};
        if (outcome == "refused" || outcome == "disconnected") {
            for (const char *call : {"manage_mute.php", "manage_member.php", "ban_user.php"})
                world.replies[call] = refusal;
        }
        if (outcome == "disconnected")
            world.media().becomeReconnecting();
        // The service goes away after the menu has loaded. Any earlier, the permissions would get
        // no answer and there would be no entry to choose.
        world.isServiceAway = outcome == "unanswered";
        world.choose(*menu, action);
        if (outcome == "unanswered")
            world.clock.advance(4s); // he is told to go when the service has been asked for its record
        // Lets those who were told to go leave the room. In the disconnected rows he stays, which
        // is what brings "hasn’t left the room yet".
        if (outcome != "disconnected")
            world.letThemGo();
        world.clock.advance(8s); // the service is asked three times
        QTEST(world.told().join(u' '), "sent");
        QTEST(world.notices.text(), "notice");
        QTEST(world.notices.kind(), "kind");
    }

    // An order can be lost, but everybody sees who is still here.
    void nobodyReadsThatSomebodyHasGoneBeforeItIsSo()
    {
        for (const QString action : {"kick", "ban_device", "ban_ip"}) {
            AdminWorld world;
            // One of the three has its ban refused, to cover a removal that goes on alone.
            const bool isRefused = action == "ban_ip";
            if (isRefused)
                world.replies["ban_user.php"] = {{"success", false}, {"error", "forbidden"}};
            world.dialogs.answers["ConfirmDialog"] = {true};
            world.dialogs.answers["RestrictionDialog"] = {"0"};
            world.choose(*world.admin.openMenu(ali), action);
            // The order to leave goes out at once, before anything is known about his going.
            QCOMPARE(world.told().count("KICK"), 1);
            world.clock.advance(3s); // the others can learn that late that he has gone
            // Three seconds are still within the usual delay, so no warning yet. It has to be
            // there after eight, the three and the five that follow.
            QVERIFY(!world.notices.text().contains("hasn’t left"));
            world.clock.advance(5s);
            QVERIFY(world.notices.text().contains("Ali hasn’t left the room yet. The app keeps trying."));
            QCOMPARE(world.notices.kind(), Notices::Warning);
            // The message for the chat says that he was removed, so it must wait until he is
            // really gone.
            QVERIFY(!world.told().join(u' ').contains("error.admin"));
            world.letThemGo();
            // His going replaces the warning, however late it happens.
            QCOMPARE(world.notices.text(), "Ali was removed from the room");
            // The chat message names what was achieved. After a refused ban there is none, so the
            // order to leave remains the last thing sent.
            QCOMPARE(world.told().last(), isRefused          ? "KICK"
                                          : action == "kick" ? "error.admin_kicked_user"
                                                             : "error.admin_banned_user");
        }
    }

    // The service takes its time, and he is back before it has recorded the ban.
    void sendsWhoIsBannedOutAgain()
    {
        AdminWorld world;
        const auto menu = world.admin.openMenu(ali);
        world.dialogs.answers["RestrictionDialog"] = {"0"};
        const Eventual<> late;
        world.http.arrival = late;
        world.choose(*menu, "ban_device");
        // The request for the ban hangs while he is told to go, leaves and comes back in.
        world.clock.advance(5s);
        world.letThemGo();
        world.media().addParticipant(world.personAli());
        // Forgets the first order to leave, so that what is compared below was sent after the ban
        // was recorded.
        world.media().sent.clear();
        late.set();
        // The recorded ban brings a second KICK for the man who is back. The message for the chat
        // follows when he has left again.
        QCOMPARE(world.told().join(u' '), "BAN_DEVICE KICK");
        world.letThemGo();
        QCOMPARE(world.told().join(u' '), "BAN_DEVICE KICK error.admin_banned_user");
    }

    // The service gets what he has ordered, and he reads the result wherever he is.
    void goesOnWhenTheRoomIsLeft_data()
    {
        QTest::addColumn<QString>("call");
        QTest::addColumn<QString>("notice");
        // The tag of each row is also the id of the entry to choose; the test takes it from
        // currentDataTag().
        QTest::newRow("ban_device") << "ban_user.php" << "The device of Ali is banned (for 5 minutes)";
        QTest::newRow("mute_chat") << "manage_mute.php" << "Ali is muted: all chats (for 5 minutes)";
        QTest::newRow("add_admin") << "manage_member.php" << "Ali has a new role: Admin";
    }
    void goesOnWhenTheRoomIsLeft()
    {
        QFETCH(QString, call);
        AdminWorld world;
        // Answers are used up one after another, so there is one for each turn of the loop below.
        world.dialogs.answers["RestrictionDialog"] = {"5", "5"};
        // In the first turn the same account is still signed in when the answer comes, and its
        // user reads the result. In the second another account has taken its place, and that one
        // must see nothing of it.
        for (const bool isHisAccount : {true, false}) {
            world.changes.setAccount(7);
            world.addresses.setKitBaseOverride("https://room.example/kit"); // the room has a server of its own
            auto menu = world.admin.openMenu(ali);
            const Eventual<> late;
            world.http.arrival = late;
            world.choose(*menu, QTest::currentDataTag());
            // Neither the menu nor the room is there any more when the answer comes, so the order
            // may not lean on either.
            menu.reset();
            world.http.arrival.reset();
            world.room.leaveRoom();
            QVERIFY(world.notices.isBusy() && world.notices.isVisible());
            if (!isHisAccount)
                world.changes.setAccount(8);
            late.set();
            world.clock.advance(8s);
            // The host counts too: the order has to reach the server of the room that was left.
            const auto isIt = [&](const HttpRequest &request) {
                return request.address.host() == "room.example" && request.address.path().endsWith(call);
            };
            // The list of requests isn't emptied between the turns, hence one after the first and
            // two after the second. The order is thus sent once in each, whoever is signed in by
            // then.
            QCOMPARE(std::count_if(world.http.requests.begin(), world.http.requests.end(), isIt), isHisAccount ? 1 : 2);
            if (isHisAccount)
                QTEST(world.notices.text(), "notice");
            else
                QVERIFY(!world.notices.isVisible());
            // Goes back into the room with Ali in it, as the next turn starts from there.
            world.enter({world.personAli()});
        }
    }

    void doesNothingWithoutTheRightAnyMore()
    {
        AdminWorld world;
        const auto menu = world.admin.openMenu(ali);
        // No answer is laid ready, so the dialog stays open until answer() is called below. The
        // role changes in between.
        world.choose(*menu, "kick");
        world.room.localUser()->setRole(roles::member, {}); // while he is asked whether he is sure
        QCOMPARE(world.offered(*menu), QStringList());
        world.dialogs.answer("ConfirmDialog", true);
        // The right is checked again after the answer. A check made when the menu opened would let
        // this order through.
        QCOMPARE(world.told(), QStringList());
        QCOMPARE(world.notices.text(), "You may no longer remove Ali");

        // His order to leave isn't sent either when the service refuses the ban, so nobody keeps trying.
        world.room.localUser()->setRole(roles::root, allRights);
        world.choose(*world.admin.openMenu(ali), "ban_device");
        world.room.localUser()->setRole(roles::member, {});
        world.replies["ban_user.php"] = {{"success", false}, {"error", "too many admins"}};
        // As before, the right is lost while the dialog is open. This time the request does reach
        // the service, whose refusal is what the user reads.
        world.dialogs.answer("RestrictionDialog", "0");
        // Long enough for the warning that he hasn't left. The notice below holds the refusal
        // alone, which shows that nobody is waiting for him to go.
        world.clock.advance(8s);
        QCOMPARE(world.told(), QStringList());
        QCOMPARE(world.notices.text(), "too many admins");
    }

    void sendsTheEndOfWhatIsTimed_data()
    {
        QTest::addColumn<QString>("action");
        QTest::addColumn<QString>("minutes");
        // One restriction from each family, a mute and a ban, each with an end and without one.
        // Zero minutes stand for no end.
        for (const char *action : {"mute_all", "ban_ip"}) {
            QTest::addRow("%s for an hour", action) << action << "60";
            QTest::addRow("%s for ever", action) << action << "0";
        }
    }
    void sendsTheEndOfWhatIsTimed()
    {
        QFETCH(QString, action);
        QFETCH(QString, minutes);
        AdminWorld world;
        world.dialogs.answers["RestrictionDialog"] = {minutes};
        // The clock of the world doesn't move by itself, so the end can be worked out beforehand
        // and compared exactly.
        const QDateTime end = world.clock.now().addSecs(3600);
        world.choose(*world.admin.openMenu(ali), action);
        const QJsonObject command = world.sent("floor_control").first();
        const QJsonObject request = world.asked(action == "ban_ip" ? "ban_user.php" : "manage_mute.php");
        QCOMPARE(request["target_google_id"], "g2");
        QCOMPARE(request["target_identity"], ali);
        // Without an end the field is left out, not sent as 0. This goes for the message to the
        // room and for the request to the service alike.
        for (const QJsonObject &message : {command, request})
            QCOMPARE(message.contains("duration_minutes"), minutes != "0");
        const QString told = command["expires_at"].toString();
        QCOMPARE(told.isEmpty(), minutes == "0");
        QVERIFY(told.isEmpty() || told.endsWith(u'Z')); // times are sent in UTC
        // With 60 minutes the time sent is now plus 3600 seconds. Without an end both sides are
        // invalid times, which compare as equal.
        QCOMPARE(QDateTime::fromString(told, Qt::ISODate), minutes == "0" ? QDateTime() : end);
        // Muting everything includes private chats.
        if (action == "mute_all")
            QVERIFY(world.room.mutes()->of(ali).privateChat.isOn);
    }

    // He is banned for some minutes, and then without an end while the service is still busy with that.
    void bansForAsLongAsWasChosenLast()
    {
        AdminWorld world;
        const auto menu = world.admin.openMenu(ali);
        // The first two answers are for the bans chosen in a row, five minutes and then no end;
        // the third is for the ban whose answer gets lost further down.
        world.dialogs.answers["RestrictionDialog"] = {"5", "0", "0"};
        const Eventual<> late;
        world.http.arrival = late;
        world.choose(*menu, "ban_device");
        world.choose(*menu, "ban_device");
        world.http.arrival.reset();
        late.set();
        // The second ban is sent although the first was still under way, and it is the one without
        // a duration that counts in the end.
        QCOMPARE(world.calls.count("ban_user.php"), 2);
        QVERIFY(!world.asked("ban_user.php").contains("duration_minutes"));

        // After a lost answer the first ban doesn't pass for the second.
        world.letThemGo();
        world.media().addParticipant(world.personAli());
        // The service's record holds a ban with an end, while the one ordered below has none.
        const QJsonObject first{{"google_id", "g2"}, {"expires_at", "2100-01-01T00:00:00Z"}};
        world.replies["get_admin_dashboard"] = {{"success", true},
                                                {"bans", QJsonObject{{"device_bans", QJsonArray{first}}}}};
        // Keeps the former function in the capture, so that other requests are still answered as
        // usual and just the ban fails.
        world.http.answer = [answer = world.http.answer](const HttpRequest &request) {
            return request.address.path().endsWith("ban_user.php") ? ScriptedHttp::fail(Failure::Offline)
                                                                   : answer(request);
        };
        world.choose(*menu, "ban_device");
        world.letThemGo();
        // A ban is on record, but it ends and the ordered one doesn't. Taking it for his would
        // give a success, so the kind must be a warning.
        QCOMPARE(world.notices.kind(), Notices::Warning);
    }

    // Somebody else has just muted or banned him for five minutes, and then an answer is lost.
    void takesNoShorterOneForHis()
    {
        for (const QString action : {"mute_chat", "ban_device"}) {
            for (const QString minutes : {"5", "60", "0"}) {
                AdminWorld world;
                const QString end = world.clock.now().addSecs(5 * 60).toUTC().toString(Qt::ISODate);
                // One entry serves both lists below: the list of mutes needs mute_type, and the
                // list of bans finds him by google_id.
                const QJsonArray earlier{
                    QJsonObject{{"user_id", 2}, {"google_id", "g2"}, {"mute_type", "chat"}, {"expires_at", end}}};
                world.replies["get_admin_dashboard"] = {{"success", true},
                                                        {"mutes", QJsonObject{{"mutes", earlier}}},
                                                        {"bans", QJsonObject{{"device_bans", earlier}}}};
                world.http.answer = [answer = world.http.answer](const HttpRequest &request) {
                    // The order fails, but the question for the service's record still gets its
                    // reply, so the program can compare what is there with what was ordered.
                    const bool isOrder = request.address.path().endsWith(".php");
                    return isOrder ? ScriptedHttp::fail(Failure::Offline) : answer(request);
                };
                world.dialogs.answers["RestrictionDialog"] = {minutes};
                world.choose(*world.admin.openMenu(ali), action);
                world.letThemGo();
                world.clock.advance(8s);
                // The record ends in five minutes. That fits an order of five, so it passes as
                // done; for 60 minutes or no end it is too short, and success must not be claimed.
                QCOMPARE(world.notices.kind() == Notices::Success, minutes == "5");
            }
        }
    }

    // Staff can give themselves the microphone and lift their own mutes.
    void opensDoorsForTheUserHimself_data()
    {
        QTest::addColumn<int>("role");
        QTest::addColumn<int>("speakers");
        QTest::addColumn<QString>("open");
        // The stage of this test has two places. Joining the speakers takes somebody to join and a
        // free place, so grant_mic is open with one speaker, not with none or two. Lifting one's
        // own mute is open to root here, but not to an admin.
        QTest::newRow("member") << roles::member << 1 << "";
        QTest::newRow("admin, empty stage") << roles::admin << 0 << "transfer_mic";
        QTest::newRow("admin") << roles::admin << 1 << "grant_mic transfer_mic";
        QTest::newRow("admin, full stage") << roles::admin << 2 << "transfer_mic";
        QTest::newRow("root") << roles::root << 2 << "transfer_mic remove_mute";
    }
    void opensDoorsForTheUserHimself()
    {
        QFETCH(int, role);
        QFETCH(int, speakers);
        AdminWorld world(grantOf(role));
        const QString self = world.self.identity;
        world.room.mutes()->setOwn(MuteStatus::kindsNamed("chat"), {.isOn = true});
        FloorState state;
        // Takes the first so many of the two: none, Omar, or both, which fills the stage.
        state.speakers = QStringList{omar, ali}.mid(0, speakers);
        state.queue = QStringList{self};
        state.maxTalkers = 2;
        world.room.floor()->applyFloorState(state);
        QStringList open;
        for (const char *door : {"grant_mic", "transfer_mic", "remove_mute"}) {
            if (world.openers.offers(door, {{"identity", self}, {"type", "chat"}}))
                open << door;
        }
        QTEST(open.join(u' '), "open");
        // Just his chat is muted, so there is no mute of the microphone to lift, whatever his
        // role.
        QVERIFY(!world.openers.offers("remove_mute", {{"identity", self}, {"type", "mic"}}));
        if (role == roles::root) {
            world.openers.open("remove_mute", {{"identity", self}, {"type", "chat"}});
            // Opening this door does the work itself, without a question in between.
            QVERIFY(!world.room.mutes()->localChatMuted());
        }
    }

    void nothingIsSentWithoutASession()
    {
        AdminWorld world;
        // A join that never took place has no session to give. The calls are built on it, while
        // the actions get the session of the world's room, so the session is missing just where
        // the service would be asked.
        RoomJoin nobody;
        const ModerationCalls calls(world.api, nobody);
        MemberActions actions(world.ui, world.room.session(), calls);
        world.dialogs.answers["RestrictionDialog"] = {"0"};
        actions.banParticipant({world.room.session(), ali}, BanKind::Ip);
        // Not even the order to leave goes out, unlike after a ban that the service refuses.
        QCOMPARE(world.told(), QStringList());
        QCOMPARE(world.notices.text(), world.texts.text("error.no_session"));
    }

    void changesTheStage_data()
    {
        QTest::addColumn<QString>("entry");
        QTest::addColumn<QString>("asked");
        QTest::addColumn<QString>("sent");
        // Giving takes the microphone from the present speaker before Ali gets it; sharing leaves
        // the speaker alone. "asked" is the action in the request to the service, and "sent" is
        // what the room hears.
        QTest::newRow("give") << "give_mic_user" << "transfer_mic" << "REVOKE_MIC GRANT_MIC error.mic_transferred";
        QTest::newRow("share") << "shared_talk_user" << "grant_speaker" << "GRANT_MIC error.shared_talk_granted";
        QTest::newRow("remove") << "remove_from_queue" << "remove_from_queue" << "REMOVE_FROM_QUEUE";
    }
    void changesTheStage()
    {
        QFETCH(QString, entry);
        AdminWorld world;
        const auto stage = [](const QStringList &speakers, const QStringList &queue) {
            return QJsonObject{{"speakers", QJsonArray::fromStringList(speakers)},
                               {"queue", QJsonArray::fromStringList(queue)},
                               {"maxTalkers", 3}};
        };
        world.replies["floor"] = stage({omar}, {ali});
        // The stage has to be known before the menu is used, since these entries depend on Ali
        // waiting and Omar speaking.
        world.room.floor()->refreshFloorState();
        const auto menu = world.admin.openMenu(ali);
        world.media().sent.clear();

        world.isServiceAway = true;
        world.choose(*menu, entry);
        // The room hears of a change after the service has confirmed it, so nothing goes out while
        // it is away.
        QCOMPARE(world.told(), QStringList());
        QCOMPARE(world.notices.text(), world.texts.text("error.outcome_unknown"));

        world.isServiceAway = false;
        // The same entry of the same menu works again once the service is back: a lost answer
        // doesn't block a second try.
        world.choose(*menu, entry);
        QTEST(world.told().join(u' '), "sent");
        QStringList questions;
        for (const HttpRequest &request : std::as_const(world.http.requests))
            questions << QUrlQuery(request.address).queryItemValue("action");
        QFETCH(QString, asked);
        QVERIFY(questions.contains(asked));
    }

    // After a lost answer, the stage may have changed or not. So the program asks for its state.
    void looksAtTheStageAfterALostAnswer()
    {
        // Either the service made the change and its answer was lost, or the order never took
        // effect. The program can't tell the two apart until it asks for the stage.
        for (const bool isDone : {true, false}) {
            AdminWorld world;
            const QString speaker = isDone ? ali : omar;
            world.replies["floor"] = {{"speakers", QJsonArray{omar}}, {"queue", QJsonArray{ali}}, {"maxTalkers", 3}};
            world.room.floor()->refreshFloorState();
            const auto menu = world.admin.openMenu(ali);
            world.media().sent.clear();
            world.http.answer = [&, answer = world.http.answer](const HttpRequest &request) {
                if (QUrlQuery(request.address).queryItemValue("action") != "transfer_mic")
                    return answer(request);
                // Changes the stage at the very moment of the order and then lets the answer fail.
                // With Omar as the speaker, the state stays as it was.
                world.replies["floor"]["speakers"] = QJsonArray{speaker};
                return ScriptedHttp::fail(Failure::Offline);
            };
            world.choose(*menu, "give_mic_user");
            // When the stage turns out to have changed, the room hears the same as after a proper
            // answer, and the user gets no notice. Otherwise nothing is sent and he reads that the
            // stage is unchanged.
            QCOMPARE(world.told().join(u' '), isDone ? "REVOKE_MIC GRANT_MIC error.mic_transferred" : "");
            QCOMPARE(world.notices.text(), isDone ? QString() : world.texts.text("admin.stage_unchanged"));
        }
    }

    // He leaves the room before the service has answered.
    void readsWhatBecameOfHisOrderAboutTheStage()
    {
        AdminWorld world;
        world.replies["floor"] = {{"speakers", QJsonArray{omar}}, {"queue", QJsonArray{ali}}};
        world.room.floor()->refreshFloorState();
        auto menu = world.admin.openMenu(ali);
        // Set after the menu has been opened, so the refusal meets the order and not the stage
        // loaded above.
        world.replies["floor"] = {{"error", "forbidden"}};
        const Eventual<> late;
        world.http.arrival = late;
        world.choose(*menu, "give_mic_user");
        // The menu and the room both go while the order is under way; the notice has to come all
        // the same.
        menu.reset();
        world.room.leaveRoom();
        late.set();
        QCOMPARE(world.notices.text(), world.texts.text("admin.stage_unchanged"));
    }

    void givesTimeToWhoSpeaksAlone()
    {
        AdminWorld world;
        FloorState state;
        state.speakers = QStringList{ali};
        world.room.floor()->applyFloorState(state);
        // Speaking time is given to somebody who can be heard, so he needs a microphone track as
        // well as his place on the stage.
        world.media().addTrack(ali, {.sid = "mic", .source = MediaTrack::Microphone});
        const SpeakingTime &time = *world.room.speakingTime();
        // The clock stands still during this test, so the seconds left can be compared exactly.
        const int whole = time.speakingSecondsLeft(ali);
        QVERIFY(whole > 0);
        const auto menu = world.admin.openMenu(ali);
        world.choose(*menu, "extend_60s");
        QCOMPARE(time.speakingSecondsLeft(ali), whole + 60);
        world.choose(*menu, "renew_talk_time");
        // Renewing sets the time back to the whole and drops the 60 seconds added before; it
        // doesn't add another whole.
        QCOMPARE(time.speakingSecondsLeft(ali), whole);
        world.choose(*menu, "open_time");
        QCOMPARE(time.speakingSecondsLeft(ali), SpeakingTime::unlimited);
        // With unlimited time there is nothing to renew, so that entry goes away, while extending
        // stays on offer.
        QVERIFY(world.offered(*menu).contains("extend_60s") && !world.offered(*menu).contains("renew_talk_time"));
    }

    void showsHowSomebodyIsConnected()
    {
        AdminWorld world;
        const auto menu = world.admin.openMenu(ali);
        // Looks at the newest dialog at each call, so it can be used again after another choice.
        const auto valuesShown = [&] {
            QStringList values;
            for (const QVariant &row : world.dialogs.latest["rows"].toList())
                values << row.toMap()["value"].toString();
            return values.join(u'|');
        };
        world.replies["get_user_info.php"] = {{"success", true}, {"user_info", QJsonObject{{"display_name", ""}}}};
        world.choose(*menu, "user_info");
        QCOMPARE(world.dialogs.open, QStringList{"ConnectionInfoDialog"});
        // An empty name and missing fields still give four rows, each with words in place of its
        // value.
        QCOMPARE(valuesShown(), "Unknown|Not available|Not available|Unknown");
        QCOMPARE(world.dialogs.latest["name"], "Ali");
        QCOMPARE(world.dialogs.latest["copied"].toString().count(u'\n'), 4);

        // A number where a text belongs makes the whole reply unreadable, so the user gets a
        // notice instead of half the details.
        world.replies["get_user_info.php"] = {{"success", true}, {"user_info", QJsonObject{{"country", 5}}}};
        world.choose(*menu, "user_info");
        QVERIFY(world.notices.text().startsWith("The details couldn’t be read"));

        world.replies["get_user_info.php"] = {{"success", false}, {"message", "Ali stands above you"}};
        world.choose(*menu, "user_info");
        QCOMPARE(world.notices.text(), "Ali stands above you");

        // When the user closes the dialog while it loads, the answer isn't shown later.
        const Eventual<> late;
        world.http.arrival = late;
        world.notices.hide();
        // An answer without a value stands for closing the dialog.
        world.dialogs.answers["LoadingDialog"] = {std::nullopt};
        world.choose(*menu, "user_info");
        // Counted after the loading dialog has been shown, so one more would have to come from the
        // late answer. The notice was hidden before for the same reason.
        const qsizetype shown = world.dialogs.shown.size();
        late.set();
        QCOMPARE(world.dialogs.shown.size(), shown);
        QVERIFY(!world.notices.isVisible());
    }
};

// Runs with a QCoreApplication, so no display is needed. The moc file has to be included below
// because the class with Q_OBJECT is declared in a source file.
QTEST_GUILESS_MAIN(AdminTest)
#include "test_admin.moc"
