import QtQuick
import Tavu.Ui

// Lies over a list. When the user has dragged the list far enough beyond its top and lets go, it asks for newer data.
Item {
    id: pull

    required property Flickable flickable
    readonly property real distance: Math.max(0, -flickable.verticalOvershoot)
    readonly property real enough: 72

    signal refresh

    anchors.fill: flickable
    clip: true

    Connections {
        target: pull.flickable
        function onDraggingChanged() {
            if (!pull.flickable.dragging && pull.distance >= pull.enough)
                pull.refresh()
        }
    }
    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        y: Math.min(pull.distance, pull.enough * 1.2) - height
        visible: pull.distance > 0
        width: 40
        height: 40
        radius: 20
        color: Theme.themeSchemeColor

        SoftShadow { anchors.fill: parent; radius: 20 }
        AppIcon {
            anchors.centerIn: parent
            icon: "refresh"
            color: pull.distance >= pull.enough ? Theme.primaryColor : Theme.secondaryTextColor
            rotation: pull.distance * 3
        }
    }
}
