// A quiz question as the service sends it, with texts so long that they hardly fit.
#pragma once

#include "base/Clock.h"

#include <QJsonObject>

// The end is counted from the given clock, so it fits a simulated time: at 1,000 ms, end_time is
// 21,000. That leaves 20 of the 30 seconds, as if the question had been open for ten.
inline QJsonObject longQuizQuestion(const QString &locale, const Clock &clock)
{
    // Only exactly "ar" gives the Arabic texts; "ar_SA" or an empty locale gets the English ones.
    const bool isArabic = locale == "ar";
    return {
        {"question_id", 1},
        {"question_text",
         isArabic
             ? "إذا انتهت مباراة في كرة القدم بالتعادل ولُعب بعدها وقت إضافي كامل بشوطيه، فكم دقيقة يستغرق هذا الوقت الإضافي؟"
             : "When a football match ends in a draw and both halves of extra time are played, how long do they last together?"},
        {"option_a", isArabic ? "30 دقيقة" : "30 minutes"},
        {"option_b", isArabic ? "15 دقيقة" : "15 minutes"},
        {"option_c", isArabic ? "20 دقيقة" : "20 minutes"},
        {"option_d", isArabic ? "45 دقيقة، كشوط كامل من المباراة نفسها، وهذا ما لم يحدث قط في تاريخ اللعبة"
                              : "45 minutes, as long as one half of the match itself, which has never happened"},
        {"time_limit", 30},
        {"end_time", clock.msSinceEpoch() + 20'000},
        {"question_number", 2},
        {"total_questions", 5},
    };
}
