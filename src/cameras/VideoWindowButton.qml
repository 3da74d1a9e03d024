import QtQuick
import Tavu.Ui

// A round button that can be seen on every picture.
IconButton {
    id: button

    required property real diameter
    property color ground: "#8A000000"

    implicitWidth: diameter
    implicitHeight: diameter
    padding: 0
    iconSize: 16
    color: "#FFFFFF"
    radius: diameter / 2

    background: Rectangle {
        radius: width / 2
        color: Theme.blend(button.ground, "#FFFFFF", button.down ? 0.3 : button.hovered ? 0.15 : 0)
        border.color: "#4DFFFFFF"
    }
}
