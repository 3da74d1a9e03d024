// Somebody plays a song of his own to the room, over the real media engine and the stand-in service, and all hear it.
#include "activities/RoomMusic.h"
#include "activities/SoundLibrary.h"
#include "base/Assets.h"
#include "platform/MediaSound.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"
#include "support/Tone.h"

#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

// The tests judge by ear: they take the sound that reaches a listener, measure its strength and
// pitch, and call it silence, low or high. The song consists of two tones, so what is heard also
// tells which half is playing. Pausing, seeking and leaving the stage or the room take effect with
// some delay, so the measurement is repeated until it fits or the waiting is given up.
enum Sound { Silence, Low, High };

struct Listener : LivePerson {
    Listener(DevService &service, MediaRooms rooms, const QString &account)
        : LivePerson(service, std::move(rooms), account)
    {
        room.addFeature(library);
    }

    bool comesToHear(Sound wanted)
    {
        return comes([&] { return hears() == wanted; });
    }

    // Returns what can be heard in a third of a second.
    Sound hears()
    {
        // At 10 milliseconds a frame this makes 0.33 seconds, the length from which the frequency
        // below is worked out.
        constexpr int frames = 33;
        double power = 0;
        int crossings = 0;
        qint16 before = 0;
        QElapsedTimer timer;
        timer.start();
        for (int frame = 1; frame <= frames; ++frame) {
            const MediaSound::Heard heard = room.session().connection().media()->sound()->hear();
            for (size_t place = 0; place < heard.size(); place += 2) {
                power += heard[place] * heard[place];
                // std::exchange returns the previous sample while it stores this one, so a change
                // of sign adds one, also across the border between two frames.
                crossings += (heard[place] < 0) != (std::exchange(before, heard[place]) < 0);
            }
            // The time is taken from the start and not from the last frame, so delays don't add
            // up. Events are handled meanwhile, so that the program goes on working while it is
            // listened to.
            while (timer.elapsed() < 10 * frame)
                QCoreApplication::processEvents(QEventLoop::AllEvents, 1);
        }
        // The power is a sum of squares, so the limit of 100 is squared too.
        if (power / (frames * MediaSound::samples) < 100 * 100)
            return Silence;
        // A tone crosses zero twice in a period. At 440 Hz, 0.33 seconds bring about 290
        // crossings, and 290 * 100 / 33 / 2 gives 439; at 880 Hz the result is about 878. The
        // limit of 660 lies halfway between the two tones.
        return crossings * 100 / frames / 2 < 660 ? Low : High;
    }

    ScriptedFilePicker files;
    SoundLibrary library{ui, api, session, files, room};
};

class LiveSongsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void allHearIt()
    {
        DevService service;
        LivePerson::setTalkTime(service, 3600);
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        Listener omar(service, engine.rooms(), "omar"), camille(service, engine.rooms(), "camille");
        QVERIFY(omar.enter("Omar") && camille.enter("Camille"));

        QTemporaryDir folder;
        omar.files.choice = folder.filePath("song.wav");
        // 120 seconds of each tone make a song of 240'000 milliseconds, low up to 120'000 and high
        // after it. So the jump to 125'000 below must change what is heard.
        writeTones(*omar.files.choice, 120, {440, 880});
        omar.openers.open("sound_library");
        QTRY_VERIFY(omar.library.isKnown());
        omar.dialogs.answers["TextDialog"] << QVariant("Two notes");
        omar.library.addSong();
        QTRY_COMPARE(omar.library.rows()->count(), 1);

        const auto play = [&] {
            omar.room.floor()->requestOrToggleFloor();
            QTRY_VERIFY(omar.library.canPlay());
            omar.library.rows()->choose(0, "play");
            QTRY_VERIFY(omar.library.ownSong()->isShown());
        };
        play();
        OwnSong &song = *omar.library.ownSong();
        QCOMPARE(song.duration(), 240'000);
        QVERIFY(omar.comesToHear(Low));
        QVERIFY(camille.comesToHear(Low));
        song.toggleUserSongPaused();
        QVERIFY(camille.comesToHear(Silence));
        QVERIFY(omar.comesToHear(Silence));
        song.toggleUserSongPaused();
        QVERIFY(camille.comesToHear(Low));
        // The seek is sent only after the resuming has been settled.
        QTRY_VERIFY(!song.isBusy());
        song.seekRoomSong(125'000);
        QVERIFY(camille.comesToHear(High));
        QVERIFY(omar.comesToHear(High));

        omar.room.floor()->requestOrToggleFloor(); // he leaves the stage
        QVERIFY(camille.comesToHear(Silence));
        QTRY_VERIFY(!song.isPlaying());

        // requestOrToggleFloor() also gives the floor back, so play() must not call it before he
        // has really left the stage.
        QTRY_VERIFY(!omar.room.floor()->isSelfSpeaker());
        play();
        QVERIFY(camille.comesToHear(Low));
        wait(omar.room.leaveRoom());
        QVERIFY(camille.comesToHear(Silence));
        QCOMPARE(service.problems(), QJsonArray());
    }

    void theRoomsOwnMusicMakesWay()
    {
        DevService service(QStringList{"--company"});
        const QJsonObject room{{"room_number", LivePerson::roomNumber}, {"is_premium", 1}, {"online_count", 0}};
        service.control("POST", "rooms", {{"rooms", QJsonArray{room}}});
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        Listener omar(service, engine.rooms(), "omar");
        // It refers to parts of omar, so it is declared after him and destroyed before him.
        const RoomMusic music(omar.clock, omar.api, omar.room, omar.library);
        QVERIFY(omar.enter("Omar"));
        QTRY_VERIFY(music.isPlaying());
        QVERIFY(omar.comesToHear(Low));
        // Taking the floor is enough to stop the room's music; no song is started here.
        omar.room.floor()->requestOrToggleFloor();
        QTRY_VERIFY(!music.isPlaying());
        QVERIFY(omar.comesToHear(Silence));
        QCOMPARE(service.problems(), QJsonArray());
    }
};

QTEST_GUILESS_MAIN(LiveSongsTest)
#include "test_live_songs.moc"
