// A sound system without a sound card, for one test. Sounds "in the air" reach the microphone, and an ear hears what a
// program plays.
#pragma once

#include "Wait.h"
#include "platform/media/SoundDevice.h"

#include <QProcess>
#include <QTemporaryDir>

#include <atomic>
#include <cmath>
#include <numbers>

class SoundSystem
{
public:
    SoundSystem()
    {
        qputenv("XDG_RUNTIME_DIR", m_folder.path().toUtf8());
        m_server.setStandardErrorFile(QProcess::nullDevice());
        start();
        plugIn();
    }
    ~SoundSystem() { stop(); }

    // Starts it again, without the microphone.
    void restart()
    {
        stop();
        start();
    }

    void plugIn()
    {
        m_microphone = run({"load-module", "module-remap-source", "master=air.monitor", "source_name=microphone",
                            "source_properties=device.description=microphone"});
    }
    void pullOut() { run({"unload-module", m_microphone}); }
    void pullOutAll() { run({"unload-module", "module-remap-source"}); } // the ear, too

    void pullOutLoudspeakers() { run({"unload-module", "module-null-sink"}); } // and what records them

    // Adds a microphone that never gives any sound.
    void plugInBroken(const QString &name)
    {
        run({"load-module", "module-pipe-source", "file=" + m_folder.filePath(name), "source_name=" + name,
             "source_properties=device.description=" + name});
    }

    // These count what programs have open, without the sound server's own links between its devices.
    int openMicrophones() { return int(run({"list", "short", "source-outputs"}).count("protocol-native")); }
    int openLoudspeakers() { return int(run({"list", "short", "sink-inputs"}).count("protocol-native")); }

    static QString run(const QStringList &command)
    {
        QProcess pactl;
        pactl.setStandardErrorFile(QProcess::nullDevice());
        pactl.start("pactl", command);
        pactl.waitForFinished();
        return pactl.readAllStandardOutput().trimmed();
    }

private:
    void start()
    {
        const auto sink = [](const QString &name) {
            return QString("module-null-sink sink_name=%1 sink_properties=device.description=%1").arg(name);
        };
        m_server.start("pulseaudio", {"--daemonize=no", "--exit-idle-time=-1", "-n", "-L",
                                      "module-native-protocol-unix", "-L", sink("air"), "-L", sink("headset"), "-L",
                                      "module-remap-source master=headset.monitor source_name=ear "
                                      "source_properties=device.description=ear"});
        m_server.waitForStarted();
        for (int tries = 0; tries < 100 && run({"info"}).isEmpty(); ++tries)
            QTest::qWait(50);
        run({"set-default-sink", "headset"});
    }
    void stop()
    {
        m_server.terminate();
        m_server.waitForFinished();
    }

    QTemporaryDir m_folder;
    QProcess m_server;
    QString m_microphone;
};

// Plays a tone into the air, and measures how much of it the ear hears.
class Whistler
{
public:
    int level() const { return m_head->level; } // its amplitude, of the last moments; 8000 is said

    bool fallsSilent() const
    {
        return comes([this] { return level() <= 50; });
    }

private:
    static constexpr auto turn = 2 * std::numbers::pi * 440 / MediaSound::sampleRate;

    // A MediaSound is named for the program's user: hear() gives what a loudspeaker plays, and speak() takes what a
    // microphone records. The whistler stands on the other side: a loudspeaker is his mouth, a microphone his ear.
    struct Head : MediaSound {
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

        std::atomic<int> level = 0;
        int m_time = 0;
    };

    const std::shared_ptr<Head> m_head = std::make_shared<Head>();
    const SoundDevice m_mouth{SoundDevice::Loudspeaker, "air", m_head};
    const SoundDevice m_ear{SoundDevice::Microphone, "ear", m_head};
};
