// The sheet in which the user chooses a gift.
#include "GiftWorld.h"
#include "base/Assets.h"
#include "gifts/GiftNumbers.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

// Drives the picker as the sheet would, by properties and calls, with no sheet on the screen. Each
// test builds its own GiftWorld, so no choice, balance or price passes from one to the next.
class GiftPickerTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The offer to send a gift is asked for anew at each check, as it depends on who is in the
    // room and on what the catalog says at that moment.
    void opensForWhoCanGetGifts()
    {
        GiftWorld world;
        const auto isOpen = [&](const QString &identity) {
            return world.openers.offers("send_gift", {{"identity", identity}});
        };
        QVERIFY(isOpen(ali));
        world.media().removeParticipant(guest); // his messages are still there
        // No name, somebody who has left, and the user himself: none of them can be given
        // anything.
        for (const QString &nobody : {QString(), guest, world.self.identity})
            QVERIFY(!isOpen(nobody));

        // The room is 77, but here only as a string, which doesn't count as a number. Nor do the 0
        // and the -4 do any harm, so the room stays open for gifts.
        world.replies["catalog"]["excluded_rooms"] = QJsonArray{12, "77", 0, -4};
        // The catalog is read again within 30 s, which is how a change at the service arrives
        // here.
        world.clock.advance(30s);
        QVERIFY(isOpen(ali));
        world.replies["catalog"]["excluded_rooms"] = QJsonArray{77.0};
        world.clock.advance(30s);
        QVERIFY(!isOpen(ali));
        QCOMPARE(world.wallet.unavailableKey(77), "gifts.room_disabled");
        // The whole reply is replaced, so the list of excluded rooms is gone as well, and the
        // reason changes from the room to the system.
        world.replies["catalog"] = {{"success", true}, {"enabled", false}};
        world.clock.advance(30s);
        QVERIFY(!isOpen(ali));
        QCOMPARE(world.wallet.unavailableKey(77), "gifts.system_disabled");
    }

    // The shown gifts are told by their numbers: "1432" is rose, heart, lantern, crown.
    void ordersAndSifts()
    {
        // Ids are joined without a separator, which is only clear because the gifts shown here
        // have ids of one digit.
        GiftWorld world;
        world.picker.openSendGiftSheet(ali, "Ali");
        const auto shown = [&] {
            QString ids;
            for (const QVariant &gift : world.picker.visibleGifts())
                ids += QString::number(gift.value<GiftCatalogItem>().id);
            return ids;
        };
        // Sets the property by its name, as QML does, so a renamed property makes the test fail
        // too.
        const auto with = [&](const char *property, int value) {
            world.picker.setProperty(property, value);
            return shown();
        };
        QCOMPARE(shown(), "1432");
        // The exact reverse of the order at the start, which therefore goes from cheap to dear.
        QCOMPARE(with("sortMode", GiftPicker::PriceDesc), "2341");
        QCOMPARE(with("sortMode", GiftPicker::NameAsc), "2431");
        QCOMPARE(with("sortMode", GiftPicker::SizeSmallFirst), "1432");
        // Within a size the cheaper gift comes first: 3 before 2, then 1 before 4.
        QCOMPARE(with("sortMode", GiftPicker::SizeLargeFirst), "3214");
        // The filter keeps the order that was chosen last. The lantern (3) is among the large
        // ones, though its size is told as "both".
        QCOMPARE(with("filter", GiftPicker::Large), "32");
        QCOMPARE(with("filter", GiftPicker::Small), "14");
        QCOMPARE(with("filter", GiftPicker::Recent), "");
        QCOMPARE(world.picker.notice(), world.texts.text("gifts.picker.recent_empty"));
        // The latest gifts keep their own order: large first would give "24". The 99 is left out,
        // as the catalog doesn't have it.
        world.preferences.write("gift_recent_send_ids_v1", QStringList{"4", "99", "2"});
        QCOMPARE(shown(), "42");
    }

    void aNewPriceIsShownAtOnce()
    {
        GiftWorld world;
        world.picker.openSendGiftSheet(ali, "Ali");
        world.picker.select(crown);
        QCOMPARE(world.picker.sendAction(), GiftPicker::Send);
        QJsonArray gifts = world.replies["catalog"]["gifts"].toArray();
        QJsonObject dearer = gifts[1].toObject();
        dearer["price_credits"] = 2300;
        // The crown is already chosen and isn't chosen again. So the picker must take the new
        // price from the catalog and not keep a copy of the old one.
        gifts[1] = dearer;
        world.replies["catalog"]["gifts"] = gifts;
        world.clock.advance(30s);
        QCOMPARE(world.picker.selected().priceText(), "2,300");
        // With a balance of 2000, the price of 2300 leaves 300 to buy, which the text has to name.
        QCOMPARE(world.picker.sendAction(), GiftPicker::Recharge);
        QVERIFY(world.picker.rechargeText().contains("300"));
    }

    // An unknown balance must not be taken for 0, which would ask the user to buy coins.
    void anUnknownBalanceIsNone()
    {
        GiftWorld world;
        // Forgets the balance and lets the next question for it fail, so that nothing can fill it
        // in again.
        world.wallet.clear();
        world.replies["wallet"] = {{"success", false}};
        world.picker.openSendGiftSheet(ali, "Ali");
        world.picker.select(crown);
        // The two texts are joined, so a single comparison shows that both are empty.
        QCOMPARE(world.picker.balance() + world.picker.rechargeText(), QString());
        // He isn't kept from trying, as the balance may well be enough.
        QCOMPARE(world.picker.sendAction(), GiftPicker::Send);
    }

    // The answers are what he tells the ConfirmDialog, the orders how often something is paid.
    // When the catalog can't be read, he isn't even asked and nothing is paid.
    void aPriceIsPaidAsItWasSeen_data()
    {
        QTest::addColumn<bool>("isRead");
        QTest::addColumn<QList<std::optional<QVariant>>>("answers");
        QTest::addColumn<int>("orders");
        using Answers = QList<std::optional<QVariant>>;
        QTest::newRow("agreed") << true << Answers{QVariant(true)} << 1;
        QTest::newRow("too dear") << true << Answers{QVariant(false)} << 0;
        QTest::newRow("nobody can tell") << false << Answers{} << 0;
    }
    void aPriceIsPaidAsItWasSeen()
    {
        QFETCH(const bool, isRead);
        QFETCH(const QList<std::optional<QVariant>>, answers);
        QFETCH(const int, orders);
        GiftWorld world;
        world.picker.openSendGiftSheet(ali, "Ali");
        world.picker.select(rose);
        const QJsonObject dearRose{{"id", rose}, {"name_ar", "وردة"}, {"price_credits", 1000}};
        // The price rises after the sheet has shown the old one. The picker learns it only because
        // act() reads the catalog again before it pays.
        world.replies["catalog"] = {{"success", isRead}, {"gifts", QJsonArray{dearRose}}};
        world.dialogs.answers["ConfirmDialog"] = answers;
        world.picker.act();
        QCOMPARE(world.orders().size(), orders);
        QCOMPARE(world.dialogs.latest["text"].toString(),
                 isRead ? world.texts.text("gifts.price_changed", {{"price", "1,000"}, {"count", 1000}}) : QString());
        QCOMPARE(world.picker.sendAction(), GiftPicker::Send); // he can try again
    }

    // The balance is asked for before he pays. A second click meanwhile does nothing.
    void sendsWhatTheUserCanPay()
    {
        GiftWorld world;
        world.picker.openSendGiftSheet(ali, "Ali");
        world.picker.select(crown);
        // Changes the balance at the service. The picker finds out in act(), before it orders, and
        // leaves the sheet open with an urgent hint to buy coins.
        world.setBalance(40);
        world.picker.act();
        QCOMPARE(world.orders().size(), 0);
        QVERIFY(world.picker.isRechargeUrgent());
        QCOMPARE(world.dialogs.open, QStringList{"GiftPickerSheet"});

        world.picker.select(rose);
        const Eventual<> answer;
        // Holds back the service's replies until answer.set(), so the second click falls into the
        // time of waiting.
        world.http.arrival = answer;
        world.picker.act();
        world.picker.act();
        QCOMPARE(world.picker.sendAction(), GiftPicker::Wait);
        world.http.arrival.reset();
        answer.set();
        // The first click has been carried out by now and has closed the sheet, so this third one
        // must not order again.
        world.picker.act();
        QCOMPARE(world.orders().size(), 1);
        QCOMPARE(world.dialogs.open, QStringList());
    }

    // The service is still asked for price and balance, so he can change his mind. Once the sheet has closed by itself,
    // the gift goes on.
    void closingTheSheetSendsNothing()
    {
        // The sheet can close because he leaves the room or because he dismisses it. Both must
        // stop the gift in the same way.
        for (const bool isRoomLeft : {false, true}) {
            GiftWorld world;
            world.picker.openSendGiftSheet(ali, "Ali");
            world.picker.select(rose);
            const Eventual<> answer;
            world.http.arrival = answer;
            world.picker.act();
            QCOMPARE(world.picker.sendAction(), GiftPicker::Wait);
            if (isRoomLeft)
                world.room.leaveRoom();
            else
                world.dialogs.answer("GiftPickerSheet", std::nullopt);
            QCOMPARE(world.dialogs.open, QStringList());
            const QVariantMap values{{"name", "Ali"}, {"reason", ""}};
            // He reads that nothing was sent before the held reply comes, so that reply must not
            // lead to a payment any more. The ledger is looked at a minute later for this reason.
            // The text ends with an empty reason, hence trimmed().
            QCOMPARE(world.notices.text(), world.texts.text("gifts.earlier_refused", values).trimmed());
            answer.set();
            world.clock.advance(1min);
            QCOMPARE(world.ledger.size(), 0);
        }
    }

    // The ledger is away for hours. The gift isn't shown as on its way all that time, and can't be given twice.
    void aGiftThatIsUnclearSaysSo()
    {
        GiftWorld world;
        world.isLedgerAway = true;
        world.answers = {paidAndLost};
        // The sheet closes itself when a gift goes out, so it has to be opened again for each try.
        const auto choose = [&] {
            world.picker.openSendGiftSheet(ali, "Ali");
            world.picker.select(rose);
        };
        choose();
        world.picker.act();
        choose();
        QCOMPARE(world.picker.sendAction(), GiftPicker::Wait);
        world.clock.advance(21s);
        QCOMPARE(world.picker.sendAction(), GiftPicker::Send);
        QCOMPARE(world.picker.onTheirWay(), QVariantList());
        // Cleared so that the text below can only come from this second try.
        world.dialogs.latest.clear();
        world.picker.act();
        QCOMPARE(world.dialogs.latest["text"], world.texts.text("gifts.send_unknown", {{"name", "Ali"}}));
        world.isLedgerAway = false;
        world.clock.advance(15s);
        // The second try was answered with the news alone, and the first was found in the ledger
        // instead of being sent again.
        QCOMPARE(world.orders().size(), 1);
    }

    void aGuestIsAskedToSignIn()
    {
        GiftWorld world;
        const StoredAccount visitor{.id = 7, .googleId = "g7", .authProvider = "guest"};
        world.session.saveSession("session", world.clock.msSinceEpoch() / 1000 + 360'000, visitor);
        // He has to leave and enter again, so that the room knows him by the guest's account.
        world.room.leaveRoom();
        RoomWorld::settle();
        world.enter({{.identity = ali, .name = "Ali"}});
        QString wanted;
        world.openers.offer("guest_sign_in", [&](const QVariantMap &values) { wanted = values["feature"].toString(); });

        world.picker.openSendGiftSheet(ali, "Ali");
        QVERIFY(world.picker.asksToSignIn());
        QCOMPARE(world.picker.balance() + world.picker.rechargeText(), QString());
        world.picker.select(rose);
        world.clock.advance(1s);
        world.picker.act();
        QCOMPARE(wanted, "sendGift");
        // The picker isn't the only guard: a gift sent past it is refused as well, with a reason.
        world.sending.sendGift(rose, ali, "Ali");
        QCOMPARE(world.dialogs.latest["text"], world.texts.text("gifts.guest_not_allowed"));
        QCOMPARE(world.orders().size(), 0);
    }

    void leadsToMoreCoins()
    {
        GiftWorld world(0);
        world.picker.openSendGiftSheet(ali, "Ali");
        QCOMPARE(world.picker.rechargeText(), world.texts.text("gifts.picker.recharge_message_zero"));
        world.picker.openGiftRecharge();
        // The panel takes the place of the sheet instead of lying above it.
        QCOMPARE(world.dialogs.open, QStringList{"GiftShowcasePanel"}); // the user's own showcase
    }

    void writesNumbersTheSameEverywhere()
    {
        QCOMPARE(formatGroupedNumber(1'234'567), "1,234,567");
        const QList<std::pair<qint64, QString>> counts{
            {999, "999"}, {1234, "1.2K"}, {999'999, "1000.0K"}, {1'000'000, "1.0M"}, {-5000, "-5000"}};
        for (const auto &[count, text] : counts)
            QCOMPARE(formatCompactCount(count), text);
    }
};

QTEST_GUILESS_MAIN(GiftPickerTest)
#include "test_gift_picker.moc"
