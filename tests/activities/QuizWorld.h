// A room with a quiz, for which the test plays the service. Messages only make the program ask the service; what counts
// is its answer.
#pragma once

#include "activities/Quiz.h"
#include "support/RoomWorld.h"

// Plays the quiz service by keeping its next answers in `replies` and then sending the message
// that makes the program ask for them. The usual order is `start`, then `open` and `reveal` for
// each question, then `finish`. The end times in `ends` are shared by `open`, `reveal` and
// `question`, and are counted on the service's clock, which may differ from the program's. Each
// reply carries the service's time in its Date header.
struct QuizWorld : RoomWorld {
    explicit QuizWorld(std::chrono::seconds clockIsFast = {}) : ahead(clockIsFast)
    {
        replies["generate_token"] = {{"token", "a.b.c"},
                                     {"identity", "user_7_77"},
                                     {"tp", roles::admin},
                                     {"member_permissions", int(Permission::CanDashboardChallenges)}};
        replies["last_results"] = {{"success", true}};
        serveQuestion(0);
        // A copy of the handler is kept and called from the new one, which would otherwise call
        // itself without end.
        const auto answer = http.answer;
        http.answer = [this, answer](const HttpRequest &request) {
            HttpReply reply = answer(request);
            const QDateTime time = QDateTime::fromMSecsSinceEpoch(serviceTime(), Qt::UTC);
            // The C locale keeps the names of days and months English, whatever the computer's
            // language. The format has no zone, so GMT is added by hand.
            reply.headers.set("Date", QLocale::c().toString(time, "ddd, dd MMM yyyy hh:mm:ss").toLatin1() + " GMT");
            return reply;
        };
        // Comes after the replies and the Date header are set up, so that requests made on
        // entering already find them.
        enter();
    }

    // With `ahead` at 5 s and the clock at 100'000 ms, the service's time is 95'000 ms.
    qint64 serviceTime() const { return clock.msSinceEpoch() - std::chrono::milliseconds(ahead).count(); }
    // Sends a message, a second after the last one: the program asks the service once a second at most.
    void tell(const QString &type, QJsonObject message = {})
    {
        clock.advance(std::chrono::seconds(1));
        message.insert("type", type);
        media().receive(message, "competition");
    }
    void serveQuiz(qint64 id, const QString &state = "running")
    {
        const QJsonObject quiz{{"id", id},
                               {"status", "active"},
                               {"auto_status", state},
                               {"question_language", "en"},
                               {"admin_name", "Omar"}};
        // An id of 0 gives a null competition in a reply that still succeeds.
        replies["current"] = {{"success", true}, {"competition", id ? QJsonValue(quiz) : QJsonValue()}};
    }
    void start(qint64 id = 5)
    {
        serveQuiz(id);
        tell("competition_started");
    }

    QJsonObject question(qint64 id) const
    {
        return {{"question_id", id},     {"question_text", "Which planet is the largest?"},
                {"option_a", "Mars"},    {"option_b", "Jupiter"},
                {"option_c", "Venus"},   {"option_d", "Earth"},
                {"time_limit", 30},      {"end_time", ends.value(id)},
                {"question_number", id}, {"total_questions", 3}};
    }
    // Sets the question with which the service answers. 0 means that there is none.
    void serveQuestion(qint64 id, const QJsonObject &more = {})
    {
        QJsonObject open = question(id);
        // Values in `more` replace those of the same name, so {"time_limit", 10} overrides the
        // usual 30.
        for (const QString &key : more.keys())
            open.insert(key, more[key]);
        replies["get_question"] = {{"success", true}, {"question", id ? QJsonValue(open) : QJsonValue()}};
    }
    void open(qint64 id)
    {
        // If the service's time is 100'000, the question ends at 131'000 and the message arrives
        // at 101'000. That leaves the 30 s that `time_limit` names.
        ends[id] = serviceTime() + 31'000; // `tell` lets a second pass before its message
        // Takes back the results of an earlier question, which `reveal` may have left here.
        replies["get_results"] = {{"success", true}};
        serveQuestion(id);
        tell("question_broadcast");
    }
    void reveal(qint64 id)
    {
        // Ends a running question now, but keeps the end of one whose time is already over. This
        // must precede `serveQuestion`, which copies the end time into the reply.
        ends[id] = std::min(ends[id], serviceTime());
        serveQuestion(id);
        replies["get_results"] = results(id);
        tell("question_results");
    }
    void finish(const QJsonArray &leaderboard)
    {
        serveQuiz(0);
        // The id matches the default of `start`.
        replies["last_results"] = {{"success", true}, {"competition_id", 5}, {"leaderboard", leaderboard}};
        tell("competition_ended");
    }
    static QJsonObject results(qint64 id)
    {
        return {{"success", true},
                {"question_id", id},
                {"correct_answer", "B"},
                {"results", QJsonArray{QJsonObject{{"display_name", "Ali"}, {"is_correct", true}}}}};
    }
    static QJsonArray board(const QString &winner = "Ali")
    {
        // One rank is a string and the other a number, so a reader of the leaderboard meets both
        // forms.
        return {QJsonObject{{"google_id", "g2"},
                            {"display_name", winner},
                            {"total_score", 20},
                            {"correct_answers", 2},
                            {"rank", "1"}},
                QJsonObject{{"google_id", "g7"},
                            {"display_name", "Layla"},
                            {"total_score", 10},
                            {"correct_answers", 1},
                            {"rank", 2}}};
    }
    int asked(const QString &call) const { return int(calls.count(call)); }
    QuizPlayer &own() { return *quiz.player(); }
    QString winner() { return own().winners().value(0).value<CompetitionLeaderboardRow>().displayName; }

    std::chrono::seconds ahead;
    // The end of each opened question by its id, in milliseconds of the service's time.
    QHash<qint64, qint64> ends;
    Quiz quiz{ui, sounds, api, session, room};
};
