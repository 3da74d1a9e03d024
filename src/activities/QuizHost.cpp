/*
 * Lets staff create, start and finish the room's quiz, and shows them how it stands. Each button's
 * method hands a coroutine to act(), which gets the user's identity and sends the order with
 * ask(), in most cases after a confirmation with askWhile(). m_state is just read here; changes to
 * the quiz go through m_quiz. While the dialog is open, followStatus() keeps asking the service
 * about the question. When the outcome of an order is unknown, m_isSettled holds a test for it,
 * and settle() reads the quiz again until the test passes.
 */
#include "QuizHost.h"

#include "base/ChatText.h"
#include "base/Json.h"
#include "services/Change.h"
#include "services/RefusalText.h"
#include "ui/MemberSignIn.h"

#include <QPointer>
#include <QScopeGuard>

using namespace std::chrono_literals;

QuizHost::QuizHost(const Ui &ui, ServiceApi &api, SecureSessionStore &sessionStore, LocalUser &user, RoomQuiz &quiz)
    : m_ui(ui), m_api(api), m_sessionStore(sessionStore), m_user(user), m_quiz(quiz)
{
    connect(&quiz, &RoomQuiz::changed, this, &QuizHost::followQuiz);
    // Rights can change while the dialog is open. Ending m_managing stops manage(), and the status
    // requests with it.
    connect(&user, &LocalUser::changed, this, [this] {
        if (!hasDashboardAccess())
            m_managing.end();
        Q_EMIT changed();
    });
}

// Any of these rights in the control panel is enough.
bool QuizHost::hasDashboardAccess() const
{
    return !m_user.isGuestAccount() &&
           m_user.hasPermissionBit(Permission::CanDashboardChallenges | Permission::CanDashboardSettings |
                                   Permission::CanAccessDashboard);
}

// After six hours other staff may take over a quiz that its creator has left running.
bool QuizHost::canManageActiveQuiz() const
{
    const auto &competition = m_state.activeCompetition;
    if (!competition || !competition->isActive || !hasDashboardAccess())
        return false;
    // Two empty ids would be equal, so without the first check a user without an id would own a
    // quiz whose creator is unknown.
    const bool isOwn = !m_user.localGoogleId().isEmpty() && competition->adminAccountId == m_user.localGoogleId();
    // The limit is 21,600,000 ms. At exactly six hours the quiz still belongs to its creator, a
    // millisecond later it is open to others with access.
    return isOwn || m_quiz.now() - competition->createdAt.toMSecsSinceEpoch() > std::chrono::milliseconds(6h).count();
}

QuizHost::Step QuizHost::step() const
{
    // The order matters: while loading, the old state says nothing reliable. Without a quiz,
    // m_isRead tells a room that has none, where one can be created, from a failed reading, after
    // which nobody knows.
    if (m_isLoading)
        return Loading;
    if (m_state.activeCompetition)
        return !canManageActiveQuiz() ? HeldByAnother : m_state.activeCompetition->isRunning ? Running : Starting;
    return m_isRead ? Creating : Unreachable;
}

QString QuizHost::hostName() const
{
    return m_state.activeCompetition ? m_state.activeCompetition->adminName : QString();
}

bool QuizHost::isQuestionActive() const
{
    // The room's state and the service's last status can disagree for a while, and either is
    // enough to call a question active. But once the room has revealed the results of that same
    // question, the older status no longer counts. Revealed results require a current question,
    // which is read here without a check.
    const bool isRevealed = m_state.resultsRevealed && m_state.currentQuestion->id == m_activeQuestion;
    return m_state.isQuestionOpen(m_quiz.now()) || (m_activeQuestion != 0 && !isRevealed);
}

bool QuizHost::knowsAnswerers() const
{
    const auto &question = m_state.currentQuestion;
    // The list of those still to answer belongs to m_activeQuestion. If the room already shows
    // another question, the list is out of date.
    return m_activeQuestion != 0 && (!question || question->id == m_activeQuestion);
}

QString QuizHost::whoIsAwaited() const
{
    if (!knowsAnswerers())
        return {};
    // Returns the key of a text, not the text. An empty list alone doesn't mean that everybody has
    // answered, as it is empty also before the first status; at least one answer must have been
    // counted.
    if (!m_pendingAnswerers.isEmpty())
        return "competition.not_answered_yet";
    return m_state.answerCount > 0 ? "competition.all_answered" : QString();
}

