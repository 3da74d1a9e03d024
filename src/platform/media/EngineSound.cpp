#include "EngineSound.h"

#include <algorithm>

using namespace fields;

namespace {

constexpr size_t most = 20;         // frames that may wait until the loudspeaker plays them
constexpr size_t mostAtFirst = 200; // the same while the loudspeaker is being opened
constexpr int longestGap = 20; // frames played without one from the microphone, until that counts as closed
constexpr size_t lesson = 800; // frames from which the echo can be learnt
constexpr int quickly = 20; // so many of them at once, in the time of one
constexpr int leastPatience = 100; // frames played until it is judged how many had to wait
constexpr int greatestPatience = 3000;

bool isQuiet(const MediaSound::Heard &frame)
{
    return std::all_of(frame.begin(), frame.end(), [](qint16 sample) { return std::abs(sample) < 500; });
}

ProtoWriter describe(const qint16 *samples)
{
    return ProtoWriter()
        .add(AudioFrameBufferInfo::DataPtr, quintptr(samples))
        .add(AudioFrameBufferInfo::Channels, 1)
        .add(AudioFrameBufferInfo::SampleRate, MediaSound::sampleRate)
        .add(AudioFrameBufferInfo::SamplesPerChannel, MediaSound::samples);
}

} // namespace

class EngineSound::Inlet : public EngineStream
{
public:
    explicit Inlet(std::function<void()> spoke) : m_spoke(std::move(spoke)) {}

    void take(const ProtoReader &frame) override
    {
        const ProtoReader info = frame.message(FrameReceived::Buffer).message(Owned::Info);
        Heard samples;
        if (info.number(AudioFrameBufferInfo::Channels) != 2 ||
            info.number(AudioFrameBufferInfo::SamplesPerChannel) != MediaSound::samples)
            return;
        const auto *data = reinterpret_cast<const qint16 *>(info.number(AudioFrameBufferInfo::DataPtr));
        std::copy_n(data, samples.size(), samples.begin());
        if (m_meter.hears(samples))
            m_spoke();

        const std::lock_guard lock(m_lock);
        if (m_isHeard && m_frames.size() >= m_limit)
            m_frames.clear();
        // What somebody says while the loudspeaker is being opened is kept, from the first syllable on.
        const bool isWaiting = !m_frames.empty() && !isQuiet(m_frames.front());
        if (!m_isHeard && m_frames.size() >= (isWaiting ? mostAtFirst : 1))
            m_frames.pop_front();
        m_frames.push_back(samples);
    }

    void addTo(std::array<int, std::tuple_size_v<Heard>> &sum)
    {
        const std::lock_guard lock(m_lock);
        m_isHeard = true;
        m_limit = std::clamp(m_frames.size() + most, most, m_limit); // what has waited from the start may go on waiting
        if (m_frames.empty()) {
            // The next frame comes too late and leaves a gap. From then on one more frame waits than before.
            if (std::exchange(m_flows, false))
                m_patience = std::min(2 * m_patience, greatestPatience);
            return;
        }
        m_flows = true;
        std::transform(sum.begin(), sum.end(), m_frames.front().begin(), sum.begin(), std::plus<int>());
        m_frames.pop_front();

        // Frames that always wait only delay the sound. They are dropped where nobody hears it.
        m_spare = std::min(m_spare, m_frames.size());
        if (++m_rounds < m_patience)
            return;
        for (; m_spare > 0; --m_spare) {
            if (!isQuiet(m_frames.front()))
                return;
            m_frames.pop_front();
        }
        m_spare = most;
        m_rounds = 0;
    }

private:
    const std::function<void()> m_spoke;
    VoiceMeter m_meter;
    std::mutex m_lock;
    std::deque<Heard> m_frames;
    size_t m_limit = mostAtFirst + most;
    bool m_isHeard = false;
    bool m_flows = false;
    size_t m_spare = most; // the fewest that were left over since it was last judged
    int m_rounds = 0;
    int m_patience = leastPatience;
};

EngineSound::EngineSound(MediaEngine &engine, Spoke spoke) : m_engine(&engine), m_spoke(std::move(spoke))
{
    const auto wanted = ProtoWriter()
                            .add(NewProcessingRequest::EchoCanceller, true)
                            .add(NewProcessingRequest::GainController, true)
                            .add(NewProcessingRequest::HighPassFilter, true)
                            .add(NewProcessingRequest::NoiseSuppression, true);
    m_processing = engine.make(engine::newProcessing, wanted);
}

