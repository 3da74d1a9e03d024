import QtQuick
import QtQuick.Templates as T
import Tavu.Ui

// Shows where the keyboard is.
Rectangle {
    required property T.Control control
    property real gap: 2

    anchors.fill: parent
    anchors.margins: -gap - border.width
    visible: control.visualFocus
    color: "transparent"
    radius: Theme.radius + gap + border.width
    border.width: 2
    border.color: Theme.primaryColor
}