namespace {

struct Choice {
    const char *sent;
    const char *text;
};

// The id stays the same whatever language the interface has, and just the text is translated:
// "topics.art" is looked up as "competition.topics.art".
QVariantList entries(const Ui &ui, std::initializer_list<Choice> choices)
{
    QVariantList entries;
    for (const Choice &choice : choices) {
        const QString key = QLatin1String(choice.text);
        entries << QVariantMap{{"id", QString(choice.sent)}, {"text", ui.text("competition." + key)}, {"icon", ""}};
    }
    return entries;
}

} // namespace

QVariantList QuizHost::topics() const
{
    return entries(m_ui, {{"عام", "topics.general"},
                          {"علوم", "topics.science"},
                          {"تاريخ", "topics.history"},
                          {"جغرافيا", "topics.geography"},
                          {"رياضيات", "topics.math"},
                          {"أدب", "topics.literature"},
                          {"رياضة", "topics.sports"},
                          {"فن", "topics.art"},
                          {"تكنولوجيا", "topics.technology"},
                          {"طبيعة", "topics.nature"},
                          {"دين", "topics.religion"},
                          {"ثقافة", "topics.culture"},
                          {"موسيقى", "topics.music"},
                          {"سينما", "topics.cinema"}});
}

QVariantList QuizHost::difficulties() const
{
    return entries(m_ui, {{"سهل", "difficulty_easy"}, {"متوسط", "difficulty_medium"}, {"صعب", "difficulty_hard"}});
}

// The dialog

void QuizHost::openCompetitionManager()
{
    if (hasDashboardAccess())
        m_managing.restart(manage());
}

Task<> QuizHost::manage()
{
    // Nothing may remain from the previous time the dialog was open, neither an error nor the wait
    // for an old order.
    m_errorText.clear();
    m_isSettled = nullptr;
    m_activeQuestion = 0; // the last one known may belong to the quiz before
    m_pendingAnswerers.clear();
    refreshCompetitionPanel();
    // followStatus() has no end of its own. This Scope is local, so it stops the loop when the
    // dialog closes or when manage() is cancelled.
    Scope following;
    following.run(followStatus());
    co_await m_ui.dialogs.showAppDialog("CompetitionManageDialog");
}

// At the end of a quiz, which comes by itself, too, its host sees who won, as all others do.
void QuizHost::followQuiz()
{
    const bool isRunning = m_state.activeCompetition && m_state.activeCompetition->isRunning;
    // exchange() stores the new value and returns the previous one, so the dialog closes just when
    // a running quiz has disappeared. One that goes away before it was started leaves the dialog
    // open, where a new one can be created.
    if (std::exchange(m_wasRunning, isRunning) && !m_state.activeCompetition)
        m_managing.end();
    Q_EMIT changed();
}

// Each question closes with what it is about, and with the right to manage the quiz.
Task<bool> QuizHost::askWhile(std::function<bool()> isMeant, Question question) const
{
    return m_ui.askWhile([this, isMeant] { return canManageActiveQuiz() && isMeant(); }, std::move(question));
}

// Its number, or 0.
qint64 QuizHost::openQuestion() const
{
    // The room's news comes first. The service's status fills in when the room doesn't know of an
    // open question.
    return m_state.isQuestionOpen(m_quiz.now()) ? m_state.currentQuestion->id : m_activeQuestion;
}

void QuizHost::refreshCompetitionPanel()
{
    m_loading.restart([this]() -> Task<> {
        m_isLoading = true;
        Q_EMIT changed();
        // True means that the service has answered, also when the answer is that there is no quiz.
        m_isRead = co_await m_quiz.refreshRoomCompetition();
        m_isLoading = false;
        Q_EMIT changed();
    });
}

Task<> QuizHost::followStatus()
{
    for (;;) {
        // One of two jobs is done in each round: the usual status, or finding out what became of
        // an order. A settle() that takes longer than the pause isn't started twice. The pause
        // begins after the request, so rounds are more than four seconds apart.
        if (!m_isSettled)
            co_await refreshCompetitionStatus();
        else if (!m_loading.isRunning())
            m_loading.run(settle()); // not here, as it may find that the quiz is over, which closes the dialog
        co_await m_ui.clock.sleep(4s);
    }
}

