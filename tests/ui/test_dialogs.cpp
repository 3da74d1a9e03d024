// Questions, notices and pages as somebody with a keyboard meets them.
#include "base/Assets.h"
#include "base/Translations.h"
#include "services/UserSettings.h"
#include "support/ManualClock.h"
#include "support/Places.h"
#include "support/Platform.h"
#include "ui/Dialogs.h"
#include "ui/FloatingPlace.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QQuickView>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

using Answer = std::optional<QVariant>;

// Opens real dialogs over a small page, plays the keyboard, and checks answers, focus and what
// stays open; further tests try the placing of panels, the timing of notices and the navigator's
// last page. A dialog is awaited by a coroutine in a Scope, which puts its result into a
// std::optional<Answer>: empty while the dialog is open, holding an empty Answer once it was
// dismissed without a choice. Window and `m_dialogs` are shared, so a test has to leave no dialog
// open, and init() sets the host again. Time passes by hand on manual clocks, except for focus and
// fading, which are waited for.
class DialogsTest : public QObject
{
    Q_OBJECT

    Translations m_texts;
    UserSettings m_settings{nullptr};
    Theme m_theme{m_settings};
    Dialogs m_dialogs{nullptr};
    ManualClock m_clock;
    ScriptedHttp m_http;
    QTemporaryDir m_folder;
    // Built from the three members above it, so it has to stay below them.
    Pictures m_pictures{m_http, m_clock, m_folder.path()};
    QQuickView m_view;

    static inline const QVariantMap harmless = {{"title", "Go on?"}, {"text", "Now"}};
    // `danger` moves the first focus from OK to Cancel.
    static inline const QVariantMap dangerous = {{"title", "Delete?"}, {"text", "All"}, {"danger", true}};

