// The whole program as a staff member uses it, and as another member sees what is done to him. The other person in each
// test has a program of his own.
#include "WalkFixture.h"
#include "admin/LiveStaff.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

// Runs two programs against one service and one media engine: the Walk, which is operated through
// its screen, and a LivePerson or LiveStaff, whose objects are called directly. What one does in
// room 77 must arrive at the other. A test first gives the room its owner, then lets the other
// person enter, and only then signs in the Walk. Whatever crosses from one program to the other is
// waited for, because it arrives some time later.
class StaffTest : public WalkFixture
{
    Q_OBJECT

private:
    void setOwner(const QString &account)
    {
        m_service.changeRoom(77, {{"staff", QJsonObject{{account, roles::root}}}});
    }

    // The media rooms have to be set before the sign-in, so that this program and the other
    // person's meet in rooms of the same engine. The number returned is the part of the identity
    // by which others can recognise the account.
    QString enterRoom(Walk &walk, const Look &look) // returns the account's number
    {
        walk.makeMediaRoom = m_engine.rooms();
        const qint64 account = walk.startSignedIn(look);
        walk.enterRoom();
        return QString::number(account);
    }

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void actsOnAMember_data() { addLargeAndSmall(); }
    void actsOnAMember()
    {
        QFETCH(Look, look);
        setOwner("layla");
        LivePerson camille(m_service, m_engine.rooms(), "camille");
        QVERIFY(wait(camille.room.connectToRoom("Camille", "Majlis", 77)));

        Walk walk(m_service);
        enterRoom(walk, look);
        // Opens Camille's menu and picks an entry, through a section if one is given; nullptr
        // means that the entry lies in the menu itself. The picture is named after the last part
        // of the key: "participants.admin.section_mute" is saved as "section_mute".
        const auto open = [&](const char *section, const char *entry) {
            walk.clock.advance(4s); // until the latest notice is gone
            walk.click("Camille");
            if (section) {
                walk.click(walk.text(section));
                walk.save(QString(section).section(u'.', -1));
            }
            walk.click(walk.text(entry));
        };

        open("participants.admin.section_mute", "participants.admin.mute_chat");
        walk.click(walk.text("participants.mute.duration_permanent"));
        walk.save("durations");
        walk.click(walk.text("participants.mute.duration_5min"));
        walk.save("mute");
        walk.click(walk.text("participants.mute.confirm"));
        QTRY_VERIFY(camille.room.mutes()->localChatMuted());
        // Permanent was clicked first and five minutes after it; a valid end shows that the later
        // choice counts.
        QVERIFY(camille.room.mutes()->own().chat.expiresAt.isValid());
        walk.save("muted");
        open("participants.admin.section_mute", "participants.admin.unmute_all");
        QTRY_VERIFY(!camille.room.mutes()->localChatMuted());

        open(nullptr, "participants.admin.user_info");
        walk.see(walk.text("participants.user_info.copy_button"));
        walk.save("connection");
        walk.press(Qt::Key_Escape);

        open(nullptr, "participants.quick.warning");
        walk.type("Please be kind");
        walk.save("warn");
        walk.click(walk.text("warning.send"));
        walk.see(walk.text("warning.sent", {{"name", "Camille"}}));

        open("participants.admin.section_member_manage", "participants.admin.add_admin");
        QTRY_COMPARE(camille.room.localUser()->localRole(), roles::admin);

        camille.room.floor()->requestOrToggleFloor();
        QTRY_VERIFY(camille.room.floor()->isMicOpen());
        const auto isSeenOnStage = [&] {
            walk.clock.advance(50ms); // the program asks the service a little after it is told of a change
            return RoomController::present().floor()->speakers().contains(camille.identity());
        };
        // An open microphone in Camille's own program isn't enough: the entry that stops it is
        // looked for in this program, which must have heard of her turn first.
        walk.waitUntil(isSeenOnStage, "Camille on the stage");
        open("participants.quick.mic_section", "participants.shared.stop_mic");
        QTRY_VERIFY(!camille.room.floor()->isMicOpen());

        open("participants.admin.section_kick_ban", "participants.admin.ban_device");
        walk.save("ban");
        walk.click(walk.text("participants.ban_device.button"));
        QTRY_VERIFY(!camille.room.isInRoom());
        // She tries to come back at once, and the ban has to turn her away.
        QVERIFY(!wait(camille.room.connectToRoom("Camille", "Majlis", 77)));
    }

