/*
 * Sends a player's requests and turns the replies into records. Reading goes through get(), with a
 * single attempt. Changes go through change(), which repeats them if needed and hands them to
 * m_ui.changes, so that they don't depend on this object. Both ways end in accepted(), which
 * throws when the service reports no success. withdraw() looks at the result itself first, because
 * a refusal can mean there that the user is already out.
 */
#include "QuizCalls.h"

#include "base/Json.h"
#include "room/LocalUser.h"
#include "services/RefusalText.h"

#include <QPointer>

using namespace std::chrono_literals;

static constexpr auto patience = 8s; // a question is open for a minute at most, so a longer wait would be useless

// A reply can fail without a recorded failure, when the service has answered but reports no
// success. That counts as a refusal with status 200.
static JsonRecord accepted(const ApiReply &reply)
{
    if (!reply.isSuccess())
        throw FailureError(
            reply.failure.value_or(Failure{.kind = Failure::Refused, .status = 200, .message = "no success"}));
    return JsonRecord(reply.json);
}

Task<JsonRecord> QuizCalls::get(QString name, AddressPairs values)
{
    const ApiReply reply =
        co_await m_api.getJson(withQuery(m_api.addresses().buildApiUrl(name), values), {}, patience, ServiceApi::once);
    co_return accepted(reply);
}

// The parameters are values because they must live as long as the coroutine. The lambda refers to
// them, and makeChange() is awaited here, so they outlast its tries. Three tries of 8 seconds can
// take 24 seconds, besides pauses.
static Task<ChangeResult> carryOut(Clock &clock, ServiceApi &api, QString address, QJsonObject values)
{
    Change change;
    change.send = [&] { return api.postJson(address, values, patience, ServiceApi::once); };
    change.tries = 3; // repeating these requests is harmless: the service counts each only once
    co_return co_await makeChange(clock, std::move(change));
}

Task<ChangeResult> QuizCalls::change(QString name, QJsonObject values, Telling tell)
{
    // Captures no `this`, as the request may outlive the room and this object with it. The clock
    // and the service must live on; the address and the values are copied.
    const auto send = [&clock = m_ui.clock, &api = m_api, address = m_api.addresses().buildApiUrl(name), values] {
        return carryOut(clock, api, address, values);
    };
    co_return co_await m_ui.changes.run<ChangeResult>("quiz player", send, tell);
}

Task<JsonRecord> QuizCalls::post(QString name, QJsonObject values)
{
    const ChangeResult result = co_await change(name, values);
    co_return accepted(result.reply);
}

Task<std::optional<RoomCompetition>> QuizCalls::fetchRoomCompetition()
{
    const AddressPairs values{{"room_number", QString::number(m_user.join().roomNumber)}};
    const JsonRecord reply = co_await get("competition/current", values);
    if (!reply.has("competition"))
        co_return std::nullopt;
    RoomCompetition competition = readRoomCompetition(JsonRecord(reply.value("competition").toObject()));
    // QuizHost::canManageActiveQuiz() goes by the age of the quiz. Without a date it counts as
    // just created, so that other staff can't take it over for its supposed age.
    if (!competition.createdAt.isValid())
        competition.createdAt = m_ui.clock.now();
    co_return competition;
}

Task<std::optional<CompetitionQuestion>> QuizCalls::fetchQuestion(qint64 competition)
{
    const AddressPairs values{{"competition_id", QString::number(competition)}, {"google_id", m_user.localGoogleId()}};
    const JsonRecord reply = co_await get("competition/get_question", values);
    if (!reply.has("question"))
        co_return std::nullopt;
    co_return readCompetitionQuestion(JsonRecord(reply.value("question").toObject()));
}

Task<QuestionResults> QuizCalls::fetchQuestionResults(qint64 competition, qint64 question)
{
    const AddressPairs values{{"competition_id", QString::number(competition)},
                              {"question_id", QString::number(question)}};
    const JsonRecord reply = co_await get("competition/get_results", values);
    co_return readQuestionResults(reply);
}

