// Somebody asks the room's assistant, and reads its answers.
#include "WalkFixture.h"

#include <QClipboard>
#include <QTest>

using namespace std::chrono_literals;

// Talks with the room's assistant as a member, a guest and the one who sets it up. control() tells
// the service how to answer; the tests then go through enter(), open() and ask(), and read the
// answer from the model with latest() or from the screen. Two kinds of time are at work: the
// answer comes in real time, which waitUntil() waits for, while showing it and losing patience
// follow the walk's own clock, which has to be advanced. The chat is reached through
// Assistant::present(), so its state is shared by everything in a test.
class AssistingTest : public WalkFixture
{
    Q_OBJECT

private:
    // The role and the assistant's way of answering are set before the user enters.
    // isSetByTheOwner() opens the admin panel in the same session.
    void enter(Walk &walk, const Look &look)
    {
        m_service.changeRoom(77, {{"staff", QJsonObject{{"layla", roles::root}}}});
        m_service.control("POST", "assistant", {{"ms", 1}});
        walk.startSignedIn(look);
        walk.enterRoom();
    }

    // Returns only when the message field's hint is seen, so the caller can type at once.
    // givesWay() calls it again with the chat in the same place, and once more with that place
    // hidden, so it may assume neither.
    static void open(Walk &walk)
    {
        walk.click(walk.text("room.tooltip.private_chats"));
        walk.click(walk.text("room.drawer.ai_short"));
        walk.see(walk.text("ai.message_hint"));
    }

    // The answer arrives by itself, but it is shown only when the clock advances.
    static void ask(Walk &walk, const QString &question)
    {
        walk.type(question);
        walk.press(Qt::Key_Return);
        // Return must already have set isSending(), or this wait would end before the answer has
        // begun. The clock is advanced after it, so that the whole answer is there to be shown.
        walk.waitUntil([] { return !Assistant::present().chat()->isSending(); }, "the answer");
        walk.clock.advance(250ms);
    }

    // The model's last row, which after ask() is the assistant's answer and not the question. With
    // no rows the index would be invalid and the result an empty string.
    static QString latest()
    {
        const AssistantMessages &messages = *Assistant::present().chat()->messages();
        return messages.index(messages.rowCount() - 1).data(AssistantMessages::Content).toString();
    }

private Q_SLOTS:
    // Each row joins a language and window with a font size and a bubble alignment, so that four
    // runs cover all three alignments listed here and sizes from 16 to 30, instead of every
    // combination.
    void talks_data()
    {
        QTest::addColumn<Look>("look");
        QTest::addColumn<double>("fontSize");
        QTest::addColumn<BubbleAlignmentMode>("alignment");
        QTest::newRow("arabic") << Look{"ar"} << 24.0 << BubbleAlignmentMode::Standard;
        QTest::newRow("arabic-dark-small-largest")
            << Look{"ar", true, {800, 600}} << 30.0 << BubbleAlignmentMode::AllRight;
        QTest::newRow("english-dark-smallest") << Look{"en", true} << 16.0 << BubbleAlignmentMode::AllLeft;
        QTest::newRow("french-small") << Look{"fr", false, {800, 600}} << 24.0 << BubbleAlignmentMode::Standard;
    }
    void talks()
    {
        QFETCH(const Look, look);
        QFETCH(const double, fontSize);
        QFETCH(const BubbleAlignmentMode, alignment);
        Walk walk(m_service);
        // Preferences are written before enter(), since that starts the program.
        walk.preferences.write("chat_font_size", fontSize);
        walk.preferences.write("chat_font_size_default_18_migrated", true); // so that the smallest one stays
        walk.preferences.write("chat_bubble_alignment", int(alignment));
        enter(walk, look);
        open(walk);
        walk.save("welcome");
        // Any language but Arabic and French gets the English question.
        const QString question = look.locale == "ar"   ? "كيف أصنع القهوة؟"
                                 : look.locale == "fr" ? "Comment faire le café ?"
                                                       : "How do I make tea?";
        ask(walk, question);
        // The content is kept as Markdown, so an answer that opens with a heading still has its "#
        // " here.
        QVERIFY(latest().startsWith("# "));
        walk.save("end");
        for (int page = 1; page < 5; ++page) {
            walk.turnWheel(-4);
            walk.save(QString("above-%1").arg(page));
        }
        // Asked while the view is scrolled away from the end; the next click needs the question on
        // the screen again.
        ask(walk, question);
        walk.save("next");
        walk.click(question);
        walk.save("copy");
        walk.click(walk.text("ai.copy_tooltip"));
        walk.see(walk.text("ai.copied"));
        // The question was clicked, so the question must be in the clipboard, and not the answer
        // beside it.
        QCOMPARE(QGuiApplication::clipboard()->text(), question);
    }

