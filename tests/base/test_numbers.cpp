/*
 * Checks that readWholeNumber() reads a typed whole number, also with blanks around it, a sign, or
 * Arabic and Persian digits, and gives no number for the malformed texts in the table.
 */
#include "base/Numbers.h"

#include <QTest>

class NumbersTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void readsWhatPeopleType_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<std::optional<qint64>>("number");
        const auto row = [](const char *text, std::optional<qint64> number) {
            QTest::newRow(text) << QString(text) << number;
        };
        row("90", 90);
        row(" +90\n", 90);
        row("-5", -5);
        row("٩٠", 90);
        row("۱۲۳", 123); // as in Persian
        row("9223372036854775807", std::numeric_limits<qint64>::max());
        // The last is the largest qint64 plus one: it gives nothing instead of wrapping round to a
        // negative number.
        for (const char *none : {"", "-", "0x10", "1e3", "1.5", "9 0", "12a", "9223372036854775808"})
            row(none, std::nullopt);
    }
    void readsWhatPeopleType()
    {
        QFETCH(QString, text);
        QTEST(readWholeNumber(text), "number");
    }
};

QTEST_APPLESS_MAIN(NumbersTest)
#include "test_numbers.moc"
