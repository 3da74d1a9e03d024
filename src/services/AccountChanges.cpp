#include "AccountChanges.h"

#include "base/Signal.h"

void AccountChanges::begin(const QString &matter)
{
    ++m_underWay[matter];
    Q_EMIT changed(matter);
}

void AccountChanges::end(const QString &matter)
{
    if (--m_underWay[matter] == 0)
        m_underWay.remove(matter);
    Q_EMIT changed(matter);
}

Task<> AccountChanges::settled(QString matter)
{
    while (isUnderWay(matter))
        co_await emitted(this, &AccountChanges::changed);
}

Task<> AccountChanges::allSettled()
{
    while (!m_underWay.isEmpty())
        co_await emitted(this, &AccountChanges::changed);
}
