// Which messages take effect in a room, depending on who sends them.
#include "base/Assets.h"
#include "base/Json.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>

using namespace std::chrono_literals;

// The senders as the media server knows them. Some only have a name or a claim that sounds like more.
static const QMap<QString, MediaParticipant> senders{
    {"admin", {.identity = "user_2_77", .name = "Omar", .metadata = metadataOf(roles::admin)}},
    {"root", {.identity = "user_3_77", .name = "Sara", .metadata = metadataOf(roles::root)}},
    {"viewer", {.identity = "admin_viewer_3"}}, // looks in silently, and has no role
    {"master", {.identity = "user_4_77", .name = "MASTER", .metadata = metadataOf(roles::visitor)}},
    {"member", {.identity = "user_5_77", .name = "Nour", .metadata = metadataOf(roles::member)}},
    {"boaster", {.identity = "user_6_77", .name = "maſter", .metadata = metadataOf(roles::visitor)}},
};
// The names are keys of the senders above, separated by spaces. The test splits and sorts them, so
// their order here doesn't matter.
static const QString staff = "admin root";
static const QString members = "boaster master member viewer";

// Most tests put messages into a scripted media room and watch which of them reach a handler. The
// others send messages themselves and look at what the media room was given. Each test, and each
// row of a table, has a world of its own, so no role or used-up limit carries over.
class RoomMessagesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void areTakenFromWhoMaySendThem_data()
    {
        QTest::addColumn<QString>("topic");
        QTest::addColumn<QJsonObject>("message"); // "me" in it is the sender
        QTest::addColumn<QString>("allowed");

        const auto add = [](const char *topic, const char *type, const QJsonObject &more, const QString &allowed) {
            QJsonObject message = more;
            message.insert("type", type);
            const QByteArray values = QJsonDocument(more).toJson(QJsonDocument::Compact);
            QTest::addRow("%s %s on '%s'", type, values.constData(), topic) << topic << message << allowed;
        };
        // The resync flag is always in the message, and false unless a row asks for it.
        const auto command = [&](const char *action, const char *target, const QString &allowed, bool resync = false) {
            add("", "floor_control", {{"action", action}, {"target", target}, {"resync", resync}}, allowed);
        };
        const QString all = staff + ' ' + members;

        for (const char *action :
             {"KICK", "BAN_DEVICE", "BAN_IP", "MUTE_CHAT", "MUTE_ALL", "UNMUTE_MIC", "GRANT_MIC"}) {
            // This target is none of the senders, so the rank of the sender alone decides, and
            // both admin and root are obeyed.
            command(action, "user_9_77", staff);
            command(action, "user_2_77", "root"); // an admin can't give orders to another one
            // The target is the root user, whom nobody commands, not even he himself.
            command(action, "user_3_77", "");
            command(action, "me", "");
        }
        // With the resync flag, everybody may report a chat mute of his own. The next two rows
        // show how narrow this is: for somebody else it still takes staff, and nobody can lift a
        // mute from himself this way.
        command("MUTE_CHAT", "me", all, true);
        command("MUTE_CHAT", "user_9_77", staff, true);
        command("UNMUTE_CHAT", "me", "", true);
        command("EXPLODE", "me", "");
        // The topic counts as well as the sender: the same order is obeyed from staff on this
        // topic, but from nobody on the chat's.
        add("floor_control", "floor_control", {{"action", "KICK"}}, staff);
        add("chat", "floor_control", {{"action", "KICK"}}, "");

        for (const char *type :
             {"role_change", "floor_state", "admin_broadcast", "gift_balance_updated", "competition_started"}) {
            // Each of the five types is tried on each of the five topics, which makes 25 rows, so
            // that a fitting topic doesn't help either.
            for (const char *topic : {"role_update", "floor_state", "floor_control", "gift", "competition"})
                add(topic, type, {}, ""); // nobody is believed: such a message only makes the program ask the service
        }
        add("floor_control", "system_notification", {}, staff);
        add("admin_notification", "admin_notification", {}, staff);
        add("floor_control", "extend_speaker_time", {}, staff);
        add("chat", "renew_speaker_time", {{"target", "user_3_77"}}, "");
        add("floor_control", "template_update", {}, staff);
        add("floor_control", "public_message", {}, staff);
        add("chat", "clear_all_messages", {}, staff);

        // Here the message has to be about its sender. Anybody may report his own time, but even
        // staff can't report that of user_9_77, as the next row shows.
        add("floor_control", "speaker_time", {{"identity", "me"}}, staff + ' ' + members);
        add("floor_control", "speaker_time", {{"identity", "user_9_77"}}, "");
        add("floor_control", "audio_profile_transition", {{"identity", "user_9_77"}}, "");
        add("floor", "floor", {{"action", "profile"}, {"from", "me"}}, all);
        add("floor", "floor", {{"action", "profile"}, {"from", "user_9_77"}}, "");
        add("chat", "chat", {}, all);
        add("", "talk_mode_change", {}, staff);
        // A topic that the program doesn't know is treated like the empty one in the row before:
        // staff is heard, the others aren't.
        add("a topic of tomorrow", "talk_mode_change", {}, staff);
    }
    void areTakenFromWhoMaySendThem()
    {
        QFETCH(QString, topic);
        QFETCH(QJsonObject, message);
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter(senders.values());
        // Nobody gets a role by claiming it.
        const QString boaster = senders["boaster"].identity;
        // The claim comes in an otherwise valid profile message, before the one under test. If it
        // were believed, the boaster would turn up in the rows that only allow staff.
        media.receive({{"type", "floor"}, {"action", "profile"}, {"from", boaster}, {"tp", roles::master}}, "floor",
                      boaster);

        QStringList heard;
        QString speaker;
        // The handler notes whoever is the speaker at that moment, so this relies on messages
        // being handled within the call of receive().
        world.room.session().messages().on(message["type"].toString(), [&](const RoomMessage &) { heard << speaker; });
        auto everybody = senders;
        // This sender has an empty identity, like a message that comes from no known participant.
        // No row allows him, so he must never be heard.
        everybody.insert("nobody", {});
        for (const auto &[who, sender] : everybody.asKeyValueRange()) {
            speaker = who;
            // Each sender gets a fresh copy, because "me" is replaced by his own identity. In the
            // shared message, the first sender's identity would stay for all who follow.
            QJsonObject own = message;
            for (const char *key : {"identity", "from", "target"}) {
                if (own[key] == "me")
                    own[key] = sender.identity;
            }
            media.receive(own, topic, sender.identity);
        }
        QFETCH(QString, allowed);
        // Without SkipEmptyParts, an empty text would give a list with one empty name instead of
        // an empty list.
        QStringList expected = allowed.split(' ', Qt::SkipEmptyParts);
        // The map is walked in the order of its keys, so those heard are sorted already. "admin
        // root boaster master member viewer" has to become admin, boaster, master, member, root,
        // viewer to match.
        expected.sort();
        QCOMPARE(heard, expected);
    }

    void areNotLostOnTheWay()
    {
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter();
        // Returns the topic of each copy that one call of send() hands to the media room, with ",
        // maybe" added where delivery isn't assured. An empty list means that nothing went out,
        // while a list with an empty text means one copy without a topic.
        const auto sent = [&](const QJsonObject &message) {
            media.sent.clear();
            world.room.session().messages().send(message);
            QStringList ways;
            for (const auto &one : media.sent)
                ways << one.topic + (one.delivery == MediaMessage::Lossy ? ", maybe" : "");
            return ways;
        };
        for (const char *type : {"chat", "delete_message", "read_receipt", "voice_chunk", "camera_view_request"})
            QCOMPARE(sent({{"type", type}}), QStringList{"chat"});
        // This type goes out twice, once on each topic.
        QCOMPARE(sent({{"type", "speaker_time"}}), (QStringList{"floor_control", "chat"}));
        const QJsonObject kick{{"type", "floor_control"}, {"action", "KICK"}, {"target", "user_5_77"}};
        QCOMPARE(sent(kick), QStringList()); // the others would ignore it
        // The same order leaves the program once the user has a role that allows it.
        world.room.localUser()->setRole(roles::root, {});
        QCOMPARE(sent(kick), QStringList{""});
        const QJsonObject profile{{"type", "floor"}, {"action", "profile"}, {"from", world.self.identity}};
        QCOMPARE(sent(profile), QStringList{"floor, maybe"}); // it is repeated
    }

    void inTheChatAreNotTooLong()
    {
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter(senders.values());
        QList<qsizetype> heard;
        world.room.session().messages().on(
            "voice_chunk", [&](const RoomMessage &message) { heard << encodeJson(message.content.values()).size(); });
        QJsonObject chunk{{"type", "voice_chunk"}, {"data", ""}};
        // The size of the message around the data. Filling up with length - rest letters, of one
        // byte each and without escapes, makes the whole message exactly as long as wanted: 16,384
        // bytes just pass, one more is too much.
        const auto rest = encodeJson(chunk).size();
        for (const qsizetype length : {16'384, 16'385}) {
            chunk["data"] = QString(length - rest, 'A');
            media.receiveBytes(encodeJson(chunk), "chat", senders["member"].identity);
        }
        QCOMPARE(heard, QList<qsizetype>{16'384});
    }

    // The limits hold for the staff, too.
    void areNotTooMany()
    {
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter(senders.values());
        RoomMessages &messages = world.room.session().messages();
        int heard = 0;
        messages.on("public_message", [&](const RoomMessage &) { ++heard; });
        const QJsonObject announcement{{"type", "public_message"}, {"text", "x"}};
        // Sends a hundred copies at one moment of the test's clock and returns how many got
        // through. The count starts anew each time, but the limits of the room go on.
        const auto shout = [&](const QString &who) {
            heard = 0;
            for (int i = 0; i < 100; ++i)
                media.receive(announcement, "floor_control", senders[who].identity);
            return heard;
        };
        QCOMPARE(shout("root"), 3);
        QCOMPARE(shout("admin"), 3); // each for himself
        // The three messages count for 30 seconds: after 29 there is still no room, one second
        // later there is for three again. The hundred refused in between don't prolong the wait,
        // or the last shout would get nothing through.
        world.clock.advance(29s);
        QCOMPARE(shout("root"), 0);
        world.clock.advance(1s);
        QCOMPARE(shout("root"), 3);

        // Messages that the others would drop aren't sent, and the user is told.
        world.room.localUser()->setRole(roles::root, {});
        media.sent.clear();
        for (int i = 0; i < 3; ++i)
            messages.send(announcement);
        QVERIFY(!world.notices.isVisible());
        // The answer is already yes after the third message, before a fourth has been tried or any
        // notice shown.
        QVERIFY(messages.isTooMuch("public_message"));
        messages.send(announcement);
        QCOMPARE(world.notices.text(), world.texts.text("warning.rate_limited"));
        QCOMPARE(media.sent.size(), 3);
        // The limit is kept by type: having used up the announcements doesn't hinder a request for
        // a camera.
        QVERIFY(!messages.isTooMuch("camera_view_request", {"user_2_77"}));
    }

    // The others' programs don't know the user yet, so they would drop his messages.
    void waitUntilTheUserIsKnown()
    {
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter(senders.values());
        RoomMessages &messages = world.room.session().messages();
        const auto write = [&](const QString &text) { return messages.send({{"type", "chat"}, {"text", text}}); };
        const auto written = [&] {
            QStringList texts;
            for (const QJsonObject &message : world.sent("chat"))
                texts << message["text"].toString();
            return texts;
        };
        media.setKnown(false);
        // The result is set although nothing has been written yet, as the comparison below shows.
        QVERIFY(write("hello").isSet()); // the chat shows a message as soon as this is set
        write("all");
        media.becomeReconnecting();
        // Being known isn't enough while the connection is broken. Both messages wait until it is
        // back, and then go out in the order in which they were written.
        media.setKnown(true);
        QCOMPARE(written(), QStringList());
        media.becomeReconnected();
        QCOMPARE(written(), (QStringList{"hello", "all"}));

        media.setKnown(false);
        write("again");
        QCOMPARE(written().size(), 2);
        // What has waited goes out before anything newer, so "again" stays ahead of "!".
        media.setKnown(true);
        write("!");
        QCOMPARE(written(), (QStringList{"hello", "all", "again", "!"}));
    }

    // Whatever the programs of staff send, at most this one message is lost.
    void doNoHarmWhenTheyAreOdd()
    {
        const QStringList types{"floor_control",       "floor",        "floor_state",     "role_change",
                                "system_notification", "speaker_time", "template_update", "renew_speaker_time",
                                "admin_notification",  "chat",         "user_warning",    "public_message"};
        const QStringList topics{"",    "floor_control", "floor", "floor_state", "role_update", "admin_notification",
                                 "chat"};
        const QStringList actions{"MUTE_ALL", "BAN_IP", "GRANT_MIC", "profile", "request_profile"};
        const QStringList keys{
            "action",      "target",        "resync",         "duration_minutes", "expires_at", "from",        "tp",
            "speakers",    "queue",         "trKey",          "trArgs",           "new_tp",     "permissions", "text",
            "template_id", "template_data", "target_identity"};
        // Null, wrong types, a number far beyond the range of any integer type, an empty text, the
        // character that reverses the direction of writing, and nested values.
        const QList<QJsonValue> values{
            QJsonValue(), true, -1, 9e300, "", "\u202e", QJsonArray{7}, QJsonObject{{"a", QJsonArray()}}};
        RoomWorld world;
        ScriptedMediaRoom &media = world.enter(senders.values());
        const QString admin = senders["admin"].identity;
        for (const QString &type : types) {
            for (const QString &topic : topics) {
                for (const QString &action : actions) {
                    QJsonObject message{{"type", type}, {"action", action}, {"from", admin}, {"target", "x"}};
                    // One field is odd at a time, while the rest stays plausible, so that the
                    // message gets as far as the code that reads this field. With 12 types, 7
                    // topics, 5 actions, 17 keys and 8 values, that is 57,120 messages, each
                    // received twice.
                    for (const QString &key : keys) {
                        for (const QJsonValue &value : values) {
                            QJsonObject odd = message;
                            odd.insert(key, value);
                            media.receive(odd, topic, admin);
                            // The same once more without a sender.
                            media.receive(odd, topic);
                        }
                    }
                }
            }
        }
        // None of these is a complete JSON object: nothing, an array, an unfinished object, a byte
        // that isn't UTF-8, a bare number, and an object with something behind it.
        for (const char *payload : {"", "[]", "{", "\xff", "7", "{\"type\":\"floor\"}garbage"})
            media.receiveBytes(QByteArray(payload), "floor", admin);
        QVERIFY(world.room.isInRoom());
        const auto listed = senders.size() - 1; // without the viewer, whom no list shows
        // Of the six senders five are listed, so six rows are expected: no odd message may have
        // added or removed anybody.
        QCOMPARE(world.room.participants()->rowCount(), listed + 1); // and with the user
    }
};

// The tests need an event loop but no windows, so they run without a display.
QTEST_GUILESS_MAIN(RoomMessagesTest)
#include "test_room_messages.moc"
