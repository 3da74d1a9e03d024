/*
 * Remembers when each member last acted with permission, and derives from these times when he may
 * act again.
 */
#include "Allowances.h"

using namespace std::chrono_literals;

Clock::Duration Allowances::hasAt(const QString &who, Limit limit) const
{
    // Also keeps the index below within the list.
    if (limit.count == 0)
        return Clock::Duration::max();
    const auto times = m_times.constFind(who);
    if (times == m_times.constEnd() || times->size() < limit.count)
        return {};
    // With a count of 3, a span of 10 s and times 1, 4 and 6 s, he may go on at 11 s.
    return times->at(times->size() - limit.count) + limit.span;
}

bool Allowances::take(const QString &who, Limit limit)
{
    if (!has(who, limit))
        return false;
    // Must precede the reference below, which a removal could invalidate.
    forgetOld();
    QList<Clock::Duration> &times = m_times[who];
    times << m_clock.elapsed();
    if (times.size() > limit.count)
        times.removeFirst();
    return true;
}

void Allowances::forgetOld()
{
    const auto now = m_clock.elapsed();
    if (now - m_forgotAt < 2min)
        return;
    m_forgotAt = now;
    m_times.removeIf([now](const auto &entry) { return now - entry->last() >= 2min; });
}
