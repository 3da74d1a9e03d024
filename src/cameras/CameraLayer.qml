import QtQuick
import Tavu.Cameras
import Tavu.Room
import Tavu.Ui

// The cameras over the room: the user's own, and those that he watches. Their places are the same in every language.
Item {
    id: cameras

    readonly property OwnCamera own: RoomController.ownCamera
    readonly property CameraViewers viewers: RoomController.cameraViewers
    readonly property bool isOwnShown: own.state === OwnCamera.On || own.state === OwnCamera.Interrupted
    // No window can be dragged over the room's banner above, or the place below where people write.
    readonly property real topMargin: (parent as RoomLayer)?.topMargin ?? 0
    readonly property real composerHeight: (parent as RoomLayer)?.composerHeight ?? 72
    property int touches: 0

    // The window that was touched last is shown above the others.
    function raise(item: Item) { item.z = ++touches }

    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    Loader {
        id: ownPlace

        anchors.fill: parent
        active: cameras.isOwnShown
        sourceComponent: Item {
            FloatingVideoWindow {
                start: Qt.point(16, 72) // below the quiz's button
                takenAbove: cameras.topMargin
                takenBelow: cameras.composerHeight
                mirrored: cameras.own.isMirrored
                canFlip: cameras.own.canFlip
                viewerCount: cameras.viewers.cameraViewersApproved.count
                isInterrupted: cameras.own.state === OwnCamera.Interrupted
                onClosed: cameras.own.stopCameraSharing()
                onFlipped: cameras.own.flipCameraFacing()
                onViewersWanted: CameraDialogs.showViewers()
                onTouched: cameras.raise(ownPlace)
            }
        }
    }
    LocalVideoLoadingPlaceholder {
        x: 16
        y: 72 + cameras.topMargin
        visible: cameras.own.state === OwnCamera.Starting
    }
    Repeater {
        model: RoomController.watchedCameras

        Loader {
            id: watched

            required property string identity
            required property string name
            required property int place // on the screen; -1 until the owner agrees
            required property bool isShown

            anchors.fill: parent
            // The window is only hidden while there is no picture, so that it keeps its place and size.
            active: place >= 0
            visible: isShown
            sourceComponent: Item {
                FloatingVideoWindow {
                    start: Qt.point(16 + 20 * watched.place, 100 + 30 * watched.place)
                    takenAbove: cameras.topMargin
                    takenBelow: cameras.composerHeight
                    identity: watched.identity
                    name: watched.name
                    onClosed: RoomController.watchedCameras.stopViewingCamera(watched.identity)
                    onTouched: cameras.raise(watched)
                }
            }
        }
    }
    CameraRequestsBadge {
        x: parent.width - width - 16
        y: 16 + cameras.topMargin
        z: cameras.touches + 1
        count: cameras.viewers.cameraViewRequests.count
        onClicked: CameraDialogs.showRequests()
    }
}
