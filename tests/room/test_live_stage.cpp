// What Layla says into her microphone comes out of Omar's loudspeaker, for as long as she may be heard: two
// programs with real sound, over the real media engine, against the stand-in service.
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "platform/media/SystemMediaDevices.h"
#include "support/LivePerson.h"
#include "support/Places.h"
#include "support/SoundSystem.h"

#include <cstdio>

// These checks are macros because QVERIFY leaves the function it stands in when it fails, and
// reports that line. In a helper function, a failure would end only the helper, and the test would
// go on.
#define QVERIFY_SILENCE() QVERIFY(m_whistler.fallsSilent())
#define QVERIFY_HEARD() QTRY_VERIFY(m_whistler.level() > 1000)

static SystemClock systemClock;

// The tests share one Layla and one connection, and Qt runs them in the order of their
// declaration. Each of them but the last leaves her microphone open, and the next one starts from
// there, so a new test has to do the same.
class LiveStageTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        // Omar's error output appears among that of the test, while his standard output stays
        // readable here. The test needs it to learn that he has entered.
        m_listener.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        m_listener.start(QCoreApplication::applicationFilePath(), {"--listen", m_service.origin()});
        m_layla.settings.setPreferredAudioInput("microphone", "microphone");
        // An hour is more than the tests take, so her time can't run out before the last test
        // shortens it.
        LivePerson::setTalkTime(m_service, 3600);
        QVERIFY(m_layla.enter("Layla"));
        // The listener writes its first bytes once Omar is in the room. If he can't enter, it ends
        // without a word and this times out.
        QTRY_VERIFY(m_listener.bytesAvailable() > 0);
    }

    void cleanupTestCase()
    {
        m_listener.kill();
        m_listener.waitForFinished();
        QCOMPARE(m_service.problems(), QJsonArray());
    }

    void sheIsHeardWhileSheMayAndWants()
    {
        Floor &floor = *m_layla.room.floor();
        QVERIFY_SILENCE();
        floor.pressMicButton();
        QVERIFY_HEARD();

        floor.togglePauseMic();
        QVERIFY_SILENCE();
        floor.togglePauseMic();
        QVERIFY_HEARD();

        muteMicrophone(true);
        QVERIFY_SILENCE();
        muteMicrophone(false);
        // Lifting the mute doesn't give her the microphone back. The half second that follows
        // leaves time for one that opens by mistake to become audible, as silence alone could be
        // found too early.
        QTRY_COMPARE(floor.micState(), Floor::Idle);
        QTest::qWait(500);
        QVERIFY_SILENCE();
        floor.pressMicButton();
        QVERIFY_HEARD();

        changeStage("revoke_speaker");
        QVERIFY_SILENCE();
        changeStage("grant_speaker");
        QTRY_COMPARE(floor.micState(), Floor::Closed);
        QVERIFY_SILENCE(); // until she opens it herself
        floor.pressMicButton();
        QVERIFY_HEARD();
    }

    // The media engine publishes her microphone again after a break. It doesn't know that she has left the stage meanwhile.
    void nobodySeesTheMicrophoneOfWhoHasLeftTheStage()
    {
        Floor &floor = *m_layla.room.floor();
        for (int round = 0; round < 3; ++round) {
            inRoom("media/restart", {{"identity", m_layla.identity()}});
            QTRY_COMPARE(m_layla.room.connectionState(), RoomConnectionState::Reconnecting);
            // She leaves while the connection is down, so the engine's new publishing meets
            // somebody who is no longer on the stage.
            floor.releaseFloor();
            QTRY_COMPARE(m_layla.room.connectionState(), RoomConnectionState::Connected);
            // The list may be empty just because the microphone hasn't been published again yet.
            // After a second, an empty list means something.
            QTest::qWait(1000);
            QTRY_COMPARE(publishedByLayla(), QJsonArray());
            floor.pressMicButton();
            QVERIFY_HEARD();
        }
    }

    void aBrokenConnectionOpensNothing()
    {
        m_layla.room.floor()->togglePauseMic();
        QVERIFY_SILENCE();
        inRoom("media/cut", {{"identity", m_layla.identity()}, {"resumable", false}});
        // Without waiting for the break first, the next line could be content with the old
        // connection.
        QTRY_COMPARE(m_layla.room.connectionState(), RoomConnectionState::Reconnecting);
        QTRY_COMPARE(m_layla.room.connectionState(), RoomConnectionState::Connected);
        QTest::qWait(1000);
        QVERIFY_SILENCE();
        m_layla.room.floor()->togglePauseMic();
        QVERIFY_HEARD();
    }

    // The media server drops her tracks without telling her. After a new connection, it doesn't accept any.
    void theRightToSpeakGoesAndComes()
    {
        const Floor &floor = *m_layla.room.floor();
        mayPublish(false);
        QVERIFY_SILENCE();
        QVERIFY(floor.micState() != Floor::Open);
        mayPublish(true);
        // She hasn't pressed anything: a microphone that was open when the right was taken comes
        // back with it.
        QVERIFY_HEARD();

        mayPublish(false);
        QVERIFY_SILENCE(); // her program has the new token by then
        inRoom("media/restart", {{"identity", m_layla.identity()}});
        QTRY_COMPARE(m_layla.room.connectionState(), RoomConnectionState::Reconnecting);
        QTRY_COMPARE(m_layla.room.connectionState(), RoomConnectionState::Connected);
        QVERIFY_SILENCE();
        QVERIFY(floor.micState() != Floor::Open);
        mayPublish(true);
        QTRY_VERIFY_WITH_TIMEOUT(m_whistler.level() > 1000, 15'000);
        QCOMPARE(floor.micState(), Floor::Open);
    }

    void herTimeRunsOut()
    {
        Floor &floor = *m_layla.room.floor();
        floor.pressMicButton();
        QVERIFY_SILENCE();
        LivePerson::setTalkTime(m_service, 3);
        // The new limit has to arrive before she opens the microphone, or she might still speak
        // under the old one of an hour.
        QTRY_COMPARE(floor.talkTimeFor(roles::member), 3);
        floor.pressMicButton();
        QVERIFY_HEARD();
        QTRY_COMPARE(floor.micState(), Floor::Idle);
        QVERIFY_SILENCE();
    }

private:
    QJsonObject inRoom(const QString &call, QJsonObject values = {})
    {
        values["room_number"] = LivePerson::roomNumber;
        return m_service.control("POST", call, values);
    }

    // The list is also empty if she isn't among the people at all, so it's only asked for once she
    // is connected again.
    QJsonArray publishedByLayla()
    {
        const QJsonArray people = inRoom("media/people")["people"].toArray();
        for (const QJsonValue person : people) {
            if (person["identity"] == m_layla.identity())
                return person["tracks"].toArray();
        }
        return {};
    }

    void mayPublish(bool may) { inRoom("media/change", {{"identity", m_layla.identity()}, {"can_publish", may}}); }

    // The service says that something has changed. Then the program asks it what.
    void muteMicrophone(bool isOn)
    {
        const QJsonObject room{{"room_number", LivePerson::roomNumber}, {"is_muted", isOn}};
        // The new state is stored before the message goes out, since the program asks for it on
        // receiving the message.
        m_service.control("POST", "rooms", {{"rooms", QJsonArray{room}}});
        const QJsonObject message{
            {"type", "floor_control"}, {"action", isOn ? "MUTE_MIC" : "UNMUTE_MIC"}, {"target", m_layla.identity()}};
        inRoom("media/say", {{"message", message}});
    }
    void changeStage(const QString &action) { inRoom("floor", {{"action", action}, {"identity", m_layla.identity()}}); }

    // The order of these members matters: the sound system and the service exist before the engine
    // and Layla, who use them, and outlive them.
    SoundSystem m_sound;
    DevService m_service;
    MediaEngine m_engine{places::data(), systemClock};
    LivePerson m_layla{m_service, m_engine.rooms(), "layla", std::make_unique<SystemMediaDevices>(systemClock)};
    Whistler m_whistler;
    QProcess m_listener;
};

static int listen(const QString &service)
{
    DevService running(service);
    MediaEngine engine(places::data(), systemClock);
    LivePerson omar(running, engine.rooms(), "omar", std::make_unique<SystemMediaDevices>(systemClock));
    omar.settings.setPreferredAudioOutput("headset", "headset");
    if (!omar.enter("Omar"))
        return EXIT_FAILURE;
    std::puts("in");
    // Standard output to a pipe is buffered, so without this the test would wait in vain for the
    // word.
    std::fflush(stdout);
    return QCoreApplication::exec();
}

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    assets::setFolder(places::assets());
    const QStringList arguments = application.arguments();
    if (arguments.value(1) == "--listen")
        return listen(arguments[2]);
    LiveStageTest test;
    return QTest::qExec(&test, arguments);
}

#include "test_live_stage.moc"
