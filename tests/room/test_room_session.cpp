/*
 * Takes a user through the life of a stay in a room: joining, losing the connection, coming back,
 * leaving. A test builds a RoomWorld, whose media rooms, HTTP answers and clock are scripted, so
 * time passes when the test advances the clock. Requests are answered from world.replies through
 * world.http.answer, and the test plays the media server with admit, refuse, becomeReconnecting
 * and the like. What the session did is then read from world.joins, world.calls, world.rooms.made
 * and the number of running timers. The worlds are separate, but the assets folder is shared and
 * has to be set first.
 */
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>

#include <random>

#ifdef __GLIBC__
#include <malloc.h>
#endif

using namespace std::chrono_literals;
using State = RoomConnectionState;

// The data tables have columns of seconds, and QTest::addColumn takes only types that Qt's
// meta-type system knows.
Q_DECLARE_METATYPE(std::chrono::seconds)

namespace {

// The other people in the room. The user himself is world.self, who shows up as Layla in the
// expected lists.
const MediaParticipant ali{.identity = "user_2_77", .name = "Ali"};
const MediaParticipant omar{.identity = "user_3_77", .name = "Omar"};
const MediaParticipant sara{.identity = "user_4_77", .name = "Sara"};

// The answer to a request for a room token, which is valid for `life`.
QJsonObject grant(const RoomWorld &world, std::chrono::seconds life, const QString &id = "t1")
{
    // The expiry is in whole seconds and counts from the world's clock, not from the real one, so
    // advancing that clock brings it nearer. A life of 2h puts it 7200 seconds ahead.
    const QJsonObject claims{{"exp", world.clock.msSinceEpoch() / 1000 + qint64(life.count())}, {"jti", id}};
    // Only the middle one of the three parts carries the claims, in the URL-safe form of Base64
    // that JSON Web Tokens use. The last part is no real signature, so a token made here can't be
    // used where signatures are checked.
    const QByteArray payload = encodeJson(claims).toBase64(QByteArray::Base64UrlEncoding);
    return {{"token", "e30." + QString(payload) + ".s"}, {"identity", world.self.identity}, {"tp", roles::member}};
}

// The names of those in the participant list, sorted, so that a test doesn't depend on the order
// of the rows. Expected lists have to be in alphabetical order as well.
QStringList names(const RoomWorld &world)
{
    QStringList list;
    const Participants &people = *world.room.participants();
    for (int row = 0; row < people.rowCount(); ++row)
        list << people.data(people.index(row), Participants::Participant).value<ParticipantView>().name;
    list.sort();
    return list;
}

// The media server refuses connections for that long.
void refuseEntry(RoomWorld &world, std::chrono::seconds time,
                 const Failure &reason = {.kind = Failure::Unavailable, .status = 503})
{
    // Goes in steps of one second, because the session may open a new media room at any of them,
    // and that one has to be refused soon. One big step would leave it without an answer until
    // some time limit ran out. Between two tries the last room may be deleted, hence the check for
    // null.
    for (; time > 0s; time -= 1s) {
        world.clock.advance(1s);
        if (world.rooms.last() && world.media().state() == MediaRoom::Connecting)
            world.media().refuse(reason);
    }
}

// Always 0 where the system doesn't tell.
qsizetype bytesInUse()
{
#ifdef __GLIBC__
    // The number of bytes that glibc's allocator has handed out and not got back.
    return qsizetype(mallinfo2().uordblks);
#else
    // Both readings are then 0, so the growth is 0 and the check of the memory passes without
    // telling anything.
    return 0;
#endif
}

} // namespace

