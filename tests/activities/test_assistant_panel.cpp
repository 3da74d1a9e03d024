// The conversation with the assistant, used with the mouse.
#include "AssistantStage.h"
#include "support/Wait.h"

#include <QClipboard>
#include <QTest>

using namespace std::chrono_literals;

// Sends real mouse and key events to the panel and checks what reaches the clipboard, the launcher
// and the network. Most steps go through three helpers: `answer` brings a finished answer onto the
// panel, `words` reads it back without its markup, and `place` turns one of its words into a point
// to click. The scripted clock and the window's own events run separately, so a test advances the
// first and then waits for the second.
class AssistantPanelTest : public QObject
{
    Q_OBJECT

private:
    // Lets the assistant answer, and waits until the panel shows an answer that begins like this.
    static void answer(AssistantStage &stage, const QString &text, const QString &beginning)
    {
        stage.chat().submitAssistantMessage("Hi");
        stage.stream().write(say(text) + "data: [DONE]\n");
        // Rows change in steps of the scripted clock, so time must pass before waiting for the
        // text can help.
        stage.clock.advance(300ms);
        QTRY_VERIFY(words(stage).startsWith(beginning));
        // A point found by `place` would be wrong by the time of the click if the list were still
        // moving.
        QTRY_VERIFY(!stage.list()->property("isGliding").toBool());
    }

    // The text of the latest answer, as the panel shows it.
    static QString words(const AssistantStage &stage)
    {
        QQuickItem *field = stage.latestAnswer();
        QString text;
        // `getText` gives plain characters, whose positions fit `positionToRectangle`. Markup
        // would shift them.
        QMetaObject::invokeMethod(field, "getText", Q_RETURN_ARG(QString, text), Q_ARG(int, 0),
                                  Q_ARG(int, field->property("length").toInt()));
        return text;
    }

    // Returns the middle of that word in the latest answer, in the window's coordinates.
    static QPoint place(const AssistantStage &stage, const QString &word)
    {
        QQuickItem *field = stage.latestAnswer();
        const QString text = words(stage);
        QRectF letter;
        // For "page" at the start of the text this asks for position 2, in the middle of the word.
        // The first occurrence counts, so a test needs words that don't appear earlier.
        QMetaObject::invokeMethod(field, "positionToRectangle", Q_RETURN_ARG(QRectF, letter),
                                  Q_ARG(int, int(text.indexOf(word) + word.size() / 2)));
        return field->mapToScene(letter.center()).toPoint();
    }

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // An answer that arrives in one piece never grows, but must be shown all the same.
    void showsEachMessage()
    {
        AssistantStage stage;
        stage.show();
        QVERIFY(QTest::qWaitForWindowExposed(&stage.view));
        answer(stage, "one", "one");
        stage.chat().submitAssistantMessage("Hi");
        QTRY_VERIFY(words(stage).contains("..."));
        stage.stream().write(say("two"));
        // The clock stands still after the piece, so the failure has to show up without further
        // time passing.
        stage.stream().breakOff();
        QTRY_VERIFY(words(stage).contains("❌"));
    }

    void opensWebLinksOnly()
    {
        AssistantStage stage;
        stage.show();
        // Forgets what was requested up to now, so that the question is the first entry
        // afterwards.
        stage.http.requests.clear();
        answer(
            stage,
            "[page](https://tavu.example/a) [local](file:///etc/passwd) [script](javascript:alert(1)) ![cat](https://evil.example/cat.png)",
            "page");
        stage.http.requests.removeFirst(); // the question
        for (const char *word : {"local", "script", "cat"})
            QTest::mouseClick(&stage.view, Qt::LeftButton, {}, place(stage, word));
        QVERIFY(stage.launcher.opened.isEmpty());
        QTest::mouseClick(&stage.view, Qt::LeftButton, {}, place(stage, "page"));
        QCOMPARE(stage.launcher.opened, QList<QUrl>{QUrl("https://tavu.example/a")});
        // With the question removed, anything left would be a fetch caused by the image or by a
        // click.
        QVERIFY(stage.http.requests.isEmpty());
    }

