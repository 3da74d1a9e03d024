// Prints how long the program takes for each thing that can happen to a message, in a chat of 100, 1,000 and 10,000.
#include "base/Assets.h"
#include "chat/ChatStage.h"
#include "support/Places.h"

#include <QElapsedTimer>
#include <QGuiApplication>

#include <cstdio>

namespace {

// In microseconds
struct Costs {
    // Starts far above any real time, as each measurement can only lower it.
    double drawn = 1e9, message = 1e9, privateMessage = 1e9, reaction = 1e9, deletion = 1e9;
};

// Puts the messages straight into the log, without packets, so that a long chat is ready quickly.
// Every tenth is private.
void fill(ChatWorld &chat, int length)
{
    ChatLog &log = *chat.world.room.chatLog();
    for (int i = 1; i <= length; ++i)
        log.append(
            {.id = i, .senderLabel = "علي", .text = "مساء الخير", .senderIdentity = ali, .isPrivate = i % 10 == 0});
    // The ids go from 1 to `length`, and measure() counts back from the last one to find messages
    // that exist.
    chat.lastId = length;
}

// Returns the time from the arrival of a message until it is on the screen.
double measureDrawing(int length)
{
    // A stage of its own, so that the messages sent here don't lengthen the chat in measure().
    ChatStage stage;
    fill(stage, length);
    stage.show();
    double cost = 1e9;
    for (int round = 0; round < 100; ++round) {
        // Built before the timer starts, as making the message is not the program's work.
        const QJsonObject message = stage.message("كيف الحال؟");
        QElapsedTimer timer;
        timer.start();
        stage.receive(ali, message);
        // Lets queued work run before the frame is drawn, so that both are part of the time.
        QCoreApplication::processEvents();
        stage.view.grabWindow();
        cost = std::min(cost, timer.nsecsElapsed() / 1000.0);
    }
    return cost;
}

Costs measure(int length)
{
    ChatWorld chat;
    fill(chat, length);

    // A view reads the row that is new or has changed.
    ChatFeed &feed = *chat.chat.feed();
    // Without a reader, only the model's own bookkeeping would be timed and not the making of the
    // row's data.
    QObject::connect(&feed, &QAbstractItemModel::rowsInserted,
                     [&feed](const QModelIndex &, int row) { feed.data(feed.index(row), ChatFeed::Message); });
    QObject::connect(&feed, &QAbstractItemModel::dataChanged,
                     [&feed](const QModelIndex &row) { feed.data(row, ChatFeed::Message); });

    const auto time = [&](double &cost, const QJsonObject &message) {
        // Encoded before the timer starts, while the decoding of the bytes on arrival is counted.
        const QByteArray packet = encodeJson(message);
        QElapsedTimer timer;
        timer.start();
        chat.world.media().receiveBytes(packet, "chat", ali);
        cost = std::min(cost, timer.nsecsElapsed() / 1000.0);
    };
    Costs costs;
    costs.drawn = measureDrawing(length);
    for (int round = 0; round < 500; ++round)
        time(costs.message, chat.message("كيف الحال يا @Layla؟"));
    for (int round = 0; round < 500; ++round)
        time(costs.privateMessage, chat.message("كيف الحال؟", {{"private", true}}));
    for (int round = 0; round < 50; ++round) {
        // Goes back from the newest message, by one each round, so no id is used twice. The
        // reaction has to come before the deletion, while its message still exists.
        const qint64 id = chat.lastId - round;
        time(costs.reaction, {{"type", "reaction"}, {"messageId", id}, {"emoji", "👍"}});
        time(costs.deletion, {{"type", "delete_message"}, {"messageId", id}});
    }
    return costs;
}

} // namespace

int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    assets::setFolder(places::assets());
    const Costs small = measure(100), middle = measure(1000), large = measure(10'000);
    std::printf("microseconds            100     1000    10000   ratio\n");
    // The pointer to a member picks the same cost from all three results. The ratio compares the
    // longest chat with the shortest, which is 100 times smaller: 20 us and 30 us give 1.50, and a
    // value near 1 means that the length hardly matters.
    const auto print = [&](const char *event, double Costs::*cost) {
        std::printf("%-18s%9.1f%9.1f%9.1f%8.2f\n", event, small.*cost, middle.*cost, large.*cost,
                    large.*cost / small.*cost);
    };
    print("message is drawn", &Costs::drawn);
    print("message comes", &Costs::message);
    print("private message", &Costs::privateMessage);
    print("reaction comes", &Costs::reaction);
    print("message is deleted", &Costs::deletion);
}
