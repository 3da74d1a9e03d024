/*
 * Offers the two camera doors to the menus and carries out what is chosen there or in the camera
 * sheets. Dialogs and waits run as tasks in the flows of the present session. Requests and answers
 * to them share one path: tellWhenSent() prepares the notice, and waitAndTell() shows it once the
 * message is out. m_identity holds whose camera the dialog was last opened for, and isShown()
 * depends on it.
 */
#include "CameraDialogs.h"

using namespace std::chrono_literals;

static constexpr QRgb blue = 0x2196F3;

CameraDialogs::CameraDialogs(const Ui &ui, RoomController &room) : m_ui(ui), m_room(room)
{
    constexpr int order = 2; // among the layers above the chat, which RoomScreen.qml lists
    ui.openers.offerLayer(order, QUrl("qrc:/qt/qml/Tavu/Cameras/CameraLayer.qml"));
    offerDoors();
    // The camera objects belong to a room, so they have to be connected anew for each session. The
    // call below covers the session that is already there. The update at the end is needed because
    // the new session's camera may be in another state than the last one shown.
    const auto follow = [this] {
        connect(m_room.watchedCameras(), &WatchedCameras::changed, this, &CameraDialogs::isShownChanged);
        connect(m_room.ownCamera(), &OwnCamera::changed, &m_ui.openers, &Openers::update);
        m_ui.openers.update();
    };
    connect(&room, &RoomController::sessionChanged, this, follow);
    follow();
}

void CameraDialogs::offerDoors()
{
    // Muted wins over the other two states, while the icon depends on the camera alone: a muted
    // user whose camera is off gets "videocam-off" together with Muted.
    const auto adapt = [this](DoorEntry &shown, const QVariantMap &) {
        const OwnCamera &camera = *m_room.ownCamera();
        const bool isOff = camera.state() == OwnCamera::Off;
        shown.icon = isOff ? "videocam-off" : "videocam";
        shown.state = camera.isMuted() ? DoorEntry::Muted : isOff ? DoorEntry::Idle : DoorEntry::Active;
    };
    m_ui.openers.offer("camera",
                       {.color = blue,
                        .text = "chat.more_option.camera",
                        .adapt = adapt,
                        .hold = [this](const QVariantMap &) { m_room.ownCamera()->flipCameraFacing(); }},
                       [this](const QVariantMap &) { m_room.ownCamera()->toggleCamera(); });

    // find() gives null for somebody who isn't among the participants, so the door stays closed
    // for him. It is closed for the user himself too, who has the "camera" door.
    const auto hasCamera = [this](const QVariantMap &who) {
        const ParticipantView *member = m_room.participants()->find(who["identity"].toString());
        return member && !member->isLocal && member->cameraOn;
    };
    m_ui.openers.offer(
        "member_camera", {.icon = "videocam", .color = blue, .text = "participants.quick.camera", .isOpen = hasCamera},
        [this](const QVariantMap &who) {
            const QString identity = who["identity"].toString();
            // Without permission no dialog opens; the same door then sends the owner a request.
            if (m_room.watchedCameras()->canViewCameraOf(identity))
                m_room.session().flows().run(showParticipantCameraDialog(identity, who["name"].toString()));
            else
                requestCameraViewWithNotice(identity);
        });
}

void CameraDialogs::show(const QString &sheet)
{
    m_room.session().flows().run([this, sheet]() -> Task<> { co_await m_ui.dialogs.showAppDialog(sheet); });
}

// The strings are taken by value because the task outlives the call that started it. m_identity is
// set before the signal, so that views which read isShown() in answer to it already ask about the
// new camera.
Task<> CameraDialogs::showParticipantCameraDialog(QString identity, QString name)
{
    m_identity = identity;
    Q_EMIT isShownChanged();
    const QVariantMap values{{"identity", identity}, {"name", name}};
    co_await m_ui.dialogs.showAppDialog("CameraDialog", values);
}

void CameraDialogs::requestCameraViewWithNotice(const QString &identity)
{
    tellWhenSent(m_room.watchedCameras()->requestCameraView(identity), "participants.camera_request.sent", identity,
                 Notices::Plain);
}

void CameraDialogs::approve(const QString &identity)
{
    tellWhenSent(m_room.cameraViewers()->approveCameraViewRequest(identity), "room.camera.request_approved", identity,
                 Notices::Success);
}

void CameraDialogs::deny(const QString &identity)
{
    tellWhenSent(m_room.cameraViewers()->rejectCameraViewRequest(identity), "room.camera.request_denied", identity,
                 Notices::Warning);
}

void CameraDialogs::removeViewer(const QString &identity)
{
    tellWhenSent(m_room.cameraViewers()->revokeCameraViewer(identity), "room.camera.viewer_removed", identity,
                 Notices::Warning);
}

// The name is looked up and the text completed before the wait, so the notice can still name a
// member who leaves in the meantime.
void CameraDialogs::tellWhenSent(const Eventual<> &sent, const QString &key, const QString &identity,
                                 Notices::Kind kind)
{
    const QString name = m_room.session().names().displayNameForIdentity(identity);
    m_room.session().flows().run(waitAndTell(sent, m_ui.text(key, {{"name", name}}), kind));
}

// Holds its own copy of the eventual, since the caller's reference may be gone when the task
// resumes. Warnings, which follow a denial or a removed viewer, stay for 4 seconds, other notices
// for 2. Any FailureError is told as a missing connection, whatever its cause.
Task<> CameraDialogs::waitAndTell(Eventual<> sent, QString text, Notices::Kind kind)
{
    try {
        co_await sent;
        m_ui.notices.showSnackBar(text, kind, kind == Notices::Warning ? 4s : 2s);
    } catch (const FailureError &) {
        m_ui.refuse("error.room_not_connected");
    }
}
