#include "WalkFixture.h"

#include <QTest>

void WalkFixture::initMain()
{
    if (qEnvironmentVariable("QT_QPA_PLATFORM") == "offscreen")
        QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts); // without this, the first web page crashes the program
    QCoreApplication::setApplicationVersion(TAVU_VERSION);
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
    addLooks();
    QTest::newRow("arabic-dark-small") << Look{"ar", true, {800, 600}};
    QTest::newRow("french-small") << Look{"fr", false, {800, 600}};
}

void WalkFixture::cleanup()
{
    QCOMPARE(m_service.problems(), QJsonArray());
    m_service.control("POST", "reset");
}
