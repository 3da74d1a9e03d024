/*
 * Checks how a chat text is cut into runs of letters, emoji, links and names, and which names,
 * single emoji and links are recognised in it. The cases call plain functions with text and
 * compare what comes back, so they need no room, service or event loop. Runs are written out as
 * one string, such as "L(hey )O(@Sara)L(!)", so a row shows kinds, borders and order at once.
 */
#include "base/ChatText.h"
#include "chat/ChatLinks.h"
#include "chat/Mentions.h"
#include "chat/MessageRuns.h"

#include <QTest>

// Writes each part of the text with a letter for its kind: L letters, E emoji, U link, N name, O own name.
static QString written(const QList<MessageRun> &runs)
{
    QString all;
    // The kind serves as an index into the letters, so their order must follow the values of the
    // enum. A kind added in the middle would shift all letters after it.
    for (const MessageRun &run : runs)
        all += QString("LEUNO"[run.kind]) + u'(' + run.text + u')';
    return all;
}

class MessageRunsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void splitsTexts_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("runs");
        QTest::newRow("letters") << u"مرحبا"_qs << u"L(مرحبا)"_qs;
        QTest::newRow("East Asian letters are letters") << u"漢字"_qs << u"L(漢字)"_qs;
        QTest::newRow("emoji") << u"hi 👨‍👩‍👧❤️ ok"_qs << u"L(hi )E(👨‍👩‍👧❤️)L( ok)"_qs;
        // The full stop ends the sentence, not the link, and goes back to the letters.
        QTest::newRow("link with a full stop") << "see https://a.example/x." << "L(see )U(https://a.example/x)L(.)";
        QTest::newRow("name in a link") << "https://a.example/@Ali" << "U(https://a.example/@Ali)";
        QTest::newRow("name with words behind it") << "@Ali come here" << "N(@Ali)L( come here)";
        QTest::newRow("longest name") << "@Ali Hassan come" << "N(@Ali Hassan)L( come)";
        // "Ali" is a known name, but the word goes on, so the whole word is taken rather than its
        // beginning.
        QTest::newRow("longer word") << "@Alina" << "N(@Alina)";
        QTest::newRow("own name") << "hey @Sara!" << "L(hey )O(@Sara)L(!)";
        QTest::newRow("own name in other letters") << "@sara" << "N(@sara)";
        QTest::newRow("mail address") << "a@b.example" << "L(a@b.example)";
        QTest::newRow("alone") << "@ Ali" << "L(@ Ali)";
        QTest::newRow("blanks") << " \n " << "";
        // Half of a surrogate pair is no character by itself and is dropped.
        QTest::newRow("half a pair") << QString("a") + QChar(0xD83D) << "L(a)";
    }
    void splitsTexts()
    {
        QFETCH(QString, text);
        // The own name ends in an invisible direction mark, yet "@Sara" must match it. The empty
        // known name must not match at every "@".
        const MessageReader reader{.ownName = u"Sara\u200F"_qs, .knownNames = {"Ali", "Ali Hassan", "", "Sara"}};
        QTEST(written(buildMessageText(text, reader)), "runs");
    }

    void leavesLinksAloneWhenTheyAreOff()
    {
        QCOMPARE(written(buildMessageText("www.a.example", {.clickableLinks = false})), "L(www.a.example)");
    }

    void ringsForTheWholeNameOnly()
    {
        QCOMPARE(mentionedNames("hi @Ali, come", {}), QStringList{"Ali"});
        QCOMPARE(mentionedNames("hi @Alina", {"Ali"}), QStringList{"Alina"});
        QCOMPARE(mentionedNames("hi @Ali Hassan", {"Ali", "Ali Hassan"}), QStringList{"Ali Hassan"});
        QCOMPARE(mentionedNames("hi @ all", {""}), QStringList());
        // With a known name the "@" may stand right behind a word, unlike in the mail address
        // above.
        QCOMPARE(mentionedNames("hi@Ali, come", {"Ali"}), QStringList{"Ali"});
        // The names come back as they stand in the list, not as typed: the mark may be missing in
        // the text, and "<3" may have become a heart.
        const QStringList decorated{u"نور\u200F"_qs, "Sara <3"};
        QCOMPARE(mentionedNames(u"@نور و @Sara ❤️"_qs, decorated), decorated);
    }

    void tellsOneEmojiFromMore()
    {
        // Blanks around it don't count, and a flag, a joined family or a heart with its variation
        // selector is one emoji, though each has several code points.
        for (const QString &one : {u"👍"_qs, u" 🇸🇦 "_qs, u"👨‍👩‍👧"_qs, u"❤️"_qs})
            QVERIFY2(isSingleEmoji(one), qPrintable(one));
        for (const QString &other : {u"👍👍"_qs, u"a"_qs, u"漢"_qs, u""_qs, u"👍a"_qs})
            QVERIFY2(!isSingleEmoji(other), qPrintable(other));
    }

    void opensOnlySafeLinks_data()
    {
        QTest::addColumn<QString>("link");
        QTest::addColumn<QString>("opened"); // empty when the link must not be opened
        QTest::newRow("bare") << "www.a.example/x" << "https://www.a.example/x";
        QTest::newRow("old scheme") << "http://a.example" << "https://a.example";
        // Only the scheme is put in small letters; the path keeps its capital, as it may matter
        // there.
        QTest::newRow("capital") << "Https://a.example/X" << "https://a.example/X";
        QTest::newRow("own site") << "http://www.tavu.example/room/1" << "";
        QTest::newRow("brackets") << "<https://a.example>" << "https://a.example";
        QTest::newRow("nothing") << " " << "";
        QTest::newRow("no host") << "https://" << "";
    }
    void opensOnlySafeLinks()
    {
        QFETCH(QString, link);
        const QString normal = normalizeChatLink(link, "tavu.example");
        QTEST(isOpenableLink(normal) ? normal : QString(""), "opened");
    }
};

QTEST_APPLESS_MAIN(MessageRunsTest)
#include "test_message_runs.moc"
