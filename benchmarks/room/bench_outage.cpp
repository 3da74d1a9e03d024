// Prints how long it takes until two members are back in their room after the network was away, with the real media
// engine.
//
//     tests/media/with-network build/dev/bin/bench_outage silent 27
//
// The first argument says how the network is away: "silent" swallows all, "unplugged" refuses at once. It must run in
// a network of its own.
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QProcess>

#include <cstdio>

static bool run(const QString &command)
{
    return QProcess::execute("/bin/sh", {"-c", command}) == 0;
}

// Makes the network refuse everything, also what this machine sends to itself. Rule 0 delivers that before any other
// rule is asked, so it moves behind the one that refuses, and may stay there afterwards.
static constexpr auto unplug =
    "ip rule add pref 5 unreachable && ip rule add pref 10 lookup local && ip rule del pref 0";

int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    const QStringList arguments = QCoreApplication::arguments();
    if (arguments.size() != 3) {
        std::fputs("bench_outage silent|unplugged SECONDS\n", stderr);
        return 2;
    }
    const bool isSilent = arguments[1] == "silent";
    const auto away = std::chrono::seconds(arguments[2].toInt());

    assets::setFolder(places::assets());
    SystemClock clock;
    MediaEngine engine(places::data(), clock);
    DevService service(DevService::kind);
    LivePerson layla(service, engine.rooms(), "layla");
    LivePerson omar(service, engine.rooms(), "omar");
    if (!layla.enter("Layla") || !omar.enter("Omar"))
        return 1;
    wait(clock.sleep(std::chrono::seconds(3)));

    const auto begin = clock.elapsed();
    const auto tell = [&](const char *who, const QString &what) {
        std::printf("%6.1f s  %-7s %s\n", double((clock.elapsed() - begin).count()) / 1000, who, qPrintable(what));
        std::fflush(stdout);
    };
    const auto follow = [&](const char *name, LivePerson &person) {
        QObject::connect(&person.room, &RoomController::changed, [&, name, last = QString()]() mutable {
            const QString state = QString("%1, attempt %2")
                                      .arg(QVariant::fromValue(person.room.connectionState()).toString())
                                      .arg(person.room.reconnectAttempt());
            if (std::exchange(last, state) != state)
                tell(name, state);
        });
    };
    follow("Layla", layla);
    follow("Omar", omar);

    tell("network", "away");
    if (!run(isSilent ? "tc qdisc add dev lo root blackhole" : unplug))
        return 1;
    const auto isOver = [&] { return !layla.room.isInRoom() && !omar.room.isInRoom(); };
    while (clock.elapsed() - begin < away && !isOver())
        wait(clock.sleep(std::chrono::milliseconds(100)));
    run(isSilent ? "tc qdisc del dev lo root" : "ip rule del pref 5");
    tell("network", "back");

    const auto isBack = [](const LivePerson &person) {
        return person.room.connectionState() == RoomConnectionState::Connected && person.people().size() == 2;
    };
    const auto returned = clock.elapsed();
    while (!(isBack(layla) && isBack(omar)) && !isOver() && clock.elapsed() - returned < std::chrono::minutes(2))
        wait(clock.sleep(std::chrono::milliseconds(100)));
    tell("both", isBack(layla) && isBack(omar) ? "back" : "gone");
    wait(clock.sleep(std::chrono::seconds(20))); // to see whether they stay connected
    return 0;
}
