// What a member asks the service about the room's quiz. Each call throws a FailureError when the service doesn't answer it
// with a yes, so that no answer is never taken for "there is none".
#pragma once

#include "activities/QuizRecords.h"
#include "services/ServiceApi.h"

class LocalUser;

class QuizCalls
{
public:
    QuizCalls(Clock &clock, ServiceApi &api, const LocalUser &user) : m_clock(clock), m_api(api), m_user(user) {}

    Task<std::optional<RoomCompetition>> fetchRoomCompetition();
    Task<std::optional<CompetitionQuestion>> fetchQuestion(qint64 competition);
    Task<QuestionResults> fetchQuestionResults(qint64 competition, qint64 question);
    Task<QList<CompetitionLeaderboardRow>> fetchCompetitionResults(qint64 competition);

    struct LastResults {
        qint64 competition = 0;
        QList<CompetitionLeaderboardRow> rows = {};
    };
    Task<LastResults> fetchLastResults();

    Task<> joinCompetition(qint64 competition);
    Task<> withdraw(qint64 competition);

    // Answers the user's score, if it is told. The same answer may be sent again: it counts once.
    Task<std::optional<int>> submitAnswer(qint64 competition, CompetitionQuestion question, QString letter);

private:
    Task<JsonRecord> get(QString name, AddressPairs values);
    Task<JsonRecord> post(QString name, QJsonObject values);

    Clock &m_clock;
    ServiceApi &m_api;
    const LocalUser &m_user;
};
