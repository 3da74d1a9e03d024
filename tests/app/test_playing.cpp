// A quiz on the screen, as those who play it see it.
#include "QuizQuestion.h"
#include "WalkFixture.h"
#include "activities/Quiz.h"
#include "gifts/Gifts.h"

#include <QTest>

using namespace std::chrono_literals;

// Each slot follows the same order: answer() or serveQuiz() sets what the service will say, then
// tell() delivers a short competition message that makes the program ask. Turned round, the
// program would ask before the reply is there. Texts are looked up by key through walk.text(), so
// the same steps serve in whatever language the look has.
class PlayingTest : public WalkFixture
{
    Q_OBJECT

private:
    ScriptedMediaRoom &enter(Walk &walk, const Look &look)
    {
        // Signing in comes before the room, and the reference is taken last, because entering is
        // what makes the newest media room the one in use.
        walk.startSignedIn(look);
        walk.enterRoom();
        return *walk.mediaRooms.last();
    }

    // Sets what the service answers to this call from now on.
    void answer(const QString &call, QJsonObject reply)
    {
        // The reply was passed by value, so the caller's object stays as it was. An empty reply
        // still succeeds: answer("join", {}) makes competition/join return just success = true.
        reply.insert("success", true);
        m_service.control("POST", "faults", {{"endpoint", "competition/" + call}, {"reply", reply}});
    }
    // Serves quiz 900 as the current one. What the caller passes is inserted after the defaults
    // and replaces them: plays() sends its own question_language, which takes the place of "en",
    // while admin_name is simply added.
    void serveQuiz(const QJsonObject &more = {})
    {
        QJsonObject quiz{{"id", 900}, {"status", "active"}, {"auto_status", "running"}, {"question_language", "en"}};
        for (const QString &key : more.keys())
            quiz.insert(key, more[key]);
        answer("current", {{"competition", quiz}});
    }

