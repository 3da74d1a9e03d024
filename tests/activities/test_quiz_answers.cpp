// A quiz's player and its host while answers of the service get lost. In the end, what the user sees and reads must
// agree with what the stand-in service has stored.
#include "activities/Quiz.h"
#include "base/Assets.h"
#include "support/Places.h"
#include "support/ServedWorld.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// Drives a real quiz against the service as one user, who is both its host and its player. The
// acts go through the quiz as a user's would, while held() asks the service directly, so a test
// can compare what is shown with what is stored. The members are built before the constructor's
// body runs, so the quiz is already there when the room is joined and the dialog opened.
struct Player : ServedWorld {
    explicit Player(DevService &service) : ServedWorld(service, "omar")
    {
        connectToRoom(101);
        openers.open("competitions");
    }

    QuizHost &host() { return *quiz.host(); }
    QuizPlayer &own() { return *quiz.player(); }
    const QuizState &state() { return quiz.quiz().state(); }

    void confirm() { dialogs.answers["ConfirmDialog"] = {true}; }
    // Goes in steps of one second and runs the event loop after each, so that an answer that
    // arrives in between can start the next timer before the clock moves on. A single jump of
    // eight seconds would leave no room for that.
    void letTimePass()
    {
        for (int second = 0; second < 8; ++second) {
            clock.advance(1s);
            QCoreApplication::processEvents();
        }
    }

    void create()
    {
        host().createCompetition("en", 3, 30);
        letTimePass();
    }
    // The answer to the confirmation has to be there before the act, as the dialog takes it when
    // it asks.
    void start()
    {
        confirm();
        host().startAutoCompetition("عام", "سهل");
    }
    void withdraw()
    {
        confirm();
        own().withdrawFromCompetition();
    }

    // Returns the quiz as the service has stored it.
    QJsonObject held()
    {
        const AddressPairs room{{"room_number", "101"}};
        return wait(api.getJson(withQuery(addresses.buildApiUrl("competition/current"), room)))
            .json["competition"]
            .toObject();
    }

    Quiz quiz{ui, sounds, api, session, room};
};

// One act of the user with two separate witnesses: `served` looks into the service, `shown` into
// the quiz's own state. The test needs both to change, or neither.
struct Deed {
    const char *name;
    const char *call;
    const char *failure; // the text that the user reads when it isn't done; null when he reads nothing
    std::function<void(Player &)> act;
    std::function<bool(Player &)> served; // whether the service has stored it
    std::function<bool(Player &)> shown;  // whether the user sees it
    // Runs before the fault is set, so that its own calls get their answers.
    std::function<void(Player &)> prepare = {};
    bool isBlind = false; // the service can't be asked whether it is done, so the user has to try again
};

