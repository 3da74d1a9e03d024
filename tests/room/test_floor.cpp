/*
 * Plays through how a user gets, keeps and loses his place on the stage, and checks when his
 * microphone is open. The tests build their own Stage, change what its service, media server,
 * devices and clock do, call Floor as the user would, and then compare state, notices and lists.
 * stage.speakers and stage.queue are what the service believes, stage.floor() is what the user's
 * side believes, and several tests make the two differ on purpose. Time passes through
 * stage.clock, so a change at the service often shows only after the next advance.
 */
#include "Stage.h"

#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

using Act = std::function<void(Stage &)>;

class FloorTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // QTest runs this once before the first test, so the folder is set before a Stage is built.
    void initTestCase() { assets::setFolder(places::assets()); }

    // The microphone's state after each event in each state. A microphone that its owner or staff have closed must not
    // open by itself.
    void table_data()
    {
        QTest::addColumn<Act>("begin");
        QTest::addColumn<Act>("event");
        QTest::addColumn<char>("expected");

        // The lambdas below capture this by value, because QTest keeps the rows and calls them
        // after this function has returned.
        const Act press = [](Stage &stage) { stage.floor().requestOrToggleFloor(); };
        // The order here is the order of the letters in each `expected` below. A new state needs
        // one more letter in every event, at the same position.
        const std::vector<std::pair<const char *, Act>> states{
            {"idle", [](Stage &) {}},
            {"queued",
             [=](Stage &stage) {
                 // Somebody else holds the stage already, so the press puts him into the queue
                 // instead of opening his microphone.
                 stage.speakers = {stage.other};
                 press(stage);
             }},
            {"open", press},
            {"paused",
             [=](Stage &stage) {
                 press(stage);
                 stage.floor().togglePauseMic();
             }},
            {"muted",
             [=](Stage &stage) {
                 press(stage);
                 stage.mute(true);
             }},
            // He has left, but the service doesn't know it yet.
            {"gone",
             [=](Stage &stage) {
                 // The second press meets a silent service: he is off the stage on his own side,
                 // while the service still lists him as a speaker. The state therefore counts as
                 // Idle, and only a new press may open the microphone again.
                 press(stage);
                 stage.isDown = true;
                 press(stage);
                 stage.isDown = false;
             }},
        };
        const struct {
            const char *name;
            Act act;
            const char *expected; // a letter for each of `states`: Idle, Queued, Open, Paused, Closed, Muted
        } events[]{
            {"button", press, "OIIOMO"},
            {"pause", [](Stage &stage) { stage.floor().togglePauseMic(); }, "IQPOMI"},
            {"next answer", [](Stage &stage) { stage.clock.advance(2s); }, "IQOPMI"},
            {"an old state that has him on the stage",
             [](Stage &stage) {
                 // The message names him as a speaker, yet no state may change through it: who is
                 // queued stays Q, and who has gone stays I.
                 QJsonObject state{{"type", "floor_state"}, {"speakers", QJsonArray{stage.self.identity}}};
                 stage.media().receive(state, "floor_state");
             },
             "IQOPMI"},
            {"staff give it", [](Stage &stage) { stage.put({stage.self.identity}, "GRANT_MIC"); }, "COOPMI"},
            {"a member pretends to give it",
             [](Stage &stage) {
                 // The sender is made known to the room first, so that the order is refused for
                 // who he is and not because he is a stranger. Compare the staff's row: there
                 // queued becomes O, here it stays Q.
                 stage.media().addParticipant({.identity = "user_3_77"});
                 stage.tell("GRANT_MIC", "user_3_77");
             },
             "IQOPMI"},
            {"staff take it", [](Stage &stage) { stage.put({}, "REVOKE_MIC"); }, "IIIIMI"},
            {"staff take it, and he clicks too late to leave",
             [=](Stage &stage) {
                 // When the place was taken a moment ago, the click was meant for leaving and must
                 // not become a new request, so queued, open and paused end as I. Who was idle
                 // lost nothing, so his click is an ordinary request and gives O.
                 stage.put({}, "REVOKE_MIC");
                 press(stage);
             },
             "OIIIMO"},
            {"staff mute him", [](Stage &stage) { stage.mute(true); }, "MMMMMM"},
            {"the media server closes it", [](Stage &stage) { stage.media().setMuted(MediaTrack::Microphone, true); },
             "IQCPMI"},
            {"the media server closes it, and the connection begins anew",
             [](Stage &stage) {
                 // The new connection must not undo what the media server did: open becomes C and
                 // stays so, although a new connection alone keeps it O.
                 stage.media().setMuted(MediaTrack::Microphone, true);
                 stage.connectAnew();
             },
             "IQCPMI"},
            {"staff unmute him", [](Stage &stage) { stage.mute(false); }, "IQOPII"},
            {"somebody speaks beside him, and leaves",
             [](Stage &stage) {
                 // Each 2s lets the user's side learn of the change. The other speaker coming and
                 // going must neither close an open microphone nor move up who is queued, since
                 // stage.other still holds the stage.
                 stage.speakers << "user_3_77";
                 stage.clock.advance(2s);
                 stage.speakers.removeAll("user_3_77");
                 stage.clock.advance(2s);
             },
             "IQOPMI"},
            {"connection breaks",
             [](Stage &stage) {
                 stage.media().becomeReconnecting();
                 stage.clock.advance(2s);
                 stage.media().becomeReconnected();
             },
             "IQOPMI"},
            {"connection begins anew", [](Stage &stage) { stage.connectAnew(); }, "IQOPMI"},
        };
        for (const auto &event : events) {
            for (size_t state = 0; state < states.size(); ++state) {
                // Every state meets every event. For example "queued, button" takes the second
                // letter of "OIIOMO" and expects I.
                QTest::addRow("%s, %s", states[state].first, event.name)
                    << states[state].second << event.act << event.expected[state];
            }
        }
    }
    void table()
    {
        QFETCH(Act, begin);
        QFETCH(Act, event);
        QFETCH(char, expected);
        Stage stage;
        begin(stage);
        event(stage);
        // The letter is the first one of the enum's key. Open and Opening both begin with O, so
        // the check of isHeard below is what tells them apart.
        QCOMPARE(*QMetaEnum::fromType<Floor::MicState>().valueToKey(stage.floor().micState()), expected);
        QCOMPARE(stage.isHeard(), expected == 'O');

        // Waiting opens it neither.
        stage.clock.advance(10s);
        QCOMPARE(stage.isHeard(), expected == 'O');

        // Somebody who may not speak must not keep the stage from others.
        if (expected == 'M')
            QVERIFY(!(stage.speakers + stage.queue).contains(stage.self.identity));
    }

    // Staff can give the stage to somebody who sits there with his window hidden.
    void whoIsCalledOpensHisMicrophoneHimself()
    {
        Stage stage;
        // He is on the stage now but has not pressed anything, so the grant shows only a notice.
        // His own press opens the microphone and takes the notice away.
        stage.put({stage.self.identity}, "GRANT_MIC");
        QVERIFY(!stage.isHeard());
        QCOMPARE(stage.notices.text(), stage.texts.text("error.called_to_stage"));
        stage.floor().requestOrToggleFloor();
        QVERIFY(stage.isHeard());
        QVERIFY(!stage.notices.isVisible()); // it tells him to do that
        stage.clock.advance(2min);
        QVERIFY(stage.isHeard());

        // The same call without a press: within the two minutes he loses the place. The first
        // Stage shows that this limit ends once he has opened his microphone.
        Stage absent;
        absent.put({absent.self.identity}, "GRANT_MIC");
        absent.clock.advance(2min);
        QCOMPARE(absent.speakers, QStringList()); // others want to speak, too
    }

    // On entering he gives back a place that he may have from before. Who has none can be refused for good.
    void seesTheStageAlthoughItRefusesHim()
    {
        Stage stage({"user_2_77"});
        stage.room.leaveRoom();
        // `others` copies the old handler before the new one replaces it. Without the copy,
        // requests other than the release would have nobody to answer them.
        stage.http.answer = [&, others = stage.http.answer](const HttpRequest &request) {
            const bool isRelease = QUrlQuery(request.address).queryItemValue("action") == "release";
            return isRelease ? ScriptedHttp::json({{"error", "not_on_stage"}}) : others(request);
        };
        // Entering sends the release, gets not_on_stage, and must go on to read the speakers all
        // the same.
        stage.enter({stage.ali});
        QCOMPARE(stage.floor().speakers(), QStringList("user_2_77"));
    }

    void canWithdrawWhileHeIsCalled()
    {
        Stage stage({"user_2_77"});
        stage.floor().requestOrToggleFloor();
        stage.media().answersPublish = false; // his microphone takes a moment to open
        stage.put({stage.self.identity}, "GRANT_MIC");
        // This press comes while the grant is still being carried out, so it has to withdraw him.
        // When the media server answers at last, the late success must not open the microphone,
        // and the empty list shows that his place went back.
        stage.floor().requestOrToggleFloor();
        stage.media().answersPublish = true;
        stage.clock.advance(10s);
        QVERIFY(!stage.isHeard());
        QCOMPARE(stage.speakers, QStringList());
    }

    void anOlderAnswerOpensNothing_data()
    {
        QTest::addColumn<bool>("isOnStage"); // otherwise he has only asked for it
        QTest::addColumn<Act>("close");
        const Act leave = [](Stage &stage) { stage.floor().releaseFloor(); };
        const Act revoke = [](Stage &stage) { stage.put({}, "REVOKE_MIC"); };
        // Here the service acts alone: its list is emptied and the news comes as a floor_state
        // message, without an order from staff.
        const Act takeOff = [](Stage &stage) {
            stage.speakers.clear();
            stage.media().receive({{"type", "floor_state"}, {"speakers", QJsonArray()}}, "floor_state");
        };
        QTest::newRow("he leaves") << true << leave;
        QTest::newRow("he leaves at once") << false << leave;
        QTest::newRow("staff take it") << true << revoke;
        QTest::newRow("staff take it at once") << false << revoke;
        QTest::newRow("the service takes it") << true << takeOff;
    }
    void anOlderAnswerOpensNothing()
    {
        QFETCH(bool, isOnStage);
        QFETCH(Act, close);
        Stage stage;
        if (isOnStage)
            stage.floor().requestOrToggleFloor();
        // From here on an answer is held back until arrival.set(). The held one is a regular look
        // at the stage when he is already on it, otherwise the answer to his request.
        const Eventual<> arrival = stage.http.arrival.emplace();
        if (isOnStage)
            stage.clock.advance(2s);
        else
            stage.floor().requestOrToggleFloor();
        // Later requests are answered at once again, so those made by close() overtake the one
        // that is held.
        stage.http.arrival.reset();
        QCOMPARE(stage.isHeard(), isOnStage);
        close(stage);
        // Now the held answer comes in, from a time when the place was still his. It must lose
        // against what happened since.
        arrival.set();
        QVERIFY(!stage.isHeard());
    }

    // The answer is lost and he is told that it failed. So the place that the service gave him must be given back.
    void givesBackWhatALostAnswerGranted()
    {
        Stage stage;
        stage.isDown = true;
        stage.floor().requestOrToggleFloor();
        QCOMPARE(stage.notices.text(), stage.texts.text("error.floor_request_failed"));
        // Plays the service that did grant the request although its answer never came. The next 2s
        // must find him on the list and take him off, not open his microphone.
        stage.speakers = QStringList(stage.self.identity);
        stage.isDown = false;
        stage.clock.advance(2s);
        QCOMPARE(stage.speakers, QStringList());
        QVERIFY(!stage.isHeard());
    }

    void asksAlsoWhileTheConnectionIsBroken()
    {
        Stage stage;
        stage.media().becomeReconnecting();
        // The request goes to the service and not through the media connection, so he gets the
        // place during the break. The microphone waits for the reconnect.
        stage.floor().requestOrToggleFloor();
        QVERIFY(stage.floor().isSelfSpeaker());
        QVERIFY(!stage.isHeard());
        stage.media().becomeReconnected();
        QVERIFY(stage.isHeard());
    }

    // The media server can remove his tracks without telling him, and later give him the right to speak again.
    void speaksAgainWhenTheRightIsBack()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        // He keeps his place but can't be heard, so the state falls back to Opening and the time
        // without sound begins to count.
        stage.letPublish(false);
        QCOMPARE(stage.floor().micState(), Floor::Opening);
        stage.clock.advance(11s);
        QCOMPARE(stage.notices.text(), stage.texts.text("error.mic_enable_failed"));
        QCOMPARE(stage.floor().micState(), Floor::Stuck);
        // 11s and 14s make the 25s after which he is asked why he is silent. The failure was told
        // earlier, but the attempts go on: once the right is back, the microphone opens and the
        // question closes by itself.
        stage.clock.advance(14s);
        QCOMPARE(stage.dialogs.open, QStringList("IdleMicDialog"));
        stage.letPublish(true);
        stage.clock.advance(4s);
        QVERIFY(stage.isHeard());
        QCOMPARE(stage.floor().micState(), Floor::Open);
        QVERIFY(stage.dialogs.open.isEmpty());
    }

    void saysOnlyThatHeIsHeardWhenHeIs()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        const auto isOpenInList = [&] { return stage.room.participants()->find(stage.self.identity)->micOpen; };
        QCOMPARE(stage.floor().micState(), Floor::Open);
        QVERIFY(isOpenInList());
        stage.media().becomeReconnecting();
        // During a break nobody hears him, so both his own state and his row in the list must say
        // so, though he still has his place.
        QCOMPARE(stage.floor().micState(), Floor::Opening);
        QVERIFY(!isOpenInList());
        stage.media().becomeReconnected();
        QCOMPARE(stage.floor().micState(), Floor::Open);
        QVERIFY(isOpenInList());
    }

    void tellsWhoLostHisPlaceWhileHeWasAway_data()
    {
        QTest::addColumn<QStringList>("speaking");
        QTest::addColumn<bool>("isLost");
        // `speaking` decides where his press takes him: with an empty stage he speaks at once,
        // with user_2_77 on it he is queued.
        QTest::newRow("on the stage") << QStringList() << true;
        QTest::newRow("in the queue") << QStringList("user_2_77") << true;
        QTest::newRow("it is still his") << QStringList() << false;
    }
    void tellsWhoLostHisPlaceWhileHeWasAway()
    {
        QFETCH(QStringList, speaking);
        QFETCH(bool, isLost);
        Stage stage(speaking);
        stage.floor().requestOrToggleFloor();
        stage.media().becomeReconnecting();
        if (isLost) {
            // Takes him off both lists and leaves the others as they were, without a message to
            // him.
            stage.speakers = speaking;
            stage.queue.clear();
        }
        stage.clock.advance(20s);
        QVERIFY(!stage.notices.isVisible()); // he is told when he is back
        stage.media().becomeReconnected();
        QCOMPARE(stage.notices.isVisible(), isLost);
        QCOMPARE(stage.isHeard(), !isLost);
        if (isLost)
            QCOMPARE(stage.notices.text(), stage.texts.text("error.floor_lost"));

        // He isn't told again, nor when he gives the place back himself.
        stage.notices.hide();
        // After a loss this press asks for a place anew. In the row where the place is still his
        // it gives the place up, and the release below finds nothing left to do. No notice may
        // follow in either case.
        stage.floor().requestOrToggleFloor();
        stage.media().becomeReconnecting();
        stage.floor().releaseFloor();
        stage.media().becomeReconnected();
        QVERIFY(!stage.notices.isVisible());
    }

    void isHeardAgainOnlyWhenThePlaceIsStillHis()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        stage.isDown = true;
        // A new connection alone doesn't open the microphone: the service must first confirm the
        // place. It is silent, so he stays at Opening until it answers again.
        stage.connectAnew();
        QVERIFY(!stage.isHeard());
        QCOMPARE(stage.floor().micState(), Floor::Opening);
        stage.isDown = false;
        stage.clock.advance(3s);
        QVERIFY(stage.isHeard());

        // The service may be silent for long. That isn't his fault, so he isn't asked why he is silent.
        stage.isDown = true;
        stage.connectAnew();
        stage.clock.advance(2min);
        QVERIFY(stage.dialogs.open.isEmpty());
        QVERIFY(!stage.isHeard());
        // His own press stands in for the confirmation, so he is heard although the service is
        // still down.
        stage.floor().requestOrToggleFloor(); // he doesn't want to wait
        QVERIFY(stage.isHeard());
        stage.isDown = false;
        stage.clock.advance(3s);

        // The old connection can also go on after a long break. A short one must not cut him off.
        for (const bool isLong : {false, true}) {
            stage.isDown = true;
            stage.media().becomeReconnecting();
            // After 5s he is heard at once, even with a silent service. After 20s the place may
            // have gone to somebody else, so he waits for an answer, which comes within 3s.
            stage.clock.advance(isLong ? 20s : 5s);
            stage.media().becomeReconnected();
            QCOMPARE(stage.isHeard(), !isLong);
            stage.isDown = false;
            stage.clock.advance(3s);
            QVERIFY(stage.isHeard());
        }
    }

    // Who opens his computer the next morning has forgotten that he was on the stage. The service may tell the time before
    // the break is noticed, or after it.
    void isNotHeardAfterTheComputerHasSlept_data()
    {
        QTest::addColumn<bool>(
            "hasSlept"); // otherwise only the service's clock was wrong, or only the connection broke
        QTest::addColumn<bool>("isBroken");
        QTest::addColumn<bool>("isToldLate");
        // A leap of the service's time and a break must come together to take him off the stage.
        // Either one alone leaves him heard, as the last two rows show.
        QTest::newRow("told first") << true << true << false;
        QTest::newRow("told later") << true << true << true;
        QTest::newRow("a clock was corrected") << true << false << false;
        QTest::newRow("a break") << false << true << false;
    }
    void isNotHeardAfterTheComputerHasSlept()
    {
        QFETCH(bool, hasSlept);
        QFETCH(bool, isBroken);
        QFETCH(bool, isToldLate);
        Stage stage;
        stage.floor().requestOrToggleFloor();
        QVERIFY(stage.isHeard());
        // The leap comes either before the first 6s or after the break. Both orders must end the
        // same, so the leap has to be remembered until the break and the break until the leap.
        if (hasSlept && !isToldLate)
            stage.sleep(8h);
        stage.clock.advance(6s);
        if (isBroken)
            stage.connectAnew();
        if (hasSlept && isToldLate)
            stage.sleep(8h);
        stage.clock.advance(6s);
        const bool isOff = hasSlept && isBroken;
        QCOMPARE(stage.isHeard(), !isOff);
        QCOMPARE(stage.speakers.isEmpty(), isOff);
        QCOMPARE(stage.notices.text() == stage.texts.text("error.floor_lost"), isOff);
    }

    void givesBackHisPlaceWhenHeLeavesTheRoom_data()
    {
        QTest::addColumn<QStringList>("speaking");
        QTest::addColumn<QString>("wayOut");
        QTest::newRow("on the stage") << QStringList() << "release";
        QTest::newRow("in the queue") << QStringList("user_2_77") << "cancel";
    }
    void givesBackHisPlaceWhenHeLeavesTheRoom()
    {
        QFETCH(QStringList, speaking);
        Stage stage(speaking);
        stage.floor().requestOrToggleFloor();
        stage.room.exitRoom();
        // Somebody on the stage has to send "release", somebody in the queue "cancel". The lists
        // afterwards hold the others alone.
        QTEST(stage.asked.last(), "wayOut");
        QCOMPARE(stage.speakers + stage.queue, speaking);
    }

    void waitsForTheRightToSpeak()
    {
        Stage stage;
        stage.media().change(stage.self.identity, [](MediaParticipant &self) { self.mayPublish = false; });
        // The refusal counts as a right that hasn't arrived yet: he stays at Opening and tries
        // again, so he is heard within a second of the refusal ending.
        stage.media().failure = Failure{.kind = Failure::Forbidden};
        stage.floor().requestOrToggleFloor();
        QCOMPARE(stage.floor().micState(), Floor::Opening);
        stage.clock.advance(1s);
        stage.media().failure.reset();
        stage.clock.advance(1s);
        QVERIFY(stage.isHeard());
        QCOMPARE(stage.player.played, QStringList("talk.mp3"));
        // The sound has played once on opening. The seconds count only while he is heard: 42 after
        // 42s, still 42 after a new connection, and still 42 when 5s pass with the microphone
        // closed.
        stage.clock.advance(42s);
        QCOMPARE(stage.floor().talkSeconds(), 42);
        stage.connectAnew();
        QCOMPARE(stage.floor().talkSeconds(), 42); // nobody has heard him meanwhile
        stage.floor().requestOrToggleFloor();
        stage.clock.advance(5s);
        QCOMPARE(stage.floor().talkSeconds(), 42); // the microphone is closed again
    }

    void leavesTheStageWhenTheMicrophoneNeverOpens()
    {
        Stage stage;
        stage.media().failure = Failure{.kind = Failure::RoomFailed};
        stage.floor().requestOrToggleFloor();
        // An impatient second press must not give away the place he has just got. After 8s the
        // failure has been told, and then a press does leave the stage.
        stage.floor().requestOrToggleFloor(); // pressing again while it opens changes nothing
        QVERIFY(stage.floor().isSelfSpeaker());
        stage.clock.advance(8s);
        QCOMPARE(stage.notices.text(), stage.texts.text("error.mic_enable_failed"));
        const ParticipantView *row = stage.room.participants()->find(stage.self.identity);
        // The row shows a speaker whose microphone isn't open, so the others can see that he holds
        // the stage without being heard.
        QVERIFY(row->micLive && !row->micOpen);
        stage.floor().requestOrToggleFloor();
        QCOMPARE(stage.speakers, QStringList());
        QCOMPARE(stage.player.played, QStringList());
    }

    void tellsWhoHasNoMicrophone()
    {
        Stage stage;
        stage.devices.plug(MediaDevice::AudioInput, {});
        // Without an input device he gets no place at all, since he would keep the stage from
        // others in silence.
        stage.floor().requestOrToggleFloor();
        QCOMPARE(stage.notices.text(), stage.texts.text("error.no_microphone"));
        QCOMPARE(stage.speakers, QStringList());
        QCOMPARE(stage.floor().micState(), Floor::Idle);
    }

    void tellsWhoIsHeardAgain()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        Q_EMIT stage.devices.microphoneFailed();
        QCOMPARE(stage.notices.text(), stage.texts.text("voice.microphone_silent"));
        // While he pauses, a working microphone doesn't mean that others hear him. The old notice
        // stays until he has resumed and the signal comes again.
        stage.floor().togglePauseMic();
        Q_EMIT stage.devices.microphoneHeard(); // but not by the others
        QCOMPARE(stage.notices.text(), stage.texts.text("voice.microphone_silent"));
        stage.floor().togglePauseMic();
        Q_EMIT stage.devices.microphoneHeard();
        QCOMPARE(stage.notices.text(), stage.texts.text("voice.microphone_heard"));
    }

    void tellsWhoIsMuted()
    {
        Stage stage;
        stage.mute(true);
        // The press is answered on his own side: he learns that he is muted, and no request goes
        // to the service.
        stage.floor().pressMicButton();
        QCOMPARE(stage.notices.text(), stage.texts.text("chat.mic.muted"));
        QVERIFY(!stage.asked.contains("request"));
    }

    // Somebody who is on the stage without being heard keeps others from speaking.
    void asksWhoIsNotHeard()
    {
        const auto beginSilent = [](Stage &stage) {
            stage.media().failure = Failure{.kind = Failure::RoomFailed};
            stage.floor().requestOrToggleFloor();
            // The limit is 25s without being heard: nothing is asked at 24s, and one second later
            // the dialog is open.
            stage.clock.advance(24s);
            QVERIFY(stage.dialogs.open.isEmpty());
            stage.clock.advance(1s);
            QCOMPARE(stage.dialogs.open, QStringList("IdleMicDialog"));
        };
        Stage patient;
        beginSilent(patient);
        patient.media().failure.reset();
        patient.clock.advance(5s);
        QVERIFY(patient.isHeard());
        QVERIFY(patient.dialogs.open.isEmpty());

        Stage unplugged;
        unplugged.floor().requestOrToggleFloor();
        QVERIFY(unplugged.isHeard());
        // He was heard before, so here the 25s count from the moment his device goes.
        unplugged.devices.plug(MediaDevice::AudioInput, {});
        unplugged.clock.advance(25s);
        QCOMPARE(unplugged.dialogs.open, QStringList("IdleMicDialog"));

        Stage hidden;
        beginSilent(hidden);
        // With the window hidden he can't answer, so the question closes and the 100s don't throw
        // him out. On his return the count starts from zero, and the dialog needs the full 25s
        // again.
        hidden.room.enterBackground();
        hidden.clock.advance(100s);
        QVERIFY(hidden.dialogs.open.isEmpty());
        QCOMPARE(hidden.room.connectionState(), RoomConnectionState::Connected);
        hidden.room.resumeForeground();
        hidden.clock.advance(25s);
        QCOMPARE(hidden.dialogs.open, QStringList("IdleMicDialog"));

        Stage absent;
        beginSilent(absent);
        // 25s until the question and 35s without an answer make 60s, after which he leaves the
        // room and is told why.
        absent.clock.advance(35s);
        absent.settle();
        QCOMPARE(absent.room.connectionState(), RoomConnectionState::Disconnected);
        QCOMPARE(absent.room.errorText(), absent.texts.text("error.mic_stuck_auto_exit"));
    }

    void usesTheChosenDevices()
    {
        Stage stage;
        // The stored id no longer exists, so the device is found by its name, ignoring case and
        // the spaces around it. The settings then take over the new id and the exact name.
        stage.settings.setPreferredAudioInput("old id", " HEADSET ");
        stage.devices.plug(MediaDevice::AudioInput, {{"mic", "Microphone"}, {"new id", "Headset"}});
        QCOMPARE(stage.devices.inputs.last(), "new id");
        QCOMPARE(stage.settings.preferredAudioInput(), (PreferredDevice{"new id", "Headset"}));
        stage.devices.plug(MediaDevice::AudioInput, {{"mic", "Microphone"}});
        QCOMPARE(stage.devices.inputs.last(), "");
        // Unplugging changes the device in use but not the choice, so the headset can be taken
        // again when it comes back.
        QCOMPARE(stage.settings.preferredAudioInput().id, "new id");
        QCOMPARE(stage.devices.room, stage.rooms.last());
    }
};

// The class with Q_OBJECT stands in a .cpp, so the code that moc makes for it has to be included
// below.
QTEST_GUILESS_MAIN(FloorTest)
#include "test_floor.moc"
