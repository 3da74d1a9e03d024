// Somebody adds a song of his own and plays it to the room, as he does it on the screen.
#include "WalkFixture.h"
#include "support/Tone.h"

#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

// One long walk through the library: it fails to load, is empty, gets two songs, refuses to play
// without the microphone, plays, seeks, and loses a song again. Later steps rely on the songs and
// the microphone of the earlier ones.
class PlayingSongsTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void addsAndPlays_data()
    {
        QTest::addColumn<Look>("look");
        QTest::newRow("arabic") << Look{"ar"};
        QTest::newRow("arabic-dark-small") << Look{"ar", true, {800, 600}};
        QTest::newRow("english-dark") << Look{"en", true};
        QTest::newRow("french-small") << Look{"fr", false, {560, 500}};
    }
    void addsAndPlays()
    {
        QFETCH(Look, look);
        // A row deletes only one of its two songs. The next one expects an empty library, so each
        // begins with a reset service.
        m_service.control("POST", "reset");
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant({.identity = "music_bot_77", .metadata = R"({"bg_playing":true})"});
        walk.see(walk.text("room.music_playing"));
        walk.save("music");

        // Expects the loaded page at its end, which is why the first opening, made to fail, spells
        // out its clicks instead.
        const auto openLibrary = [&] {
            walk.click(walk.text("room.menu.tooltip"));
            walk.click(walk.text("room.menu.sound_library"));
            walk.see(walk.text("user_songs.play_solo_only"));
        };
        m_service.control("POST", "faults", {{"endpoint", "get_user_songs"}, {"status", 500}, {"times", 1}});
        walk.click(walk.text("room.menu.tooltip"));
        walk.click(walk.text("room.menu.sound_library"));
        walk.see(walk.text("user_songs.server_error"));
        walk.save("failure");
        walk.click(walk.text("common.retry"));
        walk.see(walk.text("user_songs.empty"));
        walk.save("empty");

        QTemporaryDir folder;
        const QString longName =
            "A long evening in the old café by the harbour, live, with all of the band and the whole choir";
        // 5 s must be shown as 00:05 and 65 s as 01:05, which covers the carry into minutes. The
        // file is written before the click, because the program reads whatever files.choice names.
        for (const auto &[name, seconds] : {std::pair(longName, 5u), std::pair(QString("يا مسهرني"), 65u)}) {
            walk.files.choice = folder.filePath(name + ".wav");
            writeTones(*walk.files.choice, seconds, {440});
            walk.click(walk.text("user_songs.add_file"));
            walk.see(walk.text("user_songs.song_title"));
            walk.save("title");
            walk.click(walk.text("user_songs.add"));
            walk.see(seconds == 5 ? "00:05" : "01:05");
        }
        walk.see(walk.text("user_songs.uploaded"));
        walk.save("songs");
        walk.clock.advance(4s);
        // He isn't on the microphone yet, so the song must be refused with the reason. The same
        // click works after he has asked for it below.
        walk.click(walk.text("user_songs.play"));
        walk.see(walk.text("user_songs.mic_required"));
        walk.save("refused");
        walk.clock.advance(3s);
        walk.press(Qt::Key_Escape);

        walk.click(walk.text("chat.mic.ask"));
        walk.see(walk.text("chat.mic.leave"));
        openLibrary();
        walk.click(walk.text("user_songs.play"));
        walk.see(walk.text("user_songs.playing"));
        walk.save("playing");
        walk.press(Qt::Key_Escape);
        // Only the song of 65 s can get this far, the one of 5 s would be over. Seeking forward
        // then adds ten seconds, from 00:12 to 00:22.
        walk.clock.advance(11100ms);
        walk.see("00:12");
        walk.save("bar");
        walk.click(walk.text("user_songs.seek_forward"));
        walk.see("00:22");
        walk.click(walk.text("user_songs.pause"));
        walk.see(walk.text("user_songs.play"));
        walk.save("paused");
        walk.click(walk.text("user_songs.stop"));
        walk.seeNoMore(walk.text("user_songs.tap_to_seek"));

        openLibrary();
        walk.click(walk.text("user_songs.delete"));
        walk.see(walk.text("user_songs.delete_title"));
        walk.save("delete");
        walk.click(walk.text("user_songs.delete"));
        // The song added last is the one that goes. The text must vanish from the list, not just
        // the dialog.
        walk.seeNoMore("يا مسهرني");
    }
};

QTEST_MAIN(PlayingSongsTest)
#include "test_playing_songs.moc"
