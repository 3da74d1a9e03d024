// Somebody writes while the room goes on: what comes by itself takes no letter from him, and waits until he has time.
#include "WalkFixture.h"

#include <QTest>

#include <ranges>

using namespace std::chrono_literals;

// A ScriptedMediaRoom takes the place of a real room: receive() brings in what others send, and
// sent keeps what the program sends. The tests move the walk's clock themselves, and so decide how
// long he pauses between two letters.
class WritingOnTest : public WalkFixture
{
    Q_OBJECT

private:
    // Lays down the service's reply to one call, as in "join" for competition/join. The same call
    // can be answered anew later: end() relies on that when it replaces what ask() gave for
    // "current". Each reply gets success: true, so an empty one still means that the call went
    // well.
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

        // One poll serves for its start and its results, under the same id. Between them, after
        // letters 15 and 40, lie 25 × 3 s = 75 s, so its 60 seconds are over by then.
        const QJsonObject poll{
            {"id", "a"}, {"question", "Tea?"}, {"options", QJsonArray{"Yes", "No"}}, {"durationSeconds", 60}};
        const auto tell = [&](const char *type) {
            media.receive({{"type", type}, {"poll", poll}}, "floor_control", staff);
        };
        const auto give = [&](int gift) { // 1 is a small one, and 8 a large one, which would cover the room
            media.receive({{"type", "gift_sent"}, {"gift_id", gift}, {"receiver_identity", staff}}, "gift", omar);
        };
        // The broadcast itself carries no question, so the replies must be ready before it comes.
        // The question ends 20 s after the moment of asking; end() follows ten letters, or 30 s,
        // later.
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
            {100, [&] { give(8); }}, // of the first one only its row is left
        };
        QString written;
        // Each letter is typed, then 3 s pass, then its event comes, and the next letter follows.
        // The letters run through the alphabet: letter 25 is z, 26 is a again, and the last, 109,
        // is f. A lost or misplaced one would break the run, and see(written) below would fail.
        for (int letter = 0; letter < 110; ++letter) {
            const QString next(1, QChar('a' + letter % 26));
            walk.type(next);
            written += next;
            walk.clock.advance(3s);
            // operator[] of a constant hash gives an empty function for a missing key, and calling
            // that would throw.
            if (events.contains(letter))
                events[letter]();
        }
        walk.see(written);
        walk.save("written");

        // Now he has stopped, and opens what has waited, one after the other. What he has closed
        // must be gone before the next notice is clicked, so that no click falls on the one
        // before.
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
        // None of the Escapes may have emptied or sent what he wrote, and the one Return must find
        // the keyboard back in its field.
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
        // The cursor is put between l and o. One more l at the end gives Hello only if both the
        // text and the cursor's place have been kept; with the cursor at the end it would be
        // Helol.
        walk.type("Helo");
        walk.press(Qt::Key_Left);
        // He writes first and opens the list of people after it, so the warning reaches him with
        // the chat out of sight.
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

    // He writes to one person. Whatever hides that chat, nobody else reads how the sentence goes on.
    void keepsWhatIsPrivate_data()
    {
        using Event = std::function<void(Walk &, ScriptedMediaRoom &)>;
        QTest::addColumn<Event>("event");
        QTest::addColumn<bool>("reachesHer"); // the rest of the sentence
        // Makes an event that clicks one text after another. The keys are copied into a list, as
        // the array behind an initializer_list is gone when the row has been added, and the event
        // runs only later. The pointers themselves stay good, since they point to string literals.
        const auto click = [](std::initializer_list<const char *> keys) -> Event {
            return [keys = QList<const char *>(keys)](Walk &walk, ScriptedMediaRoom &) {
                for (const char *key : keys)
                    walk.click(walk.text(key));
            };
        };
        QTest::newRow("the people's button") << click({"room.menu.show_people"}) << false;
        QTest::newRow("there and back") << click({"room.menu.show_people", "room.menu.show_chat"}) << true;
        QTest::newRow("the menu's entry") << click({"room.menu.tooltip", "room.menu.hide_chat"}) << false;
        QTest::newRow("he blocks her") << click({"chat.private.block_tooltip"}) << false;
        // A bare lambda has a type of its own, which does not fit the column; wrapping it in Event
        // makes it the type that QFETCH takes out.
        QTest::newRow("she leaves") << Event([](Walk &walk, ScriptedMediaRoom &media) {
            media.removeParticipant("user_1202_77");
            walk.see(walk.text("chat.offline.status", {{"name", "Sara"}}));
        }) << false;
        // Omar's rejectPM, received before the event, is why this chat is refused. The rest of the
        // sentence may go neither to him nor to her.
        QTest::newRow("another one refuses him") << Event([](Walk &walk, ScriptedMediaRoom &) {
            Chat::present().conversations()->closePrivateChat();
            Chat::present().conversations()->openPrivateChat("user_4_77");
            walk.see(walk.text("error.user_no_private"));
        }) << false;
        QTest::newRow("the room is lost") << Event([](Walk &walk, ScriptedMediaRoom &media) {
            media.becomeDisconnected(MediaRoom::ConnectionLost);
            walk.see(walk.text("login.menu.options_tooltip"));
        }) << false;
        QTest::newRow("he looks at a poll") << Event([](Walk &walk, ScriptedMediaRoom &media) {
            const QJsonObject poll{{"id", "a"}, {"question", "Tea?"}, {"options", QJsonArray{"Yes", "No"}}};
            media.receive({{"type", "poll_create"}, {"poll", poll}}, "floor_control", "user_1202_77");
            walk.click(walk.text("poll.is_here"));
            walk.see("Tea?");
            walk.press(Qt::Key_Escape);
            walk.seeNoMore("Tea?");
        }) << true;
    }
    // He writes the first half of the sentence before the event and the other half after it. What
    // counts is where it went: every chat message collected must be addressed to Sara, and in the
    // rows with false there may be none at all.
    void keepsWhatIsPrivate()
    {
        using Event = std::function<void(Walk &, ScriptedMediaRoom &)>;
        QFETCH(const Event, event);
        QFETCH(const bool, reachesHer);
        Walk walk(m_service);
        walk.startSignedIn({"en", false, {640, 600}});
        walk.enterRoom();
        // An event may end the room's life. The pointer is null then, and collect() takes nothing
        // from it.
        const QPointer<ScriptedMediaRoom> media = walk.mediaRooms.last();
        const QString sara = "user_1202_77", omar = "user_4_77";
        media->addParticipant({.identity = sara, .name = "Sara", .metadata = metadataOf(roles::root)});
        media->addParticipant({.identity = omar, .name = "Omar"});
        media->receive({{"type", "floor"}, {"action", "profile"}, {"from", omar}, {"rejectPM", true}}, "floor", omar);
        Chat::present().conversations()->openPrivateChat(sara);
        walk.type("For you ");
        QList<QJsonObject> sent;
        // exchange() takes the messages out of the room and leaves its list empty; of these, only
        // those of the type "chat" are kept, as other kinds say nothing about his words.
        const auto collect = [&] {
            if (media)
                std::ranges::copy_if(
                    std::exchange(media->sent, {}) | std::views::transform(&ScriptedMediaRoom::Sent::message),
                    std::back_inserter(sent), [](const QJsonObject &each) { return each["type"] == "chat"; });
        };
        event(walk, *media);
        // The line break works as Return. The text joins "For you " without a further blank, which
        // gives "For you only, my dear" where her chat still has the keyboard.
        walk.writeOn("only, my dear\n");
        walk.save("private");
        for (int pause = 0; pause < 2; ++pause) { // when he has read what has come, and then goes on
            walk.clock.advance(2s);
            walk.writeOn(" and only\n");
            // Lets a refusal that has just been called for open, so that isOpen() sees it; it is
            // closed before he goes on.
            QTest::qWait(0);
            if (Dialogs::present().isOpen()) {
                walk.press(Qt::Key_Escape);
                walk.waitUntil([] { return !Dialogs::present().isOpen(); }, "the refusal to close");
            }
        }
        collect();
        for (const QJsonObject &message : std::as_const(sent))
            QCOMPARE(message["to"], sara);
        QCOMPARE(!sent.isEmpty(), reachesHer);
        // Messages with " and only" may follow, so the whole sentence is looked for in the first.
        if (reachesHer)
            QCOMPARE(sent.first()["text"], "For you only, my dear");
    }

    // What he writes after a warning was for nobody else either.
    void writesOnAfterAWarning()
    {
        m_service.changeRoom(77, {{"staff", QJsonObject{{"layla", roles::master}}}});
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "user_1202_77", .name = "Sara"});
        walk.click("Sara");
        walk.click(walk.text("participants.quick.warning"));
        walk.see(walk.text("warning.title"));
        walk.type("Be kind");
        // The line break sends "Be kind" as the first warning, and "Please" is written into the
        // dialog while it is still open. The next line break sends it as the second.
        walk.writeOn("\nPlease"); // the service hasn't answered yet
        walk.see(walk.text("warning.sent", {{"name", "Sara"}}));
        walk.see("Please"); // it waits for its end
        walk.writeOn("\n");
        walk.seeNoMore(walk.text("warning.title"));
        // The dialog is gone, so these words have nowhere to go: a third warning, a chat message
        // or a draft would each fail below.
        walk.writeOn("And one thing more\n");
        QTest::qWait(0);
        const auto warnings =
            std::ranges::count_if(media.sent, [](const auto &each) { return each.message["type"] == "user_warning"; });
        QCOMPARE(warnings, 2);
        QVERIFY(std::ranges::none_of(media.sent, [](const auto &each) { return each.message["type"] == "chat"; }));
        QCOMPARE(Chat::present().outgoing()->draft(""), "");
    }

    // The page below can change while he writes in a dialog. Afterwards he writes there.
    void keepsTheKeyboardInADialog()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        walk.mediaRooms.last()->addParticipant({.identity = "user_1202_77", .name = "Sara"});
        // Stays empty until the dialog is answered. It is declared before flow, so it outlives the
        // coroutine that writes into it.
        std::optional<QVariant> answer;
        Scope flow;
        flow.run([&]() -> Task<> {
            const QVariantMap form{
                {"title", "Song"}, {"text", ""}, {"placeholder", ""}, {"cancelText", "No"}, {"confirmText", "Yes"}};
            answer = co_await Dialogs::present().showAppDialog("TextDialog", form);
        });
        walk.see("Song");
        const auto write = [&](const QString &text) {
            walk.clock.advance(2s);
            walk.writeOn(text);
        };
        write("one");
        // The assistant's chat and then Sara's open under the dialog, each in the middle of the
        // sentence. Had either taken the keyboard, "two" or "three" would be missing from the
        // answer.
        Assistant::present().setAssistantChatOpen(true);
        write(" two");
        Chat::present().conversations()->openPrivateChat("user_1202_77");
        write(" three\n");
        walk.waitUntil([&] { return answer.has_value(); }, "the answer");
        QCOMPARE(*answer, "one two three");
        walk.seeNoMore("Song");
        // Sara's chat was the last to open below, so the keyboard goes there when the dialog has
        // closed, with no click.
        write("For you");
        QCOMPARE(Chat::present().outgoing()->draft("user_1202_77"), "For you");
    }

    // What has opened by itself closes with Esc, and leaves him the keyboard.
    void closesWhatHasOpened_data()
    {
        QTest::addColumn<QJsonObject>("message");
        // A key for walk.text(), not the words themselves; it names something that must be gone
        // from the screen after Esc.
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
        // No click comes before the Escape, nor before the typing, so the keyboard must go to what
        // has opened and back to the chat by itself.
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text(text));
        walk.type("Hello");
        walk.see("Hello");
    }
};

QTEST_MAIN(WritingOnTest)
#include "test_writing_on.moc"
