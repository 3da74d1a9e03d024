/*
 * Walks a signed-in user through the room screen: its menus and chats, the stage, a broken
 * connection and the ways out. Each slot makes a Walk on the shared service, and most then call
 * enterRoom() for a room with five people in it. What others do comes from two sides: the scripted
 * media room delivers messages, tracks and breaks, and m_service.control() changes who has the
 * floor. Much of that shows only once walk.clock has moved on, so the order of change, advance and
 * check matters.
 */
#include "WalkFixture.h"
#include "roomscreen/StageBar.h"

#include <QTest>

using namespace std::chrono_literals;

// These end in 77, the room number that the floor calls name. People whom no test addresses again
// are written out in enterRoom().
static const QString narrator = "user_2_77", camille = "user_3_77", sara = "user_4_77", ali = "user_6_77";

class RoomTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void showsTheRoom_data()
    {
        QTest::addColumn<Look>("look");
        QTest::newRow("arabic") << Look{"ar"};
        QTest::newRow("arabic-dark-small") << Look{"ar", true, {800, 600}};
        QTest::newRow("english-small") << Look{"en", false, {800, 600}};
        QTest::newRow("english-dark-large") << Look{"en", true, {1920, 1080}};
    }
    void showsTheRoom()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        ScriptedMediaRoom &media = enterRoom(walk, look);
        walk.see("أبو عبدالله الراوي");
        walk.save("room");

        walk.click(walk.text("room.menu.tooltip"));
        walk.see(walk.text("room.menu.share_room"));
        walk.save("menu");
        walk.click(walk.text("room.menu.tooltip"));
        walk.pass(500ms); // it doesn't come back
        QVERIFY(!walk.find(walk.text("room.menu.share_room")));
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.share_room"));
        walk.see(walk.text("room.menu.room_link_copied"));
        walk.save("notice");
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.hide_chat"));
        walk.save("people");
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.show_chat"));

        // Private messages, each with a new number so that none passes for one already received.
        // Three senders make three chats in the drawer.
        const auto write = [&](const QString &sender, const QString &text) {
            media.receive({{"type", "chat"}, {"messageId", ++m_lastMessage}, {"text", text}, {"private", true}}, "chat",
                          sender);
        };
        write(camille, "Je voulais te demander à quelle heure commence la soirée, et si je peux venir avec un ami");
        write(narrator, "👍");
        write(sara, "السلام عليكم");
        walk.click(walk.text("room.tooltip.private_chats"));
        walk.see("السلام عليكم");
        walk.save("drawer");
        walk.click("السلام عليكم");
        walk.see(walk.text("chat.private.back_tooltip"));
        walk.save("private");
        // Back closes the innermost thing, here the private chat. The same key, pressed again with
        // nothing left to close, asks whether he wants to leave the room.
        walk.press(Qt::Key_Back);
        walk.seeNoMore(walk.text("chat.private.back_tooltip"));

        media.becomeReconnecting();
        walk.see(walk.text("room.reconnecting.title"));
        walk.save("reconnecting");
        media.becomeReconnected();
        walk.seeNoMore(walk.text("room.reconnecting.title"));

        walk.press(Qt::Key_Back);
        walk.see(walk.text("room.disconnect.title"));
        walk.save("leave");
        walk.click(walk.text("room.disconnect.exit"));
        walk.see(walk.text("login.menu.options_tooltip"));
    }

    void keepsTheKeyboardWithItsField()
    {
        Walk walk(m_service);
        ScriptedMediaRoom &media = enterRoom(walk);
        const auto isChat = [](const auto &sent) { return sent.message["type"] == "chat"; };
        walk.type("I write");
        walk.click(walk.text("chat.input.emoji"));
        walk.click("Search");
        walk.type("grin");
        walk.press(Qt::Key_Return); // chooses the first result
        QVERIFY(std::none_of(media.sent.begin(), media.sent.end(), isChat));
        walk.waitUntil([&] { return !walk.find("I write"); }, "an emoji behind it");
        walk.click(walk.text("chat.input.keyboard"));

        // Tab leads from the message field to the bar above. When the menu closes, the keyboard returns to its button.
        const QQuickWindow &window = *walk.find(walk.text("room.menu.tooltip"))->window();
        // Tells the text of the item that has the keyboard, or an empty string when none has it,
        // so that the comparison fails instead of crashing.
        const auto focused = [&] {
            const QQuickItem *item = window.activeFocusItem();
            return item ? item->property("text").toString() : QString();
        };
        walk.press(Qt::Key_Tab);
        QCOMPARE(focused(), walk.text("room.menu.tooltip"));
        walk.press(Qt::Key_Space);
        walk.see(walk.text("room.menu.share_room"));
        walk.press(Qt::Key_Escape);
        walk.waitUntil([&] { return focused() == walk.text("room.menu.tooltip"); }, "the keyboard to come back");
        walk.save("ring");
        // visualFocus is true only if the focus came by the keyboard. It must hold after the menu
        // has closed, or the button would have the focus without its ring.
        QVERIFY(window.activeFocusItem()->property("visualFocus").toBool());
    }

    void goesBackStepByStep()
    {
        Walk walk(m_service);
        ScriptedMediaRoom &media = enterRoom(walk);
        const QString back = walk.text("chat.private.back_tooltip");
        const QString inDrawer = walk.text("room.drawer.status_short");
        media.receive({{"type", "chat"}, {"messageId", ++m_lastMessage}, {"text", "Hello"}, {"private", true}}, "chat",
                      sara);
        walk.click(walk.text("room.tooltip.private_chats"));
        walk.click("Hello");
        walk.see(back);
        walk.seeNoMore(inDrawer);
        // Opens the drawer while a chat is open, so two things could be closed. Back must take the
        // drawer alone and leave the chat.
        walk.click(walk.text("room.tooltip.private_chats"));
        walk.see(inDrawer);
        walk.press(Qt::Key_Back);
        walk.seeNoMore(inDrawer);
        QVERIFY(walk.find(back));

        // Messages that arrive while the chat is hidden don't count as read.
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.hide_chat"));
        walk.seeNoMore(back);
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.show_chat"));
        walk.see(walk.text("chat.input.hint"));
        QVERIFY(walk.find(back)); // he is where he was
        walk.type("I write");
        // Pressing a button with the mouse mustn't take the keyboard from the field. The words
        // typed next have to join those before.
        walk.click(walk.text("room.tooltip.mute"));
        walk.type(" on");
        walk.see("I write on");
    }

    // A finger has no such button.
    void goesBackWithTheMouseOnly()
    {
        Walk walk(m_service);
        enterRoom(walk);
        // The test owns the device, and it has to live as long as the touch events sent with it.
        const std::unique_ptr<QPointingDevice> finger(QTest::createTouchDevice());
        QWindow *window = QGuiApplication::focusWindow();
        const QPoint place(200, 28); // beside the buttons
        QTest::touchEvent(window, finger.get()).press(0, place);
        QTest::touchEvent(window, finger.get()).release(0, place);
        // The tap goes to the very point where the mouse's back button is pressed next, so only
        // the device and its button make the difference between no question and a question.
        QVERIFY(!Dialogs::present().isOpen());
        QTest::mouseClick(window, Qt::BackButton, {}, place);
        walk.see(walk.text("room.disconnect.title"));
    }

    void keepsHisPlaceWhenTheNetworkGoes_data()
    {
        QTest::addColumn<bool>("beginsAnew");
        QTest::newRow("the connection goes on") << false;
        QTest::newRow("it begins anew") << true;
    }
    void keepsHisPlaceWhenTheNetworkGoes()
    {
        QFETCH(bool, beginsAnew);
        Walk walk(m_service);
        // A pointer and not a reference, because it is set to the second media room when the
        // connection begins anew.
        ScriptedMediaRoom *media = &enterRoom(walk);
        // A copy, since the first room may be gone when she is added to the second.
        const MediaParticipant her = *media->find(sara);
        // Ali has the floor, so the user's request puts him in the queue. That place, "withdraw"
        // on the button, is one of the things the break must not cost him.
        m_service.control("POST", "floor", {{"room_number", 77}, {"action", "grant_speaker"}, {"identity", ali}});
        walk.clock.advance(2s);
        walk.click(walk.text("chat.mic.ask"));
        walk.see(walk.text("chat.mic.withdraw"));
        walk.click(walk.text("room.tooltip.mute"));
        for (int line = 1; line <= 40; ++line) {
            const QString text = QString("Line %1").arg(line);
            media->receive({{"type", "chat"}, {"messageId", ++m_lastMessage}, {"text", text}, {"private", true}},
                           "chat", sara);
            walk.clock.advance(3s); // the chat doesn't take messages faster
        }
        walk.click(walk.text("room.tooltip.private_chats"));
        walk.click(walk.text("room.drawer.status_short"));
        walk.click(walk.text("room.status.busy"));
        walk.click(walk.text("room.tooltip.private_chats"));
        walk.click("Line 40");
        walk.type("I write");
        walk.seeNoMore(walk.text("room.drawer.status_short"));
        walk.clock.advance(4s); // until the notice of his new status has gone, for which the chat makes room
        walk.turnWheel(-40);
        // Climbs from the line to the list that holds it. While the line isn't there yet the
        // answer is false, and the wait goes on; measuring before the list rests would give a
        // place that changes by itself.
        const auto isAtRest = [&] {
            const QQuickItem *item = walk.find("Line 15");
            while (item && !item->inherits("QQuickListView"))
                item = item->parentItem();
            return item && !item->property("moving").toBool();
        };
        walk.waitUntil(isAtRest, "older messages");
        const auto place = [&] { return qRound(walk.find("Line 15")->mapToScene({}).y()); };
        const int before = place();

        media->becomeReconnecting();
        walk.see(walk.text("room.reconnecting.title"));
        if (beginsAnew) {
            media->becomeDisconnected(MediaRoom::ConnectionLost);
            // The attempts to return run on the walk's clock, so each try moves it by 100 ms. Two
            // rooms made means that the first was given up and another took its place.
            const auto isBack = [&] {
                walk.clock.advance(100ms);
                return walk.mediaRooms.made.size() == 2;
            };
            walk.waitUntil(isBack, "another media room");
            media = walk.mediaRooms.last();
            walk.seeNoMore(walk.text("room.reconnecting.title"));
            walk.clock.advance(2s);
            media->addParticipant(her); // her network was away, too
        } else {
            media->becomeReconnected();
            walk.seeNoMore(walk.text("room.reconnecting.title"));
        }
        walk.clock.advance(2s);
        walk.type(" on");
        walk.see("I write on");
        walk.save(beginsAnew ? "returned-anew" : "returned");
        // Checked for both ways of returning: the private chat is still open and he is still in
        // the queue.
        QVERIFY(walk.find(walk.text("chat.private.back_tooltip")));
        QVERIFY(walk.find(walk.text("chat.mic.withdraw")));
        // The banner about the broken connection disappears slowly, and moves the chat.
        walk.waitUntil([&] { return qAbs(place() - before) <= 2; }, "the same place in the chat");
        // Muting has to be carried over: in the case that begins anew, this is a room which he
        // never muted himself.
        QVERIFY(!media->isSoundOn);
        // Searched from the back for the latest profile sent. After a new beginning this is the
        // second room's list, so finding "busy" and the muting there proves that they were told
        // again.
        const auto profile = std::find_if(media->sent.crbegin(), media->sent.crend(),
                                          [](const auto &sent) { return sent.message["action"] == "profile"; });
        QCOMPARE(profile->message["status"], "busy");
        QCOMPARE(profile->message["is_muted"], true);
    }

    void takesHisTurnOnTheStage_data() { addLooks(); }
    void takesHisTurnOnTheStage()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        ScriptedMediaRoom &media = enterRoom(walk, look);
        // Gives Ali the floor or takes it from him, then moves the clock 2 s on. What is checked
        // after it relies on those seconds.
        const auto change = [&](const QString &action) {
            m_service.control("POST", "floor", {{"room_number", 77}, {"action", action}, {"identity", ali}});
            walk.clock.advance(2s);
        };
        // Ali's track must be there before he is given the floor, for he counts as heard below
        // only with a microphone that arrives.
        media.addTrack(ali, {.sid = "TR_1", .source = MediaTrack::Microphone, .arrives = true});
        change("grant_speaker");
        walk.see("01:00"); // the speaking time of a visitor
        QVERIFY(StageBar::present().isHeard());
        media.becomeReconnecting();
        QVERIFY(!StageBar::present().isHeard()); // while the connection is broken, the user hears nobody
        media.becomeReconnected();
        walk.click(walk.text("chat.mic.ask"));
        walk.see(walk.text("chat.mic.withdraw"));
        walk.save("stage-queued");
        // The user is next in the queue, so taking the floor from Ali makes it his turn without
        // another click.
        change("revoke_speaker");
        walk.see(walk.text("room.speaker.you"));
        walk.save("stage-speaking");
        change("grant_speaker");
        // Both have the floor now, he and Ali. When the staff change the talk mode, the stage
        // counts 2 speakers instead of showing one.
        tellAsStaff(media, {{"type", "talk_mode_change"}});
        walk.see(walk.text("error.talk_mode_shared"));
        walk.see(walk.text("room.speaker.shared_talk", {{"count", 2}}));
        walk.save("stage-shared");
        walk.click(walk.text("room.tooltip.mute"));
        walk.see(walk.text("room.tooltip.unmute"));
        QVERIFY(!media.isSoundOn);
        walk.click(walk.text("chat.mic.leave"));
        walk.see(walk.text("chat.mic.ask"));

        change("revoke_speaker");
        walk.click(walk.text("room.tooltip.unmute"));
        // Set before he asks, so that opening the microphone can't succeed. The 25 s that follow
        // turn "opening" into the message that it is stuck, whose button leads out of the room.
        media.failure = Failure{.kind = Failure::RoomFailed};
        walk.click(walk.text("chat.mic.ask"));
        walk.see(walk.text("chat.mic.opening"));
        walk.clock.advance(25s);
        walk.see(walk.text("room.mic_stuck.message"));
        walk.save("stage-stuck");
        walk.click(walk.text("room.mic_stuck.exit"));
        walk.see(walk.text("login.menu.options_tooltip"));
    }

    void tellsWhyHeMayNotSpeak()
    {
        for (const char *endpoint :
             {"check_mute_status", "/kit/check_mute_status.php"}) // the service must not answer that he isn't muted
            m_service.control("POST", "faults", {{"endpoint", endpoint}, {"status", 503}});
        Walk walk(m_service);
        ScriptedMediaRoom &media = enterRoom(walk);
        tellAsStaff(media, {{"type", "floor_control"}, {"action", "MUTE_ALL"}, {"target", media.self().identity}});
        walk.save("stage-muted");
        walk.click(walk.text("chat.mic.muted"));
        // The button has the same words as the notice, so looking for them on the screen would
        // find the button. The notice's own text is compared instead, and may take a moment.
        QTRY_COMPARE(Notices::present().text(), walk.text("chat.mic.muted"));
    }

    void scrollsTheSettings_data() { addLooks(); }
    void scrollsTheSettings()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        enterRoom(walk, look);
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.chat_settings"));
        const QString title = walk.text("settings.font_type");
        walk.see(title);
        // The title's height in the window. It gets smaller when the page scrolls down, so after
        // the wheel it must be less than before.
        const auto place = [&] { return walk.find(title)->mapToScene({}).y(); };
        const double before = place();
        walk.save("settings");
        walk.turnWheel(3);
        walk.waitUntil([&] { return place() < before; }, "the settings to move");

        // A menu opened them. The keyboard is where it was before the menu.
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(title);
        walk.type("I write on");
        walk.see("I write on");
    }

    void tellsWhyTheUserIsSentAway()
    {
        Walk walk(m_service);
        ScriptedMediaRoom &media = enterRoom(walk, {"ar"});
        walk.press(Qt::Key_Back); // the question closes with the room
        walk.see(walk.text("room.disconnect.title"));
        // The target is his own identity, which makes this order concern him. The question he had
        // opened must then give way to the reason for his removal.
        tellAsStaff(media, {{"type", "floor_control"}, {"action", "KICK"}, {"target", media.self().identity}});
        walk.clock.advance(1s);
        walk.see(walk.text("room.kick.title"));
        walk.save("removed");
        walk.click(walk.text("room.kick.ok"));
        walk.see(walk.text("login.menu.options_tooltip"));
        walk.seeNoMore(walk.text("room.disconnect.title"));
    }

    void asksBeforeTheWindowCloses()
    {
        Walk walk(m_service);
        ScriptedMediaRoom &media = enterRoom(walk, {"ar"});
        // The media room now keeps silent when he leaves, until answerLeave() is called. This lets
        // the test look at the program while it waits.
        media.answersLeave = false;
        const int before = walk.timesInFront();
        walk.closeWindow();
        QCOMPARE(walk.timesInFront(),
                 before + 1); // the window is brought to the front, so that he sees the question
        // Cancelling must leave him in the room and the window open. Closing it a second time then
        // asks again.
        walk.click(walk.text("room.disconnect.cancel"));
        walk.seeNoMore(walk.text("room.disconnect.title"));
        QVERIFY(walk.find(walk.text("room.menu.tooltip")));
        walk.closeWindow();
        walk.click(walk.text("room.disconnect.exit"));
        walk.see(walk.text("login.menu.options_tooltip"));
        // The next click ends the program, as soon as the service knows that he has left.
        walk.closeWindow();
        walk.clock.advance(2900ms); // the media server is slow
        QVERIFY(!walk.hasEnded());
        media.answerLeave();
        // The media room's answer isn't enough. The program goes on until the service has heard of
        // it too, so the end comes only with the wait below.
        QVERIFY(!walk.hasEnded());
        walk.waitUntil([&] { return walk.hasEnded(); }, "the end");
    }

    void leavesWithoutAskingWhenTheSessionEnds()
    {
        Walk walk(m_service);
        // The room may be deleted while the program ends. QPointer then becomes null, where a
        // reference would dangle.
        const QPointer<ScriptedMediaRoom> media = &enterRoom(walk, {"ar"});
        walk.closeWindow(); // asks him, and he doesn't answer
        walk.endSession();
        QVERIFY(!walk.hasEnded()); // the service hasn't heard of it yet
        walk.waitUntil([&] { return walk.hasEnded(); }, "the end");
        // Either the room no longer exists or it was properly disconnected. Both mean that he
        // hasn't stayed behind in it.
        QVERIFY(!media || media->state() == MediaRoom::Disconnected);
    }

    void tellsThatTheConnectionIsLost()
    {
        Walk walk(m_service);
        ScriptedMediaRoom &media = enterRoom(walk, {"ar"});
        // Typed before the break and never sent. It has to outlast both the lost room and the way
        // through the login page.
        walk.type("كنت أقول");
        // The program returns by itself only after a break that began with Reconnecting. This is the end of his stay.
        media.becomeDisconnected(MediaRoom::ConnectionLost);
        walk.see(walk.text("error.reconnect_room_failed"));
        walk.see(walk.text("login.menu.options_tooltip"));

        // What he had begun to write waits for him.
        walk.click("ديوان القصيد");
        walk.see("ليلى"); // his name
        walk.press(Qt::Key_Return);
        walk.see("كنت أقول");
        // He is back inside, so the message about the lost connection mustn't remain over the
        // room.
        walk.seeNoMore(walk.text("error.reconnect_room_failed"));
    }

