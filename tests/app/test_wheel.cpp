// Somebody who has just come is told what goes on in the room, and spins the lucky wheel, as he does it on the screen.
#include "WalkFixture.h"
#include "activities/WheelPainters.h"

#include <QTest>

using namespace std::chrono_literals;

class WheelTest : public WalkFixture
{
    Q_OBJECT

private:
    // Enters a room with a talk challenge, in which the wheel opens after five minutes.
    void enter(Walk &walk, const Look &look, int prize, const QString &account = "layla")
    {
        m_service.control("POST", "wheel", {{"minutes", 5}, {"prize", prize}, {"has_challenge", true}});
        walk.startSignedIn(look, account);
        walk.enterRoom(account == "guest" ? "ضيف" : "ليلى");
        const EntryHints &hints = EntryHints::present();
        walk.waitUntil(
            [&] { return !hints.luckyWheel()->title().isEmpty() && !hints.talkChallenge()->title().isEmpty(); },
            "both hints");
        walk.clock.advance(10s);
    }

private Q_SLOTS:
    void wins_data() { addSizes(); }
    void wins()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        enter(walk, look, 25);
        walk.see(walk.text("lucky_wheel.entry_hint", {{"count", 5}}));
        walk.save("hints");
        walk.click(EntryHints::present().talkChallenge()->text()); // a click on its text doesn't close the hint
        walk.click(walk.text("lucky_wheel.entry_hint_close"));     // closes the lower hint
        walk.seeNoMore(walk.text("lucky_wheel.entry_hint", {{"count", 5}}));
        walk.type("I write");
        walk.clock.advance(5min);
        walk.see(walk.text("lucky_wheel.is_here")); // it waits until he is done
        walk.save("waits");
        walk.click(walk.text("lucky_wheel.is_here"));
        walk.see(walk.text("lucky_wheel.spin"));
        walk.press(Qt::Key_Space); // for the text that he was writing
        walk.press(Qt::Key_Return);
        QCOMPARE(LuckyWheel::present().phase(), LuckyWheel::Idle);
        walk.save("wheel");
        walk.click(walk.text("lucky_wheel.spin"));
        const auto *face = QGuiApplication::focusWindow()->findChild<LuckyWheelPainter *>();
        QVERIFY(face);
        walk.waitUntil([&] { return face->rotation() > 90; }, "the wheel to turn");
        walk.press(Qt::Key_Escape); // nothing closes it now
        walk.save("turning");
        walk.clock.advance(6s);
        walk.see(walk.text("lucky_wheel.win_points_line", {{"count", 25}}));
        walk.pass(1s); // for the confetti
        walk.save("won");
        walk.click(walk.text("lucky_wheel.close"));
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        QCOMPARE(media.sent.last().message["type"], "lucky_wheel_win");
        media.addParticipant({.identity = "user_1202_77", .name = "عمر الشامي"});
        media.receive({{"type", "lucky_wheel_win"}, {"prizePoints", 5}}, "floor_control", "user_1202_77");
        walk.see(walk.text("lucky_wheel.room_win_body", {{"count", 5}}));
        walk.save("told");
    }

    // The spin has counted, but its answer was lost.
    void hearsNothing_data() { addLooks(); }
    void hearsNothing()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        enter(walk, look, 0);
        walk.clock.advance(5min);
        walk.see(walk.text("lucky_wheel.spin"));
        for (const char *call : {"lucky_wheel/spin", "lucky_wheel/status"}) // nor can the program ask for the state
            m_service.control("POST", "faults", {{"endpoint", call}, {"swallow", "drop"}, {"times", 1}});
        walk.click(walk.text("lucky_wheel.spin"));
        walk.see(walk.text("lucky_wheel.no_connection"));
        walk.save("unheard");
        walk.click(walk.text("lucky_wheel.spin"));
        walk.see(walk.text("lucky_wheel.no_spin_left"));
        walk.save("counted");
    }

    void loses()
    {
        Walk walk(m_service);
        enter(walk, {"ar"}, 0);
        const QString tip = walk.text("chat.mic.ask"); // what the pointer rests on keeps nothing from opening
        const QQuickItem *button = walk.find(tip);
        QTest::mouseMove(button->window(), button->mapToScene(button->boundingRect().center()).toPoint());
        walk.waitUntil([&] { return walk.find(tip) != button; }, "the button's tip");
        walk.clock.advance(5min);
        walk.click(walk.text("lucky_wheel.spin"));
        walk.waitUntil([] { return LuckyWheel::present().phase() == LuckyWheel::Turning; }, "the wheel to turn");
        walk.press(Qt::Key_Escape); // closes neither the wheel nor the room
        walk.clock.advance(6s);
        walk.see(walk.text("lucky_wheel.lose_title"));
        walk.save("lost");
    }

    void signsInToSpin_data() { addLooks(); }
    void signsInToSpin()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        enter(walk, look, 25, "guest");
        walk.see(walk.text("lucky_wheel.entry_hint_guest", {{"count", 5}}));
        walk.save("guest-hints");
        walk.clock.advance(5min);
        walk.see(walk.text("lucky_wheel.guest_hint"));
        walk.save("guest-wheel");
        walk.click(walk.text("lucky_wheel.guest_spin"));
        walk.see(walk.text("guest_prompt.subtitle_lucky_wheel"));
        walk.save("guest-prompt");
    }
};

QTEST_MAIN(WheelTest)
#include "test_wheel.moc"
