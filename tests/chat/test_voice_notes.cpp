/*
 * Follows voice notes from the pieces that arrive, through recording and sending, to playback,
 * with a scripted recorder, scripted players and a clock that the tests move by hand. For received
 * notes, a test cuts a sound into messages, hands them in as a member's and looks at the rows of
 * the chat. For sent ones it opens the dialog, starts, lets time pass, stops, and then reads what
 * has gone out. Pieces leave one after another as the clock runs, so a test has to move it on
 * before it can expect the end of a note.
 */
#include "ChatWorld.h"
#include "base/Assets.h"
#include "chat/VoiceNotePlayer.h"
#include "chat/VoicePlayers.h"
#include "chat/VoiceRecording.h"
#include "support/Places.h"
#include "support/ScriptedVoice.h"
#include "support/Wait.h"

#include <QSignalSpy>

using namespace std::chrono_literals;

namespace {

// Adds a recorder and the recording to the chat. By default the user is registered; an empty grant
// makes a guest.
struct VoiceWorld : ChatWorld {
    explicit VoiceWorld(const QJsonObject &grant = registered) : ChatWorld(grant) {}

    // The messages in which a member's program sends a note.
    static QList<QJsonObject> pieces(qint64 id, const QJsonObject &first = {}, const QByteArray &sound = someSound,
                                     int total = 4)
    {
        const QString text = sound.toBase64();
        // One more than the rounded quotient, so that the pieces cover the whole text: 18
        // characters in 4 pieces give 18 / 4 + 1 = 5, hence 5, 5, 5 and 3. A text that is too
        // short leaves the last piece empty, as 8 characters do with 3, 3, 2 and 0, and such a
        // note would never get whole.
        const qsizetype length = text.size() / total + 1;
        QList<QJsonObject> pieces;
        for (int place = 0; place < total; ++place) {
            pieces << QJsonObject{{"type", "voice_chunk"},
                                  {"msgId", id},
                                  {"idx", place},
                                  {"total", total},
                                  {"data", text.mid(place * length, length)}};
        }
        // Duration and extra values travel with the first piece alone. The extras come after
        // "dur", so a test can also replace the duration.
        pieces[0].insert("dur", 4200);
        for (const QString &key : first.keys())
            pieces[0].insert(key, first[key]);
        return pieces;
    }

    // Holds the button for this time and lets go. The second afterwards gives the pieces time to
    // leave. The dialog has to be open already.
    void hold(Clock::Duration time)
    {
        recording.startVoiceRecording();
        world.clock.advance(time);
        recording.stopVoiceRecordingAndSend();
        world.clock.advance(1s);
    }

    // Opens the dialog for a note to the present conversation.
    void openDialog()
    {
        openers.open("voice_note");
        RoomWorld::settle();
    }

    // A row without a voice note gives an empty VoiceNote and no error, so tests that count notes
    // look at data.isValid() instead.
    static VoiceNote note(const ChatMessage &row) { return row.data.value<VoiceNote>(); }

    // Has to stay above the recording, which is given the recorder when it is made: members are
    // made in the order of their declaration and destroyed in reverse.
    ScriptedVoiceRecorder recorder;
    VoiceRecording recording{needs, world.room, chat, recorder};
};

} // namespace

