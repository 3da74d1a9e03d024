// The field where messages are written, as somebody types into it.
#include "base/Assets.h"
#include "base/Translations.h"
#include "services/UserSettings.h"
#include "support/ManualClock.h"
#include "support/Places.h"
#include "ui/Carets.h"
#include "ui/Theme.h"

#include <QQuickItem>
#include <QQuickView>
#include <QSignalSpy>
#include <QStyleHints>
#include <QTest>

using namespace std::chrono_literals;

// Types into a real MessageField in a real window and checks its text, its direction, its
// `submitted` signal and the blinking of its caret. All tests share the one field, which init()
// empties and focuses before each of them. type() lets the program handle events after each
// letter, while press() and the hand-made key events go straight to the window, for keys that need
// a native code or must follow each other without a pause.
class ChatKeysTest : public QObject
{
    Q_OBJECT

    Translations m_texts;
    UserSettings m_settings{nullptr};
    Theme m_theme{m_settings};
    QQuickView m_view;
    QQuickItem *m_box = nullptr;

    // The editor inside the box. Focus, alignment and caret positions are asked of it, the text of
    // the box.
    QQuickItem *area() const { return m_box->property("field").value<QQuickItem *>(); }
    QString text() const { return m_box->property("text").toString(); }
    bool isRightToLeft() const { return area()->property("horizontalAlignment").toInt() == Qt::AlignRight; }

    // Only for Latin-1 letters, as toLatin1() turns others into 0.
    void type(const QString &text)
    {
        for (const QChar letter : text) {
            QTest::keyClick(&m_view, letter.toLatin1());
            QCoreApplication::processEvents(); // the program has handled a key before the next one comes
        }
    }

