// Two people write to each other, each with a program of his own, over the real media engine.
#include "LiveWriter.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "support/Places.h"

#include <QTest>

// Each case builds its own service, clock, engine and writers, so no message or identity passes
// from one to the other. The writers are declared last and so destroyed first, while the engine
// and the service still exist.
class LiveChatTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void twoPeopleWriteToEachOther()
    {
        DevService service;
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        LiveWriter layla(service, engine.rooms(), "layla");
        LiveWriter omar(service, engine.rooms(), "omar");
        QVERIFY(layla.enter("ليلى") && omar.enter("Omar"));
        QTRY_COMPARE(layla.people(), (QStringList{"Omar", "ليلى"}));

        // The smiley becomes an emoji on the way, so the later checks, the quote among them,
        // compare with the changed text.
        layla.write("مساء الخير @Omar :)");
        QTRY_COMPARE(omar.latest().text, "مساء الخير @Omar 😊");
        QVERIFY(omar.latest().mentionsMe);
        QCOMPARE(omar.latest().senderLabel, "ليلى");
        QCOMPARE(omar.latest().id, layla.latest().id);

        omar.chat.outgoing()->sendChatReaction(omar.latest(), "❤️");
        omar.chat.outgoing()->reply(omar.latest());
        omar.write("Good evening!");
        QTRY_COMPARE(layla.latest().text, "Good evening!");
        QCOMPARE(layla.latest().quotedMessage.text, "مساء الخير @Omar 😊");
        // The quote's id leads to the original in Layla's own log. Omar reacted before he replied,
        // so once his reply is here the reaction is checked without another wait.
        const ChatMessage first = *layla.room.chatLog()->find(layla.latest().quotedMessage.messageId);
        QCOMPARE(first.reactions, QList<MessageReaction>({{"❤️", {omar.identity()}}}));

        layla.chat.conversations()->openPrivateChat(omar.identity());
        QTest::qWait(1000); // the chat takes one message a second
        layla.write("between us");
        QTRY_COMPARE(omar.chat.conversations()->unreadCount(), 1);
        // latest() follows the open conversation. Omar still has the public one open, so the
        // private line raises his unread count but doesn't show yet.
        QCOMPARE(omar.latest().text, "Good evening!");
        omar.chat.conversations()->openPrivateChat(layla.identity());
        QCOMPARE(omar.latest().text, "between us");
        QTRY_VERIFY(layla.latest().isRead);

        layla.chat.outgoing()->deleteChatMessage(layla.latest());
        QTRY_COMPARE(omar.chat.feed()->count(), 0);
    }

    // A guest signs in to answer, and both go on with the same talk.
    void aGuestAnswersUnderHisAccount()
    {
        DevService service;
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        LiveWriter guest(service, engine.rooms(), "guest");
        LiveWriter omar(service, engine.rooms(), "omar");
        QVERIFY(guest.enter("ضيف") && omar.enter("Omar"));
        QTRY_COMPARE(omar.people().size(), 2);
        // Kept as a copy, since signing in gives the guest another identity.
        const QString before = guest.identity();
        omar.chat.conversations()->openPrivateChat(before);
        omar.write("Who are you?");
        QTRY_COMPARE(guest.chat.conversations()->unreadCount(), 1);

        // This comes before the room is left and entered again, so that the talk can go on under
        // the new identity.
        guest.chat.takeAlong(storeSession(guest.session, service, "layla"));
        QTest::qWait(500); // as the program does
        wait(guest.room.leaveRoom());
        QVERIFY(guest.enter("ليلى"));
        QVERIFY(guest.identity() != before);
        // Omar does nothing here: the conversation he opened with the old identity has to move to
        // the new one by itself.
        QTRY_COMPARE(omar.chat.conversations()->openPeer(), guest.identity());
        guest.chat.conversations()->openPrivateChat(omar.identity());
        QCOMPARE(guest.latest().text, "Who are you?");
        guest.write("Layla");
        QTRY_COMPARE(omar.latest().text, "Layla");
        QTRY_VERIFY(guest.latest().hasArrived);
    }
};

QTEST_GUILESS_MAIN(LiveChatTest)
#include "test_live_chat.moc"