    // Sends a message that makes the program ask the service.
    static void tell(Walk &walk, const QString &type)
    {
        // This second counts. A question whose end_time was set 30 s ahead has one second less
        // with each call, so add these up before putting more steps in front of the question's
        // end.
        walk.clock.advance(1s);
        walk.mediaRooms.last()->receive({{"type", type}}, "competition");
    }

private Q_SLOTS:
    void plays_data() { addSizes(); }
    void plays()
    {
        QFETCH(Look, look);
        m_service.control("POST", "wheel", {{"has_challenge", true}});
        Walk walk(m_service);
        enter(walk, look);
        const EntryHint &hint = *EntryHints::present().talkChallenge();
        // The hint is filled some time after he has entered. The reference stays the same object
        // meanwhile, so its title can be polled here and its text read afterwards.
        walk.waitUntil([&] { return !hint.title().isEmpty(); }, "the hint of a talk challenge");
        walk.clock.advance(10s);
        walk.see(hint.text());
        answer("join", {});
        // Success without a question: this keeps the program at "loading" when the countdown is
        // over, until a later reply brings the question.
        answer("get_question", {});
        answer("submit_answer", {{"total_score", 1240}});
        serveQuiz({{"question_language", look.locale}, {"admin_name", "عمر بن عبد العزيز الشامي الكبير"}});
        // These words stay in the message field through the whole quiz. The space pressed while
        // the question is open must be added to them and not choose an answer, which the last
        // check of this test proves.
        walk.type("I write");
        tell(walk, "question_countdown");
        walk.see(walk.text("competition.get_ready"));
        QVERIFY(!walk.find(hint.text())); // a hint would cover the question
        walk.save("ready");
        // The three seconds end the countdown. As get_question still has nothing to give, the
        // loading text must follow.
        walk.clock.advance(3s);
        walk.see(walk.text("competition.loading_question"));
        walk.save("loading");

        // Made only now, from the walk's clock as it stands, so that the seconds already spent on
        // the hint and the countdown don't count against the question.
        const QJsonObject question = longQuizQuestion(look.locale, walk.clock);
        answer("get_question", {{"question", question}});
        tell(walk, "question_broadcast");
        const QString first = "A: " + question["option_a"].toString();
        walk.see(first);
        walk.press(Qt::Key_Space); // he is still writing
        walk.save("question");
        walk.click(first);
        // The click alone proves little, so the quiz's own state is polled until it holds the
        // answer. Only then does the picture show an answered question.
        walk.waitUntil([&] { return Quiz::present().quiz().state().myAnswer == "A"; },
                       "the service to take the answer");
        walk.save("answered");
        walk.click(walk.text("competition.close"));
        walk.save("closed");

        QJsonArray people;
        for (const char *name : {"ليلى", "Omar", "Camille Laurent de la Rochefoucauld-Montmorency", "James"})
            people << QJsonObject{{"display_name", name}, {"is_correct", people.size() != 1}};
        answer("get_results", {{"question_id", 1}, {"correct_answer", "A"}, {"results", people}});
        tell(walk, "question_results");
        walk.see(walk.text("competition.fab_question_results"));
        walk.save("has-results");
        walk.click(walk.text("competition.fab_question_results"));
        walk.see(walk.text("competition.answer_correct"));
        // The 1240 was given in the reply to submit_answer. The reply with the results names no
        // total, so the program must have kept the number from there.
        walk.see(walk.text("competition.your_score", {{"score", 1240}}));
        walk.save("results");

        QJsonArray board;
        // Place 0 gets 50 points, 5 right answers and rank 1, place 3 gets 20 points, 2 right
        // answers and rank 4. Points must fall as the rank grows, or the board would contradict
        // itself.
        for (int place = 0; place < people.size(); ++place) {
            board << QJsonObject{{"display_name", people[place].toObject()["display_name"]},
                                 {"total_score", 50 - 10 * place},
                                 {"correct_answers", 5 - place},
                                 {"rank", place + 1}};
        }
        answer("last_results", {{"competition_id", 900}, {"leaderboard", board}});
        // From now on no quiz is current. This is set before the message about the final results,
        // so that whatever the program asks after it finds the quiz over.
        answer("current", {});
        tell(walk, "final_results");
        walk.see(walk.text("competition.winner"));
        walk.clock.advance(800ms);
        walk.save("winner");
        walk.click(walk.text("competition.close"));
        // Closing the winner's page doesn't lose it: a button to open the results again must
        // remain.
        walk.see(walk.text("competition.fab_view_results"));
        walk.see("I write "); // with the space
        walk.save("over");
    }

