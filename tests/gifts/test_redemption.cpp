// Money: what is redeemed is redeemed once, and the shown earnings are the service's.
#include "GiftWorld.h"
#include "base/Assets.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

QJsonObject walletWith(qint64 available)
{
    return {{"send_balance", 100}, {"earnings_balance", available}, {"available_earnings", available}};
}

// Somebody with 20,000 to redeem. The test says what the service answers to a redemption.
struct RedemptionWorld : GiftWorld {
    explicit RedemptionWorld()
    {
        setAvailable(20'000);
        redemption.readWallet();
        const auto usual = http.answer;
        http.answer = [this, usual](const HttpRequest &request) {
            if (!request.address.path().endsWith("/redeem"))
                return usual(request);
            return status == 0 ? ScriptedHttp::fail(Failure::TimedOut) : HttpReply{.status = status, .body = body};
        };
    }

    void setAvailable(qint64 available)
    {
        replies["showcase"] = {{"success", true}, {"user_id", 7}, {"is_owner", true}, {"wallet", walletWith(available)}};
    }

    void answerWith(const QJsonObject &reply) { body = encodeJson(reply); }

    QList<QJsonObject> redeemed() const
    {
        QList<QJsonObject> bodies;
        for (const HttpRequest &request : http.requests) {
            if (request.address.path().endsWith("/redeem"))
                bodies << decodeJson(request.body).toObject();
        }
        return bodies;
    }

    qint64 available() const { return redemption.wallet()->availableEarnings; }

    int status = 200; // 0: no answer at all
    QByteArray body = encodeJson(QJsonObject{{"success", true}, {"net", 9500}, {"wallet", walletWith(10'000)}});
};

} // namespace

class RedemptionTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void feesAndMinimum_data()
    {
        QTest::addColumn<QString>("type");
        QTest::addColumn<qint64>("amount");
        QTest::addColumn<qint64>("net");
        QTest::addColumn<qint64>("points");
        QTest::addColumn<bool>("canRedeem");
        const qint64 most = std::numeric_limits<qint64>::max();
        QTest::newRow("nothing") << "gift" << 0LL << 0LL << 0LL << false;
        QTest::newRow("too small for a fee") << "gift" << 19LL << 19LL << 0LL << false;
        QTest::newRow("one below") << "gift" << 5262LL << 4999LL << 49LL << false;
        QTest::newRow("exactly the minimum") << "gift" << 5263LL << 5000LL << 50LL << true;
        QTest::newRow("points, one below") << "points" << 11'110LL << 9999LL << 99LL << false;
        QTest::newRow("points") << "points" << 20'000LL << 18'000LL << 180LL << true;
        QTest::newRow("19 digits") << "gift" << most << most - (most / 100 * 5 + most % 100 * 5 / 100) << -1LL << true;
    }
    void feesAndMinimum()
    {
        QFETCH(const QString, type);
        QFETCH(const qint64, amount);
        QFETCH(const qint64, points);
        const RedemptionOption option = ShowcaseWallet::usualOptions()[type == "gift" ? 0 : 1];
        const RedemptionSum sum(option, amount);
        QTEST(sum.net, "net");
        if (points >= 0)
            QCOMPARE(sum.points, points);
        QTEST(canRedeemAmount(option, amount), "canRedeem");
    }

    void aDoubleClickRedeemsOnce()
    {
        RedemptionWorld world;
        const Eventual<> answer;
        world.http.arrival = answer;
        world.redemption.redeemEarnings("gift", 10'000);
        world.redemption.redeemEarnings("gift", 10'000);
        world.redemption.redeemEarnings("points", 12'000);
        QVERIFY(world.redemption.isRunning());
        answer.set();
        QVERIFY(!world.redemption.isRunning());
        QCOMPARE(world.redeemed().size(), 1);
        QCOMPARE(world.available(), 10'000);
        QCOMPARE(world.notices.text(), world.texts.text("gifts.showcase.redemption_success_gift", {{"net", "9.5K"}}));
    }

    void whatTheServiceWouldRefuseIsNotSent()
    {
        RedemptionWorld world;
        for (const qint64 amount : {0LL, -5000LL, 5262LL, 20'001LL})
            world.redemption.redeemEarnings("gift", amount);
        world.redemption.redeemEarnings("gold", 10'000);
        QCOMPARE(world.redeemed().size(), 0);
    }

    // Nobody knows whether it was done, so it is asked once, and again under the same key only.
    void withoutAnAnswerNothingIsRedeemedTwice_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QByteArray>("body");
        QTest::newRow("no answer") << 0 << QByteArray();
        QTest::newRow("server error") << 500 << QByteArray(R"({"error": "oops"})");
        QTest::newRow("unreadable") << 200 << QByteArray("<html>");
    }
    void withoutAnAnswerNothingIsRedeemedTwice()
    {
        QFETCH(const int, status);
        QFETCH(const QByteArray, body);
        RedemptionWorld world;
        const QByteArray usual = std::exchange(world.body, body);
        world.status = status;
        world.replies["showcase"] = {{"success", false}}; // the wallet can't be read either
        world.redemption.redeemEarnings("gift", 10'000);
        world.clock.advance(2min);
        QCOMPARE(world.redeemed().size(), 1);
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.showcase.redemption_unknown_title"));
        QVERIFY(world.redemption.isUnclear());
        world.redemption.redeemEarnings("gift", 10'000);
        QCOMPARE(world.redeemed().size(), 1);

        // A new start of the program, too, knows the key. What the answer to the first try tells is old by now.
        world.setAvailable(8000);
        world.redemption.readWallet();
        QVERIFY(!world.redemption.isUnclear());
        world.setAvailable(20'000);
        Redemption nextRun(world.needs, world.showcases, world.wallet);
        nextRun.readWallet();
        world.status = 200;
        world.body = usual;
        nextRun.redeemEarnings("gift", 12'000);
        nextRun.redeemEarnings("gift", 10'000);
        world.setAvailable(7000);
        nextRun.readWallet();
        QCOMPARE(nextRun.wallet()->availableEarnings, 7000);
        QStringList keys;
        for (const QJsonObject &each : world.redeemed())
            keys << each["idempotency_key"].toString();
        QCOMPARE(keys.size(), 3);
        QVERIFY(keys[1] != keys[0]);
        QCOMPARE(keys[2], keys[0]);
    }

    void aSuccessWithoutAWalletIsLookedUp()
    {
        RedemptionWorld world;
        world.answerWith({{"success", true}, {"points_added", 108}});
        world.setAvailable(8000);
        world.redemption.redeemEarnings("points", 12'000);
        QCOMPARE(world.available(), 8000);
        QCOMPARE(world.notices.text(), world.texts.text("gifts.showcase.redemption_success_points", {{"points", "108"}}));
    }

    void refusalsAreToldInWords_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QJsonObject>("reply");
        QTest::addColumn<QString>("text");
        QTest::newRow("its own words") << 200 << QJsonObject{{"success", false}, {"error", "الرصيد المتاح لا يكفي"}} << "الرصيد المتاح لا يكفي";
        QTest::newRow("only a code") << 200 << QJsonObject{{"success", false}, {"error", "below_min"}} << "gifts.showcase.redemption_failed";
        QTest::newRow("session") << 401 << QJsonObject{{"error", "invalid_session"}} << "rooms.session_expired";
    }
    void refusalsAreToldInWords()
    {
        QFETCH(const QJsonObject, reply);
        QFETCH(const QString, text);
        RedemptionWorld world;
        QFETCH(const int, status);
        world.status = status;
        world.answerWith(reply);
        world.redemption.redeemEarnings("gift", 10'000);
        QCOMPARE(world.notices.text(), world.texts.text(text));
        QVERIFY(!world.redemption.isUnclear());
    }

    // An answer that was on its way while the user redeemed knows nothing of it.
    void anOlderWalletNeverReplacesANewerOne()
    {
        RedemptionWorld world;
        const int before = world.redemption.ask();
        world.redemption.redeemEarnings("gift", 10'000);
        world.redemption.take({.availableEarnings = 20'000}, before);
        QCOMPARE(world.available(), 10'000);
        world.redemption.clear();
        QVERIFY(!world.redemption.wallet());
    }
};

QTEST_GUILESS_MAIN(RedemptionTest)
#include "test_redemption.moc"
