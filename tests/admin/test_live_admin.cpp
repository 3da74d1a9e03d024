// Staff and a member, each with a program of his own, over the real media engine and the stand-in service.
#include "LiveStaff.h"
#include "admin/AdminPanel.h"
#include "admin/AdminPanelDoor.h"
#include "admin/RoomSettingsForm.h"
#include "base/Assets.h"
#include "chat/LiveWriter.h"
#include "platform/media/MediaEngine.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"
#include "ui/CardRows.h"

#include <QTest>

using namespace std::chrono_literals;

// Checks that what a staff member does in his program takes effect in the program of the member
// concerned. Both are connected through the same service and media engine. The staff member and
// his panel door live for the whole run, while init() makes a new member for each test and
// cleanup() removes him, so a ban or mute left in the service reaches the next test. Tests act
// through choose() on the member's card or through chooseInPanel(), and wait with QTRY checks,
// because the results arrive over connections.
class LiveAdminTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        m_service.changeRoom(LivePerson::roomNumber, {{"staff", QJsonObject{{"omar", roles::root}}}});
        m_staff = std::make_unique<LiveStaff>(m_service, m_engine->rooms(), "omar");
        m_adminPanelDoor = std::make_unique<AdminPanelDoor>(m_staff->ui, m_staff->api, m_staff->room, m_files);
        QVERIFY(m_staff->enter("Omar"));
    }

    void init()
    {
        m_member = std::make_unique<LiveWriter>(m_service, m_engine->rooms(), "camille");
        QVERIFY(m_member->enter("Camille"));
        // The member is in before the staff member's program knows of him, and choose() acts on
        // his card there.
        QTRY_VERIFY(m_staff->room.participants()->find(m_member->identity()));
    }
    void cleanup() { m_member.reset(); }
    void cleanupTestCase()
    {
        QCOMPARE(m_service.problems(), QJsonArray());
        // The door was made from parts of m_staff, so it goes first.
        m_adminPanelDoor.reset();
        m_staff.reset();
    }

    void theMicrophoneIsGivenTakenAndMuted()
    {
        Floor &floor = *m_member->room.floor();
        // The staff member takes the microphone first. Otherwise it would be free, and the member
        // would get it without queueing.
        m_staff->room.floor()->requestOrToggleFloor();
        QTRY_VERIFY(m_staff->room.floor()->isMicOpen());
        floor.requestOrToggleFloor();
        QTRY_VERIFY(floor.isSelfInMicQueue());
        choose("give_mic_user");
        QTRY_VERIFY(floor.isMicOpen());
        QTRY_VERIFY(!m_staff->room.floor()->isSelfSpeaker());
        choose("stop_mic");
        QTRY_VERIFY(!floor.isMicOpen() && !floor.isSelfSpeaker());

        const auto isOpen = [&floor] {
            // Right after he was taken off the stage, a press does nothing. When the staff's command comes later than the
            // new state of the stage, he has to press again, too.
            if (floor.micState() == Floor::Idle || floor.micState() == Floor::Closed)
                floor.requestOrToggleFloor();
            return floor.isMicOpen();
        };
        QTRY_VERIFY(isOpen());
        // The answer is the length in minutes: the 300 seconds below are these 5 minutes, and 60
        // seconds are allowed for the steps between.
        m_staff->dialogs.answers["RestrictionDialog"] = {"5"};
        const auto isHeard = [this] { return m_staff->room.participants()->find(m_member->identity())->micLive; };
        // Waited for so that the check after the mute sees a change from heard to not heard.
        QTRY_VERIFY(isHeard());
        choose("mute_mic");
        QTRY_VERIFY(m_member->room.mutes()->localMicMuted());
        QTRY_VERIFY(!floor.isMicOpen());
        QTRY_VERIFY(!isHeard());

        // The mute is still in force when he enters again, and ends when its time is over.
        wait(m_member->room.leaveRoom());
        QVERIFY(m_member->enter("Camille"));
        const Mute mute = m_member->room.mutes()->own().mic;
        QVERIFY(mute.isOn && std::abs(m_member->clock.now().secsTo(mute.expiresAt) - 300) < 60);
        m_service.control("POST", "moderation/end");
        wait(m_member->room.leaveRoom());
        // By the staff's clock he would still be muted, but the service has ended the mute.
        QVERIFY(m_member->enter("Camille"));
        QVERIFY(!m_member->room.mutes()->localMicMuted());
        QTRY_VERIFY(m_staff->room.participants()->find(m_member->identity()));
        QVERIFY(!m_staff->room.mutes()->of(m_member->identity()).isAny());
    }

    void aWarningIsRead()
    {
        // The opener is told who is meant, since submitUserWarning() takes nothing but the text.
        m_staff->openers.open("warn_member", {{"identity", m_member->identity()}});
        m_staff->warnings.submitUserWarning("Please be kind");
        QTRY_COMPARE(m_member->dialogs.open, QStringList{"ReceivedWarningDialog"});
        QCOMPARE(m_member->dialogs.latest["text"], "Please be kind");
    }

    void aMuteThatIsLiftedInThePanelIsOverAtOnce_data() { addWaysOfClosing(); }
    void aMuteThatIsLiftedInThePanelIsOverAtOnce()
    {
        m_staff->dialogs.answers["RestrictionDialog"] = {"0"};
        choose("mute_chat");
        QTRY_VERIFY(m_member->room.mutes()->localChatMuted());
        chooseInPanel("mutes", "Camille", "remove");
        QTRY_VERIFY(!m_member->room.mutes()->localChatMuted());
        // Entering again shows that the service has dropped the mute, too, and not just the
        // member's running program.
        wait(m_member->room.leaveRoom());
        QVERIFY(m_member->enter("Camille"));
        QVERIFY(!m_member->room.mutes()->localChatMuted());
    }

    void whoIsBannedInThePanelHasToGo_data() { addWaysOfClosing(); }
    void whoIsBannedInThePanelHasToGo()
    {
        m_staff->dialogs.answers["RecordSheet"] = {"device"};
        // An empty entry is a tap on the card itself. It opens the sheet, which is answered with
        // "device" above.
        chooseInPanel("online", "Camille", "");
        QTRY_VERIFY(!m_member->room.isInRoom());
        QVERIFY(!m_member->room.removalNotice().isEmpty());
        QVERIFY(!m_member->enter("Camille"));
        chooseInPanel("bans", "Camille", "unban");
        // When the panel is closed at once, chooseInPanel() doesn't wait for the result, so it is
        // awaited here before he tries to enter.
        QTRY_COMPARE(m_staff->notices.text(), m_staff->texts.text("admin.unban_success"));
        QVERIFY(m_member->enter("Camille"));
    }

    void whoIsPromotedInThePanelCanActAtOnce_data()
    {
        QTest::addColumn<bool>("isClosed"); // for chooseInPanel()
        QTest::newRow("") << false;
    }
    void whoIsPromotedInThePanelCanActAtOnce()
    {
        // Nothing calls it by name. The member's program needs a door of its own, or it would have
        // no panel to offer.
        const AdminPanelDoor own(m_member->ui, m_member->api, m_member->room, m_files);
        const auto mayOpenPanel = [&] { return m_member->openers.offers("admin_panel"); };
        choose("add_member");
        m_staff->dialogs.answers["RecordSheet"] = {"promote_to_admin"};
        chooseInPanel("members", "Camille", "");
        QTRY_VERIFY(mayOpenPanel());
        QCOMPARE(m_member->room.localUser()->localRole(), roles::admin);

        m_staff->dialogs.answers["RecordSheet"] = {"edit_permissions"};
        // The answer replaces the whole set of rights. With CanKick alone he loses the panel.
        m_staff->dialogs.answers["PermissionEditorDialog"] = {int(Permission::CanKick)};
        chooseInPanel("members", "Camille", "");
        QTRY_VERIFY(!mayOpenPanel());
        QVERIFY(m_member->room.localUser()->hasPermissionBit(Permission::CanKick));

        m_staff->dialogs.answers["RecordSheet"] = {"remove_from_list"};
        chooseInPanel("members", "Camille", "");
        QTRY_COMPARE(m_member->room.localUser()->localRole(), roles::visitor);
    }

    void aNewLookIsOnAllScreensAndALockedRoomStaysShut()
    {
        m_staff->openers.open("admin_panel");
        // The panel comes as a bare pointer among the dialog's values, and the test has to delete
        // it.
        const std::unique_ptr<AdminPanel> panel(m_staff->dialogs.latest["panel"].value<AdminPanel *>());
        panel->open("settings");
        auto &form = *qobject_cast<RoomSettingsForm *>(panel->content());
        QTRY_VERIFY(form.isKnown());
        QTRY_COMPARE(form.looks().size(), 5); // the service's own
        const auto save = [&](int look, bool isLocked) {
            // Starts from the settings that the form has now, so that all but these two fields
            // stay as they are.
            RoomSettings settings = form.property("settings").value<RoomSettings>();
            settings.chatTemplate = look;
            settings.roomLocked = isLocked;
            form.setProperty("settings", QVariant::fromValue(settings));
            form.save();
            QTRY_VERIFY(!form.isSaving());
            QCOMPARE(m_staff->notices.text(), m_staff->texts.text("admin.settings_saved_success"));
        };
        save(19, true);
        // QColor takes the number as opaque RGB: 77, 124, 15.
        const QColor olive = 0x4D7C0F;
        QTRY_COMPARE(m_staff->room.chatTemplate()->currentRoomTheme().primaryColor, olive);
        QTRY_COMPARE(m_member->room.chatTemplate()->currentRoomTheme().primaryColor, olive);

        LivePerson third(m_service, m_engine->rooms(), "james");
        QVERIFY(!third.enter("James"));
        QCOMPARE(third.room.refusalCode(), "room_locked");
        save(19, false);
        QVERIFY(third.enter("James"));
        QTRY_COMPARE(third.room.chatTemplate()->currentRoomTheme().primaryColor, olive);
    }

    // The order to go reaches nobody then.
    void whoIsBannedDuringABreakIsOut_data()
    {
        QTest::addColumn<bool>("isStaffAway");
        QTest::newRow("the member's connection is broken") << false;
        QTest::newRow("the staff member's connection is broken") << true;
    }
    void whoIsBannedDuringABreakIsOut()
    {
        QFETCH(bool, isStaffAway);
        // The cast gives both branches of the conditional a common type; *m_staff and *m_member
        // have different ones.
        const LivePerson &away = isStaffAway ? static_cast<LivePerson &>(*m_staff) : *m_member;
        // Set before the cut, so that the first three attempts to connect again fail and the ban
        // falls into the break.
        m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"status", 503}, {"times", 3}});
        m_service.control(
            "POST", "media/cut",
            {{"room_number", LivePerson::roomNumber}, {"identity", away.identity()}, {"resumable", false}});
        QTRY_COMPARE(away.room.connectionState(), RoomConnectionState::Reconnecting);
        m_staff->dialogs.answers["RestrictionDialog"] = {"60"};
        choose("ban_device");
        QTRY_VERIFY(!m_member->room.isInRoom());
        QTRY_VERIFY(m_staff->room.connectionState() == RoomConnectionState::Connected &&
                    !m_staff->room.participants()->find(m_member->identity()));
        QTRY_VERIFY(m_staff->room.chatLog()->chatMessages().last().text == "Omar banned Camille");
        // The ban has to end here, or init() could not let the same member in for the next row or
        // test.
        m_service.control("POST", "moderation/end");
    }

    void whoIsBannedStaysOutside()
    {
        m_staff->dialogs.answers["RestrictionDialog"] = {"60"};
        choose("ban_device");
        QTRY_VERIFY(!m_member->room.removalNotice().isEmpty());
        QTRY_VERIFY(!m_member->room.isInRoom());
        QVERIFY(!m_member->enter("Camille"));
        // 60 minutes were chosen, and ten are allowed for what has passed since. This ban isn't
        // ended, so the test has to stay the last one.
        QVERIFY(m_member->room.restrictionEndsAt() > m_member->clock.now().addSecs(50 * 60));
    }

