// Many people double-click everything but switches. Of each double click one press counts, also where the other walks
// seldom come: in the settings, a message's menu, the stickers, the control panel and the showcase.
#include "WalkFixture.h"
#include "support/Items.h"

#include <QMetaProperty>
#include <QTest>

using namespace std::chrono_literals;

// The 2 passed to walk.click() stands for two presses. A step then checks something that a second
// counted press would spoil: a switch back where it was, a number lower by two, a page skipped, or
// a dialog already answered.
class PressingTwiceTest : public WalkFixture
{
    Q_OBJECT

private:
    // The settings that are on.
    static QStringList switchedOn()
    {
        QStringList names;
        const UserSettings &settings = UserSettings::present();
        for (int i = 0; i < settings.metaObject()->propertyCount(); ++i) {
            const QMetaProperty property = settings.metaObject()->property(i);
            // Only properties that can be written are settings. One that is merely derived from a
            // switch could make a single turn look like two changes.
            if (property.isWritable() && property.read(&settings) == QVariant(true))
                names << property.name();
        }
        return names;
    }

    // Starts at the item with the words and climbs until an item knows a state. It returns false
    // if the text isn't on the screen or no ancestor has a state, so see the text first when "off"
    // has to mean something.
    static bool isOn(const Walk &walk, const QString &text)
    {
        const QQuickItem *item = walk.find(text); // its words, in the switch or beside it
        const auto state = [&] {
            // The first name the item knows decides, even if its value is false: with isChosen =
            // false and checked = true the item counts as off.
            for (const char *name : {"isChosen", "selected", "checked", "isOn"})
                if (const QVariant value = item->property(name); value.isValid())
                    return value;
            return QVariant();
        };
        while (item && !state().isValid())
            item = item->parentItem();
        return item && state().toBool();
    }

    // Remembers the state, presses twice and waits for the opposite. If both presses counted, off
    // would go to on and back to off, and the wait would fail. The text also names what was
    // awaited.
    static void turnOnce(Walk &walk, const QString &text)
    {
        walk.see(text);
        const bool wasOn = isOn(walk, text);
        walk.click(text, 2);
        walk.waitUntil([&] { return isOn(walk, text) != wasOn; }, text);
    }

