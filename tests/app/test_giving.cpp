// Somebody gives a gift in a room, as he does it on the screen.
#include "WalkFixture.h"
#include "gifts/Gift.h"

#include <QTest>

using namespace std::chrono_literals;

// Both tests drive the program through a Walk against the fixture's service, and check the outcome
// on the screen as well as in the balance that the service keeps.
class GivingTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void choosesAndSends_data() { addLooks(); }
    void choosesAndSends()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoomAndOpenOmarsMenu();
        const ScriptedMediaRoom &media = *walk.mediaRooms.last();
        walk.click(walk.text("gifts.send"));
        walk.see("2,500"); // her coins
        const bool isArabic = look.locale == "ar";
        walk.save("picker-all");
        walk.click(walk.text("gifts.picker.filter_large"));
        walk.click(isArabic ? "قصر" : "Palace");
        // The palace is beyond her means: 9,500 coins are missing beside the 2,500 she has, so it
        // costs 12,000. The sum goes in twice, as a number and as the text with its comma.
        walk.see(walk.text("gifts.picker.recharge_message_short", {{"count", 9500}, {"need", "9,500"}}));
        walk.save("picker-recharge");
        walk.click(walk.text("gifts.picker.filter_small"));
        walk.click(isArabic ? "وردة" : "Rose");
        walk.save("picker");
        walk.clock.advance(1s);
        walk.click(walk.text("gifts.picker.send_once"));
        // Asks the service anew on each call. One rose at 10 coins turns 2,500 into 2,490, which
        // proves the payment whatever the picker shows.
        const auto balance = [&] { return m_service.control("GET", "gifts")["balances"].toObject()["layla"].toInt(); };
        walk.waitUntil([&] { return balance() == 2490; }, "the gift to be paid");
        walk.seeNoMore(walk.text("gifts.picker.filter_small"));
        // The emptiness is checked first, since last() needs an element.
        walk.waitUntil([&] { return !media.sent.isEmpty() && media.sent.last().message["type"] == "gift_sent"; },
                       "the room to be told");
        walk.save("given");

        // The program may end while he chooses another gift.
        walk.click("عمر الشامي");
        walk.click(walk.text("gifts.send"));
        walk.see("2,490");
    }

    // The user never pays a price that he hasn't seen. When nobody knows what became of his gift, he is told so.
    void paysWhatHeHasSeen_data() { addLooks(); }
    void paysWhatHeHasSeen()
    {
        QFETCH(Look, look);
        m_service.control("POST", "reset");
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoomAndOpenOmarsMenu();
        walk.click(walk.text("gifts.send"));
        walk.see("2,500");
        walk.click(look.locale == "ar" ? "وردة" : "Rose");
        walk.clock.advance(1s);
        // The price changes after the picker has been opened, so the service and the screen
        // disagree when he presses send.
        m_service.control("POST", "gifts", {{"gift_id", 1}, {"price", 700}});
        // This fault is used up by one request, while the ledger's has no count and lasts until
        // the faults are deleted. Until then the ledger can't tell whether the gift went through.
        m_service.control("POST", "faults", {{"endpoint", "gifts/send"}, {"front", 502}, {"times", 1}});
        m_service.control("POST", "faults", {{"endpoint", "gifts/ledger"}, {"front", 502}});
        walk.click(walk.text("gifts.picker.send_once"));
        walk.see(walk.text("gifts.price_changed_title"));
        walk.save("price-changed");
        walk.click(walk.text("gifts.send_anyway"));
        walk.seeNoMore(walk.text("gifts.picker.filter_small"));
        walk.clock.advance(100ms);
        walk.type("Hello"); // he goes on writing
        // Turns the clock a little on every try, so that timers run while waitUntil repeats it. A
        // text that isn't found means "not yet" here and fails nothing.
        const auto comes = [&](const QString &key) {
            walk.clock.advance(100ms);
            return walk.find(walk.text(key, {{"name", "عمر الشامي"}})) != nullptr;
        };
        walk.waitUntil([&] { return comes("gifts.send_unknown_title"); }, "the news that nobody knows");
        // The two halves make one text only if the news has left the input its focus.
        walk.type(" Omar");
        walk.see("Hello Omar");
        walk.save("gift-unclear");
        walk.click(walk.text("gifts.send_unknown_title"));
        walk.see(walk.text("gifts.send_unknown", {{"name", "عمر الشامي"}}));
        walk.save("gift-unknown");
        m_service.control("DELETE", "faults");
        walk.waitUntil([&] { return comes("gifts.earlier_sent"); }, "the answer");
        walk.seeNoMore(walk.text("gifts.send_unknown", {{"name", "عمر الشامي"}}));
        walk.save("gift-earlier");
        // 2,500 less 700: paid once, and at the price he confirmed. Two payments would leave
        // 1,100, and the old price 2,490.
        QCOMPARE(m_service.control("GET", "gifts")["balances"].toObject()["layla"].toInt(), 1800);
    }
};

QTEST_MAIN(GivingTest)
#include "test_giving.moc"
