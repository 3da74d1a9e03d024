/*
 * Checks the texts that Translations makes from a key and named values in English and Arabic. Each
 * row of the table names a locale, a key, the values and the expected text, and the test function
 * builds a new Translations for each row. The rows cover names in the other script, plural forms
 * and an unknown key.
 */
#include "base/Assets.h"
#include "base/Translations.h"
#include "support/Places.h"

#include <QTest>

class TranslationsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void fillsInValues_data()
    {
        QTest::addColumn<QString>("locale");
        QTest::addColumn<QString>("key");
        QTest::addColumn<QVariantMap>("values");
        QTest::addColumn<QString>("text");
        // The invisible left-to-right and right-to-left marks. They are expected where a name in
        // the other script would otherwise turn the direction of the text around it.
        const QString fromLeft(QChar(0x200E)), fromRight(QChar(0x200F));
        const auto name = [](const QString &name) { return QVariantMap{{"name", name}}; };
        // A value is put in as it is: braces inside it aren't filled in a second time.
        QTest::newRow("a name that looks like a place for one")
            << "en" << "error.user_left" << name("{name}") << "{name} left the room";
        QTest::newRow("foreign name first")
            << "en" << "error.user_left" << name("سارة") << fromLeft + "سارة left the room";
        QTest::newRow("foreign name first, Arabic")
            << "ar" << "error.user_left" << name("Ali") << fromRight + "Ali غادر الغرفة";
        // Digits right after a name in the other script would be drawn on the wrong side of it, so
        // a mark is expected between the two.
        const QVariantMap time{{"admin", "Omar"}, {"target", "سارة"}, {"seconds", 30}};
        QTest::newRow("number behind a foreign name")
            << "en" << "error.time_renewed" << time << "Omar gave سارة" + fromLeft + " 30 more seconds to speak";
        QTest::newRow("number behind a foreign name, Arabic")
            << "ar" << "error.time_renewed" << time << "أضاف Omar" + fromRight + " 30 ثانية لوقت تحدث سارة";
        QTest::newRow("one") << "en" << "chat.new_messages" << QVariantMap{{"count", 1}} << "1 new message";
        QTest::newRow("few") << "ar" << "chat.new_messages" << QVariantMap{{"count", 3}} << "3 رسائل جديدة";
        // Arabic chooses the plural form by the last two digits: 111 ends in 11 and takes another
        // form than 3.
        QTest::newRow("many") << "ar" << "chat.new_messages" << QVariantMap{{"count", 111}} << "111 رسالة جديدة";
        // An unknown key comes back as the text itself.
        QTest::newRow("no such key") << "ar" << "no.such.key" << QVariantMap() << "no.such.key";
    }
    void fillsInValues()
    {
        QFETCH(QString, locale);
        QFETCH(QString, key);
        QFETCH(QVariantMap, values);
        Translations translations;
        translations.setLocale(locale);
        QTEST(translations.text(key, values), "text");
    }
};

QTEST_APPLESS_MAIN(TranslationsTest)
#include "test_translations.moc"
