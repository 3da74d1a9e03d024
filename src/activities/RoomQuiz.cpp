#include "RoomQuiz.h"

#include "base/Json.h"
#include "room/SoundEffectsPlayer.h"

using namespace std::chrono_literals;

static constexpr int hastyPolls = 15;

RoomQuiz::RoomQuiz(const Ui &ui, SoundEffectsPlayer &sounds, ServiceApi &api, RoomSession &session)
    : m_ui(ui), m_sounds(sounds), m_user(session.localUser()), m_calls(m_ui, api, session.localUser())
{
    session.messages().setInquiry(
        Matter::Quiz, [this](const RoomMessage &hint) { return look(hint); },
        [this] {
            const auto &quiz = m_state.activeCompetition;
            const auto &question = m_state.currentQuestion;
            return QVariantList{quiz ? quiz->id : -1, question ? question->id : -1, m_state.resultsRevealed,
                                m_state.countdownSeconds, m_state.finalLeaderboard.size()};
        });

    const auto refresh = [this] { m_refreshing.restart([this]() -> Task<> { co_await refreshRoomCompetition(); }); };
    connect(&session.connection(), &RoomConnection::connected, this, refresh);
    connect(&session.connection(), &RoomConnection::reconnected, this, refresh);
}

// The quiz

Task<bool> RoomQuiz::refreshRoomCompetition()
{
    const auto known = [this] { return m_state.activeCompetition ? m_state.activeCompetition->id : 0; };
    const qint64 before = known();
    try {
        const auto competition = co_await m_calls.fetchRoomCompetition();
        if (known() != before)
            co_return true; // this answer is outdated: another one has arrived meanwhile
        if (competition && competition->id == before) {
            const RoomCompetition previous = *m_state.activeCompetition;
            m_state.activeCompetition = competition;
            // A question may have opened since the request, so the count never goes down.
            m_state.activeCompetition->startedQuestionCount =
                std::max(previous.startedQuestionCount, competition->startedQuestionCount);
            if (competition->isRunning && !previous.isRunning)
                beginAutoRun();
            m_following.restart(followCompetition());
        } else if (competition) {
            beginCompetition(*competition);
        } else if (before) {
            endCompetition(before, {});
        } else {
            co_await loadLastCompetitionResults();
        }
    } catch (const FailureError &) {
        co_return false;
    }
    Q_EMIT changed();
    co_return true;
}

Task<> RoomQuiz::look(RoomMessage hint)
{
    const bool isRead = co_await refreshRoomCompetition();
    if (!isRead || !m_state.activeCompetition)
        co_return;
    if (hint.type == "question_countdown")
        announceQuestion(int(std::clamp<qint64>(hint.content.integer("seconds", 3), 1, 5)));
    else if (m_state.currentQuestion && !m_state.resultsRevealed)
        co_await fetchQuestionResults();
}

void RoomQuiz::beginCompetition(const RoomCompetition &competition)
{
    const bool isKnown = m_state.activeCompetition && m_state.activeCompetition->id == competition.id;
    if (isKnown || m_ended.contains(competition.id))
        return;
    m_counting.end();
    m_state = {.activeCompetition = competition};
    m_announced = 0;
    m_hastyPolls = competition.isRunning ? hastyPolls : 0;
    m_following.restart(followCompetition());
    Q_EMIT changed();
}

// The service also reports this while it prepares the next question. The results of the last one stay in sight then.
void RoomQuiz::beginAutoRun()
{
    m_state.activeCompetition->isRunning = true;
    if (m_hastyPolls == 0 && !m_state.competitionWithdrawn) {
        m_state.panelExpanded = true;
        askOften();
    }
    Q_EMIT changed();
}

