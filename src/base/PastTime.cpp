/*
 * Words a time's age, or gives its local date from seven days on.
 */
#include "PastTime.h"

using namespace std::chrono;

QString relativeTimeText(const Clock &clock, const Translations &texts, const QDateTime &time, const QString &dayFormat)
{
    const auto age = milliseconds(clock.msSinceEpoch() - time.toMSecsSinceEpoch());
    const auto count = [&](const char *key, auto unit) {
        // `unit` only passes its type. Rounding down makes 119 seconds one minute.
        return texts.text(key, {{"count", qint64(floor<decltype(unit)>(age).count())}});
    };
    // A time in the future has a negative age and also reads as now.
    if (age < 1min)
        return texts.text("common.now");
    if (age < 1h)
        return count("common.time_ago_minutes", minutes());
    if (age < 24h)
        return count("common.time_ago_hours", hours());
    if (age < days(7))
        return count("common.time_ago_days", days());
    return time.toLocalTime().toString(dayFormat);
}
