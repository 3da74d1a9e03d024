// The whole program over the real media engine, in a room where others talk and chat.
#include "Walk.h"
#include "app/Views.h"
#include "platform/media/MediaEngine.h"

#include <QGuiApplication>
#include <QTest>

using namespace std::chrono_literals;

class LivingRoomTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void talks_data()
    {
        QTest::addColumn<QString>("locale");
        QTest::addColumn<bool>("dark");
        QTest::newRow("arabic") << "ar" << false;
        QTest::newRow("english-dark") << "en" << true;
    }
    void talks()
    {
        QFETCH(QString, locale);
        QFETCH(bool, dark);
        Walk walk(m_service);
        walk.makeMediaRoom = m_engine.rooms();
        walk.beSignedIn();
        walk.preferences.write("locale", locale);
        walk.preferences.write("chat_dark_mode", dark);
        walk.start();
        walk.clock.advance(1s);
        walk.click("ديوان القصيد");
        walk.see(walk.text("login.profile.name_hint"));
        walk.type("ليلى");
        walk.press(Qt::Key_Return);
        walk.see(walk.text("room.menu.tooltip"));
        walk.type("السلام عليكم جميعًا");
        walk.press(Qt::Key_Return);
        walk.see("السلام عليكم جميعًا");
        for (int i = 0; i < qEnvironmentVariableIntValue("TAVU_STAY"); ++i) {
            walk.clock.advance(1s);
            QTest::qWait(1000);
        }
        walk.save("living");
        walk.press(Qt::Key_Back);
        walk.click(walk.text("room.disconnect.exit"));
        walk.see(walk.text("login.menu.options_tooltip"));
        QCOMPARE(m_service.problems(), QJsonArray());
        m_service.control("POST", "reset");
    }

private:
    SystemClock m_clock;
    MediaEngine m_engine{TAVU_DATA, m_clock};
    DevService m_service{QStringList("--company")};
};

int main(int argc, char *argv[])
{
    if (qEnvironmentVariable("QT_QPA_PLATFORM") == "offscreen")
        QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    QGuiApplication program(argc, argv);
    QCoreApplication::setApplicationVersion(TAVU_VERSION);
    LivingRoomTest test;
    return QTest::qExec(&test, argc, argv);
}
#include "test_living_room.moc"
