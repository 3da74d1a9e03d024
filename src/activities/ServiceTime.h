// What time it is for the service, so that a question stays for its full time whatever the user's clock says.
//
// Each reply tells the second in which it was written. Every one narrows down where that second began.
#pragma once

#include "base/Clock.h"

class ServiceTime
{
public:
    explicit ServiceTime(const Clock &clock) : m_clock(clock) {}

    qint64 now() const; // in ms since the epoch; until a reply has come, by the user's clock

    // `date` as in the reply's header, `askedAt` by Clock::elapsed().
    void take(const QByteArray &date, Clock::Duration askedAt);

private:
    const Clock &m_clock;
    bool m_isKnown = false;
    qint64 m_least = 0; // when the clock's elapsed() began to count, between these
    qint64 m_most = 0;
};
