// The program's clock. It takes the time of day from the service, and not from the user's computer, which may be wrong:
// the service dates mutes, bans, sessions and questions, and members date what they send each other.
//
// Each reply tells only the second in which it was written. Several together narrow the exact time down.
#pragma once

#include "base/Clock.h"

class ServiceTime : public Clock
{
public:
    // `ahead`: how much more the service's clock showed than the computer's when the program ran last. That holds until
    // the first reply has come.
    explicit ServiceTime(Clock &clock, Duration ahead = {}) : m_clock(clock), m_ahead(ahead) {}

    qint64 msSinceEpoch() const override;
    Duration elapsed() const override { return m_clock.elapsed(); }
    Timer after(Duration delay, std::function<void()> action) override
    {
        return m_clock.after(delay, std::move(action));
    }
    Timer every(Duration interval, std::function<void()> action) override
    {
        return m_clock.every(interval, std::move(action));
    }

    // `date` as in the reply's header, `askedAt` by elapsed().
    void take(const QByteArray &date, Duration askedAt);

    // Called when the difference has changed by seconds. It is stored for the next start.
    std::function<void(Duration ahead)> onCorrected = {};

private:
    Clock &m_clock;
    Duration m_ahead;
    bool m_isKnown = false;
    qint64 m_least = 0; // the time at which elapsed() was 0 lies between these two
    qint64 m_most = 0;
};