private:
    // Signs in, enters and adds five people, whose names mix scripts, lengths and an emoji. The
    // reference is to the newest media room; a test in which the program makes another has to
    // fetch that one itself.
    static ScriptedMediaRoom &enterRoom(Walk &walk, const Look &look = {})
    {
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = narrator, .name = "أبو عبدالله الراوي"});
        media.addParticipant({.identity = camille, .name = "Camille de Saint-Rémy-lès-Chevreuse"});
        media.addParticipant({.identity = sara, .name = "سارة"});
        media.addParticipant({.identity = "user_5_77", .name = "🌙 Noor"});
        media.addParticipant({.identity = ali, .name = "Ali"});
        return media;
    }

    static void tellAsStaff(ScriptedMediaRoom &media, const QJsonObject &message)
    {
        const QString staff = "user_90_77";
        // The staff member is added with the first order and found again with later ones, so a
        // test may send several without having him twice. His metadata carries the role and must
        // be there before the message.
        if (!media.find(staff))
            media.addParticipant({.identity = staff, .name = "Omar", .metadata = metadataOf(roles::root)});
        media.receive(message, {}, staff);
    }

    // QtTest runs all slots on one object, so the number goes on from slot to slot. The four rows
    // of showsTheRoom() use 1 to 12, and goesBackStepByStep() then begins with 13 in a full run.
    qint64 m_lastMessage = 0;
};

QTEST_MAIN(RoomTest)
#include "test_room.moc"