    // Neither does anything cover the questions, nor does the quiz cover what he reads meanwhile.
    void leavesEachThingItsPlace()
    {
        Walk walk(m_service);
        ScriptedMediaRoom &media = enter(walk, {"en", false, {640, 480}});
        // The gifts below name this person as their receiver, so he has to be in the room before
        // the first one arrives.
        media.addParticipant({.identity = "user_4_77", .name = "Omar"});
        walk.clock.advance(31s); // the catalog is there
        // Each call needs a transaction number of its own, 1 and 2 here, so that the second gift
        // is a new one and not the first told again.
        const auto giveLarge = [&](int transaction) {
            media.receive({{"type", "gift_sent"},
                           {"gift_id", 8},
                           {"animation_size", "large"},
                           {"transaction_id", transaction},
                           {"receiver_identity", "user_4_77"}},
                          "gift", "user_4_77");
        };
        // Whichever phase the celebration is in counts as shown, also its beginning and its end.
        const auto isFilmShown = [] { return Gifts::present().celebrations()->phase() != Celebrations::Nothing; };
        giveLarge(1);
        walk.clock.advance(4s);
        // Without this check the later one, that the countdown has removed the film, would also
        // pass if no film had ever begun.
        QVERIFY(isFilmShown());
        answer("join", {});
        answer("get_question", {});
        serveQuiz();
        tell(walk, "question_countdown");
        walk.see(walk.text("competition.get_ready"));
        QVERIFY(!isFilmShown());
        // He must be taking part before the question comes. Joining takes a round trip to the
        // service, so it is awaited and not assumed.
        walk.waitUntil([] { return Quiz::present().player()->isJoined(); }, "the service to let him take part");

        // The end is in milliseconds on the walk's clock, 30 s from here. The 3 s of countdown and
        // the second in tell() leave about 26 s when the question is told. Only option B is given,
        // so "B: 2" is what identifies it.
        const QJsonObject question{{"question_id", 1},
                                   {"question_text", "1 + 1?"},
                                   {"option_b", "2"},
                                   {"end_time", walk.clock.msSinceEpoch() + 30'000}};
        answer("get_question", {{"question", question}});
        walk.clock.advance(3s);
        tell(walk, "question_broadcast");
        walk.see("B: 2");
        answer("get_results", {{"question_id", 1}, {"correct_answer", "B"}});
        tell(walk, "question_results");
        const QString results = walk.text("competition.fab_question_results");
        walk.see(results);
        walk.clock.advance(5s); // he rests between two questions
        giveLarge(2);
        // In the pause between questions a gift announces itself with a notice and starts no film.
        // The film runs only when he clicks that notice further down.
        QVERIFY(!isFilmShown());
        walk.see(walk.text("gifts.is_here"));

        // The results' button and the assistant want the same place. The button has to go while
        // the assistant is open, and to return when he leaves it.
        Openers::present().open("assistant");
        walk.see(walk.text("ai.title"));
        walk.seeNoMore(results);
        walk.save("assistant");
        walk.click(walk.text("chat.private.back_tooltip"));
        walk.see(results);

        // Also what he wants to see gives way to the next question.
        walk.click(walk.text("gifts.is_here"));
        walk.clock.advance(4s);
        QVERIFY(isFilmShown());
        tell(walk, "question_countdown");
        walk.see(walk.text("competition.get_ready"));
        QVERIFY(!isFilmShown());
    }

    void leavesAndComesBack_data() { addSizes(); }
    void leavesAndComesBack()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        enter(walk, look);
        const QJsonObject question{{"question_id", 1},
                                   {"question_text", "1 + 1?"},
                                   {"option_b", "2"},
                                   {"end_time", walk.clock.msSinceEpoch() + 30'000}};
        answer("join", {});
        answer("withdraw", {});
        // The question is there from the start, so the quiz opens on it without a countdown, and
        // the same question serves again after he has rejoined.
        answer("get_question", {{"question", question}});
        serveQuiz();
        tell(walk, "competition_started");
        walk.click(walk.text("competition.withdraw"));
        walk.see(walk.text("competition.withdraw_title"));
        walk.save("leave");
        walk.click(walk.text("competition.withdraw")); // the dialog's button
        // Withdrawing leaves a button for the question that is still running. It leads to an offer
        // to rejoin, not straight back into the question.
        walk.click(walk.text("competition.fab_active_question"));
        walk.see(walk.text("competition.rejoin_title"));
        walk.save("rejoin");
        walk.click(walk.text("competition.rejoin_button"));
        walk.see("B: 2");
        answer("get_results", {{"question_id", 1}, {"correct_answer", "B"}});
        tell(walk, "question_results");
        walk.click(walk.text("competition.fab_question_results"));
        // He saw the question twice and chose nothing, so his results must say so, and not that he
        // was wrong.
        walk.see(walk.text("competition.no_answer"));
        walk.save("no-answer");
        answer("current", {});
        walk.clock.advance(4s); // while he writes, it wouldn't open
        tell(walk, "competition_ended");
        // Unlike plays(), this test gives no leaderboard, so what is saved here is the page of
        // final results while they are still awaited.
        walk.see(walk.text("competition.final_results"));
        walk.save("awaited");
        walk.click(walk.text("room.menu.tooltip"));
        // Fails once only. It has to be set before he opens the page, whose first request uses it
        // up, so that the retry gets the reply set below.
        m_service.control("POST", "faults", {{"endpoint", "competition/current"}, {"status", 500}, {"times", 1}});
        walk.click(walk.text("room.menu.admin_tools"));
        walk.click(walk.text("room.admin_tools.competitions"));
        walk.see(walk.text("error.server_unavailable"));
        walk.save("unreachable");
        // Quiz 901 belongs to another admin. The page then names the one who holds it, where it
        // would otherwise offer to create a quiz.
        answer("current",
               {{"competition",
                 QJsonObject{{"id", 901}, {"status", "active"}, {"admin_google_id", "x"}, {"admin_name", "عمر"}}}});
        walk.click(walk.text("common.retry"));
        walk.see(walk.text("competition.held_by", {{"name", "عمر"}}));
        walk.save("anothers");
    }

    void hosts_data() { addSizes(); }
    void hosts()
    {
        QFETCH(Look, look);
        m_service.changeRoom(77, {{"staff", QJsonObject{{"layla", roles::root}}}});
        // With 600 s to answer, no question runs out while pictures are taken, so it ends only by
        // the button pressed below. The pause of 200 ms keeps the wait for the next step short.
        m_service.control("POST", "quiz", {{"pause_ms", 200}, {"answer_seconds", 600}});
        Walk walk(m_service);
        enter(walk, look);
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.admin_tools"));
        walk.click(walk.text("room.admin_tools.competitions"));
        walk.see(walk.text("competition.create_button"));
        walk.save("new");
        walk.click("3"); // questions
        walk.click(walk.text("competition.create_button"));
        walk.see(walk.text("competition.question_type_section"));
        walk.save("created");
        // Builds the whole text of the topic's button, label and chosen value together. Clicking
        // topic("general") and then seeing topic("history") therefore proves that the choice was
        // taken over.
        const auto topic = [&](const char *chosen) {
            return walk.text("common.labelled", {{"label", walk.text("competition.topic_label")},
                                                 {"value", walk.text(QString("competition.topics.") + chosen)}});
        };
        walk.click(topic("general"));
        walk.save("topics");
        walk.click(walk.text("competition.topics.history"));
        walk.see(topic("history"));
        walk.click(walk.text("competition.start_auto"));
        walk.see(walk.text("competition.start_auto_title"));
        walk.save("sure");
        walk.press(Qt::Key_Return);
        walk.seeNoMore(walk.text("competition.topic_label"));
        // The service opens the question in its own time, so each try tells the program to ask
        // again. A try also moves the clock on by the second in tell().
        const auto isOpen = [&] {
            tell(walk, "question_broadcast");
            return walk.find(walk.text("competition.withdraw"));
        };
        walk.waitUntil(isOpen, "the first question");
        walk.save("question");
        walk.click(walk.text("competition.close"));
        walk.save("closed");
        walk.click(walk.text("competition.fab_admin_manage"));
        walk.see(walk.text("competition.end_question_now"));
        walk.save("running");
        // Nothing comes under the pointer when a question ends.
        const auto button = [&](const char *key) { return walk.find(walk.text(QLatin1String("competition.") + key)); };
        const auto end = [&] { return button("finish_competition")->mapToScene({}); };
        // Measured while the question runs, to be compared after it has ended. end() uses the
        // found button without a check, so it may be called only while that button is on the
        // screen.
        const QPointF place = end();
        walk.click(walk.text("competition.end_question_now"));
        walk.click(walk.text("competition.end_now"));
        const auto isClosed = [&] {
            tell(walk, "question_results");
            // The question counts as ended once neither the heading for "all answered" nor the one
            // for "not answered yet" is left.
            return !button("all_answered") && !button("not_answered_yet");
        };
        walk.waitUntil(isClosed, "the question's end");
        walk.save("between-questions");
        // The sum of both distances must stay below one pixel: 0.3 across and 0.4 down passes, a
        // button that moves by a row doesn't.
        QVERIFY((end() - place).manhattanLength() < 1); // the dialog was still growing its last bit
        walk.click(walk.text("competition.finish_competition"));
        walk.see(walk.text("competition.finish_body"));
        walk.save("finish");
    }
};

QTEST_MAIN(PlayingTest)
#include "test_playing.moc"
