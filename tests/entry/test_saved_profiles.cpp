/*
 * Checks how saved profiles and the last used identity are kept in the preferences. The list is
 * stored under one key as texts of the form name|avatar; the tests write such texts directly, call
 * the profiles object and compare what it returns or leaves stored. All tests share the same
 * preferences, so init() has to empty them each time, or one test's list would reach the next.
 */
#include "entry/SavedProfiles.h"
#include "support/Platform.h"

#include <QTest>

class SavedProfilesTest : public QObject
{
    Q_OBJECT

    MemoryPreferences m_preferences;
    ServiceAddresses m_addresses{"https://tavu.example"};
    SavedProfiles m_profiles{m_preferences, m_addresses};

    QStringList stored() { return *m_preferences.texts("saved_profiles"); }

private Q_SLOTS:
    void init()
    {
        m_preferences.values = {};
        m_preferences.available = true;
    }

    void readsNamesWithBars()
    {
        // The last bar ends the name, so "Ali|7|a12" gives the name "Ali|7". An address is
        // recognised even with more text behind it, which is dropped. An entry without a bar
        // yields no profile.
        m_preferences.write("saved_profiles", QStringList{"ليلى|a12", "no avatar", "سارة|https://x/1.png|more",
                                                          "a|b|https://x/2.png", "Ali|7|a12", "Ali|7|", "عمر|"});
        const QList<SavedProfile> expected = {
            {"ليلى", "a12"}, {"سارة", "https://x/1.png"}, {"a|b", "https://x/2.png"}, {"Ali|7", "a12"}, {"Ali|7", ""},
            {"عمر", ""}};
        QCOMPARE(m_profiles.loadSavedProfiles(), expected);
    }

    void changesOnlyOneEntry()
    {
        m_preferences.write("saved_profiles", QStringList{"ليلى|1", "unreadable", "Omar|2"});
        QVERIFY(m_profiles.upsertSavedProfile({"ليلى", "3"}));
        // Names differ by case, so "omar" is appended instead of replacing "Omar".
        QVERIFY(m_profiles.upsertSavedProfile({"omar", "4"}));
        QCOMPARE(stored(), QStringList({"ليلى|3", "unreadable", "Omar|2", "omar|4"}));
        QVERIFY(m_profiles.deleteSavedProfile({"Omar", "2"}));
        QCOMPARE(stored(), QStringList({"ليلى|3", "unreadable", "omar|4"}));
    }

    void keepsTheListWhenItCantBeRead()
    {
        m_preferences.write("saved_profiles", QStringList{"ليلى|1"});
        m_preferences.available = false;
        // Writing now would replace the unread list by Omar alone.
        QVERIFY(!m_profiles.upsertSavedProfile({"Omar", "2"}));
        m_preferences.available = true;
        QCOMPARE(stored(), QStringList("ليلى|1"));
    }

    void remembersTheLastIdentity()
    {
        QCOMPARE(m_profiles.lastIdentity(), SavedProfile({"", "https://tavu.example/avtr/uploads/avatar_1.png"}));
        m_profiles.storeLastIdentity({"ليلى", "a7"});
        // Deleting a profile that isn't in the list succeeds too, and leaves another name's
        // identity alone.
        QVERIFY(m_profiles.deleteSavedProfile({"عمر", "a2"}));
        QCOMPARE(m_profiles.lastIdentity(), SavedProfile({"ليلى", "a7"}));
        QVERIFY(m_profiles.deleteSavedProfile({"ليلى", "a7"}));
        QCOMPARE(m_profiles.lastIdentity(), SavedProfile({"", "a7"})); // else the deleted name would be offered again
    }
};

QTEST_GUILESS_MAIN(SavedProfilesTest)
#include "test_saved_profiles.moc"
