// Coins and counts, written the same way in every language.
#pragma once

#include <QString>

QString formatGroupedNumber(qint64 number); // 1,234,567
QString formatCompactCount(qint64 count);   // 999, 1.2K, 3.0M
