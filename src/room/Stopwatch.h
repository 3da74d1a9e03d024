// Adds up how long something was on: the stay, the microphone or the camera.
#pragma once

#include "base/Clock.h"

class Stopwatch
{
public:
    explicit Stopwatch(const Clock &clock) : m_clock(clock) {}

    void start()
    {
        if (!m_since)
            m_since = m_clock.elapsed();
    }
    void stop()
    {
        m_total = total();
        m_since.reset();
    }

    bool isRunning() const { return m_since.has_value(); }
    Clock::Duration total() const { return m_since ? m_total + (m_clock.elapsed() - *m_since) : m_total; }
    qint64 seconds() const { return std::chrono::duration_cast<std::chrono::seconds>(total()).count(); }

private:
    const Clock &m_clock;
    std::optional<Clock::Duration> m_since;
    Clock::Duration m_total{0};
};
