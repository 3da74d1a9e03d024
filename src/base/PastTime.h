// How long ago something was, in words: "5 minutes ago"; after a week, its day. What a clock that goes differently puts
// into the future is now.
#pragma once

#include "Clock.h"
#include "Translations.h"

QString relativeTimeText(const Clock &clock, const Translations &texts, const QDateTime &time,
                         const QString &dayFormat = "d/M/yyyy");
