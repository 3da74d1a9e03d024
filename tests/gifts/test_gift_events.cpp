// Members' programs tell each other about gifts, but any of them could lie.
#include "GiftWorld.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class GiftEventsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void aMemberSpeaksForHimselfOnly()
    {
        GiftWorld world;
        QList<GiftEvent> arrived;
        connect(&world.gifts.events(), &GiftEvents::arrived, [&](const GiftEvent &event) { arrived << event; });
        const QJsonObject forged{{"type", "gift_sent"},       {"gift_id", rose},
                                 {"transaction_id", 9},       {"sender_identity", omar},
                                 {"sender_name", "ADVERT"},   {"receiver_identity", world.self.identity},
                                 {"receiver_name", "ADVERT"}, {"animation_size", "large"}};
        world.media().receive(forged, "gift", ali);
        QCOMPARE(arrived.size(), 1);
        QCOMPARE(arrived[0].senderIdentity, ali);
        QVERIFY(!arrived[0].isLarge); // the catalog knows better
        QCOMPARE(world.rows(), QStringList{"Ali → Layla"});

        // A gift of the same number by another sender counts as another gift. The service may tell of the same gift
        // again.
        world.media().receive(forged, "gift", omar);
        world.media().receive(forged, "gift", ali);
        world.media().receive(forged, "gift");
        QCOMPARE(world.rows(), (QStringList{"Ali → Layla", "Omar → Layla"}));

        QJsonObject unnamed = forged;
        unnamed.remove("receiver_identity");
        unnamed["transaction_id"] = 10;
        world.media().receive(unnamed, "gift", ali);
        QCOMPARE(world.rows().last(), "Ali → " + world.texts.text("error.participant_fallback"));
    }

    void whatNobodyCanGiveIsDropped()
    {
        GiftWorld world;
        world.media().receive({{"type", "gift_sent"}}, "gift", ali);
        world.media().receive({{"type", "gift_sent"}, {"gift_id", -1}}, "gift", ali);
        world.media().receive({{"type", "gift_sent"}, {"gift_id", "1"}}, "gift", ali);
        // Guests have no coins, and whoever is ignored doesn't cover the chat by claiming a gift.
        IgnoredUsers &ignored = world.ignored;
        ignored.changeIgnoredUser(omar, true);
        for (const QString &sender : {guest, omar})
            world.media().receive({{"type", "gift_sent"}, {"gift_id", crown}}, "gift", sender);
        QCOMPARE(world.rows(), QStringList());

        // The catalog doesn't have this gift, but it may be a new one.
        world.media().receive({{"type", "gift_sent"}, {"gift_id", 77}, {"animation_size", "both"}}, "gift", ali);
        QCOMPARE(world.rows().size(), 1);
        QCOMPARE(world.room.chatLog()->chatMessages().last().systemMessageType, "gift_sent");
    }

    // Every client drops messages beyond its limit. So 20 gifts in a row are told slowly enough for all to arrive.
    void everyPaidGiftIsTold()
    {
        GiftWorld sender;
        for (int id = 1; id <= 20; ++id) {
            sender.replies["send"]["transaction_id"] = 500 + id;
            sender.sending.sendGift(id, ali, "Ali");
        }
        QCOMPARE(sender.rows().size(), 20); // the user himself sees them at once

        GiftWorld receiver;
        for (int second = 0; second < 40; ++second) {
            for (const QJsonObject &message : sender.sent("gift_sent"))
                receiver.media().receive(message, "gift", omar);
            sender.media().sent.clear();
            sender.clock.advance(1s);
            receiver.clock.advance(1s);
        }
        QCOMPARE(receiver.rows().size(), 20);
    }

    void aBrokenConnectionKeepsThem()
    {
        GiftWorld world;
        world.media().becomeReconnecting();
        world.sending.sendGift(lantern, ali, "Ali");
        QCOMPARE(world.sent("gift_sent").size(), 0);
        world.media().becomeReconnected();
        QCOMPARE(world.sent("gift_sent").size(), 1);
        const QJsonObject message = world.sent("gift_sent").first();
        QCOMPARE(message["animation_size"], "both");
        QCOMPARE(message["amount_credits"], 500);
        QCOMPARE(message["transaction_id"], 501);
    }
};

QTEST_GUILESS_MAIN(GiftEventsTest)
#include "test_gift_events.moc"
