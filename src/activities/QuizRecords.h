// What the service tells of a quiz ("competition"). Each reader throws when the record can't be used.
#pragma once

#include "base/JsonRecord.h"

#include <QDateTime>
#include <QJsonArray>
#include <QQmlEngine>

struct RoomCompetition {
    qint64 id = 0;
    bool isActive = false;
    QString adminAccountId = {}; // who has started it
    QString adminName = {};
    int startedQuestionCount = 0;
    int answerTimeSeconds = 30;
    QString questionLanguage = {};
    int plannedQuestionCount = 0;
    bool isRunning = false; // the service sends the questions by itself
    QDateTime createdAt = {};
};

// Answers are the letters "A" to "D".
struct CompetitionQuestion {
    qint64 id = 0;
    QString text = {};
    QStringList options = {};
    QString correctAnswer = {}; // told when it is over
    int timeLimitSeconds = 20;
    qint64 endTimeMs = 0; // by the service's time; 0: not told
    QString userAnswer = {};
    QString adminName = {};
    int number = 0; // 1 is the first
    int total = 0;
};

class QuestionAnswerResult
{
    Q_GADGET
    QML_VALUE_TYPE(questionAnswerResult)
    Q_PROPERTY(QString displayName MEMBER displayName)
    Q_PROPERTY(bool isCorrect MEMBER isCorrect)

public:
    QString displayName;
    bool isCorrect = false;

    bool operator==(const QuestionAnswerResult &) const = default;
};

class CompetitionLeaderboardRow
{
    Q_GADGET
    QML_VALUE_TYPE(competitionLeaderboardRow)
    Q_PROPERTY(QString displayName MEMBER displayName)
    Q_PROPERTY(int totalScore MEMBER totalScore)
    Q_PROPERTY(int correctAnswers MEMBER correctAnswers)
    Q_PROPERTY(int rank MEMBER rank)

public:
    QString accountId;
    QString displayName;
    int totalScore = 0;
    int correctAnswers = 0;
    int rank = 0;

    bool operator==(const CompetitionLeaderboardRow &) const = default;
};

// What a question's end has brought.
struct QuestionResults {
    QString correctAnswer = {}; // without it they are not there yet
    QList<QuestionAnswerResult> answers = {};
    int number = 0;
    int total = 0;
};

RoomCompetition readRoomCompetition(const JsonRecord &record);
CompetitionQuestion readCompetitionQuestion(const JsonRecord &record);
QuestionResults readQuestionResults(const JsonRecord &record);
QList<CompetitionLeaderboardRow> readCompetitionLeaderboard(const QJsonValue &rows);

int readLenientInt(const QJsonValue &value);   // 0 for what is no number
QString readAnswerLetter(const QString &text); // empty for what is none

// "en", "fr", and "ar" for all else.
QString normalizeQuestionLanguage(const QString &language);
