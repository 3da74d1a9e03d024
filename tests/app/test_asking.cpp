// Somebody of the staff starts a poll, and a member votes, as they do it on the screen.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

// Plays a poll from both ends. In asks() the user makes one, votes, ends it and sends the results;
// in votes() a supervisor's poll arrives through the scripted media room, together with the votes
// of seven others. Both begin with enter(), which sets the room's staff before signing in and
// returns the media room, where a test feeds in messages and reads what the program has sent. Each
// runs once for each row that addSizes() gives.
class AskingTest : public WalkFixture
{
    Q_OBJECT

private:
    ScriptedMediaRoom &enter(Walk &walk, const Look &look)
    {
        m_service.changeRoom(77, {{"staff", QJsonObject{{"layla", roles::root}}}});
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        // votes() lets its poll come from this same identity, so the two must stay equal.
        media.addParticipant(
            {.identity = "user_1202_77", .name = "عمر الشامي", .metadata = metadataOf(roles::blueSupervisor)});
        return media;
    }

private Q_SLOTS:
    void asks_data() { addSizes(); }
    void asks()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        ScriptedMediaRoom &media = enter(walk, look);
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.admin_tools"));
        walk.click(walk.text("room.admin_tools.new_poll"));
        walk.see(walk.text("poll.start"));
        walk.save("new");
        walk.type("شاي أم قهوة؟");
        // The loop below fills the field whose hint is numbered 3, so the option is added first.
        walk.click(walk.text("poll.add_option"));
        for (int option : {1, 3}) { // the second stays empty, and is left out of the poll
            walk.click(walk.text("poll.option_hint", {{"n", option}}));
            walk.type(option == 1 ? "شاي" : "قهوة بالهيل وقليل من الزعفران كما كانت تصنعها جدتي في الشتاء");
        }
        walk.click(walk.text("poll.duration_60s"));
        walk.save("written");
        walk.click(walk.text("poll.start"));
        walk.save("own-announced");
        walk.click("شاي");
        walk.save("own-chosen");
        // Looks only at the last message sent, so it has to stand before the poll is ended.
        QCOMPARE(media.sent.last().message["type"], "poll_vote");
        walk.click(walk.text("poll.end_early"));
        walk.see(walk.text("common.ended"));
        walk.save("own-ended");
        walk.click(walk.text("poll.send_results"));
        walk.clock.advance(200ms);
        walk.see(walk.text("poll.results_title"));
        // One vote was cast, the user's own, so its option has 1 of 1.
        walk.see("100%");
        walk.save("own-results");
    }

    void votes_data() { addSizes(); }
    void votes()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        ScriptedMediaRoom &media = enter(walk, look);
        // Puts the keyboard into the message field before the poll comes; Space and Return below
        // are meant for this text.
        walk.type("I write");
        const QString question =
            "What would you like to hear about next week, when all of us meet again in this room after the holidays "
            "and everybody has brought a story of his own?";
        const QJsonArray options{"Travelling",
                                 "The house in which our grandparents lived, and all who came to see them there",
                                 "أطباق العيد", "Films"};
        const QJsonObject poll{{"id", "a"}, {"question", question}, {"options", options}, {"allowMultiple", true}};
        media.receive({{"type", "poll_create"}, {"poll", poll}}, "floor_control", "user_1202_77");
        walk.click(walk.text("poll.is_here"));
        walk.see(walk.text("poll.incoming_from"));
        walk.save("announced");
        walk.see("Travelling");
        // From here on the list holds only what the two keys cause.
        media.sent.clear();
        walk.press(Qt::Key_Space); // for the text that he was writing
        walk.press(Qt::Key_Return);
        // Anything but "floor" counts, so the check fails too if Return sends the begun text as a
        // chat message.
        const auto isAnswer = [](const auto &each) { return each.message["type"] != "floor"; };
        QVERIFY(std::ranges::none_of(media.sent, isAnswer));
        walk.save("open");
        walk.click("Travelling");
        // voter % 3 gives 0, 1, 2, 0, 1, 2, 0: three votes for "Travelling", two for each of the
        // next two options, none for "Films". With the user's own vote "Travelling" has 4 of 8,
        // hence the 50% below.
        for (int voter = 0; voter < 7; ++voter) {
            media.receive({{"type", "poll_vote"}, {"pollId", "a"}, {"optionIndex", voter % 3}}, "floor_control",
                          "guest_" + QString::number(voter));
        }
        walk.see("50%");
        walk.save("chosen");
        walk.clock.advance(71s); // the poll's creator sends no results
        walk.see(walk.text("poll.results_title"));
        walk.see("50%");
        // A key pressed while the results are open must not close them, so the title is looked for
        // again.
        walk.press(Qt::Key_Space);
        walk.see(walk.text("poll.results_title"));
        walk.save("results");
    }
};

QTEST_MAIN(AskingTest)
#include "test_asking.moc"
