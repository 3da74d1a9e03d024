#include "WritingPace.h"

using namespace std::chrono_literals;

bool WritingPace::isWithin(qsizetype place, Clock::Duration span) const
{
    return place < m_times.size() && m_clock.elapsed() - m_times[place] <= span;
}

bool WritingPace::take(const QString &text)
{
    const QString plain = text.simplified();
    const bool isSame = !plain.isEmpty() && plain == m_lastText && isWithin(0, 3s);
    if (isSame || isWithin(4, 5s) || isWithin(14, 30s))
        return false;
    m_lastText = plain;
    m_times.prepend(m_clock.elapsed());
    if (m_times.size() > 15)
        m_times.removeLast();
    return true;
}
