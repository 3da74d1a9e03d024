// Earnings are redeemed only once, and those that are shown are the ones that the service told.
#include "GiftWorld.h"
#include "base/Assets.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// A wallet that also holds earnings which can't be redeemed yet.
QJsonObject walletWith(qint64 available, qint64 coins = 100)
{
    return {{"send_balance", coins}, {"earnings_balance", available + 5000}, {"available_earnings", available}};
}

// Somebody with 20,000 to redeem.
struct RedemptionWorld : GiftWorld {
    RedemptionWorld()
    {
        setWallet(20'000);
        redemption.readWallet();
        replies["redeem"] = {{"success", true}, {"net", 9500}, {"wallet", walletWith(10'000, 9600)}};
    }

    void setWallet(qint64 available, qint64 coins = 100)
    {
        replies["showcase"] = {
            {"success", true}, {"user_id", 7}, {"is_owner", true}, {"wallet", walletWith(available, coins)}};
    }

    qint64 available() const { return redemption.wallet()->availableEarnings; }
    QString text(const char *key, const QVariantMap &values = {}) const
    {
        return texts.text(QString("gifts.showcase.") + key, values);
    }
};

} // namespace

class RedemptionTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The service keeps 5 % of what is redeemed as gifts, and 10 % of points. At least 5,000 or 10,000 must be left.
    void feesAndMinimum_data()
    {
        QTest::addColumn<QString>("type");
        QTest::addColumn<qint64>("amount");
        QTest::addColumn<qint64>("net");
        QTest::addColumn<qint64>("points");
        QTest::addColumn<bool>("canRedeem");
        const qint64 most = std::numeric_limits<qint64>::max();
        const qint64 mostNet = most - (most / 100 * 5 + most % 100 * 5 / 100);
        QTest::newRow("nothing") << "gift" << 0LL << 0LL << 0LL << false;
        QTest::newRow("too small for a fee") << "gift" << 19LL << 19LL << 0LL << false;
        QTest::newRow("one below") << "gift" << 5262LL << 4999LL << 49LL << false;
        QTest::newRow("exactly the minimum") << "gift" << 5263LL << 5000LL << 50LL << true;
        QTest::newRow("points, one below") << "points" << 11'110LL << 9999LL << 99LL << false;
        QTest::newRow("points") << "points" << 20'000LL << 18'000LL << 180LL << true;
        QTest::newRow("19 digits") << "gift" << most << mostNet << mostNet / 100 << true;
    }
    void feesAndMinimum()
    {
        QFETCH(const QString, type);
        QFETCH(const qint64, amount);
        const RedemptionOption option = ShowcaseWallet::usualOptions()[type == "gift" ? 0 : 1];
        const RedemptionSum sum(option, amount);
        QTEST(sum.net, "net");
        QTEST(sum.points, "points");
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
        world.setWallet(10'000, 9600);
        answer.set();
        QVERIFY(!world.redemption.isRunning());
        QCOMPARE(world.orders("redeem").size(), 1);
        QCOMPARE(world.available(), 10'000);
        QCOMPARE(world.wallet.sendBalance(), 9600);
        QCOMPARE(world.notices.text(), world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}}));
    }

    void whatTheServiceWouldRefuseIsNotSent()
    {
        RedemptionWorld world;
        for (const qint64 amount : {0LL, -5000LL, 5262LL, 20'001LL})
            world.redemption.redeemEarnings("gift", amount);
        world.redemption.redeemEarnings("gold", 10'000);
        QCOMPARE(world.orders("redeem").size(), 0);
    }

    // Until the service has answered, nobody knows what is left. A late answer tells what was left at that time.
    void withoutAnAnswerNothingMoreIsRedeemed()
    {
        RedemptionWorld world;
        world.answers = {{.status = 403, .body = "<html>"}};
        world.redemption.redeemEarnings("gift", 10'000);
        world.clock.advance(3s);
        QCOMPARE(world.dialogs.latest["title"], world.text("redemption_unknown_title"));
        QVERIFY(world.redemption.isUnclear());
        world.redemption.redeemEarnings("gift", 6000);

        world.answers.clear();
        world.setWallet(7000, 9000);
        world.redemption.tryAgain();
        QCOMPARE(world.keys("redeem").size(), 1);
        const QString success = world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}});
        QCOMPARE(world.notices.text(), world.text("redemption_earlier", {{"text", success}}));
        QCOMPARE(world.available(), 7000);
        QCOMPARE(world.wallet.sendBalance(), 9000);
        QVERIFY(!world.redemption.isUnclear());
        world.redemption.redeemEarnings("gift", 6000);
        QCOMPARE(world.keys("redeem").size(), 2);
    }

    void anEndedSessionDecidesNothing()
    {
        RedemptionWorld world;
        const HttpReply lost{.status = 0};
        world.answers = {lost, lost, lost, ScriptedHttp::json({{"error", "invalid_session"}}, 401)};
        world.redemption.redeemEarnings("gift", 10'000);
        world.clock.advance(20s);
        QCOMPARE(world.orders("redeem").size(), 4);
        QCOMPARE(world.notices.text(), QString());
        QVERIFY(world.redemption.isUnclear());

        world.answers.clear();
        world.redemption.tryAgain();
        QCOMPARE(world.keys("redeem").size(), 1);
        const QString success = world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}});
        QCOMPARE(world.notices.text(), world.text("redemption_earlier", {{"text", success}}));
        QVERIFY(!world.redemption.isUnclear());
    }

