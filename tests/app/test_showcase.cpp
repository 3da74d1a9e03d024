// Showcases of gifts as people see and use them: the own one with all its tabs, and somebody else's.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

class ShowcaseTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void looksAtHisOwnGifts_data() { addLooks(); }
    void looksAtHisOwnGifts()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.beSignedIn(look, "omar");
        walk.start();
        walk.clock.advance(1s);
        walk.click(walk.text("rooms.bottom.gift_showcase"));
        walk.see(walk.text("gifts.showcase.received_wall"));
        walk.save("showcase-gallery");
        const auto open = [&](const QString &tab, const QString &content) {
            walk.click(walk.text("gifts.showcase.tab_" + tab));
            walk.see(content);
            walk.save("showcase-" + tab);
        };
        open("supporters", walk.text("gifts.showcase.supporters_hint"));
        open("gift_log", walk.text("gifts.showcase.gift_log_showing", {{"shown", 20}, {"total", 200}}));
        open("following", walk.text("gifts.showcase.social.following_out_hint"));
        open("liked_out", walk.text("gifts.showcase.social.liked_out_hint"));
        open("settings", walk.text("gifts.showcase.privacy_subtitle"));
        open("wallet", walk.text("gifts.showcase.earn_balance"));
        walk.click(walk.text("gifts.showcase.redeem_log_btn"));
        walk.see(walk.text("gifts.showcase.empty_redemption_log"));
        walk.save("showcase-redemptions");
    }

    // The answer to a redemption is lost, and the panel closed at once: he is told, and it is done once.
    void redeemsOnce()
    {
        Walk walk(m_service);
        walk.beSignedIn({}, "omar");
        walk.start();
        walk.clock.advance(1s);
        walk.click(walk.text("rooms.bottom.gift_showcase"));
        walk.click(walk.text("gifts.showcase.tab_wallet"));
        m_service.control("POST", "faults", {{"endpoint", "gifts/redeem"}, {"swallow", "drop"}, {"times", 1}});
        walk.click(walk.text("gifts.showcase.redemption_action"));
        walk.see(walk.text("gifts.showcase.redemption_enter_amount"));
        walk.type("5262");
        walk.see(walk.text("gifts.showcase.redemption_below_min", {{"min", "5,000"}}));
        walk.save("redemption-amount");
        walk.press(Qt::Key_Backspace);
        walk.type("3");
        walk.seeNoMore(walk.text("gifts.showcase.redemption_below_min", {{"min", "5,000"}}));
        walk.click(walk.text("gifts.showcase.redemption_confirm"));
        walk.press(Qt::Key_Escape);
        walk.see(walk.text("gifts.showcase.redemption_unknown_title"));
        walk.save("redemption-unknown");
        walk.click(walk.text("gifts.ok"));
        const auto redeemed = [&] {
            return m_service.control("GET", "showcases?account=omar")["redemptions"].toArray().size();
        };
        QCOMPARE(redeemed(), 1);
    }
};

QTEST_MAIN(ShowcaseTest)
#include "test_showcase.moc"
