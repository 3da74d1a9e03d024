/*
 * Keeps an interval for the service's time at elapsed() zero; a valid reply date narrows it, or
 * replaces it when the two don't overlap, and now() counts from its middle.
 */
#include "ServiceTime.h"

qint64 ServiceTime::now() const
{
    return m_isKnown ? (m_least + m_most) / 2 + m_clock.elapsed().count() : m_clock.msSinceEpoch();
}

void ServiceTime::take(const QByteArray &date, Clock::Duration askedAt)
{
    QString text = QString::fromLatin1(date);
    const QDateTime second = QDateTime::fromString(text.replace(" GMT", " +0000"), Qt::RFC2822Date);
    if (!second.isValid())
        return;
    // It was written between the question and now.
    const qint64 least = second.toMSecsSinceEpoch() - m_clock.elapsed().count();
    // A date of 10,000 ms, asked for at 200 and read at 500, gives 9,500 for the least and 10,799
    // for the most.
    const qint64 most = second.toMSecsSinceEpoch() + 999 - askedAt.count();
    const bool agrees = m_isKnown && least <= m_most && m_least <= most;
    m_least = agrees ? std::max(least, m_least) : least;
    m_most = agrees ? std::min(most, m_most) : most;
    m_isKnown = true;
}
