// The list of the top supporters, and the user's own rank.
#include "GiftWorld.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>
#include <QUrlQuery>

using namespace std::chrono_literals;

namespace {

// Checks the order of the supporters, the line about the user's own rank, how long a board is kept
// and where its entries lead. A test sets replies["leaderboard"] with giver() and board(), makes
// the call that asks for it and reads rows(), viewerText() or errorText(). The fields in more
// replace those of the same name, so an entry can also be given a wrong value. The number of
// requests, told by asked(), shows whether a board was kept or fetched anew.
QJsonObject giver(int rank, int userId, const QString &name, double credits, const QJsonObject &more = {})
{
    QJsonObject entry{{"rank", rank}, {"user_id", userId}, {"display_name", name}, {"total_credits", credits}};
    for (auto it = more.begin(); it != more.end(); ++it)
        entry.insert(it.key(), it.value());
    return entry;
}

// Without a viewer the key is left out of the reply, which isn't the same as an empty object. That
// is why the default is Undefined.
QJsonObject board(const QJsonArray &entries, const QJsonValue &viewer = QJsonValue::Undefined)
{
    QJsonObject reply{{"success", true}, {"enabled", true}, {"entries", entries}};
    if (!viewer.isUndefined())
        reply["viewer"] = viewer;
    return reply;
}

} // namespace

class LeaderboardTest : public QObject
{
    Q_OBJECT

    struct World : GiftWorld {
        World() { replies["leaderboard"] = board({giver(1, 2, "Ali", 900)}); }

        qsizetype asked() const { return calls.count("leaderboard"); }
        QStringList names() const
        {
            QStringList names;
            const QVariantList rows = leaderboard.rows();
            for (const QVariant &row : rows)
                names << row.value<RankedGiver>().name;
            return names;
        }
    };

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The first request is answered last.
    void eachPeriodKeepsItsOwnBoard()
    {
        World world;
        // Makes one request whose reply is held back, and returns the Eventual that lets it
        // arrive. Each request has its own, so the test decides the order. The reply has to be set
        // before act(), since the one in place when the request is made counts.
        const auto ask = [&](const QString &name, const std::function<void()> &act) {
            world.replies["leaderboard"] = board({giver(1, 2, name, 10)});
            const Eventual<> arrival;
            world.http.arrival = arrival;
            act();
            return arrival;
        };
        const Eventual<> all = ask("All", [&] { world.leaderboard.openGiftLeaderboard(); });
        const Eventual<> week = ask("Week", [&] { world.leaderboard.choose(Leaderboard::Week); });
        const Eventual<> month = ask("Month", [&] { world.leaderboard.choose(Leaderboard::Month); });
        // Month is asked for twice. Newer arrives first and the older reply after it, which must
        // not take its place.
        const Eventual<> newer = ask("Newer", [&] { world.leaderboard.reload(); });
        QVERIFY(world.leaderboard.isLoading());
        for (const Eventual<> &arrival : {newer, week, month, all})
            arrival.set();
        world.http.arrival.reset();
        QCOMPARE(world.names(), QStringList{"Newer"});
        // Going back to a period shows what arrived for it while another was chosen, without a
        // request: there are still 4.
        world.leaderboard.choose(Leaderboard::Week);
        QCOMPARE(world.names(), QStringList{"Week"});
        world.leaderboard.choose(Leaderboard::All);
        QCOMPARE(world.names(), QStringList{"All"});
        QCOMPARE(world.asked(), 4);
    }

    void asksAnewWhenItIsOldOrWanted()
    {
        World world;
        world.leaderboard.openGiftLeaderboard();
        const QUrlQuery query(world.http.requests.last().address);
        QCOMPARE(query.toString(), "period=all&limit=20&session_token=session");
        // A board serves for less than 45 seconds. At 44 nothing is asked for, and 45 seconds
        // after the reload the next request is due. reload() itself doesn't look at the age.
        world.clock.advance(44s);
        world.leaderboard.loadGiftLeaderboard();
        QCOMPARE(world.asked(), 1);
        world.leaderboard.reload();
        QCOMPARE(world.asked(), 2);
        world.clock.advance(45s);
        world.leaderboard.loadGiftLeaderboard();
        QCOMPARE(world.asked(), 3);
        world.sending.sendGift(rose, ali, "Ali"); // else he would believe that it doesn't count
        world.leaderboard.loadGiftLeaderboard();
        QCOMPARE(world.asked(), 4);
        // Leaving the room closes the board. Opening it again asks at once, although the last
        // reply has only just come.
        world.room.leaveRoom();
        QCOMPARE(world.dialogs.open, QStringList());
        world.leaderboard.openGiftLeaderboard();
        QCOMPARE(world.asked(), 5);
    }

