// How long the media room may repair a broken connection by itself, before the room is entered anew.
//
// Normally that is 30 seconds. When the network was away for a while and comes back, the media room could need another
// quarter of a minute, so the wait ends earlier once the service answers.
#pragma once

#include "base/Clock.h"

class Patience
{
public:
    explicit Patience(Clock &clock) : m_clock(clock) {}

    // The service has answered. Returns whether it was silent before.
    bool noteAnswer();
    bool serviceAnswers() const;

    // The service answers again, but the connection is still broken.
    void noteNetworkIsBack() { m_isNetworkBack = true; }
    void noteMediaGaveUp() { m_mediaGaveUpAt = m_mediaGaveUpAt.value_or(m_clock.elapsed()); }
    void noteAttempt(); // to enter anew
    void noteConnected();

    Task<> untilNextAttempt();

private:
    Clock &m_clock;
    std::optional<Clock::Duration> m_answeredAt;
    std::optional<Clock::Duration> m_triedAt;
    std::optional<Clock::Duration> m_mediaGaveUpAt;
    bool m_isNetworkBack = false;
};
