// Every gift is paid only once, and the shown balance is the one that the service told.
#include "GiftWorld.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

// Each test looks at the same few things: orders() are the requests to pay that reached the
// network, the ledger is what the service has booked, keys() tells how many different gifts these
// orders stood for, and rows() is the chat. A repeated order is harmless only as long as it keeps
// its key.
class GiftSendingTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void twoTapsPayOnce()
    {
        GiftWorld world;
        const Eventual<> answer;
        // Keeps the answer back, so the second tap comes while the first payment is still open.
        world.http.arrival = answer;
        world.sending.sendGift(rose, ali, "Ali");
        world.sending.sendGift(rose, ali, "Ali");
        // What is on its way is known by gift and receiver together. The same rose for Omar is
        // free to be given.
        QVERIFY(world.sending.isOnItsWay(rose, ali));
        QVERIFY(!world.sending.isOnItsWay(rose, omar));
        answer.set();
        QCOMPARE(world.orders().size(), 1);
        QVERIFY(!world.sending.isOnItsWay(rose, ali));
        QCOMPARE(world.rows(), QStringList{"Layla → Ali"});
    }

    // Whatever happens to the answer, he has paid once or not at all, and reads which of the two.
    void theLedgerDecides_data()
    {
        using Answers = QList<PaymentAnswer>;
        QTest::addColumn<Answers>("answers");
        QTest::addColumn<int>("paid");
        QTest::addColumn<QString>("told"); // in the end; a key, or the service's own words
        // A web page instead of JSON, as something between program and service might send it. The
        // status says nothing about the payment; isPaid tells whether the service has booked it
        // all the same.
        const auto page = [](int status, bool isPaid) {
            return PaymentAnswer{HttpReply{.status = status, .body = "<html>Not found</html>"}, isPaid};
        };
        const auto reply = [](const QJsonObject &json, int status, bool isPaid) {
            return PaymentAnswer{ScriptedHttp::json(json, status), isPaid};
        };
        const QString words = "رصيدك لا يكفي";
        // Has a code and words. Where there are words, he reads these.
        const QJsonObject tooDear{{"success", false}, {"error", "no_coins"}, {"message", words}};
        const QJsonObject wordless{{"success", false}, {"error", "no_coins"}};
        // The default answer is a payment that went well. The other one is booked too, but its
        // JSON breaks off in the middle of "true".
        const PaymentAnswer fine, unreadable{HttpReply{.status = 200, .body = R"({"success": tr)"}};
        // Here isPaid is a number of payments, which is compared with the growth of the ledger.
        const auto row = [](const char *name, const Answers &answers, int isPaid, const QString &told) {
            QTest::newRow(name) << answers << isPaid << told;
        };
        row("answered", {fine}, 1, {});
        // The answer is lost after the booking. The ledger shows the gift, so it counts as sent
        // and isn't ordered again.
        row("paid, answer lost", {paidAndLost}, 1, {});
        row("paid, a page came", {page(404, true)}, 1, {});
        row("paid, another page came", {page(200, true)}, 1, {});
        row("paid, unreadable", {unreadable}, 1, {});
        row("paid, without a word", {reply({}, 200, true)}, 1, {});
        // An error without words, after the payment was made. Taking the 500 for a refusal would
        // tell him that he has paid nothing.
        row("paid, failed after it", {reply({{"error", "oops"}}, 500, true)}, 1, {});
        // Here the ledger shows nothing, so the gift is ordered once more, under the same key, and
        // the second answer is the good one.
        row("it never arrived", {lost, fine}, 1, {});
        row("a page, and it never arrived", {page(502, false), fine}, 1, {});
        // The last answer in a list also serves all further tries, so here each of them is lost
        // until the program gives up.
        row("none ever arrives", {lost}, 0, "gifts.earlier_refused");
        row("its own words", {reply(tooDear, 200, false)}, 0, words);
        // The same words under 200, 403, 409 and 500 lead to the same news: a refusal with words
        // is believed whatever its status.
        row("its own words, by status", {reply(tooDear, 403, false)}, 0, words);
        row("a conflict with a reason", {reply(tooDear, 409, false)}, 0, words);
        row("it failed, with a reason", {reply(tooDear, 500, false)}, 0, words);
        // A code alone isn't shown to him; he reads the general text instead.
        row("only a code", {reply(wordless, 200, false)}, 0, "gifts.send_failed");
        row("busy", {reply({{"error", "rate_limited"}}, 429, false)}, 0, "error.rate_limited");
        row("signed out", {reply({{"error", "invalid_session"}}, 401, false)}, 0, "rooms.session_expired");
        row("lost, then refused", {lost, reply(tooDear, 200, false)}, 0, words);
    }
    void theLedgerDecides()
    {
        QFETCH(const QList<PaymentAnswer>, answers);
        QFETCH(const int, paid);
        QFETCH(const QString, told);
        GiftWorld world;
        // The same gift for the same receiver is already in the ledger. It must not be taken for
        // the new one, and it is why 1 is subtracted below.
        world.ledger = {world.entryOf({{"gift_id", rose}, {"receiver_display_name", "Ali"}})}; // an earlier one
        world.answers = answers;
        world.sending.sendGift(rose, ali, "Ali");
        // Leaves time for looking into the ledger and for the repeated orders.
        world.clock.advance(1min);
        QCOMPARE(world.ledger.size() - 1, paid);
        // However often the gift was ordered, it had one key, by which the service can tell a
        // repetition from a second gift.
        QCOMPARE(world.keys().size(), 1);
        QCOMPARE(world.rows().size(), paid);
        QCOMPARE(world.sending.recentGiftIds().size(), paid);
        QVERIFY(!world.sending.isOnItsWay(rose, ali));
        // News may come as a notice or as a dialog. Both are joined, so a gift that went well must
        // have caused neither.
        const QString read = world.notices.text() + world.dialogs.latest["text"].toString();
        const QString expected = world.texts.text(told, {{"name", "Ali"}, {"reason", ""}}).trimmed();
        QVERIFY2(told.isEmpty() ? read.isEmpty() : read.contains(expected), qPrintable(read));

        // Without a list each order goes well again. Whatever became of the first gift, it must
        // not block this one or be mixed up with it.
        world.answers.clear();
        world.sending.sendGift(rose, ali, "Ali"); // a new gift
        QCOMPARE(world.ledger.size() - 1, paid + 1);
        QCOMPARE(world.rows().size(), paid + 1);
    }

    // The service refuses the repetition of a gift that was paid, as it knows the key, or as nothing is left. And its
    // ledger is slow.
    void aRefusalAfterALostAnswerProvesNothing()
    {
        GiftWorld world;
        // The first order is booked although its answer is lost, and the repetition is refused.
        // Read by itself, that refusal would look as if he had paid nothing.
        world.answers = {lost, PaymentAnswer::refused({{"success", false}, {"message", "مكرر"}})};
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(16s);
        QCOMPARE(world.orders().size(), 2);
        // Only now does the ledger show the first order, after the refusal has already come. So a
        // refusal of a repetition has to wait for the ledger as well.
        world.ledger.prepend(world.entryOf(world.orders().first()));
        world.clock.advance(10s);
        QCOMPARE(world.rows(), QStringList{"Layla → Ali"});
        QVERIFY(!world.dialogs.isOpen());
    }

    // A ledger that shows gifts only after some seconds must not make the next one like them look paid.
    void severalAlikeAreToldApart()
    {
        // The two earlier gifts go to Ali himself or to Omar. As the ledger uses other names,
        // their entries can't be told from Ali's new rose by the name.
        for (const QString &before : {ali, omar}) {
            GiftWorld world;
            world.nameInLedger = "%1 of Tunis";
            // A fixed, empty reply hides the first two gifts, though they are booked.
            world.replies["ledger"] = {{"success", true}, {"entries", QJsonArray()}};
            world.sending.sendGift(rose, before, before == ali ? "Ali" : "Omar");
            world.sending.sendGift(rose, before, before == ali ? "Ali" : "Omar");
            QCOMPARE(world.rows().size(), 2);
            world.answers = {lost, PaymentAnswer()};
            world.sending.sendGift(rose, ali, "Ali");
            // The two old entries appear just while the third gift is being looked for. Taking one
            // of them for it would end the search, and Ali would never get his rose.
            world.replies.remove("ledger"); // now the first two are shown
            // At 14 s the third gift is still open. It is ordered again at 15 s, and only this
            // order is booked, so chat and ledger both have three.
            world.clock.advance(14s);
            QCOMPARE(world.rows().size(), 2);
            world.clock.advance(1s);
            QCOMPARE(world.rows().size(), 3);
            QCOMPARE(world.ledger.size(), 3);
        }
    }

    // The ledger may have people under the names of their profiles.
    void givesToSeveralQuickly_data()
    {
        // The answers go to the orders in the sequence in which these arrive, not to receivers.
        // With "lost, fine" and two receivers, Ali's order is lost, Omar's goes well, and so does
        // Ali's repetition.
        QTest::addColumn<QList<PaymentAnswer>>("answers");
        QTest::addColumn<QStringList>("receivers");
        using Answers = QList<PaymentAnswer>;
        const PaymentAnswer fine;
        QTest::newRow("one, answer lost") << Answers{paidAndLost, fine} << QStringList{ali};
        QTest::newRow("one, never arrived") << Answers{lost, fine} << QStringList{ali};
        QTest::newRow("the first is lost") << Answers{lost, fine} << QStringList{ali, omar};
        QTest::newRow("the first is paid") << Answers{paidAndLost, fine} << QStringList{ali, omar};
        QTest::newRow("the second is lost") << Answers{fine, lost, fine} << QStringList{ali, omar};
        QTest::newRow("the second is paid") << Answers{fine, paidAndLost, fine} << QStringList{ali, omar};
        // Two equal gifts to the same person, one after the other, are two gifts. The second may
        // be lost, but it must not be explained away by the entry of the first.
        QTest::newRow("again on purpose, lost") << Answers{fine, lost, fine} << QStringList{ali, ali};
        QTest::newRow("again on purpose, paid") << Answers{fine, paidAndLost, fine} << QStringList{ali, ali};
    }
    void givesToSeveralQuickly()
    {
        QFETCH(const QList<PaymentAnswer>, answers);
        QFETCH(const QStringList, receivers);
        // The ledger may have the receiver's name as it is here, in another form, or not at all.
        // The count has to be right in each case.
        for (const QString &inLedger : {QString("%1"), QString("%1 of Tunis"), QString()}) {
            GiftWorld world;
            world.nameInLedger = inLedger;
            world.answers = answers;
            for (const QString &receiver : receivers) {
                world.sending.sendGift(rose, receiver, receiver == ali ? "Ali" : "Omar");
                // Much shorter than the 15 s until a repetition, so the next gift starts while a
                // lost one is still open.
                world.clock.advance(2s);
            }
            world.clock.advance(1min);
            QCOMPARE(world.ledger.size(), receivers.size());
            QCOMPARE(world.rows().size(), receivers.size());
            // One key for each gift, kept through its repetitions. More keys would mean that a
            // repetition went out as a new gift, fewer that two gifts shared one.
            QCOMPARE(world.keys().size(), receivers.size());
        }
    }

    void otherEntriesAreNotTheGift()
    {
        GiftWorld world;
        world.answers = {lost};
        world.sending.sendGift(rose, ali, "Ali");
        // Same receiver and right time, but another gift, so it proves nothing about the rose.
        world.ledger.prepend(world.entryOf({{"gift_id", heart}, {"receiver_display_name", "Ali"}}));
        world.clock.advance(40s);
        QCOMPARE(world.rows(), QStringList());
        QVERIFY(world.notices.text().contains("paid nothing"));
    }

    // The news waits while he does something else. Once the answer is there, the news is no longer true, and closes.
    void whatIsUnclearIsToldWhenHeIsFree()
    {
        for (const bool isFree : {false, true}) {
            GiftWorld world;
            // While he has to answer something, the news is kept as a waiting card; otherwise it
            // opens as a dialog.
            world.dialogs.hasToAnswer = [&] { return !isFree; };
            world.isLedgerAway = true;
            world.answers = {paidAndLost};
            world.sending.sendGift(rose, ali, "Ali");
            // By 21 s without a ledger the gift is called unclear.
            world.clock.advance(21s);
            QCOMPARE(world.dialogs.waiting().size(), isFree ? 0 : 1);
            QCOMPARE(world.dialogs.isOpen(), isFree);
            if (isFree)
                QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.send_unknown_title"));
            world.isLedgerAway = false;
            // The search goes on after the news of an unclear gift. Its result comes as a notice
            // and takes away the card or the dialog, whichever there was.
            world.clock.advance(15s);
            QCOMPARE(world.notices.text(), world.texts.text("gifts.earlier_sent", {{"name", "Ali"}}));
            QCOMPARE(world.dialogs.waiting().size(), 0);
            QVERIFY(!world.dialogs.isOpen());
        }
    }

    // Nobody knows yet whether he has paid. If he were told that he hasn't, he would give the gift again.
    void anEndedSessionDecidesNothing()
    {
        GiftWorld world;
        world.answers = {paidAndLost};
        // The question to the ledger is refused, not the gift. So the gift stays unclear and is
        // kept for later.
        world.replies["ledger"] = {{"success", false}, {"error", "invalid_session"}};
        world.sending.sendGift(rose, ali, "Ali");
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.send_unknown_title"));
        // Nothing new is known, so he isn't told anything a second time.
        world.sending.resumePayments(); // as at the next start, and the session is still over
        QCOMPARE(world.notices.text(), QString());
        world.replies.remove("ledger");
        world.sending.resumePayments(); // he has signed in again
        // The kept gift was found in the ledger and not paid again.
        QCOMPARE(world.ledger.size(), 1);
        QCOMPARE(world.notices.text(), world.texts.text("gifts.earlier_sent", {{"name", "Ali"}}));
    }

    // He has read that the gift wasn't sent, so it mustn't go out by itself once he has signed in again.
    void whatWasNeverSentIsNotSentLater()
    {
        GiftWorld world;
        const StoredAccount account = world.room.session().localUser().join().account;
        const qint64 now = world.clock.msSinceEpoch() / 1000;
        // The session ended a minute ago by the clock of this world. So the order never leaves the
        // program, and it is certain that nothing was paid, unlike in the test before.
        world.session.saveSession("old", now - 60, account);
        world.sending.sendGift(rose, ali, "Ali");
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.error_title"));
        QCOMPARE(world.dialogs.latest["text"], world.texts.text("rooms.session_expired"));
        world.session.saveSession("new", now + 360'000, account);
        world.sending.resumePayments();
        // Neither the first call nor resumePayments() has ordered anything: a gift that was surely
        // not sent isn't kept.
        QCOMPARE(world.orders().size(), 0);
    }

    // The program was closed while it waited for the answer. Somebody else was given the same meanwhile.
    void theNextRunOfTheProgramFindsOut_data()
    {
        QTest::addColumn<bool>("isPaid");
        QTest::addColumn<QString>("nameInLedger");
        // The %1 is filled with the receiver's name: "Ali" as it is, or "Ali of Tunis".
        for (const char *name : {"%1", "%1 of Tunis"}) {
            QTest::addRow("paid, %s", name) << true << name;
            QTest::addRow("not paid, %s", name) << false << name;
        }
    }
    void theNextRunOfTheProgramFindsOut()
    {
        QFETCH(const bool, isPaid);
        QFETCH(const QString, nameInLedger);
        // A short pause and one of more than half a day. Even after 13 hours the ledger is still
        // asked before anything is said.
        for (const auto pause : {Clock::Duration(10s), Clock::Duration(13h)}) {
            GiftWorld world;
            world.nameInLedger = nameInLedger;
            // The first answer belongs to Ali's rose, the default one to both of Omar's.
            world.answers = {isPaid ? paidAndLost : lost, PaymentAnswer()};
            world.isLedgerAway = true;
            {
                // Its end of scope stands for closing the program. What the next one needs to know
                // about Ali's rose must have been stored by then.
                GiftSending before(world.needs, world.wallet, world.room);
                before.sendGift(rose, ali, "Ali");
                // Omar gets his roses after 1 and after 12 minutes. These are the entries that
                // could be mistaken for Ali's.
                for (const auto later : {1min, 11min}) {
                    world.clock.advance(later);
                    before.sendGift(rose, omar, "Omar");
                }
            }
            world.isLedgerAway = false;
            world.clock.advance(pause);
            GiftSending now(world.needs, world.wallet, world.room);
            now.resumePayments();
            // A second call while the first is still at work must neither order nor tell anything
            // twice.
            now.resumePayments();
            world.clock.advance(15s);
            // One order for Ali and two for Omar. Even if Ali's was never booked, it isn't sent
            // again so late; he reads that it failed and can decide himself.
            QCOMPARE(world.orders().size(), 3);
            QVERIFY(!now.isOnItsWay(rose, ali));
            const QVariantMap values{{"name", "Ali"}, {"reason", ""}};
            QCOMPARE(world.notices.text(),
                     world.texts.text(isPaid ? "gifts.earlier_sent" : "gifts.earlier_refused", values).trimmed());
            // Empties the notice, so that the last check would show any news that came again. A
            // settled gift is told once and then forgotten.
            world.notices.showSnackBar({});
            now.resumePayments();
            QCOMPARE(world.notices.text(), QString());
        }
    }

    // When even the ledger can't be read for half a day, he must look himself.
    void whatNobodyCanTellIsToldInTheEnd()
    {
        GiftWorld world;
        world.answers = {paidAndLost};
        world.isLedgerAway = true;
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(13h);
        // As long as the ledger can't be read, nothing is ordered again, since the first order may
        // have been paid.
        QCOMPARE(world.orders().size(), 1);
        QCOMPARE(world.dialogs.latest["text"], world.texts.text("error.outcome_unknown"));
        // The search has ended, so the same gift can be given again.
        QVERIFY(!world.sending.isOnItsWay(rose, ali));
    }

    void aSilentServiceIsToldSoon()
    {
        GiftWorld world;
        // This one is never set, so no reply arrives and no error either. Only a limit of time can
        // end the waiting, and by 33 s he must have read that the gift is unclear.
        world.http.arrival = Eventual<>(); // never
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(33s);
        QCOMPARE(world.dialogs.latest["title"], world.texts.text("gifts.send_unknown_title"));
    }

    // He signs out before the answer comes, and somebody else signs in, who can give the same gift himself. What became
    // of the first one, its own giver reads when he is back.
    void newsOfAGiftAreForItsGiver()
    {
        GiftWorld world;
        const StoredAccount first = world.room.session().localUser().join().account;
        const qint64 later = world.clock.msSinceEpoch() / 1000 + 360'000;
        // Changes the account in four steps: the session first, then the account under which
        // changes are kept, then the old news goes, and at last the new account's own payments are
        // taken up. If the old news stayed, the next user would read it.
        const auto signIn = [&](const StoredAccount &account) {
            world.session.saveSession(QString::number(account.id), later, account);
            world.changes.setAccount(account.id);
            world.sending.forgetNews();
            world.sending.resumePayments();
        };
        world.isLedgerAway = true;
        world.answers = {paidAndLost};
        world.sending.sendGift(rose, ali, "Ali");
        world.clock.advance(21s);
        QVERIFY(world.dialogs.isOpen());
        signIn({.id = 8, .googleId = "g8", .authProvider = "google"});
        QVERIFY(!world.dialogs.isOpen());
        // The same gift and receiver are free for the second account, although the first one's
        // payment is still unclear.
        QVERIFY(!world.sending.isOnItsWay(rose, ali));
        world.isLedgerAway = false;
        // The ledger can be read again, but the second user must see nothing of it, neither as a
        // notice nor in the chat.
        world.clock.advance(1min);
        QCOMPARE(world.notices.text(), QString());
        QCOMPARE(world.rows(), QStringList());
        signIn(first);
        QCOMPARE(world.notices.text(), world.texts.text("gifts.earlier_sent", {{"name", "Ali"}}));
    }

    void anOlderBalanceNeverReplacesANewerOne()
    {
        GiftWorld world;
        QCOMPARE(world.wallet.sendBalance(), 2000);
        const Eventual<> late;
        world.http.arrival = late;
        // Holds the running request. It has to live until the late answer has come, as the request
        // would otherwise end with it.
        Scope flows;
        flows.run(world.wallet.refreshGiftWallet()); // asked, and on its way
        // From now on requests are answered at once; the one already under way still waits for its
        // own signal.
        world.http.arrival.reset();
        world.setBalance(70);
        // The message carries no balance and only causes a new question, whose answer of 70
        // overtakes the first one.
        world.media().receive({{"type", "gift_balance_updated"}, {"user_id", 7}}, "gift"); // so it is asked again
        QCOMPARE(world.wallet.sendBalance(), 70);
        // The question that was asked first is answered last. What counts is when it was asked, so
        // the 70 has to stay.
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
        // He is gone while the payment is still open. It must not be dropped with the room, as the
        // service may have booked it already.
        world.room.leaveRoom();
        RoomWorld::settle();
        world.setBalance(1990);
        answer.set();
        QCOMPARE(world.orders().size(), 1);
        QCOMPARE(world.wallet.sendBalance(), 1990);
        QCOMPARE(world.sending.recentGiftIds(), QList<qint64>{rose});
        // There is no chat of this room any more, so a notice tells him how it ended.
        QCOMPARE(world.notices.text(), world.texts.text("gifts.earlier_sent", {{"name", "Ali"}}));
        QCOMPARE(world.rows(), QStringList());
    }

    void theLatestEightAreRemembered()
    {
        GiftWorld world;
        // Stored values that aren't positive numbers are skipped: "x" and "-3" go, 5 and 7 stay in
        // their order.
        world.preferences.write("gift_recent_send_ids_v1", QStringList{"5", "x", "-3", "7"});
        QCOMPARE(world.sending.recentGiftIds(), (QList<qint64>{5, 7}));
        // The latest comes first, and a gift given again moves up instead of standing twice. After
        // 1, 2, 3, 4 and 7 the list is 7 4 3 2 1 5; 8 and 9 fill it to eight; 10 pushes out the 5;
        // the last 1 moves from the end to the front.
        for (const int id : {1, 2, 3, 4, 7, 8, 9, 10, 1})
            world.sending.sendGift(id, ali, "Ali");
        QCOMPARE(world.sending.recentGiftIds(), (QList<qint64>{1, 10, 9, 8, 7, 4, 3, 2}));
    }
};

// Payments, ledger and chat need no window, so a core application is enough; its event loop still
// serves what runs later.
QTEST_GUILESS_MAIN(GiftSendingTest)
#include "test_gift_sending.moc"
