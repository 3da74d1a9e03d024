// What is known of the room's quiz, and the one rule of what is shown of it.
#pragma once

#include "activities/QuizRecords.h"

namespace QuizDisplay {
Q_NAMESPACE
QML_ELEMENT

// Over the room, one at a time
enum Panel {
    NoPanel,
    GetReady, // for a question, in three, two, one
    LoadingQuestion,
    OpenQuestion,
    Results, // of the latest question
    AwaitingWinner,
    FinalResults,
    OfferToRejoin,
};
Q_ENUM_NS(Panel)

// In place of a closed panel; opens it again
enum Button {
    NoButton,
    ToQuestion,
    ToRejoin, // and to a question, of which the user isn't told the seconds
    ToResults,
    ToLastResults, // of the quiz before
};
Q_ENUM_NS(Button)

} // namespace QuizDisplay

struct QuizState {
    std::optional<RoomCompetition> activeCompetition = {};

    std::optional<CompetitionQuestion> currentQuestion = {}; // the open one, then with its results until the next comes
    bool resultsRevealed = false;
    QList<QuestionAnswerResult> questionResults = {};
    QString myAnswer = {};     // as the service has taken it
    QString chosenAnswer = {}; // on its way there
    int answerCount = 0;

    int countdownSeconds = 0;        // before a question
    bool waitingForQuestion = false; // that the countdown has promised
    bool panelExpanded = true;       // else a button stands for it

    bool competitionJoined = false;
    bool competitionWithdrawn = false;
    bool questionRunningWhileWithdrawn = false;

    int myScore = 0;
    bool waitingForWinner = false;
    QList<CompetitionLeaderboardRow> finalLeaderboard = {}; // while it is celebrated
    QList<CompetitionLeaderboardRow> lastResults = {};      // the same afterwards
    qint64 lastCompetitionId = 0;                           // the latest that has ended

    bool isQuestionOpen(qint64 now) const;
    int remainingQuestionSeconds(qint64 now) const;
    std::optional<bool> isAnswerCorrect() const; // none: no answer, or nobody knows yet

    struct Display {
        QuizDisplay::Panel panel;
        QuizDisplay::Button button;
        bool operator==(const Display &) const = default;
    };
    Display display(qint64 now) const;
};