    void enterAsStaff(Walk &walk)
    {
        // The role has to be set before he signs in and enters, so that he comes into the room
        // with the right to open the panel.
        m_service.changeRoom(77, {{"staff", QJsonObject{{"layla", roles::master}}}});
        walk.startSignedIn();
        walk.enterRoom();
        Openers::present().open("admin_panel");
    }

private Q_SLOTS:
    void turnsEachSwitchOnce()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        Openers::present().open("chat_settings");
        for (const char *key :
             {"settings.dark_mode", "settings.font_device", "settings.font_app", "settings.mute_while_talking",
              "settings.join_leave_messages", "settings.join_leave_notifications", "settings.clickable_chat_links",
              "settings.show_supporters", "settings.show_ai_friend"}) {
            const QStringList before = switchedOn();
            walk.click(walk.text(key), 2);
            // Some of these are on at first and others off, so the number may rise or fall: from 6
            // it must come to 5 or 7. Two counted presses would leave it at 6.
            walk.waitUntil([&] { return std::abs(switchedOn().size() - before.size()) == 1; }, key);
        }
        UserSettings &settings = UserSettings::present();
        walk.click(walk.text("settings.bubble_align_all_left"), 2);
        QCOMPARE(settings.bubbleAlignment(), BubbleAlignmentMode::AllLeft);
        walk.click(walk.text("settings.text_color"), 2); // opens it, and the second press closes nothing
        walk.click(walk.text("common.ok"), 2);
        walk.seeNoMore(walk.text("common.ok"));
        // The dialog of the colours is gone, but the settings must still be open, with their own
        // button to save. The second press on "OK" hasn't reached anything beneath.
        walk.see(walk.text("settings.save"));
        // Kept for the end: after the reset the size must be this one again, so this test relies
        // on beginning with the default size.
        const int size = settings.fontSize();
        walk.click(walk.text("settings.font_increase"), 2);
        QVERIFY(settings.fontSize() > size);
        walk.click(walk.text("settings.reset_all"), 2); // asks, and the second press answers nothing
        walk.click(walk.text("settings.confirm"), 2);
        walk.waitUntil([&] { return UserSettings::present().fontSize() == size; }, "the settings of the beginning");
    }

    // Else everybody hears on somebody who has just noticed that he is heard.
    void closesAnOpenMicrophoneAtOnce()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        walk.click(walk.text("chat.mic.ask"));
        walk.see(walk.text("chat.mic.leave"));
        // Looked up only after its text has been seen, so the item exists. QTest::mouseClick takes
        // a point in the window, hence the way from the item's centre through the scene.
        const QQuickItem *button = walk.find(walk.text("chat.mic.leave"));
        QTest::mouseClick(button->window(), Qt::LeftButton, {}, // half a second after the first one
                          button->mapToScene(button->boundingRect().center()).toPoint());
        walk.see(walk.text("chat.mic.ask"));
    }

    // What is said at the home screen's lower edge is no button, and a notice lies above one.
    void opensOnePageAndNothingBelowANotice()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        const AppSettingsService &settings = AppSettingsService::present();
        // The announcement comes from the service after the start. Without its address a click
        // would open nothing, and the count of opened pages would stay at 0.
        walk.waitUntil([&] { return !settings.announcementUrl().isEmpty(); }, "the announcement");
        walk.click(settings.announcement(), 2);
        QCOMPARE(walk.browser.opened.size(), 1);
        Notices::present().showSnackBar("Done");
        walk.click("Done", 2);
        walk.seeNoMore("Done");
        // The notice is gone after the first press. The second one falls on the same place, where
        // the search would open if it counted.
        QVERIFY(!RoomListTabs::present().search()->isOpen());
    }

    void givesEachRightOnce()
    {
        Walk walk(m_service);
        enterAsStaff(walk);
        walk.click(walk.text("admin.tab_members"), 2);
        // The label carries its count, so the text is that of a filter with nobody in it. Turned
        // on, it must leave the list empty, and the next line checks that.
        turnOnce(walk, walk.text("admin.filter_inactive") + " 0");
        walk.see(walk.text("admin.no_filter_results"));
        // A chain: the first opens the choice of a role, the second chooses one, the third opens
        // its permissions. Each text is there only after the press before it.
        for (const char *key : {"admin.add_button", "error.role_supervisor_green", "admin.customize_permissions"})
            walk.click(walk.text(key), 2);
        for (const char *key : {"permissions.can_kick", "permissions.can_mute", "permissions.can_clear_chat"})
            turnOnce(walk, walk.text(key));
        walk.click(walk.text("admin.select_all"), 2);
        // The button changes its meaning when pressed. A second counted press would take all the
        // rights away again and bring back "select all".
        walk.see(walk.text("admin.deselect_all"));
        walk.click(walk.text("admin.save_permissions"), 2);
        walk.see(walk.text("admin.custom_permissions"));
    }

    void changesEachRuleOfTheRoomOnce()
    {
        Walk walk(m_service);
        enterAsStaff(walk);
        // The tabs may be out of sight after the last step. Only then is the control panel's
        // button pressed, to bring them back before the tab is chosen.
        const auto open = [&](const char *tab) {
            if (!walk.find(walk.text(tab)))
                walk.click(walk.text("admin.control_panel"), 2);
            walk.click(walk.text(tab), 2);
        };
        open("admin.tab_songs");
        const auto songs = [&](int count) { return walk.text("admin.songs.count", {{"count", count}, {"max", 20}}); };
        walk.see(songs(3));
        walk.click(walk.text("admin.songs.delete"), 2); // asks, and the second press answers nothing
        walk.see(walk.text("admin.songs.delete_title"));
        // Three songs must become two. If the second press counted, it could fall on the next
        // song, which moves up into the deleted one's place.
        walk.click(walk.text("admin.songs.delete"), 2);
        walk.see(songs(2));
        turnOnce(walk, walk.text("admin.songs.enable_music"));
        // While the service is slow, a second change isn't taken, and the switch must not look as if it were.
        m_service.control("POST", "faults", {{"endpoint", "toggle_room_music"}, {"swallow", "silent"}, {"times", 1}});
        QQuickItem *card = walk.find(walk.text("admin.songs.enable_music"));
        // The words lie inside the card, and isOn belongs to the card itself. So this climbs to
        // the first ancestor that has it.
        while (!card->property("isOn").isValid())
            card = card->parentItem();
        QQuickItem *control = findItem(card, "QQuickSwitch");
        control->forceActiveFocus();
        // A Qt Quick switch changes its own checked when it is pressed. After either press it must
        // agree again with the card, which holds the value that really applies.
        for (int press = 0; press < 2; ++press) {
            walk.press(Qt::Key_Space);
            QCOMPARE(control->property("checked"), card->property("isOn"));
        }
        open("admin.tab_tavu_ai");
        walk.click(walk.text("admin.tavu_ai.start"), 2);
        walk.see(walk.text("admin.tavu_ai.stop"));
        // Put together in the same way as the entry on the screen, with number, gender and
        // dialect, since one part alone could fit several voices.
        const QString voice =
            walk.text("admin.tavu_ai.voice_detail", {{"id", 4},
                                                     {"gender", walk.text("admin.tavu_ai.gender_female")},
                                                     {"dialect", walk.text("admin.tavu_ai.dialect_levantine")}});
        turnOnce(walk, walk.text("admin.tavu_ai.style_warm_label"));
        turnOnce(walk, voice);
        walk.click(walk.text("admin.tavu_ai.save_changes"),
                   2); // the button goes, and the second press chooses no voice
        walk.seeNoMore(walk.text("admin.tavu_ai.save_changes"));
        Notices::present().hide(); // it would lie over the switches
        // The voice chosen before saving must still be the chosen one. Had the second press gone
        // through to the list, another would be on.
        QVERIFY(isOn(walk, voice));
        open("admin.tab_activity_log");
        // A double click turns one page: 1 to 2, then 2 to 3, then back to 2. If both presses
        // counted, the first would already end at 3.
        walk.click(walk.text("admin.next_page"), 2);
        walk.see("2 / 3");
        walk.click(walk.text("admin.next_page"), 2);
        walk.see("3 / 3");
        walk.click(walk.text("admin.prev_page"), 2);
        walk.see("2 / 3");
        open("admin.tab_settings");
        for (const char *key :
             {"admin.settings_lock_room", "admin.settings_private_chat", "admin.settings_switch_login_enable"})
            turnOnce(walk, walk.text(key));
    }

    // The number's dialog and the question after it have the same button in nearly the same place.
    void asksBeforeItMovesALogin()
    {
        Walk walk(m_service);
        walk.startSignedIn({}, "master");
        walk.enterRoom("ريم");
        Openers::present().open("admin_panel");
        walk.click(walk.text("admin.tab_members"), 2);
        walk.click(walk.text("admin.switch_login_button"), 2);
        walk.see(walk.text("admin.switch_login_target_id"));
        walk.type("1202");
        // The first press closes the dialog with the number and brings up the question. It must
        // still be there afterwards, so the second press hasn't answered it.
        walk.click(walk.text("admin.switch_login_confirm"), 2);
        walk.see(walk.text("admin.switch_login_master_confirm_title"));
        walk.click(walk.text("admin.cancel"), 2);
        walk.seeNoMore(walk.text("admin.switch_login_master_confirm_title"));
        walk.see(walk.text("admin.switch_login_button"));
    }

    // When somebody is taken off a list, the next one comes to his place.
    void changesTheShowcaseOnce()
    {
        Walk walk(m_service);
        walk.startSignedIn({.windowSize = {1280, 1000}}, "omar"); // all whom he likes are in sight
        walk.click(walk.text("rooms.bottom.gift_showcase"), 2);
        const auto people = [&](int n) { return walk.text("gifts.showcase.gift_log_count", {{"n", n}}); };
        const auto some = [&](int shown, int total) {
            return walk.text("gifts.showcase.gift_log_showing", {{"shown", shown}, {"total", total}});
        };
        const auto social = [&](const char *key) { return walk.text(QLatin1String("gifts.showcase.social.") + key); };
        // The list is opened by its number, and one removal must leave 44 of 45 and 27 of 28.
        // Escape closes the list, so that the next number can be reached.
        for (const int count : {45, 28}) { // his followers, and who likes his gifts
            walk.click(QString::number(count), 2);
            walk.click(social("remove"), 2); // asks, and the second press answers nothing
            walk.see(social("remove_text"));
            walk.click(social("remove"), 2);
            walk.see(QString::number(count - 1));
            walk.press(Qt::Key_Escape);
            walk.seeNoMore(social("remove"));
        }
        walk.click(walk.text("gifts.showcase.tab_gift_log"), 2);
        // The log shows 20 entries at first, whatever the filter. The totals fit together: 50 sent
        // and 150 received make the 200 of the whole log.
        walk.see(some(20, 200));
        turnOnce(walk, walk.text("gifts.showcase.gift_log_filter_sent"));
        walk.see(some(20, 50));
        turnOnce(walk, walk.text("gifts.showcase.gift_log_filter_received"));
        walk.see(some(20, 150));
        walk.click(walk.text("gifts.showcase.tab_liked_out"), 2);
        walk.see(people(7));
        walk.click(walk.text("gifts.showcase.social.unlike"), 2);
        walk.see(people(6));
        walk.click(walk.text("gifts.showcase.tab_settings"), 2);
        for (const char *key : {"gifts.showcase.privacy_received", "gifts.showcase.privacy_values"})
            turnOnce(walk, walk.text(key));
        walk.click(walk.text("gifts.showcase.save_privacy"), 2);
        walk.see(walk.text("gifts.showcase.privacy_saved"));

        walk.click(walk.text("gifts.showcase.tab_wallet"), 2);
        // Three steps of one redemption: open it, take the largest amount, confirm. The order is
        // needed, as each button belongs to the step before.
        for (const char *button : {"redemption_action", "redemption_use_max", "redemption_confirm"})
            walk.click(walk.text(QLatin1String("gifts.showcase.") + button), 2);
        // Asks the service and not the screen, because a second redemption might be made there
        // without being seen here.
        const auto redeemed = [&] {
            return m_service.control("GET", "showcases?account=omar")["redemptions"].toArray().size();
        };
        walk.waitUntil([&] { return redeemed() > 0; }, "the redemption");
        walk.click(walk.text("gifts.showcase.redeem_log_btn"), 2);
        walk.see(walk.text("gifts.showcase.redemption_log_title"));
        // Waiting for more than 0 would also pass with two. This exact count comes after another
        // page has been opened, which gives a second request time to arrive and be noticed.
        QCOMPARE(redeemed(), 1);
    }

    void sortsGifts()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoomAndOpenOmarsMenu();
        walk.click(walk.text("gifts.send"), 2);
        walk.click(walk.text("gifts.picker.sort_label"), 2); // and the second press chooses nothing
        walk.click(walk.text("gifts.picker.sort_price_desc"), 2);
        walk.seeNoMore(walk.text("gifts.picker.sort_price_desc"));
        // The picker itself must still be open. The second press on the menu's entry has neither
        // closed it nor chosen something below.
        walk.see(walk.text("gifts.picker.filter_large"));
    }

    // Where a large gift is closed, the room has buttons, too.
    void skipsALargeGift()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "user_4_77", .name = "Sara"});
        walk.clock.advance(31s); // the catalog is there
        media.receive(
            {{"type", "gift_sent"}, {"gift_id", 8}, {"transaction_id", 1}, {"receiver_identity", "user_4_77"}}, "gift",
            "user_4_77");
        walk.seeInTime(walk.text("gifts.room_sent_badge_luxury"));
        // The first press closes the film, and from then on the room's buttons lie bare at that
        // place. The second must not press one of them.
        walk.click(walk.text("common.close"), 2);
        walk.seeNoMore(walk.text("common.close"));
        walk.click(walk.text("room.menu.tooltip"), 2); // nothing lies over the room
        walk.see(walk.text("room.menu.share_room"));
    }

    void sendsOneReactionAndOneSticker()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "user_4_77", .name = "Sara"});
        media.receive({{"type", "chat"}, {"messageId", 1}, {"text", "Hello"}}, "chat", "user_4_77");
        // Counts the sent messages in which this key has exactly this value. A message without the
        // key gives an undefined value, which equals neither "reaction" nor true.
        const auto count = [&](const char *key, const QJsonValue &value) {
            return std::ranges::count_if(media.sent, [&](const auto &sent) { return sent.message[key] == value; });
        };
        walk.see("Hello");
        const QQuickItem *words = walk.find("Hello");
        // Worked out once, before the menu opens, so that the second press goes to the same point
        // although something may lie there by then.
        const QPoint place = words->mapToScene(words->boundingRect().center()).toPoint();
        for (int press = 0; press < 2; ++press)
            QTest::mouseClick(words->window(), Qt::RightButton, {}, place);
        walk.click(walk.text("msg.menu.emoji_tooltip"), 2);
        walk.click("👍", 2);
        walk.waitUntil([&] { return count("type", "reaction") > 0; }, "the reaction");

        walk.click(walk.text("chat.input.emoji"), 2);
        walk.click(walk.text("chat.emoji_tab.stickers"), 2);
        walk.click(walk.text("chat.sticker_menu.send"), 2);
        walk.waitUntil([&] { return count("isSticker", true) > 0; }, "the sticker");
        // The waits end with the first reaction and the first sticker. These five seconds give a
        // second one the time to be sent, and only then do the counts of 1 mean something.
        walk.clock.advance(5s);
        QCOMPARE(count("type", "reaction"), 1);
        QCOMPARE(count("isSticker", true), 1);
    }
};

QTEST_MAIN(PressingTwiceTest)
#include "test_pressing_twice.moc"
