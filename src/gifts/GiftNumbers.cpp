/*
 * Writes numbers for display by fixed rules, so that the system's language changes neither the
 * digits nor the separators.
 */
#include "GiftNumbers.h"

#include <QLocale>

QString formatGroupedNumber(qint64 number)
{
    static const QLocale locale(QLocale::English, QLocale::UnitedStates);
    return locale.toString(number);
}

QString formatCompactCount(qint64 count)
{
    if (count >= 1'000'000)
        return QString::number(double(count) / 1'000'000, 'f', 1) + u'M';
    return count >= 1000 ? QString::number(double(count) / 1000, 'f', 1) + u'K' : QString::number(count);
}
