/*
 * Checks that the time left until an end is told in one unit, in English and Arabic, and that a
 * missing end gives no text. The table function feeds its rows to the test function of the same
 * name, which places each end relative to a ManualClock and asks for the text once per locale. The
 * assets folder is set before the first test function runs.
 */
#include "base/Assets.h"
#include "base/RemainingTime.h"
#include "support/ManualClock.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class RemainingTimeTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void roundsDownToTheLargestUnit_data()
    {
        QTest::addColumn<qint64>("ms");
        QTest::addColumn<QString>("english");
        QTest::addColumn<QString>("arabic");
        QTest::newRow("days") << qint64(47h / 1ms) << "1 day" << "يوم واحد";
        // 190 minutes are 3 hours and 10 minutes; the 10 minutes are dropped.
        QTest::newRow("hours") << qint64(190min / 1ms) << "3 hours" << "3 ساعات";
        QTest::newRow("minutes") << qint64(3599s / 1ms) << "59 minutes" << "59 دقيقة";
        // 1,799,800 ms still count as 30 minutes, although 3599 s above stay at 59 minutes: a few
        // missing milliseconds are forgiven, a missing second isn't.
        QTest::newRow("nearly half an hour") << qint64(30min / 1ms) - 200 << "30 minutes" << "30 دقيقة";
        QTest::newRow("one minute") << qint64(90s / 1ms) << "1 minute" << "دقيقة واحدة";
        QTest::newRow("seconds") << qint64(59s / 1ms) << "59 seconds" << "59 ثانية";
        QTest::newRow("two") << qint64(2s / 1ms) << "2 seconds" << "ثانيتان";
        QTest::newRow("under a second") << qint64(999) << "" << "";
        QTest::newRow("over") << qint64(-5000) << "" << "";
    }
    void roundsDownToTheLargestUnit()
    {
        QFETCH(qint64, ms);
        QFETCH(QString, english);
        QFETCH(QString, arabic);
        ManualClock clock;
        Translations texts;
        // Nothing advances this clock, so exactly ms milliseconds are left in both comparisons.
        const QDateTime end = clock.now().addMSecs(ms);
        texts.setLocale("en");
        QCOMPARE(remainingDurationText(clock, texts, end), english);
        texts.setLocale("ar");
        QCOMPARE(remainingDurationText(clock, texts, end), arabic);
    }

    void saysNothingWithoutAnEnd()
    {
        QCOMPARE(restrictionRemainingText(ManualClock(), Translations(), QDateTime()), QString());
    }
};

QTEST_GUILESS_MAIN(RemainingTimeTest)
#include "test_remaining_time.moc"
