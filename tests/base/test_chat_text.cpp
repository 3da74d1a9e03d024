/*
 * Checks what is done to written text: cleaning texts and names of invisible characters, finding
 * blank ones, cutting them at a length, putting emoji for emoticons and counting emoji. The
 * functions take a string and give back a new one or a result, and the tests share no state, so
 * their order doesn't matter and no application object is needed. Where many inputs matter, a
 * table carries each one with its expected result, and a short function below it makes the call.
 */
#include "base/ChatText.h"
#include "base/DisplayName.h"

#include <QTest>

class ChatTextTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void cleansTexts_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("oneLine");
        QTest::addColumn<QString>("cleaned");
        QTest::newRow("only blanks") << u"\u200b\u00a0\u200b\u00a0\u2003"_qs << false << "";
        QTest::newRow("a joiner and a variation alone") << u"\u200d\ufe0f"_qs << false << "";
        // A run with breaks or a tab in it becomes one blank, here three characters, while the two
        // plain blanks of the next row stay.
        QTest::newRow("breaks in one line") << "a\r\n\tb" << true << "a b";
        QTest::newRow("spaces in one line stay") << "a  b" << true << "a  b";
        QTest::newRow("many breaks") << "a\n\n\n\n\n\n\n\nb" << false << "a\n\n\n\n\nb";
        QTest::newRow("turned order") << u"ab\u202ecd\u2066e"_qs << false << "abcde";
        // The literal is split because b is a hex digit and would else belong to \x7f.
        QTest::newRow("control letters") << QString("a\x01\x02\x7f"
                                                    "b")
                                         << false << "ab";
        QTest::newRow("tags of flags") << u"x\U000E0061y"_qs << false << "xy";
        // Tag letters stay only after the black flag, and only up to the closing U+E007F; the one
        // behind it is dropped like the lone one above.
        QTest::newRow("a flag") << u"🏴\U000E0067\U000E0062\U000E007F\U000E0061"_qs << true
                                << u"🏴\U000E0067\U000E0062\U000E007F"_qs;
        QTest::newRow("a non-joiner") << u"می\u200cخواهم"_qs << false << u"می\u200cخواهم"_qs;
        // A non-joiner doesn't let the pile grow anew: of the six marks, three and one stay, and
        // the two behind the second non-joiner go.
        QTest::newRow("a pile of marks around a non-joiner") << u"a\u0301\u0301\u0301\u200c\u0301\u200c\u0301\u0301"_qs
                                                             << false << u"a\u0301\u0301\u0301\u200c\u0301\u200c"_qs;
        QTest::newRow("no-break spaces") << u"\u00a0a\u00a0b\u00a0"_qs << false << "a b";
        QTest::newRow("a name like another's")
            << u"A\u200dl\u00adi\ufe0f \u2800O\u3164m\u034far\u200d"_qs << true << "Ali Omar";
        QTest::newRow("a name like nothing") << u"\u3164\u2800\u200d\u00ad"_qs << true << "";
        QTest::newRow("a text like nothing") << u"\u3164\u2800\n\u00ad"_qs << false << "";
        QTest::newRow("a variation beyond the first plane") << u"\U000E0100"_qs << false << "";
        QTest::newRow("an empty note") << u"\U0001D159"_qs << false << "";
        QTest::newRow("a note") << u"\U0001D15F"_qs << false << u"\U0001D15F"_qs;
        // The blank U+2800 stays between dots, while the rows above drop it from a name and from a
        // text with nothing else in it.
        QTest::newRow("a drawing of dots") << u"\u28ff\u2800\u28ff"_qs << false << u"\u28ff\u2800\u28ff"_qs;
        QTest::newRow("joined and varied emoji") << u"❤️‍🔥 1️⃣ 🏳️‍🌈 👩🏽‍💻"_qs << true
                                                 << u"❤️‍🔥 1️⃣ 🏳️‍🌈 👩🏽‍💻"_qs;
        QTest::newRow("a family") << u"👨‍👩‍👧"_qs << true << u"👨‍👩‍👧"_qs;
    }
    void cleansTexts()
    {
        QFETCH(QString, text);
        QFETCH(bool, oneLine);
        QTEST(sanitizeText(text, oneLine ? Lines::One : Lines::Many, 100), "cleaned");
    }

    // Else somebody could enter under a name that nobody may have.
    void sendsANameAsTheOthersReadIt()
    {
        const QString name = u" Ta\u200cvu\u2060  \u202eTeam\u3164"_qs;
        QCOMPARE(normalizeDisplayName(name), "Tavu Team");
        // Cleaning a clean name again must change nothing, or the others would read it
        // differently.
        QCOMPARE(normalizeDisplayName(name), sanitizeSingleLine(normalizeDisplayName(name)));
    }

    // An announcement is judged before it is cleaned.
    void seesThatNothingWouldBeLeft()
    {
        QVERIFY(isVisuallyBlank(u"\u200f\u2060\ufeff \U000E0061"_qs));
        QVERIFY(!isVisuallyBlank(u"\u200fم"_qs));
    }

    void cutsBetweenCodePoints()
    {
        // Each face has two UTF-16 units: the limit of 64 counts code points, so 128 units are
        // left.
        QCOMPARE(sanitizeSingleLine(u"😀"_qs.repeated(70)), u"😀"_qs.repeated(64));
        QCOMPARE(sanitizeChatText(clearAllMarker.toString()), clearAllMarker);
    }

    void dropsHalfPairs()
    {
        // The low half stands before the last high one, which makes no pair, so all three halves
        // go.
        const QString half = QString("a") + QChar(0xD83D) + "b" + QChar(0xDE00) + QChar(0xD83D);
        QCOMPARE(removeLoneSurrogates(half), "ab");
        QCOMPARE(removeLoneSurrogates(u"a😀"_qs), u"a😀"_qs);
        QVERIFY(sanitizeChatText(half).startsWith('a'));
    }

    void replacesEmoticonsOutsideLinks_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("replaced");
        QTest::newRow("plain") << "hi :) XD xd <3" << u"hi 😊 😆 xd ❤️"_qs;
        QTest::newRow("link") << "see https://a.example/:) :)" << u"see https://a.example/:) 😊"_qs;
        QTest::newRow("link with a capital") << "Https://a.example/x" << "Https://a.example/x";
        QTest::newRow("the program's own link") << "tavu://room/42 :/" << u"tavu://room/42 😕"_qs;
        QTest::newRow("link ends at a bracket") << "www.a.example <3" << u"www.a.example ❤️"_qs;
        // Nothing is replaced here. A letter right before the sign keeps it, as in hello:), and so
        // does a digit right behind it, as in room :303 and 2 <30.
        for (const char *plain : {"رقم الغرفة:303", "room :303", "code:345", "note:see", "C:/Users", "at 10:30", "a:/b",
                                  "(plan B)", "A) tea B) coffee", "ملاحظة:(مهم)", "me:@ali", "2 <30", "hello:)"})
            QTest::newRow(plain) << plain << plain;
        QTest::newRow("several") << ":D<3 :)" << u"😃❤️ 😊"_qs;
    }
    void replacesEmoticonsOutsideLinks()
    {
        QFETCH(QString, text);
        QTEST(replaceEmoticonsWithEmoji(text), "replaced");
    }

    // Older programs take these letters for emoji, and countEmojiAsOlderClients() counts as they do.
    void tellsEmojiFromLetters()
    {
        const QString letters = u"漢字かな한글ﷺﻼ"_qs;
        QCOMPARE(countRealEmoji(letters), 0);
        // size() counts UTF-16 units; each of these eight letters takes one, so it equals the
        // number of code points.
        QCOMPARE(countEmojiAsOlderClients(letters), letters.size());
        const QString emoji = u"😀🇸🇦⭐❤️㊗"_qs;
        QCOMPARE(countRealEmoji(emoji), 7); // code points: the flag and the heart have two each
        QCOMPARE(countEmojiAsOlderClients(emoji), 7);
        QCOMPARE(countEmojiAsOlderClients("مرحبا abc 123"), 0);
    }
};

QTEST_APPLESS_MAIN(ChatTextTest)
#include "test_chat_text.moc"