EngineSound::~EngineSound() = default;

void EngineSound::close()
{
    const std::lock_guard lock(m_lock);
    for (const auto &[sid, inlet] : m_inlets)
        m_engine->detach(inlet.first.id());
    m_inlets.clear();
    m_processing = {};
    m_engine = nullptr;
}

void EngineSound::sendTo(quint64 source, bool muted)
{
    const std::lock_guard lock(m_lock);
    m_source = source;
    m_isMuted = muted;
}

void EngineSound::add(const QString &sid, const QString &identity, quint64 track)
{
    const auto wanted = ProtoWriter()
                            .add(NewAudioStreamRequest::Track, track)
                            .add(NewAudioStreamRequest::Type, int(engine::NativeStream))
                            .add(NewAudioStreamRequest::SampleRate, sampleRate)
                            .add(NewAudioStreamRequest::Channels, 2)
                            .add(NewAudioStreamRequest::FrameSizeMs, 1000 * MediaSound::samples / sampleRate)
                            .add(NewAudioStreamRequest::QueueSizeFrames, int(most));
    EngineHandle stream = m_engine->make(engine::newAudioStream, wanted);
    auto inlet = std::make_shared<Inlet>([spoke = m_spoke, identity] { spoke(identity); });
    m_engine->attach(stream.id(), inlet);
    const std::lock_guard lock(m_lock);
    m_inlets[sid] = {std::move(stream), std::move(inlet)};
}

void EngineSound::remove(const QString &sid)
{
    const std::lock_guard lock(m_lock);
    const auto inlet = m_inlets.extract(sid);
    if (inlet)
        m_engine->detach(inlet.mapped().first.id());
}

// Removes echo and noise from these samples.
void EngineSound::process(const engine::Call &call, qint16 *samples, int channels)
{
    m_engine->request(call, ProtoWriter()
                                .add(ProcessRequest::Apm, m_processing.id())
                                .add(ProcessRequest::DataPtr, quintptr(samples))
                                .add(ProcessRequest::Size, channels * MediaSound::samples * int(sizeof *samples))
                                .add(ProcessRequest::SampleRate, sampleRate)
                                .add(ProcessRequest::Channels, channels));
}

void EngineSound::speak(const Spoken &frame)
{
    const std::lock_guard lock(m_lock);
    if (!m_engine || !m_source)
        return;
    m_gap = 0;
    Spoken samples = frame;
    process(engine::processSpoken, samples.data(), 1); // also while muted, as it has to go on learning the room's echo
    if (m_isMuted)
        return;
    if (m_own.hears(samples))
        m_spoke({});
    m_engine->request(engine::captureAudio, ProtoWriter()
                                                .add(CaptureAudioRequest::Source, m_source)
                                                .add(CaptureAudioRequest::Buffer, describe(samples.data())));
}

MediaSound::Heard EngineSound::hear()
{
    Heard heard{};
    const std::lock_guard lock(m_lock);
    if (!m_engine)
        return heard;
    std::array<int, std::tuple_size_v<Heard>> sum{};
    for (const auto &[sid, inlet] : m_inlets)
        inlet.second->addTo(sum);
    if (!m_isOn)
        return heard;
    std::transform(sum.begin(), sum.end(), heard.begin(),
                   [](int value) { return qint16(std::clamp(value, -32768, 32767)); });
    if (!m_source) {
        m_before.push_back(heard);
        if (m_before.size() > lesson)
            m_before.pop_front();
        return heard;
    }
    for (int round = 0; round < quickly && !m_before.empty(); ++round) {
        learn(m_before.front());
        m_before.pop_front();
    }
    ++m_gap;
    learn(heard);
    return heard;
}

// For some seconds, the part that removes the echo has to learn how the others' voices reach the microphone. Else it
// takes the user's first words for theirs, and cuts pieces out of them. So it is given silence until the microphone is
// open. That costs more than all else in a room, so who only listens is spared it: before he speaks, what he has heard
// lately is gone through quickly.
void EngineSound::learn(Heard heard)
{
    process(engine::processHeard, heard.data(), 2);
    if (m_gap > longestGap || !m_before.empty()) {
        Spoken silence{};
        process(engine::processSpoken, silence.data(), 1);
    }
}