void RoomQuiz::endCompetition(qint64 id, const QList<CompetitionLeaderboardRow> &rows, bool hasResults)
{
    const auto &competition = m_state.activeCompetition;
    if (id == m_state.lastCompetitionId && m_state.waitingForWinner && !rows.isEmpty())
        celebrate(rows);
    if (id == 0 || m_ended.contains(id) || (competition && competition->id != id))
        return;
    const bool hadQuestions = !competition || competition->startedQuestionCount > 0;
    m_ended.insert(id);
    m_counting.end();
    m_following.end();
    const bool hasTakenPart = m_state.myScore != 0 || !m_state.myAnswer.isEmpty();
    const bool isOwn = competition && !m_user.localGoogleId().isEmpty() &&
                       competition->adminAccountId == m_user.localGoogleId(); // then he has a dialog of it open
    m_state = {.myScore = m_state.myScore, .lastCompetitionId = id};
    // Others find the results behind its button.
    m_state.panelExpanded = hasTakenPart || isOwn || !m_ui.dialogs.isBusy();
    if (!rows.isEmpty())
        celebrate(rows);
    else
        m_following.run(hasResults && hadQuestions ? waitForFinalResults() : loadLastCompetitionResults());
    Q_EMIT changed();
}

void RoomQuiz::celebrate(const QList<CompetitionLeaderboardRow> &rows)
{
    m_state.waitingForWinner = false;
    m_state.finalLeaderboard = rows;
    offerLastResults(m_state.lastCompetitionId, rows);
    Q_EMIT changed();
}

// Only once, though the service is asked for them after each reconnection.
void RoomQuiz::offerLastResults(qint64 competition, const QList<CompetitionLeaderboardRow> &rows)
{
    for (const CompetitionLeaderboardRow &row : rows) {
        if (!row.accountId.isEmpty() && row.accountId == m_user.localGoogleId())
            m_state.myScore = row.totalScore;
    }
    if (std::exchange(m_offered, competition) == competition)
        return;
    m_state.lastResults = rows;
    m_offering.restart([this]() -> Task<> {
        co_await m_ui.clock.sleep(5min);
        m_state.lastResults.clear();
        Q_EMIT changed();
    });
}

// The service's latest results may still be those of the previous quiz. So their number is compared, and the
// request is repeated for a while.
Task<> RoomQuiz::waitForFinalResults()
{
    const qint64 id = m_state.lastCompetitionId;
    m_state.waitingForWinner = true;
    for (int attempt = 0; attempt < 6 && m_state.waitingForWinner; ++attempt) {
        if (attempt > 0)
            co_await m_ui.clock.sleep(500ms);
        try {
            const QuizCalls::LastResults last = co_await m_calls.fetchLastResults();
            auto rows = last.rows;
            if (last.competition != id)
                rows = co_await m_calls.fetchCompetitionResults(id);
            if (m_state.waitingForWinner && !rows.isEmpty())
                celebrate(rows);
        } catch (const FailureError &) {
            // The next attempt may succeed.
        }
    }
    if (m_state.waitingForWinner)
        co_await loadLastCompetitionResults();
    m_state.waitingForWinner = false;
    Q_EMIT changed();
}

Task<> RoomQuiz::loadLastCompetitionResults()
{
    try {
        const QuizCalls::LastResults last = co_await m_calls.fetchLastResults();
        if (m_state.activeCompetition || last.rows.isEmpty())
            co_return;
        offerLastResults(last.competition, last.rows);
        m_ended.insert(last.competition);
        Q_EMIT changed();
    } catch (const FailureError &) {
        // Without results there is just no button that shows them.
    }
}

// What the player and the host do

void RoomQuiz::chooseAnswer(const QString &letter)
{
    m_state.chosenAnswer = letter;
    Q_EMIT changed();
}

void RoomQuiz::endAnswer(const QString &letter, bool isAccepted)
{
    if (isAccepted)
        m_state.myAnswer = letter;
    if (m_state.chosenAnswer == letter) // otherwise he has chosen another one meanwhile
        m_state.chosenAnswer.clear();
    Q_EMIT changed();
}

void RoomQuiz::setScore(std::optional<int> score)
{
    m_state.myScore = score;
    Q_EMIT changed();
}

void RoomQuiz::openPanel()
{
    m_looksBack = m_state.display(now()).button == QuizDisplay::ToLastResults;
    if (m_looksBack)
        m_state.finalLeaderboard = m_state.lastResults;
    m_state.panelExpanded = true;
    Q_EMIT changed();
}

