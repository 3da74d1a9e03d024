#include "base/Assets.h"
#include "support/RoomWorld.h"

#include <QTest>

using namespace std::chrono_literals;
using State = RoomConnectionState;

class RoomSessionTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(TAVU_ASSETS); }

    void entersAndLeaves()
    {
        RoomWorld world;
        world.connectToRoom();
        QCOMPARE(world.room.connectionState(), State::Connecting);
        world.media().admit(world.self, {{.identity = "user_2_77", .name = "Ali"}});
        QCOMPARE(world.joins, QList<bool>{true});
        QCOMPARE(world.room.connectionState(), State::Connected);
        QCOMPARE(world.room.participants()->rowCount(), 2);

        world.room.leaveRoom();
        QCOMPARE(world.room.connectionState(), State::Disconnected);
        QCOMPARE(world.room.participants()->rowCount(), 0);
        QCOMPARE(world.room.roomNumber(), 0);
        QVERIFY(!world.rooms.last());
        QVERIFY(world.calls.contains("disconnect"));
    }

    // Whatever belongs to a stay goes with it.
    void leavesNothingBehind()
    {
        RoomWorld world;
        const int timers = world.clock.timers();
        for (int i = 0; i < 1000; ++i) {
            world.enter({{.identity = "user_2_77"}});
            world.clock.advance(100ms);
            world.room.leaveRoom();
        }
        QCOMPARE(world.clock.timers(), timers);
        QCOMPARE(world.joins.size(), 1000);
        QVERIFY(!world.joins.contains(false));
    }
};

QTEST_GUILESS_MAIN(RoomSessionTest)
#include "test_room_session.moc"
