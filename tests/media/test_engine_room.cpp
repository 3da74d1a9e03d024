// The real media engine against the stand-in media server.
#include "base/Roles.h"
#include "platform/MediaSound.h"
#include "platform/media/MediaEngine.h"
#include "support/DevService.h"
#include "support/Places.h"
#include "support/Wait.h"

#include <QElapsedTimer>
#include <QImage>
#include <QJsonArray>
#include <QJsonDocument>
#include <QTcpServer>
#include <QTest>
#include <QVideoFrame>

#include <numeric>
#include <random>

using namespace std::chrono_literals;

namespace {

constexpr int roomNumber = 5;

// What the stand-in service is told when something shall happen to this member of the room, or to the room.
QJsonObject of(const QString &identity, QJsonObject more = {})
{
    // The number is always added, so an order can't reach another room by mistake.
    more["room_number"] = roomNumber;
    // Without an identity the order is meant for the room itself, as with "media/close".
    if (!identity.isEmpty())
        more["identity"] = identity;
    return more;
}

// Runs something that is expected to throw and returns its failure. If nothing is thrown, the
// returned kind is Other and the status 0, so a comparison in the test fails instead of passing
// unnoticed. Exceptions of other types go through.
Failure failureOf(const std::function<void()> &act)
{
    try {
        act();
    } catch (const FailureError &error) {
        return error.failure;
    }
    return {Failure::Other, 0, {}, "nothing failed"};
}

// Somebody's voice, 10 ms at a time.
class Speech
{
public:
    // A fixed seed gives the same voice in each run.
    explicit Speech(uint seed) : m_chance(seed) {}

    MediaSound::Spoken next()
    {
        MediaSound::Spoken frame;
        // The level changes every 15 frames: 150 ms quiet, then 300 ms loud, and so on. Step 14
        // gives 0 and is quiet, steps 15 to 44 give 1 or 2 and are loud.
        const double loudness = m_step++ / 15 % 3 ? 6000 : 300; // syllables
        // Each sample keeps nine tenths of the one before, which dampens the high tones of the
        // noise. It also keeps the spread at about 1,400 when loud, far from the limits of 16
        // bits.
        for (qint16 &sample : frame)
            sample = qint16(m_voice = 0.9 * m_voice + loudness * 0.1 * std::normal_distribution()(m_chance));
        return frame;
    }

private:
    std::mt19937 m_chance;
    double m_voice = 0;
    int m_step = 0;
};

// Collects a room's signals as words: "Reconnecting", "+ali" (he has come), "-ali" (he has left).
class Reports : public QObject
{
public:
    // The connections have this object as their context, so they end with it, and a room may
    // outlive its reports.
    explicit Reports(MediaRoom &room)
    {
        connect(&room, &MediaRoom::stateChanged, this,
                [&room, this] { words << QVariant::fromValue(room.state()).toString(); });
        connect(&room, &MediaRoom::ended, this,
                [this](MediaRoom::End reason) { words << QVariant::fromValue(reason).toString(); });
        connect(&room, &MediaRoom::participantJoined, this, [this](auto &who) { words << "+" + who.identity; });
        connect(&room, &MediaRoom::participantLeft, this, [this](auto &who) { words << "-" + who.identity; });
        // Empty parts leave their separators: a message without a topic reads "/layla:hi", one
        // from the service without a sender "floor_state/:" and its text.
        connect(&room, &MediaRoom::messageReceived, this, [this](const MediaMessage &message) {
            words << message.topic + "/" + message.sender + ":" + message.payload;
        });
    }

    QStringList words;
};

} // namespace

