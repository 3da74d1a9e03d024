// The people of a room: their order, their rights, and what the staff do to them.
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// The same text serves as identity and name, so tests can look people up by the names they read.
// `joinedAt` counts seconds since the epoch, so 1 came before 2. `record` becomes the JSON text of
// the metadata; left out, it is still a valid, empty object, which means the service has said
// nothing about him.
MediaParticipant person(const QString &name, int joinedAt, const QJsonObject &record = {})
{
    return {.identity = name,
            .name = name,
            .metadata = QString::fromUtf8(QJsonDocument(record).toJson()),
            .joinedAt = QDateTime::fromSecsSinceEpoch(joinedAt)};
}

// A room that has already been entered when the constructor returns. Unless a test gives other
// people, ali is staff through his record and nour has an empty one, so most tests let ali give
// orders and nour only make claims. Whoever must change the service's answers before entering
// starts from RoomWorld instead.
struct Room : RoomWorld {
    explicit Room(const QList<MediaParticipant> &others = {person("ali", 1, {{"tp", roles::admin}}), person("nour", 2)})
    {
        // This has to be set before entering. With 100 the user has joined after the people with
        // small numbers, so when Layla stands before them, it can't be because of her time of
        // joining.
        self.joinedAt = QDateTime::fromSecsSinceEpoch(100);
        enter(others);
    }

    // Reads the names through the model's rows, as a view would, and joins them with spaces:
    // "Layla A B" means that Layla is in row 0. It suits only names without spaces.
    QString order() const
    {
        QStringList names;
        const Participants &people = *room.participants();
        for (int row = 0; row < people.rowCount(); ++row)
            names << people.data(people.index(row), Participants::Participant).value<ParticipantView>().name;
        return names.join(' ');
    }

    // Replaces the whole stage, so whoever isn't in either list is off it afterwards, and two
    // empty lists clear it. The state goes straight to the floor, without a message or a question
    // to the service.
    void stage(const QStringList &speakers, const QStringList &queue)
    {
        FloorState state;
        state.speakers = speakers;
        state.queue = queue;
        room.floor()->applyFloorState(state);
    }

    // The identity must be in the list, as the result of the search is dereferenced without a
    // check. Call it anew after a change instead of keeping the reference.
    const ParticipantView &view(const QString &identity) const { return *room.participants()->find(identity); }

    // Lets a message arrive as if `sender` had sent it. The target is the user himself unless
    // `more` names another: its keys go in last, and inserting a key that is there replaces its
    // value. The sender is given beside the message, not in it.
    void command(const QString &action, const QString &sender, const QJsonObject &more = {})
    {
        QJsonObject message{{"type", "floor_control"}, {"action", action}, {"target", self.identity}};
        for (auto value = more.begin(); value != more.end(); ++value)
            message.insert(value.key(), value.value());
        media().receive(message, {}, sender);
    }
};

} // namespace

