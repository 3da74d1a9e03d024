#include "WalkFixture.h"

#include <QTest>

void WalkFixture::initMain()
{
    if (qEnvironmentVariable("QT_QPA_PLATFORM") == "offscreen")
        QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    QCoreApplication::setApplicationVersion(TAVU_VERSION);
}

void WalkFixture::addLooks()
{
    QTest::addColumn<Look>("look");
    QTest::newRow("arabic") << Look{"ar"};
    QTest::newRow("english-dark") << Look{"en", true};
}

void WalkFixture::cleanup()
{
    QCOMPARE(m_service.problems(), QJsonArray());
    m_service.control("POST", "reset");
}
