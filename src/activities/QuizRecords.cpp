/*
 * Turns the service's JSON into the quiz's own structures. A quiz without an id, or a leaderboard
 * that is no list, is refused, while odd numbers, letters and languages are replaced by usable
 * values. Names of hosts and players pass through sanitizeSingleLine before they are stored.
 */
#include "QuizRecords.h"

#include "base/ChatText.h"
#include "base/Json.h"
#include "base/Times.h"

// Limits the value while it is still 64 bits wide, so narrowing to int can't wrap: -3 becomes 0
// and 5,000,000 becomes 1,000,000.
static int count(const JsonRecord &record, const QString &key, int absent = 0)
{
    return int(std::clamp<qint64>(record.integer(key, absent), 0, 1'000'000));
}

// For values without a sensible default: the id is what tells one quiz from another.
static qint64 required(const JsonRecord &record, const QString &key)
{
    if (!record.has(key))
        JsonRecord::refuse(key);
    return record.integer(key);
}

RoomCompetition readRoomCompetition(const JsonRecord &record)
{
    RoomCompetition competition;
    competition.id = required(record, "id");
    competition.isActive = record.text("status") == "active";
    competition.adminAccountId = record.text("admin_google_id");
    competition.adminName = sanitizeSingleLine(record.text("admin_name"));
    competition.startedQuestionCount = count(record, "started_question_count");
    competition.answerTimeSeconds = count(record, "answer_time_seconds", 30);
    competition.questionLanguage = normalizeQuestionLanguage(record.text("question_language"));
    competition.plannedQuestionCount = count(record, "planned_question_count");
    competition.isRunning = record.text("auto_status") == "running";
    competition.createdAt = tryParseDateTime(record.text("created_at"));
    return competition;
}

CompetitionQuestion readCompetitionQuestion(const JsonRecord &record)
{
    CompetitionQuestion question;
    // The id may come under either key; "id" wins when both are there.
    question.id = record.integer(record.has("id") ? "id" : "question_id");
    question.text = record.text("question_text");
    // Adds one entry per key in this order, so an option's place in the list matches its letter.
    for (const char *key : {"option_a", "option_b", "option_c", "option_d"})
        question.options << record.text(key);
    question.correctAnswer = record.text("correct_answer");
    // The 20 applies only when the key is absent. A 0 that was sent stays 0, and
    // QuizPlayer::totalSeconds replaces it before dividing.
    question.timeLimitSeconds = count(record, "time_limit", 20);
    question.endTimeMs = record.integer("end_time");
    question.userAnswer = readAnswerLetter(record.text("user_answer"));
    question.adminName = sanitizeSingleLine(record.text("admin_name"));
    question.number = count(record, "question_number");
    question.total = count(record, "total_questions");
    return question;
}

QuestionResults readQuestionResults(const JsonRecord &record)
{
    QuestionResults results;
    results.correctAnswer = record.text("correct_answer");
    results.answers = jsonList(record.list("results"), [](const QJsonObject &answer) {
        // Only a JSON true counts as correct; the number 1, the text "true" or a missing value
        // doesn't.
        return QuestionAnswerResult{sanitizeSingleLine(jsonText(answer["display_name"])),
                                    answer["is_correct"] == QJsonValue(true)};
    });
    results.number = readLenientInt(record.value("question_number"));
    results.total = readLenientInt(record.value("total_questions"));
    return results;
}

QList<CompetitionLeaderboardRow> readCompetitionLeaderboard(const QJsonValue &rows)
{
    // A missing leaderboard passes, unlike a value of another type.
    if (!isListOrAbsent(rows))
        JsonRecord::refuse("leaderboard");
    return jsonList(rows, [](const QJsonObject &row) {
        return CompetitionLeaderboardRow{jsonText(row["google_id"]), sanitizeSingleLine(jsonText(row["display_name"])),
                                         readLenientInt(row["total_score"]), readLenientInt(row["correct_answers"]),
                                         readLenientInt(row["rank"])};
    });
}

int readLenientInt(const QJsonValue &value)
{
    // Unlike count, this keeps negative numbers: -5 stays -5, while 3,000,000,000 becomes INT_MAX.
    return int(std::clamp<qint64>(jsonInteger(value).value_or(0), INT_MIN, INT_MAX));
}

QString readAnswerLetter(const QString &text)
{
    const QString letter = text.trimmed().toUpper();
    // " b " gives "B"; "E" gives an empty string. The size has to be checked too, because "AB"
    // also sorts between "A" and "D".
    return letter.size() == 1 && letter >= "A" && letter <= "D" ? letter : QString();
}

QString normalizeQuestionLanguage(const QString &language)
{
    // The match is exact, so "EN" or an empty text also gives "ar", the value that
    // QuizPlayer::isRightToLeft looks for.
    return language == "en" || language == "fr" ? language : "ar";
}