const QList<Deed> &deeds()
{
    const auto create = [](Player &omar) { omar.create(); };
    const auto isHeld = [](Player &omar) { return !omar.held().isEmpty(); };
    // He is the only participant there can be here, so a count of 1 means that he takes part.
    const auto isIn = [](Player &omar) { return omar.held()["participant_count"] == 1; };
    const auto isShownIn = [](Player &omar) { return omar.state().competitionJoined; };
    // Built once and kept, so references to its entries stay valid while the test's rows refer to
    // them by index.
    static const QList<Deed> all{
        {"create", "competition/create", "competition.not_created", create, isHeld,
         [](Player &omar) { return omar.host().step() == QuizHost::Starting; }},
        {"start", "competition/start_auto", "competition.not_started", [](Player &omar) { omar.start(); },
         [](Player &omar) { return omar.held()["auto_status"] == "running"; },
         [](Player &omar) { return omar.host().step() == QuizHost::Running; }, create},
        {"answer", "competition/submit_answer", nullptr, [](Player &omar) { omar.own().submitCompetitionAnswer("B"); },
         [](Player &omar) {
             const QJsonArray quizzes = omar.service.control("GET", "quiz")["quizzes"].toArray();
             return !quizzes.last()["answers"].toArray().isEmpty();
         },
         [](Player &omar) { return omar.state().myAnswer == "B"; },
         [](Player &omar) {
             omar.create();
             omar.start();
             // Each try lets eight more seconds pass on the test's clock, as the question doesn't
             // open without them.
             const auto isOpen = [&] {
                 omar.letTimePass();
                 return omar.own().panel() == QuizDisplay::OpenQuestion;
             };
             QTRY_VERIFY(isOpen());
         }},
        {"withdraw", "competition/withdraw", "competition.withdraw_failed", [](Player &omar) { omar.withdraw(); }, isIn,
         isShownIn, create, true},
        {"come back", "competition/join", "competition.rejoin_failed",
         [](Player &omar) { omar.own().rejoinCompetition(); }, isIn, isShownIn,
         [](Player &omar) {
             omar.create();
             omar.withdraw();
         },
         true},
        {"finish", "competition/finish", "competition.not_finished",
         [](Player &omar) {
             omar.confirm();
             omar.host().finishCompetition();
         },
         isHeld, [](Player &omar) { return omar.state().activeCompetition.has_value(); }, create},
    };
    return all;
}

} // namespace

class QuizAnswersTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }
    void init()
    {
        m_service.control("POST", "reset");
        const QJsonObject room{{"room_number", 101}, {"staff", QJsonObject{{"omar", roles::root}}}};
        m_service.control("POST", "rooms", {{"rooms", QJsonArray{room}}});
        m_service.control("POST", "quiz", {{"pause_ms", 0}, {"answer_seconds", 600}});
    }
    void cleanup() { QCOMPARE(m_service.problems(), QJsonArray()); }

    void screenWordsAndServiceAgree_data() { addLostAnswers(deeds()); }
    void screenWordsAndServiceAgree()
    {
        QFETCH(int, deed);
        QFETCH(int, answer);
        const Deed &tried = deeds()[deed];
        const LostAnswer lost = lostAnswers()[answer];
        Player omar(m_service);
        if (tried.prepare)
            tried.prepare(omar);
        // What was so before the act, for example false for "create" and true for "finish". Both
        // witnesses have to agree already here, or the comparison at the end would prove nothing.
        const bool before = tried.served(omar);
        QCOMPARE(tried.shown(omar), before);
        // A copy, as the table of faults is shared by all rows. The endpoint narrows the fault to
        // this one call, so that the quiz can still ask how things stand.
        QJsonObject fault = lost.fault;
        fault.insert("endpoint", tried.call);
        m_service.control("POST", "faults", fault);
        const auto saysNo = [&] {
            const QString told = omar.notices.text();
            // Every text contains the empty one, so a fault without a reason must not count as
            // told.
            const bool hasReason = !lost.reason.isEmpty() && told.contains(lost.reason);
            return hasReason || (tried.failure && told.contains(omar.texts.text(tried.failure)));
        };
        const auto act = [&] {
            // Empties the notice, so that saysNo reads only what this attempt has told.
            omar.notices.showSnackBar({});
            tried.act(omar);
            omar.letTimePass();
        };
        act();
        m_service.control("DELETE", "faults");
        // The service did it, but the user was told that it failed and nothing could show him
        // otherwise. He tries again, now without the fault, and that must settle it.
        if (tried.isBlind && lost.isDone && saysNo())
            act();

        QCOMPARE(tried.served(omar) != before, lost.isDone);
        QCOMPARE(tried.shown(omar), tried.served(omar));
        // A null `failure` makes the right side false, so after an answer to a question he must
        // read nothing, whatever was lost.
        QVERIFY2(saysNo() == (tried.failure && !lost.isDone), qPrintable(omar.notices.text()));
    }

private:
    DevService m_service;
};

QTEST_GUILESS_MAIN(QuizAnswersTest)
#include "test_quiz_answers.moc"
