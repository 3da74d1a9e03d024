#include "EngineSound.h"

#include <algorithm>
#include <deque>

namespace {

// How many frames wait to be heard. Devices take them in bursts, and not quite at the pace at which they
// come.
constexpr size_t fewest = 2; // to begin with; each time that they run out, one more
constexpr size_t most = 20;
constexpr int roundsToJudge = 200;

ProtoWriter describe(const qint16 *samples)
{
    return ProtoWriter()
        .add(1, quintptr(samples))
        .add(2, 1) // channels
        .add(3, MediaSound::sampleRate)
        .add(4, MediaSound::samples);
}

} // namespace

class EngineSound::Inlet : public EngineStream
{
public:
    void take(const ProtoReader &frame) override
    {
        const ProtoReader info = frame.message(1).message(2);
        Heard samples;
        if (info.number(2) != 2 || info.number(4) != MediaSound::samples)
            return;
        const auto *data = reinterpret_cast<const qint16 *>(info.number(1));
        std::copy_n(data, samples.size(), samples.begin());

        const std::lock_guard lock(m_lock);
        m_frames.push_back(samples);
        if (m_frames.size() > most)
            m_frames.erase(m_frames.begin(), m_frames.end() - fewest);
    }

    void addTo(std::array<int, std::tuple_size_v<Heard>> &sum)
    {
        const std::lock_guard lock(m_lock);
        if (m_frames.size() < (m_runs ? 1 : m_reserve)) {
            if (std::exchange(m_runs, false))
                m_reserve = std::min(m_reserve + 1, most / 2);
            return;
        }
        m_runs = true;
        std::transform(sum.begin(), sum.end(), m_frames.front().begin(), sum.begin(), std::plus<int>());
        m_frames.pop_front();

        // A frame that always waited was only delay.
        m_spare = std::min(m_spare, m_frames.size());
        if (++m_rounds < roundsToJudge)
            return;
        if (m_spare > 0) {
            m_frames.pop_front();
            m_reserve = std::max(m_reserve - 1, fewest);
        }
        m_spare = most;
        m_rounds = 0;
    }

private:
    std::mutex m_lock;
    std::deque<Heard> m_frames;
    bool m_runs = false;
    size_t m_reserve = fewest;
    size_t m_spare = most; // the fewest that were left over since it was last judged
    int m_rounds = 0;
};

EngineSound::EngineSound(MediaEngine &engine) : m_engine(&engine)
{
    // Echo, level, rumble and noise.
    const auto wanted = ProtoWriter().add(1, true).add(2, true).add(3, true).add(4, true);
    const QByteArray answer = engine.request(engine::newProcessing, wanted);
    m_processing = EngineHandle(engine, ProtoReader(answer).message(1).message(1).number(1));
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

void EngineSound::add(const QString &sid, quint64 track)
{
    const auto wanted = ProtoWriter()
                            .add(1, track)
                            .add(2, 0)
                            .add(3, sampleRate)
                            .add(4, 2)  // channels
                            .add(7, 10) // ms
                            .add(8, int(most));
    const QByteArray answer = m_engine->request(engine::newAudioStream, wanted);
    EngineHandle stream(*m_engine, ProtoReader(answer).message(1).message(1).number(1));
    auto inlet = std::make_shared<Inlet>();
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

// Echo and noise are taken out in place.
void EngineSound::process(const engine::Call &call, qint16 *samples, int channels)
{
    m_engine->request(call, ProtoWriter()
                                .add(1, m_processing.id())
                                .add(2, quintptr(samples))
                                .add(3, channels * MediaSound::samples * int(sizeof *samples))
                                .add(4, sampleRate)
                                .add(5, channels));
}

void EngineSound::speak(const Spoken &frame)
{
    const std::lock_guard lock(m_lock);
    if (!m_engine || !m_source)
        return;
    Spoken samples = frame;
    process(engine::processSpoken, samples.data(), 1); // also while muted: it keeps knowing the room's echo
    if (m_isMuted)
        return;
    m_engine->request(engine::captureAudio, ProtoWriter().add(1, m_source).add(2, describe(samples.data())));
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
    if (m_source)
        process(engine::processHeard, heard.data(), 2);
    return heard;
}
