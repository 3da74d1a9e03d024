// Prints how long the program takes for one vote when 50, 500 and 5,000 members have voted, while the dialog is open.
#include "activities/Polls.h"
#include "support/RoomWorld.h"

#include <QElapsedTimer>

#include <cstdio>

int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    for (const int voters : {50, 500, 5000}) {
        RoomWorld world;
        Polls polls(world.ui, world.sounds, world.room);
        // As one of the staff (4 is a role of base/Roles.h), Omar may hold polls.
        world.enter({{.identity = "user_9_77", .name = "Omar", .metadata = R"({"tp":4})"}});
        const QJsonObject poll{{"id", "a"}, {"question", "Tea?"}, {"options", QJsonArray{"Yes", "No", "Later"}}};
        world.media().receive({{"type", "poll_create"}, {"poll", poll}}, "floor_control", "user_9_77");
        qsizetype shown = 0;
        QObject::connect(polls.poll(), &RoomPoll::changed, [&] { shown += polls.poll()->options().size(); });
        const auto vote = [&](int voter, int option) {
            world.media().receive({{"type", "poll_vote"}, {"pollId", "a"}, {"optionIndex", option}}, "floor_control",
                                  QString("user_%1_77").arg(voter + 10));
        };
        for (int voter = 0; voter < voters; ++voter)
            vote(voter, voter % 3);
        constexpr int rounds = 20'000;
        QElapsedTimer timer;
        timer.start();
        for (int round = 0; round < rounds; ++round) {
            if (round % (30 * voters) == 0)
                world.clock.advance(std::chrono::seconds(30)); // in which a member may vote 40 times
            vote(round % voters, round % 2);
        }
        std::printf("%5d voters: %.2f us a vote\n", voters, double(timer.nsecsElapsed()) / 1000 / rounds);
    }
    return 0;
}
