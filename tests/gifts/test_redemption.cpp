// Earnings are redeemed only once, and those that are shown are the ones that the service told.
#include "GiftWorld.h"
#include "base/Assets.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// A wallet that also holds earnings which can't be redeemed yet.
QJsonObject walletWith(qint64 available, qint64 coins = 100)
{
    // The whole balance is 5,000 above what is available, so reading the wrong one of the two
    // fields shows up: 20,000 available means a balance of 25,000.
    return {{"send_balance", coins}, {"earnings_balance", available + 5000}, {"available_earnings", available}};
}

// Somebody with 20,000 to redeem.
struct RedemptionWorld : GiftWorld {
    RedemptionWorld()
    {
        // The reply must be in place before readWallet() asks for it. Without a wallet,
        // available() would have nothing to read.
        setWallet(20'000);
        redemption.readWallet();
        // The numbers belong to a redemption of 10,000 as gifts: 5 % of it is 500, so 9,500
        // arrive, the coins rise from 100 to 9,600, and 10,000 of the 20,000 stay available.
        replies["redeem"] = {{"success", true}, {"net", 9500}, {"wallet", walletWith(10'000, 9600)}};
    }

    void setWallet(qint64 available, qint64 coins = 100)
    {
        // Replaces only the answer to later questions. A wallet that the redemption has read
        // already stays as it is until it reads again.
        replies["showcase"] = {
            {"success", true}, {"user_id", 7}, {"is_owner", true}, {"wallet", walletWith(available, coins)}};
    }

    // Needs a wallet that has been read; after clear() there is none.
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
        // The fee is worked out from the hundreds and the rest apart, because most * 5 would
        // overflow. With 250 it would be 2 * 5 + 50 * 5 / 100 = 12, the same as 250 * 5 / 100
        // rounded down.
        const qint64 mostNet = most - (most / 100 * 5 + most % 100 * 5 / 100);
        QTest::newRow("nothing") << "gift" << 0LL << 0LL << 0LL << false;
        // 5 % of 19 is 0.95, which is rounded down to no fee at all. 19 is also less than the 100
        // that make one point.
        QTest::newRow("too small for a fee") << "gift" << 19LL << 19LL << 0LL << false;
        // The fee of 263.1 is rounded down to 263, which leaves 4,999. The minimum is compared
        // with what is left, not with the amount.
        QTest::newRow("one below") << "gift" << 5262LL << 4999LL << 49LL << false;
        // One more in the amount leaves the fee at 263, so exactly 5,000 remain, and that is
        // enough.
        QTest::newRow("exactly the minimum") << "gift" << 5263LL << 5000LL << 50LL << true;
        // 10 % of 11,110 is 1,111, which leaves 9,999. A hundred of these make a point, and the
        // remaining 99 give none.
        QTest::newRow("points, one below") << "points" << 11'110LL << 9999LL << 99LL << false;
        QTest::newRow("points") << "points" << 20'000LL << 18'000LL << 180LL << true;
        QTest::newRow("19 digits") << "gift" << most << mostNet << mostNet / 100 << true;
    }
    void feesAndMinimum()
    {
        QFETCH(const QString, type);
        QFETCH(const qint64, amount);
        // The options are taken by their place: gifts first, points second. Another order in
        // usualOptions() would check the wrong fee.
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
        // The copy shares its state with `answer`, so the service's reply is held back until
        // answer.set() below. The three calls therefore meet while the first is still running.
        world.http.arrival = answer;
        world.redemption.redeemEarnings("gift", 10'000);
        world.redemption.redeemEarnings("gift", 10'000);
        // Another type and amount doesn't get past the running redemption either.
        world.redemption.redeemEarnings("points", 12'000);
        QVERIFY(world.redemption.isRunning());
        // Whether the wallet is taken from the redemption's reply or read anew, it now says the
        // same.
        world.setWallet(10'000, 9600);
        answer.set();
        // There is no waiting here: everything that follows the answer has to run within
        // answer.set().
        QVERIFY(!world.redemption.isRunning());
        QCOMPARE(world.orders("redeem").size(), 1);
        QCOMPARE(world.available(), 10'000);
        QCOMPARE(world.wallet.sendBalance(), 9600);
        QCOMPARE(world.notices.text(), world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}}));
    }

    void whatTheServiceWouldRefuseIsNotSent()
    {
        RedemptionWorld world;
        // Nothing, a negative amount, one that leaves 4,999 after the fee, and one more than the
        // 20,000 that are available.
        for (const qint64 amount : {0LL, -5000LL, 5262LL, 20'001LL})
            world.redemption.redeemEarnings("gift", amount);
        // The amount would do, but there is no such type among the options.
        world.redemption.redeemEarnings("gold", 10'000);
        QCOMPARE(world.orders("redeem").size(), 0);
    }

    // A redemption has no key, so the service would carry out each repetition. It is sent once, whatever happens.
    void theLedgerDecides_data()
    {
        QTest::addColumn<PaymentAnswer>("answer");
        QTest::addColumn<bool>("isMade");
        // A page instead of JSON says nothing about the redemption, so the same reply is tried
        // with and without an entry in the ledger.
        const auto page = [](bool isPaid) { return PaymentAnswer{HttpReply{.status = 403, .body = "<html>"}, isPaid}; };
        QTest::newRow("answered") << PaymentAnswer() << true;
        QTest::newRow("made, answer lost") << paidAndLost << true;
        QTest::newRow("made, a page came") << page(true) << true;
        QTest::newRow("it never arrived") << lost << false;
        QTest::newRow("a page, and it never arrived") << page(false) << false;
        // A refusal is a clear answer: it counts as not made.
        QTest::newRow("refused") << PaymentAnswer::refused({{"success", false}, {"error", "below_min"}}) << false;
    }
    void theLedgerDecides()
    {
        QFETCH(const PaymentAnswer, answer);
        QFETCH(const bool, isMade);
        RedemptionWorld world;
        world.answers = {answer};
        // If the redemption is made, a wallet that is read afterwards must show it.
        if (isMade)
            world.setWallet(10'000, 9600);
        world.redemption.redeemEarnings("gift", 10'000);
        // Time enough for the ledger to be asked. The count of orders below shows that the
        // redemption itself isn't repeated meanwhile.
        world.clock.advance(1min);
        QCOMPARE(world.orders("redeem").size(), 1);
        QCOMPARE(world.ledger.size(), isMade ? 1 : 0);
        const QString success = world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}});
        QCOMPARE(world.notices.text(), isMade ? success : world.text("redemption_failed"));
        QVERIFY(!world.redemption.isUnclear() && !world.redemption.isRunning());
        QCOMPARE(world.available(), isMade ? 10'000 : 20'000);
    }

    // Until it is known what became of a redemption, nobody knows what is left. The wallet's tab tells so, as its dialog
    // waits for whoever goes on.
    void whileOneIsUnansweredNothingMoreIsRedeemed()
    {
        RedemptionWorld world;
        world.dialogs.hasToAnswer = [] { return true; };
        // The second answer is for the redemption at the end, which is the only other one that may
        // reach the service.
        world.answers = {paidAndLost, PaymentAnswer()};
        world.isLedgerAway = true;
        world.redemption.redeemEarnings("gift", 10'000);
        QVERIFY(world.redemption.isRunning());
        // By now the user must be told that the outcome is open. The redemption still counts as
        // running, though, and the next call sends nothing.
        world.clock.advance(21s);
        const QString unknown = world.text("redemption_unknown", {{"amount", "10,000"}, {"count", 10'000}});
        QCOMPARE(world.redemption.notice(), unknown);
        world.redemption.redeemEarnings("gift", 6000);

        world.isLedgerAway = false;
        // These differ from the 10,000 and 9,600 in the usual reply, so the checks below show that
        // the wallet was looked up again.
        world.setWallet(7000, 9000);
        world.redemption.tryAgain();
        QCOMPARE(world.orders("redeem").size(), 1);
        const QString success = world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}});
        QCOMPARE(world.notices.text(), world.text("redemption_earlier", {{"text", success}}));
        QCOMPARE(world.available(), 7000);
        QCOMPARE(world.wallet.sendBalance(), 9000);
        // Once the outcome is known the tab's notice goes away, and the next redemption is let
        // through: the ledger then has two entries.
        QCOMPARE(world.redemption.notice(), QString());
        world.redemption.redeemEarnings("gift", 6000);
        QCOMPARE(world.ledger.size(), 2);
    }

    void anEndedSessionDecidesNothing()
    {
        RedemptionWorld world;
        world.answers = {paidAndLost};
        // The redemption is in the ledger, but the ledger can't be read with this session. That
        // must count neither as made nor as failed, so it stays unclear and no notice appears.
        world.replies["ledger"] = {{"success", false}, {"error", "invalid_session"}};
        world.redemption.redeemEarnings("gift", 10'000);
        QCOMPARE(world.notices.text(), QString());
        QVERIFY(world.redemption.isUnclear());
        // From here on the ledger answers from its entries again, and finds the one that was made.
        world.replies.remove("ledger");
        world.redemption.tryAgain();
        const QString success = world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}});
        QCOMPARE(world.notices.text(), world.text("redemption_earlier", {{"text", success}}));
        QVERIFY(!world.redemption.isUnclear());
        QCOMPARE(world.ledger.size(), 1);
    }

    void whatNobodyCanTellIsToldInTheEnd()
    {
        RedemptionWorld world;
        world.answers = {paidAndLost};
        world.isLedgerAway = true;
        world.redemption.redeemEarnings("gift", 10'000);
        // After so long the search is given up. The user is told that the outcome is unknown, and
        // the redemption no longer blocks others.
        world.clock.advance(13h);
        const QString unknown = world.texts.text("error.outcome_unknown");
        QCOMPARE(world.notices.text(), world.text("redemption_earlier", {{"text", unknown}}));
        QVERIFY(!world.redemption.isUnclear());
    }

    void theNextRunOfTheProgramFindsOut()
    {
        RedemptionWorld world;
        world.answers = {paidAndLost};
        world.isLedgerAway = true;
        {
            // Stands for the earlier run of the program. It is destroyed at the end of the block
            // with its outcome still open, so `now` can learn of the redemption only from what was
            // kept outside the object.
            Redemption before(world.needs, world.showcases, world.wallet);
            before.readWallet();
            before.redeemEarnings("gift", 10'000);
        }
        Redemption now(world.needs, world.showcases, world.wallet);
        now.readWallet();
        now.resumePayments();
        QVERIFY(now.isUnclear());
        // Must send nothing while the earlier one is unclear; the single order at the end proves
        // it.
        now.redeemEarnings("gift", 10'000);
        world.isLedgerAway = false;
        world.setWallet(7000);
        QSet<qint64> shown;
        // Collects the value at each change, since a wrong number that is shown only for a moment
        // would not be seen by a check at the end.
        connect(&now, &Redemption::changed, this, [&] { shown << now.wallet()->availableEarnings; });
        world.clock.advance(5s);
        QVERIFY(!now.isUnclear());
        QVERIFY(shown.contains(7000) && !shown.contains(10'000)); // the 10,000 that were left before
        QCOMPARE(world.orders("redeem").size(), 1);
    }

    // Somebody else signs in before the answer comes. He can redeem his own earnings, and reads nothing of the first.
    void newsOfARedemptionAreForItsUser()
    {
        RedemptionWorld world;
        const StoredAccount first = world.room.session().localUser().join().account;
        const auto signIn = [&](const StoredAccount &account) {
            // The session ends 360,000 seconds after the present time, far beyond the minutes that
            // this test lets pass.
            world.session.saveSession("new", world.clock.msSinceEpoch() / 1000 + 360'000, account);
            world.changes.setAccount(account.id);
            // Clears what belongs to the previous user before the new one's open payments are
            // taken up and his wallet is read, in the order of a real change of account.
            world.redemption.clear();
            world.redemption.resumePayments();
            world.redemption.readWallet();
        };
        world.isLedgerAway = true;
        world.answers = {paidAndLost, PaymentAnswer()};
        world.redemption.redeemEarnings("gift", 10'000);
        world.clock.advance(21s);
        QVERIFY(world.redemption.isUnclear() && world.dialogs.isOpen());
        signIn({.id = 8, .googleId = "g8", .authProvider = "google"});
        // The first user's dialog is closed along with his redemption, without a decision about
        // it.
        QVERIFY(!world.redemption.isUnclear() && !world.dialogs.isOpen());
        world.isLedgerAway = false;
        // The ledger could be read now, yet the second user must not get the first one's news.
        world.clock.advance(1min);
        QCOMPARE(world.notices.text(), QString());
        // Taking up the payments again finds the redemption in the ledger. It is told as an
        // earlier one and isn't sent a second time.
        signIn(first);
        const QString success = world.text("redemption_success_gift", {{"net", "9,500"}, {"count", 9500}});
        QCOMPARE(world.notices.text(), world.text("redemption_earlier", {{"text", success}}));
        QCOMPARE(world.orders("redeem").size(), 1);
    }

    void aSuccessWithoutAWalletIsLookedUp()
    {
        RedemptionWorld world;
        // 12,000 less 10 % are 10,800, which makes 108 points. The reply lacks the wallet, so the
        // 8,000 that remain can come only from the showcase.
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
        // A bare code is nothing to show to a user, so a general sentence takes its place.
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
        world.answers = {PaymentAnswer::refused(reply, status)};
        world.redemption.redeemEarnings("gift", 10'000);
        // The column holds a key of the texts or, in the first row, the service's own sentence.
        // Both go through the same lookup here.
        QCOMPARE(world.notices.text(), world.texts.text(text));
        QVERIFY(!world.redemption.isUnclear());
    }

    // A wallet that was asked for before the redemption doesn't contain it, and must not replace the newer one.
    void anOlderWalletNeverReplacesANewerOne()
    {
        RedemptionWorld world;
        // Requests are numbered in the order in which they are made. This number is drawn before
        // the redemption, so whatever comes with it is older than the wallet that the redemption
        // brings.
        const int before = world.redemption.nextRequest();
        world.setWallet(10'000);
        world.redemption.redeemEarnings("gift", 10'000);
        // If it were taken, the available earnings would jump from 10,000 back to 20,000.
        world.redemption.take({.availableEarnings = 20'000}, before);
        QCOMPARE(world.available(), 10'000);
        world.redemption.clear();
        QVERIFY(!world.redemption.wallet());
    }
};

QTEST_GUILESS_MAIN(RedemptionTest)
#include "test_redemption.moc"
