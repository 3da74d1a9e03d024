// What staff may do to somebody, what is sent when they do it, and what they are told.
#include "AdminWorld.h"
#include "admin/ConnectionInfo.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QSignalSpy>
#include <QTest>
#include <QUrlQuery>

using namespace std::chrono_literals;

class AdminTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void offersWhatTheRolesAllow_data()
    {
        QTest::addColumn<QJsonObject>("grant");
        QTest::addColumn<int>("target");
        QTest::addColumn<QString>("offered");
        const QString info = "user_info ", sendAway = "kick ban_device ban_ip ";
        const QString mutes = "mute_all mute_mic mute_chat mute_private mute_camera ";
        const QString common = info + sendAway + mutes;
        const auto row = [](const char *name, const QJsonObject &grant, int target, const QString &offered) {
            QTest::newRow(name) << grant << target << offered.trimmed();
        };
        row("visitor", {{"tp", 0}}, 0, "");
        row("member", {{"tp", 1}}, 0, "");
        row("member with a right of staff", {{"tp", 1}, {"member_permissions", 0x40}}, 0, "");
        row("admin on a visitor", {{"tp", 2}}, 0, common + "add_member");
        row("admin on an admin", {{"tp", 2}}, 2, common);
        row("female admin", {{"tp", 3}}, 0, common + "add_member");
        row("admin who may do nothing", {{"tp", 2}, {"member_permissions", 0}}, 1, "");
        row("admin who may only look", {{"tp", 2}, {"member_permissions", 0x8}}, 1, info);
        row("admin who may only send out", {{"tp", 2}, {"member_permissions", 0x10}}, 1, "kick");
        row("admin who may only ban", {{"tp", 2}, {"member_permissions", 0x20}}, 1, "ban_device ban_ip");
        row("admin who may only mute", {{"tp", 2}, {"member_permissions", 0x40}}, 1, mutes);
        row("admin who may only add members", {{"tp", 2}, {"member_permissions", 0x200}}, 1, "add_member");
        row("blue supervisor", {{"tp", 4}}, 0, common + "add_member");
        row("blue supervisor with too large a mask", {{"tp", 4}, {"member_permissions", 0x7FFFFFFF}}, 0,
            common + "add_member");
        row("green supervisor with all of his", {{"tp", 5}, {"member_permissions", 0x7FFFFFFF}}, 0,
            common + "add_member add_blue_admin");
        row("green supervisor on an admin", {{"tp", 5}, {"member_permissions", 0x7FFFFFFF}}, 2,
            common + "demote_member change_blue_admin");
        row("root on a member", {{"tp", 9}}, 1,
            common + "add_member add_admin add_female_admin add_blue_admin add_super_admin");
        row("root on an admin", {{"tp", 9}}, 2,
            common + "demote_member change_female_admin change_blue_admin change_super_admin");
        row("root on a blue supervisor", {{"tp", 9}}, 4,
            common + "demote_member change_admin change_female_admin change_super_admin");
        row("root on a master", {{"tp", 9}}, 10, common);
        row("master whose mask is small", {{"is_master", true}, {"member_permissions", 0x40}}, 2,
            common + "demote_member change_female_admin change_blue_admin change_super_admin");
    }
    void offersWhatTheRolesAllow()
    {
        QFETCH(QJsonObject, grant);
        QFETCH(int, target);
        AdminWorld world(grant, target);
        QTEST(world.offered(*world.admin.openMenu(ali)).join(u' '), "offered");
    }

    void offersNothingThatTheServiceDoesNotGrant_data()
    {
        QTest::addColumn<QJsonObject>("reply");
        QTest::newRow("nothing") << QJsonObject{{"success", true}, {"permissions", QJsonObject()}};
        QTest::newRow("no success") << QJsonObject{{"permissions", QJsonObject{{"can_kick", true}}}};
        QTest::newRow("not a truth value")
            << QJsonObject{{"success", true}, {"permissions", QJsonObject{{"can_kick", true}, {"can_ban_ip", 1}}}};
    }
    void offersNothingThatTheServiceDoesNotGrant()
    {
        QFETCH(QJsonObject, reply);
        AdminWorld world;
        world.replies["get_admin_permissions"] = reply;
        QCOMPARE(world.offered(*world.admin.openMenu(ali)), QStringList());
    }

    void followsWhatHappensWhileItIsOpen()
    {
        AdminWorld world;
        const Eventual<> late;
        world.http.arrival = late;
        const auto menu = world.admin.openMenu(ali);
        QSignalSpy changed(menu.get(), &MemberMenu::changed);
        QCOMPARE(world.offered(*menu), QStringList());
        QVERIFY(menu->isLoading() && !menu->canOfferPrivateChat());
        world.http.arrival.reset();
        late.set();
        QCOMPARE(changed.size(), 1);
        QVERIFY(!menu->isLoading() && menu->canOfferPrivateChat());
        QVERIFY(world.offered(*menu).contains("mute_mic"));

        // Another staff member has muted him meanwhile.
        world.media().receive({{"type", "floor_control"}, {"action", "MUTE_MIC"}, {"target", ali}}, {}, omar);
        QVERIFY(world.offered(*menu).contains("unmute_mic") && world.offered(*menu).contains("unmute_all"));
        world.media().change(ali, [](MediaParticipant &one) { one.metadata.replace("1", "2"); }); // his role
        QVERIFY(world.offered(*menu).contains("demote_member"));
        QCOMPARE(world.asked("get_admin_permissions")["target_tp"].toInt(), 2);
    }

    void offersWhatFitsTheStage_data()
    {
        QTest::addColumn<QStringList>("speakers");
        QTest::addColumn<bool>("waits");
        QTest::addColumn<int>("maxTalkers");
        QTest::addColumn<int>("rights");
        QTest::addColumn<QString>("offered");
        const QStringList two{omar, "user_4_77"}, withOthers{ali, omar};
        const int grant = 0x80, revoke = 0x100, both = grant | revoke;
        QTest::newRow("neither speaks nor waits") << QStringList{omar} << false << 5 << both << "";
        QTest::newRow("waits for an empty stage")
            << QStringList() << true << 5 << both << "give_mic_user remove_from_queue";
        QTest::newRow("waits") << two << true << 3 << both << "shared_talk_user give_mic_user remove_from_queue";
        QTest::newRow("waits, and can only be silenced") << two << true << 3 << revoke << "";
        QTest::newRow("waits for a full stage") << two << true << 2 << both << "give_mic_user remove_from_queue";
        QTest::newRow("speaks with others") << withOthers << false << 5 << both << "stop_mic";
        QTest::newRow("speaks, and can't be silenced") << withOthers << false << 5 << grant << "";
        QTest::newRow("speaks, and isn't heard yet") << QStringList{ali} << false << 5 << both << "stop_mic";
    }
    void offersWhatFitsTheStage()
    {
        QFETCH(QStringList, speakers);
        QFETCH(bool, waits);
        QFETCH(int, maxTalkers);
        QFETCH(int, rights);
        // The user also has the right to see how somebody is connected.
        AdminWorld world({{"tp", 2}, {"member_permissions", rights | 0x8}});
        FloorState state;
        state.speakers = speakers;
        state.queue = waits ? QStringList{ali} : QStringList();
        state.maxTalkers = maxTalkers;
        world.room.floor()->applyFloorState(state);
        const auto menu = world.admin.openMenu(ali);
        QStringList ids = world.offered(*menu);
        QCOMPARE(ids.takeFirst(), "user_info");
        QTEST(ids.join(u' '), "offered");
    }

    void tellsHowItWent_data()
    {
        QTest::addColumn<QString>("action");
        QTest::addColumn<QString>("outcome");
        QTest::addColumn<QString>("sent");
        QTest::addColumn<QString>("notice");
        QTest::addColumn<Notices::Kind>("kind");
        const char *unknown = "The connection broke, so it isn’t known whether it was done. Look again once it’s back.";
        const auto row = [](const char *action, const char *outcome, const char *sent, const char *notice,
                            Notices::Kind kind) {
            QTest::addRow("%s %s", action, outcome) << action << outcome << sent << notice << kind;
        };
        // "disconnected" means that the service refuses, and that the others in the room can't be reached either.
        row("mute_chat", "accepted", "MUTE_CHAT error.admin_muted_user", "Ali is muted: public chat (for 5 minutes)",
            Notices::Success);
        row("mute_chat", "refused", "", "too many admins", Notices::Failure);
        row("mute_chat", "unanswered", "", unknown, Notices::Failure);
        row("unmute_mic", "accepted", "UNMUTE_MIC error.admin_unmuted_user", "Lifted for Ali: Microphone mute",
            Notices::Success);
        row("unmute_mic", "refused", "", "too many admins", Notices::Failure);
        row("unmute_mic", "unanswered", "", unknown, Notices::Failure);
        row("kick", "accepted", "KICK error.admin_kicked_user", "Ali was removed from the room", Notices::Success);
        row("kick", "disconnected", "", "The connection failed, and nothing was done. Please try again.",
            Notices::Failure);
        row("ban_ip", "accepted", "BAN_IP KICK error.admin_banned_user", "The network of Ali is banned (for 5 minutes)",
            Notices::Success);
        row("ban_device", "refused", "BAN_DEVICE KICK",
            "Ali was removed from the room, but the service didn’t confirm the ban (for 5 minutes)", Notices::Warning);
        row("ban_device", "unanswered", "BAN_DEVICE KICK",
            "Ali was removed from the room, but the service didn’t confirm the ban (for 5 minutes)", Notices::Warning);
        row("ban_device", "disconnected", "", "too many admins", Notices::Failure);
        row("add_admin", "accepted", "admin_notification", "Ali has a new role: Admin", Notices::Success);
        row("add_admin", "refused", "", "The role wasn’t changed: too many admins", Notices::Failure);
        row("add_admin", "unanswered", "", unknown, Notices::Failure);
    }
    void tellsHowItWent()
    {
        QFETCH(QString, action);
        QFETCH(QString, outcome);
        AdminWorld world;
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
        world.isServiceAway = outcome == "unanswered";
        world.choose(*menu, action);
        world.clock.advance(5s); // the service is asked three times
        QTEST(world.told().join(u' '), "sent");
        QTEST(world.notices.text(), "notice");
        QTEST(world.notices.kind(), "kind");
    }

    void doesNothingWithoutTheRightAnyMore()
    {
        AdminWorld world;
        const auto menu = world.admin.openMenu(ali);
        world.choose(*menu, "kick");
        world.room.localUser()->setRole(1, {}); // while he is asked whether he is sure
        QCOMPARE(world.offered(*menu), QStringList());
        world.dialogs.answer("ConfirmDialog", true);
        QCOMPARE(world.told(), QStringList());
        QCOMPARE(world.notices.text(), "You may no longer remove Ali");
    }

    void sendsTheEndOfWhatIsTimed_data()
    {
        QTest::addColumn<QString>("action");
        QTest::addColumn<QString>("minutes");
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
        const QDateTime end = world.clock.now().addSecs(3600);
        world.choose(*world.admin.openMenu(ali), action);
        const QJsonObject command = world.sent("floor_control").first();
        const QJsonObject request = world.asked(action == "ban_ip" ? "ban_user.php" : "manage_mute.php");
        QCOMPARE(request["target_google_id"], "g2");
        QCOMPARE(request["target_identity"], ali);
        for (const QJsonObject &message : {command, request})
            QCOMPARE(message.contains("duration_minutes"), minutes != "0");
        const QString told = command["expires_at"].toString();
        QCOMPARE(told.isEmpty(), minutes == "0");
        QVERIFY(told.isEmpty() || told.endsWith(u'Z')); // times are sent in UTC
        QCOMPARE(QDateTime::fromString(told, Qt::ISODate), minutes == "0" ? QDateTime() : end);
        if (action == "mute_all")
            QVERIFY(world.room.mutes()->of(ali).privateChat.isOn);
    }

    // Staff can give themselves the microphone and lift their own mutes.
    void opensDoorsForTheUserHimself_data()
    {
        QTest::addColumn<int>("role");
        QTest::addColumn<int>("speakers");
        QTest::addColumn<QString>("open");
        QTest::newRow("member") << 1 << 1 << "";
        QTest::newRow("admin, empty stage") << 2 << 0 << "transfer_mic";
        QTest::newRow("admin") << 2 << 1 << "grant_mic transfer_mic";
        QTest::newRow("admin, full stage") << 2 << 2 << "transfer_mic";
        QTest::newRow("root") << 9 << 2 << "transfer_mic remove_mute";
    }
    void opensDoorsForTheUserHimself()
    {
        QFETCH(int, role);
        QFETCH(int, speakers);
        AdminWorld world({{"tp", role}});
        const QString self = world.self.identity;
        world.room.mutes()->setOwn(MuteStatus::kindsNamed("chat"), {.isOn = true});
        FloorState state;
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
        QVERIFY(!world.openers.offers("remove_mute", {{"identity", self}, {"type", "mic"}}));
        if (role == 9) {
            world.openers.open("remove_mute", {{"identity", self}, {"type", "chat"}});
            QVERIFY(!world.room.mutes()->localChatMuted());
        }
    }

    void nothingIsSentWithoutASession()
    {
        AdminWorld world;
        RoomJoin nobody;
        const ModerationCalls calls(world.api, nobody);
        MemberActions actions(world.ui, world.room.session(), calls);
        world.dialogs.answers["RestrictionDialog"] = {"0"};
        actions.banParticipant({world.room.session(), ali}, BanKind::Ip);
        QCOMPARE(world.told(), QStringList());
        QCOMPARE(world.notices.text(), world.texts.text("error.no_session"));
    }

    void changesTheStage_data()
    {
        QTest::addColumn<QString>("entry");
        QTest::addColumn<QString>("asked");
        QTest::addColumn<QString>("sent");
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
        world.room.floor()->refreshFloorState();
        const auto menu = world.admin.openMenu(ali);
        world.media().sent.clear();

        world.isServiceAway = true;
        world.choose(*menu, entry);
        QCOMPARE(world.told(), QStringList());
        QCOMPARE(world.notices.text(), world.texts.text("error.outcome_unknown"));

        world.isServiceAway = false;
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
                world.replies["floor"]["speakers"] = QJsonArray{speaker};
                return ScriptedHttp::fail(Failure::Offline);
            };
            world.choose(*menu, "give_mic_user");
            QCOMPARE(world.told().join(u' '), isDone ? "REVOKE_MIC GRANT_MIC error.mic_transferred" : "");
            QCOMPARE(world.notices.text(), isDone ? QString() : world.texts.text("admin.stage_unchanged"));
        }
    }

    void givesTimeToWhoSpeaksAlone()
    {
        AdminWorld world;
        FloorState state;
        state.speakers = QStringList{ali};
        world.room.floor()->applyFloorState(state);
        world.media().addTrack(ali, {.sid = "mic", .source = MediaTrack::Microphone});
        const SpeakingTime &time = *world.room.speakingTime();
        const int whole = time.speakingSecondsLeft(ali);
        QVERIFY(whole > 0);
        const auto menu = world.admin.openMenu(ali);
        world.choose(*menu, "extend_60s");
        QCOMPARE(time.speakingSecondsLeft(ali), whole + 60);
        world.choose(*menu, "renew_talk_time");
        QCOMPARE(time.speakingSecondsLeft(ali), whole);
        world.choose(*menu, "open_time");
        QCOMPARE(time.speakingSecondsLeft(ali), SpeakingTime::unlimited);
        QVERIFY(world.offered(*menu).contains("extend_60s") && !world.offered(*menu).contains("renew_talk_time"));
    }

    void showsHowSomebodyIsConnected()
    {
        AdminWorld world;
        const auto menu = world.admin.openMenu(ali);
        const auto valuesShown = [&] {
            QStringList values;
            for (const QVariant &row : world.dialogs.latest["rows"].toList())
                values << row.toMap()["value"].toString();
            return values.join(u'|');
        };
        world.replies["get_user_info.php"] = {{"success", true}, {"user_info", QJsonObject{{"display_name", ""}}}};
        world.choose(*menu, "user_info");
        QCOMPARE(world.dialogs.open, QStringList{"ConnectionInfoDialog"});
        QCOMPARE(valuesShown(), "Unknown|Not available|Not available|Unknown");
        QCOMPARE(world.dialogs.latest["name"], "Ali");
        QCOMPARE(world.dialogs.latest["copied"].toString().count(u'\n'), 4);

        world.replies["get_user_info.php"] = {{"success", true}, {"user_info", QJsonObject{{"country", 5}}}};
        world.choose(*menu, "user_info");
        QVERIFY(world.notices.text().startsWith("The details couldn’t be read"));

        // When the user closes the dialog while it loads, the answer isn't shown later.
        const Eventual<> late;
        world.http.arrival = late;
        world.notices.hide();
        world.dialogs.answers["LoadingDialog"] = {std::nullopt};
        world.choose(*menu, "user_info");
        const qsizetype shown = world.dialogs.shown.size();
        late.set();
        QCOMPARE(world.dialogs.shown.size(), shown);
        QVERIFY(!world.notices.isVisible());
    }
};

QTEST_GUILESS_MAIN(AdminTest)
#include "test_admin.moc"
