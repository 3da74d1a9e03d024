/*
 * Prepares the process and the service for tests of the whole program, and gives these tests their
 * tables of looks. initMain() must run before the application object exists, but the constructor
 * after it, as qApp owns the animation driver.
 */
#include "WalkFixture.h"

#include <QAnimationDriver>
#include <QElapsedTimer>
#include <QTest>
#include <QTimer>

using namespace std::chrono_literals;

namespace {

// Lets dialogs open and pages move in a fifth of their time: tests have to wait for that at each click.
class HastyAnimations : public QAnimationDriver
{
public:
    explicit HastyAnimations(QObject *parent) : QAnimationDriver(parent)
    {
        connect(this, &QAnimationDriver::started, this, [this] {
            m_time.start();
            m_steps.start(5ms);
        });
        connect(this, &QAnimationDriver::stopped, &m_steps, &QTimer::stop);
        connect(&m_steps, &QTimer::timeout, this, &QAnimationDriver::advance);
        install();
    }

    // Animations take their time from here: after 100 ms they stand at 500 ms, so each 5 ms tick
    // moves them by about 25 ms.
    qint64 elapsed() const override { return 5 * m_time.elapsed(); }

private:
    QElapsedTimer m_time;
    QTimer m_steps;
};

} // namespace

WalkFixture::WalkFixture(const QStringList &serviceOptions) : m_service(serviceOptions)
{
    // Made once, with the first fixture, as an installed driver serves all animations and not just
    // one fixture's.
    static const auto *const animations = new HastyAnimations(qApp);
    Q_UNUSED(animations)
}

void WalkFixture::initMain()
{
    if (qEnvironmentVariable("QT_QPA_PLATFORM") == "offscreen")
        QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts); // without this, the first web page crashes the program
    QCoreApplication::setApplicationVersion(TAVU_VERSION);
    qputenv("QT_QUICK_FLICKABLE_WHEEL_DECELERATION", "1500"); // as SystemApplication does
}

void WalkFixture::addLooks()
{
    QTest::addColumn<Look>("look");
    QTest::newRow("arabic") << Look{"ar"};
    QTest::newRow("english-dark") << Look{"en", true};
}

void WalkFixture::addLargeAndSmall()
{
    QTest::addColumn<Look>("look");
    QTest::newRow("arabic") << Look{"ar"};
    QTest::newRow("english-dark-small") << Look{"en", true, {800, 600}};
}

void WalkFixture::addSizes()
{
    // Comes first because it adds the column that the rows below fill; a test then runs four
    // times.
    addLooks();
    QTest::newRow("arabic-dark-small") << Look{"ar", true, {800, 600}};
    QTest::newRow("french-small") << Look{"fr", false, {800, 600}};
}

void WalkFixture::cleanup()
{
    // Qt Test calls this after each row, so problems count against the row that has just run.
    QCOMPARE(m_service.problems(), QJsonArray());
    m_service.control("POST", "reset");
}