    void whatStaysUnansweredIsToldInTheEnd()
    {
        RedemptionWorld world;
        world.answers = {{.status = 0}};
        world.redemption.redeemEarnings("gift", 10'000);
        world.clock.advance(13h);
        const QString unknown = world.texts.text("error.outcome_unknown");
        QCOMPARE(world.notices.text(), world.text("redemption_earlier", {{"text", unknown}}));
        QVERIFY(!world.redemption.isUnclear());
    }

    void theNextRunOfTheProgramAsksOn()
    {
        RedemptionWorld world;
        world.answers = {{.status = 0}};
        {
            Redemption before(world.needs, world.showcases, world.wallet);
            before.readWallet();
            before.redeemEarnings("gift", 10'000);
        }
        Redemption now(world.needs, world.showcases, world.wallet);
        now.readWallet();
        now.resumePayments();
        QVERIFY(now.isUnclear());
        now.redeemEarnings("gift", 10'000);
        world.answers.clear();
        world.setWallet(7000);
        QSet<qint64> shown;
        connect(&now, &Redemption::changed, this, [&] { shown << now.wallet()->availableEarnings; });
        world.clock.advance(1s);
        QVERIFY(!now.isUnclear());
        QVERIFY(shown.contains(7000) && !shown.contains(10'000)); // the 10,000 that were left before
        QCOMPARE(world.keys("redeem").size(), 1);
    }

    void signingOutAndInNeverRedeemsTwice()
    {
        RedemptionWorld world;
        world.answers = {{.status = 0}};
        world.redemption.redeemEarnings("gift", 10'000);
        world.redemption.clear();
        world.redemption.resumePayments();
        world.redemption.readWallet();
        QVERIFY(world.redemption.isUnclear());
        world.redemption.redeemEarnings("gift", 10'000);
        world.answers.clear();
        world.clock.advance(30s);
        QCOMPARE(world.keys("redeem").size(), 1);
        const QString success = world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}});
        QCOMPARE(world.notices.text(), world.text("redemption_earlier", {{"text", success}}));
    }

    void aSuccessWithoutAWalletIsLookedUp()
    {
        RedemptionWorld world;
        world.replies["redeem"] = {{"success", true}, {"points_added", 108}};
        world.setWallet(8000);
        world.redemption.redeemEarnings("points", 12'000);
        QCOMPARE(world.available(), 8000);
        QCOMPARE(world.notices.text(), world.text("redemption_success_points", {{"points", "108"}, {"count", 108}}));
    }

    void refusalsAreToldInWords_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QJsonObject>("reply");
        QTest::addColumn<QString>("text");
        QTest::newRow("its own words") << 200 << QJsonObject{{"success", false}, {"error", "الرصيد المتاح لا يكفي"}}
                                       << "الرصيد المتاح لا يكفي";
        QTest::newRow("only a code") << 200 << QJsonObject{{"success", false}, {"error", "below_min"}}
                                     << "gifts.showcase.redemption_failed";
        QTest::newRow("session") << 401 << QJsonObject{{"error", "invalid_session"}} << "rooms.session_expired";
    }
    void refusalsAreToldInWords()
    {
        QFETCH(const int, status);
        QFETCH(const QJsonObject, reply);
        QFETCH(const QString, text);
        RedemptionWorld world;
        world.answers = {ScriptedHttp::json(reply, status)};
        world.redemption.redeemEarnings("gift", 10'000);
        QCOMPARE(world.notices.text(), world.texts.text(text));
        QVERIFY(!world.redemption.isUnclear());
    }

    // A wallet that was asked for before the redemption doesn't contain it, and must not replace the newer one.
    void anOlderWalletNeverReplacesANewerOne()
    {
        RedemptionWorld world;
        const int before = world.redemption.nextRequest();
        world.setWallet(10'000);
        world.redemption.redeemEarnings("gift", 10'000);
        world.redemption.take({.availableEarnings = 20'000}, before);
        QCOMPARE(world.available(), 10'000);
        world.redemption.clear();
        QVERIFY(!world.redemption.wallet());
    }
};

QTEST_GUILESS_MAIN(RedemptionTest)
#include "test_redemption.moc"
