/*
 * Tests the filtered and sorted room rows and the stored favorites. The first test keeps two row
 * lists alive while rooms and favorites change at random, and compares them after each run with
 * lists newly made from the same LoadedRooms and FavoriteRooms. An item model tester on each
 * lasting list checks its change signals meanwhile. The second test changes the stored favorites
 * behind the object's back, then makes storage unavailable.
 */
#include "RoomsFixture.h"

#include <QAbstractItemModelTester>
#include <QRandomGenerator>

class RoomRowsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // Whatever changes in whatever order, the rows must be those that sorting anew would give. Views must be told of
    // each change at the moment when it happens.
    void followsTheRooms()
    {
        MemoryPreferences preferences;
        FavoriteRooms favorites(preferences);
        LoadedRooms rooms;
        const auto isSmall = [](const ListedRoom &room) { return room.summary.onlineCount < 8; };
        const auto isFavorite = [&](const ListedRoom &room) { return favorites.contains(room.summary.roomNumber); };
        const QList<std::pair<RoomRows::Filter, RoomOrder>> rules = {{isSmall, RoomOrder::Liveliest},
                                                                     {isFavorite, RoomOrder::AsListed}};
        QList<RoomRows *> lists;
        // Declared after `rooms` and `favorites`, so it is destroyed first and takes the lists and
        // testers with it while the objects they refer to still exist.
        QObject owner;
        for (const auto &[filter, order] : rules) {
            lists << new RoomRows(rooms, favorites, &owner);
            lists.last()->show(filter, order);
            new QAbstractItemModelTester(lists.last(), &owner);
        }

        QRandomGenerator random(42);
        for (int run = 0; run < 60; ++run) {
            rooms.beginRun();
            for (int page = 0; page < 4; ++page) {
                QList<RoomSummary> some;
                // bounded(1, 60) gives 1 to 59, so the 40 summaries of a run often repeat a room
                // with other values.
                for (int i = 0; i < 10; ++i)
                    some << RoomSummary{.roomNumber = random.bounded(1, 60),
                                        .premium = random.bounded(2),
                                        .onlineCount = random.bounded(12)};
                rooms.take(some);
                favorites.toggleFavoriteRoom(random.bounded(1, 60));
            }
            // Even runs stay open when the next one begins. Run 30 is even, so clear() also comes
            // in the middle of an open run.
            if (run % 2)
                rooms.endRun();
            if (run == 30)
                rooms.clear();
            for (int i = 0; i < rules.size(); ++i) {
                RoomRows fresh(rooms, favorites);
                fresh.show(rules[i].first, rules[i].second);
                QCOMPARE(numbers(*lists[i]), numbers(fresh));
            }
        }
    }

    void changesOneFavoriteInTheStoredList()
    {
        MemoryPreferences preferences;
        preferences.write("favorite_rooms", QStringList{"12", "0", "-3", "x"});
        FavoriteRooms favorites(preferences);
        QCOMPARE(favorites.roomNumbers(), QSet<qint64>({12}));

        preferences.write("favorite_rooms", QStringList{"12", "40"}); // stored meanwhile
        // Room 40 must survive this, so the change has to start from the stored list and not from
        // the one read at construction.
        favorites.toggleFavoriteRoom(7);
        QCOMPARE(preferences.texts("favorite_rooms"), QStringList({"12", "40", "7"}));
        QCOMPARE(favorites.roomNumbers(), QSet<qint64>({7, 12, 40}));
        favorites.toggleFavoriteRoom(12);
        QCOMPARE(preferences.texts("favorite_rooms"), QStringList({"40", "7"}));

        preferences.available = false;
        favorites.toggleFavoriteRoom(9);
        QVERIFY(!favorites.contains(9));
    }
};

QTEST_GUILESS_MAIN(RoomRowsTest)
#include "test_room_rows.moc"
