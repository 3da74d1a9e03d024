/*
 * Tests how a room summary is read from JSON in two spellings of its keys, how wrong types are
 * refused, how the text color is chosen, and that writing and reading again gives an equal
 * summary.
 */
#include "base/Failure.h"
#include "browse/RoomSummary.h"

#include <QTest>

class RoomSummaryTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void readsBothSpellings()
    {
        QCOMPARE(readRoomSummary({}), RoomSummary());
        // A null counts as missing, so the other spelling is used. When both have a value,
        // `room_number` wins.
        QCOMPARE(readRoomSummary({{"room_number", QJsonValue()}, {"roomNumber", 7}}).roomNumber, 7);
        QCOMPARE(readRoomSummary({{"room_number", 3}, {"roomNumber", 7}}).roomNumber, 3);
        QCOMPARE(readRoomSummary({{"premium_color", 123}, {"description", " x "}}).premiumColor, "123");
        QVERIFY(readRoomSummary({{"premium_color", "  "}}).premiumColor.isNull());
        // A 2 is read without an error, but it does not make the room premium.
        QVERIFY(!readRoomSummary({{"is_premium", 2}}).isPremium());
    }

    void writesOnItsOwnColor()
    {
        RoomSummary room{.premium = 1, .premiumColor = "#111827", .premiumTextColor = "FBBF24"};
        QCOMPARE(room.roomPremiumTextColor(), QColor("#FBBF24"));
        // A text that is no color falls back to white. Without a background color there is no text
        // color at all, hence the invalid QColor below.
        room.premiumTextColor = "none";
        QCOMPARE(room.roomPremiumTextColor(), QColor("#FFFFFF"));
        room.premiumColor.clear();
        QVERIFY(!room.roomPremiumTextColor().isValid());
    }

    void refusesOtherTypes()
    {
        for (const QJsonObject &room : {QJsonObject{{"is_premium", true}}, QJsonObject{{"room_number", "7"}},
                                        QJsonObject{{"is_locked", 1}}, QJsonObject{{"online_count", "5"}}})
            QVERIFY_EXCEPTION_THROWN(readRoomSummary(room), FailureError);
    }

    void readsWhatItWrote()
    {
        const RoomSummary room =
            readRoomSummary({{"room_number", 77}, {"room_name", "مجلس"}, {"is_premium", 2}, {"country_code", "SA,EG"}});
        const QJsonObject json = roomSummaryToJson(room);
        // Missing values are written too, as null, so the number of keys does not depend on what
        // the room has.
        QCOMPARE(json.size(), 12);
        QCOMPARE(json.value("premium_color"), QJsonValue(QJsonValue::Null));
        QCOMPARE(readRoomSummary(json), room);
    }
};

QTEST_GUILESS_MAIN(RoomSummaryTest)
#include "test_room_summary.moc"
