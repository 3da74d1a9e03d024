// How fast one may write. Older programs drop without a word what is faster: a text twice in a row within three seconds,
// more than five messages in five seconds, or fifteen in thirty.
#pragma once

#include "base/Clock.h"

class WritingPace
{
public:
    explicit WritingPace(const Clock &clock) : m_clock(clock) {}

    // Whether one more may go out; then it counts. `text` tells two apart.
    bool take(const QString &text);

private:
    bool isWithin(qsizetype place, Clock::Duration span) const;

    const Clock &m_clock;
    QString m_lastText;
    QList<Clock::Duration> m_times; // of the last fifteen, the latest first
};
