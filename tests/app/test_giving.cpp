// Somebody gives a gift in a room, as he does it on the screen.
#include "WalkFixture.h"
#include "gifts/Gift.h"

#include <QTest>

using namespace std::chrono_literals;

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
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "user_1202_77", .name = "عمر الشامي"});
        walk.click("عمر الشامي");
        walk.click(walk.text("gifts.send"));
        walk.see("2,500");
        const bool isArabic = look.locale == "ar";
        walk.save("picker-all");
        walk.click(walk.text("gifts.picker.filter_large"));
        walk.click(isArabic ? "قصر" : "Palace");
        walk.see(walk.text("gifts.picker.recharge_message_short", {{"need", "9,500"}}));
        walk.save("picker-recharge");
        walk.click(walk.text("gifts.picker.filter_small"));
        walk.click(isArabic ? "وردة" : "Rose");
        walk.save("picker");
        walk.clock.advance(1s);
        walk.click(walk.text("gifts.picker.send_once"));
        const auto balance = [&] { return m_service.control("GET", "gifts")["balances"].toObject()["layla"].toInt(); };
        walk.waitUntil([&] { return balance() == 2490; }, "the gift to be paid");
        walk.seeNoMore(walk.text("gifts.picker.filter_small"));
        walk.waitUntil([&] { return !media.sent.isEmpty() && media.sent.last().message["type"] == "gift_sent"; },
                       "the room to be told");
        walk.save("given");

        // The program may end while he chooses another one.
        walk.click("عمر الشامي");
        walk.click(walk.text("gifts.send"));
        walk.see("2,490");
    }
};

QTEST_MAIN(GivingTest)
#include "test_giving.moc"
