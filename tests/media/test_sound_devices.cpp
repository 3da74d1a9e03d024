// What is said into one microphone comes out of the other's loudspeaker: the real engine, with sound devices
// that are only made for this.
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "platform/media/SoundFiles.h"
#include "platform/media/SystemMediaDevices.h"
#include "platform/media/SystemSoundPlayer.h"
#include "support/DevService.h"
#include "support/Places.h"
#include "support/SoundSystem.h"

#include <QScopeGuard>
#include <QSignalSpy>
#include <QThreadPool>

// QDir::System is needed for /proc/self/fd, where links to sockets and pipes lead to no ordinary
// file and would otherwise be left out.
static qsizetype countIn(const QString &folder)
{
    return QDir(folder).entryList(QDir::AllEntries | QDir::System | QDir::NoDotAndDotDot).size();
}

// Both rooms live through all the tests, while each test makes its own devices. The state of the
// sound system also carries over from test to test, so a test that depends on certain devices
// plugs them in, pulls them out or restarts first.
class SoundDevicesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        m_sound.pullOutLoudspeakers(); // the media engine starts with the first room, and may look for devices, too
        m_layla = enter("layla");
        m_omar = enter("omar");
        m_sound.restart();
        m_sound.plugIn();
    }

    void cleanupTestCase()
    {
        m_omar.reset();
        m_layla.reset();
    }

    // Runs after failed tests, too, so the next one starts with Layla unpublished. It also runs
    // where nothing was published or the test has already unpublished, so a needless unpublish()
    // must succeed.
    void cleanup() { wait(m_layla->unpublish(MediaTrack::Microphone)); }

    void aVoiceCrossesFromMicrophoneToLoudspeaker()
    {
        SystemMediaDevices laylas(m_clock), omars(m_clock);
        QTRY_COMPARE(laylas.list(MediaDevice::AudioInput).size(), 2);
        laylas.selectInput("microphone");
        omars.selectOutput("headset");
        laylas.connectTo(m_layla.get());
        omars.connectTo(m_omar.get());
        QSignalSpy failures(&laylas, &MediaDevices::microphoneFailed);

        const Whistler person; // has a loudspeaker for his mouth, and a microphone for his ear

        // Without a published microphone there is nothing to hear, so only the person's own devices are open.
        QTest::qWait(300);
        // One of each belongs to the Whistler. Connected devices alone open nothing, although both
        // rooms are joined.
        QCOMPARE(m_sound.openLoudspeakers(), 1);
        QCOMPARE(m_sound.openMicrophones(), 1);
        QCOMPARE(person.level(), 0);

        wait(m_layla->publish(MediaTrack::Microphone));
        QTRY_VERIFY(person.level() > 1000);
        // The second microphone is the one opened for Layla.
        QCOMPARE(m_sound.openMicrophones(), 2);
        m_layla->setMuted(MediaTrack::Microphone, true);
        QVERIFY(person.fallsSilent());
        m_layla->setMuted(MediaTrack::Microphone, false);
        QTRY_VERIFY(person.level() > 1000);

        // Pulled out, and in again.
        QCOMPARE(failures.size(), 0);
        // The input chosen above must survive the loss: after plugIn() the voice returns without
        // another selectInput() or publish().
        m_sound.pullOut();
        QTRY_VERIFY(person.level() < 50);
        m_sound.plugIn();
        QTRY_VERIFY(person.level() > 1000);

        // Unpublishing, unlike an empty room, must also close the device, which leaves the
        // Whistler's microphone alone.
        wait(m_layla->unpublish(MediaTrack::Microphone));
        QVERIFY(person.fallsSilent());
        QCOMPARE(m_sound.openMicrophones(), 1);
    }

    void theProgramsOwnSoundsAreHeard()
    {
        // Stands in for a microphone's sound: it says nothing and remembers the highest sample it
        // was given. The fields are atomic so that the test can read them while speak() runs on
        // another thread.
        struct Ear : MediaSound {
            Heard hear() override { return {}; }
            void speak(const Spoken &heard) override
            {
                isOpen = true;
                loudest = std::max(int(loudest), int(*std::max_element(heard.begin(), heard.end())));
            }
            std::atomic<bool> isOpen = false;
            std::atomic<int> loudest = 0;
        };
        const auto ear = std::make_shared<Ear>();
        const SoundDevice open(SoundDevice::Microphone, "ear", ear);
        // A short sound could be over before the microphone is open, so playing waits for this.
        QTRY_VERIFY(ear->isOpen);
        SystemMediaDevices devices(m_clock);
        SystemSoundPlayer player(devices);
        for (const QString file : {"talk.mp3", "mention.wav"}) {
            // Otherwise the loudness of the first file would let a silent second one pass.
            ear->loudest = 0;
            wait(player.play(places::assets() + "/sounds/" + file));
            QVERIFY2(ear->loudest > 1000, qPrintable(file));
        }
        // A failure inside the task comes out of wait() as an exception.
        QVERIFY_EXCEPTION_THROWN(wait(player.play("/nowhere.mp3")), FailureError);
    }

    // TAVU_SOUNDS=5000 is the long form, for the build with memory checks.
    void manySoundsLeaveNothingBehind()
    {
        SystemMediaDevices laylas(m_clock), omars(m_clock); // the two talk during the whole test
        laylas.selectInput("microphone");
        laylas.connectTo(m_layla.get());
        omars.connectTo(m_omar.get());
        const Whistler person;
        wait(m_layla->publish(MediaTrack::Microphone));
        QTRY_VERIFY(person.level() > 1000);
        // Counted while the voice is flowing, so it includes the loudspeakers of the conversation
        // itself. isOver() waits for exactly this number again.
        const int open = m_sound.openLoudspeakers();

        constexpr qsizetype mostBytes = 51'200; // of a voice note
        // One second of sound, on a single channel.
        const QByteArray note = soundfiles::writeSpeech(std::vector<qint16>(MediaSound::sampleRate, 1000), mostBytes);
        const QStringList files{"in.mp3", "leave.mp3", "talk.mp3", "mention.wav"};
        SystemSoundPlayer player(omars);
        int playing = 0;
        // The name is taken by value because the coroutine outlives the call that started it. The
        // lambda itself stays outside playAll(), so its captures remain valid while sounds run.
        const auto play = [&](QString file) -> Task<> {
            ++playing;
            // Counts down however the coroutine ends, also when playing throws.
            const auto end = qScopeGuard([&] { --playing; });
            co_await player.play(assets::path("sounds/" + file));
        };
        const auto playAll = [&](int count) {
            Scope sounds;
            std::unique_ptr<AudioPlayer> heard;
            for (int number = 0; number < count; ++number) {
                sounds.run(play(files[number % files.size()]));
                // Of 100 sounds, numbers 0, 16, 32, 48, 64, 80 and 96 also start a note, so seven
                // notes are made.
                if (number % 16 == 0) {
                    heard = wait(omars.notePlayers()(note)); // ends the note before, in the middle
                    heard->play();
                    // Seeks to 0, 200, 400, 600 and 800 in turn: number 48, for example, gives 48
                    // % 5 * 200 = 600.
                    heard->seek(number % 5 * 200);
                }
                // Keeps fewer than twelve sounds running before the next starts. Waiting also runs
                // the event loop, which lets them go on.
                QTRY_VERIFY(playing < 12);
            }
        };
        const auto isOver = [&] { return m_sound.openLoudspeakers() == open; };
        // Idle threads of the pool would otherwise linger and be counted as left behind.
        QThreadPool::globalInstance()->setExpiryTimeout(0);
        // A first round, with each file five times and two notes, so that whatever is created once
        // and kept is already in the counts below.
        playAll(20);
        QTRY_VERIFY(isOver());
        const qsizetype threads = countIn("/proc/self/task"), descriptors = countIn("/proc/self/fd");
        // An unset or unreadable variable gives 0, so at least 100 sounds are played; 5000 gives
        // 5000.
        playAll(std::max(100, qEnvironmentVariableIntValue("TAVU_SOUNDS")));
        QTRY_VERIFY(isOver());
        // Threads and descriptors may go a little after the last sound, hence the waiting. Fewer
        // than before is fine.
        QTRY_VERIFY(countIn("/proc/self/task") <= threads);
        QTRY_VERIFY(countIn("/proc/self/fd") <= descriptors);
        QVERIFY(person.level() > 1000);
    }

    void whoeverSpeaksWithoutAMicrophoneIsTold()
    {
        m_sound.pullOutAll();
        SystemMediaDevices devices(m_clock);
        QSignalSpy failures(&devices, &MediaDevices::microphoneFailed);
        QSignalSpy returns(&devices, &MediaDevices::microphoneHeard);
        devices.connectTo(m_layla.get());
        // A missing microphone is no failure until somebody publishes one.
        QCOMPARE(failures.size(), 0);
        wait(m_layla->publish(MediaTrack::Microphone));
        QTRY_COMPARE(failures.size(), 1);
        m_sound.plugIn();
        // The published track picks up the new microphone by itself, and the return is told by its
        // own signal, without a second failure.
        QTRY_COMPARE(returns.size(), 1);
        QCOMPARE(m_sound.openMicrophones(), 1);
        QCOMPARE(failures.size(), 1);
    }

    void theSoundServerIsRestarted()
    {
        m_sound.plugIn();
        SystemMediaDevices laylas(m_clock), omars(m_clock);
        laylas.connectTo(m_layla.get());
        omars.connectTo(m_omar.get());
        QSignalSpy failures(&laylas, &MediaDevices::microphoneFailed);
        wait(m_layla->publish(MediaTrack::Microphone));
        QTRY_COMPARE(m_sound.openMicrophones(), 1);

        // The program must never record what the loudspeaker plays.
        m_sound.restart();
        m_sound.pullOutAll();
        QTRY_COMPARE(failures.size(), 1);
        // Brings the list up to date before it is read.
        wait(laylas.look());
        QCOMPARE(laylas.list(MediaDevice::AudioInput), QList<MediaDevice>());
        // Playing goes on while no microphone is open, so the output has not been taken for an
        // input.
        QTRY_VERIFY(m_sound.openLoudspeakers() > 0);
        QCOMPARE(m_sound.openMicrophones(), 0);

        m_sound.restart();
        m_sound.plugIn();
        laylas.selectInput("microphone");
        const Whistler person;
        QTRY_VERIFY(person.level() > 1000);
        // Recovery adds no failure; only the next loss raises the count to two.
        QCOMPARE(failures.size(), 1);
        m_sound.pullOutAll(); // each loss is told
        QTRY_COMPARE(failures.size(), 2);
    }

    void allDevicesGoAtOnce()
    {
        // Brings back what the test before pulled out.
        m_sound.restart();
        SystemMediaDevices devices(m_clock);
        wait(devices.look());
        QVERIFY(!devices.list(MediaDevice::AudioOutput).isEmpty());
        m_sound.pullOutLoudspeakers();
        // No look() here: the list must empty by itself when the devices go.
        QTRY_COMPARE(devices.list(MediaDevice::AudioOutput), QList<MediaDevice>());
        m_sound.restart();
        wait(devices.look());
        QVERIFY(!devices.list(MediaDevice::AudioOutput).isEmpty());
    }

private:
    // Gets a token for this identity from the service and returns only once the room is joined.
    // Everyone enters room 5, which is why the two can hear each other.
    std::unique_ptr<MediaRoom> enter(const QString &identity)
    {
        const QJsonObject who{{"room_number", 5}, {"identity", identity}};
        QUrl address(m_service.origin());
        address.setScheme("ws");
        const QString token = m_service.control("POST", "media/token", who)["token"].toString();
        auto room = m_engine->rooms()();
        wait(room->join(address, token));
        return room;
    }

    // Members are destroyed in reverse order: rooms before the engine, and the engine before the
    // clock it was given.
    SoundSystem m_sound;
    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<MediaRoom> m_layla, m_omar;
};

QTEST_GUILESS_MAIN(SoundDevicesTest)
#include "test_sound_devices.moc"
