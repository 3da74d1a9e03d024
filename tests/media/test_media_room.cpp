/*
 * Feeds a scripted media room arrivals, departures, track changes and a broken connection, then
 * checks what it signals and which tracks it subscribes to. Each test first admits "me" and some
 * others, and then plays the events by hand. Reports collects the signals as words in order, and
 * taking them empties the list, so a comparison covers only what came since the last one. Results
 * are read straight after the calls, without an event loop, so the room has to signal
 * synchronously.
 */
#include "support/ScriptedMediaRoom.h"

#include <QTest>

namespace {

const MediaTrack microphone{.sid = "TR_m", .source = MediaTrack::Microphone};
const MediaTrack camera{.sid = "TR_c", .source = MediaTrack::Camera, .isSound = false};

// What a room reports, as words: "Reconnecting", "+ali" (he has come), "-ali" (he has left), "=ali" (he has come in
// again without having left), "!ali" (something of him has changed).
class Reports : public QObject
{
public:
    explicit Reports(MediaRoom *room)
    {
        // Copies the room pointer, since the state is read when the signal comes, not when the
        // connection is made.
        connect(room, &MediaRoom::stateChanged, this,
                [=, this] { add(QVariant::fromValue(room->state()).toString()); });
        connect(room, &MediaRoom::participantJoined, this, [this](auto &who) { add("+" + who.identity); });
        connect(room, &MediaRoom::participantLeft, this, [this](auto &who) { add("-" + who.identity); });
        connect(room, &MediaRoom::participantRenewed, this, [this](auto &who) { add("=" + who.identity); });
        connect(room, &MediaRoom::participantChanged, this, [this](auto &who) { add("!" + who.identity); });
        connect(room, &MediaRoom::ended, this,
                [this](MediaRoom::End reason) { add(QVariant::fromValue(reason).toString()); });
    }
    QString take() { return std::exchange(m_words, {}).join(' '); }

private:
    void add(const QString &word) { m_words.append(word); }

    QStringList m_words;
};

QString identities(const MediaRoom &room)
{
    QStringList names;
    for (const MediaParticipant *participant : room.others())
        names.append(participant->identity);
    return names.join(' ');
}

} // namespace

class MediaRoomTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void aBrokenConnectionReportsOnlyWhatDiffersAfterwards()
    {
        ScriptedMediaRoom room;
        room.admit({.identity = "me"}, {{.identity = "stays"}, {.identity = "goes"}, {.identity = "rises"}});
        // Made after admit(), so the words begin with the broken connection.
        Reports reports(&room);

        room.becomeReconnecting();
        // Departures during the break are held back: the list still shows all three below, and no
        // "-" word has come.
        for (const QString identity : {"stays", "goes", "rises"})
            room.removeParticipant(identity);
        // Comes and goes within the break, so is never reported.
        room.addParticipant({.identity = "passes"});
        room.removeParticipant("passes");
        room.addParticipant({.identity = "comes"});
        room.addParticipant({.identity = "stays"});
        // A new sid and new metadata give "=rises !rises" at once, while "stays" returns unchanged
        // and silently.
        room.addParticipant({.identity = "rises", .sid = "PA_2", .metadata = R"({"tp":2})"});
        QCOMPARE(identities(room), "stays goes rises");
        QCOMPARE(reports.take(), "Reconnecting =rises !rises");

        // Now the differences are settled, departures before arrivals, and "Connected" comes last.
        room.becomeReconnected();
        QCOMPARE(reports.take(), "-goes +comes Connected");
        QCOMPARE(identities(room), "stays rises comes");
    }

    void soundArrivesByItselfAndACameraWhenWatched()
    {
        ScriptedMediaRoom room;
        room.admit({.identity = "me"}, {{.identity = "ali", .tracks = {microphone, camera}}});
        QCOMPARE(room.subscribed, QSet<QString>{"TR_m"});

        room.watch("ali");
        QCOMPARE(room.subscribed, (QSet<QString>{"TR_m", "TR_c"}));
        // Watching belongs to the participant, not to the track: the replacement is subscribed
        // without another watch().
        MediaTrack next = camera;
        next.sid = "TR_c2";
        room.removeTrack("ali", "TR_c");
        room.addTrack("ali", next);
        QVERIFY(room.subscribed.contains("TR_c2"));
        room.watch("ali", false);
        QVERIFY(!room.subscribed.contains("TR_c2"));
    }

    void whoHearsOfAnEventMayDeleteTheRoom()
    {
        auto room = std::make_unique<ScriptedMediaRoom>();
        room->admit({.identity = "me"}, {{.identity = "one"}, {.identity = "two"}});
        // Deletes the room while it is still emitting.
        connect(room.get(), &MediaRoom::participantLeft, this, [&] { room.reset(); });
        room->becomeReconnecting();
        room->removeParticipant("one");
        room->removeParticipant("two");
        // Two departures are waiting, and the first one told destroys the room, so this call must
        // not go on to the second.
        room->becomeReconnected();
        QVERIFY(!room);
    }
};

QTEST_GUILESS_MAIN(MediaRoomTest)
#include "test_media_room.moc"
