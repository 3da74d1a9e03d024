import QtQuick
import Tavu.Ui

// A photo that the user can enlarge with two fingers, with Ctrl and the wheel, or with a double
// click, and can then move.
Rectangle {
    id: frame

    required property string address

    radius: Theme.radius
    color: Theme.isDarkTheme ? "#1E1E1E" : "#EEEEEE"
    clip: true

    BusyIndicator { anchors.centerIn: parent; visible: picture.status === Picture.Loading }
    AppIcon { anchors.centerIn: parent; visible: picture.status === Picture.Failed; icon: "broken-image"; size: 48; color: Theme.secondaryGrey }
    Item {
        id: photo

        // How far it can be moved before one of its edges would come into the frame
        readonly property real reach: Math.max(0, (scale - 1) / 2)

        function zoom(wanted: real) {
            scale = Math.max(0.9, Math.min(wanted, 4))
            x = Math.max(-reach * width, Math.min(x, reach * width))
            y = Math.max(-reach * height, Math.min(y, reach * height))
        }

        width: parent.width
        height: parent.height

        Picture { id: picture; anchors.fill: parent; address: frame.address; cover: false; retries: 2 }
        DragHandler {
            enabled: photo.scale > 1
            cursorShape: Qt.ClosedHandCursor
            xAxis.maximum: photo.reach * photo.width
            xAxis.minimum: -xAxis.maximum
            yAxis.maximum: photo.reach * photo.height
            yAxis.minimum: -yAxis.maximum
        }
        PinchHandler { minimumScale: 0.9; maximumScale: 4; minimumRotation: 0; maximumRotation: 0 }
        WheelHandler {
            target: null
            acceptedModifiers: Qt.ControlModifier
            onWheel: event => photo.zoom(photo.scale * Math.pow(1.2, event.angleDelta.y / 120))
        }
        TapHandler { onDoubleTapped: photo.zoom(photo.scale > 1 ? 1 : 2) }
    }
}
