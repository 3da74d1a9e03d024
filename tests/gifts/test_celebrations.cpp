/*
 * Plays gift messages into a made-up room and checks, by a clock that the tests move, what of them
 * is on the screen and what is told in the chat. Party loads a catalog with a small and a large
 * gift, then sends each gift as a media message. A small gift goes from Intro over Countdown to
 * Nothing, a large one has Animation before the end. A gift that is celebrated at once gets its
 * chat line when the celebration ends or is cut short; one that is held back or not shown gets it
 * right away.
 */
#include "GiftWorld.h"
#include "support/Wait.h"
#include "ui/MovingPictures.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// Makes the smallest animation that still has a length: op frames at 30 a second, so lottie(3)
// ends at frame 90 and lasts 90 / 30 = 3 seconds. It has no layers, as only its length matters
// here.
QByteArray lottie(double seconds)
{
    return R"({"v":"5.5.7","fr":30,"ip":0,"op":)" + QByteArray::number(seconds * 30) +
           R"(,"w":100,"h":100,"layers":[]})";
}

// The numbers 1 and 2 are put into the catalog by Party, 99 is left out of it.
constexpr int smallGift = 1, largeGift = 2, unknownGift = 99;

// A room whose gifts all have the same animation, which the test chooses.
struct Party : GiftWorld {
    // The order counts: the catalog must be rewritten before it is fetched, and fetched before the
    // first gift, which takes its size from there.
    Party()
    {
        // The former answer is copied into the lambda before it is replaced, so requests to other
        // hosts still reach it. The animation is read through this at each request, so a test can
        // change it after the party has begun.
        http.answer = [this, api = http.answer](const HttpRequest &request) {
            if (request.address.host() != "x.test")
                return api(request);
            // An empty animation stands for a file that isn't there.
            return HttpReply{.status = animation.isEmpty() ? 404 : 200, .body = animation};
        };
        QJsonArray list;
        for (const auto &[id, size] : {std::pair(smallGift, "small"), std::pair(largeGift, "large")})
            list << QJsonObject{{"id", id}, {"animation_size", size}, {"anim_large_url", "https://x.test/a.json"}};
        // Replaces the gifts only; whatever else the catalog's reply holds stays as it was.
        replies["catalog"]["gifts"] = list;
        wait(catalog.fetchGiftCatalog(GiftCatalog::Newest));
        // The counterpart of wentToBackground(): from here on the room counts as seen, and gifts
        // are celebrated instead of only told.
        gifts.returned();
    }

    // Sends a gift as another member's program would. The sender travels beside the message, not
    // in it.
    void give(int gift, const QString &sender = ali, const QString &receiver = omar)
    {
        // Each gift gets a new transaction number, since the same number from the same sender
        // would count as the same gift. The size is claimed to be large even for the small gift,
        // which lets a test see whether the catalog or the sender is believed.
        const QJsonObject message{{"type", "gift_sent"},
                                  {"gift_id", gift},
                                  {"transaction_id", ++transaction},
                                  {"receiver_identity", receiver},
                                  {"animation_size", "large"}};
        media().receive(message, "gift", sender);
    }

    const Celebrations &shown() const { return *gifts.celebrations(); }

    QByteArray animation = lottie(3);
    int transaction = 0;
};

} // namespace

class CelebrationsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void countsDownToASmallGift()
    {
        Party party;
        party.give(smallGift);
        QCOMPARE(party.shown().phase(), Celebrations::Intro);
        QVERIFY(!party.shown().isLarge()); // whatever its sender says
        // The intro is over by 1400 ms, and each number stays for 550 ms: 3 at 1400, 2 at 1950, 1
        // at 2500, and the end at 3050. The chat line must not come before that, or it would give
        // the surprise away.
        party.clock.advance(1400ms);
        for (const int number : {3, 2, 1}) {
            QCOMPARE(party.shown().phase(), Celebrations::Countdown);
            QCOMPARE(party.shown().countdown(), number);
            QCOMPARE(party.rows(), QStringList());
            party.clock.advance(550ms);
        }
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        QCOMPARE(party.rows(), QStringList{"Ali → Omar"});
    }

    void showsALargeGiftAsLongAsItTakes_data()
    {
        QTest::addColumn<int>("gift");
        QTest::addColumn<QByteArray>("animation");
        QTest::addColumn<int>("seconds");
        // The seconds are those of the Animation phase, after the countdown. A film of 3 seconds
        // is still given 8, one of 12 gets its 12.
        QTest::newRow("short") << largeGift << lottie(3) << 8;
        QTest::newRow("long") << largeGift << lottie(12) << 12;
        QTest::newRow("without end") << largeGift << lottie(250) << 20; // cut after 24, with a countdown of 3
        QTest::newRow("missing") << largeGift << QByteArray() << 8;
        // Without its last five bytes the JSON ends within a key, so no length can be read and the
        // 8 seconds hold.
        QTest::newRow("broken") << largeGift << lottie(12).chopped(5) << 8;
        // A million opening brackets and no closing one: the reader must give up on it without
        // running out of stack.
        QTest::newRow("no animation at all") << largeGift << QByteArray(1'000'000, '{') << 8;
        // For a gift that the catalog doesn't have, the sender's "large" is believed, so there is
        // an Animation phase. The 12 seconds of the film aren't used, though.
        QTest::newRow("nobody knows it") << unknownGift << lottie(12) << 8;
    }
    void showsALargeGiftAsLongAsItTakes()
    {
        QFETCH(int, gift);
        QFETCH(QByteArray, animation);
        QFETCH(int, seconds);
        Party party;
        // Has to be set before the gift is given, because the answer takes what is there when the
        // file is requested.
        party.animation = animation;
        party.give(gift);
        // After this the celebration, too, has learnt the animation's length.
        wait(party.pictures.moving().length("https://x.test/a.json"));
        party.clock.advance(3050ms); // until the countdown is over
        QCOMPARE(party.shown().phase(), Celebrations::Animation);
        // The end is caught between two looks. For 12 seconds the phase still runs at 3.05 +
        // 11.999 = 15.049 s and must be over at 16.049 s.
        party.clock.advance(std::chrono::seconds(seconds) - 1ms);
        QCOMPARE(party.shown().phase(), Celebrations::Animation);
        party.clock.advance(1s);
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        QCOMPARE(party.rows().size(), 1);
    }

    // Nobody can fill everybody's screen with gifts: after the first ones, the rest is only told in the chat.
    void outlastsAFloodOfGifts()
    {
        Party party;
        for (int i = 0; i < 1000; ++i)
            party.give(i % 2 == 0 ? smallGift : largeGift);
        // Omar's gift isn't lost in Ali's flood: it comes on top of the 15, which makes 16 lines
        // in the end.
        party.give(smallGift, omar, ali);
        // The limit for messages lets 15 gifts through. One of them is celebrated, and three wait for that.
        QCOMPARE(party.rows().size(), 15 - 4);
        // Five lines are still owed: 11 + 5 = 16. Each comes when its celebration ends, and the
        // next celebration must have begun by then, or the check for Nothing fails.
        for (int celebrated = 1; celebrated <= 5; ++celebrated) {
            QVERIFY(party.shown().phase() != Celebrations::Nothing);
            while (party.rows().size() < 11 + celebrated)
                party.clock.advance(1s);
        }
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
    }

    // A large gift waits until the user is free or clicks on the card that tells of it.
    void letsWhoIsBusyGoOn()
    {
        Party party;
        party.dialogs.open = {"SomeDialog"};
        const auto show = [&](int gift) { // shows a gift until its celebration is over
            QVERIFY(party.shown().phase() != Celebrations::Nothing);
            QCOMPARE(party.shown().isLarge(), gift == largeGift);
            // Long enough for a large gift with the film of 3 seconds: 3.05 + 8 = 11.05 s.
            party.clock.advance(12s);
        };
        party.give(largeGift);
        party.give(largeGift, omar, ali);
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        party.give(smallGift);
        show(smallGift);
        const QStringList all{"Ali → Omar", "Omar → Ali", "Ali → Omar"};
        // The two large gifts were told as soon as they had to wait, the small one after its
        // celebration. So showing the large ones later adds no line.
        QCOMPARE(party.rows(), all);

        QCOMPARE(party.dialogs.waiting().size(), 1); // one card, whatever comes
        // A click on the card shows one gift, even with the dialog still open. The other one goes
        // on waiting until the dialog is closed.
        party.dialogs.call(party.dialogs.waiting().first().toMap()["id"].toInt());
        show(largeGift);
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        party.dialogs.open.clear();
        party.clock.advance(1s);
        show(largeGift);
        QCOMPARE(party.rows(), all);
        QCOMPARE(party.dialogs.waiting().size(), 0);

        party.dialogs.hasToAnswer = [] { return true; }; // a small one would cover the question, too
        party.give(smallGift);
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        QCOMPARE(party.rows().size(), all.size() + 1);
        // The user's own gift is celebrated although hasToAnswer still holds, unlike the small one
        // before it.
        party.gifts.events().give({.transactionId = 99, .giftId = largeGift, .senderIdentity = party.self.identity});
        show(largeGift);
    }

    void givesWayToAQuestion()
    {
        Party party;
        party.give(largeGift);
        party.give(smallGift, omar, ali);
        // After 5 s the countdown (3.05 s) is over and the animation (until 11.05 s) still runs.
        party.clock.advance(5s);
        QCOMPARE(party.shown().phase(), Celebrations::Animation);
        // The question ends the running celebration and clears the waiting one too; both go into
        // the chat in the order in which they came.
        Q_EMIT party.dialogs.asked();
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        const QStringList all{"Ali → Omar", "Omar → Ali"};
        QCOMPARE(party.rows(), all);

        // What he has given himself comes after the question.
        party.dialogs.isAsked = [] { return true; };
        party.gifts.events().give({.transactionId = 99, .giftId = largeGift, .senderIdentity = party.self.identity});
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        // It is told at once, though its celebration has to wait.
        QCOMPARE(party.rows().size(), 3);
        party.dialogs.isAsked = [] { return false; };
        party.clock.advance(1s);
        QCOMPARE(party.shown().phase(), Celebrations::Intro);
    }

    // After a long dialog nobody wants to see one film after the other.
    void forgetsWhatIsOld()
    {
        Party party;
        party.dialogs.open = {"SomeDialog"};
        party.give(largeGift);
        party.clock.advance(50s);
        party.give(largeGift, omar, ali);
        party.clock.advance(15s);
        // Ali's gift is now 65 s old, Omar's 15 s. Only Omar's is still shown, and nothing follows
        // it.
        party.dialogs.open.clear();
        party.clock.advance(1s);
        QCOMPARE(party.shown().sender().name, "Omar");
        party.clock.advance(12s);
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        party.dialogs.open = {"SomeDialog"};
        party.give(largeGift);
        QCOMPARE(party.dialogs.waiting().size(), 1);
        party.clock.advance(1min);
        QCOMPARE(party.dialogs.waiting().size(), 0); // there is nothing left that the card could show
        QCOMPARE(party.rows().size(), 3);
    }

    void writesThemIntoTheChatWhileNobodySeesTheRoom()
    {
        Party party;
        party.give(smallGift, ali, omar);
        party.give(largeGift, omar, ali);
        party.give(smallGift, ali, guest);
        // The first gift is in its countdown and the other two wait behind it, so none has a line
        // yet.
        party.clock.advance(2s);
        party.gifts.wentToBackground();
        const QStringList all{"Ali → Omar", "Omar → Ali", "Ali → Guest"};
        QCOMPARE(party.rows(), all);
        QCOMPARE(party.shown().phase(), Celebrations::Nothing);
        party.give(largeGift, omar, ali);
        QCOMPARE(party.rows().size(), 4);
        party.gifts.returned();
        // Gifts that were told in the background are neither celebrated afterwards nor told again.
        party.clock.advance(60s);
        QCOMPARE(party.rows().size(), 4);
        party.give(smallGift);
        QCOMPARE(party.shown().phase(), Celebrations::Intro);
    }
};

// Unlike the other tests of gifts, this one runs with a GUI application. The moc file is included
// because the class with Q_OBJECT stands in a .cpp file.
QTEST_MAIN(CelebrationsTest)
#include "test_celebrations.moc"
