// Staff and a member, each with a program of his own, over the real media engine and the stand-in service.
#include "admin/Admin.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class LiveAdminTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        const QJsonObject room{{"room_number", LivePerson::roomNumber}, {"staff", QJsonObject{{"omar", 9}}}};
        m_service.control("POST", "rooms", {{"rooms", QJsonArray{room}}});
        m_staff = std::make_unique<LivePerson>(m_service, m_engine->rooms(), "omar");
        m_warnings = std::make_unique<Warnings>(m_staff->ui, m_staff->api, m_staff->room);
        m_admin = std::make_unique<Admin>(m_staff->ui, m_staff->api, m_staff->room, *m_warnings);
        QVERIFY(m_staff->enter("Omar"));
    }

    void init()
    {
        m_member = std::make_unique<LivePerson>(m_service, m_engine->rooms(), "camille");
        QVERIFY(m_member->enter("Camille"));
        QTRY_VERIFY(m_staff->room.participants()->find(m_member->identity()));
    }
    void cleanup() { m_member.reset(); }
    void cleanupTestCase()
    {
        QCOMPARE(m_service.problems(), QJsonArray());
        m_admin.reset();
        m_warnings.reset();
        m_staff.reset();
    }

    void theMicrophoneIsGivenTakenAndMuted()
    {
        Floor &floor = *m_member->room.floor();
        m_staff->room.floor()->requestOrToggleFloor();
        QTRY_VERIFY(m_staff->room.floor()->isMicOpen());
        floor.requestOrToggleFloor();
        QTRY_VERIFY(floor.isSelfInMicQueue());
        choose("give_mic_user");
        QTRY_VERIFY(floor.isMicOpen());
        QTRY_VERIFY(!m_staff->room.floor()->isSelfSpeaker());
        choose("stop_mic");
        QTRY_VERIFY(!floor.isMicOpen());

        floor.requestOrToggleFloor();
        QTRY_VERIFY(floor.isMicOpen());
        m_staff->dialogs.answers["RestrictionDialog"] = {"5"};
        choose("mute_mic");
        QTRY_VERIFY(m_member->room.mutes()->localMicMuted());
        QTRY_VERIFY(!floor.isMicOpen());

        // It holds when he comes again, until its end.
        wait(m_member->room.leaveRoom());
        QVERIFY(m_member->enter("Camille"));
        const Mute mute = m_member->room.mutes()->own().mic;
        QVERIFY(mute.isOn && std::abs(m_member->clock.now().secsTo(mute.expiresAt) - 300) < 60);
        m_service.control("POST", "moderation/end");
        wait(m_member->room.leaveRoom());
        QVERIFY(m_member->enter("Camille"));
        QVERIFY(!m_member->room.mutes()->localMicMuted());
    }

    void aWarningIsRead()
    {
        QString read;
        m_member->room.session().messages().on(
            "user_warning", [&](const RoomMessage &message) { read = message.content.text("text"); });
        m_staff->openers.open("warn_member", {{"identity", m_member->identity()}});
        m_warnings->submitUserWarning("Please be kind");
        QTRY_COMPARE(read, "Please be kind");
    }

    void whoIsBannedStaysOutside()
    {
        m_staff->dialogs.answers["RestrictionDialog"] = {"60"};
        choose("ban_device");
        QTRY_VERIFY(!m_member->room.removalNotice().isEmpty());
        QTRY_VERIFY(!m_member->room.isInRoom());
        QVERIFY(!m_member->enter("Camille"));
        QVERIFY(m_member->room.restrictionEndsAt() > m_member->clock.now().addSecs(50 * 60));
    }

private:
    // In the member's menu, as soon as it is there.
    void choose(const QString &id)
    {
        const auto menu = m_admin->openMenu(m_member->identity());
        const auto find = [&]() -> std::function<void()> {
            const auto sections = menu->sections();
            for (const MemberMenu::Section &section : sections) {
                for (const MemberMenu::Entry &entry : section.entries) {
                    if (entry.id == id)
                        return entry.run;
                }
            }
            return {};
        };
        QTRY_VERIFY2(find(), qPrintable(id));
        find()();
    }

    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<LivePerson> m_staff;
    std::unique_ptr<Warnings> m_warnings;
    std::unique_ptr<Admin> m_admin;
    std::unique_ptr<LivePerson> m_member;
};

QTEST_GUILESS_MAIN(LiveAdminTest)
#include "test_live_admin.moc"
