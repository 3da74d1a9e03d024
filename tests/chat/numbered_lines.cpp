// Somebody who writes a numbered line each second, whatever happens to his connection:
//
//     numbered_lines ORIGIN ACCOUNT NAME
//
// Used by try-breaks.mjs, which starts several and breaks their connections. Commands come on standard input: "write",
// "rest", "show" his camera, "watch" the other's, "remove" him, or "order", which sends him one message of each kind that
// others must learn of. Standard output tells what happens, one line of JSON each. When standard input closes, it tells
// what the chat holds, and ends.
#include "LiveWriter.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "platform/media/SystemMediaDevices.h"
#include "support/Places.h"

#include <QGuiApplication>
#include <QSocketNotifier>

#include <cstdio>
#include <unistd.h>

static void tell(const QJsonObject &what)
{
    std::puts(encodeJson(what).constData());
    std::fflush(stdout);
}

// Lets people watch only once: who watched before a break must not need a new permission.
static void showCamera(LiveWriter &writer)
{
    CameraViewers &viewers = *writer.room.cameraViewers();
    const auto letIn = [&viewers] {
        const QStringList asking = viewers.cameraViewRequests()->identities();
        for (const QString &identity : asking)
            viewers.approveCameraViewRequest(identity);
    };
    QObject::connect(viewers.cameraViewRequests(), &QAbstractItemModel::rowsInserted, &viewers, letIn,
                     Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
    writer.room.ownCamera()->toggleCamera();
}

// What was sent, and how often each kind was read here.
struct Orders {
    explicit Orders(LiveWriter &writer) : messages(writer.room.session().messages())
    {
        for (const QJsonObject &message : all({}))
            messages.on(message["type"].toString(), [this](const RoomMessage &read) { ++heard[read.type]; });
    }

    static QList<QJsonObject> all(const QString &target)
    {
        return {{{"type", "floor_control"}, {"action", "MUTE_CAMERA"}, {"target", target}},
                {{"type", "user_warning"}, {"to", target}, {"text", "Be kind"}},
                {{"type", "public_message"}, {"text", "Tonight: a quiz"}, {"sendAsChat", true}},
                {{"type", "gift_sent"}, {"gift_id", 1}, {"transaction_id", 1}},
                {{"type", "poll_results"}, {"poll", QJsonObject{{"id", "1"}}}},
                {{"type", "template_update"}, {"template_id", 3}}};
    }

    void send(const QString &target)
    {
        for (const QJsonObject &message : all(target)) {
            flows.run([this, message]() -> Task<> {
                const QString action = message["action"].toString();
                co_await messages.send(message); // fails when it isn't sent
                sent << message["type"].toString() + (action.isEmpty() ? "" : u'/' + action);
            });
        }
    }

    RoomMessages &messages;
    QMap<QString, int> heard;
    QStringList sent;
    Scope flows;
};

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv); // needed for drawing the camera's pictures
    const QStringList arguments = application.arguments();
    assets::setFolder(places::assets());
    DevService service(arguments.value(1));
    SystemClock clock;
    MediaEngine engine(places::data(), clock);
    qputenv("TAVU_DRAWN_CAMERA", "1");
    qputenv("SDL_AUDIODRIVER", "dummy");
    LiveWriter writer(service, engine.rooms(), arguments.value(2), std::make_unique<SystemMediaDevices>(clock));
    const QString name = arguments.value(3);
    service.changeRoom(LivePerson::roomNumber, {{"staff", QJsonObject{{"layla", roles::root}}}});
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
    QObject::connect(writer.room.chatLog(), &ChatLog::appended, &application,
                     [&](const ChatMessage &row) { number += row.isLocal && row.systemMessageType.isEmpty(); });
    QObject::connect(&writer.room.session().connection(), &RoomConnection::messageReceived, &application,
                     [](const MediaMessage &message) {
                         const QJsonValue text = decodeJson(message.payload)["text"];
                         if (text.isString())
                             tell({{"came", text}, {"from", message.sender}});
                     });
    Orders orders(writer);
    tell({{"in", true}});

    Clock::Duration lastPicture{0};
    QObject::connect(writer.room.watchedCameras(), &WatchedCameras::pictured, &application,
                     [&] { lastPicture = clock.elapsed(); });

    Clock::Timer writing;
    QSocketNotifier commands(0, QSocketNotifier::Read);
    QObject::connect(&commands, &QSocketNotifier::activated, &application, [&] {
        char order[100] = {};
        if (read(0, order, sizeof order - 1) <= 0)
            return application.quit();
        if (QByteArray(order).startsWith("show"))
            return showCamera(writer);
        if (QByteArray(order).startsWith("watch")) {
            for (const MediaParticipant *other : writer.room.session().connection().others())
                writer.room.watchedCameras()->requestCameraView(other->identity);
            return;
        }
        const auto others = writer.room.session().connection().others();
        if (QByteArray(order).startsWith("order"))
            return orders.send(others.value(0)->identity);
        if (QByteArray(order).startsWith("remove")) {
            writer.room.session().commands().sendFloorControl("KICK", others.value(0)->identity);
            return;
        }
        writing.reset();
        if (QByteArray(order).startsWith("write")) // the chat takes no more than one line a second
            writing =
                clock.every(std::chrono::milliseconds(1020), [&] { writer.write(name + QString(" %1").arg(number)); });
    });
    application.exec();

    QJsonArray rows;
    for (const ChatMessage &row : writer.room.chatLog()->chatMessages())
        rows << QJsonObject{{"text", row.text}, {"type", row.systemMessageType}};
    const bool isWatching = lastPicture.count() > 0 && clock.elapsed() - lastPicture < std::chrono::seconds(3);
    QJsonObject heard;
    for (const auto &[type, count] : orders.heard.asKeyValueRange())
        heard.insert(type, count);
    tell({{"rows", rows},
          {"written", number - 1},
          {"watches", isWatching},
          {"sent", QJsonArray::fromStringList(orders.sent)},
          {"heard", heard}});
    writer.room.leaveRoom();
    return 0;
}
