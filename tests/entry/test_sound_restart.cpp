// The program has restarted to change how it treats sound. Does this run bring the user back into
// his room?
#include "base/Assets.h"
#include "entry/SoundRestart.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTemporaryDir>
#include <QTest>
#include <QUrlQuery>

using namespace std::chrono_literals;

namespace {

// A world just after the restart: store() leaves the files of the earlier run, begins() makes the
// check at launch, and the test then resumes the return and moves the clock. Requests for the
// floor are answered here, from the list of speakers.
struct Restart : RoomWorld {
    Restart()
    {
        // The handler set so far is copied into the lambda before the new one takes its place, so
        // other requests still reach it. While the service is away, it gets the floor's requests
        // too.
        http.answer = [this, others = http.answer](const HttpRequest &request) {
            if (isServiceAway || !request.address.path().endsWith("/floor"))
                return others(request);
            asked << QUrlQuery(request.address).queryItemValue("action");
            // A granted place makes him the only speaker. Other actions, "release" among them, are
            // recorded but leave the list as it is.
            if (asked.last() == "request")
                speakers = {self.identity};
            return ScriptedHttp::json({{"speakers", QJsonArray::fromStringList(speakers)}});
        };
        rooms.admitsAs = self;
    }

    // Stores what the program leaves right before it ends: a record of the room and, `markerAfter` milliseconds later,
    // the marker that tells of a restart for the sound.
    void store(const QJsonObject &changes = {}, std::optional<int> markerAfter = 4000)
    {
        // Both times come from one reading of the clock, so the marker's distance from the record
        // is exactly markerAfter; a negative value puts it before the record.
        const qint64 now = clock.msSinceEpoch();
        QJsonObject record{{"accountId", 7},       {"roomNumber", 77},         {"displayName", "Layla"},
                           {"savedAtMs", now},     {"silentTransition", true}, {"restoreMic", true},
                           {"reason", "musicMode"}};
        for (auto change = changes.begin(); change != changes.end(); ++change)
            record.insert(change.key(), change.value());
        write("pending_room_rejoin_v1.json", encodeJson(record));
        if (markerAfter)
            write("audio_transition_restart.marker", QByteArray::number(now + *markerAfter));
    }
    void write(const QString &name, const QByteArray &text) const
    {
        QFile file(folder.filePath(name));
        // A failed check leaves only this helper, so the test goes on, though it counts as failed.
        // The file is closed when the function ends, which writes the text out before the program
        // reads it.
        QVERIFY(file.open(QFile::WriteOnly));
        file.write(text);
    }

    bool begins()
    {
        std::optional<bool> begins;
        flows.run([&]() -> Task<> { begins = co_await restart.tryRejoinPendingRoomOnLaunch(); });
        // There is a result only if the task has finished within run(), so the check at launch
        // must not wait for the clock.
        return *begins;
    }

    // The order of the members matters: the folder must exist before pending and restart take its
    // path, and restart also needs auth and pending.
    QTemporaryDir folder;
    QStringList speakers{self.identity}; // who is on the stage, as the service has it
    QStringList asked;
    AuthService auth{clock, session};
    PendingRejoin pending{clock, preferences, folder.path()};
    SoundRestart restart{ui, api, storage, device, auth, room, pending, folder.path()};
};

} // namespace

class SoundRestartTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The marker belongs to the record when both were written within five seconds.
    void leadsBackOnlyRightAfterTheRestart_data()
    {
        QTest::addColumn<int>("marker"); // how many ms after the record the marker was written; 0 when there is none
        QTest::addColumn<Clock::Duration>("waits");
        QTest::addColumn<bool>("leads");
        QTest::newRow("at once") << 4000 << Clock::Duration(10s) << true;
        // The age counts from the record: this marker is 124 s old and the run still leads back at
        // 120 s, while the next row fails at 121 s though its marker is only 117 s old.
        QTest::newRow("just in time") << -4000 << Clock::Duration(2min) << true;
        QTest::newRow("too late") << 4000 << Clock::Duration(121s) << false;
        QTest::newRow("another restart") << -10'000 << Clock::Duration(0) << false;
        QTest::newRow("no restart") << 0 << Clock::Duration(0) << false;
    }
    void leadsBackOnlyRightAfterTheRestart()
    {
        QFETCH(int, marker);
        QFETCH(Clock::Duration, waits);
        Restart world;
        world.store({}, marker == 0 ? std::nullopt : std::optional(marker));
        world.clock.advance(waits);
        QTEST(world.begins(), "leads");
        // Record and marker are gone in every row, even when the run doesn't lead back.
        QVERIFY(QDir(world.folder.path()).isEmpty());
        QVERIFY(!world.begins()); // it is tried only once
    }

    void knowsTheRestartFromTheSettingsToo()
    {
        Restart world;
        world.store({}, std::nullopt);
        // The setting stands in for the marker file, and like it has to be gone after use.
        world.preferences.write("audio_transition_restart_v1", true);
        QVERIFY(world.begins());
        QVERIFY(!world.preferences.boolean("audio_transition_restart_v1"));

        // The record of a crash stays, as the home screen handles it.
        world.store({{"silentTransition", false}});
        // The marker fits this record, so silentTransition alone decides.
        QVERIFY(!world.begins());
        QVERIFY(world.pending.readPendingRoomRejoin());
    }

    void bringsHimBackAsHeWas_data()
    {
        QTest::addColumn<bool>("wasHeard");
        QTest::addColumn<bool>("hasPlace");
        QTest::addColumn<bool>("isMuted");
        QTest::addColumn<Floor::MicState>("microphone");
        // Having been heard decides whether the microphone is to open again. Without a place, only
        // the action "request" puts him back among the speakers. A mute wins over both.
        QTest::newRow("on the stage") << true << true << false << Floor::Open;
        QTest::newRow("his place got lost") << true << false << false << Floor::Open;
        QTest::newRow("muted by the staff") << true << true << true << Floor::Muted;
        QTest::newRow("muted, without a place") << true << false << true << Floor::Muted;
        QTest::newRow("silent on the stage") << false << true << false << Floor::Closed;
        QTest::newRow("a listener") << false << false << false << Floor::Idle;
    }
    void bringsHimBackAsHeWas()
    {
        QFETCH(bool, wasHeard);
        QFETCH(bool, hasPlace);
        QFETCH(bool, isMuted);
        Restart world;
        // The greeting is in the reply so that its absence from the chat can be checked at the
        // end.
        world.replies["generate_token"].insert("welcome_message", "Welcome");
        // The mute is told in two replies, which have to agree, whichever the program goes by.
        world.replies["generate_token"].insert("is_mic_muted", isMuted);
        world.replies["check_mute_status"] = {{"success", true}, {"is_mic_muted", isMuted}};
        if (!hasPlace)
            world.speakers.clear();
        world.store({{"restoreMic", wasHeard}});
        QVERIFY(world.begins());
        QCOMPARE(world.restart.mode(), AudioTransitionMode::ToSolo); // the record's reason is the music mode
        world.navigator.restart("/audio-transition");
        world.restart.resumePendingRoomRejoin();
        world.clock.advance(5s);
        QCOMPARE(world.navigator.route(), "/room");
        QVERIFY(world.navigator.holds(Navigator::home));
        QTEST(world.room.floor()->micState(), "microphone");
        QVERIFY(world.calls.contains("prepare_audio_transition_rejoin"));
        QVERIFY(world.asked.contains("complete_transition"));
        // A muted speaker who kept his place would keep the others from speaking.
        QCOMPARE(world.asked.contains("release"), isMuted && hasPlace);
        QCOMPARE(world.sent("audio_profile_transition").size(), 1);
        QCOMPARE(world.sent("audio_profile_transition_end").size(), 1);
        QVERIFY(!world.lines().contains("Welcome"));
    }

    void knowsTheRoomAfterAFailedTry()
    {
        Restart world;
        world.store({{"isPremium", true}});
        QVERIFY(world.begins());
        // The first try gets the error. The grant is put back before the clock moves, so a later
        // try within the five seconds succeeds.
        const QJsonObject grant = std::exchange(world.replies["generate_token"], {{"error", "room_full"}});
        world.restart.resumePendingRoomRejoin();
        world.replies["generate_token"] = grant;
        QVERIFY(!world.room.isInRoom());
        world.clock.advance(5s);
        QVERIFY(world.room.isInRoom());
        QVERIFY(world.room.roomIsPremium());
    }

    void bringsHimHomeWhenItTakesTooLong()
    {
        Restart world;
        world.isServiceAway = true;
        world.store();
        world.storage.values["pre_restart_floor_token"] = "f";
        QVERIFY(world.begins());
        world.navigator.restart("/audio-transition");
        world.restart.resumePendingRoomRejoin();
        world.clock.advance(50s);
        QCOMPARE(world.navigator.route(), Navigator::home);
        QCOMPARE(world.notices.text(), world.texts.text("rooms.audio_transition_timeout"));
        QCOMPARE(world.room.connectionState(), RoomConnectionState::Disconnected);
        // Going home worked without the service. The abort and the removal of the floor token are
        // checked only once it answers again, with ten seconds for them to happen.
        world.isServiceAway = false;
        world.clock.advance(10s);
        QVERIFY(world.calls.contains("abort_audio_transition"));
        QVERIFY(!world.storage.values.count("pre_restart_floor_token"));
    }
};

QTEST_GUILESS_MAIN(SoundRestartTest)
#include "test_sound_restart.moc"