// Qt Test runs the private slots as tests. A slot that ends in _data fills a table, and the slot
// of the same name without that ending runs once for each row and reads it with QFETCH.
class RoomSessionTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // Runs once, before the first test, as the folder belongs to the whole program and not to one
    // RoomWorld.
    void initTestCase() { assets::setFolder(places::assets()); }

    void entersAndLeaves()
    {
        RoomWorld world;
        QVERIFY(!world.room.isInRoom());
        QCOMPARE(world.room.chatTemplate()->chatTemplateId(), 1);
        world.connectToRoom();
        QCOMPARE(world.room.connectionState(), State::Connecting);
        QVERIFY(world.traces.details.contains("1 device(s)"));
        world.media().admit(world.self, {ali});
        // An attempt to enter adds one entry here: true once the media server has let him in,
        // false when it fails or is cut short. Comparing the whole list also shows that nothing
        // was reported twice.
        QCOMPARE(world.joins, QList<bool>{true});
        QCOMPARE(world.room.connectionState(), State::Connected);
        QCOMPARE(names(world), (QStringList{"Ali", "Layla"}));
        QVERIFY(world.isScreenAwake);
        QCOMPARE(world.sent("floor").value(0)["avatar"], "https://tavu.example/avtr/uploads/avatar_1.png");

        world.room.leaveRoom();
        QCOMPARE(world.room.connectionState(), State::Disconnected);
        QCOMPARE(names(world), QStringList());
        QCOMPARE(world.room.roomNumber(), 0);
        // The world holds weak pointers to the media rooms, so null means that the room was
        // deleted and not just closed.
        QVERIFY(!world.rooms.last());
        QVERIFY(!world.isScreenAwake);
    }

    // The first two rows fail on the service's reply to the request for a token, the other two
    // only at the media server. An empty mediaError means that the media server says nothing.
    void aRefusalSaysWhy_data()
    {
        QTest::addColumn<QJsonObject>("reply");
        QTest::addColumn<QString>("mediaError");
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("step");
        const QJsonObject granted{{"token", "a.b.c"}, {"identity", "user_7_77"}};
        QTest::newRow("full") << QJsonObject{{"error", "room_full"}, {"message", "The room is full"}} << ""
                              << "W1105" << "W1105 token_failed";
        QTest::newRow("unreadable") << QJsonObject{{"token", 5}} << "" << "W1050" << "W1050 connect_exception";
        // The address in this message carries a token, so that the check of the traces in the test
        // has something to find if the message were written there whole.
        QTest::newRow("bad token") << granted << "401 Unauthorized at wss://media/rtc?access_token=secret" << "W1014"
                                   << "W1014 livekit_connect_failed";
        QTest::newRow("silent") << granted << "" << "W1011" << "W1011 livekit_connect_failed";
    }
    void aRefusalSaysWhy()
    {
        QFETCH(QJsonObject, reply);
        QFETCH(QString, mediaError);
        RoomWorld world;
        world.replies["generate_token"] = reply;
        world.connectToRoom();
        // Three cases: the media server refuses with a message, or the reply has already ended the
        // attempt, or nothing has happened yet. Only in the last one, the row "silent", is time
        // needed, until the session gives up waiting by itself.
        if (!mediaError.isEmpty())
            world.media().refuse({.kind = Failure::SessionEnded, .message = mediaError});
        else if (world.joins.isEmpty())
            world.clock.advance(25s);
        QCOMPARE(world.joins, QList<bool>{false});
        QCOMPARE(world.room.connectionState(), State::Disconnected);
        // QTEST compares with the column of that name in the current row.
        QTEST(world.room.lastConnectErrorCode(), "code");
        QTEST(world.traces.steps.last(), "step");
        QVERIFY(!world.room.errorText().isEmpty());
        QVERIFY(!world.traces.details.join(u' ').contains("secret"));
        // The media server may have let him in all the same, so the service is told that he isn't in the room.
        QCOMPARE(world.calls.contains("disconnect"), !world.rooms.made.isEmpty());
    }

    void aSignedOutUserIsAskedToSignIn()
    {
        constexpr bool isSignedIn = false;
        RoomWorld world(isSignedIn);
        world.connectToRoom();
        QCOMPARE(world.joins, QList<bool>{false});
        QCOMPARE(world.room.lastConnectErrorCode(), "W1001");
        // The attempt has to end before the service is asked for a token.
        QVERIFY(!world.calls.contains("generate_token"));
    }

    // Each attempt to enter a room ends the one before, and waits until that one's media room is closed.
    void onlyTheLatestJoinCounts()
    {
        RoomWorld world;
        world.connectToRoom(77);
        // A weak pointer, because this room gets deleted during the test, and the test wants to
        // see when.
        const QPointer<ScriptedMediaRoom> first = world.rooms.last();
        // Keeps the first media room from reporting that it is closed until answerLeave is called.
        // This holds the second attempt at the point where it waits.
        first->answersLeave = false;
        world.connectToRoom(78);
        // The first attempt is reported as failed at once, although its media room is still open.
        // The second one has no result yet, and the count of media rooms below shows that it
        // hasn't opened its own.
        QCOMPARE(world.joins, QList<bool>{false});
        QCOMPARE(world.traces.steps.last(), "W1003 connect_superseded_after_token");
        QCOMPARE(world.rooms.made.size(), 1);
        first->answerLeave();
        QVERIFY(!first);
        world.media().admit(world.self);
        QCOMPARE(world.joins, (QList<bool>{false, true}));
        QCOMPARE(world.room.roomNumber(), 78);

        // When the old media room doesn't report that it is closed, the new attempt waits only a moment.
        world.media().answersLeave = false;
        world.connectToRoom(79);
        // Still the rooms for 77 and 78. The third one, for 79, comes only when the wait is over,
        // within the three seconds that follow.
        QCOMPARE(world.rooms.made.size(), 2);
        world.clock.advance(3s);
        world.media().admit(world.self);
        QCOMPARE(world.room.roomNumber(), 79);
    }

    void leavingEndsAJoinAtEachOfItsSteps()
    {
        RoomWorld world;
        // Without an answer function a request stays open, which stops the join at its first step.
        // The function is kept for the second half, where the token does come and the join stops
        // at the media room.
        const auto answer = std::exchange(world.http.answer, nullptr); // the token never comes
        world.connectToRoom();
        QCOMPARE(world.room.connectionState(), State::Connecting);
        world.room.leaveRoom();
        QCOMPARE(world.joins, QList<bool>{false});

        world.http.answer = answer;
        world.connectToRoom();
        const QPointer<ScriptedMediaRoom> media = world.rooms.last();
        world.room.leaveRoom();
        QVERIFY(!media);
        QCOMPARE(world.joins, (QList<bool>{false, false}));
        QCOMPARE(world.room.connectionState(), State::Disconnected);
        // Neither of the two joins may leave a time limit running.
        QCOMPARE(world.clock.timers(), 0);
    }

    // The others see him leave first. Then the service is told, with a time limit of its own.
    void leavesInOrder()
    {
        // Sends a message at the last moment. That it arrives shows that features hear of the
        // leaving while messages can still go out.
        struct Farewell : RoomFeature {
            explicit Farewell(RoomController &room) : room(room) {}
            void leaving() override { room.session().messages().send({{"type", "poll_vote"}}); }
            void wentToBackground() override { isSeen = false; }
            void returned() override { isSeen = true; }
            bool isSeen = true;
            RoomController &room;
        };
        RoomWorld world;
        Farewell feature(world.room);
        world.room.addFeature(feature);
        world.replies["generate_token"] = grant(world, 6h, "t1");
        world.replies["floor"] = {{"speakers", QJsonArray{world.self.identity}}};
        ScriptedMediaRoom &media = world.enter();
        media.answersLeave = false;
        world.room.enterBackground();
        QVERIFY(!feature.isSeen);
        world.room.resumeForeground();
        QVERIFY(feature.isSeen);
        world.clock.advance(12s + 900ms);
        // Drops the calls made while entering and staying, so that the list compared below holds
        // the farewell alone.
        world.calls.clear();

        world.room.exitRoom();
        QCOMPARE(world.sent("poll_vote").size(), 1);
        QVERIFY(media.isLeaving);
        // For the user the stay is over at once, while the media room is still closing. The
        // service hears nothing until that room has answered.
        QCOMPARE(world.room.connectionState(), State::Disconnected);
        QCOMPARE(world.calls, QStringList());
        media.answerLeave();
        QCOMPARE(world.calls,
                 (QStringList{"floor", "disconnect", "update_registered_name_stats", "update_user_stats"}));
        // The requests weren't cleared, so the last four are those of the four calls above, in the
        // same order: reports[1] is "disconnect" and reports[3] is "update_user_stats".
        const QList<HttpRequest> reports = world.http.requests.last(4);
        const QJsonObject stay{{"session_token", "session"}, {"room_number", "77"}, {"token_id", "t1"}};
        QCOMPARE(decodeJson(reports[1].body).toObject(), stay);
        // The stay took 12.9 seconds, and the part of a second is cut off, not rounded up to 13.
        QCOMPARE(decodeJson(reports[3].body)["room_time_seconds"], 12);
    }

    // By its token the service tells this stay from another.
    void tellsWhichConnectionIsOver()
    {
        RoomWorld world;
        world.replies["generate_token"] = grant(world, 2h, "t1");
        world.enter();
        world.replies["generate_token"] = grant(world, 4h, "t2");
        // A token for two hours is renewed after 90 minutes. So at 100 minutes he holds t2, but he
        // entered the media room with t1, and that is the id which the farewell has to name.
        world.clock.advance(100min);
        QVERIFY(world.calls.count("generate_token") > 1);
        world.room.exitRoom();
        for (const HttpRequest &request : std::as_const(world.http.requests)) {
            if (request.address.path().endsWith("/disconnect"))
                QCOMPARE(decodeJson(request.body).toObject()["token_id"], "t1");
        }
        // Without this check a farewell that was never sent would pass, as the loop above would
        // have nothing to compare.
        QVERIFY(world.calls.contains("disconnect"));
    }

    void aServiceThatDoesNotAnswerIsNotWaitedFor()
    {
        RoomWorld world;
        world.enter();
        world.clock.advance(5s);
        // From here on no request is answered, neither those of the farewell nor the one for a
        // token to room 78. Ten minutes have to be enough for all of them to be given up, timers
        // included.
        world.http.answer = nullptr;
        world.room.leaveRoom();
        world.connectToRoom(78);
        world.clock.advance(10min);
        QCOMPARE(world.clock.timers(), 0);
        // This ending fits "update_user_stats" but not "update_registered_name_stats", which
        // belongs to the same farewell.
        const auto countsTime = [](const HttpRequest &each) { return each.address.path().endsWith("user_stats"); };
        const QList<HttpRequest> &sent = world.http.requests;
        QCOMPARE(std::count_if(sent.begin(), sent.end(), countsTime), 1); // a second report would count the time twice
    }

    void comesBackByItself()
    {
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter({ali, omar});
        media.becomeReconnecting();
        QCOMPARE(world.room.connectionState(), State::Reconnecting);
        QCOMPARE(world.room.reconnectAttempt(), 1);
        QVERIFY(world.room.isInRoom());
        media.removeParticipant(ali.identity);
        media.addParticipant(sara);
        // While the connection is away the list stays as it was: Ali is still shown and Sara isn't
        // yet. Only after the reconnection is it brought up to date, in one go.
        QCOMPARE(names(world), (QStringList{"Ali", "Layla", "Omar"}));
        // The media engine gets this long to recover by itself. The session may not open a second
        // media room meanwhile, which the count at the end checks.
        world.clock.advance(20s);

        media.becomeReconnected();
        QCOMPARE(world.room.connectionState(), State::Connected);
        QCOMPARE(world.room.reconnectAttempt(), 0);
        QCOMPARE(names(world), (QStringList{"Layla", "Omar", "Sara"}));
        QCOMPARE(world.lines(), QStringList()); // who came and went meanwhile is no news
        QCOMPARE(world.rooms.made.size(), 1);
    }

    // One setting is for lines in the chat, the other one for short notices.
    void tellsWhoComesAndGoesAsTheUserWants()
    {
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter();
        media.addParticipant(ali);
        QCOMPARE(world.lines(), QStringList("Ali joined the room"));
        QVERIFY(!world.notices.isVisible());
        // Until here the world's initial settings applied, with lines on and notices off. Now it
        // is the other way round, so the number of lines has to stay at 1.
        world.settings.setShowJoinLeaveMessages(false);
        world.settings.setShowJoinLeaveNotifications(true);
        media.removeParticipant(ali.identity);
        QCOMPARE(world.lines().size(), 1);
        QVERIFY(world.notices.isVisible());
        QCOMPARE(world.notices.text(), "Ali left the room");
    }

    void comesBackWithAFreshToken()
    {
        RoomWorld world;
        ScriptedMediaRoom &first = world.enter({ali, omar});
        // Set on the first media room, and has to hold for the one that replaces it, where
        // isSoundOn is checked.
        world.room.session().connection().setRoomAudioOff(true);
        first.becomeReconnecting();
        first.addParticipant(sara);
        // The media engine has given up, but the stay goes on: the session keeps him in the room
        // and has to make a new media room itself.
        first.becomeDisconnected(MediaRoom::ConnectionLost);
        QVERIFY(world.room.isInRoom());

        // The service can be reached, so the network isn't to blame. Then the program waits less than eight seconds
        // before it enters the room anew.
        world.replies["generate_token"]["token"] = "d.e.f";
        world.clock.advance(8s);
        ScriptedMediaRoom &second = world.media();
        QVERIFY(&second != &first);
        QCOMPARE(second.token, "d.e.f");
        second.admit(world.self, {omar, sara});
        QCOMPARE(world.room.connectionState(), State::Connected);
        QCOMPARE(names(world), (QStringList{"Layla", "Omar", "Sara"}));
        // Ali left and Sara came during the gap, and the chat mentions neither.
        QCOMPARE(world.lines(), QStringList());
        QVERIFY(!second.isSoundOn);
        // Of the two media rooms the first one is deleted by now.
        QCOMPARE(world.rooms.made.count(nullptr), 1);

        // What comes without a sender doesn't put him out either.
        second.receive({{"type", "admin_notification"}, {"text", "x"}}, "admin_notification");
        QVERIFY(world.room.isInRoom());
    }

    // The user is back soon after the network is, although the media engine and a request for a token may still be
    // waiting for earlier answers.
    void comesBackWithTheNetwork_data()
    {
        QTest::addColumn<bool>("isSilent");
        QTest::addColumn<std::chrono::seconds>("away");
        // Two lengths of absence, each with and without answers, make four rows. addRow formats
        // like printf, so the count is turned into an int to fit %d.
        for (const auto away : {15s, 40s}) {
            QTest::addRow("silent for %d s", int(away.count())) << true << away;
            QTest::addRow("unplugged for %d s", int(away.count())) << false << away;
        }
    }
    void comesBackWithTheNetwork()
    {
        QFETCH(bool, isSilent);
        QFETCH(std::chrono::seconds, away);
        RoomWorld world;
        // The media room stays in this state and is never told that its connection is lost. So it
        // is up to the session to notice that the service answers again and to replace the room.
        world.enter({ali}).becomeReconnecting();
        const auto answer = world.http.answer;
        world.isServiceAway = true;
        // In the silent rows requests hang without any result, so the session can't rely on a
        // failure to tell it that the network is away.
        if (isSilent)
            world.http.answer = nullptr;
        world.clock.advance(away);
        // How many tries were made depends on the row, so the check below asks only for one more
        // than these.
        const auto tries = world.rooms.made.size(); // in vain

        world.isServiceAway = false;
        world.http.answer = answer;
        world.clock.advance(8s);
        QCOMPARE(world.rooms.made.size(), tries + 1);
        world.media().admit(world.self, {ali});
        QCOMPARE(world.room.connectionState(), State::Connected);
    }

    // His address is gone, and the media room doesn't know yet. The service, too, takes him for a new member.
    void movesIntoAnotherNetwork()
    {
        RoomWorld world;
        // The media room reports nothing and still counts as connected. The session has to find
        // out by itself and to begin anew within three seconds.
        world.enter({ali}).isMoved = true;
        const MediaParticipant newcomer{.identity = "user_7_78", .name = "Layla"};
        world.replies["generate_token"]["identity"] = newcomer.identity;
        world.clock.advance(3s);
        QCOMPARE(world.rooms.made.size(), 2);
        QCOMPARE(world.room.connectionState(), State::Reconnecting);
        world.clock.advance(3s); // the service answers again and again, which is no reason to begin again
        QCOMPARE(world.rooms.made.size(), 2);
        world.media().admit(newcomer, {ali});
        QCOMPARE(world.room.connectionState(), State::Connected);
        // He comes back as user_7_78 instead of user_7_77, and must be in the list once, not
        // beside his former self.
        QCOMPARE(names(world), (QStringList{"Ali", "Layla"}));
        QCOMPARE(world.lines(), QStringList());

        // The speakers are given by identity, so he is found among them only if the session has
        // taken over the new one.
        world.replies["floor"] = {{"speakers", QJsonArray{newcomer.identity}}};
        world.clock.advance(3s);
        QVERIFY(world.room.floor()->isSelfSpeaker());
    }

    // When he leaves, nothing that still runs may bring him back into the room.
    void staysAwayWhenHeLeavesMeanwhile()
    {
        RoomWorld world;
        world.enter({ali});
        world.media().becomeReconnecting();
        world.media().becomeDisconnected(MediaRoom::ConnectionLost);
        world.clock.advance(8s);
        // The second media room is still connecting when he leaves. It has to be deleted, and the
        // long wait afterwards must bring no third one.
        QCOMPARE(world.rooms.made.size(), 2);
        world.room.leaveRoom();
        QVERIFY(!world.rooms.last());
        world.clock.advance(10min);
        QCOMPARE(world.rooms.made.size(), 2);
        QCOMPARE(world.clock.timers(), 0);
    }

    // The session has to be still trying at `earliest` and to have given up by `latest`. The range
    // leaves room for the pauses between tries.
    void givesUpInTheEnd_data()
    {
        QTest::addColumn<bool>("isServiceAway");
        QTest::addColumn<std::chrono::seconds>("earliest");
        QTest::addColumn<std::chrono::seconds>("latest");
        QTest::addColumn<QString>("reason");
        QTest::newRow("no network") << true << 240s << 390s << "error.internet_issue";
        QTest::newRow("no token") << false << 300s << 420s << "error.token_failed";
    }
    void givesUpInTheEnd()
    {
        QFETCH(bool, isServiceAway);
        QFETCH(std::chrono::seconds, earliest);
        QFETCH(std::chrono::seconds, latest);
        RoomWorld world;
        world.enter({ali});
        int tries = 0; // the highest number that the banner has shown
        // The number is watched all the time, since it may be back at 0 when the test looks at the
        // end.
        connect(&world.room, &RoomController::changed, this,
                [&] { tries = std::max(tries, world.room.reconnectAttempt()); });
        world.isServiceAway = isServiceAway;
        world.replies["generate_token"] = {{"error", "server_error"}};
        world.media().becomeReconnecting();
        world.media().becomeDisconnected(MediaRoom::ConnectionLost);
        // Without a network the media server can't be reached either. Otherwise it rejects the old
        // token, and the service's error reply keeps him from getting a new one.
        const Failure refusal = isServiceAway ? Failure{Failure::Offline} : Failure{Failure::SessionEnded, 401};
        refuseEntry(world, earliest, refusal);
        RoomWorld::settle();
        QCOMPARE(world.room.connectionState(), State::Reconnecting);
        // `earliest` has passed already, so only the difference is left: 390 - 240 = 150 seconds
        // in the first row.
        refuseEntry(world, latest - earliest, refusal);
        RoomWorld::settle();
        QCOMPARE(world.room.connectionState(), State::Disconnected);
        QFETCH(QString, reason);
        QCOMPARE(world.room.errorText(),
                 world.texts.text("error.reconnect_failed", {{"reason", world.texts.text(reason)}}));
        QCOMPARE(tries, world.room.mostReconnectAttempts());
        world.clock.advance(1h);
        QCOMPARE(world.clock.timers(), 0);
    }

    void comesBackWhenTheServerHasStartedAgain()
    {
        RoomWorld world;
        world.enter({ali});
        world.media().becomeReconnecting();
        world.media().becomeDisconnected(MediaRoom::ConnectionLost);
        refuseEntry(world, 200s);
        QCOMPARE(world.room.reconnectAttempt(), 0); // "attempt 1 of 3" for minutes would be no help
        // Stops as soon as the next try has opened a media room, before its time limit can run
        // out. Thirty seconds are the longest pause that the test allows between two tries.
        for (int second = 0; !world.rooms.last() && second < 30; ++second)
            world.clock.advance(1s);
        world.media().admit(world.self, {ali});
        QCOMPARE(world.room.connectionState(), State::Connected);
        QCOMPARE(world.calls.count("generate_token"), 2); // all tries use the same token
    }

    void blamesOnlyTheServerWhenThatIsAway_data()
    {
        QTest::addColumn<bool>("givesTokens");
        QTest::newRow("the media server refuses") << true;
        QTest::newRow("the service drops the question for a token") << false;
    }
    void blamesOnlyTheServerWhenThatIsAway()
    {
        QFETCH(bool, givesTokens);
        RoomWorld world;
        // The copy in `others` is made before the new function is assigned, so it is the former
        // one. Asking world.http.answer inside would make the function call itself.
        world.http.answer = [&, others = world.http.answer](const HttpRequest &request) {
            // joins has one entry once he has entered, so the first token is granted and only
            // later requests for one are dropped. Other calls are still answered, which shows that
            // the network works.
            const bool isDropped =
                !givesTokens && world.joins.size() == 1 && request.address.path().endsWith("generate_token");
            return isDropped ? ScriptedHttp::fail(Failure::Offline) : others(request);
        };
        world.enter({ali});
        world.media().becomeReconnecting();
        world.media().becomeDisconnected(MediaRoom::ConnectionLost);
        refuseEntry(world, 6min);
        RoomWorld::settle();
        QVERIFY(!world.room.isInRoom());
        QVERIFY(world.room.errorText().endsWith(world.texts.text("error.server_unavailable")));
    }

    void theServersWordIsFinal_data()
    {
        QTest::addColumn<MediaRoom::End>("reason");
        QTest::addColumn<bool>("isReconnecting");
        QTest::addColumn<bool>("isFinal");
        for (const bool isReconnecting : {false, true}) {
            const char *when = isReconnecting ? "while reconnecting" : "connected";
            QTest::addRow("joined elsewhere, %s", when) << MediaRoom::JoinedElsewhere << isReconnecting << true;
            QTest::addRow("removed, %s", when) << MediaRoom::Removed << isReconnecting << true;
            QTest::addRow("closed, %s", when) << MediaRoom::RoomClosed << isReconnecting << true;
            // The only reason that depends on the moment: it ends the stay of someone connected,
            // but not of someone who is reconnecting already. So seven of the eight rows are
            // final.
            QTest::addRow("stopped, %s", when) << MediaRoom::ServerStopped << isReconnecting << !isReconnecting;
        }
    }
    void theServersWordIsFinal()
    {
        QFETCH(MediaRoom::End, reason);
        QFETCH(bool, isReconnecting);
        QFETCH(bool, isFinal);
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter();
        if (isReconnecting)
            media.becomeReconnecting();
        media.becomeDisconnected(reason);
        RoomWorld::settle();
        QCOMPARE(world.room.isInRoom(), !isFinal);
        QCOMPARE(world.room.errorText().isEmpty(), !isFinal); // whoever is put out is told why
    }

    // The rows fit one rule: the token is renewed 30 minutes before it ends, but not before half
    // its life is over. Two hours give 120 - 30 = 90 minutes. For forty minutes that would be 10,
    // so half, 20, applies, and a minute gives 30 seconds.
    void keepsItsTokenFresh_data()
    {
        QTest::addColumn<std::chrono::seconds>("life");
        QTest::addColumn<std::chrono::seconds>("refreshed");
        // A value must have the very type of its column, so hours and minutes are turned into
        // seconds first.
        QTest::newRow("two hours") << std::chrono::seconds(2h) << std::chrono::seconds(90min);
        QTest::newRow("forty minutes") << std::chrono::seconds(40min) << std::chrono::seconds(20min);
        QTest::newRow("a minute") << 60s << 30s;
    }
    void keepsItsTokenFresh()
    {
        QFETCH(std::chrono::seconds, life);
        QFETCH(std::chrono::seconds, refreshed);
        RoomWorld world;
        world.replies["generate_token"] = grant(world, life);
        world.enter();
        world.replies["generate_token"] = grant(world, 24h, "t2");
        // One second before the time there must be no second request, and one second later there
        // must be one. This pins the moment down from both sides.
        world.clock.advance(refreshed - 1s);
        QCOMPARE(world.calls.count("generate_token"), 1);
        world.clock.advance(1s);
        QCOMPARE(world.calls.count("generate_token"), 2);
        QCOMPARE(tokenIdFromRoomToken(world.room.session().standing().roomToken()), "t2");
        QCOMPARE(world.rooms.made.size(), 1); // a healthy connection is left alone
    }

    // Whatever happens in whatever order, he is in one room at most, and nothing is left behind.
    void endsWellAfterAnything()
    {
        // The seed alone decides what happens, so a failure can be repeated from the seed in its
        // message.
        for (uint seed = 0; seed < 300; ++seed) {
            std::mt19937 chance(seed);
            // A number from 0 to number - 1.
            const auto below = [&](uint number) { return chance() % number; };
            RoomWorld world;
            const auto answer = world.http.answer;
            const int timers = world.clock.timers();

            std::vector<std::function<void()>> events;
            // Puts the event into the list `often` times, which makes it that much likelier to be
            // drawn. The list gets 33 entries, and 9 of them let time pass.
            const auto may = [&](int often, const std::function<void()> &event) {
                events.insert(events.end(), often, event);
            };
            using Act = std::function<void(ScriptedMediaRoom &)>;
            // Looks at the state when the event is drawn, not now, and does nothing if it doesn't
            // fit. `act` is copied, as the reference may be to a temporary that is gone by then.
            const auto when = [&](MediaRoom::State state, const Act &act) {
                return [&world, state, act] {
                    if (ScriptedMediaRoom *media = world.rooms.last(); media && media->state() == state)
                        act(*media);
                };
            };
            const Act admit = [&](auto &media) { media.admit(world.self, {below(2) ? ali : omar}); };
            const Act refuse = [&](auto &media) { media.refuse({.kind = Failure::Offline}); };
            // The cast checks nothing, so 0 to 4 all have to be values of MediaRoom::End.
            const Act end = [&](auto &media) { media.becomeDisconnected(MediaRoom::End(below(5))); };
            const Act kick = [&](auto &media) {
                media.receive({{"type", "floor_control"}, {"action", "KICK"}, {"target", world.self.identity}});
            };
            may(2, [&] { world.connectToRoom(77 + below(2)); });
            may(1, [&] { world.room.leaveRoom(); });
            may(5, when(MediaRoom::Connecting, admit));
            may(1, when(MediaRoom::Connecting, refuse));
            may(5, when(MediaRoom::Connected, [](auto &media) { media.becomeReconnecting(); }));
            // Half of the time the room won't report that it is closed, so a later join has to go
            // on without its answer.
            may(1, when(MediaRoom::Connected, [&](auto &media) { media.answersLeave = below(2); }));
            may(1, when(MediaRoom::Connected, kick));
            may(1, when(MediaRoom::Connected, end));
            may(1, when(MediaRoom::Reconnecting, [](auto &media) { media.becomeReconnected(); }));
            may(1, when(MediaRoom::Reconnecting, end));
            may(9, [&] { world.clock.advance(std::chrono::milliseconds(below(20'000))); });
            may(3, [&] { RoomWorld::settle(); });
            may(1, [&] { world.isServiceAway = below(3) == 0; });
            may(1, [&] { world.http.answer = below(5) ? answer : nullptr; });

            for (int step = 0; step < 200; ++step) {
                events[below(uint(events.size()))]();
                const auto &rooms = world.rooms.made;
                // Rooms that are deleted or disconnected don't count. Those which are connecting
                // or reconnecting do, so an old one must be out of the way before the next begins.
                const auto present = std::count_if(rooms.begin(), rooms.end(), [](const auto &media) {
                    return media && media->state() != MediaRoom::Disconnected;
                });
                QVERIFY2(present <= 1, qPrintable(QString("seed %1, step %2").arg(seed).arg(step)));
            }
            // Requests are answered again, and the hour lets whatever is still waiting run out,
            // before the world is compared with its beginning.
            world.http.answer = answer;
            world.room.leaveRoom();
            world.clock.advance(1h);
            const bool isOver = world.room.connectionState() == State::Disconnected && !world.isScreenAwake;
            // The timers are compared with their number at the start, and all media rooms ever
            // made have to be deleted. If none was made, both counts are 0.
            const bool isClean =
                world.clock.timers() == timers && world.rooms.made.count(nullptr) == world.rooms.made.size();
            QVERIFY2(isOver && isClean, qPrintable(QString("seed %1").arg(seed)));
        }
    }

    // Whatever belongs to a stay is deleted with it.
    void leavesNothingBehind()
    {
        RoomWorld world;
        const int timers = world.clock.timers();
        qsizetype used = 0;
        for (int stay = 0; stay < 1000; ++stay) {
            world.enter({ali});
            world.clock.advance(100ms);
            world.room.leaveRoom();
            // Taking the entry out also keeps the list from growing, which would look like lost
            // memory.
            QVERIFY(world.joins.takeFirst() && !world.rooms.last());
            world.forgetRecords();
            // By now, whatever is allocated once and then kept should be there, so it doesn't
            // count as growth. 899 stays follow, so the limit allows about 66 bytes for each.
            if (stay == 100)
                used = bytesInUse();
        }
        QCOMPARE(world.clock.timers(), timers);
        const qsizetype grown = bytesInUse() - used;
        // The allocator still counts some freed memory. But one small object that each stay leaves behind would be more
        // than this.
        QVERIFY2(grown < 60'000, qPrintable(QString("%1 more bytes in use").arg(grown)));
    }
};

// Needs no display, as it makes a QCoreApplication. The class is declared in a .cpp file, so the
// output of moc has to be included below it.
QTEST_GUILESS_MAIN(RoomSessionTest)
#include "test_room_session.moc"
