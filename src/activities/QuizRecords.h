// The service's records of a quiz (it calls a quiz "competition"). Each reader throws when a record can't be used.
#pragma once

#include "base/JsonRecord.h"

#include <QDateTime>
#include <QJsonArray>
#include <QQmlEngine>

struct RoomCompetition {
    qint64 id = 0;
    bool isActive = false;
    QString adminAccountId = {}; // the account of its creator
    QString adminName = {};
    int startedQuestionCount = 0;
    int answerTimeSeconds = 30;
    QString questionLanguage = {};
    int plannedQuestionCount = 0;
    bool isRunning = false; // the service asks the questions on its own
    QDateTime createdAt = {};
};

// Answers are the letters "A" to "D".
struct CompetitionQuestion {
    qint64 id = 0;
    QString text = {};
    QStringList options = {};
    QString correctAnswer = {}; // empty until the question is over
    int timeLimitSeconds = 20;
    qint64 endTimeMs = 0; // by the service's clock; 0 when it isn't told
    QString userAnswer = {};
    QString adminName = {};
    int number = 0; // counted from 1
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

// The results of one question
struct QuestionResults {
    QString correctAnswer = {}; // empty while the results aren't ready
    QList<QuestionAnswerResult> answers = {};
    int number = 0;
    int total = 0;
};

RoomCompetition readRoomCompetition(const JsonRecord &record);
CompetitionQuestion readCompetitionQuestion(const JsonRecord &record);
QuestionResults readQuestionResults(const JsonRecord &record);
QList<CompetitionLeaderboardRow> readCompetitionLeaderboard(const QJsonValue &rows);

int readLenientInt(const QJsonValue &value);   // 0 for anything that isn't a number
QString readAnswerLetter(const QString &text); // empty when the text is no answer

// "en" and "fr" stay as they are; everything else becomes "ar".
QString normalizeQuestionLanguage(const QString &language);
