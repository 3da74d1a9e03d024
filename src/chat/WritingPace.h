// How fast one may write. Older programs drop without a word what is faster: a text twice in a row within three seconds,
// more than five messages in five seconds, or fifteen in thirty.
#pragma once

#include "base/Clock.h"

class WritingPace
{
public:
    explicit WritingPace(const Clock &clock) : m_clock(clock) {}

    bool allows(const QString &text) const;
    void count(const QString &text);

private:
    const Clock &m_clock;
    QString m_lastText;
    QList<Clock::Duration> m_times; // of the last fifteen, the latest first
};
