/*
 * Drives a view through the table of functions that ViewController::hostTable gives to a host, in
 * the host's order: create the view, pass window messages, destroy it. The factory in
 * ApplicationType makes a Probe, which notes in the shared list `seen` how the window was
 * reported. The test reads that list at the end.
 */
#include "engine/ViewController.h"
#include "engine/host.h"

#include <QQuickItem>
#include <QTest>

// The factory gives its Probe away and the test keeps no pointer to it, so the notes lie outside
// and outlast destroyView.
static QList<bool> seen;

struct Probe : Application {
    void setWindowMinimized(bool minimized) override { seen << minimized; }
    void reloadFonts() override {}
};

class ViewControllerTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void tellsThatTheHostsWindowIsMinimized()
    {
        const ApplicationType type{nullptr, [](const Application::Start &) -> std::unique_ptr<Application> {
                                       return std::make_unique<Probe>();
                                   }};
        const TavuHostTable *host = ViewController::hostTable(TAVU_HOST_VERSION, type);
        const TavuProject project{"", 0, nullptr};
        TavuView *view = host->createView(&project, nullptr, 100, 100, "");
        intptr_t result = 0;
        constexpr uint32_t sized = 0x0005; // WM_SIZE
        constexpr uintptr_t restored = 0, minimized = 1;
        const auto isTaken = [&](uintptr_t how) { return host->windowMessage(view, nullptr, sized, how, 0, &result); };
        QVERIFY(!isTaken(minimized)); // the host handles the message, too
        const auto window = static_cast<QQuickView *>(host->nativeWindow(view));
        // Windows gives a minimized window no size. What it shows keeps its own, so that all lists keep their places.
        for (const int side : {100, 0}) {
            QResizeEvent resized({side, side}, {});
            QCoreApplication::sendEvent(window, &resized);
            QCOMPARE(window->contentItem()->width(), 100);
        }
        QVERIFY(!isTaken(restored));
        host->destroyView(view);
        // One entry for each size message, in their order; the resize events add none.
        QCOMPARE(seen, QList<bool>({true, false}));
    }
};

QTEST_MAIN(ViewControllerTest)
#include "test_view_controller.moc"
