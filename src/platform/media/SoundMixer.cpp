/*
 * Adds up all playing sounds into one stream for a single loudspeaker. The interface side adds and
 * removes sounds, while the device's thread fetches the mix through hear(); a lock guards the
 * list, and each sound's place is atomic. The first sound opens the loudspeaker, and timers close
 * it when it is idle or doesn't start.
 */
#include "SoundMixer.h"

#include <algorithm>
#include <mutex>

using namespace std::chrono_literals;

class SoundMixer::Mix : public MediaSound
{
public:
    void add(const std::shared_ptr<Sound> &sound)
    {
        const std::lock_guard lock(m_lock);
        m_sounds.push_back(sound);
    }
    void remove(const std::shared_ptr<Sound> &sound)
    {
        const std::lock_guard lock(m_lock);
        std::erase(m_sounds, sound);
    }
    size_t size()
    {
        const std::lock_guard lock(m_lock);
        return m_sounds.size();
    }

    void speak(const Spoken &) override {}
    Heard hear() override
    {
        // Summed as int, as two loud sounds together can leave the range of qint16.
        std::array<int, std::tuple_size_v<Heard>> sum{};
        const std::lock_guard lock(m_lock);
        for (const auto &sound : m_sounds) {
            size_t place = sound->place;
            // The place must not be beyond the end, or this subtraction would wrap round. For a
            // sound that has ended the count is 0, so it adds nothing.
            const size_t count = std::min(sum.size(), sound->samples.size() - place);
            const auto first = sound->samples.begin() + std::ptrdiff_t(place);
            std::transform(first, first + std::ptrdiff_t(count), sum.begin(), sum.begin(), std::plus<int>());
            // When the user has moved the sound to another place meanwhile, this changes nothing.
            sound->place.compare_exchange_strong(place, place + count);
        }
        Heard heard;
        // For example, 30,000 and 10,000 make 40,000, which becomes 32,767 instead of wrapping to
        // a negative value.
        std::transform(sum.begin(), sum.end(), heard.begin(),
                       [](int value) { return qint16(std::clamp(value, -32768, 32767)); });
        return heard;
    }

private:
    std::mutex m_lock;
    std::vector<std::shared_ptr<Sound>> m_sounds;
};

SoundMixer::SoundMixer(Clock &clock) : m_clock(clock), m_mix(std::make_shared<Mix>()) {}

SoundMixer::~SoundMixer() = default;

void SoundMixer::setLoudspeaker(const QString &name)
{
    if (std::exchange(m_name, name) != name && m_loudspeaker)
        open();
}

bool SoundMixer::isFull() const
{
    return m_mix->size() >= 16;
}

void SoundMixer::add(const std::shared_ptr<Sound> &sound)
{
    m_mix->add(sound);
    // Stops a pending close, so that a sound added within the two seconds goes on with the open
    // loudspeaker.
    m_closing.reset();
    if (!m_loudspeaker)
        open();
}

void SoundMixer::remove(const std::shared_ptr<Sound> &sound)
{
    m_mix->remove(sound);
    if (m_mix->size() == 0 && m_loudspeaker) {
        m_closing = m_clock.after(2s, [this] {
            m_opening.reset();
            m_loudspeaker.reset();
        });
    }
}

void SoundMixer::open()
{
    m_loudspeaker = std::make_unique<SoundDevice>(SoundDevice::Loudspeaker, m_name, m_mix);
    const auto fail = [this] {
        m_opening.reset();
        m_loudspeaker.reset();
        Q_EMIT failed();
    };
    m_opening = m_clock.after(5s, fail);
    connect(m_loudspeaker.get(), &SoundDevice::flowing, this, [this] { m_opening.reset(); });
    // While m_opening is set, no sound has flowed yet, so the end means that opening failed. Later
    // it means that a working device was lost.
    connect(m_loudspeaker.get(), &SoundDevice::ended, this, [this, fail] {
        if (m_opening)
            fail();
        else
            open(); // the loudspeaker was pulled out, and there may be another one
    });
}
