#include "engine/ViewController.h"
#include "engine/host.h"

#include <QQuickItem>
#include <QTest>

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
        const auto size = [&](uintptr_t how) { return host->windowMessage(view, nullptr, 0x0005, how, 0, &result); };
        QVERIFY(!size(1)); // the host goes on with it
        const auto window = static_cast<QQuickView *>(host->nativeWindow(view));
        for (const int side : {100, 0}) {
            QResizeEvent resized({side, side}, {});
            QCoreApplication::sendEvent(window, &resized);
            QCOMPARE(window->contentItem()->width(), 100); // and all lists keep their places
        }
        QVERIFY(!size(0));
        host->destroyView(view);
        QCOMPARE(seen, QList<bool>({true, false}));
    }
};

QTEST_MAIN(ViewControllerTest)
#include "test_view_controller.moc"
