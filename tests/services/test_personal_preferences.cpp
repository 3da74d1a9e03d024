#include "services/PersonalPreferences.h"
#include "support/Platform.h"

#include <QTest>

class PersonalPreferencesTest : public QObject
{
    Q_OBJECT

    MemoryPreferences m_stored;

private Q_SLOTS:
    void init() { m_stored.values = {}; }

    void twoAccountsTakeTurns()
    {
        PersonalPreferences preferences(m_stored);
        preferences.signedIn(17);
        preferences.write("saved_messages", "my number is …");
        preferences.write("reject_private_messages", true);
        preferences.write("chat_preferred_camera", "usb-1");
        preferences.signedIn(18); // the first one's session has run out
        QVERIFY(!preferences.text("saved_messages"));
        QVERIFY(!preferences.boolean("reject_private_messages"));
        QCOMPARE(preferences.text("chat_preferred_camera"), "usb-1"); // the computer's
        preferences.write("saved_messages", "hello");
        preferences.signedOut();
        QVERIFY(!preferences.text("saved_messages"));

        PersonalPreferences nextRun(m_stored);
        QVERIFY(!nextRun.text("saved_messages"));
        nextRun.signedIn(17);
        QCOMPARE(nextRun.text("saved_messages"), "my number is …");
        // They are there before it is known who is signed in.
        QCOMPARE(PersonalPreferences(m_stored).text("saved_messages"), "my number is …");
    }

    void whatOlderVersionsHaveStoredGoesToTheFirstAccount()
    {
        m_stored.values = {{"favorite_rooms", QJsonArray{"1", "2"}},
                           {"display_name", "ليلى"},
                           {"selected_avatar", "a7"},
                           {"display_name_account", 17}};
        PersonalPreferences preferences(m_stored);
        QCOMPARE(preferences.texts("favorite_rooms"), QStringList({"1", "2"}));
        preferences.signedIn(18);
        QCOMPARE(preferences.texts("favorite_rooms"), QStringList({"1", "2"}));
        QVERIFY(!preferences.text("display_name")); // it was known whose name it is
        preferences.signedIn(17);
        QVERIFY(!preferences.texts("favorite_rooms"));
    }

    // It knew whose some of them are, and kept these for all.
    void whatAnOlderVersionHasStoredIsThereAtOnce()
    {
        m_stored.values = {{"settings_account", 17}, {"chat_dark_mode", true}};
        PersonalPreferences preferences(m_stored);
        QCOMPARE(preferences.boolean("chat_dark_mode"), true); // before the key ring has told who is signed in
        preferences.signedOut();
        QVERIFY(!preferences.boolean("chat_dark_mode"));
        preferences.signedIn(17);
        QCOMPARE(preferences.boolean("chat_dark_mode"), true);
    }

    void aGuestTakesHisThingsAlong()
    {
        PersonalPreferences preferences(m_stored);
        preferences.signedIn(17);
        preferences.write("ignored_users_v1", QStringList{"u:1", "u:2"});
        preferences.write("display_name", "ليلى");
        preferences.write("reject_private_messages", false);
        preferences.signedOut();
        preferences.signedIn(0);
        preferences.write("ignored_users_v1", QStringList{"u:2", "u:3"});
        preferences.write("display_name", "سارة");
        preferences.write("reject_private_messages", true);
        preferences.signedIn(17);
        QCOMPARE(preferences.texts("ignored_users_v1"), QStringList({"u:1", "u:2", "u:3"}));
        QCOMPARE(preferences.text("display_name"), "سارة");
        QCOMPARE(preferences.boolean("reject_private_messages"), false);

        preferences.signedOut();
        preferences.signedIn(0);
        preferences.write("saved_messages", "a guest's");
        preferences.signedOut();
        preferences.signedIn(18);
        QVERIFY(!preferences.text("saved_messages"));
    }
};

QTEST_GUILESS_MAIN(PersonalPreferencesTest)
#include "test_personal_preferences.moc"
