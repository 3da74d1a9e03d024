// Prints how long the program takes for each kind of event in a room of 50, 500 and 5,000 members, of whom 20 talk.
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QElapsedTimer>

#include <cstdio>

namespace {

constexpr int talkers = 20;

// The number alone decides who a member is, so each run builds the same room. Every fiftieth is an
// admin, which means that the room of 50, whose others are numbered 1 to 49, has none. Numbers 1
// to 20 get a microphone track, and each member joined one second after the one before him.
MediaParticipant member(int number)
{
    const QJsonObject record{{"tp", number % 50 ? roles::visitor : roles::admin},
                             {"user_id", number},
                             {"is_registered", number % 3 == 0},
                             {"RT", "R"},
                             {"MOD", "على الهواء"},
                             {"is_chat_muted", false}};
    MediaParticipant participant{.identity = QString("user_%1_77").arg(number),
                                 .name = QString("عضو %1").arg(number),
                                 .metadata = QString::fromUtf8(encodeJson(record)),
                                 .joinedAt = QDateTime::fromSecsSinceEpoch(1'760'000'000 + number)};
    if (number <= talkers)
        participant.tracks = {{.sid = participant.identity, .source = MediaTrack::Microphone}};
    return participant;
}

// Microseconds for each event, and how many rows a view has to look at again.
struct Cost {
    // Starts far above any real measurement, because time() keeps the smaller of this and the new
    // value.
    double time = 1e9;
    int rows = 0;
};

struct Costs {
    Cost enter, reenter, speaker, join, leave, profile, message;
};

Costs measure(int members)
{
    // Each size gets a world of its own, so nothing is left over from a smaller room.
    RoomWorld world;
    QList<MediaParticipant> others;
    for (int number = 1; number < members; ++number)
        others << member(number);
    Costs costs;
    QElapsedTimer entering;
    entering.start();
    ScriptedMediaRoom &media = world.enter(others);
    // The counting below isn't connected yet, so the 1 is written down and not measured.
    costs.enter = {entering.nsecsElapsed() / 1000.0 / members, 1}; // a view reads each row once

    int rows = 0;
    Participants &people = *world.room.participants();
    // Reads the rows as a view would, so the time of an event includes the reading that it causes.
    const auto look = [&](const QModelIndex &first, const QModelIndex &last) {
        for (int row = first.row(); row <= last.row(); ++row, ++rows)
            people.data(people.index(row), Participants::Participant);
    };
    QObject::connect(&people, &QAbstractItemModel::dataChanged, look);
    QObject::connect(&people, &QAbstractItemModel::rowsInserted,
                     [&](const auto &, int first, int last) { look(people.index(first), people.index(last)); });
    // After a reset the rows are only counted, not read, so that time doesn't contain a view's
    // reading.
    QObject::connect(&people, &QAbstractItemModel::modelReset, [&] { rows += people.rowCount(); });

    // Keeps the fastest run but the row count of the latest one. With runs of 12, 9 and 15
    // microseconds the time is 9, and the rows are those of the third.
    const auto time = [&](Cost &cost, const auto &event) {
        QElapsedTimer timer;
        rows = 0;
        timer.start();
        event();
        cost.time = std::min(cost.time, timer.nsecsElapsed() / 1000.0);
        cost.rows = rows;
    };
    FloorState stage;
    for (const MediaParticipant &talker : others.first(talkers))
        stage.speakers << talker.identity;
    world.room.floor()->applyFloorState(stage);

    for (int round = 0; round < 1000; ++round) {
        // Walks through those who aren't among the first 20, so a room needs more than 20 others.
        // With 49 others there are 29 to choose from, and round 29 comes back to index 20. By then
        // that member has left the list of 20 speakers again, so nobody is in it twice.
        const MediaParticipant &next = others[talkers + round % (others.size() - talkers)];
        time(costs.speaker, [&] {
            stage.speakers.removeFirst();
            stage.speakers.append(next.identity);
            world.room.floor()->applyFloorState(stage);
        });
        // Numbers from `members` upwards are not taken by the others. As he leaves again in the
        // same round, the room has the same size in every round.
        const MediaParticipant newcomer = member(members + round);
        time(costs.join, [&] { media.addParticipant(newcomer); });
        time(costs.leave, [&] { media.removeParticipant(newcomer.identity); });
        const QJsonObject profile{
            {"type", "floor"}, {"action", "profile"}, {"from", next.identity}, {"status", QString::number(round)}};
        time(costs.profile, [&] { media.receive(profile, "floor", next.identity); });
        const QJsonObject message{{"type", "chat"}, {"messageId", round}, {"text", "مساء الخير"}};
        time(costs.message, [&] { media.receive(message, "chat", next.identity); });
    }

    // The connection is lost for good, and after some seconds the program enters the room anew.
    media.becomeReconnecting();
    media.becomeDisconnected(MediaRoom::ConnectionLost);
    world.clock.advance(std::chrono::seconds(8));
    // This happens once, so the result is a single run and not the best of many. time() has to
    // come before the divisions, which turn the whole return into a share for each member; the
    // rows are divided as integers and rounded down.
    time(costs.reenter, [&] { world.media().admit(world.self, others); });
    costs.reenter.time /= members;
    costs.reenter.rows /= members;
    return costs;
}

} // namespace

int main(int argc, char *argv[])
{
    QCoreApplication program(argc, argv);
    assets::setFolder(places::assets());
    const Costs small = measure(50), middle = measure(500), large = measure(5000);
    std::printf("microseconds (rows)   50 members   500 members  5000 members\n");
    // Takes a pointer to a field, so that one line of the table shows the same event for all three
    // sizes.
    const auto print = [&](const char *event, Cost Costs::*cost) {
        std::printf("%-18s", event);
        for (const Costs *costs : {&small, &middle, &large})
            std::printf("%9.1f (%d)", (costs->*cost).time, (costs->*cost).rows);
        std::printf("\n");
    };
    print("enter, a member", &Costs::enter);
    print("return, a member", &Costs::reenter);
    print("speaker changes", &Costs::speaker);
    print("member joins", &Costs::join);
    print("member leaves", &Costs::leave);
    print("profile comes", &Costs::profile);
    print("chat message comes", &Costs::message);
}
