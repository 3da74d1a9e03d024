#include "SystemVoiceRecorder.h"

#include "SoundFiles.h"
#include "SystemMediaDevices.h"
#include "base/Background.h"

#include <mutex>

using namespace std::chrono_literals;

namespace {

// Keeps what the microphone gives.
class Memory : public MediaSound
{
public:
    void speak(const Spoken &frame) override
    {
        const std::lock_guard lock(m_mutex);
        m_samples.insert(m_samples.end(), frame.begin(), frame.end());
    }
    Heard hear() override { return {}; }

    std::vector<qint16> samples()
    {
        const std::lock_guard lock(m_mutex);
        return m_samples;
    }

private:
    std::mutex m_mutex;
    std::vector<qint16> m_samples;
};

// Has its own connection to the microphone, which the room may use at the same time.
class SystemRecording : public VoiceRecorder::Recording
{
public:
    explicit SystemRecording(SystemMediaDevices &devices) : m_microphone(devices.openMicrophone(m_memory))
    {
        QObject::connect(m_microphone.get(), &SoundDevice::flowing, m_microphone.get(),
                         [this] { m_isHeard.set(true); });
        QObject::connect(m_microphone.get(), &SoundDevice::ended, m_microphone.get(), [this] {
            m_isRunning = false;
            m_isHeard.set(false);
        });
    }

    Task<bool> isHeard() { co_return co_await m_isHeard; }
    bool isRunning() const override { return m_isRunning; }

    Task<QByteArray> finish(qsizetype most) override
    {
        const auto work = [samples = m_memory->samples(), most] { return soundfiles::writeSpeech(samples, most); };
        co_return co_await inBackground(*QThreadPool::globalInstance(), work);
    }

private:
    const std::shared_ptr<Memory> m_memory = std::make_shared<Memory>();
    bool m_isRunning = true;
    Eventual<bool> m_isHeard;
    const std::unique_ptr<SoundDevice> m_microphone;
};

} // namespace

// Returns when the first sound has come, which takes some microphones a second or two.
Task<std::shared_ptr<VoiceRecorder::Recording>> SystemVoiceRecorder::record()
{
    const auto recording = std::make_shared<SystemRecording>(m_devices);
    const bool isHeard = co_await within(m_devices.clock(), 5s, recording->isHeard(), false);
    if (isHeard)
        co_return recording;
    co_await within(m_devices.clock(), 2s, m_devices.look());
    if (m_devices.list(MediaDevice::AudioInput).isEmpty())
        throw FailureError({.kind = Failure::Sound, .message = "there is no microphone"});
    throw FailureError({.kind = Failure::Recording, .message = "the microphone can't be opened"});
}
