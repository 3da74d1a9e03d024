// Two people write to each other, each with a program of his own, over the real media engine.
#include "base/Assets.h"
#include "chat/Chat.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"
#include "support/ScriptedDialogs.h"

#include <QTest>

namespace {

struct Writer : LivePerson {
    using LivePerson::LivePerson;

    // The latest message that he sees.
    ChatMessage latest() const
    {
        const ChatFeed *feed = chat.feed();
        return feed->data(feed->index(0), ChatFeed::Message).value<ChatMessage>();
    }
    void write(const QString &text) { chat.outgoing()->submitChatMessage(text); }

    IgnoredUsers ignored{clock, preferences};
    ChatPrivacy privacy{preferences, ignored};
    Chat chat{{ui, settings, sounds, privacy}, room};
};

} // namespace

class LiveChatTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void twoPeopleWriteToEachOther()
    {
        assets::setFolder(places::assets());
        DevService service;
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        Writer layla(service, engine.rooms(), "layla");
        Writer omar(service, engine.rooms(), "omar");
        QVERIFY(layla.enter("ليلى") && omar.enter("Omar"));
        QTRY_COMPARE(layla.people(), (QStringList{"Omar", "ليلى"}));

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
        const ChatMessage first = *layla.room.chatLog()->find(layla.latest().quotedMessage.messageId);
        QCOMPARE(first.reactions, QList<MessageReaction>({{"❤️", {omar.identity()}}}));

        layla.chat.conversations()->openPrivateChat(omar.identity());
        QTest::qWait(1000); // one message in a second
        layla.write("between us");
        QTRY_COMPARE(omar.chat.conversations()->unreadCount(), 1);
        QCOMPARE(omar.latest().text, "Good evening!");
        omar.chat.conversations()->openPrivateChat(layla.identity());
        QCOMPARE(omar.latest().text, "between us");
        QTRY_VERIFY(layla.latest().isRead);

        layla.chat.outgoing()->deleteChatMessage(layla.latest());
        QTRY_COMPARE(omar.chat.feed()->count(), 0);
    }
};

QTEST_GUILESS_MAIN(LiveChatTest)
#include "test_live_chat.moc"
