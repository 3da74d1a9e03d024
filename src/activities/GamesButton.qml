import QtQuick
import Tavu.Ui

// A small square button of the games' window and bubble
IconButton {
    id: button

    property color ground: Theme.tint(color, 0.1)

    implicitWidth: 32
    implicitHeight: 32
    padding: 0
    iconSize: 20
    radius: 8

    background: Rectangle {
        radius: button.radius
        color: Theme.blend(button.ground, button.color, button.down ? 0.3 : button.hovered ? 0.15 : 0)
    }
}