    // `nativeKey` goes in as the native virtual key, which tells the left Shift from the right
    // one. Both events are handled before this returns, so a caller can check the outcome at once.
    void press(Qt::Key key, Qt::KeyboardModifiers modifiers, quint32 nativeKey = 0)
    {
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, key, modifiers, 0, nativeKey, 0);
            QCoreApplication::sendEvent(&m_view, &event);
        }
    }

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_view.engine()->addImportPath("qrc:/qt/qml");
        QQmlComponent component(m_view.engine());
        component.setData("import Tavu.Ui\nMessageField {}", {});
        m_box = qobject_cast<QQuickItem *>(component.create());
        // create() gives null when the QML has errors, and errorString() then tells which.
        QVERIFY2(m_box, qPrintable(component.errorString()));
        m_view.setContent({}, nullptr, m_box);
        m_view.show();
        // Without an active window the field would have no active focus.
        QVERIFY(QTest::qWaitForWindowActive(&m_view));
    }

    void init()
    {
        m_texts.setLocale("en");
        m_box->setProperty("text", "");
        area()->forceActiveFocus();
    }

    void makesEmojiWhileOneTypes_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("shown");
        // Nothing needs to be typed after this smiley for it to change.
        QTest::newRow("at once") << "hello :)" << "hello 😊";
        QTest::newRow("several") << ":D<3 " << "😃❤️ ";
        // From here on nothing may change: what looks like a smiley stays as typed when more
        // follows directly, as in ":(hot)", or when it is part of a link or a time.
        QTest::newRow("a number") << "room :303 " << "room :303 ";
        QTest::newRow("a remark") << "tea :(hot) " << "tea :(hot) ";
        QTest::newRow("link") << "https://a.example/:D" << "https://a.example/:D";
        QTest::newRow("the program's own link") << "tavu://room/42" << "tavu://room/42";
        QTest::newRow("time") << "at 10:30" << "at 10:30";
    }
    void makesEmojiWhileOneTypes()
    {
        QFETCH(QString, typed);
        type(typed);
        QTEST(text(), "shown");
    }

    void letsTheCaretRest()
    {
        ManualClock clock;
        const Carets carets(clock, m_view);
        // A flash time of 0 is how Qt says that carets don't blink. The hint belongs to the whole
        // application.
        const auto blinks = [] { return QGuiApplication::styleHints()->cursorFlashTime() > 0; };
        // The two rounds last 18 s together, so the caret still blinks at the end only if "b" has
        // begun the count anew.
        for (const char *letter : {"a", "b"}) {
            type(letter);
            clock.advance(9s);
            QVERIFY(blinks());
        }
        // Now it is 10 s since "b".
        clock.advance(1s);
        QVERIFY(!blinks());
        QTest::mouseClick(&m_view, Qt::LeftButton);
        QVERIFY(blinks());
    }

    void makesEmojiHoweverFastOneTypes()
    {
        // No events are processed between these keys, so whatever the field puts off until later
        // is still undone when Return comes.
        for (const char *letter : {":", ")", " ", "<", "3"}) {
            for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
                QKeyEvent event(type, letter[0], {}, letter);
                QCoreApplication::sendEvent(&m_view, &event);
            }
        }
        press(Qt::Key_Return, {});
        QCOMPARE(text(), "😊 <3"); // the chat makes an emoji of what stands at the end
    }

    void sendsWithEnterAndBreaksLinesWithShift()
    {
        // The box is known here only as a QQuickItem, so its QML signal has to be named as a
        // string.
        QSignalSpy submitted(m_box, SIGNAL(submitted()));
        type("a");
        QTest::keyClick(&m_view, Qt::Key_Return, Qt::ShiftModifier);
        type("b");
        QCOMPARE(submitted.count(), 0);
        // The Enter of the number pad is a key of its own, and must send just like Return.
        QTest::keyClick(&m_view, Qt::Key_Enter, Qt::KeypadModifier);
        QCOMPARE(submitted.count(), 1);
        // The text is still there after the signal: the field doesn't clear itself on sending.
        QCOMPARE(text(), "a\nb");
    }

    void turnsTheDirectionWithControlAndShift()
    {
        // Qt::Key_Shift is the same for both sides, so the native key has to tell them apart.
        constexpr quint32 leftShift = 0xFFE1, rightShift = 0xFFE2;
        QVERIFY(!isRightToLeft());
        press(Qt::Key_Shift, Qt::ControlModifier | Qt::ShiftModifier, rightShift);
        QVERIFY(isRightToLeft());
        press(Qt::Key_Shift, Qt::ControlModifier | Qt::ShiftModifier, leftShift);
        QVERIFY(!isRightToLeft());
        press(Qt::Key_Control, Qt::ControlModifier | Qt::ShiftModifier);
        QVERIFY(isRightToLeft());
        // As Windows sends them where an Arabic keyboard is installed
        for (const auto &[side, shift] :
             {std::pair(Qt::Key_Direction_L, leftShift), {Qt::Key_Direction_R, rightShift}}) {
            // The direction key comes while Shift is still down, and Shift is released after it.
            // Together they must turn the field once, to the side of the direction key. Both
            // rounds begin with the opposite direction, so each has something to turn.
            QKeyEvent down(QEvent::KeyPress, Qt::Key_Shift, Qt::ControlModifier | Qt::ShiftModifier, 0, shift, 0);
            QCoreApplication::sendEvent(&m_view, &down);
            press(side, Qt::ControlModifier | Qt::ShiftModifier);
            QKeyEvent up(QEvent::KeyRelease, Qt::Key_Shift, Qt::ControlModifier, 0, shift, 0);
            QCoreApplication::sendEvent(&m_view, &up);
            QCOMPARE(isRightToLeft(), side == Qt::Key_Direction_R);
        }
        // None of these keys may have written anything.
        QCOMPARE(text(), "");

        // A text that is there turns at once, and its full stop with it.
        const auto endsAtTheLeft = [this] {
            // Position 6 lies behind the full stop of "hello.". From right to left the stop moves
            // to the left of the word, so the caret there stands left of the one at 0.
            QRectF first, last;
            QMetaObject::invokeMethod(area(), "positionToRectangle", Q_RETURN_ARG(QRectF, first), Q_ARG(int, 0));
            QMetaObject::invokeMethod(area(), "positionToRectangle", Q_RETURN_ARG(QRectF, last), Q_ARG(int, 6));
            return last.x() < first.x();
        };
        type("hello.");
        QVERIFY(endsAtTheLeft());
        press(Qt::Key_Shift, Qt::ControlModifier | Qt::ShiftModifier, leftShift);
        QVERIFY(!endsAtTheLeft());
        // Set from outside instead of typed, and again six characters long, so that position 6 is
        // still its end.
        m_box->setProperty("text", "other.");
        press(Qt::Key_Shift, Qt::ControlModifier | Qt::ShiftModifier, rightShift);
        QVERIFY(endsAtTheLeft());

        // Who selects words presses the same keys, and another one.
        QKeyEvent shift(QEvent::KeyPress, Qt::Key_Shift, Qt::ControlModifier | Qt::ShiftModifier, 0, leftShift, 0);
        // Left Shift alone would turn the field to the left. With an arrow pressed before its
        // release it is a selection, and the direction has to stay as it was.
        QCoreApplication::sendEvent(&m_view, &shift);
        press(Qt::Key_Left, Qt::ControlModifier | Qt::ShiftModifier);
        QKeyEvent release(QEvent::KeyRelease, Qt::Key_Shift, Qt::ControlModifier, 0, leftShift, 0);
        QCoreApplication::sendEvent(&m_view, &release);
        QVERIFY(isRightToLeft());
    }
};

QTEST_MAIN(ChatKeysTest)
#include "test_chat_keys.moc"
