/*
 * Checks the list of ignored users, which IgnoredUsers keeps under one key of the preferences.
 * Members are recognised by the account number in their id and others by the whole id. Changes are
 * written at once, and they must not damage a stored list that hasn't been read yet or can't be
 * read.
 */
#include "services/IgnoredUsers.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QSignalSpy>
#include <QTest>

class IgnoredUsersTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void knowsAMemberAgain()
    {
        IgnoredUsers ignored(m_clock, m_preferences);
        // Of "user_42_77" only the 42 is kept, as "u:42", so "user_42_9001" is the same member.
        // "bot-1" is kept whole, as "id:bot-1".
        ignored.changeIgnoredUser("user_42_77", true);
        ignored.changeIgnoredUser("bot-1", true);
        ignored.changeIgnoredUser("", true);

        IgnoredUsers next(m_clock, m_preferences);
        wait(next.loadIgnoredUsers());
        QVERIFY(next.isUserIgnored("user_42_9001"));
        QVERIFY(!next.isUserIgnored("user_4_77"));
        QVERIFY(next.isUserIgnored("bot-1"));
        QVERIFY(!next.isUserIgnored("bot-10"));
        QVERIFY(!next.isUserIgnored(""));

        const QSignalSpy changes(&next, &IgnoredUsers::changed);
        next.changeIgnoredUser("user_42_5", true);
        // This member is on the list already under another last number, so nothing changes and no
        // signal may come.
        QCOMPARE(changes.size(), 0);
        next.changeIgnoredUser("user_42_5", false);
        QCOMPARE(m_preferences.texts("ignored_users_v1"), QStringList("id:bot-1"));
    }

    void keepsWhatItHasNotReadYet()
    {
        m_preferences.write("ignored_users_v1", QStringList{"u:1", "u:2"});
        IgnoredUsers ignored(m_clock, m_preferences);
        // The stored list hasn't been loaded here, so the change has to read it first, or "u:3"
        // alone would replace it.
        ignored.changeIgnoredUser("user_3_77", true);
        QCOMPARE(m_preferences.texts("ignored_users_v1"), (QStringList{"u:1", "u:2", "u:3"}));
    }

    // Another program holds the settings, and lets go of them while the choice is being stored.
    void keepsAListThatItCannotRead()
    {
        struct HeldPreferences : MemoryPreferences {
            QJsonValue value(const QString &key) override
            {
                // The read still fails, and only afterwards do the preferences open up. A list
                // taken for empty here could then be written over the stored one.
                const QJsonValue found = MemoryPreferences::value(key);
                available = true;
                return found;
            }
        } preferences;
        const QStringList stored{"u:1", "u:2"};
        preferences.write("ignored_users_v1", stored);
        preferences.available = false;
        IgnoredUsers ignored(m_clock, preferences);
        ignored.changeIgnoredUser("user_3_77", true);
        // The choice holds for this run even though it can't be stored.
        QVERIFY(ignored.isUserIgnored("user_3_5"));
        preferences.available = true;
        QCOMPARE(preferences.texts("ignored_users_v1"), stored);
    }

private:
    ManualClock m_clock;
    MemoryPreferences m_preferences;
};

QTEST_GUILESS_MAIN(IgnoredUsersTest)
#include "test_ignored_users.moc"