Task<QList<CompetitionLeaderboardRow>> QuizCalls::fetchCompetitionResults(qint64 competition)
{
    // The same call as for a single question. Without a question_id the leaderboard is read from
    // its reply.
    const AddressPairs values{{"competition_id", QString::number(competition)}};
    const JsonRecord reply = co_await get("competition/get_results", values);
    co_return readCompetitionLeaderboard(reply.value("leaderboard"));
}

Task<QuizCalls::LastResults> QuizCalls::fetchLastResults()
{
    const AddressPairs values{{"room_number", QString::number(m_user.join().roomNumber)}};
    const JsonRecord reply = co_await get("competition/last_results", values);
    co_return LastResults{reply.integer("competition_id"), readCompetitionLeaderboard(reply.value("leaderboard"))};
}

Task<> QuizCalls::joinCompetition(qint64 competition)
{
    const QJsonObject values{
        {"competition_id", competition}, {"google_id", m_user.localGoogleId()}, {"display_name", m_user.displayName()}};
    co_await post("competition/join", values);
}

Task<> QuizCalls::withdraw(qint64 competition)
{
    const QJsonObject values{{"competition_id", competition}, {"google_id", m_user.localGoogleId()}};
    // Speaks up just when the user has left the room, which the empty QPointer shows. Otherwise
    // the caller of withdraw() learns the outcome. The Ui is copied because this object may be
    // gone by then.
    const Telling tellAway = [ui = m_ui, room = QPointer(&m_user)](const ChangeResult &result) {
        if (!room && result.isDone())
            ui.tellDone();
        else if (!room)
            ui.notices.showSnackBar(ui.text("competition.withdraw_failed"), Notices::Failure);
    };
    const ChangeResult result = co_await change("competition/withdraw", values, tellAway);
    // The service refuses to withdraw somebody who isn't in the quiz any more. After a lost answer, that means that the
    // earlier request has arrived.
    const bool isRefused = resultOf(result.reply) == ChangeResult::Refused && !isTurnedAway(result.reply);
    // Suppose the answer about quiz 7 is lost: 7 is remembered and the call throws. If the next
    // attempt is refused, the user counts as out, the 7 is cleared and nothing is thrown. A
    // refusal without such a loss before it remains a failure.
    const bool wasLost = result.kind == ChangeResult::Unknown || m_unansweredWithdrawal == competition;
    const bool isOut = result.isDone() || (isRefused && wasLost);
    m_unansweredWithdrawal = wasLost && !isOut ? competition : 0;
    if (!isOut)
        accepted(result.reply); // throws
}

Task<std::optional<int>> QuizCalls::submitAnswer(qint64 competition, CompetitionQuestion question, QString letter)
{
    const qint64 limit = question.timeLimitSeconds * 1000;
    // With a limit of 20 seconds and 5 left, 20000 - 5000 gives a response time of 15000 ms.
    // Clamping keeps it between 0 and the limit when the clocks disagree. Without a known end,
    // nothing counts as left and the full limit is sent.
    const qint64 left =
        question.endTimeMs > 0 ? std::clamp<qint64>(question.endTimeMs - m_ui.clock.msSinceEpoch(), 0, limit) : 0;
    const QJsonObject values{{"question_id", question.id},
                             {"competition_id", competition},
                             {"room_number", m_user.join().roomNumber},
                             {"google_id", m_user.localGoogleId()},
                             {"display_name", m_user.displayName()},
                             {"answer", letter},
                             {"response_time_ms", limit - left}};
    const JsonRecord reply = co_await post("competition/submit_answer", values);
    const QJsonValue score = reply.value("total_score");
    // A missing score means that it is unknown, which must not be taken for 0.
    co_return score.isDouble() ? std::optional(readLenientInt(score)) : std::nullopt;
}
