// The menu of a message, and how the lines are shown that no member has written.
#include "ChatWorld.h"
#include "base/Assets.h"
#include "base/Colors.h"
#include "chat/MessageActions.h"
#include "chat/NoticeColors.h"
#include "chat/RowTexts.h"
#include "support/Places.h"

#include <QGuiApplication>
#include <QSignalSpy>
#include <QTest>

// A ChatWorld with the menu of a message on top. It inherits the constructors, so a case can pass
// the fields of its own user, such as a role and permissions.
struct Actor : ChatWorld {
    using ChatWorld::ChatWorld;

    // Opens the menu and reads the texts from what the dialog was given, quick actions first. The
    // order matters, because choose() uses the position in this list as the answer.
    QStringList offered(const ChatMessage &message)
    {
        QStringList texts;
        actions.openMessageMenu(message, nullptr);
        for (const char *list : {"quickActions", "actions"}) {
            for (const QVariant &action : dialogs.latest[list].toList())
                texts << action.toMap()["text"].toString();
        }
        return texts;
    }

    // Opens the menu twice: first through offered() to find the position of the text, then again
    // with that position as the answer. Positions run through both lists as one, so in "Copy,
    // React, Reply, Delete my message" the last is 3. A text that isn't offered fails the check
    // before any answer is set.
    void choose(const ChatMessage &message, const QString &text)
    {
        const qsizetype index = offered(message).indexOf(text);
        QVERIFY2(index >= 0, qPrintable(text));
        dialogs.answers["MessageMenuSheet"] = {index};
        actions.openMessageMenu(message, nullptr);
    }

    ScriptedLauncher launcher;
    ExternalLinks links{launcher};
    MessageActions actions{needs, world.room, chat, links, world.addresses};
};

class MessageActionsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void offersWhatApplies()
    {
        Actor stage;
        // Entries with this condition appear only for senders with an account, so the guest's row
        // below lacks the gift and the profile.
        const auto hasAccount = [](const QVariantMap &who) { return who["identity"] != guest; };
        stage.openers.offer("profile", {.isOpen = hasAccount}, {});
        stage.openers.offer("send_gift", {.text = "gifts.send", .isOpen = hasAccount}, {});
        stage.say(ali, "hello");
        stage.say(guest, "hi");
        stage.outgoing().submitChatMessage("mine");
        const QString always = "Copy, React, Reply, ";
        const QString ofOthers = ", Private chat, Ignore this member";
        const auto offered = [&](int row) { return stage.offered(stage.rows()[row]).join(", "); };
        QCOMPARE(offered(0), always + "@Ali, Send a gift, Clear the chat for me, View profile" + ofOthers);
        QCOMPARE(offered(1), always + "@Guest, Clear the chat for me" + ofOthers);
        QCOMPARE(offered(2), always + "Delete my message, Clear the chat for me");
        // The user's own message can be deleted only for a limited time. After six minutes the
        // entry is gone, while the rest of the menu stays.
        stage.world.clock.advance(std::chrono::minutes(6));
        QCOMPARE(offered(2), always + "Clear the chat for me");
    }

    void offersModerationToStaff()
    {
        const Permissions permissions = Permission::CanClearChat | Permission::CanKick;
        Actor stage({{"tp", roles::blueSupervisor}, {"member_permissions", permissions.toInt()}});
        stage.say(ali, "hello");
        // The permissions alone don't bring up the entry; something must also have offered to open
        // "participant_admin".
        QVERIFY(!stage.offered(stage.rows()[0]).contains("Moderation"));
        stage.openers.offer("participant_admin", {});
        QVERIFY(stage.offered(stage.rows()[0]).contains("Moderation"));
        QVERIFY(stage.offered(stage.rows()[0]).contains("Delete the message"));
    }

    void asksBeforeItDeletes()
    {
        Actor stage;
        stage.outgoing().submitChatMessage("mine");
        // One answer for each question, in this order: the first refusal leaves the message in
        // place, and the second time it is deleted.
        stage.dialogs.answers["ConfirmDialog"] = {false, true};
        stage.choose(stage.rows()[0], "Delete my message");
        QCOMPARE(stage.texts(), QStringList{"mine"});
        stage.choose(stage.rows()[0], "Delete my message");
        QCOMPARE(stage.texts(), QStringList());
        QVERIFY(stage.wasTold("chat.delete.success_public"));
    }

    void reactsAndMentions()
    {
        Actor stage;
        QSignalSpy mentioned(&stage.actions, &MessageActions::mentioned);
        stage.say(ali, "hello");
        stage.dialogs.answers["ReactionPickerSheet"] = {"🙏"};
        stage.choose(stage.rows()[0], "React");
        QCOMPARE(stage.rows()[0].reactions.value(0).emoji, "🙏");
        stage.choose(stage.rows()[0], "@Ali");
        // The menu shows "@Ali", but the signal carries the bare name.
        QCOMPARE(mentioned.value(0).value(0), "Ali");
    }

    void opensOnlyWebLinks_data()
    {
        QTest::addColumn<QString>("link");
        QTest::addColumn<QString>("opened");
        QTest::newRow("plain") << "www.news.example/a" << "https://www.news.example/a";
        QTest::newRow("http") << "http://news.example" << "https://news.example";
        QTest::newRow("script") << "javascript:alert(1)" << "";
    }
    void opensOnlyWebLinks()
    {
        QFETCH(QString, link);
        QFETCH(QString, opened);
        Actor stage;
        stage.actions.openLink(link);
        // If nothing was opened, value(0) gives an empty default, so an empty column means that
        // the launcher was never called.
        QCOMPARE(stage.launcher.opened.value(0).toString(), opened);
    }

    void findsNamesInNotices_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("markup");
        // Names are set in bold between U+2068 and U+2069, which keep their writing direction from
        // disturbing the sentence around them. Signs that belong to the name are escaped, so "<b>"
        // in a name can't become markup.
        QTest::newRow("joined") << "Ali <b> joined the room" << "<b>\u2068Ali &lt;b&gt;\u2069</b> joined the room";
        QTest::newRow("joined, Arabic") << "\u200F🌙 Noor ✨ انضم للغرفة"
                                        << "\u200F<b>\u2068🌙 Noor ✨\u2069</b> انضم للغرفة";
        // Two names in one notice: who deleted, and whose message it was.
        QTest::newRow("deleted, Arabic") << "قام علي بحذف رسالة سارة"
                                         << "قام <b>\u2068علي\u2069</b> بحذف رسالة <b>\u2068سارة\u2069</b>";
        QTest::newRow("label") << "Seconds left: 30" << "Seconds left: <b>\u206830\u2069</b>";
        // What follows a colon is set in bold when it is short, like the 30 above. These 81
        // letters are taken for running text and stay plain.
        QTest::newRow("long remark") << "Rule: " + QString(81, 'x') << "Rule: " + QString(81, 'x');
        QTest::newRow("only a colon") << ":" << ":";
        QTest::newRow("plain") << "Be kind\nto all" << "Be kind<br>to all";
    }
    void findsNamesInNotices()
    {
        QFETCH(QString, text);
        QTEST(RowTexts::systemText(text), "markup");
    }

    void keepsNoticesReadable()
    {
        // The last type, "x", stands for a type that the code doesn't know; it must get readable
        // colors too.
        for (const QString type : {"join", "leave", "welcome", "admin_alert", "public_message", "unsigned", "x"}) {
            const NoticeColors colors = NoticeLook::colors(type, {}, true);
            QVERIFY2(colors.text.lightness() - colors.fill.lightness() > 100, qPrintable(type));
            QVERIFY2(colors.title.lightness() - colors.fill.lightness() > 100, qPrintable(type));
        }
        const RoomTheme look{.joinMessageColor = Qt::darkCyan, .alertMessageColor = Qt::darkRed};
        QCOMPARE(NoticeLook::colors("join", look, false).accent, look.joinMessageColor);
        QCOMPARE(NoticeLook::colors("leave", look, false).accent, look.alertMessageColor);
        QCOMPARE(NoticeLook::colors("unsigned", look, false).accent.saturation(), 0); // grey, as nobody has signed it
        // By the WCAG formula this orange reaches only about 2.2 against white, so the text has to
        // come out darker to get to 3.
        const RoomTheme pale{.alertMessageColor = 0xFF9800};
        QVERIFY(contrast(NoticeLook::colors("leave", pale, false).text, Qt::white) >= 3);
    }

    void keepsTheLinesOfOtherLanguagesApart()
    {
        // Each line gets its own pair of marks, with the line break outside, so the first strong
        // letter of a line sets the direction of that line only. A single line needs none.
        QCOMPARE(RowTexts::linesApart("أهلا!\nHello!"), "\u2068أهلا!\u2069\n\u2068Hello!\u2069");
        QCOMPARE(RowTexts::linesApart("Hello!"), "Hello!");
    }
};

QTEST_MAIN(MessageActionsTest)
#include "test_message_actions.moc"
