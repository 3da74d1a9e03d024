// Clicks on what moves: people come and go while somebody aims at one of them.
#include "WalkFixture.h"

#include "admin/OnlineUsers.h"
#include "browse/RoomListTabs.h"
#include "ui/StillRows.h"

#include <QTest>
#include <QVideoFrame>

#include <numeric>
#include <random>

using namespace std::chrono_literals;

// Qt tests that point at a row, change the list behind it, and check that a click still reaches
// the row aimed at. Most of the work runs through aimAndClick: it polls for a named row that is
// held, draws the window, runs the caller's change, draws again, reads the name at the same place
// and clicks there. The tests then compare that name with what the click did: a menu title, a
// chosen room, a selected country or an approved viewer. nameAt reads the item tree in scene
// coordinates, so the checks rest on what is shown, while walk drives the window, the clock and
// the scripted service.
class AimingTest : public WalkFixture
{
    Q_OBJECT

private:
    // Returns the name of the person or room that a row of a list shows.
    static QString nameOn(const QQuickItem &item)
    {
        // A property that an item lacks gives an invalid QVariant, which converts to none of these
        // types, so each kind of row falls through to its own test.
        if (const QVariant person = item.property("participant"); person.canConvert<ParticipantView>())
            return person.value<ParticipantView>().name;
        if (const QVariant room = item.property("room"); room.canConvert<RoomSummary>())
            return room.value<RoomSummary>().roomName;
        if (const QVariant card = item.property("card"); card.canConvert<CardContent>())
            return card.value<CardContent>().name;
        // This property only marks the kind of row; the name itself comes from the text.
        if (item.property("roomCount").isValid()) // a country
            return item.property("text").toString();
        // An empty result means that the item is no row, and nameAt then looks among its children.
        return item.property("isGone").isValid() ? item.property("name").toString() : QString();
    }

    // Searches the item tree depth first for a row at a place given in scene coordinates. An item
    // hidden by itself or by a parent gives nothing, together with all that lies in it.
    static QString nameAt(const QQuickItem &item, const QPointF &place)
    {
        if (!item.isVisible())
            return {};
        // The search ends at the row, so the items inside it are not asked. A disabled row gives
        // an empty name and thus counts as nobody, though it covers the place.
        if (const QString name = nameOn(item); !name.isEmpty() && item.contains(item.mapFromScene(place)))
            return item.isEnabled() ? name : QString();
        // Children are searched even if the place lies outside this item, because only items with
        // a name are tested for containing it.
        QString found;
        const QList<QQuickItem *> children = item.childItems();
        for (const QQuickItem *child : children) {
            if (const QString name = nameAt(*child, place); !name.isEmpty())
                found = name; // the last one lies on top
        }
        return found;
    }

    // The pointer takes a moment to arrive in a list.
    static bool isHeld(const QQuickItem *row)
    {
        // Climbs from the row to the view that holds it, whose model tells whether the rows are
        // held.
        while (row && !row->inherits("QQuickItemView"))
            row = row->parentItem();
        // A missing row, a row outside a view and a view with another kind of model all end with a
        // null pointer. They count as held, since there is nothing to wait for.
        const auto *rows = row ? row->property("model").value<StillRows *>() : nullptr;
        return !rows || rows->isHeld();
    }

