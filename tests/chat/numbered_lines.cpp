// Somebody who writes a numbered line each second, whatever happens to his connection: numbered_lines ORIGIN ACCOUNT NAME.
// For try-breaks.mjs, which starts several and breaks their connections. He writes between "write" and "rest" on standard
// input. Standard output tells what happens, a line of JSON each; when standard input closes, what the chat holds.
#include "LiveWriter.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/Places.h"

#include <QCoreApplication>
#include <QSocketNotifier>

#include <cstdio>
#include <unistd.h>

static void tell(const QJsonObject &what)
{
    std::puts(encodeJson(what).constData());
    std::fflush(stdout);
}

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    assets::setFolder(places::assets());
    DevService service(arguments.value(1));
    SystemClock clock;
    MediaEngine engine(places::data(), clock);
    LiveWriter writer(service, engine.rooms(), arguments.value(2));
    const QString name = arguments.value(3);
    if (!writer.enter(name)) {
        tell({{"refused", writer.room.errorText()}});
        return 1;
    }

    int number = 1;
    int state = -1;
    QObject::connect(&writer.room, &RoomController::changed, &application, [&] {
        if (const int now = int(writer.room.connectionState()); std::exchange(state, now) != now)
            tell({{"state", now}, {"error", writer.room.errorText()}});
    });
    QObject::connect(writer.chat.outgoing(), &OutgoingChat::submitted, &application, [&] { ++number; });
    QObject::connect(&writer.room.session().connection(), &RoomConnection::messageReceived, &application, [](const MediaMessage &message) {
        const QJsonValue text = decodeJson(message.payload)["text"];
        if (text.isString())
            tell({{"came", text}, {"from", message.sender}});
    });
    tell({{"in", true}});

    Clock::Timer writing;
    QSocketNotifier orders(0, QSocketNotifier::Read);
    QObject::connect(&orders, &QSocketNotifier::activated, &application, [&] {
        char order[100] = {};
        if (read(0, order, sizeof order - 1) <= 0)
            return application.quit();
        writing.reset();
        if (QByteArray(order).startsWith("write"))
            writing = clock.every(std::chrono::milliseconds(1020), [&] { writer.write(name + QString(" %1").arg(number)); });
    });
    application.exec();

    QJsonArray rows;
    for (const ChatMessage &row : writer.room.chatLog()->chatMessages())
        rows << QJsonObject{{"text", row.text}, {"type", row.systemMessageType}};
    tell({{"rows", rows}, {"written", number - 1}});
    writer.room.leaveRoom();
    return 0;
}
