/*
 * Keeps the times of the last messages and refuses a new one when too many of them are recent.
 */
#include "WritingPace.h"

using namespace std::chrono_literals;

bool WritingPace::hasSent(qsizetype count, Clock::Duration within) const
{
    // With a count of 5, m_times[4] is the fifth latest message; if even that is recent, so are
    // the four after it.
    return count <= m_times.size() && m_clock.elapsed() - m_times[count - 1] <= within;
}

bool WritingPace::take(const QString &text)
{
    const QString plain = text.simplified();
    const bool isSame = !plain.isEmpty() && plain == m_lastText && hasSent(1, 3s);
    if (isSame || hasSent(5, 5s) || hasSent(15, 30s))
        return false;
    m_lastText = plain;
    m_times.prepend(m_clock.elapsed());
    if (m_times.size() > 15)
        m_times.removeLast();
    return true;
}