// Each test builds its own world, so no test depends on what another left behind. Time passes only
// as the tests move the room's clock, which is why waits of minutes or hours cost nothing. A slot
// whose name ends in `_data` supplies the rows for the test it is named after, which then runs
// once for each row.
class RoomPeopleTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // Qt Test calls this once, before the first test, so the folder is known to all the rooms
    // built later.
    void initTestCase() { assets::setFolder(places::assets()); }

    // Without these lines, a private conversation would seem to go on with somebody else.
    void areNotRenamedInSecret()
    {
        Room room({person("ali", 1)});
        // The identity stays "ali" through the whole test. Only the session and the name change,
        // so it is the same person to the program under another name.
        const auto come = [&](const QString &sid, const QString &name) {
            room.media().addParticipant({.identity = "ali", .sid = sid, .name = name});
        };
        // Picks the public lines or those of the private conversation with ali. The check of the
        // peer applies only to private lines, so a line in a conversation with someone else would
        // be missed, not counted.
        const auto lines = [&room](bool isPrivate) {
            QStringList texts;
            for (const ChatMessage &line : room.room.chatLog()->chatMessages()) {
                if (line.isPrivate == isPrivate && (!isPrivate || line.peer() == "ali"))
                    texts << line.text;
            }
            return texts;
        };
        come("PA_2", "Sara"); // with another program, while his first one is there
        // He never left the list, so the public chat also tells of the new name, not of somebody
        // leaving and joining.
        QCOMPARE(lines(false), QStringList("ali is now called Sara"));
        QCOMPARE(lines(true), QStringList("ali is now called Sara"));
        room.media().removeParticipant("ali");
        come("PA_3", "Nour");
        // The first line was checked above, so `mid(1)` skips it. This time he was gone in
        // between: the public chat sees one person leave and another join, while the private
        // conversation, which belongs to the identity, still has to say that Sara and Nour are the
        // same.
        QCOMPARE(lines(false).mid(1), QStringList({"Sara left the room", "Nour joined the room"}));
        QCOMPARE(lines(true).mid(1), QStringList("Sara is now called Nour"));
    }

    // The music bot and the staff who look in silently are shown in no list.
    void standInOrder()
    {
        // They are given in the reverse order of joining, so a list that merely kept the order of
        // arrival would fail. The two hidden ones have the earliest time and would stand before B
        // if they were shown.
        Room room({person("F", 6), person("E", 5), person("D", 4), person("C", 3), person("B", 2),
                   person("music_bot_1", 1), person("admin_viewer_1", 1)});
        QCOMPARE(room.order(), "Layla B C D E F");
        // The user is the second speaker, yet stays in front of B. The queue keeps its own order,
        // D before C, although C joined earlier.
        room.stage({"B", room.self.identity}, {"D", "C"});
        QCOMPARE(room.order(), "Layla B D C E F");
        QCOMPARE(room.view("B").stageMarker, ParticipantView::Speaker);
        QCOMPARE(room.view("C").stageMarker, ParticipantView::InQueue);
        // Now that the user is off the stage, speakers and queue come before him, and the others
        // follow him by time of joining: B, then D and C, then Layla, then E (5) and F (6).
        room.stage({"B"}, {"D", "C"});
        QCOMPARE(room.order(), "B D C Layla E F");
        // D moves from the queue to the speakers, and F stands before E because the queue says so,
        // though E joined first.
        room.stage({"B", "D"}, {"C", "F", "E"});
        QCOMPARE(room.order(), "B D C F E Layla");
        // The stage isn't set again, so its queue still names C, but someone who has left gets no
        // row. A and G are not on the stage and go behind Layla by their times, 1 and 7.
        room.media().removeParticipant("C");
        room.media().addParticipant(person("A", 1));
        room.media().addParticipant(person("G", 7));
        QCOMPARE(room.order(), "B D F E Layla A G");
        room.stage({}, {});
        QCOMPARE(room.order(), "Layla A B D E F G");
        room.media().addParticipant(person("I", 8));
        room.media().addParticipant(person("H", 8));
        QCOMPARE(room.order(), "Layla A B D E F G H I");
    }

    // Older versions of the program restart to change how they treat sound.
    void keepTheirPlaceWhileTheyAreOnlyAway()
    {
        Room room({person("A", 1), person("B", 2), person("C", 3)});
        // The person who is said to go away and the one who says it are separate arguments, so
        // that the test can let somebody announce it for another.
        const auto announce = [&](const QString &who, const QString &sender) {
            room.media().receive({{"type", "audio_profile_transition"}, {"identity", who}}, "floor_control", sender);
        };
        room.stage({"B"}, {});
        announce("A", "C"); // only the member himself can announce it
        QVERIFY(!room.view("A").isInAudioTransition);
        announce("B", "B");
        // He is gone from the media room, but his row stays, and the stage set next still puts him
        // in front. Anything that treats the list as equal to the people connected would break
        // here.
        room.media().removeParticipant("B");
        room.stage({"B"}, {"C"});
        QCOMPARE(room.order(), "B C Layla A");
        // No microphone track was added for him in this test. A speaker who is only away is shown
        // as live all the same, so his row doesn't flicker while he restarts.
        QVERIFY(room.view("B").isInAudioTransition && room.view("B").micLive);
        room.stage({}, {"B"});
        QCOMPARE(room.view("B").stageMarker, ParticipantView::InQueue);
        // He returns with a joining time of 200, later than C's 3. Once the stage is empty he must
        // still stand between A and C, so the time from before his absence is the one that counts.
        room.media().addParticipant(person("B", 200));
        room.media().receive({{"type", "audio_profile_transition_end"}, {"identity", "B"}}, "floor_control", "B");
        room.stage({}, {});
        QCOMPARE(room.order(), "Layla A B C");
        QVERIFY(!room.view("B").isInAudioTransition);
        // To the others nothing has happened: no line about leaving or joining, and no sound.
        QCOMPARE(room.lines(), QStringList());
        QCOMPARE(room.player.played, QStringList());

        // Somebody who doesn't come back is removed after a while, and somebody whom staff have sent away at once.
        announce("B", "B");
        announce("C", "C");
        room.media().removeParticipant("B");
        room.media().removeParticipant("C");
        // C has announced his absence just as B has, but a kick sent by the user's own program
        // ends it. His row goes at once, while B's stays.
        room.room.session().commands().sendFloorControl("KICK", "C");
        QCOMPARE(room.order(), "Layla A B");
        // The limit is 120 seconds: after 119 he still has his row, and one second more removes
        // it.
        room.clock.advance(119s);
        QCOMPARE(room.order(), "Layla A B");
        room.clock.advance(1s);
        QCOMPARE(room.order(), "Layla A");
        // After the limit he counts as a newcomer, so there is a line for him. It is the only one:
        // neither C's removal nor the end of B's wait has written any.
        room.media().addParticipant(person("B", 400));
        QCOMPARE(room.lines(), QStringList("B joined the room"));

        // He was away once, and never said that he is back. When he leaves the next time, he is gone at once.
        announce("B", "B");
        room.media().removeParticipant("B");
        room.media().addParticipant(person("B", 500));
        QCOMPARE(room.order(), "Layla A B");
        // His return used up the announcement, even without the message that ends it. Otherwise
        // this second departure would keep his row for up to two minutes.
        room.media().removeParticipant("B");
        QCOMPARE(room.order(), "Layla A");

        // When staff remove him, he can't keep his place by announcing that he will be back.
        room.room.session().commands().sendFloorControl("KICK", "A");
        announce("A", "A");
        room.media().removeParticipant("A");
        QCOMPARE(room.order(), "Layla");
    }

    // Views redraw only rows that are reported as changed, which matters in a long list.
    void touchesOnlyTheRowsOfWhoChanges()
    {
        // The rows at the start are Layla 0, A 1, B 2, C 3 and D 4. The numbers expected below
        // follow from that.
        Room room({person("A", 1), person("B", 2), person("C", 3), person("D", 4)});
        const Participants &people = *room.room.participants();
        // Each signal of the model adds a short text: "+" for inserted rows, ">" for a move, "="
        // for changed data. A reset is noted too, as it would redraw everything and so fail the
        // comparisons.
        QStringList changes;
        connect(&people, &QAbstractItemModel::modelReset, this, [&] { changes << "reset"; });
        connect(&people, &QAbstractItemModel::rowsInserted, this,
                [&](const auto &, int first, int last) { changes << QString("+%1-%2").arg(first).arg(last); });
        // `to` is the row before which the moved one is put, counted before the move, as Qt
        // reports it.
        connect(&people, &QAbstractItemModel::rowsMoved, this, [&](const auto &, int from, int, const auto &, int to) {
            changes << QString("%1>%2").arg(from).arg(to);
        });
        connect(&people, &QAbstractItemModel::dataChanged, this,
                [&](const QModelIndex &first, const QModelIndex &last) {
                    changes << QString("=%1-%2").arg(first.row()).arg(last.row());
                });
        room.stage({"C"}, {});
        // C goes from row 3 to the front, and then only his own row is reported as changed, for
        // his new marker. `std::exchange` hands over the notes and empties the list, so each check
        // sees only what came after the last one.
        QCOMPARE(std::exchange(changes, {}), (QStringList{"3>0", "=0-0"}));
        room.media().addTrack("C", {.sid = "mic", .source = MediaTrack::Microphone});
        QCOMPARE(std::exchange(changes, {}), QStringList("=0-0"));
        QVERIFY(room.view("C").micLive);
        // The order is now C, Layla, A, B, D, so the newcomer with the latest time gets row 5 and
        // nobody else is touched.
        room.media().addParticipant(person("E", 5));
        QCOMPARE(std::exchange(changes, {}), QStringList("+5-5"));
        // Two things that must stay silent: the same stage once more, and a poor connection, which
        // changes nothing in A's row. Without this, each repeated state from the service would
        // cause redrawing.
        room.stage({"C"}, {});
        room.media().change("A", [](MediaParticipant &a) { a.quality = MediaParticipant::Poor; });
        QCOMPARE(changes, QStringList());
    }

    // The service's word counts, the newest first, and never what somebody says of himself.
    void haveTheRoleThatTheServiceGives()
    {
        // One has a role in his record and the other has none, because a claim might be refused
        // when it contradicts the record but slip through where there is nothing to contradict.
        Room room({person("stamped", 1, {{"tp", roles::member}}), person("plain", 2)});
        const RoomRoles &roles = room.room.session().roles();
        for (const char *who : {"stamped", "plain"}) {
            // Both say in their own profile that they are root, registered and resellers. The
            // sender is genuine, so what is tested is that the content isn't believed.
            const QJsonObject claims{{"type", "floor"},   {"action", "profile"},   {"from", who},
                                     {"tp", roles::root}, {"is_registered", true}, {"is_reseller", true}};
            room.media().receive(claims, "floor", who);
            QVERIFY(!room.view(who).isReseller); // people would pay him for points
        }
        // Without a role from the service, somebody is a visitor, whatever he says.
        QCOMPARE(room.view("stamped").role, roles::member);
        QCOMPARE(room.view("plain").role, roles::visitor);
        QVERIFY(!roles.isStaff("plain"));

        room.room.session().roles().setRole("stamped", roles::femaleAdmin); // the user has changed it
        QVERIFY(roles.isStaff("stamped"));
        // Changes only the metadata, as when the service writes a new record for somebody who is
        // in the room.
        const auto write = [&](const QJsonObject &record) {
            room.media().change("stamped", [&](MediaParticipant &stamped) {
                stamped.metadata = person("stamped", 1, record).metadata;
            });
        };
        write({{"tp", roles::member}, {"is_guest", false}}); // written anew, but still with the old role
        QCOMPARE(room.view("stamped").role, roles::femaleAdmin);
        // Here the role in the record differs from the one it held before, so it is news and
        // replaces the role that the user set. In the write before, the role was the same old one
        // and had to give way. What counts is the change, not the arrival of a record.
        write({{"tp", roles::visitor}});
        QCOMPARE(room.view("stamped").role, roles::visitor);
        QVERIFY(!roles.isStaff("stamped"));
    }

    // A master can have a lower role in the room's own list. It doesn't count.
    void areMastersInEveryRoom()
    {
        // The token's answer must be prepared before entering, and Room enters in its constructor,
        // so this test uses RoomWorld and enters by hand.
        RoomWorld room;
        room.replies["generate_token"].insert("is_master", true);
        room.enter();
        // The role has to reach both sides: what the program tells the others about its user, and
        // the rights that it grants him itself.
        QCOMPARE(room.sent("floor").last()["tp"], roles::master);
        QVERIFY(room.room.localUser()->hasPermissionBit(Permission::CanBan));
    }

    // A new role counts at once, with its usual rights. The next token brings the real ones.
    void learnTheirRoleFromTheirRecord()
    {
        Room room;
        // Writes a role into the user's own record and returns the role that the program then
        // takes him to have.
        const auto record = [&](int role) {
            room.media().change(room.self.identity, [&](MediaParticipant &own) { own.metadata = metadataOf(role); });
            return room.room.localUser()->localRole();
        };
        const auto permissions = [&] { return room.room.localUser()->memberPermissions(); };
        QCOMPARE(record(roles::admin), roles::admin);
        QCOMPARE(permissions(), defaultPermissionMask(roles::admin));
        QCOMPARE(record(roles::visitor), roles::visitor);
        QCOMPARE(permissions(), Permissions());
        // These rights are narrower than the usual ones of an admin. The record that follows names
        // the role he already has, so it must leave them alone. Filling in the defaults again
        // would give him rights that he was not granted.
        room.room.localUser()->setRole(roles::admin, Permission::CanKick);
        QCOMPARE(record(roles::admin), roles::admin);
        QCOMPARE(permissions(), Permissions(Permission::CanKick));
        room.room.localUser()->setRole(roles::root, {});
        QCOMPARE(record(roles::member), roles::root); // a root can have a lower role in the room's own list
    }

    // A profile message changes only the fields that it has. The one with just an avatar leaves
    // "busy" in place, while an empty status is a value of its own and clears it. Treating missing
    // and empty alike would break one of the two.
    void comeBackFromWhatTheyWereDoing()
    {
        Room room;
        const auto tell = [&](QJsonObject more) {
            more.insert("type", "floor");
            more.insert("action", "profile");
            more.insert("from", "ali");
            room.media().receive(more, "floor", "ali");
        };
        tell({{"status", "busy"}});
        tell({{"avatar", "a7"}});
        QCOMPARE(room.view("ali").status, "busy");
        tell({{"status", ""}});
        QCOMPARE(room.view("ali").status, "");
    }

    // The server of a picture learns who looks at it. So members can't use pictures on servers of their own.
    void showNoAvatarsFromElsewhere()
    {
        Room room;
        // The list may mix plain names of pictures with full addresses. A full one makes its
        // server known, so other pictures there are accepted too.
        room.addresses.addAvatarServers({"a12", "https://avatars.example/1.png"});
        // Lets ali announce a picture and returns what his row then holds. An empty result means
        // that it was refused and that the picture shown before is gone as well.
        const auto shown = [&](const QString &avatar) {
            room.media().receive({{"type", "floor"}, {"action", "profile"}, {"from", "ali"}, {"avatar", avatar}},
                                 "floor", "ali");
            return room.view("ali").avatarUrl;
        };
        // Accepted are a plain name, a picture on a known server, and the same with port 443,
        // which is the default for https and so means the same server.
        for (const QString avatar : {"a7", "https://tavu.example/avtr/1.png", "https://avatars.example:443/2.png"})
            QCOMPARE(shown(avatar), avatar);
        // Each differs from a known server in one way: an unknown host without encryption, another
        // port, a known name that stands only before the "@" and so isn't the host, a known name
        // that is just the beginning of a longer one, and a scheme in capitals. Comparing the
        // beginning of the text would let some of them through.
        for (const QString avatar :
             {"http://192.168.1.1/a.png", "https://tavu.example:8443/a.png", "https://tavu.example@evil.example/",
              "https://avatars.example.evil.example/a.png", "HTTPS://evil.example/a.png"})
            QCOMPARE(shown(avatar), QString());
    }

    void areMutedForAWhile()
    {
        Room room;
        const Mutes &mutes = *room.room.mutes();
        room.clock.advance(10s); // after he has introduced himself to the others
        // The duration comes as text here and as a number in other tests. Both must be understood.
        room.command("MUTE_CHAT", "ali", {{"duration_minutes", "30"}});
        QVERIFY(mutes.localChatMuted());
        QCOMPARE(room.lines().last(), "ali muted you in all chats (Time remaining: 30 minutes)");
        QVERIFY(room.view(room.self.identity).chatMuted);
        // The program passes the mute on in two ways: in the user's profile, and as a repeated
        // command marked `resync` that carries the exact end, so that others can show it and know
        // when it is over.
        QCOMPARE(room.sent("floor").last()["is_chat_muted"], true);
        const QString end = mutes.own().chat.expiresAt.toUTC().toString(Qt::ISODateWithMs);
        QCOMPARE(room.sent("floor_control").last()["resync"], true);
        QCOMPARE(room.sent("floor_control").last()["expires_at"], end);
        const auto lines = room.lines();
        // The same end again is no news, so no second line is written. A different end isn't
        // tested here.
        room.command("MUTE_CHAT", "ali", {{"expires_at", end}});
        QCOMPARE(room.lines(), lines); // he was told before

        // The mute lasts 30 minutes. This stops 20 seconds before its end, and the next step goes
        // 20 seconds beyond it.
        room.clock.advance(30min - 20s);
        QVERIFY(mutes.localChatMuted());
        room.clock.advance(40s);
        QVERIFY(!mutes.localChatMuted());

        // What somebody repeats of himself is only shown.
        room.command("MUTE_CHAT", "nour", {{"target", "nour"}, {"resync", true}});
        QVERIFY(room.view("nour").chatMuted);
        QVERIFY(!mutes.localChatMuted());
    }

    void areSentAway()
    {
        Room room;
        room.command("BAN_IP", "ali", {{"duration_minutes", 120}});
        // The kick that follows the ban must not replace its notice, or the user would not learn
        // how long he has to stay away.
        room.command("KICK", "ali");
        QCOMPARE(room.room.removalNotice(), "ali banned your network from this room (Time remaining: 2 hours)");
        // He is still in the room after 400 ms and out of it after 500. The notice is there before
        // he leaves and outlasts the departure; only entering again clears it.
        room.clock.advance(400ms);
        room.settle();
        QVERIFY(room.room.isInRoom());
        room.clock.advance(100ms);
        room.settle();
        QVERIFY(!room.room.isInRoom());
        QCOMPARE(room.room.removalNotice(), "ali banned your network from this room (Time remaining: 2 hours)");
        room.enter();
        QCOMPARE(room.room.removalNotice(), "");
    }

    // Anybody may claim that the stage has changed. Then the program asks the service.
    void lookAtTheStageThemselves()
    {
        Room room;
        const auto lines = room.lines();
        // Counts the questions to the service so far, as entering may have asked some already.
        const auto questions = room.calls.count("floor");
        // nour isn't staff, so his claims write no line, and a hundred of them at one moment lead
        // to a single question. ali's word, in contrast, is believed and shown at once.
        for (int i = 0; i < 100; ++i)
            room.command("GRANT_MIC", "nour");
        QCOMPARE(room.lines(), lines);
        QCOMPARE(room.calls.count("floor"), questions + 1);
        room.command("GRANT_MIC", "ali");
        QCOMPARE(room.lines().last(), "ali gave you the microphone");
    }

    // The service has two calls that tell somebody's mutes, a newer and an older one. Each may know what the other
    // doesn't. When neither answers, the room token counts, which here has a muted microphone.
    void learnTheirMutesFromWhoKnows_data()
    {
        QTest::addColumn<QJsonObject>("newer");
        QTest::addColumn<QJsonObject>("older");
        QTest::addColumn<QString>("muted");
        QTest::addColumn<QStringList>("told");
        // `none` is a real answer that reports no mutes, while `gone` is no answer at all. The
        // first can lift a mute from the token, the second can't.
        const QJsonObject none{{"success", true}}, gone{{"error", "endpoint_not_found"}};
        const QJsonObject chat{{"success", true}, {"is_chat_muted", true}};
        const QJsonObject camera{{"success", true}, {"is_camera_muted", true}};
        // The flag is a text where a boolean is expected, so this answer tells nothing about the
        // camera, although it claims success.
        const QJsonObject unreadable{{"success", true}, {"is_camera_muted", "1"}};
        const QJsonObject most{{"success", true}, {"is_chat_muted", true}, {"is_mic_muted", true}};
        const QStringList noCamera{"You may not use your camera in this room"};
        // Each call knows one mute, and both count. They are told in two lines, while the next
        // row, with all three kinds, puts them into one sentence.
        QTest::newRow("both") << chat << camera << "chat camera"
                              << QStringList{"You’re muted here and in private chats"} + noCamera;
        QTest::newRow("all") << most << camera << "chat mic camera"
                             << QStringList{"You are muted in this room: microphone, camera and all chats"};
        // The end is given in seconds since the epoch. It is taken from a fresh clock because
        // there is no room yet, so it fits only as long as the room's clock starts at the same
        // moment.
        const auto chatFor = [now = ManualClock().msSinceEpoch() / 1000](int hours) {
            return QJsonObject{{"success", true}, {"is_chat_muted", true}, {"chat_expires_at", now + hours * 3600}};
        };
        QTest::newRow("the longer one counts")
            << chatFor(2) << chatFor(1) << "chat"
            << QStringList{"You’re muted here and in private chats (Time remaining: 2 hours)"};
        // The token says that the microphone is muted, but the calls answer and know of no mute,
        // so it is lifted. One answer is enough for that, as the next row shows.
        QTest::newRow("lifted") << none << none << "" << QStringList();
        QTest::newRow("the older is gone") << none << gone << "" << QStringList();
        QTest::newRow("only the older") << unreadable << camera << "camera" << noCamera;
        // Only the token is left, so its muted microphone stays in force, but no line is written
        // about it.
        QTest::newRow("nobody tells") << gone << gone << "mic" << QStringList();
    }
    void learnTheirMutesFromWhoKnows()
    {
        QFETCH(QJsonObject, newer);
        QFETCH(QJsonObject, older);
        RoomWorld room;
        // The answers must be in place before entering, as that is when the program asks.
        room.replies["generate_token"].insert("is_mic_muted", true);
        room.replies["check_mute_status"] = newer;
        room.replies["check_mute_status.php"] = older;
        room.enter();
        QStringList muted;
        // `kinds` also sets the order of the words, so the column has to say "chat mic camera" in
        // that order.
        for (const auto &kind : MuteStatus::kinds) {
            if ((room.room.mutes()->own().*kind.mute).isOn)
                muted << kind.name;
        }
        QTEST(muted.join(' '), "muted");
        QTEST(room.lines(), "told");
    }

    void learnWhatTheyMissed()
    {
        Room room;
        // Prepares the service's next answer and then interrupts the connection, as if staff had
        // acted meanwhile. Zero hours means that the mute has been lifted; the end in the answer
        // then has no meaning.
        const auto lose = [&](int hours) {
            const qint64 end = room.clock.msSinceEpoch() / 1000 + hours * 3600;
            room.replies["check_mute_status"] = {
                {"success", true}, {"is_chat_muted", hours > 0}, {"chat_expires_at", end}};
            room.media().becomeReconnecting();
        };
        lose(2);
        // A short interruption is enough to make the program ask again, and the user is told of
        // the mute he missed.
        room.media().becomeReconnected();
        room.clock.advance(1s);
        QVERIFY(room.room.mutes()->localChatMuted());
        QCOMPARE(room.lines(), QStringList{"You’re muted here and in private chats (Time remaining: 2 hours)"});

        lose(3);
        // This time the connection is lost entirely, and he is admitted again after 8 seconds. The
        // end was set three hours from the moment of the loss, and 8 + 1 seconds have passed
        // since, hence 3 * 3600 - 9.
        room.media().becomeDisconnected(MediaRoom::ConnectionLost);
        room.clock.advance(8s);
        room.media().admit(room.self);
        room.clock.advance(1s);
        QCOMPARE(room.room.mutes()->own().chat.expiresAt, room.clock.now().addSecs(3 * 3600 - 9));
        QCOMPARE(room.lines().size(), 1); // he was told before
        lose(0);
        room.media().becomeReconnected();
        room.clock.advance(1s);
        QVERIFY(!room.room.mutes()->localChatMuted());
    }

    // The service answers a question that was asked before staff muted him.
    void stayMutedInSpiteOfAnOlderAnswer()
    {
        Room room;
        room.clock.advance(1min);
        room.media().becomeReconnecting();
        room.media().becomeReconnected();
        // Holds back the service's answer until `set()` is called. The local copy is needed
        // because the room's own one is replaced below.
        const Eventual<> arrival = room.http.arrival.emplace();
        // The question goes out during this second and stays open. The mute must come after it and
        // before `arrival.set()`, or the answer would not be older than the mute.
        room.clock.advance(1s);
        room.http.arrival = Eventual<>(); // the next answer doesn't come
        room.command("MUTE_CHAT", "ali");
        arrival.set();
        QVERIFY(room.room.mutes()->localChatMuted());
    }

    // A mute neither ends nor gets longer when he leaves and comes back.
    void areRemindedOfTheirMutes()
    {
        // The same course of events with the user once as a member and once as an admin, since
        // only staff can remind somebody.
        for (const int role : {roles::member, roles::admin}) {
            Room room;
            room.room.localUser()->setRole(role, {});
            // One mute with an end and two without, so that the test sees both kinds of reminder.
            room.command("MUTE_CHAT", "ali", {{"target", "nour"}, {"duration_minutes", 30}});
            room.command("MUTE_MIC", "ali", {{"target", "nour"}});
            room.command("MUTE_CAMERA", "ali", {{"target", "nour"}});
            room.media().removeParticipant("nour");
            room.clock.advance(10min);
            room.media().addParticipant(person("nour", 5));
            room.clock.advance(1s);
            QStringList reminders;
            for (const QJsonObject &command : room.sent("floor_control")) {
                // A mute without an end carries no `expires_at`, which gives an invalid time, and
                // then only the action is noted.
                const QDateTime end = QDateTime::fromString(command["expires_at"].toString(), Qt::ISODateWithMs);
                reminders << command["action"].toString() +
                                 (end.isValid() ? QString(" %1").arg(room.clock.now().secsTo(end)) : QString());
            }
            // Of the 30 minutes, 10 passed while he was away and one second after his return,
            // which leaves 20 * 60 - 1 = 1199 seconds. A full 1800 would mean that leaving had
            // started the mute anew.
            const QStringList all{QString("MUTE_CHAT %1").arg(20 * 60 - 1), "MUTE_MIC", "MUTE_CAMERA"};
            QCOMPARE(reminders, role == roles::admin ? all : QStringList()); // nobody obeys members
        }
    }

    // A command of staff can get lost, and so can the answer that their program waits for.
    void areMutedAsTheServiceHasIt_data()
    {
        QTest::addColumn<bool>("comesAgain");
        QTest::newRow("lifted while he is there") << false;
        QTest::newRow("lifted while he is away") << true;
    }
    void areMutedAsTheServiceHasIt()
    {
        QFETCH(bool, comesAgain);
        const auto record = [](bool isMuted) { return QJsonObject{{"tp", roles::member}, {"is_chat_muted", isMuted}}; };
        // nour's record says from the beginning that he isn't muted. The test needs this, because
        // only a change in the record can tell that something was lifted.
        Room room({person("ali", 1, {{"tp", roles::admin}}), person("nour", 2, record(false))});
        // The user is an admin, so his program would send reminders if it still believed in the
        // mute. The last check depends on this.
        room.room.localUser()->setRole(roles::admin, {});
        const auto stamp = [&](const QJsonObject &record) {
            room.media().change("nour",
                                [&](MediaParticipant &nour) { nour.metadata = person("nour", 2, record).metadata; });
        };
        // The mute is known twice, from the record and from ali's command, which has no end. When
        // the record lifts it, the command must not keep it alive.
        stamp(record(true));
        room.command("MUTE_CHAT", "ali", {{"target", "nour"}});
        // The record is written anew with another name but the same mute, which must change
        // nothing about the mute.
        QJsonObject renamed = record(true);
        renamed.insert("display_name", "Nour");
        stamp(renamed);
        QVERIFY(room.view("nour").chatMuted);
        if (comesAgain) {
            room.media().removeParticipant("nour");
            room.media().addParticipant(person("nour", 5, record(false)));
        } else {
            stamp(record(false));
        }
        QVERIFY(!room.view("nour").chatMuted);
        room.clock.advance(1s);
        // Nothing is sent to nour, not even when he comes again: a reminder would mute him once
        // more after the service had lifted it.
        QCOMPARE(room.sent("floor_control"), QList<QJsonObject>());
    }

    void learnOfTheirOwnMutesFromTheirRecord()
    {
        Room room;
        // Changes the service's answer and the user's own record together, the answer first, so
        // that it is ready if the record makes the program ask. Three seconds are then left for
        // that.
        const auto stamp = [&](bool isMuted) {
            room.replies["check_mute_status"] = {{"success", true}, {"is_mic_muted", isMuted}};
            room.media().change(room.self.identity, [&](MediaParticipant &self) {
                self.metadata = person("", 1, {{"is_mic_muted", isMuted}}).metadata;
            });
            room.clock.advance(3s);
        };
        stamp(true);
        QVERIFY(room.room.mutes()->localMicMuted());
        QCOMPARE(room.lines().size(), 1);
        stamp(false);
        QVERIFY(!room.room.mutes()->localMicMuted());
        // He was told when the mute began. Its end adds no line.
        QCOMPARE(room.lines().size(), 1);
    }

    // One admin gives no orders to another. But the service may have done what he says, as it lets staff lift any mute.
    void areUnmutedByTheirEqualsOnlyWhenTheServiceSaysSo()
    {
        for (const bool isLifted : {true, false}) {
            Room room;
            // The room was entered before, so this is for a token fetched later: it must not take
            // the admin role away again.
            room.replies["generate_token"]["tp"] = roles::admin;
            room.room.localUser()->setRole(roles::admin, {});
            // The mute is set directly and has no end, so only the command or the service's answer
            // can lift it.
            room.room.mutes()->setOwn(MuteStatus::kindsNamed("mic"), {.isOn = true});
            room.replies["check_mute_status"] = {{"success", true}, {"is_mic_muted", !isLifted}};
            room.command("UNMUTE_MIC", "ali");
            room.clock.advance(1s);
            // ali's command is the same in both rounds. The mute follows what the service answers:
            // gone when it says so, and kept when it doesn't.
            QCOMPARE(room.room.mutes()->localMicMuted(), !isLifted);
        }
    }

    // The staff member's clock may be wrong.
    void areMutedForAsLongAsWasSaid()
    {
        Room room;
        const QString end = room.clock.now().addSecs(9 * 3600).toUTC().toString(Qt::ISODateWithMs);
        // The two statements contradict each other: 5 minutes, and an end in 9 hours. The duration
        // is counted on the user's own clock, so he is muted for 300 seconds.
        room.command("MUTE_CHAT", "ali", {{"duration_minutes", 5}, {"expires_at", end}});
        QCOMPARE(room.room.mutes()->own().chat.expiresAt, room.clock.now().addSecs(300));
    }

    // The mute of another member ends by itself, without a word from his program.
    void areMutedUntilTheEnd()
    {
        Room room;
        room.command("MUTE_CHAT", "ali", {{"target", "nour"}, {"duration_minutes", 5}});
        // Checked at 4:59 and at 5:01, one second on either side of the end.
        room.clock.advance(5min - 1s);
        QVERIFY(room.view("nour").chatMuted);
        room.clock.advance(2s);
        QVERIFY(!room.view("nour").chatMuted);

        // Timers stand still while the computer sleeps. When it wakes, the service tells how late it is.
        room.command("MUTE_CHAT", "ali", {{"target", "nour"}, {"duration_minutes", 8 * 60}});
        room.sleep(9h);
        room.clock.advance(20s);
        QVERIFY(!room.view("nour").chatMuted);
    }

    void cannotLiftTheirMutesThemselves()
    {
        Room room;
        const auto isMuted = [&] { return room.view("nour").chatMuted; };
        // What nour says of himself in his profile, with one flag on or off.
        const auto tell = [&](const char *flag, bool isOn) {
            room.media().receive({{"type", "floor"}, {"action", "profile"}, {"from", "nour"}, {flag, isOn}}, "floor",
                                 "nour");
        };
        // What nour's program repeats about his mute, with or without an end. `resync` marks it as
        // a repetition, not an order.
        const auto repeat = [&](const QJsonObject &end) {
            QJsonObject more = end;
            more.insert("target", "nour");
            more.insert("resync", true);
            room.command("MUTE_CHAT", "nour", more);
        };
        room.command("MUTE_CHAT", "ali", {{"target", "nour"}, {"duration_minutes", 30}});
        tell("is_chat_muted", false);
        QVERIFY(isMuted());
        // He claims that his mute ends in one second. Five seconds later it still holds, as his
        // word can't shorten what staff have set.
        repeat({{"expires_at", room.clock.msSinceEpoch() / 1000 + 1}});
        room.clock.advance(5s);
        QVERIFY(isMuted());
        repeat({}); // some programs leave the end out
        // With the 5 seconds from before, the 30 minutes are over. What might still be there is
        // only his own repetition without an end, and that one he may take back himself.
        room.clock.advance(30min);
        tell("is_chat_muted", false);
        QVERIFY(!isMuted());

        // What they have added, they can take back.
        tell("is_mic_muted", true);
        QVERIFY(room.view("nour").micMuted);
        tell("is_mic_muted", false);
        QVERIFY(!room.view("nour").micMuted);
    }

    void answerWhoAsksForTheirProfile()
    {
        Room room;
        room.clock.advance(10s); // after he has introduced himself to the others
        // Forgets what was sent on entering, so that the counts below start from zero.
        room.media().sent.clear();
        // A hundred requests from one member and one from another give a single message. It is
        // addressed to both, each named once, in the order in which they first asked.
        for (int i = 0; i < 100; ++i)
            room.media().receive({{"type", "floor"}, {"action", "request_profile"}}, "floor", "nour");
        room.media().receive({{"type", "floor"}, {"action", "request_profile"}}, "floor", "ali");
        room.clock.advance(1s);
        QCOMPARE(room.media().sent.size(), 1);
        QCOMPARE(room.media().sent[0].message["action"], "profile");
        QCOMPARE(room.media().sent[0].to, (QStringList{"nour", "ali"}));

        // A member who asks too often isn't answered any more.
        room.media().receive({{"type", "floor"}, {"action", "request_profile"}}, "floor", "nour");
        room.clock.advance(1s);
        QCOMPARE(room.media().sent.size(), 1);
    }

    // Some members have their identity in place of a name. Then the name in the service's record counts.
    void haveNames()
    {
        // Three cases: a name that merely repeats the identity with no record to help, a blank
        // name with a better one in the record, and a proper name.
        const MediaParticipant nameless{.identity = "user_9_77", .name = "user_9_77"};
        MediaParticipant recorded{.identity = "user_8_77", .name = " ", .metadata = R"({"display_name":"Sami"})"};
        Room room({nameless, recorded, {.identity = "user_2_77", .name = "Ali"}});
        const ParticipantNames &names = room.room.session().names();
        QCOMPARE(names.displayNameForIdentity("user_8_77"), "Sami");
        // Nothing better is known about him, so the identity remains.
        QCOMPARE(names.displayNameForIdentity("user_9_77"), "user_9_77");
        // For somebody who isn't in the room, the name given along is used, but cleaned first:
        // spaces at the ends and the character that turns the direction of writing are removed.
        // Otherwise it could garble the text around it.
        QCOMPARE(names.displayNameForIdentity("gone", " \u202eOmar "), "Omar");
        // He is in the room, so his own name goes before the one given along. That one counts only
        // for people who are gone, and without either the word "Member" is left.
        QCOMPARE(names.participantDisplayLabel("user_2_77", "The service"), "Ali");
        QCOMPARE(names.participantDisplayLabel("gone", "Omar\u202e\n"), "Omar");
        QCOMPARE(names.participantDisplayLabel({}), "Member");

        // "@" finds a name as it is shown, without the letters' joiners.
        room.media().addParticipant({.identity = "user_5_77", .name = "می\u200cترا"});
        QVERIFY(names.all().contains(room.view("user_5_77").name));

        // Nobody's row is empty, or reaches into the next.
        room.media().addParticipant({.identity = "user_6_77", .name = "\u3164"});
        QCOMPARE(room.view("user_6_77").name, "Member");
        // Sixty accents on one letter would pile up far beyond the row. Four of them are kept, so
        // names that need a few remain readable.
        room.media().addParticipant({.identity = "user_4_77", .name = "Zed" + QString(60, QChar(0x0301))});
        QCOMPARE(room.view("user_4_77").name, "Zed" + QString(4, QChar(0x0301)));
    }

    // Everybody reads it in his language, with the names that he knows.
    void readWhatTheStaffDid_data()
    {
        QTest::addColumn<QString>("sender");
        QTest::addColumn<QJsonObject>("message");
        QTest::addColumn<QString>("line");
        // "Somebody else" must never appear in a line: the name of who did it comes from the
        // sender, not from the message.
        const QJsonObject names{{"admin", "Somebody else"}, {"target", "nour"}, {"type", "chat"}};
        QTest::newRow("staff") << "ali" << QJsonObject{{"trKey", "error.admin_muted_user"}, {"trArgs", names}}
                               << "ali muted nour: …"; // an older program, or words that he has made up
        // Here `type` holds words in the sender's language, and `muteType` names the kind in a
        // form that can be translated. So the line says "all chats", while in the row before, with
        // no `muteType`, only "…" is shown.
        QJsonObject inFrench = names;
        inFrench.insert("muteType", "chat");
        inFrench.insert("type", "discussion publique");
        QTest::newRow("staff, in another language")
            << "ali" << QJsonObject{{"trKey", "error.admin_muted_user"}, {"trArgs", inFrench}}
            << "ali muted nour: all chats";
        // The microphone sign is kept as a prefix, while other words are dropped, so that nobody
        // can put sentences of his own before an official line. The prefix also serves as the name
        // of the row.
        for (const char *prefix : {"🎤 ", "Coins for all! "})
            QTest::newRow(prefix) << "ali"
                                  << QJsonObject{{"trKey", "error.mic_transferred"},
                                                 {"trPrefix", prefix},
                                                 {"trArgs", QJsonObject{{"user", "nour"}}}}
                                  << (QString(prefix) == "🎤 " ? "🎤 " : "") +
                                         QString("ali passed the microphone to nour");
        // An identity that isn't in the room is not shown as it is; "Member" takes its place.
        QTest::newRow("staff, about somebody unknown")
            << "ali" << QJsonObject{{"trKey", "error.admin_kicked_user"}, {"trArgs", QJsonObject{{"target", "x"}}}}
            << "ali removed Member from the room";
        // An empty line means that nothing may be added to the chat, neither a sentence for this
        // key nor the text that came with it.
        QTest::newRow("staff, another sentence")
            << "ali" << QJsonObject{{"trKey", "error.kicked"}, {"text", "Pay me"}} << "";
        // Without a sender the text is shown, but with words before it that say so.
        QTest::newRow("nobody") << "" << QJsonObject{{"text", "Closing soon"}}
                                << "A notice without a sender: Closing soon";
    }
    void readWhatTheStaffDid()
    {
        QFETCH(QString, sender);
        QFETCH(QJsonObject, message);
        QFETCH(QString, line);
        Room room;
        // Takes the lines that are there already, so that the comparison also notices when an
        // unwanted one is added.
        auto expected = room.lines();
        message.insert("type", "system_notification");
        room.media().receive(message, "floor_control", sender);
        if (!line.isEmpty())
            expected << line;
        QCOMPARE(room.lines(), expected);
    }
};

// Makes a `main` with an application object but no graphical one, so the tests run without a
// screen. The class with `Q_OBJECT` stands in this source file, so the generated code has to be
// included after it.
QTEST_GUILESS_MAIN(RoomPeopleTest)
#include "test_room_people.moc"