    // Aims at somebody in a list, lets the list change, and clicks. Returns his name if he is still under the pointer.
    template <typename Change>
    QString aimAndClick(Walk &walk, QQuickWindow &window, const std::function<QPointF()> &anyPlace, Change change)
    {
        QPointF place;
        QString aimed;
        // The wait calls this again and again, and each call asks for a place anew. A random place
        // that hits a gap or a row not yet held is thus replaced by another. The last place stays
        // in the variable for the later checks and the click.
        const auto isOnSomebody = [&] {
            place = anyPlace();
            // The pointer comes from 3 pixels to the right and ends on the place itself, so what
            // is read below is what lies under it.
            for (const int away : {3, 2, 1, 0}) // rows hold still only for a pointer that has moved
                QTest::mouseMove(&window, place.toPoint() + QPoint(away, 0));
            aimed = nameAt(*window.contentItem(), place);
            return !aimed.isEmpty() && isHeld(walk.find(aimed));
        };
        const auto draw = [&] { // rows take their places when the window is drawn
            int drawn = 0;
            // Ends the connection when draw returns. Without it, later frames would still count up
            // a local variable that is gone.
            const QObject context;
            QObject::connect(&window, &QQuickWindow::frameSwapped, &context, [&] { ++drawn; });
            // Each poll asks for another frame, as an idle window need not draw by itself. Waiting
            // for two leaves room for one that was already under way.
            walk.waitUntil([&] { return window.update(), drawn >= 2; }, "the next pictures");
        };
        // The name read after drawing is the one that counts, since another row can have taken the
        // place meanwhile. If nobody is there any more, the aiming starts over.
        do {
            walk.waitUntil(isOnSomebody, "somebody to aim at");
            draw(); // the rows can have been sorted just before they were held
            aimed = nameAt(*window.contentItem(), place);
        } while (aimed.isEmpty());
        // The change learns who is aimed at, so that it can spare him if the test needs that.
        change(aimed);
        draw();
        // Read before the click, which can open something over the row or take the row away.
        const QString now = nameAt(*window.contentItem(), place);
        if (now != aimed)
            qWarning("%s stands where %s stood", qPrintable(now), qPrintable(aimed));
        // The click is made even if somebody else stands there now; the caller learns of that from
        // the empty result.
        walk.clickAt(place);
        return now == aimed ? aimed : QString();
    }

    // Returns the title of the first visible panel that has an anchor, or an empty string if none
    // is open.
    static QString openPanel(const QQuickWindow &window)
    {
        const QList<QQuickItem *> layers = window.contentItem()->childItems();
        for (const QQuickItem *layer : layers) {
            const QList<QQuickItem *> popups =
                layer->inherits("QQuickOverlay") ? layer->childItems() : QList<QQuickItem *>();
            for (const QQuickItem *popup : popups) {
                // The item in the overlay is only the visible part of a popup. Its QObject parent,
                // unlike its parentItem, is the popup itself, which has the properties.
                if (popup->isVisible() && popup->parent() && popup->parent()->property("anchorItem").isValid())
                    return popup->parent()->property("title").toString();
            }
        }
        return {};
    }