private:
    static void addWaysOfClosing()
    {
        QTest::addColumn<bool>("isClosed");
        QTest::newRow("the panel stays open") << false;
        QTest::newRow("the panel is closed right after the tap") << true;
    }

    // Chooses an entry on somebody's card as soon as it is there, and answers the question that follows with yes.
    void chooseInPanel(const QString &tab, const QString &name, const QString &entry)
    {
        m_staff->openers.open("admin_panel");
        const std::unique_ptr<AdminPanel> panel(m_staff->dialogs.latest["panel"].value<AdminPanel *>());
        panel->open(tab);
        // Some tabs split their list into pages with rows of their own. Then the first page is
        // searched.
        const QVariantList pages = panel->content()->property("pages").toList();
        auto *rows =
            (pages.isEmpty() ? panel->content()->property("rows") : pages[0].toMap()["rows"]).value<CardRows *>();
        const auto find = [&] {
            for (int row = 0; row < rows->count(); ++row) {
                if (rows->data(rows->index(row, 0), CardRows::Card).value<CardContent>().name == name)
                    return row;
            }
            return -1;
        };
        // The list may still be loading when the tab opens. find() gives -1 until the card is
        // there.
        QTRY_VERIFY(find() >= 0);
        m_staff->dialogs.answers["ConfirmDialog"] = {true};
        // An old notice would end the wait below before this choice has a result.
        m_staff->notices.hide();
        rows->choose(find(), entry);
        // Read from the data of the running test, so every test that calls this needs a column
        // isClosed.
        QFETCH(bool, isClosed);
        // Without the wait the panel is deleted on return, while the request may still be under
        // way.
        if (!isClosed)
            QTRY_VERIFY(m_staff->notices.isVisible() && !m_staff->notices.isBusy());
    }

    void choose(const QString &id) { m_staff->choose(m_member->identity(), id); }

    // Members are destroyed from the last to the first: the programs go before the engine and the
    // service they were made with.
    ScriptedFilePicker m_files;
    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<LiveStaff> m_staff;
    std::unique_ptr<AdminPanelDoor> m_adminPanelDoor;
    std::unique_ptr<LiveWriter> m_member;
};

QTEST_GUILESS_MAIN(LiveAdminTest)
#include "test_live_admin.moc"
