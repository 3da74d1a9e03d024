// Coins and counts, written the same way in every language.
#pragma once

#include <QVariantMap>

QString formatGroupedNumber(qint64 number); // 1,234,567

// 999, 1.2K, 3.0M; below 0 it is written in full. Agreed: 999,999 is 1000.0K.
QString formatCompactCount(qint64 count);

// The values of a text that names an amount, so that it takes its plural form.
inline QVariantMap amountValues(const QString &name, qint64 amount)
{
    return {{name, formatGroupedNumber(amount)}, {"count", amount}};
}
