// Money: every gift is paid once, and the shown balance is the service's.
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
        world.sending.sendGift(1, ali, "Ali");
        world.sending.sendGift(1, ali, "Ali");
        QVERIFY(world.sending.isOnItsWay(1, ali));
        QVERIFY(!world.sending.isOnItsWay(1, omar));
        answer.set();
        QCOMPARE(world.orders().size(), 1);
        QVERIFY(!world.sending.isOnItsWay(1, ali));
        QCOMPARE(world.rows(), QStringList{"Layla → Ali"});
    }

    // Whoever didn't hear whether he has paid can try again without paying twice.
    void anUnansweredGiftKeepsItsKey_data()
    {
        QTest::addColumn<int>("status"); // 0: no answer at all
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<bool>("isUnknown");
        QTest::newRow("no answer") << 0 << QByteArray() << true;
        QTest::newRow("server error") << 500 << QByteArray(R"({"error": "oops"})") << true;
        QTest::newRow("gateway") << 502 << QByteArray("<html>Bad gateway</html>") << true;
        QTest::newRow("unreadable") << 200 << QByteArray(R"({"success": tr)") << true;
        QTest::newRow("without a word") << 200 << QByteArray("{}") << true;
        QTest::newRow("refused") << 200 << QByteArray(R"({"success": false, "message": "رصيدك لا يكفي"})") << false;
        QTest::newRow("refused by status") << 403 << QByteArray(R"({"error": "gifts_disabled", "message": "لا هدايا هنا"})") << false;
    }
    void anUnansweredGiftKeepsItsKey()
    {
        QFETCH(const int, status);
        QFETCH(const QByteArray, body);
        QFETCH(const bool, isUnknown);
        GiftWorld world;
        const auto usual = world.http.answer;
        world.http.answer = [&](const HttpRequest &request) {
            if (!request.address.path().endsWith("/send"))
                return usual(request);
            return status == 0 ? ScriptedHttp::fail(Failure::Offline) : HttpReply{.status = status, .body = body};
        };
        world.sending.sendGift(1, ali, "Ali");
        world.clock.advance(10s);
        const QString title = isUnknown ? "gifts.send_unknown_title" : "gifts.error_title";
        QCOMPARE(world.dialogs.latest["title"], world.texts.text(title));
        QCOMPARE(world.rows(), QStringList());
        const QString first = world.orders().first()["idempotency_key"].toString();

        world.http.answer = usual;
        world.forget();
        GiftSending nextRun(world.needs, world.wallet, world.room);
        nextRun.sendGift(1, omar, "Omar");
        nextRun.sendGift(1, "user_2_78", "Ali"); // who has come anew
        nextRun.sendGift(1, ali, "Ali");
        QStringList keys;
        for (const QJsonObject &order : world.orders())
            keys << order["idempotency_key"].toString();
        QCOMPARE(keys.size(), 3);
        QVERIFY(keys[0] != first);
        QCOMPARE(keys[1] == first, isUnknown);
        QVERIFY(keys[2] != first && keys[2] != keys[1]);
    }

    void failuresAreToldInWords_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QJsonObject>("reply");
        QTest::addColumn<QString>("text");
        QTest::newRow("its own words") << 200 << QJsonObject{{"success", false}, {"error", "no_coins"}, {"message", "رصيدك لا يكفي"}} << "رصيدك لا يكفي";
        QTest::newRow("only a code") << 200 << QJsonObject{{"success", false}, {"error", "no_coins"}} << "gifts.send_failed";
        QTest::newRow("session") << 401 << QJsonObject{{"error", "invalid_session"}} << "rooms.session_expired";
        QTest::newRow("session with 200") << 200 << QJsonObject{{"success", false}, {"message", "انتهت الجلسة"}} << "rooms.session_expired";
    }
    void failuresAreToldInWords()
    {
        QFETCH(const int, status);
        QFETCH(const QJsonObject, reply);
        QFETCH(const QString, text);
        GiftWorld world;
        const auto usual = world.http.answer;
        world.http.answer = [&](const HttpRequest &request) {
            return request.address.path().endsWith("/send") ? ScriptedHttp::json(reply, status) : usual(request);
        };
        world.sending.sendGift(1, ali, "Ali");
        QCOMPARE(world.dialogs.latest["text"], world.texts.text(text));
    }

    void anOlderBalanceNeverReplacesANewerOne()
    {
        GiftWorld world;
        QCOMPARE(world.wallet.sendBalance(), 2000);
        const Eventual<> late;
        world.http.arrival = late;
        Scope flows;
        flows.run(world.wallet.refreshGiftWallet()); // asked, and on its way
        world.media().receive({{"type", "gift_balance_updated"}, {"user_id", 7}, {"send_balance", 70}}, "gift");
        late.set();
        QCOMPARE(world.wallet.sendBalance(), 70);

        // Not for the user, and not from the service
        world.media().receive({{"type", "gift_balance_updated"}, {"user_id", 8}, {"send_balance", 5}}, "gift");
        world.media().receive({{"type", "gift_balance_updated"}, {"user_id", 7}, {"send_balance", 5}}, "gift", ali);
        QCOMPARE(world.wallet.sendBalance(), 70);
        world.media().receive({{"type", "gift_balance_updated"}, {"user_id", 7}, {"send_balance", "?"}}, "gift");
        QCOMPARE(world.wallet.sendBalance(), 2000);
        world.wallet.clear();
        QCOMPARE(world.wallet.sendBalance(), 0);
    }

    // What was begun is finished: the gift counts, and nothing of it reaches the next room.
    void whoLeavesAtOnceHasSentHisGift()
    {
        GiftWorld world;
        const Eventual<> answer;
        world.http.arrival = answer;
        world.sending.sendGift(1, ali, "Ali");
        world.http.arrival.reset();
        world.room.leaveRoom();
        RoomWorld::settle();
        world.setBalance(1990);
        answer.set();
        QCOMPARE(world.orders().size(), 1);
        QCOMPARE(world.wallet.sendBalance(), 1990);
        QCOMPARE(world.sending.recentGiftIds(), QList<qint64>{1});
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
