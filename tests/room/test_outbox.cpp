// Two people in a room, each with a program of his own. What one of them sends reaches the other once, whosever
// connection breaks.
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>

using namespace std::chrono_literals;

static const QString omar = "user_2_77"; // he is staff
static const QString ali = "user_5_77";

struct Person : RoomWorld {
    Person(const QString &identity, int role)
    {
        replies["generate_token"] = {{"token", "a.b.c"}, {"identity", identity}, {"tp", role}};
        self = {.identity = identity, .name = identity};
        const QString other = identity == omar ? ali : omar;
        enter(
            {{.identity = other, .name = other, .metadata = metadataOf(other == omar ? roles::admin : roles::member)}});
        clock.advance(10s); // until the others know him
        media().sent.clear();
    }
};

struct Two {
    // Lets the time pass. What one has sent reaches the other, as long as both are connected.
    void pass(std::chrono::seconds time = 1s, bool arrives = true)
    {
        const auto carry = [arrives](Person &from, Person &to) {
            if (!from.rooms.last())
                return;
            for (const auto &one : std::exchange(from.media().sent, {})) {
                if (arrives && to.room.isInRoom() && (one.to.isEmpty() || one.to.contains(to.self.identity)))
                    to.media().receive(one.message, one.topic, from.self.identity);
            }
        };
        for (int second = 0; second < time.count(); ++second) {
            carry(sender, receiver);
            carry(receiver, sender);
            sender.clock.advance(1s);
            receiver.clock.advance(1s);
            RoomWorld::settle();
        }
    }
    // Returns how often the message was read within a minute.
    int reads()
    {
        pass(60s);
        return heard;
    }
    Eventual<> send(QJsonObject message, const QStringList &to = {})
    {
        const QString type = message["type"].toString();
        receiver.room.session().messages().on(type, [this](const RoomMessage &) { ++heard; });
        return sender.room.session().messages().send(message, to);
    }
    Eventual<> order(const QString &action) { return send(command(action)); }
    static QJsonObject command(const QString &action)
    {
        return {{"type", "floor_control"}, {"action", action}, {"target", ali}};
    }

    Person sender{omar, roles::admin};
    Person receiver{ali, roles::member};
    int heard = 0;
};

class OutboxTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void isReadOnce_data()
    {
        QTest::addColumn<QJsonObject>("message");
        QTest::addColumn<bool>("waits"); // for a connection that is known to be broken

        const auto add = [](const QString &type, const QJsonObject &more, bool waits = true) {
            QJsonObject message = more;
            message.insert("type", type);
            message.insert("target", ali);
            QTest::addRow("%s %s", qPrintable(type), qPrintable(more["action"].toString())) << message << waits;
        };
        for (const char *action : {"KICK", "BAN_DEVICE", "MUTE_CHAT", "UNMUTE_ALL", "GRANT_MIC"})
            add("floor_control", {{"action", action}});
        for (const char *type : {"admin_notification", "system_notification", "template_update", "extend_speaker_time",
                                 "poll_close", "poll_results", "lucky_wheel_win", "gift_sent", "reaction",
                                 "read_receipt", "delete_message", "user_warning"})
            add(type, {});
        // The user still has these in the field, so he is told at once.
        add("public_message", {}, false);
        add("poll_create", {}, false);
        add("poll_vote", {}, false);
    }
    void isReadOnce()
    {
        QFETCH(QJsonObject, message);
        QFETCH(bool, waits);

        Two arrived;
        QVERIFY(arrived.send(message).isSet());
        arrived.pass();
        QCOMPARE(arrived.heard, 1);
        arrived.sender.media().becomeReconnecting();
        arrived.sender.media().becomeReconnected();
        QCOMPARE(arrived.reads(), 1);

        Two unnoticed; // it takes 15 seconds until his program notices that nothing gets through
        QVERIFY(unnoticed.send(message).isSet());
        unnoticed.pass(15s, false);
        unnoticed.sender.media().becomeReconnecting();
        unnoticed.pass(10s, false);
        unnoticed.sender.media().becomeReconnected();
        QCOMPARE(unnoticed.reads(), 1);

        Two broken;
        broken.sender.media().becomeReconnecting();
        const Eventual<> sent = broken.send(message);
        QCOMPARE(sent.isSet(), !waits); // it has failed, or waits
        broken.pass(20s, false);
        broken.sender.media().becomeReconnected();
        QVERIFY(sent.isSet());
        QCOMPARE(broken.reads(), waits ? 1 : 0);

        for (const bool isReportedAsGone : {true, false}) {
            Two receiver;
            receiver.send(message);
            receiver.pass(15s, false);
            MediaParticipant anew = *receiver.sender.media().find(ali);
            anew.sid = "PA_another";
            if (isReportedAsGone)
                receiver.sender.media().removeParticipant(ali);
            receiver.pass(15s, false);
            receiver.sender.media().addParticipant(anew);
            QCOMPARE(receiver.reads(), 1);
        }
    }

    // The server tells late that he has gone, so it was written to nobody.
    void waitsForWhoHadJustLeft()
    {
        for (const bool isForHimAlone : {true, false}) {
            Two two;
            two.send({{"type", "user_warning"}}, isForHimAlone ? QStringList(ali) : QStringList());
            two.pass(3s, false);
            const MediaParticipant gone = *two.sender.media().find(ali);
            two.sender.media().removeParticipant(ali, true);
            two.pass(1min, false);
            two.sender.media().addParticipant(gone);
            QCOMPARE(two.reads(), isForHimAlone ? 1 : 0); // newcomers don't get what all could read
        }
    }

    // The media server keeps Ali's place while his connection is broken, and tells nobody. Or his program hangs up to enter
    // anew, and counts as somebody who has left.
    void reachesWhoWasAwayUnnoticed_data()
    {
        QTest::addColumn<bool>("hangsUp");
        QTest::addColumn<QString>("type");
        for (const bool hangsUp : {false, true}) {
            for (const char *type : {"gift_sent", "floor_control"})
                QTest::addRow("%s, %s", type, hangsUp ? "hangs up" : "keeps his place") << hangsUp << QString(type);
        }
    }
    void reachesWhoWasAwayUnnoticed()
    {
        QFETCH(bool, hangsUp);
        QFETCH(QString, type);
        Two two;
        two.send({{"type", type}, {"action", "KICK"}, {"target", ali}});
        two.pass(4s, false);
        two.receiver.media().becomeReconnecting();
        if (hangsUp) {
            const MediaParticipant before = *two.sender.media().find(ali);
            two.sender.media().removeParticipant(ali, true);
            two.pass(2s, false);
            two.sender.media().addParticipant(before);
        }
        two.receiver.media().becomeReconnected();
        QCOMPARE(two.reads(), 1);
    }

    // What Ali has asked for gets lost in the next break.
    void reachesWhoseConnectionBreaksAgain()
    {
        Two two;
        two.send({{"type", "gift_sent"}});
        two.pass(4s, false);
        for (int i = 0; i < 2; ++i) {
            two.receiver.media().becomeReconnecting();
            two.receiver.media().becomeReconnected();
            if (i == 0)
                two.pass(40s, false);
        }
        QCOMPARE(two.reads(), 1);
    }

    void isRepeatedUntilHeHasLeft()
    {
        Two two;
        two.order("KICK");
        two.pass(20s, false); // nothing tells of his broken connection
        QVERIFY(two.sender.room.session().connection().find(ali));
        QVERIFY(two.receiver.room.isInRoom());
        two.pass(7s);
        QVERIFY(!two.receiver.room.isInRoom());

        // He comes back, which he may.
        two.sender.media().removeParticipant(ali, true);
        QVERIFY(!two.sender.room.session().connection().find(ali));
        two.sender.media().sent.clear();
        two.sender.media().addParticipant({.identity = ali});
        two.pass(20s, false);
        QCOMPARE(two.sender.sent("floor_control").size(), 0);

        // Omar's connection was broken meanwhile, so he hasn't seen him leave, and sends the order once more.
        Person anew(ali, roles::member);
        QJsonObject late = Two::command("KICK");
        late["age"] = 15'000;
        anew.media().receive(late, {}, omar);
        anew.clock.advance(1s);
        RoomWorld::settle();
        QVERIFY(anew.room.isInRoom());
        late["age"] = 5'000;
        anew.media().receive(late, {}, omar);
        anew.clock.advance(1s);
        RoomWorld::settle();
        QVERIFY(!anew.room.isInRoom());
    }

    void isNotRepeatedWhenOutOfDate()
    {
        Two two;
        two.order("MUTE_CHAT");
        two.order("MUTE_MIC");
        two.pass(10s, false);
        two.order("UNMUTE_CHAT");
        two.sender.media().becomeReconnecting();
        two.sender.media().sent.clear();
        two.sender.media().becomeReconnected();
        QStringList repeated;
        for (const QJsonObject &order : two.sender.sent("floor_control"))
            repeated << order["action"].toString();
        QCOMPARE(repeated, (QStringList{"MUTE_MIC", "UNMUTE_CHAT"}));

        // Sara has lifted the mute while Omar was away.
        Two other;
        const QString sara = "user_3_77";
        other.receiver.media().addParticipant({.identity = sara, .metadata = metadataOf(roles::root)});
        other.order("MUTE_CHAT");
        other.pass(10s, false);
        other.receiver.media().receive(Two::command("UNMUTE_CHAT"), {}, sara);
        other.sender.media().becomeReconnecting();
        other.sender.media().becomeReconnected();
        other.pass(3s);
        QVERIFY(!other.receiver.room.mutes()->localChatMuted());
        other.order("MUTE_CHAT"); // he means it
        other.pass(3s);
        QVERIFY(other.receiver.room.mutes()->localChatMuted());
    }

    // After a restart of the server, a full hall comes back one by one.
    void reachesTheFirstBeforeTheLastIsBack()
    {
        Two two;
        ScriptedMediaRoom &media = two.sender.media();
        for (int i = 0; i < 20; ++i)
            media.addParticipant({.identity = QString("user_%1_77").arg(100 + i)});
        two.order("MUTE_CHAT");
        for (int i = 0; i < 20; ++i)
            media.removeParticipant(QString("user_%1_77").arg(100 + i));
        media.sent.clear();
        QStringList to;
        for (int i = 0; i < 20; ++i) {
            media.addParticipant({.identity = QString("user_%1_77").arg(100 + i)});
            two.sender.clock.advance(1s);
            if (i == 5)
                QVERIFY(!two.sender.sent("floor_control").isEmpty());
        }
        two.sender.clock.advance(3s);
        for (const auto &one : std::as_const(media.sent)) {
            if (one.message["type"] == "floor_control")
                to += one.to;
        }
        QCOMPARE(to.size(), 20);
    }

    // Older programs count copies, too, and drop what exceeds their limit.
    void isNotTooMuchForOlderPrograms()
    {
        Two two;
        const QJsonObject announcement{{"type", "public_message"}, {"text", "x"}};
        for (int i = 0; i < 3; ++i)
            two.send(announcement);
        two.sender.media().becomeReconnecting();
        two.sender.media().becomeReconnected();
        for (int second = 0; second < 30; ++second) {
            QCOMPARE(two.sender.sent("public_message").size(), 3);
            two.sender.clock.advance(1s);
        }
        two.sender.clock.advance(5s);
        QCOMPARE(two.sender.sent("public_message").size(), 6);
    }
};

QTEST_GUILESS_MAIN(OutboxTest)
#include "test_outbox.moc"