    void copiesWhatIsClickedAndSelectsWhatIsDragged()
    {
        AssistantStage stage;
        stage.show();
        answer(stage, "some **bold** words and more of them", "some");
        // Prepares the reply to the sheet that asks about copying, which the click brings up.
        stage.dialogs.answers["AssistantCopySheet"] << QVariant(true);
        QTest::mouseClick(&stage.view, Qt::LeftButton, {}, place(stage, "words"));
        // A click copies the answer as it was written, stars included, whereas the selection below
        // copies what is seen.
        QCOMPARE(QGuiApplication::clipboard()->text(), "some **bold** words and more of them");

        QTest::mousePress(&stage.view, Qt::LeftButton, {}, place(stage, "some"));
        // Moves in several steps, as a real drag does, and not in one jump from press to release.
        for (const char *word : {"bold", "words", "them"})
            QTest::mouseMove(&stage.view, place(stage, word));
        QTest::mouseRelease(&stage.view, Qt::LeftButton, {}, place(stage, "them"));
        QTest::keySequence(&stage.view, QKeySequence::Copy);
        // The drag begins and ends in the middle of a word, so only the words between are certain
        // to be whole.
        QVERIFY(QGuiApplication::clipboard()->text().contains("bold words and more"));

        // The invisible signs that hold a link together in an Arabic answer aren't copied.
        answer(stage, "هذا هو العنوان المطلوب في الغرفة\n\nhttps://tavu.example", "هذا");
        // The keys go to the item with the focus, which must be the answer for its selection to be
        // copied.
        stage.latestAnswer()->forceActiveFocus();
        QMetaObject::invokeMethod(stage.latestAnswer(), "selectAll");
        QTest::keySequence(&stage.view, QKeySequence::Copy);
        // The blank line between the paragraphs is copied as a single line break.
        QCOMPARE(QGuiApplication::clipboard()->text(), "هذا هو العنوان المطلوب في الغرفة\nhttps://tavu.example");
    }

    void asksWhatWasTyped()
    {
        AssistantStage stage;
        stage.show();
        QVERIFY(QTest::qWaitForWindowActive(&stage.view));
        for (const char letter : QByteArray("x[1:3] "))
            QTest::keyClick(&stage.view, letter);
        QCoreApplication::processEvents();
        QTest::keyClick(&stage.view, Qt::Key_Return);
        // The space typed at the end is gone, while the brackets and the colon arrive unchanged.
        QCOMPARE(stage.http.body()["message"], "x[1:3]");
    }

    // While an answer grows, the list follows it, unless the user has scrolled up to read there.
    void keepsThePlace()
    {
        AssistantStage stage;
        stage.show();
        // Forty paragraphs are more than the window can hold, so there is something to scroll.
        answer(stage, QString("line\n\n").repeated(40), "line");
        // The distance between the list's position and its end. 0 means that the latest line is in
        // view.
        const auto fromEnd = [&] {
            return stage.list()->property("end").toDouble() - stage.list()->property("contentY").toDouble();
        };
        stage.chat().submitAssistantMessage("More");
        stage.clock.advance(300ms);
        for (int i = 0; i < 5; ++i) {
            stage.stream().write(say(QString("line\n\n").repeated(10)));
            stage.clock.advance(100ms);
        }
        // Five pieces of ten lines make 50. Both conditions are needed, as the list may still
        // glide after the text is complete.
        QTRY_VERIFY(words(stage).count("line") == 50 && !stage.list()->property("isGliding").toBool());
        QTRY_COMPARE(fromEnd(), 0.0);
        const double place = stage.list()->property("contentY").toDouble() - 300;
        stage.list()->setProperty("contentY", place);
        const double height = stage.latestAnswer()->height();
        stage.stream().write(say(QString("line\n\n").repeated(10)));
        stage.clock.advance(100ms);
        // Waits until the new lines have really been laid out. Otherwise the next check could pass
        // simply because nothing had happened yet.
        QTRY_VERIFY(stage.latestAnswer()->height() > height);
        QCOMPARE(stage.list()->property("contentY").toDouble(), place);
    }
};

QTEST_MAIN(AssistantPanelTest)
#include "test_assistant_panel.moc"
