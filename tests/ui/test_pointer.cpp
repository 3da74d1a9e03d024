// A click must hit what the user saw: with a double click, in lists that change, and in menus.
#include "support/ManualClock.h"
#include "ui/MenuEntries.h"
#include "ui/Pointer.h"
#include "ui/StillRows.h"

#include <QQuickView>
#include <QSignalSpy>
#include <QStandardItemModel>
#include <QTest>

#include <random>

// Sends a click with the given time. Qt Test would choose times at which two clicks never make a double click.
static void clickAt(QWindow &window, const QPointF &point, ulong time, Qt::MouseButton button = Qt::LeftButton)
{
    // The fourth argument is the state after the event: the button is down with the press, and
    // none is with the release, which follows 5 ms later.
    qt_handleMouseEvent(&window, point, point, button, button, QEvent::MouseButtonPress, {}, int(time));
    qt_handleMouseEvent(&window, point, point, {}, button, QEvent::MouseButtonRelease, {}, int(time) + 5);
}

// The tests share one window, one page and one clock, so each starts by emptying told or by
// letting enough time pass that earlier clicks no longer matter.
class PointerTest : public QObject
{
    Q_OBJECT

    QQuickView m_view;
    ManualClock m_clock;
    // Holds on to the view and the clock, as the pointer below also does to the popups. The order
    // of these fields is the order in which they are made, and has to stay.
    OpenPopups m_popups{m_view, m_clock};
    Pointer m_pointer{m_view, m_clock, m_popups};
    // The time stamp for the next event, in milliseconds. pass() moves it together with the clock,
    // while some tests move it alone.
    ulong m_time = 1'000'000;

    QString told() const { return m_view.rootObject()->property("told").toString(); }