    void speaksToEverybody_data() { addLargeAndSmall(); }
    void speaksToEverybody()
    {
        QFETCH(Look, look);
        setOwner("layla");
        LivePerson camille(m_service, m_engine.rooms(), "camille");
        QVERIFY(wait(camille.room.connectToRoom("Camille", "Majlis", 77)));
        QString heard;
        camille.room.session().messages().on("public_message",
                                             [&](const RoomMessage &message) { heard = message.content.text("text"); });

        Walk walk(m_service);
        enterRoom(walk, look);
        QTRY_COMPARE(camille.people().size(), 2); // before that, her program doesn't know the sender of his messages
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.admin_tools"));
        walk.save("admin-tools");
        walk.click(walk.text("room.admin_tools.public_message"));
        walk.see(walk.text("public_msg.send_to_all"));
        walk.type("مسابقة الليلة بعد ساعة");
        walk.save("announcement");
        walk.click(walk.text("public_msg.send_to_all"));
        QTRY_COMPARE(heard, "مسابقة الليلة بعد ساعة");
        walk.seeNoMore(walk.text("public_msg.send_to_all"));
        walk.see(heard);
        walk.save("announced");
    }

    void feelsWhatTheStaffDo_data() { addLargeAndSmall(); }
    void feelsWhatTheStaffDo()
    {
        QFETCH(Look, look);
        setOwner("omar");
        LiveStaff omar(m_service, m_engine.rooms(), "omar");
        QVERIFY(wait(omar.room.connectToRoom("عمر الشامي", "Majlis", 77)));

        Walk walk(m_service);
        const QString account = enterRoom(walk, look);
        const auto leave = [&] {
            walk.press(Qt::Key_Back);
            walk.click(walk.text("room.disconnect.exit"));
            walk.see(walk.text("login.menu.options_tooltip"));
            walk.clock.advance(5s);
        };
        const auto comeAgain = [&] {
            walk.click("ديوان القصيد");
            walk.see("ليلى");
            walk.press(Qt::Key_Return);
        };
        QString self;
        // Omar's list is searched because the identity has a further part after the account's
        // number. The underscore behind the number matters: account 2 must match "user_2_77" but
        // not "user_21_77".
        const auto isKnown = [&] {
            const Participants &people = *omar.room.participants();
            for (int row = 0; row < people.rowCount(); ++row) {
                const auto each = people.data(people.index(row), Participants::Participant).value<ParticipantView>();
                if (each.identity.startsWith("user_" + account + u'_'))
                    self = each.identity;
            }
            return !self.isEmpty();
        };
        QTRY_VERIFY(isKnown());

        // submitUserWarning() takes only the text. Whom it is for is settled by opening the door
        // with the identity, so that comes first.
        omar.openers.open("warn_member", {{"identity", self}});
        omar.warnings.submitUserWarning("أخفض صوتك من فضلك");
        walk.seeInTime("أخفض صوتك من فضلك");
        walk.save("is-warned");
        walk.click(walk.text("warning.ok"));

        const QString mayWrite = walk.text("chat.input.hint");
        walk.see(mayWrite);
        // Both answers are for the same dialog and are taken in turn: the mute lasts 5 minutes,
        // and the later ban 1440, which is a day.
        omar.dialogs.answers["RestrictionDialog"] = {"5", "1440"};
        omar.choose(self, "mute_chat");
        walk.seeNoMore(mayWrite);
        walk.save("is-muted");
        leave();
        comeAgain();
        walk.see(walk.text("room.menu.tooltip"));
        // Leaving must not shake off the mute. The room is on the screen by now, so a missing hint
        // doesn't just mean that it is still loading.
        QVERIFY(!walk.find(mayWrite));
        walk.save("is-muted-still");
        int minutes = 0;
        // Looks before it turns the clock, so minutes counts only the turns that were needed. The
        // mute lasts five minutes, of which leave() has spent five seconds; an end after fewer
        // than four turns would come too early.
        const auto isOver = [&] {
            if (walk.find(mayWrite))
                return true;
            walk.clock.advance(1min);
            ++minutes;
            return false;
        };
        walk.waitUntil(isOver, "the end of the mute");
        QVERIFY(minutes >= 4);

        QTRY_VERIFY(omar.room.participants()->find(self)); // Omar hears of her return some seconds later
        omar.choose(self, "ban_device");
        walk.seeInTime(walk.text("room.kick.title")); // he has a moment to read why
        walk.save("is-banned");
        walk.click(walk.text("room.kick.ok"));
        // The room can still be chosen from the list; the refusal comes on entering.
        comeAgain();
        walk.see(walk.text("rooms.banned_title"));
        walk.save("is-refused");
    }

private:
    // The engine is given the clock, so the clock must be declared first. As members, both outlive
    // the persons and walks within the tests.
    SystemClock m_clock;
    MediaEngine m_engine{places::data(), m_clock};
};

QTEST_MAIN(StaffTest)
#include "test_staff.moc"
