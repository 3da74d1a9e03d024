// What is said into the microphone becomes a file that can be heard from the loudspeaker.
#include "base/Assets.h"
#include "platform/media/SoundFiles.h"
#include "platform/media/SystemMediaDevices.h"
#include "platform/media/SystemVoiceRecorder.h"
#include "support/Places.h"
#include "support/SoundSystem.h"
#include "support/Wait.h"

#include <QRandomGenerator>
#include <QSignalSpy>

// The slots run in the order they are declared and share one sound system, one device list and one
// recorder. A test that changes the devices therefore has to put them back, as the two microphone
// tests do at their end.
class VoiceRecorderTest : public QObject
{
    Q_OBJECT

    static constexpr qsizetype most = 51'200; // bytes in a voice note

    // Members are built from top to bottom, so the sound system exists before the devices look for
    // it, and the recorder gets devices that are already built.
    SoundSystem m_sound;
    SystemClock m_clock;
    SystemMediaDevices m_devices{m_clock};
    SystemVoiceRecorder m_recorder{m_devices};
    // Created only in initTestCase, after input and output have been chosen.
    std::unique_ptr<Whistler> m_person; // never silent

    std::unique_ptr<AudioPlayer> play(const QByteArray &note)
    {
        auto player = wait(m_devices.notePlayers()(note));
        player->play();
        return player;
    }

    // Gives the kind of failure, or nothing when recording starts. A recording that does start is
    // dropped at once, so this also serves as a check that the recorder works again.
    std::optional<Failure::Kind> failure()
    {
        try {
            wait(m_recorder.record());
        } catch (const FailureError &error) {
            return error.failure.kind;
        }
        return {};
    }

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        // The list fills in its own time, so both inputs are awaited before one is chosen.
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
        // Each try calls finish on the same recording again and keeps the bytes in sound, so the
        // checks below see the file of the last try.
        const auto isLongEnough = [&] { // two seconds
            sound = wait(recording->finish(most));
            return sound.size() > 8000;
        };
        QVERIFY(comes(isLongEnough));
        // An MP4 file starts with a box: four bytes of size, then the type, which is "ftyp" for
        // the first one.
        QCOMPARE(sound.mid(4, 4), "ftyp");

        // It has to be quiet first, or the high level below would not prove that the player makes
        // the sound.
        QVERIFY(person.level() < 50);
        const std::unique_ptr<AudioPlayer> player = play(sound);
        QTRY_VERIFY(person.level() > 1000);
        QVERIFY(player->isPlaying());
        QVERIFY(player->duration() > 1000 && player->duration() < 4000);
        QTRY_VERIFY(player->position() > 0);
        player->pause();
        QVERIFY(person.fallsSilent());
        QVERIFY(!player->isPlaying());
        QVERIFY(player->position() > 0);
        player->play();
        // Playing to the end stops the player and puts it back to the beginning, unlike pause,
        // which keeps the position.
        QTRY_VERIFY(!player->isPlaying());
        QCOMPARE(player->position(), 0);
        player->seek(500); // a part of it once more
        QCOMPARE(player->position(), 500);
        player->play();
        QTRY_VERIFY(person.level() > 1000);
    }

    void aMicrophoneThatGivesNothingHoldsUpNobody()
    {
        m_sound.plugInBroken("broken");
        m_devices.selectInput("broken");
        // The broken source is the third input beside the two from the start. Recording before it
        // is listed would not test it.
        QTRY_COMPARE(m_devices.list(MediaDevice::AudioInput).size(), 3);
        QCOMPARE(failure(), Failure::Recording);
        m_devices.selectInput("microphone");
        QVERIFY(wait(m_recorder.record())->isRunning());
        // The source has to go again, because the next test counts the inputs.
        m_sound.run({"unload-module", "module-pipe-source"});
    }

    void aMicrophoneIsPulledOut()
    {
        const auto recording = wait(m_recorder.record());
        QVERIFY(recording->isRunning());
        m_sound.pullOutAll();
        QTRY_VERIFY(!recording->isRunning());
        QTRY_COMPARE(m_devices.list(MediaDevice::AudioInput).size(), 0);
        QCOMPARE(failure(), Failure::Sound);
        m_sound.plugIn();
        // The devices take a while to come back, so starting is tried until it no longer fails.
        QTRY_VERIFY(!failure());
    }

    // Noise needs the most bits of all sounds.
    void theLoudestTenSecondsFitIn()
    {
        // Ten times the sample rate is ten seconds. With 51,200 bytes for them, the encoder may
        // spend about 41 kilobits per second.
        std::vector<qint16> noise(10 * MediaSound::sampleRate);
        for (qint16 &sample : noise)
            sample = qint16(QRandomGenerator::global()->bounded(-30'000, 30'000));
        const QByteArray file = soundfiles::writeSpeech(noise, most);
        // The lower bound rules out a file that fits only because most of the sound is missing.
        QVERIFY(file.size() <= most && file.size() > 10'000);
        QVERIFY_EXCEPTION_THROWN(soundfiles::writeSpeech(noise, 1000), FailureError);
    }
};

QTEST_GUILESS_MAIN(VoiceRecorderTest)
#include "test_voice_recorder.moc"
