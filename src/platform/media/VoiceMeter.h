// Tells from somebody's sound whether he speaks.
#pragma once

#include <array>
#include <cstddef>
#include <numeric>
#include <utility>

class VoiceMeter
{
public:
    // Takes 10 ms of sound. Once in a fifth of a second it returns true if somebody has spoken in that time.
    template <size_t count>
    bool hears(const std::array<short, count> &samples)
    {
        m_power += std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0) / count;
        if (++m_frames < 20)
            return false;
        return std::exchange(m_power, 0) / std::exchange(m_frames, 0) > loudness * loudness;
    }

private:
    static constexpr double loudness = 330; // 40 dB below the loudest

    double m_power = 0;
    int m_frames = 0;
};
