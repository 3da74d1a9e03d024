/*
 * Checks that preferences survive on disk, also when the disk is full or the file is damaged,
 * locked or can't be written. Values are written through one PreferencesFile and read through a
 * new one, which shows what really reached the disk. Most tests share one file in a temporary
 * folder, so what one test leaves is there for the next and their order matters. The last test
 * uses preferences in memory and a ManualClock to follow the wait for a store that isn't available
 * yet.
 */
#include "platform/PreferencesFile.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

#ifdef Q_OS_UNIX
#include <csignal>
#include <sys/resource.h>
#endif

class PreferencesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void keepsEachType()
    {
        {
            PreferencesFile file(path());
            file.write("flag", false);
            // This is 2^53 + 1, the first whole number a double can't hold. Stored as a double it
            // would come back as 9'007'199'254'740'992.
            file.write("count", qint64(9'007'199'254'740'993));
            file.write("size", 24.5);
            file.write("name", "سالم");
            file.write("rooms", QStringList{"7", "42"});
            file.write("gone", 1);
            file.remove("gone");
            QCOMPARE(file.text("name"), "سالم");
        }
        // The first object is gone by now, so these values come from the disk and not from its
        // memory.
        PreferencesFile file(path());
        QCOMPARE(file.boolean("flag"), std::optional(false));
        QCOMPARE(file.integer("count"), std::optional<qint64>(9'007'199'254'740'993));
        QCOMPARE(file.real("size"), std::optional(24.5));
        QCOMPARE(file.text("name"), "سالم");
        QCOMPARE(file.texts("rooms"), QStringList({"7", "42"}));
        QVERIFY(!file.integer("gone"));
        // A value of another type counts as missing and isn't converted.
        QVERIFY(!file.boolean("name"));
        QVERIFY(!(QFile::permissions(path()) & (QFile::ReadGroup | QFile::ReadOther)));
    }

    void writesBehindTheCaller()
    {
        PreferencesFile file(path());
        file.write("later", true);
        // Each try opens the file anew, so it passes only once the value has been written without
        // flush.
        QTRY_VERIFY(PreferencesFile(path()).boolean("later"));
    }

    void writesOnceTheFileIsFree()
    {
        const QString path = m_folder.filePath("busy");
        PreferencesFile file(path);
        QVERIFY(QDir().mkdir(path)); // while a folder has this name, no file can be written
        file.write("kept", true);
        // Gives the delayed write a chance to run into the folder and fail. The value has to be
        // kept for the flush below.
        QCoreApplication::processEvents();
        QThread::msleep(20);
        QVERIFY(QDir().rmdir(path));
        file.flush();
        QVERIFY(PreferencesFile(path).boolean("kept"));
    }

    void survivesAFullDisk()
    {
#ifdef Q_OS_UNIX
        PreferencesFile file(path());
        file.write("old", true);
        file.flush();

        // The system now refuses to write to files, and tells so only when something is written.
        std::signal(SIGXFSZ, SIG_IGN);
        rlimit before;
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit drops to 0. The hard limit stays, because a process without
        // privileges could not raise it again afterwards.
        const rlimit full{.rlim_cur = 0, .rlim_max = before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        file.write("new", true);
        QVERIFY(!wait(file.stored()));
        setrlimit(RLIMIT_FSIZE, &before);
        // The failed write must not have harmed the file that was there. The key "new" has to be
        // unknown to earlier tests for the next line to hold.
        QVERIFY(PreferencesFile(path()).boolean("old"));
        QVERIFY(!PreferencesFile(path()).boolean("new"));

        // Nothing is written again here: the value that failed before is still waiting and is
        // stored now.
        QVERIFY(wait(file.stored()));
        QVERIFY(PreferencesFile(path()).boolean("new"));
#endif
    }

    void setsADamagedFileAside()
    {
        QFile damaged(path());
        // Opening a file doesn't create its folder. The folder exists because earlier tests have
        // stored preferences there.
        QVERIFY(damaged.open(QFile::WriteOnly));
        damaged.write("{\"half\": ");
        damaged.close();
        {
            PreferencesFile file(path());
            QVERIFY(file.isAvailable());
            file.write("new", true);
        }
        QVERIFY(PreferencesFile(path()).boolean("new"));
        QVERIFY(QFile::exists(path() + ".damaged"));
    }

    void readsTheLastGoodFile()
    {
        {
            PreferencesFile file(path());
            file.write("favourite", 7);
        }
        QFile spoilt(path());
        QVERIFY(spoilt.open(QFile::WriteOnly));
        // The file is there and has a size, but holds no JSON, so the value has to come from an
        // earlier copy.
        spoilt.write(QByteArray(100, '\0'));
        spoilt.close();
        QCOMPARE(PreferencesFile(path()).integer("favourite"), std::optional<qint64>(7));
        QVERIFY(QFile::remove(path())); // the disk was too full for a new one
        QCOMPARE(PreferencesFile(path()).integer("favourite"), std::optional<qint64>(7));
        // Reading a second time shows that the copy isn't used up by the first.
        QCOMPARE(PreferencesFile(path()).integer("favourite"), std::optional<qint64>(7));
    }

    void goesOnWithoutAFileThatCantBeRead()
    {
        const QString path = m_folder.filePath("locked");
        QVERIFY(QDir().mkdir(path)); // can't be opened as a file
        {
            PreferencesFile file(path);
            QVERIFY(!file.isAvailable());
            // From here on the values live in memory only. They can be read back, but stored still
            // says no and the folder stays untouched.
            file.goWithout();
            QVERIFY(file.isAvailable());
            file.write("theme", "dark");
            QCOMPARE(file.text("theme"), "dark");
            QVERIFY(!wait(file.stored()));
        }
        QVERIFY(QFileInfo(path).isDir());
    }

    void leavesAFileAloneWhileAPartOfItIsLocked()
    {
#ifdef Q_OS_LINUX
        const QString path = m_folder.filePath("half");
        QVERIFY(QFile::link("/proc/self/mem", path)); // can be opened, but its beginning can't be read
        QVERIFY(!PreferencesFile(path).isAvailable());
        // A file that can't be read may be in good order, so it must not be set aside like a
        // damaged one.
        QVERIFY(!QFile::exists(path + ".damaged"));
#endif
    }

    void tellsOnceThatNothingIsSaved()
    {
        const QString folder = m_folder.filePath("file");
        // A file stands where the folder would have to be, so the settings can't be created inside
        // it.
        QFile inItsPlace(folder);
        QVERIFY(inItsPlace.open(QFile::WriteOnly));
        PreferencesFile file(folder + "/settings.json");
        int told = 0;
        file.onSavingFailed = [&] { ++told; };
        // Saving fails for three changes in a row, but the user should hear of it once.
        for (int change = 1; change <= 3; ++change) {
            file.write("change", change);
            file.flush();
            QCoreApplication::processEvents();
        }
        QCOMPARE(told, 1);
    }

    void waitsForAStoreThatIsNotThereYet()
    {
        ManualClock clock;
        MemoryPreferences preferences;
        preferences.available = false;
        QList<Preferences *> found;
        Scope scope;
        // The coroutine uses what the lambda has captured after the call returns, so the lambda
        // needs a name and has to outlive it.
        const auto look = [&]() -> Task<> { found << co_await awaitPreferences(clock, preferences); };

        scope.run(look());
        // One second is past the last look at 900 ms, so the wait ends with a null pointer.
        clock.advance(std::chrono::seconds(1));
        QCOMPARE(found, {nullptr});

        scope.run(look());
        clock.advance(std::chrono::milliseconds(899)); // it looks again after 150, 450 and 900 ms
        preferences.available = true;
        // The store is there already, but nobody looks before 900 ms, so the only result is still
        // the null pointer of the first wait.
        QCOMPARE(found.size(), 1);
        clock.advance(std::chrono::milliseconds(1));
        QCOMPARE(found.last(), &preferences);
    }

private:
    // The folder "a" is missing at first, so the first test also shows that PreferencesFile
    // creates it.
    QString path() const { return m_folder.filePath("a/settings.json"); }

    QTemporaryDir m_folder;
};

QTEST_GUILESS_MAIN(PreferencesTest)
#include "test_preferences.moc"
