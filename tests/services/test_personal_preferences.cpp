/*
 * Checks how PersonalPreferences shares one store among several accounts, a guest (account 0) and
 * nobody. signedIn() and signedOut() switch whose personal values are seen, while other keys
 * belong to the computer and stay visible to all. What a guest has set is merged into the account
 * that he signs in to directly.
 */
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
        // No signedOut() comes before this, so signedIn() itself has to put the values of account
        // 17 away.
        preferences.signedIn(18); // the first one's session has run out
        QVERIFY(!preferences.text("saved_messages"));
        QVERIFY(!preferences.boolean("reject_private_messages"));
        QCOMPARE(preferences.text("chat_preferred_camera"), "usb-1"); // the computer's
        preferences.write("saved_messages", "hello");
        preferences.signedOut();
        QVERIFY(!preferences.text("saved_messages"));

        PersonalPreferences nextRun(m_stored);
        // The last run ended signed out, so nothing personal shows until 17 signs in again.
        QVERIFY(!nextRun.text("saved_messages"));
        nextRun.signedIn(17);
        QCOMPARE(nextRun.text("saved_messages"), "my number is …");
        // They are there before it is known who is signed in.
        QCOMPARE(PersonalPreferences(m_stored).text("saved_messages"), "my number is …");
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
        // Each kind of value merges in its own way: lists are joined with "u:2" only once, the
        // guest's text replaces the account's, and a switch that the account has set stays as it
        // was.
        QCOMPARE(preferences.texts("ignored_users_v1"), QStringList({"u:1", "u:2", "u:3"}));
        QCOMPARE(preferences.text("display_name"), "سارة");
        QCOMPARE(preferences.boolean("reject_private_messages"), false);

        preferences.signedOut();
        preferences.signedIn(0);
        preferences.write("saved_messages", "a guest's");
        // Signing out ends the guest's stay, so his text must not go to account 18, which signs in
        // later.
        preferences.signedOut();
        preferences.signedIn(18);
        QVERIFY(!preferences.text("saved_messages"));
    }
};

QTEST_GUILESS_MAIN(PersonalPreferencesTest)
#include "test_personal_preferences.moc"
