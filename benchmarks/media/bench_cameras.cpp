// Prints how much of the processor it takes to watch a camera, and how much of that the media engine takes alone. Then
// it starts and stops watching a hundred times, and prints the memory and threads that are left.
//
// Where the loopback interface is the only network, start it by tests/media/with-network bench_cameras.
#include "platform/MediaRoom.h"
#include "platform/media/MediaEngine.h"
#include "support/DevService.h"
#include "support/Places.h"

#include <QGuiApplication>
#include <QTimer>
#include <QVideoFrame>
#include <QVideoSink>

#include <atomic>
#include <cstdio>
#include <cstring>
#include <ctime>

using namespace std::chrono_literals;
using namespace fields;

namespace {

// Both the published track and the drawn pictures have this size, so they must change together.
constexpr QSize size(640, 480);
// The timers get 1000 ms / 30, which is cut to 33 ms, so slightly more than 30 pictures a second
// are drawn.
constexpr int picturesASecond = 30;

void passEvents(std::chrono::milliseconds time)
{
    QEventLoop loop;
    // A coarse timer may be off by some percent, and load() divides by the time that was asked
    // for.
    QTimer::singleShot(time, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    loop.exec();
}

void passEventsUntil(const std::function<bool()> &condition)
{
    // Gives up after 500 tries of 20 ms, about ten seconds, and doesn't tell the caller, who goes
    // on either way.
    for (int tries = 0; !condition() && tries < 500; ++tries)
        passEvents(20ms);
}

// Draws a picture that differs from the last one, as an unchanged picture would hardly be sent.
QVideoFrame draw(int step)
{
    QVideoFrame picture(QVideoFrameFormat(size, QVideoFrameFormat::Format_YUV420P));
    picture.map(QVideoFrame::WriteOnly);
    for (int plane = 0; plane < 3; ++plane) {
        // In this format the two colour planes have half as many rows as the brightness plane.
        const int height = plane == 0 ? size.height() : size.height() / 2;
        // Each row has one shade, and the shades move by 4 with each step: row 0 is 0 in step 0
        // and 4 in step 1. After 64 steps the pattern repeats. The value 128 in the colour planes
        // means no colour, so the picture is grey.
        for (int row = 0; row < height; ++row)
            std::memset(picture.bits(plane) + row * picture.bytesPerLine(plane),
                        plane == 0 ? (row + step * 4) % 256 : 128, size_t(picture.bytesPerLine(plane)));
    }
    // The picture must be unmapped before others can read it.
    picture.unmap();
    return picture;
}

QString tokenFor(DevService &service, int room, const QString &identity)
{
    // Members meet if their tokens name the same room. Each measurement uses a number of its own,
    // so that none hears or sees the members of another.
    const QJsonObject who{{"room_number", room}, {"identity", identity}};
    return service.control("POST", "media/token", who)["token"].toString();
}

std::unique_ptr<MediaRoom> enter(MediaEngine &engine, const QUrl &address, const QString &token)
{
    // The engine gives a function that makes rooms, and it is called at once. The caller owns the
    // room and must let go of it before the engine, which is why the engine is declared first
    // wherever both are local.
    auto room = engine.rooms()();
    wait(room->join(address, token));
    return room;
}

// Runs as a process of its own: a member whose camera is always on.
int film(const QUrl &address, const QString &token)
{
    SystemClock clock;
    MediaEngine engine(places::data(), clock);
    const auto room = enter(engine, address, token);
    // The viewers in this program enter with this same identity, so the name must match their
    // tokens.
    room->showCameraTo({"viewer"});
    wait(room->publish(MediaTrack::Camera, size));
    int step = 0;
    const auto pace = clock.every(1000ms / picturesASecond, [&] { room->sendPicture(draw(++step)); });
    // Camera waits for this line, which is printed after the camera is published. Without the
    // flush it would stay in the buffer, as the output is a pipe.
    std::puts("filming");
    std::fflush(stdout);
    return QCoreApplication::exec();
}

// Keeps a process with film() running for as long as the object lives. Drawing and encoding happen
// there, so their cost isn't counted by load(), which measures this process alone.
class Camera
{
public:
    Camera(const QUrl &address, const QString &token)
    {
        m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        // The two arguments are what makes main() call film() in the new process.
        m_process.start(QCoreApplication::applicationFilePath(), {address.toString(), token});
        m_process.waitForReadyRead(60'000);
    }
    ~Camera()
    {
        // The process runs its event loop without end, so it has to be killed. Waiting lets it be
        // gone before m_process is destroyed.
        m_process.kill();
        m_process.waitForFinished();
    }

private:
    QProcess m_process;
};

// Counts the frames and does nothing else with them, so that the cost is the engine's own. The
// count is atomic, so that take() may run on another thread than the one that reads it.
class BareEye : public EngineStream
{
public:
    void take(const ProtoReader &) override { ++seen; }
    std::atomic<int> seen = 0;
};

// How much of one core this process takes, in percent.
double load(std::chrono::seconds time)
{
    // This clock counts the processor time of all threads of the process, and waiting adds nothing
    // to it. If 1.5 s are used in 5 s, the result is 30. Several busy threads can bring it above
    // 100.
    const auto used = std::clock();
    passEvents(time);
    return 100.0 * double(std::clock() - used) / CLOCKS_PER_SEC / double(time.count());
}

double watchWithUs(MediaEngine &engine, const QUrl &address, DevService &service)
{
    const Camera camera(address, tokenFor(service, 1, "owner"));
    const auto room = enter(engine, address, tokenFor(service, 1, "viewer"));
    QVideoSink view;
    int seen = 0;
    // The sink is the context of the connection, so the connection ends with it, before the room
    // is left.
    QObject::connect(room.get(), &MediaRoom::pictureArrived, &view, [&](const QString &, const QVideoFrame &picture) {
        view.setVideoFrame(picture);
        ++seen;
    });
    // The room is entered but nothing is watched yet. This load is subtracted later, so that the
    // result is the cost of watching alone.
    const double before = load(5s);
    room->watch("owner");
    passEventsUntil([&] { return seen > 0; });
    // The start of a stream costs more than its continuation, so it is left out of the count and
    // of the load.
    passEvents(2s);
    seen = 0;
    const double watching = load(10s) - before;
    // The pictures were counted over the ten seconds of load(), hence the division: 300 make 30 a
    // second.
    std::printf("%-32s %6.2f %% of one core, %d pictures a second\n", "Watching a camera", watching, seen / 10);
    return watching;
}

double watchBare(MediaEngine &engine, const QUrl &address, DevService &service)
{
    const Camera camera(address, tokenFor(service, 2, "owner"));
    // Without automatic subscription no picture comes until setSubscribed is requested below, so
    // the load before it can be measured.
    const auto options =
        ProtoWriter().add(RoomOptions::AutoSubscribe, false).add(RoomOptions::SinglePeerConnection, false);
    const auto request = ProtoWriter()
                             .add(ConnectRequest::Url, address.toString())
                             .add(ConnectRequest::Token, tokenFor(service, 2, "viewer"))
                             .add(ConnectRequest::Options, options);
    const auto eye = std::make_shared<BareEye>();
    std::vector<EngineHandle> kept;
    quint64 publication = 0, self = 0, stream = 0;
    // Runs for each event of the room. A subscribed track gets a stream whose frames go to the
    // eye. The handle's id is read first, as the handle is moved into the list at the end, where
    // it stays until the function returns.
    const auto onEvent = [&](int kind, const ProtoReader &, EngineHandle owned) {
        if (kind == engine::TrackSubscribed) {
            const auto wanted = ProtoWriter()
                                    .add(NewVideoStreamRequest::Track, owned.id())
                                    .add(NewVideoStreamRequest::Type, int(engine::NativeStream))
                                    .add(NewVideoStreamRequest::Format, int(engine::I420))
                                    .add(NewVideoStreamRequest::QueueSizeFrames, 1);
            const QByteArray answer = engine.request(engine::newVideoStream, wanted);
            stream = engine.idOf(ProtoReader(answer).message(Response::Made));
            engine.attach(stream, eye);
        }
        kept.push_back(std::move(owned));
    };
    engine.request(engine::connectRoom, request, [&](const ProtoReader &event) {
        const ProtoReader joined = event.message(Callback::Result);
        engine.listen(engine.idOf(joined.message(ConnectResult::Room)), onEvent);
        // There is a first participant with a first publication because Camera returned after its
        // process had reported that it films.
        const ProtoReader owner = joined.messages(ConnectResult::Participants).first();
        publication = engine.idOf(owner.messages(ParticipantWithTracks::Publications).first());
        // Set last, because the loop below takes it as the sign that the publication is known too.
        self = engine.idOf(joined.message(ConnectResult::LocalParticipant));
    });
    passEventsUntil([&] { return self != 0; });
    const double before = load(5s);
    // This brings the TrackSubscribed event, in which onEvent makes the stream.
    engine.request(
        engine::setSubscribed,
        ProtoWriter().add(SetSubscribedRequest::Subscribe, true).add(SetSubscribedRequest::Publication, publication));
    passEventsUntil([&] { return eye->seen > 0; });
    passEvents(2s);
    eye->seen = 0;
    const double watching = load(10s) - before;
    std::printf("%-32s %6.2f %% of one core, %d pictures a second\n", "The same, by the engine alone", watching,
                eye->seen / 10);
    // After this the stream brings no more frames to the eye.
    engine.detach(stream);
    return watching;
}

// Returns a value that the system tells of this process: "VmRSS:" (in KB) or "Threads:".
int ofThisProcess(const QByteArray &what)
{
    QFile file("/proc/self/status");
    if (!file.open(QFile::ReadOnly))
        return 0;
    const QByteArray all = file.readAll();
    // Takes the first word after the label: "VmRSS:   51200 kB" gives 51200. The caller divides
    // this by 1024 and prints 50 MB.
    return all.mid(all.indexOf(what) + what.size()).trimmed().split('\n').value(0).split(' ').value(0).toInt();
}

void switchOnAndOff(MediaEngine &engine, const QUrl &address, DevService &service)
{
    // Both members live in this process, so the printed memory and threads are those of sending
    // and receiving together.
    const auto owner = enter(engine, address, tokenFor(service, 3, "owner"));
    const auto viewer = enter(engine, address, tokenFor(service, 3, "viewer"));
    int seen = 0;
    QObject::connect(viewer.get(), &MediaRoom::pictureArrived, viewer.get(), [&] { ++seen; });
    viewer->watch("owner");
    SystemClock clock;
    int step = 0;
    // Pictures are drawn and sent without a pause, also while the camera is muted, so that one is
    // ready whenever it is switched on.
    const auto pace = clock.every(1000ms / picturesASecond, [&] { owner->sendPicture(draw(++step)); });
    owner->showCameraTo({"viewer"});
    wait(owner->publish(MediaTrack::Camera, size));
    for (int round = 0; round <= 120; ++round) {
        if (round == 20 || round == 120) // the first 20 fill caches, so they aren't compared
            std::printf("After %3d times on and off: %4d MB, %d threads\n", round, ofThisProcess("VmRSS:") / 1024,
                        ofThisProcess("Threads:"));
        // Set back before the camera is switched on, so that a picture of the round before doesn't
        // end the wait.
        seen = 0;
        owner->setMuted(MediaTrack::Camera, false);
        passEventsUntil([&] { return seen > 0; });
        owner->setMuted(MediaTrack::Camera, true);
        // Waits until the viewer has noticed the end too, so that one round doesn't run into the
        // next.
        passEventsUntil([&] { return !viewer->find("owner")->hasOpen(MediaTrack::Camera); });
    }
}

} // namespace

int main(int argc, char **argv)
{
    const QGuiApplication application(argc, argv);
    const QStringList arguments = QCoreApplication::arguments();
    // Camera starts this same program with an address and a token; with these it films and
    // measures nothing.
    if (argc > 2)
        return film(QUrl(arguments[1]), arguments[2]);

    std::setvbuf(stdout, nullptr, _IOLBF, 0); // each line at once, also into a file
    DevService service(DevService::kind);
    QUrl address(service.origin());
    // The service tells its web address, while the media engine connects by WebSocket to the same
    // host and port.
    address.setScheme("ws");
    SystemClock clock;
    MediaEngine engine(places::data(), clock);
    const double ours = watchWithUs(engine, address, service);
    const double bare = watchBare(engine, address, service);
    // Both numbers are what watching adds to a room already entered, so 1.00 would mean that our
    // part costs nothing.
    std::printf("%-32s %6.2f times\n", "Ours to the engine's", ours / bare);
    switchOnAndOff(engine, address, service);
}
