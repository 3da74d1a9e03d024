// What Layla's camera shows reaches those whom she lets watch, and nobody else: programs over the real media engine,
// against the stand-in service.
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "platform/media/SystemMediaDevices.h"
#include "support/LivePerson.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

// Runs the programs of Layla, Omar and sometimes James in one room and checks who gets her camera
// picture. Before each test init() puts Layla and Omar in the room with her camera on; James joins
// where somebody is needed who was never let in. The tests act through the room objects or disturb
// the connection through m_service. They judge by three signs: what Omar's program shows, whether
// her track arrives at his connection, and the names that pictureArrived collects in m_seeing.
// Nearly all of this takes effect later, so checks wait for a sign before they go on.
class LiveCamerasTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        // Both variables must be set before the engine is made, since they are read from the
        // environment. With the dummy driver SDL opens no sound device, so the tests run on
        // machines without one.
        qputenv("TAVU_DRAWN_CAMERA", "1");
        qputenv("SDL_AUDIODRIVER", "dummy");
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
    }

    // Her camera is switched on only after both programs list two people. The last check waits
    // until Omar's list says so too, because his requests start from what he sees there.
    void init()
    {
        m_pictures = 0;
        m_seeing.clear();
        m_layla = enter("layla", "Layla");
        m_omar = enter("omar", "Omar");
        QTRY_COMPARE(m_layla->people().size(), 2);
        QTRY_COMPARE(m_omar->people().size(), 2);
        // This counts for the Omar made here only. A test that replaces m_omar gets no more
        // counts, as enter() connects pictureArrived but not this signal.
        connect(m_omar->room.watchedCameras(), &WatchedCameras::pictured, this, [this] { ++m_pictures; });
        m_layla->room.ownCamera()->toggleCamera();
        QTRY_COMPARE(m_layla->room.ownCamera()->state(), OwnCamera::On);
        QTRY_VERIFY(view().cameraOn);
    }

    // The people go first, so what their programs do on closing is still among the problems. The
    // reset stands before the comparison because a failing QCOMPARE leaves the function, and the
    // next test would start with the old faults.
    void cleanup()
    {
        m_layla.reset();
        m_omar.reset();
        m_james.reset();
        const QJsonArray problems = m_service.problems();
        m_service.control("POST", "reset");
        QCOMPARE(problems, QJsonArray());
    }

    // One room goes through every answer in turn: refused, approved, accepted automatically,
    // revoked, and camera off. Each part starts from the state in which the one before it ended.
    void showsItToWhomSheLetsWatch()
    {
        CameraViewers &viewers = *m_layla->room.cameraViewers();
        WatchedCameras &watched = *m_omar->room.watchedCameras();
        const QStringList omar{m_omar->identity()};
        const auto ask = [&] { wait(watched.requestCameraView(m_layla->identity())); };
        QVERIFY(!arrives());
        ask();
        QTRY_COMPARE(viewers.cameraViewRequests()->identities(), omar);
        // A request that merely waits in her list brings him nothing.
        QVERIFY(!arrives());
        viewers.rejectCameraViewRequest(omar.first());
        QTRY_COMPARE(m_omar->notices.text(), m_omar->texts.text("error.camera_request_rejected", {{"name", "Layla"}}));
        QCOMPARE(m_pictures, 0);

        ask();
        QTRY_COMPARE(viewers.cameraViewRequests()->identities(), omar);
        viewers.approveCameraViewRequest(omar.first());
        // The count was still 0 after the refusal, so this needs six pictures since the approval.
        // A single one would not prove a running stream.
        QTRY_VERIFY(m_pictures > 5);
        watched.stopViewingCamera(m_layla->identity());
        // He stops on his side, and her list of approved viewers must follow without any call on
        // hers.
        QTRY_COMPARE(viewers.cameraViewersApproved()->count(), 0);
        QTRY_VERIFY(!arrives());

        viewers.setCameraRequestMode(CameraViewers::AutoAccept);
        ask();
        QTRY_VERIFY(isShown() && arrives());
        // Revoking ends what he has now but doesn't bar him. The mode is still AutoAccept, so his
        // next request brings the picture back without her doing anything.
        viewers.revokeCameraViewer(omar.first());
        QTRY_VERIFY(!isShown() && !arrives());
        ask();
        QTRY_VERIFY(isShown() && arrives());
        m_layla->room.ownCamera()->toggleCamera();
        QTRY_VERIFY(!isShown() && !view().cameraOn);
    }

    // Omar may watch. James tries to get her picture without asking. Then something happens, after which nobody may see
    // her until she agrees again.
    void herListSaysWhoSeesHer_data()
    {
        // Qt Test builds the rows before init() has made the people. Therefore each event captures
        // only this and looks up m_layla, m_omar and m_james when the test calls it.
        QTest::addColumn<Event>("event");
        QTest::newRow("she takes it back")
            << Event([this] { m_layla->room.cameraViewers()->revokeCameraViewer(m_omar->identity()); });
        QTest::newRow("he looks away") << Event(
            [this] { m_omar->room.watchedCameras()->stopViewingCamera(m_layla->identity()); });
        // The second toggle brings her camera back, so she sends pictures again, but the approval
        // from before must not come back with it.
        QTest::newRow("she switches it off and on") << Event([this] {
            m_layla->room.ownCamera()->toggleCamera();
            m_layla->room.ownCamera()->toggleCamera();
        });
        QTest::newRow("staff mute her") << Event([this] {
            promote(*m_james);
            RoomCommands &commands = m_james->room.session().commands();
            commands.sendFloorControl("MUTE_CAMERA", m_layla->identity());
            QTRY_COMPARE(m_layla->room.ownCamera()->state(), OwnCamera::Off);
            commands.sendFloorControl("UNMUTE_CAMERA", m_layla->identity());
            // A toggle has no effect while she is muted, so the event waits until her own program
            // knows that the mute is lifted. Unmuting alone leaves the camera off.
            QTRY_VERIFY(!m_layla->room.mutes()->localCameraMuted());
            m_layla->room.ownCamera()->toggleCamera();
        });
        QTest::newRow("she switches it off during a break") << Event([this] {
            // The next connection attempt is held up for half a second. Without this she could be
            // connected again before the test sees Reconnecting and switches the camera off.
            m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"delay_ms", 500}, {"times", 1}});
            m_service.control("POST", "media/restart", of(*m_layla));
            QTRY_COMPARE(m_layla->room.connectionState(), RoomConnectionState::Reconnecting);
            m_layla->room.ownCamera()->toggleCamera();
            QTRY_COMPARE(m_layla->room.connectionState(), RoomConnectionState::Connected);
            m_layla->room.ownCamera()->toggleCamera();
        });
        // The new program enters before the assignment destroys the old one, so for a moment two
        // programs of the same account are running.
        QTest::newRow("his program is started again") << Event([this] { m_omar = enter("omar", "Omar"); });
        QTest::newRow("her program is started again") << Event([this] {
            m_layla = enter("layla", "Layla");
            m_layla->room.ownCamera()->toggleCamera();
        });
    }
    void herListSaysWhoSeesHer()
    {
        QFETCH(Event, event);
        m_james = enter("james", "James");
        // James goes straight to the media layer and skips the request. If her side sent to
        // everybody who subscribes, his name would turn up in whoSeesHer().
        m_james->room.session().connection().media()->watch(m_layla->identity());
        letIn();
        QTRY_COMPARE_WITH_TIMEOUT(whoSeesHer(), "Omar", 1000); // each look takes a moment
        event();
        // The empty text means more than silence: she has sent five pictures, nobody got one, and
        // her list is empty too.
        QTRY_COMPARE_WITH_TIMEOUT(whoSeesHer(), "", 1000);
        letIn();
        QTRY_COMPARE_WITH_TIMEOUT(whoSeesHer(), "Omar", 1000);
    }

    // Layla's program sends Omar the permission to watch, for which he has never asked. His program declines it.
    void nobodyIntrudes()
    {
        RoomMessages &messages = m_layla->room.session().messages();
        bool isDeclined = false;
        messages.on("camera_view_stop", [&](const RoomMessage &) { isDeclined = true; });
        messages.send({{"type", "camera_view_response"}, {"approved", true}}, {m_omar->identity()});
        // His refusal proves that his program has handled the message. Only then do the checks
        // below mean something; earlier they would pass just because nothing had arrived yet.
        QTRY_VERIFY(isDeclined);
        QVERIFY(!isShown() && !arrives());
        QCOMPARE(m_pictures, 0);
    }

    void staffCloseIt()
    {
        letIn();
        QTRY_VERIFY(isShown() && arrives());
        promote(*m_omar);
        command("MUTE_CAMERA");
        QTRY_COMPARE(m_layla->room.ownCamera()->state(), OwnCamera::Off);
        QTRY_VERIFY(!isShown() && !view().cameraOn);
        m_layla->room.ownCamera()->toggleCamera();
        // Her own toggle can't overrule the mute. After the unmute the camera also stays off until
        // she switches it on herself.
        QCOMPARE(m_layla->room.ownCamera()->state(), OwnCamera::Off);
        command("UNMUTE_CAMERA");
        QTRY_VERIFY(!m_layla->room.mutes()->localCameraMuted());
        QCOMPARE(m_layla->room.ownCamera()->state(), OwnCamera::Off);
    }

    void itComesBackWithTheRight()
    {
        letIn();
        QTRY_VERIFY(isShown() && arrives());
        const auto letPublish = [&](bool may) {
            m_service.control("POST", "media/change", of(*m_layla, {{"can_publish", may}}));
        };
        letPublish(false);
        // Interrupted differs from Off: she still wants the camera on. So it returns with the
        // right to publish, without a toggle, and Omar needs no new approval.
        QTRY_COMPARE(m_layla->room.ownCamera()->state(), OwnCamera::Interrupted);
        QTRY_VERIFY(!isShown());
        letPublish(true);
        QTRY_COMPARE(m_layla->room.ownCamera()->state(), OwnCamera::On);
        QTRY_VERIFY(isShown() && arrives());
    }

    // She isn't asked again, and James gets no picture in between.
    void itComesBackAfterABreak_data()
    {
        QTest::addColumn<QString>("whose"); // connection breaks
        QTest::addColumn<QString>("fault");
        // Three connections times three faults make nine rows, with names such as "hers goes on"
        // or "both is replaced".
        for (const char *whose : {"hers", "his", "both"}) {
            for (const char *fault : {"goes on", "begins anew", "is replaced"})
                QTest::addRow("%s %s", whose, fault) << QString(whose) << QString(fault);
        }
    }
    void itComesBackAfterABreak()
    {
        QFETCH(QString, whose);
        QFETCH(QString, fault);
        m_james = enter("james", "James");
        m_james->room.session().connection().media()->watch(m_layla->identity());
        letIn();
        QTRY_COMPARE_WITH_TIMEOUT(whoSeesHer(), "Omar", 1000);
        // The sid by which her program knows Omar's present connection, or an empty text while she
        // doesn't list him. It changes when he connects anew.
        const auto hisConnection = [this] {
            const MediaParticipant *omar = m_layla->room.session().connection().find(m_omar->identity());
            return omar ? omar->sid : QString();
        };
        const QString before = hisConnection();
        QList<LivePerson *> broken;
        // "both" differs from "his" and from "hers", so it passes both conditions and puts two
        // people in the list.
        if (whose != "his")
            broken << m_layla.get();
        if (whose != "hers")
            broken << m_omar.get();
        int back = 0;
        // Declared after back and so destroyed before it. This ends the connections made below,
        // and no late signal can write to a counter that is gone.
        QObject counting;
        // The refusal is in place before the connection is cut and has no limit of times, so no
        // attempt succeeds until the fault is deleted.
        if (fault == "is replaced")
            m_service.control("POST", "faults", {{"endpoint", "/rtc"}, {"status", 503}});
        for (LivePerson *person : std::as_const(broken)) {
            connect(&person->room.session().connection(), &RoomConnection::reconnected, &counting, [&] { ++back; });
            m_service.control("POST", fault == "begins anew" ? "media/restart" : "media/cut", of(*person));
        }
        if (fault == "is replaced") {
            for (LivePerson *person : std::as_const(broken)) {
                // Only this person's clock runs ten times as fast, to shorten the wait until the
                // program gives up the old connection. The refusal is lifted after everyone in the
                // list has got that far.
                person->clock.setSpeed(10);
                QTRY_COMPARE(person->room.session().connection().media()->state(), MediaRoom::Disconnected);
                person->clock.setSpeed(1);
            }
            m_service.control("DELETE", "faults");
        }
        QTRY_COMPARE(back, broken.size());
        QTRY_COMPARE(m_layla->room.ownCamera()->state(), OwnCamera::On);
        QTRY_VERIFY(isShown() && arrives());
        if (whose != "hers" && fault != "goes on")
            QTRY_VERIFY(!hisConnection().isEmpty() && hisConnection() != before); // she learns of it late
        // m_seeing was last cleared when whoSeesHer() looked before the break, so it covers the
        // whole break. The check must come before the next look clears it.
        QVERIFY(!m_seeing.contains("James"));
        QTRY_COMPARE_WITH_TIMEOUT(whoSeesHer(), "Omar", 1000);
    }

