// The whole program over the real media engine, in a room where others talk and chat.
#include "WalkFixture.h"
#include "platform/media/MediaEngine.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class LivingRoomTest : public WalkFixture
{
    Q_OBJECT

public:
    LivingRoomTest() : WalkFixture({"--company"}) {}

private Q_SLOTS:
    void talks_data() { addLooks(); }
    void talks()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.makeMediaRoom = m_engine.rooms();
        walk.startSignedIn(look);
        walk.enterRoom();
        walk.type("السلام عليكم جميعًا");
        walk.press(Qt::Key_Return);
        walk.see("السلام عليكم جميعًا");
        // With TAVU_STAY=60 he stays for a minute, so that one can watch the room.
        for (int i = 0; i < qEnvironmentVariableIntValue("TAVU_STAY"); ++i) {
            walk.clock.advance(1s);
            QTest::qWait(1000);
        }
        walk.save("living");
        walk.press(Qt::Key_Back);
        walk.click(walk.text("room.disconnect.exit"));
        walk.see(walk.text("login.menu.options_tooltip"));
    }

private:
    SystemClock m_clock;
    MediaEngine m_engine{places::data(), m_clock};
};

QTEST_MAIN(LivingRoomTest)
#include "test_living_room.moc"
