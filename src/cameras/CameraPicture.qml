import QtMultimedia
import QtQuick
import Tavu.Cameras
import Tavu.Ui

// A camera's picture. It fills the item, and what is too long is cut off.
Item {
    id: picture

    property string identity // of its owner; without one it is the user's own
    property bool mirrored: false
    property real radius: 0

    VideoOutput {
        id: output

        anchors.fill: parent
        fillMode: VideoOutput.PreserveAspectCrop
        layer.enabled: picture.radius > 0 && GraphicsInfo.api !== GraphicsInfo.Software
        layer.effect: RoundedLayer { radius: picture.radius }
        transform: Scale { origin.x: output.width / 2; xScale: picture.mirrored ? -1 : 1 }
    }
    Eye { id: eye; anchors.fill: parent; watched: true }
    CameraFeed {
        id: feed

        identity: picture.identity
        seen: eye.seen
        sink: output.videoSink
    }
    BusyIndicator {
        anchors.centerIn: parent
        width: 28
        height: 28
        visible: !feed.hasPicture
        color: "#FFFFFF"
    }
}
