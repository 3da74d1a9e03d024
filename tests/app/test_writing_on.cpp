// Somebody writes while the room goes on: what comes by itself takes no letter from him, and waits until he has time.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

class WritingOnTest : public WalkFixture
{
    Q_OBJECT

private:
    void answer(const QString &call, QJsonObject reply)
    {
        reply.insert("success", true);
        m_service.control("POST", "faults", {{"endpoint", "competition/" + call}, {"reply", reply}});
    }

private Q_SLOTS:
    void keepsEveryLetter_data() { addSizes(); }
    void keepsEveryLetter()
    {
        QFETCH(Look, look);
        m_service.control("POST", "wheel", {{"minutes", 5}, {"prize", 25}, {"has_challenge", true}});
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        const EntryHints &hints = EntryHints::present();
        const auto isHinted = [&] {
            return !hints.luckyWheel()->title().isEmpty() && !hints.talkChallenge()->title().isEmpty();
        };
        walk.waitUntil(isHinted, "the hints");
        const QString staff = "user_1202_77", omar = "user_4_77";
        media.addParticipant({.identity = staff, .name = "Sara", .metadata = metadataOf(roles::root)});
        media.addParticipant({.identity = omar, .name = "Omar"});

        const QJsonObject poll{
            {"id", "a"}, {"question", "Tea?"}, {"options", QJsonArray{"Yes", "No"}}, {"durationSeconds", 60}};
        const auto tell = [&](const char *type) {
            media.receive({{"type", type}, {"poll", poll}}, "floor_control", staff);
        };
        const auto give = [&](int gift) { // 1 is a small one, and 8 a large one, which would cover the room
            media.receive({{"type", "gift_sent"}, {"gift_id", gift}, {"receiver_identity", staff}}, "gift", omar);
        };
        const auto ask = [&] {
            const QJsonObject question{{"question_id", 1},
                                       {"question_text", "1 + 1?"},
                                       {"option_b", "2"},
                                       {"end_time", walk.clock.msSinceEpoch() + 20'000}};
            answer("join", {});
            answer("get_question", {{"question", question}});
            answer("current", {{"competition", QJsonObject{{"id", 900}, {"auto_status", "running"}}}});
            media.receive({{"type", "question_broadcast"}}, "competition");
            walk.see("B: 2"); // it comes before all others, and lets him write
        };
        const auto end = [&] {
            answer("get_results", {{"question_id", 1}, {"correct_answer", "B"}});
            answer("current", {});
            media.receive({{"type", "competition_ended"}}, "competition");
            walk.seeNoMore("B: 2");
        };
        // What happens after so many letters
        const QHash<int, std::function<void()>> events{
            {5, [&] { walk.see(hints.luckyWheel()->text()); }},
            {15, [&] { tell("poll_create"); }},
            {16, [&] { walk.see(walk.text("poll.is_here")); }},
            {30, [&] { give(1); }},
            {32, [&] { give(8); }},
            {35, [&] { walk.see(walk.text("gifts.is_here")); }},
            {40, [&] { tell("poll_results"); }},
            {45,
             [&] {
                 media.receive({{"type", "public_message"}, {"text", "Welcome, all"}}, "floor_control", staff);
                 media.receive({{"type", "user_warning"}, {"text", "Be kind"}}, "floor_control", staff);
             }},
            {50, ask},
            {60, end},
        };
        QString written;
        for (int letter = 0; letter < 110; ++letter) {
            const QString next(1, QChar('a' + letter % 26));
            walk.type(next);
            written += next;
            walk.clock.advance(3s);
            if (events.contains(letter))
                events[letter]();
        }
        walk.see(written);
        walk.save("written");

        walk.click(walk.text("public_msg.is_here"));
        walk.see("Welcome, all");
        walk.press(Qt::Key_Escape);
        walk.seeNoMore("Welcome, all");
        walk.click(walk.text("warning.is_here"));
        walk.see("Be kind");
        walk.save("warned");
        walk.click(walk.text("warning.ok"));
        walk.seeNoMore("Be kind");
        walk.click(walk.text("gifts.is_here"));
        walk.seeInTime(walk.text("gifts.room_sent_badge_luxury"));
        walk.clock.advance(24s);
        walk.click(walk.text("poll.results_are_here"));
        walk.see(walk.text("poll.results_title"));
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text("poll.results_title"));
        walk.click(walk.text("lucky_wheel.is_here"));
        walk.see(walk.text("lucky_wheel.spin"));
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text("lucky_wheel.spin"));
        walk.see(written);
        walk.press(Qt::Key_Return);
        walk.waitUntil([&] { return media.sent.last().message["text"] == written; }, "what he wrote to be sent");
    }

