/*
 * Checks how a refused request for a room token becomes the title and subtitle that the user
 * reads. present() goes the whole way: the JSON answer is decoded, read by readRoomTokenReply,
 * copied into a JoinFailure and handed to joinErrorPresentation. The expected words come from the
 * English texts, which initTestCase loads first, and the clock stands still, so times left are
 * exact.
 */
#include "base/Assets.h"
#include "base/Json.h"
#include "entry/JoinFailure.h"
#include "room/RoomTokenResult.h"
#include "support/ManualClock.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class JoinFailureTest : public QObject
{
    Q_OBJECT

    ManualClock m_clock;
    Translations m_texts;

    // The refusal comes with status 200, so only the body tells it from a success. `left` becomes
    // an end counted from now; 0 leaves the end unset, as when the program doesn't know it.
    JoinErrorNotice present(const QJsonObject &refusal, std::chrono::milliseconds left = 0ms)
    {
        const RoomTokenResult answer =
            readRoomTokenReply(ServiceApi::decodeApiResponse({.status = 200, .body = encodeJson(refusal)}), m_texts);
        JoinFailure failure{.code = answer.errorCode, .message = answer.refusal, .detail = answer.errorDetail};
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

    void tellsEachRefusal_data()
    {
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("message");
        QTest::addColumn<QString>("title");
        QTest::addColumn<QString>("subtitle");
        const auto row = [](const char *code, const char *message, const char *title, const char *subtitle) {
            QTest::addRow("%s, %s", code, message)
                << QString(code) << QString::fromUtf8(message) << QString(title) << QString::fromUtf8(subtitle);
        };
        row("device_banned", "x", "banned_title", "banned_subtitle");
        // Neither the prefix "error." nor capital letters matter: this counts as room_full.
        row("error.ROOM_FULL", "x", "room_full_title", "room_full_subtitle");
        // A known code outweighs the message, which says that the name is banned.
        row("reserved_name", "هذا الاسم محظور", "name_reserved_title", "name_reserved_subtitle");
        row("device_changed", "x", "please_sign_in", "please_sign_in_subtitle");
        // An unknown code gets the general title and the service's own sentence, although the word
        // "banned" occurs in it.
        row("gremlins", "You are banned from the kitchen", "unable_to_enter", "You are banned from the kitchen");
        // Without a code, the service's words decide.
        row("", "room_full", "room_full_title", "room_full_subtitle");
        // A banned device is a ban; two rows below, the same word about a name is not.
        row("", "هذا الجهاز محظور", "banned_title", "هذا الجهاز محظور");
        row("", "This room is locked", "room_locked_title", "room_locked_subtitle");
        row("", "هذا الاسم محظور", "unable_to_enter", "هذا الاسم محظور");
        // This speaks of an account's limit of devices, which must not be taken for a full room.
        row("", "بلغ حسابك الحد الأقصى من الأجهزة", "unable_to_enter", "بلغ حسابك الحد الأقصى من الأجهزة");
        row("", "Session expired", "please_sign_in", "please_sign_in_subtitle");
        row("", "The room opens at ten. Come back then.", "unable_to_enter", "The room opens at ten. Come back then.");
    }
    void tellsEachRefusal()
    {
        QFETCH(QString, code);
        QFETCH(QString, title);
        QFETCH(QString, subtitle);
        QFETCH(QString, message);
        QJsonObject refusal{{"success", false}, {"message", message}};
        if (!code.isEmpty())
            refusal.insert("error", code);
        const JoinErrorNotice notice = present(refusal);
        QCOMPARE(notice.title, m_texts.text("rooms." + title));
        // A subtitle that is no key among the texts is expected word for word.
        QCOMPARE(notice.subtitle, m_texts.has("rooms." + subtitle) ? m_texts.text("rooms." + subtitle) : subtitle);
    }

    // The detail contains "banned", yet the code room_locked decides the title.
    void believesNoLockMessage()
    {
        const JoinErrorNotice notice =
            present({{"error", "room_locked"}, {"detail", "Back at nine. Spammers are banned"}});
        QCOMPARE(notice.title, m_texts.text("rooms.room_locked_title"));
        QCOMPARE(notice.subtitle, "Back at nine. Spammers are banned");
    }

    // When the program knows the end itself, its own count replaces the line in which the service told the time.
    void tellsHowLongABanLasts()
    {
        const QJsonObject ban{{"error", "banned"}, {"detail", "Too loud, no chances remaining\nRemaining: 4 hours"}};
        // 190 minutes are 3 hours and 10 minutes, told as 3 hours. The first line stays, although
        // it contains "remaining", too.
        QCOMPARE(present(ban, 190min).subtitle, "Too loud, no chances remaining\nTime remaining: 3 hours");
        QCOMPARE(present(ban).subtitle, "Too loud, no chances remaining\nRemaining: 4 hours");
        // Less than a second left counts as no known end, so the service's line stays.
        QCOMPARE(present(ban, 500ms).subtitle, "Too loud, no chances remaining\nRemaining: 4 hours");
        // Without a line to replace, the time is added as a line of its own.
        QVERIFY(present({{"error", "rate_limited"}}, 40s).subtitle.endsWith("\nTime remaining: 40 seconds"));
    }
};

QTEST_GUILESS_MAIN(JoinFailureTest)
#include "test_join_failure.moc"