private:
    using Event = std::function<void()>;

    std::unique_ptr<LivePerson> person(const QString &account)
    {
        return std::make_unique<LivePerson>(m_service, m_engine->rooms(), account,
                                            std::make_unique<SystemMediaDevices>(m_clock));
    }
    // Returns somebody who is already in the room and whose arriving pictures are noted in
    // m_seeing under his name. It throws on failure because QVERIFY can't be used in a function
    // that returns a value.
    std::unique_ptr<LivePerson> enter(const QString &account, const QString &name)
    {
        auto entering = person(account);
        if (!entering->enter(name))
            throw std::runtime_error("he isn't let in");
        connect(&entering->room.session().connection(), &RoomConnection::pictureArrived, this,
                [this, name] { m_seeing << name; });
        return entering;
    }

    // He asks, and she agrees.
    void letIn()
    {
        CameraViewers &viewers = *m_layla->room.cameraViewers();
        QTRY_VERIFY(view().cameraOn);
        m_omar->room.watchedCameras()->requestCameraView(m_layla->identity());
        QTRY_COMPARE(viewers.cameraViewRequests()->identities(), QStringList{m_omar->identity()});
        viewers.approveCameraViewRequest(m_omar->identity());
    }

    // The people whom her next five pictures reach.
    QString whoSeesHer()
    {
        int sent = 0;
        QObject counting;
        connect(m_layla->room.ownCamera(), &OwnCamera::pictured, &counting, [&] { ++sent; });
        m_seeing.clear();
        const bool isSending = QTest::qWaitFor([&] { return sent >= 5; }, 10'000);
        QStringList names{m_seeing.begin(), m_seeing.end()}, listed;
        for (const QString &identity : m_layla->room.cameraViewers()->cameraViewersApproved()->identities())
            listed << m_layla->room.session().names().displayNameForIdentity(identity);
        // A QSet has no fixed order, so both lists are sorted before they are compared.
        names.sort();
        listed.sort();
        return !isSending        ? "she sends nothing"
               : names == listed ? names.join(' ')
                                 : names.join(' ') + ", and not " + listed.join(' ');
    }

    // What the stand-in service is told when something shall happen to this person.
    static QJsonObject of(const LivePerson &person, QJsonObject more = {})
    {
        more["room_number"] = LivePerson::roomNumber;
        more["identity"] = person.identity();
        return more;
    }
    // Makes him an admin. His program sends orders, and hers obeys, as soon as each knows of it.
    void promote(const LivePerson &person)
    {
        m_service.control("POST", "media/role", of(person, {{"tp", roles::admin}}));
        const auto isKnownTo = [&](const LivePerson &one) {
            return one.room.session().roles().isStaff(person.identity());
        };
        QTRY_VERIFY(isKnownTo(person) && isKnownTo(*m_layla));
    }
    // Omar gives the order, so promote(*m_omar) must come first.
    void command(const QString &action)
    {
        m_omar->room.session().commands().sendFloorControl(action, m_layla->identity());
    }

    // Layla, as Omar's program lists her
    ParticipantView view() const
    {
        const ParticipantView *layla = m_omar->room.participants()->find(m_layla->identity());
        return layla ? *layla : ParticipantView();
    }
    bool isShown() const { return m_omar->room.watchedCameras()->isShown(m_layla->identity()); }
    // Looks at the media connection, below what his program chooses to show. It is also false when
    // his connection doesn't know her or she has no camera track.
    bool arrives() const
    {
        const MediaParticipant *layla = m_omar->room.session().connection().find(m_layla->identity());
        const MediaTrack *camera = layla ? layla->track(MediaTrack::Camera) : nullptr;
        return camera && camera->arrives;
    }

    // Members are destroyed from the last to the first, so the people go before the engine, the
    // clock and the service that they were made with.
    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<LivePerson> m_layla, m_omar, m_james;
    int m_pictures = 0;
    QSet<QString> m_seeing;
};

QTEST_MAIN(LiveCamerasTest)
#include "test_live_cameras.moc"
