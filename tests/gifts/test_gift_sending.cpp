// Every gift is paid only once, and the shown balance is the one that the service told.
#include "GiftWorld.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class GiftSendingTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void twoTapsPayOnce()
    {
        GiftWorld world;
        const Eventual<> answer;
        world.http.arrival = answer;
        world.sending.sendGift(rose, ali, "Ali");
        world.sending.sendGift(rose, ali, "Ali");
        QVERIFY(world.sending.isOnItsWay(rose, ali));
        QVERIFY(!world.sending.isOnItsWay(rose, omar));
        answer.set();
        QCOMPARE(world.orders().size(), 1);
        QVERIFY(!world.sending.isOnItsWay(rose, ali));
        QCOMPARE(world.rows(), QStringList{"Layla → Ali"});
    }

    // Only an answer of the service itself ends a payment. Until one comes, it is sent again under the same key.
    void whatIsUnansweredIsAskedForAgain_data()
    {
        QTest::addColumn<int>("status"); // 0: no answer at all
        QTest::addColumn<QByteArray>("body");
        QTest::newRow("no answer") << 0 << QByteArray();
        QTest::newRow("server error") << 500 << QByteArray(R"({"error": "oops"})");
        QTest::newRow("under way there") << 409 << QByteArray(R"({"error": "conflict"})");
        QTest::newRow("unreadable") << 200 << QByteArray(R"({"success": tr)");
        QTest::newRow("without a word") << 200 << QByteArray("{}");
        for (const int status : {200, 401, 403, 404, 429, 500, 502, 504})
            QTest::addRow("a page of %d", status) << status << QByteArray("<html>Not found</html>");
    }
    void whatIsUnansweredIsAskedForAgain()
    {
        QFETCH(const int, status);
        QFETCH(const QByteArray, body);
        GiftWorld world;
        world.answers = {{.status = status, .body = body}};
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(3s);
        QCOMPARE(world.orders().size(), 3);
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.send_unknown_title"));
        QVERIFY(world.sending.isOnItsWay(rose, ali));
        world.sending.sendGift(rose, ali, "Ali"); // a second one has to wait
        QCOMPARE(world.rows(), QStringList());

        world.answers.clear();
        world.clock.advance(15s);
        QCOMPARE(world.keys().size(), 1);
        QCOMPARE(world.rows(), QStringList{"Layla → Ali"});
        QCOMPARE(world.notices.text(), world.texts.text("gifts.earlier_sent", {{"name", "Ali"}}));
        world.replies["send"]["transaction_id"] = 502;
        world.sending.sendGift(rose, ali, "Ali");
        QCOMPARE(world.keys().size(), 2);
        QCOMPARE(world.rows().size(), 2);
    }

    // He has gone on to something else, so the news waits. Once the answer is there, it is no longer true.
    void whatIsUnclearIsToldWhenHeIsFree()
    {
        GiftWorld world;
        bool isBusy = true;
        world.dialogs.hasToAnswer = [&] { return isBusy; };
        world.answers = {{.status = 0}};
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(3s);
        QCOMPARE(world.dialogs.waiting().size(), 1);
        world.answers.clear();
        world.clock.advance(15s);
        QCOMPARE(world.notices.text(), world.texts.text("gifts.earlier_sent", {{"name", "Ali"}}));
        QCOMPARE(world.dialogs.waiting().size(), 0);

        world.answers = {{.status = 0}};
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(5s);
        QCOMPARE(world.dialogs.shown, QStringList());
        isBusy = false;
        world.clock.advance(1s);
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.send_unknown_title"));
        QCOMPARE(world.dialogs.latest["focus"], false);
    }

    // Some refusals come before the service looks at the payment. After a lost answer, they don't prove that it wasn't
    // paid.
    void aRefusalEndsWhatWasNotPaid_data()
    {
        QTest::addColumn<QList<HttpReply>>("answers");
        QTest::addColumn<QString>("told");
        QTest::addColumn<bool>("isOver");
        const HttpReply lost{.status = 502, .body = "<html>"};
        const HttpReply busy = ScriptedHttp::json({{"error", "rate_limited"}}, 429);
        const HttpReply signedOut = ScriptedHttp::json({{"error", "invalid_session"}}, 401);
        const HttpReply tooDear =
            ScriptedHttp::json({{"success", false}, {"error", "no_coins"}, {"message", "رصيدك لا يكفي"}});
        const HttpReply closed = ScriptedHttp::json({{"error", "gifts_disabled"}, {"message", "لا هدايا هنا"}}, 403);
        const HttpReply ended = ScriptedHttp::json({{"success", false}, {"message", "انتهت الجلسة"}});
        const HttpReply wordless = ScriptedHttp::json({{"success", false}, {"error", "no_coins"}});
        const auto row = [](const char *name, const QList<HttpReply> &answers, const QString &told, bool isOver) {
            QTest::newRow(name) << answers << told << isOver;
        };
        row("its own words", {tooDear}, "رصيدك لا يكفي", true);
        row("its own words, by status", {closed}, "لا هدايا هنا", true);
        row("only a code", {wordless}, "gifts.send_failed", true);
        row("busy", {busy}, "error.rate_limited", true);
        row("signed out", {signedOut}, "rooms.session_expired", true);
        row("signed out, by its words", {ended}, "rooms.session_expired", true);
        row("lost, then refused", {lost, tooDear}, "رصيدك لا يكفي", true);
        row("lost, then busy", {lost, busy}, "gifts.send_unknown", false);
        row("lost, then signed out", {lost, signedOut}, "rooms.session_expired", false);
    }
    void aRefusalEndsWhatWasNotPaid()
    {
        QFETCH(const QList<HttpReply>, answers);
        QFETCH(const QString, told);
        QFETCH(const bool, isOver);
        GiftWorld world;
        world.answers = answers;
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(5s);
        QCOMPARE(world.dialogs.latest["text"], world.texts.text(told, {{"name", "Ali"}}));
        QCOMPARE(world.dialogs.latest["title"],
                 world.texts.text(isOver ? "gifts.error_title" : "gifts.send_unknown_title"));
        QCOMPARE(world.rows(), QStringList());

        world.answers.clear();
        world.sending.resumePayments(); // he has signed in again
        world.clock.advance(15s);
        QCOMPARE(world.keys().size(), 1);
        QCOMPARE(world.sending.recentGiftIds().size(), isOver ? 0 : 1);
    }

    // Nobody knows yet whether he has paid. If he were told that he hasn't, he would give the gift again.
    void anEndedSessionDecidesNothing()
    {
        GiftWorld world;
        const HttpReply lost{.status = 0};
        world.answers = {lost, lost, lost, ScriptedHttp::json({{"error", "invalid_session"}}, 401)};
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(20s);
        QCOMPARE(world.orders().size(), 4);
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.send_unknown_title"));
        QCOMPARE(world.notices.text(), QString());
        world.sending.resumePayments(); // as at the next start, and the session is still over
        QCOMPARE(world.orders().size(), 5);
        QCOMPARE(world.notices.text(), QString());

        world.answers.clear();
        world.sending.resumePayments(); // he has signed in again
        QCOMPARE(world.keys().size(), 1);
        QCOMPARE(world.notices.text(), world.texts.text("gifts.earlier_sent", {{"name", "Ali"}}));
    }

    // He has read that the gift wasn't sent, so it mustn't go out by itself once he has signed in again.
    void whatWasNeverSentIsNotSentLater()
    {
        GiftWorld world;
        const StoredAccount account = world.room.session().localUser().join().account;
        const qint64 now = world.clock.msSinceEpoch() / 1000;
        world.session.saveSession("old", now - 60, account);
        world.sending.sendGift(rose, ali, "Ali");
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.error_title"));
        QCOMPARE(world.dialogs.latest["text"], world.texts.text("rooms.session_expired"));
        world.session.saveSession("new", now + 360'000, account);
        world.sending.resumePayments();
        QCOMPARE(world.orders().size(), 0);
    }

    void theNextRunOfTheProgramAsksOn()
    {
        GiftWorld world;
        world.answers = {{.status = 0}};
        for (const auto &[pause, isAsked] :
             {std::pair(1h, true), std::pair(13h, false)}) { // the service forgets a payment's key after a while
            {
                GiftSending before(world.needs, world.wallet, world.room);
                before.sendGift(rose, ali, "Ali");
            }
            world.clock.advance(pause);
            const QString key = world.keys().last();
            world.forget();
            GiftSending now(world.needs, world.wallet, world.room);
            now.resumePayments();
            now.resumePayments();
            QCOMPARE(world.keys(), isAsked ? QStringList{key} : QStringList());
            QCOMPARE(now.isOnItsWay(rose, ali), isAsked);
            if (!isAsked)
                QCOMPARE(world.dialogs.latest["text"], world.texts.text("error.outcome_unknown"));
            world.answers.clear();
            world.clock.advance(15s);
            QVERIFY(!now.isOnItsWay(rose, ali));
            world.answers = {{.status = 0}};
        }
    }

    // The service forgets a payment's key after half a day. If the payment were sent once more then, he would pay twice.
    void whoComesBackTooLateDoesNotPayTwice()
    {
        GiftWorld world;
        const HttpReply signedOut = ScriptedHttp::json({{"error", "invalid_session"}}, 401);
        world.answers = {{.status = 0}, signedOut};
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(5s);
        QCOMPARE(world.keys().size(), 1);
        QVERIFY(!world.sending.isOnItsWay(rose, ali));
        world.answers.clear();
        world.clock.advance(13h);
        world.forget();
        world.sending.resumePayments();
        QCOMPARE(world.orders().size(), 0);
        QVERIFY(!world.sending.isOnItsWay(rose, ali));
    }

    // The user is told after half a minute that the service is silent. The program still asks for the wallet then, but
    // he needn't wait for that.
    void aSilentServiceIsToldSoon()
    {
        GiftWorld world;
        world.http.arrival = Eventual<>(); // never
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(33s);
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.send_unknown_title"));
    }

    void anOlderBalanceNeverReplacesANewerOne()
    {
        GiftWorld world;
        QCOMPARE(world.wallet.sendBalance(), 2000);
        const Eventual<> late;
        world.http.arrival = late;
        Scope flows;
        flows.run(world.wallet.refreshGiftWallet()); // asked, and on its way
        world.http.arrival.reset();
        world.setBalance(70);
        world.media().receive({{"type", "gift_balance_updated"}, {"user_id", 7}}, "gift"); // so it is asked again
        QCOMPARE(world.wallet.sendBalance(), 70);
        late.set();
        QCOMPARE(world.wallet.sendBalance(), 70);
        world.wallet.clear();
        QVERIFY(!world.wallet.sendBalance());
    }

    // When the user leaves the room, the payment still ends as it should, and nothing of it appears in the next room.
    void whoLeavesAtOnceHasSentHisGift()
    {
        GiftWorld world;
        const Eventual<> answer;
        world.http.arrival = answer;
        world.sending.sendGift(rose, ali, "Ali");
        world.http.arrival.reset();
        world.room.leaveRoom();
        RoomWorld::settle();
        world.setBalance(1990);
        answer.set();
        QCOMPARE(world.orders().size(), 1);
        QCOMPARE(world.wallet.sendBalance(), 1990);
        QCOMPARE(world.sending.recentGiftIds(), QList<qint64>{rose});
        QVERIFY(world.dialogs.shown.isEmpty());
        QCOMPARE(world.rows(), QStringList());
    }

    void theLatestEightAreRemembered()
    {
        GiftWorld world;
        world.preferences.write("gift_recent_send_ids_v1", QStringList{"5", "x", "-3", "7"});
        QCOMPARE(world.sending.recentGiftIds(), (QList<qint64>{5, 7}));
        for (const int id : {1, 2, 3, 4, 7, 8, 9, 10, 1})
            world.sending.sendGift(id, ali, "Ali");
        QCOMPARE(world.sending.recentGiftIds(), (QList<qint64>{1, 10, 9, 8, 7, 4, 3, 2}));
    }
};

QTEST_GUILESS_MAIN(GiftSendingTest)
#include "test_gift_sending.moc"
