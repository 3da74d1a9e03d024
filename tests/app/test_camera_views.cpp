// Cameras on the screen: the user's own, who wants to watch it, and those that he watches.
#include "WalkFixture.h"
#include "support/Cameras.h"

#include <QTest>

using namespace std::chrono_literals;

// Shows cameras from three sides: the user's own, the requests to watch it, and those of the three
// participants named here. Requests, answers and withdrawals come as "chat" messages from these
// identities, while pictures are emitted by hand, through mediaDevices for the own camera and
// through the media room for the others. The outcome is read from the screen, from the messages
// sent and from the subscriptions. showsCameras() is one long walk whose parts build on each
// other; leaveButtonsFree() compares rectangles on the screen.
static const QString omar = "user_3_77", sara = "user_4_77", maximilian = "user_5_77";

class CameraViewsTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void showsCameras_data() { addLooks(); }
    // The order matters: the own camera must run before anybody can ask for it, it stays on until
    // the last click, and the windows opened in the third part are what the dialog at the end
    // starts from.
    void showsCameras()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        media.addParticipant(withCamera(omar, "Omar"));
        media.addParticipant(withCamera(sara, "سارة"));
        media.addParticipant(withCamera(maximilian, "Maximilian Featherstonehaugh"));
        // Sends "approved" with every type, so a response made with this always agrees.
        const auto say = [&](const QString &who, const QString &type) {
            media.receive({{"type", type}, {"approved", true}}, "chat", who);
        };

        // The user's own camera
        walk.mediaDevices.plug(MediaDevice::VideoInput,
                               {{"front", "", MediaDevice::Front}, {"back", "", MediaDevice::Back}});
        // Both cameras are plugged in before this, so that there is a second one to flip to.
        walk.click(walk.text("chat.input.more"));
        walk.click(walk.text("chat.more_option.camera"));
        walk.see(walk.text("room.camera.loading"));
        walk.save("camera-starting");
        // The camera counts as loading until its first picture, so "camera-starting" has to be
        // saved before this line.
        Q_EMIT walk.mediaDevices.cameraPictured(personBefore(0x80CBC4));
        walk.see(walk.text("common.you"));
        walk.click(walk.text("room.camera.flip_tooltip"));
        walk.waitUntil([&] { return walk.mediaDevices.cameras.last() == "back"; }, "the other camera");

        // People who want to watch it
        for (const QString &who : {omar, sara, maximilian})
            say(who, "camera_view_request");
        // The badge is the number, a space and this text. Three people have asked, so it is looked
        // for with "3".
        const QString label = " " + walk.text("room.camera.request_label");
        walk.see("3" + label);
        walk.save("camera-badge");
        walk.click("3" + label);
        walk.see(walk.text("room.camera.requests_title"));
        walk.save("camera-requests");
        walk.click(walk.text("room.camera.deny_tooltip"), 2); // a double click refuses only one of them
        walk.see(walk.text("room.camera.request_denied", {{"name", "Maximilian Featherstonehaugh"}}));
        // The refusal must also be sent, and not only shown as a notice.
        QCOMPARE(media.sent.last().message["approved"], false);
        // Omar and Sara still wait after one refusal. Accepting automatically lets them in, and so
        // the list of viewers below has somebody to remove.
        walk.click(walk.text("room.camera.auto_accept"));
        walk.see(walk.text("room.camera.auto_accept_active"));
        walk.press(Qt::Key_Escape);
        // Waits until the window is gone, so that the next click reaches the button behind it.
        walk.seeNoMore(walk.text("room.camera.requests_title"));
        walk.click(walk.text("room.camera.viewers_tooltip"));
        walk.see(walk.text("room.camera.watching"));
        walk.save("camera-viewers");
        walk.clock.advance(1s);
        walk.click(walk.text("room.camera.disconnect_label"));
        walk.see(walk.text("room.camera.viewer_removed", {{"name", "سارة"}}));
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text("room.camera.watching"));

        // Other people's cameras
        for (const auto &[who, name, wall] :
             {std::tuple(omar, QString("Omar"), QColor(0xFFCC80)), std::tuple(sara, QString("سارة"), QColor(0x9FA8DA)),
              std::tuple(maximilian, QString("Maximilian Featherstonehaugh"), QColor(0xF48FB1))}) {
            walk.click(name);
            walk.click(walk.text("participants.quick.camera"));
            // The answer is given only after the request has gone out. Each person gets a wall of
            // another colour, so the pictures can be told apart.
            walk.see(walk.text("participants.camera_request.sent", {{"name", name}}));
            say(who, "camera_view_response");
            Q_EMIT media.pictureArrived(who, personBefore(wall));
        }
        walk.see(walk.text("room.camera.stop_tooltip"));
        Q_EMIT walk.mediaDevices.cameraPictured(personBefore(0x80CBC4));
        walk.save("camera-windows");
        walk.click(walk.text("room.camera.larger_tooltip")); // the topmost camera
        walk.see(walk.text("room.camera.smaller_tooltip"));
        walk.click(walk.text("room.camera.fill_tooltip"));
        walk.see(walk.text("room.camera.window_tooltip"));
        walk.save("camera-full");
        // Escape leads from the full size back to the window and does not stop the camera, as the
        // next click still finds its button.
        walk.press(Qt::Key_Escape);
        walk.seeNoMore(walk.text("room.camera.window_tooltip"));

        walk.click(walk.text("room.camera.stop_tooltip"));
        // The topmost camera is the one opened last, Maximilian's. Stopping it must end the
        // subscription to his track, and not merely hide the window.
        walk.waitUntil([&] { return !media.subscribed.contains("TR_" + maximilian); }, "the camera to stop");
        // Sara's camera is already being watched, so the same button now opens a dialog with it,
        // without a new request or answer.
        walk.click("سارة");
        walk.click(walk.text("participants.quick.camera"));
        walk.see(walk.text("participants.video.camera_title", {{"name", "سارة"}}));
        Q_EMIT media.pictureArrived(sara, personBefore(0x9FA8DA));
        walk.save("camera-dialog");
        // She withdraws her consent while the dialog is open. It stays and says that the camera is
        // unavailable, until Escape closes it.
        say(sara, "camera_view_revoke");
        walk.see(walk.text("participants.video.camera_unavailable"));
        walk.save("camera-dialog-unavailable");
        walk.press(Qt::Key_Escape);
        walk.click(walk.text("room.camera.off_tooltip"));
        walk.seeNoMore(walk.text("common.you"));
    }

    // Cameras cover no button, even in the smallest window and in a private chat, which has buttons of its own. No
    // notice covers theirs.
    void leaveButtonsFree_data()
    {
        // The same small window in both directions of writing, since Arabic mirrors the layout and
        // cameras and buttons change sides.
        QTest::addColumn<Look>("look");
        QTest::newRow("arabic") << Look{"ar", false, {640, 480}};
        QTest::newRow("english") << Look{"en", true, {640, 480}};
    }
    void leaveButtonsFree()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.startSignedIn(look);
        walk.enterRoom();
        ScriptedMediaRoom &media = *walk.mediaRooms.last();
        walk.mediaDevices.plug(MediaDevice::VideoInput, {{"front", "", MediaDevice::Front}});
        // Calls the controller directly, without the clicks that showsCameras() makes.
        RoomController::present().ownCamera()->toggleCamera();
        walk.see(walk.text("room.camera.loading"));
        Q_EMIT walk.mediaDevices.cameraPictured(personBefore(0x80CBC4));
        for (const QString &who : {omar, sara}) {
            // The identity serves as the name too, so that it can be used below to find the camera
            // on the screen.
            media.addParticipant(withCamera(who, who));
            // Must come before the response in the next line, which answers it.
            RoomController::present().watchedCameras()->requestCameraView(who);
            media.receive({{"type", "camera_view_response"}, {"approved", true}}, "chat", who);
            Q_EMIT media.pictureArrived(who, personBefore(0xFFCC80));
            walk.see(who);
        }
        // Opened after the cameras have their places, so they must make way for buttons that were
        // not there before.
        Chat::present().conversations()->openPrivateChat(omar);
        walk.see(walk.text("chat.private.back_tooltip"));
        const QString notice =
            walk.text("participants.camera_request.sent", {{"name", "Maximilian Featherstonehaugh"}});
        Notices::present().showSnackBar(notice);
        walk.see(notice);
        walk.save("cameras-in-small-window");
        // Items have different parents, so their rectangles can be compared only in the
        // coordinates of the scene.
        const auto place = [](const QQuickItem *item) { return item->mapRectToScene(item->boundingRect()); };
        for (const QString &camera : {walk.text("common.you"), omar, sara}) {
            const QQuickItem *frame = walk.find(camera);
            // find() gives the item with the name. This climbs to the first parent with a
            // "shownWidth" property, which marks the whole frame; without one it ends at null and
            // the next line fails, naming the camera.
            while (frame && !frame->property("shownWidth").isValid())
                frame = frame->parentItem();
            QVERIFY2(frame, qPrintable(camera));
            for (const char *button : {"chat.private.back_tooltip", "chat.private.delete_tooltip", "msg.menu.send_gift",
                                       "chat.input.more", "chat.input.send"})
                QVERIFY2(!place(frame).intersects(place(walk.find(walk.text(button)))), button);
            // Rectangles that only touch at an edge do not intersect, so a notice may stand right
            // beside a camera.
            QVERIFY2(!place(frame).intersects(place(walk.find(notice))), "a notice");
        }
    }
};

QTEST_MAIN(CameraViewsTest)
#include "test_camera_views.moc"
