// What staff read and see when answers are lost, and when two of them change the same thing. The peer is the stand-in
// service, so that the test can ask it afterwards what it has stored.
#include "StaffTrials.h"
#include "base/Assets.h"

#include <QTest>

using enum Permission;

// Makes staff changes while the service's answers get lost, and compares the message, the screen
// and what the service has stored. tellWhatTheServiceHas() runs each change from changes() with
// each fault from lostAnswers(); loseNothingOfEachOther() has two staff members work from lists
// and forms that they opened before the other one saved. isOver() decides when a change has
// settled, and it also takes somebody who was thrown out off the scripted connection.
class LostAnswersTest : public QObject, StaffTrials
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }
    void init() { begin(); }
    void cleanup() { QCOMPARE(service.problems(), QJsonArray()); }

    // In the end the message to the user, his screen and the service must agree.
    void tellWhatTheServiceHas_data()
    {
        QTest::addColumn<int>("change"); // of all
        QTest::addColumn<QJsonObject>("fault");
        QTest::addColumn<QString>("notice"); // nothing: it was done after all
        const QString nothing = "The connection failed, and nothing was done. Please try again.";
        for (int change = 0; change < changes().size(); ++change) {
            for (const LostAnswer &answer : lostAnswers()) {
                // A row expects no notice where the change was done in spite of the lost answer,
                // the reason where there is one, and the general text otherwise.
                const QString notice = answer.isDone ? QString() : answer.reason.isEmpty() ? nothing : answer.reason;
                QTest::addRow("%s: %s", changes()[change].name, answer.name) << change << answer.fault << notice;
            }
        }
    }
    void tellWhatTheServiceHas()
    {
        QFETCH(int, change);
        QFETCH(QJsonObject, fault);
        QFETCH(QString, notice);
        const Change &tried = changes()[change];
        StaffMember &omar = *this->omar;
        if (tried.prepare)
            tried.prepare(*this);
        // If the service had it already, the check afterwards would prove nothing.
        QVERIFY(!tried.holds(*this));
        // The fault is set after prepare(), which could run into it otherwise.
        fault.insert("endpoint", tried.call);
        service.control("POST", "faults", fault);
        tried.act(*this);
        QTRY_VERIFY(isOver());
        // From here on the service must answer, because holds() and opening the tab again ask it.
        service.control("DELETE", "faults");

        QCOMPARE(tried.holds(*this), notice.isEmpty());
        const QString told = omar.notices.text();
        const bool hasFailed = omar.notices.kind() == Notices::Failure || omar.notices.kind() == Notices::Warning;
        QVERIFY2(hasFailed != notice.isEmpty(), qPrintable(told));
        // Whether a log was cleared or a picture replaced can't be told by looking. And who wasn't banned is out, though.
        const bool isElse =
            told.contains("No answer came") || told.contains("removed from the room\nThe device couldn’t");
        // An empty notice is contained in any text, so this checks just the rows that expect one.
        QVERIFY2(told.contains(notice) || isElse, qPrintable(told));
        // A form whose saving failed still has what the user entered, so it can't equal a freshly
        // loaded one.
        if (!omar.panel || (tried.isForm && hasFailed))
            return;
        const QString seen = omar.screen();
        omar.open(omar.panel->openTab());
        QCOMPARE(seen, omar.screen());
    }

    // Each of them opened the panel before the other one saved.
    void loseNothingOfEachOther()
    {
        StaffMember james(service, "james");
        StaffMember &omar = *this->omar;
        const auto change = [](QObject &form, const std::function<void(RoomSettings &)> &edit) {
            auto settings = form.property("settings").value<RoomSettings>();
            edit(settings);
            form.setProperty("settings", QVariant::fromValue(settings));
            qobject_cast<RoomSettingsForm *>(&form)->save();
        };
        QObject &his = omar.open("settings"), &hers = james.open("settings");
        change(his, [](RoomSettings &settings) { settings.roomLocked = true; });
        // This form was opened while the room was unlocked. Were it sent as it stands, it would
        // unlock the room again.
        change(hers, [](RoomSettings &settings) { settings.welcomeMessage = "Hello"; });
        change(his, [](RoomSettings &settings) { settings.cameraMode = 2; });
        const QJsonValue settings = ask("get_room_settings")["settings"];
        QCOMPARE(settings["room_locked"], true);
        QCOMPARE(settings["welcome_message"], "Hello");
        QCOMPARE(settings["camera_mode"], 2);

        const QString salman = "سلمان القحطاني";
        const Permissions before = defaultPermissionMask(roles::admin);
        omar.open("members");
        james.open("members");
        const auto giveRights = [&](StaffMember &staff, Permissions rights) {
            staff.dialogs.answers["RecordSheet"] = {"edit_permissions"};
            staff.dialogs.answers["PermissionEditorDialog"] = {rights.toInt()};
            staff.chooseOnScreen("", salman);
        };
        giveRights(omar, before & ~Permissions(CanKick));
        // This answer still has CanKick, which Omar has just taken away. It must stay away, as
        // James has changed nothing but CanBan.
        giveRights(james, before & ~Permissions(CanBan));
        QCOMPARE(member(salman)["permissions"].toInt(), (before & ~(CanKick | CanBan)).toInt());

        ask("/kit/manage_mute.php",
            {{"action", "add"}, {"mute_type", "chat"}, {"target_identity", camille}, {"target_name", "B64:QQ=="}});
        omar.open("mutes");
        james.open("mutes");
        omar.dialogs.answers["EditMuteTypeDialog"] = {"mic"};
        omar.chooseOnScreen("edit", "A");
        QCOMPARE(omar.told(camille), "UNMUTE_CHAT MUTE_MIC");
        const QString &sender = omar.room.localUser()->localIdentity();
        // James's program takes the commands as if they came from the room, so their sender is put
        // there first, with his role.
        james.media().addParticipant({.identity = sender, .name = "Omar", .metadata = metadataOf(roles::root)});
        for (const QJsonObject &command : omar.sent("floor_control"))
            james.media().receive(command, {}, sender);
        james.chooseOnScreen("remove", "A");
        QCOMPARE(service.control("GET", "moderation")["mutes"].toArray().size(), 0);
        QVERIFY(!james.room.mutes()->of(camille).isAny());
        // The list James sees was opened with a chat mute. What he lifts must be the mute as it is
        // now, on the microphone.
        QVERIFY(james.told(camille).endsWith("UNMUTE_MIC"));
    }

private:
    bool isOver()
    {
        // The media connection is scripted here, so the one who is told to go has to be taken out
        // by hand, or she would stay in the room for good.
        if (omar->told(camille).contains("KICK") && omar->room.session().connection().find(camille))
            omar->media().removeParticipant(camille, true);
        const bool isQuiet = omar->staysQuiet();
        const auto *changes = qobject_cast<RoomSettingsForm *>(omar->panel ? omar->panel->content() : nullptr);
        const auto *songs = qobject_cast<RoomSongList *>(omar->panel ? omar->panel->content() : nullptr);
        const bool isUploading = (changes && changes->isUploading()) || (songs && songs->isUploading());
        return !isUploading && isQuiet;
    }
};

QTEST_MAIN(LostAnswersTest)
#include "test_lost_answers.moc"
