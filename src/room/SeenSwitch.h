// Whether the user sees something as on that can also go off by itself. Until he has noticed that, he clicks to switch it
// off, and that click must not switch it on again.
#pragma once

#include "base/Clock.h"

class SeenSwitch
{
public:
    explicit SeenSwitch(const Clock &clock) : m_clock(clock) {}

    void follow(bool isOn)
    {
        if (std::exchange(m_isOn, isOn) && !isOn)
            m_offSince = m_clock.elapsed();
    }
    // The user himself has switched it off.
    void markNoticed() { m_offSince.reset(); }

    bool isOn() const { return m_isOn || (m_offSince && m_clock.elapsed() - *m_offSince < std::chrono::seconds(1)); }

private:
    const Clock &m_clock;
    bool m_isOn = false;
    std::optional<Clock::Duration> m_offSince;
};