    // Apart from the refusal, each row has a value of the wrong kind in one place. That fails the
    // whole reply, so no half-read board is shown.
    void aReplyThatCannotBeReadIsAFailure_data()
    {
        QTest::addColumn<QJsonObject>("reply");
        QTest::newRow("refused") << QJsonObject{{"success", false}};
        QTest::newRow("success in words") << QJsonObject{{"success", "true"}, {"entries", QJsonArray()}};
        QTest::newRow("entries") << QJsonObject{{"success", true}, {"entries", "none"}};
        QTest::newRow("entry") << board({7});
        QTest::newRow("rank") << board({giver(1, 2, "Ali", 9, {{"rank", "first"}})});
        QTest::newRow("level") << board({giver(1, 2, "Ali", 9, {{"level_badge", 3}})});
        QTest::newRow("viewer") << board({}, QJsonObject{{"is_ranked", "yes"}});
        QTest::newRow("period") << QJsonObject{{"success", true}, {"period", 7}};
    }
    void aReplyThatCannotBeReadIsAFailure()
    {
        QFETCH(QJsonObject, reply);
        World world;
        world.replies["leaderboard"] = reply;
        world.leaderboard.openGiftLeaderboard();
        QCOMPARE(world.leaderboard.errorText(), world.texts.text("gifts.leaderboard.load_failed"));
        world.replies["leaderboard"] = board({giver(1, 2, "Ali", 900)});
        world.leaderboard.reload();
        QCOMPARE(world.leaderboard.errorText(), QString());
        QCOMPARE(world.names(), QStringList{"Ali"});
    }

