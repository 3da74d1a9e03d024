// Showcases of gifts as people see and use them: the own one with all its tabs, and somebody else's.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

// Walks through the showcase by clicking and typing, against a service that the tests also steer
// from outside through m_service.control(). Several tests first reset the service, then sign in,
// and only then plant faults or end sessions, so that the program already holds the old state when
// the service begins to answer differently. Tests with a _data function run once for each look.
class ShowcaseTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void looksAtHisOwnGifts_data() { addLooks(); }
    void looksAtHisOwnGifts()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look, "omar");
        walk.click(walk.text("rooms.bottom.gift_showcase"));
        walk.see(walk.text("gifts.showcase.received_wall"));
        walk.save("showcase-gallery");
        // Opens a tab and, once its content has appeared, climbs from that content through its
        // parents. Each list view on the way must have its first row in the middle: in a list 1000
        // wide, a row 600 wide has to begin at 200. A list that has no item at index 0 isn't
        // checked.
        const auto open = [&](const QString &tab, const QString &content) {
            walk.click(walk.text("gifts.showcase.tab_" + tab));
            walk.see(content);
            walk.save("showcase-" + tab);
            for (QQuickItem *list = walk.find(content); list; list = list->parentItem()) {
                QQuickItem *row = nullptr;
                if (list->inherits("QQuickListView"))
                    QMetaObject::invokeMethod(list, "itemAtIndex", Q_RETURN_ARG(QQuickItem *, row), Q_ARG(int, 0));
                if (row)
                    QCOMPARE(row->x(), (list->width() - row->width()) / 2);
            }
        };
        open("supporters", walk.text("gifts.showcase.supporters_hint"));
        open("gift_log", walk.text("gifts.showcase.gift_log_showing", {{"shown", 20}, {"total", 200}}));
        open("following", walk.text("gifts.showcase.social.following_out_hint"));
        open("liked_out", walk.text("gifts.showcase.social.liked_out_hint"));
        open("settings", walk.text("gifts.showcase.privacy_subtitle"));
        // Changes the level without saving it, so that Escape has something to ask about. Staying
        // closes the question, and the next tab can be clicked.
        walk.click(walk.text("gifts.showcase.privacy_level"));
        walk.press(Qt::Key_Escape);
        walk.see(walk.text("common.unsaved_title")); // else he would believe that it is hidden now
        walk.save("showcase-unsaved");
        walk.click(walk.text("common.unsaved_stay"));
        open("wallet", walk.text("gifts.showcase.earn_balance"));
        walk.click(walk.text("gifts.showcase.redeem_pending_details_btn", {{"credits", "1,028"}}));
        walk.see(walk.text("gifts.showcase.redeem_pending_sheet_title"));
        walk.save("showcase-pending");
        walk.press(Qt::Key_Escape);
        walk.click(walk.text("gifts.showcase.redeem_log_btn"));
        walk.see(walk.text("gifts.showcase.empty_redemption_log"));
        walk.save("showcase-redemptions");
    }

    void followsSomebody_data() { addLooks(); }
    void followsSomebody()
    {
        QFETCH(Look, look);
        // Following raises the number from 45 to 46. The test runs again for each look, and each
        // run has to begin at 45.
        m_service.control("POST", "reset");
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoomAndOpenOmarsMenu();
        walk.click(walk.text("participants.quick.gift_showcase"));
        walk.see(walk.text("gifts.showcase.received_wall"));
        walk.see("45");
        walk.click(walk.text("gifts.showcase.social.follow"));
        walk.see("46");
        walk.save("showcase-other");
        walk.click(walk.text("gifts.showcase.stat_senders"));
        walk.see(walk.text("gifts.showcase.supporters"));
        walk.save("showcase-supporters-other");
    }

    void isToldWhatEarningsAreFor_data() { addLooks(); }
    void isToldWhatEarningsAreFor()
    {
        QFETCH(Look, look);
        m_service.control("POST", "reset");
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.click(walk.text("rooms.bottom.gift_showcase"));
        // This account has received nothing, so the hint comes first, and the empty wall is seen
        // once the hint is gone.
        walk.see(walk.text("gifts.showcase.zero_earnings_title"));
        walk.save("showcase-no-earnings");
        walk.click(walk.text("gifts.showcase.zero_earnings_start"));
        walk.seeNoMore(walk.text("gifts.showcase.zero_earnings_title"));
        walk.see(walk.text("gifts.showcase.empty_received"));
        walk.save("showcase-empty");
    }

    // The service has ended his session while the program was open. It would show him his own gifts as to a stranger. If
    // somebody else signs in then, he finds nothing of it: what he saved there would become his own.
    void asksToSignInAgain()
    {
        m_service.control("POST", "reset");
        Walk walk(m_service);
        walk.startSignedIn({}, "omar");
        walk.click(walk.text("rooms.bottom.gift_showcase"));
        walk.see(walk.text("gifts.showcase.received_wall"));
        const SignInPorts ports;
        // The first round brings back Omar himself, the second somebody else. The click on refresh
        // makes the program ask the service and so find out that the session has ended. The
        // browser's choice must be set before the sign-in button is clicked, since it decides
        // which account comes back.
        for (const QString account : {"omar", "layla"}) {
            m_service.control("DELETE", "sessions");
            walk.click(walk.text("rooms.refresh"));
            walk.see(walk.text("login.signin.browser_info"));
            walk.save("showcase-signed-out");
            walk.browser.choice = "account=" + account;
            walk.click("Google");
            walk.seeNoMore(walk.text("login.signin.browser_info"));
            walk.seeNoMore(walk.text("rooms.session_expired"));
        }
        walk.seeNoMore(walk.text("gifts.showcase.received_wall"));
    }

    // The conditions have changed since he opened his showcase.
    void seesWhatHeGetsNow()
    {
        m_service.control("POST", "reset");
        Walk walk(m_service);
        walk.startSignedIn({}, "omar");
        walk.click(walk.text("rooms.bottom.gift_showcase"));
        walk.click(walk.text("gifts.showcase.tab_wallet"));
        walk.see("17,723");
        // A fee of 20 percent leaves about 8,890 of 11,112, less than the 9,000 that must remain.
        const QJsonObject option{{"type", "points"}, {"enabled", true}, {"fee_percent", 20}, {"min_net", 9000}};
        const QJsonObject wallet{{"earnings_balance", 17'723}, {"redemption", QJsonArray{option}}};
        // The fault lays the new wallet over the service's answer. It is planted after the
        // showcase was loaded, so the new minimum can appear only if the program asks again.
        m_service.control("POST", "faults",
                          {{"endpoint", "gifts/showcase"}, {"merge", QJsonObject{{"wallet", wallet}}}});
        walk.click(walk.text("gifts.showcase.redemption_action"));
        walk.see(walk.text("gifts.showcase.redemption_enter_amount"));
        walk.type("11112"); // enough before
        walk.see(walk.text("gifts.showcase.redemption_below_min", {{"min", "9,000"}, {"count", 9000}}));
    }

    // The answer to a redemption is lost, and the ledger can't be read. He must be told, it must happen only once, and what
    // he has left must be right.
    void redeemsOnce()
    {
        m_service.control("POST", "reset");
        Walk walk(m_service);
        walk.startSignedIn({}, "omar");
        walk.click(walk.text("rooms.bottom.gift_showcase"));
        walk.click(walk.text("gifts.showcase.tab_wallet"));
        // The first fault loses one answer although the redemption is carried out. The second has
        // no count and lasts until the faults are deleted, so the program can't look up what
        // happened either.
        m_service.control("POST", "faults", {{"endpoint", "gifts/redeem"}, {"swallow", "drop"}, {"times", 1}});
        m_service.control("POST", "faults", {{"endpoint", "gifts/ledger"}, {"front", 502}});
        walk.click(walk.text("gifts.showcase.redemption_action"));
        walk.see(walk.text("gifts.showcase.redemption_enter_amount"));
        walk.type("١١١١٠"); // as an Arabic keyboard does
        walk.see(walk.text("gifts.showcase.redemption_below_min", {{"min", "10,000"}, {"count", 10'000}}));
        walk.save("redemption-amount");
        // The minimum applies to what remains after the fee: 11,110 falls short of it, and 11,111
        // is just enough. Replacing the last digit crosses that border.
        walk.press(Qt::Key_Backspace);
        walk.type("1");
        walk.seeNoMore(walk.text("gifts.showcase.redemption_below_min", {{"min", "10,000"}, {"count", 10'000}}));
        walk.click(walk.text("gifts.showcase.redemption_confirm"));
        // Each look turns the test's clock on by 100 ms, so that what the program does after a
        // delay comes due while the test waits.
        const auto comes = [&](const QString &text) {
            walk.clock.advance(100ms);
            return walk.find(text) != nullptr;
        };
        walk.waitUntil([&] { return comes(walk.text("gifts.showcase.redemption_unknown_title")); },
                       "the notice that the result is unknown");
        walk.save("redemption-unknown");
        walk.click(walk.text("gifts.ok"));
        walk.see(walk.text("gifts.showcase.redemption_unknown", {{"amount", "11,111"}, {"count", 11'111}}));
        walk.save("redemption-unclear");
        // From here the ledger can be read again, and the program has to clear up the redemption
        // by itself: the test clicks nothing more.
        m_service.control("DELETE", "faults");
        const QString success =
            walk.text("gifts.showcase.redemption_success_points", {{"points", "100"}, {"count", 100}});
        walk.waitUntil([&] { return comes(walk.text("gifts.showcase.redemption_earlier", {{"text", success}})); },
                       "the answer");
        walk.save("redemption-earlier");
        const auto redeemed = [&] {
            return m_service.control("GET", "showcases?account=omar")["redemptions"].toArray().size();
        };
        // Asks the service and not the screen, because a second attempt by the program would show
        // up here as a second redemption.
        QCOMPARE(redeemed(), 1);
        walk.see("6,612"); // what is left of 17,723
    }
};

QTEST_MAIN(ShowcaseTest)
#include "test_showcase.moc"
