import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// Shows where the keyboard is: the light line inside is seen where the ground has the ring's own colour.
Rectangle {
    id: ring

    required property T.Control control
    property real gap: 2

    anchors.fill: parent
    anchors.margins: -gap - border.width
    visible: control.visualFocus
    color: "transparent"
    radius: Theme.radius + gap + border.width
    border.width: 2
    border.color: Theme.primaryColor

    Rectangle {
        anchors.fill: parent
        anchors.margins: ring.border.width
        color: "transparent"
        radius: ring.radius - ring.border.width
        border.width: 2
        border.color: "#FFFFFF"
    }
}
