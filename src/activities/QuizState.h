// The state of the room's quiz, and display(), which decides from it what the user sees.
#pragma once

#include "activities/QuizRecords.h"

namespace QuizDisplay {
Q_NAMESPACE
QML_ELEMENT

// The panels over the room; one is shown at a time
enum Panel {
    NoPanel,
    GetReady, // counts down to a question
    LoadingQuestion,
    OpenQuestion,
    Results, // of one question
    AwaitingWinner,
    FinalResults,
    OfferToRejoin,
};
Q_ENUM_NS(Panel)

// The button that stands for a closed panel and opens it again
enum Button {
    NoButton,
    ToQuestion,
    ToRejoin, // offers to come back for the running question
    ToResults,
    ToLastResults, // of the previous quiz
};
Q_ENUM_NS(Button)

} // namespace QuizDisplay

struct QuizState {
    std::optional<RoomCompetition> activeCompetition = {};

    // Stays until the next one opens, so that its results can be shown.
    std::optional<CompetitionQuestion> currentQuestion = {};
    bool resultsRevealed = false;
    QList<QuestionAnswerResult> questionResults = {};
    QString myAnswer = {};     // the answer that the service has accepted
    QString chosenAnswer = {}; // the answer that is being sent
    int answerCount = 0;

    int countdownSeconds = 0;        // left until the question opens
    bool waitingForQuestion = false; // the countdown is over, but the question hasn't arrived
    bool panelExpanded = true;       // otherwise the panel is closed and its button is shown

    bool competitionJoined = false;
    bool competitionWithdrawn = false;
    bool questionRunningWhileWithdrawn = false;

    std::optional<int> myScore = 0; // empty after an answer whose reply was lost
    bool waitingForWinner = false;
    QList<CompetitionLeaderboardRow> finalLeaderboard = {}; // shown as the final results until the user closes them
    qint64 lastCompetitionId = 0;                           // the latest quiz that has ended
    // Its results, kept for the button that opens them again
    QList<CompetitionLeaderboardRow> lastResults = {};

    bool isQuestionOpen(qint64 now) const;
    int remainingQuestionSeconds(qint64 now) const;
    std::optional<bool> isAnswerCorrect() const; // empty without an answer, and until the results are known

    struct Display {
        QuizDisplay::Panel panel;
        QuizDisplay::Button button;
        bool operator==(const Display &) const = default;
    };
    Display display(qint64 now) const;
};
