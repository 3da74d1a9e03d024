import QtQuick
import Tavu.Ui

// Marks somebody who has a registered name.
Rectangle {
    id: mark

    required property bool premium

    implicitWidth: 20
    implicitHeight: 20
    radius: 10
    color: "#FFFFFF"

    SoftShadow {
        anchors.fill: parent
        radius: 10
        color: mark.premium ? "#59FFD700" : "#5942A5F5"
        blur: 5
        drop: 1
    }
    AppIcon {
        anchors.centerIn: parent
        icon: mark.premium ? "workspace-premium" : "verified"
        size: 17
        color: mark.premium ? "#F59E0B" : "#1E88E5"
    }
}
