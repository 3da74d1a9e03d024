import QtQuick
import Tavu.Ui

// Stands in place of a member's picture when the user ignores him.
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
