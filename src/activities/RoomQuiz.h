// How the room's quiz ("competition") goes on, during one stay.
//
// The service is asked every few seconds, and at once when a message says that something has happened. Such messages bear
// no signature, so they tell when to look and nothing else. One flow asks and one counts the seconds; both end with the quiz.
#pragma once

#include "activities/QuizCalls.h"
#include "activities/QuizState.h"
#include "room/RoomSession.h"

class RoomQuiz : public QObject
{
    Q_OBJECT

public:
    RoomQuiz(const Ui &ui, SoundEffectsPlayer &sounds, ServiceApi &api, RoomSession &session);

    // What the user does (QuizPlayer, QuizHost) changes it, too, and then emits changed().
    QuizState &state() { return m_state; }
    const QuizState &state() const { return m_state; }
    QuizCalls &calls() { return m_calls; }
    qint64 now() const { return m_ui.clock.msSinceEpoch(); }

    // Reads the quiz anew. Whether the service has answered; else all stays as it was.
    Task<bool> refreshRoomCompetition();
    // Asks for its question, and for the results when that is over.
    Task<> pollCompetitionQuestion();

    void beginAutoRun(int plannedQuestions);
    // Without rows the winner is waited for, if there can be one.
    void endCompetition(qint64 id, const QList<CompetitionLeaderboardRow> &rows, bool hasResults = true);

Q_SIGNALS:
    void changed();

private:
    Task<> look(RoomMessage hint);
    void announceQuestion(int seconds);

    void beginCompetition(const RoomCompetition &competition);
    void celebrate(const QList<CompetitionLeaderboardRow> &rows);
    void offerLastResults(const QList<CompetitionLeaderboardRow> &rows); // for a while
    void offerToRejoin(bool isQuestionRunning); // to who has withdrawn
    void showQuestion(const CompetitionQuestion &question);
    void applyQuestionResults(const QuestionResults &results);

    void askOften();
    Task<> followCompetition();
    Task<bool> joinCurrentCompetition();
    Task<> fetchQuestionResults();
    Clock::Duration untilNextPoll();
    Task<> countDown();
    Task<> waitForFinalResults();
    Task<> loadLastCompetitionResults();

    const Ui m_ui;
    SoundEffectsPlayer &m_sounds;
    const LocalUser &m_user;
    QuizCalls m_calls;

    QuizState m_state;
    QSet<qint64> m_ended; // quizzes, by id
    int m_hastyPolls = 0; // so many follow each other by the second
    int m_announced = 0;  // the number of the question before which the seconds were counted last
    Scope m_refreshing;
    Scope m_counting;
    Scope m_offering; // the last results
    Scope m_following; // the quiz, or after it the winner
};
