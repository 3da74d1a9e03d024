// Clicks on what moves: people come and go while somebody aims at one of them.
#include "WalkFixture.h"

#include <QTest>

#include <random>

using namespace std::chrono_literals;

class AimingTest : public WalkFixture
{
    Q_OBJECT

private:
    // Whose row is there
    static QString nameAt(const QQuickItem &item, const QPointF &place)
    {
        if (!item.isVisible())
            return {};
        const QVariant participant = item.property("participant");
        if (participant.canConvert<ParticipantView>() && item.contains(item.mapFromScene(place)))
            return participant.value<ParticipantView>().name;
        QString found;
        const QList<QQuickItem *> children = item.childItems();
        for (const QQuickItem *child : children) {
            if (found.isEmpty())
                found = nameAt(*child, place);
        }
        return found;
    }

    static QString openPanel(const QQuickWindow &window)
    {
        const QList<QQuickItem *> layers = window.contentItem()->childItems();
        for (const QQuickItem *layer : layers) {
            const QList<QQuickItem *> popups =
                layer->inherits("QQuickOverlay") ? layer->childItems() : QList<QQuickItem *>();
            for (const QQuickItem *popup : popups) {
                if (popup->isVisible() && popup->parent() && popup->parent()->property("anchorItem").isValid())
                    return popup->parent()->property("title").toString();
            }
        }
        return {};
    }

    static int countOpen(const QQuickWindow &window)
    {
        const QList<QQuickItem *> layers = window.contentItem()->childItems();
        const auto layer =
            std::ranges::find_if(layers, [](const QQuickItem *each) { return each->inherits("QQuickOverlay"); });
        const QList<QQuickItem *> popups = layer == layers.end() ? QList<QQuickItem *>() : (*layer)->childItems();
        return int(std::ranges::count_if(popups, [](const QQuickItem *each) {
            return each->isVisible() && each->parent() && each->parent()->inherits("QQuickPopup") &&
                   !each->parent()->inherits("QQuickToolTip");
        }));
    }

private Q_SLOTS:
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
        const auto middle = [&](const QString &text) {
            const QQuickItem *item = walk.find(text);
            return item->mapToScene(item->boundingRect().center()).toPoint();
        };
        for (const QString &text : {QString("أهلاً"), QString("Noor")}) {
            walk.waitUntil([&] { return countOpen(window) == 0; }, "the menu before to go");
            QTest::mouseClick(&window, Qt::RightButton, {}, middle(text));
            walk.see(walk.text(text == "Noor" ? "participants.quick.mention" : "msg.menu.reply_tooltip"));
            QCOMPARE(countOpen(window), 1);
            walk.save(text == "Noor" ? "menu-of-person" : "menu-of-message");
            if (text != "Noor")
                walk.press(Qt::Key_Escape);
        }

        const QString below = walk.text("participants.admin.section_kick_ban");
        walk.see(below); // what the staff may do comes a little later
        const QPoint place = middle(below);

        // In two columns the arrow leads to the entry below.
        const auto focused = [&] { return window.activeFocusItem()->property("text").toString(); };
        while (focused() != walk.text("participants.quick.private_chat"))
            walk.press(Qt::Key_Tab);
        walk.press(Qt::Key_Down);
        QCOMPARE(focused(), walk.text("participants.quick.ignore"));

        // She leaves, and her camera with her. Its entry in the open menu turns grey, and the others stay in their
        // places.
        const QString camera = walk.text("participants.quick.camera");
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
        std::minstd_rand random(3);
        for (int clicks = 0; clicks < 50;) {
            const QPointF place(200, 140 + random() % 560);
            for (const int away : {3, 2, 1, 0})
                QTest::mouseMove(&window, place.toPoint() + QPoint(away, 0));
            const QString aimed = nameAt(*window.contentItem(), place);
            if (aimed.isEmpty())
                continue; // between two
            for (int change = 0; change < 3; ++change) {
                if (random() % 2 && present.size() > 8)
                    media.removeParticipant(present.takeAt(random() % present.size()));
                else
                    come();
                walk.clock.advance(1s);
            }
            QTest::qWait(0);
            QCOMPARE(nameAt(*window.contentItem(), place), aimed);
            walk.clickAt(place);
            walk.waitUntil([&] { return openPanel(window) != ""; }, "a menu for " + aimed);
            QCOMPARE(openPanel(window), aimed);
            if (++clicks == 20)
                walk.save("aiming");
            walk.press(Qt::Key_Escape);
            walk.waitUntil([&] { return openPanel(window) == ""; }, "the menu to go");
        }

        // Then they are sorted, and Tab follows their places.
        QTest::mouseMove(&window, {900, 300});
        const auto place = [&] { return window.activeFocusItem()->mapToScene({}); };
        const auto isOnPerson = [&] {
            return window.activeFocusItem()->property("text").toString().startsWith("Person");
        };
        const auto isPresent = [&](double y) {
            return present.contains("user_" + nameAt(*window.contentItem(), {200, y}).section(u' ', 1) + "_77");
        };
        const auto isSorted = [&] { return isPresent(240) && isPresent(320) && isPresent(400) && isPresent(480); };
        walk.waitUntil(isSorted, "who has gone to leave the list");
        while (!isOnPerson())
            walk.press(Qt::Key_Tab);
        for (int row = 0; row < 4; ++row) {
            const QPointF before = place();
            walk.press(Qt::Key_Tab);
            QVERIFY(isOnPerson());
            QVERIFY(place().y() > before.y());
        }
    }
};

QTEST_MAIN(AimingTest)
#include "test_aiming.moc"
