// Two people play a quiz over the real media engine and the stand-in service, which loses some of its answers.
#include "activities/Quiz.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QTest>

// A player joins the side that answers, own(), with the side that runs the quiz, host(). A test
// sets up the service, lets the players enter and moves the host from creating to starting. From
// there a command goes to the service and the players' state follows some time later, so the steps
// are awaited and not checked at once. In the first test some answers of the service get lost, and
// the host must still get on without an error text. At its end the players' view is compared with
// what the service holds.
struct Player : LivePerson {
    using LivePerson::LivePerson;

    QuizPlayer &own() { return *quiz.player(); }
    const QuizState &state() { return quiz.quiz().state(); }
    // value(0) of an empty list gives an empty variant, so before there are winners this is an
    // empty name and not an access out of range.
    QString winner() { return own().winners().value(0).value<CompetitionLeaderboardRow>().displayName; }
    // The service has accepted his answer.
    bool hasAnswered(const QString &letter) { return state().myAnswer == letter && state().chosenAnswer.isEmpty(); }

    Quiz quiz{ui, sounds, api, session, room};
};

class LiveQuizTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void bothSeeTheSameWinner()
    {
        DevService service;
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        const QJsonObject room{{"room_number", LivePerson::roomNumber}, {"staff", QJsonObject{{"omar", roles::root}}}};
        service.control("POST", "rooms", {{"rooms", QJsonArray{room}}});
        // With 600 seconds to answer, the questions don't run out during the test, and the host
        // ends them by hand.
        service.control("POST", "quiz", {{"pause_ms", 300}, {"answer_seconds", 600}, {"results", "twice"}});
        // The fault counts once, so it has to be set right before the command it is meant for.
        // "create", for example, meets the next call of competition/create.
        const auto loseAnswerTo = [&](const QString &call) {
            service.control("POST", "faults", {{"endpoint", "competition/" + call}, {"swallow", "drop"}, {"times", 1}});
        };
        Player omar(service, engine.rooms(), "omar");
        Player camille(service, engine.rooms(), "camille");
        QVERIFY(omar.enter("Omar"));
        QVERIFY(camille.enter("Camille"));

        QuizHost &host = *omar.quiz.host();
        omar.openers.open("competitions");
        QTRY_COMPARE(host.step(), QuizHost::Creating);
        loseAnswerTo("create");
        host.createCompetition("en", 3, 30);
        QTRY_COMPARE(host.step(), QuizHost::Starting);
        // The error text is worth reading only after the call has settled.
        QTRY_VERIFY(!host.isBusy());
        QCOMPARE(host.errorText(), "");
        loseAnswerTo("start_auto");
        omar.dialogs.answers["ConfirmDialog"] << QVariant(true);
        host.startAutoCompetition("عام", "سهل");

        for (int number = 1; number <= 3; ++number) {
            for (Player *each : {&omar, &camille}) {
                QTRY_COMPARE(each->own().panel(), QuizDisplay::OpenQuestion);
                QTRY_COMPARE(each->state().currentQuestion->number, number);
            }
            QCOMPARE(omar.own().questionText(), camille.own().questionText());
            // Two players submit, but one answer is lost. Whomever it hits, both must end with an
            // accepted answer.
            loseAnswerTo("submit_answer");
            omar.own().submitCompetitionAnswer("A");
            camille.own().submitCompetitionAnswer("C");
            camille.own().submitCompetitionAnswer("B");
            QTRY_VERIFY(omar.hasAnswered("A"));
            QTRY_VERIFY(camille.hasAnswered("B"));
            QTRY_VERIFY(!host.isBusy());
            // Serves both branches, since finishing the quiz and ending a question are both
            // confirmed in this dialog.
            omar.dialogs.answers["ConfirmDialog"] << QVariant(true);
            if (number == 3) {
                loseAnswerTo("finish");
                host.finishCompetition();
                break;
            }
            host.endCompetitionQuestion();
            // The next question opens after a short pause, so a check could miss the moment in
            // which the results are revealed. A higher question number therefore counts as well.
            for (Player *each : {&omar, &camille})
                QTRY_VERIFY(each->state().resultsRevealed || each->state().currentQuestion->number > number);
        }
        for (Player *each : {&omar, &camille})
            QTRY_COMPARE(each->own().panel(), QuizDisplay::FinalResults);
        QTRY_VERIFY(!host.isBusy());
        QCOMPARE(host.errorText(), "");
        QCOMPARE(omar.winner(), camille.winner());

        const QJsonObject held = service.control("GET", "quiz")["quizzes"].toArray()[0].toObject();
        // Three questions times two players make 6, so neither a repeated submission nor Camille's
        // change from C to B has added an answer.
        QCOMPARE(held["answers"].toArray().size(), 6);
        const QJsonArray board = held["leaderboard"].toArray();
        QCOMPARE(board[0].toObject()["display_name"].toString(), omar.winner());
        for (const auto &each : board) {
            const QJsonObject row = each.toObject();
            QCOMPARE((row["display_name"] == "Omar" ? omar : camille).own().score(), row["total_score"].toInt());
        }
        QCOMPARE(service.problems(), QJsonArray());
    }

    // With "late", the results of a question come only when the next question is already open.
    void simulatedMembersPlay()
    {
        if (DevService::isOnLiveKit())
            QSKIP("nobody simulated comes there");
        DevService service(QStringList{"--company"});
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        // Here the host ends no question by hand: with 4 seconds to answer, the quiz has to reach
        // its final results by itself.
        service.control("POST", "quiz", {{"pause_ms", 300}, {"answer_seconds", 4}, {"results", "late"}});
        Player layla(service, engine.rooms(), "master"); // with this account she is staff in every room
        QVERIFY(layla.enter("Layla"));
        layla.openers.open("competitions");
        QuizHost &host = *layla.quiz.host();
        QTRY_COMPARE(host.step(), QuizHost::Creating);
        host.createCompetition("ar", 3, 30);
        QTRY_COMPARE(host.step(), QuizHost::Starting);
        QTRY_VERIFY(!host.isBusy());
        layla.dialogs.answers["ConfirmDialog"] << QVariant(true);
        host.startAutoCompetition("عام", "سهل");
        QTRY_COMPARE(layla.own().panel(), QuizDisplay::FinalResults);
        QVERIFY(layla.own().secondAndThird().size() > 0);
        QVERIFY(layla.winner() != "Layla"); // she has answered nothing
        QCOMPARE(service.problems(), QJsonArray());
    }
};

QTEST_GUILESS_MAIN(LiveQuizTest)
#include "test_live_quiz.moc"
