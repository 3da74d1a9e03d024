// The whole program as somebody of a room's staff uses it: he taps a member, who has a program of his own.
#include "WalkFixture.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class StaffTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void actsOnAMember_data()
    {
        QTest::addColumn<Look>("look");
        QTest::newRow("arabic") << Look{"ar"};
        QTest::newRow("english-dark-small") << Look{"en", true, {800, 600}};
    }
    void actsOnAMember()
    {
        QFETCH(Look, look);
        const QJsonObject majlis{{"room_number", 77}, {"staff", QJsonObject{{"layla", 9}}}};
        m_service.control("POST", "rooms", {{"rooms", QJsonArray{majlis}}});
        LivePerson camille(m_service, m_engine.rooms(), "camille");
        QVERIFY(wait(camille.room.connectToRoom("Camille", "Majlis", 77)));

        Walk walk(m_service);
        walk.makeMediaRoom = m_engine.rooms();
        walk.beSignedIn(look);
        walk.start();
        walk.clock.advance(1s);
        walk.enterRoom();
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
        QTRY_COMPARE(camille.room.localUser()->localRole(), 2);

        camille.room.floor()->requestOrToggleFloor();
        QTRY_VERIFY(camille.room.floor()->isMicOpen());
        open("participants.quick.mic_section", "participants.shared.stop_mic");
        QTRY_VERIFY(!camille.room.floor()->isMicOpen());

        open("participants.admin.section_kick_ban", "participants.admin.ban_device");
        walk.save("ban");
        walk.click(walk.text("participants.ban_device.button"));
        QTRY_VERIFY(!camille.room.isInRoom());
        QVERIFY(!wait(camille.room.connectToRoom("Camille", "Majlis", 77)));
    }

private:
    SystemClock m_clock;
    MediaEngine m_engine{places::data(), m_clock};
};

QTEST_MAIN(StaffTest)
#include "test_staff.moc"
