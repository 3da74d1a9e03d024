/*
 * Checks which files a folder's rows show, and who is asked when a file is to be chosen. The first
 * test reads real files of set ages through the model's roles. The second asks one AppFilePicker
 * several times, while the system's picker first answers and then counts as missing.
 */
#include "support/ScriptedDialogs.h"
#include "support/ScriptedFilePicker.h"
#include "support/Wait.h"
#include "ui/AppFilePicker.h"
#include "ui/FileRows.h"

#include <QTemporaryDir>

class FilesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void showsFoldersAndTheNewestOfTheWantedFiles()
    {
        const QTemporaryDir folder;
        const QDateTime now = QDateTime::currentDateTime();
        for (const auto &[name, age] : {std::pair("old.jpg", 9), std::pair("NEW.PNG", 1), std::pair("song.mp3", 0)}) {
            QFile file(folder.filePath(name));
            QVERIFY(file.open(QFile::WriteOnly));
            QVERIFY(file.setFileTime(now.addDays(-age), QFile::FileModificationTime));
        }
        QVERIFY(QDir(folder.path()).mkdir("travel"));
        FileRows rows;
        rows.setFolder(folder.path());
        rows.setEndings(FileWish::pictures());
        // Reading goes on after the setters have returned, so the rows count only from here.
        QTRY_VERIFY(!rows.isReading());
        QStringList names;
        for (int row = 0; row < rows.rowCount(); ++row)
            names << rows.data(rows.index(row), rows.roleNames().key("name")).toString();
        // song.mp3 is the newest but no picture, so it is left out. NEW.PNG, one day old, stands
        // before old.jpg with nine days, and its capitals don't matter.
        QCOMPARE(names, QStringList({"travel", "NEW.PNG", "old.jpg"}));
    }

    void asksItselfWhereTheSystemCant()
    {
        ScriptedFilePicker system;
        ScriptedDialogs dialogs;
        AppFilePicker files(system, dialogs);
        const FileWish wish{.title = "Choose", .endings = {"mp3"}};
        system.choice = "/music/a.mp3";
        QCOMPARE(wait(files.pickFile(wish)), "/music/a.mp3");
        system.choice = QString();
        QCOMPARE(wait(files.pickFile(wish)), "");
        // An empty choice is an answer too, and must not bring up the app's own dialog.
        QVERIFY(dialogs.shown.isEmpty());

        system.isMissing = true;
        dialogs.answers["FileDialog"] = {QVariant("/songs/b.mp3"), std::nullopt};
        QCOMPARE(wait(files.pickFile(wish)), "/songs/b.mp3");
        QCOMPARE(wait(files.pickFile(wish)), "");
        // The second dialog began where the first choice lay: /songs/b.mp3 gives /songs.
        QCOMPARE(dialogs.latest["folder"], "/songs");
    }
};

QTEST_GUILESS_MAIN(FilesTest)
#include "test_files.moc"
