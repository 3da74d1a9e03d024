// The list of the top supporters on the home screen and in a room.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

// Opens the board of supporters from the home screen and from a room, and checks what is shown
// when supporters come and go. The simulated members supply the names on the board, so no test has
// to send a gift first. Where a test needs other answers, it plants them as faults before the
// program asks. How much the board moves is measured by counting frames while the test turns the
// clock.
class SupportersTest : public WalkFixture
{
    Q_OBJECT

public:
    SupportersTest() : WalkFixture({"--company"}) {} // simulated members, who have already given gifts

private Q_SLOTS:
    void looksWhoGivesMost_data()
    {
        addLooks();
        QTest::newRow("arabic-dark") << Look{"ar", true};
        QTest::newRow("french-small") << Look{"fr", false, {560, 700}};
    }
    void looksWhoGivesMost()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.click(walk.text("rooms.bottom.leaderboard"));
        walk.see("أبو فيصل");
        walk.pass(2s);
        walk.save("board");
        walk.click("أبو فيصل");
        walk.click(walk.text("gifts.leaderboard.visit_showcase"));
        walk.see(walk.text("gifts.showcase.received_wall"));
        walk.save("board-showcase");
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text("gifts.showcase.received_wall"));
        walk.turnWheel(20);
        walk.pass(1s);
        walk.save("board-end");
        walk.click(walk.text("gifts.leaderboard.period_week"));
        walk.pass(2s);
        walk.save("board-week");
        // Outside a room there is nobody to receive a gift, so the button must lead to joining
        // one. honoursWhoComesAndGoes() clicks the same button within a room and is asked for a
        // receiver instead.
        walk.click(walk.text("gifts.leaderboard.cta_send"));
        walk.see(walk.text("gifts.leaderboard.cta_join_room"));
    }

    void saysWhatIsTheMatter_data() { addLooks(); }
    void saysWhatIsTheMatter()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        // Each fault serves one answer, in the order planted: the first opening gets wrong types
        // and fails, the retry gets a success without entries, which must be shown as an empty
        // board and not as a failure.
        m_service.control("POST", "faults", {{"endpoint", "gifts/leaderboard"}, {"body", "wrong_types"}, {"times", 1}});
        m_service.control("POST", "faults",
                          {{"endpoint", "gifts/leaderboard"}, {"reply", QJsonObject{{"success", true}}}, {"times", 1}});
        walk.click(walk.text("rooms.bottom.leaderboard"));
        walk.see(walk.text("gifts.leaderboard.load_failed"));
        walk.save("board-failed");
        walk.click(walk.text("common.retry"));
        walk.see(walk.text("gifts.leaderboard.empty"));
        walk.save("board-empty");
    }

    // Animations move only when the test turns the clock, so the number of frames is the same on every machine.
    void theOpenBoardMovesSlowlyAndTheClosedOneNotAtAll()
    {
        m_service.control("POST", "settings", {{"announcement_enabled", false}}); // it runs through the home screen
        Walk walk(m_service);
        walk.startSignedIn();
        walk.click(walk.text("rooms.bottom.leaderboard"));
        walk.see("أبو فيصل");
        walk.pass(6s); // until each picture of the badge was drawn once
        const int open = framesInASecond(walk);
        // Six to sixteen frames are allowed for one second of the test's clock: fewer would mean
        // that the board hardly moves, more that it is drawn too often.
        QVERIFY2(open > 5 && open <= 16, qPrintable(QString::number(open)));
        walk.press(Qt::Key_Escape);
        walk.pass(2s);
        QCOMPARE(framesInASecond(walk), 0);
    }

    void honoursWhoComesAndGoes_data()
    {
        addLooks();
        QTest::newRow("french") << Look{"fr"};
        QTest::newRow("arabic-dark") << Look{"ar", true};
    }
    void honoursWhoComesAndGoes()
    {
        QFETCH(Look, look);
        // Without a count this reply stands for more than one request. Its numbers match the
        // identities below: user_id 21 belongs to "user_21_77".
        m_service.control(
            "POST", "faults",
            {{"endpoint", "gifts/presence-vip"},
             {"reply", QJsonObject{{"success", true},
                                   {"enabled", true},
                                   {"entries",
                                    QJsonArray{honoured(21, "قمر", 1, "all"),
                                               honoured(22, "عبدالرحمن بن محمد بن عبدالله الشمري القحطاني", 2, "month"),
                                               honoured(23, "Night Owl", 3, "week"), honoured(24, "Leïla", 8, "all"),
                                               honoured(25, "Sami", 20, "all")}}}}});
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        const auto come = [&](int id, const QString &name) {
            media.addParticipant({.identity = QString("user_%1_77").arg(id), .name = name});
            walk.see(name);
        };
        come(21, "قمر");
        walk.see(walk.text("presence.vip.headline_join"));
        come(22, "عبدالرحمن بن محمد بن عبدالله الشمري القحطاني");
        come(23, "Night Owl");
        come(40, "Sami"); // has only the name of a supporter, and gets no banner
        walk.pass(1s);
        walk.save("came");
        // One supporter comes and another goes with no time between them, so both have to be dealt
        // with together.
        media.addParticipant({.identity = "user_24_77", .name = "Leïla"});
        media.removeParticipant("user_21_77");
        walk.pass(1s);
        walk.save("went");

        walk.click(walk.text("room.tooltip.private_chats"));
        walk.click(walk.text("room.drawer.leaderboard_short"));
        walk.click(walk.text("gifts.leaderboard.cta_send"));
        walk.see(walk.text("gifts.leaderboard.cta_pick_receiver"));
        walk.save("pick-receiver");
    }

private:
    static QJsonObject honoured(int id, const QString &name, int rank, const QString &period)
    {
        // The first three ranks are their own tier, 4 to 10 share tier 4, and those behind them
        // get 5: rank 3 gives 3, rank 8 gives 4, rank 20 gives 5.
        return {{"user_id", id},
                {"display_name", name},
                {"rank", rank},
                {"tier", rank < 4    ? rank
                         : rank < 11 ? 4
                                     : 5},
                {"period", period}};
    }

    static int framesInASecond(Walk &walk)
    {
        int frames = 0;
        // Ends the connections when the function returns; without it a later frame would be
        // counted into a variable that no longer exists.
        const QObject context;
        for (QWindow *window : QGuiApplication::allWindows()) {
            if (auto *view = qobject_cast<QQuickWindow *>(window))
                QObject::connect(view, &QQuickWindow::frameSwapped, &context, [&frames] { ++frames; });
        }
        // A hundred turns of 10 ms make one second for the program. The real wait after each turn
        // gives the windows time to draw, so that a change becomes a frame.
        for (int i = 0; i < 100; ++i) {
            walk.clock.advance(10ms);
            QTest::qWait(20);
        }
        return frames;
    }
};

QTEST_MAIN(SupportersTest)
#include "test_supporters.moc"