Task<bool> QuizHost::refreshCompetitionStatus()
{
    if (!canManageActiveQuiz())
        co_return false;
    const QJsonObject values = co_await identity();
    // The quiz can end while the identity is being read, so it is checked again before its number
    // is used.
    if (values.isEmpty() || !m_state.activeCompetition)
        co_return false;
    AddressPairs pairs{{"competition_id", QString::number(m_state.activeCompetition->id)}};
    for (const char *key : {"room_number", "admin_google_id", "display_name", "session_token"})
        pairs.append({key, values[QLatin1String(key)].toVariant().toString()});
    const QString address = withQuery(m_api.addresses().buildApiUrl("competition/question_status"), pairs);
    const ApiReply reply = co_await m_api.getJson(address, {}, 8s, ServiceApi::once);
    if (!reply.isSuccess())
        co_return false;
    // Compared with a real true, so a missing value or a text counts as inactive.
    const bool isActive = reply.json["active"] == QJsonValue(true);
    const qint64 held = m_state.currentQuestion ? m_state.currentQuestion->id : 0;
    // If the service calls a question active without giving its number, the one that the room
    // shows is assumed. With question 12 on display that gives 12, without one 0.
    m_activeQuestion = isActive ? jsonInteger(reply.json["question_id"]).value_or(held) : 0;
    // For an inactive question the list is emptied. People whose name is empty after cleaning are
    // left out.
    m_pendingAnswerers = jsonList(isActive ? reply.json["pending"] : QJsonValue(), [](const QJsonObject &person) {
        const QString name = sanitizeSingleLine(jsonText(person["display_name"]));
        return name.isEmpty() ? std::nullopt : std::optional(name);
    });
    // Without a count in the reply, the last known one stays.
    if (const auto count = jsonInteger(reply.json["answer_count"]))
        m_quiz.setAnswerCount(int(*count));
    Q_EMIT changed();
    co_return true;
}

// Actions

// Who the user is, as the service wants it in each request. Empty when he isn't signed in.
Task<QJsonObject> QuizHost::identity()
{
    const QString token = co_await m_sessionStore.readSessionToken();
    if (token.isEmpty() || m_user.localGoogleId().isEmpty() || m_user.displayName().isEmpty())
        co_return QJsonObject();
    co_return QJsonObject{{"room_number", m_user.join().roomNumber},
                          {"admin_google_id", m_user.localGoogleId()},
                          {"display_name", m_user.displayName()},
                          {"session_token", token}};
}

// The same for what the user has asked for. He is told when it can't be done because he must sign in again.
Task<QJsonObject> QuizHost::identityToAct()
{
    co_await sessionToAct(m_ui, m_sessionStore);
    const QJsonObject values = co_await identity();
    if (values.isEmpty())
        tellFailure(m_ui.text("rooms.session_expired"));
    co_return values;
}

void QuizHost::tellFailure(const QString &reason)
{
    // The notice passes, but this text stays until the next order, a settled outcome or a new
    // opening of the dialog clears it.
    m_errorText = reason;
    m_ui.notices.showSnackBar(reason, Notices::Failure);
    Q_EMIT changed();
}

Task<bool> QuizHost::readAnew()
{
    const bool isRead = co_await m_quiz.refreshRoomCompetition();
    // Somebody who can't manage the quiz gets no status, so for him reading the quiz is enough.
    // For the others both readings must succeed.
    if (isRead && canManageActiveQuiz())
        co_return co_await refreshCompetitionStatus();
    co_return isRead;
}

// Shows what became of the user's order, as soon as it is known.
Task<> QuizHost::settle()
{
    const bool isRead = co_await readAnew();
    // The test is looked at after the reading, because a new order may have removed it meanwhile.
    // If it fails, it stays in place and followStatus() tries again in its next round.
    if (!isRead || !m_isSettled || !m_isSettled())
        co_return;
    m_isSettled = nullptr;
    m_isRead = true;
    m_errorText.clear();
    Q_EMIT changed();
}

