/*
 * Each function builds on the one before: the time left, its wording, the phrase around it, and
 * the sentence with that phrase behind it. "Nothing left" travels up as an empty value, so only
 * the first has to judge the end.
 */
#include "RemainingTime.h"

using namespace std::chrono;

std::optional<seconds> remainingRestriction(const Clock &clock, const QDateTime &end)
{
    if (!end.isValid())
        return {};
    // 29 minutes and 59.6 seconds become 1800 seconds. The limit is checked before rounding, so
    // 999 ms give nothing instead of one second.
    const auto left = milliseconds(end.toMSecsSinceEpoch() - clock.msSinceEpoch());
    // Rounded to the nearest second: the answer took a moment to arrive, and half an hour must not read as 29 minutes.
    return left < 1s ? std::nullopt : std::optional(round<seconds>(left));
}

QString remainingDurationText(const Clock &clock, const Translations &texts, const QDateTime &end)
{
    const auto left = remainingRestriction(clock, end);
    if (!left)
        return {};
    // `unit` matters only for its type. Rounds down: 90 minutes count as 1 hour.
    const auto count = [&](const char *key, auto unit) {
        return texts.text(key, {{"count", qint64(floor<decltype(unit)>(*left).count())}});
    };
    // The largest unit that fits wins, so the count is at least 1.
    if (*left >= days(1))
        return count("restriction.days", days());
    if (*left >= 1h)
        return count("restriction.hours", hours());
    if (*left >= 1min)
        return count("restriction.minutes", minutes());
    return count("restriction.seconds", seconds());
}

QString restrictionRemainingText(const Clock &clock, const Translations &texts, const QDateTime &end)
{
    const QString duration = remainingDurationText(clock, texts, end);
    return duration.isEmpty() ? duration : texts.text("restriction.remaining", {{"time", duration}});
}

QString appendRemainingTime(const Clock &clock, const Translations &texts, const QString &sentence,
                            const QDateTime &end)
{
    const QString remaining = restrictionRemainingText(clock, texts, end);
    return remaining.isEmpty() ? sentence : sentence + " (" + remaining + u')';
}
