// How long ago something was, in words: "5 minutes ago"; after a week, its date. A time that lies in the future, as it
// was taken from a wrong clock, counts as now.
#pragma once

#include "Clock.h"
#include "Translations.h"

QString relativeTimeText(const Clock &clock, const Translations &texts, const QDateTime &time,
                         const QString &dayFormat = "d/M/yyyy");
