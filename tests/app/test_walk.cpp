#include "Walk.h"

#include <QGuiApplication>
#include <QTest>
#include <QtQml/qqmlextensionplugin.h>

Q_IMPORT_QML_PLUGIN(Tavu_ServicesPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_UiPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_RoomPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_RoomsPlugin)
Q_IMPORT_QML_PLUGIN(Tavu_AppPlugin)

using namespace std::chrono_literals;

class WalkTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void firstAndSecondRun()
    {
        Walk walk(m_service);
        walk.start();
        walk.clock.advance(1s);
        walk.click("العربية");
        walk.see("اختر لغتك");
        walk.save("language");
        walk.click("قرأتُ شروط الاستخدام وأوافق عليها");
        walk.click("متابعة");
        walk.click("الخيارات");
        walk.click("حول Tavu");
        walk.see("سياسة الخصوصية");
        walk.save("about");
        walk.click("سياسة الخصوصية");
        QCOMPARE(walk.launcher.opened.last(), QUrl(m_service.origin() + "/app/conditions/ar/privacy.html"));
        walk.click("إغلاق");

        walk.start();
        walk.clock.advance(1s);
        walk.click("الخيارات");
        walk.press(Qt::Key_Escape);
        walk.closeWindow();
        QVERIFY(walk.hasEnded());
    }

    void forcedUpdate()
    {
        m_service.control("POST", "version", {{"min_version", "99.0.0"}});
        Walk walk(m_service);
        walk.start();
        walk.click("Update Now");
        QCOMPARE(walk.launcher.opened.last().path(), "/app/");
        walk.save("update");
        m_service.control("POST", "reset");
    }

private:
    DevService m_service;
};

int main(int argc, char *argv[])
{
    if (qEnvironmentVariable("QT_QPA_PLATFORM") == "offscreen")
        QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    QGuiApplication program(argc, argv);
    QCoreApplication::setApplicationVersion(TAVU_VERSION);
    WalkTest test;
    return QTest::qExec(&test, argc, argv);
}
#include "test_walk.moc"
