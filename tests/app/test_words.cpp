// What somebody writes stands on the other one's screen, letter by letter. One of the two uses the whole program, and the
// other one has a program of his own, over the real media engine.
#include "WalkFixture.h"
#include "activities/Polls.h"
#include "base/Assets.h"
#include "chat/LiveWriter.h"
#include "platform/media/MediaEngine.h"
#include "support/Places.h"

#include <QClipboard>
#include <QTest>

using namespace std::chrono_literals;

// The base's ui, sounds and room are built before polls and outlive it, so polls can use them from
// its constructor to its end.
struct Friend : LiveWriter {
    using LiveWriter::LiveWriter;

    Polls polls{ui, sounds, room};
};

class WordsTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The two sides take turns: the walk pastes into the real page, and omar answers through his
    // own objects over the same media engine. The texts go through the chat in public and in
    // private, then through an announcement, the room's welcome and a poll.
    void arriveLetterByLetter()
    {
        // The order counts further down: texts 0 and 2 become a poll's options, and the first ten
        // are joined into one long text. The last two are there for their length: one word of
        // longestChatText letters, and 8 × 125 = 1000 characters, of which trimmed() takes the
        // last blank, so 999 remain.
        const QStringList texts{
            u"مُحَمَّدٌ ﷺ ﴿ٱلرَّحۡمَٰنِ﴾"_qs,
            u"می‌خواهم بروم"_qs,
            u"👨‍👩‍👧 ❤️ 🇸🇦"_qs,
            u"🏴󠁧󠁢󠁳󠁣󠁴󠁿 👩🏽‍💻"_qs,
            u"رقم الغرفة:303 code:345 note:see C:/Users (plan B) 10:30"_qs,
            u"https://a.example/:)?b=(c)&d=:D www.b.example/:3 me@c.example"_qs,
            u"**bold** _it_ `code` # <b>&amp;</b> \\n %1 {name} [x](y) \"'"_qs,
            u"أكتب C++\u200f. ثم \u200e(1)\u200e"_qs,
            u"one\n\n  two\tthree   four\n- five"_qs,
            u"Élève, où êtes-vous ? « Ici » – œuvre…"_qs,
            QString(longestChatText, u'م'), // one word
            u"قفا نبك "_qs.repeated(125).trimmed(),
        };
        m_service.changeRoom(77, {{"staff", QJsonObject{{"layla", roles::root}, {"omar", roles::root}}}});
        Friend omar(m_service, m_engine.rooms(), "omar"); // made first: views use the objects made last
        QVERIFY(wait(omar.room.connectToRoom("عمر الشامي", "Majlis", 77)));
        Walk walk(m_service);
        walk.makeMediaRoom = m_engine.rooms();
        walk.startSignedIn({"ar"});
        walk.enterRoom("لیلی م");
        QTRY_COMPARE(omar.people(), (QStringList{"عمر الشامي", "لیلی م"}));
        omar.clock.setSpeed(30);
        const QString layla = RoomController::present().localUser()->localIdentity();

        // Pasting brings line breaks in as text, while a pressed Return sends the message, so a
        // text of several lines can be written whole.
        const auto write = [&](const QString &text) {
            QGuiApplication::clipboard()->setText(text);
            walk.press(Qt::Key_V, Qt::ControlModifier);
        };
        Conversations &talks = *Chat::present().conversations();
        // Both sides change together, first to the public chat and then to the private one, so
        // that each answer comes back the way the text went.
        for (const bool isPrivate : {false, true}) {
            isPrivate ? talks.openPrivateChat(omar.identity()) : talks.closePrivateChat();
            isPrivate ? omar.chat.conversations()->openPrivateChat(layla)
                      : omar.chat.conversations()->closePrivateChat();
            for (const QString &text : texts) {
                walk.clock.advance(4s);
                write(text);
                walk.press(Qt::Key_Return);
                QTRY_COMPARE(omar.latest().text, text);
                // The answer must differ from the text to be found on the screen. Two characters
                // are added, so two are left off first: for the longest text the answer is again
                // exactly longestChatText long.
                const QString answer = text.left(longestChatText - 2) + u" ؟"_qs;
                wait(omar.clock.sleep(1500ms)); // he may write no faster
                omar.write(answer);
                walk.see(answer);
            }
        }
        const auto areTicked = [&] {
            const QList<ChatMessage> rows = RoomController::present().chatLog()->chatMessages();
            return std::ranges::all_of(
                rows, [](const ChatMessage &row) { return !row.isLocal || !row.isPrivate || row.hasArrived; });
        };
        walk.waitUntil(areTicked, "the ticks");

        const QString all = texts.mid(0, 10).join(u'\n');
        Openers::present().open("public_message");
        walk.see(walk.text("public_msg.send_to_all"));
        write(all);
        walk.click(walk.text("public_msg.send_to_all"));
        QTRY_COMPARE(omar.dialogs.latest["text"].toString(), all);
        walk.seeNoMore(walk.text("public_msg.send_to_all"));
        walk.press(Qt::Key_Escape); // his own announcement

        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.admin_tools"));
        walk.click(walk.text("room.admin_tools.admin_panel"));
        walk.click(walk.text("admin.tab_settings"));
        walk.click(walk.text("admin.settings_welcome_hint"));
        // Selects the welcome that stands there, so that the paste replaces it; with older words
        // left in it, the row would not equal the text.
        walk.press(Qt::Key_A, Qt::ControlModifier);
        write(all);
        walk.click(walk.text("admin.settings_save"));
        walk.see(walk.text("admin.settings_saved_success"));
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text("admin.control_panel"));
        // Coming in anew is what shows him the welcome, so he leaves and enters again after it was
        // saved.
        wait(omar.room.leaveRoom());
        QVERIFY(wait(omar.room.connectToRoom("عمر الشامي", "Majlis", 77)));
        const auto isWelcomed = [&] {
            const QList<ChatMessage> &rows = omar.room.chatLog()->chatMessages();
            return std::ranges::any_of(rows, [&](const ChatMessage &row) { return row.text == all; });
        };
        QTRY_VERIFY(isWelcomed());
        QTRY_COMPARE(omar.people().size(), 2);

        // The answer is laid ready under the dialog's name before the opener asks for it, as
        // nobody clicks on this side.
        omar.dialogs.answers["NewPollDialog"] << QVariant(QVariantMap{{"question", all},
                                                                      {"options", QStringList{texts[0], texts[2]}},
                                                                      {"allowMultiple", false},
                                                                      {"durationSeconds", 30}});
        omar.openers.open("new_poll");
        walk.seeInTime(all);
        walk.see(texts[0]);
        walk.see(texts[2]);
    }

private:
    // Must stand before m_engine, which takes it when it is built and is destroyed before it.
    SystemClock m_clock;
    MediaEngine m_engine{places::data(), m_clock};
};

QTEST_MAIN(WordsTest)
#include "test_words.moc"
