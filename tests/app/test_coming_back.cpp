// What a start does with the records of the last run: it brings the user back into a room, or finishes a restart. Also,
// when users are asked to rate the program.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

// Starts the program on what an earlier run left behind, and checks where the user finds himself.
// A Walk outlives the runs: between end() and start() its preferences, secure storage and clock
// remain, so a test can let the program write its records, remove some, or write them itself
// before the first start. After a start the clock must be advanced or a condition awaited, since
// the way back into a room takes several steps. Some tests hold back the media server's answers to
// see what is shown meanwhile.
class ComingBackTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void comesBackToTheRoomWhereItWasKilled_data() { addMoreLooks(); }
    // Two endings are compared. First the program is minimized, shown again and ended, so the next
    // start leads to the home screen and he enters by himself. Then it is ended while minimized,
    // and the next start brings him back without a click.
    void comesBackToTheRoomWhereItWasKilled()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        walk.minimize();
        walk.minimize(false);
        walk.end();
        walk.start();
        walk.clock.advance(1s);
        walk.click("ديوان القصيد"); // the home screen opens, as he saw the room disappear
        walk.see("ليلى"); // the name that he had
        walk.press(Qt::Key_Return);
        walk.see(walk.text("room.menu.tooltip"));

        walk.minimize();
        walk.end();
        walk.mediaRooms.admitsAs.reset(); // the media server waits for admit()
        walk.start();
        walk.clock.advance(1s);
        walk.see(walk.text("rooms.rejoining_after_background", {{"roomName", "ديوان القصيد"}}));
        walk.save("coming-back");
        // The media room is made some time after the start, so it is awaited before admit() is
        // called on it.
        walk.waitUntil([&] { return walk.mediaRooms.last(); }, "the media room");
        walk.mediaRooms.last()->admit({});
        walk.see(walk.text("room.menu.tooltip"));
    }

    // His session has run out meanwhile. The page beneath the room is seen when he leaves it, though it had only just
    // begun to come in.
    void comesBackWhenHeSignsInAgain()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        walk.minimize();
        walk.end();
        // Takes the session away but leaves the preferences. The way back to the room must survive
        // this, as signing in below leads there without choosing a room.
        walk.secureStorage.values.clear();
        walk.start();
        walk.clock.advance(1s);
        walk.click(walk.text("login.auth.login_button"));
        // Set before the click, because that is what opens the browser and uses the choice.
        walk.browser.choice = "account=layla";
        walk.click("Google");
        walk.see(walk.text("room.menu.tooltip"));
        RoomController::present().exitRoom();
        walk.see("ديوان القصيد");
    }

    // Nobody may be heard or seen in a room that he can't see himself.
    void isInNoRoomBehindTheUpdate()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        walk.minimize();
        walk.end();
        walk.start();
        // At this moment the first page is there but the room is not. The demand for an update has
        // to stop a return that is already under way.
        walk.waitUntil([] { return Navigator::present().route() == Navigator::home; }, "the first page");
        LaunchGate::present().requireUpdate({});
        walk.clock.advance(1s);
        walk.see(walk.text("update.title"));
        QCOMPARE(RoomController::present().connectionState(), RoomConnectionState::Disconnected);

        walk.start();
        // The demand before has not used up the record, for this start leads into the room again.
        // Now the update is demanded when he is already inside, and he must be put out of it.
        walk.seeInTime(walk.text("room.menu.tooltip"));
        LaunchGate::present().requireUpdate({}); // the service's answer may come so late
        QCOMPARE(RoomController::present().connectionState(), RoomConnectionState::Disconnected);
        walk.see(walk.text("update.title"));
    }

    void signsAGuestInWithoutLettingHimGoAstray()
    {
        Walk walk(m_service);
        walk.startSignedIn({}, "guest");
        walk.enterRoom("ضيف");
        walk.click(walk.text("room.tooltip.private_chats"));
        walk.click(walk.text("room.drawer.ai_short"));
        // Kept by reference, since another media room becomes the last one after he has signed in.
        ScriptedMediaRoom &left = *walk.mediaRooms.last();
        // Holds the leaving open until answerLeave(), so the time between the two stays lasts long
        // enough to be looked at.
        left.answersLeave = false;
        walk.browser.choice = "account=layla";
        walk.click("Google");
        walk.see(walk.text("guest_prompt.rejoining_room", {{"roomName", "ديوان القصيد"}})); // covers the other rooms
        left.answerLeave();
        walk.see(walk.text("room.menu.tooltip"));
    }

    // He signs in to answer somebody. The talk is still open then, and so is what he had begun to write to all.
    void aGuestSignsInToAnswer()
    {
        const QString omar = "user_1202_77";
        // Declared before the walk, and so destroyed after it.
        const SignInPorts ports;
        Walk walk(m_service);
        walk.startSignedIn({}, "guest");
        walk.enterRoom("ضيف");
        walk.mediaRooms.last()->addParticipant({.identity = omar, .name = "Omar"});
        // Never sent. It must still be in the field for all when the private talk is closed at the
        // end.
        walk.type("Hello everyb");
        walk.mediaRooms.last()->receive(
            {{"type", "chat"}, {"messageId", 5}, {"text", "Who are you?"}, {"private", true}}, "chat", omar);
        Chat::present().conversations()->openPrivateChat(omar);
        walk.see("Who are you?");
        walk.click(walk.text("chat.guest_reply_bar.sign_in"));
        walk.browser.choice = "account=layla";
        walk.click("Google");
        // Each check also moves the clock by 100 ms. Two rooms made means the guest's stay and the
        // one after signing in.
        const auto isBack = [&] {
            walk.clock.advance(100ms);
            return walk.mediaRooms.made.size() == 2;
        };
        walk.waitUntil(isBack, "the second stay");
        // The second media room begins empty, so Omar has to be put into it, with the same
        // identity, to be the partner of the open talk.
        walk.mediaRooms.last()->addParticipant({.identity = omar, .name = "Omar"});
        walk.see("Who are you?");
        walk.click(walk.text("chat.input.hint"));
        walk.type("Layla");
        walk.press(Qt::Key_Return);
        walk.see("Layla");
        const auto &sent = walk.mediaRooms.last()->sent;
        // The recipients must be exactly Omar. An answer sent to nobody in particular, or to more
        // people, does not count.
        QVERIFY(std::ranges::any_of(sent, [&](const ScriptedMediaRoom::Sent &one) {
            return one.message["text"] == "Layla" && one.to == QStringList(omar);
        }));
        Chat::present().conversations()->closePrivateChat();
        walk.see("Hello everyb");
    }

    void staysSignedInWhenHisClockWasPutRight()
    {
        Walk walk(m_service);
        walk.beSignedIn();
        // 3650 days. The stored difference was right for the slow clock but is wrong for the
        // corrected one: a start that simply added it would take the time to be ten years later,
        // and the session for long expired.
        const Clock::Duration ahead = 24h * 3650; // in the last run, the computer's clock was ten years slow
        walk.preferences.write("service_time_ahead_ms", qint64(ahead.count()));
        walk.start();
        walk.clock.advance(1s);
        walk.see("ديوان القصيد");
        walk.seeNoMore(walk.text("login.auth.login_button"));
    }

    void seesWhoIsOnlyAway_data() { addMoreLooks(); }
    void seesWhoIsOnlyAway()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        const QString people = walk.text("room.menu.show_people");
        // The button exists only where people and chat do not fit side by side; elsewhere find()
        // gives null and the people are already visible.
        if (walk.find(people)) // the window is too narrow for them and the chat
            walk.click(people);
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "nour", .name = "نور"});
        media.addParticipant({.identity = "ali", .name = "Ali"});
        // Nour announces that she is about to change her sound, and Ali does not. Both then leave,
        // so only she may stay in the list.
        media.receive({{"type", "audio_profile_transition"}, {"identity", "nour"}}, "floor_control", "nour");
        media.removeParticipant("nour");
        media.removeParticipant("ali");
        walk.seeNoMore("Ali");
        walk.see("نور");
        walk.save("away");
        // Her place is kept for a limited time: when two minutes have passed without her coming
        // back, she goes too.
        walk.clock.advance(2min);
        walk.seeNoMore("نور");
    }

    void comesBackAfterARestartForTheSound_data() { addMoreLooks(); }
    void comesBackAfterARestartForTheSound()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        const qint64 id = walk.beSignedIn(look);
        // The record of a restart, written as the last run would have left it. It needs the
        // identifier of the account that is signed in and a time from the walk's clock, so that it
        // belongs to this user and is fresh.
        const QJsonObject record{{"accountId", id},         {"roomNumber", 77},
                                 {"displayName", "ليلى"},   {"savedAtMs", walk.clock.msSinceEpoch()},
                                 {"reason", "voiceMode"},   {"restoreMic", true},
                                 {"silentTransition", true}};
        walk.preferences.write("pending_room_rejoin_v1", QString::fromUtf8(encodeJson(record)));
        walk.preferences.write("audio_transition_restart_v1", true);
        walk.mediaRooms.admitsAs.reset(); // the media server waits for admit()
        walk.start();
        walk.see(walk.text("rooms.audio_transition"));
        walk.save("restart");
        walk.waitUntil([&] { return walk.mediaRooms.last(); }, "the media room");
        walk.mediaRooms.last()->admit({});
        walk.see(walk.text("room.menu.tooltip"));
        // Follows from "restoreMic" in the record: the microphone is opened again without a click.
        walk.waitUntil([&] { return walk.mediaRooms.last()->self().hasOpen(MediaTrack::Microphone); },
                       "his microphone");
        walk.save("restarted");
    }

    void isAskedHowHeLikesIt_data() { addMoreLooks(); }
    void isAskedHowHeLikesIt()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.beHereBefore(look);
        // 72 * 3,600,000 ms is 259,200,000 ms, so the program was first seen three days ago.
        walk.preferences.write("app_rating_first_seen_ms", walk.clock.msSinceEpoch() - 72 * 3'600'000);
        walk.start();
        walk.clock.advance(1s);
        walk.see("ديوان القصيد");
        walk.clock.advance(2s);
        walk.see(walk.text("rating.title"));
        walk.save("rating");
        // Putting it off does not settle the matter: the menu still offers the rating, and the
        // flag below is awaited only after he has chosen to rate.
        walk.click(walk.text("rating.later"));
        walk.click(walk.text("login.menu.options_tooltip"));
        walk.click(walk.text("login.menu.rate_app"));
        walk.click(walk.text("rating.rate"));
        // The flag is absent until then, which value_or() reads as false.
        walk.waitUntil([&] { return walk.preferences.boolean("app_rating_completed").value_or(false); }, "the page");
    }

private:
    // Adds a narrow and low French window to the common looks, for the pages whose layout depends
    // on the width.
    static void addMoreLooks()
    {
        addLooks();
        QTest::newRow("french-small") << Look{"fr", false, {560, 600}};
    }
};

QTEST_MAIN(ComingBackTest)
#include "test_coming_back.moc"
