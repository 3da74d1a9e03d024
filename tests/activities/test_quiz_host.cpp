// What the host of a quiz does, also when the service's answers are lost.
#include "QuizWorld.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// Puts a host before a scripted service: a test sets the reply for each call, acts through the
// host and then looks at his step, his dialogs and the requests that were sent. At first no
// question is open. Nothing happens by itself, as time moves only when a test advances the clock.
struct HostWorld : QuizWorld {
    HostWorld() { replies["question_status"] = {{"success", true}, {"active", false}}; }

    // A quiz that belongs to the user himself ("g7"), with three questions planned. An entry of
    // `more` replaces the one of the same name, so {"id", 6} gives the same quiz under another
    // number.
    static QJsonObject record(const QJsonObject &more = {})
    {
        QJsonObject record{{"id", 5}, {"status", "active"}, {"admin_google_id", "g7"}, {"planned_question_count", 3}};
        for (const QString &key : more.keys())
            record.insert(key, more[key]);
        return record;
    }
    // Changes only what the service will answer. The host learns of it when he next asks, so a
    // test must then act, tell the room or let time pass.
    void serveQuiz(const QJsonValue &competition)
    {
        replies["current"] = {{"success", true}, {"competition", competition}};
    }
    // The quiz has to be served before the dialog opens, as the host's first step follows from
    // what is found then. Without an argument there is no quiz, and he may create one.
    void manage(const QJsonValue &competition = {})
    {
        serveQuiz(competition);
        openers.open("competitions");
    }
    // The service does what this call asks (`effect`), but its reply is lost.
    void loseAnswerTo(const QString &lost, std::function<void()> effect)
    {
        const auto answer = http.answer;
        http.answer = [this, answer, lost, effect](const HttpRequest &request) {
            if (!request.address.path().endsWith(lost))
                return answer(request);
            // The wrapped function isn't reached for this call and can't note it, so it is noted
            // here for the tests that count the requests.
            calls << lost;
            // The effect comes before the failure: by the time the host hears of the timeout and
            // asks again, the service already has the new state.
            effect();
            return ScriptedHttp::fail(Failure::TimedOut);
        };
    }
    // Finds the first request to this call, not the latest, and gives an empty object when there
    // was none.
    QJsonObject sentTo(const QString &call) const
    {
        for (const HttpRequest &request : http.requests) {
            if (request.address.path().endsWith(call))
                return decodeJson(request.body).toObject();
        }
        return {};
    }
    QuizHost &host() { return *quiz.host(); }
    bool isOpen() const { return dialogs.open.contains("CompetitionManageDialog"); }
};

} // namespace

class QuizHostTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void whoMayHost_data()
    {
        QTest::addColumn<Permissions>("permissions");
        QTest::addColumn<bool>("isGuest");
        QTest::addColumn<bool>("mayHost");
        const Permissions quizzes = Permission::CanDashboardChallenges, settings = Permission::CanDashboardSettings,
                          panel = Permission::CanAccessDashboard, all = defaultPermissionMask(roles::master);
        QTest::newRow("quizzes") << quizzes << false << true;
        QTest::newRow("settings") << settings << false << true;
        QTest::newRow("control panel") << panel << false << true;
        // Everything that a master may do except the three rights above. It shows that no other
        // right lets a user host, not even all of them together.
        QTest::newRow("anything else") << (all & ~(quizzes | settings | panel)) << false << false;
        // A guest is refused even with every right, so the kind of account counts as well as the
        // permissions.
        QTest::newRow("guest") << all << true << false;
    }
    void whoMayHost()
    {
        QFETCH(Permissions, permissions);
        QFETCH(bool, isGuest);
        RoomWorld world(false);
        const StoredAccount account{.id = 7, .googleId = "g7", .authProvider = isGuest ? "guest" : "google"};
        // The session is saved by hand because the account's provider differs between the rows. It
        // is given in seconds, while the clock counts milliseconds; 360,000 seconds are 100 hours
        // from now.
        world.session.saveSession("session", world.clock.msSinceEpoch() / 1000 + 360'000, account);
        // The role is the same in all rows, so only the permissions and the kind of account can
        // decide.
        world.replies["generate_token"] = {{"token", "a.b.c"},
                                           {"identity", "user_7_77"},
                                           {"tp", roles::admin},
                                           {"member_permissions", permissions.toInt()}};
        Quiz quiz(world.ui, world.sounds, world.api, world.session, world.room);
        world.enter();
        QTEST(world.openers.offers("competitions"), "mayHost");
    }

    void whoMayManage_data()
    {
        QTest::addColumn<QString>("startedBy");
        QTest::addColumn<int>("minutesAgo");
        QTest::addColumn<bool>("mayManage");
        QTest::newRow("own") << "g7" << 0 << true;
        QTest::newRow("another's") << "g2" << 359 << false;
        // The limit lies between 359 and 361 minutes, around six hours. After that, a quiz that
        // its host has forgotten can be managed by others, so it doesn't block the room.
        QTest::newRow("another's, forgotten") << "g2" << 361 << true;
    }
    void whoMayManage()
    {
        QFETCH(QString, startedBy);
        QFETCH(int, minutesAgo);
        QFETCH(bool, mayManage);
        HostWorld world;
        // Counted back from the service's time, not from the clock of the user's device, as
        // `created_at` is the service's word. For 361 minutes that is 21,660 seconds earlier.
        const QDateTime start = QDateTime::fromMSecsSinceEpoch(world.serviceTime()).addSecs(-60 * minutesAgo);
        world.manage(world.record({{"admin_google_id", startedBy}, {"created_at", start.toString(Qt::ISODate)}}));
        QCOMPARE(world.host().canManageActiveQuiz(), mayManage);
        QCOMPARE(world.host().step(), mayManage ? QuizHost::Starting : QuizHost::HeldByAnother);
    }

    void fromCreationToTheWinner()
    {
        HostWorld world;
        world.manage();
        QCOMPARE(world.host().step(), QuizHost::Creating);
        // Served before the call, since the host's step is compared right after it, with no time
        // for a later request.
        world.serveQuiz(world.record());
        world.host().createCompetition("fr", 3, 45);
        const QJsonObject created = world.sentTo("create");
        QCOMPARE(created["admin_name"], "Layla");
        QCOMPARE(created["question_language"], "fr");
        QCOMPARE(created["answer_time_seconds"], 45);
        QCOMPARE(world.host().step(), QuizHost::Starting);

        // Each answer is used for one question, so one is added before every act that asks for
        // confirmation.
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        world.host().startAutoCompetition("علوم", "سهل");
        QCOMPARE(world.sentTo("start_auto")["topic"], "علوم");
        QCOMPARE(world.host().step(), QuizHost::Running);
        QVERIFY(!world.isOpen());

        // His dialog closed when the quiz started, so he opens it again to manage the running one.
        world.manage(world.record({{"auto_status", "running"}}));
        world.open(1);
        world.replies["question_status"] = {{"success", true},
                                            {"active", true},
                                            {"question_id", 1},
                                            {"answer_count", 4},
                                            {"pending", QJsonArray{QJsonObject{{"display_name", "Ali"}}}}};
        QVERIFY(!world.host().knowsAnswerers());
        QCOMPARE(world.host().whoIsAwaited(), QString()); // nobody knows yet that everybody has answered
        // Until the next question_status arrives, the count and the names are unknown, which is
        // not the same as nobody being awaited. Four seconds are enough for that request.
        world.clock.advance(4s);
        QVERIFY(world.host().knowsAnswerers());
        QCOMPARE(world.host().pendingAnswerers(), QStringList{"Ali"});
        QCOMPARE(world.host().whoIsAwaited(), "competition.not_answered_yet");
        QCOMPARE(world.host().answerCount(), 4);
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        world.host().endCompetitionQuestion();
        QCOMPARE(world.sentTo("end_question")["question_id"], 1);

        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        world.replies["finish"] = {{"success", true}, {"results_sent", true}, {"leaderboard", world.board()}};
        world.host().finishCompetition();
        QCOMPARE(world.sentTo("finish")["send_results"], true);
        QCOMPARE(world.winner(), "Ali");
        QCOMPARE(world.own().panel(), QuizDisplay::FinalResults); // although he had his dialog open
        QVERIFY(!world.isOpen());
        // Four seconds brought a request before, so twenty without one show that the asking has
        // ended with the quiz.
        const int asked = world.asked("question_status");
        world.clock.advance(20s);
        QCOMPARE(world.asked("question_status"), asked);

        // The status now fails, so no answer can tell the host that the question has closed. Only
        // the change of the quiz's id from 5 to 6 can make him drop it.
        world.replies["question_status"] = {{"success", false}};
        world.serveQuestion(0);
        world.manage(world.record({{"id", 6}}));
        QVERIFY(!world.host().isQuestionActive()); // the open question belonged to the quiz before
    }

    // No answers are prepared here, so each confirmation stays open until something else closes
    // it. That something must be the quiz itself.
    void showsTheWinnerAlsoWhenItEndsByItself()
    {
        HostWorld world;
        world.manage(world.record({{"auto_status", "running"}}));
        world.open(1);
        QVERIFY(world.isOpen());
        // His answer would mean the next question, or nothing.
        const auto isAsked = [&] { return world.dialogs.open.contains("ConfirmDialog"); };
        world.host().endCompetitionQuestion();
        QVERIFY(isAsked());
        world.reveal(1);
        world.clock.advance(1s);
        // The revealed question takes only its confirmation with it. The quiz goes on, so the
        // host's panel stays.
        QVERIFY(!isAsked() && world.isOpen());
        world.host().finishCompetition();
        QVERIFY(isAsked());
        world.finish(world.board());
        world.clock.advance(1s);
        QCOMPARE(world.dialogs.open, QStringList()); // they would cover the winner
        // Neither count can be negative, so a sum of 0 means that neither call was made: a dialog
        // that closes by itself is no consent.
        QCOMPARE(world.asked("end_question") + world.asked("finish"), 0);
        QCOMPARE(world.own().panel(), QuizDisplay::FinalResults);
    }

    // Three orders are carried out and their answers lost. Each time the host must find out from
    // the service what became of it, instead of sending the order again.
    void isAskedOnceAndGoesByTheQuiz()
    {
        HostWorld world;
        world.manage();
        world.loseAnswerTo("create", [&] { world.serveQuiz(world.record()); });
        world.host().createCompetition("ar", 5, 30);
        // A minute gives a repeated request ample time to show up. The count must still be 1, as a
        // second "create" would meet the quiz that the first one made.
        world.clock.advance(60s);
        QCOMPARE(world.asked("create"), 1);
        QCOMPARE(world.host().step(), QuizHost::Starting);
        QCOMPARE(world.host().errorText(), "");

        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        world.loseAnswerTo("start_auto", [&] { world.serveQuiz(world.record({{"auto_status", "running"}})); });
        world.host().startAutoCompetition("عام", "متوسط");
        QCOMPARE(world.asked("start_auto"), 1);
        QVERIFY(!world.isOpen());

        world.manage(world.record({{"auto_status", "running"}}));
        world.open(1);
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        // The winner normally comes with the reply to "finish". That is lost here, so he has to
        // come from the last results, whose competition_id 5 is that of the quiz just finished.
        world.replies["last_results"] = {{"success", true}, {"competition_id", 5}, {"leaderboard", world.board()}};
        world.loseAnswerTo("finish", [&] { world.serveQuiz({}); });
        world.host().finishCompetition();
        QCOMPARE(world.asked("finish"), 1);
        QCOMPARE(world.winner(), "Ali");
        QVERIFY(!world.isOpen());
    }

    void showsLaterWhatBecameOfAnOrder()
    {
        HostWorld world;
        // Loses more than the answer: the service is away from then on, so the host can't look up
        // what became of his order either. The quiz is copied into the effect, which runs only
        // after this function has returned.
        const auto loseServiceDuring = [&](const QString &call, const QJsonValue &quiz) {
            world.loseAnswerTo(call, [&world, quiz] {
                world.serveQuiz(quiz);
                world.isServiceAway = true;
            });
        };
        const auto isUnknown = [&] { return world.host().errorText() == world.texts.text("competition.unknown"); };
        world.manage();
        // The stored quiz is already running, so the host later goes from Creating straight to
        // Running. This shows that he takes the step from the service and not from his own order.
        loseServiceDuring("create", world.record({{"auto_status", "running"}}));
        world.host().createCompetition("ar", 5, 30);
        world.clock.advance(20s);
        // He is told that the outcome is unknown, not that it failed, as the quiz may well exist.
        QVERIFY(isUnknown());
        QCOMPARE(world.host().step(), QuizHost::Creating);
        world.isServiceAway = false;
        // Within four seconds of the service's return the host has asked again by himself, and the
        // error goes with the uncertainty.
        world.clock.advance(4s);
        QCOMPARE(world.host().step(), QuizHost::Running);
        QCOMPARE(world.host().errorText(), "");

        loseServiceDuring("finish", {});
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        world.host().finishCompetition();
        // Checked with no time passed since the order, unlike after "create".
        QVERIFY(isUnknown());
        world.isServiceAway = false;
        world.clock.advance(4s);
        QVERIFY(!world.isOpen());
    }

    // The service confirms the new quiz and goes away before it can be read. The form to create
    // one must not come back in between, as the host might then send it a second time.
    void isNotOfferedAgain()
    {
        HostWorld world;
        world.manage();
        // The old function is copied into the new one before the assignment replaces it. If it
        // were looked up at the call, it would call itself without end.
        world.http.answer = [&world, answer = world.http.answer](const HttpRequest &request) {
            const HttpReply reply = answer(request);
            // Set after the reply has been made, so "create" itself is still answered. With |= a
            // later request can't bring the service back.
            world.isServiceAway |= request.address.path().endsWith("create");
            return reply;
        };
        QuizHost::Step shown = QuizHost::Loading;
        // Notes the step at each signal, so the test sees what a view would show and also fails
        // when a change isn't announced.
        QObject::connect(&world.host(), &QuizHost::changed, &world.host(), [&] { shown = world.host().step(); });
        world.host().createCompetition("ar", 5, 30);
        QCOMPARE(shown, QuizHost::Unreachable);
        world.serveQuiz(world.record());
        world.isServiceAway = false;
        world.clock.advance(4s);
        QCOMPARE(shown, QuizHost::Starting);
    }

    // Else his next dialog would be busy, and close when the old answer is given up.
    void waitsForNoAnswerThatTheRoomHasGiven()
    {
        HostWorld world;
        world.manage(world.record({{"auto_status", "running"}}));
        world.open(1);
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        const Eventual<> arrival;
        world.http.answer = [&world, arrival, answer = world.http.answer](const HttpRequest &request) {
            // Decided anew for each request: only "finish" waits for `arrival`, while all others
            // are answered at once. Otherwise the host could not ask for anything in the meantime.
            world.http.arrival = request.address.path().endsWith("finish") ? std::optional(arrival) : std::nullopt;
            return answer(request);
        };
        world.host().finishCompetition();
        QVERIFY(world.host().isBusy());
        world.finish(world.board());
        world.clock.advance(1s);
        QVERIFY(!world.host().isBusy());
        world.manage();
        // The old reply comes only now, after the new dialog has opened. This order is the point
        // of the test.
        arrival.set();
        QVERIFY(world.isOpen());
    }

    // The service may still be writing the questions when its host has waited long enough.
    void mayStartLate()
    {
        HostWorld world;
        world.manage(world.record());
        // The effect is empty: the answer is lost and the quiz has not started either, so asking
        // again finds it unchanged.
        world.loseAnswerTo("start_auto", [] {});
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        world.host().startAutoCompetition("عام", "متوسط");
        world.clock.advance(20s);
        QCOMPARE(world.host().errorText(), world.texts.text("competition.unknown"));
        world.serveQuiz(world.record({{"auto_status", "running"}}));
        // The start shows up later in an ordinary request. It has to clear the old error as well,
        // or the host would read "unknown" beside a running quiz.
        world.clock.advance(4s);
        QCOMPARE(world.host().step(), QuizHost::Running);
        QCOMPARE(world.host().errorText(), "");
    }

    // The question closes with what it is about, as his answer would then mean something else, or nothing.
    void asksBeforeItStarts_data()
    {
        QTest::addColumn<std::function<void(HostWorld &)>>("change");
        QTest::addColumn<bool>("isOpen"); // his panel
        // Takes the function last so that the rows read well, but streams it first, in the order
        // of the columns.
        const auto row = [](const char *name, bool isOpen, std::function<void(HostWorld &)> change) {
            QTest::newRow(name) << change << isOpen;
        };
        row("he doesn't want it", true, [](HostWorld &world) { world.dialogs.answer("ConfirmDialog", false); });
        row("it has started", true, [](HostWorld &world) {
            // The new state is served before the room is told, as the news makes the program ask
            // for it.
            world.serveQuiz(world.record({{"auto_status", "running"}}));
            world.tell("auto_run_started");
        });
        row("it is over", true, [](HostWorld &world) {
            world.serveQuiz({});
            world.tell("competition_ended");
        });
        // Without the right to host he loses the panel too, not just the question.
        row("he is no longer staff", false,
            [](HostWorld &world) { world.room.localUser()->setRole(roles::member, {}); });
    }
    void asksBeforeItStarts()
    {
        QFETCH(std::function<void(HostWorld &)>, change);
        QFETCH(bool, isOpen);
        HostWorld world;
        world.manage(world.record({{"answer_time_seconds", 45}}));
        world.host().startAutoCompetition("عام", "متوسط");
        // The 3 is the planned count from the record and the 45 comes from the quiz as well. The
        // question must name what the service holds.
        const QVariantMap values{{"n", 3}, {"seconds", 45}};
        QCOMPARE(world.dialogs.latest["text"], world.texts.text("competition.start_auto_body", values));
        change(world);
        world.clock.advance(1s);
        QCOMPARE(world.dialogs.open, isOpen ? QStringList{"CompetitionManageDialog"} : QStringList());
        // Whichever way the question closed, nothing may be sent.
        QCOMPARE(world.asked("start_auto"), 0);
    }

    // Nobody else can begin a quiz in the room for hours, so he must know that there is one.
    void tellsItsHostAlsoWhenHeHasLeft()
    {
        HostWorld world;
        world.manage();
        const Eventual<> arrival;
        // Set after the dialog has opened, so that only the later replies wait.
        world.http.arrival = arrival;
        world.host().createCompetition("ar", 5, 30);
        world.room.leaveRoom();
        // The reply comes when the dialog is gone with the room, so a notice is the only place
        // left to tell him.
        arrival.set();
        QCOMPARE(world.notices.text(), world.texts.text("competition.created_away"));
    }

    void tellsThatTheSessionIsOver()
    {
        HostWorld world;
        world.manage(world.record());
        world.flows.run(world.session.clearSession());
        const QList<std::function<void()>> actions{[&] { world.host().createCompetition("ar", 5, 30); },
                                                   [&] { world.host().startAutoCompetition("عام", "متوسط"); },
                                                   [&] { world.host().endCompetitionQuestion(); },
                                                   [&] { world.host().finishCompetition(); }};
        for (const auto &act : actions) {
            // Replaces the list instead of adding to it, as an act that asks nothing would leave
            // its answer over for the next one.
            world.dialogs.answers["ConfirmDialog"] = {QVariant(true)};
            act();
            QCOMPARE(world.host().errorText(), world.texts.text("rooms.session_expired"));
        }
    }

    // When the service can't be asked whether a quiz is running, no new one is offered.
    void theServiceIsAway()
    {
        HostWorld world;
        world.isServiceAway = true;
        world.manage();
        QCOMPARE(world.host().step(), QuizHost::Unreachable);
        world.isServiceAway = false;
        // Asks again at the user's wish. Once it is certain that there is no quiz, he may create
        // one.
        world.host().refreshCompetitionPanel();
        QCOMPARE(world.host().step(), QuizHost::Creating);
        world.replies["create"] = {
            {"success", false}, {"error", "already_running"}, {"message", "توجد مسابقة في هذه الغرفة"}};
        world.host().createCompetition("ar", 5, 30);
        // The service gives its reason in words, and these are shown as they are instead of a
        // general text.
        QCOMPARE(world.host().errorText(), "توجد مسابقة في هذه الغرفة");
    }
};

QTEST_GUILESS_MAIN(QuizHostTest)
#include "test_quiz_host.moc"
