#include "ServiceTime.h"

using namespace std::chrono_literals;

qint64 ServiceTime::msSinceEpoch() const
{
    return m_isKnown ? (m_least + m_most) / 2 + elapsed().count() : m_clock.msSinceEpoch() + m_ahead.count();
}

void ServiceTime::take(const QByteArray &date, Duration askedAt)
{
    QString text = QString::fromLatin1(date);
    const QDateTime second = QDateTime::fromString(text.replace(" GMT", " +0000"), Qt::RFC2822Date);
    if (!second.isValid())
        return;
    // The service wrote this second between the question and now.
    const qint64 least = second.toMSecsSinceEpoch() - elapsed().count();
    const qint64 most = second.toMSecsSinceEpoch() + 999 - askedAt.count();
    const bool agrees = m_isKnown && least <= m_most && m_least <= most;
    m_least = agrees ? std::max(least, m_least) : least;
    m_most = agrees ? std::min(most, m_most) : most;
    m_isKnown = true;

    const Duration ahead(msSinceEpoch() - m_clock.msSinceEpoch());
    if (std::chrono::abs(ahead - m_ahead) < 5s)
        return;
    m_ahead = ahead;
    if (onCorrected)
        onCorrected(ahead);
}
