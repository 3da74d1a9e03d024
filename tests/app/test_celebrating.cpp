// Gifts over the room, with the stand-in's own catalog and pictures.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

// Lets a small and then a large gift arrive from another participant, and saves what the room
// looks like at each stage. The catalog has to be loaded before the first gift, so the clock is
// advanced beforehand. While the large one is shown the user writes, and his text must appear.
class CelebratingTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void goesOnUnderALargeGift_data()
    {
        addLooks();
        QTest::newRow("narrow") << Look{"ar", true, {560, 700}};
    }
    void goesOnUnderALargeGift()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "user_4_77", .name = "عمر بن عبد العزيز الكبير"});
        media.addParticipant({.identity = "user_5_77", .name = "Camille"});
        // Fills the chat under the gifts. The identifiers run from 1 to 12, the numbers in the
        // texts from 0 to 11.
        for (int i = 0; i < 12; ++i)
            media.receive({{"type", "chat"}, {"messageId", i + 1}, {"text", QString("رسالة رقم %1").arg(i)}}, "chat",
                          "user_5_77");
        walk.clock.advance(31s); // the catalog is there
        // Each call needs a transaction number of its own, so that the second gift is not the
        // first one repeated.
        const auto give = [&](int gift, int transaction) {
            media.receive({{"type", "gift_sent"},
                           {"gift_id", gift},
                           {"transaction_id", transaction},
                           {"receiver_identity", "user_5_77"}},
                          "gift", "user_4_77");
        };

        give(1, 1); // a small gift
        walk.see(walk.text("gifts.incoming_teaser"));
        walk.pass(1s);
        walk.save("small-gift");
        walk.pass(600ms);
        walk.save("countdown");
        walk.clock.advance(3s);
        give(8, 2); // a large one
        walk.see(walk.text("gifts.incoming_teaser"));
        walk.pass(1s);
        walk.save("large-gift");
        walk.pass(2500ms);
        walk.see(walk.text("gifts.room_sent_badge_luxury"));
        walk.pass(1500ms);
        walk.save("animation");
        // Typed without a click into the field first: the gift must not have taken the keyboard
        // away.
        walk.type("I write on");
        walk.see("I write on");
        walk.save("writing");
        walk.clock.advance(10s);
        walk.pass(300ms);
        walk.save("rows");
    }
};

QTEST_MAIN(CelebratingTest)
#include "test_celebrating.moc"
