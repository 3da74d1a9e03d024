// How long a ban, a mute or another restriction still lasts, in words. A restriction whose `end` is invalid has no end,
// so nothing is said about it.
#pragma once

#include "Clock.h"
#include "Translations.h"

// What is left in whole seconds; nothing without an end, or when less than a second is left.
std::optional<std::chrono::seconds> remainingRestriction(const Clock &clock, const QDateTime &end);

// "3 hours"; empty when nothing is left.
QString remainingDurationText(const Clock &clock, const Translations &texts, const QDateTime &end);

// "Time remaining: 3 hours"; empty when nothing is left.
QString restrictionRemainingText(const Clock &clock, const Translations &texts, const QDateTime &end);

// "You are muted (Time remaining: 3 hours)"; the sentence alone when nothing is left.
QString appendRemainingTime(const Clock &clock, const Translations &texts, const QString &sentence,
                            const QDateTime &end);
