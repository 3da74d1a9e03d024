// Showcases: what is shown stays when a page fails, and no reply of the service breaks anything.
#include "GiftWorld.h"
#include "base/Assets.h"
#include "gifts/LedgerLine.h"

#include <QTest>
#include <QUrlQuery>

using namespace std::chrono_literals;

namespace {

// Plays the service for the showcase, its paged lists, its privacy switches and its log lines, and
// checks what is shown after good, bad and late replies. A test puts a reply into replies, makes
// the call that asks for it and then looks at the result, so the order of these steps matters.
// Replies are normally there when the call returns. A test that needs one later puts an Eventual
// into http.arrival and sets it itself. With isServiceAway the request fails, and the clock is
// moved before the outcome is checked.
QJsonArray numbered(const char *key, int first, int last)
{
    QJsonArray entries;
    for (int id = first; id <= last; ++id)
        entries << QJsonObject{{key, id}, {"type", "gift_receive"}, {"amount", 10}};
    return entries;
}

// The user's own showcase. The lists have 45 entries.
struct ShowcaseWorld : GiftWorld {
    // The member showcase is built before this body runs, so it can't have seen the reply set
    // here. That is why the tests that use it call reload() first.
    ShowcaseWorld()
    {
        replies["showcase"] = {
            {"success", true},
            {"user_id", 7},
            {"is_owner", true},
            {"social", QJsonObject{{"follower_count", 45}, {"like_count", 12'000}}},
            {"wallet", QJsonObject{{"send_balance", 1200}, {"earnings_balance", 500}, {"frozen_earnings", 700}}}};
    }

    // The log is answered under "ledger", people under "list". The total stays 45 whatever the
    // range is, and both ends of the range count: 20 to 39 is a full page of 20.
    void answerPage(const char *list, const char *key, int first, int last, int page)
    {
        replies[QString(list) == "entries" ? "ledger" : "list"] = {
            {"success", true}, {list, numbered(key, first, last)}, {"total", 45}, {"page", page}, {"limit", 20}};
    }

    GiftShowcase showcase{needs, showcases, redemption, {.userId = 7}, "Layla"};
};

} // namespace

class GiftShowcaseTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void aPageThatFailsTakesNothingAway()
    {
        ShowcaseWorld world;
        world.showcase.reload();
        PagedRows &log = *world.showcase.giftLog();
        world.answerPage("entries", "id", 1, 20, 1);
        log.loadOnce();
        QCOMPARE(log.count(), 20);
        // hasMore() must stay true after the failure, else there would be no way to try again with
        // loadMore().
        world.replies["ledger"] = {{"success", false}, {"error", "oops"}};
        log.loadMore();
        QVERIFY(log.hasFailed() && log.hasMore());
        QCOMPARE(std::pair(log.count(), log.total()), std::pair(20, 45));

        // Somebody has given something meanwhile. So the last entry of the first page is now the first one of this
        // page.
        world.answerPage("entries", "id", 20, 39, 2);
        // Of the ids 20 to 39 the first is already shown, so 19 rows are added: 20 + 19 = 39.
        log.loadMore();
        QCOMPARE(log.count(), 39);
        QVERIFY(!log.hasFailed() && log.hasMore());
        world.answerPage("entries", "id", 40, 45, 3);
        log.loadMore();
        QCOMPARE(std::pair(log.count(), log.hasMore()), std::pair(45, false));
    }

    // When a follower is removed, all later ones get another place on the service.
    void whoeverIsRemovedLeavesNoGap()
    {
        ShowcaseWorld world;
        world.showcase.reload();
        ShowcasePeople &people = *world.showcase.people();
        PagedRows &followers = *people.followers();
        world.answerPage("users", "user_id", 1, 20, 1);
        followers.loadOnce();
        world.replies["social"] = {{"success", true}, {"social", QJsonObject{{"follower_count", 44}}}};
        const auto remove = [&](int user) {
            world.dialogs.answers["ConfirmDialog"] << QVariant(true);
            people.remove(&followers, user, "Ali");
        };
        // The removal takes its row out of the list, 20 - 1 = 19, and the number of followers
        // comes from its reply. It is also the last request, so no page is fetched again on its
        // account.
        remove(3);
        QCOMPARE(people.followerCount(), "44");
        QCOMPARE(std::pair(followers.count(), followers.total()), std::pair(19, 44));
        const QJsonObject sent = decodeJson(world.http.requests.last().body).toObject();
        QCOMPARE(sent["action"], "remove_follower");
        QCOMPARE(sent["target_user_id"], 3);

        const auto askedPage = [&] {
            return QUrlQuery(world.http.requests.last().address).queryItemValue("page").toInt();
        };
        // With 19 rows left the first page isn't full any more, so it is asked for again: 19 / 20
        // is 0 whole pages, and the next one is 1. Of the users 4 to 21 only 21 is new, which
        // makes 20 rows. Going on with page 2 would have missed him.
        world.answerPage("users", "user_id", 4, 21, 1); // the first page, with one more
        followers.loadMore();
        QCOMPARE(std::pair(askedPage(), followers.count()), std::pair(1, 20));

        world.answerPage("users", "user_id", 22, 41, 2);
        followers.loadMore();
        // There are 40 rows now, the users 1 to 41 without 3. Taking out the 25 users 10 to 34
        // leaves 15, so page 1 is due once more. It brings 35 to 45, of which 42 to 45 are new: 15
        // + 4 = 19.
        for (int user = 10; user < 35; ++user) // more than a page holds
            remove(user);
        world.answerPage("users", "user_id", 35, 45, 1);
        followers.loadMore();
        QCOMPARE(std::pair(askedPage(), followers.count()), std::pair(1, 19));
        // The replies to the removals had no like_count. What is missing there counts as 0, though
        // the showcase began with 12,000 likes.
        QCOMPARE(people.likeCount(), "0");
    }

    void aFailedReloadKeepsThePage()
    {
        ShowcaseWorld world;
        world.showcase.reload();
        QCOMPARE(world.showcase.people()->likeCount(), "9999+");
        QCOMPARE(world.showcase.tabs().size(), 7);
        QCOMPARE(world.showcase.earnings()->available(), "0"); // more is held back than there is
        // Reloading a showcase that is already known may only add an error text, so isKnown() and
        // errorText() hold at the same time.
        world.isServiceAway = true;
        world.showcase.reload();
        world.clock.advance(2min);
        QVERIFY(world.showcase.isKnown());
        QCOMPARE(world.showcase.errorText(), world.texts.text("gifts.showcase.load_failed"));
    }

    // When the session has run out, the service treats him as a stranger, who sees little.
    void whoMustSignInAgainIsToldSo()
    {
        ShowcaseWorld world;
        world.replies["showcase"] = {{"success", true}, {"user_id", 7}, {"is_owner", false}};
        // The constructor loads by itself, so no reload() is needed. User 7 is the one signed in,
        // so is_owner false contradicts the session. For user 8 below, the same answer is what is
        // expected.
        GiftShowcase own(world.needs, world.showcases, world.redemption, {.userId = 7}, {});
        QVERIFY(!own.isKnown());
        QCOMPARE(own.errorText(), world.texts.text("rooms.session_expired"));
        world.replies["showcase"]["user_id"] = 8;
        GiftShowcase others(world.needs, world.showcases, world.redemption, {.userId = 8}, {});
        QVERIFY(others.isKnown());
    }

    void switchesRestWhileTheyAreSaved()
    {
        ShowcaseWorld world;
        world.showcase.reload();
        const auto isOn = [&](int choice) { return world.showcase.privacy()[choice].toMap()["isOn"].toBool(); };
        world.showcase.setPrivacy(1, true);
        world.showcase.reload();
        QVERIFY(isOn(1) && world.showcase.hasChangedPrivacy());
        const Eventual<> answer;
        // Holds the reply to the save back until answer is set. Meanwhile setPrivacy() must do
        // nothing, so switch 2 stays on.
        world.http.arrival = answer;
        world.showcase.savePrivacy();
        world.showcase.setPrivacy(2, false);
        QVERIFY(isOn(1) && isOn(2));
        // Has to come before answer.set(), else the held request would succeed and the switches
        // would be saved.
        world.isServiceAway = true;
        answer.set();
        world.clock.advance(2min);
        QVERIFY(isOn(1)); // it wasn't saved, and is still what he wants
        QVERIFY(world.showcase.mayChangePrivacy());
    }

    // He closes the showcase before the answer comes, and opens it again. It would show the old switches, and with the
    // next change save them.
    void whatIsStillBeingSavedIsWaitedFor()
    {
        ShowcaseWorld world;
        const auto setOnTheService = [&](bool isOn) {
            world.replies["showcase"]["privacy_settings"] = QJsonObject{{"show_received_wall", isOn}};
        };
        const auto isOn = [](const GiftShowcase &shown) { return shown.privacy().first().toMap()["isOn"].toBool(); };
        setOnTheService(true);
        auto before = std::make_unique<GiftShowcase>(world.needs, world.showcases, world.redemption,
                                                     GiftShowcases::Person{.userId = 7}, "Layla");
        before->setPrivacy(0, false);
        const Eventual<> answer;
        world.http.arrival = answer;
        before->savePrivacy();
        before.reset();
        // Only the save is held back. Later requests are answered at once, so if the new showcase
        // is still loading, it is because it waits for that save.
        world.http.arrival.reset();
        GiftShowcase again(world.needs, world.showcases, world.redemption, {.userId = 7}, "Layla");
        QVERIFY(again.isLoading() && !again.mayChangePrivacy());
        // The service takes on the new value before the save is answered. Had the new showcase
        // read it earlier, it would show the old true.
        setOnTheService(false);
        answer.set();
        QVERIFY(!isOn(again) && again.mayChangePrivacy());
        QCOMPARE(world.notices.text(), world.texts.text("gifts.showcase.privacy_saved"));
    }

    // His showcase is open here while he hides something on another device.
    void savesOnlyTheSwitchesThatHeHasChangedHere()
    {
        ShowcaseWorld world;
        QJsonObject kept{{"show_received_wall", true}, {"show_level", true}};
        world.replies["showcase"]["privacy_settings"] = kept;
        GiftShowcase own(world.needs, world.showcases, world.redemption, {.userId = 7}, "Layla");
        kept["show_received_wall"] = false;
        world.replies["showcase"]["privacy_settings"] = kept;
        // Switch 5 is show_level. The save carries the unchanged switches too, so savePrivacy()
        // has to read them anew and lay its own change over them. Sending what own read at first
        // would turn show_received_wall on again.
        own.setPrivacy(5, false);
        own.savePrivacy();
        const auto isSave = [](const HttpRequest &request) { return request.address.path().endsWith("/privacy"); };
        const auto save = std::ranges::find_if(world.http.requests, isSave);
        QVERIFY(save != world.http.requests.end());
        const QJsonObject saved = decodeJson(save->body).toObject();
        QCOMPARE(saved["show_level"], false);
        QCOMPARE(saved["show_received_wall"], false);
    }

    // Each row is laid over a small valid reply, and isRead tells whether the result must still be
    // understood. A wrong kind of value spoils the whole reply, except for the id, which may be a
    // text. Odd numbers and names don't.
    void noReplyBreaksIt_data()
    {
        QTest::addColumn<QJsonObject>("more");
        QTest::addColumn<bool>("isRead");
        const auto wallet = [](const QJsonObject &content) { return QJsonObject{{"wallet", content}}; };
        QTest::newRow("nothing else") << QJsonObject() << true;
        QTest::newRow("switched off") << QJsonObject{{"enabled", false}} << false;
        QTest::newRow("a text for a number") << QJsonObject{{"stats", QJsonObject{{"received_count", "5"}}}} << false;
        QTest::newRow("a list for an object") << QJsonObject{{"social", QJsonArray{1}}} << false;
        QTest::newRow("numbers in a wall") << QJsonObject{{"received_wall", QJsonArray{1, 2}}} << false;
        QTest::newRow("an id as a text") << QJsonObject{{"user_id", "15"}} << true;
        QTest::newRow("negative") << QJsonObject{{"stats", QJsonObject{{"received_count", -5}}},
                                                 {"level", QJsonObject{{"level", -1}, {"progress", -3}}}}
                                  << true;
        // 9e18 is just below the largest qint64, about 9.22e18, so adding or multiplying can
        // overflow. A fee of -900 percent would make a sum ten times as large, and enabled comes
        // as 1, not true.
        QTest::newRow("huge") << wallet({{"earnings_balance", 9e18},
                                         {"available_earnings", 9e18},
                                         {"redemption", QJsonArray{QJsonObject{{"type", "points"},
                                                                               {"enabled", 1},
                                                                               {"fee_percent", -900},
                                                                               {"points_per_credit", 9e18}}}}})
                              << true;
        QTest::newRow("unknown options") << wallet({{"redemption", QJsonArray{QJsonObject{{"type", "gold"}}}}}) << true;
        QTest::newRow("hostile names") << QJsonObject{{"display_name", QString(5000, u'\u202e') + "<img src=x>"},
                                                      {"top_supporters",
                                                       QJsonArray{QJsonObject{{"display_name", "{name} %1"}}}}}
                                       << true;
    }
    void noReplyBreaksIt()
    {
        QFETCH(const QJsonObject, more);
        QFETCH(const bool, isRead);
        ShowcaseWorld world;
        QJsonObject reply{{"success", true}, {"is_owner", true}, {"user_id", 7}};
        for (auto value = more.begin(); value != more.end(); ++value)
            reply[value.key()] = value.value();
        world.replies["showcase"] = reply;
        GiftShowcase showcase(world.needs, world.showcases, world.redemption, {.userId = 7}, {});
        QCOMPARE(showcase.isKnown(), isRead);
        QCOMPARE(showcase.errorText().isEmpty(), isRead);
        QVERIFY(showcase.tiles().size() >= 2);
        for (const QVariant &option : showcase.earnings()->options())
            showcase.earnings()->sumOf(option.toMap()["type"].toString(), "9223372036854775807");
        QCOMPARE(showcase.earnings()->sumOf("gift", "12a")["isValid"], false);
    }

    void logsAreToldInWords()
    {
        ShowcaseWorld world;
        const auto text = [&](const char *key, const QVariantMap &values) {
            return world.texts.text(QString("gifts.showcase.") + key, values);
        };
        // The name comes from the notes: for a gift received it is what stands between the colon
        // and the arrow, for a gift sent what follows the arrow. The notes may lack the first
        // part, and -> does as well.
        const LedgerLine received =
            giftLogLine(world.texts, {.type = "gift_receive", .amount = 2500, .notes = "هدية: Ali → Layla"});
        QCOMPARE(received.title, text("gift_log_from_sender", {{"name", "Ali"}}));
        QCOMPARE(received.amount, "+2.5K");
        QCOMPARE(giftLogLine(world.texts, {.type = "gift_send", .amount = -2500, .notes = "Ali -> Omar"}).title,
                 text("gift_log_to_recipient", {{"name", "Omar"}}));
        QCOMPARE(pendingLine(world.texts, {.type = "gift_receive", .amount = 10, .senderDisplayName = ""}).title,
                 text("gift_log_from_sender", {{"name", world.texts.text("common.anonymous")}}));
        // Tells what he gets, netAmount, with a plus, and not the 5263 that were taken off.
        QCOMPARE(redemptionLine(world.texts, {.type = "redeem_gift", .amount = -5263, .netAmount = 5000}).amount,
                 "+5,000");
        world.texts.setLocale("ar");
        // Arabic has several plural forms: 5 takes the one for few, 500 the general one.
        QCOMPARE(redemptionLine(world.texts, {.type = "redeem_app", .pointsReceived = 5}).unit, "نقاط");
        QCOMPARE(redemptionLine(world.texts, {.type = "redeem_app", .pointsReceived = 500}).unit, "نقطة");
        const QString evening = "2026-03-03 20:05:00";
        world.texts.setLocale("fr");
        QCOMPARE(giftLogLine(world.texts, {.createdAt = evening}).time, parseLedgerTime(evening).toString("HH:mm"));
        // A time without a zone is UTC, and 13:00 at +03:00 is 10:00 there.
        QCOMPARE(parseLedgerTime("2026-03-03 10:00:00"), parseLedgerTime("2026-03-03T13:00:00+03:00"));
        QVERIFY(!parseLedgerTime("soon").isValid());
    }

    // Looking at somebody twice in a short time needs only one request. No more than fifty showcases are kept.
    void showcasesAreKeptForAWhile()
    {
        ShowcaseWorld world;
        Scope flows;
        const auto asks = [&](qint64 userId) {
            world.forget();
            flows.run([&world, userId]() -> Task<> {
                const GiftShowcases::Person person{.userId = userId};
                co_await world.showcases.fetchGiftShowcase(person);
            });
            return !world.http.requests.isEmpty();
        };
        world.clock.advance(1s);
        QVERIFY(asks(8));
        // 29 seconds after the request the kept showcase still serves. At 30 seconds it is asked
        // for anew.
        world.clock.advance(29s);
        QVERIFY(!asks(8));
        world.clock.advance(1s);
        QVERIFY(asks(8));
        // Fifty others push user 8 out, so he is asked for again though no time has passed.
        for (int other = 100; other < 150; ++other)
            asks(other);
        QVERIFY(asks(8));
    }

    void guestsAreAskedToSignIn()
    {
        GiftWorld world;
        QStringList opened;
        for (const char *door : {"sign_in", "guest_sign_in"})
            world.ui.openers.offer(door, [&opened, door](const QVariantMap &) { opened << door; });
        world.ui.openers.open("gift_showcase");
        QCOMPARE(world.dialogs.shown, QStringList{"GiftShowcasePanel"});
        const StoredAccount someGuest{.id = 9, .authProvider = "guest"};
        // The expiry is in seconds, so the clock's milliseconds are divided. 360,000 seconds are
        // 100 hours.
        world.session.saveSession("session", world.clock.msSinceEpoch() / 1000 + 360'000, someGuest);
        world.ui.openers.open("member_showcase", {{"identity", ali}});
        QCOMPARE(opened, QStringList{"guest_sign_in"});
        QVERIFY(!world.ui.openers.offers("member_showcase", {{"identity", guest}}));
    }
};

QTEST_GUILESS_MAIN(GiftShowcaseTest)
#include "test_gift_showcase.moc"