    // What the last press has changed is drawn before the time passes.
    void pass(int milliseconds)
    {
        // Listens before the frame is asked for, so its signal can't be missed. If no frame comes,
        // the time stays as it was.
        QSignalSpy drawn(&m_view, &QQuickWindow::frameSwapped);
        m_view.update();
        QVERIFY(drawn.wait());
        m_clock.advance(Clock::Duration(milliseconds));
        m_time += ulong(milliseconds);
    }

private Q_SLOTS:
    void initTestCase()
    {
        m_view.engine()->addImportPath("qrc:/qt/qml");
        QQmlComponent component(m_view.engine());
        // The places stand 100 pixels apart and add their letters to told, so a test chooses a
        // behaviour by its x and reads what was hit. As soon as told isn't empty, the places at
        // 200 and 900 jump to 1800, and the ones below them, with d and l, come to light. Emptying
        // told brings them back.
        component.setData(R"(
            import QtQuick
            import QtQuick.Templates as T
            import Tavu.Ui
            Item {
                id: page
                property string told
                function tell(what) { told += what }
                component Place: T.Button { implicitWidth: 90; implicitHeight: 40 }

                Place { onClicked: page.tell("a"); Pointer.onMenuAsked: at => page.tell("m" + at.x) }
                Place { x: 100; autoRepeat: true; onClicked: page.tell("b") }
                Place { x: page.told ? 1800 : 200; onClicked: page.tell("c") } // and the next one comes in its place
                Place { x: 200; z: -1; onClicked: page.tell("d") }
                Place { x: 300; onClicked: dialog.open() }
                Place { x: 600; onClicked: { page.tell("g"); height += 20 } }
                component Turned: Place { text: page.told.length % 2 ? "Unfollow" : "Follow" }
                Turned { x: 700; onClicked: page.tell("i") }
                Turned { x: 800; property bool costsNothing: true; onClicked: page.tell("j") }
                component Row: Place { property bool costsNothing: true; text: "Unfollow" }
                Row { x: page.told ? 1800 : 900; onClicked: page.tell("k") } // then the list moves up
                Row { x: 900; z: -1; onClicked: page.tell("l") }
                T.Menu {
                    objectName: "menu"
                    x: 300; width: 90; height: 40
                    contentItem: Place { onClicked: page.tell("h") }
                }
                T.Popup {
                    id: dialog
                    objectName: "dialog"
                    x: 300; width: 90; height: 40; modal: true; focus: true; closePolicy: T.Popup.CloseOnPressOutside
                    onClosed: page.tell("z")
                    contentItem: Place { onClicked: page.tell("e") }
                }
                TextEdit { x: 400; width: 90; height: 40; text: "word"; selectByMouse: true; onSelectedTextChanged: if (selectedText) page.told = selectedText }
                Item { x: 500; width: 90; height: 40; TapHandler { onTapped: page.tell("f") } }
                Flickable {
                    objectName: "list"
                    x: 400; y: 50; width: 90; height: 40; contentHeight: 400
                    HoverHandler {}
                    T.Control { width: 90; height: 400 }
                }
                component List: T.Popup {
                    property alias way: rows.contentY
                    width: 90; height: 40; modal: true
                    contentItem: Flickable { id: rows; contentHeight: 400; Place { width: 90; height: 400 } }
                }
                List { objectName: "lower"; x: 10 }
                List { objectName: "upper"; x: 50 }
            })",
                          {});
        QObject *page = component.create();
        QVERIFY2(page, qPrintable(component.errorString()));
        m_view.setContent({}, nullptr, page);
        // Ends at 1000, so what jumps to 1800 can't be seen or hit.
        m_view.resize(1000, 100);
        m_view.show();
        QVERIFY(QTest::qWaitForWindowExposed(&m_view));
    }

    void countsClicks_data()
    {
        QTest::addColumn<int>("x");
        QTest::addColumn<QList<int>>("pauses"); // before each further click
        QTest::addColumn<QString>("told");
        QTest::newRow("two clicks are two") << 10 << QList<int>{600} << "aa";
        QTest::newRow("a double click is one") << 10 << QList<int>{150} << "a";
        QTest::newRow("so are three") << 10 << QList<int>{150, 150} << "a";
        QTest::newRow("some buttons are pressed fast") << 110 << QList<int>{150, 150} << "bbb";
        // The third click comes 450 ms after d has appeared, which is too soon.
        QTest::newRow("what comes into the place gets none") << 210 << QList<int>{150, 300} << "c";
        // Here the third click comes 1400 ms after d has appeared, but only 800 ms after a press
        // that was refused. It isn't enough, while the 1000 ms of the next row are.
        QTest::newRow("nor does it later") << 210 << QList<int>{600, 800} << "c";
        QTest::newRow("until he has seen it") << 210 << QList<int>{600, 1000} << "cd";
        QTest::newRow("a dialog that opened neither takes nor minds it") << 310 << QList<int>{150} << "";
        QTest::newRow("nor one that he can't have read") << 310 << QList<int>{600, 800} << "";
        // The place grows by 20 with each click, which doesn't make it a new one that must be seen
        // first.
        QTest::newRow("what grows is pressed on") << 610 << QList<int>{600} << "gg";
        // The first click turns Follow into Unfollow, and a press 900 ms later, after one that was
        // refused, doesn't count yet.
        QTest::newRow("what has been done isn't undone") << 710 << QList<int>{300, 600} << "i";
        QTest::newRow("until he has seen that it can be") << 710 << QList<int>{600, 1000} << "ii";
        // Round brackets make a list of six times 300, so seven clicks within 1800 ms. None of the
        // pauses is long enough by itself, and still one more click gets through.
        QTest::newRow("nor may his impatience keep him from it") << 710 << QList<int>(6, 300) << "ii";
        // With costsNothing set, even the second half of a double click counts, though the text
        // has changed.
        QTest::newRow("a switch is turned back at once") << 810 << QList<int>{150, 600} << "jjj";
        QTest::newRow("a double click takes one off the list") << 910 << QList<int>{150} << "k";
        QTest::newRow("the next one can follow soon") << 910 << QList<int>{500} << "kl";
        // The last click comes 1200 ms after the first, much later than the one that counted in
        // the row above. The hasty ones in between are what keeps it out.
        QTest::newRow("but not by impatience") << 910 << QList<int>{300, 300, 600} << "k";
        QTest::newRow("words are chosen") << 410 << QList<int>{150} << "word";
        QTest::newRow("what is no button gets both") << 510 << QList<int>{150} << "ff";
    }
    void countsClicks()
    {
        QFETCH(int, x);
        QFETCH(QList<int>, pauses);
        // Also brings back the places that had moved away.
        m_view.rootObject()->setProperty("told", "");
        pass(2000);
        clickAt(m_view, {double(x), 20}, m_time);
        for (const int pause : pauses) {
            pass(pause);
            clickAt(m_view, {double(x), 20}, m_time);
        }
        QTEST(told(), "told");
        pass(1000);
        // Below the row of places. The one that grows has reached 80 after its two clicks, so y 90
        // is still free.
        clickAt(m_view, {680, 90}, m_time); // closes what is open
    }

    // What he has opened himself takes a press at once, but not from a double click.
    void answersWhoHasAsked()
    {
        m_view.rootObject()->setProperty("told", "");
        pass(2000);
        clickAt(m_view, {310, 20}, m_time);
        pass(50);
        // 50 ms later at the same point, this is the other half of the double click that opened
        // the dialog, and must do nothing.
        clickAt(m_view, {310, 20}, m_time);
        QCOMPARE(told(), "");
        // The same moment, but 65 pixels away. That is no double click, and since the user opened
        // the dialog himself he needn't wait.
        clickAt(m_view, {375, 20}, m_time);
        QCOMPARE(told(), "e");
        pass(1000);
        clickAt(m_view, {680, 90}, m_time);
        pass(1000);
    }

    // A popup that opens by itself takes no press until it can have been seen there, wherever the pointer comes from.
    // Menus do.
    void letsPopupsStand()
    {
        for (const char *name : {"dialog", "menu"}) {
            const bool isMenu = QLatin1String(name) == "menu";
            QObject *popup = m_view.rootObject()->findChild<QObject *>(name);
            m_view.rootObject()->setProperty("told", "");
            // Opened by a call and not by a click, as when a program shows something unasked.
            QMetaObject::invokeMethod(popup, "open");
            pass(300);
            clickAt(m_view, {310, 20}, m_time);
            QCOMPARE(told(), isMenu ? "h" : "");
            if (isMenu)
                continue;
            // Moving the dialog starts the wait again. It has been open for 600 ms at the next
            // click, but only 300 in this place. 100 ms later a press counts, 30 pixels aside so
            // that it makes no double click.
            popup->setProperty("y", 20);
            pass(300);
            clickAt(m_view, {315, 40}, m_time);
            QCOMPARE(told(), "");
            pass(100);
            clickAt(m_view, {345, 40}, m_time);
            QCOMPARE(told(), "e");
            popup->setProperty("y", 0);
            pass(1000);
            // The press closes the dialog, which tells z, but doesn't reach the button under it.
            // Half a second later the same point gives a.
            clickAt(m_view, {20, 20}, m_time); // beside it, so he sees again what was there
            pass(500);
            clickAt(m_view, {20, 20}, m_time);
            QCOMPARE(told(), "eza");
        }
    }

    void letsGoOnAfterTheWheel()
    {
        m_view.rootObject()->setProperty("told", "");
        pass(2000);
        clickAt(m_view, {210, 20}, m_time);
        pass(500);
        QWheelEvent turn({210, 20}, {210, 20}, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        // Between the two clicks are only 500 ms, and without the wheel even 600 don't suffice for
        // d, as countsClicks() shows. Whoever turns the wheel has looked again, so the press
        // counts at once.
        QCoreApplication::sendEvent(&m_view, &turn);
        clickAt(m_view, {210, 20}, m_time);
        QCOMPARE(told(), "cd");
    }

    void pressesInAListThatStillMoves()
    {
        QQmlComponent component(m_view.engine());
        component.setData("import QtQuick; import QtQuick.Templates as T\n"
                          "ListView { id: list; property int pressed: 0; y: 200; width: 90; height: 120; model: 100\n"
                          "           delegate: T.Button { width: 90; height: 40; onClicked: ++list.pressed } }",
                          {});
        // Taken from the page again at the end of the test. Only the parent for drawing is set
        // below, so the list still belongs to this pointer.
        const std::unique_ptr<QObject> list(component.create());
        qobject_cast<QQuickItem *>(list.get())->setParentItem(m_view.rootObject());
        pass(2000);
        QWheelEvent turn({45, 260}, {45, 260}, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        turn.setTimestamp(m_time);
        QCoreApplication::sendEvent(&m_view, &turn);
        // The click has to fall while the list is moving. The 20 pixels show that it has set off,
        // and the next line that it hasn't come to rest.
        QTRY_VERIFY(list->property("contentY").toDouble() > 20);
        QVERIFY(list->property("moving").toBool());
        clickAt(m_view, {45, 260}, m_time += 100);
        QCOMPARE(list->property("pressed"), 1);
    }

    void opensMenus()
    {
        m_view.rootObject()->setProperty("told", "");
        clickAt(m_view, {30, 20}, m_time += 1000, Qt::RightButton);
        QCOMPARE(told(), "m30"); // and it isn't pressed
        // The first child is the place with a, the only one that answers when a menu is asked for.
        QQuickItem *row = m_view.rootObject()->childItems().constFirst();
        row->setX(-20); // the list has gone on
        // The same point of the window, 30, is now 50 within the place, as that begins at -20. The
        // position has to be reckoned from where the place is now.
        clickAt(m_view, {30, 20}, m_time += 700, Qt::RightButton);
        QCOMPARE(told(), "m30m50");
        row->setX(0);
        // This place has nothing for menus, so told stays as it is.
        clickAt(m_view, {110, 20}, m_time += 1000, Qt::RightButton);
        row->forceActiveFocus();
        // The keys have no point, so the middle of the focused place is taken: 45 of 90.
        QTest::keyClick(&m_view, Qt::Key_Menu);
        QTest::keyClick(&m_view, Qt::Key_F10, Qt::ShiftModifier);
        QCOMPARE(told(), "m30m50m45m45");
    }

    void letsListsStopAfterARightClick()
    {
        const QObject *list = m_view.rootObject()->findChild<QObject *>("list");
        clickAt(m_view, {420, 70}, m_time += 1000, Qt::RightButton);
        QWheelEvent turn({420, 70}, {420, 70}, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        turn.setTimestamp(m_time += 1000);
        QCoreApplication::sendEvent(&m_view, &turn);
        // Wait until it moves before waiting for its rest. A list that had never started would
        // also be at rest.
        QTRY_VERIFY(list->property("contentY").toReal() > 0);
        QTRY_VERIFY(!list->property("moving").toBool());
    }

    // Of two open dialogs the wheel scrolls only the upper one, also where the pointer is over both.
    void turnsTheWheelInTheUpperDialog()
    {
        QObject *lower = m_view.rootObject()->findChild<QObject *>("lower");
        QObject *upper = m_view.rootObject()->findChild<QObject *>("upper");
        for (QObject *dialog : {lower, upper}) {
            // Opened one after the other, so that the second surely lies above the first.
            QMetaObject::invokeMethod(dialog, "open");
            QTRY_VERIFY(dialog->property("opened").toBool());
        }
        const auto turnAt = [this](const QPointF &place) {
            QWheelEvent turn(place, m_view.mapToGlobal(place), {}, {0, -120}, Qt::NoButton, Qt::NoModifier,
                             Qt::NoScrollPhase, false);
            turn.setTimestamp(m_time += 1000);
            QCoreApplication::sendEvent(&m_view, &turn);
        };
        // The lower one reaches from 10 to 100 and the upper one from 50 to 140, so at 20 there is
        // only the lower one and at 70 there are both.
        turnAt({20, 20});
        QCOMPARE(upper->property("way"), 0.0);
        turnAt({70, 20});
        QTRY_VERIFY(upper->property("way").toDouble() > 0);
        // Covers both turns: the lower one moves neither where it lies alone nor where it is
        // covered.
        QCOMPARE(lower->property("way"), 0.0);
        for (QObject *dialog : {upper, lower})
            QMetaObject::invokeMethod(dialog, "close");
    }

    // While rows are held, they stay as they were, whatever the source does. Afterwards they are as the source has
    // them.
    void holdsRowsStill()
    {
        // The fixed seed gives the same changes in each run, so a failure can be repeated.
        std::minstd_rand random(7);
        // From 0 to count - 1, so count may not be zero.
        const auto any = [&](int count) { return int(random() % uint(count)); };
        QStandardItemModel source;
        StillRows rows;
        rows.setSource(&source);
        const auto texts = [](const QAbstractItemModel &model) {
            QStringList all;
            for (int row = 0; row < model.rowCount(); ++row)
                all << model.index(row, 0).data(Qt::DisplayRole).toString();
            return all;
        };
        // No text is used twice, so a row that is missing, doubled or misplaced shows up in the
        // comparison.
        int next = 0;
        // Inserts, removes, renames or moves one row, and always inserts if there is none. For a
        // move the last place is allowed too: with one row taken out, count - 1 is the end.
        const auto change = [&] {
            const int count = source.rowCount();
            if (const int what = any(4); count == 0 || what == 0)
                source.insertRow(any(count + 1), new QStandardItem(QString::number(next++)));
            else if (what == 1)
                source.removeRow(any(count));
            else if (what == 2)
                source.item(any(count))->setText(QString::number(next++));
            else
                source.insertRow(any(count), source.takeRow(any(count)));
        };
        for (int round = 0; round < 200; ++round) {
            for (int step = 0; step < 5; ++step)
                change();
            QCOMPARE(texts(rows), texts(source));
            rows.setHeld(true);
            const int before = rows.rowCount();
            // The 1 keeps any() from getting a zero when there are no rows. A persistent index
            // follows its row, so it would tell if the row was moved.
            const QPersistentModelIndex one = rows.index(any(before + 1), 0);
            const int place = one.row();
            for (int step = 0; step < 8; ++step) {
                change();
                // Rows may be added while held, but none may go, even if the source has removed
                // it.
                QVERIFY(rows.rowCount() >= before);
                QCOMPARE(one.row(), place);
            }
            // While held, count() tells what the source has, and rowCount() what is still shown.
            QCOMPARE(rows.count(), source.rowCount());
            rows.setHeld(false);
            QCOMPARE(texts(rows), texts(source));
        }
    }

    void holdsEntriesStill()
    {
        const auto entry = [](const QString &id) { return QVariantMap{{"id", id}}; };
        const QVariantList before{entry("profile"), entry("ban")};
        // The profile is gone from the new entries but keeps its place, marked as not ready. The
        // ban therefore stays second, and the gift goes to the end, though it comes first in the
        // new list. Nothing moves under the pointer.
        const QVariantList kept = keepEntries(before, {entry("gift"), entry("ban")});
        QCOMPARE(kept, (QVariantList{QVariantMap{{"id", "profile"}, {"isReady", false}}, entry("ban"), entry("gift")}));
    }
};

QTEST_MAIN(PointerTest)
#include "test_pointer.moc"
