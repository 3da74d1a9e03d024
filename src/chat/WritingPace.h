// Limits how fast the user can write. Older programs silently drop anything faster: the same text twice within three
// seconds, more than five messages in five seconds, or more than fifteen in thirty.
#pragma once

#include "base/Clock.h"

class WritingPace
{
public:
    explicit WritingPace(const Clock &clock) : m_clock(clock) {}

    // Whether another message may be sent; if so, it is counted. `text` tells whether two messages are the same.
    bool take(const QString &text);

private:
    bool hasSent(qsizetype count, Clock::Duration within) const; // so many messages in that time

    const Clock &m_clock;
    QString m_lastText;
    QList<Clock::Duration> m_times; // when the last fifteen messages were sent, the latest first
};
