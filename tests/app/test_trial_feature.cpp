// Adds a feature to the program, to show how little that takes. Outside its own code a feature needs a line for its
// messages in the table of RoomMessages, and the name of its door in a menu. This one uses existing names.
#include "WalkFixture.h"
#include "room/Stay.h"

#include <QTest>

using namespace std::chrono_literals;

// The parts that live as long as a stay in a room
struct Flowers {
    explicit Flowers(RoomSession &session)
    {
        session.messages().on("gift_sent", [&session](const RoomMessage &message) {
            ChatMessage row = session.chatLog().newSystemMessage("", "flower");
            row.data = QVariantMap{{"flower", message.content.text("flower")}};
            session.chatLog().append(row);
        });
    }
};

class TrialFeatureTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void movesIn()
    {
        QTemporaryDir folder;
        const auto view = [&](const QString &name, const QByteArray &text) {
            QFile file(folder.filePath(name));
            return file.open(QFile::WriteOnly) && file.write(text) > 0 ? QUrl::fromLocalFile(file.fileName()) : QUrl();
        };
        Walk walk(m_service);
        walk.startSignedIn();

        Openers &openers = Openers::present();
        openers.offerRow("flower", view("Flower.qml", "import QtQuick\nimport Tavu.Room\n"
                                                      "Text { required property chatMessage message; height: 40;"
                                                      " text: 'A ' + message.data.flower }"));
        // The number tells above which other layers it lies.
        openers.offerLayer(12, view("Petals.qml", "import QtQuick\nItem { Text { text: 'Petals' } }"));
        QString receiver;
        const auto isNoGuest = [](const QVariantMap &who) { return who["identity"] != "guest_5"; };
        openers.offer("send_gift",
                      {.icon = "card-giftcard", .color = 0xE91E63, .text = "gifts.send", .isOpen = isNoGuest},
                      [&](const QVariantMap &who) { receiver = who["identity"].toString(); });
        Stay<Flowers> flowers(RoomController::present(),
                              [](RoomSession &session) { return std::make_unique<Flowers>(session); });

        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "user_4_77", .name = "Omar"});
        walk.see("Petals");
        walk.type("The layer leaves the keyboard where it is");
        walk.see("The layer leaves the keyboard where it is");

        for (int i = 0; i < 20; ++i)
            media.receive({{"type", "gift_sent"}, {"flower", i == 0 ? "rose" : "tulip"}}, "gift", "user_4_77");
        walk.see("A rose");
        const QList<ChatMessage> rows = RoomController::present().chatLog()->chatMessages();
        QCOMPARE(std::count_if(rows.begin(), rows.end(),
                               [](const ChatMessage &row) { return row.systemMessageType == "flower"; }),
                 15); // RoomMessages lets no more of them through in half a minute

        QVERIFY(!openers.offers("send_gift", {{"identity", "guest_5"}}));
        walk.click("Omar");
        walk.click(walk.text("gifts.send"));
        walk.waitUntil([&] { return !receiver.isEmpty(); }, "the door to open");
        QCOMPARE(receiver, "user_4_77");
    }
};

QTEST_MAIN(TrialFeatureTest)
#include "test_trial_feature.moc"
