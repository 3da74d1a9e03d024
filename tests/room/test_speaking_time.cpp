/*
 * Runs the countdown of speaking time on a clock that the tests move by hand. They put a speaker
 * on a fresh Stage, feed in messages as if another participant had sent them, and compare the
 * seconds left, the reports sent and whether the microphone is still heard. Reports and orders
 * travel on two topics, so sent messages come in pairs, while a received pair has to count once.
 * Each expected number follows from the seconds advanced before it, so the steps of a test can't
 * change places.
 */
#include "Stage.h"

#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

class SpeakingTimeTest : public QObject
{
    Q_OBJECT

private:
    static int left(Stage &stage, const QString &identity)
    {
        return stage.room.speakingTime()->speakingSecondsLeft(identity);
    }

    // Sends one order over both topics with the same "ts", which makes the second copy
    // recognisable as a copy. The message is taken by value because target and stamp are added to
    // it.
    static void fromStaff(Stage &stage, QJsonObject message, const QString &target)
    {
        message.insert("target", target);
        message.insert("ts", ++ts);
        for (const char *topic : {"floor_control", "chat"})
            stage.media().receive(message, topic, stage.other);
    }
    // Raised before each order and not reset between tests, so two different orders never share a
    // stamp.
    static inline int ts = 0;

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void ownTimeRunsOut()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        QCOMPARE(left(stage, stage.self.identity), 120); // the time of a member
        stage.clock.advance(120s);
        QCOMPARE(left(stage, stage.self.identity), 0);
        // With 0 seconds left he is still heard; the microphone closes a second later.
        QVERIFY(stage.isHeard());
        QList<int> told;
        for (const QJsonObject &message : stage.sent("speaker_time"))
            told << message["timeRemaining"].toInt();
        QCOMPARE(told.mid(0, 4), (QList<int>{120, 120, 115, 115})); // each is sent on two topics
        // Reports are five seconds apart at first and one second apart at the end, so the last six
        // entries are the pairs for 2, 1 and 0.
        QCOMPARE(told.mid(told.size() - 6), (QList<int>{2, 2, 1, 1, 0, 0}));

