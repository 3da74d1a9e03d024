// A player's requests to the service about the room's quiz. Each throws FailureError unless the service answers
// successfully. So "there is no quiz" is never concluded from a missing answer. What he has answered or asked for arrives
// also when he leaves the room at once.
#pragma once

#include "activities/QuizRecords.h"
#include "services/Change.h"
#include "ui/Ui.h"

class LocalUser;

class QuizCalls
{
public:
    QuizCalls(const Ui &ui, ServiceApi &api, const LocalUser &user) : m_ui(ui), m_api(api), m_user(user) {}

    Task<std::optional<RoomCompetition>> fetchRoomCompetition();
    Task<std::optional<CompetitionQuestion>> fetchQuestion(qint64 competition);
    Task<QuestionResults> fetchQuestionResults(qint64 competition, qint64 question);
    Task<QList<CompetitionLeaderboardRow>> fetchCompetitionResults(qint64 competition);

    struct LastResults {
        qint64 competition = 0;
        QList<CompetitionLeaderboardRow> rows = {}; // empty when there was no quiz in this room
    };
    Task<LastResults> fetchLastResults();

    Task<> joinCompetition(qint64 competition);
    Task<> withdraw(qint64 competition);

    // Sends the user's answer, and returns his new score if the service tells it. Sending the same
    // answer again is harmless.
    Task<std::optional<int>> submitAnswer(qint64 competition, CompetitionQuestion question, QString letter);

private:
    Task<JsonRecord> get(QString name, AddressPairs values);
    using Telling = std::function<void(const ChangeResult &)>;
    Task<ChangeResult> change(QString name, QJsonObject values, Telling tell = {});
    Task<JsonRecord> post(QString name, QJsonObject values);

    const Ui &m_ui;
    ServiceApi &m_api;
    const LocalUser &m_user;
    qint64 m_unansweredWithdrawal = 0; // the quiz that the user may have left, as an answer was lost
};