void RoomQuiz::closePanel()
{
    m_state.panelExpanded = false;
    m_state.finalLeaderboard.clear(); // `lastResults` keeps them
    if (std::exchange(m_looksBack, false))
        m_state.lastResults.clear(); // the user has looked at them again, so their button disappears
    Q_EMIT changed();
}

Task<> RoomQuiz::withdraw()
{
    const qint64 competition = m_state.activeCompetition->id;
    co_await m_calls.withdraw(competition);
    if (!m_state.activeCompetition || m_state.activeCompetition->id != competition)
        co_return;
    m_state.questionRunningWhileWithdrawn = m_state.isQuestionOpen(now());
    m_state.competitionWithdrawn = true;
    m_state.competitionJoined = false;
    m_state.panelExpanded = false;
    m_state.currentQuestion.reset();
    m_state.resultsRevealed = false;
    Q_EMIT changed();
}

Task<> RoomQuiz::rejoin()
{
    if (!m_state.activeCompetition || m_user.localGoogleId().isEmpty())
        throw FailureError({.message = "there is nothing to join"});
    const qint64 competition = m_state.activeCompetition->id;
    co_await m_calls.joinCompetition(competition);
    if (!m_state.activeCompetition || m_state.activeCompetition->id != competition)
        co_return;
    m_state.competitionJoined = true;
    m_state.competitionWithdrawn = false;
    m_state.panelExpanded = true;
    try {
        co_await pollCompetitionQuestion();
    } catch (const FailureError &) {
        // The next attempt may succeed.
    }
    Q_EMIT changed();
}

void RoomQuiz::setAnswerCount(int count)
{
    m_state.answerCount = count;
    Q_EMIT changed();
}

// The questions

Task<> RoomQuiz::followCompetition()
{
    bool triesToJoin = true;
    for (;;) {
        try {
            co_await pollCompetitionQuestion();
        } catch (const FailureError &) {
            // The next attempt may succeed.
        }
        if (triesToJoin)
            triesToJoin = co_await joinCurrentCompetition();
        const Clock::Duration pause = untilNextPoll();
        co_await m_ui.clock.sleep(pause);
    }
}

void RoomQuiz::askOften()
{
    m_hastyPolls = hastyPolls;
    m_following.restart(followCompetition());
}

Clock::Duration RoomQuiz::untilNextPoll()
{
    if (m_state.isQuestionOpen(now())) {
        const Clock::Duration left(m_state.currentQuestion->endTimeMs - now());
        return std::min<Clock::Duration>(left + 1s, 4s);
    }
    if (m_hastyPolls > 0 && --m_hastyPolls > 0)
        return 1s;
    if (std::exchange(m_state.waitingForQuestion, false))
        Q_EMIT changed();
    return 4s;
}

// Returns whether to try again later, because the service hasn't answered.
Task<bool> RoomQuiz::joinCurrentCompetition()
{
    if (m_state.competitionJoined || m_state.competitionWithdrawn || m_user.localGoogleId().isEmpty())
        co_return false;
    try {
        co_await m_calls.joinCompetition(m_state.activeCompetition->id);
    } catch (const FailureError &error) {
        co_return error.failure.status == 0;
    }
    m_state.competitionJoined = !m_state.competitionWithdrawn;
    Q_EMIT changed();
    co_return false;
}

Task<> RoomQuiz::pollCompetitionQuestion()
{
    const auto held = [this] { return m_state.currentQuestion ? m_state.currentQuestion->id : 0; };
    const qint64 competition = m_state.activeCompetition->id;
    if (held() && !m_state.resultsRevealed && !m_state.isQuestionOpen(now()))
        co_await fetchQuestionResults();

    const qint64 before = held();
    const QString answer = m_state.myAnswer;
    const auto question = co_await m_calls.fetchQuestion(competition);
    if (!m_state.activeCompetition || m_state.activeCompetition->id != competition || held() != before)
        co_return; // this answer is outdated: another one has arrived meanwhile
    const bool isOpen = question && now() < question->endTimeMs;
    if (m_state.competitionWithdrawn) {
        offerToRejoin(isOpen);
    } else if (question && question->id == before) {
        // The service may have accepted the answer although its reply was lost.
        if (!question->userAnswer.isEmpty() && m_state.chosenAnswer.isEmpty() && m_state.myAnswer == answer)
            m_state.myAnswer = question->userAnswer;
        m_state.currentQuestion->endTimeMs = question->endTimeMs; // the host may have ended the question early
    } else if (isOpen) {
        showQuestion(*question);
    }
    Q_EMIT changed();
}

