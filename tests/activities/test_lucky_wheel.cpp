// The lucky wheel: when it opens, what a spin brings, and what the room is told. Also the hints for somebody who has
// just entered.
#include "activities/LuckyWheel.h"
#include "activities/WheelPainters.h"
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QPainter>
#include <QTest>

using namespace std::chrono_literals;

// The service is a table of replies and time is a clock moved by hand, so a test can go to the
// exact second at which something is due. The world fills the table and enters the room; from then
// on the hints and the wheel act by themselves as the clock advances. The wheel asks for its
// status, opens as a dialog or waits as a card, and takes a spin through the phases Asking and
// Turning to Won or Lost, or back to Idle when it fails. What the room learns is read from the
// sent messages and the chat lines.
struct WheelWorld : RoomWorld {
    explicit WheelWorld(const QJsonObject &status = {{"can_spin", true}, {"room_auto_show_minutes", 2}},
                        const QJsonObject &challenge = {})
    {
        // The replies have to be there before enter(), after which the program may ask for them.
        offer(status);
        replies["room_hint"] = challenge;
        replies["spin"] = {{"success", true}, {"prize_points", 12.9}, {"rotation_degrees", 1000}};
        enter({{.identity = "user_2_77", .name = "Ali"}});
    }

    void offer(QJsonObject status)
    {
        // The status is a copy, so the two entries added here don't reach the caller's object.
        // They make the reply a valid one, and a test names only what matters to it.
        status.insert("success", true);
        status.insert("enabled", true);
        replies["status"] = status;
    }
    // Takes a spin to its end: the clock moves on by the whole turn, so the phase is already Won
    // or Lost after a good answer.
    void spin()
    {
        wheel.spin();
        clock.advance(std::chrono::milliseconds(LuckyWheel::turnDuration()));
    }
    // Counts the requests that were sent, including those that got no answer.
    qsizetype spins() const { return calls.count("spin"); }

    // The wheel takes the hints, so they have to be declared before it.
    EntryHints hints{ui, api, room};
    LuckyWheel wheel{ui, api, sounds, room, hints};
};

class LuckyWheelTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void comesByItself_data()
    {
        QTest::addColumn<QJsonObject>("status");
        QTest::addColumn<bool>("comes");
        QTest::newRow("to spin") << QJsonObject{{"can_spin", true}} << true;
        // A guest has no can_spin in his status, yet the wheel comes, because he can sign in
        // there.
        QTest::newRow("to sign in") << QJsonObject{{"is_guest", true}} << true;
        QTest::newRow("nothing to do there") << QJsonObject{{"can_spin", false}} << false;
        QTest::newRow("not by itself") << QJsonObject{{"can_spin", true}, {"room_auto_show_enabled", false}} << false;
    }
    void comesByItself()
    {
        QFETCH(QJsonObject, status);
        QFETCH(bool, comes);
        // The fraction is dropped, so the wheel is due after 2 minutes and not after 174 seconds.
        // The steps below add up to 10, 25, 119 and 120 seconds: the hint is there at 10 and gone
        // at 25, and the wheel opens at 120 but not at 119.
        status["room_auto_show_minutes"] = 2.9;
        WheelWorld world(status);
        world.clock.advance(10s);
        QCOMPARE(world.hints.luckyWheel()->isShown(), comes);
        world.clock.advance(15s);
        QVERIFY(!world.hints.luckyWheel()->isShown());
        world.clock.advance(94s);
        QCOMPARE(world.dialogs.shown, QStringList());
        world.clock.advance(1s);
        QCOMPARE(world.dialogs.shown, comes ? QStringList{"LuckyWheelPanel"} : QStringList());
    }

    void interruptsNobody_data()
    {
        QTest::addColumn<bool>("isCalled"); // whether he clicks the card that tells of the waiting wheel
        QTest::newRow("free") << false;
        QTest::newRow("called") << true;
    }
    void interruptsNobody()
    {
        QFETCH(const bool, isCalled);
        WheelWorld world;
        bool isBusy = true;
        world.dialogs.hasToAnswer = [&] { return isBusy; };
        // The wheel was due after 2 minutes. However long he is busy, it waits as a single card.
        world.clock.advance(10min);
        QCOMPARE(world.dialogs.shown, QStringList());
        QCOMPARE(world.dialogs.waiting().size(), 1);
        // In the first case the wheel opens although isBusy stays true, since he has asked for it.
        // In the other it opens by itself as soon as he is free.
        if (isCalled)
            world.dialogs.call(world.dialogs.waiting()[0].toMap()["id"].toInt());
        else
            isBusy = false;
        world.clock.advance(1s);
        QVERIFY(world.dialogs.waiting().isEmpty());
        QCOMPARE(world.dialogs.shown, QStringList{"LuckyWheelPanel"});
        QCOMPARE(world.dialogs.latest["focus"], isCalled); // a wheel that he hasn't called leaves him the keyboard
    }

    // The user may open something while the service is asked.
    void opensOverNothingThatCameBefore()
    {
        WheelWorld world;
        const Eventual<> late;
        // The wheel asks the service when it is due, and that answer now hangs until late.set().
        // He becomes busy in between, so the wheel has to check once more when the answer comes,
        // and not just before it asks.
        world.http.arrival = late;
        world.clock.advance(2min);
        bool isBusy = true;
        world.dialogs.hasToAnswer = [&] { return isBusy; };
        late.set();
        world.clock.advance(1min);
        QCOMPARE(world.dialogs.shown, QStringList());
        isBusy = false;
        world.clock.advance(1s);
        QCOMPARE(world.dialogs.shown, QStringList{"LuckyWheelPanel"});
    }

    // The wheel has no other door, so it isn't given up.
    void waitsForTheService()
    {
        WheelWorld world;
        // The outage covers the moment at which the wheel is due. It must ask again by itself
        // within the two minutes after the service is back.
        world.isServiceAway = true;
        world.clock.advance(3min);
        QCOMPARE(world.dialogs.shown, QStringList());
        world.isServiceAway = false;
        world.clock.advance(2min);
        QCOMPARE(world.dialogs.shown, QStringList{"LuckyWheelPanel"});
    }

    void givesWayToAQuestionUntilItIsSpun()
    {
        WheelWorld world;
        bool isAsked = false;
        world.dialogs.isAsked = [&] { return isAsked; };
        world.clock.advance(2min);
        QCOMPARE(world.dialogs.open, QStringList{"LuckyWheelPanel"});
        // A question that comes up while the wheel is open closes it, and the wheel goes back to
        // waiting as a card.
        isAsked = true;
        world.clock.advance(30s);
        QCOMPARE(world.dialogs.open, QStringList());
        QCOMPARE(world.dialogs.waiting().size(), 1);
        isAsked = false;
        world.clock.advance(1s);
        QCOMPARE(world.dialogs.open, QStringList{"LuckyWheelPanel"});
        // From the spin on, the same question no longer closes the wheel, so he gets to see his
        // result. The 30 seconds are longer than the turn, so the phase has reached Won.
        world.wheel.spin();
        isAsked = true;
        world.clock.advance(30s);
        QCOMPARE(world.dialogs.open, QStringList{"LuckyWheelPanel"});
        QCOMPARE(world.wheel.phase(), LuckyWheel::Won);
    }

    void waitsForADayAtMost()
    {
        const auto minutes = [](const QJsonObject &reply) {
            return int(LuckyWheelStatus(reply).autoShowAfter.count());
        };
        // Without a number the wheel waits 15 minutes. Given numbers are kept between 1 minute and
        // a day: 0 becomes 1, and 5000 becomes 1440, which is 24 * 60.
        QCOMPARE(minutes({}), 15);
        QCOMPARE(minutes({{"room_auto_show_minutes", 0}}), 1);
        QCOMPARE(minutes({{"room_auto_show_minutes", 5000}}), 1440);
    }

    void tellsTheRoomOfAWin()
    {
        WheelWorld world;
        world.clock.advance(2min);
        world.wheel.spin();
        // A second call during the spin does nothing, and neither does the one after the win
        // below. That is why a single request and a single message are counted.
        world.wheel.spin();
        QCOMPARE(world.wheel.phase(), LuckyWheel::Turning);
        QCOMPARE(world.sent("lucky_wheel_win").size(), 0); // the room is told only after the user has seen the result
        world.clock.advance(6s);
        QCOMPARE(world.wheel.phase(), LuckyWheel::Won);
        world.spin();
        QCOMPARE(world.spins(), 1);
        QCOMPARE(world.sent("lucky_wheel_win").size(), 1);
        // The service gave 12.9 points; the fraction is dropped, both in the message and in the
        // user's own chat row.
        QCOMPARE(world.sent("lucky_wheel_win").last()["prizePoints"], 12);
        const ChatMessage &row = world.room.chatLog()->chatMessages().constLast();
        QCOMPARE(row.senderLabel, "Layla");
        QCOMPARE(row.text, "12");
    }

    // He wins nothing without points, and without a `success` that is true.
    void losesWithoutAPrize()
    {
        for (const QJsonObject &reply :
             {QJsonObject{{"success", true}}, QJsonObject{{"success", "true"}, {"prize_points", 5}}}) {
            WheelWorld world;
            world.replies["spin"] = reply;
            world.clock.advance(2min);
            world.spin();
            QCOMPARE(world.wheel.phase(), LuckyWheel::Lost);
            QCOMPARE(world.sent("lucky_wheel_win").size(), 0);
        }
    }

    void tellsWhyHeMayNotSpin_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<QString>("told");
        QTest::newRow("its own words") << 403 << QByteArray(R"({"error": "closed", "message": "Not on Fridays"})")
                                       << "Not on Fridays";
        QTest::newRow("only a code") << 409 << QByteArray(R"({"error": "closed"})") << "lucky_wheel.no_spin_now";
        QTest::newRow("signed out") << 401 << QByteArray(R"({"error": "invalid_session"})") << "rooms.session_expired";
        QTest::newRow("too often") << 429 << QByteArray(R"({"error": "rate_limited"})") << "error.rate_limited";
        // After an unreadable answer the program asks for the wheel's state, which says that no spin is left.
        QTest::newRow("somebody's page") << 403 << QByteArray("<html>") << "lucky_wheel.no_spin_left";
    }
    void tellsWhyHeMayNotSpin()
    {
        QFETCH(const int, status);
        QFETCH(const QByteArray, body);
        QFETCH(const QString, told);
        WheelWorld world;
        world.clock.advance(2min);
        // Changed only after the wheel has fetched its first status, so a spin is still tried. The
        // new state comes to light when the program asks again.
        world.offer({{"can_spin", false}});
        // The former handler is copied into the lambda before the assignment replaces it. Calling
        // world.http.answer from inside would call the lambda itself without end. Requests other
        // than the spin, such as the one for the status, still get their usual replies.
        world.http.answer = [&, usual = world.http.answer](const HttpRequest &request) {
            return request.address.path().endsWith("/spin") ? HttpReply{.status = status, .body = body}
                                                            : usual(request);
        };
        world.spin();
        QCOMPARE(world.wheel.phase(), LuckyWheel::Idle);
        // The service's own words go through text() as well, so the first row relies on an unknown
        // key coming back unchanged.
        QCOMPARE(world.wheel.notice(), world.texts.text(told));
    }

    // A spin without an answer may have counted. So it isn't called lost, and no second one is sent.
    void asksWhetherASpinWithoutAnAnswerCounted()
    {
        WheelWorld world;
        world.clock.advance(2min);
        world.isServiceAway = true;
        world.spin();
        QCOMPARE(world.spins(), 1);
        QCOMPARE(world.wheel.phase(), LuckyWheel::Idle);
        QCOMPARE(world.wheel.notice(), world.texts.text("lucky_wheel.no_connection"));
        // With the outcome of the first spin open, pressing again doesn't send another. The count
        // stays at 1 also when time passes.
        world.spin();
        world.clock.advance(2min);
        QCOMPARE(world.spins(), 1);
        QCOMPARE(world.wheel.phase(), LuckyWheel::Idle);

        world.isServiceAway = false;
        world.offer({{"can_spin", false}});
        // Now the service can be reached, and this press brings its state instead of a new spin:
        // none is left, so the first one must have counted.
        world.spin();
        QCOMPARE(world.spins(), 1);
        QCOMPARE(world.wheel.notice(), world.texts.text("lucky_wheel.no_spin_left"));
        QVERIFY(!world.wheel.status().canSpin);
    }

    void holdsNobodyWithoutANetwork()
    {
        WheelWorld world;
        world.clock.advance(2min);
        world.http.arrival = Eventual<>(); // never
        // An attempt is given up after 10 seconds and leaves the wheel usable. The second round is
        // Asking too but sends no spin, because the first may have counted, so the number of spins
        // stays at 1.
        for (int i = 0; i < 2; ++i) {
            world.wheel.spin();
            QCOMPARE(world.wheel.phase(), LuckyWheel::Asking);
            world.clock.advance(10s);
            QCOMPARE(world.wheel.phase(), LuckyWheel::Idle);
        }
        QCOMPARE(world.spins(), 1);
    }

    void showsWhatOthersWin()
    {
        WheelWorld world;
        const auto win = [&](const QJsonValue &points, const QString &sender) {
            world.media().receive({{"type", "lucky_wheel_win"}, {"winnerName", "Omar"}, {"prizePoints", points}},
                                  "floor_control", sender);
        };
        const qsizetype before = world.lines().size();
        // A win of 0 points and one without a sender leave no line in the chat.
        win(0, "user_2_77");
        win(50, {});
        QCOMPARE(world.lines().size(), before);
        win(12.7, "user_2_77");
        QCOMPARE(world.lines().mid(before), QStringList{"12"});
        // The row has the name of the sender, and not the one in the message.
        QCOMPARE(world.room.chatLog()->chatMessages().constLast().senderLabel, "Ali");
        // With the 12 from before, this makes six wins at the same moment. One more line appears
        // and the other four are left out, so the total is two.
        for (int i = 0; i < 5; ++i)
            win(100, "user_2_77");
        QCOMPARE(world.lines().size(), before + 2); // only two wins of one person are shown in half a minute
    }

    void drawsAWheelWithoutSegments()
    {
        LuckyWheelPainter face;
        face.setSize({260, 260});
        face.setProperty("status", QVariant::fromValue(LuckyWheelStatus(QJsonObject())));
        QImage image(260, 260, QImage::Format_ARGB32_Premultiplied);
        // A new QImage has undefined pixels, so without this the check for transparency would mean
        // nothing.
        image.fill(Qt::transparent);
        QPainter painter(&image);
        face.paint(&painter);
        // The middle of the wheel is drawn even without segments. The second point lies 70 pixels
        // to the left of it, where a segment would be, and stays empty.
        QCOMPARE(image.pixelColor(130, 130), QColor(Qt::white));
        QCOMPARE(image.pixelColor(60, 130).alpha(), 0);
    }

    void hintsAtTheTalkChallenge()
    {
        // A blank title is replaced by the program's own text, and the description loses the
        // spaces around it. The hint comes after 10 seconds and stays for 120: it is still there
        // at 129 seconds and gone at 130.
        WheelWorld world({},
                         {{"success", true}, {"active", true}, {"title", " "}, {"description", " Tell us a story "}});
        const EntryHint &hint = *world.hints.talkChallenge();
        QVERIFY(!hint.isShown());
        world.clock.advance(10s);
        QVERIFY(hint.isShown());
        QCOMPARE(hint.title(), world.texts.text("talk_challenge.entry_title"));
        QCOMPARE(hint.text(), "Tell us a story");
        world.clock.advance(119s);
        QVERIFY(hint.isShown());
        world.clock.advance(1s);
        QVERIFY(!hint.isShown());
    }

    // A hint doesn't disappear before the user could see it. Its text always tells how many minutes are left until the
    // wheel opens.
    void keepsAHintUntilItIsSeen()
    {
        WheelWorld world({{"can_spin", true}, {"room_auto_show_minutes", 5}});
        EntryHint &hint = *world.hints.luckyWheel();
        const auto text = [&](int minutes) { return world.texts.text("lucky_wheel.entry_hint", {{"count", minutes}}); };
        // Set before the hint comes up, so none of its time counts as seen.
        hint.setSeen(false);
        world.clock.advance(2min);
        QVERIFY(hint.isShown());
        hint.setSeen(true);
        // The wheel opens after 5 minutes and 2 have passed, so 3 are left.
        QCOMPARE(hint.text(), text(3));
        // Only the time in which it is seen counts: 14 seconds here and 1 below make the 15 after
        // which the hint goes. The minute between them, unseen, adds nothing.
        world.clock.advance(14s);
        hint.setSeen(false);
        world.clock.advance(1min);
        hint.setSeen(true);
        QVERIFY(hint.isShown());
        world.clock.advance(1s);
        QVERIFY(!hint.isShown());
    }

    void hintsAtNothing_data()
    {
        QTest::addColumn<QJsonObject>("challenge");
        QTest::newRow("none") << QJsonObject{{"success", true}, {"active", false}, {"description", "Tell"}};
        // A title alone isn't enough: a description of mere spaces counts as no text, and the hint
        // stays away.
        QTest::newRow("no text") << QJsonObject{
            {"success", true}, {"active", true}, {"title", "Talk"}, {"description", "  "}};
    }
    void hintsAtNothing()
    {
        QFETCH(QJsonObject, challenge);
        WheelWorld world({}, challenge);
        // One second past the moment at which a hint would have come.
        world.clock.advance(11s);
        QVERIFY(!world.hints.talkChallenge()->isShown());
    }

    void keepsHintsFromWhoIsNoLongerThere()
    {
        WheelWorld world;
        // The connection is lost before the tenth second, so the hint that this world would
        // otherwise show doesn't come.
        world.media().becomeReconnecting();
        world.clock.advance(11s);
        QVERIFY(!world.hints.luckyWheel()->isShown());
    }
};

// Unlike the other tests here, this one paints, so it runs with the application object that
// QTEST_MAIN makes for programs with graphics.
QTEST_MAIN(LuckyWheelTest)
#include "test_lucky_wheel.moc"
