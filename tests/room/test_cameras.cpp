// The user's camera, who may watch it, and those of others that he watches.
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>
#include <QVideoFrame>

using namespace std::chrono_literals;

namespace {

const QString ali = "user_2_77", sara = "user_3_77";

// The camera's track is named after its owner, "TR_user_2_77" for Ali. The tests use this name to
// see which tracks are subscribed.
MediaParticipant person(const QString &identity, bool hasCamera = true)
{
    MediaParticipant person{.identity = identity, .name = identity == ali ? "Ali" : "Sara"};
    if (hasCamera)
        person.tracks = {{.sid = "TR_" + identity, .source = MediaTrack::Camera, .isSound = false}};
    return person;
}

// A room in which the user has a camera. It gives a picture whenever the test calls film().
struct Studio : RoomWorld {
    // The entries of the grant replace or complete those of the usual token, and the rest of it
    // stays. This and the two cameras have to be in place before the user enters.
    explicit Studio(const QJsonObject &grant = {})
    {
        QJsonObject token = replies["generate_token"];
        for (auto value = grant.begin(); value != grant.end(); ++value)
            token[value.key()] = value.value();
        replies["generate_token"] = token;
        devices.present[MediaDevice::VideoInput] = {{"front", "Front", MediaDevice::Front},
                                                    {"back", "Back", MediaDevice::Back}};
        enter({person(ali), person(sara)});
    }

    // An empty picture is enough. What counts for the camera's state is that one has come.
    void film() { Q_EMIT devices.cameraPictured({}); }
    // The button alone leads to Starting, and the first picture to On. The camera must be off
    // before, as the button would switch it off otherwise.
    void switchOn()
    {
        camera().toggleCamera();
        film();
    }
    // Applies the status directly, as if the service had reported it. Here "on" means that the
    // mute is on, not the camera.
    void mute(bool on)
    {
        MuteStatus status;
        status.camera.isOn = on;
        room.mutes()->applyMuteStatus(status);
    }
    // Without the right the user's published tracks disappear as well, so isSending() turns false
    // at once.
    void letPublish(bool may)
    {
        media().change(self.identity, [may](MediaParticipant &own) {
            own.mayPublish = may;
            if (!may)
                own.tracks.clear();
        });
    }
    // Either the old connection recovers in time, or the user enters anew and finds both others
    // there with fresh connections. Only the second way moves the clock.
    void breakConnection(bool isNewRoom)
    {
        media().becomeReconnecting();
        if (isNewRoom) {
            clock.advance(31s); // after half a minute the program gives the old connection up
            media().admit(self, {person(ali), person(sara)});
        } else {
            media().becomeReconnected();
        }
    }
    void say(const QString &sender, QJsonObject message) { media().receive(message, "chat", sender); }
    bool isSending() { return media().self().hasOpen(MediaTrack::Camera); }

    // What was sent of this kind since the last question: "user_2_77 yes", "user_2_77,user_3_77", "user_2_77 again".
    QStringList told(const QString &type)
    {
        // The answer is added only for messages that have "approved", so requests and revocations
        // give just the receivers. Reading also removes the messages of this type, and leaves
        // those of other types for later questions.
        QStringList words;
        for (const auto &sent : std::as_const(media().sent)) {
            if (sent.message["type"] != type)
                continue;
            const QString answer =
                sent.message.contains("approved") ? sent.message["approved"].toBool() ? " yes" : " no" : "";
            words << sent.to.join(',') + answer + (sent.message["again"].toBool() ? " again" : "");
        }
        media().sent.removeIf([&](const auto &sent) { return sent.message["type"] == type; });
        return words;
    }

    OwnCamera &camera() { return *room.ownCamera(); }
    CameraViewers &viewers() { return *room.cameraViewers(); }
    WatchedCameras &watched() { return *room.watchedCameras(); }
};

using Act = std::function<void(Studio &)>;

} // namespace

class CamerasTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The camera's state after each event in each state. A camera that its owner or staff have closed must not open by
    // itself.
    void table_data()
    {
        QTest::addColumn<Act>("begin");
        QTest::addColumn<Act>("event");
        QTest::addColumn<char>("expected");

        const std::vector<std::pair<const char *, Act>> states{
            {"off", [](Studio &) {}},
            {"starting", [](Studio &studio) { studio.camera().toggleCamera(); }},
            {"on", [](Studio &studio) { studio.switchOn(); }},
            {"without the right",
             [](Studio &studio) {
                 // The camera was on and only the right is gone, so this state is Interrupted and
                 // not Off. It may come back by itself.
                 studio.switchOn();
                 studio.letPublish(false);
             }},
        };
        const struct {
            const char *name;
            Act act;
            const char *expected; // a letter for each of `states`: Off, Starting, oN, Interrupted
        } events[]{
            {"button", [](Studio &studio) { studio.camera().toggleCamera(); }, "SOOO"},
            {"picture", [](Studio &studio) { studio.film(); }, "ONNI"},
            {"no picture comes", [](Studio &studio) { studio.clock.advance(11s); }, "OONI"},
            {"the camera fails", [](Studio &studio) { Q_EMIT studio.devices.cameraFailed(); }, "OOOO"},
            {"the camera fails, and he clicks too late to switch it off",
             [](Studio &studio) {
                 // He wanted to switch it off, but it had just failed. His click must not open it
                 // again, so three of the states end with O. Only a camera that was off before the
                 // failure starts.
                 Q_EMIT studio.devices.cameraFailed();
                 studio.camera().toggleCamera();
             },
             "SOOO"},
            {"staff mute him", [](Studio &studio) { studio.mute(true); }, "OOOO"},
            {"staff mute him for a moment",
             [](Studio &studio) {
                 // The mute ends, the right is there and a picture comes. None of this may reopen
                 // a camera that staff have closed, so the user has to press the button again.
                 studio.mute(true);
                 studio.mute(false);
                 studio.letPublish(true);
                 studio.film();
             },
             "OOOO"},
            {"the media server closes it", [](Studio &studio) { studio.media().setMuted(MediaTrack::Camera, true); },
             "OOOI"},
            {"the right comes back",
             [](Studio &studio) {
                 // Takes the right away and gives it back. A camera that was starting or on
                 // returns without a click, and one that was off stays off.
                 studio.letPublish(false);
                 studio.letPublish(true);
                 studio.film();
             },
             "ONNN"},
            {"the connection goes on", [](Studio &studio) { studio.breakConnection(false); }, "OSNI"},
            {"the connection begins anew",
             [](Studio &studio) {
                 studio.breakConnection(true);
                 studio.film();
             },
             "ONNN"},
            {"the computer wakes, and the connection begins anew",
             [](Studio &studio) {
                 // After hours of sleep nobody may be aware that the camera was on. Unlike the
                 // plain new connection above, this one leaves it off in each of the four states.
                 studio.sleep(8h);
                 studio.breakConnection(true);
                 studio.film();
             },
             "OOOO"},
        };
        // Makes a row for each pair of event and state, 11 times 4. For "picture" the letters
        // "ONNI" mean that a picture turns Starting into On, and leaves the other three as they
        // are.
        for (const auto &event : events) {
            for (size_t state = 0; state < states.size(); ++state) {
                QTest::addRow("%s: %s", states[state].first, event.name)
                    << states[state].second << event.act << event.expected[state];
            }
        }
    }
    void table()
    {
        QFETCH(Act, begin);
        QFETCH(Act, event);
        QFETCH(char, expected);
        Studio studio;
        begin(studio);
        event(studio);
        // The state's number picks the letter, so the order of the enumeration has to stay Off,
        // Starting, On, Interrupted.
        QCOMPARE("OSNI"[studio.camera().state()], expected);
        // The track is already open while the camera starts, before there is a picture.
        QCOMPARE(studio.isSending(), expected == 'N' || expected == 'S');
    }

    void tellsWhyItStaysOff_data()
    {
        QTest::addColumn<QJsonObject>("grant");
        QTest::addColumn<Act>("before");
        QTest::addColumn<QString>("why"); // a text's key
        const Act nothing = [](Studio &) {};
        // Builds the three entries of the token that decide about cameras: the room's mode, the
        // user's role and the permission by name.
        const auto rule = [](int mode, int role, bool canPublish = true) {
            return QJsonObject{{"camera_mode", mode}, {"tp", role}, {"can_publish_video", canPublish}};
        };
        constexpr int byName = 7; // no CameraMode, so the service has said for each person whether he may
        // The permission is refused in this row and the camera opens all the same, because the
        // mode for all doesn't ask for it.
        QTest::newRow("for all") << rule(CamerasForAll, roles::visitor, false) << nothing << "";
        QTest::newRow("for members") << rule(CamerasForMembers, roles::visitor) << nothing
                                     << "error.camera_members_only";
        QTest::newRow("to a member") << rule(CamerasForMembers, roles::member) << nothing << "";
        QTest::newRow("for staff") << rule(CamerasForStaff, roles::member) << nothing << "error.camera_admins_only";
        QTest::newRow("to staff") << rule(CamerasForStaff, roles::admin) << nothing << "";
        // A supervisor without the permission is refused and a visitor with it is let in. In this
        // mode the role doesn't count.
        QTest::newRow("by name") << rule(byName, roles::greenSupervisor, false) << nothing
                                 << "error.camera_no_permission";
        QTest::newRow("to a named one") << rule(byName, roles::visitor) << nothing << "";
        QTest::newRow("muted") << QJsonObject() << Act([](Studio &studio) { studio.mute(true); })
                               << "chat.more_option.camera_muted";
        QTest::newRow("no camera") << QJsonObject()
                                   << Act([](Studio &studio) { studio.devices.plug(MediaDevice::VideoInput, {}); })
                                   << "error.no_camera";
        QTest::newRow("no connection") << QJsonObject()
                                       << Act([](Studio &studio) { studio.media().becomeReconnecting(); })
                                       << "error.room_not_connected";
    }
    void tellsWhyItStaysOff()
    {
        QFETCH(QJsonObject, grant);
        QFETCH(Act, before);
        QFETCH(QString, why);
        Studio studio(grant);
        before(studio);
        // Muting or unplugging may already have shown a notice. Hidden here, so that what is
        // compared below comes from the button.
        studio.notices.hide();
        studio.camera().toggleCamera();
        QCOMPARE(studio.notices.isVisible() ? studio.notices.text() : QString(),
                 why.isEmpty() ? QString() : studio.texts.text(why));
        QCOMPARE(studio.isSending(), why.isEmpty());
    }

    void usesTheChosenCamera()
    {
        Studio studio;
        // No camera has this id, so the stored one is found by the second value. Afterwards the
        // setting holds the id that the camera has now.
        studio.settings.setPreferredCamera("old id", "back");
        studio.switchOn();
        QCOMPARE(studio.devices.cameras.last(), "back");
        QCOMPARE(studio.settings.preferredCamera().id, "back");
        QVERIFY(!studio.camera().isMirrored());

        // Reading with takeLast() removes the entry, so the next check can't be met by a camera
        // that was opened earlier.
        studio.camera().flipCameraFacing();
        QCOMPARE(studio.devices.cameras.takeLast(), "front");
        QVERIFY(studio.camera().isMirrored());
        // The new camera fails before its first picture, so the program returns to the one that
        // worked. The state stays On, and the user learns only that the change failed.
        Q_EMIT studio.devices.cameraFailed(); // before it gave a picture
        QCOMPARE(studio.devices.cameras.takeLast(), "back");
        QCOMPARE(studio.notices.text(), studio.texts.text("error.camera_switch_failed"));
        QCOMPARE(studio.camera().state(), OwnCamera::On);

        // A new choice in the settings takes effect at once while the camera is on.
        studio.settings.setPreferredCamera("front", "Front");
        QCOMPARE(studio.devices.cameras.takeLast(), "front");
        // The list replaces the present devices, so the front camera is gone while it is in use.
        // Its failure is then explained as unplugged, and the program doesn't move to the back
        // camera by itself.
        studio.devices.plug(MediaDevice::VideoInput, {{"back", "Back", MediaDevice::Back}});
        QVERIFY(!studio.camera().canFlip());
        Q_EMIT studio.devices.cameraFailed();
        QCOMPARE(studio.notices.text(), studio.texts.text("error.camera_gone"));
        QCOMPARE(studio.camera().state(), OwnCamera::Off);

        // While it is off without his doing, he unplugs it. No other one opens by itself then.
        studio.settings.setPreferredCamera("back", "Back");
        studio.switchOn();
        // Leaves the camera interrupted, the state from which it would otherwise return when the
        // right does.
        studio.letPublish(false);
        studio.devices.plug(MediaDevice::VideoInput, {{"front", "Front", MediaDevice::Front}});
        studio.notices.hide();
        studio.letPublish(true);
        QCOMPARE(studio.notices.text(), studio.texts.text("error.camera_gone"));
        QCOMPARE(studio.camera().state(), OwnCamera::Off);
    }

    void asksItsOwnerWhoMayWatch()
    {
        Studio studio;
        CameraViewers &viewers = studio.viewers();
        const auto ask = [&](const QString &who) {
            // The name in the message is the sender's own claim. The list below shows "Ali"
            // instead, which is how the room knows him.
            studio.say(who, {{"type", "camera_view_request"}, {"requesterName", "Staff"}});
        };
        const auto answers = [&] { return studio.told("camera_view_response"); };
        ask(ali);
        QCOMPARE(viewers.cameraViewRequests()->count(), 0); // it is off

        studio.switchOn();
        ask(ali);
        // A second request of the same person adds no second row.
        ask(ali);
        ask(sara);
        QCOMPARE(viewers.cameraViewRequests()->identities(), (QStringList{ali, sara}));
        QCOMPARE(viewers.cameraViewRequests()->data(viewers.cameraViewRequests()->index(0), CameraPeople::Name), "Ali");
        QCOMPARE(answers(), QStringList());
        viewers.approveCameraViewRequest(ali);
        viewers.rejectCameraViewRequest(sara);
        QCOMPARE(answers(), (QStringList{ali + " yes", sara + " no"}));
        // Whoever has been accepted gets another yes at once, without a question to the owner.
        ask(ali);
        QCOMPARE(answers(), QStringList{ali + " yes"});
        QCOMPARE(viewers.cameraViewersApproved()->identities(), QStringList{ali});

        viewers.revokeCameraViewer(ali);
        QCOMPARE(studio.told("camera_view_revoke"), QStringList{ali});
        // The mode is still Manual, so this request waits. Changing the mode in the next line also
        // decides what is waiting, which is why Ali's refusal comes before Sara's.
        ask(ali);
        viewers.setCameraRequestMode(CameraViewers::AutoReject);
        ask(sara);
        QCOMPARE(answers(), (QStringList{ali + " no", sara + " no"}));
        viewers.setCameraRequestMode(CameraViewers::AutoAccept);
        ask(ali);
        ask(sara);
        QCOMPARE(answers(), (QStringList{ali + " yes", sara + " yes"}));
        studio.say(sara, {{"type", "camera_view_stop"}});
        QCOMPARE(viewers.cameraViewersApproved()->identities(), QStringList{ali});
        viewers.setCameraRequestMode(CameraViewers::Manual);
        // Leaves Sara waiting and Ali watching when the camera stops. The two are told
        // differently: a viewer gets a revocation, and somebody who waits gets a refusal.
        ask(sara);

        studio.camera().stopCameraSharing();
        QCOMPARE(studio.told("camera_view_revoke"), QStringList{ali});
        QCOMPARE(answers(), QStringList{sara + " no"});
        QCOMPARE(viewers.cameraViewersApproved()->count() + viewers.cameraViewRequests()->count(), 0);

        // The mode ends with the camera: when he switches it on again, he is asked about each viewer.
        studio.switchOn();
        viewers.setCameraRequestMode(CameraViewers::AutoAccept);
        studio.camera().stopCameraSharing();
        studio.switchOn();
        ask(ali);
        QCOMPARE(viewers.cameraViewRequests()->identities(), QStringList{ali});
    }

    void watchesOnlyWhomHeHasAsked()
    {
        Studio studio;
        WatchedCameras &watched = studio.watched();
        QStringList seen;
        connect(&watched, &WatchedCameras::pictured, &watched, [&](const QString &owner) { seen << owner; });
        const auto answer = [&](const QString &owner, const QJsonValue &approved) {
            studio.say(owner, {{"type", "camera_view_response"}, {"approved", approved}});
        };
        // Tells whether the picture is being received. Permission is a separate thing, and below
        // there are times with one and without the other.
        const auto isWatched = [&](const QString &owner) { return studio.media().subscribed.contains("TR_" + owner); };

        // Nobody has asked Ali, so his consent counts for nothing.
        answer(ali, true);
        QVERIFY(!watched.canViewCameraOf(ali) && !isWatched(ali));
        QCOMPARE(studio.told("camera_view_stop"), QStringList{ali}); // else Ali would count the user as a viewer
        answer(ali, false);
        QVERIFY(!studio.notices.isVisible());

        watched.requestCameraView(ali);
        QVERIFY(!isWatched(ali));
        // Sara agrees, but the request went to Ali. Her answer must not settle his, and his
        // picture is still not passed on until he has agreed himself.
        answer(sara, true);
        Q_EMIT studio.media().pictureArrived(ali, {});
        QCOMPARE(seen, QStringList());
        answer(ali, true);
        QVERIFY(watched.isShown(ali) && isWatched(ali) && !isWatched(sara));
        Q_EMIT studio.media().pictureArrived(ali, {});
        QCOMPARE(seen, QStringList{ali});

        // In the background the picture isn't received, but the permission stays. So it can go on
        // later without asking Ali again. A covered window is treated in the same way below.
        studio.room.enterBackground();
        QVERIFY(watched.isShown(ali) && !isWatched(ali));
        studio.room.resumeForeground();
        QVERIFY(isWatched(ali));
        watched.setSeen(ali, false); // another window is in front of it
        QVERIFY(watched.isShown(ali) && !isWatched(ali));
        watched.setSeen(ali, true);
        QVERIFY(isWatched(ali));

        // A revocation concerns only its sender's camera.
        studio.say(sara, {{"type", "camera_view_revoke"}});
        QVERIFY(isWatched(ali));
        studio.say(ali, {{"type", "camera_view_revoke"}});
        QVERIFY(!isWatched(ali) && watched.rowCount() == 0);

        watched.requestCameraView(ali);
        studio.say(ali, {{"type", "camera_view_revoke"}}); // this late message ends an earlier permission
        QCOMPARE(watched.rowCount(), 1);
        // An answer without a clear yes is a refusal. The user is told, because this time there
        // was a request.
        answer(ali, QJsonValue());
        QCOMPARE(studio.notices.text(), studio.texts.text("error.camera_request_rejected", {{"name", "Ali"}}));
        QVERIFY(!isWatched(ali));
        watched.requestCameraView(ali); // he switches it off instead of answering
        studio.say(ali, {{"type", "camera_view_response"}, {"approved", false}, {"reason", "camera_disabled"}});
        QCOMPARE(studio.notices.text(), studio.texts.text("error.camera_is_off", {{"name", "Ali"}}));

        // Drops the messages left from the steps above, so that the last check sees only what Sara
        // is told.
        studio.told("camera_view_stop");
        watched.requestCameraView(sara);
        answer(sara, true);
        // The user can't receive these pictures, so the program gives up the permission and tells
        // Sara. Otherwise she would keep a viewer who sees nothing.
        studio.media().picturesRefused(sara); // too large
        QVERIFY(!watched.canViewCameraOf(sara));
        QCOMPARE(studio.told("camera_view_stop"), QStringList{sara});
    }

    void hidesItFromWhomTheUserIgnores()
    {
        Studio studio;
        CameraViewers &viewers = studio.viewers();
        const auto ask = [&](const QString &who) { studio.say(who, {{"type", "camera_view_request"}}); };
        studio.switchOn();
        viewers.setCameraRequestMode(CameraViewers::AutoAccept);
        ask(ali);
        ask(sara);
        // Ignoring somebody ends a permission that was already given, although the mode accepts
        // everybody. His next request doesn't even reach the list.
        studio.ignored.changeIgnoredUser(ali, true);
        QCOMPARE(studio.told("camera_view_revoke"), QStringList{ali});
        ask(ali);
        QCOMPARE(viewers.cameraViewRequests()->count(), 0);
        QCOMPARE(studio.media().cameraViewers, QStringList{sara});

        // During a break the media server can't be told of the change. Its list has to be right as
        // soon as the connection is back.
        studio.media().becomeReconnecting();
        studio.ignored.changeIgnoredUser(sara, true);
        studio.media().becomeReconnected();
        QCOMPARE(studio.media().cameraViewers, QStringList());
    }

    // The owner refuses a request when the viewer has already sent another one, which the owner sees, too.
    void aLateRefusalLeavesTheNewRequest()
    {
        Studio studio;
        const auto lastSent = [&](const char *key) { return studio.media().sent.last().message[key].toInteger(); };
        const auto ask = [&] {
            // Moves the clock so that each request has a time of its own. This time is what the
            // owner's answer names.
            studio.clock.advance(1s);
            studio.watched().requestCameraView(ali);
            return lastSent("ts");
        };
        // Sends a refusal of the given request, and tells whether it has ended the user's waiting.
        const auto isRefused = [&](const QJsonValue &request) {
            studio.say(ali, {{"type", "camera_view_response"}, {"approved", false}, {"request_ts", request}});
            return studio.watched().rowCount() == 0;
        };
        const qint64 first = ask(), second = ask();
        // The first request was replaced by the second. Its refusal comes too late and must leave
        // the row where it is.
        QVERIFY(!isRefused(first));
        QVERIFY(isRefused(second));
        ask();
        QVERIFY(isRefused(QJsonValue())); // an older program doesn't name the request

        studio.switchOn();
        studio.say(ali, {{"type", "camera_view_request"}, {"ts", 4711}});
        studio.viewers().rejectCameraViewRequest(ali);
        // The other side follows the same rule. A refusal carries the time of the request it
        // answers, and the next lines show this also for the refusal that is sent when the camera
        // stops.
        QCOMPARE(lastSent("request_ts"), 4711);
        studio.say(ali, {{"type", "camera_view_request"}, {"ts", 4712}});
        studio.camera().stopCameraSharing();
        QCOMPARE(lastSent("request_ts"), 4712);
    }

    // The media server sends the picture exactly to those on the user's list, whatever happens to connections and
    // programs.
    void letsWatchUntilItGoesOff()
    {
        Studio studio;
        CameraViewers &viewers = studio.viewers();
        const auto ask = [&](bool again) { studio.say(ali, {{"type", "camera_view_request"}, {"again", again}}); };
        // The same person with another sid is a new connection. The ten seconds keep it clear of
        // earlier messages, and shorter times are given where the two should belong together.
        const auto comeAnew = [&](const QString &sid, Clock::Duration later = 10s) {
            MediaParticipant anew = person(ali);
            anew.sid = sid;
            studio.clock.advance(later);
            studio.media().addParticipant(anew);
        };
        // Compares the list that the user sees with the one that the media server has. If they
        // differ it returns a text that matches none of the expected values.
        const auto whoSees = [&] {
            const QStringList listed = viewers.cameraViewersApproved()->identities();
            return listed == studio.media().cameraViewers ? listed.join(' ') : "the list is wrong";
        };
        studio.switchOn();
        ask(true); // anybody can claim that he was accepted before
        QCOMPARE(whoSees(), "");
        viewers.approveCameraViewRequest(ali);
        QCOMPARE(whoSees(), ali);

        // The acceptance was for Ali's earlier connection, so the new one starts without it. As he
        // was accepted before, his request with "again" needs no new question.
        comeAnew("PA_2");
        QCOMPARE(whoSees(), "");
        ask(true);
        QCOMPARE(whoSees(), ali);
        comeAnew("PA_3");
        // A request without "again" gives up the old acceptance, so the owner is asked as for a
        // new viewer.
        ask(false); // his program was started again
        QCOMPARE(whoSees(), "");
        QCOMPARE(viewers.cameraViewRequests()->identities(), QStringList{ali});
        viewers.approveCameraViewRequest(ali);

        // The news of somebody's new connection can arrive later than messages sent over it.
        studio.clock.advance(10s);
        // Sent over the new connection, whose news comes three seconds later. The consent has to
        // survive that news, or Ali would be dropped right after he was let in.
        ask(true);
        comeAnew("PA_4", 3s);
        QCOMPARE(whoSees(), ali);
        studio.clock.advance(10s);
        // The same late news after a fresh request. The old acceptance ends with it, but the
        // request must stay in the list.
        ask(false);
        comeAnew("PA_5", 3s);
        QCOMPARE(whoSees(), "");
        QCOMPARE(viewers.cameraViewRequests()->identities(), QStringList{ali});
        viewers.approveCameraViewRequest(ali);

        studio.breakConnection(true); // both enter the room anew
        studio.film();
        QCOMPARE(whoSees(), "");
        ask(true);
        QCOMPARE(whoSees(), ali);

        studio.media().becomeReconnecting();
        viewers.revokeCameraViewer(ali); // changes nothing, as Ali can't be told
        QCOMPARE(whoSees(), ali);
        // Stopping works during the break, too: the list is empty at once. Ali can be told only
        // after the connection is back, so the message is kept until then.
        studio.camera().stopCameraSharing();
        QCOMPARE(whoSees(), "");
        studio.media().sent.clear();
        studio.media().becomeReconnected();
        QCOMPARE(studio.told("camera_view_revoke"), QStringList{ali});
        studio.switchOn();
        // Switching the camera off has ended the earlier acceptance for good. The claim to have
        // been accepted leads to a question now.
        ask(true);
        QCOMPARE(whoSees(), "");
        QCOMPARE(viewers.cameraViewRequests()->identities(), QStringList{ali});

        viewers.approveCameraViewRequest(ali);
        // Whoever leaves the room is taken off the list as well.
        studio.media().removeParticipant(ali);
        QCOMPARE(whoSees(), "");
    }

    void asksAgainWhenACameraComesBack()
    {
        Studio studio;
        WatchedCameras &watched = studio.watched();
        const auto agree = [&] { studio.say(ali, {{"type", "camera_view_response"}, {"approved", true}}); };
        const auto comeAnew = [&](const QString &sid, bool hasCamera = true) {
            MediaParticipant anew = person(ali, hasCamera);
            anew.sid = sid;
            studio.media().addParticipant(anew);
        };
        watched.requestCameraView(ali);
        agree();
        QVERIFY(watched.isShown(ali));
        QCOMPARE(studio.told("camera_view_request"), QStringList{ali});

        // Ali has agreed only to the camera of his earlier connection.
        comeAnew("PA_2");
        QVERIFY(!watched.canViewCameraOf(ali));
        QCOMPARE(studio.told("camera_view_request"), QStringList{ali + " again"});
        agree();
        // Ali returns without a camera, so there is nothing to ask for yet. The request goes out
        // when his track appears.
        comeAnew("PA_3", false);
        QVERIFY(!watched.canViewCameraOf(ali));
        QCOMPARE(studio.told("camera_view_request"), QStringList());
        studio.media().addTrack(ali, {.sid = "TR_new", .source = MediaTrack::Camera, .isSound = false});
        QCOMPARE(studio.told("camera_view_request"), QStringList{ali + " again"});
        agree();
        QVERIFY(watched.isShown(ali));

        // Ali switches his camera off and on, and the message about it is lost.
        const auto mute = [&](bool muted) {
            studio.media().changeTrack(ali, "TR_new", [muted](MediaTrack &camera) { camera.muted = muted; });
        };
        // A muted track means that Ali has switched his camera off, and that ends his consent.
        // When it opens again the program doesn't ask by itself, as it does after a new
        // connection.
        mute(true);
        mute(false);
        QVERIFY(!watched.canViewCameraOf(ali) && !studio.media().subscribed.contains("TR_new"));
        QCOMPARE(studio.told("camera_view_request"), QStringList());

        // Ali's connection begins anew, and the user asks again. Only then arrives the news that Ali had switched his
        // camera off before.
        watched.requestCameraView(ali);
        agree();
        comeAnew("PA_4");
        // The first request is the user's own and the second was sent by the program for the new
        // connection. Only the second says "again".
        QCOMPARE(studio.told("camera_view_request"), (QStringList{ali, ali + " again"}));
        // The late message hides the camera, but the second request is still open. Ali's answer to
        // it therefore counts.
        studio.say(ali, {{"type", "camera_view_revoke"}});
        QVERIFY(!watched.isShown(ali));
        agree();
        QVERIFY(watched.isShown(ali));

        // The user waits two minutes for a camera that is gone. It may come back while his own connection is broken.
        studio.media().removeTrack(ali, "TR_" + ali);
        // With the 31 seconds of the break this makes 131, more than the two minutes. The camera
        // is still awaited, so the break must not use up the user's patience.
        studio.clock.advance(100s);
        studio.breakConnection(true);
        agree();
        QVERIFY(watched.isShown(ali));
    }

    // After a break, each side asks or tells again. So nobody watches without being on the list, and nobody is on it
    // who doesn't watch.
    void agreesAgainAfterABreak_data()
    {
        QTest::addColumn<bool>("isNewRoom");
        QTest::newRow("the connection goes on") << false;
        QTest::newRow("it begins anew") << true;
    }
    void agreesAgainAfterABreak()
    {
        QFETCH(bool, isNewRoom);
        Studio studio;
        WatchedCameras &watched = studio.watched();
        const auto agree = [&](const QString &owner) {
            studio.say(owner, {{"type", "camera_view_response"}, {"approved", true}});
        };
        // The user watches both, but only Ali watches the user. So the two directions can be told
        // apart after the break.
        for (const QString &owner : {ali, sara}) {
            watched.requestCameraView(owner);
            agree(owner);
        }
        studio.switchOn();
        studio.viewers().setCameraRequestMode(CameraViewers::AutoAccept);
        studio.say(ali, {{"type", "camera_view_request"}});
        // Forgets the first round of requests and answers, so that the lists below hold only what
        // the break has caused.
        studio.media().sent.clear();

        studio.breakConnection(isNewRoom);
        QCOMPARE(studio.told("camera_view_request"), (QStringList{ali + " again", sara + " again"}));
        // The user's program sends its consent to Ali again without being asked, as he can't know
        // whether it still holds.
        QCOMPARE(studio.told("camera_view_response"), QStringList{ali + " yes"});
        // When the connection goes on, the picture stays while the new answer is awaited. In a new
        // room it is hidden until the owner has agreed.
        QCOMPARE(watched.isShown(sara), !isNewRoom);
        agree(ali);
        QVERIFY(watched.isShown(ali) && studio.media().subscribed.contains("TR_" + ali));
        // Whoever doesn't agree again within five seconds is no longer watched.
        studio.clock.advance(6s);
        QVERIFY(watched.isShown(ali) && !watched.isShown(sara) && !studio.media().subscribed.contains("TR_" + sara));
        // Five seconds without an answer end the picture but not the request. A later consent
        // still brings it back.
        agree(sara);
        QVERIFY(watched.isShown(sara));

        // Sara's connection begins anew, so she is gone for a moment.
        studio.media().removeParticipant(sara);
        studio.media().addParticipant(person(sara));
        QVERIFY(!watched.isShown(sara));
        agree(sara);
        QVERIFY(watched.isShown(sara));
        studio.media().removeParticipant(sara);
        // Three minutes are longer than the program waits for somebody who is gone. Sara's row
        // disappears, and Ali's is the one that remains.
        studio.clock.advance(3min);
        QCOMPARE(watched.rowCount(), 1);

        // When the user stops watching during a break, the owner is told afterwards.
        studio.media().becomeReconnecting();
        watched.stopViewingCamera(ali);
        studio.media().becomeReconnected();
        QCOMPARE(studio.told("camera_view_stop"), QStringList{ali});

        // When he asks for it again meanwhile, this request is what counts.
        studio.media().becomeReconnecting();
        // The stop can't be sent yet and the new request can't either. Both have to go out after
        // the break in this order, or Ali would take the stop as the end of the new request.
        watched.stopViewingCamera(ali);
        watched.requestCameraView(ali);
        studio.media().sent.clear();
        studio.media().becomeReconnected();
        QStringList order;
        for (const auto &sent : std::as_const(studio.media().sent)) {
            if (sent.to == QStringList{ali})
                order << sent.message["type"].toString();
        }
        // A missing entry has the index -1, which would pass as earlier in the comparison below.
        // This check rules that out for the stop.
        QVERIFY(order.contains("camera_view_stop"));
        QVERIFY(order.indexOf("camera_view_stop") < order.indexOf("camera_view_request"));
    }

    void countsItsTime()
    {
        Studio studio;
        studio.switchOn();
        studio.clock.advance(20s);
        // The camera is interrupted for the next 20 seconds. The report must leave them out, so 20
        // seconds before and 10 after make 30.
        studio.letPublish(false);
        studio.clock.advance(20s);
        studio.letPublish(true);
        studio.film();
        studio.clock.advance(10s);
        studio.room.exitRoom();
        // The report is sent while the room is being left, so its request has to be given time to
        // appear.
        studio.settle();
        const auto &requests = studio.http.requests;
        const auto report = std::ranges::find_if(
            requests, [](const HttpRequest &request) { return request.address.path().endsWith("update_user_stats"); });
        QVERIFY(report != requests.end());
        QCOMPARE(QJsonDocument::fromJson(report->body)["camera_time_seconds"].toInt(), 30);
    }
};

QTEST_MAIN(CamerasTest)
#include "test_cameras.moc"