    void showsThePodiumFirst()
    {
        World world;
        const QJsonObject named{{"level_name_ar", "كريم"}, {"level_name_en", " "}, {"gift_level", 4.7}};
        // The entries come in a mixed order. Ranks 1 to 3 are sorted and the rest stay as they
        // were sent, so Fifth comes before Fourth. Nobody has rank 0 and is left out in spite of
        // 5000 credits.
        world.replies["leaderboard"] =
            board({giver(5, 15, "Fifth", 0), giver(3, 13, "Third", 10), giver(0, 10, "Nobody", 5000),
                   giver(4, 14, "Fourth", 400.9), giver(1, 2, "First", 1'000'000, named), giver(2, 7, "Me", 500'000)});
        world.leaderboard.openGiftLeaderboard();
        QCOMPARE(world.names(), (QStringList{"First", "Me", "Third", "Fifth", "Fourth"}));
        const QVariantList rows = world.leaderboard.rows();
        const auto first = rows[0].value<RankedGiver>();
        QCOMPARE(first.credits, "1,000,000 C");
        // The English name is blank, so the number stands in for it, with 4.7 cut to 4.
        QCOMPARE(first.level, world.texts.text("gifts.leaderboard.level_short", {{"level", "4"}}));
        QCOMPARE(first.identity, ali);
        QVERIFY(rows[1].value<RankedGiver>().isOwn && !first.isOwn);
        // The share is measured against the most credits: 500,000 / 1,000,000 is 0.5. For Third it
        // would be 0.00001, so the least share of 0.08 is used.
        QCOMPARE(rows[1].value<RankedGiver>().share, 0.5);
        QCOMPARE(rows[2].value<RankedGiver>().share, 0.08); // no bar is shorter
        world.texts.setLocale("ar");
        QCOMPARE(world.leaderboard.rows()[0].value<RankedGiver>().level, "كريم");
    }

    void tellsWhereTheUserStands_data()
    {
        QTest::addColumn<QJsonObject>("viewer");
        QTest::addColumn<QString>("key");
        const auto viewer = [](const QJsonObject &more) {
            QJsonObject json{{"user_id", 7}, {"rank", 12}, {"is_ranked", true}};
            for (auto it = more.begin(); it != more.end(); ++it)
                json.insert(it.key(), it.value());
            return json;
        };
        QTest::newRow("nothing known") << QJsonObject() << "unranked";
        QTest::newRow("without an id") << viewer({{"user_id", 0}}) << "unranked";
        // The flag decides, not the rank, which is 12 here too, and it goes before previous_rank.
        QTest::newRow("top ten") << viewer({{"in_top_ten", true}, {"previous_rank", 11}}) << "top_ten";
        QTest::newRow("behind somebody") << viewer({{"previous_rank", 11}}) << "near";
        QTest::newRow("ranked") << viewer({}) << "rank";
    }
    void tellsWhereTheUserStands()
    {
        QFETCH(QJsonObject, viewer);
        QFETCH(QString, key);
        World world;
        world.replies["leaderboard"] = board({giver(1, 2, "Ali", 900)}, viewer);
        world.leaderboard.openGiftLeaderboard();
        QCOMPARE(world.leaderboard.viewerText(),
                 world.texts.text("gifts.leaderboard.viewer_" + key, {{"rank", "12"}, {"prev", "11"}}));
    }

    // Somebody else has signed in on this computer, and the service is slow.
    void tellsNobodyAnothersRank()
    {
        World world;
        world.replies["leaderboard"] =
            board({giver(1, 7, "Layla", 900)}, QJsonObject{{"user_id", 7}, {"is_ranked", true}, {"rank", 1}});
        world.leaderboard.openGiftLeaderboard();
        QVERIFY(world.leaderboard.isViewerRanked());
        world.session.saveSession("another", world.clock.msSinceEpoch() / 1000 + 360'000, {.id = 8});
        // A fresh Eventual that is never set, so the reply for user 8 doesn't arrive. The rank of
        // user 7 must be gone by then, and the text is empty, not "unranked", as nothing is known
        // yet.
        world.http.arrival.emplace();
        world.leaderboard.loadGiftLeaderboard();
        QVERIFY(!world.leaderboard.isViewerRanked());
        QCOMPARE(world.leaderboard.viewerText(), "");
    }

    void leadsToWhatIsOffered()
    {
        World world;
        world.replies["leaderboard"] = board({giver(1, 2, "Ali", 900, {{"has_profile", true}}),
                                              giver(2, 99, "Elsewhere", 800), giver(3, 0, "Unknown", 700)});
        world.leaderboard.openGiftLeaderboard();
        const auto doors = [&](int row) {
            QStringList ids;
            const QVariantList entries = world.leaderboard.menuOf(world.leaderboard.rows()[row].value<RankedGiver>());
            for (const QVariant &entry : entries)
                ids << entry.toMap()["id"].toString();
            return ids;
        };
        // The profile is missing although Ali has one, because nothing has offered that door yet.
        QCOMPARE(doors(0), QStringList{"member_showcase"});
        QVariantMap opened;
        for (const char *door : {"profile", "member_showcase"})
            world.openers.offer(door, [&](const QVariantMap &who) { opened = who; });
        QCOMPARE(doors(0), (QStringList{"profile", "member_showcase"}));
        // Elsewhere came without has_profile, so only the showcase is left. Unknown has the user
        // id 0, which leads to nobody, so his menu is empty.
        QCOMPARE(doors(1), QStringList{"member_showcase"});
        QCOMPARE(doors(2), QStringList());
        world.leaderboard.open("member_showcase", world.leaderboard.rows()[1].value<RankedGiver>());
        QCOMPARE(opened, (QVariantMap{{"identity", "user_99_77"}, {"name", "Elsewhere"}, {"hasProfile", false}}));
    }

    void leadsToGiving()
    {
        World world;
        QStringList told;
        QObject::connect(&world.notices, &Notices::changed, &world.notices, [&] { told << world.notices.text(); });
        // Opens the board, goes on to giving and returns the first notice. An empty text means
        // that the board closed and nothing was said. "still open" keeps a board that didn't close
        // from passing for that.
        const auto give = [&] {
            told.clear();
            world.openers.open("gift_leaderboard");
            world.leaderboard.sendGift();
            return world.dialogs.open.isEmpty() ? told.value(0) : "still open";
        };
        QCOMPARE(give(), QString());
        QVERIFY(world.leaderboard.asksForReceiver());
        world.room.leaveRoom();
        QVERIFY(!world.leaderboard.asksForReceiver());
        QCOMPARE(give(), world.texts.text("gifts.leaderboard.cta_join_room"));

        const StoredAccount visitor{.id = 7, .googleId = "g7", .authProvider = "guest"};
        world.session.saveSession("session", world.clock.msSinceEpoch() / 1000 + 360'000, visitor);
        RoomWorld::settle();
        world.enter({{.identity = ali, .name = "Ali"}});
        QCOMPARE(give(), world.texts.text("gifts.guest_not_allowed"));

        world.replies["catalog"]["excluded_rooms"] = QJsonArray{77};
        // The changed catalog is known once the clock has moved. The door is gone only while he is
        // in the excluded room 77, so it is offered again after he leaves.
        world.clock.advance(30s);
        QVERIFY(!world.openers.offers("gift_leaderboard"));
        world.room.leaveRoom();
        QVERIFY(world.openers.offers("gift_leaderboard"));
    }
};

QTEST_GUILESS_MAIN(LeaderboardTest)
#include "test_leaderboard.moc"