// The tests share one service and one engine, but each has its own members, who enter through
// enter() and are gone after cleanup(). Two slow cases are begun in initTestCase(), go on beside
// all the others, and are only looked at in the last two tests.
class EngineRoomTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        // Gives each room of the running test a frame of silence. The rooms of the two slow cases
        // aren't in this list, and a room may have no sound yet.
        connect(&m_microphones, &QTimer::timeout, this, [this] {
            for (const auto &room : m_rooms)
                if (room->sound())
                    room->sound()->speak({});
        });

        // A server that never comes back. The program takes half a minute to give it up, so this begins before the
        // other tests.
        DevService doomed;
        // The token has to be fetched while this server still lives.
        const QString permit = doomed.control("POST", "media/token", of("lost"))["token"].toString();
        m_lost = m_engine->rooms()();
        wait(m_lost->join(addressOf(doomed.origin()), permit));
        // Listens before the crash, so that the first word isn't missed.
        m_toLost = std::make_unique<Reports>(*m_lost);
        doomed.crash();

        // A server that accepts the connection, but never answers.
        m_silent.listen(QHostAddress::LocalHost);
        // The flow belongs to m_flows and goes on after this function has returned. That is why
        // its result is put into a member.
        m_flows.run([this]() -> Task<> {
            const auto room = m_engine->rooms()();
            const QUrl address(QString("ws://127.0.0.1:%1").arg(m_silent.serverPort()));
            try {
                co_await room->join(address, "x");
            } catch (const FailureError &error) {
                m_silence = error.failure;
            }
        });
    }

    // Runs from the start of each test. Tests that send sound of their own stop it, as silence
    // would otherwise get between their frames.
    void init() { m_microphones.start(10ms); }

    void cleanup()
    {
        // The timer goes over m_rooms, so it stops before they are destroyed. They go before the
        // reset, so that none of them takes it for a broken connection.
        m_microphones.stop();
        m_rooms.clear();
        m_service.control("POST", "reset");
    }

    void membersSeeEachOtherAndTalk()
    {
        // Layla is there first. She therefore gets a signal when Omar comes, while he finds her in
        // the room as soon as he has entered.
        MediaRoom &layla = enter("layla", {{"name", "ليلى"}, {"metadata", QJsonObject{{"tp", roles::member}}}});
        Reports toLayla(layla);
        QCOMPARE(layla.self().name, "ليلى");
        QVERIFY(qAbs(layla.self().joinedAt.secsTo(QDateTime::currentDateTime())) < 5);

        MediaRoom &omar = enter("omar");
        Reports toOmar(omar);
        QCOMPARE(omar.others().value(0)->metadata, R"({"tp":1})");
        QTRY_COMPARE(toLayla.words, QStringList{"+omar"});

        wait(omar.send("hello", "chat"));
        // Must not reach Layla. The exact list below would never match if it did, as the service's
        // message is sent after it.
        wait(omar.send("not for you", "chat", {"nobody"}));
        // Isn't waited for, and may be lost or overtaken by others, so only its presence is
        // checked later.
        layla.send("hi", {}, {"omar"}, MediaMessage::Lossy);
        m_service.control("POST", "media/say",
                          of({}, {{"message", QJsonObject{{"type", "x"}}}, {"topic", "floor_state"}}));
        QTRY_COMPARE(toLayla.words, (QStringList{"+omar", "chat/omar:hello", R"(floor_state/:{"type":"x"})"}));
        QTRY_VERIFY(toOmar.words.contains("/layla:hi"));

        // Both changes come with one order: Omar sees the new metadata, and Layla herself learns
        // that she may no longer publish.
        m_service.control("POST", "media/change",
                          of("layla", {{"metadata", QJsonObject{{"tp", roles::admin}}}, {"can_publish", false}}));
        QTRY_COMPARE(omar.find("layla")->metadata, R"({"tp":2})");
        QTRY_VERIFY(!layla.self().mayPublish);
        wait(omar.leave());
        QTRY_VERIFY(toLayla.words.endsWith("-omar"));
    }

    void aBrokenConnectionIsTakenUpAgain_data()
    {
        QTest::addColumn<QString>("fault");
        QTest::addColumn<QJsonObject>("how");
        QTest::newRow("it goes on") << "media/cut" << QJsonObject();
        QTest::newRow("it begins anew") << "media/restart" << QJsonObject();
        QTest::newRow("it may not go on") << "media/cut" << QJsonObject{{"resumable", false}};
    }
    void aBrokenConnectionIsTakenUpAgain()
    {
        QFETCH(QString, fault);
        QFETCH(QJsonObject, how);
        MediaRoom &layla = enter("layla");
        MediaRoom &omar = enter("omar");
        // Is false as well when Omar doesn't see her at all, so the last check would also notice
        // that she was removed.
        const auto seesMute = [&] {
            const MediaParticipant *seen = omar.find("layla");
            return seen && seen->tracks.value(0).muted;
        };
        // She is put out while Layla is away, so Layla has to learn of it after she is back.
        enter("leaves");
        // Changed only after she has entered, so that the new connection has to bring the present
        // value and not the one she came with.
        m_service.control("POST", "media/change", of("layla", {{"metadata", QJsonObject{{"tp", roles::admin}}}}));
        wait(layla.publish(MediaTrack::Microphone));
        layla.setMuted(MediaTrack::Microphone, true);
        QTRY_COMPARE(layla.self().metadata, R"({"tp":2})");
        QTRY_VERIFY(seesMute());
        QTRY_VERIFY(layla.find("leaves"));
        QTRY_VERIFY(layla.isKnown());
        Reports reports(layla);
        bool isKnown = false; // whether the others know her already when she is connected again
        // Runs at each change of state, so what remains is the value at the last one, when she was
        // connected again.
        connect(&layla, &MediaRoom::stateChanged, &reports, [&] { isKnown = layla.isKnown(); });

        breakConnection(fault, how);
        QTRY_COMPARE(layla.state(), MediaRoom::Reconnecting);
        // The new connection is held up by breakConnection(), so this falls into the time when she
        // hears nothing.
        m_service.control("POST", "media/remove", of("leaves"));
        QTRY_COMPARE(layla.state(), MediaRoom::Connected);
        QTRY_VERIFY(reports.words.contains("-leaves")); // at once, or a little later
        // Its place among the words isn't fixed. What remains must be just the two states: Omar,
        // who stayed all the time, must not seem to have gone and come.
        reports.words.removeOne("-leaves");
        QCOMPARE(reports.words, (QStringList{"Reconnecting", "Connected"}));
        // Only a connection that goes on still knows the others at once. In the other two cases
        // she enters anew and is told who is there a little later.
        QCOMPARE(isKnown, QTest::currentDataTag() == QByteArray("it goes on"));
        QTRY_VERIFY(layla.isKnown());
        QCOMPARE(layla.others().size(), 1);
        QCOMPARE(layla.self().metadata, R"({"tp":2})");
        wait(layla.send("back", "chat"));

        // What was muted stays so, for the others too.
        QTRY_COMPARE(layla.self().tracks.size(), 1);
        QVERIFY(layla.self().tracks.first().muted);
        QTRY_VERIFY(seesMute());
        QTest::qWait(300);
        QVERIFY(seesMute()); // the late news that her old connection has ended doesn't remove her
    }

    void theServerClosesAMicrophoneButDoesNotOpenIt()
    {
        MediaRoom &layla = enter("layla");
        MediaRoom &omar = enter("omar");
        // The order of the server, as opposed to Layla's own setMuted().
        const auto mute = [&](bool muted) {
            m_service.control("POST", "media/mute", of("layla", {{"source", "microphone"}, {"muted", muted}}));
        };
        // Tells 1 for open and 0 for closed, but only if Omar and Layla agree. While the news is
        // on its way to one of them it is -1, so the waiting goes on.
        const auto isOpen = [&] {
            const MediaParticipant *seen = omar.find("layla");
            const bool toOmar = seen && seen->hasOpen(MediaTrack::Microphone);
            return toOmar == layla.self().hasOpen(MediaTrack::Microphone) ? int(toOmar) : -1;
        };
        wait(layla.publish(MediaTrack::Microphone));
        QTRY_COMPARE(isOpen(), 1);
        mute(true);
        QTRY_COMPARE(isOpen(), 0);
        // What the server closed has to stay closed even though the connection begins anew.
        breakConnection("media/restart");
        QTRY_COMPARE(layla.state(), MediaRoom::Reconnecting);
        QTRY_COMPARE(layla.state(), MediaRoom::Connected);
        QTRY_COMPARE(isOpen(), 0);
        // Only she herself opens it again.
        layla.setMuted(MediaTrack::Microphone, false);
        QTRY_COMPARE(isOpen(), 1);
        layla.setMuted(MediaTrack::Microphone, true);
        QTRY_COMPARE(isOpen(), 0);
        mute(false);
        // The microphone is closed already, so the check alone would pass before the order has
        // arrived. The wait gives a wrong reaction time to show.
        QTest::qWait(100);
        QTRY_COMPARE(isOpen(), 0);
    }

    void theServerEndsAStayAndSaysWhy()
    {
        MediaRoom &removed = enter("removed");
        MediaRoom &replaced = enter("replaced");
        MediaRoom &last = enter("last");
        Reports toRemoved(removed), toReplaced(replaced), toLast(last);
        endStay(removed, "media/remove", of("removed"), [&] { return toRemoved.words.endsWith("Removed"); });
        // Somebody enters with an identity that is already in the room, and one of the two has to
        // go. Usually it is the first. If his connection closes before he is told why, he comes
        // back and puts out the second, so either may be told.
        Reports toReplacing(enter("replaced"));
        QTRY_VERIFY(toReplaced.words.endsWith("JoinedElsewhere") || toReplacing.words.endsWith("JoinedElsewhere"));
        // The order names nobody, so it ends the stay of all who are still there.
        endStay(last, "media/close", of({}), [&] { return toLast.words.endsWith("RoomClosed"); });
        QCOMPARE(last.state(), MediaRoom::Disconnected);
    }

    void aJoinThatFailsSaysWhy()
    {
        const QUrl address = addressOf(m_service.origin());
        const auto refused = failureOf([&] { wait(m_engine->rooms()()->join(address, "eyJhbGciOi.J9.wrong")); });
        QCOMPARE(refused.status, 401);
        // A token lets its bearer in, so no part of it may appear in a message that could be shown
        // or logged.
        QVERIFY(!refused.message.contains("wrong"));
        const auto closed = failureOf([&] { wait(m_engine->rooms()()->join(QUrl("ws://127.0.0.1:9"), "x")); });
        QCOMPARE(closed.kind, Failure::Unavailable); // the network is there
        // The engine can be created without its files. It is the join that fails, with a code of
        // its own.
        MediaEngine absent("/nowhere", m_clock);
        QCOMPARE(failureOf([&] { wait(absent.rooms()()->join(address, "x")); }).code, "media_engine");
    }

    void aJoinThatIsGivenUpLeavesNothingBehind()
    {
        // The server is silent for longer than a user would wait.
        m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"swallow", "silent"}, {"times", 1}});
        const auto silent = m_engine->rooms()();
        // The fault is set for one connection only, so it must be in place before this join
        // begins.
        auto join = silent->join(addressOf(m_service.origin()), token("silent"));
        // The join is moved in, so nobody else holds it when the time is up, and it ends there.
        QVERIFY(!wait(within(m_clock, 300ms, std::move(join))));
        QCOMPARE(silent->state(), MediaRoom::Disconnected);

        // When somebody leaves while the server is letting him in, he must not be in the room afterwards.
        m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"delay_ms", 200}, {"times", 1}});
        const auto room = m_engine->rooms()();
        Scope scope;
        std::optional<Failure> failure;
        scope.run([&]() -> Task<> {
            try {
                co_await room->join(addressOf(m_service.origin()), token("hasty"));
            } catch (const FailureError &error) {
                failure = error.failure;
            }
        });
        // Called while the join still waits for the delayed answer.
        const auto left = room->leave();
        // Read without waiting: leave() has to end the pending join at once, before its own work
        // with the server is done.
        QCOMPARE(failure->kind, Failure::RoomDisconnected);
        wait(left);
        // Asks the server, as the room's own state wouldn't tell whether he was let in after all.
        QTRY_VERIFY(m_service.control("POST", "media/people", of({}))["people"].toArray().isEmpty());
    }

    // Otherwise the server may hear of the given-up attempt last, and put out whoever has entered since.
    void whoTriesAgainWaitsForTheEndOfHisLastAttempt()
    {
        m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"delay_ms", 500}, {"times", 1}});
        const auto first = m_engine->rooms()();
        auto join = first->join(addressOf(m_service.origin()), token("layla"));
        QVERIFY(!wait(within(m_clock, 100ms, std::move(join))));
        // Is set when the given-up attempt has really ended. The server's answer takes 500 ms and
        // only 100 have passed, so that can't be yet.
        const Eventual<> ended = first->leave();
        QVERIFY(!ended.isSet());
        // This is another room object with the same identity. Its join has to wait for the end of
        // the first, which is therefore set when she is in.
        enter("layla");
        QVERIFY(ended.isSet());
    }

    void soundCrossesWithoutItsEcho()
    {
        MediaRoom &layla = enter("layla");
        MediaRoom &omar = enter("omar");
        wait(layla.publish(MediaTrack::Microphone));
        wait(omar.publish(MediaTrack::Microphone));
        // Sound that is sent before both tracks arrive would be lost and spoil the measurement.
        QTRY_VERIFY(omar.find("layla")->tracks.value(0).arrives && layla.find("omar")->tracks.value(0).arrives);
        m_microphones.stop();

        // Layla speaks. Omar's microphone picks that up from his loudspeaker, 40 ms later. In the last second he speaks
        // himself.
        Speech speech(1);
        // The air between loudspeaker and microphone: four silent frames of 10 ms lie ahead of
        // each new one, so what is added comes out 40 ms later.
        QList<MediaSound::Spoken> air(4, MediaSound::Spoken{});
        double toOmar = 0, echo = 0, fromOmar = 0;
        bool isListed = false;
        runEvery10ms(400, [&](int step) {
            const bool isOmarsTurn = step >= 300;
            layla.sound()->speak(isOmarsTurn ? MediaSound::Spoken{} : speech.next());
            const auto played = omar.sound()->hear();
            MediaSound::Spoken &picked = air.emplaceBack();
            // What is played has two channels in turn, while a microphone has one. One channel is
            // taken, at half its strength.
            for (size_t place = 0; place < picked.size(); ++place)
                picked[place] = played[2 * place] / 2;
            omar.sound()->speak(isOmarsTurn ? speech.next() : air.takeFirst());
            const double back = powerOf(layla.sound()->hear());
            // The first two seconds are left out, as the echo has to be learned first. Steps 200
            // to 299 measure Layla's voice and its echo. Steps 300 to 319 are skipped because the
            // rest of her voice is still on its way, and from 320 on only Omar counts.
            if (step >= 320)
                fromOmar += back;
            else if (step >= 200 && !isOmarsTurn) {
                toOmar += powerOf(played);
                echo += back;
                isListed = isListed || omar.speakers() == QStringList{"layla"};
            }
        });
        QVERIFY(isListed);
        // Her voice must really have been heard, or the small echo would prove nothing.
        QVERIFY(toOmar > 1e10);
        // A thousandth of the power, that is 30 dB less.
        QVERIFY(echo < toOmar / 1000);
        // The echo must not be removed by simply silencing Omar.
        QVERIFY(fromOmar > 1e10);
    }

    // Two members speak at once. The list is the same for everybody: each of the two sees himself in it, too.
    void allWhoSpeakAreListed()
    {
        MediaRoom &layla = enter("layla");
        MediaRoom &omar = enter("omar");
        MediaRoom &sara = enter("sara");
        wait(layla.publish(MediaTrack::Microphone));
        wait(omar.publish(MediaTrack::Microphone));
        m_microphones.stop();
        std::mt19937 chance(1);
        const auto speak = [&](MediaRoom &room) {
            MediaSound::Spoken frame;
            // Steady noise without pauses. A rare value beyond the range of 16 bits has to be cut
            // before the conversion.
            for (qint16 &sample : frame)
                sample = qint16(std::clamp(6000 * std::normal_distribution()(chance), -32000.0, 32000.0));
            room.sound()->speak(frame);
        };
        const QStringList both{"layla", "omar"};
        int listed = 0, missing = 0;
        // Goes on in rounds of half a second until both have been listed for a hundred steps, and
        // for ten seconds at most.
        for (int round = 0; round < 20 && listed < 100; ++round) {
            runEvery10ms(50, [&](int) {
                speak(layla);
                speak(omar);
                const bool areBothListed = sara.speakers() == both && layla.speakers() == both;
                listed += areBothListed;
                // Counted only after both were listed once, so the time until they are first
                // noticed doesn't matter.
                missing += listed > 0 && !areBothListed;
            });
        }
        QVERIFY(listed >= 100);
        // Less than half a second in all.
        QVERIFY(missing < 50); // none of them comes and goes while he speaks
        QTRY_COMPARE(sara.speakers(), QStringList());
    }

    void whoeverAnswersIsHeardFromHisFirstWord()
    {
        MediaRoom &layla = enter("layla");
        MediaRoom &omar = enter("omar");
        Reports toOmar(omar);
        layla.send("hello", "chat");
        QTRY_COMPARE(toOmar.words, QStringList{"chat/layla:hello"}); // the way on which her voice will go stands
        wait(layla.publish(MediaTrack::Microphone));
        QTRY_VERIFY(omar.find("layla")->tracks.value(0).arrives);
        m_microphones.stop();
        Speech laylas(1), omars(2);

        // She begins to speak before his loudspeaker is open.
        runEvery10ms(120, [&](int step) { layla.sound()->speak(step < 90 ? laylas.next() : MediaSound::Spoken{}); });
        // She spoke for 900 ms while nobody took the sound from Omar's side, and now she sends
        // silence. Whatever he hears here was therefore said before he listened.
        double first = 0;
        // Each round lasts 100 ms, which makes ten seconds at most.
        for (int round = 0; round < 100 && first <= 1e9; ++round) { // on a busy machine her words are late
            runEvery10ms(10, [&](int) {
                first += powerOf(omar.sound()->hear());
                layla.sound()->speak({});
            });
        }
        QVERIFY(first > 1e9);

        // He listens for long before he answers. In this time the part that removes her echo has to learn it, as it
        // would else cut his first words.
        runEvery10ms(800, [&](int) {
            layla.sound()->speak(laylas.next());
            omar.sound()->hear();
        });
        // The silence is needed for a while: Omar's track is reported only when sound arrives from
        // it.
        m_microphones.start();
        wait(omar.publish(MediaTrack::Microphone));
        QTRY_VERIFY(layla.find("omar")->tracks.value(0).arrives);
        m_microphones.stop();
        // Her voice goes on while his microphone is being opened.
        runEvery10ms(50, [&](int) {
            layla.sound()->speak(laylas.next());
            omar.sound()->hear();
        });
        // Three seconds in six parts: step 149 belongs to part 2, step 150 to part 3.
        std::array<double, 6> arrived{}; // in each half second
        runEvery10ms(int(50 * arrived.size()), [&](int step) {
            layla.sound()->speak(laylas.next());
            omar.sound()->hear();
            omar.sound()->speak(omars.next());
            arrived[size_t(step / 50)] += powerOf(layla.sound()->hear());
        });
        // The weakest part has to pass. A sum over all would hide that his first half second was
        // cut, or that he vanished while both were speaking.
        QVERIFY(*std::ranges::min_element(arrived) > 1e10);
    }

    void aWatchedCameraIsSeen()
    {
        MediaRoom &layla = enter("layla");
        MediaRoom &omar = enter("omar");
        QImage seen;
        connect(&omar, &MediaRoom::pictureArrived, this, [&](const QString &identity, const QVideoFrame &picture) {
            QCOMPARE(identity, "layla");
            seen = picture.toImage();
        });
        // Both sides have to agree: Omar asks for her camera, and she shows it to him.
        omar.watch("layla");
        layla.showCameraTo({"omar"});
        wait(layla.publish(MediaTrack::Camera, {320, 240}));

        QImage shown(320, 240, QImage::Format_RGBX8888);
        // The lower half stays red and the upper becomes white. A picture that is upside down or
        // has its colours exchanged would fail below.
        shown.fill(Qt::red);
        for (int row = 0; row < 120; ++row)
            std::fill_n(shown.scanLine(row), shown.bytesPerLine(), 255);
        QVideoFrame picture(QVideoFrameFormat(shown.size(), QVideoFrameFormat::Format_RGBX8888));
        // The bytes may be written only while the frame is mapped, and it is unmapped again before
        // it is sent.
        QVERIFY(picture.map(QVideoFrame::WriteOnly));
        std::memcpy(picture.bits(0), shown.constBits(), size_t(shown.sizeInBytes()));
        picture.unmap();
        // The first pictures may be sent before the way to Omar stands, so the same one is
        // repeated for five seconds at most.
        for (int step = 0; step < 100 && seen.isNull(); ++step) {
            layla.sendPicture(picture);
            QTest::qWait(50);
        }
        QCOMPARE(seen.size(), shown.size());
        // One point in each half. The colours are compared with some tolerance, as a picture
        // doesn't pass through a video codec unchanged.
        QVERIFY(seen.pixelColor(160, 60).green() > 200);
        QVERIFY(seen.pixelColor(160, 180).red() > 200 && seen.pixelColor(160, 180).green() < 60);
    }

    void picturesOfAnySizeAreRefused()
    {
        MediaRoom &layla = enter("layla");
        MediaRoom &omar = enter("omar");
        int seen = 0, refused = 0;
        connect(&omar, &MediaRoom::pictureArrived, this, [&] { ++seen; });
        connect(&omar, &MediaRoom::picturesRefused, this, [&] { ++refused; });
        omar.watch("layla");
        layla.showCameraTo({"omar"});
        // Longer than the limit by 64, while its height is small, so it is the longer side that
        // counts and not the area.
        const QSize size(MediaRoom::longestPicture + 64, 64);
        wait(layla.publish(MediaTrack::Camera, size));
        QVideoFrame picture(QVideoFrameFormat(size, QVideoFrameFormat::Format_YUV420P));
        // Each try sends another picture. The refusal must be told exactly once, however many
        // follow, and the track must stop arriving.
        const auto isStopped = [&] {
            layla.sendPicture(picture);
            return refused == 1 && !omar.find("layla")->tracks.value(0).arrives;
        };
        QTRY_VERIFY(isStopped());
        QCOMPARE(seen, 0);
    }

    void aServerThatStaysSilentIsGivenUp()
    {
        // The attempt has been running since initTestCase(), so most of its time may be over
        // already.
        QTRY_VERIFY_WITH_TIMEOUT(m_silence, 30'000);
        QCOMPARE(m_silence->kind, Failure::TimedOut);
    }

    void aServerThatIsGoneForGoodIsGivenUp()
    {
        // First the state changes, then the reason is told. Nothing else may come between or
        // after.
        const QStringList expected{"Reconnecting", "Disconnected", "ConnectionLost"};
        QTRY_COMPARE_WITH_TIMEOUT(m_toLost->words, expected, 45'000);
    }

private:
    // Sound devices run at their own pace.
    static void runEvery10ms(int steps, const std::function<void(int)> &run)
    {
        // Each step has its time counted from the start and not from the step before, so delays
        // don't add up: if step 0 takes 14 ms, step 1 still ends at 20. Meanwhile events are
        // handled, without which no signal would arrive.
        QElapsedTimer timer;
        timer.start();
        for (int step = 0; step < steps; ++step) {
            run(step);
            while (timer.elapsed() < 10 * (step + 1))
                QCoreApplication::processEvents(QEventLoop::AllEvents, 1);
        }
    }

    static double powerOf(const auto &samples)
    {
        // The sum of the squares. It begins with 0.0, so it is kept as a double and can't overflow
        // as an integer would.
        return std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0);
    }

    static QUrl addressOf(const QString &origin)
    {
        QUrl address(origin);
        // Host and port stay the same; only the scheme differs for the media connection.
        address.setScheme("ws");
        return address;
    }

    QString token(const QString &identity, const QJsonObject &more = {})
    {
        return m_service.control("POST", "media/token", of(identity, more))["token"].toString();
    }

    MediaRoom &enter(const QString &identity, const QJsonObject &more = {})
    {
        // The vector holds pointers, so a returned reference stays valid when more members enter.
        // It ends with cleanup().
        m_rooms.push_back(m_engine->rooms()());
        MediaRoom &room = *m_rooms.back();
        wait(room.join(addressOf(m_service.origin()), token(identity, more)));
        return room;
    }

    // A real server on a busy machine can close a connection before it has told why. Then the program comes back, as after
    // any break, and the order is given again.
    void endStay(MediaRoom &room, const QString &order, const QJsonObject &what, const std::function<bool()> &isTold)
    {
        // Tries until the reason is told. The order is given only while the member is in, and the
        // comma makes that branch false, so that the next round looks again.
        QTRY_VERIFY(isTold() || (isIn(room) && (m_service.control("POST", order, what), false)));
    }

    bool isIn(MediaRoom &room)
    {
        // Asks both sides, as the program may still believe in a connection that the server has
        // already dropped.
        const QJsonArray people = m_service.control("POST", "media/people", of({}))["people"].toArray();
        return room.state() == MediaRoom::Connected && std::ranges::any_of(people, [&](const auto &person) {
                   return person.toObject()["identity"] == room.self().identity;
               });
    }

    // Breaks Layla's connection, for long enough to be noticed.
    void breakConnection(const QString &fault, const QJsonObject &how = {})
    {
        // The delay has to be set before the break. Otherwise she could be back before a test sees
        // that she was reconnecting.
        m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"delay_ms", 500}, {"times", 1}});
        m_service.control("POST", fault, of("layla", how));
    }

    DevService m_service;
    QTimer m_microphones; // they send silence: a real server tells of a track when its first sound arrives
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    // Declared after the engine they come from, so they are destroyed before it.
    std::vector<std::unique_ptr<MediaRoom>> m_rooms;
    std::unique_ptr<MediaRoom> m_lost;
    std::unique_ptr<Reports> m_toLost;
    QTcpServer m_silent;
    std::optional<Failure> m_silence;
    // Comes last, so it is destroyed first: its flow uses the engine, the silent server and
    // m_silence.
    Scope m_flows;
};

QTEST_MAIN(EngineRoomTest)
#include "test_engine_room.moc"
