#include "base/Assets.h"
#include "entry/JoinFailure.h"
#include "support/ManualClock.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class JoinFailureTest : public QObject
{
    Q_OBJECT

    ManualClock m_clock;
    Translations m_texts;

    JoinErrorNotice present(const QString &text, std::chrono::milliseconds left = 0ms)
    {
        JoinFailure failure = parseJoinFailure(text);
        if (left > 0ms)
            failure.restrictionEndsAt = m_clock.now().addMSecs(left.count());
        return joinErrorPresentation(failure, m_clock, m_texts);
    }

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_texts.setLocale("en");
    }

    void findsTheCode_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("detail");
        QTest::addColumn<QString>("notes");
        QTest::newRow("code and text") << "ROOM_FULL : The room is full" << "room_full" << "The room is full" << "";
        QTest::newRow("code alone") << "error.room_locked" << "room_locked" << "" << "";
        QTest::newRow("notes") << " banned:\n a reason \nan end\n" << "banned" << "" << "a reason \nan end";
        QTest::newRow("mentioned") << "the name is reserved_registered_name here" << "reserved_registered_name" << ""
                                   << "";
        QTest::newRow("unlisted") << "Gremlins: in the wires" << "gremlins" << "in the wires" << "";
        QTest::newRow("none") << "Something else" << "" << "" << "";
        QTest::newRow("empty") << " " << "" << "" << "";
    }
    void findsTheCode()
    {
        QFETCH(QString, text);
        const JoinFailure failure = parseJoinFailure(text);
        QTEST(knownJoinErrorCode(failure), "code");
        QTEST(failure.detail, "detail");
        QTEST(failure.extraLines, "notes");
        QCOMPARE(failure.message, text);
    }

    void tellsEachRefusal_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("title");
        QTest::addColumn<QString>("subtitle");
        const auto row = [](const char *text, const char *title, const char *subtitle = "") {
            QTest::newRow(text) << QString::fromUtf8(text) << QString::fromUtf8(title) << QString::fromUtf8(subtitle);
        };
        row("device_banned: x", "banned_title", "banned_subtitle");
        row("هذا الجهاز محظور", "banned_title", "banned_subtitle");
        row("reserved_registered_name: x", "name_protected_title", "name_protected_subtitle");
        row("reserved_name: x", "name_reserved_title", "name_reserved_subtitle");
        row("room_locked: x", "room_locked_title", "room_locked_subtitle");
        row("room_locked: x\nback at nine", "room_locked_title", "back at nine");
        row("device_changed: x", "please_sign_in", "please_sign_in_subtitle");
        row("This room is locked", "room_locked_title", "room_locked_subtitle");
        row("Your network is blocked", "unable_to_enter", "Your network is blocked");
        row("نأسف: تم انتهاء اشتراك الغرفة", "room_expired_title", "room_expired_subtitle");
        row("gremlins: in the wires", "unable_to_enter", "in the wires");
        row("rooms.connection_failed", "unable_to_enter", "");
    }
    void tellsEachRefusal()
    {
        QFETCH(QString, text);
        QFETCH(QString, title);
        QFETCH(QString, subtitle);
        const JoinErrorNotice notice = present(text);
        QCOMPARE(notice.title, m_texts.text("rooms." + title));
        QCOMPARE(notice.subtitle, m_texts.has("rooms." + subtitle) ? m_texts.text("rooms." + subtitle) : subtitle);
    }

    // When the program knows the end itself, its own count replaces the line in which the service told the time.
    void tellsHowLongABanLasts()
    {
        const QString ban = "banned: x\nToo loud\nRemaining: 4 hours";
        QCOMPARE(present(ban, 190min).subtitle, "Too loud\nTime remaining: 3 hours");
        QCOMPARE(present(ban).subtitle, "Too loud\nRemaining: 4 hours");
        QCOMPARE(present(ban, 500ms).subtitle, "Too loud\nRemaining: 4 hours");
        QVERIFY(present("rate_limited: x", 40s).subtitle.endsWith("\nTime remaining: 40 seconds"));
    }
};

QTEST_GUILESS_MAIN(JoinFailureTest)
#include "test_join_failure.moc"
