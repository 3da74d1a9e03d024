/*
 * Checks what becomes of a user's place, role, rights and mutes when the service changes its mind
 * about him. The tests enter a RoomWorld, replace the scripted "generate_token" reply, and then
 * cause a new question through a break, a message about roles or rules, or another entry. After
 * the clock has run they read the connection state, the rights and the number of media rooms made.
 * A reply has to be changed before the event that asks for it.
 */
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>

using namespace std::chrono_literals;
using State = RoomConnectionState;

namespace {

const MediaParticipant ali{.identity = "user_2_77", .name = "Ali"};
const QJsonObject banned{{"error", "device_banned"}, {"message", "You are banned"}};

// A short break that the media connection mends by itself, unlike becomeDisconnected(), after
// which a new media room is needed. The reply to the question that follows must be in place before
// this is called.
void breakFor(RoomWorld &world, Clock::Duration time)
{
    world.media().becomeReconnecting();
    world.clock.advance(time);
    world.media().becomeReconnected();
}

} // namespace

class StandingTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The order to leave was sent while nothing could reach him, so only the service knows of the ban.
    void whoWasBannedInABreakLeaves_data()
    {
        QTest::addColumn<int>("unanswered"); // the first questions after the break
        QTest::newRow("the service answers") << 0;
        QTest::newRow("the first question is lost") << 1;
    }
    void whoWasBannedInABreakLeaves()
    {
        QFETCH(int, unanswered);
        RoomWorld world;
        QList<MediaParticipant> hall;
        // 490 others are there, so he has to be out within ten seconds even in a big hall.
        for (int place = 10; place < 500; ++place)
            hall.append({.identity = QString("user_%1_77").arg(place)});
        world.enter(hall);
        world.clock.advance(1min);
        world.replies["generate_token"] = banned;
        // A copy, because the function put in its place calls it. Through world.http.answer it
        // would call itself without end.
        const auto answer = world.http.answer;
        world.http.answer = [&](const HttpRequest &request) {
            // The path is tested first, so only token questions use up the number. A lost one
            // waits for an Eventual that is never set, while other requests are answered as usual.
            // With 1 the first question hangs, and the next has to follow within the ten seconds.
            const bool isLost = request.address.path().endsWith("generate_token") && unanswered-- > 0;
            world.http.arrival = isLost ? std::optional(Eventual<>()) : std::nullopt;
            return answer(request);
        };
        breakFor(world, 3s);
        world.clock.advance(10s);
        RoomWorld::settle();
        QCOMPARE(world.room.connectionState(), State::Disconnected);
        QCOMPARE(world.room.errorText(), "You are banned");
    }

    // What refuses newcomers, or everybody, puts nobody out who is inside.
    void otherRefusalsLetHimStay_data()
    {
        QTest::addColumn<QString>("code");
        for (const char *code : {"room_locked", "room_full", "rate_limited", "invalid_session", "server_error"})
            QTest::newRow(code) << code;
    }
    void otherRefusalsLetHimStay()
    {
        QFETCH(QString, code);
        RoomWorld world;
        world.enter({ali});
        world.clock.advance(1min);
        world.replies["generate_token"] = {{"error", code}};
        breakFor(world, 3s);
        world.clock.advance(5min);
        RoomWorld::settle();
        QCOMPARE(world.room.connectionState(), State::Connected);
        // Two questions are the one on entering and the one after the break. Any answer but
        // rate_limited settles the matter, so he doesn't ask again in these five minutes.
        if (code != "rate_limited") // the others are answers, known or not
            QCOMPARE(world.calls.count("generate_token"), 2);
    }

    // Locked and full rooms refuse nobody of the staff.
    void losesHisRoleInALockedRoom_data()
    {
        QTest::addColumn<QString>("code");
        QTest::newRow("locked") << "room_locked";
        QTest::newRow("full") << "room_full";
    }
    // The refusal itself is the news. Staff would have got a token, so room_locked or room_full
    // tells that he isn't staff any more, and he has to become a member without a grant that says
    // so.
    void losesHisRoleInALockedRoom()
    {
        QFETCH(QString, code);
        RoomWorld world;
        world.self.metadata = metadataOf(roles::admin);
        // Copied before the admin role goes in, and made into the grant of a member further down.
        QJsonObject grant = world.replies["generate_token"];
        world.replies["generate_token"]["tp"] = roles::admin;
        world.enter({{.identity = ali.identity, .metadata = metadataOf(roles::root)}});
        world.clock.advance(1min);
        QVERIFY(world.room.localUser()->mayClearChat());
        world.replies["generate_token"] = {{"error", code}};
        world.media().receive({{"type", "role_change"}, {"target_identity", world.self.identity}}, "role_update");
        world.clock.advance(1min);
        RoomWorld::settle();
        QCOMPARE(world.room.localUser()->localRole(), int(roles::member));
        QVERIFY(!world.room.localUser()->mayClearChat());
        QCOMPARE(world.rooms.made.size(), 1); // his token still has the old role, so entering once more is of no use

        grant["tp"] = roles::member;
        world.replies["generate_token"] = grant;
        world.media().receive({{"type", "rules_change"}}, "floor_control", ali.identity); // the room is open again
        world.clock.advance(20s);
        QCOMPARE(world.rooms.made.size(), 2); // now the others learn of it, too
    }

    void learnsOfHisRightsAfterABreak()
    {
        RoomWorld world;
        world.enter({ali});
        world.clock.advance(1min);
        QJsonObject &grant = world.replies["generate_token"];
        grant["tp"] = roles::admin;
        grant["camera_mode"] = CamerasForStaff;
        grant["private_chat_members_only"] = true;
        breakFor(world, 3s);
        world.clock.advance(5s);
        const LocalUser &user = *world.room.localUser();
        QCOMPARE(user.localRole(), int(roles::admin));
        QCOMPARE(user.cameraMode(), int(CamerasForStaff));
        QVERIFY(user.privateChatMembersOnly());
        // One question on entering and one after the break: a single answer has to bring the role,
        // the camera mode and the rule for private chats together.
        QCOMPARE(world.calls.count("generate_token"), 2);
    }

    // Staff change what members may do because of somebody who is there.
    void theRoomsRulesBindWhoIsInside()
    {
        RoomWorld world;
        world.enter({{.identity = ali.identity, .metadata = metadataOf(roles::root)}, {.identity = "user_3_77"}});
        world.devices.plug(MediaDevice::VideoInput, {{"camera", "Camera"}});
        OwnCamera &camera = *world.room.ownCamera();
        camera.enableCamera();
        // The stricter rule is in the reply before either message comes. The first sender isn't
        // staff, so the camera must stay on; the same message from Ali, who is root, switches it
        // off.
        world.replies["generate_token"]["camera_mode"] = CamerasForStaff;
        const auto tell = [&](const QString &sender) {
            world.media().receive({{"type", "rules_change"}}, "floor_control", sender);
            world.clock.advance(5s);
        };
        tell("user_3_77"); // who isn't staff
        QVERIFY(camera.state() != OwnCamera::Off);
        tell(ali.identity);
        QCOMPARE(camera.state(), OwnCamera::Off);
        QCOMPARE(world.notices.text(), world.texts.text("error.camera_admins_only"));
    }

    // The others believe only what the service has stamped on his connection, and it needn't stamp that again.
    void entersOnceMoreForHisNewRole_data()
    {
        QTest::addColumn<bool>("isStamped"); // on his present connection
        QTest::addColumn<bool>("isOnStage");
        QTest::newRow("the stamp follows") << true << false;
        QTest::newRow("it doesn't") << false << false;
        QTest::newRow("it doesn't while he speaks") << false << true;
    }
    // He is told of a new role and fetches a token for it. If the service stamps the role on his
    // present connection, that is enough. If it doesn't, he enters a second time with the new
    // token, but not while he is on the stage: then one media room is all there is until he has
    // released the floor.
    void entersOnceMoreForHisNewRole()
    {
        QFETCH(bool, isStamped);
        QFETCH(bool, isOnStage);
        RoomWorld world;
        world.self.metadata = metadataOf(roles::member);
        const ScriptedMediaRoom &first = world.enter({ali});
        if (isOnStage) {
            world.replies["floor"] = {{"speakers", QJsonArray{world.self.identity}}};
            world.room.floor()->requestOrToggleFloor();
        }
        world.clock.advance(1min);
        world.replies["generate_token"]["tp"] = roles::admin;
        world.replies["generate_token"]["token"] = "d.e.f";
        world.media().receive({{"type", "role_change"}, {"target_identity", world.self.identity}}, "role_update");
        if (isStamped) {
            world.media().change(world.self.identity,
                                 [](MediaParticipant &self) { self.metadata = metadataOf(roles::admin); });
        }
        world.clock.advance(10s);
        QCOMPARE(world.room.localUser()->localRole(), int(roles::admin));
        QCOMPARE(world.rooms.made.size(), isStamped || isOnStage ? 1 : 2);
        if (isOnStage) {
            world.replies["floor"] = {};
            world.room.floor()->releaseFloor();
            world.clock.advance(10s);
        }
        if (isStamped)
            return;

        QCOMPARE(first.sent.last().message["type"], "audio_profile_transition"); // so that nobody sees him leave
        QCOMPARE(world.media().token, "d.e.f");
        // Both connections have the same identity, so the first is closed as soon as the second
        // one joins. He caused this himself, and it must not count as leaving the room, although
        // the second connection isn't admitted yet at this point.
        world.rooms.made.first()->becomeDisconnected(MediaRoom::JoinedElsewhere);
        QVERIFY(world.room.session().connection().isConnected());
        world.media().admit(world.self, {ali}); // a service that still stamps the old role is left alone
        world.clock.advance(10min);
        RoomWorld::settle();
        QCOMPARE(world.room.connectionState(), State::Connected);
        QCOMPARE(world.sent("audio_profile_transition_end").size(), 1);
        QCOMPARE(world.lines(), QStringList());
        QCOMPARE(world.rooms.made.size(), 2);
    }

    // Without an account of Google's, only his room token tells a user's mutes.
    void aGuestLearnsOfHisMutes()
    {
        constexpr bool isSignedIn = false;
        RoomWorld world(isSignedIn);
        // The session is valid for another 360,000 seconds, which is 100 hours, so it can't run
        // out during the test.
        world.session.saveSession("session", world.clock.msSinceEpoch() / 1000 + 360'000,
                                  {.id = 7, .authProvider = "guest"});
        world.enter({ali});
        world.clock.advance(1min);
        // The second round shows that a later token also lifts a mute and doesn't just add one.
        for (const bool isMuted : {true, false}) {
            world.replies["generate_token"]["is_chat_muted"] = isMuted;
            breakFor(world, 3s);
            world.clock.advance(5s);
            QCOMPARE(world.room.mutes()->localChatMuted(), isMuted);
        }
    }

    // A token that was fetched before the user chose the room opens it, but doesn't decide who he is there.
    void asksAfterEnteringWithAnEarlierToken_data()
    {
        QTest::addColumn<QJsonObject>("since"); // what the service says by then
        QTest::addColumn<bool>("mayStay");
        QTest::newRow("banned") << banned << false;
        QTest::newRow("locked") << QJsonObject{{"error", "room_locked"}} << false;
        QTest::newRow("full, as he is in it") << QJsonObject{{"error", "room_full"}} << true;
        QTest::newRow("no longer staff") << QJsonObject{{"token", "d.e.f"}, {"identity", "user_7_77"}} << true;
    }
    // The token is 30 seconds old and opens the room in every row; what the service says by then
    // decides afterwards. Here room_locked puts him out, unlike in otherRefusalsLetHimStay(),
    // where he had entered with a fresh answer. room_full doesn't, because he takes up one of the
    // places himself.
    void asksAfterEnteringWithAnEarlierToken()
    {
        QFETCH(QJsonObject, since);
        RoomWorld world;
        world.replies["generate_token"]["tp"] = roles::admin;
        world.flows.run(world.tokens.prefetchJoinToken("Layla", 77, "session"));
        world.clock.advance(30s);
        world.replies["generate_token"] = since;
        world.enter({ali});
        QCOMPARE(world.joins, QList<bool>{true});
        RoomWorld::settle();
        QTEST(world.room.isInRoom(), "mayStay");
        // This reply has no "tp", which makes him a visitor. The admin role of the earlier token
        // must not live on.
        if (since.contains("token"))
            QCOMPARE(world.room.localUser()->localRole(), int(roles::visitor));
    }

    // After a KICK, fetching ahead doesn't even ask. When he enters by his own choice the service
    // is asked anew, although a token was fetched before the KICK, and this also lifts the block:
    // once he has left, fetching ahead works again.
    void fetchesNoTokenForARoomThatHeWasPutOutOf()
    {
        RoomWorld world;
        world.enter({{.identity = ali.identity, .metadata = metadataOf(roles::root)}});
        const auto prefetch = [&] {
            // Cleared on each call, so the result tells of this fetch alone.
            world.calls.clear();
            world.flows.run(world.tokens.prefetchJoinToken("Layla", 77, "session"));
            return world.calls.contains("generate_token");
        };
        QVERIFY(prefetch());
        world.media().receive({{"type", "floor_control"}, {"action", "KICK"}, {"target", world.self.identity}}, {},
                              ali.identity);
        world.clock.advance(1s);
        RoomWorld::settle();
        QVERIFY(!world.room.isInRoom());
        QVERIFY(!prefetch());
        world.enter();
        QVERIFY(world.calls.contains("generate_token")); // and not one from before
        world.room.leaveRoom();
        QVERIFY(prefetch());
    }

    // A full hall comes back at once, and the service has no tokens for it. The latest one is still good.
    void comesBackWhileTheServiceIsOverloaded_data()
    {
        QTest::addColumn<QString>("code"); // empty: it doesn't answer
        for (const char *code : {"", "rate_limited", "room_full", "room_locked", "server_error"})
            QTest::newRow(*code ? code : "silent") << code;
    }
    // He gets no new token, so he has to return with "a.b.c" from his first entry. The media
    // server refuses each attempt for 100 seconds and then admits him, and he must be connected
    // within 40 more.
    void comesBackWhileTheServiceIsOverloaded()
    {
        QFETCH(QString, code);
        RoomWorld world;
        world.enter({ali});
        const auto answer = world.http.answer;
        world.replies["generate_token"] = {{"error", code}};
        if (code.isEmpty())
            world.http.answer = nullptr;
        world.media().becomeReconnecting();
        world.media().becomeDisconnected(MediaRoom::ConnectionLost);
        for (int second = 0; second < 100; ++second) { // the media server is away for so long
            // Between two attempts there may be no media room, or none that is connecting, and
            // then there is nothing to refuse.
            if (world.rooms.last() && world.media().state() == MediaRoom::Connecting)
                world.media().refuse({.kind = Failure::Unavailable, .status = 503});
            world.clock.advance(1s);
        }
        for (int second = 0; !world.room.session().connection().isConnected() && second < 40; ++second) {
            if (world.rooms.last() && world.media().state() == MediaRoom::Connecting)
                world.media().admit(world.self, {ali});
            world.clock.advance(1s);
        }
        QCOMPARE(world.room.connectionState(), State::Connected);
        QCOMPARE(world.media().token, "a.b.c");

        // It is asked on, until it answers.
        world.http.answer = answer;
        world.replies["generate_token"] = banned;
        world.clock.advance(2min);
        RoomWorld::settle();
        // After silence or rate_limited he goes on asking, so the ban reaches him and he is out.
        // With room_full, room_locked and server_error he had his answer, asks no more in these
        // two minutes and stays.
        QCOMPARE(world.room.isInRoom(), !code.isEmpty() && code != "rate_limited"); // that was an answer
    }

    // A ban is final, unlike the answers of an overloaded service. The old token isn't tried in
    // the meantime, so no second media room may be made.
    void whoIsBannedDoesNotComeBack()
    {
        RoomWorld world;
        world.enter({ali});
        world.replies["generate_token"] = banned;
        world.media().becomeReconnecting();
        world.media().becomeDisconnected(MediaRoom::ConnectionLost);
        world.clock.advance(8s);
        RoomWorld::settle();
        QCOMPARE(world.room.connectionState(), State::Disconnected);
        QVERIFY(world.room.errorText().contains("You are banned"));
        QCOMPARE(world.rooms.made.size(), 1);
    }
};

QTEST_GUILESS_MAIN(StandingTest)
#include "test_standing.moc"
