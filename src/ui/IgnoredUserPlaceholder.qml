import QtQuick
import Tavu.Ui

// In place of the picture of somebody whom the user doesn't want to see.
Rectangle {
    property real size: 48

    implicitWidth: size
    implicitHeight: size
    radius: size / 2
    color: Theme.dangerColor

    AppIcon {
        anchors.centerIn: parent
        icon: "person-off"
        size: parent.size * 0.62
        color: "#FFFFFF"
    }
}
