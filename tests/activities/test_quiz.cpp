// A quiz in a room. The test plays the service.
#include "QuizWorld.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;
using namespace QuizDisplay;

namespace {

// Turns the value into its enumerator's name, so that a failed comparison shows words and not
// numbers. A value that the enum doesn't have gives a null string.
QString nameOf(Panel panel)
{
    return QMetaEnum::fromType<Panel>().valueToKey(panel);
}
QString nameOf(Button button)
{
    return QMetaEnum::fromType<Button>().valueToKey(button);
}

} // namespace

// This is a macro and not a function, because QCOMPARE reports the line where it stands and leaves
// the function it stands in. Here both have to be the test's own. Panel and button are joined into
// one text, so a failure shows the two together.
#define SHOWS(WORLD, PANEL, BUTTON) \
    QCOMPARE(nameOf((WORLD).own().panel()) + ' ' + nameOf((WORLD).own().button()), nameOf(PANEL) + ' ' + nameOf(BUTTON))

// Most tests drive a QuizWorld. They set what the service would reply, tell the program that
// something has happened, or let time pass, and then look at the panel and the button through
// own(). Message and reply are separate, so a message can be lost, repeated or early while the
// service's own state stays right. The first test needs no world: it checks the choice of panel
// and button on a bare QuizState.
class QuizTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void whatIsShown_data()
    {
        using State = QuizState;
        // A row carries a function and not a finished state. It is applied to a running quiz, so
        // it has to name just what differs from that.
        QTest::addColumn<std::function<void(State &)>>("change"); // of a running quiz without a question
        QTest::addColumn<Panel>("panel");
        QTest::addColumn<Button>("whenClosed");
        // Takes the change as its last argument, so that a lambda of several lines can close the
        // call; the columns keep their own order.
        const auto row = [](const char *name, Panel panel, Button whenClosed, std::function<void(State &)> change) {
            QTest::newRow(name) << change << panel << whenClosed;
        };
        const auto question = [](State &state, qint64 end) { // it is 1000 when the state is looked at
            state.currentQuestion = CompetitionQuestion{.id = 1, .endTimeMs = end};
        };
        const auto end = [](State &state) { state.activeCompetition.reset(); };
        // One row with default values. It is enough, since the choice of panel asks whether there
        // are results and not what they say.
        const QList<CompetitionLeaderboardRow> rows(1);

        // The changes run after this function has returned, so "end", "question" and "rows" are
        // captured by value here and below.
        row("no quiz", NoPanel, NoButton, end);
        row("no quiz, but one before", NoPanel, ToLastResults, [=](State &state) {
            end(state);
            state.lastResults = rows;
        });
        row("between questions", NoPanel, NoButton, [](State &) {});
        row("countdown", GetReady, NoButton, [](State &state) { state.countdownSeconds = 1; });
        row("after it", LoadingQuestion, NoButton, [](State &state) { state.waitingForQuestion = true; });
        // Ends at 1001, one millisecond after the moment of looking, so it is still open. The next
        // row ends at exactly 1000 and counts as over: the end itself no longer belongs to the
        // question.
        row("open question", OpenQuestion, ToQuestion, [=](State &state) { question(state, 1001); });
        row("question over", NoPanel, ToQuestion, [=](State &state) { question(state, 1000); });
        // The question would still be open by its time, but revealed results go first.
        row("its results", Results, ToResults, [=](State &state) {
            question(state, 1001);
            state.resultsRevealed = true;
        });
        // Withdrawing hides even the countdown. In the next row a question is running meanwhile,
        // and that alone brings the offer to rejoin.
        row("withdrawn", NoPanel, NoButton, [](State &state) {
            state.competitionWithdrawn = true;
            state.countdownSeconds = 1;
        });
        row("withdrawn, open question", OfferToRejoin, ToRejoin,
            [](State &state) { state.competitionWithdrawn = state.questionRunningWhileWithdrawn = true; });
        row("the end", AwaitingWinner, NoButton, [=](State &state) {
            end(state);
            state.waitingForWinner = true;
        });
        row("winner", FinalResults, ToLastResults, [=](State &state) {
            end(state);
            state.finalLeaderboard = state.lastResults = rows;
        });
    }
    void whatIsShown()
    {
        QFETCH(std::function<void(QuizState &)>, change);
        QFETCH(Panel, panel);
        QFETCH(Button, whenClosed);
        QuizState state{.activeCompetition = RoomCompetition{.id = 5}};
        change(state);
        const QuizState::Display open = state.display(1000);
        QCOMPARE(nameOf(open.panel), nameOf(panel));
        // Closes the panel in the same state, so that one row checks both views: what is seen when
        // open, and which button leads back to it.
        state.panelExpanded = false;
        QCOMPARE(nameOf(state.display(1000).panel),
                 nameOf(panel == GetReady ? GetReady : NoPanel)); // the countdown can't be closed
        QCOMPARE(nameOf(state.display(1000).button), nameOf(whenClosed));
    }

    void aWholeQuiz()
    {
        QuizWorld world;
        // Taken before the quiz begins, to be compared at the very end with what is still running
        // then.
        const int timers = world.clock.timers();
        world.start();
        QCOMPARE(world.http.body()["google_id"], "g7"); // the program takes part without a click
        SHOWS(world, NoPanel, NoButton);
        world.tell("question_countdown");
        SHOWS(world, GetReady, NoButton);
        // The message named no number of seconds, and three are counted. After that the program
        // waits for the question itself, which has not come yet.
        world.clock.advance(3s);
        SHOWS(world, LoadingQuestion, NoButton);
        QVERIFY(world.own().isPlaying());
        world.open(1);
        SHOWS(world, OpenQuestion, NoButton);
        QCOMPARE(world.player.played, QStringList{"competitions.mp3"});
        QCOMPARE(world.own().questionFrom(), "Omar");
        QCOMPARE(world.own().questionPlace(), "Question 1 of 3");

        world.replies["submit_answer"] = {{"success", true}, {"total_score", 10}};
        world.clock.advance(10s);
        world.own().submitCompetitionAnswer("B");
        // The program knows the service's time only to the second.
        QVERIFY(qAbs(world.http.body()["response_time_ms"].toInt() - 10'000) < 1000);
        // A new score would tell him whether he is right, and he could change his answer.
        QCOMPARE(world.own().score(), 0);
        world.own().closeCompetitionPanel();
        SHOWS(world, NoPanel, ToQuestion);
        QVERIFY(world.own().isPlaying()); // what opens now could still cover the next question
        // Ten of the question's 30 seconds have passed. Closing the panel doesn't stop its time.
        QCOMPARE(world.own().remainingSeconds(), 20);

        // The service has the results ready, but no message says so. The 21 seconds go one past
        // the end of the question, and the program has to fetch them by itself.
        world.replies["get_results"] = world.results(1);
        world.clock.advance(21s); // the message about it is lost
        SHOWS(world, NoPanel, ToResults);
        QVERIFY(world.own().isPlaying());
        // The reply to the answer brought these ten points long ago; they may be seen now that the
        // results are out.
        QCOMPARE(world.own().score(), 10);
        world.own().openCompetitionPanel();
        SHOWS(world, Results, NoButton);
        QCOMPARE(world.own().ownResult(), QuizPlayer::Correct);

        world.finish(world.board());
        SHOWS(world, FinalResults, NoButton);
        QVERIFY(world.own().isPlaying());
        world.clock.advance(10s);
        // The quiz stops counting as being played ten seconds after its end, while the final
        // results are still open.
        QVERIFY(!world.own().isPlaying()); // however long he leaves them open
        QCOMPARE(world.winner(), "Ali");
        QCOMPARE(world.own().secondAndThird().size(), 1);
        world.own().closeCompetitionPanel();
        SHOWS(world, NoPanel, ToLastResults);
        QVERIFY(!world.own().isPlaying());
        world.own().openCompetitionPanel();
        QCOMPARE(world.winner(), "Ali");
        world.clock.advance(1s);
        // Fewer timers than at the start are fine, more are not: one left over would go on asking
        // after a quiz that has ended.
        QVERIFY(world.clock.timers() <= timers); // no timer is left over from the quiz
    }

    // The same quiz each time, but one message comes twice, late, or not at all.
    void messagesInAnyOrder_data()
    {
        QTest::addColumn<int>("which");
        QTest::addColumn<int>("comesAgainAfter"); // the message comes a second time after so many others
        QTest::addColumn<bool>("comesInTime");
        // The test tells ten messages, numbered from 0: two at the start, then countdown, question
        // and results for each of two questions, and two at the end. So 2 and 5 are the
        // countdowns.
        for (int which = 0; which < 10; ++which) {
            // With 0 the message comes twice in a row. With 99 its second time lies beyond all
            // ten, so it comes after the end.
            for (int again : {0, 1, 2, 4, 99}) {
                // Two places after countdown 2 is message 4, the results of the first question,
                // and after 5 it is 7. A countdown repeated there would rightly start a new one.
                if (again == 2 && (which == 2 || which == 5))
                    continue; // after the results, a countdown belongs to the next question
                QTest::addRow("%d again after %d", which, again) << which << again << true;
                // A message that is late by 0 would be in time, so that row is left out.
                if (again > 0)
                    QTest::addRow("%d late by %d", which, again) << which << again << false;
            }
        }
    }
    void messagesInAnyOrder()
    {
        QFETCH(int, which);
        QFETCH(int, comesAgainAfter);
        QFETCH(bool, comesInTime);
        QuizWorld world;
        world.serveQuiz(5);
        int place = 0;
        std::function<void()> late;
        // Tells the message at its place unless it is to be late, and keeps the chosen one for its
        // second time. Keeping comes before repeating, because with 0 both fall into the same
        // call. The five seconds after it give the program time to find out by itself what it was
        // not told.
        const auto say = [&](const QString &type) {
            if (place != which || comesInTime)
                world.tell(type);
            if (place == which)
                late = [&world, type] { world.tell(type); };
            if (place == which + comesAgainAfter)
                late();
            ++place;
            world.clock.advance(5s);
        };
        say("competition_started");
        say("auto_run_started");
        for (qint64 id : {1, 2}) {
            say("question_countdown");
            // The question ends 30 seconds from now. say() uses up five of them and the test 25
            // more, so the results are told just as it ends.
            world.ends[id] = world.serviceTime() + 30'000;
            world.serveQuestion(id);
            // The service answers but has no results yet, so a program that asks too early must
            // not show any.
            world.replies["get_results"] = {{"success", true}};
            say("question_broadcast");
            SHOWS(world, OpenQuestion, NoButton);
            QCOMPARE(world.own().questionPlace(), QString("Question %1 of 3").arg(id));
            world.own().submitCompetitionAnswer("B");
            world.clock.advance(25s);
            world.replies["get_results"] = world.results(id);
            say("question_results");
            SHOWS(world, NoPanel, ToResults);
            QCOMPARE(world.own().ownResult(), QuizPlayer::Correct);
            QCOMPARE(world.own().questionResults().size(), 1);
        }
        // From here on the service knows of no running quiz and offers the results of number 5 in
        // its place. This has to stand before the last two messages, as either of them may be
        // missing.
        world.serveQuiz(0);
        world.replies["last_results"] = {{"success", true}, {"competition_id", 5}, {"leaderboard", world.board()}};
        say("final_results");
        say("competition_ended");
        SHOWS(world, FinalResults, NoButton);
        QCOMPARE(world.winner(), "Ali");
        world.own().closeCompetitionPanel();
        // Catches the repeats that did not fit among the ten messages, such as number 9 again
        // after 1. They come when the user has already closed the final results, and must not open
        // them again.
        if (which + comesAgainAfter >= place)
            late();
        world.clock.advance(5s);
        SHOWS(world, NoPanel, ToLastResults);
        // Once for each question, however often it was announced.
        QCOMPARE(world.player.played.count("competitions.mp3"), 2);

        world.own().openCompetitionPanel();
        world.own().closeCompetitionPanel();
        // Coming back makes the program ask the service afresh. It gets the results that the user
        // has just looked at, and must not offer them as news.
        world.media().becomeReconnecting();
        world.media().becomeReconnected();
        SHOWS(world, NoPanel, NoButton); // he has already looked at the results
    }

    void itsHostEndsAQuestion()
    {
        QuizWorld world;
        world.start();
        world.open(1);
        world.clock.advance(5s);
        SHOWS(world, OpenQuestion, NoButton);
        // Moves the end to this moment, 25 seconds early. The program learns of it from the
        // service, as the message has no time in it.
        world.ends[1] = world.serviceTime();
        world.serveQuestion(1);
        world.tell("question_results"); // the service doesn't have the results yet
        // The question is over and there is nothing to show in its place, so both panel and button
        // are gone until the results arrive.
        SHOWS(world, NoPanel, NoButton);
        world.reveal(1);
        SHOWS(world, NoPanel, ToResults);
        QCOMPARE(world.own().correctAnswer(), "B");
    }

    // Only a message tells when the next question comes. So seconds are counted down only when a question can follow,
    // and only once for each.
    void countsDownOnce()
    {
        QuizWorld world;
        // No quiz is known, so no question can follow. The same goes for a quiz that is still
        // "idle".
        world.tell("question_countdown");
        SHOWS(world, NoPanel, NoButton);
        world.serveQuiz(5, "idle");
        world.tell("question_countdown");
        SHOWS(world, NoPanel, NoButton);
        world.serveQuiz(5);
        world.tell("question_countdown", {{"seconds", 1000}}); // no more than five are counted
        SHOWS(world, GetReady, NoButton);
        world.clock.advance(5s);
        SHOWS(world, LoadingQuestion, NoButton);
        // A question is already awaited, so a second message must not start the seconds again. Nor
        // may it cover the open question below. Once that one's results are out, the next
        // countdown is a new one.
        world.tell("question_countdown");
        SHOWS(world, LoadingQuestion, NoButton);
        world.open(1);
        world.tell("question_countdown");
        SHOWS(world, OpenQuestion, NoButton);
        world.reveal(1);
        world.tell("question_countdown");
        SHOWS(world, GetReady, NoButton);
    }

    void oneAnswerAfterTheOther()
    {
        QuizWorld world;
        world.start();
        world.open(1);
        const auto sent = [&] { return world.asked("submit_answer"); };
        Eventual<> first, second;
        // Holds the reply back until first.set(), so that the user can go on clicking while his
        // answer is under way.
        world.http.arrival = first;
        world.own().submitCompetitionAnswer("A");
        world.own().submitCompetitionAnswer("C");
        world.own().submitCompetitionAnswer("B");
        // "A" is under way, so "C" and "B" wait. His choice is shown as "B" at once, though the
        // service has not heard of it.
        QCOMPARE(sent(), 1);
        QCOMPARE(world.own().selectedAnswer(), "B");
        world.http.arrival = second;
        first.set();
        // When the first reply comes, just the latest choice is sent. "C" was overtaken and never
        // leaves the program, so an older answer can't arrive last and win.
        QCOMPARE(sent(), 2);
        QCOMPARE(world.http.body()["answer"], "B");
        world.http.arrival.reset();
        second.set();
        QCOMPARE(world.own().selectedAnswer(), "B");

        world.replies["submit_answer"] = {{"success", false}};
        world.own().submitCompetitionAnswer("D");
        // A refusal brings back the last answer that the service has accepted.
        QCOMPARE(world.own().selectedAnswer(), "B");

        // The service has accepted the answer, but its reply is lost.
        world.replies["submit_answer"] = {{"success", true}};
        world.isServiceAway = true;
        world.own().submitCompetitionAnswer("D");
        // Without a reply nobody knows whether "D" has counted. It stays selected for a while and
        // goes back to "B" when the service remains silent for four seconds.
        QCOMPARE(world.own().selectedAnswer(), "D");
        world.clock.advance(4s);
        QCOMPARE(world.own().selectedAnswer(), "B");
        world.isServiceAway = false;
        // The program asks which answer the service has and takes it over. Spaces and case don't
        // matter: " d " selects "D".
        world.serveQuestion(1, {{"user_answer", " d "}});
        world.clock.advance(4s);
        QCOMPARE(world.own().selectedAnswer(), "D");
        world.reveal(1);
        // -1 stands for a score that is not known, which is not the same as 0 points.
        QCOMPARE(world.own().score(), -1); // nobody has told it
    }

    void keepsThePointsThatAReplyLeavesOut()
    {
        QuizWorld world;
        world.start();
        for (const int question : {1, 2}) {
            world.open(question);
            // The second reply has no total_score. The ten points of the first have to stay; a
            // missing number must not be read as 0.
            world.replies["submit_answer"] =
                question == 1 ? QJsonObject{{"success", true}, {"total_score", 10}} : QJsonObject{{"success", true}};
            world.own().submitCompetitionAnswer("B");
            world.reveal(question);
            QCOMPARE(world.own().score(), 10);
        }
    }

    // The user's clock may be wrong by a minute either way, which is twice the length of a
    // question. Compared with the service's end directly, a fast clock would skip the question and
    // a slow one would keep it for 90 seconds.
    void staysForItsFullTime_data()
    {
        QTest::addColumn<std::chrono::seconds>("clockIsFast");
        QTest::newRow("right") << 0s;
        QTest::newRow("fast") << 60s;
        QTest::newRow("slow") << -60s;
    }
    void staysForItsFullTime()
    {
        QFETCH(std::chrono::seconds, clockIsFast);
        QuizWorld world(clockIsFast);
        world.start();
        world.clock.advance(4s);
        world.open(1);
        // Looks one second before and one second after the 30 are over, as the service's time is
        // known only to the second.
        world.clock.advance(29s);
        SHOWS(world, OpenQuestion, NoButton);
        world.clock.advance(2s);
        SHOWS(world, NoPanel, NoButton);
    }

    // A missing answer must not be taken for "there is no quiz".
    void theServiceIsAway()
    {
        QuizWorld world;
        world.start();
        world.open(1);
        world.isServiceAway = true;
        // Losing and regaining the connection makes the program ask for the quiz again, here
        // without getting an answer. The question has to stay as it was.
        world.media().becomeReconnecting();
        world.media().becomeReconnected();
        world.clock.advance(10s);
        SHOWS(world, OpenQuestion, NoButton);

        // The program has missed the quiz's end, and the service still has the results of the quiz before.
        world.isServiceAway = false;
        world.serveQuiz(0);
        // These results belong to quiz 4, while the program was in quiz 5. It compares the numbers
        // and goes on waiting for the winner, or it would announce Omar.
        world.replies["last_results"] = {
            {"success", true}, {"competition_id", 4}, {"leaderboard", world.board("Omar")}};
        world.replies["get_results"] = {{"success", true}};
        world.media().becomeReconnecting();
        world.media().becomeReconnected();
        SHOWS(world, AwaitingWinner, NoButton);
        world.replies["last_results"] = {{"success", true}, {"competition_id", 5}, {"leaderboard", world.board()}};
        // Nobody tells the program that the results are there. It asks again by itself within half
        // a second.
        world.clock.advance(500ms);
        SHOWS(world, FinalResults, NoButton);
        QCOMPARE(world.winner(), "Ali");
        // No answer was given in this test, so the points come from the user's own row on the
        // board.
        QCOMPARE(world.own().score(), 10);
    }

    void knowsHisPointsAfterComingBack()
    {
        QuizWorld world;
        world.serveQuiz(0);
        world.replies["last_results"] = {{"success", true}, {"competition_id", 5}, {"leaderboard", world.board()}};
        world.media().becomeReconnecting();
        world.media().becomeReconnected();
        // The program took no part in this quiz before it came back, so the results don't open by
        // themselves and are offered by a button.
        SHOWS(world, NoPanel, ToLastResults);
        world.own().openCompetitionPanel();
        QCOMPARE(world.own().score(), 10);
    }

    void nobodyWinsWithoutPoints()
    {
        QuizWorld world;
        world.start();
        world.open(1);
        world.reveal(1);
        const QJsonObject first{{"google_id", "g2"}, {"display_name", "Ali"}, {"total_score", 0}, {"rank", 1}};
        // This row has no total_score at all, which counts as no points. Rank 1 in the row before
        // doesn't make a winner either, as its score is 0.
        const QJsonObject second{{"google_id", "g7"}, {"display_name", "Layla"}, {"rank", 2}};
        world.finish({first, second});
        SHOWS(world, FinalResults, NoButton);
        QCOMPARE(world.own().winners() + world.own().secondAndThird(), QVariantList());
    }

    void comesBackAfterWithdrawing()
    {
        QuizWorld world;
        world.start();
        world.open(1);
        // Queued before the question "are you sure" is asked. Each attempt to withdraw uses up one
        // answer, so there is another one further down.
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        // The answers to the first attempt are lost. The service refuses the second one, as the user is out already.
        int asked = 0;
        // Wraps the scripted service: withdrawals are answered here, anything else goes to the
        // function that was there before. That one is captured as a copy, because the assignment
        // replaces it.
        world.http.answer = [&, answer = world.http.answer](const HttpRequest &request) {
            if (!request.address.path().endsWith("/withdraw"))
                return answer(request);
            return ++asked <= 3 ? ScriptedHttp::fail(Failure::TimedOut) : ScriptedHttp::json({{"success", false}});
        };
        world.own().withdrawFromCompetition();
        world.clock.advance(3s);
        QCOMPARE(world.notices.text(), world.texts.text("competition.withdraw_failed"));
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        world.own().withdrawFromCompetition();
        // The first attempt made three requests within three seconds and then gave up with a
        // notice. The second needs one: the refusal is taken to mean that he is out, so it isn't
        // repeated.
        QCOMPARE(asked, 4);
        SHOWS(world, NoPanel, ToRejoin);
        // There is a way back only while a question is running. With its results the button goes,
        // and the next question brings it again.
        world.reveal(1);
        SHOWS(world, NoPanel, NoButton);
        world.open(2);
        SHOWS(world, NoPanel, ToRejoin);
        world.own().openCompetitionPanel();
        SHOWS(world, OfferToRejoin, NoButton);
        world.reveal(2);
        // He had opened the offer during question 2. A new question must not open it again for
        // somebody who has left.
        world.open(3);
        SHOWS(world, NoPanel, ToRejoin); // only its button is shown
        world.own().openCompetitionPanel();
        // The service refuses, so he is told and the offer stays open for another try. Removing
        // this reply below lets joining succeed again.
        world.replies["join"] = {{"success", false}};
        world.own().rejoinCompetition();
        QCOMPARE(world.notices.text(), world.texts.text("competition.rejoin_failed"));
        SHOWS(world, OfferToRejoin, NoButton);
        world.replies.remove("join");
        world.own().rejoinCompetition();
        // He is back in the middle of question 3 and sees it at once, without waiting for the next
        // message.
        SHOWS(world, OpenQuestion, NoButton);
        QCOMPARE(world.own().questionPlace(), "Question 3 of 3");
    }
};

QTEST_GUILESS_MAIN(QuizTest)
#include "test_quiz.moc"
