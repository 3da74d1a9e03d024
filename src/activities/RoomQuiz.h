// Follows the room's quiz ("competition") during one stay.
//
// It asks the service every few seconds, and at once when a message in the room says that something has happened.
// Anybody could have sent such a message, so it only decides when to ask. One flow asks, another counts the seconds,
// and both end with the quiz.
#pragma once

#include "activities/QuizCalls.h"
#include "activities/QuizState.h"
#include "room/RoomSession.h"

class RoomQuiz : public QObject
{
    Q_OBJECT

public:
    RoomQuiz(const Ui &ui, SoundEffectsPlayer &sounds, ServiceApi &api, RoomSession &session);

    const QuizState &state() const { return m_state; }
    QuizCalls &calls() { return m_calls; }
    qint64 now() const { return m_ui.clock.msSinceEpoch(); }

    // Loads the quiz anew. Returns whether the service has answered; if not, the state stays as it was.
    Task<bool> refreshRoomCompetition();
    // Asks for the open question, and for the results of one that is over.
    Task<> pollCompetitionQuestion();

    // What the player does
    void chooseAnswer(const QString &letter); // it is about to be sent
    void endAnswer(const QString &letter, bool isAccepted); // when it isn't, the previous one stays valid
    void setScore(std::optional<int> score);
    void openPanel(); // the one for which the button stands
    void closePanel();
    Task<> withdraw(); // these two throw a FailureError when the service doesn't take it
    Task<> rejoin();

    // What the host does
    void setAnswerCount(int count);
    void beginAutoRun();
    // Without `rows` the final results are still to be loaded, if the quiz can have any.
    void endCompetition(qint64 id, const QList<CompetitionLeaderboardRow> &rows, bool hasResults = true);

Q_SIGNALS:
    void changed();

private:
    Task<> look(RoomMessage hint);
    void announceQuestion(int seconds);

    void beginCompetition(const RoomCompetition &competition);
    void celebrate(const QList<CompetitionLeaderboardRow> &rows);
    void offerLastResults(qint64 competition, const QList<CompetitionLeaderboardRow> &rows); // for a while
    void offerToRejoin(bool isQuestionRunning); // for a player who has left the quiz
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
    QSet<qint64> m_ended; // ids of quizzes that are over
    int m_hastyPolls = 0; // how many of the next requests follow each other after one second
    bool m_looksBack = false; // the user has asked for the last results
    int m_announced = 0;  // the number of the question that was last counted down to
    qint64 m_offered = -1; // the quiz whose results were last offered; -1 before any, as its number may be 0
    Scope m_refreshing;
    Scope m_counting;
    Scope m_offering; // the last results
    Scope m_following; // follows the quiz, and after its end waits for the final results
};
