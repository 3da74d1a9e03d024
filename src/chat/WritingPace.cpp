#include "WritingPace.h"

using namespace std::chrono_literals;

bool WritingPace::allows(const QString &text) const
{
    const auto isWithin = [&](qsizetype place, Clock::Duration span) {
        return place < m_times.size() && m_clock.elapsed() - m_times[place] <= span;
    };
    const QString plain = text.simplified();
    const bool isSame = !plain.isEmpty() && plain == m_lastText && isWithin(0, 3s);
    return !isSame && !isWithin(4, 5s) && !isWithin(14, 30s);
}

void WritingPace::count(const QString &text)
{
    if (const QString plain = text.simplified(); !plain.isEmpty())
        m_lastText = plain;
    m_times.prepend(m_clock.elapsed());
    if (m_times.size() > 15)
        m_times.removeLast();
}
