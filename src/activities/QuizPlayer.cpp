/*
 * Turns the shared state of the room's quiz into what a player's screen shows, and sends his
 * answers, his withdrawal and his return. Most getters keep nothing: they work out their value
 * from m_state, some of them also from the quiz's clock, whenever they are read. When the quiz
 * changes, followQuiz first notes which panel is open and then emits changed, on which bound
 * properties are read again. Answers run in one scope, leaving and rejoining in another. The state
 * can change during a wait, so sendAnswers and withdraw hold on to the id they began with.
 */
#include "QuizPlayer.h"

#include <QTextBoundaryFinder>

QuizPlayer::QuizPlayer(const Ui &ui, const LocalUser &user, RoomQuiz &quiz) : m_ui(ui), m_user(user), m_quiz(quiz)
{
    connect(&quiz, &RoomQuiz::changed, this, &QuizPlayer::followQuiz);
}

// What covers the room gives way to each panel that opens.
void QuizPlayer::followQuiz()
{
    const QuizDisplay::Panel open = panel();
    // Only a switch to another panel counts, so later changes while the final results stay open
    // don't restart their time in m_openSince. m_panel is replaced before asked is emitted, so a
    // nested call finds the same panel and doesn't emit asked again.
    if (std::exchange(m_panel, open) != open && open != QuizDisplay::NoPanel) {
        m_openSince = m_ui.clock.elapsed();
        Q_EMIT m_ui.dialogs.asked();
    }
    Q_EMIT changed();
}

bool QuizPlayer::isShown() const
{
    // Both parts come from one call and so from one moment; panel() and button() would each read
    // the clock anew.
    const auto [panel, button] = m_state.display(m_quiz.now());
    return panel != QuizDisplay::NoPanel || (button != QuizDisplay::NoButton && button != QuizDisplay::ToLastResults);
}

bool QuizPlayer::isPlaying() const
{
    const QuizDisplay::Panel open = panel();
    // The final results count as playing for ten seconds from when followQuiz saw them open, which
    // leaves time to see the winner.
    if (open == QuizDisplay::FinalResults)
        return m_ui.clock.elapsed() - m_openSince < std::chrono::seconds(10);
    if (open != QuizDisplay::NoPanel)
        return open != QuizDisplay::OfferToRejoin;
    return m_state.activeCompetition && m_state.activeCompetition->isRunning && m_state.competitionJoined;
}

bool QuizPlayer::isAsked() const
{
    const QuizDisplay::Panel open = panel();
    return open == QuizDisplay::GetReady || open == QuizDisplay::LoadingQuestion || open == QuizDisplay::OpenQuestion;
}

// Gives an empty question when there is none, so the getters need no check. Otherwise the
// reference points into the quiz's state, which is why sendAnswers takes a copy before it waits.
const CompetitionQuestion &QuizPlayer::question() const
{
    static const CompetitionQuestion nothing;
    return m_state.currentQuestion ? *m_state.currentQuestion : nothing;
}

bool QuizPlayer::isShort() const
{
    // Counts graphemes rather than QChars, so an Arabic letter with its vowel marks counts once.
    // toNextBoundary gives -1 at the end; an empty text thus counts 0 and is short.
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, question().text);
    int count = 0;
    while (letters.toNextBoundary() >= 0)
        ++count;
    return count <= 48;
}

QString QuizPlayer::questionFrom() const
{
    if (!question().adminName.isEmpty())
        return question().adminName;
    return m_state.activeCompetition ? m_state.activeCompetition->adminName : QString();
}

QString QuizPlayer::questionPlace() const
{
    // Number 2 with total 5 gives the text with both, number 2 with total 0 the one without a
    // total, and number 0 no text.
    const auto &[number, total] = std::pair(question().number, question().total);
    if (number < 1)
        return {};
    return total < 1 ? m_ui.text("competition.question_n", {{"n", number}})
                     : m_ui.text("competition.question_of", {{"current", number}, {"total", total}});
}

bool QuizPlayer::isRightToLeft() const
{
    return !m_state.activeCompetition || m_state.activeCompetition->questionLanguage == "ar";
}

QuizPlayer::OwnResult QuizPlayer::ownResult() const
{
    const auto isCorrect = m_state.isAnswerCorrect();
    return !isCorrect ? NoAnswer : *isCorrect ? Correct : Wrong;
}

QVariantList QuizPlayer::questionResults() const
{
    QVariantList shown;
    for (const QuestionAnswerResult &result : m_state.questionResults.mid(0, 8))
        shown << QVariant::fromValue(result);
    return shown;
}

// Keeps the list's order and lets equal ranks through: of the ranks 1, 2, 2, 4 the range 2 to 3
// picks two rows.
static QVariantList rows(const QList<CompetitionLeaderboardRow> &all, int firstRank, int lastRank)
{
    QVariantList chosen;
    for (const CompetitionLeaderboardRow &row : all) {
        if (row.rank >= firstRank && row.rank <= lastRank)
            chosen << QVariant::fromValue(row);
    }
    return chosen;
}