// Each test makes its own world, so nothing is carried from one to the next and each can run
// alone.
class VoiceNotesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // Received

    void putsPiecesTogether_data()
    {
        QTest::addColumn<QList<QJsonObject>>("arriving");
        QTest::addColumn<bool>("isWhole");
        const QList<QJsonObject> all = VoiceWorld::pieces(50);
        // Takes the piece by value, so the changed copy leaves the list for the other rows as it
        // is.
        const auto with = [](QJsonObject piece, const QString &key, const QJsonValue &value) {
            piece.insert(key, value);
            return piece;
        };
        const QList<QJsonObject> inTwo = VoiceWorld::pieces(50, {}, someSound, 2);
        QTest::newRow("in order") << all << true;
        // The duration comes with the last arrival here and still has to reach the note.
        QTest::newRow("the first comes last") << QList{all[3], all[1], all[2], all[0]} << true;
        QTest::newRow("one comes twice") << QList{all[0], all[1], all[1], all[2], all[3]} << true;
        // Four messages arrive, but they fill three places out of four. Counting arrivals instead
        // of places would take this note for whole.
        QTest::newRow("one is missing") << QList{all[0], all[1], all[3], all[3]} << false;
        // With a total of 4 the places run from 0 to 3, so 4 is already outside.
        QTest::newRow("beyond the last") << QList{all[0], all[1], all[2], with(all[3], "idx", 4)} << false;
        QTest::newRow("before the first") << QList{with(all[0], "idx", -1), all[1], all[2], all[3]} << false;
        QTest::newRow("of another number") << QList{all[0], all[1], all[2], with(all[3], "msgId", 51)} << false;
        // The first piece speaks of four, the next two of two. Although these two would make a
        // whole note by themselves, nothing may be shown.
        QTest::newRow("the total changes") << QList{all[0], inTwo[0], inTwo[1]} << false;
        // Setting aside room for each of a billion announced pieces would use up the memory, so
        // such a total can't be taken at its word.
        QTest::newRow("far too many") << QList{with(all[0], "total", 1e9), with(all[1], "total", 1e9)} << false;
        QTest::newRow("without text") << QList{all[0], all[1], all[2], with(all[3], "data", "")} << false;
    }
    void putsPiecesTogether()
    {
        QFETCH(QList<QJsonObject>, arriving);
        QFETCH(bool, isWhole);
        VoiceWorld chat;
        for (const QJsonObject &piece : arriving)
            chat.receive(ali, piece);
        // A whole note is exactly one row, even when a piece came twice, and an unfinished one is
        // none.
        QCOMPARE(chat.rows().size(), int(isWhole));
        if (isWhole) {
            QCOMPARE(VoiceWorld::note(chat.rows()[0]).sound, someSound);
            QCOMPARE(VoiceWorld::note(chat.rows()[0]).durationMs, 4200);
        }
    }

    void keepsMembersApartAndForgetsWhatNeverGetsWhole()
    {
        VoiceWorld chat;
        // A collector of its own, apart from the chat, because the test wants to see how many
        // notes are still unfinished.
        VoicePieces pieces(chat.world.clock);
        const auto take = [&](const QString &sender, const QJsonObject &piece) {
            // take() gives the note with the piece that completes it and nothing before that.
            return pieces.take(RoomMessage{"voice_chunk", JsonRecord(piece), sender, {}}).has_value();
        };
        const QList<QJsonObject> note = VoiceWorld::pieces(7, {}, someSound, 2);
        QVERIFY(!take(ali, note[0]));
        QVERIFY(!take(alina, note[1])); // another member's piece with the same number
        // Ali's second piece completes his note. Alina's piece with the number 7 has neither
        // helped nor harmed, and is the one that stays unfinished.
        QVERIFY(take(ali, note[1]));
        QCOMPARE(pieces.unfinished(), 1);

        // Ali begins 1900 notes and sends a single piece of each, at changing places, so none gets
        // whole.
        for (int id = 100; id < 2000; ++id)
            take(ali, VoiceWorld::pieces(id)[id % 4]);
        // The limit holds for each sender by himself: Ali's flood is cut to mostUnfinished, and
        // Alina's one note is still there beside it.
        QCOMPARE(pieces.unfinished(), 1 + VoicePieces::mostUnfinished);
        chat.world.clock.advance(VoicePieces::patience);
        QCOMPARE(pieces.unfinished(), 0);
        // Her other half was forgotten when the patience ran out, so the first half alone
        // completes nothing.
        QVERIFY(!take(alina, note[0]));
    }

    void aPrivateNoteStaysPrivateWhateverComesFirst()
    {
        VoiceWorld chat;
        // "priv" stands in the first piece, which arrives last here. Until then nobody can know
        // that the note is private, so nothing of it may be shown earlier.
        const QList<QJsonObject> note = VoiceWorld::pieces(60, {{"priv", true}, {"ts", 1.759e12}});
        for (const int place : {2, 3, 1, 0})
            chat.receive(ali, note[place]);
        QVERIFY(chat.rows().isEmpty()); // of the public chat
        // Four pieces count as one unread message.
        QCOMPARE(chat.conversations().with(ali).unreadCount, 1);
        chat.conversations().openPrivateChat(ali);
        QCOMPARE(chat.rows().size(), 1);
        QCOMPARE(chat.rows()[0].timestampMs, 1'759'000'000'000);
    }

    void takesNothingThatTextsMayNotEither_data()
    {
        // Blocking and refusing concern private messages, ignoring and muting are tried with
        // public ones, so each row also says which way the note is sent.
        QTest::addColumn<std::function<void(VoiceWorld &)>>("prepare");
        QTest::addColumn<bool>("isPrivate");
        using Prepare = std::function<void(VoiceWorld &)>;
        QTest::newRow("blocked") << Prepare([](VoiceWorld &chat) { chat.privacy.togglePrivateChatBlock(ali); }) << true;
        QTest::newRow("refused") << Prepare([](VoiceWorld &chat) { chat.privacy.setRejectPrivateMessages(true); })
                                 << true;
        QTest::newRow("ignored") << Prepare([](VoiceWorld &chat) { chat.privacy.setUserIgnored(ali, true); }) << false;
        QTest::newRow("muted") << Prepare([](VoiceWorld &chat) {
            chat.world.media().receive({{"type", "floor_control"}, {"action", "MUTE_CHAT"}, {"target", ali}}, {},
                                       staff);
        }) << false;
    }
    void takesNothingThatTextsMayNotEither()
    {
        QFETCH(std::function<void(VoiceWorld &)>, prepare);
        QFETCH(bool, isPrivate);
        VoiceWorld chat;
        prepare(chat);
        for (const QJsonObject &piece : VoiceWorld::pieces(61, {{"priv", isPrivate}}))
            chat.receive(ali, piece);
        // The rows are those of the public chat. The second check makes sure that a refused
        // private note doesn't even leave an empty conversation behind.
        QVERIFY(chat.rows().isEmpty());
        QVERIFY(!chat.conversations().has(ali));
    }

    void takesTheFormInOneMessage_data()
    {
        QTest::addColumn<QByteArray>("sent");
        QTest::addColumn<bool>("isSound");
        QTest::newRow("plain") << someSound.toBase64() << true;
        // The prefix and the line break have to be taken off before decoding.
        QTest::newRow("as a data address") << "data:audio/mp4;base64,\n" + someSound.toBase64() << true;
        // This decodes well, but the result is a list that points to an address and not sound, so
        // it must not count as a note that can be played.
        QTest::newRow("a playlist") << QByteArray("#EXTM3U\nhttp://tavu.example/a.mp3").toBase64() << false;
        QTest::newRow("no Base64") << QByteArray("!!!") << false;
    }
    void takesTheFormInOneMessage()
    {
        QFETCH(QByteArray, sent);
        VoiceWorld chat;
        chat.receive(
            ali, {{"type", "voice"}, {"audioData", QString::fromLatin1(sent)}, {"messageId", 9}, {"private", false}});
        // A row appears in each case. What differs is whether it holds sound.
        QCOMPARE(chat.rows().size(), 1);
        QTEST(VoiceWorld::note(chat.rows()[0]).isSound(), "isSound");
    }

    // Sent

    void sendsInPieces()
    {
        VoiceWorld chat;
        // The start is taken from a real sound and the rest is filler. Base64 turns 3 bytes into 4
        // characters, so 12 + 14,988 = 15,000 bytes give the 20,000.
        chat.recorder.sound = someSound.left(12) + QByteArray(14'988, 'x'); // 20,000 characters
        chat.sayPrivately(ali, "hello");
        chat.conversations().openPrivateChat(ali);
        chat.openDialog();
        chat.recording.startVoiceRecording();
        QCOMPARE(chat.recorder.open, 1);
        chat.world.clock.advance(3s);
        QCOMPARE(chat.recording.elapsed(), "00:03");
        chat.conversations().closePrivateChat(); // the note is sent to the conversation in which he began it
        chat.openDialog();
        chat.recording.stopVoiceRecordingAndSend();
        QCOMPARE(chat.recorder.open, 0);
        // The first piece leaves at once, the second within 99 ms, and the third at 100 ms
        // together with the notice of success. Success must not be told while a piece is still
        // waiting.
        QCOMPARE(chat.world.sent("voice_chunk").size(), 1);
        chat.world.clock.advance(99ms);
        QCOMPARE(chat.world.sent("voice_chunk").size(), 2);
        QVERIFY(!chat.wasTold("voice.sent_success"));
        chat.world.clock.advance(1ms);
        QVERIFY(chat.wasTold("voice.sent_success"));

        const QList<QJsonObject> pieces = chat.world.sent("voice_chunk");
        QString text;
        QList<qsizetype> lengths;
        for (const QJsonObject &piece : pieces) {
            lengths << piece["data"].toString().size();
            text += piece["data"].toString();
        }
        // 8192 + 8192 + 3616 = 20,000, so full pieces go first and the rest comes last.
        QCOMPARE(lengths, QList<qsizetype>({8192, 8192, 3616}));
        QCOMPARE(QByteArray::fromBase64(text.toLatin1()), chat.recorder.sound);
        QCOMPARE(pieces[0]["dur"], 3000);
        QCOMPARE(pieces[0]["to"], ali);
        QVERIFY(pieces[0]["priv"].toBool() && !pieces[1].contains("priv"));
        QCOMPARE(chat.world.media().sent.last().message["type"], "voice_complete");
        // A single voice message without a receiver would let the whole room hear a private note,
        // so the closing message is checked as well as the pieces.
        for (const auto &sent : std::as_const(chat.world.media().sent)) {
            if (sent.message["type"].toString().startsWith("voice"))
                QCOMPARE(sent.to, QStringList(ali));
        }
        // The public chat is open at this moment and must not show the note. It appears once Ali's
        // conversation is opened.
        QVERIFY(chat.rows().isEmpty());
        chat.conversations().openPrivateChat(ali);
        QCOMPARE(VoiceWorld::note(chat.rows().last()).sound, chat.recorder.sound);
    }

    void endsAsItShould_data()
    {
        QTest::addColumn<int>("heldMs");
        QTest::addColumn<std::function<void(VoiceWorld &)>>("trouble");
        QTest::addColumn<QString>("told");
        using Trouble = std::function<void(VoiceWorld &)>;
        const Trouble none = [](VoiceWorld &) {};
        const auto refuses = [](Failure::Kind kind) {
            return Trouble([kind](VoiceWorld &chat) { chat.recorder.refusal = kind; });
        };
        // Half a second counts as a slip: nothing is sent and nothing is told. From 600 ms on it
        // is a note.
        QTest::newRow("a mere press") << 500 << none << "";
        QTest::newRow("a word") << 600 << none << "voice.sent_success";
        QTest::newRow("twelve seconds") << 12'000 << none << "voice.sent_success";
        QTest::newRow("no microphone") << 2000 << refuses(Failure::Sound) << "voice.microphone_silent";
        QTest::newRow("a busy one") << 2000 << refuses(Failure::Recording) << "voice.microphone_silent";
        QTest::newRow("not allowed") << 2000 << refuses(Failure::NotPermitted) << "voice.permission_required";
        QTest::newRow("pulled out") << 2000 << Trouble([](VoiceWorld &chat) { chat.recorder.isPluggedIn = false; })
                                    << "voice.microphone_silent";
        QTest::newRow("too large") << 2000
                                   << Trouble([](VoiceWorld &chat) { chat.recorder.trouble = Failure::FileTooLarge; })
                                   << "voice.message_too_large";
        QTest::newRow("muted") << 2000 << Trouble([](VoiceWorld &chat) {
            chat.world.media().receive({{"type", "floor_control"}, {"action", "MUTE_CHAT"}, {"target", layla}}, {},
                                       staff);
        }) << "error.muted_chat";
    }
    void endsAsItShould()
    {
        QFETCH(int, heldMs);
        QFETCH(std::function<void(VoiceWorld &)>, trouble);
        QFETCH(QString, told);
        VoiceWorld chat;
        chat.openDialog();
        trouble(chat);
        chat.recording.startVoiceRecording();
        chat.world.clock.advance(std::chrono::milliseconds(heldMs));
        chat.recording.stopVoiceRecordingAndSend();
        // An empty text means that no notice may appear at all. The row with 12,000 ms is left out
        // here and judged below by what was sent and by its duration.
        if (told.isEmpty())
            QVERIFY(!chat.notices.isVisible());
        else if (heldMs < 10'000)
            QVERIFY2(chat.wasTold(told), qPrintable(chat.notices.text()));
        chat.world.clock.advance(1s);
        const bool isSent = told == "voice.sent_success";
        QCOMPARE(chat.world.sent("voice_complete").size(), int(isSent));
        QCOMPARE(std::ranges::count_if(chat.rows(), [](const ChatMessage &row) { return row.data.isValid(); }),
                 int(isSent));
        // Recording ends after ten seconds even if the button is still held, so 12,000 ms give a
        // note of 10,000.
        if (isSent)
            QCOMPARE(VoiceWorld::note(chat.rows().last()).durationMs, std::min(heldMs, 10'000));
        // However it ended, the microphone has to be closed and the next note possible.
        QCOMPARE(chat.recording.state(), VoiceRecording::Idle);
        QCOMPARE(chat.recorder.open, 0);
    }

    void isntHeardOnTheStage_data()
    {
        using Act = std::function<void(VoiceWorld &)>;
        // Each row has three acts, before the dialog opens, during the recording and at its end,
        // and then the state that the microphone on the stage must return to.
        QTest::addColumn<Act>("before");
        QTest::addColumn<Act>("meanwhile");
        QTest::addColumn<Act>("end");
        QTest::addColumn<Floor::MicState>("afterwards");
        const Act none = [](VoiceWorld &) {};
        // The answer has to be scripted before she asks for the floor. A QVERIFY that fails in
        // here leaves the lambda alone, but the test still counts as failed.
        const Act talk = [](VoiceWorld &chat) {
            chat.world.replies["floor"] = {{"speakers", QJsonArray{layla}}, {"queue", QJsonArray()}};
            chat.world.room.floor()->requestOrToggleFloor();
            QVERIFY(chat.world.room.floor()->micEnabled());
        };
        const Act pause = [talk](VoiceWorld &chat) {
            talk(chat);
            chat.world.room.floor()->togglePauseMic();
        };
        const Act release = [](VoiceWorld &chat) { chat.recording.stopVoiceRecordingAndSend(); };
        const Act cancel = [](VoiceWorld &chat) { chat.recording.cancel(); };
        // The recording has ended by itself while the user still holds the button and may go on
        // talking. The stage has to stay closed until he lets go, and the dialog must not close
        // under his finger, so "sent" may not come yet.
        const auto speaksOn = [release](VoiceWorld &chat, Clock::Duration time) {
            const QSignalSpy closes(&chat.recording, &VoiceRecording::sent); // the dialog, and the button with it
            chat.world.clock.advance(time);
            QCOMPARE(closes.size(), 0);
            QCOMPARE(chat.recording.state(), VoiceRecording::Idle);
            QVERIFY(!chat.world.room.floor()->isMicOpen());
            release(chat);
        };
        const Act pullOut = [speaksOn](VoiceWorld &chat) {
            chat.recorder.isPluggedIn = false;
            speaksOn(chat, 100ms);
        };
        // Twelve seconds are beyond the limit of ten, so the recording stops while the button is
        // down.
        const Act speakTooLong = [speaksOn](VoiceWorld &chat) { speaksOn(chat, 12s); };
        QTest::newRow("sent") << talk << none << release << Floor::Open;
        QTest::newRow("cancelled") << talk << none << cancel << Floor::Open;
        QTest::newRow("failed") << talk << none << pullOut << Floor::Open;
        QTest::newRow("too long") << talk << none << speakTooLong << Floor::Open;
        // He had paused before the note, so its end must not open the microphone for him.
        QTest::newRow("paused by himself") << pause << none << release << Floor::Paused;
        // The turn is given during the recording. The microphone stays closed until the note has
        // ended and opens then.
        QTest::newRow("his turn comes meanwhile") << none << talk << release << Floor::Open;
    }
    void isntHeardOnTheStage()
    {
        QFETCH(std::function<void(VoiceWorld &)>, before);
        QFETCH(std::function<void(VoiceWorld &)>, meanwhile);
        QFETCH(std::function<void(VoiceWorld &)>, end);
        VoiceWorld chat;
        before(chat);
        chat.openDialog();
        chat.recording.startVoiceRecording();
        meanwhile(chat);
        chat.world.clock.advance(1s);
        QCOMPARE(chat.recording.state(), VoiceRecording::Recording);
        // This holds in all rows: while a note is recorded, the room doesn't hear it.
        QVERIFY(!chat.world.room.floor()->isMicOpen());
        end(chat);
        QTEST(chat.world.room.floor()->micState(), "afterwards");
    }

    // The connection is broken before the program notices it, so both notes are lost. The user deletes one of them.
    void comesAgainAfterASilentBreak()
    {
        VoiceWorld chat;
        chat.openDialog();
        // The program still believes that it is connected, so it takes both notes as sent.
        chat.world.isServiceAway = true;
        chat.hold(2s);
        chat.hold(3s);
        QVERIFY(chat.outgoing().deleteChatMessage(chat.rows().last()));
        const qint64 kept = chat.rows().last().id;
        chat.world.media().becomeReconnecting();
        chat.world.isServiceAway = false;
        // Cleared before the connection returns, so that what is counted afterwards is what was
        // sent again.
        chat.world.media().sent.clear();
        chat.world.media().becomeReconnected();
        const QList<QJsonObject> pieces = chat.world.sent("voice_chunk");
        // The deleted note doesn't come back. The one that was kept goes out under its old number,
        // by which the others can tell that it is the same.
        QCOMPARE(pieces.size(), 1);
        QCOMPARE(pieces[0]["msgId"].toInteger(), kept);
    }

    void isntSentWhereOneCantWriteAnyLonger()
    {
        VoiceWorld chat;
        chat.sayPrivately(ali, "hello");
        chat.conversations().openPrivateChat(ali);
        chat.openDialog();
        chat.recording.startVoiceRecording();
        chat.world.clock.advance(2s);
        chat.world.media().removeParticipant(ali);
        chat.recording.stopVoiceRecordingAndSend();
        // Longer than the program waits for Ali to return. After that the user has to be told, by
        // name, who didn't get the note.
        chat.world.clock.advance(2min);
        QVERIFY(chat.wasTold("chat.not_sent", {{"name", "Ali"}}));
        QVERIFY(chat.world.sent("voice_chunk").isEmpty());
        QCOMPARE(chat.recording.state(), VoiceRecording::Idle);
    }

    // What he has said isn't lost because of something that soon passes.
    void waitsUntilItCanBeSent_data()
    {
        using Event = std::function<void(VoiceWorld &)>;
        // One act causes the trouble while the note is being recorded, the other ends it after the
        // button was let go.
        QTest::addColumn<Event>("trouble");
        QTest::addColumn<Event>("end");
        QTest::newRow("his connection breaks")
            << Event([](VoiceWorld &chat) { chat.world.media().becomeReconnecting(); })
            << Event([](VoiceWorld &chat) { chat.world.media().becomeReconnected(); });
        // Here sending fails although no event has announced a break, so the failure itself has to
        // lead to another try.
        QTest::newRow("nobody has noticed yet")
            << Event([](VoiceWorld &chat) { chat.world.media().failure = Failure{.kind = Failure::Offline}; })
            << Event([](VoiceWorld &chat) { chat.world.media().failure.reset(); });
        QTest::newRow("Ali is away") << Event([](VoiceWorld &chat) {
            chat.world.media().removeParticipant(ali);
        }) << Event([](VoiceWorld &chat) { chat.world.media().addParticipant({.identity = ali, .name = "Ali"}); });
        // Five texts in a row use up what one may send at once. The second act does nothing, since
        // time alone has to help.
        QTest::newRow("he has just written much") << Event([](VoiceWorld &chat) {
            for (const char *text : {"1", "2", "3", "4", "5"}) {
                const OutgoingChat::Draft draft{.text = text};
                chat.world.flows.run([&chat, draft]() -> Task<> { co_await chat.outgoing().sendChatMessage(draft); });
            }
        }) << Event([](VoiceWorld &) {});
    }
    void waitsUntilItCanBeSent()
    {
        QFETCH(std::function<void(VoiceWorld &)>, trouble);
        QFETCH(std::function<void(VoiceWorld &)>, end);
        VoiceWorld chat;
        chat.sayPrivately(ali, "hello");
        chat.conversations().openPrivateChat(ali);
        chat.openDialog();
        chat.recording.startVoiceRecording();
        chat.world.clock.advance(2s);
        trouble(chat);
        chat.recording.stopVoiceRecordingAndSend();
        chat.world.clock.advance(1s);
        // After one second nothing may be complete yet, or the trouble would not have been one.
        // Within eight seconds after its end the note is sent, and exactly once.
        QCOMPARE(chat.world.sent("voice_complete").size(), 0);
        end(chat);
        chat.world.clock.advance(8s);
        QCOMPARE(chat.world.sent("voice_complete").size(), 1);
        QVERIFY(chat.rows().last().data.isValid());
        QCOMPARE(chat.recording.state(), VoiceRecording::Idle);
    }

    void guestsAreToldWhoMay()
    {
        VoiceWorld chat(QJsonObject{});
        chat.openDialog();
        QVERIFY(chat.wasTold("chat.more_option.registered_only"));
        QVERIFY(chat.dialogs.shown.isEmpty());
    }

    void endsWithTheRoom()
    {
        VoiceWorld chat;
        FloorState state;
        state.speakers = {layla}; // on the stage, where her microphone is paused meanwhile
        chat.world.room.floor()->applyFloorState(state);
        chat.openDialog();
        chat.recording.startVoiceRecording();
        chat.world.clock.advance(2s);
        // Leaving has to give the microphone back though nobody has let go of the button.
        // QTRY_COMPARE keeps trying while events are handled, because closing need not be finished
        // when the flow returns.
        chat.world.flows.run([&]() -> Task<> { co_await chat.world.room.leaveRoom(); });
        QTRY_COMPARE(chat.recorder.open, 0);
        QCOMPARE(chat.recording.state(), VoiceRecording::Idle);
    }

    // Played

    void playsWithTheFirstPress()
    {
        RoomWorld world;
        ScriptedAudioPlayers audio;
        // Nothing else is given the factory, so the notes below reach the scripted players through
        // this object alone. It has to live as long as they play.
        VoicePlayers players(world.ui, audio.factory());
        VoiceNotePlayer first, second;
        for (VoiceNotePlayer *each : {&first, &second})
            each->setProperty("note", QVariant::fromValue(VoiceNote{someSound, 7001}));
        QCOMPARE(first.duration(), "0:07");
        // A list of many notes costs no audio player until somebody presses one.
        QVERIFY(audio.made.isEmpty());

        first.toggleVoiceMessagePlayback();
        QVERIFY(first.isPlaying());
        QCOMPARE(audio.made[0]->file, someSound);
        first.seekAudioPlayer(0.5);
        // Half of 7001 ms is 3500.5, cut to 3500, and the label counts full seconds, hence "0:03".
        QCOMPARE(audio.made[0]->place, 3500);
        QCOMPARE(first.position(), "0:03");

        second.toggleVoiceMessagePlayback();
        QVERIFY(second.isPlaying());
        // Starting one note stops the other, so two are never heard together.
        QVERIFY(!first.isPlaying());
        QCOMPARE(audio.made.size(), 2);
        Q_EMIT audio.made[1]->failed(Failure::Sound);
        QCOMPARE(world.notices.text(), world.texts.text("voice.playback_failed"));

        // From now on no player can be made. The third note has to say so and return to rest, or
        // its button would seem to be preparing for ever.
        audio.refusal = Failure::Unreadable;
        VoiceNotePlayer third;
        third.toggleVoiceMessagePlayback();
        QCOMPARE(world.notices.text(), world.texts.text("voice.unknown_format"));
        QVERIFY(!third.isPreparing() && !third.isPlaying());
    }
};

// Playback is scripted and nothing is drawn, so an application without a window is enough here
// too.
QTEST_GUILESS_MAIN(VoiceNotesTest)
#include "test_voice_notes.moc"
