/*
 * Runs a room's menu, main area and exit in made-up worlds and compares what they offer, show or
 * tell. Most tests build a MenuWorld, change a role, a permission, an opener or a setting, and
 * then read the menu's entries, the open dialogs or the notices. The test of the main area does
 * without the menu and checks that the room chat, a private chat, the assistant and the list of
 * people exclude one another. Where dialogs have to close or the user has to leave, the world's
 * clock is moved by hand before the result is compared.
 */
#include "base/Assets.h"
#include "chat/ChatWorld.h"
#include "roomscreen/MainArea.h"
#include "roomscreen/RoomExit.h"
#include "roomscreen/RoomMenu.h"
#include "support/Browser.h"
#include "support/Places.h"

#include <QTest>

// The menu in a room where the user may do what the service has granted.
struct MenuWorld : ChatWorld {
    using ChatWorld::ChatWorld;

    // The order matters: members are built from top to bottom after the ChatWorld base, and each
    // takes parts that exist by then. So links follows browser, actions follows links, and menu
    // comes last.
    AuthService auth{world.clock, world.session};
    Browser browser;
    ExternalLinks links{browser};
    MessageActions actions{needs, world.room, chat, links, world.addresses};
    RoomMenu menu{needs, world.room, chat, actions, auth, world.addresses, links};
};

class RoomMenuTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void offersWhatTheUserMayDo()
    {
        const QString always =
            "toggle_chat clear_chat_local toggle_reject_pm toggle_read_receipts share_room disconnect";
        // Joins the ids in the order of the menu, so one comparison covers the choice, the order
        // and the separators. An entry with an empty id becomes "-", as in "clear_chat_all -
        // toggle_chat ...".
        const auto entriesOf = [](const MenuWorld &room) {
            QStringList entries; // "-" stands for a line between entries
            for (const QVariant &entry : room.menu.buildRoomMenuEntries(true)) { // while the chat is shown
                const QString id = entry.toMap()["id"].toString();
                entries << (id.isEmpty() ? "-" : id);
            }
            return entries.join(' ');
        };
        QCOMPARE(entriesOf(MenuWorld({{"tp", roles::visitor}})), always);

        const int rights = int(Permission::CanClearChat);
        // The others' programs don't obey a member, whatever rights he has.
        QCOMPARE(entriesOf(MenuWorld({{"tp", roles::member}, {"member_permissions", rights}})), always);

        // The same rights that gave the member nothing extra now add an entry, because the role is
        // admin. There are no admin_tools yet, since no tool has been offered.
        MenuWorld room({{"tp", roles::admin}, {"member_permissions", rights}});
        QCOMPARE(entriesOf(room), "clear_chat_all - " + always);
        bool mayAskAll = true;
        // The condition reads mayAskAll by reference, so the test can change the answer later
        // without offering the opener again.
        room.openers.offer("public_message", {.isOpen = [&](const QVariantMap &) { return mayAskAll; }}, {});
        room.openers.offer("admin_panel", {});
        QCOMPARE(entriesOf(room), "admin_tools clear_chat_all - " + always);
        // Selects the entry anew on each call, so that the latest dialog holds a list made under
        // the present conditions.
        const auto tools = [&] {
            room.menu.onRoomMenuSelected("admin_tools");
            QStringList shown;
            for (const QVariant &tool : room.dialogs.latest["tools"].toList())
                shown << tool.toMap()["id"].toString();
            return shown;
        };
        // The panel comes first although it was offered second: the order of the tools doesn't
        // follow the order of the offers.
        QCOMPARE(tools(), QStringList({"admin_panel", "public_message"}));
        mayAskAll = false;
        QCOMPARE(tools(), QStringList("admin_panel"));
    }

    void closesWithTheRight()
    {
        MenuWorld room({{"tp", roles::admin}, {"member_permissions", int(Permission::CanClearChat)}});
        bool mayAskAll = true;
        room.openers.offer("public_message", {.isOpen = [&](const QVariantMap &) { return mayAskAll; }}, {});
        room.menu.onRoomMenuSelected("admin_tools");
        room.menu.onRoomMenuSelected("clear_chat_all");
        // The second dialog opens above the first, which stays. Both have to be open here, or
        // their closing below would prove nothing.
        QCOMPARE(room.dialogs.open, (QStringList{"AdminToolsSheet", "ConfirmDialog"}));
        mayAskAll = false;
        // Takes away the role while both dialogs are open. They are expected to be gone once the
        // clock has moved on, without another call to the menu.
        room.world.room.localUser()->setRole(roles::member, {});
        room.world.clock.advance(std::chrono::seconds(1));
        QCOMPARE(room.dialogs.open, QStringList());
        for (const char *entry : {"admin_tools", "clear_chat_all"}) { // of a menu that was open meanwhile
            // Without this, the notice of the first entry could still satisfy the check for the
            // second.
            room.world.notices.hide();
            room.menu.onRoomMenuSelected(entry);
            QVERIFY(room.wasTold("common.forbidden"));
        }
        QCOMPARE(room.dialogs.open, QStringList());
    }

    // New messages in an open chat count as read, so only one chat may be open.
    void showsOneThingAtATime()
    {
        ChatWorld room({{"registration_type", "R"}});
        Assistant assistant({room.world.ui, room.world.http, room.world.addresses, room.world.session},
                            room.world.room);
        MainArea area(room.chat, assistant);
        // Compares three sources at once: the area's content, the assistant's chat and the open
        // peer. For People, the assistant must be closed and the peer empty, so a chat that is
        // merely hidden but still open fails.
        const auto shows = [&](MainArea::Content content) {
            return area.content() == content && assistant.chat()->isOpen() == (content == MainArea::WithAssistant) &&
                   room.conversations().openPeer().isEmpty() == (content != MainArea::PrivateChat);
        };
        QVERIFY(shows(MainArea::RoomChat));
        QVERIFY(!area.goBack());
        room.conversations().openPrivateChat(ali);
        QVERIFY(shows(MainArea::PrivateChat));
        // Asking for the chat while a private one is shown leaves the private one in place.
        area.showChat();
        QVERIFY(shows(MainArea::PrivateChat));
        assistant.setAssistantChatOpen(true);
        QVERIFY(shows(MainArea::WithAssistant));
        room.conversations().openPrivateChat(ali);
        QVERIFY(shows(MainArea::PrivateChat));
        area.toggleChat();
        QVERIFY(shows(MainArea::People));
        QVERIFY(!area.goBack());
        area.toggleChat(); // he writes on where he did, and not to all
        QVERIFY(shows(MainArea::PrivateChat));
        QCOMPARE(room.conversations().openPeer(), ali);
        // The same round trip with the assistant: the first toggle shows the people, the second
        // returns to the assistant. Going back from there leads to the room chat, not to ali.
        assistant.setAssistantChatOpen(true);
        area.toggleChat();
        area.toggleChat();
        QVERIFY(shows(MainArea::WithAssistant));
        QVERIFY(area.goBack());
        QVERIFY(shows(MainArea::RoomChat));
        room.conversations().openPrivateChat(ali);
        room.conversations().closePrivateChat();
        QVERIFY(shows(MainArea::RoomChat));
    }

    void leadsToFeaturesThatAreThere()
    {
        MenuWorld room;
        QVERIFY(room.menu.shortcuts().isEmpty());
        room.openers.offer("games", [](const QVariantMap &) {});
        QCOMPARE(room.menu.shortcuts().size(), 1);
        // A shortcut needs both the opener and the setting: here the opener is still offered, and
        // the shortcut goes all the same.
        room.world.settings.setShowGamesInDrawer(false);
        QVERIFY(room.menu.shortcuts().isEmpty());
    }

    // A user who was removed must be told why, on the home screen and not above the room's empty screen.
    void nobodyIsOutWithoutAWord_data()
    {
        QTest::addColumn<bool>("byStaff");
        QTest::newRow("sent out") << true;
        QTest::newRow("entered elsewhere") << false;
    }
    void nobodyIsOutWithoutAWord()
    {
        QFETCH(bool, byStaff);
        MenuWorld room;
        Navigator &navigator = room.world.navigator;
        // Puts the home screen beneath the room, so that there is a place to return to when the
        // room is left.
        navigator.restart(Navigator::home);
        navigator.push("/room");
        const RoomExit exit(room.needs, room.world.room);
        // Only a change tells the new RoomExit that the user is in a room.
        room.world.media().becomeReconnecting();
        room.world.media().becomeReconnected();
        if (byStaff)
            room.world.media().receive(
                {{"type", "floor_control"}, {"action", "KICK"}, {"target", room.world.self.identity}}, {}, staff);
        else
            room.world.media().becomeDisconnected(MediaRoom::JoinedElsewhere);
        room.world.clock.advance(std::chrono::seconds(1));
        RoomWorld::settle();
        QCOMPARE(navigator.route(), Navigator::home);
        // Comparing with byStaff also checks the absence: who is sent out gets the dialog but not
        // the notice, and who entered elsewhere gets the notice but not the dialog.
        QCOMPARE(room.dialogs.open.contains("RoomRemovedDialog"), byStaff);
        QCOMPARE(room.wasTold("error.joined_elsewhere"), !byStaff);
    }
};

QTEST_MAIN(RoomMenuTest)
#include "test_room_menu.moc"