// Sends a request and returns its reply. When the answer is lost, or comes later than the room's news of what was done,
// `isDone` decides by the quiz's new state; the result is an empty object then. Returns nothing when the request has
// failed.
Task<std::optional<QJsonObject>> QuizHost::ask(QString call, QJsonObject values, QString failed,
                                               std::function<bool()> isDone)
{
    m_isBusy = true;
    Q_EMIT changed();
    // Runs on each way out, also when the coroutine is cancelled. Otherwise act() would refuse
    // further orders for good.
    const auto idle = qScopeGuard([this] {
        m_isBusy = false;
        Q_EMIT changed();
    });
    // Holds copies and the service, but not `this`, so the request can finish after the host
    // object is gone.
    const std::function<Task<ApiReply>()> send = [&api = m_api, call, values] {
        // The service may take that long to write the questions.
        return api.postJson(api.addresses().buildApiUrl("competition/" + call), values, 50s, ServiceApi::once);
    };
    // Nobody else can begin a quiz for hours, so its host must learn of it also when he has left the room meanwhile.
    const auto tellAway = [host = QPointer(this), ui = m_ui, call, failed](const ApiReply &reply) {
        // While the host object exists, the code below reports the outcome, and a second notice
        // would repeat it.
        if (host)
            return;
        const ChangeResult result{resultOf(reply), reply};
        if (!result.isDone())
            ui.notices.showSnackBar(refusalText(ui.texts, result, ui.text(failed)), Notices::Failure);
        else if (call == "create")
            ui.notices.showSnackBar(ui.text("competition.created_away"), Notices::Success);
        else
            ui.tellDone();
    };
    // Wraps the eventual answer in a Task for during(), which waits for it as long as the quiz's
    // state doesn't show the order as done.
    const auto answered = [](Eventual<ApiReply> answer) -> Task<ApiReply> { co_return co_await answer; };
    const auto answer = co_await during(
        m_ui.clock, [isDone] { return !isDone(); }, answered(m_ui.changes.run<ApiReply>("quiz", send, tellAway)));
    if (!answer)
        co_return QJsonObject();
    const ApiReply &reply = *answer;
    if (reply.isSuccess())
        co_return reply.json;
    QString reason = refusalText(m_ui.texts, reply, m_ui.text(failed));
    const bool isRead = co_await readAnew(); // a refusal, too, can come of an earlier request that has arrived
    if (isRead && isDone())
        co_return QJsonObject();
    // Three cases remain. After a late reply, the order itself must show up, as isDone tests. If
    // the quiz couldn't be read and the service hasn't clearly refused, the next successful
    // reading settles it, whatever it shows. Otherwise the failure is certain and its reason is
    // told.
    if (isLate(reply)) // the service may still be at work on it, such as on the questions
        m_isSettled = isDone;
    else if (!isRead && resultOf(reply) != ChangeResult::Refused)
        m_isSettled = [] { return true; };
    if (m_isSettled)
        reason = m_ui.text("competition.unknown");
    tellFailure(reason);
    co_return std::nullopt;
}

void QuizHost::act(Task<> action)
{
    // While ask() is waiting for a reply, a further order is ignored. Before that, such as during
    // a confirmation, a new order replaces the old one. It also gives up waiting for the outcome
    // of an earlier one.
    if (m_isBusy)
        return;
    m_errorText.clear();
    m_isSettled = nullptr;
    m_acting.restart(std::move(action)); // whatever is left of the previous action only reads, so it can be cancelled
    Q_EMIT changed();
}

void QuizHost::createCompetition(const QString &language, int questions, int answerSeconds)
{
    act(create(language, questions, answerSeconds));
}

void QuizHost::startAutoCompetition(const QString &topic, const QString &difficulty)
{
    act(start(topic, difficulty));
}

void QuizHost::endCompetitionQuestion()
{
    act(endQuestion());
}

void QuizHost::finishCompetition()
{
    act(finish());
}

Task<> QuizHost::create(QString language, int questions, int answerSeconds)
{
    QJsonObject values = co_await identityToAct();
    if (values.isEmpty())
        co_return;
    // This call wants the name under another key, so take() moves it instead of sending it twice.
    values.insert("admin_name", values.take("display_name"));
    values.insert("title", m_ui.text("competition.generic_title"));
    values.insert("answer_time_seconds", answerSeconds);
    values.insert("question_language", language);
    values.insert("send_mode", "auto");
    values.insert("planned_question_count", questions);
    // The order counts as done as soon as the room has a quiz that this user can manage.
    const auto isDone = [this] { return canManageActiveQuiz(); };
    const auto created = co_await ask("create", values, "competition.not_created", isDone);
    if (!created)
        co_return;
    // The reply isn't used for the state, and may be empty, so the new quiz is read from the
    // service.
    m_isRead = co_await readAnew();
    if (!m_isRead) // else he would be offered to create it again
        m_isSettled = [] { return true; };
    Q_EMIT changed();
}