    // After each kind of answer the user can ask again. No answer can make the program load anything.
    void copesWithAllAnswers()
    {
        Walk walk(m_service);
        enter(walk, {});
        open(walk);
        // On the left the way the service is told to answer, on the right how the text in the chat
        // must begin. Only the beginning is compared, so "cut" passes with whatever came after "#
        // Mint tea".
        const std::pair<const char *, QString> ends[] = {
            {"cut", "# Mint tea"},
            {"error", "❌ انتهى رصيد اليوم"},
            {"broken", "❌ مشكلة في الاتصال بالإنترنت"},
            {"page", "❌ خطأ في السيرفر"},
            {"nothing", "❌ حدث خطأ، يرجى المحاولة مرة أخرى"},
            {"hostile", "![a cat]"},
        };
        // All answers come into one conversation without leaving it, so each round also proves
        // that the one before left the chat able to send.
        for (const auto &[way, answer] : ends) {
            m_service.control("POST", "assistant", {{"ms", 1}, {"way", way}});
            ask(walk, "Hello");
            QVERIFY2(latest().startsWith(answer), qPrintable(way + latest()));
        }
        walk.save("all");
        // The "hostile" answer holds Markdown for a picture. The service keeps a list of requests,
        // and an empty one for this path, read after the answer was shown and saved, means that
        // the picture was not fetched.
        QVERIFY(m_service.control("GET", "requests?endpoint=/stolen.png")["requests"].toArray().isEmpty());

        m_service.control("POST", "assistant", {{"ms", 1}, {"way", "silence"}});
        walk.type("Hello");
        walk.press(Qt::Key_Return);
        const AssistantChat &chat = *Assistant::present().chat();
        // Waits until a part of the answer is there and the rest is still expected. Advancing the
        // clock sooner would test the patience before an answer instead of in the middle of one.
        walk.waitUntil([&] { return chat.isSending() && !chat.isTyping(); }, "the first half");
        walk.waitUntil(
            [&] {
                // The condition itself moves the clock, ten seconds at each check, so the test
                // needs no knowledge of how long the program waits.
                walk.clock.advance(10s);
                return !chat.isSending();
            },
            "patience to end");
        // Compared as a whole: nothing of the first half may remain in this row.
        QCOMPARE(latest(), "❌ انتهت مهلة الاتصال");
    }

    // Makes the clicks of open() by itself, because a guest gets a prompt to sign in where a
    // member sees the message field. Refusing it must not use it up: the same click shows it
    // again.
    void sendsGuestsForAnAccount()
    {
        Walk walk(m_service);
        walk.startSignedIn({}, "guest");
        walk.enterRoom("ضيف");
        walk.click(walk.text("room.tooltip.private_chats"));
        walk.click(walk.text("room.drawer.ai_short"));
        walk.see(walk.text("guest_prompt.subtitle_ai"));
        walk.save("guest");
        walk.click(walk.text("guest_prompt.not_now"));
        walk.seeNoMore(walk.text("guest_prompt.subtitle_ai"));
        walk.click(walk.text("room.drawer.ai_short")); // is still there
        walk.see(walk.text("guest_prompt.subtitle_ai"));
    }

    // The assistant, the chat and a private conversation have the same place, so opening one closes the others.
    void givesWay()
    {
        Walk walk(m_service);
        enter(walk, {});
        open(walk);
        // Going back from the assistant leads to the chat, whose own hint then stands in that
        // place.
        walk.press(Qt::Key_Left, Qt::AltModifier);
        walk.see(walk.text("chat.input.hint"));
        open(walk);
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.hide_chat"));
        walk.seeNoMore(walk.text("ai.message_hint"));
        open(walk); // shows the place again
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "user_4_77", .name = "Omar"});
        walk.click("Omar");
        walk.click(walk.text("participants.quick.private_chat"));
        walk.see(walk.text("chat.private.delete_tooltip"));
        // Nothing closed the assistant explicitly; opening the private conversation has to do it.
        QVERIFY(!Assistant::present().chat()->isOpen());
    }

    void isSetByTheOwner_data()
    {
        QTest::addColumn<Look>("look");
        QTest::newRow("arabic") << Look{"ar"};
        QTest::newRow("french-dark-small") << Look{"fr", true, {800, 600}};
    }
    void isSetByTheOwner()
    {
        QFETCH(const Look, look);
        Walk walk(m_service);
        enter(walk, look);
        // Puts the common prefix before a key: "start" becomes "admin.tavu_ai.start".
        const auto text = [&](const char *key) { return walk.text(QStringLiteral("admin.tavu_ai.") + key); };
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.admin_tools"));
        walk.click(walk.text("room.admin_tools.admin_panel"));
        walk.click(walk.text("admin.tab_tavu_ai"));
        walk.see(text("start"));
        walk.save("off");
        walk.click(text("style_warm_label"));
        // The voice's label is put together from its number and two words that are translated
        // themselves, so it must be built in the same way to be found.
        walk.click(walk.text("admin.tavu_ai.voice_detail",
                             {{"id", 3}, {"gender", text("gender_male")}, {"dialect", text("dialect_egyptian")}}));
        walk.save("changed");
        walk.click(text("save_changes"));
        walk.see(text("saved_success"));
        walk.clock.advance(4s);
        // Counts the requests for the voices that the service has noted so far.
        const auto timesLoaded = [this] {
            return m_service.control("GET", "requests?endpoint=tavu_ai/voices")["requests"].toArray().size();
        };
        // Taken before the click. Starting must make the panel ask the service again, and only a
        // count above this one proves it; the picture "on" then shows the fresh state.
        const auto before = timesLoaded();
        walk.click(text("start"));
        walk.see(text("stop"));
        walk.waitUntil([&] { return timesLoaded() > before; }, "what the service says of it now");
        walk.save("on");
        walk.turnWheel(10);
        walk.save("voices");
        // Changed at the service while the panel is open, so the program learns of it only with a
        // later answer.
        m_service.control("POST", "assistant/room", {{"room_number", 77}, {"points", 0}});
        walk.click(text("stop"));
        walk.see(text("no_balance"));
        walk.save("no-points");

        m_service.control("POST", "assistant/room", {{"room_number", 77}, {"enabled", false}});
        // The panel's tab is left and opened anew, so that it shows the change made at the service
        // just before.
        walk.click(walk.text("admin.control_panel")); // back to the list
        walk.click(walk.text("admin.tab_tavu_ai"));
        walk.see(text("not_enabled"));
        walk.save("without");
    }
};

QTEST_MAIN(AssistingTest)
#include "test_assisting.moc"
