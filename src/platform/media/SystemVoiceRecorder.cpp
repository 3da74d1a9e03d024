#include "SystemVoiceRecorder.h"

#include "SpeechFile.h"
#include "SystemMediaDevices.h"
#include "base/Background.h"
#include "base/Failure.h"

#include <SDL.h>

#include <condition_variable>
#include <mutex>

using namespace std::chrono_literals;

namespace {

// What came from the microphone.
class Memory : public MediaSound
{
public:
    void speak(const Spoken &frame) override
    {
        const std::lock_guard lock(m_mutex);
        m_samples.insert(m_samples.end(), frame.begin(), frame.end());
        m_grown.notify_all();
    }
    Heard hear() override { return {}; }

    // Some microphones need a second or two until something comes.
    bool waitForSound()
    {
        std::unique_lock lock(m_mutex);
        return m_grown.wait_for(lock, 5s, [this] { return !m_samples.empty(); });
    }

    std::vector<qint16> samples()
    {
        const std::lock_guard lock(m_mutex);
        return m_samples;
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_grown;
    std::vector<qint16> m_samples;
};

// Not all sound systems give other rates than their own.
std::vector<qint16> inSpeechRate(const std::vector<qint16> &samples)
{
    constexpr int size = sizeof(qint16);
    const std::unique_ptr<SDL_AudioStream, void (*)(SDL_AudioStream *)> stream(
        SDL_NewAudioStream(AUDIO_S16SYS, 1, MediaSound::sampleRate, AUDIO_S16SYS, 1, speechRate), SDL_FreeAudioStream);
    SDL_AudioStreamPut(stream.get(), samples.data(), int(samples.size()) * size);
    SDL_AudioStreamFlush(stream.get());
    std::vector<qint16> result(size_t(SDL_AudioStreamAvailable(stream.get()) / size));
    SDL_AudioStreamGet(stream.get(), result.data(), int(result.size()) * size);
    return result;
}

struct Written {
    QByteArray file = {};
    std::optional<Failure> failure = {};
};

Written write(const std::vector<qint16> &samples, qsizetype most)
{
    try {
        return {.file = writeSpeechFile(inSpeechRate(samples), most)};
    } catch (const FailureError &error) {
        return {.failure = error.failure};
    }
}

// Beside that of the room, which may have the same microphone open.
struct Microphone {
    explicit Microphone(const QString &name) : device(true, name, memory), isHeard(device.isRunning() && memory->waitForSound())
    {
    }

    const std::shared_ptr<Memory> memory = std::make_shared<Memory>();
    const SoundDevice device;
    const bool isHeard;
};

class SystemRecording : public VoiceRecorder::Recording
{
public:
    explicit SystemRecording(std::shared_ptr<Microphone> microphone) : m_microphone(std::move(microphone)) {}
    ~SystemRecording() override
    {
        QThreadPool::globalInstance()->start([microphone = std::move(m_microphone)]() mutable { microphone.reset(); });
    }

    bool isRunning() const override { return m_microphone->device.isRunning(); }

    Task<QByteArray> finish(qsizetype most) override
    {
        const auto work = [samples = m_microphone->memory->samples(), most] { return write(samples, most); };
        const Written written = co_await inBackground(*QThreadPool::globalInstance(), work);
        if (written.failure)
            throw FailureError(*written.failure);
        co_return written.file;
    }

private:
    std::shared_ptr<Microphone> m_microphone;
};

} // namespace

Task<std::shared_ptr<VoiceRecorder::Recording>> SystemVoiceRecorder::record()
{
    const std::optional<QString> name = m_devices.microphone();
    if (!name)
        throw FailureError({.kind = Failure::Sound, .message = "there is no microphone"});
    const auto open = [name] { return std::make_shared<Microphone>(*name); };
    const std::shared_ptr<Microphone> microphone = co_await inBackground(*QThreadPool::globalInstance(), open);
    if (!microphone->isHeard)
        throw FailureError({.kind = Failure::Recording, .message = "the microphone can't be opened"});
    co_return std::make_shared<SystemRecording>(microphone);
}
