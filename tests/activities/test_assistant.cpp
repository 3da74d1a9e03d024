// The user asks the room's assistant, whose answer may come in pieces, be cut off, or not come at all.
#include "AssistantWorld.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

// Drives the conversation without a window, by writing raw pieces of an event stream and moving a
// scripted clock. Each test builds its own world, asks through `submitAssistantMessage`, and then
// compares the conversation's rows. Row 0 is the assistant's welcome, so the first question is row
// 1 and its answer row 2. What ends an answer, which limits it has and what is sent along with a
// question are all checked through these rows, the stream and the recorded requests.
class AssistantTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void showsWhatComes_data()
    {
        // An empty `end` means that the pieces themselves must finish the answer, with nothing
        // more done to the stream.
        QTest::addColumn<QList<QByteArray>>("pieces");
        QTest::addColumn<QString>("end"); // "", "whole", "broken", "silent"
        QTest::addColumn<QStringList>("answer");

        // What failures are called (base/FailureTexts.h) is in Arabic for everybody.
        const QString offline = "❌ مشكلة في الاتصال بالإنترنت", late = "❌ انتهت مهلة الاتصال",
                      failed = "❌ حدث خطأ، يرجى المحاولة مرة أخرى";
        const QByteArray done = "data: [DONE]\n\n", hello = say("Hello"), salam = say("سلام");
        const QList<QByteArray> one{hello};
        const auto row = [](const char *name, const QList<QByteArray> &pieces, const QString &end,
                            const QStringList &answer) { QTest::newRow(name) << pieces << end << answer; };
        row("in pieces", {say("Hel"), say("lo"), done}, "", {"Hello"});
        // The first piece stops inside a line, which can't be read as JSON until the rest has
        // come.
        row("cut within a line", {hello.first(12), hello.sliced(12), done}, "", {"Hello"});
        row("cut within a letter", {salam.first(20), salam.sliced(20), done}, "", {"سلام"});
        // Arabic letters take two bytes each in UTF-8, so here each of them arrives in halves and
        // may be decoded only when both are there.
        row("byte by byte",
            [&] {
                QList<QByteArray> bytes;
                for (const char byte : salam + done)
                    bytes << QByteArray(1, byte);
                return bytes;
            }(),
            "", {"سلام"});
        row("other line ends", {QByteArray(say("Hel") + say("lo") + done).replace("\n", "\r\n")}, "", {"Hello"});
        row("without [DONE]", one, "whole", {"Hello"});
        // Trimming removes the line ends, so the last line is complete only because the stream
        // ends.
        row("no end of the last line", {hello.trimmed()}, "whole", {"Hello"});
        // A comment, another field, empty data, a bare number, broken JSON and an object without
        // content are passed over, and the answer goes on after them.
        row("other lines", {": beat\n\nevent: x\ndata:\ndata: 7\ndata: {\ndata: {\"id\":1}\n", hello, done}, "",
            {"Hello"});
        // The error takes the place of the words already shown. The content beside it and the
        // piece after it don't appear.
        row("refused half way", {hello, "data: {\"content\":\"x\",\"error\":\"Too much\"}\n\n", hello}, "",
            {"❌ Too much"});
        // When the connection fails, the words that came stay, and the failure gets a row of its
        // own.
        row("broken", one, "broken", {"Hello", offline});
        row("silent", one, "silent", {"Hello", late});
        row("silent from the start", {}, "silent", {late});
        row("no word", {done}, "", {failed});
        // White space alone counts as no answer, so the failure is shown instead of an empty row.
        row("blank", {say("\n "), done}, "", {failed});
        const QString letters(49'999, 'x'),
            tooLong = "❌ The answer is longer than can be shown here, so it stops at this point.";
        // An answer holds at most 50'000 characters: 49'999 and the "y" fit, "zz" is cut off, and
        // the later piece is ignored.
        row("without end", {say(letters), say("yzz"), say("more")}, "", {letters + "y", tooLong});
        // These 24'000 characters are well below that limit, so it is the number of lines that
        // stops the answer: 999 whole lines and the thousandth without its line end.
        row("a list without end", {say(QString("- a\n").repeated(6000))}, "",
            {QString("- a\n").repeated(999) + "- a", tooLong});
        // The page has no line of data, so it ends like an answer without a word, and none of its
        // HTML is shown.
        row("an error page", {"<html><h1>Bad gateway</h1></html>"}, "whole", {failed});
    }
    void showsWhatComes()
    {
        QFETCH(const QList<QByteArray>, pieces);
        QFETCH(const QString, end);
        QFETCH(const QStringList, answer);
        AssistantWorld world;
        world.chat().submitAssistantMessage(" Hi ");
        QVERIFY(world.chat().isSending());
        for (const QByteArray &piece : pieces)
            world.stream().write(piece);
        if (end == "whole")
            world.stream().end();
        else if (end == "broken")
            world.stream().breakOff();
        else if (end == "silent")
            world.clock.advance(89s);
        if (end == "silent") {
            // After 89 s of silence the program still waits, and the 90th second ends it. No time
            // passes between the pieces, so the wait starts at the last of them here.
            QVERIFY(world.chat().isSending());
            world.clock.advance(1s);
        }
        // Leaves out the welcome. The question was sent with spaces around it and is shown without
        // them.
        QCOMPARE(world.talk().mid(1), QStringList{"> Hi"} + answer);
        QVERIFY(!world.chat().isSending());
        // However the answer ended, the program must have let go of its request.
        QVERIFY(!world.stream().isWanted);
    }

    // These requests fail before the answer begins.
    void tellsWhyThereIsNoAnswer()
    {
        AssistantWorld world;
        // Without scripted streams, the replies come from `http.answer`.
        world.http.streams.reset();
        const auto ask = [&] {
            world.chat().submitAssistantMessage("Hi");
            return world.talk().last();
        };
        world.http.answer = [](const HttpRequest &) { return HttpReply{.status = 502, .body = "<html>"}; };
        QCOMPARE(ask(), "❌ خطأ في السيرفر");
        world.http.answer = [](const HttpRequest &) { return ScriptedHttp::fail(Failure::Offline); };
        QCOMPARE(ask(), "❌ مشكلة في الاتصال بالإنترنت");
        // With no handler the request stays unanswered, so the question remains the last row until
        // the 90 s are over.
        world.http.answer = nullptr;
        QCOMPARE(ask(), "> Hi");
        world.clock.advance(90s);
        QCOMPARE(world.talk().last(), "❌ انتهت مهلة الاتصال");
        world.session.saveSession("session", world.clock.msSinceEpoch() / 1000 - 1, {}); // it has run out
        // With an expired session the user is told to sign in again, and no sending may be left
        // pending.
        QCOMPARE(ask(), "خطأ: يرجى تسجيل الدخول مجدداً");
        QVERIFY(!world.chat().isSending());
    }

    // Of a long talk the first ten turns go with each question, and not the latest (AssistantMessages::history).
    void sendsTheFirstTurnsAlong()
    {
        AssistantWorld world;
        const QString welcome = world.talk().first();
        QCOMPARE(welcome, "Hello Layla! I am the assistant of Majlis. What can I do for you?");
        for (int i = 1; i <= 6; ++i) {
            world.chat().submitAssistantMessage(QString("question %1").arg(i));
            // Each answer is finished, as a question asked during an unfinished one would be
            // refused.
            world.stream().write(say(QString("answer %1").arg(i)) + "data: [DONE]\n");
        }
        const HttpRequest &request = world.http.requests.last();
        QCOMPARE(request.address, QUrl("https://tavu.example/kit/ai_chat.php"));
        QCOMPARE(request.headers.value("X-App-Key"), "");
        // `take` below removes the history from this copy, so that the remaining fields can be
        // compared as a whole.
        QJsonObject body = world.http.body();
        const QJsonArray history = body.take("history").toArray();
        QCOMPARE(history.size(), 10);
        QCOMPARE(history.first().toObject(), (QJsonObject{{"role", "assistant"}, {"content", welcome}}));
        // Before question 6 there are 11 rows: the welcome and five pairs. The first ten are the
        // welcome, four pairs and question 5, so answer 5 is left out.
        QCOMPARE(history.last().toObject(), (QJsonObject{{"role", "user"}, {"content", "question 5"}}));
        const QDateTime now = world.clock.now();
        QCOMPARE(body, (QJsonObject{{"session_token", "session"},
                                    {"message", "question 6"},
                                    {"room_number", 77},
                                    {"display_name", "B64:TGF5bGE="},
                                    {"timezone", now.timeZoneAbbreviation()},
                                    {"utc_offset_minutes", now.offsetFromUtc() / 60}}));
    }

    void isAskedOneThingAtATime()
    {
        AssistantWorld world;
        world.chat().submitAssistantMessage("  ");
        QCOMPARE(world.talk().size(), 1);
        world.chat().submitAssistantMessage("one");
        world.chat().submitAssistantMessage("two");
        // The second question is dropped and not queued. The empty row is the answer still to
        // come.
        QCOMPARE(world.talk().mid(1), (QStringList{"> one", ""}));
        QVERIFY(world.chat().isTyping());
    }

    void forgetsTheQuestionWhenClosed()
    {
        AssistantWorld world;
        world.chat().submitAssistantMessage("one");
        world.stream().write(say("first half"));
        world.assistant.setAssistantChatOpen(false);
        QVERIFY(!world.stream().isWanted);
        world.openers.open("assistant");
        world.chat().submitAssistantMessage("two");
        // The first stream writes after its request was given up. Its words must reach neither the
        // old answer nor the new one.
        world.http.streams->first()->write(say(" second half"));
        world.stream().write(say("new"));
        QCOMPARE(world.talk().mid(1), (QStringList{"> one", "first half", "> two", "new"}));

        // While the conversation is closed, no timer may still wait for its answer.
        world.assistant.setAssistantChatOpen(false);
        world.openers.open("assistant");
        world.chat().submitAssistantMessage("three");
        world.assistant.setAssistantChatOpen(false);
        // Closing before the first word also takes away the empty row of the awaited answer, so
        // the question is last.
        QCOMPARE(world.talk().last(), "> three");

        world.room.leaveRoom();
        QVERIFY(!world.chat().isOpen());
        world.enter({}, 78);
        world.openers.open("assistant");
        // Closing and reopening kept the rows, but another room starts with just the welcome.
        QCOMPARE(world.talk().size(), 1);
    }

    // Rows change only a few times a second, however small the answer's pieces are, and other rows don't change at all.
    void changesRowsSeldom()
    {
        AssistantWorld world;
        world.chat().submitAssistantMessage("one");
        // Gets two entries per signal, the first and the last changed row, which is why its size
        // is halved below.
        QList<int> changed;
        connect(world.chat().messages(), &QAbstractItemModel::dataChanged,
                [&](const QModelIndex &first, const QModelIndex &last) { changed << first.row() << last.row(); });
        for (int i = 0; i < 100; ++i) {
            world.stream().write(say("x"));
            world.clock.advance(10ms);
        }
        QCOMPARE(QSet<int>(changed.begin(), changed.end()), QSet<int>{2});
        // A hundred pieces, 10 ms apart, take one second. About ten changes in that time mean one
        // each 100 ms.
        QVERIFY2(changed.size() / 2 >= 9 && changed.size() / 2 <= 11, QByteArray::number(changed.size()).constData());
        world.clock.advance(100ms);
        QCOMPARE(world.talk().last(), QString(100, 'x'));
        // When the answer breaks off, its last piece is shown all the same.
        world.stream().write(say("x"));
        world.stream().write(say("x"));
        // Forgets changes that the two pieces may have caused at once, so that what follows comes
        // from the break alone.
        changed.clear();
        world.stream().breakOff();
        QCOMPARE(changed, (QList<int>{2, 2}));
    }

    void asksGuestsToSignIn()
    {
        QVariantMap wish;
        AssistantWorld world("guest");
        // The world has already tried to open the conversation in its constructor, before this
        // handler existed, so it is opened again below.
        world.openers.offer("guest_sign_in", [&](const QVariantMap &values) { wish = values; });
        world.openers.open("assistant");
        QCOMPARE(wish, (QVariantMap{{"feature", "aiChat"}}));
        QVERIFY(!world.chat().isOpen());
    }
};

// No window is shown here, so an application without a GUI is enough.
QTEST_GUILESS_MAIN(AssistantTest)
#include "test_assistant.moc"
