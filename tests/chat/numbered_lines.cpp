// Somebody who writes a numbered line every two seconds, whatever happens to his connection:
//
//     numbered_lines ORIGIN ACCOUNT NAME
//
// Used by try-breaks.mjs, which starts several and breaks their connections. Commands come on standard input: "write",
// "rest", "speak" on the stage, "show" his camera, "look", which tells what he sees of everybody, "report", which tells
// what the chat holds, and with somebody's name "watch" his camera, "remove" him, or "order", which sends one message of
// each kind that others must learn of. Standard output tells what happens, one line of JSON each. It ends when standard
// input closes.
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
            messages.on(message["type"].toString(), [this](const RoomMessage &read) {
                const bool isReminder = read.content.truth("resync"); // of the member himself
                heard[read.type] += !isReminder;
            });
    }

    static QList<QJsonObject> all(const QString &target)
    {
        return {{{"type", "floor_control"}, {"action", "MUTE_CAMERA"}, {"target", target}},
                {{"type", "user_warning"}, {"to", target}, {"text", "Be kind"}},
                {{"type", "public_message"}, {"text", "Tonight: a quiz"}, {"sendAsChat", true}},
                {{"type", "gift_sent"}, {"gift_id", 1}, {"transaction_id", 1}},
                {{"type", "poll_create"}, {"poll", QJsonObject{{"id", "2"}}}},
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

static QString identityOf(const RoomController &room, const QString &name)
{
    for (const MediaParticipant *other : room.session().connection().others()) {
        if (other->name == name)
            return other->identity;
    }
    return {};
}

// What somebody sees of everybody in the room, and whether the others can hear him. What only the media server knows, and
// the list of people doesn't show, counts, too.
static QJsonObject view(const RoomController &room)
{
    const RoomConnection &connection = room.session().connection();
    QJsonObject all;
    for (int row = 0; row < room.participants()->rowCount(); ++row) {
        const QModelIndex index = room.participants()->index(row);
        const auto shown = room.participants()->data(index, Participants::Participant).value<ParticipantView>();
        const MediaParticipant *sent = shown.isLocal ? &connection.media()->self() : connection.find(shown.identity);
        all[shown.name] = QJsonObject{{"isSpeaker", shown.stageMarker == ParticipantView::Speaker},
                                      {"isShownHeard", shown.micLive && shown.micOpen},
                                      {"isHeard", sent && sent->hasOpenSound()},
                                      {"showsCamera", shown.cameraOn}};
    }
    return all;
}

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
    if (!qEnvironmentVariableIsSet("SDL_AUDIODRIVER"))
        qputenv("SDL_AUDIODRIVER", "dummy");
    LiveWriter writer(service, engine.rooms(), arguments.value(2), std::make_unique<SystemMediaDevices>(clock));
    const QString name = arguments.value(3);
    service.changeRoom(LivePerson::roomNumber,
                       {{"staff", QJsonObject{{"layla", roles::root}}},
                        {"stage", QJsonObject{{"maxTalkers", 2}, {"talkTimeVisitor", 3600}, {"talkTimeAdmin", 3600}}}});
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
    bool isSending = false;
    QObject::connect(writer.room.chatLog(), &ChatLog::appended, &application, [&](const ChatMessage &row) {
        if (!row.systemMessageType.isEmpty())
            return tell({{"reads", row.text}});
        number += row.isLocal;
        isSending &= !row.isLocal;
    });
    QObject::connect(writer.chat.outgoing(), &OutgoingChat::returned, &application, [&] { isSending = false; });
    QObject::connect(&writer.room.session().connection(), &RoomConnection::messageReceived, &application,
                     [](const MediaMessage &message) {
                         const QJsonValue content = decodeJson(message.payload);
                         const bool isAboutCamera = content["type"].toString().startsWith("camera");
                         if (isAboutCamera || content["text"].isString())
                             tell({{"came", content[isAboutCamera ? "type" : "text"]}, {"from", message.sender}});
                     });
    Orders orders(writer);
    tell({{"in", true}, {"identity", writer.identity()}, {"state", int(writer.room.connectionState())}});

    QObject::connect(&writer.notices, &Notices::shown, &application,
                     [&] { tell({{"notice", writer.notices.text()}, {"kind", writer.notices.kind()}}); });

    Clock::Duration lastPicture{0};
    QObject::connect(writer.room.watchedCameras(), &WatchedCameras::pictured, &application,
                     [&] { lastPicture = clock.elapsed(); });

    const auto report = [&] {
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
    };

    Clock::Timer writing;
    const QHash<QString, std::function<void(const QString &)>> commands{
        // The chat takes no more than fifteen lines in half a minute.
        {"write",
         [&](auto &) {
             const auto write = [&] {
                 if (!std::exchange(isSending, true))
                     writer.write(name + QString(" %1").arg(number));
             };
             writing = clock.every(std::chrono::milliseconds(2200), write);
         }},
        {"rest", [&](auto &) { writing.reset(); }},
        {"speak", [&](auto &) { writer.room.floor()->requestOrToggleFloor(); }},
        {"show", [&](auto &) { showCamera(writer); }},
        {"look", [&](auto &) { tell({{"sees", view(writer.room)}}); }},
        {"watch", [&](auto &other) { writer.room.watchedCameras()->requestCameraView(other); }},
        {"remove", [&](auto &other) { writer.room.session().commands().sendFloorControl("KICK", other); }},
        {"report", [&](auto &) { report(); }},
        {"order", [&](auto &other) { orders.send(other); }},
    };
    QSocketNotifier listening(0, QSocketNotifier::Read);
    QObject::connect(&listening, &QSocketNotifier::activated, &application, [&] {
        char text[1000] = {};
        if (read(0, text, sizeof text - 1) <= 0)
            return application.quit();
        for (const QString &line : QString::fromUtf8(text).split(u'\n', Qt::SkipEmptyParts))
            commands[line.section(u' ', 0, 0)](identityOf(writer.room, line.section(u' ', 1)));
    });
    application.exec();
    writer.room.leaveRoom();
    return 0;
}
