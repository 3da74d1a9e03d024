import QtMultimedia
import QtQuick
import Tavu.Cameras
import Tavu.Ui

// What a camera shows. It fills the place, and is cut where it is longer.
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
    CameraFeed {
        id: feed

        identity: picture.identity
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