        stage.clock.advance(1s);
        QVERIFY(!stage.isHeard());
        QCOMPARE(stage.speakers, QStringList());
        QCOMPARE(stage.sent("speaker_time_ended").size(), 2);
        QCOMPARE(stage.lines().mid(stage.lines().size() - 3),
                 (QStringList{"⏰ " + stage.texts.text("error.mic_time_warning_10"),
                              "⏰ " + stage.texts.text("error.mic_time_warning_5"),
                              "⏰ انتهى وقت التحدث"})); // the last one is in Arabic for everybody
    }

    // A second speaker ends the count, and the microphone stays open however long both are there.
    // Once he is alone again a full turn of 120 begins, of which two seconds at most are gone at
    // the check. If the old turn went on, no more than 70 would be left.
    void onlyWhoIsAloneHasALimit()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        stage.clock.advance(50s);
        stage.speakers << stage.other;
        stage.clock.advance(2s);
        // This 0 means that no turn is counted, not that the time is used up.
        QCOMPARE(left(stage, stage.self.identity), 0);
        stage.clock.advance(200s);
        QVERIFY(stage.isHeard());
        stage.speakers.removeAll(stage.other);
        stage.clock.advance(2s);
        QVERIFY(left(stage, stage.self.identity) >= 118);
    }

    // Who enters while somebody speaks can't know for how long, so the speaker's program tells him.
    void newcomersDontGuess()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        stage.room.speakingTime()->extendSpeakerTime(stage.self.identity, SpeakingTime::unlimited, "Omar");
        stage.media().sent.clear();
        stage.media().addParticipant({.identity = "user_99_77"});
        stage.clock.advance(1s);
        QCOMPARE(stage.sent("speaker_time").value(0)["timeRemaining"], SpeakingTime::unlimited);

        Stage newcomer;
        // A Stage starts inside the room. He leaves and comes back to find a speaker whose
        // microphone was on before he entered.
        newcomer.room.leaveRoom();
        newcomer.speakers = {newcomer.other};
        MediaParticipant speaker = newcomer.ali;
        speaker.tracks << MediaTrack{.sid = "TR_1", .source = MediaTrack::Microphone};
        newcomer.enter({speaker});
        newcomer.clock.advance(4s);
        // Four seconds without a report, and still no turn is assumed. The report below then
        // starts one with the speaker's own figure.
        QCOMPARE(newcomer.room.speakingTime()->speakingTurnIdentity(), "");
        const QJsonObject told{{"type", "speaker_time"}, {"timeRemaining", SpeakingTime::unlimited}};
        newcomer.media().receive(told, "floor_control", newcomer.other);
        QCOMPARE(left(newcomer, newcomer.other), SpeakingTime::unlimited);
    }

    // After the break he has as much time left as before, and not a new turn.
    void standsStillWhileTheConnectionIsBroken()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        stage.clock.advance(50s);
        stage.connectAnew();
        QVERIFY(stage.isHeard());
        QCOMPARE(left(stage, stage.self.identity), 70);
        QCOMPARE(stage.sent("speaker_time").value(0)["timeRemaining"],
                 70); // the others have counted on
        stage.clock.advance(10s);
        QCOMPARE(left(stage, stage.self.identity), 60);
    }

    void othersDontHoldItUp()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        // Twenty times 900 ms are 18 seconds, and 120 - 18 = 102. The gaps are shorter than a
        // second, so a count that started its second anew with each report would never move, and
        // one that believed the reports would show 50 or less.
        for (int report = 0; report < 20; ++report) {
            stage.media().receive({{"type", "speaker_time"}, {"timeRemaining", 50}}, "chat", stage.other);
            stage.clock.advance(900ms);
        }
        QCOMPARE(left(stage, stage.self.identity), 102);
    }

    // Each message of staff arrives twice, and must count once.
    void staffGiveMoreTime()
    {
        Stage stage;
        stage.floor().requestOrToggleFloor();
        stage.clock.advance(100s);
        fromStaff(stage, {{"type", "extend_speaker_time"}}, stage.self.identity);
        // 20 seconds were left, and an order without "additionalTime" adds 60. Counting both
        // copies would give 140.
        QCOMPARE(left(stage, stage.self.identity), 80);
        const QVariantMap values{{"seconds", "60"}, {"target", "Layla"}, {"admin", "Ali"}};
        QCOMPARE(stage.lines(), QStringList(stage.texts.text("error.time_renewed", values)));

        fromStaff(stage, {{"type", "extend_speaker_time"}, {"additionalTime", -1}}, stage.self.identity); // no limit
        stage.clock.advance(1000s);
        QVERIFY(stage.isHeard());
        QCOMPARE(stage.sent("speaker_time").last()["timeRemaining"], -1);

        // A renewal sets the time instead of adding to it, so it also ends the state without a
        // limit.
        fromStaff(stage, {{"type", "renew_speaker_time"}, {"newTime", 30}}, stage.self.identity);
        QCOMPARE(left(stage, stage.self.identity), 30);
        constexpr int most = std::numeric_limits<int>::max();
        // 30 plus the largest int doesn't fit into an int, so the sum has to stop at the largest
        // value and not wrap round to a negative one.
        fromStaff(stage, {{"type", "extend_speaker_time"}, {"additionalTime", most}}, stage.self.identity);
        QCOMPARE(left(stage, stage.self.identity), most);

        fromStaff(stage, {{"type", "renew_speaker_time"}, {"newTime", 30}}, stage.self.identity);
        fromStaff(stage, {{"type", "extend_speaker_time"}, {"additionalTime", -31}}, stage.self.identity);
        QCOMPARE(left(stage, stage.self.identity), 0); // -1 would mean that he has no limit
        stage.clock.advance(31s);
        QVERIFY(!stage.isHeard());
    }

    // The user's own count for somebody else starts when that microphone arrives: 300 - 10 = 290.
    // A report from the speaker replaces it, so three seconds later 20 - 3 = 17 are left and not
    // 287.
    void countsForAnotherSpeaker()
    {
        Stage stage({"user_2_77"});
        SpeakingTime &time = *stage.room.speakingTime();
        stage.media().addTrack(stage.other, {.sid = "TR_1", .source = MediaTrack::Microphone, .arrives = true});
        QCOMPARE(time.speakingTurnIdentity(), stage.other);
        QCOMPARE(time.speakingTurnSecondsLeft(), 300); // the time of staff
        stage.clock.advance(10s);
        QCOMPARE(time.speakingTurnSecondsLeft(), 290);

        const QJsonObject report{{"type", "speaker_time"}, {"timeRemaining", 20}};
        stage.media().receive(report, "floor_control", stage.other);
        stage.clock.advance(3s);
        QCOMPARE(time.speakingTurnSecondsLeft(), 17);
        stage.speakers.clear();
        stage.clock.advance(2s);
        QCOMPARE(time.speakingTurnIdentity(), "");
    }

    // The second change comes at 2 s. At 4 s its text still stands, although three seconds counted
    // from the first change are over by then, and at 5 s it is gone. So each change has to start
    // the time of its notice anew.
    void showsTheTalkMode()
    {
        Stage stage;
        const auto notice = [&] { return stage.room.speakingTime()->talkModeNotice(); };
        stage.media().receive({{"type", "talk_mode_change"}}, {}, stage.other);
        stage.clock.advance(2s);
        stage.media().receive({{"type", "talk_mode_change"}, {"is_shared", false}}, {}, stage.other);
        stage.clock.advance(2s);
        QCOMPARE(notice(), stage.texts.text("error.talk_mode_individual"));
        stage.clock.advance(1s);
        QCOMPARE(notice(), "");
    }
};

QTEST_GUILESS_MAIN(SpeakingTimeTest)
#include "test_speaking_time.moc"
