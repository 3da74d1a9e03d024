/*
 * Derives from the quiz's state and a given time whether a question is open, how long it still
 * runs, and which panel or button is shown. Nothing here changes the state, so a result holds only
 * for the `now` passed in.
 */
#include "QuizState.h"

bool QuizState::isQuestionOpen(qint64 now) const
{
    return currentQuestion && !resultsRevealed && now < currentQuestion->endTimeMs;
}

int QuizState::remainingQuestionSeconds(qint64 now) const
{
    // Rounds up, so 1 ms left counts as 1 second and 1001 ms as 2; 0 means that no question is
    // open.
    return isQuestionOpen(now) ? int(std::min<qint64>((currentQuestion->endTimeMs - now + 999) / 1000, 999)) : 0;
}

std::optional<bool> QuizState::isAnswerCorrect() const
{
    if (!currentQuestion || myAnswer.isEmpty() || currentQuestion->correctAnswer.isEmpty())
        return std::nullopt;
    return myAnswer == currentQuestion->correctAnswer;
}

QuizState::Display QuizState::display(qint64 now) const
{
    using namespace QuizDisplay;
    // The first match wins: a countdown shows even over a closed panel, and final results need no
    // active quiz.
    const auto panel = [&] {
        if (countdownSeconds > 0 && !competitionWithdrawn) // Agreed: the user can't close the countdown.
            return GetReady;
        if (!panelExpanded)
            return NoPanel;
        if (!finalLeaderboard.isEmpty())
            return FinalResults;
        if (waitingForWinner)
            return AwaitingWinner;
        if (!activeCompetition)
            return NoPanel;
        if (competitionWithdrawn)
            return questionRunningWhileWithdrawn ? OfferToRejoin : NoPanel;
        if (isQuestionOpen(now))
            return OpenQuestion;
        if (waitingForQuestion)
            return LoadingQuestion;
        return resultsRevealed ? Results : NoPanel;
    };
    const auto button = [&] {
        if (!activeCompetition)
            return lastResults.isEmpty() ? NoButton : ToLastResults;
        // An expanded panel can still have nothing to show, as between a question's end and its
        // results.
        if (panelExpanded)
            return NoButton;
        if (competitionWithdrawn)
            return questionRunningWhileWithdrawn ? ToRejoin : NoButton;
        if (resultsRevealed)
            return ToResults;
        return currentQuestion ? ToQuestion : NoButton; // also while the question's results are being loaded
    };
    const Panel shown = panel();
    return {shown, shown == NoPanel ? button() : NoButton};
}