    // Counts the visible popups of a window. A window without an overlay has none.
    static int countOpen(const QQuickWindow &window)
    {
        const QList<QQuickItem *> layers = window.contentItem()->childItems();
        const auto layer =
            std::ranges::find_if(layers, [](const QQuickItem *each) { return each->inherits("QQuickOverlay"); });
        const QList<QQuickItem *> popups = layer == layers.end() ? QList<QQuickItem *>() : (*layer)->childItems();
        // A tooltip is a popup by inheritance, so it has to be left out by name; otherwise one
        // shown under the resting pointer would raise the count.
        return int(std::ranges::count_if(popups, [](const QQuickItem *each) {
            return each->isVisible() && each->parent() && each->parent()->inherits("QQuickPopup") &&
                   !each->parent()->inherits("QQuickToolTip");
        }));
    }

private Q_SLOTS:
    // Fills the table of looks, and Qt Test runs the test below once for each row of it.
    void opensOneMenuWhereItIsAskedFor_data() { addLooks(); }
    void opensOneMenuWhereItIsAskedFor()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "user_4_77", .name = "سارة"});
        media.addParticipant({.identity = "user_5_77", .name = "Noor"});
        media.addTrack("user_5_77", {.sid = "TR_1", .source = MediaTrack::Camera, .arrives = true});
        media.receive({{"type", "chat"}, {"messageId", 1}, {"text", "أهلاً"}}, "chat", "user_4_77");
        walk.see("أهلاً");
        walk.type("I write"); // the page has come in, and has the keyboard
        QQuickWindow &window = *walk.find("أهلاً")->window();
        // Finds the item anew at each call, so that two calls before and after a change can be
        // compared to see whether it moved.
        const auto middle = [&](const QString &text) {
            const QQuickItem *item = walk.find(text);
            return item->mapToScene(item->boundingRect().center()).toPoint();
        };
        // The message comes first and its menu is closed again. The menu of the person stays open
        // for the rest of the test.
        for (const QString &text : {QString("أهلاً"), QString("Noor")}) {
            walk.waitUntil([&] { return countOpen(window) == 0; }, "the last menu to close");
            QTest::mouseClick(&window, Qt::RightButton, {}, middle(text));
            // An entry peculiar to each menu shows which of the two has opened, which the count
            // alone would not tell.
            walk.see(walk.text(text == "Noor" ? "participants.quick.mention" : "msg.menu.reply_tooltip"));
            QCOMPARE(countOpen(window), 1);
            walk.save(text == "Noor" ? "menu-of-person" : "menu-of-message");
            if (text != "Noor")
                walk.press(Qt::Key_Escape);
        }

        const QString below = walk.text("participants.admin.section_kick_ban");
        walk.see(below); // what the staff may do comes a little later

        // In two columns the arrow leads to the entry below.
        const auto focused = [&] { return window.activeFocusItem()->property("text").toString(); };
        // Brings the keyboard to a known entry first, so that the arrow below has a fixed starting
        // point.
        while (focused() != walk.text("participants.quick.private_chat"))
            walk.press(Qt::Key_Tab);
        walk.press(Qt::Key_Down);
        QCOMPARE(focused(), walk.text("participants.quick.ignore"));

        const QString ignore = walk.text("participants.quick.ignore");
        // The place is noted only after the late section lies below the other entries. Noted
        // earlier, it could differ later for a reason that has nothing to do with her leaving.
        walk.waitUntil([&] { return middle(below).y() > middle(ignore).y(); }, "what came later to lie in its place");
        const QPoint place = middle(below);

        // She leaves, and her camera with her. Its entry in the open menu turns grey, and the others stay in their
        // places.
        const QString camera = walk.text("participants.quick.camera");
        // Without this check, the wait for the entry to vanish would also be met by one that was
        // never there.
        QVERIFY(walk.find(camera));
        media.removeParticipant("user_5_77");
        walk.seeNoMore(camera);
        walk.save("menu-of-who-left");
        QCOMPARE(middle(below), place);
        QCOMPARE(focused(), walk.text("participants.quick.ignore")); // the keyboard stays, too
    }

    void opensTheMenuOfWhoStoodThere()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        // Numbers are not given twice, so a name means the same person throughout: number 5 is
        // "Person 5" with the identity "user_5_77".
        int next = 0;
        QStringList present;
        const auto come = [&] {
            const QString number = QString::number(++next);
            present << "user_" + number + "_77";
            media.addParticipant({.identity = present.last(), .name = "Person " + number});
        };
        while (next < 12)
            come();
        walk.see("Person 5");
        QQuickWindow &window = *walk.find("Person 5")->window();
        // The seed is fixed, so the numbers come in the same order in each run, though how many
        // are used for aiming depends on how often a place is missed.
        std::minstd_rand random(3);
        const auto change = [&](const QString &) {
            // Somebody leaves only while more than 8 are present, so at least 8 remain: from 9,
            // one departure gives 8, and the next change must be an arrival. The one aimed at can
            // be among those who leave, and the click must reach him all the same.
            for (int changes = 0; changes < 3; ++changes) {
                if (random() % 2 && present.size() > 8)
                    media.removeParticipant(present.takeAt(random() % present.size()));
                else
                    come();
                // Time passes after each single change, so the three do not fall on one moment of
                // the clock.
                walk.clock.advance(1s);
            }
        };
        for (int clicks = 0; clicks < 50; ++clicks) {
            // Heights run from 140 to 699. A place without a person is passed over by aimAndClick.
            const QString aimed = aimAndClick(walk, window, [&] { return QPointF(200, 140 + random() % 560); }, change);
            QVERIFY(!aimed.isEmpty());
            // Waits for any menu and compares the title afterwards, so a wrong person shows up as
            // two differing names and not as a wait that runs out.
            walk.waitUntil([&] { return openPanel(window) != ""; }, "a menu for " + aimed);
            QCOMPARE(openPanel(window), aimed);
            if (clicks == 20)
                walk.save("aiming");
            walk.press(Qt::Key_Escape);
            // The next round waits for any title, which a menu still open from this round would
            // satisfy at once.
            walk.waitUntil([&] { return openPanel(window) == ""; }, "the menu to close");
        }

        // Then they are sorted, and Tab follows their places.
        QTest::mouseMove(&window, {900, 300});
        // The upper left corner of the item that has the keyboard, in scene coordinates.
        const auto place = [&] { return window.activeFocusItem()->mapToScene({}); };
        const auto isOnPerson = [&] {
            return window.activeFocusItem()->property("text").toString().startsWith("Person");
        };
        // Turns the shown name back into an identity: "Person 7" gives "user_7_77". A height where
        // nobody is shown gives "user__77", which is not in the list, so it counts as not present.
        const auto isPresent = [&](double y) {
            return present.contains("user_" + nameAt(*window.contentItem(), {200, y}).section(u' ', 1) + "_77");
        };
        // Probes four heights, 80 apart. Those who have left can still be shown at first, so the
        // test waits until all four show somebody present.
        const auto isSorted = [&] { return isPresent(240) && isPresent(320) && isPresent(400) && isPresent(480); };
        walk.waitUntil(isSorted, "who has gone to leave the list");
        while (!isOnPerson())
            walk.press(Qt::Key_Tab);
        // Four steps of Tab must each lead to another person further down; comparing places and
        // not names leaves the order of sorting open.
        for (int row = 0; row < 4; ++row) {
            const QPointF before = place();
            walk.press(Qt::Key_Tab);
            QVERIFY(isOnPerson());
            QVERIFY(place().y() > before.y());
        }
    }

    // The list is loaded anew while he aims, and its rooms have changed places.
    void entersTheRoomThatStoodThere()
    {
        std::minstd_rand random(5);
        // Gives the 12 rooms new numbers of people, 0 to 49 each, and returns their sum. As all
        // rooms are premium, that sum is the figure by which the test later recognises the new
        // list.
        const auto serve = [&] {
            QJsonArray rooms;
            int online = 0;
            for (int number = 101; number <= 112; ++number) {
                const int people = int(random() % 50);
                online += people;
                rooms << QJsonObject{{"room_number", number},
                                     {"room_name", QString("Room %1").arg(number)},
                                     {"is_premium", 1},
                                     {"online_count", people}};
            }
            m_service.control("POST", "rooms", {{"rooms", rooms}, {"only", true}});
            return online;
        };
        // The rooms must be there before signing in, which brings up the list that the test waits
        // for.
        serve();
        Walk walk(m_service);
        walk.startSignedIn();
        walk.see("Room 105");
        QQuickWindow &window = *walk.find("Room 105")->window();
        RoomListTabs &tabs = RoomListTabs::present();
        QString entered;
        // Keeps the name of the room chosen last, for comparison after each click.
        connect(&tabs, &RoomListTabs::roomChosen, this, [&](const RoomSummary &room) { entered = room.roomName; });
        for (int clicks = 0; clicks < 10; ++clicks) {
            // Places lie between 100 and 499 across and between 200 and 579 down.
            const QString aimed = aimAndClick(
                walk, window, [&] { return QPointF(100 + random() % 400, 200 + random() % 380); },
                [&](const QString &) {
                    // The new rooms are served before the window comes back, because its return is
                    // what loads them.
                    const int online = serve();
                    walk.clock.advance(6s);
                    walk.minimize(true); // when it comes back, the list is loaded again
                    walk.minimize(false);
                    walk.waitUntil([&] { return tabs.roomsDirectoryStats().premiumOnline == online; }, "the new list");
                });
            QVERIFY(!aimed.isEmpty());
            // There is no wait here: the signal has to arrive before the click returns.
            QCOMPARE(entered, aimed);
            walk.see(walk.text("login.profile.name_hint"));
            walk.press(Qt::Key_Escape);
            walk.waitUntil([&] { return countOpen(window) == 0; }, "the dialog to close");
        }
    }

    // The countries with the most people come first, and these come and go.
    void choosesTheCountryThatStoodThere()
    {
        const QStringList codes{"SA", "AE", "EG", "MA", "FR", "DZ", "TN", "IQ"};
        // Turns the list of codes so that the one at first leads, with falling numbers of people.
        // With 0, SA leads with 100 and IQ ends with 93. With 3, MA leads with 103, and SA drops
        // to the sixth place with 98.
        const auto serve = [&](int first) {
            QJsonArray rooms;
            for (int place = 0; place < codes.size(); ++place)
                rooms << QJsonObject{{"room_number", 101 + place},
                                     {"room_name", "Room"},
                                     {"country_code", codes[(first + place) % codes.size()]},
                                     {"online_count", 100 - place + first}};
            m_service.control("POST", "rooms", {{"rooms", rooms}, {"only", true}});
        };
        serve(0);
        Walk walk(m_service);
        walk.startSignedIn();
        RoomListTabs &tabs = RoomListTabs::present();
        const auto countryName = [&](int place) { return walk.text("rooms.country." + codes[place]); };
        // The leading country is looked for in row 1 of the model, not in row 0.
        const auto isFirst = [&](int place) {
            return tabs.countries()->index(1).data(CountryRows::Code) == codes[place];
        };
        walk.click(walk.text("rooms.segment.all"));
        walk.see(countryName(0));
        QQuickWindow &window = *walk.find(countryName(0))->window();
        // Unlike the random places of other tests, this one is the middle of one card, measured
        // anew at each try in case the card has moved.
        const auto place = [&] {
            const QQuickItem *card = walk.find(countryName(0));
            return card->mapToScene(card->boundingRect().center());
        };
        const QString aimed = aimAndClick(walk, window, place, [&](const QString &) {
            serve(3);
            walk.clock.advance(6s);
            walk.minimize(true); // when it comes back, the list is loaded again
            walk.minimize(false);
            // The click must come after the model has the new order; before that, the test would
            // show nothing.
            walk.waitUntil([&] { return isFirst(3); }, "the new figures");
        });
        QCOMPARE(aimed, countryName(0));
        // The name checked above is what was shown; this checks what the click selected.
        QCOMPARE(tabs.selectedCountry(), codes[0]);
    }

    // Who wants to watch his camera comes and goes, and each answer leaves a row less.
    void letsThoseWatchWhomHeMeant()
    {
        Walk walk(m_service);
        walk.startSignedIn();
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        walk.mediaDevices.plug(MediaDevice::VideoInput, {{"front", "", MediaDevice::Front}});
        RoomController::present().ownCamera()->toggleCamera();
        QStringList present;
        int next = 0;
        // Derives the identity from the name, "Person 4" to "user_4_77", so the list below needs
        // to keep names only.
        const auto identity = [](const QString &name) { return "user_" + name.section(u' ', 1) + "_77"; };
        // Each newcomer enters the room first and then asks, under his own identity, to see the
        // camera.
        const auto come = [&] {
            present << "Person " + QString::number(++next);
            media.addParticipant({.identity = identity(present.last()), .name = present.last()});
            media.receive({{"type", "camera_view_request"}}, "chat", identity(present.last()));
        };
        walk.see(walk.text("room.camera.loading"));
        // One frame of 64 by 48 serves as the picture of the camera, sent once the loading text
        // shows that one is awaited.
        Q_EMIT walk.mediaDevices.cameraPictured(
            QVideoFrame(QVideoFrameFormat({64, 48}, QVideoFrameFormat::Format_RGBX8888)));
        while (next < 6)
            come();
        // The number is part of the text, so this also requires that all six requests have been
        // counted.
        walk.click("6 " + walk.text("room.camera.request_label"));
        walk.see("Person 6");
        QQuickWindow &window = *walk.find("Person 6")->window();
        const QQuickItem *approve = walk.find(walk.text("room.camera.approve_tooltip"));
        // Noted once as a fixed point of the window, since the button itself can vanish with its
        // row. The places aimed at later are counted upwards from here.
        const QPointF last = approve->mapToScene(approve->boundingRect().center());
        std::minstd_rand random(9);
        const CameraPeople &watching = *RoomController::present().cameraViewers()->cameraViewersApproved();
        for (int clicks = 0; clicks < 20; ++clicks) {
            QTest::mouseMove(&window, {20, 20}); // outside, so that the list shows who is there
            const auto isThere = [&] { return !nameAt(*window.contentItem(), last).isEmpty(); };
            walk.waitUntil(isThere, "somebody in the last row");
            // Goes up from the last row by 0 to 7 steps of 56, at most 392. Where a step lands on
            // nobody, aimAndClick tries another.
            const QString aimed = aimAndClick(
                walk, window, [&] { return last - QPointF(0, 56 * int(random() % 8)); },
                [&](const QString &him) {
                    // Two come, at most one other leaves, and the one clicked is answered. The
                    // number of waiting people thus stays the same or grows by one, and does not
                    // sink below six.
                    come();
                    come();
                    const QString other = present[random() % present.size()];
                    // Nobody leaves in this case: the one aimed at has to stay in the room for the
                    // approval to be his.
                    if (other == him)
                        return;
                    present.removeOne(other);
                    media.removeParticipant(identity(other));
                });
            present.removeOne(aimed);
            // The one approved last must be the one aimed at. If he was no longer under the
            // pointer, the name is empty and gives "user__77", which belongs to nobody, so this
            // fails as well.
            QCOMPARE(watching.identities().last(), identity(aimed));
        }
        walk.save("watching");

        // All are answered, and the pointer stays on the list.
        for (const QString &who : std::as_const(present))
            media.removeParticipant(identity(who));
        present.clear();
        int moves = 0;
        // Each poll shifts the pointer by up to 2 pixels, so it keeps moving over the list while
        // the rows go.
        const auto isEmpty = [&] {
            QTest::mouseMove(&window, last.toPoint() - QPoint(++moves % 3, 0));
            return walk.find(walk.text("room.camera.no_requests"));
        };
        walk.waitUntil(isEmpty, "the empty list");
        come();
        come();
        // The second newcomer is awaited before the click, so that the last row is already his.
        walk.see(present.last());
        walk.click(walk.text("room.camera.approve_tooltip")); // of the last one
        QCOMPARE(watching.identities().last(), identity(present.last()));
    }

    // Somebody else of the staff changes the list of members.
    void opensTheCardThatStoodThere()
    {
        std::minstd_rand random(11);
        // Serves the same 12 people in a new random order and returns the name of the first, by
        // which the new list is recognised.
        const auto serve = [&] {
            QList<int> numbers(12);
            std::iota(numbers.begin(), numbers.end(), 1);
            std::shuffle(numbers.begin(), numbers.end(), random);
            QJsonArray people;
            for (const int number : std::as_const(numbers))
                people << QJsonObject{{"user_id", 7000 + number}, {"display_name", QString("Person %1").arg(number)}};
            const QJsonObject reply{{"success", true}, {"online_users", people}};
            m_service.control("POST", "faults", {{"endpoint", "get_admin_dashboard"}, {"reply", reply}});
            return people[0].toObject()["display_name"].toString();
        };
        m_service.changeRoom(77, {{"staff", QJsonObject{{"layla", roles::root}}}});
        serve();
        Walk walk(m_service);
        // Has to be set before entering the room, since it is what the room admits the user with.
        walk.mediaRooms.admitsAs->metadata = metadataOf(roles::root);
        walk.startSignedIn();
        walk.enterRoom();
        Openers::present().open("admin_panel");
        walk.click(walk.text("admin.tab_online"));
        walk.see("Person 3");
        QQuickWindow &window = *walk.find("Person 3")->window();
        // Climbs from the row to its list, whose area and model are needed below.
        const QQuickItem *list = walk.find("Person 3")->parentItem();
        while (!list->inherits("QQuickListView"))
            list = list->parentItem();
        const QRectF sight = list->mapRectToScene(list->boundingRect());
        const auto *rows = list->property("model").value<StillRows *>();
        QVERIFY(rows);
        for (int clicks = 0; clicks < 10; ++clicks) {
            const QString aimed = aimAndClick(
                walk, window,
                [&] { return sight.center() + QPointF(0, int(random() % int(sight.height())) - sight.height() / 2); },
                [&](const QString &) {
                    const QString first = serve();
                    QMetaObject::invokeMethod(list->parentItem(), "refresh"); // as after each change
                    const auto isNew = [&] {
                        // Asks the source and not the rows on show, which are held under the
                        // pointer and need not follow the new order yet.
                        const QModelIndex top = rows->source()->index(0, 0);
                        return top.data(CardRows::Card).value<CardContent>().name == first;
                    };
                    walk.waitUntil(isNew, "the new list");
                });
            QVERIFY(!aimed.isEmpty());
            walk.see(walk.text("admin.ban_device"));
            QVERIFY(walk.find(aimed));
            walk.save("card");
            walk.press(Qt::Key_Escape);
            // One popup remains, because the panel with the list stays open beneath the sheet.
            walk.waitUntil([&] { return countOpen(window) == 1; }, "the sheet to close");
        }
    }
};

// Supplies main with an application object. The moc output has to be included after it because the
// class with Q_OBJECT is defined in this source file and not in a header.
QTEST_MAIN(AimingTest)
#include "test_aiming.moc"
