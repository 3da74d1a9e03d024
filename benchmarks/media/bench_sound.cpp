// Prints how much of the processor it takes to hear 1, 5 and 20 speakers, and how long a sound travels from one
// member's microphone to the other's loudspeaker. Each is measured once more with the media engine alone ("bare").
//
// Where the loopback interface is the only network, start it by tests/media/with-network bench_sound.
#include "platform/MediaSound.h"
#include "platform/media/MediaEngine.h"
#include "support/DevService.h"
#include "support/Places.h"

#include <QCoreApplication>
#include <QTimer>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <random>
#include <thread>

using namespace std::chrono_literals;
using namespace fields;

namespace {

// Sources, streams and frames all use this one rate, so that a frame fits wherever it is passed.
constexpr int sampleRate = MediaSound::sampleRate;
using Steady = std::chrono::steady_clock;

double msSince(Steady::time_point start)
{
    // The steady clock doesn't jump when the system's time is set, and it is the same for all
    // threads.
    return std::chrono::duration<double, std::milli>(Steady::now() - start).count();
}

void passEvents(std::chrono::milliseconds time)
{
    QEventLoop loop;
    QTimer::singleShot(time, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    loop.exec();
}

// Sound devices run on threads of their own, a frame every 10 ms.
class Pace
{
public:
    // Calls the frame function at once and then every 10 ms. The next time is counted from the
    // last planned time and not from now, so a late frame doesn't shift those after it: they
    // follow without sleep until the plan is met again.
    explicit Pace(std::function<void()> frame)
        : m_thread([this, frame = std::move(frame)] {
              for (auto next = Steady::now(); !m_isOver; std::this_thread::sleep_until(next += 10ms))
                  frame();
          })
    {}
    ~Pace()
    {
        // The thread finishes the frame it is in, and join() waits for that. Afterwards the
        // function isn't called any more, so what it refers to may be destroyed.
        m_isOver = true;
        m_thread.join();
    }

private:
    // Must stay before the thread, which starts in the constructor and reads this at once.
    std::atomic<bool> m_isOver = false;
    std::thread m_thread;
};

MediaSound::Spoken noise(int loudness)
{
    // Each thread has its own generator, so no lock is needed. The fixed seed gives the same
    // sounds in every run.
    static thread_local std::mt19937 chance(1);
    MediaSound::Spoken frame;
    // The samples lie between -loudness and loudness, so 0 gives silence. The loudness must fit
    // into 16 bits.
    for (qint16 &sample : frame)
        sample = qint16(std::uniform_int_distribution(-loudness, loudness)(chance));
    return frame;
}

bool isLoud(const qint16 *samples, size_t count)
{
    // One sample beyond 200 in either direction is enough. An empty frame isn't loud, so callers
    // may pass what they got without a check.
    return std::any_of(samples, samples + count, [](qint16 sample) { return std::abs(sample) > 200; });
}

// Plays a click every half second, not in step with the packets, and notes when it is heard.
class Clicks
{
public:
    MediaSound::Spoken next()
    {
        // A round has 51 frames of 10 ms, thus 510 ms. The first three, 30 ms, are the click and
        // the other 48 are silent.
        const int step = m_step++ % 51;
        if (step == 0)
            m_start = msSince(m_origin);
        return noise(step < 3 ? 12'000 : 0);
    }

    void hear(const qint16 *samples, size_t count)
    {
        // Taking the start puts -1 in its place. The click's later loud frames then find no start,
        // so each click is counted once, by its first loud frame.
        if (isLoud(samples, count) && m_start >= 0)
            delays.push_back(msSince(m_origin) - m_start.exchange(-1));
    }

    void print(const char *what)
    {
        // Call this when the threads are over, as it sorts the list to which hear() adds. Ten
        // seconds hold 20 clicks. If all are heard, the median is entry 10, and entries 2 and 18
        // stand for the range. With fewer than five delays nothing is printed.
        std::sort(delays.begin(), delays.end());
        if (delays.size() > 4)
            std::printf("%-36s %6.1f ms (%.1f to %.1f)\n", what, delays[delays.size() / 2], delays[delays.size() / 10],
                        delays[delays.size() * 9 / 10]);
    }

    std::vector<double> delays;

private:
    // Both threads count from this moment, so their times can be subtracted from each other.
    const Steady::time_point m_origin = Steady::now();
    int m_step = 0;
    // Milliseconds since the origin, or -1 while no click waits to be heard. The speaking thread
    // writes it and the listening one takes it, hence atomic.
    std::atomic<double> m_start = -1;
};

QString tokenFor(DevService &service, int room, const QString &identity)
{
    // The room number decides who hears whom, so each measurement takes numbers that no other one
    // uses.
    const QJsonObject who{{"room_number", room}, {"identity", identity}};
    return service.control("POST", "media/token", who)["token"].toString();
}

// Enters rooms of one media server, as the program does or with the engine alone ("bare").
class Client
{
public:
    explicit Client(const QUrl &address) : m_address(address) {}

    std::unique_ptr<MediaRoom> enter(const QString &token)
    {
        // The room belongs to the caller and uses this client's engine, so it must be gone before
        // the client is.
        auto room = engine.rooms()();
        wait(room->join(m_address, token));
        return room;
    }

    // Returns the user's handle.
    quint64 enterBare(const QString &token, bool listens, MediaEngine::RoomEvents events)
    {
        // A listener is subscribed to the tracks of others by itself. A speaker isn't, so it
        // spends nothing on hearing them.
        const auto options =
            ProtoWriter().add(RoomOptions::AutoSubscribe, listens).add(RoomOptions::SinglePeerConnection, false);
        const auto request = ProtoWriter()
                                 .add(ConnectRequest::Url, m_address.toString())
                                 .add(ConnectRequest::Token, token)
                                 .add(ConnectRequest::Options, options);
        quint64 self = 0;
        engine.request(engine::connectRoom, request, [&](const ProtoReader &event) {
            const ProtoReader joined = event.message(Callback::Result);
            // The room's handle is known no earlier than here, so this is where the events are
            // connected. It happens before the user's handle is set, which ends the loop below.
            engine.listen(engine.idOf(joined.message(ConnectResult::Room)), std::move(events));
            self = engine.idOf(joined.message(ConnectResult::LocalParticipant));
        });
        // The callback refers to local variables, so the function must not return before it has
        // run.
        while (!self)
            passEvents(10ms);
        return self;
    }

    // Returns the handle of the track into which to speak.
    quint64 publishBare(const QString &token)
    {
        // The order is fixed by what each step needs: the user's handle to publish, the source to
        // make the track, and the track to publish it. The speaker has no use for the events of
        // its room.
        const quint64 self = enterBare(token, false, [](int, const ProtoReader &, EngineHandle) {});
        // The clicks are noise, which such processing could weaken or remove before it is sent.
        const auto plain = ProtoWriter()
                               .add(AudioSourceOptions::EchoCancellation, false)
                               .add(AudioSourceOptions::NoiseSuppression, false)
                               .add(AudioSourceOptions::AutoGainControl, false);
        const auto wanted = ProtoWriter()
                                .add(NewAudioSourceRequest::Type, int(engine::NativeSource))
                                .add(NewAudioSourceRequest::Options, plain)
                                .add(NewAudioSourceRequest::SampleRate, sampleRate)
                                .add(NewAudioSourceRequest::Channels, 1)
                                .add(NewAudioSourceRequest::QueueSizeMs, 0);
        const quint64 source = make(engine::newAudioSource, wanted);
        const auto named =
            ProtoWriter().add(CreateTrackRequest::Name, QString("microphone")).add(CreateTrackRequest::Source, source);
        const quint64 track = make(engine::createAudioTrack, named);
        const auto options = ProtoWriter()
                                 .add(TrackPublishOptions::Dtx, true)
                                 .add(TrackPublishOptions::Red, true)
                                 .add(TrackPublishOptions::Source, int(MediaTrack::Microphone));
        const auto request = ProtoWriter()
                                 .add(PublishTrackRequest::LocalParticipant, self)
                                 .add(PublishTrackRequest::Track, track)
                                 .add(PublishTrackRequest::Options, options);
        // When this returns, the track is published and frames may be given to its source.
        wait(engine.perform(engine::publishTrack, request));
        // The source is what speakBare() takes; the track sends what goes into it.
        return source;
    }

    void speakBare(quint64 source, const MediaSound::Spoken &frame)
    {
        // The message carries the address of the samples and not the samples, so the frame must
        // live at least until the request returns.
        const auto buffer = ProtoWriter()
                                .add(AudioFrameBufferInfo::DataPtr, quintptr(frame.data()))
                                .add(AudioFrameBufferInfo::Channels, 1)
                                .add(AudioFrameBufferInfo::SampleRate, sampleRate)
                                .add(AudioFrameBufferInfo::SamplesPerChannel, frame.size());
        engine.request(engine::captureAudio,
                       ProtoWriter().add(CaptureAudioRequest::Source, source).add(CaptureAudioRequest::Buffer, buffer));
    }

    quint64 make(const engine::Call &call, const ProtoWriter &message)
    {
        // Sources, tracks and streams are all made alike: the answer holds the new object, whose
        // id is read here.
        const QByteArray answer = engine.request(call, message);
        return engine.idOf(ProtoReader(answer).message(Response::Made));
    }

    // Declared before the engine, which is built with it and destroyed before it.
    SystemClock clock;
    MediaEngine engine{places::data(), clock};

private:
    const QUrl m_address;
};

// Does the least that a loudspeaker needs: it takes each latest frame once.
class BareEar : public EngineStream
{
public:
    void take(const ProtoReader &frame) override
    {
        const ProtoReader info = frame.message(FrameReceived::Buffer).message(Owned::Info);
        // The frame brings an address too, so the samples are copied here, while it is at hand.
        const auto *samples = reinterpret_cast<const qint16 *>(info.number(AudioFrameBufferInfo::DataPtr));
        const quint64 count =
            info.number(AudioFrameBufferInfo::Channels) * info.number(AudioFrameBufferInfo::SamplesPerChannel);
        const std::lock_guard lock(m_lock);
        // Replaces a frame that hasn't been heard yet. Old sound therefore doesn't pile up and add
        // to the delay.
        m_latest.assign(samples, samples + count);
    }
    std::vector<qint16> hear()
    {
        const std::lock_guard lock(m_lock);
        // Leaves the store empty, so a second call before the next frame returns nothing, which
        // counts as silence.
        return std::exchange(m_latest, {});
    }

private:
    std::mutex m_lock;
    std::vector<qint16> m_latest;
};

void measureDelay(const QUrl &address, DevService &service)
{
    Clicks ours, bare;
    Client client(address); // must be deleted before the clicks, as sound still arrives until then
    {
        // Speaker and listener are in one process, so one clock tells both when a click starts and
        // when it is heard.
        const auto speaker = client.enter(tokenFor(service, 1, "speaker"));
        const auto listener = client.enter(tokenFor(service, 1, "listener"));
        wait(speaker->publish(MediaTrack::Microphone));
        passEvents(1s);
        // These two threads are declared after the rooms, so they end before the rooms that they
        // use.
        const Pace speaking([&] { speaker->sound()->speak(ours.next()); });
        const Pace listening([&] {
            const auto heard = listener->sound()->hear();
            ours.hear(heard.data(), heard.size());
        });
        passEvents(10s);
    }
    std::vector<EngineHandle> kept;
    const auto ear = std::make_shared<BareEar>();
    // The listener enters first, so it is already there when the speaker's track is published. The
    // event then makes a stream that feeds the ear.
    client.enterBare(tokenFor(service, 2, "listener"), true, [&](int kind, const ProtoReader &, EngineHandle owned) {
        if (kind == engine::TrackSubscribed) {
            const auto wanted = ProtoWriter()
                                    .add(NewAudioStreamRequest::Track, owned.id())
                                    .add(NewAudioStreamRequest::Type, int(engine::NativeStream))
                                    .add(NewAudioStreamRequest::SampleRate, sampleRate)
                                    .add(NewAudioStreamRequest::Channels, 1)
                                    .add(NewAudioStreamRequest::FrameSizeMs, 10);
            client.engine.attach(client.make(engine::newAudioStream, wanted), ear);
        }
        // The handle is kept to the end of the measurement. It is moved last, since its id is
        // needed above.
        kept.push_back(std::move(owned));
    });
    const quint64 microphone = client.publishBare(tokenFor(service, 2, "speaker"));
    passEvents(1s);
    {
        // The same clicks and the same times as above, so the two results can be compared.
        const Pace speaking([&] { client.speakBare(microphone, bare.next()); });
        const Pace listening([&] {
            const auto heard = ear->hear();
            bare.hear(heard.data(), heard.size());
        });
        passEvents(10s);
    }
    // Both are printed when all the threads that fill them have ended.
    ours.print("From microphone to loudspeaker");
    bare.print("The same, by the engine alone");
}

// Runs as a process of its own: members who talk without end.
int talk(const QUrl &address, const QStringList &tokens)
{
    Client client(address);
    client.engine.load();
    std::vector<quint64> microphones;
    for (const QString &token : tokens)
        microphones.push_back(client.publishBare(token));
    // One thread speaks for all members. Each gets noise of its own, without a pause, so the
    // listener has to decode and mix all of them at any time.
    const Pace speaking([&] {
        for (const quint64 microphone : microphones)
            client.speakBare(microphone, noise(6000));
    });
    // measureSpeakers() waits for this line before it looks for the speakers. It has to be
    // flushed, as the output is a pipe.
    std::puts("talking");
    std::fflush(stdout);
    return QCoreApplication::exec();
}

void measureSpeakers(const QUrl &address, DevService &service)
{
    Client client(address);
    double silent = 0;
    // The silent room must come first, because its load is subtracted from the others.
    for (const int count : {0, 1, 5, 20}) {
        // The rooms are 10, 11, 15 and 30, apart from the 1 and 2 of measureDelay().
        const int room = 10 + count;
        const auto listener = client.enter(tokenFor(service, room, "listener"));
        std::atomic<int> loud = 0;
        const Pace listening([&] {
            const auto heard = listener->sound()->hear();
            // Runs on the listening thread, while the main thread resets and reads the count, so
            // it is atomic.
            loud += isLoud(heard.data(), heard.size());
        });
        QProcess speakers;
        QStringList arguments{address.toString()};
        for (int number = 0; number < count; ++number)
            arguments << tokenFor(service, room, QString("speaker %1").arg(number));
        if (count > 0) {
            speakers.setProcessChannelMode(QProcess::ForwardedErrorChannel);
            // The speakers are a process of their own, so that their encoding isn't counted with
            // the cost of hearing them.
            speakers.start(QCoreApplication::applicationFilePath(), arguments);
            speakers.waitForReadyRead(60'000);
        }
        const auto arrives = [](const MediaParticipant *speaker) {
            return !speaker->tracks.isEmpty() && speaker->tracks.first().arrives;
        };
        int arriving = 0;
        // Waits up to about ten seconds for the sound of all speakers. The number that did arrive
        // is printed, so a shortfall shows.
        for (int tries = 0; arriving < count && tries < 100; ++tries) {
            passEvents(100ms);
            const auto others = listener->others();
            arriving = int(std::count_if(others.begin(), others.end(), arrives));
        }
        passEvents(1s);

        const auto start = Steady::now();
        const auto used = std::clock();
        loud = 0;
        passEvents(5s);
        // Divides by the time that really passed, in ms: 0.25 s of processor time in 5000 ms give
        // 5 percent.
        const double percent = double(std::clock() - used) / CLOCKS_PER_SEC / msSince(start) * 1000 * 100;
        if (count == 0) {
            silent = percent;
            std::printf("%-36s %6.2f %% of one core\n", "In a silent room", percent);
        } else {
            const int loudPercent = loud * 100 / 500; // 500 frames are heard in five seconds
            // If 5 speakers take 14 percent and the silent room 4, each costs 2. The division is
            // by the number asked for.
            std::printf("Hearing %2d speakers (%d %% of the time), for each %6.2f %% of one core\n", arriving,
                        loudPercent, (percent - silent) / count);
        }
        std::fflush(stdout);
        // The process talks without end, so it has to be killed before the next round. In the
        // silent room none was started, and there is nothing to stop.
        speakers.kill();
        speakers.waitForFinished();
    }
}

} // namespace

int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    // measureSpeakers() starts this same program with the address and then one token for each
    // speaker, so the tokens begin at argument 2.
    if (argc > 1)
        return talk(QUrl(argv[1]), application.arguments().mid(2));

    DevService service(DevService::kind);
    QUrl address(service.origin());
    address.setScheme("ws");
    measureDelay(address, service);
    measureSpeakers(address, service);
}
