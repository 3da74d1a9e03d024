// The chat announces with a banner when a top supporter enters or leaves.
#include "GiftWorld.h"
#include "base/Assets.h"
#include "room/Arrivals.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class SupporterPresenceTest : public QObject
{
    Q_OBJECT

    struct World : GiftWorld {
        World()
        {
            room.addFeature(vips);
            honour({{{"user_id", 21}, {"display_name", "  Um  KULTHUM "}, {"rank", 2}, {"period", "week"}, {"tier", 0}},
                    {{"user_id", "22"}, {"display_name", "Sami"}, {"tier", 9}},
                    {{"user_id", 0}, {"display_name", "Nobody"}}});
        }

        void honour(const QList<QJsonObject> &entries)
        {
            QJsonArray list;
            for (const QJsonObject &entry : entries)
                list << entry;
            replies["presence-vip"] = {{"success", true}, {"enabled", true}, {"entries", list}};
            clock.advance(1min); // the empty list that was loaded at the entrance is used for a minute
            forget();
        }
        void come(int id, const QString &name)
        {
            media().addParticipant({.identity = QString("user_%1_77").arg(id), .name = name});
        }
        const ChatMessage &latest() const { return room.chatLog()->chatMessages().last(); }
        qsizetype asked() const { return calls.count("presence-vip"); }
    };

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The tiers of the first two, 0 and 9, are taken for 1 and 5, the bounds.
    void comeAndGoWithHonours()
    {
        World world;
        world.player.played.clear();
        const auto come = [&](int id, const QString &name) {
            world.clock.advance(2s); // so that he doesn't enter together with others
            world.come(id, name);
        };
        come(21, "Um Kulthum");
        QCOMPARE(world.latest().systemMessageType, "join_supporter");
        QCOMPARE(world.latest().data.value<SupporterPresence>(), (SupporterPresence{"Um Kulthum", 1, 2, "week"}));
        world.media().removeParticipant("user_21_77");
        QCOMPARE(world.latest().systemMessageType, "leave_supporter");
        come(22, "Sami");
        QCOMPARE(world.latest().data.value<SupporterPresence>(), (SupporterPresence{"Sami", 5, 0, "all"}));
        come(23, "Sami"); // somebody else with the same name
        QCOMPARE(world.latest().systemMessageType, "join");
        world.media().removeParticipant("user_22_77");
        come(22, "Sami the Great");
        QCOMPARE(world.latest().systemMessageType, "join");
        QCOMPARE(world.player.played,
                 (QStringList{"Gjoin.mp3", "Gleave.mp3", "Gjoin.mp3", "in.mp3", "Gleave.mp3", "in.mp3"}));
        QCOMPARE(world.asked(), 1);
    }

    void aSilentServiceHoldsUpNobody()
    {
        World world;
        world.http.arrival = Eventual<>();
        const qsizetype before = world.room.chatLog()->chatMessages().size();
        const auto lines = [&] { return world.room.chatLog()->chatMessages().size() - before; };
        for (int i = 0; i < 50; ++i)
            world.come(100 + i, "Somebody");
        world.clock.advance(1900ms);
        QCOMPARE(lines(), 0);
        world.clock.advance(100ms);
        QCOMPARE(lines(), 50);
        QCOMPARE(world.player.played.count("in.mp3"), 1); // one sound for all who enter together
        for (int i = 0; i < 50; ++i)
            world.come(200 + i, "Somebody");
        QCOMPARE(lines(), 100);
        QCOMPARE(world.latest().systemMessageType, "join");
        QCOMPARE(world.asked(), 1);
    }

    // The service is asked for the supporters once a minute at most, even while it has none or doesn't answer.
    // A list with somebody in it is used for twelve minutes.
    void asksOnceAMinuteAtMost()
    {
        World world;
        world.honour({});
        const auto comeAndGo = [&] {
            world.come(300, "Somebody");
            world.media().removeParticipant("user_300_77");
            return world.asked();
        };
        QCOMPARE(comeAndGo(), 1);
        world.clock.advance(59s);
        QCOMPARE(comeAndGo(), 1);
        world.isServiceAway = true;
        world.clock.advance(1s);
        QCOMPARE(comeAndGo(), 2);
        QCOMPARE(comeAndGo(), 2);
        world.isServiceAway = false;
        world.honour({{{"user_id", 21}, {"display_name", "Um Kulthum"}}});
        QCOMPARE(comeAndGo(), 1);
        world.clock.advance(11min);
        QCOMPARE(comeAndGo(), 1);
        world.clock.advance(1min);
        QCOMPARE(comeAndGo(), 2);
    }

    void whereThereAreNoGiftsAllAreEqual()
    {
        World world;
        world.come(21, "Um Kulthum");
        QVERIFY(world.openers.rowView("join_supporter") != "");
        world.replies["catalog"]["excluded_rooms"] = QJsonArray{77};
        world.clock.advance(30s);
        QCOMPARE(world.openers.rowView("join_supporter"), "");
        world.forget();
        world.media().removeParticipant("user_21_77");
        QCOMPARE(world.latest().systemMessageType, "leave");
        QCOMPARE(world.asked(), 0);
    }
};

QTEST_GUILESS_MAIN(SupporterPresenceTest)
#include "test_supporter_presence.moc"
