// What floats can be dragged, but not out of sight.
#include "services/UserSettings.h"
#include "ui/Theme.h"

#include <QQuickItem>
#include <QQuickView>
#include <QTest>

// Each test gets a fresh page from init(), drags with real mouse events and compares the item's
// rounded position in its parent. The page fills the window, so these numbers are window
// coordinates as well.
class FloatingItemTest : public QObject
{
    Q_OBJECT

    UserSettings m_settings{nullptr};
    // Built from the settings, so it must stay declared after them.
    Theme m_theme{m_settings};
    QQuickView m_view;
    QQuickItem *m_item = nullptr;
    QQuickItem *m_button = nullptr;

    // Moves in ten steps, as a hand does: by (200, 60) the first one goes to (20, 6) from the
    // start. Both points are in the window, not in the item.
    void drag(const QPoint &from, const QPoint &by)
    {
        QTest::mousePress(&m_view, Qt::LeftButton, {}, from);
        for (int step = 1; step <= 10; ++step)
            QTest::mouseMove(&m_view, from + by * step / 10);
        QTest::mouseRelease(&m_view, Qt::LeftButton, {}, from + by);
    }
    QPoint place() const { return m_item->position().toPoint(); }

private Q_SLOTS:
    void init()
    {
        m_view.engine()->addImportPath("qrc:/qt/qml");
        QQmlComponent component(m_view.engine());
        component.setData(R"(
            import QtQuick
            import Tavu.Ui
            Item {
                LayoutMirroring.enabled: true // as in Arabic: places still count from the left
                LayoutMirroring.childrenInherit: true
                FloatingItem {
                    start: Qt.point(16, 100); takenBelow: 72; width: 100; height: 100
                    Pressable {
                        property int clicks
                        width: 100; height: 50; onClicked: ++clicks
                    }
                }
            })",
                          {});
        QObject *page = component.create();
        QVERIFY2(page, qPrintable(component.errorString()));
        m_view.setContent({}, nullptr, page);
        // The page follows the window's size, which is how a resized window reaches the floating
        // item.
        m_view.setResizeMode(QQuickView::SizeRootObjectToView);
        m_view.resize(600, 400);
        m_view.show();
        QVERIFY(QTest::qWaitForWindowActive(&m_view));
        // Both are found by their place in the page above, so a new first child there would break
        // every test.
        m_item = m_view.rootObject()->childItems().constFirst();
        m_button = m_item->childItems().constFirst();
    }

    void staysInside_data()
    {
        QTest::addColumn<QPoint>("from"); // where in the item the drag begins
        QTest::addColumn<QPoint>("by");
        QTest::addColumn<QPoint>("place");
        QTest::newRow("where it is put") << QPoint(50, 75) << QPoint(200, 60) << QPoint(216, 160);
        // The item keeps 8 from the edges: 600 - 100 - 8 = 492, and 400 - 72 - 100 - 8 = 220,
        // where 72 is takenBelow.
        QTest::newRow("at the right and below") << QPoint(50, 75) << QPoint(900, 900) << QPoint(492, 220);
        QTest::newRow("at the left and above") << QPoint(50, 75) << QPoint(-900, -900) << QPoint(8, 8);
        // Height 25 lies on the button, which reaches down to 50. The other rows begin at 75,
        // below it.
        QTest::newRow("by a button in it") << QPoint(50, 25) << QPoint(200, 60) << QPoint(216, 160);
    }
    void staysInside()
    {
        QFETCH(QPoint, from);
        QFETCH(QPoint, by);
        QFETCH(QPoint, place);
        QCOMPARE(this->place(), QPoint(16, 100));
        drag(this->place() + from, by);
        QCOMPARE(this->place(), place);
        // A drag that begins on the button must not press it, but a plain click afterwards still
        // has to.
        QCOMPARE(m_button->property("clicks").toInt(), 0);
        QTest::mouseClick(&m_view, Qt::LeftButton, {}, this->place() + QPoint(50, 25));
        QCOMPARE(m_button->property("clicks").toInt(), 1);
    }

    void comesBackWhenTheWindowGrows()
    {
        drag(place() + QPoint(50, 75), {300, 60});
        m_view.resize(300, 250);
        // 300 - 100 - 8 = 192, and 250 - 72 - 100 - 8 = 70.
        QTRY_COMPARE(place(), QPoint(192, 70));
        m_view.resize(60, 60);
        // Here the item is larger than the window and the right limit would be 60 - 100 - 8 = -48.
        // The left and upper limits win.
        QTRY_COMPARE(place(), QPoint(8, 8));
        m_view.resize(600, 400);
        // The place the user chose, 16 + 300 and 100 + 60, has outlived both small windows.
        QTRY_COMPARE(place(), QPoint(316, 160));
    }
};

QTEST_MAIN(FloatingItemTest)
#include "test_floating_item.moc"