// The number of seconds comes only with the message, which anybody could have sent. So it is believed only while the
// service reports a running quiz without an open question, and only once for each question.
void RoomQuiz::announceQuestion(int seconds)
{
    const int next = m_state.activeCompetition->startedQuestionCount + 1;
    if (!m_state.activeCompetition->isRunning || m_state.competitionWithdrawn || m_state.countdownSeconds > 0 ||
        m_state.isQuestionOpen(now()) || std::exchange(m_announced, next) == next)
        return;
    m_state.countdownSeconds = seconds;
    m_state.panelExpanded = true;
    m_counting.restart(countDown());
    Q_EMIT changed();
}

// When a question opens, the offer to rejoin is reduced to its button, even if the user had left the offer for
// the previous question open.
void RoomQuiz::offerToRejoin(bool isQuestionRunning)
{
    if (isQuestionRunning && !m_state.questionRunningWhileWithdrawn)
        m_state.panelExpanded = false;
    m_state.questionRunningWhileWithdrawn = isQuestionRunning;
}

void RoomQuiz::showQuestion(const CompetitionQuestion &question)
{
    m_state.currentQuestion = question;
    m_state.resultsRevealed = false;
    m_state.questionResults.clear();
    m_state.myAnswer = question.userAnswer;
    m_state.chosenAnswer.clear();
    m_state.answerCount = 0;
    m_state.countdownSeconds = 0;
    m_state.waitingForQuestion = false;
    m_state.panelExpanded = true;
    int &started = m_state.activeCompetition->startedQuestionCount;
    started = std::max({started, question.number, 1});
    m_hastyPolls = hastyPolls; // makes the results arrive soon after the question's end
    m_counting.restart(countDown());
    m_sounds.playSoundEffect("competitions.mp3", SoundEffectsPlayer::FromTheRoom);
}

// Counts the seconds until the question opens, and then those until it ends.
Task<> RoomQuiz::countDown()
{
    while (m_state.countdownSeconds > 0) {
        co_await m_ui.clock.sleep(1s);
        if (--m_state.countdownSeconds == 0) {
            m_state.waitingForQuestion = true;
            askOften();
        }
        Q_EMIT changed();
    }
    while (m_state.isQuestionOpen(now())) {
        const Clock::Duration left(m_state.currentQuestion->endTimeMs - now());
        co_await m_ui.clock.sleep(left % 1s > 0ms ? left % 1s : 1s);
        Q_EMIT changed();
    }
}

Task<> RoomQuiz::fetchQuestionResults()
{
    const qint64 question = m_state.currentQuestion->id;
    try {
        const QuestionResults results = co_await m_calls.fetchQuestionResults(m_state.activeCompetition->id, question);
        if (m_state.currentQuestion && m_state.currentQuestion->id == question && !results.correctAnswer.isEmpty())
            applyQuestionResults(results);
    } catch (const FailureError &) {
        // The quiz goes on without them.
    }
}

void RoomQuiz::applyQuestionResults(const QuestionResults &results)
{
    CompetitionQuestion &question = *m_state.currentQuestion;
    if (m_state.questionResults.isEmpty())
        m_state.questionResults = results.answers;
    if (!m_state.resultsRevealed) {
        question.correctAnswer = results.correctAnswer;
        question.number = results.number > 0 ? results.number : question.number;
        question.total = results.total > 0 ? results.total : question.total;
        m_state.resultsRevealed = true;
        m_state.panelExpanded = false; // Agreed: the panel closes, and its button offers the results.
        m_hastyPolls = 0;
    }
    Q_EMIT changed();
}
