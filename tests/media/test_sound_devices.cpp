// What is said into one microphone comes out of the other's loudspeaker: the real engine, with sound devices
// that are only made for this.
#include "platform/MediaSound.h"
#include "platform/media/MediaEngine.h"
#include "platform/media/SystemMediaDevices.h"
#include "platform/media/SystemSoundPlayer.h"
#include "support/DevService.h"

#include <QElapsedTimer>
#include <QProcess>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

#include <atomic>
#include <cmath>
#include <numbers>

namespace {

constexpr auto turn = 2 * std::numbers::pi * 440 / MediaSound::sampleRate;

// A mouth before a microphone and an ear at a loudspeaker: says a tone, and measures how much of it is there.
class Person : public MediaSound
{
public:
    Heard hear() override
    {
        Heard said{};
        for (size_t place = 0; place < said.size(); place += 2, ++m_time)
            said[place] = said[place + 1] = qint16(8000 * std::sin(turn * m_time));
        return said;
    }

    void speak(const Spoken &heard) override
    {
        double sine = 0, cosine = 0;
        for (size_t place = 0; place < heard.size(); ++place) {
            sine += heard[place] * std::sin(turn * double(place));
            cosine += heard[place] * std::cos(turn * double(place));
        }
        level = std::max(int(2 * std::hypot(sine, cosine) / double(heard.size())), level * 4 / 5);
    }

    std::atomic<int> level = 0; // its amplitude, of the last moments

private:
    int m_time = 0;
};

} // namespace

class SoundDevicesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        QVERIFY(m_folder.isValid());
        qputenv("XDG_RUNTIME_DIR", m_folder.path().toUtf8());
        m_server.setStandardErrorFile(QProcess::nullDevice());
        m_server.start("pulseaudio",
                       {"--daemonize=no", "--exit-idle-time=-1", "-n", "-L", "module-native-protocol-unix",
                        "-L", "module-null-sink sink_name=air sink_properties=device.description=air", "-L",
                        "module-null-sink sink_name=headset sink_properties=device.description=headset", "-L",
                        "module-remap-source master=headset.monitor source_name=ear "
                        "source_properties=device.description=ear"});
        QVERIFY(m_server.waitForStarted());
        QTRY_VERIFY(!run({"info"}).isEmpty());
        run({"set-default-sink", "headset"});
        plugIn();

        m_engine = std::make_unique<MediaEngine>(TAVU_DATA, m_clock);
        for (const QString identity : {"layla", "omar"}) {
            const QJsonObject who{{"room_number", 5}, {"identity", identity}};
            QUrl address(m_service.origin());
            address.setScheme("ws");
            const QString token = m_service.control("POST", "media/token", who)["token"].toString();
            auto &room = identity == "layla" ? m_layla : m_omar;
            room = m_engine->rooms()();
            wait(room->join(address, token));
        }
    }

    void cleanupTestCase()
    {
        m_omar.reset();
        m_layla.reset();
        m_server.terminate();
        m_server.waitForFinished();
    }

    void aVoiceCrossesFromMicrophoneToLoudspeaker()
    {
        SystemMediaDevices laylas(m_clock), omars(m_clock);
        QTRY_COMPARE(laylas.list(MediaDevice::AudioInput).size(), 2);
        laylas.selectInput("microphone");
        omars.selectOutput("headset");
        laylas.connectTo(m_layla.get());
        omars.connectTo(m_omar.get());
        QSignalSpy failures(&laylas, &MediaDevices::microphoneFailed);

        const auto person = std::make_shared<Person>();
        SoundDevices around;
        around.listenWith("air", person);
        around.speakWith("ear", person);

        // Nobody has asked for the microphone yet.
        QTest::qWait(300);
        QCOMPARE(openMicrophones(), 1); // the ear
        QCOMPARE(person->level, 0);

        wait(m_layla->publish(MediaTrack::Microphone));
        QTRY_VERIFY(person->level > 1000);
        QCOMPARE(openMicrophones(), 2);
        m_layla->setMuted(MediaTrack::Microphone, true);
        QTRY_VERIFY_WITH_TIMEOUT(person->level < 10, 1000);
        m_layla->setMuted(MediaTrack::Microphone, false);
        QTRY_VERIFY(person->level > 1000);

        // Pulled out, and in again.
        QCOMPARE(failures.size(), 0);
        run({"unload-module", m_microphone});
        QTRY_VERIFY(person->level < 10);
        plugIn();
        QTRY_VERIFY(person->level > 1000);

        wait(m_layla->unpublish(MediaTrack::Microphone));
        QTRY_VERIFY_WITH_TIMEOUT(person->level < 10, 1000);
        QCOMPARE(openMicrophones(), 1);
    }

    void theProgramsOwnSoundsAreHeard()
    {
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
        SoundDevices around;
        around.speakWith("ear", ear);
        QTRY_VERIFY(ear->isOpen);
        SystemSoundPlayer player;
        for (const QString file : {"talk.mp3", "mention.wav"}) {
            ear->loudest = 0;
            wait(player.play(TAVU_DATA "/assets/sounds/" + file));
            QVERIFY2(ear->loudest > 1000, qPrintable(file));
        }
        QVERIFY_EXCEPTION_THROWN(wait(player.play("/nowhere.mp3")), FailureError);
    }

    void whoeverSpeaksWithoutAMicrophoneIsTold()
    {
        run({"unload-module", "module-remap-source"});
        SystemMediaDevices devices(m_clock);
        QTRY_COMPARE(devices.list(MediaDevice::AudioInput).size(), 0);
        QSignalSpy failures(&devices, &MediaDevices::microphoneFailed);
        devices.connectTo(m_layla.get());
        QCOMPARE(failures.size(), 0);
        wait(m_layla->publish(MediaTrack::Microphone));
        QTRY_COMPARE(failures.size(), 1);
        plugIn();
        QTRY_COMPARE(openMicrophones(), 1);
        QCOMPARE(failures.size(), 1);
    }

private:
    QString run(const QStringList &command)
    {
        QProcess pactl;
        pactl.setStandardErrorFile(QProcess::nullDevice());
        pactl.start("pactl", command);
        pactl.waitForFinished();
        return pactl.readAllStandardOutput().trimmed();
    }

    int openMicrophones() { return int(run({"list", "short", "source-outputs"}).count("protocol-native")); }

    void plugIn()
    {
        m_microphone = run({"load-module", "module-remap-source", "master=air.monitor",
                            "source_name=microphone", "source_properties=device.description=microphone"});
    }

    QTemporaryDir m_folder;
    QProcess m_server;
    QString m_microphone;
    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<MediaRoom> m_layla, m_omar;
};

QTEST_GUILESS_MAIN(SoundDevicesTest)
#include "test_sound_devices.moc"
