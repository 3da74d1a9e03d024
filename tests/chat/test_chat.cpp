/*
 * Runs the chat against scripted members and checks what the user would see, hear and send. Most
 * tests build a ChatWorld of their own, so nothing said in one is left over in the next. What
 * others send goes in through say, receive or the media room, and what the user does goes in
 * through outgoing() and conversations(). The results are read back as rows, texts, dialogs and
 * sent packets. Time moves by clock.advance, so limits, delays and repetitions are tested without
 * waiting, and the order of packets, breaks and advances is what each test is about.
 */
#include "ChatWorld.h"

#include "base/Assets.h"
#include "chat/AnnouncementComposer.h"
#include "chat/FloodGuard.h"
#include "support/Places.h"

#include <QJsonArray>
#include <QSignalSpy>
#include <QTest>

using namespace std::chrono_literals;

// Qt Test runs each private slot as a test. A slot whose name ends in _data fills a table first,
// and its namesake then runs once for each row. A failing QCOMPARE or QVERIFY returns from the
// function it stands in, so these checks belong in the slot itself, and the helper lambdas return
// values for the slot to compare.
class ChatTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // Qt Test calls initTestCase once before the other tests, so the folder is set before the
    // first ChatWorld is built.
    void initTestCase() { assets::setFolder(places::assets()); }

    void showsWhatIsSaid()
    {
        ChatWorld chat;
        // The same two signs stand here twice. After the space they are a face and become an
        // emoji, but at the end of the address they must stay, or the link would lead elsewhere.
        chat.say(ali, "hi :) http://x.example/:)");
        const ChatMessage row = chat.rows().value(0);
        QCOMPARE(row.text, "hi 😊 http://x.example/:)");
        QCOMPARE(row.senderLabel, "Ali");
        QCOMPARE(row.senderRole, roles::member);
        QVERIFY(!row.isLocal && !row.isPrivate);

        // Somebody's messages can't give him another name, quote what nobody said, or take the id of another's message.
        const qint64 first = chat.lastId;
        chat.say(alina, "really?",
                 {{"senderName", "Ali"},
                  {"senderTp", roles::master},
                  {"quotedMessage", QJsonObject{{"messageId", first}, {"text", "I am stupid"}}}});
        QCOMPARE(chat.rows().value(1).senderLabel, "Alina");
        QCOMPARE(chat.rows().value(1).senderRole, roles::member);
        QCOMPARE(chat.rows().value(1).quotedMessage.text, row.text);
        // The id is already that of Ali's message, so the guest's text neither replaces that row
        // nor adds a third one.
        chat.say(guest, "mine", {{"messageId", first}});
        QCOMPARE(chat.texts().size(), 2);
    }

    void ringsForTheRightName_data()
    {
        // The user is Layla. A call needs the "@" and her whole name: "@Laylati" merely begins
        // with the same letters, while Arabic letters right before the "@" don't stop it from
        // counting.
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("rings");
        QTest::newRow("called") << "@Layla hello" << true;
        QTest::newRow("longer name") << "@Laylati hello" << false;
        QTest::newRow("not called") << "Layla hello" << false;
        QTest::newRow("without a space") << u"مرحبا@Layla"_qs << true;
    }
    void ringsForTheRightName()
    {
        QFETCH(QString, text);
        QFETCH(bool, rings);
        ChatWorld chat;
        chat.say(ali, text);
        QCOMPARE(chat.rows().value(0).mentionsMe, rings);
        // The mark on the row and the sound have to agree, so both are held against the same
        // column.
        QCOMPARE(chat.world.player.played.contains("mention.wav"), rings);
    }

    // Whatever a member's program sends, at most a plain row of his own may appear, and the chat must go on.
    void survivesHostileMessages_data()
    {
        QTest::addColumn<QByteArray>("packet");
        QTest::addColumn<QString>("row"); // empty when no row may appear
        // The extras are taken by value and the type and text are inserted last, so these two win
        // over an entry of the same name.
        const auto chat = [](const QString &text, QJsonObject extras = {}) {
            extras.insert("type", "chat");
            extras.insert("text", text);
            return encodeJson(extras);
        };
        // Tags are expected back letter by letter. The text is neither read as markup nor stripped
        // of it.
        QTest::newRow("html") << chat("<b>x</b><img src='x'>") << "<b>x</b><img src='x'>";
        // The three control characters go, but the printable rest of the terminal sequence stays:
        // a, then "[31m", then b.
        QTest::newRow("control characters") << chat(u"a\u0001\u001b[31m\u007fb"_qs) << "a[31mb";
        QTest::newRow("turned around") << chat(u"\u202Eevil\u202C"_qs) << "evil";
        // Each of the three signs is invisible. Once they are removed nothing is left, and an
        // empty text without a picture makes no row.
        QTest::newRow("invisible") << chat(u"\u200B\u200F\u2060"_qs) << "";
        // The "b" separates the two halves of a surrogate pair, so neither belongs to a valid
        // character. Both are dropped and "a" and "b" remain. The packet is spelled out as bytes
        // so that the escapes reach the parser as they stand.
        QTest::newRow("half a pair") << QByteArray(R"({"type":"chat","text":"a\ud83db\ude00"})") << "ab";
        QTest::newRow("only half a pair") << QByteArray(R"({"type":"chat","text":"\ud83d"})") << "";
        // A text of 5000 letters is cut to its first 1000, whereas the megabyte in the next row is
        // dropped as a whole.
        QTest::newRow("long") << chat(QString(5000, 'x')) << QString(1000, 'x');
        QTest::newRow("a megabyte") << chat(QString(1 << 20, 'x')) << "";
        // Ten emoji are the most that may be shown, as the row "ten emoji" of
        // everyTextArrivesOrComesBack has it, so eleven are dropped.
        QTest::newRow("eleven emoji") << chat(u"😀😀😀😀😀😀😀😀😀😀😀"_qs) << "";
        // Eleven letters of a script without spaces are no emoji and must be shown. In sending the
        // user's own text the chat is stricter: tellsWhyItDoesNotSend expects the same sentence to
        // be refused.
        QTest::newRow("eleven letters") << chat(u"今日は良い天気ですねえ"_qs) << u"今日は良い天気ですねえ"_qs;
        // Ali has no right to clear the chat. So "before" must stay, and the command itself must
        // not appear as a text either.
        QTest::newRow("clear all") << chat("__CLEAR_ALL_MESSAGES__") << "";
        QTest::newRow("text is a list") << QByteArray(R"({"type":"chat","text":["x"]})") << "";
        // 1e300 doesn't fit into a 64-bit integer, and the message is dropped. A negative id, in
        // the next row, costs only the id and not the text.
        QTest::newRow("huge id") << chat("x", {{"messageId", 1e300}}) << "";
        QTest::newRow("negative id") << chat("x", {{"messageId", -5}, {"ts", -9e15}}) << "x";
        // The row is still shown, but 9e18 must not become its time: the test below wants each
        // timestamp from 0 to below 8e15.
        QTest::newRow("a time that never comes") << chat("x", {{"ts", 9e18}}) << "x";
        QTest::newRow("quote is a text") << chat("x", {{"quotedMessage", "y"}}) << "x";
        QTest::newRow("quote of nothing")
            << chat("x", {{"quotedMessage", QJsonObject{{"messageId", QJsonArray()}}}}) << "x";
        // 1e14 is far beyond the 32 bits of a colour. The text must survive a colour that can't be
        // used.
        QTest::newRow("colour out of range") << chat("x", {{"textColor", 1e14}}) << "x";
        // The text is empty and the address points to a file on the user's own disk. Without the
        // picture nothing is left to show, so there is no row. The next row says the same of an
        // address on a network share.
        QTest::newRow("local picture") << chat("", {{"imageUrl", "file:///etc/passwd"}}) << "";
        QTest::newRow("share") << chat("", {{"imageUrl", "//server/share/x.png"}}) << "";
        QTest::newRow("not an object") << QByteArray("[1,2,3]") << "";
        QTest::newRow("deep") << QByteArray(5000, '[') << "";
        // Without its last byte, the closing brace, the packet is no valid JSON.
        QTest::newRow("cut off") << chat("x").chopped(1) << "";
        // The bytes FF and FE occur nowhere in valid UTF-8.
        QTest::newRow("no utf-8") << QByteArray("{\"type\":\"chat\",\"text\":\"\xff\xfe\"}") << "";
        QTest::newRow("nothing") << QByteArray() << "";
        QTest::newRow("clear all without a right") << QByteArray(R"({"type":"clear_all_messages"})") << "";
        // The packet names somebody else in "from", but it is delivered as Ali's. The field must
        // not give him a right over another's row.
        QTest::newRow("another's message")
            << QByteArray(R"({"type":"delete_message","messageId":1001,"from":"user_3_77"})") << "";
        QTest::newRow("reaction without a message")
            << QByteArray(R"({"type":"reaction","messageId":5,"emoji":"\u2764"})") << "";
        // An emoji field with words in it would be a way to write under somebody's message, so the
        // whole reaction is dropped.
        QTest::newRow("reaction with words")
            << QString(R"({"type":"reaction","messageId":1001,"emoji":"go away 👎"})").toUtf8() << "";
        QTest::newRow("reaction is a number") << QByteArray(R"({"type":"reaction","messageId":1001,"emoji":7})") << "";
        QTest::newRow("receipt for another") << QByteArray(R"({"type":"read_receipt","messageId":1001})") << "";
    }
    void survivesHostileMessages()
    {
        QFETCH(QByteArray, packet);
        QFETCH(QString, row);
        ChatWorld chat;
        chat.say(alina, "before");
        const QList<ChatMessage> before = chat.rows();
        // The bytes go in as they are, past the helpers that build proper JSON, so broken packets
        // reach the same parser as good ones.
        chat.world.media().receiveBytes(packet, "chat", ali);
        // The whole first row is compared and not just its text, so a reaction or another change
        // to Alina's message would be noticed too.
        QCOMPARE(chat.rows().mid(0, 1), before);
        // What follows the first row is what the packet has added. An empty column means no row at
        // all, not a row with an empty text.
        QCOMPARE(chat.texts().mid(1), row.isEmpty() ? QStringList() : QStringList{row});
        for (const ChatMessage &shown : chat.rows())
            QVERIFY(shown.timestampMs >= 0 && shown.timestampMs < 8e15);
        // The last check is that an ordinary message still gets through afterwards, so the bad
        // packet hasn't stopped the chat.
        chat.say(alina, "after");
        QCOMPARE(chat.texts().last(), "after");
    }

    void letsNobodyWriteInWhite()
    {
        ChatWorld chat;
        // The colours are ARGB numbers. With the first byte FF they exceed a signed 32-bit int,
        // and the suffix ll makes them 64-bit integers, which QJsonValue takes without ambiguity.
        chat.say(ali, "green", {{"textColor", 0xFF00796Bll}});
        chat.say(ali, "white", {{"textColor", 0xFFFFFFFFll}});
        // The first byte, the opacity, is 0 here. The row must show the colour 102030 in full, or
        // the text would be there without being seen.
        chat.say(ali, "glass", {{"textColor", 0x00102030}});
        QCOMPARE(chat.rows().value(0).textColor, QColor(0x00796B));
        // White becomes black, since it couldn't be read on a light ground.
        QCOMPARE(chat.rows().value(1).textColor, QColor(Qt::black));
        QCOMPARE(chat.rows().value(2).textColor, QColor(0x102030));
    }

    void takesPicturesFromMembersOnly()
    {
        ChatWorld chat;
        const QJsonObject picture{{"imageUrl", "https://tavu.example/cat.png"}};
        chat.say(ali, "", picture);
        // Each further message changes lastId, so the id of Ali's picture is kept for the quote
        // below.
        const qint64 sent = chat.lastId;
        chat.say(guest, "", picture);
        chat.say(guest, "look", picture);
        // Three messages give two rows. The guest's picture without words leaves nothing to show,
        // while "look" stays and loses its picture. The empty text is Ali's picture.
        QCOMPARE(chat.texts(), QStringList({"", "look"}));
        QCOMPARE(chat.rows().value(0).imageUrl, "https://tavu.example/cat.png");
        QCOMPARE(chat.rows().value(1).imageUrl, "");

        // A guest may still quote a member's picture. Its text is empty, so a quote must not be
        // taken for none just because it has no words.
        chat.say(guest, "nice", {{"quotedMessage", QJsonObject{{"messageId", sent}}}});
        QVERIFY(!chat.rows().value(2).quotedMessage.isNone());
    }

    void keepsFloodsOut()
    {
        ManualClock clock;
        FloodGuard guard(clock);
        QVERIFY(guard.passesChatFloodGuard(ali, "same", 0));
        // The last argument is the time in milliseconds, and the clock stands still meanwhile. The
        // spaces around the text don't make it another one, and 2900 is within three seconds of 0.
        // The dropped message still moves the mark: 5400 − 2900 = 2500 is too soon again, but 8400
        // − 5400 = 3000 is enough.
        QVERIFY(!guard.passesChatFloodGuard(ali, " same ", 2900));
        // This is less than three seconds after the last message with the same text, although that one was dropped.
        QVERIFY(!guard.passesChatFloodGuard(ali, "same", 5400));
        // The memory of the last texts is kept for each sender, so Ali's "same" doesn't hold back
        // Alina's.
        QVERIFY(guard.passesChatFloodGuard(alina, "same", 5400));
        QVERIFY(guard.passesChatFloodGuard(ali, "same", 8400)); // arrives together with the others

        // Counts how many of the messages pass. Their texts are the numbers from 0, all different
        // within one call, so the rule about equal texts doesn't blur the count of the burst. A
        // bool adds 1 or 0 to the sum.
        const auto passed = [&](int count, std::chrono::milliseconds every) {
            int passes = 0;
            for (int i = 0; i < count; ++i) {
                passes += guard.passesChatFloodGuard(ali, QString::number(i), i);
                clock.advance(every);
            }
            return passes;
        };
        // After a minute of silence the allowance is full again, whatever the checks above have
        // used of it.
        clock.advance(1min);
        QCOMPARE(passed(40, 0ms), 30); // all messages come at once, as after a broken connection
        // 400 messages at 100 ms take 40 seconds, and the burst before has left nothing. One falls
        // due every two seconds: 2, 4 and so on up to 38, which makes 19. The twentieth would fall
        // due at 40 seconds, but the last message comes at 39.9.
        QCOMPARE(passed(400, 100ms), 19); // in the long run one message in two seconds passes
    }

    void reactsAndDeletes()
    {
        ChatWorld chat;
        chat.say(ali, "one");
        const qint64 id = chat.lastId;
        // Each reaction claims in "senderIdentity" to come from staff. It has to count for the
        // member who sent it, as the lists of names below show.
        const auto react = [&](const QString &who, const QString &emoji) {
            chat.receive(who, {{"type", "reaction"}, {"messageId", id}, {"emoji", emoji}, {"senderIdentity", staff}});
        };
        react(alina, "👍");
        react(guest, "👍");
        chat.outgoing().sendChatReaction(chat.rows().value(0), "👍");
        // A second emoji from the same member replaces his first. So the guest leaves 👍, where
        // Alina and Layla remain, and stands alone under 😂.
        react(guest, "😂");
        const ChatMessage row = chat.rows().value(0);
        QCOMPARE(row.reactions, QList<MessageReaction>({{"👍", {alina, layla}}, {"😂", {guest}}}));
        QCOMPARE(chat.chat.feed()->reactorNames(row, "👍"), QStringList({"Alina", "Layla"}));

        // Alina neither wrote the message nor belongs to the staff, so nothing happens. When staff
        // delete it, a notice names both of them.
        chat.receive(alina, {{"type", "delete_message"}, {"messageId", id}});
        QCOMPARE(chat.texts(), QStringList{"one"});
        chat.receive(staff, {{"type", "delete_message"}, {"messageId", id}});
        QCOMPARE(chat.texts(), QStringList{"Omar deleted a message from Ali"});
        chat.say(ali, "two");
        chat.outgoing().reply(chat.rows().last());
        // A member who takes back his own words leaves no notice, so the one row is still that
        // about Omar. The reply that was begun must go with the message, or it would quote
        // something that is gone.
        chat.receive(ali, {{"type", "delete_message"}, {"messageId", chat.lastId}});
        QVERIFY(chat.outgoing().replyTarget().isNone());
        QCOMPARE(chat.texts().size(), 1);
    }

    void clearsForAll()
    {
        ChatWorld chat;
        chat.say(ali, "public");
        // The command clears the public chat alone. This message has to be there still when the
        // private conversation is opened below.
        chat.sayPrivately(ali, "private");
        chat.say(staff, "__CLEAR_ALL_MESSAGES__");
        QCOMPARE(chat.texts(), QStringList{"Omar cleared the chat"});
        chat.conversations().openPrivateChat(ali);
        QCOMPARE(chat.texts(), QStringList{"private"});

        // The user may clear the chat himself, but not by typing the old command.
        ChatWorld moderator({{"tp", roles::blueSupervisor}, {"member_permissions", int(Permission::CanClearChat)}});
        moderator.say(ali, "public");
        // Typed by hand the command is refused, even for somebody with the right. Only
        // clearAllChatMessages sends it.
        moderator.outgoing().submitChatMessage("__CLEAR_ALL_MESSAGES__");
        QCOMPARE(moderator.world.sent("chat").size(), 0);
        moderator.outgoing().clearAllChatMessages();
        QCOMPARE(moderator.world.sent("chat").value(0)["text"], "__CLEAR_ALL_MESSAGES__");
        QCOMPARE(moderator.texts(), QStringList());
        QVERIFY(moderator.wasTold("room.clear_chat.success"));

        // The command may get lost, too. When it is repeated, newer messages stay, also in older programs, which only
        // know its text.
        const auto repeated = [&moderator] {
            // Breaks the connection and restores it, and gives back the first chat packet sent
            // again. The list is emptied in between, so that an earlier packet can't be mistaken
            // for a repeated one.
            moderator.world.media().becomeReconnecting();
            moderator.world.media().sent.clear();
            moderator.world.media().becomeReconnected();
            return moderator.world.sent("chat").value(0);
        };
        QCOMPARE(repeated()["text"], "__CLEAR_ALL_MESSAGES__");
        moderator.say(ali, "newer");
        const QJsonObject order = repeated();
        // As long as nothing newer had been said, the repeated order still carried the old text.
        // Now that "newer" is there, the text is empty: a program that knows just the text would
        // clear everything, newer rows included.
        QCOMPARE(order["text"], "");
        ChatWorld member;
        member.say(ali, "older");
        // The ten seconds set the two lines apart, so that the order can remove one and spare the
        // other.
        member.world.clock.advance(10s);
        member.say(ali, "newer");
        member.receive(staff, order);
        // The order may come several times, as after several breaks. It leaves one notice and
        // takes nothing more away.
        member.receive(staff, order);
        QCOMPARE(member.texts(), (QStringList{"newer", "Omar cleared the chat"}));
        // The user of this world was given no right to clear the chat, so the call sends nothing.
        chat.outgoing().clearAllChatMessages();
        QCOMPARE(chat.world.sent("chat").size(), 0);
    }

    void sends()
    {
        ChatWorld chat;
        chat.say(ali, "how are you?");
        chat.outgoing().reply(chat.rows().value(0));
        // The signal is awaited once for the one submitted message. The spaces around the text go
        // and the face becomes an emoji before it is sent.
        QSignalSpy submitted(chat.chat.outgoing(), &OutgoingChat::submitted);
        chat.outgoing().submitChatMessage(" fine :) ");
        QCOMPARE(submitted.size(), 1);
        QVERIFY(chat.outgoing().replyTarget().isNone());

        const QJsonObject sent = chat.world.sent("chat").value(0);
        QCOMPARE(sent["text"], "fine 😊");
        QCOMPARE(sent["private"], false);
        // For a message to all "toLabel" is there with an explicit null, not left out.
        QVERIFY(sent.contains("toLabel") && sent["toLabel"].isNull());
        // lastId is still that of Ali's question, since what the user submits doesn't change it.
        QCOMPARE(sent["quotedMessage"]["messageId"].toInteger(), chat.lastId);
        const ChatMessage row = chat.rows().value(1);
        QVERIFY(row.isLocal);
        // The user's own row carries the id that was sent. Receipts, reactions and deletions from
        // others name that id, and would otherwise not find the row.
        QCOMPARE(row.id, sent["messageId"].toInteger());

        // Only one message a second is sent. Quicker ones wait for their turn.
        for (const char *text : {"yes", "I am", "coming"})
            chat.outgoing().submitChatMessage(text);
        // The second after "fine 😊" isn't over yet, so none of the three is shown. Three seconds
        // later all are there, in the order in which they were written.
        QCOMPARE(chat.texts().size(), 2);
        chat.world.clock.advance(3s);
        QCOMPARE(chat.texts().mid(2), QStringList({"yes", "I am", "coming"}));

        // What can't be sent is in the field again, with the message that it answers.
        chat.outgoing().reply(chat.rows().value(0));
        chat.world.media().failure = Failure{.kind = Failure::RoomDisconnected};
        chat.outgoing().submitChatMessage("wait");
        chat.outgoing().submitChatMessage("for me");
        chat.world.clock.advance(1s);
        QVERIFY(chat.wasTold("error.room_not_connected"));
        // Both texts come back into the one field, joined by a line break in the order of writing,
        // so that the second doesn't push out the first.
        QCOMPARE(chat.outgoing().draft({}), "wait\nfor me");
        QVERIFY(!chat.outgoing().replyTarget().isNone());
        // The five rows are Ali's question, "fine 😊" and the three that had waited. What failed
        // leaves no row.
        QCOMPARE(chat.texts().size(), 5);
    }

    // What somebody writes stands on the other one's screen as on his own, or it is in his field again with the reason.
    void everyTextArrivesOrComesBack_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("shown"); // empty when it comes back
        // A row whose second column is empty expects the text to be refused and given back. With
        // "same" the text must arrive unchanged.
        const auto row = [](const char *name, const QString &text, const QString &shown) {
            QTest::newRow(name) << text << shown;
        };
        const auto same = [&](const char *name, const QString &text) { row(name, text, text); };
        // A colon before a 3 would be a face elsewhere, but here it stands between a word and a
        // number. The path in the next row has several such places.
        same("a number", "رقم الغرفة:303");
        same("a path", "C:/Users (plan B) code:345 note:see");
        same("lines", "one\n\ntwo\tthree");
        // The eight characters, repeated 125 times, make 1000, and 999 without the last space.
        // That is just within the 1000 to which a received text is cut.
        same("a poem", QString("قفا نبك ").repeated(125).trimmed());
        same("ten emoji", u"😀"_qs.repeated(10));
        // The family is three emoji held together by invisible joiners, and the heart has an
        // invisible sign after it. If these were removed like other unseen signs, the picture
        // would fall apart.
        same("a family", u"👨‍👩‍👧 ❤️"_qs);
        same("a mail address", "me@tavu.example, @Ali");
        same("marks of other languages", "<b>&amp;</b> \\n %1 {name}");
        same("with marks", u"مُحَمَّدٌ ﷺ ٱلرَّحۡمَٰنِ"_qs);
        // Between the two parts of this word stands an invisible non-joiner that belongs to its
        // spelling, so it has to be kept.
        same("Persian", u"می‌خواهم"_qs);
        // The mark after "C++" is invisible but decides on which side the full stop appears.
        // Within such a text it stays, though a message of nothing but unseen signs makes no row.
        same("a sign at its side", u"أكتب C++\u200f."_qs);
        same("flags", u"🇸🇦 🏴󠁧󠁢󠁳󠁣󠁴󠁿"_qs);
        // These two have no use in the text and are taken out. The sender must see the same
        // shortened text as the receiver, and nothing goes back into the field.
        row("signs that can't be seen", u"سلام\u200b عليكم\u2069"_qs, "سلام عليكم");
        row("faces", ":) hello :D", "😊 hello 😃");
        row("eleven emoji", u"😀"_qs.repeated(11), "");
        row("a line of signs", u"━━━━━━━━━━━━ أهلاً بكم"_qs, "");
        // Typed as a message the command is treated like any refused text: it is back in the
        // field, and neither side shows it.
        row("the command that clears the chat", clearAllMarker.toString(), "");
    }
    void everyTextArrivesOrComesBack()
    {
        QFETCH(QString, text);
        QFETCH(QString, shown);
        // The one world's user writes, and what is sent is handed to the other as if Ali had
        // written it. In this way one test runs through sending and receiving.
        ChatWorld sender, receiver;
        for (const bool isPrivate : {false, true}) {
            if (isPrivate) {
                sender.conversations().openPrivateChat(ali);
                receiver.conversations().openPrivateChat(ali);
            }
            // Ten seconds before each round keep the limits out of it: the same text is sent
            // twice, and within three seconds the second would count as a repetition.
            sender.world.clock.advance(10s);
            receiver.world.clock.advance(10s);
            sender.outgoing().submitChatMessage(text);
            const QString to = isPrivate ? ali : QString();
            // The empty name stands for the public chat. A refused text must be back in the field
            // exactly as typed, with what was wrong in it, so that the user can mend it.
            QCOMPARE(sender.outgoing().draft(to), shown.isEmpty() ? text : QString());
            // The list isn't emptied between the rounds, so the second also hands over the public
            // message again. It makes no difference, as its id is known and the private
            // conversation is what is shown.
            for (const QJsonObject &message : sender.world.sent("chat"))
                receiver.receive(ali, message);
            const QStringList expected = shown.isEmpty() ? QStringList() : QStringList(shown);
            QCOMPARE(sender.texts(), expected);
            QCOMPARE(receiver.texts(), expected);
        }
    }

    // The connection for messages may be dead long before anybody notices, while the service still answers.
    void repeatsWhatMayBeLost()
    {
        ChatWorld chat;
        // When the connection breaks, at 35 seconds, the first message is 30 seconds old and the
        // second 15. The younger one alone may have gone into a dead connection and is sent again.
        chat.world.clock.advance(5s);
        chat.outgoing().submitChatMessage("It has arrived");
        chat.world.clock.advance(15s);
        chat.outgoing().submitChatMessage("Can you hear me?");
        chat.world.clock.advance(15s);
        const qint64 id = chat.rows().last().id;
        chat.world.media().becomeReconnecting();
        chat.world.clock.advance(5s);
        // The list is emptied before the connection returns, so it holds just what is repeated.
        // The repeated message keeps its id, by which those who already have it drop it.
        chat.world.media().sent.clear();
        chat.world.media().becomeReconnected();
        const QList<QJsonObject> sent = chat.world.sent("chat");
        QCOMPARE(sent.size(), 1);
        QCOMPARE(sent[0]["text"], "Can you hear me?");
        QCOMPARE(sent[0]["messageId"].toInteger(), id);
    }

    // The others drop what a muted member repeats.
    void tellsThatNobodyMayHaveReadHisLastWords()
    {
        // Four cases: each of the two mutes after each of the two times. Only the chat mute after
        // 10 seconds gives the notice. That message was young enough to be repeated, and the mute
        // makes others drop it. The one written 60 seconds before the break isn't in doubt, and a
        // mute of the microphone doesn't touch texts.
        for (const char *muted : {"chat", "mic"}) {
            for (const auto writtenBefore : {10s, 60s}) {
                ChatWorld chat;
                chat.world.clock.advance(1min);
                chat.outgoing().submitChatMessage("Can you hear me?");
                chat.world.clock.advance(writtenBefore);
                chat.world.media().becomeReconnecting();
                chat.world.clock.advance(5s);
                chat.world.media().becomeReconnected();
                // The mute becomes known only after the connection is back, when the message may
                // already have been repeated in vain.
                chat.world.clock.advance(3s);
                chat.world.room.mutes()->setOwn(MuteStatus::kindsNamed(muted), {.isOn = true});
                const bool isLost = QLatin1String(muted) == "chat" && writtenBefore == 10s;
                QCOMPARE(chat.texts().count(chat.world.texts.text("chat.perhaps_dropped")), isLost ? 1 : 0);
            }
        }
    }

    // After a server's restart, everybody comes back at a different time.
    void tellsWhoComesBackLaterWhatHeHasMissed()
    {
        ChatWorld chat;
        ScriptedMediaRoom &media = chat.world.media();
        chat.outgoing().submitChatMessage("Can you hear me?");
        media.becomeReconnecting();
        // The two leave while the user's own connection is broken as well. That they come back 30
        // seconds later must still bring them what they have missed.
        media.removeParticipant(ali);
        media.removeParticipant(alina);
        media.becomeReconnected();
        chat.world.clock.advance(30s);
        media.sent.clear();
        media.addParticipant({.identity = ali});
        media.addParticipant({.identity = alina});
        media.addParticipant({.identity = "user_99_77"}); // somebody who is in the room for the first time
        chat.world.clock.advance(3s);
        QStringList to;
        // Other packets may be sent to whoever arrives, so just those of the type "chat" are
        // counted.
        for (const auto &sent : std::as_const(media.sent)) {
            if (sent.message["type"] == "chat")
                to << sent.to;
        }
        // Each of the two gets the message once and addressed to him. The newcomer gets nothing,
        // since it was said before he came.
        QCOMPARE(to, (QStringList{ali, alina}));
        QCOMPARE(chat.texts().join(u' ').count("joined"), 1); // the two others count as members who never left
    }

    // Only his own connection was broken, and he is back before the others saw him leave.
    void tellsWhoComesBackAtOnceWhatHeHasMissed()
    {
        ChatWorld chat;
        ScriptedMediaRoom &media = chat.world.media();
        chat.outgoing().submitChatMessage("He has heard this");
        // When Ali's connection is replaced, the first message is 80 seconds old and the second
        // 20. Only "Ali?" can have been missed.
        chat.world.clock.advance(1min);
        chat.outgoing().submitChatMessage("Ali?");
        chat.world.clock.advance(20s);
        media.sent.clear();
        // The copy has the same identity and another sid, and no removal came before it. The
        // changed sid is the one sign that he has connected anew.
        MediaParticipant anew = *media.find(ali);
        anew.sid = "PA_another";
        media.addParticipant(anew);
        chat.world.clock.advance(3s);
        const QList<QJsonObject> sent = chat.world.sent("chat");
        QCOMPARE(sent.size(), 1);
        QCOMPARE(sent[0]["text"], "Ali?");
        QCOMPARE(media.sent.last().to, QStringList(ali));
    }

    // Ali writes as much as he may, also while he sends again what the user has missed.
    void readsAllThatWasWrittenWhileHeWasAway()
    {
        ChatWorld chat;
        int written = 0;
        // Builds one line of Ali's. The age is given twice, as the time of writing and as the
        // milliseconds since then, and the running number serves as the id too, so no line is
        // taken for another.
        const auto receive = [&](std::chrono::seconds age) {
            ++written;
            const qint64 writtenAt = chat.world.clock.msSinceEpoch() - std::chrono::milliseconds(age).count();
            chat.receive(ali, {{"type", "chat"},
                               {"number", written},
                               {"messageId", written},
                               {"text", QString("line %1").arg(written)},
                               {"ts", writtenAt},
                               {"age", qint64(std::chrono::milliseconds(age).count())}});
        };
        chat.world.media().becomeReconnecting();
        chat.world.clock.advance(20s);
        chat.world.media().becomeReconnected();
        // Sixty lines, aged from 120 down to 2 seconds, arrive at one moment. That is twice the 30
        // that pass at once in keepsFloodsOut, yet as repeated lines they must all be read.
        for (int late = 60; late > 0; --late)
            receive(late * 2s);
        // Then comes a new line every two seconds, as fast as is allowed in the long run. The late
        // ones must not have used up what these need: all 120 lines are expected.
        for (int line = 0; line < 60; ++line) {
            receive(0s);
            chat.world.clock.advance(2s);
        }
        QCOMPARE(chat.texts().filter("line").size(), written);
    }

    void putsWhatComesLateWhereItBelongs()
    {
        ChatWorld chat;
        chat.say(ali, "1");
        // The two packets are made now, before "4" is said, but delivered after it, and the third
        // before the second. Their place comes from when Ali made them and not from when they
        // arrive.
        const QJsonObject second = chat.message("2"), third = chat.message("3");
        chat.say(alina, "hello");
        chat.say(ali, "4");
        chat.receive(ali, third);
        chat.receive(ali, second);
        // They are put right before "4", Ali's next line, and so stay behind Alina's "hello",
        // which had already been shown there.
        QCOMPARE(chat.texts(), (QStringList{"1", "hello", "2", "3", "4"}));
    }

    // Each member sends again what he has said. Between the lines of one the answers of the others would be missing.
    void readsAMissedTalkInItsOrder()
    {
        ChatWorld chat;
        chat.say(ali, "before");
        const auto begin = chat.world.clock.msSinceEpoch();
        // Gives a line the age it would have if said so many seconds after the beginning. At 25
        // seconds a line said at 5 is 20 seconds old. At 27 seconds the answer said at 10 is 17
        // seconds old.
        const auto repeat = [&](const QString &sender, const QString &text, std::chrono::seconds saidAt) {
            QJsonObject line = chat.message(text);
            line["age"] = chat.world.clock.msSinceEpoch() - begin - std::chrono::milliseconds(saidAt).count();
            chat.receive(sender, line);
        };
        chat.world.media().becomeReconnecting();
        chat.world.clock.advance(25s);
        chat.say(alina, "there he is"); // the first to arrive, while the connection isn't quite restored
        chat.world.media().becomeReconnected();
        chat.say(alina, "welcome back");
        repeat(ali, "first question", 5s);
        repeat(ali, "second question", 15s);
        chat.world.clock.advance(2s);
        repeat(alina, "first answer", 10s);
        repeat(alina, "second answer", 20s);
        const QString gap = chat.world.texts.text("chat.interrupted");
        // The four late lines are ordered by when they were said, at 5, 10, 15 and 20 seconds,
        // though both questions arrived before both answers. They go below the line that marks the
        // gap and above what was said at 25 seconds, although that was on the screen first.
        QCOMPARE(chat.texts(), (QStringList{"before", gap, "first question", "first answer", "second question",
                                            "second answer", "there he is", "welcome back"}));
    }

    void tellsWhereMessagesMayBeMissing()
    {
        ChatWorld chat;
        chat.sayPrivately(ali, "psst");
        const auto beAway = [&](std::chrono::seconds time) {
            chat.world.media().becomeReconnecting();
            chat.world.clock.advance(time);
            chat.world.media().becomeReconnected();
        };
        const QString line = chat.world.texts.text("chat.interrupted");
        beAway(7s);
        // A connection that has just begun may break at once, and begin anew.
        chat.world.media().becomeReconnecting();
        // The second break follows with no time in between, and Ali seems to leave and return in
        // it. Both breaks together may leave no more than one line.
        chat.world.media().removeParticipant(ali);
        chat.world.media().addParticipant({.identity = ali});
        chat.world.media().becomeReconnected();
        QCOMPARE(chat.texts(), QStringList(line));
        chat.conversations().openPrivateChat(ali);
        // The private conversation gets its own line, since Ali may have written there as well.
        QCOMPARE(chat.texts(), (QStringList{"psst", line}));

        // There is no such line after a very short break, nor when nobody else was there who could have written.
        beAway(1s);
        QCOMPARE(chat.texts().size(), 2);
        chat.conversations().closePrivateChat();
        chat.world.media().becomeReconnecting();
        chat.world.clock.advance(7s);
        // All the others leave during the break, but they were there when it began and may have
        // written. So the line comes a second time in the public chat. In the break after that
        // nobody was there from the start, and the number stays at 2.
        for (const QString &member : {ali, alina, staff, guest})
            chat.world.media().removeParticipant(member); // perhaps after a last word
        chat.world.media().becomeReconnected();
        QCOMPARE(chat.texts().count(line), 2);
        beAway(7s);
        QCOMPARE(chat.texts().count(line), 2);
    }

    // The stay may end while he writes.
    void keepsWhatWasBegunUntilHeIsBack()
    {
        ChatWorld chat;
        // Leaves the room, lets something happen while the user is in none, enters the given room
        // and returns what is in the public field there.
        const auto draftAfter = [&](const std::function<void()> &event, qint64 room) {
            chat.world.room.leaveRoom();
            event();
            chat.world.enter({}, room);
            return chat.outgoing().draft({});
        };
        chat.outgoing().keepDraft({}, "I was just say");
        QCOMPARE(draftAfter([] {}, 78), "");
        // The draft belongs to the room 77. It wasn't shown in 78, and the visit there hasn't lost
        // it either.
        QCOMPARE(draftAfter([] {}, 77), "I was just say");
        const auto becomeSomebodyElse = [&] {
            // The time is in seconds, hence the division by 1000, and lies 360,000 seconds or 100
            // hours ahead, so the session is valid. The draft must not appear for another account,
            // even in the same room.
            chat.world.session.saveSession("other", chat.world.clock.msSinceEpoch() / 1000 + 360'000, {.id = 8});
        };
        QCOMPARE(draftAfter(becomeSomebodyElse, 77), "");
    }

    // Older programs drop messages that come too fast. So what is sent again must not be too much for them, as long as
    // he writes nothing new.
    void repeatsNoFasterThanTheOthersRead()
    {
        ChatWorld chat;
        chat.sayPrivately(ali, "psst");
        chat.world.clock.advance(30s);
        for (int i = 0; i < 9; ++i) {
            // Five different lines alternate with four times "ok", 2.6 seconds apart. Sent again
            // in a heap, the equal ones would break the rule about equal texts and all of them the
            // rule about speed.
            chat.outgoing().submitChatMessage(i % 2 ? "ok" : QString("line %1").arg(i));
            chat.world.clock.advance(1300ms);
        }
        const ChatMessage deleted = chat.rows().first();
        // One message is taken back before the break. The deletion has to be repeated, but the
        // message itself must not come again.
        QVERIFY(chat.outgoing().deleteChatMessage(deleted));
        chat.world.media().becomeReconnecting();
        // He reads Ali's message while the connection is broken. The receipt must not be lost and
        // is expected once it is restored.
        chat.conversations().openPrivateChat(ali); // reads what he wrote
        chat.world.media().sent.clear();
        chat.world.media().becomeReconnected();
        QCOMPARE(chat.world.sent("read_receipt").size(), 1);
        QCOMPARE(chat.world.sent("delete_message").size(), 1);
        chat.conversations().closePrivateChat();
        // Nine were written and one was deleted, so eight different ids have to arrive.
        const qsizetype written = chat.rows().size();

        // These allowances play an older program on the same clock: one equal text in three
        // seconds, and five messages of any kind in five seconds.
        Allowances theirs(chat.world.clock);
        qsizetype seen = 0;
        QSet<qint64> arrived;
        // Each second what is new in the list is judged. The index runs on, so no packet is
        // counted twice, and a minute leaves time for the slow repetition to finish.
        for (int second = 0; second < 60; ++second) {
            const QList<QJsonObject> sent = chat.world.sent("chat");
            for (; seen < sent.size(); ++seen) {
                const QString text = sent[seen]["text"].toString();
                arrived << sent[seen]["messageId"].toInteger();
                QVERIFY(theirs.take(text, {1, 3s}) && theirs.take({}, {5, 5s}));
            }
            chat.world.clock.advance(1s);
        }
        QCOMPARE(arrived.size(), written);
        QVERIFY(!arrived.contains(deleted.id));
    }

    // A notice that he writes too fast must not come because of what his program sends again.
    void letsHisNewWordsGoFirst()
    {
        ChatWorld chat;
        const auto write = [&](const QString &text) {
            chat.outgoing().submitChatMessage(text);
            chat.world.clock.advance(1300ms);
        };
        for (int i = 0; i < 8; ++i)
            write(QString("before %1").arg(i));
        chat.world.media().becomeReconnecting();
        // Eight lines wait to be repeated when the user goes on writing at the same pace as
        // before. If both drew on one allowance without order, his new lines would be refused or
        // wait behind the old ones.
        chat.world.clock.advance(6s);
        chat.world.media().becomeReconnected();
        for (int i = 0; i < 4; ++i)
            write(QString("after %1").arg(i));
        QVERIFY(!chat.wasTold("warning.rate_limited"));
        QCOMPARE(chat.texts().last(), "after 3");
    }

    void whoHasLeftKeepsHisName()
    {
        ChatWorld chat;
        chat.say(ali, "hello");
        chat.receive(alina, {{"type", "reaction"}, {"messageId", chat.lastId}, {"emoji", "👍"}});
        // The name has to be kept in two places: in a conversation without any message, and under
        // a message to which she reacted. Neither can ask the list of members once she has gone.
        chat.conversations().openPrivateChat(alina); // nothing has been said there yet
        chat.world.media().removeParticipant(alina);
        QCOMPARE(chat.conversations().open().peerName, "Alina");
        QCOMPARE(chat.outgoing().input(), OutgoingChat::PeerOffline);
        chat.conversations().closePrivateChat();
        QCOMPARE(chat.chat.feed()->reactorNames(chat.rows().first(), "👍"), QStringList("Alina"));
    }

    void whatComesTwiceIsDroppedBeforeItCounts()
    {
        ChatWorld chat;
        const QJsonObject first = chat.message("first"), second = chat.message("second");
        // The eight copies have one id. If each counted against Ali's allowance, the repetitions
        // could push out "second", which is really new.
        for (int i = 0; i < 8; ++i)
            chat.receive(ali, first);
        chat.receive(ali, second);
        QCOMPARE(chat.texts(), (QStringList{"first", "second"}));

        // Staff delete a message that hasn't even arrived yet.
        const QJsonObject late = chat.message("late");
        // One message is already shown, the other still on its way. The deletion has to be
        // remembered for both, since their packets come again below, and a late copy must not
        // bring back what staff removed.
        for (const QJsonObject &message : {first, late})
            chat.receive(staff, {{"type", "delete_message"}, {"messageId", message["messageId"]}});
        chat.receive(ali, first);
        chat.receive(ali, late);
        QVERIFY(!chat.texts().contains("first") && !chat.texts().contains("late"));
        // A packet without an id can't be compared with earlier ones, but it is shown and not
        // taken for a copy.
        chat.receive(ali, {{"type", "chat"}, {"text", "without a number"}});
        QCOMPARE(chat.texts().last(), "without a number");
    }

    void tellsWhyItDoesNotSend_data()
    {
        QTest::addColumn<QJsonObject>("grant");
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("to");
        QTest::addColumn<QString>("told");
        QTest::newRow("muted") << QJsonObject{{"is_chat_muted", true}} << "x"
                               << ""
                               << "error.muted_chat";
        QTest::newRow("emoji") << QJsonObject() << u"😀😀😀😀😀😀😀😀😀😀😀"_qs << ""
                               << "error.max_emoji_count";
        // These are just three pictures on the screen, but each is joined from several emoji. They
        // are refused with a sentence of their own, while a single family passes in
        // everyTextArrivesOrComesBack.
        QTest::newRow("three families") << QJsonObject() << u"👨‍👩‍👧👨‍👩‍👧👨‍👩‍👧"_qs
                                        << ""
                                        << "error.max_joined_emoji";
        // When received, the same sentence is shown, as survivesHostileMessages expects. It is the
        // user's own sending that is held to the stricter count, so that older programs don't
        // silently drop it.
        QTest::newRow("letters that older clients take for emoji")
            << QJsonObject() << u"今日は良い天気ですねえ"_qs << ""
            << "error.max_sign_count";
        QTest::newRow("private mute") << QJsonObject{{"is_private_muted", true}} << "x" << ali << "error.muted_private";
        QTest::newRow("visitor") << QJsonObject{{"tp", roles::visitor}, {"private_chat_members_only", true}} << "x"
                                 << ali << "error.private_chat_members_only";
    }
    void tellsWhyItDoesNotSend()
    {
        QFETCH(QJsonObject, grant);
        QFETCH(QString, text);
        QFETCH(QString, to);
        QFETCH(QString, told);
        ChatWorld chat(grant);
        // For a private talk the refusal comes on opening it, before anything is written. For the
        // public chat it comes on sending.
        if (!to.isEmpty())
            chat.conversations().openPrivateChat(to);
        else
            chat.outgoing().submitChatMessage(text);
        if (to.isEmpty())
            QVERIFY(chat.wasTold(told, {{"max", "10"}}));
        else
            QCOMPARE(chat.dialogs.latest["text"], chat.world.texts.text(told));
        QCOMPARE(chat.conversations().openPeer(), "");
        QCOMPARE(chat.world.sent("chat").size(), 0);

        // The user can still answer in a conversation that the other member has begun.
        if (to.isEmpty())
            return;
        // Once the other member has written, the same conversation opens and the same text is
        // sent. These limits concern beginning a talk, not answering in one.
        chat.sayPrivately(to, "hello");
        chat.conversations().openPrivateChat(to);
        chat.outgoing().submitChatMessage(text);
        QCOMPARE(chat.world.sent("chat").size(), 1);
    }

    void tellsHowLongTheMuteStillLasts()
    {
        ChatWorld chat;
        const QDateTime end = chat.world.clock.now().addSecs(120);
        chat.world.media().receive({{"type", "floor_control"},
                                    {"action", "MUTE_CHAT"},
                                    {"target", layla},
                                    {"expires_at", end.toUTC().toString(Qt::ISODate)}},
                                   "", staff);
        QCOMPARE(chat.outgoing().input(), OutgoingChat::Muted);
        QString shown = chat.outgoing().muteRemaining();
        // The text is read again only when inputChanged is emitted, as a view would do it. If the
        // signal didn't come while time passes, it would still show the first value below.
        connect(&chat.outgoing(), &OutgoingChat::inputChanged, this, [&] { shown = chat.outgoing().muteRemaining(); });
        // 120 − 90 = 30 seconds remain. Another 45 make 135, past the end, and the field must open
        // by the clock alone, without a packet that lifts the mute.
        chat.world.clock.advance(90s);
        QCOMPARE(shown, "Time remaining: 30 seconds");
        chat.world.clock.advance(45s);
        QCOMPARE(chat.outgoing().input(), OutgoingChat::Open);
    }

    void talksPrivately()
    {
        ChatWorld chat;
        Conversations &conversations = chat.conversations();
        chat.say(ali, "to all");
        chat.sayPrivately(ali, "one");
        chat.sayPrivately(alina, "two");
        chat.sayPrivately(ali, "three");
        QCOMPARE(chat.texts(), QStringList{"to all"});
        QCOMPARE(conversations.unreadCount(), 3);
        QVERIFY(chat.world.player.played.contains("private.mp3"));
        // The conversation with the latest message comes first: Ali wrote "three" after Alina's
        // "two". His two messages are unread, hers makes the third.
        const auto first =
            conversations.data(conversations.index(0), Conversations::Conversation).value<PrivateConversation>();
        QCOMPARE(first.peerName, "Ali");
        QCOMPARE(first.lastText, "three");
        QCOMPARE(first.unreadCount, 2);

        // When the user reads a message, its sender is told once. What the user writes is sent to him alone.
        conversations.openPrivateChat(ali);
        QCOMPARE(chat.texts(), QStringList({"one", "three"}));
        QCOMPARE(conversations.unreadCount(), 1);
        // One receipt for each of Ali's two messages. Alina's message stays unread, and nothing is
        // sent for it.
        QCOMPARE(chat.world.sent("read_receipt").size(), 2);
        QCOMPARE(chat.world.media().sent.last().to, QStringList{ali});
        chat.outgoing().sendChatReaction(chat.rows().last(), "❤️");
        QCOMPARE(chat.world.sent("reaction").size(), 1);
        QCOMPARE(chat.world.media().sent.last().to, QStringList{ali});
        // The conversation is open, so "four" counts as read at once and its receipt goes out.
        // Opening the conversation again must not send another: 2 + 1 = 3.
        chat.sayPrivately(ali, "four");
        QCOMPARE(conversations.unreadCount(), 1);
        conversations.openPrivateChat(ali);
        QCOMPARE(chat.world.sent("read_receipt").size(), 3);
        chat.outgoing().submitChatMessage("five");
        QCOMPARE(chat.world.media().sent.last().to, QStringList{ali});
        QVERIFY(!chat.rows().last().isRead);
        const qint64 id = chat.world.sent("chat").value(0)["messageId"].toInteger();
        // Alina isn't the one to whom "five" was sent, so her receipt changes nothing, even with
        // the right id. Only Ali's does.
        chat.receive(alina, {{"type", "read_receipt"}, {"messageId", id}});
        QVERIFY(!chat.rows().last().isRead);
        chat.receive(ali, {{"type", "read_receipt"}, {"messageId", id}});
        QVERIFY(chat.rows().last().isRead);
        QVERIFY(chat.outgoing().deleteChatMessage(chat.rows().last()));
        QCOMPARE(chat.world.sent("delete_message").size(), 1);
        QCOMPARE(chat.world.media().sent.last().to, QStringList{ali});

        // Messages don't count as read while the window isn't in front.
        chat.chat.setWindowActive(false);
        chat.sayPrivately(ali, "six");
        // Alina's "two" and the new "six" make 2, although the conversation with Ali is open. As
        // soon as the window is in front again, "six" is seen and 1 remains.
        QCOMPARE(conversations.unseenCount(), 2);
        chat.chat.setWindowActive(true);
        QCOMPARE(conversations.unseenCount(), 1);

        // What was said in private can't be quoted in the public chat.
        chat.say(ali, "look", {{"quotedMessage", QJsonObject{{"messageId", chat.lastId}}}});
        // The public list is read directly here, as rows() shows the private conversation that is
        // open. The quote would have carried private words into the public chat.
        QVERIFY(chat.world.room.chatLog()->chatMessages().last().quotedMessage.isNone());
        // The reply was begun in the conversation with Ali. Closing it must drop the reply, or the
        // next public message would answer a private one.
        chat.outgoing().reply(chat.rows().last());
        conversations.closePrivateChat();
        QVERIFY(chat.outgoing().replyTarget().isNone());

        const QString photo = "https://pictures.example/photo.png";
        chat.say(ali, "", {{"private", true}, {"imageUrl", photo}});
        QSignalSpy deleted(&chat.chat, &Chat::pictureDeleted);
        conversations.deletePrivateConversation(ali);
        // The signal names the picture of the deleted conversation once. Alina's conversation and
        // the public rows stay.
        QCOMPARE(deleted, QList<QVariantList>{{photo}});
        QCOMPARE(conversations.count(), 1);
        QCOMPARE(chat.texts(), QStringList({"to all", "look"}));
    }

    void forgetsWhatWasDeletedInPrivate()
    {
        ChatWorld chat;
        Conversations &conversations = chat.conversations();
        QList<qint64> ids;
        for (const QString text : {"one", "two", "three", "four"}) {
            chat.sayPrivately(ali, text);
            ids << chat.lastId;
            // After "two" the conversation is opened and closed, so the first two are read and the
            // last two unread. That makes the count differ from the number of messages.
            if (text == "two") { // he has read these
                conversations.openPrivateChat(ali);
                conversations.closePrivateChat();
            }
        }
        // Ali deletes one of his messages, and the result is the last text and the unread count in
        // one string.
        const auto afterDeleting = [&](int place) {
            chat.receive(ali, {{"type", "delete_message"}, {"messageId", ids[place]}});
            const PrivateConversation shown = conversations.with(ali);
            return shown.lastText + u' ' + QString::number(shown.unreadCount);
        };
        // A read message above the last one changes neither. Without "four" the last text is
        // "three" and one is unread, without "three" it is "two" and none. Without "two" nothing
        // is left, so the text before the space is empty.
        QCOMPARE(afterDeleting(0), "four 2");
        QCOMPARE(afterDeleting(3), "three 1");
        QCOMPARE(afterDeleting(2), "two 0");
        QCOMPARE(afterDeleting(1), " 0");
    }

    // A message's tick is shown when the message has arrived.
    void tellsWhetherAPrivateMessageHasArrived()
    {
        ChatWorld chat({{"private_chat_members_only", true}}); // Layla is one
        ScriptedMediaRoom &media = chat.world.media();
        chat.conversations().openPrivateChat(ali);
        // The two seconds before each message keep it from waiting for its turn, so the last row
        // is the one just written and its id can be returned.
        const auto write = [&](const QString &text) {
            chat.world.clock.advance(2s);
            chat.outgoing().submitChatMessage(text);
            return chat.rows().last().id;
        };
        const auto confirm = [&](const QString &sender, qint64 id) {
            chat.receive(sender, {{"type", "delivery_receipt"}, {"messageId", id}});
            return chat.rows().last().hasArrived;
        };
        qint64 id = write("one");
        QVERIFY(!chat.rows().last().hasArrived);
        chat.world.clock.advance(40s);
        QVERIFY(!chat.rows().last().hasArrived); // his connection may be broken
        chat.world.clock.advance(30s); // his program is older, and doesn't confirm messages
        // After 40 seconds without a confirmation the tick is still missing, after 70 it is there.
        // A program that never confirms must not leave it open for good.
        QVERIFY(chat.rows().last().hasArrived);
        id = write("two");
        // Only the member to whom the message went can confirm it. Alina's receipt with the right
        // id is ignored.
        QVERIFY(!confirm(alina, id));
        QVERIFY(confirm(ali, id));

        // His connection is broken, but nobody has noticed yet.
        id = write("three");
        chat.world.clock.advance(15s);
        media.removeParticipant(ali);
        // Ali leaves 15 seconds after the message, unconfirmed, so it is marked as lost at once
        // and not given a tick when the time runs out.
        QVERIFY(chat.rows().last().isLost);
        chat.world.clock.advance(1min);
        media.sent.clear();
        media.addParticipant({.identity = ali});
        chat.world.clock.advance(3s);
        QCOMPARE(chat.world.sent("chat").size(), 1);
        // When he returns, the message goes out once more under its old id. It is no longer lost
        // then, but has no tick until he confirms it.
        QCOMPARE(chat.world.sent("chat").first()["messageId"].toInteger(), id);
        QVERIFY(!chat.rows().last().isLost && !chat.rows().last().hasArrived);
        QVERIFY(confirm(ali, id));

        // The other member's program sends a message again when it hasn't got the confirmation, which is then repeated.
        for (int i = 1; i <= 2; ++i) {
            // Both packets have the id 77. The second is a copy, but it shows that the first
            // receipt didn't get through, so it has to be answered again.
            chat.receive(ali, {{"type", "chat"}, {"messageId", 77}, {"text", "hello"}, {"private", true}});
            QCOMPARE(chat.world.sent("delivery_receipt").size(), i);
        }
        QCOMPARE(media.sent.last().to, QStringList(ali));
    }

    void shutsOut()
    {
        ChatWorld chat;
        Conversations &conversations = chat.conversations();
        chat.say(ali, "one");
        chat.say(alina, "two");
        chat.sayPrivately(alina, "psst");
        conversations.openPrivateChat(alina);
        conversations.closePrivateChat();
        // This message is unread when she is ignored below. The one before it was read, so the
        // count is 1.
        chat.sayPrivately(alina, "listen!");
        QCOMPARE(conversations.unreadCount(), 1);
        conversations.openPrivateChat(alina);
        chat.privacy.setUserIgnored(alina, true);
        // Ignoring her closes the conversation that is open and hides her public rows as well, not
        // only what she says from now on.
        QCOMPARE(conversations.openPeer(), "");
        QCOMPARE(chat.texts(), QStringList{"one"});
        // What she says while she is ignored is dropped for good. Afterwards "two" is back, since
        // it was only hidden, but "three" isn't.
        chat.say(alina, "three");
        conversations.openPrivateChat(alina); // the conversation with an ignored member can still be opened
        chat.world.media().receive({{"type", "floor"}, {"action", "profile"}, {"from", ali}, {"status", "busy"}},
                                   "floor", ali);
        // The change in Ali's profile has nothing to do with Alina, so it must not close the
        // conversation that was opened on purpose.
        QCOMPARE(conversations.openPeer(), alina);
        conversations.closePrivateChat();
        chat.privacy.setUserIgnored(alina, false);
        QCOMPARE(chat.texts(), QStringList({"one", "two"}));

        conversations.togglePrivateChatBlock("user_2_5"); // Ali, as he was called in another room
        chat.sayPrivately(ali, "psst");
        // The block holds for the account and not for the name in one room, so it also stops Ali
        // here. Toggling it below under his present name lifts it.
        QCOMPARE(conversations.unreadCount(), 0);
        conversations.togglePrivateChatBlock(ali);

        chat.privacy.setRejectPrivateMessages(true);
        // The others' programs learn of the setting through the profile packet, so that they
        // needn't let their users write in vain. The packet from Ali below shows the same from the
        // other side.
        QCOMPARE(chat.world.sent("floor").last()["rejectPM"], true);
        chat.sayPrivately(ali, "psst");
        // The one conversation is Alina's. Neither the blocked nor the rejected message of Ali's
        // has begun another.
        QCOMPARE(conversations.count(), 1);

        chat.world.media().receive({{"type", "floor"}, {"action", "profile"}, {"from", ali}, {"rejectPM", true}},
                                   "floor", ali);
        conversations.openPrivateChat(ali);
        QCOMPARE(conversations.openPeer(), "");
        QCOMPARE(chat.dialogs.open, QStringList{"NoPrivateChatDialog"});
    }

    // Whoever doesn't want somebody's private messages gets only his answers.
    void letsOnlyAnswersThrough_data()
    {
        QTest::addColumn<QJsonObject>("grant");
        // The column holds a function, so that each row can forbid Ali's messages in its own way
        // while the test stays the same.
        QTest::addColumn<std::function<void(ChatWorld &)>>("forbid");
        using Forbid = std::function<void(ChatWorld &)>;
        const QJsonObject membersOnly{{"private_chat_members_only", true}};
        QTest::newRow("he takes none") << QJsonObject()
                                       << Forbid([](ChatWorld &chat) { chat.privacy.setRejectPrivateMessages(true); });
        QTest::newRow("Ali is muted") << QJsonObject() << Forbid([](ChatWorld &chat) {
            chat.world.media().receive({{"type", "floor_control"}, {"action", "MUTE_PRIVATE"}, {"target", ali}}, "",
                                       staff);
        });
        QTest::newRow("Ali is a visitor") << membersOnly << Forbid([](ChatWorld &chat) {
            chat.world.media().change(ali, [](MediaParticipant &him) { him.metadata = metadata(roles::visitor); });
        });
    }
    void letsOnlyAnswersThrough()
    {
        QFETCH(QJsonObject, grant);
        QFETCH(std::function<void(ChatWorld &)>, forbid);
        ChatWorld chat(grant);
        // Lets Ali write and compares two things: whether the text is shown, and whether a receipt
        // for this very message was sent. If one is so without the other, Ali would believe
        // something false, and the result is "a false tick".
        const auto outcome = [&](const QString &text) -> QString {
            chat.world.media().sent.clear();
            chat.sayPrivately(ali, text);
            const bool isShown = chat.conversations().with(ali).lastText == text;
            const QList<QJsonObject> ticks = chat.world.sent("delivery_receipt");
            const bool hasTick = !ticks.isEmpty() && ticks.last()["messageId"].toInteger() == chat.lastId;
            return isShown == hasTick ? isShown ? "shown" : "dropped" : "a false tick";
        };
        QCOMPARE(outcome("psst"), "shown");
        forbid(chat);
        QCOMPARE(outcome("hey"), "dropped");
        chat.conversations().openPrivateChat(ali);
        chat.outgoing().submitChatMessage("stop it");
        // It was Ali who began this talk. That the user replies once doesn't turn Ali's further
        // messages into answers, so they are still dropped.
        QCOMPARE(outcome("no"), "dropped");

        // After he has left, whoever writes first begins a new talk.
        const MediaParticipant back = *chat.world.media().find(ali);
        // The copy was taken after the ban, so Ali returns with the metadata he had then. In the
        // row about the visitor he is still one.
        chat.world.media().removeParticipant(ali);
        chat.world.media().addParticipant(back);
        // Now the user writes first, and what Ali writes counts as an answer. Deleting the
        // conversation below doesn't take this back from him.
        chat.outgoing().submitChatMessage("What did you want?");
        QCOMPARE(outcome("to tell you something"), "shown");
        chat.conversations().deletePrivateConversation(ali);
        QCOMPARE(outcome("are you there?"), "shown");
    }

    void emptiesTheQuotesOfWhatIsDeleted()
    {
        ChatWorld chat;
        chat.say(ali, "my number is …");
        const qint64 number = chat.lastId;
        // The quote has its own copy of the words on the screen. When Ali deletes his message,
        // they must go from there too, while Alina's own text stays.
        chat.say(alina, "I have it", {{"quotedMessage", QJsonObject{{"messageId", number}}}});
        QCOMPARE(chat.rows().last().quotedMessage.text, "my number is …");
        chat.receive(ali, {{"type", "delete_message"}, {"messageId", number}});
        QCOMPARE(chat.texts(), QStringList("I have it"));
        QVERIFY(chat.rows().last().quotedMessage.isNone());
    }

    void keepsToItselfWhatIsReadWithoutReceipts()
    {
        ChatWorld chat;
        chat.privacy.setReadReceipts(false);
        chat.sayPrivately(ali, "psst");
        chat.conversations().openPrivateChat(ali);
        // Turning the receipts on again must not tell Ali afterwards what was read while they were
        // off, even when the conversation is opened once more.
        chat.privacy.setReadReceipts(true);
        chat.conversations().openPrivateChat(ali);
        QCOMPARE(chat.world.sent("read_receipt").size(), 0);
    }

    void asksToStopIgnoringBeforeHeWrites()
    {
        ChatWorld chat;
        chat.privacy.setUserIgnored(ali, true);
        chat.conversations().openPrivateChat(ali);
        // The conversation can be opened, but the field asks first. When Ali is no longer ignored
        // it opens without the conversation being opened again.
        QCOMPARE(chat.outgoing().input(), OutgoingChat::PeerIgnored);
        chat.privacy.setUserIgnored(ali, false);
        QCOMPARE(chat.outgoing().input(), OutgoingChat::Open);
    }

    // Somebody who is muted tries something. The sentences about his mute have to hold these words when he may do it, or
    // when he may not: else staff and he himself believe something else.
    void sentencesAboutMutesSayWhatIsSo_data()
    {
        QTest::addColumn<QString>("mute");
        QTest::addColumn<std::function<bool(ChatWorld &)>>("tries");
        QTest::addColumn<bool>("areNeededWhenHeMay");
        QTest::addColumn<QStringList>("words"); // Arabic, English, French
        QTest::addColumn<QString>("sentences");
        const auto row = [](const char *name, const char *mute, std::function<bool(ChatWorld &)> tries, bool whenHeMay,
                            const QStringList &words, const char *sentences) {
            QTest::newRow(name) << mute << tries << whenHeMay << words << sentences;
        };
        // Writes to Ali in private and tells whether the words have become a row, so the attempt
        // runs through the real checks.
        const auto answer = [](ChatWorld &chat) {
            chat.conversations().openPrivateChat(ali);
            chat.outgoing().submitChatMessage("answer");
            return chat.texts().contains("answer");
        };
        // Asks for the public chat whether something may be sent, without sending it.
        const auto speak = [](ChatWorld &chat) { return chat.outgoing().ensureMaySendTo({}); };
        // Here false means that the words are needed when he may not. If a chat mute also stops
        // private answers, each of these sentences has to mention private chats. If it didn't stop
        // them, none might.
        row("writes in private", "chat", answer, false, {"خاص", "private|all chats", "priv"},
            "error.chat_muted_by error.muted_chat error.mute_label_chat error.mute_restriction_chat participants.muted.chat "
            "participants.mute.type_chat participants.mute.desc_chat participants.admin.mute_chat");
        // The opposite case: as long as he may still answer, the sentences have to say that just
        // new talks are closed to him.
        row("answers in private", "private", answer, true, {"بدء|بدأ|الجديدة", "new|start", "nouvelle|commenc"},
            "error.private_chat_muted_by error.muted_private error.mute_label_private "
            "error.mute_restriction_private participants.muted.private participants.mute.type_private "
            "participants.mute.desc_private");
        row("sends a voice note", "mic", speak, true, {"المنصة", "stage", "scène"},
            "error.muted_mic error.mic_muted_by error.mic_unmuted_by participants.muted.mic participants.mute.desc_mic");
    }
    void sentencesAboutMutesSayWhatIsSo()
    {
        using Try = std::function<bool(ChatWorld &)>;
        QFETCH(QString, mute);
        QFETCH(Try, tries);
        QFETCH(bool, areNeededWhenHeMay);
        QFETCH(QStringList, words);
        QFETCH(QString, sentences);
        ChatWorld chat;
        // Ali's message comes before the mute, so what is tried below is an answer and not a new
        // talk.
        chat.sayPrivately(ali, "hello");
        chat.world.room.mutes()->setOwn(MuteStatus::kindsNamed(mute), {.isOn = true});
        // The program's behaviour decides, not the table. If he may and the words are needed when
        // he may, they must be in the sentences, and likewise if he may not and they are needed
        // then. Otherwise they must be missing.
        const bool areNeeded = tries(chat) == areNeededWhenHeMay;
        const QStringList languages{"ar", "en", "fr"}, keys = sentences.split(u' ');
        for (const QString &language : languages) {
            chat.world.texts.setLocale(language);
            // The words are patterns with alternatives divided by "|", one for each language in
            // the order of the list above.
            const QRegularExpression expected(words[languages.indexOf(language)],
                                              QRegularExpression::CaseInsensitiveOption);
            for (const QString &key : keys) {
                const QString sentence = chat.world.texts.text(key);
                // With so many keys in three languages, the failing key and its sentence are put
                // into the message.
                QVERIFY2(sentence.contains(expected) == areNeeded, qPrintable(key + ": " + sentence));
            }
        }
    }

    void showsAnnouncementsAndWarnings()
    {
        ChatWorld chat;
        const QJsonObject announcement{{"type", "public_message"},
                                       {"text", "hello"},
                                       {"senderName", "Ali"},
                                       {"sendAsChat", true},
                                       {"imageUrl", "file:///etc/passwd"}};
        // Ali is a member without the right to announce. No dialog may have been shown, not even
        // for a moment, hence the look at "shown" and not at "open".
        chat.world.media().receive(announcement, "floor_control", ali);
        QCOMPARE(chat.dialogs.shown, QStringList());
        chat.world.media().receive(announcement, "floor_control", staff);
        QCOMPARE(chat.dialogs.open, QStringList{"AnnouncementDialog"});
        // The packet claims to be Ali's, but the name is that of the sender, Omar. The address of
        // a local file is taken out, while the announcement itself is still shown.
        QCOMPARE(chat.dialogs.latest["senderName"], "Omar");
        QCOMPARE(chat.dialogs.latest["imageUrl"], "");
        // "sendAsChat" also puts the text into the chat as a row, under the real sender's name.
        QCOMPARE(chat.texts(), QStringList{"hello"});
        QCOMPARE(chat.rows().first().senderLabel, "Omar");
        chat.world.media().receive(announcement, "floor_control", staff);
        QCOMPARE(chat.dialogs.open, QStringList{"AnnouncementDialog"}); // the newer in place of the older

        const auto warn = [&](const QString &who, const QString &whom) {
            const QJsonObject warning{{"type", "user_warning"}, {"text", "calm down"}, {"to", whom}};
            chat.world.media().receive(warning, "floor_control", who);
        };
        chat.dialogs.answer("AnnouncementDialog", {}); // warnings wait until it is read
        // Ten answers are laid ready, so each warning is confirmed as soon as it appears and
        // doesn't keep the next one waiting.
        chat.dialogs.answers["ReceivedWarningDialog"].fill(QVariant(true), 10);
        // The guest has no right to warn, and the second warning is meant for Ali. Neither
        // concerns the user.
        warn(guest, "");
        warn(staff, ali);
        QCOMPARE(chat.dialogs.shown.count("ReceivedWarningDialog"), 0);
        chat.world.clock.advance(61s);
        // The five are addressed in turn to Layla and to all, and both kinds reach her. Only three
        // are shown, so that she isn't buried in dialogs. After another 61 seconds one more gets
        // through, which makes 4.
        for (int i = 0; i < 5; ++i)
            warn(staff, i % 2 ? "" : layla);
        QCOMPARE(chat.dialogs.shown.count("ReceivedWarningDialog"), 3);
        chat.world.clock.advance(61s);
        warn(staff, "");
        QCOMPARE(chat.dialogs.shown.count("ReceivedWarningDialog"), 4);

        // What a muted member of the staff has to say is dropped, too.
        chat.world.media().addParticipant({.identity = "root", .metadata = metadata(roles::root)});
        // The root mutes a member of the staff. His rank doesn't help him then: neither his
        // warning nor his announcement gets through, and the number of rows stays the same.
        chat.world.media().receive({{"type", "floor_control"}, {"action", "MUTE_CHAT"}, {"target", staff}}, {}, "root");
        warn(staff, "");
        QCOMPARE(chat.dialogs.shown.count("ReceivedWarningDialog"), 4);
        const qsizetype rows = chat.rows().size();
        chat.world.media().receive(announcement, "floor_control", staff);
        QCOMPARE(chat.rows().size(), rows);
    }

    void showsEachAnnouncementThatHadToWait()
    {
        ChatWorld chat;
        bool isAsked = false;
        // Stands for another question that has the screen. The dialogs ask this function each
        // time, so changing the variable is enough.
        chat.dialogs.isAsked = [&] { return isAsked; };
        const auto announce = [&](const QString &text) {
            chat.world.media().receive({{"type", "public_message"}, {"text", text}}, "floor_control", staff);
        };
        const auto shown = [&] { return chat.dialogs.isOpen() ? chat.dialogs.latest["text"].toString() : QString(); };
        announce("first");
        QCOMPARE(shown(), "first");
        isAsked = true; // by a quiz
        // The second lets the change be noticed. The announcement makes room although nobody has
        // read it, and so it must not count as answered.
        chat.world.clock.advance(1s);
        QCOMPARE(shown(), "");
        announce("second");
        isAsked = false;
        chat.world.clock.advance(1s);
        // The one that was interrupted comes back first. "second" arrived during the question and
        // has to wait until "first" is answered.
        QCOMPARE(shown(), "first");
        chat.dialogs.answer("AnnouncementDialog", {});
        chat.world.clock.advance(1s);
        QCOMPARE(shown(), "second");
    }

    void speaksToAllAsStaff()
    {
        ChatWorld chat({{"tp", roles::blueSupervisor}, {"member_permissions", int(Permission::CanSendMessage)}});
        AnnouncementComposer composer(chat.world.ui, chat.world.room, chat.chat);
        const auto announcements = [&] { return chat.world.sent("public_message"); };
        chat.openers.open("public_message");
        QCOMPARE(chat.dialogs.open, QStringList{"NewAnnouncementDialog"});
        bool isClosed = false;
        connect(composer.sending(), &Sending::done, this, [&] { isClosed = true; });

        // Blanks alone, a sign that can't be seen, and one letter more than the 500 allowed. None
        // of them may be sent.
        for (const QString &text : {QString("  \n "), QString("\u200B"), QString(501, 'a')})
            composer.submitAnnouncementDialog(text, true);
        QCOMPARE(announcements().size(), 0);
        // With its two spaces the text has 502 characters, but they are removed before it is
        // counted, which leaves exactly 500.
        QVERIFY(composer.isValid(" " + QString(500, 'a') + " "));

        // An announcement that can't be sent appears nowhere, and the dialog with its text stays open.
        chat.world.media().failure = Failure(Failure::Offline);
        composer.submitAnnouncementDialog("quiz :)", true);
        // The sending is over but not done: the dialog must stay with its text, and the reason is
        // shown in it.
        QVERIFY(!composer.sending()->isRunning() && !isClosed);
        QCOMPARE(composer.sending()->errorText(), chat.world.texts.text("public_msg.not_sent"));
        QCOMPARE(chat.dialogs.open, QStringList{"NewAnnouncementDialog"});
        QCOMPARE(chat.texts(), QStringList());

        chat.world.media().failure.reset();
        // The list is emptied, so that the one packet counted below comes from the second attempt.
        chat.world.media().sent.clear();
        composer.submitAnnouncementDialog(" quiz :) ", true);
        QVERIFY(isClosed && composer.sending()->errorText().isEmpty());
        QCOMPARE(announcements().size(), 1);
        QCOMPARE(announcements().last()["text"], "quiz 😊");
        QCOMPARE(announcements().last()["sendAsChat"], true);
        QCOMPARE(chat.texts(), QStringList{"quiz 😊"});
        // The user sees his own announcement as the others do, as a dialog and as a row in the
        // chat.
        QVERIFY(chat.dialogs.open.contains("AnnouncementDialog"));
    }

    void letsOnlyStaffWithTheRightSpeakToAll_data()
    {
        QTest::addColumn<int>("role");
        QTest::addColumn<Permission>("permission");
        QTest::addColumn<bool>("isOpen");
        // It takes both, a role in the staff and the right to send messages. In each of the two
        // other rows one of them is missing.
        QTest::newRow("staff") << roles::admin << Permission::CanSendMessage << true;
        QTest::newRow("staff without the right") << roles::blueSupervisor << Permission::CanSendPoll << false;
        QTest::newRow("a member with the right") << roles::member << Permission::CanSendMessage << false;
    }
    void letsOnlyStaffWithTheRightSpeakToAll()
    {
        QFETCH(int, role);
        QFETCH(Permission, permission);
        ChatWorld chat({{"tp", role}, {"member_permissions", int(permission)}});
        const AnnouncementComposer composer(chat.world.ui, chat.world.room, chat.chat);
        // QTEST compares with the column "isOpen" of the current row, so it needs no QFETCH.
        QTEST(chat.openers.offers("public_message"), "isOpen");
        // A chat mute takes the opener away even from an admin with the right. For the two other
        // rows it was missing before.
        chat.world.room.mutes()->setOwn(MuteStatus::kindsNamed("chat"), {.isOn = true});
        QVERIFY(!chat.openers.offers("public_message"));
    }

    void countsWhatComesWhileOneReadsOlderRows()
    {
        ChatWorld chat;
        ChatFeed &feed = *chat.chat.feed();
        chat.say(ali, "one");
        // At the end of the list a new row is seen at once and not counted. The count begins when
        // the user has scrolled up, and returning to the end sets it back to 0.
        QCOMPARE(feed.newMessageCount(), 0);
        feed.setAtEnd(false);
        chat.say(ali, "two");
        chat.say(ali, "three");
        QCOMPARE(feed.newMessageCount(), 2);
        feed.setAtEnd(true);
        QCOMPARE(feed.newMessageCount(), 0);
    }

    // A guest signs in to answer, and comes back into the room under his account. Those whom he has shut out don't learn
    // who he is.
    void aGuestTakesHisTalksAlong()
    {
        ChatWorld chat;
        QList<MediaParticipant> others;
        for (const QString &other : {alina, staff, ali})
            others << MediaParticipant{.identity = other, .name = "Ali", .metadata = metadata(roles::member, "R")};
        // Leaves the room, stores another account with a session valid for 100 hours, and enters
        // again among the same members. This is how a sign-in looks to the chat.
        const auto comeAs = [&](const StoredAccount &account) {
            chat.world.room.leaveRoom();
            chat.world.session.saveSession("token", chat.world.clock.msSinceEpoch() / 1000 + 360'000, account);
            chat.world.enter(others);
        };
        comeAs({.id = 5, .authProvider = "guest"});
        for (const QString &other : {alina, staff, ali})
            chat.sayPrivately(other, "how are you?");
        // One member is blocked and another ignored, so of the three who wrote only Ali may learn
        // the new account.
        chat.privacy.togglePrivateChatBlock(alina);
        chat.privacy.setUserIgnored(staff, true);
        chat.conversations().openPrivateChat(ali);
        QCOMPARE(chat.outgoing().input(), OutgoingChat::GuestsOnlyRead);
        chat.outgoing().keepDraft({}, "hello everyb");
        // The packet has to go out while he is still in the room as a guest, since Ali can link
        // the two only if the guest himself announces the account 7.
        chat.chat.takeAlong(7);
        const QList<QJsonObject> told = chat.world.sent("private_chat_identity");
        QCOMPARE(told.size(), 1);
        QCOMPARE(told[0]["next"], 7);
        QCOMPARE(chat.world.media().sent.last().to, QStringList(ali));
        comeAs({.id = 7, .authProvider = "google"});
        // Under the account 7 he finds the open conversation, its text with its sender, and the
        // public draft. As he is no longer a guest he can write now.
        QCOMPARE(chat.conversations().openPeer(), ali);
        QCOMPARE(chat.texts(), QStringList("how are you?"));
        const QVariant sender = chat.chat.feed()->index(0).data(ChatFeed::Sender);
        QCOMPARE(sender.value<ParticipantView>().identity, ali);
        QCOMPARE(chat.outgoing().draft({}), "hello everyb");
        chat.outgoing().submitChatMessage("fine");
        QCOMPARE(chat.world.sent("chat").size(), 1);

        comeAs({.id = 8, .authProvider = "google"}); // somebody else
        // The account 8 was never announced by takeAlong, so nothing of the earlier talks may show
        // up there.
        QCOMPARE(chat.conversations().count(), 0);
    }

    void goesOnWithAGuestWhoHasSignedIn()
    {
        ChatWorld chat;
        const QString member = "user_5_77";
        // The same packet has two uses: "next" is sent by the guest before he goes, "former" by
        // the member once he is back. The talks are joined only when both fit together.
        const auto tell = [&](const QString &sender, const QString &key, const QJsonValue &who) {
            chat.receive(sender, {{"type", "private_chat_identity"}, {key, who}});
        };
        chat.sayPrivately(member, "hello"); // he was here before, not as a guest
        chat.conversations().openPrivateChat(guest);
        chat.outgoing().submitChatMessage("how are you?");
        chat.outgoing().keepDraft(guest, "I wanted to a"); // as the view does with each letter
        tell(guest, "next", 5);
        chat.world.media().removeParticipant(guest);
        chat.world.media().addParticipant({.identity = member, .name = "Guest"});
        // Alina names the right guest, but he had announced the account 5, so her claim moves
        // nothing.
        tell(alina, "former", guest); // it isn't she who was announced
        QCOMPARE(chat.conversations().openPeer(), guest);
        tell(member, "former", guest);
        QCOMPARE(chat.conversations().openPeer(), member);
        // The guest's talk and the older one with this member become a single one. The open
        // conversation, the draft and the read state go over to it.
        QCOMPARE(chat.conversations().count(), 1);
        QCOMPARE(chat.conversations().unreadCount(), 0); // he sees "hello" now, too
        QCOMPARE(chat.outgoing().draft(member), "I wanted to a");
        QCOMPARE(chat.outgoing().input(), OutgoingChat::Open);
        chat.privacy.setRejectPrivateMessages(true);
        // The user had written to the guest first, so this is an answer and gets through although
        // he now takes no private messages. The right to answer has to move to the new identity
        // too.
        chat.sayPrivately(member, "fine");
        QCOMPARE(chat.texts(), QStringList({"hello", "how are you?", "fine"}));
    }

    void keepsTheLatestForWhoStaysLong()
    {
        ChatWorld chat;
        chat.sayPrivately(ali, "psst");
        for (int i = 1; i <= 5000; ++i)
            chat.say(i % 2 ? ali : alina, QString::number(i));
        // As many notices as messages follow. They must not push out what people have said: at
        // least 2000 of the texts are still expected.
        for (int i = 1; i <= 5000; ++i)
            chat.world.room.chatLog()->addSystemChatMessage("somebody came", "join");
        QStringList texts = chat.texts();
        texts.removeAll("somebody came");
        QVERIFY(texts.size() >= 2000 && texts.size() < 2500);
        // The texts that remain have to be the last ones without a gap. With 2000 of them, for
        // example, the first would be 5001 − 2000 = 3001.
        QCOMPARE(texts.first().toInt(), 5001 - texts.size());
        QCOMPARE(texts.last(), "5000");

        // Voice notes are large, and go before the texts around them.
        for (int i = 0; i < 1000; ++i)
            chat.world.room.chatLog()->append({.id = 100'000 + i, .senderIdentity = ali, .dataBytes = 50'000});
        const QList<ChatMessage> rows = chat.rows();
        const auto notes = std::ranges::count_if(rows, [](const ChatMessage &row) { return row.dataBytes > 0; });
        // All notes together would be 1000 × 50,000 bytes or 50 MB. Between 301 and 499 may
        // remain, about 15 to 25 MB, and the text "5000", which is older than any of them, must
        // still be there.
        QVERIFY(notes > 300 && notes < 500);
        QVERIFY(chat.texts().contains("5000"));
        chat.conversations().openPrivateChat(ali);
        // The private conversation is older than all this and untouched by it, so what goes from
        // the public list doesn't touch it.
        QCOMPARE(chat.texts(), QStringList{"psst"});
    }

    void forgetsTheRoom()
    {
        ChatWorld chat;
        chat.sayPrivately(ali, "psst");
        chat.say(ali, "", {{"private", true}, {"imageUrl", "https://pictures.example/private.png"}});
        chat.say(ali, "", {{"imageUrl", "https://pictures.example/public.png"}});
        chat.conversations().openPrivateChat(ali);
        QSignalSpy deleted(&chat.chat, &Chat::pictureDeleted);
        chat.world.room.leaveRoom();
        // Leaving the room deletes the private conversations, and only their picture is reported.
        // The public one isn't in the list.
        QCOMPARE(deleted, QList<QVariantList>{{"https://pictures.example/private.png"}});
        QCOMPARE(chat.chat.feed()->count(), 0);
        QCOMPARE(chat.conversations().count(), 0);
        chat.world.enter({{.identity = ali, .name = "Ali"}});
        // After entering again the chat starts empty and must take new messages as usual.
        chat.say(ali, "hello");
        QCOMPARE(chat.texts(), QStringList{"hello"});
    }
};

// The tests need an event loop but no window, so a QCoreApplication is enough and they also run
// without a display. The class with Q_OBJECT stands in a .cpp file, so the code that moc generates
// for it has to be included here as well.
QTEST_GUILESS_MAIN(ChatTest)
#include "test_chat.moc"
