// The user's own songs in a room, and the room's music. The test plays the service.
#include "activities/RoomMusic.h"
#include "activities/SoundLibrary.h"
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"
#include "support/ScriptedFilePicker.h"

#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// The first is the user of these tests and the second is somebody else in the room. The stage is
// described by such identities.
const QString layla = "user_7_77", omar = "user_9_77";

// A room in which the user stands alone on the stage with the list of his songs open, which is the
// state that lets him play. The replies are in place before the room is entered and the dialog
// opened, as both may ask for them. Tests then change the stage, the replies or the clock.
struct SongWorld : RoomWorld {
    // Room 77 lies below 1000, so the question whether the room's music is on doesn't mix into the
    // recorded calls.
    explicit SongWorld(qint64 number = 77)
    {
        replies["get_user_songs"] = {{"success", true},
                                     {"songs", QJsonArray{song(1, "A", 185), song(2, "B", 60)}},
                                     {"max_songs", 3},
                                     {"total_bytes", 2'097'152}};
        replies["play_user_song"] = {{"success", true}};
        room.addFeature(library);
        enter({}, number);
        openers.open("sound_library");
        stage({layla});
    }

    static QJsonObject song(int id, const QString &title, int seconds)
    {
        return {{"id", id}, {"title", title}, {"duration_seconds", seconds}, {"file_size", 1'048'576}};
    }
    // Sets the stage in two places: in the reply, for when the service is asked again, and in the
    // room at once. With only the second, the next answer would bring the old speakers back.
    void stage(const QStringList &speakers, const QJsonObject &more = {})
    {
        QJsonObject state = more;
        state.insert("speakers", QJsonArray::fromStringList(speakers));
        replies["floor"] = state;
        room.floor()->applyFloorState(readFloorState(state));
    }
    void refuse(const QString &call) { replies[call] = {{"success", false}, {"error", "no"}}; }

    OwnSong &own() { return *library.ownSong(); }
    void choose(int row) { library.rows()->choose(row, "play"); }
    // Goes through all requests and keeps the last match, so after two seeks it gives the second.
    // The result is empty when there was none.
    QJsonObject asked(const QString &call) // the body of the latest request
    {
        QJsonObject body;
        for (const HttpRequest &request : std::as_const(http.requests)) {
            if (request.address.path().endsWith(call))
                body = decodeJson(request.body).toObject();
        }
        return body;
    }
    // Compares the whole notice, so a later one hides an earlier one.
    bool wasTold(const QString &key) const { return notices.text() == texts.text(key); }

    // Stands before the library, which is given a reference to it: members are built in this order
    // and destroyed in reverse.
    ScriptedFilePicker files;
    SoundLibrary library{ui, api, session, files, room};
};

// Only in rooms from number 1000 on does the program ask the service whether the room's music is on.
struct MusicWorld : RoomWorld {
    // The service would answer that the music is off. A test can thus tell whether it was asked:
    // music that goes on playing has not followed this reply.
    MusicWorld(const QString &bot, qint64 number, const QJsonObject &floor)
    {
        replies["floor"] = floor;
        replies["get_room_music_status"] = {{"success", true}, {"enabled", 0}};
        enter({{.identity = "music_bot_1", .metadata = bot, .tracks = {{.sid = "T", .arrives = true}}}}, number);
    }

    ScriptedFilePicker files;
    SoundLibrary songs{ui, api, session, files, room};
    // Comes last, as it is given the songs above to tell the user's own song from the room's
    // music.
    RoomMusic music{clock, api, room, songs};
};

} // namespace

class SongsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void playsFromBeginningToEnd()
    {
        SongWorld world;
        QCOMPARE(world.dialogs.open, QStringList{"SoundLibraryDialog"});
        world.choose(0);
        const QJsonObject sent = world.asked("play_user_song");
        QCOMPARE(sent["song_id"], 1);
        QCOMPARE(sent["requester_identity"], layla);
        QVERIFY(world.own().isShown());
        QCOMPARE(world.library.playingRow(), 0);
        world.clock.advance(10s);
        // The position follows the clock without asking the service.
        QCOMPARE(world.own().position(), 10'000);

        world.own().toggleUserSongPaused();
        // Thirty seconds of pause add nothing, so he goes on from 10 seconds.
        world.clock.advance(30s);
        QCOMPARE(world.own().position(), 10'000);
        world.own().toggleUserSongPaused();
        // 10 seconds less 30 would be 20 before the beginning, so the service is asked for 0.
        world.own().seekRoomSongBy(-30'000);
        QCOMPARE(world.asked("seek_user_song")["position_ms"], 0);
        // Song A lasts 185 seconds, so from 180 on five remain: after 4.9 it still plays, and the
        // last tenth ends it.
        world.own().seekRoomSong(180'000);
        world.clock.advance(4900ms);
        QVERIFY(world.own().isPlaying());
        world.clock.advance(100ms);
        QVERIFY(!world.own().isPlaying());
        world.choose(0);
        // Far beyond the end, so it is cut to 185,000 milliseconds. That is the end itself, and
        // the song is over at once.
        world.own().seekRoomSong(1e9);
        QCOMPARE(world.asked("seek_user_song")["position_ms"], 185'000);
        QVERIFY(!world.own().isPlaying());
        // It has ended twice by itself, and the service needs no request for that.
        QVERIFY(!world.calls.contains("stop_user_song"));

        world.replies["play_user_song"].insert("duration_seconds", 0); // the service doesn't know the song's length
        world.choose(0);
        // With a length of 0 there is no end to cut at: 600,000 plus ten seconds makes 610,000.
        // The length in the reply counts here, not the 185 seconds of the list.
        world.own().seekRoomSong(600'000);
        world.clock.advance(10s);
        QCOMPARE(world.own().position(), 610'000);
    }

    void anotherSongTakesItsPlace()
    {
        SongWorld world;
        world.choose(0);
        // Forgets the first song's request, so that the comparison shows only the change of songs
        // and its order: the old one stops before the new one begins.
        world.calls.clear();
        world.choose(1);
        QCOMPARE(world.calls, (QStringList{"stop_user_song", "play_user_song"}));
        QCOMPARE(world.library.playingRow(), 1);
        // The song that plays already is stopped by choosing it again, and no row is marked any
        // more.
        world.choose(1);
        QCOMPARE(world.library.playingRow(), -1);
    }

    // Each request would start the song anew for everybody. So there is only one at a time.
    void asksOneThingAtATime()
    {
        SongWorld world;
        const Eventual<> arrival;
        // Holds the first reply back, so the next three choices all fall into the time of waiting.
        // Only the first may reach the service.
        world.http.arrival = arrival;
        world.choose(0);
        world.choose(0);
        world.choose(1);
        QCOMPARE(world.calls.count("play_user_song"), 1);
        // Lifted before the held reply is let go, so that requests made afterwards are answered at
        // once.
        world.http.arrival.reset();
        arrival.set();
        QCOMPARE(world.library.playingRow(), 0);

        world.own().stopUserSong();
        world.isServiceAway = true;
        world.choose(0);
        world.clock.advance(1s);
        // The failed request counts too: one from before and one now. It is not repeated, as
        // nobody can know whether the service has begun the song.
        QCOMPARE(world.calls.count("play_user_song"), 2);
        QVERIFY(world.wasTold("user_songs.network_error"));
        QVERIFY(!world.own().isPlaying());
    }

    // Both rows expect the same end, since pausing and seeking are shown before the service has
    // agreed.
    void whatIsRefusedIsTakenBack_data()
    {
        QTest::addColumn<QString>("call");
        QTest::addColumn<QString>("told");
        QTest::newRow("pause") << "pause_user_song" << "user_songs.server_error";
        QTest::newRow("seek") << "seek_user_song" << "user_songs.server_error";
    }
    void whatIsRefusedIsTakenBack()
    {
        QFETCH(QString, call);
        QFETCH(QString, told);
        SongWorld world;
        world.choose(0);
        world.clock.advance(5s);
        world.refuse(call);
        const QHash<QString, std::function<void()>> acts{
            {"pause_user_song", [&] { world.own().toggleUserSongPaused(); }},
            {"seek_user_song", [&] { world.own().seekRoomSong(90'000); }}};
        acts[call]();
        QVERIFY(world.wasTold(told));
        QVERIFY(world.own().isShown() && !world.own().isPaused());
        world.clock.advance(1s);
        // Five seconds before the refusal and one after it. A pause that stayed would leave it at
        // 5000, and the seek would make it 91,000.
        QCOMPARE(world.own().position(), 6000);
    }

    // The reply has no "success" at all, but it is no refusal either, so the pause stands.
    void pausesWhateverTheServiceAnswers()
    {
        SongWorld world;
        world.replies["pause_user_song"] = {{"position_ms", 0}};
        world.choose(0);
        world.own().toggleUserSongPaused();
        QVERIFY(world.own().isPaused());
        QVERIFY(!world.wasTold("user_songs.server_error"));
    }

    // The answer that the song has stopped may be lost. It must not be shown as playing for ever.
    void stopsWhatTheServiceNoLongerPlays_data()
    {
        QTest::addColumn<QJsonObject>("reply");
        QTest::addColumn<int>("status");
        QTest::addColumn<bool>("isOver");
        QTest::newRow("stopped") << QJsonObject{{"success", true}} << 200 << true;
        QTest::newRow("stopped, in other words") << QJsonObject{{"playing", false}} << 200 << true;
        QTest::newRow("not playing") << QJsonObject{{"success", false}, {"error", "not_playing"}} << 200 << true;
        QTest::newRow("not playing, by status") << QJsonObject{{"error", "not_playing"}} << 403 << true;
        QTest::newRow("another reason") << QJsonObject{{"success", false}, {"error", "no"}} << 200 << false;
        QTest::newRow("busy") << QJsonObject{{"error", "rate_limited"}} << 429 << false;
        QTest::newRow("out of order") << QJsonObject{{"error", "oops"}} << 500 << false;
    }
    void stopsWhatTheServiceNoLongerPlays()
    {
        QFETCH(QJsonObject, reply);
        QFETCH(int, status);
        QFETCH(bool, isOver);
        SongWorld world;
        world.choose(0);
        const auto usual = world.http.answer;
        // Replaces the answer to this one call, as the plain replies carry no status of their own.
        // The path is compared with its slash, so only the whole name matches.
        world.http.answer = [&](const HttpRequest &request) {
            return request.address.path().endsWith("/stop_user_song") ? ScriptedHttp::json(reply, status)
                                                                      : usual(request);
        };
        world.own().stopUserSong();
        // Time enough for further attempts. As the reply stays the same, so must the result.
        world.clock.advance(10s);
        QCOMPARE(world.own().isPlaying(), !isOver);
        QCOMPARE(world.wasTold("user_songs.stop_failed"), !isOver);
    }

    // The song has to end when he leaves the stage, when another takes his place and when one
    // joins him, so each of the three stages gets a fresh world.
    void playsOnlyForOneAloneOnTheStage()
    {
        for (const QStringList &speakers : {QStringList(), QStringList{omar}, QStringList{layla, omar}}) {
            SongWorld world;
            world.choose(0);
            // The service goes away before the stage changes, so the first request to stop is
            // lost.
            world.isServiceAway = true;
            world.stage(speakers);
            world.isServiceAway = false; // the network is back
            // Still shown as playing, because it is: the others hear it until the service has
            // stopped it.
            QVERIFY(world.own().isPlaying());
            world.clock.advance(5s);
            QVERIFY(!world.own().isPlaying());
            // The lost request and the one that was repeated within five seconds.
            QCOMPARE(world.calls.count("stop_user_song"), 2);
            world.calls.clear();
            world.choose(0);
            QVERIFY(world.wasTold("user_songs.mic_required"));
            QVERIFY(!world.calls.contains("play_user_song"));
        }
    }

    // Staff have called him onto the stage, and he leaves his microphone closed.
    void keepsHisPlaceWhileItPlays()
    {
        SongWorld world;
        world.choose(0);
        world.clock.advance(3min);
        QVERIFY(world.own().isPlaying() && world.room.floor()->isSelfSpeaker());
        world.clock.advance(1min);
        QVERIFY(!world.room.floor()->isSelfSpeaker());
    }

    void itEndsWithTheStay()
    {
        SongWorld world;
        world.choose(0);
        world.room.leaveRoom();
        // The request has to name the room that he has just left, although he is in none when it
        // is sent.
        QCOMPARE(world.asked("stop_user_song")["room_number"], 77);
        QVERIFY(!world.own().isPlaying());
        QCOMPARE(world.dialogs.open, QStringList());

        // A second world without a song: leaving costs no request when there is nothing to stop.
        SongWorld silent;
        silent.room.leaveRoom();
        QVERIFY(!silent.calls.contains("stop_user_song"));
    }

    // Without his network, too, and however long that lasts
    void itEndsWhenTheNetworkIsBack()
    {
        for (const bool playsAnew : {false, true}) {
            SongWorld world;
            world.choose(0);
            world.isServiceAway = true;
            // The request to stop fails here, so it has to outlast the stay.
            world.room.leaveRoom();
            world.clock.advance(2min);
            world.isServiceAway = false;
            // Cleared after the failed attempts, so that only what is sent with the network back
            // is counted.
            world.calls.clear();
            if (playsAnew) {
                // The stage is emptied before he comes back and filled again afterwards, so his
                // right to play comes from the new stay.
                world.stage({});
                world.enter();
                world.stage({layla});
                world.choose(1);
                QVERIFY(world.own().isPlaying());
            }
            world.clock.advance(20s);
            // With nothing new, the owed request is sent once. If he plays another song by then,
            // it must be dropped, as it would stop the new one. Song B lasts 60 seconds, so it
            // can't have ended within these 20.
            QCOMPARE(world.calls.count("stop_user_song"), playsAnew ? 0 : 1);
        }
    }

    void tellsWhyThereAreNoSongs_data()
    {
        QTest::addColumn<QJsonObject>("reply");
        QTest::addColumn<QString>("text");
        // The rows are built before there is any world, so the expected texts come from
        // translations of their own.
        const auto text = [](const char *key) {
            Translations texts;
            texts.setLocale("en");
            return texts.text(key);
        };
        const auto refusal = [](const char *code, const char *message) {
            return QJsonObject{{"success", false}, {"error", code}, {"message", message}};
        };
        QTest::newRow("old service") << refusal("endpoint_not_found", "Not found")
                                     << text("user_songs.server_not_updated");
        QTest::newRow("its own words") << refusal("closed", "Closed until noon") << "Closed until noon";
        // The message merely repeats the code, which no user should read, so the general text
        // takes its place.
        QTest::newRow("a code") << refusal("songs_off", "songs_off") << text("user_songs.server_error");
        // Successful by its own word, but the songs are no list. This counts as a failure and not
        // as an empty library.
        QTest::newRow("no list") << QJsonObject{{"success", true}, {"songs", "none"}}
                                 << text("user_songs.server_error");
    }
    void tellsWhyThereAreNoSongs()
    {
        QFETCH(QJsonObject, reply);
        SongWorld world;
        world.replies["get_user_songs"] = reply;
        world.library.reload();
        QTEST(world.library.errorText(), "text");
        QCOMPARE(world.library.rows()->count(), 2); // the known songs stay
    }

    void uploadsAndDeletes()
    {
        SongWorld world;
        QTemporaryDir folder;
        QFile file(folder.filePath("yalla.final.mp3"));
        QVERIFY(file.open(QFile::WriteOnly) && file.write("song") == 4);
        file.close();
        world.files.choice = file.fileName();
        // One answer for each question about the title. The first is blank and must not lead to an
        // upload, the second loses its spaces, and the third is for the attempt that the limit
        // ends.
        world.dialogs.answers["TextDialog"] = {QVariant("  "), QVariant(" Yalla "), QVariant("Again")};
        world.library.addSong();
        // Only the last ending is taken off, so the dot within the name stays.
        QCOMPARE(world.dialogs.latest["text"], "yalla.final");
        QVERIFY(!world.calls.contains("upload_user_song"));

        world.replies["upload_user_song"] = {{"success", true}, {"song", SongWorld::song(3, "Yalla", 90)}};
        world.library.addSong();
        // The upload doesn't finish within the call, so the test has to let the event loop run.
        QTRY_VERIFY(world.wasTold("user_songs.uploaded"));
        // The title is directly followed by the end of its line in the request, so the space after
        // it is gone.
        QVERIFY(world.http.requests.last().body.contains("Yalla\r\n"));
        QCOMPARE(world.library.files(), "3 / 3");
        // Counted up from the list's total by the size of the new song: 2,097,152 and 1,048,576
        // bytes are 3 MB.
        QCOMPARE(world.library.storage(), "3.0 MB");
        world.library.addSong(); // he already has as many songs as he may
        QCOMPARE(world.calls.count("upload_user_song"), 1);

        // Plays the new song, so that deleting it has to stop it first. The service is asked in
        // that order.
        world.choose(2);
        world.calls.clear();
        world.dialogs.answers["ConfirmDialog"] = {QVariant(true), QVariant(true)};
        world.library.rows()->choose(2, "delete");
        QCOMPARE(world.calls, (QStringList{"stop_user_song", "delete_user_song"}));
        QCOMPARE(world.library.files(), "2 / 3");
        world.refuse("delete_user_song");
        world.library.rows()->choose(0, "delete");
        QVERIFY(world.wasTold("user_songs.delete_failed"));
        QCOMPARE(world.library.rows()->count(), 2);

        // The picker still names the file, and with two songs of three there is room again. So
        // only the missing file can make this fail.
        file.remove(); // while he was writing the title
        world.dialogs.answers["TextDialog"] = {QVariant("Gone")};
        world.library.addSong();
        QTRY_VERIFY(world.wasTold("user_songs.upload_failed"));
    }

    void knowsWhenTheRoomsMusicPlays_data()
    {
        QTest::addColumn<QString>("bot");
        QTest::addColumn<QJsonObject>("floor");
        QTest::addColumn<bool>("isPlaying");
        QTest::newRow("it says so") << R"({"bg_playing":true})" << QJsonObject() << true;
        QTest::newRow("it says no") << R"({"bg_playing":false})" << QJsonObject() << false;
        // The bot's metadata can't be read, so the track that arrives from it has to decide.
        QTest::newRow("it is heard") << "nonsense" << QJsonObject() << true;
        // The room's setting goes before what the bot says of itself.
        QTest::newRow("off in this room")
            << R"({"bg_playing":true})" << QJsonObject{{"bgMusicEnabled", false}} << false;
        QTest::newRow("somebody speaks") << R"({"bg_playing":true})" << QJsonObject{{"speakers", QJsonArray{omar}}}
                                         << false;
    }
    void knowsWhenTheRoomsMusicPlays()
    {
        QFETCH(QString, bot);
        QFETCH(QJsonObject, floor);
        MusicWorld world(bot, 77, floor);
        QTEST(world.music.isPlaying(), "isPlaying");
        world.media().removeParticipant("music_bot_1");
        QVERIFY(!world.music.isPlaying());
    }

    // The user's own song comes from the same participant as the room's music, and can't be stopped without the
    // service.
    void theUsersSongIsNotTheRoomsMusic()
    {
        SongWorld world;
        const RoomMusic music(world.clock, world.api, world.room, world.library);
        // The bot has no metadata, so its track alone would count as the room's music. The user's
        // song must prevent that.
        world.media().addParticipant({.identity = "music_bot_1", .tracks = {{.sid = "T", .arrives = true}}});
        world.choose(0);
        world.isServiceAway = true;
        world.stage({});
        // Longer than the ten seconds that the room's music waits after the stage is empty. So it
        // is the song, which still plays because it couldn't be stopped, that keeps the music from
        // being shown.
        world.clock.advance(11s);
        QVERIFY(world.own().isPlaying());
        QVERIFY(!music.isPlaying());
        world.isServiceAway = false;
        world.clock.advance(5s);
        QVERIFY(!world.own().isPlaying());
        // The same track now counts as the room's music, since the song has ended and the wait is
        // long over.
        QVERIFY(music.isPlaying());
    }

    void musicWaitsAfterTheStage()
    {
        MusicWorld world(R"({"bg_playing":true})", 1001, {{"bgMusicEnabled", true}});
        // Changes the speakers only and keeps the setting for the music, both in the later replies
        // and in the room itself.
        const auto stage = [&](const QJsonArray &speakers) {
            world.replies["floor"].insert("speakers", speakers);
            world.room.floor()->applyFloorState(readFloorState(world.replies["floor"]));
        };
        stage({omar});
        QVERIFY(!world.music.isPlaying());
        stage({});
        world.clock.advance(9s);
        // Somebody speaks briefly in the tenth second, and the wait begins anew. Nine seconds
        // after that are not enough, although 18 have passed since the stage first fell empty; the
        // tenth brings the music back.
        stage({omar});
        stage({});
        world.clock.advance(9s);
        QVERIFY(!world.music.isPlaying());
        world.clock.advance(1s);
        QVERIFY(world.music.isPlaying());
        // The floor says itself that the music is on, so there is nothing to ask, although the
        // room's number is above 1000.
        QVERIFY(!world.calls.contains("get_room_music_status"));

        // While the room's music plays, no timer may run.
        world.clock.advance(1min);
        const int timers = world.clock.timers();
        // Without the bot there is no music that a timer could serve. If the number stays the
        // same, none ran for it before.
        world.media().removeParticipant("music_bot_1");
        world.clock.advance(1min);
        QCOMPARE(world.clock.timers(), timers);
    }

    void asksOnlyWhatTheStageDoesNotTell()
    {
        // The floor says nothing of the music. The bot is believed until the service has been
        // asked.
        MusicWorld world(R"({"bg_playing":true})", 1001, {});
        QVERIFY(world.music.isPlaying());
        world.clock.advance(2s);
        QVERIFY(!world.music.isPlaying());
        // From now on the floor tells it, and its word goes before the "off" that the status call
        // would still give.
        world.replies["floor"] = {{"bgMusicEnabled", true}};
        world.clock.advance(2s);
        QVERIFY(world.music.isPlaying());
        // Earlier requests were needed and are forgotten here. In the next ten seconds, none may
        // follow.
        world.calls.clear();
        world.clock.advance(10s);
        QVERIFY(!world.calls.contains("get_room_music_status"));
    }
};

QTEST_GUILESS_MAIN(SongsTest)
#include "test_songs.moc"