    // Wherever he is, in the smallest window, too.
    void learnsOfAWarning_data()
    {
        QTest::addColumn<MainArea::Content>("place");
        QTest::addColumn<Look>("look");
        QTest::newRow("private-arabic") << MainArea::PrivateChat << Look{"ar", false, {640, 480}};
        QTest::newRow("assistant-french") << MainArea::WithAssistant << Look{"fr", true, {640, 480}};
        QTest::newRow("people-english") << MainArea::People << Look{"en", false, {640, 480}};
    }
    void learnsOfAWarning()
    {
        QFETCH(const MainArea::Content, place);
        QFETCH(const Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        const QString staff = "user_1202_77";
        media.addParticipant({.identity = staff, .name = "Sara", .metadata = metadataOf(roles::root)});
        if (place == MainArea::PrivateChat)
            Chat::present().conversations()->openPrivateChat(staff);
        else if (place == MainArea::WithAssistant)
            Assistant::present().setAssistantChatOpen(true);
        walk.type("Helo");
        walk.press(Qt::Key_Left);
        if (place == MainArea::People)
            walk.click(walk.text("room.menu.show_people"));
        media.receive({{"type", "user_warning"}, {"text", "Be kind"}}, "floor_control", staff);
        walk.see(walk.text("warning.is_here"));
        walk.save("learns");
        walk.click(walk.text("warning.is_here"));
        walk.see("Be kind");
        walk.press(Qt::Key_Escape);
        if (place == MainArea::People)
            walk.click(walk.text("room.menu.show_chat"));
        QTest::keyClick(QGuiApplication::focusWindow(), 'l'); // while the warning still fades out
        walk.see("Hello");
    }

    // What has opened by itself closes with Esc, and leaves him the keyboard.
    void closesWhatHasOpened_data()
    {
        QTest::addColumn<QJsonObject>("message");
        QTest::addColumn<QString>("text");
        const QJsonObject poll{
            {"id", "a"}, {"question", "Tea?"}, {"options", QJsonArray{"Yes", "No"}}, {"durationSeconds", 60}};
        QTest::newRow("announcement") << QJsonObject{{"type", "public_message"}, {"text", "Welcome"}}
                                      << "public_msg.title";
        QTest::newRow("warning") << QJsonObject{{"type", "user_warning"}, {"text", "Be kind"}}
                                 << "warning.received_title";
        QTest::newRow("poll") << QJsonObject{{"type", "poll_create"}, {"poll", poll}} << "common.hide";
        QTest::newRow("results") << QJsonObject{{"type", "poll_results"}, {"poll", poll}} << "poll.results_title";
        QTest::newRow("gift") << QJsonObject{{"type", "gift_sent"},
                                             {"gift_id", 8},
                                             {"receiver_identity", "user_1202_77"}}
                              << "common.close";
    }
    void closesWhatHasOpened()
    {
        QFETCH(const QJsonObject, message);
        QFETCH(const QString, text);
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        walk.clock.advance(31s); // the gifts' catalog is there
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        const QString staff = "user_1202_77";
        media.addParticipant({.identity = staff, .name = "Sara", .metadata = metadataOf(roles::root)});
        media.receive(message, message["type"] == "gift_sent" ? "gift" : "floor_control", staff);
        walk.seeInTime(walk.text(text));
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text(text));
        walk.type("Hello");
        walk.see("Hello");
    }
};

QTEST_MAIN(WritingOnTest)
#include "test_writing_on.moc"
