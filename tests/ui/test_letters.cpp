// People write on without looking. What they write reaches the field where they began, or nobody, and answers nothing.
#include "support/ManualClock.h"
#include "ui/Letters.h"
#include "ui/Pointer.h"

#include <QQuickView>
#include <QSignalSpy>
#include <QTest>

using namespace std::chrono_literals;

// One page serves all tests: two text fields, a button and four popups, which write what happens
// to them into "told". The tests type through the window, move the focus or open popups in
// between, and then compare the fields and "told". Only the manual clock decides whether a pause
// was long, so a test never has to wait for one.
class LettersTest : public QObject
{
    Q_OBJECT

    ManualClock m_clock;
    QQuickView m_view;
    // The order matters: the popups need the view and the clock, and the two members below need
    // the popups too.
    OpenPopups m_popups{m_view, m_clock};
    Letters m_letters{m_clock, m_view, m_popups};
    Pointer m_pointer{m_view, m_clock, m_popups};

    // Gives null for a name that isn't on the page, and the helpers below use the result
    // unchecked.
    QObject *the(const char *name) const { return m_view.rootObject()->findChild<QObject *>(name); }
    QQuickItem &field(const char *name) const { return *qobject_cast<QQuickItem *>(the(name)); }
    QString text(const char *name) const { return the(name)->property("text").toString(); }
    QString told() const { return m_view.rootObject()->property("told").toString(); }
    // Goes to the window and not to a field, so whoever has the focus, or is given the letters
    // instead, gets them. Each letter but the space has the key A, as only its text matters here.
    // The space needs its own key, because that one presses buttons.
    void type(const QString &text)
    {
        for (const QChar letter : text)
            QTest::sendKeyEvent(QTest::Click, &m_view, letter == u' ' ? Qt::Key_Space : Qt::Key_A, letter, {});
    }
    void press(Qt::Key key) { QTest::keyClick(&m_view, key); }
    void open(const char *popup)
    {
        QMetaObject::invokeMethod(the(popup), "open");
        // Waits until the popup has the keyboard. One that doesn't ask for it, like "quiet",
        // passes at once.
        QTRY_VERIFY(the(popup)->property("activeFocus").toBool() || !the(popup)->property("focus").toBool());
    }

private Q_SLOTS:
    void initTestCase()
    {
        m_view.engine()->addImportPath("qrc:/qt/qml");
        QQmlComponent component(m_view.engine());
        // "told" only grows, so it shows the order of events and their repetitions too. A Press
        // tells "enter" for Return and "click" for a click, which Space also makes. An "x" that no
        // item takes arrives at the page, which then gives the keyboard to "lines".
        component.setData(R"(
            import QtQuick
            import QtQuick.Templates as T
            Item {
                id: page
                property string told
                function tell(what) { told += what }
                Keys.onPressed: event => { if (event.text === "x") lines.forceActiveFocus() } // as the room's chat does
                Keys.onDownPressed: page.tell("down ")
                component Press: T.Button {
                    text: "!"
                    Keys.onReturnPressed: page.tell("enter ")
                    onClicked: page.tell("click ")
                }
                component Question: T.Popup { modal: true; focus: true; contentItem: Press { focus: true } }

                TextInput {
                    objectName: "line"; width: 90; height: 40; activeFocusOnPress: true
                    property string addressee
                    onAccepted: page.tell("sent " + text + " ")
                }
                TextEdit { id: lines; objectName: "lines"; x: 100; width: 90; height: 40 }
                Press { objectName: "button"; x: 200; width: 90; height: 40 }
                Question { objectName: "question" }
                Question { objectName: "quiet"; focus: false; contentItem: Press {} }
                Question { objectName: "refusal"; property bool endsWriting: true }
                T.Menu { objectName: "menu"; focus: true; contentItem: Press { focus: true } }
            })",
                          {});
        QObject *page = component.create();
        QVERIFY2(page, qPrintable(component.errorString()));
        m_view.setContent({}, nullptr, page);
        m_view.resize(700, 100);
        m_view.show();
        QVERIFY(QTest::qWaitForWindowActive(&m_view));
    }

    // Brings the shared page back to its beginning, whatever the test before has left: popups
    // closed, fields empty and visible, nothing told, and the keyboard in "line".
    void init()
    {
        for (const char *popup : {"question", "quiet", "refusal", "menu"}) {
            QMetaObject::invokeMethod(the(popup), "close");
            QTRY_VERIFY(!the(popup)->property("visible").toBool());
        }
        for (const char *each : {"line", "lines"}) {
            field(each).setProperty("text", "");
            field(each).setVisible(true);
        }
        field("line").setProperty("addressee", "Omar");
        m_view.rootObject()->setProperty("told", "");
        // Nothing lies at (650, 50), as the last button ends at 290. The click ends what was being
        // written before, as in the row "somebody clicks" below.
        QTest::mouseClick(&m_view, Qt::LeftButton, {}, {650, 50});
        QSignalSpy drawn(&m_view, &QQuickWindow::frameSwapped); // without what has closed
        m_view.update();
        QVERIFY(drawn.wait());
        // Longer than any pause in these tests, so nothing from the last one still counts as
        // recent.
        m_clock.advance(1min);
        field("line").forceActiveFocus();
    }

    // Each row's event happens between "ab" and " cd" with Return. The columns then tell where the
    // second half went: on into "line", into "lines" with a line break for Return, or to nobody.
    void belongToTheirField_data()
    {
        QTest::addColumn<std::function<void()>>("event"); // after the first letters
        QTest::addColumn<QString>("inLine");
        QTest::addColumn<QString>("inLines");
        QTest::addColumn<QString>("told");
        const auto row = [](const char *name, std::function<void()> event) -> QTestData & {
            return QTest::newRow(name) << std::move(event);
        };
        // Takes the keyboard without anything the user did, which is what he wouldn't notice while
        // writing.
        const auto takeKeys = [this] { field("lines").forceActiveFocus(); };
        // Although "lines" has the focus now, " cd" still reaches "line", and Return sends the
        // whole "ab cd" from there.
        row("another field gets the keyboard", takeKeys) << "ab cd" << "" << "sent ab cd ";
        row("a question comes", [this] { open("question"); }) << "ab cd" << "" << "sent ab cd ";
        // After a second without a letter the writing is over, and the next letters go where the
        // focus is.
        row("somebody pauses", [=, this] { takeKeys(), m_clock.advance(1s); }) << "ab" << " cd\n" << "";
        // (110, 20) lies in "lines", which begins at 100. Here the user himself has changed the
        // field, so no pause is needed.
        row("somebody clicks", [this] { QTest::mouseClick(&m_view, Qt::LeftButton, {}, {110, 20}); }) << "ab" << " cd\n"
                                                                                                      << "";
        row("somebody presses Tab", [=, this] { press(Qt::Key_Tab), takeKeys(); }) << "ab" << " cd\n" << "";
        // The second half must not go to "lines" instead: it was meant for a field that can't take
        // it any more.
        row("the field is gone", [=, this] { field("line").setVisible(false), takeKeys(); }) << "ab" << "" << "";
        row("it is gone, and nothing has come", [this] { field("line").setVisible(false); }) << "ab" << "" << "";
        // The field is still there and has the focus, but the words were for Omar. Neither " cd"
        // nor Return may reach it.
        row("it belongs to somebody else", [this] { field("line").setProperty("addressee", "All"); })
            << "ab" << "" << "";
        // Return ends the writing, so the next letters belong to the new field. The page doesn't
        // empty "line" on sending, which is why "ab" stays.
        row("it was sent, and another field comes", [=, this] { press(Qt::Key_Return), takeKeys(); }) << "ab" << " cd\n"
                                                                                                      << "sent ab ";
        row("it was sent, and is gone",
            [=, this] { press(Qt::Key_Return), field("line").setVisible(false), takeKeys(); })
            << "ab" << "" << "sent ab ";
    }
    void belongToTheirField()
    {
        QFETCH(const std::function<void()>, event);
        type("ab");
        event();
        type(" cd");
        press(Qt::Key_Return);
        QTEST(text("line"), "inLine");
        QTEST(text("lines"), "inLines");
        QTEST(told(), "told");
    }

    void followThePagesField()
    {
        // The button takes the focus from "line" but has no use for "x", which goes up to the
        // page. That gives "lines" the keyboard without writing the "x", and the space already
        // lands there instead of pressing the button.
        the("button")->setProperty("focus", true);
        type("x yz"); // the first one only calls the field
        QCOMPARE(text("lines"), " yz");
    }

    // A question takes no key before it has stood for a second, not even Escape; a menu takes them
    // at once. For the question the keys come after 300, 900 and 1000 ms, so a key that was
    // ignored doesn't start the second anew.
    void answerNothingThatHasJustCome()
    {
        for (const char *popup : {"question", "menu"}) {
            open(popup);
            m_clock.advance(300ms);
            press(Qt::Key_Escape);
            QCOMPARE(the(popup)->property("opened").toBool(), popup == QString("question"));
            // Escape has closed the menu, while the question is still open.
            if (popup == QString("menu"))
                open(popup);
            m_clock.advance(600ms);
            for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return})
                press(key);
            // "told" isn't emptied between the two rounds. The menu's first "click enter " is what
            // the question left there, and the second is its own.
            QCOMPARE(told(), popup == QString("menu") ? "click enter click enter " : "");
            m_clock.advance(100ms);
            press(Qt::Key_Space);
            press(Qt::Key_Return);
            QVERIFY(told().endsWith("click enter "));
            press(Qt::Key_Escape);
            QTRY_VERIFY(!the(popup)->property("visible").toBool());
        }
    }

    // After a click the user isn't writing, so the question takes Return and Escape without the
    // clock moving at all. Return leaves it open, and the click of the second round closes it
    // before it opens again.
    void answerWhatHeHasAskedFor()
    {
        for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Escape}) {
            QTest::mouseClick(&m_view, Qt::LeftButton, {}, {650, 50});
            open("question");
            press(key);
        }
        QCOMPARE(told(), "enter ");
        QTRY_VERIFY(!the("question")->property("visible").toBool());
    }

    // He was writing, and thinks about the next word.
    void answerNothingAfterAThought()
    {
        type("For ");
        // Less than the second that ends the writing, so the question comes in the middle of a
        // sentence.
        m_clock.advance(500ms);
        open("question");
        m_clock.advance(3s);
        // Three seconds have passed, yet these letters go on with the sentence. They reach neither
        // the field, which keeps "For ", nor the button, which the space would press.
        type(" you");
        m_clock.advance(2s); // he has seen it by now
        press(Qt::Key_Return);
        QCOMPARE(text("line") + told(), "For enter ");
    }

    void pressNothingBehindADialog()
    {
        qobject_cast<QQuickItem *>(the("button"))->forceActiveFocus();
        open("quiet"); // it leaves the keyboard to the page
        // The button still has the focus, but it lies behind a modal popup, so Space must not
        // press it.
        press(Qt::Key_Space);
        QCOMPARE(told(), "");
        field("line").forceActiveFocus();
        type("a b");
        QCOMPARE(text("line"), "a b");
        // With Tab the user goes to the dialog himself, so the next Space counts without a wait.
        press(Qt::Key_Tab); // goes into the dialog
        press(Qt::Key_Space);
        QCOMPARE(text("line") + told(), "a bclick ");
    }

    // One who was refused a private chat would else write to all.
    void reachNobodyAfterARefusal()
    {
        open("refusal");
        // The space would press the refusal's button, and the letters must not go back to the
        // field either.
        type("a secret");
        m_clock.advance(2s);
        press(Qt::Key_Escape);
        QTRY_VERIFY(!the("refusal")->property("visible").toBool());
        field("line").forceActiveFocus(Qt::PopupFocusReason); // as closing popups do
        // The focus comes back by itself and not through the user, so it is taken away again.
        QTRY_VERIFY(!field("line").hasActiveFocus());
        m_clock.advance(2s);
        m_view.rootObject()->forceActiveFocus();
        // Without the refusal, "x" would call "lines" and the rest would be written there, as in
        // followThePagesField().
        type("x secret"); // not through the page either
        press(Qt::Key_Return);
        QCOMPARE(text("line") + text("lines") + told(), "");
        m_clock.advance(1s);
        press(Qt::Key_Down); // is no letter
        QCOMPARE(told(), "down ");
        // The user has chosen the field himself, and from here letters count again.
        QTest::mouseClick(&m_view, Qt::LeftButton, {}, {10, 20});
        type("hello");
        QCOMPARE(text("line"), "hello");

        open("refusal");
        QTest::mouseClick(&m_view, Qt::LeftButton, {}, {650, 50}); // closes it
        QTRY_VERIFY(!the("refusal")->property("visible").toBool());
        field("line").forceActiveFocus(Qt::PopupFocusReason);
        // Lets waiting events run once, so that a focus taken away late would be seen. This time
        // it stays, because the user closed the refusal with a click.
        QTest::qWait(0);
        type(" all");
        QCOMPARE(text("line"), "hello all");
    }

    void comeFromInputMethodsToo()
    {
        // Such text comes as one event to the item with the focus, with no key pressed, so it
        // takes another way than type().
        const auto compose = [this](const QString &text) {
            QInputMethodEvent event;
            event.setCommitString(text);
            QCoreApplication::sendEvent(m_view.activeFocusItem(), &event);
        };
        compose("你");
        // The second sign still belongs to "line". The third finds it hidden and reaches nobody,
        // and after a second's pause the fourth goes to "lines".
        field("lines").forceActiveFocus();
        compose("好");
        QCOMPARE(text("line"), "你好");
        field("line").setVisible(false);
        compose("吗");
        m_clock.advance(1s);
        compose("好");
        QCOMPARE(text("lines"), "好");
    }
};

QTEST_MAIN(LettersTest)
#include "test_letters.moc"
