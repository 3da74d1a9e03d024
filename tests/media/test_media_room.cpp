#include "support/ScriptedMediaRoom.h"

#include <QTest>

namespace {

const MediaTrack microphone{.sid = "TR_m", .source = MediaTrack::Microphone};
const MediaTrack camera{.sid = "TR_c", .source = MediaTrack::Camera, .isSound = false};

// What a room reports, as words in a row.
class Reports : public QObject
{
public:
    explicit Reports(MediaRoom *room)
    {
        connect(room, &MediaRoom::stateChanged, this, [=, this] { add(QString("state%1").arg(room->state())); });
        connect(room, &MediaRoom::participantJoined, this, [this](auto &who) { add("+" + who.identity); });
        connect(room, &MediaRoom::participantLeft, this, [this](auto &who) { add("-" + who.identity); });
        connect(room, &MediaRoom::participantRenewed, this, [this](auto &who) { add("=" + who.identity); });
        connect(room, &MediaRoom::participantChanged, this, [this](auto &who) { add("!" + who.identity); });
        connect(room, &MediaRoom::ended, this, [this](auto reason) { add(QString("end%1").arg(reason)); });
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
        Reports reports(&room);

        room.becomeReconnecting();
        for (const QString identity : {"stays", "goes", "rises"})
            room.removeParticipant(identity);
        room.addParticipant({.identity = "passes"});
        room.removeParticipant("passes");
        room.addParticipant({.identity = "comes"});
        room.addParticipant({.identity = "stays"});
        room.addParticipant({.identity = "rises", .sid = "PA_2", .metadata = R"({"tp":2})"});
        QCOMPARE(identities(room), "stays goes rises");
        QCOMPARE(reports.take(), "state3 =rises !rises");

        room.becomeReconnected();
        QCOMPARE(reports.take(), "-goes +comes state2");
        QCOMPARE(identities(room), "stays rises comes");
    }

    void soundArrivesByItselfAndACameraWhenWatched()
    {
        ScriptedMediaRoom room;
        room.admit({.identity = "me"}, {{.identity = "ali", .tracks = {microphone, camera}}});
        QCOMPARE(room.subscribed, QSet<QString>{"TR_m"});

        room.watch("ali");
        QCOMPARE(room.subscribed, (QSet<QString>{"TR_m", "TR_c"}));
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
        connect(room.get(), &MediaRoom::participantLeft, this, [&] { room.reset(); });
        room->becomeReconnecting();
        room->removeParticipant("one");
        room->removeParticipant("two");
        room->becomeReconnected();
        QVERIFY(!room);
    }
};

QTEST_GUILESS_MAIN(MediaRoomTest)
#include "test_media_room.moc"