// The final results. Without any points nobody has won, whatever his rank, so they are empty then.
QList<CompetitionLeaderboardRow> QuizPlayer::standings() const
{
    const auto &all = m_state.finalLeaderboard;
    const auto hasPoints = [](const CompetitionLeaderboardRow &row) {
        return row.totalScore > 0 || row.correctAnswers > 0;
    };
    // A single row with points is enough to keep the whole list, including rows that have none.
    return std::ranges::any_of(all, hasPoints) ? all : QList<CompetitionLeaderboardRow>();
}

QVariantList QuizPlayer::winners() const
{
    const auto all = standings();
    const QVariantList first = rows(all, 1, 1).mid(0, 1);
    // Without ranks from the service, the first row is the winner's.
    return first.isEmpty() && !all.isEmpty() ? QVariantList{QVariant::fromValue(all.first())} : first;
}

QVariantList QuizPlayer::secondAndThird() const
{
    return rows(standings(), 2, 3);
}

QVariantList QuizPlayer::others() const
{
    // Seven rows at most, which are the ranks 4 to 10 when no rank is missing or shared.
    return rows(standings(), 4, INT_MAX).mid(0, 7);
}

// The service's reply to an answer holds the new score. Until the question is over the old one is shown, because the
// new one would betray whether the answer was right.
int QuizPlayer::score() const
{
    // With 30 points before the question and 40 in the reply, this stays 30 until the results are
    // revealed or another question takes its place.
    const bool isUndecided = m_state.currentQuestion && !m_state.resultsRevealed && question().id == m_answeredQuestion;
    return (isUndecided ? m_scoreBefore : m_state.myScore).value_or(-1);
}

void QuizPlayer::submitCompetitionAnswer(const QString &letter)
{
    if (panel() != QuizDisplay::OpenQuestion || letter == selectedAnswer() || m_user.localGoogleId().isEmpty())
        return;
    m_quiz.chooseAnswer(letter);
    // While sendAnswers runs for this question it picks up the new letter itself in its next
    // round. A second run would send two answers at once.
    if (!m_answering.isRunning() || m_answeredQuestion != question().id)
        m_answering.restart(sendAnswers());
}

// Sends the user's choices one after the other, and always shows the latest one that the service has accepted.
Task<> QuizPlayer::sendAnswers()
{
    const CompetitionQuestion asked = question();
    // Only the first answer to a question stores the score. After a change of mind myScore may
    // already include this question.
    if (std::exchange(m_answeredQuestion, asked.id) != asked.id)
        m_scoreBefore = m_state.myScore;
    while (!m_state.chosenAnswer.isEmpty() && m_state.activeCompetition && question().id == asked.id) {
        const QString letter = m_state.chosenAnswer;
        std::optional<int> score;
        bool isTaken = false;
        bool isLost = false;
        try {
            score = co_await m_quiz.calls().submitAnswer(m_state.activeCompetition->id, asked, letter);
            isTaken = true;
        } catch (const FailureError &error) {
            // The previous answer stays valid, unless only the service's reply was lost.
            isLost = error.failure.status == 0 || error.failure.status >= 500;
        }
        // A lost reply sets the score to unknown, as the answer may have counted. A plain refusal,
        // such as status 400, leaves it alone.
        if (score || isLost)
            m_quiz.setScore(score);
        // By now the choice in the state may belong to the next question, so it must not be ended
        // here.
        if (question().id != asked.id)
            break;
        m_quiz.endAnswer(letter, isTaken);
    }
}

void QuizPlayer::withdrawFromCompetition()
{
    m_joining.restart(withdraw());
}

void QuizPlayer::rejoinCompetition()
{
    // Withdrawing shares this scope, so a request to rejoin is dropped while either of the two is
    // under way.
    if (!m_joining.isRunning())
        m_joining.run(rejoin());
}

Task<> QuizPlayer::withdraw()
{
    const Question question{.title = "competition.withdraw_title",
                            .text = "competition.withdraw_body",
                            .cancel = "competition.cancel",
                            .confirm = "competition.withdraw",
                            .isDangerous = true};
    if (!m_state.activeCompetition)
        co_return;
    // Holds the id by value, so the player's consent applies to this quiz only and not to one that
    // replaces it while he is being asked.
    const auto isMeant = [this, id = m_state.activeCompetition->id] {
        return m_state.activeCompetition && m_state.activeCompetition->id == id;
    };
    const bool isSure = co_await m_ui.askWhile(isMeant, question);
    if (!isSure)
        co_return;
    try {
        co_await m_quiz.withdraw();
    } catch (const FailureError &) {
        m_ui.notices.showSnackBar(m_ui.text("competition.withdraw_failed"), Notices::Failure);
    }
}

Task<> QuizPlayer::rejoin()
{
    try {
        co_await m_quiz.rejoin();
    } catch (const FailureError &) {
        m_ui.notices.showSnackBar(m_ui.text("competition.rejoin_failed"), Notices::Failure);
    }
}