    // The page's first child, the text field, to which the keyboard has to return when a dialog
    // closes.
    QQuickItem *field() const { return m_view.rootObject()->childItems().constFirst(); }
    // Buttons are told apart by their label. Empty when nothing has the focus.
    QString focusedText() const
    {
        return m_view.activeFocusItem() ? m_view.activeFocusItem()->property("text").toString() : "";
    }
    // Looks at the window and not at `m_dialogs`, so it stays true while an answered dialog is
    // still fading out. That is why the tests wait for it to become false.
    bool isDialogOpen() const
    {
        const QList<QQuickItem *> layers = m_view.contentItem()->childItems();
        return std::any_of(layers.begin(), layers.end(),
                           [](QQuickItem *each) { return each->inherits("QQuickOverlay") && each->isVisible(); });
    }

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_texts.setLocale("en");
        m_view.engine()->addImportPath("qrc:/qt/qml");
        QQmlComponent component(m_view.engine());
        // Each part serves a test: the field holds the focus at first, the five buttons are more
        // than their frame of 100 pixels shows, and the shortcut takes F2 away before a view can
        // get it.
        component.setData(R"(
            import QtQuick
            import Tavu.Ui
            Item {
                id: page
                AppTextField { focus: true; text: "name" }
                Flickable {
                    y: 100; width: 200; height: 100; contentHeight: column.height
                    Column { id: column; Repeater { model: 5; AppButton { text: index } } }
                }
                FocusInSight { within: page }
                Shortcut { sequence: "F2" }
            })",
                          {});
        QObject *page = component.create();
        QVERIFY2(page, qPrintable(component.errorString()));
        m_view.setContent({}, nullptr, page);
        m_view.setResizeMode(QQuickView::SizeRootObjectToView);
        m_view.resize(800, 600);
        m_view.show();
        QVERIFY(QTest::qWaitForWindowActive(&m_view));
        field()->forceActiveFocus();
    }

    void answersKeys_data()
    {
        QTest::addColumn<QVariantMap>("question");
        QTest::addColumn<QList<int>>("keys");
        // An invalid QVariant stands for no answer.
        QTest::addColumn<QVariant>("answer");
        QTest::newRow("Enter agrees") << harmless << QList<int>{Qt::Key_Return} << QVariant(true);
        QTest::newRow("Enter destroys nothing") << dangerous << QList<int>{Qt::Key_Return} << QVariant(false);
        QTest::newRow("Tab and Space choose") << dangerous << QList<int>{Qt::Key_Tab, Qt::Key_Space} << QVariant(true);
        QTest::newRow("so do the arrows") << dangerous << QList<int>{Qt::Key_Down, Qt::Key_Space} << QVariant(true);
        QTest::newRow("to the right") << dangerous << QList<int>{Qt::Key_Right, Qt::Key_Space} << QVariant(true);
        // Cancel is the leftmost button, so the focus stays there and Space presses it.
        QTest::newRow("there is nothing at the left")
            << dangerous << QList<int>{Qt::Key_Left, Qt::Key_Space} << QVariant(false);
        // From OK the first Tab leads to Cancel and the second back to OK, not out to the page.
        QTest::newRow("Tab stays in the dialog")
            << harmless << QList<int>{Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Return} << QVariant(true);
        QTest::newRow("Escape is no answer") << harmless << QList<int>{Qt::Key_Escape} << QVariant();
    }
    void answersKeys()
    {
        QFETCH(QVariantMap, question);
        QFETCH(QList<int>, keys);
        QFETCH(QVariant, answer);
        std::optional<Answer> given;
        Scope flow;
        flow.run([&]() -> Task<> { given = co_await m_dialogs.showAppDialog("ConfirmDialog", question); });
        // Keys sent before a button has the focus would go to the page below.
        QTRY_VERIFY(focusedText() == "OK" || focusedText() == "Cancel");
        for (const int key : keys)
            QTest::keyClick(&m_view, Qt::Key(key));
        QTRY_VERIFY(given);
        // A dismissed dialog gives an empty Answer, which becomes the invalid QVariant of the
        // Escape row.
        QCOMPARE(given->value_or(QVariant()), answer);
        // The next row needs the same start: no dialog, and the keyboard in the field.
        QTRY_VERIFY(!isDialogOpen());
        QTRY_VERIFY(field()->hasActiveFocus());
    }

    void scrollsToTheKeyboard()
    {
        // Starts in the text field, so the fifth Tab reaches the fifth button, whose text is its
        // index, 4.
        for (int i = 0; i < 5; ++i)
            QTest::keyClick(&m_view, Qt::Key_Tab);
        QCOMPARE(focusedText(), "4");
        QQuickItem *last = m_view.activeFocusItem();
        // The frame begins at 100 and is 100 high, so a button that ends below 200 would be cut
        // off or hidden.
        QVERIFY(last->mapToScene({0, last->height()}).y() <= 200);
        field()->forceActiveFocus();
    }

    void keepsTheKeyboardFromWhatLiesBelow()
    {
        Scope flow;
        flow.run([&]() -> Task<> { co_await m_dialogs.showAppDialog("ConfirmDialog", harmless); });
        QTRY_COMPARE(focusedText(), "OK");
        // The page asks for the focus while the dialog is open, and the dialog has to get it back.
        field()->forceActiveFocus();
        QTRY_COMPARE(focusedText(), "OK");
        QTest::keyClick(&m_view, Qt::Key_Escape);
        QTRY_VERIFY(!isDialogOpen());
        QTRY_VERIFY(field()->hasActiveFocus());
    }

    void givesTheKeyboardBackWhenOneOpensAnother()
    {
        Scope flow;
        // The second dialog opens as soon as the first is answered, while the first is still
        // fading out.
        flow.run([&]() -> Task<> {
            co_await m_dialogs.showAppDialog("ConfirmDialog", harmless);
            co_await m_dialogs.showAppDialog("ConfirmDialog", dangerous);
        });
        QTRY_COMPARE(focusedText(), "OK");
        QTest::keyClick(&m_view, Qt::Key_Return);
        QTRY_COMPARE(focusedText(), "Cancel");
        QTest::qWait(300); // until the first has faded out
        // Answers the second only if the end of the first hasn't taken the focus from Cancel.
        QTest::keyClick(&m_view, Qt::Key_Return);
        QTRY_VERIFY(!isDialogOpen());
        QTRY_VERIFY(field()->hasActiveFocus());
    }

    void closesWithWhoeverAsked()
    {
        Scope flow;
        flow.run([&]() -> Task<> { co_await m_dialogs.showAppDialog("ConfirmDialog", harmless); });
        QTRY_VERIFY(isDialogOpen());
        // Whoever awaited the answer is gone, so the dialog must close without anybody having
        // chosen.
        flow.end();
        QTRY_VERIFY(!isDialogOpen());
    }

    void closesWithItsPageUnlessItHasToBeRead()
    {
        // A copy, so that the question shared by the tests stays as it is.
        QVariantMap important = harmless;
        important.insert("outlastsPage", true);
        std::optional<Answer> given;
        std::optional<Answer> read;
        Scope flows;
        flows.run([&]() -> Task<> { given = co_await m_dialogs.showAppDialog("ConfirmDialog", harmless); });
        flows.run([&]() -> Task<> { read = co_await m_dialogs.showAppDialog("ConfirmDialog", important); });
        m_dialogs.dismissWithPage();
        // No events are processed in between: the answer has to be there when dismissWithPage()
        // returns.
        QVERIFY(given && !read);
        m_dialogs.dismissAll();
        QVERIFY(read);
        QTRY_VERIFY(!isDialogOpen());
    }

    void closesWithItsHost()
    {
        std::optional<Answer> given;
        Scope flow;
        flow.run([&]() -> Task<> { given = co_await m_dialogs.showAppDialog("ConfirmDialog", harmless); });
        QTRY_VERIFY(isDialogOpen());
        m_dialogs.setHost(nullptr);
        // Answered, but with nothing.
        QVERIFY(given && !*given);
        QTRY_VERIFY(!isDialogOpen());
    }

    void escapeDismissesOnlyTheUpperOne()
    {
        std::optional<Answer> lower;
        std::optional<Answer> upper;
        Scope flows;
        flows.run([&]() -> Task<> { lower = co_await m_dialogs.showAppDialog("ConfirmDialog", harmless); });
        // The first has to be open and focused before the second comes, so that it is surely the
        // lower one.
        QTRY_COMPARE(focusedText(), "OK");
        flows.run([&]() -> Task<> { upper = co_await m_dialogs.showAppDialog("ConfirmDialog", dangerous); });
        QTRY_COMPARE(focusedText(), "Cancel");
        QTest::keyClick(&m_view, Qt::Key_Escape);
        QTRY_VERIFY(upper);
        QVERIFY(!lower && m_dialogs.isOpen());
        // The focus goes back to the dialog below and not to the page, so the next Return answers
        // that one.
        QTRY_COMPARE(focusedText(), "OK");
        QTest::keyClick(&m_view, Qt::Key_Return);
        QTRY_VERIFY(lower);
        QVERIFY(lower->value_or(false).toBool() && !m_dialogs.isOpen());
    }

    // What has opened by itself is in nobody's way for long, unless he does something with it.
    void leavesTheUserFreeWhenItOpenedByItself()
    {
        // From here on `m_dialogs` goes by this clock, also in the tests that follow.
        m_dialogs.watchInput(m_clock);
        QVariantMap uncalled = harmless;
        // This marks a dialog that nobody called for, and that doesn't take the keyboard.
        uncalled.insert("focus", false);
        std::optional<Answer> lower;
        std::optional<Answer> upper;
        Scope flows;
        flows.run([&]() -> Task<> { lower = co_await m_dialogs.showAppDialog("ConfirmDialog", uncalled); });
        QTRY_VERIFY(isDialogOpen());
        QVERIFY(!m_dialogs.mayOpen());
        // After ten seconds untouched it no longer stands in the way of another, though it is
        // still open.
        m_clock.advance(10s);
        QVERIFY(m_dialogs.mayOpen());
        QVERIFY(m_dialogs.isBusy()); // it would hide what isn't a dialog
        flows.run([&]() -> Task<> { upper = co_await m_dialogs.showAppDialog("ConfirmDialog", uncalled); });
        QVERIFY(!m_dialogs.mayOpen());
        m_clock.advance(10s);
        QVERIFY(m_dialogs.mayOpen());
        QTest::keyClick(&m_view, Qt::Key_Escape); // closes only what he sees
        QTRY_VERIFY(upper);
        // The Escape counts as doing something while the lower one was in sight. So that one now
        // blocks others however long it stays.
        m_clock.advance(1min);
        QVERIFY(!lower && !m_dialogs.mayOpen());
        QTest::keyClick(&m_view, Qt::Key_Escape);
        QTRY_VERIFY(lower);
        // With nothing open any more, a few seconds without a key are enough.
        m_clock.advance(4s);
        QTRY_VERIFY(m_dialogs.mayOpen());
        flows.run([&]() -> Task<> { co_await m_dialogs.showAppDialog("ConfirmDialog", harmless); });
        m_clock.advance(1min);
        QVERIFY(!m_dialogs.mayOpen()); // he has opened this one himself
        flows.end();
        flows.run([&]() -> Task<> { co_await m_dialogs.showAppDialog("ConfirmDialog", uncalled); });
        QVERIFY(!m_dialogs.mayOpen());
        flows.end();
        // No time has passed since it closed: one that went away by itself leaves no pause, unlike
        // one that was closed with a key.
        QVERIFY(m_dialogs.mayOpen()); // another one may take its place at once
        QTRY_VERIFY(!isDialogOpen());
        QTest::sendKeyEvent(QTest::Shortcut, &m_view, Qt::Key_F2, "", {}); // no view gets such a key
        QVERIFY(!m_dialogs.mayOpen());
    }

    void isDismissedWhenItCannotBeShown()
    {
        Dialogs nowhere(nullptr);
        std::optional<Answer> given;
        Scope flow;
        flow.run([&]() -> Task<> { given = co_await nowhere.showAppDialog("ConfirmDialog"); });
        QVERIFY(given && !*given);
        // Otherwise the next check could pass with the answer from before.
        given.reset();
        // Has to be announced before the warning comes. The test also fails if it never comes.
        QTest::ignoreMessage(QtWarningMsg, QRegularExpression("NoSuchDialog can't be shown"));
        flow.run([&]() -> Task<> { given = co_await m_dialogs.showAppDialog("NoSuchDialog"); });
        QVERIFY(given && !*given);
    }

    void placesPanelsBesideWhatWasTapped_data()
    {
        QTest::addColumn<QRectF>("anchor");
        QTest::addColumn<double>("height");
        QTest::addColumn<QPointF>("place");
        // The panel is 300 wide. Its right edge is that of the anchor, 500 - 300 = 200, and it
        // begins 8 below it, 140 + 8 = 148.
        QTest::newRow("below") << QRectF(400, 100, 100, 40) << 200.0 << QPointF(200, 148);
        // Below it would end at 548 + 200 = 748, outside the 600 of the window, so it goes above:
        // 500 - 8 - 200 = 292.
        QTest::newRow("above") << QRectF(400, 500, 100, 40) << 200.0 << QPointF(200, 292);
        // 100 - 300 would be -200, so the margin of 12 holds.
        QTest::newRow("at the left edge") << QRectF(0, 100, 100, 40) << 200.0 << QPointF(12, 148);
        // Below it would end at 758, above it would begin at -98. It is held at the upper margin
        // and covers the anchor.
        QTest::newRow("too tall for both sides") << QRectF(400, 310, 100, 40) << 400.0 << QPointF(200, 12);
        // Centred in the window: (800 - 300) / 2 = 250 and (600 - 200) / 2 = 200.
        QTest::newRow("beside nothing") << QRectF() << 200.0 << QPointF(250, 200);
    }
    void placesPanelsBesideWhatWasTapped()
    {
        QFETCH(QRectF, anchor);
        QFETCH(double, height);
        QTEST(FloatingPlace::anchoredPanelOffset(anchor, height, {800, 600}), "place");
    }

    void showsEachNoticeForItsOwnTime()
    {
        ManualClock clock;
        Notices notices(clock);
        notices.showSnackBar("first", Notices::Failure, 4s);
        clock.advance(3s);
        // The first notice had one second left. That must not cut the second short, which gets its
        // full 2 s: visible after 1.9, gone after 2.
        notices.showSnackBar("second", Notices::Plain, 2s);
        clock.advance(1900ms);
        QVERIFY(notices.isVisible());
        QCOMPARE(notices.text(), "second");
        clock.advance(100ms);
        QVERIFY(!notices.isVisible());

        // Fifteen words can't be read in that time.
        notices.showSnackBar(QString("word ").repeated(15), Notices::Plain, 2s);
        // Asked for 2 s, yet it is still there after 5, and gone by 10.
        clock.advance(5s);
        QVERIFY(notices.isVisible());
        clock.advance(5s);
        QVERIFY(!notices.isVisible());
    }

    // What became of several payments can be known in the same moment.
    void showsForSureWhatIsToldNowhereElse()
    {
        ManualClock clock;
        Notices notices(clock);
        notices.showForSure("rose");
        notices.showForSure("crown");
        // The second waits for its turn instead of replacing the first.
        QCOMPARE(notices.text(), "rose");
        clock.advance(8s);
        QCOMPARE(notices.text(), "crown");
        clock.advance(1s);
        // An ordinary notice goes in front at once, but "crown" isn't lost: it comes back when the
        // other's 4 s are over.
        notices.showSnackBar("copied");
        QCOMPARE(notices.text(), "copied");
        clock.advance(4s);
        QCOMPARE(notices.text(), "crown");
        notices.hide();
        QVERIFY(!notices.isVisible());
    }

    void keepsANoticeForWhoComesBack()
    {
        ManualClock clock;
        Notices notices(clock);
        notices.showSnackBar("removed", Notices::Plain, 4s);
        clock.advance(3s);
        // Three of the four seconds are spent. The count stands still while the window is
        // inactive, so after the hour exactly one second is left.
        notices.setWindowActive(false);
        clock.advance(1h);
        QVERIFY(notices.isVisible());
        notices.setWindowActive(true);
        clock.advance(999ms);
        QVERIFY(notices.isVisible());
        clock.advance(1ms);
        QVERIFY(!notices.isVisible());
    }

    void keepsTheLastPage()
    {
        Navigator navigator(nullptr);
        navigator.addRoute(Navigator::home, QUrl("qrc:/home.qml"));
        navigator.restart(Navigator::home);
        navigator.push("/nowhere"); // an unknown name opens the home screen
        QCOMPARE(navigator.page("/nowhere"), QUrl("qrc:/home.qml"));
        navigator.pop();
        // The first pop() leaves the page just pushed, this one finds only the last page and must
        // keep it.
        navigator.pop();
        QCOMPARE(navigator.route(), Navigator::home);
        QCOMPARE(navigator.depth(), 1);
    }

    // Runs before each test, since closesWithItsHost() takes the host away.
    void init() { m_dialogs.setHost(m_view.rootObject()); }
};

QTEST_MAIN(DialogsTest)
#include "test_dialogs.moc"
