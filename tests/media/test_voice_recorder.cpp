// What is said into the microphone becomes a file that can be heard from the loudspeaker.
#include "platform/media/SpeechFile.h"
#include "platform/media/SystemAudioPlayer.h"
#include "platform/media/SystemMediaDevices.h"
#include "platform/media/SystemVoiceRecorder.h"
#include "support/SoundSystem.h"
#include "support/Wait.h"

#include <QRandomGenerator>
#include <QSignalSpy>

class VoiceRecorderTest : public QObject
{
    Q_OBJECT

    static constexpr qsizetype most = 51'200;

    SoundSystem m_sound;
    SystemClock m_clock;
    SystemMediaDevices m_devices{m_clock};
    SystemVoiceRecorder m_recorder{m_devices};
    QTemporaryDir m_folder;
    std::unique_ptr<Whistler> m_person; // never silent

    Failure::Kind failure()
    {
        try {
            wait(m_recorder.record());
        } catch (const FailureError &error) {
            return error.failure.kind;
        }
        return Failure::Other;
    }

private Q_SLOTS:
    void initTestCase()
    {
        QTRY_COMPARE(m_devices.list(MediaDevice::AudioInput).size(), 2);
        m_devices.selectInput("microphone");
        m_devices.selectOutput("headset");
        m_person = std::make_unique<Whistler>();
    }

    void whatWasSaidIsHeard()
    {
        const Whistler &person = *m_person;
        const auto recording = wait(m_recorder.record());
        QVERIFY(recording->isRunning());
        QByteArray sound;
        const auto isLongEnough = [&] { // two seconds
            sound = wait(recording->finish(most));
            return sound.size() > 8000;
        };
        QVERIFY(QTest::qWaitFor(isLongEnough, patience));
        QCOMPARE(sound.mid(4, 4), "ftyp");

        QFile file(m_folder.filePath("note.m4a"));
        QVERIFY(file.open(QFile::WriteOnly) && file.write(sound) > 0);
        file.close();
        QVERIFY(person.level() < 50);
        SystemAudioPlayer player(file.fileName(), *m_devices.loudspeaker());
        player.play();
        QTRY_VERIFY(person.level() > 1000);
        QVERIFY(player.isPlaying());
        QVERIFY(player.duration() > 1000 && player.duration() < 4000);
        QTRY_VERIFY(player.position() > 0);
        player.pause();
        QVERIFY(person.fallsSilent());
        QVERIFY(!player.isPlaying());
        QVERIFY(player.position() > 0);
        player.play();
        QTRY_VERIFY(!player.isPlaying());
        QCOMPARE(player.position(), 0);
        player.seek(500); // a part of it once more
        QTRY_VERIFY(player.position() >= 500);
        player.play();
        QTRY_VERIFY(person.level() > 1000);
    }

    void aMicrophoneIsPulledOut()
    {
        const auto recording = wait(m_recorder.record());
        QVERIFY(recording->isRunning());
        m_sound.run({"unload-module", "module-remap-source"});
        QTRY_VERIFY(!recording->isRunning());
        QTRY_COMPARE(m_devices.list(MediaDevice::AudioInput).size(), 0);
        QCOMPARE(failure(), Failure::Sound);
        m_sound.plugIn();
        QTRY_COMPARE(failure(), Failure::Other); // none
    }

    void playsNoOtherFiles()
    {
        QFile file(m_folder.filePath("text.m4a"));
        QVERIFY(file.open(QFile::WriteOnly) && file.write("#EXTM3U\nhttp://127.0.0.1:9/song.mp3\n") > 0);
        file.close();
        SystemAudioPlayer player(file.fileName(), {});
        QSignalSpy failures(&player, &AudioPlayer::failed);
        player.play();
        QTRY_VERIFY(!failures.isEmpty());
        QVERIFY(!player.isPlaying());
    }

    // Noise needs the most bits of all sounds.
    void theLoudestTenSecondsFitIn()
    {
        std::vector<qint16> noise(10 * speechRate);
        for (qint16 &sample : noise)
            sample = qint16(QRandomGenerator::global()->bounded(-30'000, 30'000));
        const QByteArray file = writeSpeechFile(noise, most);
        QVERIFY(file.size() <= most && file.size() > 10'000);
        QVERIFY_EXCEPTION_THROWN(writeSpeechFile(noise, 1000), FailureError);
    }
};

QTEST_GUILESS_MAIN(VoiceRecorderTest)
#include "test_voice_recorder.moc"