Task<> QuizHost::start(QString topic, QString difficulty)
{
    if (!canManageActiveQuiz())
        co_return;
    // A copy, since the state can change or lose its quiz during the waits below.
    const RoomCompetition competition = *m_state.activeCompetition;
    const Question question{
        .title = "competition.start_auto_title",
        .text = "competition.start_auto_body",
        .cancel = "competition.cancel",
        .confirm = "competition.start_auto",
        .values = {{"n", competition.plannedQuestionCount}, {"seconds", competition.answerTimeSeconds}},
        .confirmColor = 0x43A047};
    // Bound to the quiz's number, so the question closes also when another quiz takes its place,
    // not just when this one starts.
    const auto isWaiting = [this, id = competition.id] {
        return m_state.activeCompetition && m_state.activeCompetition->id == id &&
               !m_state.activeCompetition->isRunning;
    };
    const bool isSure = co_await askWhile(isWaiting, question);
    if (!isSure)
        co_return;
    QJsonObject values = co_await identityToAct();
    if (values.isEmpty())
        co_return;
    values.insert("competition_id", competition.id);
    values.insert("topic", topic);
    values.insert("difficulty", difficulty);
    const auto isDone = [this] { return m_state.activeCompetition && m_state.activeCompetition->isRunning; };
    const auto started = co_await ask("start_auto", values, "competition.not_started", isDone);
    if (!started)
        co_return;
    // The reply can arrive before the room's news of the start. Then the run is begun here; if the
    // news was first, that must not happen again. The number of the quiz was fixed before the
    // confirmation.
    if (!isDone() && m_state.activeCompetition)
        m_quiz.beginAutoRun();
    // Closes the dialog. This coroutine runs in m_acting, so it doesn't cancel itself.
    m_managing.end();
}

Task<> QuizHost::endQuestion()
{
    const Question question{.title = "competition.end_question_title",
                            .text = "competition.end_question_body",
                            .cancel = "competition.cancel",
                            .confirm = "competition.end_now",
                            .confirmColor = 0xF57C00};
    // Remembered before asking, so that the confirmation applies to this question. If question 12
    // gives way to 13 meanwhile, the confirmation closes, and 13 isn't ended by mistake. With 0 no
    // number is known, and the request goes out without one.
    const qint64 open = openQuestion();
    const bool isSure = co_await askWhile([this, open] { return openQuestion() == open; }, question);
    if (!isSure)
        co_return;
    QJsonObject values = co_await identityToAct();
    if (values.isEmpty() || !canManageActiveQuiz())
        co_return;
    values.insert("competition_id", m_state.activeCompetition->id);
    if (open)
        values.insert("question_id", open);
    const auto isDone = [this, open] { return openQuestion() != open; };
    const auto ended = co_await ask("end_question", values, "competition.end_question_failed", isDone);
    // Otherwise openQuestion() would go on returning the ended question from the old status. The
    // refresh below then fetches the new one, also after a failure.
    if (ended)
        m_activeQuestion = 0;
    co_await refreshCompetitionStatus();
}

Task<> QuizHost::finish()
{
    if (!canManageActiveQuiz())
        co_return;
    const qint64 id = m_state.activeCompetition->id;
    const bool hasResults = m_state.activeCompetition->startedQuestionCount > 0;
    const Question question{.title = "competition.finish_title",
                            .text = hasResults ? "competition.finish_body" : "competition.finish_no_questions_body",
                            .cancel = "competition.cancel",
                            .confirm = "competition.confirm",
                            .isDangerous = true};
    // A different quiz in the room also means that this one is over.
    const auto isDone = [this, id] { return !m_state.activeCompetition || m_state.activeCompetition->id != id; };
    // He may have been told that there will be no results, and then the first question comes.
    const auto isMeant = [this, isDone, hasResults] {
        // isDone() must come first, as it ensures that there is a quiz to look at.
        return !isDone() && (m_state.activeCompetition->startedQuestionCount > 0) == hasResults;
    };
    const bool isSure = co_await askWhile(isMeant, question);
    if (!isSure)
        co_return;
    QJsonObject values = co_await identityToAct();
    if (values.isEmpty())
        co_return;
    values.insert("competition_id", id);
    values.insert("send_results", hasResults);
    const auto finished = co_await ask("finish", values, "competition.not_finished", isDone);
    if (!finished)
        co_return;
    // The reply is empty when the end was noticed from the quiz's state. Then no results count as
    // sent, and the quiz is ended here with an empty leaderboard.
    const bool areSent = (*finished)["results_sent"] == QJsonValue(true);
    m_quiz.endCompetition(
        id, areSent ? readCompetitionLeaderboard((*finished)["leaderboard"]) : QList<CompetitionLeaderboardRow>(),
        areSent);
    if (!hasResults)
        m_ui.tell("competition.finish_no_questions_done", {}, 4s);
    m_managing.end();
}
