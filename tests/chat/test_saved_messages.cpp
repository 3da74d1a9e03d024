/*
 * Checks the nine texts that a member keeps for reuse: how they are read from the preferences,
 * when they may be written back, and how a chosen one is handed on. A store that is away, full or
 * damaged must neither change the number of texts nor cost the member what was saved. For this,
 * texts have to be read successfully before any may be saved.
 */
#include "ChatWorld.h"
#include "base/Assets.h"
#include "chat/SavedMessages.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class SavedMessagesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void alwaysHasNine_data()
    {
        QTest::addColumn<QString>("stored");
        QTest::addColumn<QString>("expected");
        // Nine texts are joined by eight bars, so eight bars alone mean nine empty texts.
        QTest::newRow("none") << "" << "||||||||";
        QTest::newRow("three") << R"(["a", "b", " c "])" << "a|b| c ||||||";
        QTest::newRow("twelve") << R"(["1","2","3","4","5","6","7","8","9","10","11","12"])" << "1|2|3|4|5|6|7|8|9";
        // A number is taken as its text, while null leaves its place empty, so "b" stays second.
        QTest::newRow("numbers") << R"([7, "b", null])" << "7|b|||||||";
        QTest::newRow("damaged") << "[\"a\", \"b" << "||||||||";
        QTest::newRow("no list") << R"({"a": 1})" << "||||||||";
    }

    void alwaysHasNine()
    {
        QFETCH(QString, stored);
        RoomWorld world;
        if (!stored.isEmpty())
            world.preferences.write("saved_messages", stored);
        SavedMessages messages(world.ui, world.preferences, world.room);
        messages.reload();
        QTEST(messages.texts().join('|'), "expected");
    }

    void losesNothingWhileTheStoreIsAway()
    {
        RoomWorld world;
        world.preferences.write("saved_messages", QString(R"(["mine"])"));
        SavedMessages messages(world.ui, world.preferences, world.room);
        world.preferences.available = false;
        messages.reload();
        // The store isn't given up at once; the state is checked after three seconds of waiting.
        world.clock.advance(3s);
        QCOMPARE(messages.state(), SavedMessages::Unreachable);
        world.preferences.available = true; // but the stored texts haven't been read yet
        // Saving now would overwrite texts that were never read, so it is refused although the
        // store is back. The reload below still finds "mine".
        messages.saveSavedMessages({"new"});
        QCOMPARE(world.notices.text(), world.texts.text("chat.saved_messages.not_saved"));

        messages.reload();
        QCOMPARE(messages.texts().value(0), "mine");
        world.preferences.available = false;
        messages.saveSavedMessages({"new"});
        QCOMPARE(messages.texts().value(0), "mine");
        world.preferences.available = true;
        // Now the store can be reached but takes nothing more. The texts shown must stay those
        // that are really stored.
        world.preferences.isFull = true;
        messages.saveSavedMessages({"new"});
        QCOMPARE(world.notices.text(), world.texts.text("chat.saved_messages.not_saved"));
        QCOMPARE(messages.texts().value(0), "mine");
        world.preferences.isFull = false;
        messages.saveSavedMessages({"new"});
        QCOMPARE(world.notices.text(), world.texts.text("chat.saved_messages.saved"));
        // One text was given, but nine are stored, the rest empty.
        QCOMPARE(*world.preferences.text("saved_messages"), R"(["new","","","","","","","",""])");
    }

    void handsOverTheChosenText()
    {
        RoomWorld world;
        world.enter();
        SavedMessages messages(world.ui, world.preferences, world.room);
        QString chosen;
        connect(&messages, &SavedMessages::chosen, this, [&](const QString &text) { chosen = text; });
        // The blanks at both ends must survive. The answer is set before the panel opens, as the
        // panel takes it from there.
        world.dialogs.answers["SavedMessagesPanel"] = {" as it is "};
        world.openers.open("saved_messages");
        QCOMPARE(chosen, " as it is ");
    }
};

QTEST_MAIN(SavedMessagesTest)
#include "test_saved_messages.moc"
